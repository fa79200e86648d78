/**
 * The English notice that sends players to a larger device.
 */
export const mobile = {
  'mobile.wall': 'Play from a computer or tablet',
} as const;
