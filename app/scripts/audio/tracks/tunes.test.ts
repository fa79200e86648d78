/*
 * Runs every composer against fake instruments that record notes instead of sounding them, then
 * checks the recorded lists. One test covers key and length for all tracks, the other looks for
 * semitone clashes in the calmer ones.
 */
import { expect, test } from 'vitest';
import type { Instruments } from '../instruments';
import { hz } from '../music-pitch';
import type { Score } from './score';
import { TRACKS, type TrackName } from './tracks';

type Note = [instrument: string, frequency: number, start: number, length: number];

/** Every pitched note of one pass, with a beat of one second. */
function notesOf(track: TrackName, adaptiveIntensity = 1): Note[] {
  const notes: Note[] = [];
  const pitched = [
    'piano',
    'glock',
    'marimba',
    'celesta',
    'kalimba',
    'pad',
    'bass',
    'flute',
    'bell',
  ] as const;
  // The tracks give `arenaMetal` a loudness as its third argument, so the length recorded for it
  // is no duration. It plays only in tracks that the clash test leaves out.
  const voices = Object.fromEntries(
    [...pitched, 'infernoHorn', 'arenaMetal'].map((name) => [
      name,
      (frequency: number, start: number, length: number) => notes.push([name, frequency, start, length]),
    ]),
  ) as unknown as Instruments;
  // With these values times read directly as beats, and the default intensity of 1 passes every
  // threshold in the deathmatch.
  const score: Score = { ...voices, arenaDrum: () => {}, BEAT: 1, BAR: 4, adaptiveIntensity };
  TRACKS[track].compose(score, 0);
  return notes;
}

const MAJOR = ['D', 'E', 'F#', 'G', 'A', 'B', 'C#'];
const MINOR = ['D', 'E', 'F', 'G', 'A', 'Bb', 'C', 'C#'];
/**
 * Pitch class counted from C, whatever the octave: A4 lies 57 semitones above C0, and 57 % 12 is
 * 9.
 */
const semitone = (frequency: number) => Math.round(12 * Math.log2(frequency / hz('C0'))) % 12;

test.each(Object.keys(TRACKS) as TrackName[])('%s keeps to its key and its bars', (track) => {
  const key = (track === 'deathmatch' || track === 'inferno' ? MINOR : MAJOR).map((name) =>
    semitone(hz(`${name}4`)),
  );
  // Only the start has to lie inside the pass; a note may ring beyond it.
  const inTune = ([, frequency, start]: Note) =>
    key.includes(semitone(frequency)) && start < TRACKS[track].bars * 4;
  expect(notesOf(track).filter((note) => !inTune(note))).toEqual([]);
});

// The arena and the inferno are meant to grate, and the hero's runs pass through every note.
const GENTLE = (Object.keys(TRACKS) as TrackName[]).filter((track) => !/deathmatch|inferno|hero/.test(track));
test.each(GENTLE)('%s strikes no note beside one that a tune still holds', (track) => {
  // Pads are held across chord changes by design, so they would clash with later notes.
  const notes = notesOf(track).filter(([instrument]) => instrument !== 'pad');
  // A note also meets itself here, but at a distance of 0. Rounding absorbs float error, and a
  // distance of 13 semitones does not count.
  const clashes = notes.filter(([, frequency, start]) =>
    notes.some(
      ([, held, from, length]) =>
        from <= start &&
        start < from + length &&
        Math.abs(Math.log2(frequency / held) * 12).toFixed() === '1',
    ),
  );
  expect(clashes).toEqual([]);
});
