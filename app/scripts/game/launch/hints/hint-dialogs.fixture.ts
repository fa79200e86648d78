/*
 * Wires the real helper session, hint previews, special intro session and intro composition
 * together, with plain objects and stubs in place of the rest of the game. The stubs read
 * `settings`, `runMode`, `board`, `missions` and `seen` when they are called, and the bench hands
 * out those same objects, so a test changes the game by mutating them. What the dialogs report
 * back, such as a hint marked as seen, a resumed game or a message to the partner, lands in `log`
 * in the order in which it happened. A test then drives the dialogs with `press` or `readAll`.
 */
import { vi } from 'vitest';
import { localizeContentText } from '../../../i18n/content-text';
import { BLOCK_DEFS, blockIdToIndex } from '../../../rules/block-table';
import type { BoardCell } from '../../board/types';
import type { CardDefinition } from '../../cards/types';
import type { Mission } from '../../outcome/types';
import { createStagePage } from '../../stage/stage-page.fixture';
import { createGameplayHelperSession } from './gameplay-helper-session';
import { createGameplayHintPreviews } from './gameplay-hint-previews';
import { createGameplayIntroComposition, type GameplayIntroPorts } from './gameplay-intro-composition';
import { createSpecialIntroSession } from './special-intro-session';

const MODES = { coop: false, versus: false, demo: false, running: true, paused: false };
/**
 * Its id is in the default `settings.owned`, and its world is that of the level in `_runProgress`,
 * so by default the player owns a creature of the world being played.
 */
const ENT: CardDefinition = {
  id: 'legendary_ent',
  label: 'Ent',
  desc: '',
  collectible: true,
  worldKey: 'forest',
};
const SECRET_HINT_CARD: CardDefinition = { id: 'secret_hint', label: 'Secret Hint', desc: '' };

