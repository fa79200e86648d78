/**
 * Labels the score in Spanish, with the colon included.
 */
export const overlay = {
  'overlay.score': 'Puntuación:',
} as const;
