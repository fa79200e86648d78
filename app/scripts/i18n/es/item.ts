/**
 * Holds the Spanish call for an item without a name of its own.
 */
export const item = {
  'item.generic': '¡OBJETO!',
} as const;