/** A game's HINT dialogs on a page without a layout. Use fake timers. `log` tells what has reached the game. */
export function createHintDialogsBench() {
  const { document } = createStagePage();
  const log: string[] = [];
  const note = (text: string) => void log.push(text);
  // Holds the last version marked for a key. A hint counts as seen when that version is at least
  // the one asked for: after version 2, versions 1 and 2 are known and 3 is new.
  const seen = new Map<string, number>();
  const settings = { tipsEnabled: true, persists: true, pieceFalls: true, owned: ['legendary_ent'] };
  // A copy for each bench, so that a mode switched on in one test doesn't leak into the next.
  const runMode = { ...MODES };
  const board = { grid: [] as (BoardCell | null)[][], current: null as object | null };
  const missions: Mission[] = [];
  const preview = () => ({ render: vi.fn(), stop: vi.fn() });
  const previews = createGameplayHintPreviews(preview);
  const helpers = createGameplayHelperSession({
    hasSeenHelper: (key, version) => (seen.get(key) ?? 0) >= version,
  });
  const markSeen = (key: string, version: number) => {
    seen.set(key, version);
    note(`seen ${key} ${version}`);
  };

  const session = createSpecialIntroSession({
    document,
    // Looks the timer up on `globalThis` at each call, so the session uses the fake one that a
    // test has installed.
    startTimeout: (callback, delay) => globalThis.setTimeout(callback, delay) as unknown as number,
    cancelTimeout: (handle) => globalThis.clearTimeout(handle ?? undefined),
    requestFrame: (callback) => globalThis.setTimeout(callback, 16) as unknown as number,
    cancelFrame: (handle) => globalThis.clearTimeout(handle),
    now: () => globalThis.performance.now(),
    isBackActionKey: ({ key }) => key === 'Escape',
    isCoopMode: () => runMode.coop,
    sendCoopHelperClose: (key) => note(`tell partner ${key}`),
    shouldPersistSeen: () => settings.persists,
    markSeenHelper: markSeen,
    // `intros` is created further down, because it needs this session first. The arrow function
    // puts off the access; reading `intros` while the session is being created would throw.
    stopXPIntroAnimation: () => intros._stopXPIntroAnimation(),
    stopMissionHintPreview: previews.stopMission,
    clearPendingSecretHint() {
      helpers.pendingSecretHint = null;
    },
    clearPendingUpgradeTip() {
      helpers.pendingUpgradeTip = null;
    },
    resumeGameplay: () => note('resume'),
    drainCoopHelperOpens() {},
  });

  // Each key is its own translation, so tests compare keys and don't depend on wording.
  const text = (key: string) => key;
  // Only a part of what the composition's type asks for; the cast below hides the gaps from the
  // type checker. When the composition starts to read another port, add it here, or it will be
  // undefined at run time.
  const ports = {
    CARD_DEFS: [SECRET_HINT_CARD, ENT],
    DEFAULT_XP_MAX: 1500,
    _MATCHABLE_SPECIALS: new Set(['bomb', 'skull', 'hook', 'portal']),
    _activeCardMode: () => 'campaign',
    _applyCoopHelperClose() {},
    _boardDimensions: { cols: 8 },
    _cardInnerMarkup: () => '',
    _cardState: { activeCards: [] },
    _cardText: (content: unknown) => localizeContentText(content, 'en'),
    _coopHelperMailbox: { notifyOpened: (key: string) => note(`opened ${key}`) },
    _coopSend() {},
    _coopSessionState: { applyingHelperOpen: false },
    _editorMode: { playtest: false },
    _gameBoard: board,
    _gameplayHelperSession: helpers,
    _hasSeenHelper: (key: string, version: number) => (seen.get(key) ?? 0) >= version,
    _heldGameplayInput: { downHeld: true },
    _hintPreviews: previews,
    _identity: { googleUser: { sub: 'me' } },
    _languagePreferences: {
      language: 'en',
      // A getter, so that tips switched off after the bench was made still count. A plain property
      // would keep the first value.
      get tipsEnabled() {
        return settings.tipsEnabled;
      },
    },
    _legendaryTrophyName: () => 'Ent',
    _markSeenHelper: markSeen,
    _missionComboTargetLabel: (size: number) => `combo ${size}`,
    _missionTeamComboTargetLabel: (size: number) => `team combo ${size}`,
    _missionState: { currentMissions: missions },
    _ownedProfileCards: () => settings.owned,
    _profileStateSession: { loadedSub: 'me' },
    _resetGameplayInputState() {},
    _runMode: runMode,
    _runProgress: { activeLevelConfig: { worldKey: 'forest', hasSteampunkGear: true } },
    _shouldPersistGameplayHelperSeen: () => settings.persists,
    _specialIntroSession: session,
    _trailerCapture: { active: false },
    _worldRunContent: { onlineWorld: null },
    blockPreviewMarkup: () => '',
    blockPreviewMarkupForType: () => '',
    document,
    escHtml: text,
    fixedObstacleLabel: (type: number) => `obstacle ${type}`,
    performance: globalThis.performance,
    playSpecialIntroSound() {},
    t: text,
    tBlockInfo: () => ({}),
    tLabel: ({ id }: { id: string }) => id,
  };
  const intros = createGameplayIntroComposition(ports as unknown as GameplayIntroPorts);

  /** Whether the game behind the dialog still got the key. */
  function press(key: string, details: object = {}): boolean {
    // Without `cancelable`, `preventDefault` has no effect and `press` would answer true even for
    // a key that a dialog has taken. `details` adds further event fields.
    const event = Object.assign(new Event('keydown', { cancelable: true }), { key, ...details });
    document.dispatchEvent(event);
    return !event.defaultPrevented;
  }

  return {
    session,
    intros,
    helpers,
    previews,
    settings,
    runMode,
    board,
    missions,
    seen,
    log,
    press,
    after: (name: string) => () => note(`after ${name}`),
    find: (selector: string) => document.querySelector<HTMLElement>(selector),
    /** What the player is told about, one dialog after the other, until the game goes on. */
    readAll(): string[] {
      const titles: string[] = [];
      // The limit ends the loop with ten titles if a dialog refuses to close, where the test would
      // otherwise hang.
      while (session.active && titles.length < 10) {
        titles.push(document.querySelector('.special-intro-name')?.textContent ?? '');
        // An open hint sets `canCloseAt` ahead by its minimum time, so the clock has to move
        // before Enter can count.
        vi.advanceTimersByTime(1000);
        press('Enter');
        // Lets the timers of the closing dialog run, so that `session.active` tells at the next
        // turn whether another one has followed.
        vi.advanceTimersByTime(520);
      }
      return titles;
    },
    /** Puts blocks and obstacles into the lowest row. */
    place(...ids: string[]) {
      // Replaces the whole grid of 14 rows; row 13 is the lowest. The ids fill it from column 0,
      // so two ids take columns 0 and 1.
      board.grid = Array.from({ length: 14 }, () => []);
      board.grid[13] = ids.map((id) => {
        const type = blockIdToIndex(id);
        // An id with a block definition becomes a cell with its `type`; any other id is taken for
        // an obstacle and becomes the cell's `kind`.
        return (BLOCK_DEFS[type] ? { type } : { kind: id }) as BoardCell;
      });
    },
  };
}
