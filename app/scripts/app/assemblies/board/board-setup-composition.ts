/*
 * Sets up what a board is made of at the start of a level: cells with hidden rewards, the pictures
 * on blocks, the reward overlay and the reset that empties it all. A change to a reward cell goes
 * to the overlay, which sets textures through the face view, which in turn reads the current
 * pictures. The reset controller is put together late, inside a slot, because it needs parts that
 * are built after this composition. Grid, piece, width and progress are read through functions, so
 * the parts share the live state instead of copies.
 */
import {
  createHiddenRewardCellSession,
  type HiddenRewardCellSession,
} from '../../../game/blocks/hidden-reward/cells';
import { createBoardResetController } from '../../../game/board/board-reset';
import {
  createHiddenRewardOverlayView,
  type HiddenRewardOverlayView,
} from '../../../game/effects/specials/hidden-reward-overlay-view';
import { isUnlimitedTimeMs } from '../../../game/launch/unlimited-time';
import { createBlockCellTextureView } from '../../../game/render/textures/block-cell-texture-view';
import { survivalHiddenRewardChances, survivalRewardContext } from '../../../game/survival/survival-rewards';
import { ICE_TYPE, MISTERY_TYPE } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { normalizeBrickColor } from '../../../rules/brick-colors';
import { createRuntimeDomainSlot } from '../../../runtime/runtime-domain-slot';
import type { BoardSessionAssemblyPorts } from '../../ports/board-session';
import type { BoardResetOwners, BoardSetupComposition } from './board-mechanics-types';
import { createLevelAttackReset } from './level-attack-reset';

