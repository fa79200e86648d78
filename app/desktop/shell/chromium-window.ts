/*
 * Joins a browser window and its page into one object. Bounds are read and set through the
 * browser's session, while resizes and page requests come through the page's. Two `shell:`
 * channels are handled here and other requests go on to the options. The last fullscreen and focus
 * values are kept, so that the callbacks hear of changes only.
 */
import { APP_ORIGIN } from '../settings';
import { type ChromiumPage, linkChromiumPage } from './chromium-page';
import type { DevtoolsPipe, DevtoolsSession } from './devtools-pipe';
import { pageScript, type ShellWindow, type WindowOptions } from './shell';
import { guardWindow } from './window-guard';

/** The window is looked at when its size has rested this long, so that a drag isn't fought. */
const RESIZE_REST_MS = 150;

interface Bounds {
  width: number;
  height: number;
  windowState: 'normal' | 'minimized' | 'maximized' | 'fullscreen';
}

export type ChromiumWindow = ChromiumPage & ShellWindow;

/** Makes the window that the browser opened at its start into the game's. */
export async function adoptChromiumWindow(
  { browser, session, targetId }: { browser: DevtoolsPipe; session: DevtoolsSession; targetId: string },
  options: WindowOptions,
): Promise<ChromiumWindow> {
  const { windowId } = await browser.send<{ windowId: number }>('Browser.getWindowForTarget', { targetId });
  const readBounds = async () =>
    (await browser.send<{ bounds: Bounds }>('Browser.getWindowBounds', { windowId })).bounds;
  const setBounds = (bounds: Partial<Bounds>) =>
    browser.send('Browser.setWindowBounds', { windowId, bounds });
  let fullscreen = false;
  // Undefined at first, so the first report counts as a change whether it is true or false.
  let focused: boolean | undefined;
  let resting: NodeJS.Timeout | undefined;

  // Asks the browser each time, since the state can change without `setFullscreen`. Reading it
  // also reports a change.
  async function isFullscreen(): Promise<boolean> {
    const now = (await readBounds()).windowState === 'fullscreen';
    if (now !== fullscreen) options.onFullscreenChanged(now);
    fullscreen = now;
    return now;
  }

  async function followResize(): Promise<void> {
    await isFullscreen();
    const { width, height, windowState } = await readBounds();
    const { minWidth, minHeight } = options;
    // Only a normal window is corrected, and only the side that is too short grows: with a minimum
    // of 800 by 600, 700 by 900 becomes 800 by 900.
    if (windowState !== 'normal' || (width >= minWidth && height >= minHeight)) return;
    await setBounds({ width: Math.max(width, minWidth), height: Math.max(height, minHeight) });
  }

  function followFocus(now: boolean): void {
    if (now !== focused) options.onFocusChanged(now);
    focused = now;
  }

  const page = await linkChromiumPage({
    browser,
    session,
    targetId,
    origin: APP_ORIGIN,
    scripts: [pageScript(guardWindow, { developerKeys: options.developerKeys }), options.script],
    onRequest(sender, channel, args) {
      if (channel === 'shell:focus') return followFocus(args[0] === true);
      if (channel === 'shell:open') return options.onAddressRefused(String(args[0]));
      return options.onRequest(sender, channel, args);
    },
  });

  session.on('Page.windowOpen', ({ url }) => options.onAddressRefused(url));
  session.on('Page.frameResized', () => {
    clearTimeout(resting);
    // Each resize restarts the wait. The timer doesn't keep the process alive, and a failure is
    // dropped because the window may be gone by then.
    resting = setTimeout(() => followResize().catch(() => {}), RESIZE_REST_MS).unref();
  });

  // The same object as the page, which is how a request's sender is recognised.
  return Object.assign(page, {
    isFullscreen,
    async setFullscreen(wanted: boolean) {
      const { windowState } = await readBounds();
      // Compared first, so that asking a maximised or minimised window to leave fullscreen doesn't
      // change it. A minimised window has to be restored before it can fill the screen.
      if (wanted !== (windowState === 'fullscreen')) {
        if (windowState === 'minimized') await setBounds({ windowState: 'normal' });
        await setBounds({ windowState: wanted ? 'fullscreen' : 'normal' });
      }
      // Reads the state back, so the caller gets what the browser reports rather than what was
      // asked for.
      return isFullscreen();
    },
    async focus() {
      if ((await readBounds()).windowState === 'minimized') await setBounds({ windowState: 'normal' });
      await session.send('Page.bringToFront');
    },
  });
}
