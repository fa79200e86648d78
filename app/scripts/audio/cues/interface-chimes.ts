/*
 * Plays the melodic chimes of menus, cards and items, made of layered oscillators with a little
 * high noise. Two recipes stand outside the factory because they are combined in different ways:
 * the sparkle alone marks a menu selection, the chord alone confirms, and both together open the
 * card choice. The other chimes are written in place as lists of notes, often doubled by overtones
 * to sound like bells.
 */
import type { CueAudioPorts } from '../audio-context';
import { type Cue, createCuePlayer, exp, fadingNoise, highPass, keepOnce, lin, noise, set } from './synth';

/** The chimes of cards, hints, secrets and items. */
export interface InterfaceChimes {
  playCreatorHintSound(): void;
  /** An experience card is picked. */
  playXPSelectSound(): void;
  /** A selection in the menus. */
  playMenuRuleSelectionSound(): void;
  /** The experience card choice opens. Without its sparkle it confirms menu choices. */
  playXPOpenSound(options?: { sparkle?: boolean }): void;
  /** The clue of a level's secret flashes. */
  playSecretHintSound(): void;
  playSecretFoundSound(): void;
  /** An item reaches the inventory. */
  playPotionEarnedSound(): void;
  playPotionUseSound(): void;
}

/**
 * Takes a cue instead of starting one, so that it can share a cue with the chord.
 */
function playMenuSparkleSound({ layer }: Cue): void {
  layer({
    source: noise(0.18, fadingNoise),
    filters: [highPass(5000)],
    gain: [set(0.12, 0), exp(0.001, 0.18)],
    stop: 0.2,
  });
}

/**
 * Four notes enter 0.09 s apart, each a little softer than the one before, from 0.28 down to 0.19.
 * The last stops at 1.37 s, inside the stage's fade of 1.6 s.
 */
function playChordSound({ layer, stage }: Cue): void {
  const into = stage({ gain: [set(0, 0), lin(0.18, 0.06), exp(0.001, 1.6)] });
  [523, 659, 784, 988].forEach((f, i) => {
    layer({
      at: 0.09 * i,
      source: 'triangle',
      pitch: [set(f, 0), exp(f * 1.004, 0.7)],
      gain: [set(0, 0), lin(0.28 - 0.03 * i, 0.05), exp(0.001, 1)],
      stop: 1.1,
      into,
    });
  });
}