/** What a level's board starts from. The owners are asked for at the first reset, when all of them exist. */
export function createBoardSetupComposition(
  api: BoardSessionAssemblyPorts,
  owners: () => BoardResetOwners,
): BoardSetupComposition {
  // These three objects are taken once, so their fields may change but the objects themselves have
  // to stay the same.
  const { _gameBoard: board, _boardLevelState: levelState, _textureRefs: pictures } = api;
  const cols = () => api._boardDimensions.cols;

  // Ports read as plain values in here, such as `_boardGravityView`, are looked up when this
  // function runs. Moving such a read out into the composition would ask for objects that are
  // built later. The same delay lets it use `hiddenCells`, which is declared further down.
  const resetSlot = createRuntimeDomainSlot(() => {
    const held = owners();
    return createBoardResetController({
      warnings: api._awakeningWarningsView,
      hiddenAnimations: api._hiddenRewardAnimationsView,
      gravityView: api._boardGravityView,
      gravitySession: api._boardGravitySession,
      // Both flags go down before the visuals are synced, so that the sync finds the protection
      // already ended.
      resetProtection() {
        levelState.iceBootActive = false;
        levelState.hookShieldActive = false;
        api._syncEnvironmentalProtectionVisuals();
      },
      clearSecretFlash: held._clearSecretClueFlash,
      clearSecretGoggles: held._clearSecretGogglesPreview,
      clearFloatingTexts: api._clearFloatingTexts,
      levelState,
      clearBoardClear: api._clearBoardClearState,
      clearParasites: api._clearVersusParasiteState,
      attacks: createLevelAttackReset(api),
      // Ends a cascade that was still running, along with its ice step, so that neither carries
      // over to the new grid. The gear match session reads and writes these same two fields.
      clearComboAndIceResolution() {
        levelState.resolvingCombo = null;
        levelState.iceAsyncResolution = false;
      },
      hiddenCells,
      pushedBoard: api._pushedBoardState,
      clearEarthquake: api._clearEarthquakeResolutionState,
      releaseDeathEffects: api._releaseBlockDeathSceneEffects,
      portalClose: api._portalCloseView,
      joker: api._jokerTransformSession,
      gearAnimations: held._gearAnimations,
      pendingGearMatches: api._pendingGearMatchResolutions,
      orientationMismatch: api._orientationMismatchView,
      gearOrientation: held._gearOrientationView,
      mystery: api._mysteryRevealSession,
      blackHole: {
        // The field and its visuals have different owners, so both must be cleared for nothing of
        // a black hole to be left.
        clear() {
          held._blackHoleField.clear();
          api._blackHoleVisuals.clear();
        },
      },
      clearLavaHeat: held._clearAllLavaHeatVisuals,
      clearIceFrostTrail: held._iceFrostTrailView.clear,
      clearMaterialConversion: api._clearMaterialConversionFx,
      anvilChains: api._anvilChains,
      transformResolution: api._transformResolution,
      document: api.document,
      isCardChoiceOpen: () => api._xpState.dialogOpen,
      hudAwards: api._hudAwards,
      // Has to be a function: `replaceGrid` puts in a new array, and a stored reference would go
      // on pointing at the old board.
      grid: () => board.grid,
      scene: () => api.scene,
      current: () => board.current,
      ghost: () => board.ghostObj,
      // Gives undefined when there is no peer session and null when the session has no piece, so
      // the reader has to handle both.
      peer: () => api._coopPeerPieceSession?.piece,
      removeSceneObject: api.removeSceneObject,
      // Each row gets an array of its own; filling the outer array with one row would make a
      // change in one row show in all of them. The width is read at this moment, so a new column
      // count takes effect with the reset: with 6 columns, every row is six nulls.
      replaceGrid() {
        board.grid = Array.from({ length: BOARD_ROWS }, () => new Array(cols()).fill(null));
      },
      environmentTextures: api._environmentFxTextures,
    });
  });

  const hiddenCells: HiddenRewardCellSession = createHiddenRewardCellSession({
    isDeathmatchMode: api._isDeathmatchMode,
    isSurvival: () => api._runMode.survival,
    isPotionAvailable: api._isPotionAvailable,
    luckCount: () => api._cardState.luckCount,
    levelTimeMs: () => api._runProgress.activeLevelConfig.timeMs,
    isUnlimitedTimeMs,
    economy: () => api._survivalProgress.economy,
    // Collected anew for each request, so the chances follow the grid, the time left and the ice
    // boot as they are when a reward is drawn.
    rewardContext: () =>
      survivalRewardContext({
        grid: board.grid,
        cols: cols(),
        timeLeftMs: api._gameplayTiming.timeLeftMs,
        iceBootActive: levelState.iceBootActive,
      }),
    survivalHiddenRewardChances,
    randomEditorItemType: api.randomEditorItemType,
    nextGameplayRandom: api._versusNextGameplayRandom,
    // `overlay` is declared further down, so it may only be looked up when a cell changes. Passing
    // `overlay.sync` directly would read the constant before it is set and throw.
    syncBrickRewardOverlay: (cell) => overlay.sync(cell),
  });

  const faces = createBlockCellTextureView({
    planeGeometry: api.PLANE_GEO,
    mysteryType: MISTERY_TYPE,
    iceType: ICE_TYPE,
    blockTextures: api.blockTextures,
    hiddenRewardGearObjectTextures: api.hiddenRewardGearObjectTextures,
    // The pictures are getters so that a texture put into `pictures` later is found at the next
    // read. A plain value would fix whatever was there when the view was built.
    get steampunkGearTexture() {
      return pictures.steampunkGear;
    },
    get steampunkGearActiveTexture() {
      return pictures.steampunkGearActive;
    },
    get lavaTexture() {
      return pictures.lava;
    },
    get woodenCrateTexture() {
      return pictures.woodenCrate;
    },
    get cursedStatueTexture() {
      return pictures.cursedStatue;
    },
    get cursedStatueAwakenedTexture() {
      return pictures.cursedStatueAwakened;
    },
    // Looks for the picture of the normalized color first and falls back to the plain brick in the
    // same state. A damaged brick whose color has no picture therefore still looks damaged.
    brickTextureForColor(color, damaged) {
      const colors = damaged ? pictures.brickDamagedColors : pictures.brickColors;
      return colors[normalizeBrickColor(color)] ?? (damaged ? pictures.brickDamaged : pictures.brick);
    },
  });
  const overlay: HiddenRewardOverlayView = createHiddenRewardOverlayView({
    centinelCount: () => api._cardState.centinelCount,
    gearObjectTextures: () => api.hiddenRewardGearObjectTextures,
    gearShellTexture: () => pictures.hiddenRewardGearShell,
    holeTextures: () => api.hiddenRewardHoleTextures,
    // The port may be absent; then the call gives undefined and no hole is made.
    ensureHole: (containerId, type) => api.ensureHiddenRewardHole?.(containerId, type),
    setCellTexture: faces.set,
    grid: () => board.grid,
    current: () => board.current,
  });

  // Functions of the reward session and the overlay are handed out on their own, so they must work
  // without `this`.
  return {
    _boardResetSlot: resetSlot,
    // The first call builds the reset controller and the ones after it use it again, so the owners
    // have to exist by the first reset.
    resetGrid: () => resetSlot.ensure().reset(),

    _hiddenRewardCells: hiddenCells,
    _levelUniqueHiddenRewards: hiddenCells.uniqueHiddenRewards,
    applyHiddenRewardToBlockCell: hiddenCells.applyHiddenRewardToBlockCell,
    createBrickCell: hiddenCells.createBrickCell,
    createFixedObstacleCell: hiddenCells.createFixedObstacleCell,
    hiddenRewardContainerIdForCell: hiddenCells.hiddenRewardContainerIdForCell,
    isHiddenRewardContainerCell: hiddenCells.isHiddenRewardContainerCell,
    isHiddenRewardContainerType: hiddenCells.isHiddenRewardContainerType,

    syncBrickRewardOverlay: overlay.sync,
    refreshBrickRewardOverlays: overlay.refresh,
    updateCentinelBrickGlow() {},
  };
}
