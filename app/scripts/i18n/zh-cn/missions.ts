/**
 * Chinese mission names for matches of two, three and four.
 */
export const missions = {
  'missions.title': '任务',
  'missions.simple': '配对',
  'missions.double': '三连',
  'missions.triple': '四连',
  'missions.of': '/',
  'missions.combo': '连击 x',
} as const;
