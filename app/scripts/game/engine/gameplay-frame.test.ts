/*
 * Checks which steps a gameplay frame runs, in which order, and what is made up for after one of
 * them fails. Proxies stand in for the game's questions and steps: the answers come from a plain
 * object, and every step writes its name into a list that the tests compare with the expected
 * order. The second half breaks one step at a time, partly through the real render loop, so that
 * the failure, the recovery and the next frame are seen together.
 */
import { describe, expect, test } from 'vitest';
import { type AppRenderLoopHooks, createAppRenderLoop } from '../../runtime/render-loop';
import {
  createGameplayFrameSession,
  type GameplayFrameReads,
  type GameplayFrameSteps,
} from './gameplay-frame';

type StepName = keyof GameplayFrameSteps;
type Situation = Partial<Record<keyof GameplayFrameReads, boolean>>;

const fail = () => {
  throw new Error('broken');
};

/** A frame whose steps write down that they ran. `on` replaces what some of them do. */
function setup(situation: Situation = {}, on: Partial<Record<StepName, () => unknown>> = {}) {
  // Handed out by `setup`, so a test or a replaced step can change an answer in the middle of a
  // frame.
  const game: Situation = { running: true, ...situation };
  const ran: StepName[] = [];
  // Answers to any name, so the optional questions exist here too; one that the situation doesn't
  // name is false.
  const read = new Proxy({} as GameplayFrameReads, {
    get: (_, name: keyof GameplayFrameReads) => () => game[name] ?? false,
  });
  // The name is noted before the replacement runs, so a step that throws still shows up in the
  // list. `on` is looked up at each call and may be changed after `setup`. Without a replacement
  // the answer is undefined, which lets the frame go on after `updateBoardFlip`.
  const step = new Proxy({} as GameplayFrameSteps, {
    get: (_, name: StepName) => () => {
      ran.push(name);
      return on[name]?.();
    },
  });
  const frame = createGameplayFrameSession({ read, step });
  // Empties the list as it hands it over, so each call sees only the steps since the last one.
  const take = () => ran.splice(0);
  return {
    game,
    on,
    frame,
    take,
    tick() {
      frame.tick(1000, 0.016, 1000);
      return take();
    },
  };
}

const BEFORE_THE_TURN: StepName[] = [
  'updateBoardFlip',
  'updateAdminBotDecisions',
  'updateDeathmatchSpeed',
  'reconcileLevelCompletion',
];
const TURN: StepName[] = [
  'updateVersusHallucinations',
  'updateDemoBot',
  'updateAdminBot',
  'updateTimer',
  'updateLavaHeatTimer',
  'updateCursedStatueTimer',
  'updateBlackHoleField',
  'updateVersusTimedAttacks',
  'updateHookStealTimers',
  'updateFall',
  'revealMysteriesNearCurrent',
  'refreshPushGravity',
];
const BOARD: StepName[] = [
  'updateMouseAimGuide',
  'updateGravityLerp',
  'updateAnvilSequences',
  'updateDyingBlocks',
  'startPendingBombEarthquakeIfReady',
  'updateEarthquake',
  'resolveBoard',
  'repairIdleGameplayIfNeeded',
];
const EFFECTS: StepName[] = [
  'updateBoardClear',
  'updateVersusParasites',
  'updateClosingPortals',
  'updateSkullAwakenedFx',
  'updateCursedStatueAwakenedFx',
  'updateSkullDeathAnim',
  'updateJokerTransforms',
  'updateGearRotationAnims',
  'updateGearIndicatorAnims',
  'updateOrientationMismatchShakes',
  'updateMysteryReveals',
  'updateLuckyHalo',
  'updateBlackHoleVisuals',
  'syncLavaHeatVisuals',
  'updateLavaSizzleFx',
  'updateIceFrostTrailFx',
  'updateMaterialConversionFx',
  'updateCentinelBrickGlow',
  'tickHookScoreAnim',
  'flushDeferredXPRewardIfReady',
];
/** Whatever the frame did, or left. */
const LAST: StepName[] = ['syncEnvironmentalProtectionVisuals', 'syncItemAvailability'];
/**
 * A plain running game. Steps that need versus, co-op, inferno, a shrink zone, a rising wall or
 * the mess are missing here, and the tests below use that to single them out.
 */
const ALL = [...BEFORE_THE_TURN, ...TURN, ...BOARD, ...EFFECTS, ...LAST];
const without = (steps: StepName[], ...left: StepName[]) => steps.filter((name) => !left.includes(name));

