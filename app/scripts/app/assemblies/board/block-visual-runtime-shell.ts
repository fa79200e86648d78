/*
 * Builds the drawing side of the board in one go and hands it out as a single flat object:
 * geometries, block groups, warnings, the bomb overlay, death effects and hint previews. The parts
 * are built in the order of their needs. The geometries come first, then the domain, whose group
 * maker and removal function feed the overlay and the death effects. State that changes during
 * play is mostly passed on as small functions that read the ports when called, so the parts follow
 * a new piece, width or card count without being rebuilt.
 */
import type { Object3D } from 'three';
import { createBlockDeathEffects, MATCH_BREAK_DURATION_MS } from '../../../game/effects/block-death-effects';
import { createAwakeningWarningsView } from '../../../game/effects/obstacles/awakening-warnings-view';
import { createBombBlastOverlay } from '../../../game/effects/specials/bomb-blast-overlay';
import { createGameplayHintPreviews } from '../../../game/launch/hints/gameplay-hint-previews';
import { createMissionPreviewAnimation } from '../../../game/launch/hints/mission-preview-animation';
import { createBlockVisualRuntimeDomain } from '../../../game/render/block-visual-runtime-domain';
import {
  applyBlockPositionTilt,
  BLOCK_DEPTH_SHIFT,
  blockCellPosition,
  setBlockVisualRotation,
} from '../../../game/render/board-geometry';
import { enableObjectFade, setObjectOpacity } from '../../../game/render/scene-materials';
import { createBlockGeometries } from '../../../game/render/scene-primitives';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BLOCK_DEFS,
  BRICK_DAMAGED_BLOCK_TYPE,
  blockIdToIndex,
  CURSED_STATUE_BLOCK_TYPE,
  configuredStandardTypes,
  isFixedEditorBlockType,
  LAVA_BLOCK_TYPE,
  NORMAL_BLOCK_COUNT,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../../rules/block-table';
import { brickDepthColorFor } from '../../../rules/brick-colors';
import type { BlockVisualRuntimeShell, BlockVisualRuntimeShellPorts } from '../../ports/block-visual-runtime';

