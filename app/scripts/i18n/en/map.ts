/**
 * Holds the one English title of the world map.
 */
export const map = {
  'map.title': 'World map',
} as const;
