/**
 * Words the countdown and the pause hint in Spanish. The hint carries keyboard, gamepad and touch
 * variants in one string of markup, told apart by their classes.
 */
export const intro = {
  'intro.ready': 'PREPARADOS',
  'intro.set': 'LISTOS',
  'intro.go': '¡YA!',
  'intro.pauseHint':
    '<span class="keyboard-hint">Pulsa <span class="keycap">P</span> para pausar la partida</span><span class="gamepad-hint">Pulsa <span class="keycap">START</span> para pausar la partida</span><span class="touch-hint">Toca con <span class="keycap">2 DEDOS</span> para pausar</span>',
} as const;