export function createInterfaceChimes(ports: CueAudioPorts): InterfaceChimes {
  const play = createCuePlayer(ports);
  // Wrapped once per factory call, not on each play, so that whatever the wrapper remembers lasts
  // from one confirmation to the next.
  const playConfirmation = keepOnce(play, playChordSound);
  const playOpening = () =>
    play((cue) => {
      // Both recipes get the same cue, so the sparkle and the chord start together.
      playMenuSparkleSound(cue);
      playChordSound(cue);
    });

  return {
    playCreatorHintSound: () =>
      play(({ layer, stage }) => {
        const into = stage({ gain: [set(0.001, 0), exp(0.42, 0.012), exp(0.001, 0.78)] });
        const bells = [
          { f: 1046.5, at: 0, level: 0.19, decay: 0.48 },
          { f: 1567.98, at: 0.115, level: 0.16, decay: 0.6 },
        ];
        const partials = [
          { ratio: 1, source: 'sine', weight: 1 },
          { ratio: 2.01, source: 'triangle', weight: 0.27 },
          { ratio: 3.99, source: 'sine', weight: 0.08 },
        ] as const;
        // Two bells of three partials make six layers. The ratios 2.01 and 3.99 are slightly off
        // whole numbers, which gives the shimmer of a bell, and each partial starts 1.2 percent
        // sharp like a struck one. The weakest peak, 0.16 * 0.08 or about 0.013, still lies above
        // the 0.001 it fades to.
        for (const { f, at, level, decay } of bells) {
          for (const { ratio, source, weight } of partials) {
            layer({
              at,
              source,
              pitch: [set(f * ratio * 1.012, 0), exp(f * ratio, 0.065)],
              gain: [set(0.001, 0), exp(level * weight, 0.008), exp(0.001, decay)],
              stop: decay + 0.04,
              into,
            });
          }
        }
      }, 0.025),

    playXPSelectSound: () =>
      play(({ layer }) => {
        [392, 494, 659, 880].forEach((f, i) => {
          layer({
            at: 0.08 * i,
            source: 'triangle',
            pitch: f,
            gain: [set(0, 0), lin(0.07, 0.02), exp(0.001, 0.35)],
            stop: 0.4,
          });
        });
        // A high glide that enters just after the fourth note, at 0.24 s, and carries the run
        // upwards.
        layer({
          at: 0.28,
          source: 'sine',
          pitch: [set(1320, 0), exp(1760, 0.27)],
          gain: [set(0, 0), lin(0.05, 0.03), exp(0.001, 0.37)],
          stop: 0.42,
        });
      }),

    playMenuRuleSelectionSound: keepOnce(play, playMenuSparkleSound),

    // Sparkle is the default, also when no options are given.
    playXPOpenSound: ({ sparkle = true } = {}) => (sparkle ? playOpening() : playConfirmation()),

    playSecretHintSound: () =>
      play(({ layer }) => {
        [1318.51, 1760].forEach((f, n) => {
          // The overtone at 2.76 times the pitch is not a harmonic, so it sounds metallic; it gets
          // a quarter of the main tone's level.
          for (const [ratio, level] of [[1, 0.14] as const, [2.76, 0.035] as const]) {
            layer({
              at: 0.18 * n,
              source: 'sine',
              pitch: f * ratio,
              gain: [set(0, 0), lin(level, 0.008), exp(0.0001, 0.3)],
              stop: 0.32,
            });
          }
        });
      }),

    playSecretFoundSound: () =>
      play(({ layer }) => {
        // Each note is longer than the wait for the next, so the climb is joined without gaps. The
        // last one lasts until 1.02 s and rings into the chord that enters at 0.74 s.
        const climb = [
          { f: 659.25, at: 0, length: 0.25 },
          { f: 783.99, at: 0.12, length: 0.25 },
          { f: 880, at: 0.24, length: 0.25 },
          { f: 987.77, at: 0.36, length: 0.3 },
          { f: 1318.51, at: 0.52, length: 0.5 },
        ].map((note) => ({ ...note, level: 0.18 }));
        const chord = [659.25, 830.61, 987.77].map((f) => ({ f, at: 0.74, length: 1.2, level: 0.1 }));
        for (const { f, at, length, level } of [...climb, ...chord]) {
          // Dividing by the square of the harmonic keeps the octave at a quarter of the level:
          // 0.18 becomes 0.045.
          for (const [source, harmonic] of [['triangle', 1] as const, ['sine', 2] as const]) {
            layer({
              at,
              source,
              pitch: f * harmonic,
              gain: [set(0, 0), lin(level / harmonic ** 2, 0.014), exp(0.0001, length)],
              stop: length + 0.02,
            });
          }
        }
      }),

    playPotionEarnedSound: keepOnce(play, ({ layer, stage }) => {
      // The stage starts at its full level because each layer has its own soft attack. It only
      // pulls the whole run down.
      const into = stage({ gain: [set(0.86, 0), exp(0.001, 0.58)] });
      [659.25, 783.99, 987.77, 1318.51].forEach((f, k) => {
        const at = 0.055 * k;
        const last = k === 3;
        // The fourth note is held longer and played louder to close the run.
        const length = last ? 0.3 : 0.18;
        layer({
          at,
          source: 'triangle',
          pitch: [set(f, 0), exp(f * 1.018, length)],
          gain: [set(0.001, 0), lin(last ? 0.075 : 0.06, 0.009), exp(0.001, length)],
          stop: length + 0.02,
          into,
        });
        // A faint octave above each note adds brightness. It fades after 70 percent of the note's
        // length, so the triangle is left to ring alone.
        layer({
          at,
          source: 'square',
          pitch: f * 2,
          gain: [set(0.001, 0), lin(last ? 0.016 : 0.012, 0.006), exp(0.001, length * 0.7)],
          stop: length,
          into,
        });
      });
    }),

    playPotionUseSound: () =>
      play(({ layer, stage }) => {
        const into = stage({ gain: [set(0.95, 0), exp(0.001, 1.18)] });
        [392, 523.25, 783.99, 1046.5].forEach((f, i) => {
          layer({
            at: 0.055 * i,
            source: i % 2 === 0 ? 'sine' : 'triangle',
            pitch: [set(f, 0), exp(f * 1.18, 0.34)],
            gain: [set(0.001, 0), lin(0.13, 0.025), exp(0.001, 0.54)],
            stop: 0.58,
            into,
          });
        });
        // Here the envelope times count from the start of the cue, and `start` keeps the source
        // off until 0.84 s. Moving this final sweep means changing all these times together.
        layer({
          source: 'square',
          pitch: [set(1568, 0.86), exp(3136, 1.04)],
          gain: [set(0.001, 0.84), lin(0.18, 0.88), exp(0.001, 1.14)],
          start: 0.84,
          stop: 1.18,
          into,
        });
      }),
  };
}
