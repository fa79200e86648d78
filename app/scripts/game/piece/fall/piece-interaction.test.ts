/*
 * Runs the real sessions of the composition on boards drawn as text, with scene, sound and award
 * ports replaced by stubs. Setup ties the bench and the composition together in both directions,
 * then returns helpers that advance frames and collect the recorded calls. The tests cover
 * braking, mystery blocks, jokers, portals and hooks, and judge them by the resulting grid or by
 * the order of those calls. In the drawings used here the last line is row 13.
 */
import { Object3D } from 'three';
import { expect, test } from 'vitest';
import { HOOK_TYPE, HOURGLASS_GOLD_TYPE, PORTAL_TYPE } from '../../../rules/block-table';
import { slotX, slotY } from '../../../rules/slot-center';
import { extendPorts } from '../../../runtime/extend-ports';
import { createObstacleCells } from '../../blocks/obstacle-cells';
import { drawnCell, expectBoard } from '../../board/board-drawing.fixture';
import type { SceneObject } from '../../board/types';
import { type PieceBenchOptions, pieceBench } from '../piece.fixture';
import type { FallingPiece } from '../types';
import { createPieceInteractionComposition } from './piece-interaction-composition';
import type { PieceInteractionPorts } from './piece-interaction-types';

const FRAME_SECONDS = 1 / 60;
const nothing = (): void => {};
const no = (): boolean => false;

/** The whole composition on a drawn board: every session is the real one. */
function setup(drawing: string, options: PieceBenchOptions & { brakeCost?: number } = {}) {
  const { brakeCost = 0, ...pieceOptions } = options;
  const calls: string[] = [];
  // Records the name of a call with its plain values and leaves out objects and undefined. An
  // update of the meter with a piece, true and a delta is thus noted as "meter true" and the
  // number.
  const note =
    (call: string) =>
    (...values: unknown[]) =>
      void calls.push(
        [call, ...values.filter((value) => typeof value !== 'object' && value !== undefined)].join(' '),
      );

  // The piece options come after the default drop time and can override it, but not the services
  // and specials below. The callbacks mention the interaction before it exists, so the bench must
  // not call them until setup has built it.
  const bench = pieceBench(drawing, {
    dropMs: 100,
    ...pieceOptions,
    services: { mysteryReveals: () => interaction._mysteryRevealSession.reveals },
    specials: {
      jokerTransforms: () => interaction._jokerTransformSession.transforms,
      hasPour: () => interaction._materialConversionView.hasPour(),
      resolvePortals: () => interaction._portalTravelerSession.resolveBoardEntries(),
      resolveJokers: () => interaction._jokerTransformSession.resolveBoardJokersIfSettled(),
      resolveMysteryReveals: () => interaction.resolveMysteryRevealsIfSettled(),
      update(delta) {
        interaction.updateClosingPortals(delta);
        interaction.updateJokerTransforms(delta);
        interaction.updateMysteryReveals(delta);
        interaction.updateMaterialConversionFx(delta);
      },
    },
    ports: {
      _portalTravelerSession: {
        checkAtColumn: (col: number) => interaction._portalTravelerSession.checkAtColumn(col),
        tryStartCurrentApproach: (y: number) => interaction._portalTravelerSession.tryStartCurrentApproach(y),
      },
    },
  });
  const { rules, api } = bench;
  const { gameBoard } = rules;
  const cols = () => gameBoard.grid[0].length;
  const scene = new Object3D();
  const group = () => new Object3D();
  const awards = { pendingHookStealPoints: 0, stageHookSteal: note('award'), showHookSteal: note('steal') };
  // The limit may be null, which stands for a level without one.
  const runProgress = { score: 1000, activeLevelConfig: { timeMs: 0 as number | null } };
  const obstacles = createObstacleCells({ applyHiddenRewardToBlockCell: (cell) => cell });

  // Later keys win: the stubs written out here replace methods of the same name from the spread
  // services.
  const ports = {
    ...rules.services,
    ...api,
    ...obstacles,
    _boardDimensions: { cols: cols() },
    _boardMatchRules: { landingMatchCellsBeforeGearTurn: rules.services._landingMatchCellsBeforeGearTurn },
    _earthquakeSession: { state: null, resolutionPending: false },
    _fallingIceContact: { trySlide: no },
    _hudAwards: awards,
    _levelCompletionState: { timerFrozen: false },
    _runProgress: runProgress,
    _pulseHookShield: note('pulse'),
    _stageHookSteal: note('stage'),
    _gearIndicatorFrontMesh: () => null,
    _clearLavaHeatBeforeCellRemoval: nothing,
    _maybeShowSpecialIntroForCurrent: no,
    _updateBombBlastOverlay: nothing,
    activeTypeCount: () => 6,
    cellPos: (row: number, col: number) => ({ x: slotX(col, cols()), y: slotY(row), z: 0 }),
    createFixedBrickGroup: group,
    createFixedBrickDamagedGroup: group,
    createFixedSteelGroup: group,
    playCoopBrakeSound: note('brake'),
    playJokerSuctionSound: nothing,
    playJokerTransformSound: nothing,
    playMetalPourConvertSound: nothing,
    playPortalEntrySound: nothing,
    playPortalExitSound: nothing,
    playSandConvertSound: nothing,
    revealBrickHiddenReward: no,
    scene,
    setObjOpacity: nothing,
    updatePortalGlow: nothing,
    land: () => interaction._landingResolver.land(),
  };
  // The cast is needed because the stubs cover only part of the port type. A port that a new test
  // reaches may have to be added above.
  const interaction = createPieceInteractionComposition(
    extendPorts(bench, ports) as unknown as PieceInteractionPorts,
    {
      createCoopBrakeView: () => ({ update: note('meter'), clear: note('no meter') }),
      spendCoopBrake: (_: FallingPiece, fromY: number) => {
        calls.push(`pay from ${fromY}`);
        return brakeCost;
      },
      coopBrakeRemaining: () => 1,
    },
  );

  return {
    bench,
    interaction,
    ports,
    awards,
    runProgress,
    gameBoard,
    // Empties the list as it returns it, so each check sees only the calls made since the last
    // one.
    take: () => calls.splice(0),
    /** Lets the game run for so long, frame by frame. */
    run(seconds: number): void {
      // The small tolerance keeps rounding leftovers from adding a frame: 0.2 seconds should give
      // 12 frames and not 13.
      for (let left = seconds; left > 1e-9; left -= FRAME_SECONDS) {
        if (bench.modes.running) interaction.updateFall(FRAME_SECONDS);
        // Running is asked again because the fall just before may have ended the game.
        if (bench.modes.running) interaction.revealMysteriesNearCurrent();
        rules.frame(FRAME_SECONDS * 1000);
      }
    },
  };
}

