/*
 * Schedules two 16-bar halves of a low marimba call over a drone that lasts the whole half. Call
 * and bass fill only the opening bars; the second half adds the leitmotif and glitter.
 */
import { hz } from '../music-pitch';
import { LM_A, sparkles } from './leitmotif';
import { melody } from './melody';
import { type Compose, chord, inHalves, lm } from './score';

/** Two deep calls with the mountain's silence between them. */
const VOLCANO_MEL = melody(`
  D3:1@70    A3:1@77    F#3:2@72 |
  -:4 |
  D3:1@68    A3:1@76    G3:2@71 |
  A2:2@65    D3:2@73
`);

const BASS = ['D2', 'D2', 'A2', 'D2', 'E2', 'D2', 'G2', 'D2'];

export const composeVolcano: Compose = (score, t0) => {
  const { BAR, marimba, pad, bass, piano, glock } = score;
  inHalves(score, t0, (at, second) => {
    lm(score, marimba, VOLCANO_MEL, at(0));
    chord(pad, ['D2', 'A2', 'D3'], at(0), 16 * BAR, 0.46);
    // One name a bar for bars 0 to 7, after which the drone goes on alone in the first half.
    BASS.forEach((name, bar) => {
      bass(hz(name), at(bar), 0.87 * BAR, 0.6);
    });
    if (!second) return;
    lm(score, piano, LM_A, at(4), 0.37);
    sparkles(score, glock, at(8));
  });
};
