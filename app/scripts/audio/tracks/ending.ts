/*
 * Schedules the 16 bars of the ending in a single pass with no halves. The first loop takes one
 * chord a bar and turns it into bass, pad, a piano figure and, on even bars, drum and bell. The
 * second plays the horn melody over it, whose last note is held for the final two bars, both on
 * the D chord.
 */
import { hz } from '../music-pitch';
import { melody } from './melody';
import { type Compose, chord } from './score';

const VOICINGS = {
  D: { root: 'D2', triad: ['D3', 'F#3', 'A3'] },
  A: { root: 'A1', triad: ['A2', 'C#3', 'E3'] },
  Bm: { root: 'B1', triad: ['B2', 'D3', 'F#3'] },
  G: { root: 'G1', triad: ['G2', 'B2', 'D3'] },
};

/** One a bar. */
const HARMONY = [
  ...(['D', 'A', 'Bm', 'G', 'D', 'A', 'G', 'A'] as const),
  ...(['D', 'G', 'Bm', 'A', 'G', 'A', 'D', 'D'] as const),
];

/** The leitmotif broadened to a hymn; its highest note is kept for the last step home. */
const ENDING_MEL = melody(`
  D5:1    A5:2    B5:1 |
  A5:2    E5:2 |
  F#5:1   B5:2    C#6:1 |
  D6:2    B5:2 |
  A5:2    F#5:1   D5:1 |
  E5:2    A5:2 |
  B5:2    D6:2 |
  C#6:3   A5:1 |
  D5:1    A5:2    B5:1 |
  D6:2    B5:2 |
  F#5:1   B5:2    D6:1 |
  C#6:2   A5:2 |
  B5:2    C#6:1   D6:1 |
  E6:2    C#6:2 |
  D6:8
`);

export const composeEnding: Compose = (score, t0) => {
  const { BEAT, BAR, bass, pad, piano, arenaDrum, bell, infernoHorn, glock } = score;

  HARMONY.forEach((name, bar) => {
    const { root, triad } = VOICINGS[name];
    const start = t0 + bar * BAR;
    bass(hz(root), start, 3.5 * BEAT, 0.32);
    chord(pad, triad, start, 0.95 * BAR, 0.27);
    triad.forEach((note, step) => {
      // The three chord notes climb on the offbeats at 0.5, 1.5 and 2.5, which leaves the last
      // beat of the bar open.
      piano(hz(note), start + (step + 0.5) * BEAT, 0.8 * BEAT, 0.24);
    });
    if (bar % 2 === 0) {
      arenaDrum(start, bar < 8 ? 0.25 : 0.34);
      bell(hz(triad[0]!), start, 0.7 * BEAT, 0.22);
    }
  });

  for (const note of ENDING_MEL) {
    const time = t0 + note.start * BEAT;
    infernoHorn(hz(note.name), time, 0.94 * note.length * BEAT, 0.52);
    // Starts are counted in beats from the top, so a multiple of 4 is a note that opens a bar;
    // only those are doubled.
    if (note.start % 4 === 0) glock(hz(note.name), time, BEAT, 0.22);
  }
};
