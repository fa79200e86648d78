/**
 * English prompts to go on, one for keys, one for buttons.
 */
export const splash = {
  'splash.press': 'Press any key to continue',
  'splash.pressGamepad': 'Press any button to continue',
} as const;
