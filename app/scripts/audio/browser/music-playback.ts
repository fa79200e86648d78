/*
 * Plays a piece on the given music engine, after unlocking the audio and setting the output
 * volume. A track is simply started; for a fanfare a timer keeps asking whether sources are still
 * active and calls onEnd at the first look that finds none.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type { MusicEngine } from '../music-engine';
import { FANFARES } from './audio-catalogue';
import type { Playback, PlaybackEvents } from './playback';

export interface MusicPlaybackDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  music: MusicEngine;
  unlockAppAudio(): unknown;
  /** Takes a setting, 0 to 100. */
  setMusicOutputVolume(value: number): void;
}

/** A fanfare begins a moment after it is asked for. */
const FIRST_LOOK_MS = 650;
const LOOK_MS = 150;

/** A track goes on until it is stopped; a fanfare ends by itself. */
export function playMusic(
  key: string,
  volume: number,
  { music, startTimeout, cancelTimeout, ...deps }: MusicPlaybackDeps,
  events: PlaybackEvents,
): Playback {
  let timer: TimerHandle | null = null;
  const lookAgain = (delay: number): void => {
    // Each look arms the next one and replaces timer, so stop cancels whichever is pending. A
    // fanfare that falls silent at 700 ms is noticed at 800, on the second look.
    timer = startTimeout(() => (music.hasActiveSources() ? lookAgain(LOOK_MS) : events.onEnd()), delay);
  };

  deps.unlockAppAudio();
  deps.setMusicOutputVolume(volume);
  const fanfare = FANFARES.find((name) => name === key);
  if (fanfare) {
    music[fanfare]();
    lookAgain(FIRST_LOOK_MS);
  } else music.play(key);

  return {
    analyser: music.getAnalyser,
    position: () => music.getPlaybackInfo()?.position ?? null,
    duration: () => music.getPlaybackInfo()?.duration ?? null,
    setVolume: deps.setMusicOutputVolume,
    stop: () => cancelTimeout(timer),
  };
}
