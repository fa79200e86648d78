/*
 * Extends the impact bench with lava heat, cursed statues and black holes, all driven by a
 * simulated clock, so that tests can play minutes without waiting. The controllers call each other
 * and the bench through closures, and their sounds and effects end up as text in the shared
 * `events` list. Each frame first runs the timeouts that are due, then the three clocks while the
 * game runs, then the bench below, and last the heat visuals. The numbers in `cards` are read anew
 * on each call, so a test can change them between frames.
 */
import { Object3D, Texture } from 'three';
import { slotX, slotY } from '../../rules/slot-center';
import { createBlackHoleRuntimeController } from './black-hole/runtime-controller';
import { type ImpactBenchOptions, impactBench } from './impact.fixture';
import { createLavaHeatController } from './lava/heat-controller';
import { createLavaHeatVisuals } from './lava/heat-visuals';
import { createObstacleCells } from './obstacle-cells';
import { createCursedStatueRules, cursedStatueCurseIntervalMs } from './statue/rules';
import { createCursedStatueSpread } from './statue/spread';

const FRAME_SECONDS = 1 / 60;
const nothing = (): void => {};

export interface ClockBlocksBenchOptions extends ImpactBenchOptions {
  /** Active Lava Insulator, Contained Curse and Calm Seal cards. */
  insulators?: number;
  contained?: number;
  seals?: number;
  /** How much faster than the board the clocks run. */
  clockSpeed?: number;
}

