/*
 * Schedules two 16-bar halves of flute melody over overlapping pads, with glitter on top. In the
 * second half the celesta repeats the flute's opening call four bars later.
 */
import { hz } from '../music-pitch';
import { LM_A, LM_B, sparkles } from './leitmotif';
import { type Compose, inHalves, lm } from './score';

/** One every two bars, each twice as long: the swell never breaks. */
const SWELL = ['D3', 'A3', 'G3', 'A3', 'D3', 'B3', 'G3', 'A3'];
const BASS = ['D2', 'A2', 'G2', 'A2'];

export const composeOcean: Compose = (score, t0) => {
  const { BAR, pad, flute, glock, celesta, bass } = score;
  inHalves(score, t0, (at, second) => {
    SWELL.forEach((name, step) => {
      // The last pad starts at bar 14 and rings to bar 18, over the seam into the next half or
      // pass.
      pad(hz(name), at(step * 2), 4 * BAR, 0.33);
    });
    lm(score, flute, LM_A, at(0), 0.61);
    sparkles(score, glock, at(0));
    if (second) lm(score, celesta, LM_A, at(4), 0.32);
    lm(score, flute, LM_B, at(8), 0.57);
    sparkles(score, celesta, at(8));
    BASS.forEach((name, step) => {
      bass(hz(name), at(step * 2), 1.7 * BAR, 0.29);
    });
  });
};
