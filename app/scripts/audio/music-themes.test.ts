/*
 * Checks which theme a level's configuration leads to, with the random draw held fixed.
 */
import { expect, test } from 'vitest';
import { resolveLevelMusicTheme } from './music-themes';

// A draw of 0.999 from nine themes gives index 8, the last, which is `hero`.
test.each([
  [{ inferno: true, musicTheme: 'ice' }, 'inferno'],
  [{ musicTheme: ' Silence ', worldKey: 'ice' }, 'silence'],
  [{ musicTheme: '', worldKey: 'ice' }, 'ice'],
  [{ musicTheme: '' }, 'forest'],
  [{ worldKey: 'deathmatch' }, 'deathmatch'],
  // What isn't on offer is drawn anew from the nine themes.
  [{ worldKey: 'inferno' }, 'hero'],
  [{ musicTheme: 'random', worldKey: 'ice' }, 'hero'],
])('%j plays %s', (config, theme) => {
  expect(resolveLevelMusicTheme(config, () => 0.999)).toBe(theme);
});
