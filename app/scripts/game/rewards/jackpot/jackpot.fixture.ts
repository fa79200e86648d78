/*
 * Runs the jackpot's real composition without a page, on a clock that moves only when told to. The
 * view and many of the game's ports are replaced by stubs that write to one shared log, while the
 * run mode, progress, cards and stacks are plain objects that a caller may change. Usually a
 * caller has a cascade win some rounds, passes time, stops the reels and then reads the log. Time
 * and the seeded numbers are both fixed, so the same steps give the same log.
 */
import { BLOCK_DEFS } from '../../../rules/block-table';
import { seededRandom } from '../../../rules/seeded-random';
import type { CascadeState } from '../../board/types';
import { createRunModeState } from '../../engine/run-mode-state';
import { createLevelCompletionRuntimeState } from '../../outcome/level-completion-state';
import { createJackpotRuntimeState } from '../jackpot-runtime-state';
import { createJackpotComposition, type JackpotPorts } from './jackpot-composition';
import type { JackpotReel } from './jackpot-types';
import type { JackpotView } from './jackpot-view';

/** A clock whose timers and frames run when it is told to. */
export function createManualClock() {
  // Starts above zero, because a round takes a time of 0 as not set.
  const clock = { now: 1000 };
  // Timers and frames share this map and one row of ids.
  const due = new Map<number, { at: number; run(now: number): void }>();
  let last = 0;
  const schedule = (run: (now: number) => void, delay: number) => {
    last += 1;
    due.set(last, { at: clock.now + Math.max(0, delay), run });
    return last;
  };
  return {
    performance: { now: () => clock.now },
    startTimeout: (run: () => void, delay = 0) => schedule(run, delay),
    // Ids start at 1, so the 0 that replaces a missing timer matches nothing.
    cancelTimeout: (timer?: number | null) => void due.delete(timer ?? 0),
    requestFrame: (run: (now: number) => void) => schedule(run, 1000 / 60),
    cancelFrame: (frame: number) => void due.delete(frame),
    /** Timers and frames that still wait. */
    pending: () => due.size,
    // Runs what falls due in order of time, each at its own moment. From 1000, passing 400 runs a
    // timer set for 1330 with the clock at 1330, then leaves it at 1400.
    pass(ms: number): void {
      const end = clock.now + ms;
      for (;;) {
        // Sorted anew on each turn, because a callback may add or cancel others. The sort is
        // stable, so equal times run in the order they were scheduled.
        const [id, next] = [...due].sort(([, a], [, b]) => a.at - b.at)[0] ?? [];
        // What is due exactly at the end still runs. Callbacks that schedule each other must
        // therefore move forward in time, or the loop doesn't end.
        if (id === undefined || !next || next.at > end) break;
        // Removed before it runs, so `pending` no longer counts it inside its own callback.
        due.delete(id);
        clock.now = next.at;
        next.run(clock.now);
      }
      clock.now = end;
    },
  };
}

/**
 * Has just a few methods, which do nothing; the cast hides the rest, so code that needs more of an
 * element fails here.
 */
const plainElement = () =>
  ({
    classList: { toggle() {}, add() {}, remove() {} },
    addEventListener() {},
    setAttribute() {},
    querySelectorAll: () => [],
  }) as unknown as HTMLElement;

/** Draws nothing, and writes down what it is told. */
function createUnseenView(log: string[]): JackpotView {
  let overlay: HTMLElement | null = null;
  return {
    mountJackpotView() {
      const fresh = !overlay;
      overlay ??= plainElement();
      return { overlay, fresh };
    },
    releaseJackpotView() {
      // A release with nothing mounted leaves no entry, so the log shows real releases only.
      if (overlay) log.push('release');
      overlay = null;
    },
    // Draws one random number for each reel, as the page's view does, so a seed leads to the same
    // start phases in both.
    prepareJackpotRoundView: (_document, { symbols, targetSymbolIndex, reelSpeed, random }) =>
      [0, 1, 2].map(
        (): JackpotReel => ({
          el: plainElement(),
          images: [],
          symbols,
          phase: targetSymbolIndex,
          spinStartPhase: random() * symbols.length,
          speed: reelSpeed,
          spinning: false,
          stopping: false,
          stopped: false,
          stopFrom: 0,
          stopTo: 0,
          stopStartedAt: 0,
          stopDuration: 0,
        }),
      ),
    showJackpotRoundView: () => void log.push('show'),
    closeJackpotView: () => void log.push('close'),
    setJackpotViewPaused() {},
    playJackpotFailShake: () => void log.push('shake'),
    // Empty parts are dropped: a label `win` without a value and the state `prize` give `win |
    // prize`. The variant isn't written down.
    setJackpotResult: (_document, label, value, state) =>
      void log.push([label, value, state].filter(Boolean).join(' | ')),
    renderJackpotInstruction() {},
    renderJackpotActiveCards() {},
    renderJackpotReelTimer() {},
    renderJackpotReel() {},
  };
}

/**
 * Gives -1 for an id that the table doesn't have.
 */
export const typeOf = (id: string): number => BLOCK_DEFS.findIndex((def) => def.id === id);

