/**
 * English texts for the dialog that asks before the game closes.
 */
export const desktop = {
  'desktop.quit.title': 'Quit game',
  'desktop.quit.body': 'Do you want to close Quorravel?',
  'desktop.quit.exit': 'Quit',
  'desktop.quit.cancel': 'Cancel',
} as const;
