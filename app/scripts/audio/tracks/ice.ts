/*
 * Schedules a sparse, quiet track in two 16-bar halves, with the leitmotif on celesta and
 * glockenspiel over a held pad. In the second half the piano anticipates at bar 4 the melody that
 * the glockenspiel brings at bar 8.
 */
import { hz } from '../music-pitch';
import { LM_A, LM_B, sparkles } from './leitmotif';
import { type Compose, chord, inHalves, lm } from './score';

const BASS = ['D2', 'A2', 'G2', 'D2'];
const FROST = ['D4', 'A4', 'D5'];

export const composeIce: Compose = (score, t0) => {
  const { BAR, celesta, glock, piano, pad, bass } = score;
  inHalves(score, t0, (at, second) => {
    lm(score, celesta, LM_A, at(0), 0.53);
    sparkles(score, celesta, at(0));
    sparkles(score, glock, at(4));
    if (second) lm(score, piano, LM_B, at(4), 0.27);
    lm(score, glock, LM_B, at(8), 0.45);
    sparkles(score, celesta, at(8));
    chord(pad, FROST, at(0), 8 * BAR, 0.13);
    chord(pad, FROST, at(8), 8 * BAR, 0.13);
    // Sounds in bars 0, 2, 4 and 6 for one bar each; the rest of the half has no bass.
    BASS.forEach((name, step) => {
      bass(hz(name), at(step * 2), BAR, 0.19);
    });
  });
};
