import { expect, test } from 'vitest';
import type { Instruments } from '../instruments';
import { hz } from '../music-pitch';
import type { Score } from './score';
import { TRACKS, type TrackName } from './tracks';

type Note = [instrument: string, frequency: number, start: number];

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
  const voices = Object.fromEntries(
    [...pitched, 'infernoHorn', 'arenaMetal'].map((name) => [
      name,
      (frequency: number, start: number) => notes.push([name, frequency, start]),
    ]),
  ) as unknown as Instruments;
  const score: Score = { ...voices, arenaDrum: () => {}, BEAT: 1, BAR: 4, adaptiveIntensity };
  TRACKS[track].compose(score, 0);
  return notes;
}

const MAJOR = ['D', 'E', 'F#', 'G', 'A', 'B', 'C#'];
const MINOR = ['D', 'E', 'F', 'G', 'A', 'Bb', 'C', 'C#'];
const semitone = (frequency: number) => Math.round(12 * Math.log2(frequency / hz('C0'))) % 12;

test.each(Object.keys(TRACKS) as TrackName[])('%s keeps to its key and its bars', (track) => {
  const key = (track === 'deathmatch' || track === 'inferno' ? MINOR : MAJOR).map((name) =>
    semitone(hz(`${name}4`)),
  );
  const inTune = ([, frequency, start]: Note) =>
    key.includes(semitone(frequency)) && start < TRACKS[track].bars * 4;
  expect(notesOf(track).filter((note) => !inTune(note))).toEqual([]);
});
