/*
 * Connects the landing, gravity, contact, push and match rules to a few shared state objects and
 * hands them back for a caller to drive by hand. A turn runs from spawnBlock through dropPiece to
 * the landing; frame then advances the clock, moves the board and lets the pipeline resolve what
 * has settled. The parts share gameBoard, boardLevelState, pushed, runMode and cardState. Several
 * refer to each other, so parts built later are reached through arrow functions, which must not
 * run before construction is done.
 */
import { Object3D } from 'three';
import { BLOCK_DEFS, blockIndexToId, isBoardCollectibleType, PORTAL_TYPE } from '../../rules/block-table';
import { BOARD_GRAVITY_SETTLE_DELAY_MS, BOARD_ROWS, LAVA_HEAT_INTERVAL_MS } from '../../rules/board-tuning';
import type { RandomSource } from '../../rules/seeded-random';
import { slotX, slotY } from '../../rules/slot-center';
import { addAnvilFallStrength } from '../blocks/anvil/cell';
import { isSkullLethalVictim } from '../blocks/skull/lethality';
import type { FallingPiece } from '../piece/types';
import { findCellRef, normalizedRotation } from './board-interaction';
import { type BoardResolutionPipelineDeps, createBoardResolutionPipeline } from './board-resolution-pipeline';
import { createBoardContactRuntime } from './contacts/board-contacts';
import { createBoardDimensionsState, createBoardLevelState, createGameBoardState } from './game-board';
import { createBoardGravityRuntime } from './gravity/runtime';
import { createBoardGravitySession } from './gravity/session';
import { createCollectibleSupportGravity } from './gravity/support';
import { createBoardGravityView } from './gravity/view';
import { createLandingResolver } from './landing-resolver';
import type { LandingServices, LandingState } from './landing-services';
import { createBoardCascadeResolver } from './matching/cascade-resolver';
import { createCascadeScoreController } from './matching/cascade-score';
import { UNSEEN_SCORE } from './matching/cascade-score.fixture';
import { createMatchDetector } from './matching/match-detector';
import { createBoardMatchRules } from './matching/match-rules';
import { createMatchWaveProcessor } from './matching/match-wave';
import type { MatchWaveServices, MatchWaveState } from './matching/match-wave-services';
import { NEUTRAL_SERVICES, no, none, nothing } from './neutral-rules.fixture';
import { createBoardCollision } from './piece-collision';
import {
  createPushedBoardRuntimeState,
  createPushedBoardSettlement,
  PUSH_SETTLE_DELAY_MS,
  resolvePushedSkullDeaths,
} from './pushed-board';
import { createPushedBoardController } from './pushed-board-controller';
import { createTransformResolutionSession } from './transform-resolution';
import type { BlockType, BoardCell, CellKind, Grid, GridPosition, SceneObject } from './types';

/** Everything that the landing and the wave ask of the rest of the game. */
export type BenchServices = Omit<MatchWaveServices, 'readState'> &
  Omit<LandingServices, 'readState'> & { readState(): MatchWaveState & LandingState };

/** How a turn ended: with the next piece, with the level won, or with the game over. */
export type TurnEnd = 'next piece' | 'level won' | 'game over';

/** Special blocks that act by themselves. */
export interface BenchSpecials extends Partial<BoardResolutionPipelineDeps> {
  /** Once per frame, when the board has been drawn; `delta` in seconds. */
  update?(delta: number): void;
  /** At the end of a turn: whether the next piece has to wait for the board. */
  resolveTurnEnd?(): boolean;
  /** Jokers that are turning into something else. */
  jokerTransforms?(): readonly unknown[];
  /** Whether sand or metal is still pouring. */
  hasPour?(): boolean;
}

