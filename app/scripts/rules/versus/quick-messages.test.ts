/*
 * Checks how quick messages are filled up, cut, localized and translated, with exact texts, so a
 * changed standard message breaks these rows.
 */
import { expect, test } from 'vitest';
import {
  localizeVersusQuickMessage,
  normalizeVersusQuickMessageValues,
  translateStandardQuickMessage,
} from './quick-messages';

const ENGLISH = ['Good luck!', 'Nice move!', 'Oops!', 'Well played!'];

// Null takes the default of its place, but an empty string stays empty. The emoji row counts whole
// characters: 50 become 40, though each fills two UTF-16 units.
test.each([
  [undefined, 'fr', {}, ENGLISH],
  [['Hi'], 'en', { defaults: false }, ['Hi', '', '', '']],
  [['', null, 7, 'a\nb', 'fifth'], 'en', {}, ['', 'Nice move!', '', 'a b']],
  [['🙂'.repeat(50)], 'zh-TW', {}, ['🙂'.repeat(40), '漂亮！', '哎呀！', '打得好！']],
  [[{ es: 'Hola ' }], 'en', { defaults: false }, [{ en: 'Hola', es: 'Hola ', 'zh-CN': 'Hola' }, '', '', '']],
])('%j in %s makes four messages', (values, language, options, expected) => {
  expect(normalizeVersusQuickMessageValues(values, language, options)).toEqual(expected);
});

test('a message without a text in the language is read in another', () => {
  expect(localizeVersusQuickMessage({ en: 'Hey', es: ' ' }, 'es-MX')).toBe('Hey');
});

// The last row matches no standard text, so it comes back untranslated.
test.each([
  ['打得好！', 'es', '¡Bien jugado!'],
  ['¡Ups!', 'zh-CN', '哎呀！'],
  ['Good luck!', 'en', 'Good luck!'],
  ['Good luck, Ana!', 'es', 'Good luck, Ana!'],
])('a rival who sends %j is read in %s as %j', (text, language, read) => {
  expect(translateStandardQuickMessage(text, language)).toBe(read);
});
