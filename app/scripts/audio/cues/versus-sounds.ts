/*
 * Builds the short cues of online play from oscillators and shaped noise, with no sound files. One
 * cue player, made from the deps, serves the whole set: a cue gives it a function that lays out
 * layers, and a number of seconds to begin ahead of the call. Where a cue opens a stage, its
 * layers feed into it, so a layer's own envelope is multiplied by the stage's. Times in a layer's
 * curves count from that layer's start, not from the start of the cue. The direction or mode of a
 * call changes the numbers of a cue and sometimes its waveforms.
 */
import type { CueAudioPorts } from '../audio-context';
import { bandPass, createCuePlayer, exp, keepOnce, lowPass, noise, set, swellingNoise } from './synth';

export interface VersusSoundsDeps extends CueAudioPorts {
  /** The length of a board mess in ms, and the fraction of it at which its blocks swap. */
  messDurationMs: number;
  messSwapProgress: number;
}

/** The cues of online play and of the attacks that other modes borrow from it. */
export interface VersusSounds {
  playVersusInvitationSound(): void;
  /** An attack between two other players. */
  playVersusAttackNoticeSound(): void;
  /** Experience or mission progress changes hands. */
  playVersusXPStealSound(direction?: 'lost' | 'gained'): void;
  /** A theft found nothing. */
  playVersusEmptyStealSound(): void;
  playVersusStealGuardSound(): void;
  playVersusMagicMirrorSound(mode?: 'activated' | 'reflected'): void;
  playVersusFallSpeedAttackSound(): void;
  playVersusReverseAttackSound(): void;
  playVersusTimeSpeedAttackSound(): void;
  playVersusHideNextAttackSound(): void;
  /** Lasts as long as the mess and peaks at its swap. */
  playVersusMessAttackSound(): void;
  playVersusParasiteArrivalSound(): void;
  playVersusParasiteDrainSound(): void;
  /** A guard clears the swarm, or something else shakes it off. */
  playVersusParasiteReleaseSound(reason?: string): void;
  /** Items or cards leave (out) or arrive (in). */
  playVersusInventoryExchangeBlup(direction?: 'out' | 'in'): void;
}

/** Cues begin this far ahead of the call, in seconds, so that no attack of theirs is cut. */
const LEAD = 0.01;

