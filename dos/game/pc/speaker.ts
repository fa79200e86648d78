/**
 * The PC speaker plays one tune at a time. A tune is notes with a blank between: a letter and its octave, a
 * small letter for the sharp; "--" holds the note before and ".." is a rest.
 */
import { readPort, writePort } from '../../compiler/machine.ts';

const NOTE_NAMES = 'CcDdEFfGgAaB';
/** What the timer's 1.19 MHz are divided by for the notes of octave 1. */
const DIVISORS = new Uint16Array([
  36485, 34437, 32505, 30680, 28958, 27333, 25799, 24351, 22984, 21694, 20477, 19327,
]);
const NOTE_LENGTH = 3;

let tune = '';
let position = 0;
let framesPerNote = 1;
let age = 0;
let semitonesUp = 0;
let enabled = true;

function silence(): void {
  writePort(0x61, readPort(0x61) & ~3);
}

function sound(letter: number, octave: number): void {
  let semitone = 0;
  while (NOTE_NAMES.charCodeAt(semitone) !== letter) semitone++;
  semitone += semitonesUp;
  const divisor = DIVISORS[semitone % 12] >> (octave - 1 + Math.trunc(semitone / 12));
  writePort(0x43, 0xb6);
  writePort(0x42, divisor);
  writePort(0x42, divisor >> 8);
  writePort(0x61, readPort(0x61) | 3);
}

export function enableSound(on: boolean): void {
  enabled = on;
}

export function playTransposed(notes: string, frames: number, semitones: number): void {
  tune = notes;
  framesPerNote = frames;
  semitonesUp = semitones;
  position = 0;
  age = 0;
}

export function play(notes: string, frames: number): void {
  playTransposed(notes, frames, 0);
}

export function isPlaying(): boolean {
  return position < tune.length;
}

/** Once a frame. */
export function runSpeaker(): void {
  if (!isPlaying() || !enabled) silence();
  else if (age === 0) {
    const letter = tune.charCodeAt(position);
    if (letter === '.'.charCodeAt(0)) silence();
    else if (letter !== '-'.charCodeAt(0)) sound(letter, tune.charCodeAt(position + 1) - '0'.charCodeAt(0));
  }
  age = (age + 1) % framesPerNote;
  if (age === 0 && isPlaying()) position += NOTE_LENGTH;
}
