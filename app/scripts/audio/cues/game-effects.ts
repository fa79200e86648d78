/*
 * Composes the heavier cues from oscillators and shaped noise. createGameEffects makes one player
 * from the ports, and its methods hand that player a function which receives a cue and describes
 * layers and stages. A stage is a shared envelope or filter that several layers feed through into.
 * Times count in seconds from the at of the layer or stage, or from the cue's start where there is
 * none. Fades end at 0.001 because an exponential ramp cannot reach zero.
 */
import type { CueAudioPorts } from '../audio-context';
import {
  bandPass,
  type Cue,
  clamp,
  createCuePlayer,
  exp,
  highShelf,
  lin,
  lowPass,
  noise,
  type Point,
  plainNoise,
  set,
  swellingNoise,
} from './synth';

export type JackpotTier = 'win' | 'exact' | 'special' | 'none' | 'skull';

/** The cues of the heavier moments of play. */
export interface GameEffects {
  /** The outcome of a jackpot spin, by its tier. */
  playJackpotResultSound(tier?: JackpotTier): void;
  playBombExplosionSound(): void;
  /** An anvil strikes. */
  playMetalConvertSound(): void;
  playVersusIncomingAttackSound(): void;
  /** The offered cards fly away (out) or the new ones fly in. */
  playXPRerollCardsSound(direction?: 'out' | 'in'): void;
  /** A block slides off ice for that many seconds. */
  playIceSlideSound(duration?: number): void;
  /** A gameplay intro card opens. */
  playSpecialIntroSound(): void;
}

/** Falling minor triads, the last one held. */
const SKULL_CHORDS = [
  { at: 0, length: 0.21, voices: [293.66, 349.23, 440] },
  { at: 0.25, length: 0.21, voices: [261.63, 311.13, 392] },
  { at: 0.5, length: 0.23, voices: [233.08, 277.18, 349.23] },
  { at: 0.78, length: 0.82, voices: [196, 233.08, 293.66] },
];

function composeSkullChords({ layer, stage }: Cue): void {
  SKULL_CHORDS.forEach(({ at, length, voices }, k) => {
    const last = k === SKULL_CHORDS.length - 1;
    // The second set below steps the level down a little at this moment, and the fade starts from
    // there; without it the fade would begin right after the attack. It comes at 42% of a short
    // chord, 0.088 s of 0.21, and at 0.1 s in the last.
    const hold = Math.min(0.1, length * 0.42);
    const chord = stage({
      at,
      filters: [lowPass(last ? 1250 : 1750, 1.35)],
      gain: [
        set(0.001, 0),
        lin(last ? 0.17 : 0.135, 0.018),
        set(last ? 0.15 : 0.115, hold),
        exp(0.001, length),
      ],
    });
    voices.forEach((f, i) => {
      // The last chord alone sags, to 96.5% of its pitch: its top voice falls from 293.66 to about
      // 283.4 Hz while the bass sine below stays put.
      const sink: Point[] = last ? [exp(f * 0.965, length)] : [];
      const source = i === 0 ? 'sawtooth' : 'triangle';
      layer({ at, source, pitch: [set(f, 0), ...sink], stop: length + 0.03, into: chord });
    });
    layer({ at, source: 'sine', pitch: voices[0]! / 2, stop: length + 0.03, into: chord });
  });
}

function composeNoPrize({ layer, stage }: Cue): void {
  [392, 311.13, 233.08, 174.61].forEach((f, i) => {
    // Notes enter 95 ms apart but last 200 ms, so neighbours overlap; the fourth starts at 0.285 s
    // and is still fading when the thump below enters at 0.37.
    const at = 0.095 * i;
    const note = stage({ at, gain: [set(0.001, 0), lin(i === 3 ? 0.14 : 0.105, 0.01), exp(0.001, 0.2)] });
    layer({ at, source: 'square', pitch: [set(f, 0), exp(f * 0.78, 0.17)], stop: 0.22, into: note });
    // A little more than half the pitch, 197.96 Hz under 392, so the two voices rub instead of
    // merging as a pure octave.
    layer({ at, source: 'triangle', pitch: [set(f * 0.505, 0), exp(f * 0.4, 0.17)], stop: 0.22, into: note });
  });
  layer({
    at: 0.37,
    source: 'sine',
    pitch: [set(105, 0), exp(48, 0.2)],
    gain: [set(0.17, 0), exp(0.001, 0.24)],
    stop: 0.26,
  });
}

