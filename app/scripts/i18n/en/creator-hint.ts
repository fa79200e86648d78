/**
 * English texts for a creator's hint, with separate prompts for key and button.
 */
export const creatorHint = {
  'creatorHint.title': 'CREATOR HINT',
  'creatorHint.pressKey': 'PRESS ANY KEY TO CONTINUE',
  'creatorHint.pressButton': 'PRESS ANY BUTTON TO CONTINUE',
} as const;
