/**
 * Chinese headings for points, combos, missions and time.
 */
export const stats = {
  'stats.points': '分数',
  'stats.pointsProgress': '分数进度',
  'stats.combo': '连击',
  'stats.missions': '任务',
  'stats.time': '时间',
} as const;
