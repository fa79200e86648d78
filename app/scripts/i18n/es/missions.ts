/**
 * Labels the mission list; `missions.combo` has no placeholder, so `fillText` can't add its
 * number.
 */
export const missions = {
  'missions.title': 'Misiones',
  'missions.simple': 'Parejas',
  'missions.double': 'Tríos',
  'missions.triple': 'Cuartetos',
  'missions.of': 'de',
  'missions.combo': 'Combo x',
} as const;
