/**
 * The Chinese title of the world map.
 */
export const map = {
  'map.title': '世界地图',
} as const;
