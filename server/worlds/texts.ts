import { z } from 'zod';
import { foldForSearch } from '../../app/scripts/rules/search-text';
import { cleanText } from '../database/text';

/** A text by language. Readers fall back to whichever language there is. */
export type Texts = Partial<Record<string, string>>;

const knownLanguage = z.enum(['en', 'es', 'zh-CN']);

export const languageSchema = knownLanguage.catch('en');
export const textsSchema = z.partialRecord(knownLanguage, z.string());
export const sentTextSchema = z.union([z.string(), textsSchema]);

export const hasText = (texts: Texts): boolean => Object.values(texts).some(Boolean);

export const cutTexts = (texts: Texts, limit: number): Texts =>
  Object.fromEntries(Object.entries(texts).map(([language, text]) => [language, cleanText(text, limit)]));

/** Dialogs send back the text that they showed: that must not cost its translations. */
export const isAmong = (text: string, stored: Texts | undefined): stored is Texts =>
  text !== '' && Object.values(stored ?? {}).includes(text);

/** What is stored for a text that arrived plain or by language. */
export function toTexts(sent: string | Texts, language: string, limit: number, stored?: Texts): Texts {
  if (typeof sent !== 'string') return cutTexts(sent, limit);
  const text = cleanText(sent, limit);
  return isAmong(text, stored) ? stored : { [language]: text };
}

/** A text keeps its other languages. Who empties it has deleted it, in all of them. */
export const mergeTexts = (stored: Texts | undefined, now: Texts): Texts =>
  hasText(now) ? { ...stored, ...now } : now;

export const searchTextOf = (name: Texts, creatorName: string): string =>
  foldForSearch([...Object.values(name), creatorName].join(' '));
