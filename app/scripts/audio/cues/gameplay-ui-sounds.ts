/*
 * Turns oscillators into small tones that answer the player during a game: refusals, counts and
 * warnings. Each method gives its recipe to one shared player, and the layers carry their own
 * envelopes without a common stage. Nothing is remembered here between calls, so the rhythm of
 * ticks and pulses is up to the caller.
 */
import type { CueAudioPorts } from '../audio-context';
import { createCuePlayer, exp, lin, set } from './synth';

/** The short cues of the interface of a running game. */
export interface GameplayUiSounds {
  /** An inventory slot is empty or refuses. */
  playEmptySlotSound(): void;
  /** The chosen count of a card rose or fell. */
  playPracticeUpgradeChangeSound(added?: boolean): void;
  playPracticeUpgradeLimitSound(): void;
  playMissionCompleteSound(): void;
  /** One remaining second is counted into the score. */
  playBonusTick(): void;
  /** One empty row is counted into the score. */
  playRowBonusTick(): void;
  playEffectExpiryTick(): void;
  playDeathmatchLowHealthPulse(): void;
}

export function createGameplayUiSounds(ports: CueAudioPorts): GameplayUiSounds {
  const play = createCuePlayer(ports);

  return {
    playEmptySlotSound: () =>
      play(({ layer }) => {
        layer({
          source: 'square',
          pitch: [set(190, 0), lin(110, 0.18)],
          gain: [set(0.14, 0), exp(0.001, 0.24)],
          stop: 0.28,
        });
      }),

    playPracticeUpgradeChangeSound: (added) =>
      play(({ layer }) => {
        // A missing `added` counts as a fall.
        const notes = added ? [660, 880] : [520, 390];
        notes.forEach((f, k) => {
          const end = added ? 0.16 : 0.12;
          // Each note bends the same way as the pair: 660 rises to 676.5 Hz, 520 sinks to about
          // 489 Hz. The first note of a rise is the loudest, and the source stops 10 ms after its
          // fade.
          layer({
            at: 0.045 * k,
            source: k === 0 ? 'sine' : 'triangle',
            pitch: [set(f, 0), exp(f * (added ? 1.025 : 0.94), 0.08)],
            gain: [set(0.001, 0), exp(added && k === 0 ? 0.032 : 0.018, 0.008), exp(0.001, end)],
            stop: end + 0.01,
          });
        });
      }),

    playPracticeUpgradeLimitSound: () =>
      play(({ layer }) => {
        layer({
          source: 'sine',
          pitch: [set(330, 0), exp(255, 0.105)],
          gain: [set(0.001, 0), exp(0.025, 0.008), exp(0.001, 0.14)],
          stop: 0.15,
        });
      }),

    playMissionCompleteSound: () =>
      play(({ layer }) => {
        [523, 659, 784, 1047].forEach((f, k) => {
          // The start times are looked up by position, so a further note needs its own entry. The
          // last note waits 0.1 s instead of 0.08 s, which sets it apart as the goal of the run.
          layer({
            at: [0, 0.08, 0.16, 0.26][k],
            source: 'sine',
            pitch: f,
            gain: [set(0.16, 0), exp(0.001, 0.22)],
            stop: 0.25,
          });
        });
      }),

    playBonusTick: () =>
      play(({ layer }) => {
        layer({
          source: 'sine',
          pitch: [set(880, 0), exp(1200, 0.055)],
          gain: [set(0.15, 0), exp(0.001, 0.065)],
          stop: 0.07,
        });
      }),

    playRowBonusTick: () =>
      play(({ layer }) => {
        // Lower, louder and slightly longer than the tick for seconds, so that the two counts can
        // be told apart by ear.
        layer({
          source: 'sine',
          pitch: [set(660, 0), exp(990, 0.07)],
          gain: [set(0.22, 0), exp(0.001, 0.09)],
          stop: 0.1,
        });
      }),

    playEffectExpiryTick: () =>
      play(({ layer }) => {
        layer({
          source: 'sine',
          pitch: [set(620, 0), exp(560, 0.12)],
          gain: [set(0.001, 0), exp(0.025, 0.012), exp(0.001, 0.14)],
          stop: 0.15,
        });
      }),

    playDeathmatchLowHealthPulse: () =>
      play(({ layer }) => {
        // Two beats like a heart, the second softer. It enters at 0.19 s, just as the first has
        // faded, and the whole pulse is over after 0.4 s.
        [185, 210].forEach((f, k) => {
          layer({
            at: 0.19 * k,
            source: 'sine',
            pitch: [set(f, 0), exp(f * 0.82, 0.16)],
            gain: [set(0.0001, 0), lin(k === 0 ? 0.04 : 0.028, 0.025), exp(0.0001, 0.2)],
            stop: 0.21,
          });
        });
      }),
  };
}
