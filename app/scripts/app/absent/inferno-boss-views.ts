/*
 * Gives the boss encounter its two views without drawing anything. The image and the gem core are
 * null and an animation lasts 0, so there is no playing time to wait for.
 */
import type {
  InfernoBossView,
  InfernoBossViewDeps,
  InfernoPortalFinaleView,
  InfernoPortalFinaleViewDeps,
} from '../../inferno/boss-view-types';

/** The boss has no body yet: it attacks unseen. */
export const createInfernoBossView = (_: InfernoBossViewDeps): InfernoBossView => ({
  mount() {},
  play() {},
  tick() {},
  holdFrame() {},
  setFocus() {},
  setFloating() {},
  setCinematic() {},
  setSharp() {},
  update() {},
  fadeHealth() {},
  showAttackCard() {},
  clearAttackCard() {},
  release() {},
  image: () => null,
  gemCore: () => null,
  animationDuration: () => 0,
});

export const createInfernoPortalFinaleView = (_: InfernoPortalFinaleViewDeps): InfernoPortalFinaleView => ({
  tease() {},
  prepareFinale() {},
  open() {},
  explodeBoard() {},
  // Runs the callback before returning; a flow that waits for it would otherwise stop here.
  engulf: (complete) => complete(),
  release() {},
});
