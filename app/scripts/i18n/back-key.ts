interface BackKeyWindow {
  location?: { protocol?: string };
  QuorravelDesktop?: unknown;
}

/** In a browser Escape leaves full screen, so there the game goes back with Backspace. */
export function usesEscapeBackKey(window: BackKeyWindow): boolean {
  const bridge = window.QuorravelDesktop as { isQuorravelDesktop?: unknown } | null | undefined;
  return bridge?.isQuorravelDesktop === true || window.location?.protocol === 'quorravel:';
}

export function backKeyName(escapeGoesBack: boolean, language: string): string {
  if (escapeGoesBack) return 'ESC';
  if (language === 'es') return 'RETROCESO';
  if (language === 'zh-CN') return '退格';
  return 'BACKSPACE';
}
