/*
 * Schedules the 16-bar main theme as two rounds of the same eight bars of harmony. A loop lays
 * down the marimba arpeggio, bass and bell from the chord of each bar, then the melodies are
 * placed on top in blocks of four bars. The second round lowers the lead to 0.9 and adds the
 * counter-melody.
 */
import { hz } from '../music-pitch';
import { melody } from './melody';
import { type Compose, lm } from './score';

const HARMONY = ['D', 'D', 'G', 'G', 'A', 'A', 'D', 'D'] as const;

const ROOTS = { D: 'D2', G: 'G2', A: 'A2' };

/**
 * Eight names a row, one for each eighth of a bar; a longer row would run into the next bar.
 */
const ARPEGGIOS = {
  D: ['D3', 'F#3', 'A3', 'D4', 'A3', 'D4', 'F#3', 'A3'],
  G: ['G3', 'B3', 'D4', 'G4', 'D4', 'G4', 'B3', 'D4'],
  A: ['A3', 'C#4', 'E4', 'A4', 'E4', 'A4', 'C#4', 'E4'],
};

/** Running eighths are played short, and the notes that end a thought are held. */
const articulated = (length: number) => (length < 1 ? 0.42 : 0.9);

/** The leitmotif in double time; its second call leans on a bright C#. */
const PHRASE_A = melody(
  `
  D5:.5@88   A5@84  B5@78  A5@76  F#5@80  A5@78  D6:1@94 |
  B5:.5@86   D6@82  B5@78  A5@76  F#5@80  E5@74  A5:1@88 |
  G5:.5@88   B5@84  C#6@80 B5@76  A5@80   B5@78  D6:1@94 |
  B5:.5@86   A5@80  G5@82  F#5@76 E5@80   F#5@76 G5@82  E5@78
`,
  articulated,
);

/**
 * Lies over the A and D bars of the harmony and ends on D5, the note on which `PHRASE_A` starts
 * again.
 */
const PHRASE_B = melody(
  `
  E5:.5@88   A5@84  B5@78  A5@76  G5@80   A5@78  C#6:1@92 |
  B5:.5@86   C#6@82 B5@78  A5@76  G5@80   F#5@74 E5:1@86 |
  D5:.5@90   A5@86  B5@80  A5@78  F#5@82  A5@80  D6:1@94 |
  B5:.5@86   A5@80  F#5@82 A5@76  E5@80   F#5@74 D5:1@90
`,
  articulated,
);

/** Fits both phrases: it answers on the beats that the lead leaves free. */
const COUNTER_MELODY = melody(
  `
  -:1  F#5@34  B5@38  A5@35 |
  -    E5@32   B5@37  A5@34 |
  -    E5@33   D6@38  B5@36 |
  -    B5@35   A5@32  D6@38
`,
  () => 0.4,
);

export const composeMain: Compose = (score, t0) => {
  const { BEAT, BAR, marimba, bass, glock, celesta, bell } = score;
  const at = (bar: number) => t0 + bar * BAR;

  for (let bar = 0; bar < 16; bar++) {
    const chord = HARMONY[bar % 8]!;
    ARPEGGIOS[chord].forEach((name, eighth) => {
      // Half a beat apart but only 0.4 of a beat long, so the notes stay separate.
      marimba(hz(name), at(bar) + (eighth * BEAT) / 2, 0.4 * BEAT, 0.32);
    });
    bass(hz(ROOTS[chord]), at(bar), 0.65 * BEAT, 0.64);
    bass(hz(ROOTS[chord]), at(bar) + 2 * BEAT, 0.65 * BEAT, 0.58);
    // Opens every block of four bars: D5 at bars 0 and 8, A5 at bars 4 and 12.
    if (bar % 4 === 0) bell(hz(`${chord}5`), at(bar), 0.5 * BEAT, 0.38);
  }

  lm(score, glock, PHRASE_A, at(0));
  lm(score, glock, PHRASE_B, at(4));
  lm(score, glock, PHRASE_A, at(8), 0.9);
  lm(score, glock, PHRASE_B, at(12), 0.9);
  lm(score, celesta, COUNTER_MELODY, at(8));
  lm(score, celesta, COUNTER_MELODY, at(12));
};
