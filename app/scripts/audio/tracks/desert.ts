import { hz } from '../music-pitch';
import { LM_A } from './leitmotif';
import { melody } from './melody';
import { type Compose, inHalves, lm } from './score';

/** One long call over the dunes, a silence, and a winding way back. */
const DESERT_MEL = melody(`
  D4:1@53    A4:3@61 |
  G4:1@56    F#4:1@52   -:2 |
  E4:1@50    F#4:1@53   G4:1@58   F#4:1@54 |
  E4:1@49    D4:3@55
`);

const BASS = ['D2', 'A2', 'G2', 'A2'];

/** The same note an octave lower, but never below the second. */
function octaveBelow(name: string): string {
  return name.replace(/-?\d+$/, (octave) => String(Math.max(2, Number(octave) - 1)));
}

/** What the far side of the canyon gives back. */
const ECHO = DESERT_MEL.map(({ name, start, length, velocity }) => ({
  name: octaveBelow(name),
  start: start + 0.18,
  length: length * 0.44,
  velocity: velocity * 0.27,
}));

export const composeDesert: Compose = (score, t0) => {
  const { BAR, kalimba, marimba, bass, pad, piano } = score;
  inHalves(score, t0, (at, second) => {
    lm(score, kalimba, DESERT_MEL, at(0));
    BASS.forEach((name, step) => {
      bass(hz(name), at(step * 2), 1.4 * BAR, 0.37);
    });
    pad(hz('D2'), at(0), 8 * BAR, 0.15);
    pad(hz('A2'), at(8), 8 * BAR, 0.15);
    if (!second) return;
    lm(score, marimba, ECHO, at(0));
    lm(score, piano, LM_A, at(4), 0.32);
  });
};
