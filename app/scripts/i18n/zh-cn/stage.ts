/**
 * One Chinese label made of world, name and level.
 */
export const stage = {
  'stage.aria': '世界 {world}：{name}，第 {level} 关',
} as const;
