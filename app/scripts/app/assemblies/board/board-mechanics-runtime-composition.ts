/*
 * Puts together what special blocks and obstacles do to the board. The setup comes first, since
 * secrets, hazards and gears are built from it; statue spread and black holes follow, because they
 * use the hazards' way of clearing lava heat. One link runs backwards: the setup also needs the
 * later parts for a board reset, and gets them through a function. Two members stay internal and
 * are taken out of the spread objects before the result is returned.
 */
import { createBlackHoleRuntimeController } from '../../../game/blocks/black-hole/runtime-controller';
import { createCursedStatueSpread } from '../../../game/blocks/statue/spread';
import { coopGravityBlockers } from '../../../game/board/pushed-board-controller';
import { createCursedStatueEffectsView } from '../../../game/effects/obstacles/statue-effects-view';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { extendPorts } from '../../../runtime/extend-ports';
import { createSecretRewardComposition } from '../flow/secret-reward-composition';
import { createBoardHazardComposition } from './board-hazard-composition';
import type { BoardMechanicsPorts, BoardMechanicsRuntimeComposition } from './board-mechanics-types';
import { createBoardSetupComposition } from './board-setup-composition';
import { createGearRuntimeComposition } from './gear-runtime-composition';

export function createBoardMechanicsRuntimeComposition(
  api: BoardMechanicsPorts,
): BoardMechanicsRuntimeComposition {
  const { _gameBoard: board, _boardDimensions: dimensions, _runMode: runMode, scene, cellPos } = api;
  const getGrid = () => board.grid;
  const isRunning = () => runMode.running;

  // None of the constants named in here exists yet, so they are wrapped in a function. It may be
  // called only after this whole composition has been built; calling it during setup would throw.
  const setup = createBoardSetupComposition(api, () => ({
    ...secrets,
    ...hazards,
    ...gears,
    _clearSecretGogglesPreview,
    _blackHoleField: blackHoles.field,
  }));
  // The goggles preview is split off, so it reaches the reset owners above but not the returned
  // object.
  const { _clearSecretGogglesPreview, ...secrets } = createSecretRewardComposition(
    extendPorts(api, {
      ...setup,
      _reserveUniqueHiddenRewardType: setup._hiddenRewardCells.reserveUniqueHiddenRewardType,
    }),
  );
  // The statue rules are split off in the same way. They go into the spread below, and callers see
  // only the single methods that the hazards return beside them.
  const { _cursedStatueRules, ...hazards } = createBoardHazardComposition(api, setup);
  const gears = createGearRuntimeComposition(api, setup);

  const statueEffects = createCursedStatueEffectsView(
    extendPorts(api, {
      getCamera: () => api._gameplayCamera.camera,
      now: () => api.performance.now(),
    }),
  );
  // Takes canAdvanceTimer from the lava controller, so the curse timer and the lava heat obey the
  // same conditions for standing still. Infected cells go through the lava clean-up and the shared
  // kill effect as well.
  const statueSpread = createCursedStatueSpread({
    ..._cursedStatueRules,
    getGrid,
    isRunning,
    getIntervalMs: api._cursedStatueCurseIntervalMs,
    canAdvanceTimer: hazards._lavaHeatController.canAdvanceTimer,
    // Asked at each use, so a shield card taken in the middle of a game counts at once.
    shieldCount: () => api._cardState.cursedStatueShield,
    clearLavaHeat: hazards._clearLavaHeatBeforeCellRemoval,
    animateInfection: statueEffects.infection,
    animateEmergence: statueEffects.emergence,
    playSound: api.playCursedStatueCurseSound,
    refreshTexture: hazards._cursedStatueRefreshTexture,
    killBlock: api._killBlockEffect,
    createGroup: api.createFixedCursedStatueGroup,
    createFixedObstacleCell: setup.createFixedObstacleCell,
    cellPos,
    applyPosTilt: api.applyPosTilt,
    addToScene: (obj) => scene.add(obj),
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
  });

  const blackHoles = createBlackHoleRuntimeController({
    scene,
    getGrid,
    rows: BOARD_ROWS,
    getCols: () => dimensions.cols,
    cellPos,
    // Fetched at each use instead of being held from the start, so the ports may supply the
    // visuals later.
    getVisuals: () => api._blackHoleVisuals,
    clearLavaHeat: hazards._clearLavaHeatBeforeCellRemoval,
    removeSceneObject: api.removeSceneObject,
    showFloatingText: api.showFloatingText,
    translate: api.t,
    playGrow: api.playBlackHoleGrowSound,
    playWarning: api.playBlackHoleWarningSound,
    playPulse: api.playBlackHolePulseSound,
    // Decides at the moment of the fall what blocks it. In co-op the blockers come from
    // coopGravityBlockers, otherwise from the ports' current ones, so a change of mode needs no
    // new controller.
    applyGravity: () =>
      api.applyGravity({
        blockers: runMode.coop ? coopGravityBlockers(api) : api._currentGravityBlockers(),
      }),
    invalidateBotPlan: api._invalidateAdminBotPlanAfterBoardChange,
    isRunning,
  });

  // Where two groups share a name, the later spread wins, and the members written out at the end
  // win over all of them.
  return {
    ...setup,
    ...secrets,
    ...hazards,
    ...gears,
    _cursedStatueEffects: statueEffects,
    _cursedStatueSpread: statueSpread,
    _updateCursedStatueTimer: statueSpread.updateTimer,
    _blackHoleField: blackHoles.field,
    _useBlackHoleCard: blackHoles.useCard,
    _updateBlackHoleField: blackHoles.updateField,
    _updateBlackHoleVisuals: blackHoles.updateVisuals,
  };
}
