/*
 * Schedules the two closing jingles, one for a win and one for a loss, from a start time in
 * context seconds. Each plays once from note tables whose times are offsets from that start, and
 * neither reads `BEAT` or `BAR`.
 */
import { hz } from '../music-pitch';
import { chord, type Score } from './score';

// The fanfares are written in seconds: they keep their own time whatever the tempo of the game was.

const RISING = ['D4', 'F#4', 'A4', 'D5', 'F#5', 'A5', 'D6'];
const FINAL_CHORD = ['D3', 'A3', 'D4', 'F#4', 'A4', 'D5'];
const FLOURISH = ['D5', 'F#5', 'A5', 'D6'];

export function composeVictory({ glock, piano, pad, bell }: Score, start: number): void {
  RISING.forEach((name, step) => {
    const time = step * 0.36;
    glock(hz(name), start + time, 0.36, 0.72 + 0.035 * time);
    // The piano joins for the last two notes only: step 4 falls at 1.44, step 5 at 1.8.
    if (time >= 1.5) piano(hz(name), start + time, 0.48, 0.58);
  });
  // 2.16 is 6 * 0.36, the time of the last rising note, so the chord lands together with it.
  // Changing the step means changing both.
  chord(piano, FINAL_CHORD, start + 2.16, 2, 0.6);
  chord(pad, FINAL_CHORD, start + 2.16, 2, 0.36);
  FLOURISH.forEach((name, step) => {
    bell(hz(name), start + 3.5 + step * 0.18, 0.4, 0.56);
  });
}

/** Name, start, length, loudness. */
type TimedNote = readonly [string, number, number, number];

const DESCENT: readonly TimedNote[] = [
  ['D5', 0, 0.5, 0.57],
  ['C#5', 0.5, 0.5, 0.55],
  ['B4', 1, 0.5, 0.53],
  ['A4', 1.5, 0.5, 0.51],
  ['G4', 2, 0.75, 0.5],
  ['F#4', 2.75, 0.25, 0.43],
  ['E4', 3, 0.5, 0.46],
  ['D4', 3.5, 0.65, 0.48],
];

/**
 * Entries are staggered but all end at 4 seconds, as 0 + 4, 0.5 + 3.5 and 1 + 3.
 */
const CONSOLATION: readonly TimedNote[] = [
  ['D3', 0, 4, 0.22],
  ['F#3', 0.5, 3.5, 0.18],
  ['A3', 1, 3, 0.16],
];

const SIGN_OFF: readonly TimedNote[] = [
  ['D5', 3.5, 0.4, 0.42],
  ['F#5', 3.75, 0.25, 0.38],
  ['A5', 3.9, 0.3, 0.35],
];

export function composeDefeat({ piano, pad, glock }: Score, start: number): void {
  for (const [name, time, length, velocity] of DESCENT) piano(hz(name), start + time, length, velocity);
  for (const [name, time, length, velocity] of CONSOLATION) pad(hz(name), start + time, length, velocity);
  for (const [name, time, length, velocity] of SIGN_OFF) glock(hz(name), start + time, length, velocity);
}
