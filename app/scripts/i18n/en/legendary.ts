/**
 * English hints about legendary creatures; {chance} comes without plus or percent sign.
 */
export const legendary = {
  'legendary.nearby': '{creature} DRAWS NEAR',
  'legendary.nearbyChance': '+{chance}% CHANCE',
  'legendary.findInWorld': 'Find it in {world}',
  'legendary.zirarozHint': 'Defeat him',
} as const;
