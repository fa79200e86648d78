/** The small cards: an invitation received, one sent, a friend who could be invited, and a word to the player. */
import type { Challenge, ChallengeGameMode } from '../../../rules/wire/challenge';
import { REPLY_ICONS } from '../challenge-icons';
import type { ChallengeContext } from '../challenge-state';
import { textLanguage } from '../challenge-text';
import type { OnlineFriend } from '../challenge-types';
import type { NoticeWords } from './message';
import type { NoticeParts } from './notice-parts';

/**
 * Wording for cooperative invitations that name their content; textLanguage picks the key.
 */
const COOP_CONTENT_INVITATION = {
  en: 'Invites you to play cooperatively',
  es: 'Te invita a jugar en cooperativo',
  zh: '邀请你合作游玩',
} as const;

/**
 * Each method builds fresh nodes from what it is given and keeps none of them. The notice puts
 * them in place, and the buttons carry just an action name, which the notice's click handler
 * reads.
 */
export interface InvitationViews {
  received(challenge: Challenge, page: { index: number; count: number }): HTMLElement[];
  outgoing(challenge: Challenge): HTMLElement[];
  friend(friend: OnlineFriend): HTMLElement[];
  modeChoice(friend: OnlineFriend, preparing: ChallengeGameMode | null): HTMLElement[];
  message(words: NoticeWords): HTMLElement[];
}

export function createInvitationViews(context: ChallengeContext, parts: NoticeParts): InvitationViews {
  const { bridge, t } = context;
  const { box, text, button, iconButton, avatar, identity, modeIcon } = parts;
  // A function, so that each drawing asks anew whether the account is busy or already hosts a
  // challenge.
  const cannotInvite = () => context.busy() || context.hosted() !== null;
  const divider = () => box('challenge-divider');

  // Created without text; the notice refreshes the hint once the new nodes are in the document.
  function hint(): HTMLElement {
    const line = box('challenge-hint');
    line.dataset.gamepadButtons = '';
    return line;
  }

  // Cooperative play with chosen content has its own sentence, whether or not it is a preflight.
  // Otherwise the preflight flag decides between wanting to play and having invited.
  function invitationLine({ gameMode, content, preflight }: Challenge): string {
    if (gameMode === 'coop' && content) return COOP_CONTENT_INVITATION[textLanguage(bridge.language())];
    return t(preflight ? 'wantsToPlay' : 'invited');
  }

  // Cooperative invitations get a single badge: one for a single world, one for other chosen
  // content, and one for the main campaign when no content is given. In the other mode the rules
  // are listed, except in a preflight, where the box stays empty but keeps its place in the
  // footer.
  function terms(challenge: Challenge): HTMLElement {
    const { gameMode, content, preflight } = challenge;
    if (gameMode !== 'coop') return preflight ? box('challenge-rules') : parts.rules(challenge, true);
    const chip = content?.type === 'world' ? 'contentSingleWorldChip' : 'contentCampaignChip';
    return box(
      'challenge-rules',
      box('challenge-badges', text('challenge-badge', t(content ? chip : 'contentMainCampaignChip'))),
    );
  }

  // The visible label is a mere arrow, so the translated action is set as the name for screen
  // readers.
  function pageButton(action: 'previous' | 'next', arrow: string): HTMLElement {
    const element = button(action, arrow);
    element.setAttribute('aria-label', t(action));
    return element;
  }

  // Both friend cards share this row. The rating is left out, since no mode has been chosen yet.
  const friendRow = (friend: OnlineFriend, actions?: HTMLElement) =>
    box('challenge-row', avatar(friend), identity(friend, { line: t('onlineNow'), rated: false }), actions);

  return {
    received(challenge, { index, count }) {
      const { host, gameMode } = challenge;
      // Both replies are greyed out while a request for this challenge is under way, so a second
      // press can't send another answer. Other invitations stay usable, as the check goes by id.
      const disabled = context.account().lanes.has(challenge.id);
      const replies = box(
        'challenge-actions',
        iconButton('accept', t('accept'), REPLY_ICONS.accept, { key: 'Enter', disabled }),
        iconButton('decline', t('decline'), REPLY_ICONS.decline, { key: 'Escape', disabled }),
      );
      const who = identity(host, { line: invitationLine(challenge), rated: gameMode !== 'coop' });
      // May be missing; the second divider is added only together with it, so the footer never
      // ends in a stray line.
      const content = parts.content(challenge);
      const rows = [
        box('challenge-row', avatar(host), who, replies),
        box(
          'challenge-footer',
          modeIcon(gameMode),
          text('challenge-mode', t('mode')),
          divider(),
          terms(challenge),
          content && divider(),
          content,
        ),
      ];
      rows.push(hint());
      // The pager needs at least two invitations. The index counts from 0, so index 0 of 3 reads
      // "1 / 3".
      if (count < 2) return rows;
      return [
        ...rows,
        box(
          'challenge-pager',
          pageButton('previous', '‹'),
          `${index + 1} / ${count}`,
          pageButton('next', '›'),
        ),
      ];
    },
    outgoing({ gameMode, participants }) {
      // Shows the participant whose answer is awaited, or the first one if nobody is pending. The
      // list must not be empty; the notice chooses this view only when someone in it is pending.
      const friend = participants.find(({ status }) => status === 'pending') ?? participants[0]!;
      const who = identity(friend, { line: t('inviteSent'), rated: gameMode !== 'coop' });
      const cancel = button('cancel-preflight', t('cancelInvite'), context.busy());
      return [box('challenge-row', modeIcon(gameMode), avatar(friend), who, cancel), hint()];
    },
    friend(friend) {
      // Greyed out rather than left out when no invitation can be sent. Dismissing stays possible
      // in any case.
      const invite = button('invite-online', t('inviteAction'), cannotInvite());
      const dismiss = iconButton('dismiss-online', t('hide'), REPLY_ICONS.decline, { key: 'Escape' });
      return [friendRow(friend, box('challenge-actions', invite, dismiss)), hint()];
    },
    message({ title, line }) {
      const words = box(
        'challenge-identity',
        text('challenge-name', title),
        line && text('challenge-line', line),
      );
      // As a status, the message is announced by screen readers without interrupting them.
      words.setAttribute('role', 'status');
      return [words];
    },
    modeChoice(friend, preparing) {
      // While a lobby is being opened, closing is blocked along with both choices, so the card
      // stays until the answer is in.
      const close = button('dismiss-online', '×', preparing !== null);
      close.classList.add('is-round');
      close.setAttribute('aria-label', t('hide'));
      const choices = (['versus', 'coop'] as const).map((mode) => {
        const name = mode === 'coop' ? 'inviteCoop' : 'inviteVersus';
        const choice = button(
          `invite-online-${mode}`,
          t(preparing === mode ? 'inviting' : name),
          preparing !== null || cannotInvite(),
        );
        choice.prepend(modeIcon(mode));
        return choice;
      });
      return [
        friendRow(friend, close),
        box(
          'challenge-question',
          text('challenge-title', t('chooseInviteMode')),
          text('challenge-line', t('chooseInviteModeHint')),
        ),
        box('challenge-choices', ...choices),
      ];
    },
  };
}
