/*
 * Builds the parts that steer the falling piece and joins them into one object. Collision answers
 * feed sideways moves, pushes and item pickup; a pickup or a carried block marks the turn, and the
 * turn controller settles the board before it spawns the next piece. The parts share the game
 * board, the run mode and a single horizontal motion state, so a change made by one is seen by the
 * others. Several parts need each other in a circle, so references to a part built later go
 * through arrow functions, and these must not run until that part exists.
 */
import type { GamePorts } from '../../../app/ports/game-ports';
import { setBoardFlipInterval } from '../../blocks/board-flip/timing';
import { createCoopCellReports } from '../../blocks/coop-cell-reports';
import { isSkullLethalVictim } from '../../blocks/skull/lethality';
import { createBoardCollectibleController } from '../../board/board-collectibles';
import { createBoardInteractionRuntime } from '../../board/board-interaction';
import { createCollectibleSupportGravity } from '../../board/gravity/support';
import { BLOCK_COLLISION_EPS, BLOCK_COLLISION_HALF, createBoardCollision } from '../../board/piece-collision';
import {
  createPushedBoardRuntimeState,
  PUSH_SETTLE_DELAY_MS,
  resolvePushedSkullDeaths,
} from '../../board/pushed-board';
import { createPushedBoardController } from '../../board/pushed-board-controller';
import type { BoardCell, SceneObject } from '../../board/types';
import type { CardDefinition } from '../../cards/types';
import { createCoopFallMultiplier } from '../coop-fall-multiplier';
import type { CoopPieceRules } from '../coop-piece-rules';
import { createFallSpeedController, MAX_FALL_CELLS_PER_SECOND } from '../fall/fall-speed';
import { createPieceDropInput } from '../fall/piece-drop-input';
import { BUFFERED_MOVE_DURATION_MS, createHorizontalInputRuntime } from './horizontal-input-runtime';
import { applyHorizontalPieceMove } from './horizontal-piece-move';
import { createHorizontalPieceMovement, type SideDirection } from './horizontal-piece-movement';
import type { PieceMovementComposition } from './piece-movement-types';
import { createPieceTurnController } from './piece-turn-controller';

/** What the movement of the piece takes from the rest of the game. */
const pieceMovementPorts = [
  'CARD_DEFS',
  '_adminBotConsumeForecastChoice',
  '_adminBotEnsureForecastChoices',
  '_applyCard',
  '_applyPendingSurvivalHazard',
  '_awardBoardClear',
  '_awardEarthquake',
  '_awardGoldBag',
  '_awardHourglass',
  '_awardIceBoot',
  '_awardPotion',
  '_awardSecretGoggles',
  '_awardTreasureChest',
  '_awardUpgradeCard',
  '_beginVersusInvasionCross',
  '_blockVisuals',
  '_boardDimensions',
  '_boardFlipActive',
  '_boardLevelState',
  '_bombEarthquakeQueue',
  '_campaignOvertimeEnabled',
  '_cardState',
  '_clearCoopPeerPiece',
  '_completeFinishedMissionsBeforeResume',
  '_coolLavaHeat',
  '_coopBroadcastPieceState',
  '_coopEnsureBoardCellIds',
  '_coopLocalPieceLifecycle',
  '_coopMissionProgressSnapshot',
  '_coopPeerOverlaps',
  '_coopPeerPieceSession',
  '_coopSend',
  '_coopSessionState',
  '_deactivateUnsupportedCursedStatues',
  '_earthquakeSession',
  '_gameBoard',
  '_gamepadGameplay',
  '_gameplayTiming',
  '_heldGameplayInput',
  '_latestPhysicalKeyboardGameplayHold',
  '_levelOvertime',
  '_markBoardGravityLanding',
  '_missionState',
  '_newCascadeState',
  '_nextPieceChoices',
  '_portalTravelerSession',
  '_releasePendingDeathmatchTripleRewards',
  '_releasePendingSecretRewards',
  '_resolveCoopAirMatch',
  '_resolveSettledVersusInvaderSkullDeath',
  '_runMode',
  '_secretGogglesAvailableForActiveLevel',
  '_secretRewardSweptContact',
  '_secretRewardsNeedResolution',
  '_sendVersusInvasionControl',
  '_skullShieldRetention',
  '_startHeldMove',
  '_stopClickMove',
  '_stopHeldMove',
  '_survivalProgress',
  '_syncHeldFastDrop',
  '_syncMouseFastDropForCurrent',
  '_triggerWoodenCrateCollapse',
  '_updateGearIndicators',
  '_versusAttackState',
  '_versusInvasionState',
  'applyGravity',
  'applyPosTilt',
  'boardGravitySettledReady',
  'createBlockGroup',
  'createGhostGroup',
  'crypto',
  'missionsComplete',
  'performance',
  'playCoopAirImpactSound',
  'playPushDragSound',
  'randomConfiguredStandardType',
  'randomMysteryRevealType',
  'refreshNextDisplay',
  'removeSceneObject',
  'scene',
  'syncBrickRewardOverlay',
  'triggerGameOver',
  'triggerSkullGameOver',
] as const satisfies readonly (keyof GamePorts)[];