function composePrize({ layer, stage }: Cue, notes: readonly number[]): void {
  notes.forEach((f, i) => {
    // Each note fades over 0.62 s while the next comes after 0.075, so the run piles up into one
    // chord.
    const at = 0.075 * i;
    const note = stage({ at, gain: [set(0.001, 0), lin(0.19, 0.018), exp(0.001, 0.62)] });
    layer({ at, source: i % 2 === 0 ? 'sine' : 'triangle', pitch: f, stop: 0.66, into: note });
    layer({ at, source: 'sine', pitch: f * 2.005, stop: 0.66, into: note });
  });
  layer({
    source: 'sine',
    pitch: [set(170, 0), exp(82, 0.22)],
    gain: [set(0.15, 0), exp(0.001, 0.28)],
    stop: 0.3,
  });
}

/** Keeps the layers of a blast together without a click at their common peak. */
function createBlastCompressor({ context, bus }: Cue): AudioNode {
  const compressor = context.createDynamicsCompressor();
  compressor.threshold.value = -18;
  compressor.knee.value = 14;
  compressor.ratio.value = 5;
  compressor.attack.value = 0.004;
  compressor.release.value = 0.2;
  compressor.connect(bus);
  return compressor;
}

export function createGameEffects(ports: CueAudioPorts): GameEffects {
  const play = createCuePlayer(ports);

  return {
    playJackpotResultSound: (tier = 'win') =>
      play((cue) => {
        // Win and special share the four-note run; exact adds 1318.5 Hz on top.
        if (tier === 'skull') composeSkullChords(cue);
        else if (tier === 'none') composeNoPrize(cue);
        else composePrize(cue, [523.25, 659.25, 783.99, 1046.5, ...(tier === 'exact' ? [1318.5] : [])]);
      }),

    playBombExplosionSound: () =>
      play((cue) => {
        const { layer, stage } = cue;
        // The three layers peak at gains of 0.56, 0.3 and 0.17. Even added up to 1.03 they are
        // scaled to about 0.66 before the compressor.
        const into = stage({ gain: 0.64, into: createBlastCompressor(cue) });
        layer({
          source: 'sine',
          pitch: [set(112, 0), exp(34, 0.52)],
          gain: [set(0.001, 0), exp(0.56, 0.012), exp(0.001, 0.62)],
          stop: 0.66,
          into,
        });
        layer({
          source: noise(0.76, (p, x) => x * (1 - p) ** 1.5),
          filters: [lowPass([set(2100, 0), exp(260, 0.76)], 0.7)],
          gain: [set(0.001, 0), exp(0.3, 0.018), exp(0.001, 0.76)],
          stop: 0.78,
          into,
        });
        layer({
          at: 0.025,
          source: 'triangle',
          pitch: [set(74, 0), exp(42, 0.455)],
          gain: [set(0.001, 0), exp(0.17, 0.03), exp(0.001, 0.525)],
          stop: 0.555,
          into,
        });
      }),

    playMetalConvertSound: () =>
      play(({ layer }) => {
        layer({
          source: noise(0.34, swellingNoise),
          filters: [bandPass([set(360, 0), exp(2450, 0.34)], 2.3)],
          gain: [set(0.001, 0), lin(0.1, 0.07), exp(0.001, 0.34)],
          stop: 0.36,
        });
        const hit = 0.25;
        layer({
          at: hit,
          source: noise(0.04, plainNoise),
          gain: [set(0.16, 0), exp(0.001, 0.04)],
          stop: 0.05,
        });
        // The partials are not all whole multiples, 441 being 2.1 times 210, which gives a
        // metallic ring. Higher ones start weaker and die sooner: gain 0.1 and 0.42 s for the
        // first, 0.02 and 0.22 s for the fifth.
        [210, 441, 630, 1323, 1890].forEach((f, k) => {
          layer({
            at: hit,
            source: k < 2 ? 'sawtooth' : 'triangle',
            pitch: [set(f * (1 + 0.009 * k), 0), exp(f * 0.93, 0.5)],
            gain: [set(0.1 / (k + 1), 0), exp(0.001, 0.42 - 0.05 * k)],
            stop: 0.55,
          });
        });
      }),

    playVersusIncomingAttackSound: () =>
      play(({ layer, stage }) => {
        // This envelope multiplies those of the layers, so the thump's 0.72 comes out below 0.14,
        // and whatever still sounds has faded by 0.58 s.
        const into = stage({ gain: [set(0.001, 0), exp(0.19, 0.012), exp(0.001, 0.58)] });
        layer({
          source: 'sine',
          pitch: [set(155, 0), exp(48, 0.24)],
          gain: [set(0.001, 0), exp(0.72, 0.008), exp(0.001, 0.3)],
          stop: 0.32,
          into,
        });
        layer({
          source: noise(0.34, (p, x) => x * (1 - p) ** 2.4, Math.ceil),
          filters: [bandPass([set(4200, 0), exp(720, 0.34)], 1.7)],
          gain: [set(0.001, 0), exp(0.46, 0.006), exp(0.001, 0.34)],
          stop: 0.36,
          into,
        });
        [740, 1110].forEach((f, j) => {
          layer({
            at: 0.045 + 0.065 * j,
            source: 'triangle',
            pitch: [set(f, 0), exp(f * 1.22, 0.18)],
            gain: [set(0.001, 0), exp(0.2, 0.008), exp(0.001, 0.38)],
            stop: 0.4,
            into,
          });
        });
      }, 0.01),

    playXPRerollCardsSound: (direction = 'out') =>
      play(({ layer }) => {
        // New cards sweep upwards and from the left to about the middle; leaving ones sweep down
        // and off to the right. Three passes 52 ms apart overlap, as each noise lasts 140 ms.
        const incoming = direction === 'in';
        for (const at of [0, 0.052, 0.104]) {
          layer({
            at,
            source: noise(
              0.14,
              (p, x) => x * (1 - p) * (0.72 + 0.28 * Math.sin(12 * Math.PI * p)),
              Math.ceil,
            ),
            filters: [
              bandPass(incoming ? [set(1550, 0), exp(3100, 0.14)] : [set(2250, 0), exp(1050, 0.14)], 0.72),
            ],
            gain: [set(0.001, 0), exp(0.07, 0.008), exp(0.001, 0.14)],
            pan: incoming ? [set(-0.75, 0), lin(0.08, 0.14)] : [set(-0.12, 0), lin(0.82, 0.14)],
            stop: 0.155,
          });
          layer({
            at,
            source: 'triangle',
            pitch: incoming ? [set(330, 0), exp(520, 0.075)] : [set(245, 0), exp(155, 0.075)],
            gain: [set(0.026, 0), exp(0.001, 0.09)],
            stop: 0.1,
          });
        }
      }, 0.012),

    playIceSlideSound: (duration = 0.22) =>
      play(({ layer, stage }) => {
        // Zero and NaN become the default 0.22 instead of the minimum, while 0.1 is raised to 0.14
        // and 2 lowered to 0.52. The envelope times below follow d and stay in order: 0.028, 0.081
        // and 0.14 s for the shortest slide.
        const d = clamp(Number(duration) || 0.22, 0.14, 0.52);
        const into = stage({
          gain: [
            set(0.001, 0),
            lin(0.13, Math.min(0.035, d * 0.2)),
            set(0.13, Math.max(0.04, d * 0.58)),
            exp(0.001, d),
          ],
        });
        // It has no gain of its own, as the stage shapes it. The two sines keep the factor between
        // 0.28 and 0.88, so the scrape flutters without falling silent.
        layer({
          source: noise(
            d,
            (p, x) => x * (0.58 + 0.2 * Math.sin(22 * Math.PI * p) + 0.1 * Math.sin(51 * Math.PI * p)),
          ),
          filters: [bandPass([set(980, 0), exp(460, d)], 0.85), highShelf(2200, 3.2)],
          stop: d + 0.015,
          into,
        });
        layer({
          source: 'triangle',
          pitch: [set(112, 0), exp(68, d)],
          gain: [set(0.001, 0), lin(0.035, 0.018), exp(0.001, d)],
          stop: d + 0.02,
          into,
        });
      }),

    playSpecialIntroSound: () =>
      play(({ layer, stage }) => {
        const into = stage({ gain: [set(0.001, 0), exp(0.34, 0.025), exp(0.001, 1.15)] });
        [659.25, 880, 1174.66].forEach((f, i) => {
          const at = 0.18 * i;
          layer({
            at,
            source: 'sine',
            pitch: f,
            gain: [set(0.001, 0), lin(0.19 - 0.015 * i, 0.018), exp(0.001, 0.48)],
            stop: 0.55,
            into,
          });
          layer({
            at,
            source: 'triangle',
            pitch: f * 2.01,
            gain: [set(0.001, 0), lin(0.055, 0.012), exp(0.001, 0.34)],
            stop: 0.42,
            into,
          });
        });
        // Without an at the points count from the cue's start, so start has to match them. The
        // glide runs from the octave of the second note, 1760 Hz, to that of the third, 2349.32.
        layer({
          source: 'sine',
          pitch: [set(1760, 0.46), exp(2349.32, 0.82)],
          gain: [set(0.001, 0.45), lin(0.06, 0.49), exp(0.001, 0.95)],
          start: 0.45,
          stop: 1,
          into,
        });
      }),
  };
}
