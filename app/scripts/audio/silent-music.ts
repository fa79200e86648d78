import type { MusicEngine } from './music-engine';

/** The music of a headless game: it takes every request and never sounds. */
export function createSilentMusic(): MusicEngine {
  const nothing = () => {};
  return {
    init: nothing,
    play: nothing,
    playForWorld: nothing,
    stop: nothing,
    pause: nothing,
    resume: nothing,
    victory: nothing,
    defeat: nothing,
    setVolume: nothing,
    setHurry: nothing,
    setAdaptiveIntensity: nothing,
    setOvertime: nothing,
    isPaused: () => true,
    getCurrentTrack: () => null,
    hasActiveSources: () => false,
    getAnalyser: () => null,
    getPlaybackInfo: () => null,
    listTracks: () => [],
  };
}
