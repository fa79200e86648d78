/*
 * Joins the game to the session and the listeners that deal with losing and regaining focus. The
 * session gets a function that takes a snapshot of the game and one that lets go of all held
 * input. It is created first because the listeners take three of its functions as they are. Both
 * objects go back to the caller.
 */
import {
  type AppFocusSession,
  type AppFocusState,
  createAppFocusSession,
} from '../../../audio/app-focus-session';
import { type AppFocusListeners, createAppFocusListeners } from '../../../input/app-focus-listeners';
import type { GameplayHoldRuntime } from '../../../input/gameplay-hold-runtime';
import type { GameplayKeyActions } from '../../../input/gameplay-key-actions';
import type { MouseGameplaySession } from '../../../input/pointer/mouse-gameplay';
import type { GameplayControlPorts } from '../engine/gameplay-control-assembly';

export interface AppFocusWiringDeps {
  keyActions: Pick<GameplayKeyActions, 'resetDebugScoreHold'>;
  hold: Pick<GameplayHoldRuntime, 'stopMove' | 'stopFastDrop'>;
  mouse: Pick<MouseGameplaySession, 'stopFastDrop' | 'finishTouchGesture'>;
}

/** What the game does while the player looks elsewhere. */
export function wireAppFocus(
  api: GameplayControlPorts,
  { keyActions, hold, mouse }: AppFocusWiringDeps,
): { session: AppFocusSession; listeners: AppFocusListeners } {
  // The run mode object is kept and its fields are read later. It must be changed in place, as a
  // replacement would go unnoticed here.
  const { document, window, _runMode: runMode } = api;

  function readState(): AppFocusState {
    // Each call makes a new snapshot. Without a round both jackpot flags become false, and without
    // a settings screen the return target is 'menu'.
    const { round } = api._jackpotRuntimeState;
    return {
      versus: runMode.versus,
      coop: runMode.coop,
      adminBot: runMode.adminBot,
      demo: runMode.demo,
      running: runMode.running,
      paused: runMode.paused,
      deathmatch: api._isDeathmatchMode(),
      jackpotActive: Boolean(round?.active),
      jackpotPaused: Boolean(round?.paused),
      levelCompleteWaitingForSpace: api._levelCompletionState.waitingForSpace,
      settingsReturnTarget: api._settingsSlot.current?.screen.returnTarget ?? 'menu',
      demoAudioPendingOnFocus: runMode.demoAudioPendingOnFocus,
    };
  }

  /** Nothing keeps moving while nobody looks. */
  function releaseInput(): void {
    keyActions.resetDebugScoreHold();
    if (api._versusQuickMessageInput.source()) api._closeVersusQuickMessageWheel();
    // The source is read once and handed back, so the view is closed for the same source that
    // holds it open. With none open there is nothing to close.
    const itemsSource = api._versusOpponentUiSession.itemsViewSource();
    if (itemsSource) api._setVersusOpponentItemsView(itemsSource, false);
    api._clearPhysicalKeyboardGameplayHolds();
    api._gamepadGameplay.handleBrake(false);
    hold.stopMove();
    hold.stopFastDrop();
    // The mouse has a fast drop of its own, which stopping the one above does not end.
    mouse.stopFastDrop();
    mouse.finishTouchGesture();
  }

  const session = createAppFocusSession({
    document,
    music: api.ZUZeziz,
    audio: api._appAudio,
    readState,
    releaseInput,
    // These calls look their target up when they run. The music, the audio and the timers are read
    // at once and must exist by now.
    showPauseMenu: () => api.showPauseMenu(),
    isAudioActive: () => api.isAppAudioActive(),
    openAudioContext: () => api.getAudioCtx(),
    playActiveLevelMusicTheme: () => api.playActiveLevelMusicTheme(),
    clearDemoAudioPending() {
      // Written to the run mode itself, because the state that the session reads is a copy.
      runMode.demoAudioPendingOnFocus = false;
    },
    checkAndRefreshToken: () => api._checkAndRefreshToken(),
    setAppWindowFocused: (focused) => api.setAppWindowFocused(focused),
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
  });

  const listeners = createAppFocusListeners({
    document,
    window,
    setFocused: (focused) => api.setAppWindowFocused(focused),
    loseFocus: session.loseFocus,
    gainFocus: session.gainFocus,
    isAppAudioActive: () => api.isAppAudioActive(),
    scheduleAudioRecovery: session.scheduleAudioRecovery,
  });

  return { session, listeners };
}
