/*
 * Owns the one game window and gives the rest of the app operations that still work when it is
 * missing or destroyed. Calls to the window look it up at the moment of use, and its events go to
 * the page through push. Creating it runs in a fixed order: open, set the mode, load the page.
 */
import { messageOf } from './helpers';
import { APP_URL } from './settings';
import type { PageOptions, Sender, Shell, ShellWindow } from './shell/shell';

export const WINDOW_LOOK = { width: 1600, height: 1000, background: '#05020d' };
const SMALLEST = { minWidth: 1280, minHeight: 720 };
/** The system's browser, or a change of mode, takes the focus a moment after it was asked for. */
const REFOCUS_MS = 80;

export type Push =
  'fullscreen' | 'focus' | 'authCredential' | 'authCancelled' | 'gamepadPresence' | 'updateStatus';

export interface GameWindowDeps {
  development: boolean;
  startsFullscreen(): boolean;
  openExternal(address: string): Promise<unknown>;
  onClosed(): void;
}

/** The game's window. While there is none, its operations do nothing and answer false. */
export interface GameWindow {
  createMainWindow(shell: Shell, bridge: PageOptions): Promise<void>;
  exists(): boolean;
  isSender(sender: Sender): boolean;
  push(channel: Push, value?: unknown): void;
  whenLoaded(step: () => void): void;
  refocusGameWindow(): void;
  isFullscreen(): Promise<boolean>;
  /** Answers what the window reports after the change. */
  setFullscreen(fullscreen: boolean): Promise<boolean>;
}

export function createGameWindow(deps: GameWindowDeps): GameWindow {
  let mainWindow: ShellWindow | undefined;
  // A destroyed window counts as none, so callers have a single case to handle.
  const getMainTargetWindow = () => (mainWindow?.isDestroyed() ? undefined : mainWindow);
  const push: GameWindow['push'] = (channel, value) => getMainTargetWindow()?.push(channel, value);
  // The catch covers a window that fails to answer, the ?? one that isn't there; both give false.
  const isFullscreen = async () =>
    (await getMainTargetWindow()
      ?.isFullscreen()
      .catch(() => false)) ?? false;

  function refocusGameWindow(): void {
    // The window is looked up when the timer fires, as it may have closed by then. With unref, a
    // waiting timer doesn't keep the process alive.
    setTimeout(
      () =>
        getMainTargetWindow()
          ?.focus()
          .catch(() => {}),
      REFOCUS_MS,
    ).unref();
  }

  async function setFullscreen(fullscreen: boolean): Promise<boolean> {
    // If the change fails, the window is asked for its present mode, so the answer isn't simply
    // the mode that was wanted.
    const reported = await getMainTargetWindow()?.setFullscreen(fullscreen).catch(isFullscreen);
    refocusGameWindow();
    return reported ?? false;
  }

  // Takes the addresses the window refused. Only http and https go on to the system's browser;
  // other schemes, such as file:, are dropped without a message.
  function openInBrowser(address: string): void {
    // The game's own addresses mean nothing outside its window.
    if (!/^https?:\/\//i.test(address) || address.startsWith(APP_URL)) return;
    deps
      .openExternal(address)
      .catch((error) => console.warn('Could not open the browser:', messageOf(error)));
  }

  return {
    push,
    refocusGameWindow,
    isFullscreen,
    setFullscreen,
    exists: () => getMainTargetWindow() !== undefined,
    isSender: ({ page }) => page === getMainTargetWindow(),
    whenLoaded: (step) => getMainTargetWindow()?.whenLoaded(step),

    async createMainWindow(shell, bridge) {
      // The fields after `bridge` override its own of the same name. Events that come before this
      // assignment find no window in push and are dropped.
      mainWindow = await shell.openWindow({
        ...bridge,
        ...SMALLEST,
        developerKeys: deps.development,
        onFullscreenChanged: (fullscreen) => push('fullscreen', fullscreen),
        onFocusChanged: (focused) => push('focus', focused),
        onAddressRefused: openInBrowser,
        onClosed: deps.onClosed,
      });
      // Before loading, so that the page starts in the window's chosen mode.
      await setFullscreen(deps.startsFullscreen());
      await mainWindow.load(APP_URL);
    },
  };
}
