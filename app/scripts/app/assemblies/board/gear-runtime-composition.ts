/*
 * Joins the parts that turn gears, show their state and hold back matches while they move. The
 * rotation policy decides whether a block may turn and starts the animation; the animation
 * controller can ask for the indicators to be refreshed. The policy and the orientation view need
 * each other, so one side is reached through functions that look it up late. The match session
 * works on the same cascade fields as the board reset, which lets a reset end what it has begun.
 */
import { createGearAnimationController } from '../../../game/blocks/gear/animation-controller';
import { createGearMatchSession } from '../../../game/blocks/gear/match-session';
import { createGearRotationPolicy } from '../../../game/blocks/gear/rotation-policy';
import { createGearActivityView } from '../../../game/effects/obstacles/gear-activity-view';
import {
  createGearOrientationView,
  type GearOrientationView,
} from '../../../game/effects/obstacles/gear-orientation-view';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { extendPorts } from '../../../runtime/extend-ports';
import type {
  BoardMechanicsPorts,
  BoardSetupComposition,
  GearRuntimeComposition,
} from './board-mechanics-types';

/**
 * Takes the overlay sync from the board setup, so that composition has to be built first.
 */
export function createGearRuntimeComposition(
  api: BoardMechanicsPorts,
  { syncBrickRewardOverlay }: BoardSetupComposition,
): GearRuntimeComposition {
  const { _gameBoard: board, _boardLevelState: levelState, _runMode: runMode } = api;
  // Grid and piece are replaced during play, so the parts get functions that read them each time.
  // A stored grid would be out of date after the first reset.
  const getGrid = () => board.grid;
  const running = () => runMode.running;
  const current = () => board.current;

  const animations = createGearAnimationController({
    getGrid,
    findGridCellRef: api._findGridCellRef,
    setBlockVisualRotation: api._setBlockVisualRotation,
    // Reaches `activity` and `orientation`, which are set further down, so it must not be called
    // before this composition is complete.
    updateGearIndicators: () => updateIndicators(),
    playRotateSound: api.playSteampunkGearRotateSound,
  });
  const activity = createGearActivityView({
    getGrid,
    isRotationActive: animations.isRotationActiveFor,
    // The card value is a count: 0 leaves the gears free, and from 1 on they are blocked.
    rotationBlocked: () => api._cardState.steampunkGearBlock > 0,
    syncTexture: syncBrickRewardOverlay,
  });

  const matches = createGearMatchSession({
    pending: () => api._pendingGearMatchResolutions,
    running,
    current,
    findGridCellRef: api._findGridCellRef,
    isMatchableCell: api.isMatchableCell,
    // Read from the shared level state and not kept here, so a cascade that the board reset has
    // set to null is gone for this session too.
    resolvingCombo: () => levelState.resolvingCombo,
    setResolvingCombo(cascade) {
      levelState.resolvingCombo = cascade;
    },
    setBoardIceAsyncResolution(value) {
      levelState.iceAsyncResolution = value;
    },
    newCascadeState: api._newCascadeState,
    processMatchWave: api.processMatchWave,
    cascadeWaveHadMatches: api._cascadeWaveHadMatches,
    addCascadeWaveScore: api._addCascadeWaveScore,
    currentGravityBlockers: api._currentGravityBlockers,
    pushedGravityHoldBlockers: api._pushedGravityHoldBlockers,
    playMatchSound: api.playMatchSound,
  });

  const policy = createGearRotationPolicy({
    grid: getGrid,
    current,
    ghost: () => board.ghostObj,
    running,
    // Without an outbound invasion, the phase is undefined and the active piece null. The id must
    // be truthy, but the type is only compared with undefined, so a type with the value 0 would
    // still count as known.
    outboundInvasion() {
      const { phase, activePieceId, activePieceType } = api._versusInvasionState.outbound ?? {};
      const isKnown = activePieceId && activePieceType !== undefined;
      return { phase, active: isKnown ? { type: activePieceType } : null };
    },
    sendInvasionControl: (action) => api._sendVersusInvasionControl(action),
    normalizedRotation: api._normalizedBlockRotation,
    // The three functions look up `orientation` when they are called, as it is created after the
    // policy. Handing over its members directly would throw here.
    frontMesh: (block) => orientation.frontMesh(block),
    setIndicator: (block, show) => orientation.setIndicator(block, show),
    notchEligible: (block) => orientation.notchEligible(block),
    cancelAnimations: animations.cancelFor,
    addAnimation: animations.add,
    setVisualRotation: api._setBlockVisualRotation,
    playSound: api.playSteampunkGearRotateSound,
  });
  // Comes after the policy because it reads the policy's functions at once. The written type
  // spares the type checker from working it out through two constants that refer to each other.
  const orientation: GearOrientationView = createGearOrientationView(
    extendPorts(api, {
      planeGeometry: api.PLANE_GEO,
      getGrid,
      getRows: () => BOARD_ROWS,
      getCols: () => api._boardDimensions.cols,
      getCurrent: current,
      isRunning: running,
      isStandardBlockCell: policy.isStandardCell,
      isGearOrientableCell: policy.isOrientableCell,
      levelUsesManualGearRotation: policy.levelUsesManualRotation,
      normalizedBlockRotation: api._normalizedBlockRotation,
    }),
  );

  // Used by the animation controller and by the `_updateGearIndicators` port, so both refresh the
  // same two views.
  function updateIndicators(): void {
    activity.update();
    orientation.updateIndicators();
  }

  return {
    _gearAnimations: animations,
    _isGearRotationActiveFor: animations.isRotationActiveFor,
    _triggerGearTwitchAnim: animations.twitch,
    _triggerGearRotationAnim: animations.rotate,
    // The animations move first, so the activity view sees which rotations are still going after
    // this step. The orientation guide is not part of it and has its own update.
    _updateGearRotationAnims(deltaSeconds) {
      animations.update(deltaSeconds);
      activity.update();
    },
    _deferMatchesUntilGearAnimationsFinish: matches.defer,
    _isStandardBlockCell: policy.isStandardCell,
    _isGearOrientableCell: policy.isOrientableCell,
    _canRotateCurrentBlock: policy.canRotateCurrent,
    _rotateCurrentBlockClockwise: policy.rotateCurrentClockwise,
    _gearOrientationView: orientation,
    _gearIndicatorFrontMesh: orientation.frontMesh,
    _setGearIndicatorOnCell: orientation.setIndicator,
    _gearOrientationNotchEligible: orientation.notchEligible,
    _updateGearIndicatorAnims: orientation.updateGuide,
    _updateGearIndicators: updateIndicators,
  };
}
