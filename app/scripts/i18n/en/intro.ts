/**
 * English countdown words and the pause hint, whose markup holds a separate version for keyboard,
 * gamepad and touch.
 */
export const intro = {
  'intro.ready': 'READY',
  'intro.set': 'SET',
  'intro.go': 'GO!',
  'intro.pauseHint':
    '<span class="keyboard-hint">Press <span class="keycap">P</span> to pause game</span><span class="gamepad-hint">Press <span class="keycap">START</span> to pause game</span><span class="touch-hint">Tap with <span class="keycap">2 FINGERS</span> to pause</span>',
} as const;