export function createBlockVisualRuntimeShell(api: BlockVisualRuntimeShellPorts): BlockVisualRuntimeShell {
  // These are taken once, so the ports must already hold them when the shell is built. What is
  // read through api further down may change later.
  const { document, scene, textureFromCanvas, _textureRefs, hiddenRewardHoleTextures, isBombType } = api;

  // Read the ports at each call. The falling piece and the grid are fields of the game board
  // object, and a value copied here would leave the parts with an old one.
  const cols = () => api._boardDimensions.cols;
  const grid = () => api._gameBoard.grid;
  const current = () => api._gameBoard.current;
  // Takes the half width from the dimensions at each call, so a new column count moves the cells
  // at once: cell 0, 0 is at x -3.5 with 8 columns and at -4.5 with 10.
  const cellPos: BlockVisualRuntimeShell['cellPos'] = (row, col) =>
    blockCellPosition(row, col, api._boardDimensions.halfWidth, api.HH);

  const { box, edges, plane } = createBlockGeometries();

  const awakeningWarnings = createAwakeningWarningsView({
    planeGeometry: plane,
    getGrid: grid,
    getCols: cols,
    getCurrent: current,
    currentY: api.currentY,
    // Looked up when asked for, because a picture may be put into the refs after this view has
    // been built.
    getSkullAwakenedTexture: () => _textureRefs.skullAwakened,
    getSkullShieldCount: () => api._cardState.skullShieldCount,
    isSkullShieldRetained: (skull) => api._skullShieldRetention.isProtected(skull),
    getSkullDeathObject: () => api._skullDeathSequence.getObject(),
    isSkullLethalVictim: api._isSkullLethalVictim,
    getCursedStatueAwakenedTexture: () => _textureRefs.cursedStatueAwakened,
    getHiddenRewardHoleTextures: () => hiddenRewardHoleTextures,
    getCentinelCount: () => api._cardState.centinelCount,
    getCursedStatueShield: () => api._cardState.cursedStatueShield,
    cursedStatueCanWake: api._cursedStatueCanWake,
  });

  // The texture lists go in as the very objects that the ports hold, so a picture stored in one of
  // them later is found when a group is made.
  const domain = createBlockVisualRuntimeDomain({
    document,
    scene,
    box,
    planeGeometry: plane,
    textureFromCanvas,
    textureRefs: _textureRefs,
    blockTextures: api.blockTextures,
    blockSymbolTextures: api.blockSymbolTextures,
    blockGlowTextures: api.blockGlowTextures,
    blockLuckyTextures: api.blockLuckyTextures,
    blockOrientationLuckyTextures: api.blockOrientationLuckyTextures,
    NORMAL_BLOCK_COUNT,
    BLOCK_DEFS,
    obstacleTypes: {
      brickDamaged: BRICK_DAMAGED_BLOCK_TYPE,
      steel: STEEL_BLOCK_TYPE,
      lava: LAVA_BLOCK_TYPE,
      woodenCrate: WOODEN_CRATE_BLOCK_TYPE,
      cursedStatue: CURSED_STATUE_BLOCK_TYPE,
      steampunkGear: STEAMPUNK_GEAR_BLOCK_TYPE,
      blackHole: BLACK_HOLE_BLOCK_TYPE,
    },
    cellPos,
    // Zero at mid-height and opposite in sign to the object's y. With HH 7, an object at y 6.5
    // gets -6.5 / 7, about -0.93 times the shift, and one at y -6.5 gets the same with a plus
    // sign.
    depthCardY: (object: Object3D) => -(object.position.y / api.HH) * BLOCK_DEPTH_SHIFT,
    boardSize: () => ({ rows: api.ROWS, cols: cols() }),
    isCoop: () => api._runMode.coop,
    isFixedEditorBlockType,
    attachPortalGlow: api.attachPortalGlow,
    enableFade: enableObjectFade,
    current,
    brickDepthColorFor,
  });
  const { materials, ownerGlow, fixedBlockVisuals, blockVisuals } = domain;
  // One removal function serves the overlay, the death effects and the callers of the returned
  // object, so all of them take things out of the scene in the same way.
  const { removeSceneObject } = materials;

  // The row count goes in as a plain value and stays what it is now. Columns, piece, running state
  // and card bonus go in as functions, since they can change between two updates.
  const bombBlastOverlay = createBombBlastOverlay({
    planeGeometry: plane,
    rows: api.ROWS,
    cols,
    current,
    running: () => api._runMode.running,
    isBombType,
    grid,
    ghostRow: api.calcGhostRow,
    radiusBonus: () => api._cardState.bombExpandBonus,
    scene: () => scene,
    cellPos,
    removeSceneObject,
  });

  // Needs the domain's finished group maker and shared materials, so it cannot be built earlier.
  // Window, clock and microtasks come from the ports instead of the globals, which lets a caller
  // supply its own.
  const deathEffects = createBlockDeathEffects({
    createBlockGroup: blockVisuals.createBlockGroup,
    removeSceneObject,
    sharedMaterials: materials.sharedMaterials,
    _destroyVersusParasitesForHostObject: api._destroyVersusParasitesForHostObject,
    scene,
    isVersusMode: () => api._runMode.versus,
    isCoopMode: () => api._runMode.coop,
    window: api.window,
    performance: api.performance,
    enqueueMicrotask: api.enqueueMicrotask,
  });

  // Nothing is made until this is called, and each call builds a new animation. The same maker is
  // returned to callers and given to the hint previews, so both work with the same block tables
  // and match duration.
  const createHintPreview = () =>
    createMissionPreviewAnimation({
      BLOCK_DEFS,
      MATCH_BREAK_DURATION_MS,
      NORMAL_BLOCK_COUNT,
      _coopOwnerGlowTexture: ownerGlow.textureFor,
      _drawVersusOpponentMatch: api._drawVersusOpponentMatch,
      _missionComboTargetLabel: api._missionComboTargetLabel,
      _missionTeamComboTargetLabel: api._missionTeamComboTargetLabel,
      blockIdToIndex,
      blockPreviewURLs: api.blockPreviewURLs,
      configuredStandardTypes,
    });

  // Many methods are handed out as bare references, cut loose from the objects they belong to.
  // They have to work without a this of their own.
  return {
    BOX: box,
    EDGE_GEO: edges,
    PLANE_GEO: plane,
    SHARD_GEO: deathEffects.SHARD_GEO,
    MATCH_BREAK_DURATION_MS,
    cellPos,
    // Fills in the board height and the depth shift, so that callers pass the object alone. The
    // rotation below uses the same two values, which keeps tilt and rotation in agreement.
    applyPosTilt: (object) => applyBlockPositionTilt(object, api.HH, BLOCK_DEPTH_SHIFT),
    _setBlockVisualRotation: (object, front, angle) =>
      setBlockVisualRotation(object, front, angle, api.HH, BLOCK_DEPTH_SHIFT),
    setObjOpacity: setObjectOpacity,
    createBlockGroup: blockVisuals.createBlockGroup,
    createGhostGroup: blockVisuals.createGhostGroup,
    detachLuckyHalo: blockVisuals.detachLuckyHalo,
    updateLuckyHalo: blockVisuals.updateLuckyHalo,
    _blockVisuals: blockVisuals,
    _blockMaterials: materials,
    removeSceneObject,
    createFixedObstacleGroup: fixedBlockVisuals.createFixedObstacleGroup,
    createFixedBrickGroup: fixedBlockVisuals.createFixedBrickGroup,
    createFixedBrickDamagedGroup: fixedBlockVisuals.createFixedBrickDamagedGroup,
    createFixedSteelGroup: fixedBlockVisuals.createFixedSteelGroup,
    createFixedCursedStatueGroup: fixedBlockVisuals.createFixedCursedStatueGroup,
    _environmentFxTextures: domain.environmentFxTextures,
    _coopOwnerGlow: ownerGlow,
    _setCoopOwnershipHalo: ownerGlow.attach,
    _coopOwnerGlowTexture: ownerGlow.textureFor,
    _blackHoleVisuals: domain.blackHoleVisuals,
    _awakeningWarningsView: awakeningWarnings,
    _bombBlastOverlay: bombBlastOverlay,
    _updateBombBlastOverlay: bombBlastOverlay.update,
    _killBlockEffect: deathEffects.killBlock,
    updateDyingBlocks: deathEffects.updateDyingBlocks,
    dyingBlocks: deathEffects.dyingBlocks,
    _releaseBlockDeathSceneEffects: deathEffects.releaseSceneEffects,
    _versusMatchCaptureEffects: deathEffects.matchCaptureEffects,
    _createGameplayHintPreview: createHintPreview,
    _hintPreviews: createGameplayHintPreviews(createHintPreview),
  };
}
