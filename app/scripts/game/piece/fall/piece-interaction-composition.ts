/*
 * Builds the falling-piece updater, the landing resolver and the sessions for jokers, mystery
 * blocks, portals and sand or metal, then hands their methods out as one object. Game state stays
 * in the holders of the ports, and the sessions reach it through small getters and setters, so
 * that a change made by one is seen by the next. The order of the constants matters: a session
 * built further down is reached through an arrow function that looks it up when called, while one
 * built further up may be passed on directly. Calling such an arrow during the build would throw,
 * because its constant has no value yet.
 */
import { MathUtils } from 'three';
import { MISTERY_TYPE } from '../../../rules/block-table';
import { extendPorts } from '../../../runtime/extend-ports';
import { createCoopCellReports } from '../../blocks/coop-cell-reports';
import { advanceSteampunkGearsOnLanding } from '../../blocks/gear/landing-count';
import { createJokerTargeting } from '../../blocks/joker/targeting';
import { createJokerTransformSession, type JokerTransformDeps } from '../../blocks/joker/transform';
import { chooseMysteryRevealType } from '../../blocks/mystery/cell';
import { createMysteryJokerTransition } from '../../blocks/mystery/joker';
import { createMysteryRevealSession, type MysteryRevealDeps } from '../../blocks/mystery/reveal';
import { createPortalCloseView } from '../../blocks/portal/close-view';
import { createPortalTravelerSession, type PortalTravelerDeps } from '../../blocks/portal/traveler';
import { createMaterialLandingController, type MaterialLandingDeps } from '../../blocks/sand-metal-landing';
import { createLandingResolver } from '../../board/landing-resolver';
import type { LandingServices } from '../../board/landing-services';
import { createTransformResolutionSession } from '../../board/transform-resolution';
import type { CascadeState, SceneObject } from '../../board/types';
import { createMaterialConversionFx } from '../../effects/specials/sand-metal-view';
import { createFallingPieceUpdater } from './falling-piece-updater';
import { createBrakedFall } from './piece-interaction-fall';
import { createHookStealUpdate } from './piece-interaction-hooks';
import { createClosedPortalRemoval } from './piece-interaction-portals';
import { createMysterySteps } from './piece-interaction-reveals';
import type {
  PieceInteractionComposition,
  PieceInteractionParts,
  PieceInteractionPorts,
} from './piece-interaction-types';

/**
 * The fall, the landing, and the special blocks that answer to either. They all need each other: each asks
 * the others only while the game runs, never while it is being built.
 */
