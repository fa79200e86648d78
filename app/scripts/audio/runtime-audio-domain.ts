/*
 * Puts a game's sounds together: one audio context runtime is made first, and every group of cues
 * is built on its two ports, so they share a context and an effects gain.
 */
import {
  type AudioContextRuntime,
  type AudioContextRuntimeDeps,
  type CueAudioPorts,
  createAudioContextRuntime,
} from './audio-context';
import { createGameEffects, type GameEffects } from './cues/game-effects';
import { createGameSounds, type GameSounds, type GameSoundsDeps } from './cues/game-sounds';
import { createGameplayUiSounds, type GameplayUiSounds } from './cues/gameplay-ui-sounds';
import { createJackpotSounds, type JackpotSounds } from './cues/jackpot-sounds';

/**
 * The ports are left out because they are made here from the runtime; the caller supplies only the
 * rest.
 */
export interface RuntimeAudioDomainDeps
  extends AudioContextRuntimeDeps,
    Omit<GameSoundsDeps, keyof CueAudioPorts> {}

/** All that a game sounds with: its context, and every cue under its own name. */
export interface RuntimeAudioDomain extends GameEffects, GameSounds, GameplayUiSounds {
  appAudio: AudioContextRuntime;
  /**
   * The same function as the runtime's `open`, which the cues are given too.
   */
  getAudioCtx(): AudioContext | null;
  jackpotSounds: JackpotSounds;
}

export function createRuntimeAudioDomain(deps: RuntimeAudioDomainDeps): RuntimeAudioDomain {
  const appAudio = createAudioContextRuntime(deps);
  const ports: CueAudioPorts = { openAudioContext: appAudio.open, getFxGain: appAudio.effectsGain };
  const { fetch, performance, messDurationMs, messSwapProgress } = deps;
  const gameEffects = createGameEffects(ports);
  const gameSounds = createGameSounds({ ...ports, fetch, performance, messDurationMs, messSwapProgress });
  // The groups are spread into one flat object, where a name found in two of them would go to the
  // later one.
  return {
    appAudio,
    getAudioCtx: ports.openAudioContext,
    jackpotSounds: createJackpotSounds(ports),
    ...gameEffects,
    ...gameSounds,
    ...createGameplayUiSounds(ports),
  };
}
