/*
 * Builds one match in the test document and wires the portrait view, the attack notices and the
 * quick messages together as they work in play. The notices get the bubble queue of the quick
 * messages, so both kinds take turns on a portrait. The getters read the shared `state`, `mode`
 * and `partnerPiece` objects at each call, so a test changes the situation by changing those
 * objects. The view comes last because it needs `quick.bubbles.restore`, and it has been drawn
 * once when the function returns.
 */
import { vi } from 'vitest';
import type { Challenge, PlayerCard } from '../../../rules/wire/challenge';
import { extendPorts } from '../../../runtime/extend-ports';
import { clockedPage } from '../../clocked-page.fixture';
import { mountVersusOpponentView } from '../board/opponent-view';
import { createOpponentAttackNotices } from './attack-notices';
import { createVersusOpponentAvatarsView } from './avatars-view';
import { openPartnerPlace } from './partner-place';
import { createVersusQuickMessageRuntime } from './quick-message-runtime';
import { mountVersusQuickWheelView } from './quick-wheel-view';

/**
 * Three words, an emoji and a blank name: the cases in which the initials become "AM", the whole
 * emoji and "?".
 */
const NAMES: Record<string, string> = { a: 'ana maría paz', b: '😀ben', c: ' ' };
const card = (id: string) => ({ id, name: NAMES[id] ?? id, avatar: '', elo: 900 }) as PlayerCard;

/** Portraits, notices and quick messages of "me" in a match against one rival for each letter. */
export function matchAgainst(rivals: string, { out = '', watched = 'a' } = {}) {
  document.body.innerHTML = '<div id="stage"><div id="game-frame"></div></div>';
  mountVersusOpponentView(document);
  mountVersusQuickWheelView(document);
  // Spreading the string makes one id of each letter: 'ab' gives me, a and b.
  const roster = ['me', ...rivals];
  const players = roster.map((id) => ({ id, status: out.includes(id) ? 'eliminated' : 'alive' }));
  const challenge = {
    id: 'match',
    state: 'started',
    roster,
    host: card('me'),
    participants: [...rivals].map(card),
    match: { players, world: { round: 1, phase: 'playing' } },
  } as Challenge;
  const mode = { versus: true, coop: false, running: true, paused: false, demo: false };
  // `mode` is the same object here and in `liveState`, so a test that changes `state.mode` changes
  // what the runtime sees.
  const state = { watched, locked: false, downHeld: false, mode, places: new Map<string, number>() };
  const spies = { renderStats: vi.fn(), startHeldMove: vi.fn(), sendMessage: vi.fn((_: number) => true) };
  const nothing = () => {};
  const partnerPiece = { x: 1, y: 2 };
  const page = clockedPage();
  page.window.QuorravelActiveChallenge = challenge;
  page.window.QuorravelVersusLobby = { connected: () => true };

  const quick = createVersusQuickMessageRuntime(
    extendPorts(page, {
      ...spies,
      liveState: () => ({
        mode,
        language: 'es',
        userId: 'me',
        challenge,
        messages: null,
        // Hands out `state` itself, so a test can read there what the input writes, such as
        // `downHeld`.
        heldInput: () => state,
      }),
      // One message for each of the four slots: plain text, a text for each language, a blank and
      // plain text again.
      readMessages: () => ['Hi', { en: 'Nice', es: 'Bien', 'zh-CN': '好' }, ' ', 'Bye'],
      hasBlockingOverlay: () => false,
      // Reversed controls.
      horizontalDirection: (direction: number): -1 | 1 => (direction < 0 ? 1 : -1),
      // A pad with fewer buttons counts the absent ones as not pressed.
      gamepadButtonPressed: (pad: Gamepad, index: number) => pad.buttons[index]?.pressed ?? false,
      getGamepadDeadZone: () => 0.42,
      stopHeldMove: nothing,
      stopFastDropHold: nothing,
      setPortalSlideDirection: nothing,
      startFastDrop: nothing,
      playConfirm: nothing,
      openPartnerPlace: () =>
        openPartnerPlace({
          document,
          requestFrame: page.requestFrame,
          cancelFrame: page.cancelFrame,
          partnerPiece: () => partnerPiece,
          // The scene's y grows upwards and the stage's downwards. The piece at (1, 2) has its
          // upper edge at y 2.5, which lands at left 100 and top 700 − 250 = 450.
          stagePointFromWorld: (x, y) => ({ x: 100 * x, y: 700 - 100 * y }),
        }),
      consumeKey: nothing,
      markKeyboard: nothing,
      markGamepad: nothing,
    }),
  );
  const notices = createOpponentAttackNotices(
    extendPorts(page, {
      bubbleQueue: quick.bubbleQueue,
      getChallenge: () => challenge,
      isVersusMode: () => true,
      getSelfId: () => 'me',
      // A kind that is empty has no card, which lets a test check that such a notice is refused.
      attackCardPresentation: (kind: string) => (kind ? { title: kind, asset: 'card.jpg' } : null),
      playerDisplayName: quick.playerDisplayName,
      selfLabel: () => 'You',
      playSound: nothing,
    }),
  );
  const view = createVersusOpponentAvatarsView({
    document,
    getLocalUserId: () => 'me',
    getSelectedOpponentId: () => state.watched,
    // Changes the selection but draws nothing; the view's own click handler does the drawing
    // afterwards.
    watchOpponent: (id) => Object.assign(state, { watched: id }),
    isInvasionOutbound: () => state.locked,
    getLanguage: () => 'en',
    // A player without an entry gets place 0, which `showPlace` treats as unknown.
    getPlacement: (id) => ({ place: state.places.get(id) ?? 0 }),
    switchOpponent: nothing,
    playAdvanceSound: nothing,
    renderStats: spies.renderStats,
    restoreQuickMessages: quick.bubbles.restore,
  });
  view.render(challenge);
  return { ...spies, challenge, state, partnerPiece, quick, notices, view };
}
