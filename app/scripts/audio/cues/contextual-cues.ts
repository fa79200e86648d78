import type { CueAudioPorts } from '../audio-context';
import { createCuePlayer, exp, lowPass, set } from './synth';

type ContextGetter = CueAudioPorts['openAudioContext'];
type BusGetter = CueAudioPorts['getFxGain'];

/** The tones under the words of a level's start: "ready" twice, then "go". */
export function playLevelIntroCue(
  getAudioCtx: ContextGetter,
  getFxGain: BusGetter,
  cue: 'ready' | 'go' = 'ready',
): void {
  const tones =
    cue === 'go'
      ? [
          { f: 720, at: 0, length: 0.12, level: 0.08 },
          { f: 960, at: 0.08, length: 0.18, level: 0.055 },
        ]
      : [{ f: 520, at: 0, length: 0.13, level: 0.07 }];
  const play = createCuePlayer({ openAudioContext: getAudioCtx, getFxGain });
  play(({ layer }) => {
    for (const { f, at, length, level } of tones) {
      layer({
        at,
        source: 'sine',
        pitch: [set(f, 0), exp(f * 0.985, length)],
        gain: [set(0.0001, 0), exp(level, 0.012), exp(0.0001, length)],
        stop: length + 0.02,
      });
    }
  });
}

/** The low tick of one typed character. Five pitches take turns, as in a voice; spaces are silent. */
export function playInfernoLetterTick(
  getAudioCtx: ContextGetter,
  getFxGain: BusGetter,
  letter: string,
  index = 0,
): void {
  if (/\s/.test(letter)) return;
  const play = createCuePlayer({ openAudioContext: getAudioCtx, getFxGain });
  play(({ context, layer }) => {
    // Ticks asked for on a stopped clock would all sound at once when it runs again.
    if (context.state !== 'running') return;
    const k = index % 5;
    layer({
      source: 'triangle',
      pitch: [set(96 + 7 * k, 0), exp(64 + 4 * k, 0.038)],
      filters: [lowPass(380)],
      gain: [set(0.0001, 0), exp(0.025, 0.004), exp(0.0001, 0.045)],
      stop: 0.05,
    });
  });
}
