import { join } from 'node:path';
import type { Browser, BrowserContext } from 'playwright-core';
import { seededRandom } from '../app/scripts/rules/seeded-random';
import { localSub } from '../server/outside/local-identity';
import { setSwitch } from '../server/outside/switches';
import { type Service, type ServiceOptions, startService } from '../server/service';
import { createTestClient, type TestClient } from '../server/service.fixture';
import { readSettings, type Settings } from '../server/settings';
import { servePage } from '../tools/serve.ts';
import { makeTemporaryFolder } from '../tools/temporary-folder.ts';
import { copyTestPage } from '../tools/test-build.ts';
import { type GamePage, launchBrowser, openPage, openProfile, type WindowOptions } from './page.fixture';
import { enterMenu, SMALL_WINDOW } from './played-game.fixture';

/** The browser's flags for each way on which boards travel between two players. */
const TRANSPORT_FLAGS = {
  channel: ['--disable-features=WebRtcHideLocalIpsWithMdns', '--allow-loopback-in-peer-connection'],
  socket: [
    '--force-webrtc-ip-handling-policy=disable_non_proxied_udp',
    '--webrtc-ip-handling-policy=disable_non_proxied_udp',
  ],
};

export interface OnlineGameOptions {
  /** Fills the fresh database, which is empty otherwise. */
  prepare?: ServiceOptions['prepare'];
  /** With "socket" no data channel opens. */
  transport?: keyof typeof TRANSPORT_FLAGS;
  /** Shorter deadlines for matches. */
  timings?: ServiceOptions['timings'];
  settings?: Partial<Settings>;
}

export interface PlayerOptions {
  /** A small one when none is given. */
  window?: WindowOptions;
  /** What the page finds in its store at its first start. */
  stored?: Record<string, string>;
  /** What follows the address. */
  path?: string;
  /** Leaves the page as it loads, without waiting for the menu. */
  atTitle?: boolean;
  prepare?(context: BrowserContext): Promise<unknown>;
}

export interface PlayerPage extends GamePage {
  /** The player's id; empty for a guest. */
  sub: string;
}

/** A real service, the page that is built for it, and a browser. */
export interface OnlineGame {
  readonly address: string;
  readonly browser: Browser;
  /** Another one after each restart. */
  readonly service: Service;
  /** The menu in a browser profile of its own, signed in as that player. "Admin" is the administrator; null a guest. */
  open(name: string | null, options?: PlayerOptions): Promise<PlayerPage>;
  /** Calls the API as that player. */
  as(name: string): TestClient;
  /** Moves the service's clock ahead, so that nobody need wait for a deadline. */
  advance(ms: number): void;
  /** The service goes away and keeps its data; the page is still served. */
  stopService(): Promise<void>;
  restartService(): Promise<void>;
  closePages(): Promise<void>;
  close(): Promise<void>;
}

/** The account that the sign-in page makes for the same address. */
export function accountOf(name: string) {
  const email = `${name.toLowerCase().replaceAll(' ', '.')}@quorravel.local`;
  return { sub: localSub(email), name, email, picture: '' };
}

/** `built` is the folder of a test build. */
export async function startOnlineGame(built: string, options: OnlineGameOptions = {}): Promise<OnlineGame> {
  const { prepare, timings, transport = 'channel' } = options;
  const { folder, remove } = await makeTemporaryFolder();
  const pageFolder = join(folder, 'page');
  let isRunning = true;
  let aheadMs = 0;
  const clock = () => Date.now() + aheadMs;
  // Each match takes its pieces from here.
  const random = seededRandom(1);

  const web = await servePage(pageFolder, {
    answerWeb: async (request, response) => isRunning && service.answerWeb(request, response),
  });
  const { origin } = new URL(web.address);
  const settings = {
    ...readSettings({ QUORRAVEL_WEB_ORIGIN: origin }),
    port: 0,
    database: join(folder, 'service.sqlite'),
    ...options.settings,
  };
  let service: Service = await startService(settings, { clock, random, timings, prepare });
  await setSwitch(service.services.db, settings, 'country', 'ES');
  const port = Number(new URL(service.origin).port);
  await copyTestPage(built, pageFolder, { api: service.services.apiOrigin(), web: origin });
  const browser = await launchBrowser(TRANSPORT_FLAGS[transport]);

  const tokenOf = (name: string) => service.services.outside.localIdentity!.issueToken(accountOf(name));
  const as = (name: string) => createTestClient(service.origin, async () => `Bearer ${await tokenOf(name)}`);

  /** What a sign-in leaves behind, at the service and in the page's store. */
  async function signIn(name: string): Promise<Record<string, string>> {
    const account = accountOf(name);
    await as(name).put('/user/profile', account);
    return { qv_user: JSON.stringify(account), qv_token: await tokenOf(name) };
  }

  async function stopService(): Promise<void> {
    if (!isRunning) return;
    isRunning = false;
    await service.close();
  }

  return {
    address: web.address,
    browser,
    get service() {
      return service;
    },
    as,
    stopService,

    async open(name, { window = SMALL_WINDOW, stored, path = '', atTitle, prepare } = {}) {
      const entries = Object.entries({ ...(name ? await signIn(name) : {}), ...stored });
      const localStorage = entries.map(([name, value]) => ({ name, value }));
      const context = await openProfile(browser, {
        // Only a page that may listen is told the machine's addresses, which its data channels need.
        permissions: transport === 'channel' ? ['microphone'] : [],
        storageState: { cookies: [], origins: [{ origin, localStorage }] },
        ...window,
      });
      await prepare?.(context);
      const opened = await openPage(context, web.address + path);
      if (!atTitle) await enterMenu(opened.page);
      return { ...opened, sub: name ? accountOf(name).sub : '' };
    },
    advance(ms) {
      aheadMs += ms;
    },
    async restartService() {
      await stopService();
      service = await startService({ ...settings, port }, { clock, random, timings });
      isRunning = true;
    },
    async closePages() {
      await Promise.all(browser.contexts().map((context) => context.close()));
    },
    async close() {
      await browser.close();
      await Promise.all([stopService(), web.close()]);
      await remove();
    },
  };
}