/** A whole jackpot on a clock of its own, without a page. What it does to the game stands in `log`. */
export function createJackpotBench(
  { seed = 1, ...own }: { seed?: number } & Partial<Record<keyof JackpotPorts, unknown>> = {},
  log: string[] = [],
  view = createUnseenView(log),
) {
  // Makes a stub that logs its name and returns a fixed answer.
  const note =
    <Answer>(what: string, answer?: Answer) =>
    (...details: unknown[]) => {
      // Objects and null are left out of the entry: a stub named `potion`, called with 5 and a
      // cascade, logs `potion 5`.
      log.push([what, ...details.filter((detail) => typeof detail !== 'object')].join(' '));
      return answer as Answer;
    };
  const clock = createManualClock();
  const runMode = createRunModeState();
  runMode.running = true;
  const held = createJackpotRuntimeState();
  const cards = { activeCards: [], luckCount: 0 };
  // Read at the time of each call, so a caller may set a family's count after the bench is built.
  const stacks: Record<string, number> = {};
  const progress = { score: 0, level: 3, activeLevelConfig: { timeMs: 60_000 } };
  // Holds only the fields set here; the cast covers the others. Each call makes its own target
  // list, so cascades don't share one.
  const newCascadeState = (): CascadeState =>
    ({ score: 0, jackpotBonus: 0, jackpotTargets: [] }) as unknown as CascadeState;

  // The casts keep the compiler from noticing a port that is absent. The caller's own ports are
  // spread last and replace those of the same name.
  const known = {
    ...clock,
    document: {} as Document,
    t: (key: string) => key,
    tLabel: ({ id }: { id: string }) => id,
    localeForLang: () => 'en-US',
    blockAssetUrl: ({ asset }: { asset: string }) => asset,
    CARD_DEFS: [],
    CARD_STACK_LIMITS: { jackpot_brake: 2, jackpot_time: 2 },
    _jackpotRuntimeState: held,
    _runMode: runMode,
    _runProgress: progress,
    _languagePreferences: { language: 'en' },
    _cardState: cards,
    _cardActivationRules: { appliedFamilyStackCount: (family: string) => stacks[family] ?? 0 },
    _boardDimensions: { cols: 8 },
    _boardLevelState: { resolvingCombo: null },
    _pushedBoardState: { cascade: null },
    _earthquakeSession: { state: null, resolutionPending: false },
    _bombEarthquakeQueue: { state: () => null },
    _mysteryRevealSession: { reveals: [] },
    _jokerTransformSession: { transforms: [] },
    _levelCompletionState: createLevelCompletionRuntimeState(),
    _specialIntroSession: { active: false, closing: false },
    _gameplayIntroController: () => ({ showJackpot: () => false }),
    _trailerCapture: { active: false },
    _inputModeSession: { source: () => 'keyboard' },
    _coopModal: { started: false, isOwner: false, action: () => true },
    _jackpotSounds: {
      playIntro() {},
      startReels() {},
      stopReel() {},
      playReelStop: note('click'),
      stopAllReels() {},
      playTimerSegmentSpent: note('segment spent'),
    },
    playJackpotResultSound: note('sound'),
    _isDeathmatchMode: () => false,
    // Follows the run mode as it stands, so switching `survival` on takes potions away.
    _isPotionAvailable: () => !runMode.survival,
    _canUseTestingShortcuts: () => true,
    // Each call starts again from the seed, so two generators yield the same numbers.
    _versusNextGameplayRandomGenerator: () => seededRandom(seed),
    _newCascadeState: newCascadeState,
    _addCascadeWaveScore(cascade: CascadeState, points: number) {
      cascade.score += points;
    },
    _finalizeCascadeScore: note('finalize'),
    // The name `jackpot` is bound only further down. That works because these ports look it up
    // when called, so they mustn't be called while the composition is still being built.
    _maybeStartJackpotSequence: (cascade: CascadeState, done: () => void) =>
      jackpot._jackpotRoundController.maybeStartSequence(cascade, done),
    _queueJackpotRewardNotice: (kind: 'item' | 'treasure', value: unknown) =>
      jackpot._jackpotRoundController.queueRewardNotice(kind, value),
    _flushJackpotRewardNotices: (notices: readonly { value: unknown }[]) =>
      notices.forEach(({ value }) => void log.push(`notice ${value}`)),
    _completeFinishedMissionsBeforeResume: note('missions', false),
    _resetGameplayInputState() {},
    _setPointerInputActive() {},
    _setControlInputMode() {},
    _updateRankDisplay() {},
    // Remembers no earlier state, so a button that is held counts as newly pressed on each call.
    _gamepadButtonEdge: (pad: Gamepad, button: number) => Boolean(pad.buttons[button]?.pressed),
    _awardPotion: note('potion', true),
    _awardEarthquake: note('earthquake', true),
    _awardBoardClear: note('board clear', true),
    _awardUpgradeCard: note('upgrade card', true),
    _awardTreasureChest: note('chest', true),
    _awardGoldBag: note('gold bag', true),
    resumeGameplayIfNotPaused: note('resume'),
    showPauseMenu: note('pause'),
    showFloatingText: note('float'),
    triggerScoreCounter() {},
    updateUI() {},
    ...own,
  };
  const jackpot = createJackpotComposition(known as unknown as JackpotPorts, view);

  return {
    ...clock,
    ...jackpot,
    log,
    held,
    runMode,
    stacks,
    cards,
    progress,
    /** Has a cascade win these rounds. Its `done` is written down. */
    win(...targets: CascadeState['jackpotTargets']): CascadeState {
      const cascade = newCascadeState();
      cascade.jackpotTargets.push(...targets);
      // The targets must be in the cascade by now, as the sequence starts from what it holds.
      jackpot._jackpotRoundController.maybeStartSequence(cascade, note('done'));
      return cascade;
    },
    /** Brings one symbol after the other to the line, and waits until the result stands. */
    stopOn(...keys: string[]): void {
      for (const key of keys) {
        // The key goes along as the forced symbol, so the reels needn't be timed by hand.
        jackpot._jackpotStopNextReel(key);
        // Longer than the 330 ms a reel takes to settle, so it has come to rest before the next
        // stop. Three keys take 1350 ms in all, with the wait at the end.
        clock.pass(400);
      }
      clock.pass(150);
    },
  };
}
