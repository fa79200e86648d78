/*
 * Schedules one 64-bar pass of a minor battle loop that grows denser with the score's adaptive
 * intensity. A first loop builds pad, bass, drums, marimba and metal bar by bar from the harmony
 * tables, and a second lays the two themes over it in turn, 16 bars each. The intensity is read
 * once on entry, so the whole pass is fixed at that value, both in which parts play and in how
 * loud they are.
 */
import { hz } from '../music-pitch';
import { melody } from './melody';
import { type Compose, chord, lm } from './score';

const DEATHMATCH_HARMONY = {
  dm: { root: 'D2', triad: ['D3', 'F3', 'A3'], arpeggio: ['D3', 'A3', 'F3', 'A3'] },
  bb: { root: 'Bb1', triad: ['Bb2', 'D3', 'F3'], arpeggio: ['Bb2', 'F3', 'D3', 'F3'] },
  gm: { root: 'G1', triad: ['G2', 'Bb2', 'D3'], arpeggio: ['G2', 'D3', 'Bb2', 'D3'] },
  c: { root: 'C2', triad: ['C3', 'E3', 'G3'], arpeggio: ['C3', 'G3', 'E3', 'G3'] },
  a: { root: 'A1', triad: ['A2', 'C#3', 'E3'], arpeggio: ['A2', 'E3', 'C#3', 'E3'] },
};

/** Two bars each. */
const DEATHMATCH_PROGRESSION = ['dm', 'bb', 'gm', 'a', 'dm', 'c', 'bb', 'a'] as const;

/** The leitmotif's fifth in the minor, sinking by a third each time it is tried again. */
const DEATHMATCH_THEME_A = melody(`
  D4:1@50    A4:2@56    G4:1@49 |
  F4:2@53    E4:1@47    D4:1@48 |
  Bb3:1@48   F4:2@54    E4:1@47 |
  D4:2@51    Bb3:2@46 |
  G3:1@47    D4:2@52    F4:1@49 |
  G4:2@55    F4:1@49    D4:1@47 |
  A4:2@56    G4:2@52 |
  E4:2@50    C#4:2@45
`);

/** Circles closer and ends on the same open question. */
const DEATHMATCH_THEME_B = melody(`
  F4:2@52    E4:1@47    D4:1@48 |
  A3:2@46    D4:2@50 |
  D4:2@51    C4:1@46    Bb3:1@47 |
  F4:2@52    D4:2@48 |
  G3:1@45    Bb3:1@47   D4:1@50   G4:1@55 |
  F4:2@53    D4:2@48 |
  E4:1@49    F4:1@51    G4:1@54   F4:1@50 |
  E4:2@50    C#4:2@44
`);

/** The hotter the match, the more of the band plays. */
export const composeDeathmatch: Compose = (score, t0) => {
  const { BEAT, BAR, adaptiveIntensity: heat } = score;
  const { pad, bass, arenaDrum, marimba, arenaMetal, bell, piano, celesta } = score;

  for (let bar = 0; bar < 64; bar++) {
    const start = t0 + bar * BAR;
    const beat = (beats: number) => start + beats * BEAT;
    // The shift holds a chord for two bars and the modulo restarts the progression every 16: bar 5
    // gives index 2, `gm`, and bar 16 is back at index 0, `dm`.
    const { root, triad, arpeggio } = DEATHMATCH_HARMONY[DEATHMATCH_PROGRESSION[(bar >> 1) % 8]!];
    const even = bar % 2 === 0;

    if (even) chord(pad, triad, start, 1.82 * BAR, 0.22 + 0.035 * heat);
    bass(hz(root), start, 0.82 * BEAT, 0.34 + 0.1 * heat);
    if (heat >= 0.3) bass(hz(root), beat(2), 0.62 * BEAT, 0.2 + 0.09 * heat);
    // Even bars have the lower threshold, so at a heat of 0.3 the downbeat drum strikes every
    // other bar and from 0.42 every bar.
    if (heat >= (even ? 0.12 : 0.42)) arenaDrum(start, 0.38 + 0.16 * heat);
    if (heat >= 0.68) arenaDrum(beat(2), 0.26 + 0.11 * heat);
    arpeggio.forEach((name, step) => {
      if (heat >= 0.44) marimba(hz(name), beat(step + 0.5), 0.28 * BEAT, 0.16 + 0.08 * heat);
      // The same note a quarter of a beat before its offbeat: step 1 sounds at 1.25 and again at
      // 1.5.
      if (heat >= 0.76) marimba(hz(name), beat(step + 0.25), 0.18 * BEAT, 0.11 + 0.055 * heat);
    });
    // Marks the end of every fourth bar, half a beat before the next: D4 in bars 3 and 11, A3 in
    // bars 7 and 15.
    if (heat >= 0.28 && bar % 4 === 3) {
      arenaMetal(hz(bar % 8 === 3 ? 'D4' : 'A3'), beat(3.5), 0.34 + 0.12 * heat);
    }
    if (heat >= 0.9 && bar % 8 === 7) bell(hz('D4'), beat(3), 0.4 * BEAT, 0.19);
  }

  for (let section = 0; section < 4; section++) {
    const start = t0 + section * 16 * BAR;
    const theme = section % 2 === 0 ? DEATHMATCH_THEME_A : DEATHMATCH_THEME_B;
    lm(score, piano, theme, start, 0.72 + 0.08 * heat);
    // A soft echo 0.06 of a beat behind the piano; the first section stays without it at any heat.
    if (heat >= 0.58 && section > 0) lm(score, celesta, theme, start + 0.06 * BEAT, 0.2);
  }
};
