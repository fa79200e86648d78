/**
 * English texts for moving between screens. The arrows are part of the texts, and the Escape hint
 * contains markup.
 */
export const nav = {
  'nav.back': '← BACK',
  'nav.esc':
    'Press <span class="keyboard-hint"><span class="keycap">ESC</span></span><span class="gamepad-hint"><span class="keycap">B</span></span> to go back',
  'nav.myWorlds': '← MY WORLDS',
  'nav.previous': 'Previous',
  'nav.next': 'Next',
} as const;
