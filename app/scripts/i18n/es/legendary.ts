/**
 * Announces a legendary creature; `chance` comes without sign or percent, so 5 gives "+5% DE
 * PROBABILIDAD".
 */
export const legendary = {
  'legendary.nearby': '{creature} SE ACERCA',
  'legendary.nearbyChance': '+{chance}% DE PROBABILIDAD',
  'legendary.findInWorld': 'Aparece en {world}',
  'legendary.zirarozHint': 'Derrótalo',
} as const;
