/**
 * Chinese notices of a creature's approach, its chance and its world.
 */
export const legendary = {
  'legendary.nearby': '{creature}正在靠近',
  'legendary.nearbyChance': '概率 +{chance}%',
  'legendary.findInWorld': '可在{world}中找到',
  'legendary.zirarozHint': '击败他',
} as const;
