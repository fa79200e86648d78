/*
 * Schedules two 16-bar halves in which kalimba and a quieter piano play the leitmotif in unison
 * over a held drone. The halves differ only in where the extra glitter falls.
 */
import { hz } from '../music-pitch';
import { LM_A, LM_B, sparkles } from './leitmotif';
import { type Compose, chord, inHalves, lm } from './score';

const BASS = ['D2', 'A2', 'G2', 'D2'];

export const composeRuins: Compose = (score, t0) => {
  const { BAR, kalimba, piano, bell, celesta, pad, bass } = score;
  inHalves(score, t0, (at, second) => {
    lm(score, kalimba, LM_A, at(0), 0.61);
    lm(score, piano, LM_A, at(0), 0.37);
    sparkles(score, bell, at(0));
    if (!second) sparkles(score, celesta, at(4));
    lm(score, kalimba, LM_B, at(8), 0.57);
    lm(score, piano, LM_B, at(8), 0.35);
    if (second) sparkles(score, bell, at(12));
    // One open fifth for the whole half, without a third.
    chord(pad, ['D2', 'A2'], at(0), 16 * BAR, 0.19);
    BASS.forEach((name, step) => {
      bass(hz(name), at(step * 2), 1.4 * BAR, 0.35);
    });
  });
};