test('the brake costs what the piece really fell, and only in co-op', () => {
  const { bench, interaction, take } = setup('. . . .', { piece: 'a', brakeCost: 0.1 });
  Object.assign(bench.api._gamepadGameplay, { brakeHeld: true });
  interaction.updateFall(FRAME_SECONDS);
  expect(bench.piece.coopBrakeHeld).toBe(false);
  bench.modes.coop = true;
  // Drops what the frame outside co-op recorded, so that the next check sees the co-op frame
  // alone.
  take();
  const fromY = bench.piece.vy;
  interaction.updateFall(FRAME_SECONDS);
  expect(bench.piece.coopBrakeHeld).toBe(true);
  // The cost of 0.1 is above zero, so the sound plays. It gets the remaining 1 cell divided by the
  // capacity, and 0.25 means a capacity of 4 cells.
  expect(take()).toEqual([`pay from ${fromY}`, `meter true ${FRAME_SECONDS}`, 'brake 0.25']);
  bench.rules.gameBoard.current = null;
  interaction.updateFall(FRAME_SECONDS);
  // Without a piece nothing is paid and no sound plays; the meter is only cleared.
  expect(take()).toEqual(['no meter']);
});

test('a mystery block near the piece turns to sand, which ends no turn', () => {
  // The slow drop keeps the piece in the air for the whole test, so the conversion happens during
  // its fall.
  const falling = { piece: 'a', col: 3, row: 10, dropMs: 2000 };
  const { bench, gameBoard, run } = setup('. ?(Sa) . .\n. b . .', falling);
  const { piece } = bench;
  run(0.2);
  expect(gameBoard.grid[12][1]?.revealing).toBe(true);
  run(0.5);
  expectBoard(gameBoard.grid, '. #! . .');
  // Still the same object, so no landing and no spawn took place.
  expect(gameBoard.current).toBe(piece);
});

