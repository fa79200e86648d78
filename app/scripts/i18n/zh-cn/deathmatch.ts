/**
 * Chinese life changes; the sign is in the text, so `{points}` needs none.
 */
export const deathmatch = {
  'deathmatch.life': '生命',
  'deathmatch.damage': '−{points} 生命',
  'deathmatch.damageFrom': '−{points} 生命 · {name}',
  'deathmatch.heal': '+{points} 生命',
} as const;
