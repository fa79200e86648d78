/** The room of an accepted invitation, and the same room while its first world is chosen. */
import type { Challenge, ParticipantStatus, PlayerCard } from '../../../rules/wire/challenge';
import { CROWN_PATH, REPLY_ICONS, STATUS_ICONS } from '../challenge-icons';
import { hasJoined, membersOf, statusOf } from '../challenge-rules';
import type { ChallengeContext } from '../challenge-state';
import { fillText } from '../challenge-text';
import type { NoticeParts } from './notice-parts';

type MemberState = ParticipantStatus | 'host' | 'choosing';

/**
 * A state without an entry here gets the decline icon in `stateLabel`.
 */
const MARKS: Partial<Record<MemberState, string>> = { ...STATUS_ICONS, host: CROWN_PATH };

export function buildRoomView(
  context: ChallengeContext,
  parts: NoticeParts,
  challenge: Challenge,
  selecting: boolean,
): HTMLElement[] {
  const { bridge, t } = context;
  const { box, text, button } = parts;
  const { playerId, lanes } = context.account();
  const { host, preflight } = challenge;
  const versus = challenge.gameMode !== 'coop';
  // Undefined outside the selection, so that no member is then marked as choosing.
  const chooserId = selecting ? challenge.match?.world.chooserId : undefined;

  function heading(): HTMLElement {
    const title = t(selecting ? 'selectingTitle' : 'roomTitle');
    const content = parts.content(challenge);
    // With content to show, the title moves into the small line above it. Without content it is
    // the heading itself, and `box` drops the null.
    return box('challenge-heading', text(content ? 'challenge-mode' : 'challenge-title', title), content);
  }

  function statusText(): string {
    const chooser = membersOf(challenge).find(({ id }) => id === chooserId);
    // The selection goes before the preflight text. A chooser who isn't among the members leaves
    // the name empty.
    if (selecting) return fillText(t('selectingHint'), { name: chooser?.name ?? '' });
    return preflight ? fillText(t('configuring'), { name: host.name }) : t('roomHint');
  }

  function stateOf({ id }: PlayerCard): MemberState {
    // Choosing outranks the member's own status. A member for whom `statusOf` finds nothing is
    // taken to be the host, who isn't listed with a status.
    return id === chooserId ? 'choosing' : (statusOf(challenge, id) ?? 'host');
  }

  function stateLabel(state: MemberState, own: boolean): HTMLElement {
    // The state "accepted" is worded differently in the player's own row and in the others. The
    // remaining states use their own name as the text key.
    const accepted = own ? 'preparingSelf' : 'preparingOthers';
    const key = state === 'choosing' ? 'choosingLevel' : state;
    // These two states wait for somebody to act, so they get a spinner instead of an icon.
    const waiting = state === 'pending' || state === 'choosing';
    const mark = waiting ? box('challenge-spinner') : parts.icon(MARKS[state] ?? REPLY_ICONS.decline);
    return box('challenge-state', mark, t(key === 'accepted' ? accepted : key));
  }

  function memberRow(member: PlayerCard): HTMLElement {
    const own = member.id === playerId;
    const state = stateOf(member);
    // The host has no status that could say "joined" and is let in by comparing objects, which
    // needs `membersOf` to return `challenge.host` itself. For a member who hasn't joined this is
    // false, and the piece box stays empty.
    const selector =
      (member === host || hasJoined(statusOf(challenge, member.id))) &&
      context.pieces.selector({
        challenge,
        playerId: member.id,
        piece: member.piece,
        language: bridge.language(),
        editable: own && challenge.state === 'waiting',
        disabled: context.busy(),
      });
    const row = box(
      'challenge-member',
      parts.avatar(member),
      parts.identity(member, { rated: versus }),
      box('challenge-piece', selector),
      stateLabel(state, own),
    );
    row.classList.toggle('is-own', own);
    row.dataset.state = state;
    return row;
  }

  function actions(): HTMLElement {
    // Both buttons are drawn disabled for as long as `lanes` has an entry for this challenge.
    const disabled = lanes.has(challenge.id);
    const leave = button('leave', t('leave'), disabled);
    // Before the host has finished configuring, nobody can declare themselves ready; leaving is
    // the one action offered.
    if (preflight) return box('challenge-actions', leave);
    const ready = statusOf(challenge, playerId) === 'ready';
    const toggle = button('ready-toggle', t(ready ? 'notReadyAction' : 'readyAction'), disabled);
    // Tells screen readers that this is a toggle and where it stands, as its label names the
    // opposite action.
    toggle.setAttribute('aria-pressed', String(ready));
    return box('challenge-actions', leave, toggle);
  }

  // During the selection the list shrinks to the host and the players on the roster. Before that,
  // everybody invited is shown, whatever they have answered.
  const members = membersOf(challenge).filter(
    (member) => !selecting || member === host || challenge.roster.includes(member.id),
  );
  // A co-op room shows no rules, and during the selection there are no buttons.
  return [
    heading(),
    parts.status(statusText()),
    ...(versus ? [parts.rules(challenge, false)] : []),
    box('challenge-members', ...members.map(memberRow)),
    ...(selecting ? [] : [actions()]),
  ];
}
