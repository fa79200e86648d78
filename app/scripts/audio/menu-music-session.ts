import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';
import type { MusicEngine } from './music-engine';

export interface MenuMusicSessionDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  document: Pick<Document, 'getElementById'>;
  /** True while the boot sequence still loads. */
  bootPreloadActive(): boolean;
  openAudioContext(): AudioContext | null;
  music: Pick<MusicEngine, 'stop' | 'play'>;
}

export interface MenuMusicSession {
  /** Stops whatever plays and starts the main theme from its first bar, where a main theme belongs. */
  play(): void;
  /** Drops a main theme that is about to start. */
  clear(): void;
  release(): void;
  /** True while a main theme is about to start. */
  hasTimer(): boolean;
}

/** Long enough for the music before to fade out. */
const THEME_DELAY_MS = 90;

const EDITOR_SCREENS = ['editor-open', 'worlds-open', 'level-open'];

export function createMenuMusicSession(deps: MenuMusicSessionDeps): MenuMusicSession {
  let timer: TimerHandle | null = null;

  function clear(): void {
    if (timer !== null) deps.cancelTimeout(timer);
    timer = null;
  }

  function editorShown(): boolean {
    const classes = deps.document.getElementById('start-screen')?.classList;
    return EDITOR_SCREENS.some((name) => classes?.contains(name));
  }

  return {
    play() {
      clear();
      if (deps.bootPreloadActive()) return;
      deps.openAudioContext();
      deps.music.stop();
      timer = deps.startTimeout(() => {
        timer = null;
        if (!deps.bootPreloadActive() && !editorShown()) deps.music.play('main');
      }, THEME_DELAY_MS);
    },
    clear,
    release: clear,
    hasTimer: () => timer !== null,
  };
}
