/**
 * Labels the statistics in Spanish, all in capitals.
 */
export const stats = {
  'stats.points': 'PUNTOS',
  'stats.pointsProgress': 'PROGRESO DE PUNTOS',
  'stats.combo': 'COMBO',
  'stats.missions': 'MISIONES',
  'stats.time': 'TIEMPO',
} as const;