export function createPieceInteractionComposition(
  api: PieceInteractionPorts,
  parts: PieceInteractionParts,
): PieceInteractionComposition {
  // The holders are taken once and their fields are read anew on each call. A new grid or piece
  // put into a holder is therefore seen at once, but a holder that is itself replaced would not
  // be.
  const { _gameBoard: gameBoard, _boardLevelState: boardLevelState, _runMode: runMode } = api;
  const grid = () => gameBoard.grid;
  const current = () => gameBoard.current;
  const cols = (): number => api._boardDimensions.cols;
  const running = (): boolean => runMode.running;
  const wallRising = (): boolean => Boolean(api._versusAttackState.wallRise);
  const bombEarthquake = () => api._bombEarthquakeQueue.state();
  // Two sources count as one earthquake here: the session's own state, and the state of the bomb
  // queue. Either is enough to hold back what asks for this.
  const earthquakeActive = (): boolean => Boolean(api._earthquakeSession.state || bombEarthquake());
  const resolvingCombo = () => boardLevelState.resolvingCombo;
  const setResolvingCombo = (cascade: CascadeState): void => {
    boardLevelState.resolvingCombo = cascade;
  };
  // Drops the reference only; nothing here takes the object out of the scene.
  const clearGhost = (): void => {
    gameBoard.ghostObj = null;
  };

  /** The ports, with the board as every session below asks for it. */
  const board = extendPorts(api, {
    grid,
    getGrid: grid,
    current,
    getCurrent: current,
    cols,
    running,
    resolvingCombo,
    setResolvingCombo,
    // The void throws away what add returns, so that callers cannot come to depend on it.
    addToScene: (obj: SceneObject) => void api.scene.add(obj),
    killBlock: (obj: SceneObject) => api._killBlockEffect(obj),
    newCascadeState: (gained?: number) => api._newCascadeState(gained),
    cascadeWaveHadMatches: (cascade: CascadeState, gained: number) =>
      api._cascadeWaveHadMatches(cascade, gained),
    addCascadeWaveScore: (cascade: CascadeState, gained: number) => api._addCascadeWaveScore(cascade, gained),
    coopCellChanges: createCoopCellReports(api),
  });

  // The updater comes first although it needs the portal traveler and the landing resolver, both
  // built much later. Passing their methods without an arrow here would throw during the build.
  const { updateFall } = createFallingPieceUpdater(
    extendPorts(board, {
      ghostObj: () => gameBoard.ghostObj,
      isResolvingCombo: () => Boolean(boardLevelState.resolvingCombo),
      earthquakeActive,
      // Gives undefined while no invasion is inbound.
      invasionPiece: () => api._versusInvasionState.inbound?.activePiece,
      wallRising,
      tryStartIceSlide: () => api._fallingIceContact.trySlide(),
      _startPortalApproach: (...entry: Parameters<typeof portalTraveler.startApproach>) =>
        portalTraveler.startApproach(...entry),
      _updatePortalAnim: (delta: number) => portalTraveler.update(delta),
      hasSlot: () => landingResolver.hasSlot(),
    }),
  );
  const brakeView = parts.createCoopBrakeView(api);

  const jokerTransforms = createJokerTransformSession(
    extendPorts(board, {
      playSuctionSound: () => api.playJokerSuctionSound(),
      playTransformSound: () => api.playJokerTransformSound(),
      // A finished transform is passed to the resolution session, which in turn reads the list of
      // running transforms from here. The two refer to each other, so one side has to wait for its
      // call.
      onCompleted: (transform) => transformResolution.completeJokerTransform(transform),
      applyCopiedOrientation(cell) {
        // The indicators are brought up to date before the front mesh is asked for, so that the
        // mesh belongs to the copied block. Without a front mesh nothing is turned. The cell keeps
        // its rotation in degrees and the visual takes radians: 90 becomes about 1.571, and a
        // missing rotation counts as 0.
        api._updateGearIndicators();
        const front = api._gearIndicatorFrontMesh(cell);
        if (front) api._setBlockVisualRotation(cell.obj, front, MathUtils.degToRad(cell._rotation ?? 0));
      },
      boardResolution: {
        chooseTargetType: (row, col) => jokerTargeting.chooseTargetType(row, col),
        // Jokers on the board wait until no piece falls, no earthquake runs or is still to be
        // resolved, and no mystery block is opening. Whether gravity has settled is asked last,
        // only once all the other conditions hold.
        canResolve: () =>
          running() &&
          !current() &&
          !earthquakeActive() &&
          !api._earthquakeSession.resolutionPending &&
          mysteryReveals.reveals.length === 0 &&
          api.boardGravitySettledReady(),
        // A pushed board is busy in two phases: while its match is still pending, and while its
        // cascade runs. Asking for the cascade alone would miss the first.
        pushedResolutionActive: () =>
          Boolean(api._pushedBoardState.pendingBoardMatch || api._pushedBoardState.cascade),
        hasResolvingCombo: () => Boolean(resolvingCombo()),
        bombEarthquakeActive: () => Boolean(bombEarthquake()),
        earthquakeResolutionPending: () => api._earthquakeSession.resolutionPending,
      },
    } satisfies Partial<JokerTransformDeps>),
  );

  const transformResolution = createTransformResolutionSession(
    extendPorts(board, {
      mysteryReveals: () => mysteryReveals.reveals,
      jokerTransforms: () => jokerTransforms.transforms,
      pushedBoardCascade: () => api._pushedBoardState.cascade,
      // Taking over the cascade also clears the pending match and its waiting time. The three
      // fields change together, since a flag left behind would announce a match that this cascade
      // already stands for.
      setPushedBoardCascade(cascade: CascadeState) {
        const pushed = api._pushedBoardState;
        pushed.pendingBoardMatch = false;
        pushed.settleReadyAt = 0;
        pushed.cascade = cascade;
      },
      setBoardIceAsyncResolution(value: boolean) {
        boardLevelState.iceAsyncResolution = value;
      },
    }),
  );

  // The start of a transform can be passed directly because that session exists by now; the
  // targeting is built further down and needs the arrow.
  const mysteryJoker = createMysteryJokerTransition({
    chooseTargetType: (row, col) => jokerTargeting.chooseTargetType(row, col),
    startTransform: jokerTransforms.start,
    // A new snapshot for each call. It does not follow later changes, so read it again after
    // anything that may alter the piece or a cascade.
    readState: () => ({
      current: current(),
      resolvingCombo: resolvingCombo(),
      pushedPendingBoardMatch: api._pushedBoardState.pendingBoardMatch,
      pushedCascade: api._pushedBoardState.cascade,
      bombEarthquake: bombEarthquake(),
      earthquakeResolutionPending: api._earthquakeSession.resolutionPending,
    }),
  });

  const mysteryReveals = createMysteryRevealSession(
    extendPorts(board, {
      chooseRevealType: (cell) =>
        chooseMysteryRevealType(cell, {
          secretGogglesAvailable: () => api._secretGogglesAvailableForActiveLevel(),
          // Written as "not above zero" so that a missing limit counts as unlimited too: null
          // becomes 0 and undefined becomes NaN, and neither is above 0. A limit of 60000 gives
          // false. Testing for "at most 0" instead would take NaN for a limit.
          isUnlimitedTime: () => !(Number(api._runProgress.activeLevelConfig.timeMs) > 0),
          randomRevealType: () => api.randomMysteryRevealType(),
        }),
      playRevealSound: () => api.playJokerTransformSound(),
      // The block came out of a reveal and not from a landed piece, so the end of its conversion
      // must not spawn the next piece. The current one may still be falling.
      resolveSandMetal({ row, col, targetType, obj }) {
        materialLanding.resolve(row, col, targetType, obj, { spawnOnDone: false });
      },
      startJoker: mysteryJoker.start,
      // The same flag is read and written by the landing resolver below. A reveal during the fall
      // can thus leave its match for the landing to pick up.
      setPendingMatch(value) {
        transformResolution.pendingFullBoardMatch = value;
      },
      finishContext: transformResolution.finishMysteryRevealContext,
    } satisfies Partial<MysteryRevealDeps>),
  );
  const mysterySteps = createMysterySteps({
    running,
    pieceFalls: () => Boolean(current()),
    wallRising,
    boardSettled: () => api.boardGravitySettledReady(),
    pieceBlockers: () => api._currentGravityBlockers(),
    pushedBlockers: () => api._pushedGravityHoldBlockers(),
    session: mysteryReveals,
  });

  // The view plays the closing; the callback then empties the slot and lets gravity run. It finds
  // the portal by its object, as the board may have changed since the closing began.
  const portalClose = createPortalCloseView({
    updateGlow: (obj) => api.updatePortalGlow(obj),
    removeObject: (obj) => api.removeSceneObject(obj),
    onDeferredRemoval: createClosedPortalRemoval({
      grid,
      current,
      revealHiddenReward: (row, col, cell) => api.revealBrickHiddenReward(row, col, cell),
      pieceBlockers: () => api._currentGravityBlockers(),
      applyGravity: (options) => api.applyGravity(options),
    }),
  });

  // The traveler can take the current piece off the board holder and put it back, so code that
  // runs after its update should read the current piece again instead of keeping an old reference.
  const portalTraveler = createPortalTravelerSession(
    extendPorts(board, {
      setCurrent(piece) {
        gameBoard.current = piece;
      },
      clearCurrent() {
        gameBoard.current = null;
      },
      ghost: () => gameBoard.ghostObj,
      clearGhost,
      wallRiseActive: wallRising,
      hasDeferredPortalRemoval: portalClose.hasDeferredRemoval,
      // Stricter than the joker condition in one respect, as running joker transforms block it
      // too. It asks neither for settled gravity nor for a pending earthquake resolution.
      canResolveBoardEntries: () =>
        running() &&
        !current() &&
        !earthquakeActive() &&
        mysteryReveals.reveals.length === 0 &&
        jokerTransforms.transforms.length === 0,
      // The direction lives in the state of the horizontal movement, so what the traveler sets
      // here is what steering reads next.
      lastDirection: () => api._horizontalMotionState.currentLastDir,
      setLastDirection(dir) {
        api._horizontalMotionState.currentLastDir = dir;
      },
      animatePortalClose: portalClose.start,
    } satisfies Partial<PortalTravelerDeps>),
  );

  const materialConversion = createMaterialConversionFx({
    scene: () => api.scene,
    cellPos: (row, col) => api.cellPos(row, col),
    removeSceneObject: (obj) => api.removeSceneObject(obj),
  });

  const materialLanding = createMaterialLandingController(
    extendPorts(board, {
      clearLavaHeat: (cell) => api._clearLavaHeatBeforeCellRemoval(cell),
      createBrickGroup: () => api.createFixedBrickGroup(),
      createDamagedBrickGroup: () => api.createFixedBrickDamagedGroup(),
      createSteelGroup: () => api.createFixedSteelGroup(),
      placeObstacle(obj, row, col) {
        // The slot position is written before the tilt is applied, because position.set overwrites
        // all three coordinates and would wipe out any shift made earlier. A slot position without
        // z lies at depth 0.
        const { x, y, z = 0 } = api.cellPos(row, col);
        obj.position.set(x, y, z);
        api.applyPosTilt(obj);
        api.scene.add(obj);
      },
      spawnSandFx: materialConversion.spawnSand,
      spawnMetalFx: materialConversion.spawnMetal,
      playSandSound: () => api.playSandConvertSound(),
      playMetalSound: () => api.playMetalPourConvertSound(),
      queuePushedSettlement() {
        // A cascade that is already running is kept, with whatever it has gathered; only when
        // there is none does a new one start, with a gain of 0. Plain assignment would throw the
        // running one away.
        boardLevelState.resolvingCombo ??= api._newCascadeState(0);
      },
      finishTurn: () => api.finishTurnWithLavaHeatOrSpawn(),
    } satisfies Partial<MaterialLandingDeps>),
  );

  // Sessions above reach this through arrows; the landing resolver and the returned object come
  // after it and take its methods directly.
  const jokerTargeting = createJokerTargeting({
    getGrid: grid,
    randomStandardType: (options) => api.randomConfiguredStandardType(options),
    activeTypeCount: () => api.activeTypeCount(),
  });

  const landingResolver = createLandingResolver(
    extendPorts(board, {
      // Collects in one record what a landing depends on: board, piece, co-op identity, card
      // effects and cascade state. The values are those of the moment of the call, although the
      // grid and the piece are the live objects and not copies.
      readState: () => ({
        current: gameBoard.current,
        ghostObj: gameBoard.ghostObj,
        grid: gameBoard.grid,
        cols: cols(),
        coopMode: runMode.coop,
        coopLocalPieceId: api._coopSessionState.localPieceId,
        coopPlayerIndex: api._coopSessionState.playerIndex,
        cursedStatueShield: api._cardState.cursedStatueShield,
        steampunkGearBlock: api._cardState.steampunkGearBlock,
        skullShieldCount: api._cardState.skullShieldCount,
        iceAsyncResolution: boardLevelState.iceAsyncResolution,
        resolvingCombo: boardLevelState.resolvingCombo,
      }),
      // The ghost goes together with the piece, so that no landing mark stays behind for a piece
      // that is gone. In co-op the id of the local piece is reset as well; outside co-op it is
      // left alone.
      clearFallingPiece() {
        clearGhost();
        gameBoard.current = null;
        if (runMode.coop) api._coopSessionState.localPieceId = '';
      },
      setLastPlacedCol(col) {
        boardLevelState.lastPlacedCol = col;
      },
      triggerGameOver: () => api.triggerGameOver(),
      isSkullShieldRetained: (skull) => api._skullShieldRetention.isProtected(skull),
      advanceSteampunkGearsOnLanding,
      mysteryReveals: () => mysteryReveals.reveals,
      revealMysteriesNearCurrent: mysterySteps.nearPiece,
      // Reads the flag from the resolution session rather than from a copy, so a reveal and a
      // landing cannot disagree about a match that is still owed.
      pendingMysteryRevealMatch: () => transformResolution.pendingFullBoardMatch,
      setPendingMysteryRevealMatch(value) {
        transformResolution.pendingFullBoardMatch = value;
      },
      chooseJokerTargetType: jokerTargeting.chooseTargetType,
      startJokerTransform: jokerTransforms.start,
      nextPortalSeq: () => boardLevelState.nextPortalSeq(),
      resolveSandMetalLandingEffect: materialLanding.resolve,
      _landingMatchCellsBeforeGearTurn: (row, col) =>
        api._boardMatchRules.landingMatchCellsBeforeGearTurn(row, col),
      setLandingMatchBypassCell(cell) {
        boardLevelState.gearLandingMatchBypassCell = cell;
      },
    } satisfies Partial<LandingServices>),
  );

  // Many methods are handed out without their session, so they must not rely on "this". The
  // sessions themselves follow at the end for callers that need more than one method of them.
  return {
    updateFall: createBrakedFall({
      current,
      isCoop: () => runMode.coop,
      paused: () => runMode.paused,
      // Either device is enough. Letting go of the key does not end the braking while the gamepad
      // still holds it.
      brakeHeld: () =>
        Boolean(api._latestPhysicalKeyboardGameplayHold('brake') || api._gamepadGameplay.brakeHeld),
      fall: updateFall,
      brakeView,
      spendCoopBrake: parts.spendCoopBrake,
      coopBrakeRemaining: parts.coopBrakeRemaining,
      playBrakeSound: (left) => api.playCoopBrakeSound(left),
    }),
    _updateHookStealTimers: createHookStealUpdate(api),
    revealMysteriesNearCurrent: mysterySteps.nearPiece,
    resolveMysteryRevealsIfSettled: mysterySteps.whenSettled,
    updateMysteryReveals: mysteryReveals.update,
    updateJokerTransforms: jokerTransforms.update,
    updateClosingPortals: portalClose.update,
    updateMaterialConversionFx: materialConversion.update,
    _clearMaterialConversionFx: materialConversion.clear,
    _animatePortalClose: portalClose.start,
    _setPortalTravelerForeground: portalTraveler.setForeground,
    _tickHookScoreAnim: (now) => api._hudAwards.tickHookScoreAnim(now),
    chooseJokerTargetType: jokerTargeting.chooseTargetType,
    isJokerCopiableCell: jokerTargeting.isCopiableCell,
    // An empty slot, or one outside the grid that reads as undefined, gives false.
    isMysteryCell: (cell) => Boolean(cell) && cell?.type === MISTERY_TYPE,

    _jokerTransformSession: jokerTransforms,
    _mysteryRevealSession: mysteryReveals,
    _portalTravelerSession: portalTraveler,
    _portalCloseView: portalClose,
    _transformResolution: transformResolution,
    _landingResolver: landingResolver,
    _materialConversionView: materialConversion,
  };
}
