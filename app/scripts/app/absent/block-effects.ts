import { BoxGeometry, Group, type Object3D } from 'three';

/**
 * Stand in for views on the board that aren't built yet. They show nothing, but what the rules rely on still
 * happens. Delete each when its real factory lands: only the block visual runtime imports them.
 */
type Deps = object;

export const createAwakeningWarningsView = (_: Deps) => ({
  updateSkull() {},
  updateCursedStatue() {},
  clearBoard() {},
  ensureSkullOverlay: () => null,
  currentSkullTarget: () => null,
  currentCursedStatueTarget: () => null,
});

export const createBombBlastOverlay = (_: Deps) => ({
  update() {},
  release() {},
  detach() {},
  restore() {},
  objects: [] as Object3D[],
});

/** A destroyed block goes at once, without its burst. */
export const createBlockDeathEffects = (deps: {
  removeSceneObject(object: Object3D): void;
  [name: string]: unknown;
}) => ({
  dyingBlocks: [] as unknown[],
  SHARD_GEO: new BoxGeometry(0.18, 0.18, 0.12),
  matchCaptureEffects: null,
  killBlock: (object: Object3D) => deps.removeSceneObject(object),
  updateDyingBlocks() {},
  releaseSceneEffects() {},
});

export const createCoopOwnerGlow = (_: Deps) => ({
  attach: () => null,
  textureFor: () => null,
  release() {},
  cacheSizes: () => [0, 0],
});

export const createBlackHoleVisuals = (_: Deps) => ({
  createGroup: () => new Group(),
  centerFor: () => ({ x: 0, y: 0 }),
  grow() {},
  absorb() {},
  update() {},
  clear() {},
});

export const createMissionPreviewAnimation = (_: Deps) => ({
  demoBlocks: () => [],
  render() {},
  startFall() {},
  startAir() {},
  startDouble() {},
  startTriple() {},
  startCombo() {},
  stop() {},
});

export const createGameplayHintPreviews = <Preview>(createPreview: () => Preview) => ({
  mission: createPreview,
  xp: createPreview,
  stopMission() {},
  stopXP() {},
  release() {},
});