describe('the order of a frame', () => {
  // A game that isn't running skips `updateBoardFlip` as well as the turn, because the frame asks
  // `running` before it calls that step. An unsettled board holds back both bot steps and nothing
  // else.
  test.each<[string, Situation, StepName[]]>([
    ['running', {}, ALL],
    ['paused', { paused: true }, ['updateMouseAimGuide', ...LAST]],
    ['held by a co-op dialog', { coopModalBlocked: true }, ['updateMouseAimGuide', ...LAST]],
    [
      'exchanging boards',
      { boardExchange: true },
      ['updateVersusBoardExchange', 'updateMouseAimGuide', ...LAST],
    ],
    [
      'not running',
      { running: false },
      [...without(BEFORE_THE_TURN, 'updateBoardFlip'), ...BOARD, ...EFFECTS, ...LAST],
    ],
    [
      'waiting for a turned board',
      { boardFlipSettling: true },
      without(ALL, 'updateAdminBotDecisions', 'updateAdminBot'),
    ],
  ])('%s', (_, situation, steps) => {
    expect(setup(situation).tick()).toEqual(steps);
  });

  test('a turn of the board takes the whole frame', () => {
    expect(setup({}, { updateBoardFlip: () => true }).tick()).toEqual(['updateBoardFlip', ...LAST]);
  });

  test('the attacks of a match have their places', () => {
    // Shrink zone and rising wall are both on, but the board moves in one way per frame and the
    // zone is asked first. So `updateVersusWallRise` is missing from the list, and
    // `updateGravityLerp` doesn't run either.
    const steps = setup({ versus: true, shrinkZone: true, wallRise: true, versusMess: true }).tick();
    expect(steps.filter((name) => !ALL.includes(name))).toEqual([
      'startNextVersusWallAttack',
      'startNextVersusShrinkZoneAttack',
      'startNextVersusMessAttack',
      'updateVersusIncomingInvasion',
      'updateVersusShrinkZone',
      'updateVersusMess',
    ]);
    expect(steps).not.toContain('updateGravityLerp');
  });

  test('a clock that ends the game leaves the piece where it is', () => {
    const { game, on, tick } = setup();
    on.updateTimer = () => {
      game.running = false;
    };
    // The frame asks `running` again before each later step of the turn, so everything from
    // `updateLavaHeatTimer` to `refreshPushGravity` drops out, while board and effects still run.
    expect(tick()).toEqual(without(ALL, ...TURN.slice(TURN.indexOf('updateTimer') + 1)));
  });

  test('a released frame does nothing', () => {
    const { frame, tick } = setup();
    frame.release();
    // Not even the two closing steps run, since a released session returns before it begins a
    // frame.
    expect(tick()).toEqual([]);
    expect(frame.active).toBe(false);
  });
});

describe('a failure', () => {
  // The four phases a recovery can make up for, in the order in which it does so.
  const ESSENTIAL: StepName[] = [
    'updateFall',
    'updateGravityLerp',
    'resolveBoard',
    'repairIdleGameplayIfNeeded',
  ];
  // Shrink zone and rising wall stay out, because either would replace `updateGravityLerp`; they
  // get rows of their own below.
  const MATCH: Situation = { versus: true, coop: true, inferno: true, versusMess: true };
  const newSteps = (situation: Situation) => without(setup(situation).tick(), ...ALL);

  test.each<[StepName, Situation]>([
    ...ALL.map((name): [StepName, Situation] => [name, {}]),
    ...newSteps(MATCH).map((name): [StepName, Situation] => [name, MATCH]),
    ['updateVersusShrinkZone', { shrinkZone: true }],
    ['updateVersusWallRise', { wallRise: true }],
  ])('of %s is reported, runs nothing twice, and the game goes on', (broken, situation) => {
    // A second, unbroken game in the same situation gives the order to compare with.
    const whole = setup(situation).tick();
    const { on, frame, take } = setup(situation);
    const reports: string[] = [];
    const quiet = () => {};
    const loop = createAppRenderLoop({
      ...Object.fromEntries(
        [
          'updateMenu',
          'updateInput',
          'updateCardFlips',
          'updateHiddenRewards',
          'updateSecretClue',
          'updateSecretGoggles',
          'accumulateRankingDuration',
          'accumulateGameplayTime',
        ].map((name) => [name, quiet]),
      ),
      now: () => 0,
      advanceBotSimulation: (now: number) => now,
      gameplayActive: () => true,
      isVersus: () => false,
      isCoop: () => false,
      isBot: () => true,
      tickGameplay: frame.tick,
      recoverGameplayFault: frame.recoverAfterError,
      reportError: (label: string) => void reports.push(label),
    } as unknown as AppRenderLoopHooks);

    on[broken] = fail;
    loop.tick(16);
    const steps = take();
    expect(reports).toEqual(['Render loop recovered']);
    // Frame and recovery write into the same list, so a phase run by both would make it longer
    // than its set. If `updateFall` breaks, it is already marked as begun and the recovery starts
    // with gravity.
    expect(steps).toHaveLength(new Set(steps).size);
    // Under a shrink zone or a rising wall the whole frame has no `updateGravityLerp`, so it isn't
    // asked for there.
    expect(steps).toEqual(expect.arrayContaining(ESSENTIAL.filter((name) => whole.includes(name))));
    expect(steps).toContain('syncEnvironmentalProtectionVisuals');

    on[broken] = quiet;
    loop.tick(32);
    // Once the step works again, the next frame is complete: no mark of the failed one is left
    // over.
    expect(take()).toEqual(whole);
    expect(reports).toHaveLength(1);
  });

  test('in the repair itself does not stop what comes after it', () => {
    // The timer breaks the frame before the fall, so all four phases are still owed; gravity then
    // fails a second time, inside the repair.
    const { frame, take } = setup({}, { updateTimer: fail, updateGravityLerp: fail });
    expect(() => frame.tick(0, 0.016, 0)).toThrow('broken');
    take();
    expect(frame.recoverAfterError()).toEqual([{ name: 'gravity', error: new Error('broken') }]);
    expect(take()).toEqual(ESSENTIAL);
    // The first recovery closes the interrupted frame, so a second call finds nothing owed.
    expect(frame.recoverAfterError()).toEqual([]);
    expect(take()).toEqual([]);
  });

  // The aim guide is reached in each of these situations, so each frame really breaks. With
  // `boardFlipActive` the turn has already run by then, yet gravity, resolution and idle repair
  // are still owed and must stay undone.
  test.each<Situation>([
    { paused: true },
    { running: false },
    { coopModalBlocked: true },
    { boardExchange: true },
    { boardFlipActive: true },
  ])('while the piece is held repairs nothing: %o', (situation) => {
    const { frame, take } = setup(situation, { updateMouseAimGuide: fail });
    expect(() => frame.tick(0, 0.016, 0)).toThrow();
    take();
    expect(frame.recoverAfterError()).toEqual([]);
    expect(take()).toEqual([]);
  });
});
