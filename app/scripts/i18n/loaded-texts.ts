import { en } from './en';
import type { Texts } from './join-texts';
import type { LanguageCode } from './languages';

const FETCH: Readonly<Record<LanguageCode, () => Promise<Texts>>> = {
  en: async () => en,
  es: async () => (await import('./es')).es,
  'zh-CN': async () => (await import('./zh-cn')).zhCN,
};

const loaded: { en: Texts } & Partial<Record<LanguageCode, Texts>> = { en };

/** The languages that the page has so far, shared by all its games. English is always there. */
export const LOADED_TEXTS: Readonly<typeof loaded> = loaded;

/** Never fails: without its texts a language reads as English, and the next call tries again. */
export async function loadTexts(language: LanguageCode): Promise<void> {
  try {
    loaded[language] ??= await FETCH[language]();
  } catch (error) {
    console.warn(`The texts of ${language} could not be loaded`, error);
  }
}