export function createVersusSounds(deps: VersusSoundsDeps): VersusSounds {
  // Shared by all the cues below. The last argument of a play call is the lead; cues with a lead
  // of their own pass it in place of LEAD.
  const play = createCuePlayer(deps);

  return {
    playVersusInvitationSound: keepOnce(
      play,
      ({ layer, stage }) => {
        // Outlasts the bells: the last one starts at 0.34 and decays for 0.68, so it is down at
        // 1.02, just before this envelope ends at 1.05. A later or longer bell needs a longer
        // stage, or its tail is swallowed.
        const into = stage({ gain: [set(0.0001, 0), exp(0.48, 0.018), exp(0.0001, 1.05)] });
        const bells = [
          { f: 523.25, at: 0, level: 0.2, decay: 0.52 },
          { f: 659.25, at: 0.11, level: 0.18, decay: 0.58 },
          { f: 783.99, at: 0.22, level: 0.16, decay: 0.68 },
          { f: 1046.5, at: 0.34, level: 0.11, decay: 0.68 },
        ];
        for (const { f, at, level, decay } of bells) {
          // A bell is a sine with a quiet triangle an octave above it, at 18% of its level. For
          // the first bell that is 523.25 Hz at 0.2 and 1046.5 Hz at 0.036.
          for (const [source, pitch, peak] of [
            ['sine', f, level] as const,
            ['triangle', f * 2, level * 0.18] as const,
          ]) {
            // The pitch starts 0.6% sharp and settles within 75 ms, from about 526.4 to 523.25 Hz
            // for the first bell, which gives the strike its edge. The source stops 40 ms after
            // its decay has ended.
            layer({
              at,
              source,
              pitch: [set(pitch * 1.006, 0), exp(pitch, 0.075)],
              gain: [set(0.0001, 0), exp(peak, 0.012), exp(0.0001, decay)],
              stop: decay + 0.04,
              into,
            });
          }
        }
      },
      0.025,
    ),

    playVersusAttackNoticeSound: () =>
      play(({ layer, stage }) => {
        // The two peaks multiply to 0.055 * 0.7 = 0.0385, which keeps a fight between others well
        // below the cues that concern the player.
        const into = stage({ gain: [set(0.001, 0), exp(0.055, 0.012), exp(0.001, 0.22)] });
        layer({
          source: 'triangle',
          pitch: [set(520, 0), exp(310, 0.13)],
          gain: [set(0.001, 0), exp(0.7, 0.008), exp(0.001, 0.18)],
          stop: 0.2,
          into,
        });
      }, 0.005),

    playVersusXPStealSound: (direction = 'lost') =>
      play(({ layer, stage }) => {
        const gained = direction === 'gained';
        // The stage, the noise and the sweep are all measured by this length, so a change here
        // stretches them together. The notes further down have fixed times and must still fit
        // inside it.
        const length = gained ? 0.78 : 1.05;
        const level = gained ? 0.13 : 0.17;
        const into = stage({
          gain: [set(0.001, 0), exp(level, 0.035), set(level, length * 0.52), exp(0.001, length)],
        });
        // A flutter on the swelling noise. The weights add up to 1, so the factor stays between
        // 0.28 and 1 and never turns the signal over. As p goes from 0 to 1 the sines make 17 and
        // 5.5 cycles, which keeps the flutter from sounding regular.
        const suction = (p: number, x: number) =>
          swellingNoise(p, x) *
          (0.64 + 0.18 * Math.sin(34 * Math.PI * p) + 0.18 * Math.sin(11 * Math.PI * p));
        layer({
          source: noise(length, suction, Math.ceil),
          filters: [
            bandPass(gained ? [set(520, 0), exp(3600, length)] : [set(3600, 0), exp(380, length)], 1.25),
          ],
          gain: [set(0.001, 0), exp(0.42, 0.055), exp(0.001, length)],
          stop: length + 0.02,
          into,
        });
        // The glide arrives at 88% of the length, about 0.69 s when gained and 0.92 s when lost,
        // so that the end of the fade rests on a steady pitch.
        layer({
          source: 'sawtooth',
          pitch: gained ? [set(135, 0), exp(920, length * 0.88)] : [set(760, 0), exp(92, length * 0.88)],
          gain: [set(0.001, 0), exp(0.13, 0.025), exp(0.001, length)],
          stop: length + 0.03,
          into,
        });
        // The notes climb for a gain and fall for a loss. The last of the four starts at 0.08 + 3
        // * 0.105 = 0.395, and the last of the five at 0.08 + 4 * 0.145 = 0.66. With 0.17 for the
        // note itself they end at 0.565 and 0.83, inside lengths of 0.78 and 1.05.
        const notes = gained ? [330, 440, 587, 784] : [880, 622, 440, 220, 124];
        notes.forEach((f, k) => {
          layer({
            at: 0.08 + (gained ? 0.105 : 0.145) * k,
            source: gained ? 'triangle' : 'square',
            pitch: [set(f, 0), exp(f * (gained ? 1.08 : 0.78), 0.11)],
            gain: [set(0.001, 0), exp(gained ? 0.16 : 0.11, 0.008), exp(0.001, 0.15)],
            stop: 0.17,
            into,
          });
        });
      }, 0.012),

    playVersusEmptyStealSound: () =>
      play(({ layer, stage }) => {
        // The filter and the envelope sit on the stage because both oscillators share them; the
        // layers bring no gain of their own.
        const into = stage({
          filters: [bandPass([set(920, 0), exp(430, 0.4)], 2.8)],
          gain: [set(0.001, 0), exp(0.16, 0.018), set(0.16, 0.24), exp(0.001, 0.43)],
        });
        // Seven cents between two equal sawtooths make them beat against each other, a little
        // under once per second at 218 Hz and slower as they sink.
        for (const detune of [0, 7]) {
          layer({ source: 'sawtooth', pitch: [set(218, 0), exp(104, 0.4)], detune, stop: 0.44, into });
        }
      }, LEAD),

    playVersusStealGuardSound: () =>
      play(({ layer, stage }) => {
        const into = stage({ gain: [set(0.001, 0), exp(0.18, 0.018), exp(0.001, 0.7)] });
        // The notes enter 55 ms apart and overlap into a chord. The last starts at 0.11 and has
        // faded by 0.53, ahead of the stage's end at 0.7. Each bends up by 12%, so 392 Hz reaches
        // about 439 Hz.
        [392, 587.33, 783.99].forEach((f, k) => {
          layer({
            at: 0.055 * k,
            source: k === 0 ? 'triangle' : 'sine',
            pitch: [set(f, 0), exp(f * 1.12, 0.24)],
            gain: [set(0.001, 0), exp(0.16, 0.012), exp(0.001, 0.42)],
            stop: 0.46,
            into,
          });
        });
      }, LEAD),

    playVersusMagicMirrorSound: (mode = 'activated') =>
      play(({ layer, stage }) => {
        const reflected = mode === 'reflected';
        const into = stage({ gain: [set(0.001, 0), exp(0.16, 0.025), exp(0.001, 0.82)] });
        // The two modes differ in their notes and in the bend: a mirror that is activated lifts
        // each note by 16%, one that reflects drops it by 18%. So 523.25 Hz rises to about 607 Hz,
        // and 880 Hz sinks to about 722 Hz.
        const notes = reflected ? [880, 659.25, 1046.5] : [523.25, 783.99, 1174.66];
        notes.forEach((f, k) => {
          layer({
            at: 0.075 * k,
            source: k === 1 ? 'triangle' : 'sine',
            pitch: [set(f, 0), exp(f * (reflected ? 0.82 : 1.16), 0.32)],
            gain: [set(0.001, 0), exp(0.14, 0.018), exp(0.001, 0.48)],
            stop: 0.52,
            into,
          });
        });
      }, LEAD),

    playVersusFallSpeedAttackSound: () =>
      play(({ layer, stage }) => {
        const into = stage({ gain: [set(0.001, 0), exp(0.15, 0.025), exp(0.001, 0.58)] });
        // The extra factor grows from 0.3 to 1 along p, which holds the early noise back and puts
        // the weight of the rush at its end, where the filter is highest.
        layer({
          source: noise(0.58, (p, x) => swellingNoise(p, x) * (0.3 + 0.7 * p), Math.ceil),
          filters: [bandPass([set(420, 0), exp(3400, 0.58)], 1.1)],
          stop: 0.6,
          into,
        });
        layer({
          source: 'sawtooth',
          pitch: [set(115, 0), exp(610, 0.42)],
          gain: [set(0.001, 0), exp(0.08, 0.035), exp(0.001, 0.5)],
          stop: 0.54,
          into,
        });
      }, LEAD),

    playVersusReverseAttackSound: () =>
      play(({ layer, stage }) => {
        const into = stage({ gain: [set(0.001, 0), exp(0.16, 0.02), exp(0.001, 0.7)] });
        // Two glides that cross each other.
        layer({
          source: 'sawtooth',
          pitch: [set(180, 0), exp(720, 0.52)],
          detune: -9,
          gain: [set(0.001, 0), exp(0.055, 0.025), exp(0.001, 0.62)],
          stop: 0.66,
          into,
        });
        // Both glides cover the same two octaves in the same 0.52 s, so they meet near 360 Hz
        // about halfway. The opposite detunes keep them 18 cents apart there, where they would
        // otherwise melt into one tone. Change the times or the ends of both together.
        layer({
          source: 'triangle',
          pitch: [set(720, 0), exp(180, 0.52)],
          detune: 9,
          gain: [set(0.001, 0), exp(0.085, 0.025), exp(0.001, 0.62)],
          stop: 0.66,
          into,
        });
      }, LEAD),

    playVersusTimeSpeedAttackSound: () =>
      play(({ layer, stage }) => {
        const into = stage({ gain: [set(0.001, 0), exp(0.14, 0.015), exp(0.001, 0.72)] });
        // Ticks that hurry.
        [0, 0.18, 0.32, 0.44, 0.54].forEach((at, k) => {
          // The gaps shrink from 0.18 to 0.14, 0.12 and 0.1 s while the pitch climbs from 620 to
          // 1000 Hz. A tick fades within 0.09 s, less than the shortest gap, so the ticks stay
          // separate.
          layer({
            at,
            source: k < 2 ? 'triangle' : 'square',
            pitch: 620 + 95 * k,
            gain: [set(0.001, 0), exp(0.11, 0.008), exp(0.001, 0.09)],
            stop: 0.11,
            into,
          });
        });
      }, LEAD),

    playVersusHideNextAttackSound: () =>
      play(({ layer }) => {
        // Both notes end on 110 Hz, so they start as two pitches and close up into one.
        [660, 440].forEach((f, k) => {
          layer({
            at: 0.08 * k,
            source: 'triangle',
            pitch: [set(f, 0), exp(110, 0.5)],
            gain: [set(0.001, 0), exp(0.09, 0.025), exp(0.001, 0.6)],
            stop: 0.62,
          });
        });
      }, LEAD),

    playVersusMessAttackSound: () =>
      play(({ layer, stage }) => {
        const end = deps.messDurationMs / 1000;
        // The curves below need their times in rising order, so the swap has to come after the
        // last attack, at 0.04 s, and before the end. A mess of 1200 ms with a progress of 0.5
        // would swap at 0.6 s and end at 1.2 s.
        const swap = end * deps.messSwapProgress;
        const into = stage({
          gain: [set(0.001, 0), exp(0.16, 0.035), set(0.16, swap), exp(0.001, end)],
        });
        layer({
          source: noise(end, swellingNoise, Math.ceil),
          filters: [bandPass([set(280, 0), exp(4400, swap), exp(360, end)], 1.35)],
          stop: end + 0.02,
          into,
        });
        // Turns round at the same moment as the noise filter, so pitch and brightness peak
        // together when the blocks swap.
        layer({
          source: 'sawtooth',
          pitch: [set(90, 0), exp(760, swap), exp(105, end)],
          gain: [set(0.001, 0), exp(0.07, 0.04), set(0.07, swap), exp(0.001, end)],
          stop: end + 0.02,
          into,
        });
      }, LEAD),

    playVersusParasiteArrivalSound: () =>
      play(({ layer }) => {
        // Each note starts lower and also sinks to a lower end than the one before: 155, 147, 139
        // and 131 Hz. They start every 80 ms but last 240 ms, so up to three sound at once, like a
        // crowd.
        [460, 405, 350, 295].forEach((f, k) => {
          layer({
            at: 0.08 * k,
            source: 'triangle',
            pitch: [set(f, 0), exp(155 - 8 * k, 0.2)],
            gain: [set(0.001, 0), exp(0.055, 0.012), exp(0.001, 0.24)],
            stop: 0.26,
          });
        });
      }, LEAD),

    playVersusParasiteDrainSound: () =>
      play(({ layer }) => {
        layer({
          source: 'sine',
          pitch: [set(190, 0), exp(72, 0.78)],
          gain: [set(0.001, 0), exp(0.12, 0.12), set(0.1, 0.58), exp(0.001, 0.82)],
          stop: 0.84,
        });
        // Four pulses over the drone. Each is gone after 0.14 s, which leaves a gap of 60 ms
        // before the next, and the last fades at 0.74 s, before the drone does.
        for (const at of [0, 0.2, 0.4, 0.6]) {
          layer({
            at,
            source: 'triangle',
            pitch: [set(620, 0), exp(310, 0.12)],
            gain: [set(0.001, 0), exp(0.045, 0.015), exp(0.001, 0.14)],
            stop: 0.15,
          });
        }
      }, LEAD),

    playVersusParasiteReleaseSound: (reason = 'guard') =>
      play(({ layer }) => {
        // Each note rises by three quarters of its pitch, 260 to 455 Hz for the first. Only the
        // exact reason guard gets the louder peak; any other string is played at 0.055.
        [260, 410, 660].forEach((f, k) => {
          layer({
            at: 0.065 * k,
            source: k === 2 ? 'sine' : 'triangle',
            pitch: [set(f, 0), exp(f * 1.75, 0.32)],
            gain: [set(0.001, 0), exp(reason === 'guard' ? 0.075 : 0.055, 0.018), exp(0.001, 0.38)],
            stop: 0.4,
          });
        });
      }, LEAD),

    playVersusInventoryExchangeBlup: (direction = 'out') =>
      play(({ layer }) => {
        const arriving = direction === 'in';
        layer({
          source: 'sine',
          pitch: arriving ? [set(210, 0), exp(680, 0.16)] : [set(520, 0), exp(135, 0.16)],
          filters: [
            lowPass(arriving ? [set(1300, 0), exp(3200, 0.18)] : [set(2100, 0), exp(620, 0.18)], 3.4),
          ],
          gain: [set(0.001, 0), exp(0.13, 0.018), exp(0.001, 0.21)],
          stop: 0.23,
        });
        // A second, quieter blip 35 ms behind the first and moving the same way. It stops at 0.035
        // + 0.185 = 0.22, just before the first does at 0.23.
        layer({
          at: 0.035,
          source: 'triangle',
          pitch: arriving ? [set(430, 0), exp(820, 0.155)] : [set(310, 0), exp(90, 0.155)],
          gain: [set(0.001, 0), exp(0.055, 0.02), exp(0.001, 0.165)],
          stop: 0.185,
        });
      }, 0.008),
  };
}
