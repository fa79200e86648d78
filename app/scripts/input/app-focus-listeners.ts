/*
 * Brings page visibility, window focus, page show and hide, and the desktop shell's own reports
 * down to two messages: focus lost or focus gained. Nothing is remembered between events, so
 * turning away once can be reported several times, and the callbacks must bear repetition. A
 * change of fullscreen only asks for the audio to recover.
 */
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';

export interface AppFocusListenersDeps extends Pick<RuntimeEnvironment, 'document' | 'window'> {
  setFocused(focused: boolean): void;
  loseFocus(): void;
  gainFocus(): void;
  isAppAudioActive(): boolean;
  scheduleAudioRecovery(): void;
}

export interface AppFocusListeners {
  release(): void;
}

/** Tells the app when the player turns away from it and back, whoever notices first. */
export function createAppFocusListeners(deps: AppFocusListenersDeps): AppFocusListeners {
  const { document, window } = deps;

  function leave(): void {
    deps.setFocused(false);
    deps.loseFocus();
  }

  /** A page can be seen without having the focus. */
  function reappear(): void {
    deps.setFocused(document.hasFocus());
    if (deps.isAppAudioActive()) deps.gainFocus();
  }

  function focus(): void {
    deps.setFocused(true);
    deps.gainFocus();
  }

  // Unlike the window's own focus event, a native gain passes on `gainFocus` only while the app's
  // audio is active.
  function followNative(focused: boolean): void {
    if (!focused) {
      leave();
      return;
    }
    deps.setFocused(true);
    if (deps.isAppAudioActive()) deps.gainFocus();
  }

  const changeVisibility = (): void => (document.hidden ? leave() : reappear());

  function changeFullscreen(): void {
    if (!document.hidden) deps.scheduleAudioRecovery();
  }

  const listeners: readonly [EventTarget, string, () => void][] = [
    [document, 'visibilitychange', changeVisibility],
    [window, 'blur', leave],
    [window, 'focus', focus],
    [window, 'pagehide', leave],
    [window, 'pageshow', reappear],
    [document, 'fullscreenchange', changeFullscreen],
    [document, 'webkitfullscreenchange', changeFullscreen],
  ];
  // The release walks the same list, because a listener is only removed by the same function it
  // was added with.
  for (const [target, type, listener] of listeners) target.addEventListener(type, listener);
  // Without the desktop bridge there is nothing to subscribe to, and nothing to undo later.
  const unsubscribe = window.QuorravelDesktop?.onNativeWindowFocusChanged?.(followNative);

  return {
    release() {
      for (const [target, type, listener] of listeners) target.removeEventListener(type, listener);
      unsubscribe?.();
    },
  };
}
