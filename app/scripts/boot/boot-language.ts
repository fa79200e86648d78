export type BootLanguage = 'en' | 'es' | 'zh-CN';

function normalise(candidate: unknown): BootLanguage | null {
  const tag = String(candidate ?? '')
    .trim()
    .toLowerCase();
  if (/^zh(-cn|-hans(-.*)?)?$/.test(tag)) return 'zh-CN';
  if (tag.startsWith('es')) return 'es';
  if (tag.startsWith('en')) return 'en';
  return null;
}

/** The language to start in: the stored choice, else the first that the browser prefers and the game has. */
export function detectBootLang(page: {
  localStorage: Pick<Storage, 'getItem'>;
  navigator: Pick<Navigator, 'language' | 'languages'>;
}): BootLanguage {
  let stored: string | null = null;
  try {
    stored = page.localStorage.getItem('qv_lang');
  } catch {
    // A browser that keeps no storage still says what it prefers.
  }
  for (const candidate of [stored, page.navigator.language, ...(page.navigator.languages ?? [])]) {
    const language = normalise(candidate);
    if (language) return language;
  }
  return 'en';
}
