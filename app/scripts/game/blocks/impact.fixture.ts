import { Object3D } from 'three';
import { ANVIL_TYPE } from '../../rules/block-table';
import { slotX, slotY } from '../../rules/slot-center';
import { type DrawnBenchOptions, drawnBench, joinSpecials } from '../board/drawn.fixture';
import type { BenchServices } from '../board/rules.fixture';
import type { BlockType, BoardCell, SceneObject } from '../board/types';
import { type AnvilImpactServices, createAnvilContact } from '../piece/fall/falling-anvil';
import type { FallingPiece } from '../piece/types';
import { blockLook } from '../render/block-look';
import { createAnvilBoardActions } from './anvil/board-actions';
import { anvilCellResistance } from './anvil/cell';
import { createAnvilChainSession } from './anvil/chains';
import { createCurrentAnvilImpact } from './anvil/current-impact';
import { createAnvilImpactView } from './anvil/impact-view';
import { bombBlastCellsForGroup, resolveBombBlastCells } from './bomb/blast';
import { createWoodenCrateCollapse } from './crate-collapse';
import { createEarthquakeSession } from './earthquake/session';
import { isHiddenRewardContainerCell } from './hidden-reward/containers';
import { createHiddenRewardRevealSession } from './hidden-reward/reveal';
import { createObstacleCells } from './obstacle-cells';
import { createAnvilSkullContact } from './skull/anvil-contact';
import { isSkullLethalVictim } from './skull/lethality';

/**
 * In milliseconds, as `bench.frame` takes it; the falling anvil gets the same step divided by
 * 1000, in seconds.
 */
const FRAME_MS = 1000 / 60;
const nothing = (): void => {};
const no = (): boolean => false;

export interface ImpactBenchOptions extends DrawnBenchOptions {
  /** Card bonuses: reach and power of bombs, strength of crates. */
  reach?: number;
  power?: number;
  crates?: number;
  /**
   * Switches the current anvil's impact to co-op mode; what it sends then lands in `packets`.
   */
  coop?: boolean;
  /** Of the falling anvil. */
  strength?: number;
  /** Moves the falling piece in each frame; here only anvils fall by themselves. */
  playPiece?(deltaSeconds: number): void;
}

