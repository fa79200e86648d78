/*
 * Builds the game's sound makers around one audio domain and lets a catalogue entry be played by
 * owner and key. createEffectSounds gives the domain music that does nothing and the caller's
 * volume, then shares its context and effects bus with the interface, skull and contextual cues.
 * play picks the owner's object and calls the method named by the key; release stops the reels
 * before it lets the domain's audio go.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { playInfernoLetterTick, playLevelIntroCue } from '../cues/contextual-cues';
import { createSkullDeathSound } from '../cues/skull-death-sound';
import { createUiSounds, type UiSounds } from '../cues/ui-sounds';
import { createRuntimeAudioDomain, type RuntimeAudioDomain } from '../runtime-audio-domain';
import type { AudioEntry } from './audio-catalogue';

export interface EffectSoundsDeps extends Pick<RuntimeEnvironment, 'window' | 'document' | 'fetch'> {
  loadSettings(): { musicVol: number; fxVol: number };
}

/** Every effect of the game on an audio context of its own, which is made by the first sound. */
export interface EffectSounds {
  runtime: RuntimeAudioDomain;
  ui: UiSounds;
  /** Answers what the cue answers: some settle later. */
  play(entry: AudioEntry): unknown;
  release(): void;
}

const SILENT_MUSIC = { init() {}, setVolume() {}, isPaused: () => false };

/** Takes the volume as a setting, 0 to 100. */
export function createEffectSounds(deps: EffectSoundsDeps, volume: number): EffectSounds {
  const runtime = createRuntimeAudioDomain({
    window: deps.window,
    document: deps.document,
    fetch: deps.fetch,
    performance: deps.window.performance,
    music: SILENT_MUSIC,
    // Spread first, so the given volume wins over the stored fxVol while the other settings stay.
    loadSettings: () => ({ ...deps.loadSettings(), fxVol: volume }),
    isBotRunnerMode: () => false,
    messDurationMs: 1000,
    messSwapProgress: 0,
  });
  const { getAudioCtx, appAudio } = runtime;
  const ui = createUiSounds({
    fetch: deps.fetch,
    getAudioCtx,
    getFxGain: appAudio.effectsGain,
    playConfirmChime: runtime.playXPOpenSound,
  });
  const playSkullDeath = createSkullDeathSound({ getAudioCtx, getEffectsGain: appAudio.effectsGain });

  function playContextual(key: string): void {
    // The tick ignores white space, so a visible letter is passed; index 0 takes the first of the
    // five pitches, starting at 96 Hz.
    if (key === 'inferno-letter') playInfernoLetterTick(getAudioCtx, appAudio.effectsGain, 'A', 0);
    else playLevelIntroCue(getAudioCtx, appAudio.effectsGain, key === 'go' ? 'go' : 'ready');
  }

  return {
    runtime,
    ui,
    play({ owner, key, args }) {
      if (owner === 'skull') return playSkullDeath();
      if (owner === 'contextual') return playContextual(key);
      const sounds = owner === 'ui' ? ui : owner === 'jackpot' ? runtime.jackpotSounds : runtime;
      const operations = sounds as unknown as Readonly<Record<string, (...values: unknown[]) => unknown>>;
      // The key has to name a method of the chosen object; an unknown one throws here. Calling
      // through the object keeps it as this.
      return operations[key]!(...args);
    },
    release() {
      runtime.jackpotSounds.stopAllReels(true);
      appAudio.release();
    },
  };
}
