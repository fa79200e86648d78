/*
 * Plays the reward assembly against a real board, so that a test can link blocks, let time pass
 * and pick the cards that it earns. Board and rewards need each other: the match receives deferred
 * calls that look up `rewards` only when used, and the rewards fall back on the match's ports. A
 * port is sought in the list here, then in the match, and at last becomes an object that does
 * nothing. Timers and frames run on the global clock, which the test has to fake.
 */
import { vi } from 'vitest';
import { drawnBoard } from '../../../game/board/board-drawing.fixture';
import type { CardDefinition } from '../../../game/cards/types';
import { renderCoopCardPointers } from '../../../game/coop/dialogs/card-pointers';
import { createLevelCompletionRuntimeState } from '../../../game/outcome/level-completion-state';
import { createJackpotRuntimeState } from '../../../game/rewards/jackpot-runtime-state';
import type { RewardSystemParts } from '../../../game/rewards/reward-ports';
import { createStagePage } from '../../../game/stage/stage-page.fixture';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { collectOpponentActiveEffects } from '../../../versus/rival/panel/opponent-effects';
import {
  type RewardSystemAssembly,
  type RewardSystemAssemblyPorts,
  rewardCallsNames,
} from '../../ports/reward-system';
import { CARD_ATTACK_PARTS } from '../../wiring/card-attack-parts';
import { createMatchBench } from '../board/match.fixture';
import { createRewardSystemAssembly } from './reward-system-assembly';

/** The one record that comes after the rewards. */
const BUILT_LATER: keyof RewardSystemAssemblyPorts = '_editorPanelNavigation';

const nothing = (): void => {};
const no = (): boolean => false;
/** Stands for an operation that does nothing, and for an object of such operations. */
const ABSENT: object = new Proxy(nothing, {
  // Each member is ABSENT again, so `a.b.c()` works at any depth and gives undefined. `then` is
  // left out, because an await would otherwise wait for a callback that never comes.
  get: (_, name) => (typeof name === 'symbol' || name === 'then' ? undefined : ABSENT),
});

