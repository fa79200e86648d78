/** One note of a tune; start and length in beats. */
export interface MelodyNote {
  name: string;
  start: number;
  length: number;
  velocity: number;
}

export type Melody = readonly MelodyNote[];

/**
 * Reads a tune: `A4:1.5@70` is an A4 for a beat and a half at 0.70 of full loudness. Length and loudness
 * hold until the next that is written, `-` is a rest and `|` only shows where the bars are. `sounding`
 * tells how long a note of a given length is really held.
 */
export function melody(text: string, sounding = (length: number) => length): Melody {
  const notes: MelodyNote[] = [];
  let start = 0;
  let length = 1;
  let velocity = 1;
  for (const word of text.split(/[\s|]+/).filter(Boolean)) {
    const [, name, beats, loudness] = /^([^:@]+)(?::([\d.]+))?(?:@(\d+))?$/.exec(word)!;
    if (beats) length = Number(beats);
    if (loudness) velocity = Number(loudness) / 100;
    if (name !== '-') notes.push({ name: name!, start, length: sounding(length), velocity });
    start += length;
  }
  return notes;
}
