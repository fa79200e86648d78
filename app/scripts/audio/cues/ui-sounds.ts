import type { CueAudioPorts } from '../audio-context';
import { createRecordings, playRecording, type RecordingsDeps } from './recordings';
import { bandPass, createCuePlayer, exp, fadingNoise, keepOnce, noise, set } from './synth';

export interface UiSoundsDeps extends RecordingsDeps {
  getAudioCtx: CueAudioPorts['openAudioContext'];
  getFxGain: CueAudioPorts['getFxGain'];
  /** The chime that opens the experience card choice. */
  playConfirmChime(options: { sparkle: boolean }): void;
}

/** The sounds of the campaign map, and two that the whole interface shares. */
export interface UiSounds {
  /** Has the hurry-up call ready for when time runs out. */
  preloadCampaignHurryUpSound(): void;
  /** Completes once the call sounds or has failed; it never reports a failure. */
  playCampaignHurryUpSound(): Promise<void>;
  /** The final world shows itself on the map. Completes like the hurry-up call. */
  playCampaignInfernoRevealSound(): Promise<void>;
  playCampaignWorldUnlockSound(): void;
  playCampaignWorldSelectSound(): void;
  /** The tick of a selection that moves, all over the interface. */
  playCampaignPracticeAdvanceSound(): void;
  /** A menu choice is confirmed. */
  playMenuConfirmSound(): void;
}

const HURRY_UP_ADDRESS = 'assets/levels/campaign/hurry_up.mp3?v=hurry-up-22';
const HURRY_UP_LEVEL = 0.7;
const INFERNO_REVEAL_ADDRESS = 'assets/levels/campaign/inferno/inferno_reveal.mp3';

export function createUiSounds(deps: UiSoundsDeps): UiSounds {
  const { getAudioCtx, getFxGain, playConfirmChime } = deps;
  const play = createCuePlayer({ openAudioContext: getAudioCtx, getFxGain });
  const recordings = createRecordings(deps);

  const loadHurryUp = () => recordings.load(HURRY_UP_ADDRESS, 'Hurry Up audio', getAudioCtx);

  function requireBus(): GainNode {
    const bus = getFxGain();
    if (!bus) throw new Error('The effects bus is closed');
    return bus;
  }

  return {
    preloadCampaignHurryUpSound() {
      loadHurryUp().catch(() => {
        // The play itself asks again, and says so if that fails too.
      });
    },

    async playCampaignHurryUpSound() {
      try {
        const context = getAudioCtx();
        if (!context) throw new Error('No audio context');
        playRecording(context, await loadHurryUp(), requireBus(), HURRY_UP_LEVEL);
      } catch (error) {
        console.warn('Hurry Up audio unavailable', error);
      }
    },

    async playCampaignInfernoRevealSound() {
      try {
        const context = getAudioCtx();
        const reveal = await recordings.load(INFERNO_REVEAL_ADDRESS, 'Inferno reveal audio', () => context);
        if (!context) throw new Error('No audio context');
        playRecording(context, reveal, requireBus());
      } catch (error) {
        console.warn('Inferno reveal audio unavailable', error);
      }
    },

    playCampaignWorldUnlockSound: () =>
      play(({ layer }) => {
        [392, 523.25, 659.25, 783.99].forEach((f, k) => {
          layer({
            at: 0.12 * k,
            source: 'square',
            pitch: [set(f, 0), exp(f * 1.22, 0.08)],
            gain: [set(0.001, 0), exp(0.11, 0.01), exp(0.001, 0.11)],
            stop: 0.13,
          });
        });
        layer({
          at: 0.36,
          source: 'triangle',
          pitch: [set(880, 0), exp(1760, 0.26)],
          gain: [set(0.001, 0), exp(0.08, 0.03), exp(0.001, 0.34)],
          stop: 0.36,
        });
      }),

    playCampaignWorldSelectSound: () =>
      play(({ layer }) => {
        [523.25, 659.25, 783.99, 1046.5].forEach((f, k) => {
          layer({
            at: 0.065 * k,
            source: k % 2 === 0 ? 'triangle' : 'square',
            pitch: [set(f, 0), exp(f * 1.015, 0.055)],
            gain: [set(0.001, 0), exp(0.12, 0.012), exp(0.001, 0.12)],
            stop: 0.14,
          });
        });
        layer({
          at: 0.04,
          source: noise(0.18, fadingNoise),
          filters: [bandPass(2200, 5)],
          gain: [set(0.035, 0), exp(0.001, 0.16)],
          stop: 0.18,
        });
      }),

    playCampaignPracticeAdvanceSound: keepOnce(play, ({ layer, stage }) => {
      layer({
        source: 'sine',
        pitch: [set(560, 0), exp(740, 0.052), exp(700, 0.13)],
        stop: 0.15,
        into: stage({ gain: [set(0.001, 0), exp(0.038, 0.008), exp(0.001, 0.145)] }),
      });
      layer({
        at: 0.006,
        source: 'triangle',
        pitch: [set(1120, 0), exp(1480, 0.052)],
        gain: [set(0.001, 0), exp(0.009, 0.01), exp(0.001, 0.099)],
        stop: 0.114,
      });
    }),

    playMenuConfirmSound() {
      try {
        playConfirmChime({ sparkle: false });
      } catch {
        // A choice counts without its sound.
      }
    },
  };
}
