/** The lobby's right-hand column: the match that the player puts together, or hosts. It keeps nothing. */
import type { CommunityContent } from '../../../community/match-content';
import type { VersusRules } from '../../../rules/versus/versus-rules';
import type { Challenge } from '../../../rules/wire/challenge';
import { canStart } from '../../challenges/challenge-rules';
import type { VersusChallenges } from '../../challenges/challenge-types';
import type { LobbyUser, RoomView } from '../lobby-types';
import { reconcilePlayerPieceSelectors } from '../rules/piece-selector';
import { all, part, setLabel, setPressed } from '../screen/screen-parts';
import { conceal, describeControl, setUnavailable, write } from './player-parts';
import { type RuleRowInputs, renderRuleChoices } from './room-rules';
import { type RoomSlotInputs, renderLobbyRoomSlots, replyOf } from './room-slots';

/**
 * The omitted four are worked out from the bridge and the hosted challenge in renderSlots, so the
 * caller doesn't supply them.
 */
export interface LobbyRoomInputs
  extends RuleRowInputs,
    Omit<RoomSlotInputs, 'self' | 'selfName' | 'profileElo' | 'challenge'> {
  roomSlots: HTMLElement;
  roomView: RoomView;
  draftRules: VersusRules;
  /** The community world or campaign that the lobby was opened for. */
  content: CommunityContent | null;
  authRequired: boolean;
  bridge: {
    user(): Pick<LobbyUser, 'sub' | 'name' | 'picture'> | null;
    displayName(): string;
    profileElo(): number;
  };
  challenges: Pick<VersusChallenges, 't' | 'hosted' | 'busy' | 'sending' | 'error' | 'connectionError'>;
  isCoop(): boolean;
  hasInvitableOpponent(): boolean;
  renderQuickMessages(): void;
  closeDuelPopover(): void;
  renderCompetitiveLevel(rules: VersusRules): void;
  renderRuleValue(xpPerUpgrade: number): void;
  renderDuelRanges(): void;
}

/**
 * Replies that take a guest out of the head count.
 */
const GONE: readonly unknown[] = ['declined', 'left', 'cancelled'];

function renderHeading(inputs: LobbyRoomInputs, challenge: Challenge | null): void {
  const { root, departedReplies, t } = inputs;
  // The reply found by replyOf counts first, then the one kept in departedReplies. An opponent
  // with no reply at all has no status and still counts, which covers a draft that hasn't been
  // sent.
  const guests = [...inputs.opponents].filter(
    (id) => !GONE.includes((replyOf(id, { challenge, departedReplies }) ?? departedReplies.get(id))?.status),
  );
  // The signed-in player is added to the guests: two opponents of whom one declined give 1 + 1 =
  // 2. If both are gone the count is 1 and the label takes its singular form.
  const count = guests.length + (inputs.bridge.user() ? 1 : 0);
  write(part(root, '#vs-room-title'), t('room'));
  write(part(root, '.vs-room-count-value'), String(count));
  setLabel(part(root, '.vs-room-count'), `${count} ${t(count === 1 ? 'playersOne' : 'players')}`);
  part(root, '.vs-room').dataset.challengeState = challenge?.state ?? 'draft';
}

function renderTabs({ root, t, isCoop }: LobbyRoomInputs, shown: RoomView): void {
  setLabel(part(root, '.vs-room-tabs'), t('room'));
  for (const name of ['guests', 'rules', 'quickMessages']) {
    const tab = part(root, `[data-room-view="${name}"]`);
    write(tab, t(name));
    setPressed(tab, name === shown);
    // Co-op hides the rules tab, and renderLobbyRoom has already replaced a chosen rules panel
    // with the guests, so no hidden tab is left pressed.
    conceal(tab, name === 'rules' && isCoop());
  }
  for (const panel of all(root, '[data-room-panel]')) conceal(panel, panel.dataset.roomPanel !== shown);
}

function renderRules(inputs: LobbyRoomInputs, challenge: Challenge | null): void {
  const coop = inputs.isCoop();
  // During preflight the host is still setting the match up, so the draft's rules are shown. Once
  // that is over, the challenge's own rules take their place.
  const rules = (challenge?.preflight ? null : challenge?.rules) ?? inputs.draftRules;
  if (coop) inputs.closeDuelPopover();
  else inputs.renderCompetitiveLevel(rules);
  // Rules that carry no value of their own here borrow the draft's.
  inputs.renderRuleValue(rules.xpPerUpgrade ?? inputs.draftRules.xpPerUpgrade);
  // A hosted challenge's content goes before the content the lobby was opened for, and co-op
  // passes none.
  renderRuleChoices(inputs, rules, coop ? null : (challenge?.content ?? inputs.content));
  inputs.renderDuelRanges();
}

