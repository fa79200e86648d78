/*
 * Builds the game's sound and its choice of music, and turns both into ports. The cues come from
 * one audio domain, whose context also supplies the volume and focus setters. The music routing is
 * made by a separate call and works on the same music object. What changes during play, or comes
 * to `game` later than the sound, is looked up at the call.
 */
import type { AudioContextRuntime } from '../../audio/audio-context';
import type { JackpotSounds } from '../../audio/cues/jackpot-sounds';
import { createRuntimeMusicRouting, type RuntimeMusicRouting } from '../../audio/music-routing';
import { resolveLevelMusicTheme } from '../../audio/music-themes';
import { createRuntimeAudioDomain, type RuntimeAudioDomain } from '../../audio/runtime-audio-domain';
import type { GamePorts } from '../ports/game-ports';

/** Every cue of the game is a port of its own. */
export interface SoundPorts
  extends Omit<RuntimeAudioDomain, 'appAudio' | 'jackpotSounds' | 'playMissionCompleteSound'> {
  _appAudio: AudioContextRuntime;
  _jackpotSounds: JackpotSounds;
  _playMissionCompleteSound: RuntimeAudioDomain['playMissionCompleteSound'];
  isAppAudioActive: AudioContextRuntime['isActive'];
  setAppWindowFocused: AudioContextRuntime['setFocused'];
  setMusicOutputVolume: AudioContextRuntime['setMusicVolume'];
  setFxOutputVolume: AudioContextRuntime['setEffectsVolume'];
}

export function createSoundPorts(game: GamePorts): SoundPorts {
  // Three members are taken out because their ports have other names. The rest keep their own, so
  // a new cue of the audio domain becomes a port without a change here.
  const { appAudio, jackpotSounds, playMissionCompleteSound, ...cues } = createRuntimeAudioDomain({
    window: game.window,
    document: game.document,
    fetch: game.fetch,
    performance: game.performance,
    music: game.ZUZeziz,
    // Has to stay an arrow: `createSettingsPorts` needs the volume setters from here while it
    // builds, so `loadSettings` comes to `game` after the sound.
    loadSettings: () => game.loadSettings(),
    isBotRunnerMode: () => game._botRunnerMode,
    messDurationMs: game.VERSUS_MESS_DURATION_MS,
    messSwapProgress: game.VERSUS_MESS_SWAP_PROGRESS,
  });
  return {
    ...cues,
    _appAudio: appAudio,
    _jackpotSounds: jackpotSounds,
    _playMissionCompleteSound: playMissionCompleteSound,
    isAppAudioActive: appAudio.isActive,
    setAppWindowFocused: appAudio.setFocused,
    setMusicOutputVolume: appAudio.setMusicVolume,
    setFxOutputVolume: appAudio.setEffectsVolume,
  };
}

export interface MusicPorts {
  _runtimeMusicRouting: RuntimeMusicRouting;
  playActiveLevelMusicTheme(): void;
}

/** Which music belongs to the level or the menu. */
export function createMusicPorts(game: GamePorts): MusicPorts {
  const routing = createRuntimeMusicRouting({
    // Looked up when the routing asks, so a level chosen long after the wiring is the one whose
    // theme is found.
    activeLevelConfig: () => game._runProgress.activeLevelConfig,
    resolveLevelMusicTheme,
    music: game.ZUZeziz,
    menuMusic: () => game._menuMusicSession,
    endgamePreviewActive: () => game._adminEndgamePreview.active(),
  });
  return { _runtimeMusicRouting: routing, playActiveLevelMusicTheme: routing.playLevel };
}
