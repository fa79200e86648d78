import type { LanguageCode } from '../../i18n/languages';
import { PLAYER_CHOICES } from '../player-choices';

/** What a player says with one move: as typed, or in each language. */
export type QuickMessage = string | Record<LanguageCode, string>;

export type QuickDirection = 'up' | 'right' | 'down' | 'left';

/** Of the wheel, in the order of its four messages. */
export const VERSUS_QUICK_DIRECTIONS: readonly QuickDirection[] = ['up', 'right', 'down', 'left'];
export const VERSUS_QUICK_MESSAGE_MAX_CHARS = 40;

const DEFAULT_MESSAGES: Readonly<Record<LanguageCode, readonly string[]>> = {
  en: ['Good luck!', 'Nice move!', 'Oops!', 'Well played!'],
  es: ['¡Buena suerte!', '¡Buena jugada!', '¡Ups!', '¡Bien jugado!'],
  'zh-CN': ['祝你好运！', '漂亮！', '哎呀！', '打得好！'],
};
export const VERSUS_QUICK_MESSAGE_LANGUAGES = PLAYER_CHOICES.language;
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what has to go
const CONTROL_CHARACTERS = /[\u0000-\u001f\u007f]/g;

function messageLanguage(language: unknown): LanguageCode {
  const tag = String(language ?? '').toLowerCase();
  if (tag.startsWith('es')) return 'es';
  return tag.startsWith('zh') ? 'zh-CN' : 'en';
}

const isTranslated = (value: unknown): value is Partial<Record<LanguageCode, unknown>> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** White space around the text stays: the player may still be typing. */
export const trimVersusQuickMessage = (value: unknown): string =>
  [...String(value ?? '').replace(CONTROL_CHARACTERS, ' ')].slice(0, VERSUS_QUICK_MESSAGE_MAX_CHARS).join('');

/** The message in the language, else in the first one that it has. */
export function localizeVersusQuickMessage(value: unknown, language: unknown = 'en'): string {
  if (typeof value === 'string') return trimVersusQuickMessage(value);
  if (!isTranslated(value)) return '';
  for (const code of [messageLanguage(language), ...VERSUS_QUICK_MESSAGE_LANGUAGES]) {
    const text = trimVersusQuickMessage(String(value[code] ?? '').trim());
    if (text) return text;
  }
  return '';
}

/** Always four. Without `defaults` a missing one is an empty text. */
export function normalizeVersusQuickMessageValues(
  values: unknown,
  language: unknown = 'en',
  { defaults = true }: { defaults?: boolean } = {},
): QuickMessage[] {
  const given: readonly unknown[] = Array.isArray(values) ? values : [];
  const standard = DEFAULT_MESSAGES[messageLanguage(language)];
  return VERSUS_QUICK_DIRECTIONS.map((_, index) => {
    const value = given[index] ?? (defaults ? standard[index] : '');
    if (typeof value === 'string') return trimVersusQuickMessage(value);
    if (!isTranslated(value)) return '';
    const text = (code: LanguageCode) =>
      trimVersusQuickMessage(value[code] ?? localizeVersusQuickMessage(value, language));
    return { en: text('en'), es: text('es'), 'zh-CN': text('zh-CN') };
  });
}

/** A message that comes with the game, in the language; any other as it is. */
export function translateStandardQuickMessage(text: string, language: unknown): string {
  const place = Object.values(DEFAULT_MESSAGES)
    .map((standard) => standard.indexOf(text))
    .find((index) => index >= 0);
  return place === undefined ? text : DEFAULT_MESSAGES[messageLanguage(language)][place];
}

/** Whether these are the four of some language, as they come with the game. */
export const areStandardQuickMessages = (values: unknown): boolean =>
  Array.isArray(values) &&
  Object.values(DEFAULT_MESSAGES).some(
    (standard) =>
      values.length === standard.length && standard.every((text, index) => text === values[index]),
  );

/** −1 for anything that is no direction. */
export const versusQuickDirectionIndex = (direction: unknown): number =>
  VERSUS_QUICK_DIRECTIONS.indexOf(direction as QuickDirection);
