/*
 * Schedules two 16-bar halves of slow, overlapping pads with the leitmotif drifting above them.
 * The melody enters two bars late in each block, and the second half answers it on another
 * instrument two bars after that.
 */
import { hz } from '../music-pitch';
import { LM_A, LM_B, sparkles } from './leitmotif';
import { type Compose, inHalves, lm } from './score';

const ORBIT = ['D4', 'A4', 'D5', 'F#4'];
const NEARER_ORBIT = ['D4', 'B3', 'G4', 'A4'];
const BASS = ['D2', 'A2', 'G2', 'D2'];

export const composeSpace: Compose = (score, t0) => {
  const { BAR, pad, glock, celesta, piano, bass } = score;
  inHalves(score, t0, (at, second) => {
    ORBIT.forEach((name, step) => {
      // Starts every four bars and lasts six, so two neighbours share two bars.
      pad(hz(name), at(step * 4), 6 * BAR, 0.23);
    });
    NEARER_ORBIT.forEach((name, step) => {
      // Closer steps for bars 8 to 14; the last one rings three bars past the half.
      pad(hz(name), at(8 + step * 2), 5 * BAR, 0.2);
    });
    sparkles(score, glock, at(0));
    lm(score, celesta, LM_A, at(2), 0.35);
    if (second) lm(score, piano, LM_A, at(4), 0.25);
    sparkles(score, celesta, at(8));
    lm(score, celesta, LM_B, at(10), 0.32);
    if (second) lm(score, glock, LM_B, at(12), 0.37);
    BASS.forEach((name, step) => {
      bass(hz(name), at(step * 4), 2 * BAR, 0.17);
    });
  });
};
