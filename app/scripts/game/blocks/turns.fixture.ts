/*
 * Builds a test bench on which a drawn board plays with gears, hooks, skull shields and board
 * flips connected, and the current piece falls. `turnsBench` first makes the base bench, then the
 * controllers that read it; the two sides refer to each other through closures. They share the
 * bench's grid, current piece, score and clock. `frame` is the one step of time: the flip gets it
 * first, and only if it isn't turning do the board and then the piece move. `fallOnBench` can also
 * be used alone, for just the fall.
 */
import { Mesh } from 'three';
import { BOARD_FLIP_TYPE, HOOK_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { slotX, slotY } from '../../rules/slot-center';
import { type DrawnBenchOptions, drawnBench, joinSpecials } from '../board/drawn.fixture';
import type { RulesBench } from '../board/rules.fixture';
import type { Grid, SceneObject } from '../board/types';
import type { FallingPieceServices } from '../piece/fall/falling-piece-services';
import { createFallingPieceUpdater } from '../piece/fall/falling-piece-updater';
import type { HookStealStep } from '../piece/fall/piece-interaction-types';
import { blockLook } from '../render/block-look';
import { type BoardFlipSessionDeps, createBoardFlipSession } from './board-flip/session';
import { createGearAnimationController } from './gear/animation-controller';
import { advanceSteampunkGearsOnLanding } from './gear/landing-count';
import { createGearMatchSession } from './gear/match-session';
import { createGearRotationPolicy } from './gear/rotation-policy';
import { advanceHookStealTimers } from './hook-steal';
import { createSkullShieldRetention } from './skull/shield-retention';

const FRAME_SECONDS = 1 / 60;
/**
 * At 60 frames a second, a freely falling piece covers 12 / 60 = 0.2 cells a frame.
 */
const FALL_SPEED = 12;
const nothing = (): void => {};
const no = (): boolean => false;

export interface TurnsBenchOptions extends DrawnBenchOptions {
  /** Cells that the drawing doesn't mark as the player's belong to the level's design. */
  authored?: boolean;
  /** Nothing is drawn, so nothing is seen turning. */
  headless?: boolean;
  flip?: Partial<BoardFlipSessionDeps>;
  /**
   * Replaces single entries of the hook step. With an own `steal`, the default entries in `stolen`
   * and the deduction from the bench's score fall away.
   */
  hooks?: Partial<HookStealStep>;
  /** What the fall of the piece meets in special blocks. */
  fall?(bench: RulesBench): Partial<FallingPieceServices>;
}

/** Gives blocks the faces that gears turn. */
function dress(grid: Grid): void {
  // Runs on each board update as well as at the start, so blocks that came later get a face too.
  // `??=` keeps a mesh that exists, and with it the angle that a gear has given it.
  for (const cell of grid.flat()) {
    if (!cell || cell._blackHoleSegment) continue;
    const look = blockLook(cell.obj);
    if (cell.kind === 'steampunk_gear') look.brickMesh ??= new Mesh();
    else look.blockFrontMesh ??= new Mesh();
  }
}

/** The fall of the piece by the real rules, without anything that a player does. */
export function fallOnBench(bench: RulesBench, own: Partial<FallingPieceServices> = {}) {
  const { collision, gameBoard, services } = bench;
  // Input, ice, portals, anvils and effects are stubbed; grid, collisions and landing come from
  // the bench. `own` is spread last and can put any of them back.
  return createFallingPieceUpdater({
    current: () => gameBoard.current,
    ghostObj: () => gameBoard.ghostObj,
    grid: () => gameBoard.grid,
    cols: () => gameBoard.grid[0].length,
    earthquakeActive: services.earthquakeActive,
    invasionPiece: () => null,
    wallRising: no,
    // Lower than any height, so no wall holds the piece up.
    _versusWallCurrentSupportY: () => -Infinity,
    cellBlocksCurrentAt: collision.cellBlocksCurrentAt,
    cellSupportsCurrentAt: collision.cellSupportsCurrentAt,
    calcGhostRow: collision.ghostRow,
    visualCurrentRow: collision.visualCurrentRow,
    currentY: collision.currentY,
    currentFallCellsPerSecond: () => FALL_SPEED,
    _tryBufferedMove: nothing,
    _tryBufferedMoveThroughFall: nothing,
    _updateCurrentPushBlockedTilt: nothing,
    applyPosTilt: nothing,
    _resolveCoopVerticalContact: no,
    tryStartIceSlide: no,
    _emitIceFrostTrail: nothing,
    _finishIceFrostTrail: nothing,
    _tryStartCurrentPortalApproach: no,
    _startPortalApproach: no,
    _updatePortalAnim: nothing,
    updatePortalGlow: nothing,
    _collectBoardItemAt: services._collectBoardItemAt,
    _maybeShowSpecialIntroForCurrent: no,
    _updateBombBlastOverlay: nothing,
    land: bench.land,
    hasSlot: bench.hasSlot,
    playLandSound: nothing,
    addCurrentAnvilFallStrength: nothing,
    resolveCurrentAnvilImpact: no,
    shouldAnimateAnvilResistanceImpact: no,
    placeCurrentAnvilOnBoard: () => null,
    createAnvilResistanceImpactFx: () => null,
    updateAnvilResistanceImpactFx: () => true,
    anvilCellResistance: () => 1,
    triggerAnvilSkullGameOver: no,
    activateAnvilBelow: no,
    isResolvingCombo: no,
    finishTurnWithLavaHeatOrSpawn: services.finishTurnWithLavaHeatOrSpawn,
    ...own,
  });
}

/** The rules of the board with board flips, gears and hooks at work, and a piece that really falls, for tests. */
export function turnsBench(drawing: string, options: TurnsBenchOptions = {}) {
  // Read through functions because `bench` is assigned only below, and because the current piece
  // changes during play.
  const grid = () => bench.gameBoard.grid;
  const cols = () => grid()[0].length;
  const current = () => bench.gameBoard.current;
  const cellPos = (row: number, col: number) => ({ x: slotX(col, cols()), y: slotY(row), z: 0 });
  const stages: string[] = [];
  const stolen: number[] = [];

  const bench: RulesBench = drawnBench(drawing, {
    ...options,
    services: {
      advanceSteampunkGearsOnLanding,
      // These wrappers look up `gears`, `policy`, `gearMatches` and `skulls` when called. Passing
      // the methods directly would throw, as those constants are set only after `drawnBench` has
      // returned; for the same reason, nothing may call the wrappers while the bench is being
      // built.
      _isGearRotationActiveFor: (gear, block) => gears.isRotationActiveFor(gear, block),
      _triggerGearTwitchAnim: (gear, block, count) => gears.twitch(gear, block, count),
      _triggerGearRotationAnim: (row, col, cell, gear, rotation) =>
        gears.rotate(row, col, cell, gear, rotation),
      _isGearOrientableCell: (cell) => policy.isOrientableCell(cell),
      _deferMatchesUntilGearAnimationsFinish: (landing) =>
        gearMatches.defer(landing as Parameters<typeof gearMatches.defer>[0]),
      isSkullShieldRetained: (skull) => skulls.isProtected(skull),
      ...options.services,
    },
    specials: joinSpecials(
      {
        // Faces come first, since the gear animation turns meshes. `skulls.refresh` comes last and
        // sees the grid after gears and hooks have acted.
        update(delta) {
          if (!options.headless) dress(grid());
          gears.update(delta);
          updateHooks(delta);
          skulls.refresh();
        },
      },
      options.specials,
    ),
  });
  const { services, boardLevelState, pushed, cascades, gravitySession } = bench;

  const skulls = createSkullShieldRetention({
    grid,
    setTexture: nothing,
    normalTexture: nothing,
    shieldTexture: nothing,
  });
  const gears = createGearAnimationController({
    getGrid: grid,
    findGridCellRef: bench.findCellRef,
    setBlockVisualRotation(_obj, front, angle) {
      front.rotation.z = angle;
    },
    updateGearIndicators: nothing,
    playRotateSound: nothing,
  });
  // The spread of `cascades` comes first, so the entries named below win where both have the same
  // key.
  const gearMatches = createGearMatchSession({
    ...cascades,
    pending: () => boardLevelState.pendingGearMatchResolutions,
    running: () => bench.runMode.running,
    findGridCellRef: bench.findCellRef,
    isMatchableCell: bench.isMatchableCell,
    resolvingCombo: () => boardLevelState.resolvingCombo,
    setResolvingCombo: services.setResolvingCombo,
    newCascadeState: cascades.newState,
    processMatchWave: services.processMatchWave,
    cascadeWaveHadMatches: cascades.waveHadMatches,
    addCascadeWaveScore: cascades.addWaveScore,
    current,
    currentGravityBlockers: bench.pushedBoard.currentGravityBlockers,
    pushedGravityHoldBlockers: bench.pushedBoard.gravityHoldBlockers,
    playMatchSound: nothing,
    setBoardIceAsyncResolution(value) {
      boardLevelState.iceAsyncResolution = value;
    },
  });
  const policy = createGearRotationPolicy({
    grid,
    current,
    ghost: () => bench.gameBoard.ghostObj,
    running: () => bench.runMode.running,
    outboundInvasion: () => null,
    sendInvasionControl: no,
    normalizedRotation: services._normalizedBlockRotation,
    frontMesh: ({ obj }) => blockLook(obj).blockFrontMesh ?? null,
    setIndicator: nothing,
    notchEligible: no,
    cancelAnimations: gears.cancelFor,
    addAnimation: gears.add,
    setVisualRotation(_obj, front, angle) {
      front.rotation.z = angle;
    },
    playSound: nothing,
  });

  function updateHooks(delta: number): void {
    advanceHookStealTimers({
      grid: grid(),
      rows: BOARD_ROWS,
      cols: cols(),
      delta,
      active: bench.runMode.running,
      hookType: HOOK_TYPE,
      chargeMs: 2000,
      drainMs: 100,
      cooldownMs: 10000,
      protectedFromHooks: false,
      availableScore: () => bench.score,
      pointsForCell: () => 5,
      cellPos,
      pulseShield: nothing,
      stage: (kind, _hook, _target, points) => void stages.push(`${kind} ${points}`),
      // Settles the theft at once: the score drops and `done` runs within the same call, with no
      // flight to wait for. `stolen` keeps the amounts in order.
      steal(points, _x, _y, _hook, done) {
        stolen.push(points);
        bench.score -= points;
        done();
        return null;
      },
      ...options.hooks,
    });
  }

  const flip = createBoardFlipSession({
    grid,
    current,
    rows: BOARD_ROWS,
    cols,
    boardFlipType: BOARD_FLIP_TYPE,
    cellPos,
    now: () => bench.timeMs,
    // A flip waits until the board has settled and nothing listed here is under way. Absent parts
    // don't block: without a joker source the length is undefined, and without a current piece the
    // portal and ice tests pass.
    canFlip: () =>
      gravitySession.settledReady() &&
      !pushed.pendingBoardMatch &&
      !pushed.cascade &&
      !boardLevelState.resolvingCombo &&
      !services.earthquakeActive() &&
      services.mysteryReveals().length === 0 &&
      !options.specials?.jokerTransforms?.().length &&
      !current()?.portalAnim &&
      !current()?.iceSlide,
    markLanding: bench.contacts.landing.markGravityLanding,
    markMotion: gravitySession.markMotion,
    applyGravity: bench.gravity.apply,
    // Requests a match check of the board and resets `settleReadyAt`. The flag also makes
    // `canFlip` false, so another flip has to wait until it is cleared.
    pendingBoardMatch() {
      pushed.pendingBoardMatch = true;
      pushed.settleReadyAt = 0;
    },
    protectCoveredSkulls: () => skulls.retainCovered({ untilUncovered: true }),
    ...options.flip,
  });
  const { updateFall } = fallOnBench(bench, options.fall?.(bench));

  if (options.authored) {
    // Marks only the cells present now; this loop never sees blocks that land later.
    for (const cell of grid().flat()) if (cell && !cell._dropped) cell._authoredLevelCell = true;
  }
  if (!options.headless) dress(grid());

  /** One frame; `playBoard` is the part that a turn of the board holds back. */
  function frame(playBoard: (deltaSeconds: number) => void = playBoardAndPiece): void {
    if (!bench.runMode.running) return;
    // A turning board holds back everything else, so the clock is moved here, about 16.7 ms a
    // frame; the flip reads `bench.timeMs` and would otherwise see time stand still.
    if (flip.tick(FRAME_SECONDS)) bench.timeMs += FRAME_SECONDS * 1000;
    else playBoard(FRAME_SECONDS);
  }

  function playBoardAndPiece(deltaSeconds: number): void {
    bench.frame(deltaSeconds * 1000);
    // The board's step can end the run, so `running` is asked again before the piece moves.
    if (bench.runMode.running) updateFall(deltaSeconds);
  }

  return {
    bench,
    grid,
    flip,
    gears,
    gearMatches,
    policy,
    skulls,
    /** What the hooks have shown, and taken. */
    stages,
    stolen,
    updateFall,
    frame,
    // Rounds to whole frames: 0.5 seconds are 30. Once the run has ended, the remaining frames do
    // nothing.
    play(seconds: number): void {
      for (let left = Math.round(seconds / FRAME_SECONDS); left > 0; left--) frame();
    },
    /** Turns the board once, and stops before anything has fallen. */
    turnBoard(): void {
      flip.requestFlip();
      // Waits at most 600 frames, which is 10 seconds, for the turn to begin. If it hasn't begun
      // by then, the next loop is skipped and the board stays unturned.
      for (let frames = 0; frames < 600 && !flip.active; frames++) frame();
      while (flip.active) frame();
    },
    /** The flip block on the board. */
    tile(): SceneObject | undefined {
      return grid()
        .flat()
        .find((cell) => cell?.type === BOARD_FLIP_TYPE)?.obj;
    },
  };
}
