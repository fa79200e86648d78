import type { Instruments, Voice } from '../instruments';
import { hz } from '../music-pitch';
import type { Melody } from './melody';

/** What a track is composed with: the instruments, the tempo of the moment and the state of the game. */
export interface Score extends Instruments {
  /** Seconds of a beat. */
  BEAT: number;
  /** Seconds of a bar of four beats. */
  BAR: number;
  /** How hot a deathmatch runs, 0 to 1. */
  adaptiveIntensity: number;
}

/** Places every note of one pass of a loop that starts at `t0`, in context seconds. */
export type Compose = (score: Score, t0: number) => void;

export const CHORDS: Readonly<Record<string, readonly string[]>> = {
  D: ['D3', 'F#3', 'A3'],
  A: ['A2', 'C#3', 'E3'],
  G: ['G2', 'B2', 'D3'],
  B: ['B2', 'D3', 'F#3'],
};

/** Four bars of bass notes, and with them their chords. */
export const PROG_A = ['D2', 'A2', 'G2', 'D2'];
export const PROG_B = ['D2', 'B2', 'G2', 'A2'];

/** Plays a melody at `scale` times its own loudness. */
export function lm({ BEAT }: Score, voice: Voice, motif: Melody, t0: number, scale = 1): void {
  for (const { name, start, length, velocity } of motif) {
    voice(hz(name), t0 + start * BEAT, length * BEAT, velocity * scale);
  }
}

/** Several notes at once. */
export function chord(voice: Voice, names: readonly string[], t0: number, length: number, velocity: number) {
  for (const name of names) voice(hz(name), t0, length, velocity);
}

/** Four bars of bass and overlapping pads. */
export function padProg({ BAR, bass, pad }: Score, progression: string[], t0: number, level = 0.44): void {
  progression.forEach((root, bar) => {
    const start = t0 + bar * BAR;
    bass(hz(root), start, 0.82 * BAR, 0.5);
    chord(pad, CHORDS[root[0]!] ?? CHORDS.D!, start, 3.6 * BAR, level);
  });
}

/** Calls `compose` for both halves of a 32-bar track, with a function that gives the time of a bar. */
export function inHalves(
  { BAR }: Score,
  t0: number,
  compose: (at: (bar: number) => number, second: boolean) => void,
): void {
  compose((bar) => t0 + bar * BAR, false);
  compose((bar) => t0 + (16 + bar) * BAR, true);
}
