/*
 * Pins the reading times, the choice of language and the order of the logos, all taken from the
 * real texts and tables.
 */
import { expect, test } from 'vitest';
import { LEVEL_LOGO_SOURCES } from './credits-logo-cycle';
import { creditsReadingMs, creditsSlides } from './credits-slides';

test.each([
  ['en', [5700, 9600, 4500, 3900]],
  ['es', [5700, 9600, 3800, 3900]],
  ['zh-CN', [3800, 3800, 3800, 3800]],
])('%s: each slide stays as long as it takes to read', (language, expected) => {
  // The first English slide has 15 words: 15 * 300 + 1200 = 5700 ms.
  expect(creditsSlides(language).map(creditsReadingMs)).toEqual(expected);
});

test('a language without credits of its own reads the Spanish ones', () => {
  expect(creditsSlides('pt')).toEqual(creditsSlides('es'));
  // 99 words would come to 30,900 ms and are cut to the longest stay.
  expect(creditsReadingMs('word '.repeat(99))).toBe(10_000);
});

test('the logos: the campaign’s worlds, then the art packs', () => {
  expect(LEVEL_LOGO_SOURCES).toHaveLength(65);
  expect([0, 8, 9, 64].map((index) => LEVEL_LOGO_SOURCES[index])).toEqual([
    'assets/levels/campaign/cosmic/logo.png',
    'assets/levels/campaign/volcano/logo.png',
    'assets/levels/community/alien_biomech/logo.png',
    'assets/levels/community/wood/logo.png',
  ]);
});
