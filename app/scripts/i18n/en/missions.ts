/**
 * English mission labels; the combo label ends in "x", ready for a number.
 */
export const missions = {
  'missions.title': 'Missions',
  'missions.simple': 'Pairs',
  'missions.double': 'Trios',
  'missions.triple': 'Quartets',
  'missions.of': 'of',
  'missions.combo': 'Combo x',
} as const;