function hintKey({ state, preflight }: Challenge): string {
  // Preflight matters only while the challenge is waiting; any other state reads as started.
  if (state !== 'waiting') return 'started';
  return preflight ? 'configureHint' : 'pending';
}

function renderSend(inputs: LobbyRoomInputs, challenge: Challenge | null): void {
  const { challenges } = inputs;
  const send = part<HTMLButtonElement>(inputs.root, '.vs-challenge-send');
  const text = challenges.t(challenges.sending() ? 'sending' : 'send');
  const chosen = inputs.opponents.size > 0;
  const invitable = inputs.hasInvitableOpponent();
  // Explained only when opponents are chosen and none of them can be invited. With nobody chosen
  // the button is disabled without a reason.
  const obstacle = !challenge && chosen && !invitable ? inputs.t('challengeNeedsOnline') : '';
  write(send, text);
  describeControl(send, obstacle ? `${text}. ${obstacle}` : text, obstacle);
  // The screen's own tooltip passes over what can't be used.
  send.title = obstacle;
  // A hosted challenge replaces the send button, whatever its state.
  send.hidden = challenge !== null;
  // One condition is enough to block sending: no user, sign-in required, nobody chosen, nobody
  // invitable or a locked room.
  send.disabled =
    !inputs.bridge.user() || inputs.authRequired || !chosen || !invitable || inputs.roomLocked();
}

function renderChallengeControls(
  { root, challenges, authRequired }: LobbyRoomInputs,
  challenge: Challenge | null,
): void {
  const cancel = part<HTMLButtonElement>(root, '[data-action="challenge-cancel"]');
  const start = part<HTMLButtonElement>(root, '[data-action="challenge-start"]');
  // Without a challenge the state is undefined, which also hides the controls.
  part(root, '.vs-challenge-controls').hidden = challenge?.state !== 'waiting';
  write(cancel, challenges.t('cancel'));
  write(start, challenges.t('start'));
  setUnavailable(cancel, challenges.busy());
  // The null check has to stand before canStart, which takes a challenge.
  setUnavailable(start, challenges.busy() || !challenge || !canStart(challenge));
  // While sign-in is required no error is shown. Otherwise the challenge's own error comes before
  // that of the connection.
  write(part(root, '.vs-room-error'), authRequired ? '' : challenges.error() || challenges.connectionError());
}

function renderSlots(inputs: LobbyRoomInputs, challenge: Challenge | null): void {
  const { bridge, roomSlots } = inputs;
  const self = bridge.user();
  // With || an empty display name falls back to the account's name, and a missing user to an empty
  // text.
  const selfName = bridge.displayName() || self?.name || '';
  const slots = renderLobbyRoomSlots({
    ...inputs,
    self,
    selfName,
    challenge,
    profileElo: bridge.profileElo(),
  });
  // Has to run before replaceChildren, while the old slots are still in the container to be
  // matched with the new ones.
  reconcilePlayerPieceSelectors(roomSlots, slots);
  roomSlots.replaceChildren(...slots);
}

/** Answers the panel that is shown: co-op has no rules. */
export function renderLobbyRoom(inputs: LobbyRoomInputs): RoomView {
  const { challenges } = inputs;
  // Read once and handed to each step, so heading, rules, buttons and slots describe the same
  // challenge.
  const challenge = challenges.hosted();
  const shown = inputs.isCoop() && inputs.roomView === 'rules' ? 'guests' : inputs.roomView;
  renderHeading(inputs, challenge);
  renderTabs(inputs, shown);
  inputs.renderQuickMessages();
  renderRules(inputs, challenge);
  write(part(inputs.root, '.vs-room-hint'), challenge ? challenges.t(hintKey(challenge)) : '');
  renderSend(inputs, challenge);
  renderChallengeControls(inputs, challenge);
  renderSlots(inputs, challenge);
  // The inputs aren't changed, so the caller learns only from this answer that co-op fell back to
  // the guests.
  return shown;
}
