/*
 * Synthesises the short cues of play from oscillators and shaped noise. The factory builds one
 * player from the audio ports, and each cue hands it a recipe that adds layers. Where a recipe
 * opens a `stage`, its layers run `into` that stage and share its gain envelope on top of their
 * own. Envelope points are pairs of a value and a time in seconds. The brake and gear cues also
 * remember when they last sounded, so that quick repeats do not pile up.
 */
import type { CueAudioPorts } from '../audio-context';
import {
  bandPass,
  clamp,
  crackle,
  createCuePlayer,
  createSmoother,
  exp,
  fadingNoise,
  fraction,
  highPass,
  keepOnce,
  lin,
  lowPass,
  noise,
  set,
} from './synth';

/** The cues of events on the board and in play. */
export interface GameplayCueSounds {
  /** A block comes to rest without a match. */
  playLandSound(): void;
  /** The level clock in its last 20 seconds. */
  playTimeWarningSound(secondsLeft: number): void;
  /** One second counted into the clock by a level intro; `progress` is the part of the bonus counted so far. */
  playTimeBonusCountSound(progress?: number): void;
  playGamepadDisconnectSound(): void;
  playGamepadReconnectSound(): void;
  /** A row of blocks is pushed over the blocks below it. */
  playPushDragSound(): void;
  playIceContactSound(): void;
  /** Sand becomes a brick. */
  playSandConvertSound(): void;
  /** Metal becomes steel. */
  playMetalPourConvertSound(): void;
  /** The two players' falling pieces meet. */
  playCoopAirImpactSound(options?: { anvil?: boolean }): void;
  /** May be asked for in every frame; `reserve` is the part of the brake that is left. */
  playCoopBrakeSound(reserve?: number): void;
  /** A quarter turn. */
  playSteampunkGearRotateSound(): void;
  playLavaSizzleSound(): void;
  playLavaBurnSound(): void;
  playWoodenCrateBreakSound(): void;
  playCursedStatueCurseSound(): void;
}

/** Both conversions pour their grains at one level, so that sand and metal sound equally loud. */
const SAND_METAL_CONVERT_STREAM_PEAK = 0.15;
/**
 * The stream holds its peak until 0.76 s, then steps down to this level and fades from there.
 */
const SAND_METAL_CONVERT_STREAM_BODY = 0.115;

/** The shortest gap, on the audio clock, between two brake cues and between two gear cues. */
const REPEAT_GAP_SECONDS = 0.075;

/**
 * Each call makes its own player and its own gap timers, so two instances would not hold back each
 * other's cues.
 */
