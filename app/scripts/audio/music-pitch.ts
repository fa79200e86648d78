const SEMI: Readonly<Record<string, number>> = {
  C: 0,
  'C#': 1,
  Db: 1,
  D: 2,
  'D#': 3,
  Eb: 3,
  E: 4,
  F: 5,
  'F#': 6,
  Gb: 6,
  G: 7,
  'G#': 8,
  Ab: 8,
  A: 9,
  'A#': 10,
  Bb: 10,
  B: 11,
};

/** The frequency of a note such as `F#4`, in equal temperament; what isn't a note name sounds as A4. */
export function hz(name: string): number {
  const [, letter, octave] = /^([A-G][b#]?)(-?\d+)$/.exec(name) ?? [];
  const semitone = letter === undefined ? undefined : SEMI[letter];
  if (semitone === undefined) return 440;
  return 440 * 2 ** (((Number(octave) + 1) * 12 + semitone - 69) / 12);
}