/**
 * The list above is used as a type: its names select the members of GamePorts, so reading a port
 * that isn't listed fails to compile. A new dependency needs its name in the list first. The
 * treasure pickup is declared by hand with the signature the collectibles need.
 */
export interface PieceMovementPorts extends Pick<GamePorts, (typeof pieceMovementPorts)[number]> {
  _showTreasurePickup(type: number, source: { x: number; y: number }): unknown;
}

/** Everything that moves the falling piece, or answers where it is. */
export function createPieceMovementComposition(
  api: PieceMovementPorts,
  coopRules: CoopPieceRules,
): PieceMovementComposition {
  // These three objects are taken once and kept, so the game must change them in place. Replacing
  // one on the api would leave the parts below with the old object. State read as api._something
  // inside an arrow function is looked up at each call instead.
  const { _gameBoard: gameBoard, _boardLevelState: boardLevelState, _runMode: runMode } = api;
  // The grid and the piece are passed as functions because the fields of the board change: every
  // spawn puts a new object into gameBoard.current, and a stored piece would be the one that has
  // already landed.
  const grid = () => gameBoard.grid;
  const current = () => gameBoard.current;
  const cols = (): number => api._boardDimensions.cols;
  // Called as a method of performance, since the browser's now() needs its own object as receiver.
  // The same clock goes to input, pushing and co-op contact, so their times can be compared.
  const now = (): number => api.performance.now();
  const running = (): boolean => runMode.running;
  const coopPeer = () => api._coopPeerPieceSession.piece;
  const coopPlayerIndex = (): number => api._coopSessionState.playerIndex;
  const wallRise = () => api._versusAttackState.wallRise;
  const wallRising = (): boolean => Boolean(wallRise());
  // A quake counts as active if either source has a state: the running session or the queue filled
  // by bombs. Sideways moves and drops both get this answer.
  const earthquakeActive = (): boolean =>
    Boolean(api._earthquakeSession.state || api._bombEarthquakeQueue.state());
  // Survival and inferno count as versus here, for the fall speed as well as for sideways input. A
  // new mode that should share those rules has to be added to this test.
  const isVersusLike = (): boolean => runMode.versus || runMode.inferno || runMode.survival;
  const invasionOutbound = () => api._versusInvasionState.outbound;
  // Takes no argument and passes true itself, which is the force flag, so the value handed over by
  // the turn controller makes no difference. The optional call does nothing when the port is
  // absent.
  const broadcastPiece = (): void => api._coopBroadcastPieceState?.(true);
  // Taken once and later called without the api in front, so these functions can't rely on it as
  // their receiver, and a later replacement on the api goes unnoticed here.
  const { applyGravity, applyPosTilt, removeSceneObject } = api;

  // Built first because nearly everything below takes its answers. It owns no piece: grid, piece
  // and columns are asked for through the functions above.
  const collision = createBoardCollision({
    grid,
    cols,
    current,
    // Outside co-op this is false at once and the partner's piece isn't looked at.
    coopPeerOverlaps: (col, y) => runMode.coop && api._coopPeerOverlaps(col, y),
    invasionPiece: () => api._versusInvasionState.inbound?.activePiece,
    wallRise,
  });
  const { currentY } = collision;

  // The inputs are functions, so a card, an attack or overtime can change the speed while a piece
  // is in the air, with no need to rebuild the controller.
  const fallSpeed = createFallSpeedController({
    dropMs: () => api._gameplayTiming.dropMs,
    speedReduction: () => api._cardState.speedReduction,
    // The floor is 0 unless campaign overtime is enabled, whatever value the overtime state still
    // holds.
    overtimeSpeedFloor: () => (api._campaignOvertimeEnabled() ? api._levelOvertime.speedFloor : 0),
    current,
    trailerCapture: () => runMode.trailerCapture,
    versusMode: isVersusLike,
    fallSpeedAttackBonus: () => api._versusAttackState.fallSpeedAttackBonus,
    // Only survival caps the speed here, at MAX_FALL_CELLS_PER_SECOND. With Infinity, versus and
    // inferno get no upper limit from this value.
    attackSpeedLimit: () => (runMode.survival ? MAX_FALL_CELLS_PER_SECOND : Infinity),
    coopFallMultiplier: createCoopFallMultiplier({
      coopAirFallMultiplier: coopRules.coopAirFallMultiplier,
      coopBrakeMultiplier: coopRules.coopBrakeMultiplier,
      runMode,
      peer: coopPeer,
      playerIndex: coopPlayerIndex,
      currentY,
      missions: () => api._missionState.currentMissions,
      brakeHeld: () =>
        Boolean(api._latestPhysicalKeyboardGameplayHold('brake') || api._gamepadGameplay.brakeHeld),
    }),
  });

  const horizontalInput = createHorizontalInputRuntime({
    now,
    current,
    columns: cols,
    running,
    versusOrInferno: isVersusLike,
    reverseControlsActive: () => api._versusAttackState.reverseControlsActive,
    heldDirection: () => api._heldGameplayInput.direction,
    gamepadDirection: () => api._gamepadGameplay.moveDir,
    stopHeldMove: () => api._stopHeldMove(),
    stopClickMove: () => api._stopClickMove(),
    resetGamepadHorizontal: () => api._gamepadGameplay.resetHorizontal(),
  });
  // This one object goes to the turn controller, the move itself, pushing, co-op contact and the
  // returned composition. A spawn sets its currentLastDir to 0 and clears its buffer, so handing
  // out a copy would let a move remembered for the last piece reach the new one.
  const { state: motionState, clearBufferedMove } = horizontalInput;

  // Comes before movement and pushedBoard although it uses both. That works because the controller
  // only stores its services while it is being built. Passing movement.move here directly would
  // throw, as the constant has no value yet.
  const turn = createPieceTurnController({
    gameBoard,
    boardLevelState,
    runMode,
    nextChoices: api._nextPieceChoices,
    horizontal: motionState,
    // The card state holds the three lookahead queues for type, luck and details. The controller
    // shifts them together, so they must stay in step: an entry missing from one would give a
    // piece the luck or details of its neighbour.
    lookahead: () => api._cardState,
    cols,
    coopPlayerIndex,
    coopPeerPiece: coopPeer,
    // While an outbound invasion has an active piece id, spawnBlock returns false in versus, so
    // the player doesn't get a second piece at home.
    pieceIsAbroad: () => Boolean(invasionOutbound()?.activePieceId),

    missionsComplete: () => api.missionsComplete(),
    completeFinishedMissionsBeforeResume: (reason) => api._completeFinishedMissionsBeforeResume(reason),
    adminBotConsumeForecastChoice: () => api._adminBotConsumeForecastChoice(),
    adminBotEnsureForecastChoices: () => api._adminBotEnsureForecastChoices(),
    // Used when the next piece is a board flip while the partner's piece is one or the grid
    // already holds one. The spawned piece then gets this type, no luck and none of the flip's
    // details, but the queue still advances by one.
    fallbackSpawnType: () => api.randomConfiguredStandardType(),
    randomMysteryRevealType: () => api.randomMysteryRevealType(),
    triggerGameOver: () => api.triggerGameOver(),

    createBlockGroup: (type, details) => api.createBlockGroup(type, details),
    createGhostGroup: (type, details) => api.createGhostGroup(type, details),
    addToScene: (obj) => api.scene.add(obj),
    setBoardFlipInterval,
    // The result is dropped with void, so the spawn goes on without using it.
    attachLuckyHalo: (obj) => void api._blockVisuals.attachLuckyHalo(obj),
    syncBrickRewardOverlay: (piece) => api.syncBrickRewardOverlay(piece),
    refreshNextDisplay: (options) => api.refreshNextDisplay(options),

    heldDirection: () => api._heldGameplayInput.direction,
    startHeldMove: (dir) => api._startHeldMove(dir),
    // At a spawn with left still held, heldDirection gives -1, so the controller calls this with
    // true and then starts the held move again. The new piece steps at once if it can, without a
    // fresh key press.
    moveLeft: (fromBuffer) => movement.move(-1, fromBuffer),
    moveRight: (fromBuffer) => movement.move(1, fromBuffer),
    syncHeldFastDrop: () => api._syncHeldFastDrop(),
    syncMouseFastDropForCurrent: () => api._syncMouseFastDropForCurrent(),

    // Runs once the new piece is in gameBoard.current and before its co-op life begins. A spawn
    // that is refused or finds no free column never gets here, so it counts neither as an overtime
    // turn nor as a turn of the survival economy.
    onPieceSpawned() {
      api._levelOvertime.nextTurn();
      if (runMode.survival) api._survivalProgress.economy.beginTurn();
    },
    beginCoopPiece: (obj, playerIndex) => api._coopLocalPieceLifecycle.begin(obj, playerIndex),
    coopBroadcastPieceState: broadcastPiece,

    releasePendingDeathmatchTripleRewards: () => api._releasePendingDeathmatchTripleRewards(),
    releasePendingSecretRewards: (blockers) => api._releasePendingSecretRewards(blockers),
    secretRewardsNeedResolution: (cascade) => api._secretRewardsNeedResolution(cascade),
    currentGravityBlockers: () => pushedBoard.currentGravityBlockers(),
    pushedGravityHoldBlockers: () => pushedBoard.gravityHoldBlockers(),
    // While rewards are pending and this is false, the end of the turn stops early and reports
    // unfinished work, so no piece spawns and the step has to be tried again later.
    boardGravitySettledReady: () => api.boardGravitySettledReady(),
    newCascadeState: (gained) => api._newCascadeState(gained),
    applyGravity,
    deactivateUnsupportedCursedStatues: () => api._deactivateUnsupportedCursedStatues(),
    updateGearIndicators: () => api._updateGearIndicators(),
    triggerWoodenCrateCollapse: () => api._triggerWoodenCrateCollapse(),
    applyPendingSurvivalHazard: () => api._applyPendingSurvivalHazard(),
  });

  // Must exist before the collectibles, which take its release function directly. The blockers
  // come from pushedBoard, built further down, and are therefore asked for through functions.
  const support = createCollectibleSupportGravity({
    grid,
    current,
    currentBlockers: () => pushedBoard.currentGravityBlockers(),
    holdBlockers: () => pushedBoard.gravityHoldBlockers(),
    applyGravity,
    markLanding: (cell, row, col) => api._markBoardGravityLanding(cell, row, col),
  });

  // Taking an item marks the turn through the turn controller. The mark function can be passed
  // bare because it writes a variable in its closure and doesn't use this.
  const collectibles = createBoardCollectibleController({
    coopCellChanges: createCoopCellReports(api),
    grid,
    current,
    currentY,
    secretRewardSweptContact: (...corners) => api._secretRewardSweptContact(...corners),
    secretGogglesAvailable: () => api._secretGogglesAvailableForActiveLevel(),
    removeSceneObject,
    markBoardItemCollected: turn.markBoardItemCollected,
    releaseSupport: support.release,
    awardIceBoot: (options) => api._awardIceBoot(options),
    awardPotion: (options) => api._awardPotion(options),
    awardEarthquake: (options) => api._awardEarthquake(options),
    awardBoardClear: (options) => api._awardBoardClear(options),
    awardSecretGoggles: (options) => api._awardSecretGoggles(options),
    awardUpgradeCard: (options) => api._awardUpgradeCard(options),
    awardGoldBag: (row, col) => api._awardGoldBag(row, col),
    awardTreasureChest: (type, row, col) => api._awardTreasureChest(type, row, col),
    awardHourglass: (type, row, col) => api._awardHourglass(type, row, col),
    showTreasurePickup: (type, source) => api._showTreasurePickup(type, source),
    // The collectible knows only the card's id, so the definition is looked up here before it is
    // applied.
    applyInfernoCard: (cardId) =>
      api._applyCard(api.CARD_DEFS.find((def: CardDefinition) => def.id === cardId)),
  });

  const interaction = createBoardInteractionRuntime({
    grid,
    current,
    visualCurrentRow: collision.visualCurrentRow,
    currentTouchedRows: collision.currentTouchedRows,
    collectBoardItemAt: collectibles.collect,
    bullPushCount: () => api._cardState.bullPushCount,
  });

  // Does nothing when no piece is in play. The default height is worked out at each call, so a
  // caller that leaves it out moves the piece at the height it has now. moveDeps is declared below
  // but is read only when a move happens.
  function applyHorizontalMove(dir: SideDirection, y = currentY(), { animateX = false } = {}): void {
    const piece = current();
    if (piece) applyHorizontalPieceMove({ piece, state: motionState, dir, y, animateX }, moveDeps);
  }
  const moveDeps = {
    cols,
    wallRising,
    collectPotion: interaction.collectPotionAtCol,
    checkPortal: (col: number) => api._portalTravelerSession.checkAtColumn(col),
    syncFastDrop: () => api._syncHeldFastDrop(),
    broadcastPiece,
  };

  // Created outside the controller so that the same object can also be returned as
  // _pushedBoardState. Readers outside and the controller then see the same pushes.
  const pushedBoardState = createPushedBoardRuntimeState(now);
  const pushedBoard = createPushedBoardController({
    state: pushedBoardState,
    grid,
    cols,
    current,
    horizontal: motionState,
    hasWallRise: wallRising,
    isPushEffectEnabled: interaction.isPushEffectEnabled,
    isIceInputLocked: interaction.isIceInputLocked,
    cellPassesCurrent: collision.cellPassesCurrent,
    blockRowsAtY: collision.blockRowsAtY,
    currentY,
    applyHorizontalMove: (dir, y, options) => applyHorizontalMove(dir as SideDirection, y, options),
    applyGravity,
    coolLavaHeat: (cell, pulses) => api._coolLavaHeat(cell, pulses),
    applyPosTilt,
    playPushDragSound: () => api.playPushDragSound(),
    removeSceneObject,
    // In co-op a push may not carry blocks along with it.
    mayCarryBoard: () => !runMode.coop,
    // Carried blocks count like an item taken. Once the piece has landed, the next check clears
    // the mark and reports work left even if gravity moved nothing, so
    // finishTurnWithLavaHeatOrSpawn returns without a spawn. On the following check the mark is
    // false, and if nothing else is left, the piece comes.
    noteCarriedBoard: () => turn.markBoardItemCollected(),
    // The position is read into plain numbers before the award runs, so the pickup keeps the place
    // where the item stood even if its object is moved afterwards.
    awardDisplacedItem: (item, row, col) =>
      collectibles.award(item, row, col, { x: item.obj.position.x, y: item.obj.position.y }),
    now,
  });

  // The session is created in every mode, and the two calls into it below test for co-op first. It
  // has to follow pushedBoard, whose tilt function it takes directly.
  const coopContact = coopRules.createCoopAirContactSession({
    isCoop: () => runMode.coop,
    playerIndex: coopPlayerIndex,
    current,
    peer: coopPeer,
    localPieceId: () => api._coopSessionState.localPieceId,
    peerId: () => api._coopSessionState.peerId,
    peerOverlaps: (col, y) => api._coopPeerOverlaps(col, y),
    resolveAirMatch: (eventId, type, pieceIds) => api._resolveCoopAirMatch(eventId, type, pieceIds),
    send: (kind, payload) => api._coopSend(kind, payload),
    missionProgressSnapshot: () => api._coopMissionProgressSnapshot(),
    clearPeerPiece: (options) => api._clearCoopPeerPiece(options),
    playAirImpactSound: (options) => api.playCoopAirImpactSound(options),
    triggerBlockedTilt: pushedBoard.triggerBlockedTilt,
    grid,
    cols,
    blockRowsAtY: collision.blockRowsAtY,
    cellPassesCurrent: collision.cellPassesCurrent,
    currentY,
    now,
    lastDirection: () => motionState.currentLastDir,
    // Called on the crypto object, since randomUUID fails when it is detached from it.
    randomId: () => api.crypto.randomUUID(),
  });

  // Sideways moves and drops get the same two hooks, so both see the same outbound invasion and
  // send their controls by the same route.
  const invasion = {
    invasionOutbound,
    sendInvasionControl: (action: string) => api._sendVersusInvasionControl(action),
  };
  const movement = createHorizontalPieceMovement({
    ...invasion,
    beginInvasionCross: (side) => api._beginVersusInvasionCross(side),
    current,
    // While the board turns, the grid still holds what was seen before.
    running: () => running() && !api._boardFlipActive(),
    columns: cols,
    earthquakeActive,
    iceInputLocked: interaction.isIceInputLocked,
    // Outside co-op the answer is 'none' and the session isn't asked. In co-op the height is read
    // at the moment of the attempt.
    tryCoopContact: (dir) => (runMode.coop ? coopContact.horizontal(dir, currentY()) : 'none'),
    applyMove: applyHorizontalMove,
    canMoveTo: collision.canMoveCurrentTo,
    canMoveToAtY: collision.canMoveCurrentToAtY,
    isDirectionHeld: horizontalInput.isHorizontalDirectionHeld,
    motionState,
    tryPush: pushedBoard.tryHorizontalMove,
    queueBufferedMove: horizontalInput.queueBufferedMove,
    bufferedMoveExpired: horizontalInput.bufferedMoveExpired,
    clearBufferedMove,
    activeHeldBlockedMoveDir: horizontalInput.activeHeldBlockedMoveDir,
  });
  // Shares the function that clears the buffered move with the sideways controller, so a drop can
  // discard a move that is still waiting.
  const drops = createPieceDropInput({ ...invasion, current, running, earthquakeActive, clearBufferedMove });

  // Kept as one object for every skull check. The shield count is read through a function, so a
  // shield gained or spent between two pushes is taken into account.
  const skullContact = {
    grid,
    isSkullLethalVictim,
    resolveVersusInvaderSkullDeath: (cell: BoardCell, skull: BoardCell) =>
      api._resolveSettledVersusInvaderSkullDeath(cell, skull),
    skullShieldCount: () => api._cardState.skullShieldCount,
    isSkullShieldRetained: (skull: BoardCell) => api._skullShieldRetention.isProtected(skull),
    triggerSkullGameOver: (skull: SceneObject) => api.triggerSkullGameOver(skull),
  };

  // Functions are handed out bare under the names the rest of the game uses. The turn controller
  // is returned whole as well, because its item mark is a getter and setter and would lose its
  // link if it were copied out.
  return {
    BLOCK_COLLISION_EPS,
    BLOCK_COLLISION_HALF,
    BUFFERED_MOVE_DURATION_MS,
    PUSH_SETTLE_DELAY_MS,

    _pieceTurnController: turn,
    spawnBlock: turn.spawnBlock,
    finishTurnWithLavaHeatOrSpawn: turn.finishTurnWithLavaHeatOrSpawn,
    _resolveTurnEndBoardEffects: turn.resolveTurnEndBoardEffects,

    _horizontalMotionState: motionState,
    // Without an argument the call counts as a direct press; the spawn passes true for a direction
    // that is still held. Left is -1 and right is 1.
    moveLeft: (fromBuffer = false) => movement.move(-1, fromBuffer),
    moveRight: (fromBuffer = false) => movement.move(1, fromBuffer),
    startFastDrop: drops.startFast,
    hardDrop: drops.hard,
    _tryBufferedMove: movement.tryBuffered,
    _tryBufferedMoveThroughFall: movement.tryBufferedThroughFall,
    _clearBufferedMove: clearBufferedMove,
    _setPortalSlideDirFromInput: horizontalInput.setPortalSlideDirFromInput,
    _versusHorizontalInputDirection: horizontalInput.versusHorizontalInputDirection,
    _versusHorizontalInputTargetCol: horizontalInput.versusHorizontalInputTargetCol,
    _resetVersusHorizontalControlInput: horizontalInput.resetVersusHorizontalControlInput,

    currentFallCellsPerSecond: fallSpeed.current,
    normalFallCellsPerSecond: fallSpeed.normal,
    boardGravityCellsPerSecond: fallSpeed.gravity,

    calcGhostRow: collision.ghostRow,
    currentY,
    blockRowsAtY: collision.blockRowsAtY,
    currentTouchedRows: collision.currentTouchedRows,
    currentTouchedCols: collision.currentTouchedCols,
    cellPassesCurrent: collision.cellPassesCurrent,
    cellBlocksCurrentAt: collision.cellBlocksCurrentAt,
    cellSupportsCurrentAt: collision.cellSupportsCurrentAt,
    visualCurrentRow: collision.visualCurrentRow,
    canMoveCurrentToAtY: collision.canMoveCurrentToAtY,

    _collectBoardItemAt: collectibles.collect,
    isSupportedByLava: interaction.isSupportedByLava,
    _findGridCellRef: interaction.findCellRef,
    _normalizedBlockRotation: interaction.normalizedRotation,
    _iceInputLocked: interaction.isIceInputLocked,
    _isPushEffectEnabled: interaction.isPushEffectEnabled,

    _pushedBoardState: pushedBoardState,
    _currentGravityBlockers: pushedBoard.currentGravityBlockers,
    _pushedGravityHoldBlockers: pushedBoard.gravityHoldBlockers,
    _refreshPushGravity: pushedBoard.refreshGravity,
    _updateCurrentPushBlockedTilt: pushedBoard.updateBlockedTilt,
    _clearCurrentPushBlockedTilt: pushedBoard.clearBlockedTilt,
    _checkPushedSkullDeaths: (movedCells) => resolvePushedSkullDeaths(movedCells, skullContact),

    _isSkullLethalVictim: isSkullLethalVictim,
    // Gives false outside co-op before the contact session is touched.
    _resolveCoopVerticalContact: (fromY) => runMode.coop && coopContact.vertical(fromY),
    // The default is worked out at each call, so without an argument the approach starts from the
    // piece's present height.
    _tryStartCurrentPortalApproach: (previousY = currentY()) =>
      api._portalTravelerSession.tryStartCurrentApproach(previousY),
  };
}
