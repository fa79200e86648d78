/**
 * Chinese line for an item earned, without naming which.
 */
export const item = {
  'item.generic': '获得道具！',
} as const;
