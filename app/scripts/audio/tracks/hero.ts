/*
 * Schedules the hero's world in two 16-bar halves over the same bass, pads and marimba march. The
 * lead tune fills just the first four bars of a half, and glitter takes over from bar 8. The
 * second half adds the delayed shadow of the tune and swaps the instrument of the glitter.
 */
import { hz } from '../music-pitch';
import { sparkles } from './leitmotif';
import { melody } from './melody';
import { CHORDS, type Compose, chord, inHalves, lm } from './score';

/** The leitmotif's fifth, flung on to the octave; the second time it reaches the highest note of all. */
const HERO_MEL = melody(`
  D5:.5@90   A5@88  D6:1.25@96  C#6:.25@82  B5@80  A5@78  B5:1@88 |
  A5:.5@86   F#5@82 E5@79       F#5@82      D5:1@84  A5:1@88 |
  G5:.5@90   B5@88  E6:1.25@98  D6:.25@84   C#6@81 B5@79  D6:1@92 |
  B5:.5@87   A5@82  G5:1@85     A5:1.25@90  -:.75
`);

/** The same tune as a shadow of itself. */
const SHADOW = HERO_MEL.map((note) => ({ ...note, start: note.start + 0.125 }));

/**
 * Two bars each; every letter must be a key of `CHORDS`.
 */
const HARMONY = ['D', 'G', 'A', 'D', 'B', 'G', 'A', 'D'];

export const composeHero: Compose = (score, t0) => {
  const { BEAT, BAR, glock, celesta, bass, pad, marimba } = score;
  inHalves(score, t0, (at, second) => {
    lm(score, glock, HERO_MEL, at(0));
    if (second) lm(score, celesta, SHADOW, at(0), 0.36);
    HARMONY.forEach((letter, step) => {
      const start = at(step * 2);
      bass(hz(`${letter}2`), start, 0.92 * BAR, 0.58);
      bass(hz(`${letter}2`), start + 2 * BEAT, 0.7 * BEAT, 0.42);
      // Held for 2.8 bars, so a pad overlaps the next chord by 0.8 of a bar.
      chord(pad, CHORDS[letter]!, start, 2.8 * BAR, 0.25);
    });
    for (let bar = 0; bar < 16; bar++) {
      // The march keeps its own four-bar pattern and does not follow `HARMONY`: in bar 4 the bass
      // has A while the marimba plays the D figure.
      const march = bar % 4 === 2 ? ['G3', 'B3', 'D4', 'B3'] : ['D3', 'F#3', 'A3', 'F#3'];
      march.forEach((name, beat) => {
        marimba(hz(name), at(bar) + beat * BEAT, 0.48 * BEAT, beat === 2 ? 0.42 : 0.34);
      });
    }
    sparkles(score, second ? glock : celesta, at(8), 8, 0.95);
  });
};
