/*
 * Checks the language helpers through tables of input and expected result: reading tags, choosing
 * the start language, picking a text that content carries and filling placeholders. Plain objects
 * stand in for the browser's store and navigator, so no page is needed.
 */
import { describe, expect, test } from 'vitest';
import { localizeContentText } from './content-text';
import { fillMarkup, fillText } from './fill-text';
import { normalizeSupportedLang, resolveInitialLang } from './languages';

describe('language tags', () => {
  // Simplified Chinese must be told from Traditional: "zh-Hant" and "zh-HK" give the empty text,
  // because a loose match on "zh" would show those readers the wrong script. Spanish and English
  // match by prefix alone, which is why "English" counts as "en".
  test.each([
    ['ZH-Hans-CN ', 'zh-CN'],
    ['zh', 'zh-CN'],
    ['zh-Hant', ''],
    ['zh-HK', ''],
    ['es-419', 'es'],
    ['English', 'en'],
    ['fr', ''],
    [null, ''],
  ])('%s names %s', (tag, language) => {
    expect(normalizeSupportedLang(tag)).toBe(language);
  });
});

describe('the start language', () => {
  const stored = (value: string | null) => ({ getItem: () => value });
  // Throws on reading, as a browser does that blocks its store; `readStored` must turn that into
  // "nothing stored".
  const refusing = {
    getItem(): string {
      throw new Error('denied');
    },
  };

  // In the third row "zh-Hant" is passed over twice, as `language` and as the head of `languages`,
  // before "es-MX" gives "es".
  test.each([
    ['the stored choice wins', stored('es'), { language: 'en' }, 'es'],
    ['a stored language we do not speak is ignored', stored('fr'), { language: 'zh-CN' }, 'zh-CN'],
    [
      'the first of the list that we speak',
      stored(null),
      { language: 'zh-Hant', languages: ['zh-Hant', 'es-MX'] },
      'es',
    ],
    ['a system without any', stored(null), { language: 'fr' }, 'en'],
    ['a store that refuses to be read', refusing, { language: 'es' }, 'es'],
  ])('%s', (_, storage, navigator, language) => {
    expect(resolveInitialLang(storage, navigator)).toBe(language);
  });
});

describe('texts that content carries itself', () => {
  // A blank translation counts as absent, so `' '` in Spanish falls back to "Cave ", whose
  // trailing space is kept. A plain string comes back unchanged, while an array or null gives the
  // empty text.
  test.each([
    ['  ', 'es', '  '],
    [{ es: ' ', en: 'Cave ', 'zh-CN': '洞穴' }, 'es', 'Cave '],
    [{ en: 'Cave', 'zh-CN': '洞穴' }, 'zh', '洞穴'],
    [{ es: 'Cueva' }, 'zh-CN', 'Cueva'],
    [['Cave'], 'en', ''],
    [null, 'en', ''],
  ])('%j in %s', (value, language, text) => {
    expect(localizeContentText(value, language)).toBe(text);
  });
});

describe('placeholders', () => {
  test('take a value as it is, whatever it looks like', () => {
    // The filled name contains `{world}` and `$&`, and both must survive: the text is scanned
    // once, and a replacer function's result isn't read for `$` patterns.
    expect(fillText('{name} joins {world}', { name: '$& {world}', world: 'Ocean' })).toBe(
      '$& {world} joins Ocean',
    );
    // Zero is a real value and must be shown, while `{total}` has no value and keeps its braces.
    expect(fillText('{n} of {total}', { n: 0 })).toBe('0 of {total}');
  });

  test('escape what others typed, and leave our key caps', () => {
    // The name is escaped as a player's input, whereas `back` goes in through the third argument,
    // which is left as markup.
    const filled = fillMarkup('{name}: {back}', { name: '<img src="x">' }, { back: '<b>B</b>' });
    expect(filled).toBe('&lt;img src=&quot;x&quot;&gt;: <b>B</b>');
  });
});
