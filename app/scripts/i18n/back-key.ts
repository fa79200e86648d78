import type { WindowGlobals } from '../runtime/window-globals';

interface BackKeyWindow extends Pick<WindowGlobals, 'QuorravelDesktop'> {
  location?: { protocol?: string };
}

/** In a browser Escape leaves full screen, so there the game goes back with Backspace. */
export function usesEscapeBackKey(window: BackKeyWindow): boolean {
  return window.QuorravelDesktop?.isQuorravelDesktop === true || window.location?.protocol === 'quorravel:';
}

export function backKeyName(escapeGoesBack: boolean, language: string): string {
  if (escapeGoesBack) return 'ESC';
  if (language === 'es') return 'RETROCESO';
  if (language === 'zh-CN') return '退格';
  return 'BACKSPACE';
}