test('a joker out of a mystery block copies its neighbour and is matched', () => {
  const { gameBoard, run } = setup('. . . . .\nb ?(J) b . .', { piece: 'a', col: 3, row: 10 });
  run(3);
  // The joker between the two b blocks becomes a third, and the row of three is cleared from
  // columns 0 to 2.
  expect(gameBoard.grid[13].slice(0, 3)).toEqual([null, null, null]);
});

test('a piece leaves by the other portal, and both slots empty once they have closed', () => {
  const { bench, gameBoard, run } = setup('P . . .\nb . . P', { piece: 'a', row: 9 });
  const { piece } = bench;
  run(1.2);
  expect(gameBoard.current).toBe(piece);
  // The second portal stands in column 3, and the piece keeps its identity on the way through.
  expect(piece.col).toBe(3);
  run(1);
  expect(gameBoard.grid.flat().some((cell) => cell?.type === PORTAL_TYPE)).toBe(false);
});

test('a portal that closes on a board of its past leaves the new one alone', () => {
  const { interaction, gameBoard } = setup('. P . .');
  const portal = gameBoard.grid[13][1]?.obj as SceneObject;
  // Deferred removal leaves the portal in its slot until the closing ends, which gives the test
  // time to put another block there.
  interaction._animatePortalClose(portal, { gridRow: 13, gridCol: 1, deferGridRemoval: true });
  const newcomer = drawnCell('b');
  gameBoard.grid[13][1] = newcomer;
  interaction.updateClosingPortals(1);
  // The removal looks for the portal's object and not for row 13, column 1. The object is no
  // longer in the grid, so the newcomer stays.
  expect(gameBoard.grid[13][1]).toBe(newcomer);
});

test('an hourglass is no use without a time limit: the mystery block holds something else', () => {
  // Both cases hide the same hourglass, and only the limit differs: 60000 lets it through, while
  // null counts as unlimited and another type is chosen.
  for (const { timeMs, type } of [
    { timeMs: 60000, type: HOURGLASS_GOLD_TYPE },
    { timeMs: null, type: 6 },
  ]) {
    const { interaction, gameBoard, runProgress } = setup('. ?(H3) . .', { piece: 'a', row: 11 });
    runProgress.activeLevelConfig.timeMs = timeMs;
    interaction.revealMysteriesNearCurrent();
    expect(gameBoard.grid[13][1]?.mysteryTargetType).toBe(type);
  }
});

test('mystery blocks stay shut while a versus wall rises', () => {
  const { interaction, ports } = setup('. ? . .', { piece: 'a', row: 11 });
  // Any object counts as a rising wall here, since the composition only asks whether there is one.
  ports._versusAttackState.wallRise = { moving: [] } as never;
  expect(interaction.revealMysteriesNearCurrent()).toBe(false);
  ports._versusAttackState.wallRise = null;
  expect(interaction.revealMysteriesNearCurrent()).toBe(true);
});

test('a hook takes only what no other theft has taken, and shows it on the board first', () => {
  const { interaction, awards, bench, gameBoard, take } = setup('K . .\n# . .');
  const steal = () => {
    // Three steps of very different length, so that a hook can pass through several stages within
    // one call.
    for (const seconds of [10, 2, 0.1]) interaction._updateHookStealTimers(seconds);
    return take();
  };
  expect(gameBoard.grid[12][0]?.type).toBe(HOOK_TYPE);
  awards.pendingHookStealPoints = 1000;
  // The score is 1000 and all of it is pending, so nothing is left to take and the hook does not
  // even begin.
  expect(steal()).toEqual([]);
  awards.pendingHookStealPoints = 0;
  bench.rules.boardLevelState.hookShieldActive = true;
  expect(steal()).toEqual(['pulse']);
  bench.rules.boardLevelState.hookShieldActive = false;
  // For each stage the board view is told before the awards, in the order in which the
  // composition's stage callback calls them.
  expect(steal().slice(0, 4)).toEqual(['stage begin 0', 'award begin 0', 'stage light 5', 'award light 5']);
  bench.modes.paused = true;
  // A pause makes the step inactive, so even ten seconds move no hook.
  expect(steal()).toEqual([]);
});
