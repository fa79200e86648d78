/**
 * English life changes in deathmatch; the signs belong to the texts, so {points} needs none.
 */
export const deathmatch = {
  'deathmatch.life': 'LIFE',
  'deathmatch.damage': '−{points} LIFE',
  'deathmatch.damageFrom': '−{points} LIFE · {name}',
  'deathmatch.heal': '+{points} LIFE',
} as const;
