import type { Voice } from '../instruments';
import { melody } from './melody';
import { lm, type Score } from './score';

/**
 * The game's own tune: a fifth up to A, a step beyond it and back. The first half climbs to the high F# and
 * stays open; the second takes the call up a fourth and comes home. Most of the music grows out of it.
 */
export const LM_A = melody(`
  D4:1@56    A4:1.5@70  B4:.5@44  A4:1@56 |
  F#4:1@52   A4:1@60    D5:2@71 |
  E5:1@68    F#5:1@75   E5:.5@58  D5:.5@54  B4:1@60 |
  A4:2@66    F#4:1@54   E4:1@48
`);

export const LM_B = melody(`
  A4:1@58    D5:1.5@71  E5:.5@50  D5:1@60 |
  F#5:2@75   D5:1@60    E5:1@64 |
  D5:2@68    B4:1@60    A4:1@56 |
  F#4:1@54   E4:1@48    D4:2@60
`);

/** Four bars of glitter, one short note a beat. */
export const SPARKLE_PAT = melody(
  `
  -:.5  D5:1@33  A5@30  F#5@28  D6@39 |
        A5@32    E5@28  A5:1.25@30  F#5:.75@35 |
        B5:1@34  A5@28  D6@38  B5:.5@31 |
        A5:1.5@36  F#5:1@30  E5@27  D5:.5@33
`,
  () => 0.25,
);

/** Repeats the glitter over a number of bars. */
export function sparkles(score: Score, voice: Voice, t0: number, bars = 4, scale = 1): void {
  for (let bar = 0; bar < (bars || 4); bar += 4)
    lm(score, voice, SPARKLE_PAT, t0 + bar * score.BAR, scale || 1);
}
