/**
 * The general English call for an item, without naming which.
 */
export const item = {
  'item.generic': 'ITEM!',
} as const;
