/**
 * Words life lost and gained in Spanish. The sign is in the text, so `points` must come without
 * one: 15 gives "−15 DE VIDA".
 */
export const deathmatch = {
  'deathmatch.life': 'VIDA',
  'deathmatch.damage': '−{points} DE VIDA',
  'deathmatch.damageFrom': '−{points} DE VIDA · {name}',
  'deathmatch.heal': '+{points} DE VIDA',
} as const;
