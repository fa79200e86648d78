import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { AudioContextRuntime } from './audio-context';
import { createFocusRecoveryScheduler } from './focus-recovery';
import type { MusicEngine } from './music-engine';

/** What the game is doing, read afresh for every decision. */
export interface AppFocusState {
  versus: boolean;
  coop: boolean;
  adminBot: boolean;
  demo: boolean;
  running: boolean;
  paused: boolean;
  deathmatch: boolean;
  jackpotActive: boolean;
  jackpotPaused: boolean;
  levelCompleteWaitingForSpace: boolean;
  /** Where the open settings screen returns to: `pause` when it was opened from the pause menu. */
  settingsReturnTarget: string;
  /** The attract demo started in silence, and its music waits for the focus. */
  demoAudioPendingOnFocus: boolean;
}

export interface AppFocusSessionDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  document: Pick<Document, 'hidden' | 'hasFocus' | 'getElementById'>;
  music: Pick<MusicEngine, 'pause' | 'resume' | 'isPaused'>;
  audio: Pick<AudioContextRuntime, 'context' | 'resume'>;
  readState(): AppFocusState;
  /** Ends every held key, gesture and controller input. */
  releaseInput(): void;
  showPauseMenu(): void;
  isAudioActive(): boolean;
  openAudioContext(): AudioContext | null;
  playActiveLevelMusicTheme(): void;
  clearDemoAudioPending(): void;
  checkAndRefreshToken(): void;
  setAppWindowFocused(value: boolean): void;
}

export interface AppFocusSession {
  loseFocus(): void;
  gainFocus(): void;
  /** Whether the screen on show wants its music back. */
  shouldResumeMusic(): boolean;
  resumeDemoMusic(): boolean;
  restoreAudio(): boolean;
  /** Tries a few times more to bring the sound back. */
  scheduleAudioRecovery(): void;
  /** The player closes the pause menu, which brings the music back itself. */
  clearPausedFlag(): void;
  /** The player has turned to something else, and hasn't come back. */
  isAway(): boolean;
  release(): void;
}

const EDITOR_SCREENS = ['editor-open', 'worlds-open', 'level-open'];

/** Silences the app when it loses the focus, and brings back only what the screen on show wants. */
export function createAppFocusSession(deps: AppFocusSessionDeps): AppFocusSession {
  const { document, music, audio, readState } = deps;
  let audioPausedByFocusLoss = false;
  let away = false;

  const startScreen = () => document.getElementById('start-screen');
  const startScreenHas = (name: string) => startScreen()?.classList.contains(name) ?? false;
  const startScreenHidden = () => startScreen()?.style.display === 'none';
  const classicOwnsAudio = () => startScreenHas('classic-open');
  const pauseMenuShown = () =>
    document.getElementById('pause-overlay')?.classList.contains('active') ?? false;

  const recovery = createFocusRecoveryScheduler({
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
    isVisible: () => !document.hidden,
    hasFocus: () => document.hasFocus(),
    setFocused: deps.setAppWindowFocused,
    restore: restoreAudio,
    isContextRunning: () => (audio.context()?.state ?? 'running') === 'running',
    onRestored: clearPausedFlag,
  });

  /** The pause menu brings the music back itself when it closes, and its settings lead back to it. */
  function pauseHoldsMusic(state: AppFocusState): boolean {
    if (state.paused) return pauseMenuShown();
    return !state.running && state.settingsReturnTarget === 'pause';
  }

  function clearPausedFlag(): void {
    // A controller also closes the menu in a window without the focus, where the music still waits for that.
    audioPausedByFocusLoss = !deps.isAudioActive();
    away = false;
  }

  function shouldResumeMusic(): boolean {
    if (!deps.isAudioActive() || classicOwnsAudio()) return false;
    const state = readState();
    const playing = state.running && !state.paused;
    if (playing && (state.versus || state.coop || state.deathmatch)) return true;
    if (state.jackpotActive && !state.jackpotPaused && !state.paused) return true;
    if (state.running || state.paused || state.levelCompleteWaitingForSpace) return false;
    if (!startScreen() || startScreenHidden() || startScreenHas('splash')) return false;
    if (EDITOR_SCREENS.some(startScreenHas)) return false;
    return state.settingsReturnTarget !== 'pause';
  }

  function resumeDemoMusic(): boolean {
    const state = readState();
    if (!state.demo || !deps.isAudioActive() || classicOwnsAudio() || !startScreenHidden()) return false;
    deps.openAudioContext();
    if (state.demoAudioPendingOnFocus) deps.playActiveLevelMusicTheme();
    else music.resume();
    deps.clearDemoAudioPending();
    return true;
  }

  function restoreAudio(): boolean {
    if (!deps.isAudioActive() || classicOwnsAudio()) return false;
    const state = readState();
    if (pauseHoldsMusic(state)) return false;
    if (!audioPausedByFocusLoss && !shouldResumeMusic()) return false;
    if (state.deathmatch && state.running && !state.paused) {
      if (!deps.openAudioContext()) return false;
      deps.playActiveLevelMusicTheme();
    } else {
      // None yet, if the page opened while the player was away.
      deps.openAudioContext();
      music.resume();
    }
    audio.resume();
    return true;
  }

  return {
    loseFocus() {
      away = true;
      deps.releaseInput();
      if (audio.context() && !music.isPaused()) audioPausedByFocusLoss = true;
      recovery.cancel();
      // This also suspends the shared context. Nothing else here may ask for that: a second request could
      // complete after the resume of the next focus gain.
      music.pause();
      const { versus, coop, adminBot, demo, running } = readState();
      if (running && !versus && !coop && !adminBot && !demo) deps.showPauseMenu();
    },
    gainFocus() {
      away = false;
      if (!resumeDemoMusic()) restoreAudio();
      recovery.schedule();
      deps.checkAndRefreshToken();
    },
    shouldResumeMusic,
    resumeDemoMusic,
    restoreAudio,
    scheduleAudioRecovery: recovery.schedule,
    clearPausedFlag,
    isAway: () => away,
    release: recovery.cancel,
  };
}