/** The rules of the board with everything on it that acts by the clock: lava, cursed statues, black holes. */
export function clockBlocksBench(drawing: string, options: ClockBlocksBenchOptions = {}) {
  const cards = { insulators: 0, contained: 0, seals: 0, ...options };
  // Only the three board clocks get the faster time; timeouts, the bench and the heat visuals keep
  // the plain frame length. With a `clockSpeed` of 10 a frame adds 1/6 of a second to the clocks,
  // but 1/60 to the rest.
  const clockSeconds = FRAME_SECONDS * (options.clockSpeed ?? 1);
  const timers = new Map<number, { at: number; run(): void }>();
  let lastTimer = 0;
  let playedMs = 0;

  const game = impactBench(drawing, {
    piece: 'a',
    ...options,
    services: {
      // `heat` is a constant from further down, so it may be looked up only when the service is
      // called; passing its method directly would throw here.
      _clearLavaHeatBeforeCellRemoval: (cell) => heat.clearBeforeRemoval(cell),
      _cursedStatueCanWake: (row, col, above) => statues.canWake(row, col, above),
      ...options.services,
    },
  });
  const { bench, grid, events } = game;
  // Makes a callback that logs a fixed name, so that tests can compare the order of effects.
  const note = (event: string) => () => void events.push(event);
  const cellPos = (row: number, col: number) => ({ x: slotX(col, grid()[0].length), y: slotY(row) });
  const remove = (obj: Object3D) => void bench.removed.add(obj);

  const lava = createLavaHeatController({
    running: () => bench.runMode.running,
    paused: () => false,
    current: () => bench.gameBoard.current,
    earthquakeActive: () => game.earthquake.state !== null,
    bombEarthquakeQueued: () => false,
    heatElapsedMs: () => bench.boardLevelState.lavaHeatElapsedMs,
    setHeatElapsedMs(ms) {
      bench.boardLevelState.lavaHeatElapsedMs = ms;
    },
    grid,
    lavaResist: () => cards.insulators,
    spawnSizzle: nothing,
    clearSizzleForCell: nothing,
    // Lava and heat visuals need each other. Lava is built first and reaches `heat` through
    // closures, while the visuals can take the methods of `lava` as they are.
    coolCell: (cell, pulses) => heat.cool(cell, pulses),
    clearHeatBeforeRemoval: (cell) => heat.clearBeforeRemoval(cell),
    detonateBomb: game.actions.detonateBombCellByAnvil,
    killBlock: remove,
    revealHiddenReward: bench.services.revealBrickHiddenReward,
    playSizzleSound: note('sizzle'),
    playBurnSound: note('burn'),
    playWoodenCrateBreakSound: note('crate'),
    applyGravity: bench.gravity.apply,
    currentGravityBlockers: bench.pushedBoard.currentGravityBlockers,
    pushedBoardState: () => bench.pushed,
    newCascadeState: bench.cascades.newState,
  });
  const heat = createLavaHeatVisuals({
    eligibleCell: lava.eligibleCell,
    heatStepForCell: lava.heatStepForCell,
    burnThreshold: lava.burnThreshold,
    getTexture: () => new Texture(),
    getGrid: grid,
    getHeatElapsedMs: () => bench.boardLevelState.lavaHeatElapsedMs,
    clearSizzleForCell: nothing,
    clearSizzle: nothing,
  });

  const statues = createCursedStatueRules({ getGrid: grid, refreshTexture: nothing });
  const spread = createCursedStatueSpread({
    ...statues,
    getGrid: grid,
    isRunning: () => bench.runMode.running,
    getIntervalMs: () => cursedStatueCurseIntervalMs(cards.contained),
    canAdvanceTimer: lava.canAdvanceTimer,
    shieldCount: () => cards.seals,
    clearLavaHeat: heat.clearBeforeRemoval,
    animateInfection: note('curse'),
    // An emergence needs real drawing, so a test that gets this far fails at once.
    animateEmergence: () => {
      throw new Error('nothing can be drawn here');
    },
    playSound: nothing,
    refreshTexture: nothing,
    killBlock: remove,
    createGroup: () => new Object3D(),
    createFixedObstacleCell: createObstacleCells({ applyHiddenRewardToBlockCell: (cell) => cell })
      .createFixedObstacleCell,
    cellPos,
    applyPosTilt: nothing,
    addToScene: nothing,
    startTimeout(run, delayMs = 0) {
      // The due time counts played milliseconds, not real ones: a delay of 90 ms set before the
      // first frame runs in the sixth, at 100 ms. Ids start at 1, so the 0 that `cancelTimeout`
      // falls back to matches no timer.
      timers.set(++lastTimer, { at: playedMs + delayMs, run });
      return lastTimer;
    },
    cancelTimeout: (timer) => void timers.delete(timer ?? 0),
  });

  const holes = createBlackHoleRuntimeController({
    scene: new Object3D(),
    getGrid: grid,
    rows: grid().length,
    getCols: () => grid()[0].length,
    cellPos,
    getVisuals: () => ({
      centerFor: () => ({ x: 0, y: 0 }),
      grow: (_core, previous, next) => void events.push(`hole ${previous.size} to ${next.size}`),
      absorb: ({ obj }) => remove(obj),
      update: nothing,
    }),
    clearLavaHeat: heat.clearBeforeRemoval,
    removeSceneObject: remove,
    showFloatingText: (text) => void events.push(text),
    translate: (key) => key,
    playGrow: nothing,
    playWarning: (secondsLeft) => void events.push(`warning ${secondsLeft}`),
    playPulse: note('pulse'),
    applyGravity: () => bench.gravity.apply(),
    invalidateBotPlan: nothing,
    isRunning: () => bench.runMode.running,
  });

  function frame(): void {
    playedMs += FRAME_SECONDS * 1000;
    // A timer leaves the map before it runs, so it fires once even if its callback sets a new one.
    // A map also visits entries added during the loop, so a timeout without delay that is set here
    // still runs in this frame.
    for (const [timer, { at, run }] of timers) {
      if (at > playedMs) continue;
      timers.delete(timer);
      run();
    }
    // The clocks stand still once the game stops, while timeouts and the bench go on.
    if (bench.runMode.running) {
      lava.updateTimer(clockSeconds);
      spread.updateTimer(clockSeconds);
      holes.updateField(clockSeconds);
    }
    game.frame();
    heat.sync(FRAME_SECONDS);
  }

  return {
    ...game,
    cards,
    lava,
    heat,
    statues,
    spread,
    holes,
    frame,
    /** Lets time pass while the piece hangs at the top. */
    play(seconds: number): void {
      // Time is rounded to whole frames: 0.1 seconds are 6 frames.
      for (let left = Math.round(seconds / FRAME_SECONDS); left > 0; left--) frame();
    },
  };
}
