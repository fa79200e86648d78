import type { PlayerChoices } from '../rules/player-choices';

export type LanguageCode = PlayerChoices['language'];

export const LANGUAGE_STORE_KEY = 'qv_lang';

/** Reads a tag such as "es-419" or "ZH-Hans-CN"; the empty text stands for "none that we speak". */
export function normalizeSupportedLang(value: unknown): LanguageCode | '' {
  const tag = String(value || '')
    .trim()
    .toLowerCase();
  if (tag === 'zh' || tag === 'zh-cn' || tag === 'zh-hans' || tag.startsWith('zh-hans-')) return 'zh-CN';
  if (tag.startsWith('es')) return 'es';
  if (tag.startsWith('en')) return 'en';
  return '';
}

/** The locale for numbers and dates. */
export function localeForLang(lang: unknown): string {
  if (lang === 'es') return 'es-ES';
  if (lang === 'zh-CN') return 'zh-CN';
  return 'en-US';
}

export type SystemLanguages = Partial<Pick<Navigator, 'language' | 'languages'>>;

export function detectBrowserLang(navigator: SystemLanguages | null | undefined): LanguageCode {
  for (const tag of [navigator?.language, ...(navigator?.languages ?? [])]) {
    const lang = normalizeSupportedLang(tag);
    if (lang) return lang;
  }
  return 'en';
}

/** The player's stored choice, else the system's languages. */
export function resolveInitialLang(
  storage: Pick<Storage, 'getItem'>,
  navigator: SystemLanguages | null | undefined,
): LanguageCode {
  return normalizeSupportedLang(readStored(storage, LANGUAGE_STORE_KEY)) || detectBrowserLang(navigator);
}

/** A browser may refuse its store (private windows, blocked cookies); that counts as nothing stored. */
export function readStored(storage: Pick<Storage, 'getItem'>, key: string): string | null {
  try {
    return storage.getItem(key);
  } catch {
    return null;
  }
}

/** A refused write is lost quietly: the choice still holds until the page closes. */
export function writeStored(storage: Pick<Storage, 'setItem'>, key: string, value: string): void {
  try {
    storage.setItem(key, value);
  } catch {}
}
