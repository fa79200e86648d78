/*
 * Schedules a 96-bar pass built from four sections of 24 bars. The first loop lays the
 * accompaniment bar by bar and thins it out during a respite; the second places the horn motifs in
 * phrases of eight bars. Both loops count from the same `t0`, so the horn rests while the last
 * eight bars of a section go on beneath it.
 */
import { hz } from '../music-pitch';
import { melody } from './melody';
import { type Compose, chord } from './score';

/** Two bars each. */
const INFERNO_HARMONY = [
  { root: 'D2', triad: ['D3', 'F3', 'A3'], arpeggio: ['D4', 'A3', 'F4'] },
  { root: 'Bb1', triad: ['Bb2', 'D3', 'F3'], arpeggio: ['Bb3', 'F4', 'D4'] },
  { root: 'G1', triad: ['G2', 'Bb2', 'D3'], arpeggio: ['G3', 'D4', 'Bb3'] },
  { root: 'A1', triad: ['A2', 'C#3', 'E3'], arpeggio: ['A3', 'E4', 'C#4'] },
];

/** A horn call from the depths that climbs to the high A and falls back into the dominant. */
const INFERNO_MOTIF_A = melody(`
  A3:1    D4:3 |
  E4:1    F4:3 |
  G4:1    F4:1    D4:2 |
  Bb3:4 |
  G3:1    Bb3:3 |
  D4:1    F4:1    G4:2 |
  A4:2    G4:1    E4:1 |
  C#4:2   E4:2
`);

/** The answer comes from above, one step of the chords lower each time. */
const INFERNO_MOTIF_B = melody(`
  A4:3    F4:1 |
  D4:2    E4:2 |
  F4:3    D4:1 |
  Bb3:2   D4:2 |
  G4:3    F4:1 |
  D4:2    Bb3:2 |
  A3:1    C#4:1   E4:2 |
  F4:1    E4:3
`);

/**
 * A multiple of the eight-bar chord cycle, so every section opens on the D chord, and of
 * `PHRASE_BARS`, so it holds exactly three phrases.
 */
const SECTION_BARS = 24;
const PHRASE_BARS = 8;

export const composeInferno: Compose = (score, t0) => {
  const { BEAT, BAR, pad, bass, arenaDrum, piano, arenaMetal, bell, infernoHorn } = score;

  for (let bar = 0; bar < 96; bar++) {
    const start = t0 + bar * BAR;
    const beat = (beats: number) => start + beats * BEAT;
    const section = Math.floor(bar / SECTION_BARS);
    // The whole third section, bars 48 to 71, and the last four bars of each of the others.
    const respite = section === 2 || bar % SECTION_BARS >= 20;
    const even = bar % 2 === 0;
    const { root, triad, arpeggio } = INFERNO_HARMONY[(bar >> 1) % 4]!;

    if (even) chord(pad, triad, start, 1.84 * BAR, respite ? 0.25 : 0.32);
    bass(hz(root), start, 1.8 * BEAT, respite ? 0.24 : 0.4);
    if (!respite) {
      if (section > 0) bass(hz(root), beat(2), 1.1 * BEAT, 0.22);
      if (even || section === 3) arenaDrum(start, section === 3 ? 0.64 : 0.5);
      if (!even && section > 0) arenaDrum(beat(2), 0.3);
      // Within a section this falls on bars 7 and 15; bar 23 would match too but lies in the
      // respite.
      if (bar % 8 === 7) arenaMetal(hz('A3'), beat(3.5), 0.26);
    }
    // Stands outside the respite test, so the piano keeps moving through the last four bars of
    // sections 1 and 3.
    if (section % 2 === 1) {
      arpeggio.forEach((name, step) => {
        piano(hz(name), beat(step + 0.5), 0.6 * BEAT, section === 3 ? 0.18 : 0.14);
      });
    }
    if (bar % SECTION_BARS === SECTION_BARS - 1) bell(hz('D4'), beat(3), BEAT, 0.13);
  }

  for (let phrase = 0; phrase < 12; phrase++) {
    // Skips phrases 2, 5, 8 and 11, the last of each section.
    if (phrase % 3 === 2) continue;
    const start = t0 + phrase * PHRASE_BARS * BAR;
    // Parity runs across the sections, so the order flips: phrases 0 and 1 play A then B, phrases
    // 3 and 4 play B then A.
    for (const note of phrase % 2 === 0 ? INFERNO_MOTIF_A : INFERNO_MOTIF_B) {
      const time = start + note.start * BEAT;
      infernoHorn(hz(note.name), time, 0.86 * note.length * BEAT, phrase >= 9 ? 0.58 : 0.48);
    }
  }
};
