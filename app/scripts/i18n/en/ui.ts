/**
 * Holds the one English label for closing something.
 */
export const ui = {
  'ui.close': 'Close',
} as const;
