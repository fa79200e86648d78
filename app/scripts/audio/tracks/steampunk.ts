/*
 * Schedules two 16-bar halves of a steady marimba and bass machine under a piano leitmotif.
 * `padProg` brings chords and a bass of its own in the last four bars of each eight.
 */
import { hz } from '../music-pitch';
import { LM_A, LM_B, sparkles } from './leitmotif';
import { type Compose, inHalves, lm, PROG_A, PROG_B, padProg } from './score';

const COGS = ['D3', 'F#3', 'A3', 'F#3'];
const PISTONS = ['D2', 'D2', 'A2', 'A2', 'G2', 'G2', 'A2', 'D2'];

export const composeSteampunk: Compose = (score, t0) => {
  const { BEAT, BAR, marimba, bass, piano, glock } = score;
  inHalves(score, t0, (at, second) => {
    for (let bar = 0; bar < 16; bar++) {
      marimba(hz(COGS[bar % 4]!), at(bar), 0.36 * BEAT, 0.5);
      // Beat 3 takes the cog two places on: bar 0 plays D3 then A3, bar 2 plays A3 then D3.
      marimba(hz(COGS[(bar + 2) % 4]!), at(bar) + 2 * BEAT, 0.36 * BEAT, 0.44);
    }
    // Eight names for bars 0 to 7.
    PISTONS.forEach((name, bar) => {
      bass(hz(name), at(bar), 0.84 * BAR, 0.6);
      bass(hz(name), at(bar) + 2 * BEAT, 0.66 * BEAT, 0.42);
    });
    lm(score, piano, LM_A, at(0), 0.68);
    padProg(score, PROG_A, at(4), 0.31);
    lm(score, piano, LM_B, at(8), 0.64);
    if (second) sparkles(score, glock, at(8));
    padProg(score, PROG_B, at(12), 0.31);
  });
};