/** A game on a real board whose links earn real rewards, on a page without layout. Needs fake timers. */
export function createRewardSystemBench(own: Record<string, unknown> = {}) {
  const { document, find } = createStagePage('<div id="xp-fill"></div><div id="xp-value"></div>');
  // `rewards` gets its value only near the end of this function. The arrow delays the read until a
  // call arrives; reading the constant here would throw.
  const calls = createDeferredDomainCalls<RewardSystemAssembly, (typeof rewardCallsNames)[number]>(
    () => rewards,
    rewardCallsNames,
  );
  const match = createMatchBench('. . . . .', { ...calls, _trackCampaignEndgameStats: no });
  const { runMode } = match;

  // A real EventTarget, so that `press` can send key events to listeners registered on it.
  const window = Object.assign(new EventTarget(), {
    matchMedia: () => ({ matches: false }),
    DOMMatrixReadOnly: class {},
  });
  const ports: Record<string, unknown> = {
    document,
    window,
    AbortSource: AbortController,
    WheelInputEvent: { DOM_DELTA_LINE: 1, DOM_DELTA_PAGE: 2 },
    GAME_H: 1080,
    // The global function is looked up at each call, so faked timers take effect. `Number` turns
    // Node's timer object into its numeric id, which `clearTimeout` accepts too.
    startTimeout: (callback: () => void, delay: number) => Number(globalThis.setTimeout(callback, delay)),
    cancelTimeout: (timer?: number) => globalThis.clearTimeout(timer),
    // A frame is a timer of 16 ms: waiting 160 ms runs ten frames that request one another. The
    // callback receives no timestamp.
    requestFrame: (callback: () => void) => Number(globalThis.setTimeout(callback, 16)),
    cancelFrame: (frame?: number) => globalThis.clearTimeout(frame),
    computedStyle: () => ({ transform: 'none' }),
    rectToBodyRect: (rect: unknown) => rect ?? { left: 0, top: 0, width: 0, height: 0 },
    escHtml: (text: string) => text,
    // Texts appear as their keys, so a test can compare them without a language table.
    t: (key: string) => key,
    localeForLang: () => 'en-US',
    _languagePreferences: { language: 'en' },

    _levelCompletionState: createLevelCompletionRuntimeState(),
    _jackpotRuntimeState: createJackpotRuntimeState(),
    _coopModal: { active: null, isOwner: false, reset: nothing },
    _coopSessionState: { playerIndex: 0 },
    _missionState: { currentMissions: [] },
    _identity: { googleUser: null },
    _profileStateSession: { state: null, loadedSub: null },
    _classicUnlock: { ownedCards: (ids: readonly string[]) => ids },
    _earthquakeSession: { state: null, resolutionPending: false },
    _bombEarthquakeQueue: { state: () => null },
    _trailerCapture: { active: false },
    _inferno: { active: false },
    _pauseSessionController: { versusPauseOpen: false },
    _versusRandom: { piecesSynchronized: no },
    _potionLevelCompletion: { usePending: false },
    _specialIntroSession: { active: false, closing: false },
    _versusInventoryExchangeSession: { state: () => null },
    _hasPendingBoardResolution: no,
    boardGravitySettledReady: () => true,
    _isDeathmatchMode: no,
    _isBackActionKey: ({ key }: KeyboardEvent) => key === 'Escape',
    _isAdminModeActive: no,
    _canUseTestingShortcuts: () => true,
    _legendaryCollectibleDefs: () => [],
    _legendaryCollectionAvailableForCurrentUser: no,
    _trackCampaignEndgameStats: no,
    _showPendingSecretHint: no,
    _showLegendarySecretsTip: no,
    _showPendingUpgradeCardsTip: no,
    _preloadDecodedAssets: () => Promise.resolve(),
    _rollSynchronizedCardOffer: () => rewards._rollXPCards(),
    campaignTotalLevels: () => 64,
    // Changes the run mode object of the match itself, so the board sees that play goes on.
    resumeGameplayIfNotPaused() {
      runMode.running = true;
    },
    ...own,
  };
  const parts: RewardSystemParts = {
    renderCoopCardPointers,
    ...CARD_ATTACK_PARTS,
    collectOpponentActiveEffects,
    queuedAuthWrites: () => [],
  };
  let built = false;
  const api = new Proxy(ports, {
    get(target, name: string) {
      // A factory that reads this record during assembly fails at once with its name, instead of
      // quietly receiving ABSENT. Once `built` is true, the read goes through.
      if (!built && name === BUILT_LATER) throw new Error(`Not there yet: ${name}`);
      // With `??`, false, 0 and an empty string count as given values, but null and undefined pass
      // on to the next source. A test therefore can't remove a port by giving undefined.
      return target[name] ?? (match.ports as unknown as typeof target)[name] ?? ABSENT;
    },
  }) as unknown as RewardSystemAssemblyPorts;
  const rewards: RewardSystemAssembly = createRewardSystemAssembly(api, parts);
  built = true;

  return {
    ...match,
    rewards,
    ports,
    find,
    // Only listeners on this window hear the key, as the event doesn't travel through the
    // document.
    press: (key: string) => window.dispatchEvent(Object.assign(new Event('keydown'), { key })),
    /** Clicks the card in the picker. */
    pick(card: CardDefinition): void {
      const offered = [...document.querySelectorAll<HTMLElement>('#practice-upgrades-grid .xp-card')];
      // Compares the start of the card's text with the label as the rewards render it. A card that
      // isn't on offer makes this throw.
      offered.find(({ textContent }) => textContent?.startsWith(rewards._cardText(card.label)))!.click();
    },
    /** The first card of the catalogue whose id begins so. */
    card: (id: string) => rewards.CARD_DEFS.find((card) => card.id.startsWith(id))!,
    // The asynchronous variant lets promise callbacks run between the timers.
    wait: (ms: number) => vi.advanceTimersByTimeAsync(ms),
    /** Links three blocks, and lets the board settle. */
    link(): void {
      // Counted from 0, two blocks stand in columns 1 and 2, and the one dropped in column 3
      // completes the three.
      match.board.grid = drawnBoard('. a a . .');
      match.drop('a', 3);
      match.play(2);
    },
  };
}
