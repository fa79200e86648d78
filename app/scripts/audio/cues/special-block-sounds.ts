/*
 * Synthesizes short effects from oscillators and noise, without recordings. Each returned function
 * hands a compose callback to one shared cue player, which opens the context and the bus and runs
 * the callback, or stays silent if either is absent or something throws. Inside, layers are
 * scheduled on the audio clock, counted from the cue's beginning. Apart from the time of the last
 * black hole warning nothing is remembered between calls, so the other cues overlap when asked for
 * twice.
 */
import type { CueAudioPorts } from '../audio-context';
import { bandPass, clamp, createCuePlayer, exp, lin, lowPass, noise, plainNoise, set } from './synth';

/** The cues of special blocks and of the board's hazards. */
export interface SpecialBlockSounds {
  playPortalLandSound(): void;
  playPortalEntrySound(): void;
  playPortalExitSound(): void;
  playHookLandSound(): void;
  /** A hook takes points. */
  playHookStealSound(): void;
  /** A joker pops into its new type; mystery blocks reveal themselves. */
  playJokerTransformSound(): void;
  /** A joker draws a block in. */
  playJokerSuctionSound(): void;
  playEarthquakeSound(): void;
  playBlackHolePulseSound(): void;
  playBlackHoleGrowSound(): void;
  /** One of the last three seconds before a pulse. */
  playBlackHoleWarningSound(secondsLeft?: number): void;
}

const EARTHQUAKE_SECONDS = 0.5;
const EARTHQUAKE_THUDS = 9;

/** Several holes that warn in one frame sound once. */
const BLACK_HOLE_WARNING_GAP_SECONDS = 0.18;