export function createGameplayCueSounds(ports: CueAudioPorts): GameplayCueSounds {
  const play = createCuePlayer(ports);
  // The audio clock starts at 0, so -1 already lets the first brake through: 0 - (-1) is 1, well
  // above the gap.
  let lastBrakeAt = -1;
  // Any time minus -Infinity is Infinity, so the first gear always passes the gap test.
  let lastGearAt = -Infinity;

  return {
    playLandSound: () =>
      play(({ layer }) => {
        // An exponential ramp cannot reach 0, so the fade ends at 0.001. The source stops after
        // that point, at 0.2 s; an earlier stop would cut the tone off with a click.
        layer({
          source: 'sine',
          pitch: [set(420, 0), exp(200, 0.09)],
          gain: [set(0.075, 0), exp(0.001, 0.16)],
          stop: 0.2,
        });
      }),

    playTimeWarningSound: (secondsLeft) =>
      play(({ layer }) => {
        // Rises from 0 at 20 seconds left to 1 at one second left, and the clamp holds it there
        // outside that range. With 10 seconds left it is 10 / 19, about 0.53, so the beep starts
        // near 877 Hz instead of 740 Hz.
        const urgency = clamp((20 - secondsLeft) / 19, 0, 1);
        layer({
          source: 'square',
          pitch: [set(740 + 260 * urgency, 0), exp(520 + 190 * urgency, 0.105)],
          filters: [bandPass(1450 + 700 * urgency, 8)],
          gain: [set(0.0001, 0), exp(0.26, 0.012), exp(0.0001, 0.135)],
          stop: 0.16,
        });
      }),

    playTimeBonusCountSound: keepOnce(play, ({ layer }, progress = 0) => {
      // The ticks climb as the bonus is counted: at 0 a tick glides from 760 to 1040 Hz, at 0.5
      // from 970 to 1300 Hz. A call without progress gets the lowest tick.
      const q = fraction(progress);
      layer({
        source: 'square',
        pitch: [set(760 + 420 * q, 0), exp(1040 + 520 * q, 0.035)],
        filters: [bandPass(1800 + 900 * q, 7)],
        gain: [set(0.0001, 0), exp(0.055, 0.006), exp(0.0001, 0.055)],
        stop: 0.07,
      });
    }),

    playGamepadDisconnectSound: keepOnce(play, ({ layer, stage }) => {
      // The stage is already fading when the second and third notes enter, at 0.075 and 0.15 s, so
      // the group dies away as a whole. The last note stops at 0.35 s, before the stage closes at
      // 0.42 s.
      const into = stage({ gain: [set(0.001, 0), exp(0.34, 0.018), exp(0.001, 0.42)] });
      [880, 622.25, 392].forEach((f, i) => {
        layer({
          at: 0.075 * i,
          source: i === 0 ? 'square' : 'triangle',
          pitch: [set(f, 0), exp(f * 0.84, 0.13)],
          gain: [set(0.001, 0), exp(0.13, 0.012), exp(0.001, 0.18)],
          stop: 0.2,
          into,
        });
      });
    }),

    playGamepadReconnectSound: keepOnce(play, ({ layer, stage }) => {
      // The reverse of the disconnect cue: the notes climb and each bends up by 5 percent. The
      // last enters at 0.195 s and stops at 0.445 s, so a further note would run past the stage's
      // end at 0.48 s.
      const into = stage({ gain: [set(0.001, 0), exp(0.28, 0.018), exp(0.001, 0.48)] });
      [392, 587.33, 783.99, 1174.66].forEach((f, i) => {
        layer({
          at: 0.065 * i,
          source: 'triangle',
          pitch: [set(f, 0), exp(f * 1.05, 0.16)],
          gain: [set(0.001, 0), exp(0.095, 0.012), exp(0.001, 0.22)],
          stop: 0.25,
          into,
        });
      });
    }),

    playPushDragSound: () =>
      play(({ layer }) => {
        layer({
          source: noise(0.18, fadingNoise),
          filters: [bandPass([set(520, 0), exp(180, 0.16)], 0.7)],
          gain: [set(0.052, 0), exp(0.001, 0.18)],
          stop: 0.19,
        });
        // Gives the scrape some weight from below, at about a third of its level.
        layer({
          source: 'triangle',
          pitch: [set(105, 0), exp(72, 0.16)],
          gain: [set(0.018, 0), exp(0.001, 0.17)],
          stop: 0.18,
        });
      }),

    playIceContactSound: () =>
      play(({ layer, stage }) => {
        // The noise layer sets no gain of its own and relies on this envelope for its attack. The
        // sine is scaled by it too: 0.025 times the stage's peak of 0.1 leaves at most 0.0025.
        const into = stage({ gain: [set(0.001, 0), lin(0.1, 0.008), exp(0.001, 0.13)] });
        // `p` is the position in the noise from 0 to 1 and `x` the raw sample. Halfway through,
        // 0.5 ** 1.45 leaves about 37 percent of the level.
        layer({
          source: noise(0.13, (p, x) => x * (1 - p) ** 1.45),
          filters: [bandPass([set(1750, 0), exp(760, 0.13)], 1.1)],
          stop: 0.14,
          into,
        });
        layer({
          source: 'sine',
          pitch: [set(1420, 0), exp(920, 0.1)],
          gain: [set(0.025, 0), exp(0.001, 0.11)],
          stop: 0.12,
          into,
        });
      }),

    playSandConvertSound: () =>
      play(({ layer }) => {
        // The smoother carries its value from sample to sample, so each play needs a fresh one.
        const smooth = createSmoother(0.42);
        // The sine arch fades both ends, the `min` presses the level down further in the last
        // seventh, and the final factor ripples between 0.58 and 1 in 31 pulses, which makes the
        // stream sound grainy.
        const grains = (p: number, x: number) =>
          smooth(x) *
          Math.sin(Math.PI * p) *
          Math.min(1, 7 * (1 - p)) *
          (0.58 + 0.42 * Math.abs(Math.sin(31 * Math.PI * p)));
        layer({
          source: noise(1.12, grains),
          filters: [bandPass([set(1850, 0), exp(520, 1.12)], 0.72)],
          gain: [
            set(0.001, 0),
            lin(SAND_METAL_CONVERT_STREAM_PEAK, 0.07),
            set(SAND_METAL_CONVERT_STREAM_BODY, 0.76),
            exp(0.001, 1.12),
          ],
          stop: 1.14,
        });
        // The closing thud waits inside its own envelopes instead of using `at`: the gain stays at
        // 0.001 until 0.82 s, when the pitch starts to fall as well. Both times have to move
        // together.
        layer({
          source: 'sine',
          pitch: [set(105, 0.82), exp(48, 0.98)],
          gain: [set(0.001, 0), set(0.075, 0.82), exp(0.001, 1)],
          stop: 1.02,
        });
      }),

    playMetalPourConvertSound: () =>
      play(({ layer }) => {
        // The seventh power narrows each of the 37 pulses to a short tick. Where the sine is 0.7
        // only 0.08 of the pulse is left, while the 0.22 keeps a thin stream of noise between
        // ticks.
        const rattle = (p: number, x: number) =>
          x * Math.sin(Math.PI * p) * (0.22 + 0.78 * Math.abs(Math.sin(37 * Math.PI * p)) ** 7);
        layer({
          source: noise(1.08, rattle),
          filters: [bandPass([set(2350, 0), exp(920, 1.08)], 1.8)],
          gain: [
            set(0.001, 0),
            lin(SAND_METAL_CONVERT_STREAM_PEAK, 0.05),
            set(SAND_METAL_CONVERT_STREAM_BODY, 0.76),
            exp(0.001, 1.08),
          ],
          stop: 1.1,
        });
        // Small steel balls, then a two-note lock.
        [0.08, 0.16, 0.27, 0.39, 0.52, 0.65, 0.76].forEach((at, i) => {
          // Odd balls are raised by another 210 Hz, so the pitch zigzags upwards: 940, 1287, 1214,
          // 1561 Hz and so on.
          const f = 940 + 137 * i + 210 * (i % 2);
          layer({
            at,
            source: 'sine',
            pitch: [set(f, 0), exp(f * 0.72, 0.065)],
            gain: [set(0.014 - 0.0007 * i, 0), exp(0.001, 0.07)],
            stop: 0.075,
          });
        });
        // The lock comes after the last ball at 0.76 s. Its high note follows 12 ms behind the low
        // one at about half the level, so the two are heard as one clack.
        [520, 1180].forEach((f, j) => {
          layer({
            at: 0.82 + 0.012 * j,
            source: 'sine',
            pitch: [set(f, 0), exp(f * 0.82, 0.11)],
            gain: [set(j === 0 ? 0.022 : 0.012, 0), exp(0.001, 0.13)],
            stop: 0.14,
          });
        });
      }),

    // The `{}` default allows a call without options. With an anvil the hit is a louder square
    // wave that starts lower, at 145 instead of 230 Hz.
    playCoopAirImpactSound: ({ anvil = false } = {}) =>
      play(({ layer }) => {
        layer({
          source: anvil ? 'square' : 'triangle',
          pitch: anvil ? [set(145, 0), exp(48, 0.12)] : [set(230, 0), exp(95, 0.12)],
          gain: [set(anvil ? 0.15 : 0.09, 0), exp(0.001, 0.15)],
          stop: 0.16,
        });
      }),

    playCoopBrakeSound: (reserve = 1) =>
      play(({ context, now, layer }) => {
        // A suspended context has a clock that stands still, so the gap could not be measured and
        // the brake stays silent. Only an accepted cue moves the mark: with a request every 16 ms,
        // the sixth one, 80 ms after the first, is the next to sound.
        if (context.state !== 'running' || now - lastBrakeAt < REPEAT_GAP_SECONDS) return;
        lastBrakeAt = now;
        const smooth = createSmoother(0.82);
        // A cue starts to fade at 0.065 s and the next may begin from 0.075 s, so a held brake
        // blends into one continuous rub. Linear ramps are used because they can start and end at
        // 0. The band drops from 830 Hz with a full reserve to 650 Hz with none.
        layer({
          source: noise(0.17, (_p, x) => smooth(x), Math.ceil),
          filters: [bandPass(650 + 180 * clamp(reserve, 0, 1), 0.65)],
          gain: [set(0, 0), lin(0.065, 0.025), set(0.065, 0.065), lin(0, 0.16)],
          stop: 0.17,
        });
      }),

    playSteampunkGearRotateSound: () =>
      play(({ now, layer, stage }) => {
        // Several gears may turn on one landing: they sound as one mechanism.
        if (now - lastGearAt < REPEAT_GAP_SECONDS) return;
        lastGearAt = now;
        const into = stage({ gain: [set(0.001, 0), lin(0.155, 0.055), set(0.13, 0.46), exp(0.001, 0.7)] });
        const smooth = createSmoother(0.86);
        layer({
          source: noise(0.62, (p, x) => smooth(x) * Math.sin(Math.PI * p)),
          filters: [bandPass([set(300, 0), exp(610, 0.32), exp(390, 0.62)], 0.72)],
          gain: [set(0.001, 0), lin(0.16, 0.08), set(0.13, 0.44), exp(0.001, 0.62)],
          stop: 0.64,
          into,
        });
        // Three tones an octave apart, the higher ones weaker: the peaks are 0.034, 0.017 and
        // about 0.011. Each speeds up and settles again, the lowest from 82 to about 130 and back
        // to 105 Hz.
        [82, 164, 328].forEach((f, n) => {
          layer({
            source: 'sine',
            pitch: [set(f, 0), exp(f * 1.58, 0.32), exp(f * 1.28, 0.62)],
            gain: [set(0.001, 0), lin(0.034 / (n + 1), 0.07), set(0.026 / (n + 1), 0.46), exp(0.001, 0.67)],
            stop: 0.69,
            into,
          });
        });
        // The knock of the gear locking in. Its fade ends at 0.7 s, together with the stage's.
        layer({
          at: 0.56,
          source: 'sine',
          pitch: [set(126, 0), exp(82, 0.11)],
          gain: [set(0.001, 0), lin(0.038, 0.008), exp(0.001, 0.14)],
          stop: 0.15,
          into,
        });
      }),

    playLavaSizzleSound: () =>
      play(({ layer }) => {
        layer({
          source: noise(0.22, fadingNoise),
          filters: [highPass(1800), bandPass(4200, 1.2)],
          gain: [set(0.001, 0), lin(0.055, 0.025), exp(0.001, 0.22)],
          stop: 0.24,
        });
      }),

    playLavaBurnSound: () =>
      play(({ layer }) => {
        // The raw noise sample is not used here; the crackle supplies the samples and thins out in
        // a straight line. The closing low pass makes the burn duller as it dies.
        layer({
          source: noise(0.46, (p) => crackle(0.08, 0.85, 0.18) * (1 - p)),
          filters: [highPass(520), lowPass([set(2400, 0), exp(820, 0.46)])],
          gain: [set(0.001, 0), lin(0.075, 0.04), exp(0.001, 0.46)],
          stop: 0.49,
        });
      }),

    playWoodenCrateBreakSound: () =>
      play(({ layer }) => {
        // The power of 1.9 makes the splinters die faster than the lava's straight fade: halfway
        // through about 27 percent is left instead of 50.
        layer({
          source: noise(0.24, (p) => crackle(0.18, 0.95, 0.22) * (1 - p) ** 1.9),
          filters: [bandPass(760, 0.9)],
          gain: [set(0.001, 0), lin(0.13, 0.018), exp(0.001, 0.24)],
          stop: 0.26,
        });
        [150, 210].forEach((f, k) => {
          layer({
            at: 0.025 * k,
            source: 'triangle',
            pitch: [set(f, 0), exp(f * 0.62, 0.14)],
            gain: [set(0.045, 0), exp(0.001, 0.15)],
            stop: 0.18,
          });
        });
      }),

    playCursedStatueCurseSound: () =>
      play(({ layer }) => {
        // The two tones lie 1.5 Hz apart and so beat slowly against each other. Both fall to 60
        // percent of their pitch, which slows the beating to 0.9 Hz.
        for (const [source, f] of [['sawtooth', 138] as const, ['sine', 139.5] as const]) {
          layer({
            source,
            pitch: [set(f, 0), exp(f * 0.6, 0.55)],
            filters: [lowPass([set(700, 0), exp(130, 0.55)], 5)],
            gain: [set(0.0001, 0), exp(0.09, 0.04), exp(0.0001, 0.6)],
            stop: 0.65,
          });
        }
        layer({
          source: 'sine',
          pitch: [set(1200, 0), exp(400, 0.18)],
          gain: [set(0.0001, 0), exp(0.06, 0.01), exp(0.0001, 0.2)],
          stop: 0.22,
        });
      }),
  };
}
