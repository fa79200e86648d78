import { spawn } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { APP_NAME, APP_ORIGIN, APP_URL } from '../settings';
import { BLOCKING_ADDRESS, linkChromiumPage } from './chromium-page';
import { adoptChromiumWindow, type ChromiumWindow } from './chromium-window';
import { connectDevtoolsPipe } from './devtools-pipe';
import type { Shell, ShellAnswer, WindowOptions } from './shell';

export interface ChromiumShellOptions {
  executable: string;
  /** Where the browser keeps the page's stores. */
  dataFolder: string;
  width: number;
  height: number;
  background: string;
  /** Shows nothing, and opens a debugging port on loopback for whoever drives the run. */
  automated: boolean;
}

const QUIT_MS = 5000;
/** The name has changed between versions of Chromium. Without it, the local service waits behind a prompt. */
const LOOPBACK_PERMISSIONS = ['loopback-network', 'local-network-access'];

const switches = ({ dataFolder, width, height, automated }: ChromiumShellOptions) => [
  '--remote-debugging-pipe',
  `--user-data-dir=${dataFolder}`,
  // Any other first address would give a window with an address bar.
  `--app=${APP_URL}`,
  `--window-size=${width},${height}`,
  `--class=${APP_NAME}`,
  // Keeps the browser's own notices, about its switches for one, from standing above the game.
  '--test-type',
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-extensions',
  '--disable-features=Translate,OverscrollHistoryNavigation',
  '--password-store=basic',
  '--use-mock-keychain',
  '--autoplay-policy=no-user-gesture-required',
  // A match goes on while the window is covered or minimised.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  // A machine without a graphics driver still gets a board.
  '--enable-unsafe-swiftshader',
  // Chromium won't start its sandbox for root.
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
  ...(automated ? ['--headless', '--mute-audio', '--remote-debugging-port=0'] : []),
];

/** The machine's own Chromium in app mode, driven over its debugging pipe. It ends when this process does. */
export async function launchChromiumShell(options: ChromiumShellOptions): Promise<Shell> {
  const child = spawn(options.executable, switches(options), {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  });
  const ended = new Promise<void>((resolve) =>
    child.once('exit', () => resolve()).once('error', () => resolve()),
  );
  const browser = connectDevtoolsPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);

  const body = `<!doctype html><title>${APP_NAME}</title><body style="background:${options.background}">`;
  let answerRequest = async (_address: string): Promise<ShellAnswer> => ({
    status: 200,
    type: 'text/html',
    body,
  });
  let game: { window: ChromiumWindow; options: WindowOptions } | undefined;
  const refusedTargets = new Set<string>();

  const targetId = await new Promise<string>((resolve, reject) => {
    browser.on(
      'Target.targetCreated',
      ({ targetInfo }) => targetInfo.type === 'page' && resolve(targetInfo.targetId),
    );
    browser.tell('Target.setDiscoverTargets', { discover: true });
    ended.then(() => reject(new Error(`${options.executable} ended before it opened a window.`)));
  });
  const session = await browser.attach(targetId);

  async function answerOwnAddress(address: string, frameId: string): Promise<ShellAnswer> {
    if (!game || frameId !== targetId || !address.startsWith(BLOCKING_ADDRESS)) return answerRequest(address);
    const text = await game.window.answerBlocking(address.slice(BLOCKING_ADDRESS.length));
    return { status: 200, type: 'application/json', body: text };
  }

  browser.on('Fetch.requestPaused', async ({ requestId, frameId, request: { url } }) => {
    const isOwn = url.startsWith(APP_URL);
    if (refusedTargets.has(frameId) || (frameId === targetId && !isOwn)) {
      // An aborted navigation leaves the page as it is.
      browser.tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
      if (frameId === targetId) game?.options.onAddressRefused(url);
    } else if (isOwn) {
      const answer = await answerOwnAddress(url, frameId);
      browser.tell('Fetch.fulfillRequest', {
        requestId,
        responseCode: answer.status,
        responseHeaders: [{ name: 'content-type', value: answer.type }],
        body: Buffer.from(answer.body).toString('base64'),
      });
    } else {
      browser.tell('Fetch.continueRequest', { requestId });
    }
  });
  browser.on('Target.targetCreated', ({ targetInfo }) => {
    if (!game || targetInfo.type !== 'page' || targetInfo.openerId !== targetId) return;
    refusedTargets.add(targetInfo.targetId);
    browser.tell('Target.closeTarget', { targetId: targetInfo.targetId });
  });

  await Promise.allSettled(
    LOOPBACK_PERMISSIONS.map((name) =>
      browser.send('Browser.setPermission', { origin: APP_ORIGIN, permission: { name }, setting: 'granted' }),
    ),
  );
  await browser.send('Fetch.enable', {
    patterns: [{ urlPattern: `${APP_URL}*` }, { urlPattern: '*', resourceType: 'Document' }],
  });
  // The first try went to the network and failed. The window waits for the game on an empty page.
  await session.send('Page.navigate', { url: APP_URL });

  const closed = new Promise<void>((resolve) => {
    browser.on('Target.targetDestroyed', (gone) => gone.targetId === targetId && resolve());
    ended.then(resolve);
  });

  return {
    serve(answer) {
      answerRequest = answer;
    },
    async openWindow(windowOptions) {
      const window = await adoptChromiumWindow({ browser, session, targetId }, windowOptions);
      game = { window, options: windowOptions };
      closed.then(windowOptions.onClosed);
      return window;
    },
    async openHiddenWindow({ script, onRequest }) {
      const hidden = await browser.send<{ targetId: string }>('Target.createTarget', {
        url: 'about:blank',
        hidden: true,
        background: true,
      });
      const target = { browser, targetId: hidden.targetId, session: await browser.attach(hidden.targetId) };
      return linkChromiumPage({ ...target, origin: 'file://', scripts: [script], onRequest });
    },
    async quit() {
      browser.tell('Browser.close');
      const overdue = setTimeout(() => child.kill('SIGKILL'), QUIT_MS);
      await ended;
      clearTimeout(overdue);
    },
  };
}
