/*
 * Builds one function that layers two oscillators and a noise burst through the cue player. All
 * three begin together, and the longest, the sawtooth, stops after 1.1 seconds.
 */
import type { CueAudioPorts } from '../audio-context';
import { createCuePlayer, exp, lin, lowPass, noise, set } from './synth';

export interface SkullDeathSoundDeps {
  getAudioCtx: CueAudioPorts['openAudioContext'];
  getEffectsGain: CueAudioPorts['getFxGain'];
  /** Uniform in [0, 1). */
  random?: () => number;
}

/** The one death sound of the game: a thud, a long falling wail and a burst of noise. */
export function createSkullDeathSound({
  getAudioCtx,
  getEffectsGain,
  random = Math.random,
}: SkullDeathSoundDeps): () => void {
  const play = createCuePlayer({ openAudioContext: getAudioCtx, getFxGain: getEffectsGain });

  return function playSkullDeathSound() {
    play(({ layer }) => {
      layer({
        source: 'sine',
        pitch: [set(220, 0), exp(38, 0.28)],
        gain: [set(0.55, 0), exp(0.001, 0.32)],
        stop: 0.36,
      });
      // The gain rises linearly because an exponential ramp cannot leave 0; only from 0.2 on can
      // it fade exponentially.
      layer({
        source: 'sawtooth',
        pitch: [set(680, 0), exp(55, 1)],
        filters: [lowPass([set(1400, 0), exp(90, 1)])],
        gain: [set(0, 0), lin(0.2, 0.06), exp(0.001, 1.05)],
        stop: 1.1,
      });
      // The shape ignores the random sample it is offered and draws from the injected `random`,
      // stretched from [0, 1) to [-1, 1), so a caller can determine the noise.
      layer({
        source: noise(0.07, () => 2 * random() - 1),
        gain: [set(0.35, 0), exp(0.001, 0.07)],
        stop: 0.09,
      });
    });
  };
}
