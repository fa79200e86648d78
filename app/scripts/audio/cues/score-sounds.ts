import type { CueAudioPorts } from '../audio-context';
import { createCuePlayer, exp, fraction, lin, lowPass, set } from './synth';

export interface ScoreSoundsDeps extends CueAudioPorts {
  performance: Pick<Performance, 'now'>;
}

/** The cues of matches and of the score. */
export interface ScoreSounds {
  /** The shown score rises; may be asked for in every frame. `progress` is the part counted so far. */
  playScoreCountUpTick(progress?: number): void;
  playScoreCountDownTick(progress?: number): void;
  playMatchSound(): void;
  /** One note for each step of a cascade, closed by a chord. */
  playComboSequenceSound(comboMultiplier: number): void;
  playLinkMultSound(multiplier: number): void;
}

/** The score rolls in every frame; its ticks, up and down together, keep at least this gap. */
const SCORE_COUNTER_TICK_GAP_MS = 110;

const COMBO_SCALE = [523.25, 659.25, 783.99, 880, 1046.5, 1174.66];
const COMBO_STEP_SECONDS = 0.145;

export function createScoreSounds(deps: ScoreSoundsDeps): ScoreSounds {
  const play = createCuePlayer(deps);
  let _lastScoreCounterSoundMs = -Infinity;
  /** On the audio clock. */
  let lastTickAt = -Infinity;

  /** One blip: its pitch bends by a factor within `glide` seconds and fades until `end`. */
  function playScoreTick(pitch: number, bend: number, glide: number, level: number, end: number): void {
    const nowMs = deps.performance.now();
    if (nowMs - _lastScoreCounterSoundMs < SCORE_COUNTER_TICK_GAP_MS) return;
    play(({ context, now, layer }) => {
      // The counter rolls on in a paused game; its ticks would all sound at once when the clock runs again.
      if (context.state !== 'running' && now === lastTickAt) return;
      lastTickAt = now;
      _lastScoreCounterSoundMs = nowMs;
      layer({
        source: 'sine',
        pitch: [set(pitch, 0), exp(pitch * bend, glide)],
        gain: [set(0.0001, 0), exp(level, 0.005), exp(0.0001, end)],
        stop: end + 0.002,
      });
    });
  }

  return {
    playScoreCountUpTick: (progress = 0) =>
      playScoreTick(590 + 18 * fraction(progress), 1.07, 0.022, 0.026, 0.038),
    playScoreCountDownTick: (progress = 0) =>
      playScoreTick(390 - 18 * fraction(progress), 0.82, 0.029, 0.027, 0.044),

    playMatchSound: () =>
      play(({ layer, stage }) => {
        const into = stage({ gain: [set(0.001, 0), exp(0.24, 0.02), exp(0.001, 0.46)] });
        [523.25, 659.25, 783.99, 1046.5].forEach((f, i) => {
          layer({
            at: 0.055 * i,
            source: i === 3 ? 'triangle' : 'sine',
            pitch: f,
            gain: [set(0.001, 0), exp(i === 3 ? 0.18 : 0.12, 0.015), exp(0.001, 0.24)],
            stop: 0.28,
            into,
          });
        });
        layer({
          source: 'triangle',
          pitch: [set(1567.98, 0.19), exp(2093, 0.36)],
          gain: [set(0.001, 0.18), exp(0.085, 0.21), exp(0.001, 0.42)],
          start: 0.18,
          stop: 0.44,
          into,
        });
      }),

    playComboSequenceSound(comboMultiplier) {
      const steps = Math.floor(Number(comboMultiplier) || 1);
      if (steps < 2) return;
      play(({ layer, stage }) => {
        const notes = steps === 2 ? 1 : steps;
        const pitchOf = (i: number) => COMBO_SCALE[i % COMBO_SCALE.length]!;
        const into = stage({ filters: [lowPass(4600, 0.55)], gain: 0.46 });
        for (let i = 0; i < notes; i += 1) {
          const last = i === notes - 1;
          for (const [source, f, level, length] of [
            ['sine', pitchOf(i), 0.16, last ? 0.62 : 0.38] as const,
            ['triangle', pitchOf(i) * 2, 0.035, last ? 0.48 : 0.3] as const,
          ]) {
            layer({
              at: COMBO_STEP_SECONDS * i,
              source,
              pitch: [set(f * 1.008, 0), exp(f, 0.065)],
              gain: [set(0.001, 0), exp(level, 0.014), exp(0.001, length)],
              stop: length + 0.03,
              into,
            });
          }
        }
        const root = pitchOf(notes - 1);
        [1, 1.25, 1.5].forEach((ratio, k) => {
          layer({
            at: COMBO_STEP_SECONDS * (notes - 1) + 0.075,
            source: 'sine',
            pitch: root * ratio,
            gain: [set(0.001, 0), exp(0.055 - 0.009 * k, 0.025), exp(0.001, 0.68)],
            stop: 0.72,
            into,
          });
        });
      }, 0.02);
    },

    playLinkMultSound: (multiplier) =>
      play(({ layer, stage }) => {
        const high = multiplier >= 3;
        const into = stage({ gain: [set(0.8, 0), lin(0.001, 0.65)] });
        const triad = high ? [440, 554.37, 659.25] : [392, 493.88, 587.33];
        triad.forEach((f, k) => {
          layer({
            at: 0.055 * k,
            source: 'sine',
            pitch: f,
            gain: [set(0.001, 0), lin((high ? 0.13 : 0.11) * (1 - 0.16 * k), 0.018), exp(0.001, 0.38)],
            stop: 0.4,
            into,
          });
        });
      }),
  };
}
