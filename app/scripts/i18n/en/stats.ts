/**
 * English headings for the statistics, written in capitals in the texts themselves.
 */
export const stats = {
  'stats.points': 'POINTS',
  'stats.pointsProgress': 'POINTS PROGRESS',
  'stats.combo': 'COMBO',
  'stats.missions': 'MISSIONS',
  'stats.time': 'TIME',
} as const;
