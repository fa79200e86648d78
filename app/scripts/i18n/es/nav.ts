/**
 * Words navigation in Spanish. Outside the desktop app `translate` replaces the exact piece
 * `>ESC</span>` in `nav.esc` with the current back key, so that markup must stay as it is.
 */
export const nav = {
  'nav.back': '← VOLVER',
  'nav.esc':
    'Pulsa <span class="keyboard-hint"><span class="keycap">ESC</span></span><span class="gamepad-hint"><span class="keycap">B</span></span> para volver',
  'nav.myWorlds': '← MIS MUNDOS',
  'nav.previous': 'Anterior',
  'nav.next': 'Siguiente',
} as const;
