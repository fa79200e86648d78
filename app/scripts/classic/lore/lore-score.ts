/** The lore's theme: sixteen slow bars in D minor, as MIDI note numbers. */

/** Seconds. */
export const BEAT = 1;
export const BAR_BEATS = 4;

/** The bass, then three notes. */
const CHORDS = [
  [50, 57, 62, 65],
  [46, 53, 58, 62],
  [41, 48, 57, 60],
  [48, 55, 60, 64],
  [50, 57, 62, 65],
  [43, 50, 58, 62],
  [46, 53, 58, 62],
  [45, 52, 57, 61],
  [50, 57, 62, 65],
  [46, 53, 58, 62],
  [41, 48, 57, 60],
  [48, 55, 60, 64],
  [43, 50, 58, 62],
  [46, 53, 58, 62],
  [45, 52, 57, 61],
  [50, 57, 62, 65],
];

const MELODY = [
  [74, 69, 65],
  [70, 69, 65],
  [69, 65, 64],
  [67, 64, 60],
  [65, 69, 74],
  [70, 69, 67],
  [65, 62, 65],
  [64, 61, 69],
  [77, 76, 74],
  [74, 70, 69],
  [72, 69, 65],
  [71, 67, 64],
  [70, 67, 62],
  [69, 65, 62],
  [64, 61, 69],
  [74, 69, 62],
];

/** How each note of a bar is struck, the chord's first and then the melody's. In beats. */
const STROKES = [
  { start: 0, length: 3.7, velocity: 0.13 },
  { start: 0, length: 2.6, velocity: 0.065 },
  { start: 0.5, length: 2.6, velocity: 0.065 },
  { start: 1, length: 2.6, velocity: 0.065 },
  { start: 0, length: 2, velocity: 0.16 },
  { start: 1.25, length: 2, velocity: 0.16 },
  { start: 2.5, length: 1.4, velocity: 0.16 },
];

export interface LoreNote {
  pitch: number;
  start: number;
  length: number;
  velocity: number;
}

export const LORE_BARS: readonly (readonly LoreNote[])[] = CHORDS.map((chord, bar) =>
  [...chord, ...MELODY[bar]].map((pitch, index) => ({ pitch, ...STROKES[index] })),
);
