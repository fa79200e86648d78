/**
 * The English score label, with its colon already in the text.
 */
export const overlay = {
  'overlay.score': 'Score:',
} as const;