export interface RulesBenchOptions {
  /**
   * Rows run downwards from row 0, where pieces enter. There must be at least one row, because the
   * width of the board is read from it.
   */
  grid: Grid;
  /**
   * Goes to the contact rules; the choice of pieces does not draw from it but rests with
   * nextPiece.
   */
  random: RandomSource;
  /** The next piece, and the column in which it enters. */
  nextPiece(): { type: BlockType; col: number };
  missionsComplete?(score: number): boolean;
  /** What differs from a plain solo game: modes, cards, bonuses. */
  state?: Partial<MatchWaveState & LandingState>;
  /** Special blocks and effects; without them they answer "nothing there". */
  services?: Partial<BenchServices>;
  specials?: BenchSpecials;
}

/** The rules of the board wired to nothing but each other: no page, no scene, no clock but its own. */
export function createRulesBench(options: RulesBenchOptions) {
  const gameBoard = createGameBoardState();
  gameBoard.grid = options.grid;
  const boardDimensions = createBoardDimensionsState(options.grid[0].length);
  const boardLevelState = createBoardLevelState({ lavaHeatIntervalMs: LAVA_HEAT_INTERVAL_MS });
  // One object shared by reference: endGame, the contacts and the cascade resolver see the same
  // flag, so stopping the run in one place stops it for the others. Replacing the object instead
  // of its field would cut that link.
  const runMode = { running: true };
  // The counts start at 0 and are exposed on the bench, so a caller can change them between
  // frames. Raising bullPushCount above 0, for instance, is what enables pushing.
  const cardState = { skullShieldCount: 0, cursedStatueShield: 0, steampunkGearBlock: 0, bullPushCount: 0 };
  // The opening spawn is recorded here too. A run that spawns once, lands once and then fails to
  // spawn reads 'next piece', 'game over'.
  const turnEnds: TurnEnd[] = [];
  /** Scene objects that have left the board. */
  const removed = new Set<SceneObject>();
  // Remembers between the pickup and the end of the turn that a slot was emptied. Both collectItem
  // and a carried board set it; resolveTurnEndBoardEffects clears it.
  let itemCollected = false;
  // Reads the score through bench, which is declared at the very end, so calling this during
  // construction would throw. Without a condition in the options the level cannot be won.
  const missionsComplete = () => options.missionsComplete?.(bench.score) ?? false;

  const grid = () => gameBoard.grid;
  const cols = () => boardDimensions.cols;
  const current = () => gameBoard.current;
  const now = () => bench.timeMs;
  const jokerTransforms = () => options.specials?.jokerTransforms?.() ?? [];
  const cellPos = (row: number, col: number) => ({ x: slotX(col, cols()), y: slotY(row), z: 0 });
  const remove = (obj: SceneObject) => void removed.add(obj);

  // Once running is false, frame still advances the clock but resolves nothing more, and
  // finishTurn no longer spawns.
  function endGame(end: TurnEnd): void {
    runMode.running = false;
    turnEnds.push(end);
  }

  // Takes the next piece before looking at its entry slot, because the column comes with it. A
  // blocked spawn therefore still uses up one piece of the caller's sequence, and leaves
  // gameBoard.current as it was.
  function spawnBlock(): void {
    const { type, col } = options.nextPiece();
    if (grid()[0][col]) {
      endGame('game over');
      return;
    }
    const obj = new Object3D();
    obj.position.set(slotX(col, cols()), slotY(0), 0);
    gameBoard.current = {
      row: 0,
      col,
      type,
      obj,
      vy: slotY(0),
      lockTimer: 0,
      fastDrop: false,
      forceDrop: false,
      spawnAge: 0,
      iceControlLocked: false,
      lucky: false,
    };
    turnEnds.push('next piece');
  }

  const matchRules = createBoardMatchRules({
    getGrid: grid,
    getGearLandingBypassCell: () => boardLevelState.gearLandingMatchBypassCell,
    cellPos,
    // The match rules and the detector need each other. This arrow looks the detector up at call
    // time; passing detector.findMatchGroups directly would fail, as the constant has no value
    // yet.
    findMatchGroups: (anchor) => detector.findMatchGroups(anchor),
  });
  const detector = createMatchDetector({
    getGrid: grid,
    getCols: cols,
    isMatchableCell: matchRules.isMatchableCell,
    normalizedRotation,
    blockPoints: (type) => BLOCK_DEFS[type]?.points,
  });
  const collision = createBoardCollision({
    grid,
    cols,
    current,
    coopPeerOverlaps: no,
    invasionPiece: () => null,
    wallRise: () => null,
  });
  const gravitySession = createBoardGravitySession({
    getGrid: grid,
    getRows: () => BOARD_ROWS,
    getCols: cols,
    now,
    hasWallRise: no,
    hasConversionEffect: () => options.specials?.hasPour?.() ?? false,
    settleDelayMs: () => BOARD_GRAVITY_SETTLE_DELAY_MS,
  });
  const gravity = createBoardGravityRuntime({
    grid,
    rows: BOARD_ROWS,
    cols,
    invasionBlockers: none,
    beforeMove: nothing,
    // The contacts are built further down and themselves need gravity.apply, so this lookup too
    // has to wait until the call.
    markLanding: (cell, row, col) => contacts.landing.markGravityLanding(cell, row, col),
    addAnvilFallStrength,
    markMotion: gravitySession.markMotion,
  });
  const cascades = createCascadeScoreController({
    ...UNSEEN_SCORE,
    // Books the points as they come, with no multiplier, and returns the amount really added. This
    // is where bench.score grows.
    applyScoreGain(points) {
      bench.score += points;
      return points;
    },
  });
  const pushed = createPushedBoardRuntimeState(now);
  const pushedBoard = createPushedBoardController({
    state: pushed,
    grid,
    cols,
    current,
    horizontal: { pushBlockedTiltHeldDir: 0 },
    hasWallRise: no,
    isPushEffectEnabled: () => cardState.bullPushCount > 0,
    isIceInputLocked: no,
    cellPassesCurrent: collision.cellPassesCurrent,
    blockRowsAtY: collision.blockRowsAtY,
    currentY: collision.currentY,
    // Expects a falling piece: the cast hides a null, which would throw on the next line. Column,
    // height and scene position change together so that collision and drawing agree on where the
    // piece is.
    applyHorizontalMove(dir, y) {
      const piece = gameBoard.current as FallingPiece;
      piece.col += dir;
      piece.vy = y;
      piece.obj.position.set(slotX(piece.col, cols()), y, 0);
    },
    applyGravity: gravity.apply,
    coolLavaHeat: nothing,
    applyPosTilt: nothing,
    playPushDragSound: nothing,
    removeSceneObject: remove,
    mayCarryBoard: () => true,
    noteCarriedBoard() {
      itemCollected = true;
    },
    awardDisplacedItem: nothing,
    now,
  });

  const support = createCollectibleSupportGravity({
    grid,
    current,
    currentBlockers: () => pushedBoard.currentGravityBlockers(),
    holdBlockers: pushedBoard.gravityHoldBlockers,
    applyGravity: gravity.apply,
    markLanding: (cell, row, col) => contacts.landing.markGravityLanding(cell, row, col),
  });

  // Answers whether an item was taken. The slot is emptied before support.release runs, so that
  // whatever stood on the item no longer finds it in the grid. An empty slot or an ordinary block
  // is left untouched.
  function collectItem(row: number, col: number): boolean {
    const item = grid()[row][col];
    if (!item || !isBoardCollectibleType(item.type)) return false;
    remove(item.obj);
    grid()[row][col] = null;
    itemCollected = true;
    support.release(row, col);
    return true;
  }

  /** What stood on a collected item may have to fall before the next piece comes. */
  function resolveTurnEndBoardEffects(): boolean {
    // The special blocks are asked first. If they hold the turn, itemCollected stays set, and the
    // fall after a pickup is looked at when the turn tries to end again.
    if (options.specials?.resolveTurnEnd?.()) return true;
    if (!itemCollected) return false;
    // Cleared before gravity is applied, so one pickup delays the turn at most once unless
    // something else is collected meanwhile.
    itemCollected = false;
    if (!gravity.apply()) return false;
    // Cells are falling, so a cascade must be open for the resolver to carry the turn on after
    // they settle. One that is already open is kept, together with its score.
    boardLevelState.resolvingCombo ??= cascades.newState();
    return true;
  }

  /** Portals hold the piece up here: nobody carries it through. */
  function canFallOn({ row, col }: FallingPiece): boolean {
    // The order matters: the collision check has to stop the piece on the bottom row, because
    // there the grid has no row below and the lookup after it would throw.
    return !collision.cellBlocksCurrentAt(row + 1, col) && grid()[row + 1][col]?.type !== PORTAL_TYPE;
  }

  /** Lets the piece fall up to so many rows; it takes the items on its way. */
  function lowerPiece(rows: number): void {
    const piece = gameBoard.current;
    // Moves one row at a time instead of jumping to the end, since a pickup or the refreshed
    // gravity can change what lies below before the next step. The limit is an upper bound: with
    // rows set to 5 and two free slots, the piece falls two.
    for (let step = 0; piece && step < rows && canFallOn(piece); step++) {
      piece.row++;
      piece.vy = slotY(piece.row);
      piece.obj.position.y = piece.vy;
      // Goes through services rather than straight to collectItem, so a replacement given in the
      // options is honoured here as well.
      services._collectBoardItemAt(piece.row, piece.col);
      pushedBoard.refreshGravity();
    }
  }

  /** Whether the piece is held up by a cell that is only passing: it falls on once that cell has gone. */
  function restsOnMovingCell(): boolean {
    const piece = gameBoard.current;
    // The slot below is empty in the grid although lowerPiece has stopped, so what blocks the
    // piece is not settled there. On the bottom row, or above a filled slot such as a portal, the
    // answer is false and the piece may land.
    return Boolean(piece && piece.row + 1 < BOARD_ROWS && !grid()[piece.row + 1][piece.col]);
  }

  // Does nothing after the end of the game. When the board still has something to settle, the
  // spawn is not lost: the cascade resolver receives both the same turn-end check and spawnBlock.
  function finishTurn(): void {
    if (runMode.running && !resolveTurnEndBoardEffects()) spawnBlock();
  }

  const services: BenchServices = {
    ...NEUTRAL_SERVICES,
    // Builds a new snapshot on each call, so the rules see the current piece and grid, but a
    // result that is kept goes stale. Entries from options.state come last and stay fixed: a
    // skullShieldCount given there hides later changes to cardState.
    readState: () => ({
      grid: gameBoard.grid,
      cols: boardDimensions.cols,
      current: gameBoard.current,
      ghostObj: gameBoard.ghostObj,
      coopMode: false,
      coopLocalPieceId: '',
      coopPlayerIndex: 0,
      demoMode: true,
      infernoMode: false,
      bombBlastObjs: [],
      bombRadiusBonus: 0,
      currentMissions: [],
      cursedStatueShield: cardState.cursedStatueShield,
      steampunkGearBlock: cardState.steampunkGearBlock,
      skullShieldCount: cardState.skullShieldCount,
      iceAsyncResolution: boardLevelState.iceAsyncResolution,
      resolvingCombo: boardLevelState.resolvingCombo,
      ...options.state,
    }),

    ...detector,
    groupCenter: matchRules.groupCenter,
    isBombType: matchRules.isBombType,
    _landingMatchCellsBeforeGearTurn: matchRules.landingMatchCellsBeforeGearTurn,
    cellPos,
    applyGravity: gravity.apply,
    // Returns the points unchanged, so scores on the bench are free of bonuses unless
    // options.services replaces this.
    scoreGainAmount: (points) => points,
    processMatchWave: (wave) => matchWave.processMatchWave(wave),
    _newCascadeState: cascades.newState,
    _cascadeWaveHadMatches: cascades.waveHadMatches,
    _addCascadeWaveScore: cascades.addWaveScore,
    _tagCoopCascadeState: (cascade) => cascade,
    setResolvingCombo(cascade) {
      boardLevelState.resolvingCombo = cascade;
    },
    setLandingMatchBypassCell(cell) {
      boardLevelState.gearLandingMatchBypassCell = cell;
    },
    setLastPlacedCol(col) {
      boardLevelState.lastPlacedCol = col;
    },
    nextPortalSeq: () => boardLevelState.nextPortalSeq(),
    // The ghost goes with the piece; otherwise it would keep marking a landing place for a piece
    // that no longer exists.
    clearFallingPiece() {
      gameBoard.current = null;
      gameBoard.ghostObj = null;
    },
    finishTurnWithLavaHeatOrSpawn: finishTurn,
    triggerGameOver: () => endGame('game over'),
    triggerSkullGameOver: () => endGame('game over'),
    pendingMysteryRevealMatch: () => transforms.pendingFullBoardMatch,
    setPendingMysteryRevealMatch(value) {
      transforms.pendingFullBoardMatch = value;
    },
    _pushedGravityHoldBlockers: pushedBoard.gravityHoldBlockers,
    _markBoardGravityLanding: (cell, row, col) => contacts.landing.markGravityLanding(cell, row, col),
    _markBoardGravityMotion: gravitySession.markMotion,
    isSupportedByLava: (row, col) => grid()[row + 1]?.[col]?.kind === 'lava',
    _normalizedBlockRotation: normalizedRotation,
    _isSkullLethalVictim: isSkullLethalVictim,
    // The kind is the block's id without its damage suffix, so 'stone_damaged' would become
    // 'stone' and both states share one kind. The details are spread first, which lets kind, obj
    // and fixed override them. A cell whose details lack gravity counts as fixed.
    createFixedObstacleCell: (type, obj, details) => ({
      ...details,
      kind: blockIndexToId(type).replace('_damaged', '') as CellKind,
      obj,
      fixed: !details.gravity,
    }),
    // Until the rules of the special blocks are plugged in, sand and metal lie as they fell.
    resolveSandMetalLandingEffect: finishTurn,
    _collectBoardItemAt: collectItem,
    killBlock: remove,
    _killBlockEffect: remove,
    removeSceneObject: remove,

    missionsComplete,
    ...options.services,
  };

  // From here on services is complete, with options.services laid over the defaults. The contacts
  // and transforms below copy single functions out of it, so a replacement has to come in through
  // the options: assigning to bench.services later would not reach those copies.
  const matchWave = createMatchWaveProcessor(services);
  const landing = createLandingResolver(services);
  const contacts = createBoardContactRuntime({
    gameBoard,
    runMode,
    boardDimensions,
    boardLevelState,
    cardState,
    cellPos,
    spawnBlock,
    random: options.random,
    applyGravity: gravity.apply,
    newCascadeState: cascades.newState,
    gravitySettledReady: gravitySession.settledReady,
    gravityBlockers: () => pushedBoard.currentGravityBlockers(),
    earthquakeActive: services.earthquakeActive,
    mysteryRevealCount: () => services.mysteryReveals().length,
    jokerTransformCount: () => jokerTransforms().length,
    isSkullLethalVictim: services._isSkullLethalVictim,
    isSkullShieldRetained: services.isSkullShieldRetained,
    resolveVersusInvaderSkullDeath: services._resolveSettledVersusInvaderSkullDeath,
    triggerSkullGameOver: services.triggerSkullGameOver,
    cursedStatueCanWake: services._cursedStatueCanWake,
    refreshCursedStatueTexture: services._cursedStatueRefreshTexture,
    spawnIceFrostContact: nothing,
    beginIceFrostTrail: nothing,
    playIceSlideSound: nothing,
    lastDirection: () => 0,
  });
  const transforms = createTransformResolutionSession({
    grid,
    current,
    running: () => runMode.running,
    mysteryReveals: services.mysteryReveals,
    jokerTransforms,
    pushedBoardCascade: () => pushed.cascade,
    // Opening or closing a pushed cascade also drops the pending match and the running delay. With
    // settleReadyAt back at 0, the next wave has to rest for the full time again.
    setPushedBoardCascade(cascade) {
      pushed.cascade = cascade;
      pushed.pendingBoardMatch = false;
      pushed.settleReadyAt = 0;
    },
    resolvingCombo: () => boardLevelState.resolvingCombo,
    setResolvingCombo: services.setResolvingCombo,
    setBoardIceAsyncResolution(value) {
      boardLevelState.iceAsyncResolution = value;
    },
    newCascadeState: cascades.newState,
    processMatchWave: services.processMatchWave,
    cascadeWaveHadMatches: cascades.waveHadMatches,
    addCascadeWaveScore: cascades.addWaveScore,
    applyGravity: gravity.apply,
    playMatchSound: nothing,
    playLandSound: nothing,
    finishTurnWithLavaHeatOrSpawn: services.finishTurnWithLavaHeatOrSpawn,
  });
  // Counts on the bench clock, so the delay passes only as frames are run. If the board is first
  // found at rest at 1000 ms, it is ready from 1300 ms, about nine default frames later. Movement
  // in between sets the deadline back to 0.
  const settlement = createPushedBoardSettlement({
    state: pushed,
    now,
    delayMs: PUSH_SETTLE_DELAY_MS,
    piecesSettled: gravitySession.piecesSettled,
    running: () => runMode.running,
    checkSkullDeaths: (cells) =>
      resolvePushedSkullDeaths(cells, {
        grid,
        isSkullLethalVictim: services._isSkullLethalVictim,
        isSkullShieldRetained: services.isSkullShieldRetained,
        resolveVersusInvaderSkullDeath: services._resolveSettledVersusInvaderSkullDeath,
        triggerSkullGameOver: services.triggerSkullGameOver,
        skullShieldCount: () => cardState.skullShieldCount,
      }),
  });
  const cascadeResolver = createBoardCascadeResolver({
    running: () => runMode.running,
    setRunning(value) {
      runMode.running = value;
    },
    current,
    boardGravitySettledReady: gravitySession.settledReady,
    hasMysteryReveals: () => services.mysteryReveals().length > 0,
    hasJokerTransforms: () => jokerTransforms().length > 0,
    pendingGearMatchCount: () => boardLevelState.pendingGearMatchResolutions.size,
    bombEarthquakeQueued: no,
    // Hands over the live state object, the same one that the push controller and the settlement
    // write to.
    pushedBoardState: () => pushed,
    pushedSettleDelayReady: settlement.ready,
    resolvingCombo: () => boardLevelState.resolvingCombo,
    setResolvingCombo(cascade) {
      boardLevelState.resolvingCombo = cascade;
    },
    boardIceAsyncResolution: () => boardLevelState.iceAsyncResolution,
    setBoardIceAsyncResolution(value) {
      boardLevelState.iceAsyncResolution = value;
    },
    newCascadeState: cascades.newState,
    processMatchWave: services.processMatchWave,
    cascadeWaveHadMatches: cascades.waveHadMatches,
    addCascadeWaveScore: cascades.addWaveScore,
    finalizeCascadeScore: cascades.finalize,
    currentGravityBlockers: () => pushedBoard.currentGravityBlockers(),
    playMatchSound: nothing,
    releasePendingDeathmatchTripleRewards: no,
    releasePendingSecretRewards: no,
    secretRewardsNeedResolution: no,
    // Pays the held link scores into the cascade at once instead of playing a sequence: two
    // targets holding 30 and 120 add 150. The list is emptied before done runs, so that whatever
    // follows cannot count them again. Targets that are not objects add nothing.
    maybeStartJackpotSequence(cascade, done) {
      for (const target of cascade.jackpotTargets) {
        if (typeof target === 'object') cascade.score += target.heldLinkScore;
      }
      cascade.jackpotTargets = [];
      done();
      return true;
    },
    levelCompletePendingCascade: no,
    setLevelCompletePendingCascade: nothing,
    holdLevelCompletionForXPRewardIfNeeded: no,
    setTimerFrozen: nothing,
    presentLevelCompletion: nothing,
    // A won level is recorded and stops the run. The answer true tells the caller that the level
    // has taken over, so no further piece should be needed.
    advanceLevelFromMissions() {
      if (!missionsComplete()) return false;
      endGame('level won');
      return true;
    },
    resolveTurnEndBoardEffects,
    deferXPRewardUntilBoardSettled: no,
    setDeferXPRewardUntilBoardSettled: nothing,
    flushDeferredXPRewardIfReady: no,
    applyPendingSurvivalHazard: no,
    spawnBlock,
  });
  const gravityView = createBoardGravityView({
    getGrid: grid,
    cols,
    current,
    cellPassesCurrent: collision.cellPassesCurrent,
    applyGravity: gravity.apply,
    boardGravityCellsPerSecond: () => 6,
    applyPosTilt: nothing,
    emitIceFrostTrail: nothing,
    finishIceFrostTrail: nothing,
    collectFallingSecretReward: no,
    resolveLandingContact: contacts.landing.resolveGravityLandingContact,
    playLandSound: nothing,
    updatePortalGlow: nothing,
    now,
  });
  // The steps given in options.specials are spread last and replace the neutral ones above them. A
  // key that is present but undefined replaces a step too, so steps that are not wanted should be
  // left out.
  const pipeline = createBoardResolutionPipeline({
    canResolve: () => runMode.running,
    earthquakeActive: services.earthquakeActive,
    resolveEarthquake: no,
    resolvePortals: no,
    resolvePushedSkullDeaths: settlement.resolveSkullDeaths,
    resolveSkullDeaths: contacts.landing.resolveSkullDeathsIfSettled,
    resolveIceLandings: contacts.ice.resolveIfSettled,
    resolveJokers: no,
    resolvePushedMatches: cascadeResolver.resolvePushedBoardMatchesIfSettled,
    resolveMysteryReveals: no,
    resolveAnvilImpacts: no,
    resolveCombo: cascadeResolver.resolveComboIfSettled,
    ...options.specials,
  });

  const bench = {
    timeMs: 0,
    score: 0,
    gameBoard,
    boardLevelState,
    cardState,
    runMode,
    pushed,
    turnEnds,
    removed,
    services,
    collision,
    gravity,
    gravitySession,
    pushedBoard,
    contacts,
    transforms,
    cascades,
    processMatchWave: matchWave.processMatchWave,
    isMatchableCell: matchRules.isMatchableCell,
    findCellRef: (cell: BoardCell): GridPosition | null => findCellRef(gameBoard.grid, cell),
    spawnBlock,
    land: landing.land,
    hasSlot: landing.hasSlot,
    /** One frame of the board, without the fall of the piece. */
    frame(deltaMs = 1000 / 30): void {
      // Time passes even after the end of the game. Otherwise blockers are refreshed before cells
      // move, and the pipeline comes last so that it judges the positions of this frame. The
      // argument is in milliseconds, while the view and the specials receive seconds: 50 becomes
      // 0.05.
      bench.timeMs += deltaMs;
      if (!runMode.running) return;
      pushedBoard.refreshGravity();
      gravityView.update(deltaMs / 1000);
      options.specials?.update?.(deltaMs / 1000);
      pipeline.resolve();
    },
    /** Whether nothing moves and nothing is left to resolve. */
    atRest: (): boolean =>
      !boardLevelState.resolvingCombo &&
      !pushed.cascade &&
      !pushed.pendingBoardMatch &&
      gravitySession.settledReady(),
    lowerPiece,
    /** Drops the piece to where it comes to rest, and lands it there. */
    dropPiece(): void {
      // A piece cannot fall further than the board is high, so this count means "as far as it
      // goes".
      lowerPiece(BOARD_ROWS);
      // Frames are run until the passing cell is gone, and the piece is lowered again after each.
      // Such a frame can end the game through a contact, which is why running is tested here and
      // once more before landing.
      while (runMode.running && restsOnMovingCell()) {
        bench.frame();
        lowerPiece(BOARD_ROWS);
      }
      if (runMode.running) landing.land();
    },
  };
  return bench;
}

export type RulesBench = ReturnType<typeof createRulesBench>;