/** The rules of the board with anvils, bombs, earthquakes, skulls and crates at work, for tests. */
export function impactBench(drawing: string, options: ImpactBenchOptions = {}) {
  const { reach = 0, power = 0, crates = 0, coop = false } = options;
  /** What happened, in order: sounds, deaths, packets. */
  const events: string[] = [];
  const packets: Record<string, unknown>[] = [];
  // Returns a callback that logs the event when it is called, not when the service is wired up.
  const note = (event: string) => () => void events.push(event);
  const coopState = { localPieceId: 'me:1', playerIndex: 0 };

  // These are functions because `bench` is only assigned further down, and because the grid and
  // the piece may be replaced during a game.
  const grid = () => bench.gameBoard.grid;
  const cols = () => grid()[0].length;
  const current = () => bench.gameBoard.current;
  const cellPos = (row: number, col: number) => ({ x: slotX(col, cols()), y: slotY(row), z: 0 });
  const setCurrent = (piece: FallingPiece | null) => {
    bench.gameBoard.current = piece;
  };
  // Nothing is disposed of: a removed object is only remembered, so a test can tell whether a
  // destroyed one is still on the board.
  const remove = (obj: SceneObject) => void bench.removed.add(obj);
  // Potions and goggles are available and time counts as limited, so no reward is lost for lack of
  // use. A container with a valid hidden type therefore reveals it.
  const { reveal: revealBrickHiddenReward } = createHiddenRewardRevealSession({
    potionAvailable: () => true,
    gogglesAvailable: () => true,
    isUnlimitedTime: no,
    levelTimeMs: () => 60000,
    createBlock: () => new Object3D(),
    cellPos,
    addToScene: nothing,
    setCell(row, col, cell) {
      grid()[row][col] = cell;
    },
    // For a container in the top row, the reveal asks for row -1; the optional access answers
    // undefined instead of throwing.
    getCell: (row, col) => grid()[row]?.[col],
  });
  // The identity function leaves new obstacle cells as they are, so none gets a hidden reward by
  // this way.
  const { createFixedObstacleCell } = createObstacleCells({ applyHiddenRewardToBlockCell: (cell) => cell });
  const brickDamage = {
    removeSceneObject: remove,
    createDamagedBrick: () => new Object3D(),
    addToScene: nothing,
    syncBrickRewardOverlay: nothing,
  };
  // `reach` enters here as the radius bonus that decides which cells a blast covers. `power` takes
  // another path: it is the `bombRadiusBonus` of the state and the answer of `getBombRadiusBonus`.
  // Swapping the two would change the blast area.
  const blastCellsForGroup: BenchServices['bombBlastCellsForGroup'] = (group) =>
    bombBlastCellsForGroup(group, { grid: grid(), cols: cols(), radiusBonus: reach });

  // A test's own state and services are spread last and win over the ones given here. The
  // callbacks name `chains`, `earthquake` and `crateCollapse`, which are declared below, so none
  // of them may run while the bench is still being built; that would throw.
  const bench = drawnBench(drawing, {
    ...options,
    state: { bombRadiusBonus: power, ...options.state },
    services: {
      bombBlastCellsForGroup: blastCellsForGroup,
      resolveBombBlastCells,
      revealBrickHiddenReward,
      isHiddenRewardContainerCell,
      createFixedObstacleCell,
      _isSkullLethalVictim: isSkullLethalVictim,
      earthquakeActive: () => earthquake.state !== null,
      triggerEarthquake: (quake) => earthquake.trigger(quake),
      ...options.services,
    },
    specials: joinSpecials(
      {
        // Anvil sequences move on before the quake, so within one update the quake sees the board
        // as they left it.
        update(delta) {
          chains.updateAnvilSequences(delta);
          earthquake.update(delta);
        },
        resolveTurnEnd: () => crateCollapse.trigger(),
        resolveEarthquake: () => earthquake.resolveConsequencesIfSettled(),
        resolveAnvilImpacts: () => chains.resolveBoardAnvilImpactsIfSettled(),
      },
      options.specials,
    ),
  });

  const { services, cascades, gravity, pushedBoard, boardLevelState } = bench;
  // Shared by the quake and the crate collapse, so that both see and set the same resolving flag
  // on the board.
  const cascadeState = {
    resolvingCombo: () => boardLevelState.resolvingCombo,
    setResolvingCombo: services.setResolvingCombo,
    newCascadeState: cascades.newState,
  };
  // The blockers are asked for at each call, because they change while the board is pushed.
  const applyGravity = () => gravity.apply({ blockers: pushedBoard.currentGravityBlockers() });
  // Only asks for a match: it marks one as pending with no settling time to wait for, and leaves
  // the resolving to the bench.
  const startCascade = () => void Object.assign(bench.pushed, { pendingBoardMatch: true, settleReadyAt: 0 });
  const isResolvingCombo = () => Boolean(boardLevelState.resolvingCombo);

  const actions = createAnvilBoardActions({
    applyGravity,
    startCascade,
    ...brickDamage,
    getGrid: grid,
    getCurrent: current,
    position: cellPos,
    applyPosTilt: nothing,
    clearLavaHeat: nothing,
    killBlock: remove,
    revealBrickHiddenReward,
    isHiddenRewardContainerCell,
    blastCellsForGroup,
    getBombBlastObjects: () => [],
    getBombRadiusBonus: () => power,
    playBombExplosionSound: note('explosion'),
    coopCellChanges: {
      // Positions are copied out as pairs at once, so later moves of the cells don't alter the
      // packet.
      removing: (cells) => void packets.push({ removing: cells.map(({ row, col }) => [row, col]) }),
    },
  });
  const impactView = createAnvilImpactView({
    getCell: (row, col) => grid()[row]?.[col],
    breakSoftCell: actions.breakAnvilSoftCell,
    damageResistantCell: actions.damageResistantCell,
  });
  const triggerAnvilSkullGameOver = createAnvilSkullContact({
    resolveVersusInvaderSkullDeath: no,
    // Read at each contact, so a test may change the shields after the bench is built.
    skullShieldCount: () => bench.cardState.skullShieldCount,
    isProtectedObject: no,
    triggerSkullGameOver: (skull) => services.triggerSkullGameOver(skull as SceneObject),
  });
  const chains = createAnvilChainSession({
    getGrid: grid,
    getCols: cols,
    getCurrent: current,
    applyGravity,
    findGridCellRef: bench.findCellRef,
    normalFallCellsPerSecond: () => 10,
    isRunning: () => bench.runMode.running,
    isResolvingCombo,
    startCascade,
    // Names the impact by its effect: breaking the support comes before damaging it, and anything
    // else is a bounce. Only impacts started by the chains pass through here.
    createAnvilResistanceImpactFx(support, row, col, effect) {
      events.push(effect?.breakSupport ? 'break' : effect?.applyDamage ? 'blow' : 'bounce');
      return impactView.create(support, row, col, effect);
    },
    updateAnvilResistanceImpactFx: impactView.update,
    breakAnvilSoftCell: actions.breakAnvilSoftCell,
    damageResistantCell: actions.damageResistantCell,
    playMetalConvertSound: nothing,
    triggerAnvilSkullGameOver,
  });
  const currentImpact = createCurrentAnvilImpact({
    getCurrent: current,
    setCurrent,
    getGrid: grid,
    visualCurrentRow: bench.collision.visualCurrentRow,
    cellPos,
    applyPosTilt: nothing,
    clearCurrentPushBlockedTilt: nothing,
    // Clears just the flag on the block's look, which is enough for a test to see that the halo is
    // gone.
    detachLuckyHalo(obj) {
      blockLook(obj).luckyGlow = false;
    },
    syncHeldFastDrop: nothing,
    setLastPlacedCol: services.setLastPlacedCol,
    getGhost: () => bench.gameBoard.ghostObj,
    clearGhost() {
      bench.gameBoard.ghostObj = null;
    },
    removeSceneObject: remove,
    playMetalConvertSound: nothing,
    coopMode: () => coop,
    coopState: () => coopState,
    ensureCoopBoardCellIds: nothing,
    setCoopOwnershipHalo: nothing,
    coopSend: (kind, payload) => void packets.push({ kind, ...payload }),
  });
  // The falling anvil starts its impacts on the view directly, not through the logging wrapper of
  // the chains. Its own hits therefore add no "break", "blow" or "bounce" to `events`.
  const anvilServices: AnvilImpactServices = {
    hasSlot: bench.hasSlot,
    addCurrentAnvilFallStrength: currentImpact.addFallStrength,
    resolveCurrentAnvilImpact: currentImpact.resolve,
    shouldAnimateAnvilResistanceImpact: currentImpact.shouldAnimate,
    createAnvilResistanceImpactFx: impactView.create,
    updateAnvilResistanceImpactFx: (impact, delta) =>
      impactView.update(impact as Parameters<typeof impactView.update>[0], delta),
    anvilCellResistance,
    placeCurrentAnvilOnBoard: currentImpact.placeOnBoard,
    triggerAnvilSkullGameOver,
    activateAnvilBelow: chains.activateAnvilBelow,
    playLandSound: note('landed'),
    isResolvingCombo,
    finishTurnWithLavaHeatOrSpawn: services.finishTurnWithLavaHeatOrSpawn,
  };
  const meetSupport = createAnvilContact(
    { ...anvilServices, grid },
    { followColumn: nothing, hold: nothing },
  );
  // Holds the drop time that the quake reads and sets. It is an object, so the one handed to the
  // test shows later changes too.
  const timing = { dropMs: 1000 };
  const earthquake = createEarthquakeSession({
    ...brickDamage,
    ...cascadeState,
    grid,
    cols,
    current,
    setCurrent,
    clearCurrent: () => setCurrent(null),
    ghostObj: () => bench.gameBoard.ghostObj,
    setGhostObj(ghost) {
      bench.gameBoard.ghostObj = ghost;
    },
    visualCurrentRow: bench.collision.visualCurrentRow,
    currentTouchedRows: bench.collision.currentTouchedRows,
    createFixedObstacleCell: (type: BlockType, obj: SceneObject, details: object): BoardCell =>
      createFixedObstacleCell(type, obj, details),
    normalizedBlockRotation: services._normalizedBlockRotation,
    isGearOrientableCell: () => true,
    clearCurrentPushBlockedTilt: nothing,
    detachLuckyHalo: nothing,
    applyPosTilt: nothing,
    cellPos,
    setLastPlacedCol: services.setLastPlacedCol,
    clearLavaHeatBeforeRemoval: nothing,
    killBlock: remove,
    revealBrickHiddenReward,
    resetBombQueue: nothing,
    releaseVersusParasites: nothing,
    playSound: note('earthquake'),
    recordLegendaryEarthquake: (steps) => void events.push(`resonance ${steps}`),
    dropMs: () => timing.dropMs,
    setDropMs(ms) {
      timing.dropMs = ms;
    },
    fastestFallMs: () => 63,
    // A constant draw makes each quake choose alike, whatever `random` the options bring.
    random: () => 0.3,
    applyBoardTransform: nothing,
    clearBoardTransform: nothing,
    applyGravityEarthquake: gravity.applyEarthquake,
    mysteryRevealCount: () => services.mysteryReveals().length,
    // Jokers and portals exist here only if the test supplies them; without them the quake finds
    // none to wait for.
    jokerTransformCount: () => options.specials?.jokerTransforms?.().length ?? 0,
    resolveBoardPortalEntries: () => Boolean(options.specials?.resolvePortals?.()),
    boardGravitySettledReady: bench.gravitySession.settledReady,
    resolveBoardSkullDeaths: bench.contacts.landing.resolveSkullDeaths,
    processMatchWave: services.processMatchWave,
    currentGravityBlockers: pushedBoard.currentGravityBlockers,
    cascadeWaveHadMatches: cascades.waveHadMatches,
    addCascadeWaveScore: cascades.addWaveScore,
    playMatchSound: note('match'),
  });
  const crateCollapse = createWoodenCrateCollapse({
    ...cascadeState,
    grid,
    running: () => bench.runMode.running,
    resistance: () => crates,
    killBlock: remove,
    revealHiddenReward: revealBrickHiddenReward,
    playBreakSound: note('crate'),
    applyGravity,
  });

  // The bench knows nothing of anvil sequences or of a quake whose consequences are still due, so
  // they are checked on top of its own rest.
  function isAtRest(): boolean {
    return bench.atRest() && chains.activeCount === 0 && !earthquake.state && !earthquake.resolutionPending;
  }

  function frame(): void {
    // Kept from before the board's frame: if that frame lands, removes or replaces the piece, the
    // check below skips the fall, and a new anvil isn't moved in the frame it appears.
    const piece = current();
    bench.frame(FRAME_MS);
    // A test that moves the piece itself takes over completely, anvils included.
    if (options.playPiece) {
      options.playPiece(FRAME_MS / 1000);
      return;
    }
    if (piece?.type !== ANVIL_TYPE || piece !== current()) return;
    if (!bench.runMode.running || earthquake.state) return;
    piece.anvilStrength ??= 1;
    const from = piece.row;
    // An impact under way holds the anvil in its row. The row then stays the same, and the contact
    // below carries the impact on with the time of this frame.
    if (!piece._anvilResistanceImpactFx) bench.lowerPiece(1);
    // An anvil that got from row 3 to row 4 gains strength for that one row. One that could not
    // move has met its support.
    if (piece.row > from) currentImpact.addFallStrength(from, piece.row);
    else meetSupport(piece, FRAME_MS / 1000);
  }

  // Steps the board alone, so a falling anvil is not brought down here; `landAnvil` does that
  // first. A run that ends on the way returns without an error, while a running board still moving
  // after 3000 frames, 50 s of play, throws.
  function settle(): void {
    for (let frames = 0; frames < 3000 && bench.runMode.running; frames++) {
      bench.frame(FRAME_MS);
      if (isAtRest()) return;
    }
    if (bench.runMode.running) throw new Error('The board never comes to rest');
  }

  // The `strength` option counts for the first piece only; later anvils without a strength start
  // at 1 in `frame`.
  const firstPiece = current();
  if (firstPiece?.type === ANVIL_TYPE) firstPiece.anvilStrength = options.strength ?? 1;

  return {
    bench,
    grid,
    events,
    packets,
    timing,
    actions,
    impactView,
    chains,
    currentImpact,
    anvilServices,
    earthquake,
    crateCollapse,
    /** One frame of the board, then of the falling anvil, which falls a row at a time. */
    frame,
    /** Whether a piece falls that only has to be dropped. An anvil takes its time. */
    canDrop: () => Boolean(current()) && current()?.type !== ANVIL_TYPE && !earthquake.state,
    /** Lets the falling anvil come down, and the board to rest. */
    landAnvil(): void {
      // Goes on while the current piece is an anvil, so one that follows directly is brought down
      // as well, within the same 3000 frames.
      for (let frames = 0; current()?.type === ANVIL_TYPE && frames < 3000; frames++) frame();
      settle();
    },
    settle,
  };
}
