/**
 * Stand in for views on the board that aren't built yet. They show nothing, but what the rules rely on still
 * happens. Delete each when its real factory lands: only the block visual runtime imports them.
 */
type Deps = object;

export const createCoopOwnerGlow = (_: Deps) => ({
  attach: () => null,
  textureFor: () => null,
  release() {},
  cacheSizes: () => [0, 0],
});
