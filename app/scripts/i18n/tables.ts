import type { TranslationKey } from './en';
import { en } from './en';
import { es } from './es';
import { zhCN } from './zh-cn';

export type { TranslationKey };

export type TranslationTable = Readonly<Partial<Record<TranslationKey, string>>>;

/** Every language at once, for tests. The page takes `loaded-texts.ts`, or it would download them all. */
export const TRANSLATIONS = {
  en: en as Readonly<Record<TranslationKey, string>>,
  es: es as TranslationTable,
  'zh-CN': { ...en, ...zhCN } as TranslationTable,
} as const;
