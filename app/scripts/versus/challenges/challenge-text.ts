/** The challenge screens ask for one key and get the wording of the mode that they show. */
import { pointsText } from '../../game/effects/points-text';
import * as en from './text/en';
import * as es from './text/es';
import * as zh from './text/zh';

export const TEXT = { en: en.versus, es: es.versus, zh: zh.versus } as const;
export const COOP_TEXT = { en: en.coop, es: es.coop, zh: zh.coop } as const;

export type ChallengeTextKey = keyof typeof en.coop;
export type ChallengeTranslate = (key: ChallengeTextKey) => string;
export type TextLanguage = keyof typeof TEXT;

const BACKSPACE = { en: 'Backspace', es: 'Retroceso', zh: '退格' } as const;
const NUMBER_LOCALES = { en: 'en-US', es: 'es-ES', zh: 'zh-CN' } as const;

/**
 * Looks at the first two letters alone: 'es-MX' gives 'es', while 'fr' and other languages without
 * a table fall back to 'en'.
 */
export function textLanguage(language: string): TextLanguage {
  const code = language.slice(0, 2);
  return code === 'es' || code === 'zh' ? code : 'en';
}

export interface TextSetting {
  coop: boolean;
  language: string;
  escapeGoesBack: boolean;
}

export function challengeText(key: string, { coop, language, escapeGoesBack }: TextSetting): string {
  const code = textLanguage(language);
  const table: Record<string, string> = (coop ? COOP_TEXT : TEXT)[code];
  // Only the table's own entries count, so a key such as 'constructor' doesn't reach the object's
  // prototype. A key without wording is returned as it is.
  const text = Object.hasOwn(table, key) ? table[key]! : key;
  // Where Escape doesn't go back, the label names the Backspace key in the player's language.
  return key === 'back' ? text.replace('Esc', escapeGoesBack ? 'ESC' : BACKSPACE[code]) : text;
}

/** Puts the values in place of their {names}, letter for letter. */
export const fillText = (text: string, values: Record<string, string | number>): string =>
  text.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(values[name] ?? placeholder));

/**
 * The region comes from the text language, not from the player's own: 'es-MX' is formatted as
 * 'es-ES'.
 */
export const formatCount = (value: number, language: string): string =>
  pointsText(value, NUMBER_LOCALES[textLanguage(language)]);
