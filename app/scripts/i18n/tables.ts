import type { TranslationKey } from './en';
import { en } from './en';
import { es } from './es';
import { zhCN } from './zh-cn';

export type { TranslationKey };

export type TranslationTable = Readonly<Partial<Record<TranslationKey, string>>>;

/** One table per language code. Chinese is laid over English here; Spanish falls back at each lookup. */
export const TRANSLATIONS = {
  en: en as Readonly<Record<TranslationKey, string>>,
  es: es as TranslationTable,
  'zh-CN': { ...en, ...zhCN } as TranslationTable,
} as const;
