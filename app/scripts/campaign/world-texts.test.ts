/*
 * Checks names, titles and level tuning against the real translation tables and definitions. The
 * helpers supply the translation functions for a chosen language, so the name and title code runs
 * as it would with that language active.
 */
import { expect, it } from 'vitest';
import { localizeContentText } from '../i18n/content-text';
import type { LanguageCode } from '../i18n/languages';
import { TRANSLATIONS } from '../i18n/tables';
import { LEVEL_CONFIGS } from '../rules/worlds/level-configs';
import { WORLD_DEFS } from '../rules/worlds/world-defs';
import { createCampaignLevelTitles } from './level-titles';
import { createWorldNames } from './world-names';

/**
 * A missing translation answers with its own key; worldText relies on this to tell that it must
 * use the stored name.
 */
const texts = (language: LanguageCode) => ({
  t: (key: string) => (TRANSLATIONS[language] as Record<string, string>)[key] ?? key,
  localizedContentText: (value: unknown) => localizeContentText(value, language),
});

const names = (language: LanguageCode, isCampaignEditor = false) =>
  createWorldNames({
    ...texts(language),
    isCampaignEditor: () => isCampaignEditor,
    // Finds the definition by its short name, which is how the stored 'Bosque' leads to the
    // forest.
    getCampaignWorldDef: ({ name }) => WORLD_DEFS.find(({ short }) => short === name),
  });

it('tunes the levels that no data describes', () => {
  expect(LEVEL_CONFIGS).toHaveLength(64);
  // Keeps the rows where the board width changes. The first row has no predecessor and is kept
  // too, so the list says: 8 columns, 9 from level 3.4, 10 from 6.4.
  expect(
    LEVEL_CONFIGS.filter(({ boardCols }, row) => boardCols !== LEVEL_CONFIGS[row - 1]?.boardCols),
  ).toMatchObject([
    { id: '1.1', boardCols: 8 },
    { id: '3.4', boardCols: 9 },
    { id: '6.4', boardCols: 10 },
  ]);
  const row = (id: string) => LEVEL_CONFIGS.find((config) => config.id === id);
  // Level 5.4 follows four worlds of eight levels: 4 * 8 + 4 = 36.
  expect(row('5.4')).toMatchObject({ globalLevel: 36, worldKey: 'volcano', fallMs: 486, timeMs: 160000 });
  expect(row('8.7')).toMatchObject({ fallMs: 120, timeMs: 135000 });
  expect(row('8.8')).toMatchObject({ fallMs: 120, timeMs: 210000 });
});

// A translated key beats the stored name; an unknown key leaves the stored name, in whatever
// language it has, or an empty text.
it.each([
  [{ key: 'ocean', name: 'Océano' }, 'Ocean Reefs'],
  [{ key: 'reef', name: { es: 'Arrecife' } }, 'Arrecife'],
  [{ key: 'reef' }, ''],
])('names the world %o', (world, name) => {
  expect(names('en').worldText(world)).toBe(name);
});

// A plain campaign name is translated, a name with its own translations is kept, and so is another
// user's.
it.each([
  [{ userId: 'campaign', name: 'Bosque' }, 'Enchanted Forest'],
  [{ userId: 'campaign', name: { es: 'Mi bosque' } }, 'Mi bosque'],
  [{ userId: 'ana', name: 'Bosque' }, 'Bosque'],
])('shows %o in the editor', (world, name) => {
  expect(names('en').editorName(world)).toBe(name);
});

it('counts the levels whose title says no more than that', () => {
  const english = createCampaignLevelTitles(texts('en'));
  // The index counts from 0, so 2 gives level 3 and the 7 in the generic title is dropped. 'Levels
  // 7' is not generic and stays.
  expect(english.displayName({ title: ' nivel  7 ' }, 2)).toBe('Level 3');
  expect(english.displayName({ title: 'Levels 7' }, 2)).toBe('Levels 7');
  expect(english.displayName({ label: { es: 'Hojas' } }, 2)).toBe('Hojas');
  expect(createCampaignLevelTitles(texts('es')).displayName(undefined, 2)).toBe('Nivel 3');
});
