/**
 * English labels for the values beside the board, such as score, level and time.
 */
export const hud = {
  'hud.score': 'Score',
  'hud.level': 'Level',
  'hud.world': 'World',
  'hud.finalChallenge': 'FINAL CHALLENGE',
  'hud.next': 'Next',
  'hud.time': 'Time',
  'hud.rank': 'Position',
  'hud.unranked': 'Unranked',
  'hud.items': 'Items',
} as const;
