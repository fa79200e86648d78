/**
 * Holds the Spanish title of the world map.
 */
export const map = {
  'map.title': 'Mapa del mundo',
} as const;
