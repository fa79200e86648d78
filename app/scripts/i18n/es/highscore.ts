/**
 * Words the new-record form in Spanish. The skip hint holds a keyboard and a gamepad variant side
 * by side, each in its own class, so it must go in as markup and relies on styling to show the
 * right one.
 */
export const highscore = {
  'highscore.rankTop': 'Ranking',
  'highscore.rankBottom': 'en la clasificación',
  'highscore.adminPreviewTop': 'MODO ADMIN',
  'highscore.adminPreviewBottom': 'Este récord no se guardará',
  'highscore.title': '¡Nuevo récord!',
  'highscore.placeholder': 'Escribe tu nombre...',
  'highscore.submit': 'Registrar',
  'highscore.submitting': 'Enviando...',
  'highscore.skip':
    '<span class="keyboard-hint"><span class="keycap">←</span></span><span class="gamepad-hint"><span class="keycap">B</span></span> para omitir',
} as const;
