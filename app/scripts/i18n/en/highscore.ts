/**
 * English texts for entering a new record. The skip line carries markup with one hint for the
 * keyboard and one for the gamepad, so it must be inserted as HTML.
 */
export const highscore = {
  'highscore.rankTop': 'Ranking',
  'highscore.rankBottom': 'in the ranking',
  'highscore.adminPreviewTop': 'ADMIN MODE',
  'highscore.adminPreviewBottom': 'This record will not be saved',
  'highscore.title': 'New record!',
  'highscore.placeholder': 'Enter your name...',
  'highscore.submit': 'Register',
  'highscore.submitting': 'Submitting...',
  'highscore.skip':
    '<span class="keyboard-hint"><span class="keycap">←</span></span><span class="gamepad-hint"><span class="keycap">B</span></span> to skip',
} as const;
