/*
 * Builds one catalogue from the real music engine and effect sounds and checks its counts, ids,
 * names and sources. The tests share that catalogue and only read it; none of them plays an entry.
 * The list of files is read by a path relative to the working directory, so the tests have to run
 * from the project's root.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { recordings } from '../../../../art/voices/lines';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { createMusicEngine } from '../music-engine';
import { buildAudioDebugCatalog, operationLabel } from './audio-catalogue';
import { createEffectSounds } from './effect-sounds';

const FILES: string[] = JSON.parse(readFileSync('app/data/audio-debug-assets.json', 'utf8'));

const sounds = createEffectSounds(
  {
    window: { performance } as unknown as RuntimeWindow,
    document: { hidden: false, hasFocus: () => true } as Document,
    fetch,
    // The casts above stand in for a browser with just the members given there.
    loadSettings: () => ({ musicVol: 0, fxVol: 0 }),
  },
  55,
);
const catalogue = buildAudioDebugCatalog({
  music: createMusicEngine({ startTimeout: () => 0, cancelTimeout() {} }),
  runtimeAudio: sounds.runtime,
  uiSounds: sounds.ui,
  filePaths: FILES,
});

test('the catalogue has every sound, and each once', () => {
  const count = (kind: string) => catalogue.filter((entry) => entry.kind === kind).length;
  // The 15 are 13 tracks and the two fanfares. The 102 count every variant by itself and include
  // the five fixed effects, so a new operation or variant changes the number.
  expect([count('music'), count('effect'), count('file')]).toEqual([15, 102, FILES.length]);
  expect(new Set(catalogue.map(({ id }) => id)).size).toBe(catalogue.length);
});

test('the list of files names every recording', () => {
  // Both sides are sorted, so the order within the JSON file is free.
  expect([...FILES].sort()).toEqual(
    Object.keys(recordings)
      .map((path) => `assets/${path}`)
      .sort(),
  );
});

test.each([
  ['music:main', 'Menú principal', "ZUZeziz.play('main')"],
  ['music:ending', 'ending', "ZUZeziz.play('ending')"],
  ['music:victory', 'victory', 'ZUZeziz.victory()'],
  ['runtime:playLandSound:', 'Land', 'playLandSound()'],
  ['runtime:playComboSequenceSound:x2', 'Combo Sequence · x2', 'playComboSequenceSound(2)'],
  ['runtime:playJackpotResultSound:premio', 'Jackpot Result · premio', 'playJackpotResultSound("win")'],
  [
    'runtime:playCoopAirImpactSound:yunque',
    'Coop Air Impact · yunque',
    'playCoopAirImpactSound({"anvil":true})',
  ],
  ['jackpot:playReelStop:rodillo 1', 'Reel Stop · rodillo 1', 'playReelStop(0)'],
  ['file:assets/levels/campaign/hurry_up.mp3', 'hurry_up.mp3', 'assets/levels/campaign/hurry_up.mp3'],
])('%s is listed as "%s"', (id, name, source) => {
  expect(catalogue.find((entry) => entry.id === id)).toMatchObject({ name, source });
});

// Runs of capitals are the hard case: "XPOpen" has to split before the "O" and not inside "XP".
test.each([
  ['playXPOpenSound', 'XP Open'],
  ['playVersusXPStealSound', 'Versus XP Steal'],
  ['playScoreCountUpTick', 'Score Count Up Tick'],
])('%s reads "%s"', (operation, label) => {
  expect(operationLabel(operation)).toBe(label);
});