export function createSpecialBlockSounds(ports: CueAudioPorts): SpecialBlockSounds {
  const play = createCuePlayer(ports);
  // Minus infinity lets the first warning through even while the audio clock still reads 0.
  let lastBlackHoleWarningAt = -Infinity;

  const playBlackHoleSound = (growing: boolean) =>
    play(({ layer, stage }) => {
      const length = growing ? 0.9 : 0.48;
      // Both layers share this envelope, so their own constant gains just set the mix: when
      // growing, the sine peaks at 0.18 * 0.7 = 0.126.
      const into = stage({ gain: [set(0.001, 0), lin(growing ? 0.18 : 0.12, 0.055), exp(0.001, length)] });
      const pitch = growing ? 92 : 125;
      // Starts 1.4 times too high and settles at 80 % of the length: the growing sine falls from
      // 128.8 to 92 Hz within 0.72 of its 0.9 seconds.
      const fall = (f: number) => [set(f * 1.4, 0), exp(f, length * 0.8)];
      layer({ source: 'sine', pitch: fall(pitch), gain: 0.7, stop: length, into });
      layer({ source: 'triangle', pitch: fall(pitch * 2), gain: 0.18, stop: length, into });
    });

  return {
    playPortalLandSound: () =>
      play(({ layer }) => {
        // Octaves, each quieter than the one below: 0.08, 0.04 and about 0.027.
        [80, 160, 320].forEach((f, k) => {
          layer({
            source: 'sine',
            pitch: [set(f, 0), exp(f * 1.15, 0.4)],
            gain: [set(0.08 / (k + 1), 0), exp(0.001, 0.55)],
            stop: 0.6,
          });
        });
      }),

    playPortalEntrySound: () =>
      play(({ layer }) => {
        layer({
          source: 'sawtooth',
          pitch: [set(120, 0), exp(900, 0.45)],
          filters: [bandPass([set(300, 0), exp(1800, 0.45)], 3)],
          gain: [set(0.14, 0), exp(0.001, 0.48)],
          stop: 0.5,
        });
      }),

    playPortalExitSound: () =>
      play(({ layer }) => {
        layer({
          source: 'sawtooth',
          pitch: [set(900, 0), exp(140, 0.45)],
          filters: [bandPass([set(1800, 0), exp(320, 0.45)], 3)],
          gain: [set(0.001, 0), lin(0.13, 0.05), exp(0.001, 0.5)],
          stop: 0.55,
        });
      }),

    playHookLandSound: () =>
      play(({ layer }) => {
        layer({
          source: 'sawtooth',
          pitch: [set(140, 0), exp(80, 0.3)],
          gain: [set(0.14, 0), exp(0.001, 0.38)],
          stop: 0.4,
        });
      }),

    playHookStealSound: () =>
      play(({ layer }) => {
        layer({
          source: 'sine',
          pitch: [set(320, 0), exp(180, 0.12)],
          gain: [set(0.06, 0), exp(0.001, 0.14)],
          stop: 0.15,
        });
      }),

    playJokerTransformSound: () =>
      play(({ layer }) => {
        layer({
          source: 'sine',
          pitch: [set(420, 0), exp(180, 0.12)],
          gain: [set(0.18, 0), exp(0.001, 0.18)],
          stop: 0.2,
        });
        // `at` shifts the whole layer, envelope and stop included, so these notes end 0.5 seconds
        // into the cue.
        [880, 1320, 1760].forEach((f, k) => {
          layer({
            at: 0.08,
            source: 'triangle',
            pitch: f,
            gain: [set(0.001, 0), lin(0.07 / (k + 1), 0.06), exp(0.001, 0.37)],
            stop: 0.42,
          });
        });
      }),

    playJokerSuctionSound: () =>
      play(({ layer }) => {
        layer({
          source: 'sawtooth',
          pitch: [set(150, 0), exp(720, 0.34)],
          filters: [lowPass([set(520, 0), exp(2400, 0.34)])],
          gain: [set(0.001, 0), lin(0.055, 0.08), exp(0.001, 0.36)],
          stop: 0.38,
        });
      }),

    playEarthquakeSound: () =>
      play(({ layer }) => {
        const end = EARTHQUAKE_SECONDS;
        layer({
          source: noise(end, plainNoise),
          filters: [lowPass([set(300, 0), exp(55, end)])],
          gain: [set(0.55, 0), exp(0.001, end)],
          stop: end + 0.05,
        });
        layer({
          source: 'sine',
          pitch: [set(85, 0), exp(28, end)],
          gain: [set(0.42, 0), exp(0.001, end)],
          stop: end + 0.05,
        });
        // Thuds begin about 0.0556 seconds apart and last 0.055, so each stops just before the
        // next begins, and the ninth ends at about 0.499, within the rumble.
        for (let k = 0; k < EARTHQUAKE_THUDS; k += 1) {
          layer({
            at: (k * end) / EARTHQUAKE_THUDS,
            source: 'sawtooth',
            pitch: 50 + 25 * Math.random(),
            gain: [set(0, 0), lin(0.14, 0.008), exp(0.001, 0.048)],
            stop: 0.055,
          });
        }
      }),

    playBlackHolePulseSound: () => playBlackHoleSound(false),
    playBlackHoleGrowSound: () => playBlackHoleSound(true),

    playBlackHoleWarningSound: (secondsLeft = 3) =>
      play(({ now, layer }) => {
        // Compared on the audio clock, inside the callback: a request that found no context leaves
        // the stamp alone, and while the clock stands still repeats are dropped because the
        // difference is 0.
        if (now - lastBlackHoleWarningAt < BLACK_HOLE_WARNING_GAP_SECONDS) return;
        lastBlackHoleWarningAt = now;
        // Runs from 0 at three seconds to 1 at the last: with 2 left it is 0.5, and the pitch
        // starts at 225 Hz. The clamp keeps 0 or 5 within that range.
        const urgency = (3 - clamp(secondsLeft, 1, 3)) / 2;
        layer({
          source: 'sine',
          pitch: [set(180 + 90 * urgency, 0), exp(140 + 60 * urgency, 0.18)],
          gain: [set(0.001, 0), lin(0.045 + 0.03 * urgency, 0.025), exp(0.001, 0.22)],
          stop: 0.24,
        });
      }),
  };
}
