/*
 * Wraps the page's timers, frames and event listeners in a ledger of unfinished work, and builds
 * hidden environments in which a second game can run within the same page. Both kinds of ledger
 * sit on the browser functions held in `host`, but a bot's game gets a ledger of its own, so its
 * work is counted apart from the page's. The bot's window is a proxy that answers from its own
 * table first and falls back to the real page. Tests reach all this through `window.runtimeBench`,
 * set at the end.
 */
import { createSilentMusic } from '../app/scripts/audio/silent-music';
import { createPassingStore } from '../app/scripts/runtime/page-store';
import type { RuntimeEnvironmentOverrides } from '../app/scripts/runtime/runtime-environment';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';
import { createRuntimeLedger } from './runtime-ledger.fixture';

// Runs in the page before its own scripts, and keeps account of what they have under way.
const page = window as unknown as RuntimeWindow;
const ledger = createRuntimeLedger();

/**
 * Taken before the page's functions are replaced below. Otherwise a bot's timer would pass through
 * the page's ledger as well as its own. They are bound because the browser refuses these calls on
 * a foreign receiver.
 */
const host = {
  setTimeout: page.setTimeout.bind(page) as unknown as (callback: () => void, delayMs?: number) => number,
  clearTimeout: page.clearTimeout.bind(page),
  setInterval: page.setInterval.bind(page) as unknown as (callback: () => void, periodMs?: number) => number,
  clearInterval: page.clearInterval.bind(page),
  requestFrame: page.requestAnimationFrame.bind(page),
  cancelFrame: page.cancelAnimationFrame.bind(page),
};
Object.assign(page, {
  setTimeout: ledger.schedule('timeout', host.setTimeout),
  clearTimeout: ledger.cancel('timeout', host.clearTimeout),
  setInterval: ledger.schedule('interval', host.setInterval, true),
  clearInterval: ledger.cancel('interval', host.clearInterval),
  requestAnimationFrame: ledger.schedule('frame', host.requestFrame),
  cancelAnimationFrame: ledger.cancel('frame', host.cancelFrame),
});
ledger.watchListeners(EventTarget.prototype);
// What the page's first scripts listen to stays for as long as the page. The game comes after them.
document.addEventListener('readystatechange', () => ledger.forget(), { once: true });

/** What the host of bots lends to a bot's game: a page of its own that nobody sees. */
async function createBotEnvironment() {
  const botLedger = createRuntimeLedger();
  let leftAtEnd: string[] | null = null;

  // Fetched afresh, since the live document may already have been changed by scripts. Scripts in a
  // document made by DOMParser don't run.
  const markup = await (await fetch(location.pathname)).text();
  const privateDocument = new DOMParser().parseFromString(markup, 'text/html');
  // The first base element decides how relative addresses resolve, so this one goes in front of
  // any in the markup.
  const base = privateDocument.createElement('base');
  base.href = document.baseURI;
  privateDocument.head.prepend(base);
  // The host takes the markup with the menu in it.
  const startScreen = document.getElementById('start-screen');
  if (startScreen) {
    const copy = privateDocument.importNode(startScreen, true);
    privateDocument.getElementById('start-screen')?.replaceWith(copy);
  }

  // A detached URL in the role of `location`: the game can read its parts, and changing them
  // navigates nothing.
  const address = new URL(location.href);
  address.search = '?versusBotRunner=1';
  address.hash = '';
  const parent = { postMessage() {} };
  // Takes the listeners that the bot's game puts on its window, so they don't hear the real page's
  // events.
  const events = new EventTarget();
  for (const target of [events, privateDocument, privateDocument.documentElement, privateDocument.body]) {
    botLedger.watchListeners(target);
  }

  const environment = {
    document: privateDocument,
    parent: parent as unknown as Window,
    location: address as unknown as Location,
    persistentStore: createPassingStore(),
    windowStore: createPassingStore(),
    navigator,
    performance,
    crypto,
    ZUZeziz: createSilentMusic(),
    requestFrame: botLedger.schedule('frame', host.requestFrame),
    cancelFrame: botLedger.cancel('frame', host.cancelFrame),
    startTimeout: botLedger.schedule('timeout', host.setTimeout),
    cancelTimeout: botLedger.cancel('timeout', host.clearTimeout),
    startInterval: botLedger.schedule('interval', host.setInterval, true),
    cancelInterval: botLedger.cancel('interval', host.clearInterval),
    enqueueMicrotask: queueMicrotask.bind(page),
  } as unknown as RuntimeEnvironmentOverrides;

  const own: Record<string, unknown> = {
    ...environment,
    localStorage: environment.persistentStore,
    sessionStorage: environment.windowStore,
    top: parent,
    innerWidth: 1920,
    innerHeight: 1080,
    devicePixelRatio: 1,
    QuorravelDesktop: undefined,
    addEventListener: events.addEventListener.bind(events),
    removeEventListener: events.removeEventListener.bind(events),
    dispatchEvent: events.dispatchEvent.bind(events),
    fetch: page.fetch.bind(page),
  };
  // A key in `own` wins even when its value is undefined, so `QuorravelDesktop` stays hidden from
  // the bot. Other functions are bound to the page, except capitalised ones: binding a constructor
  // would lose its statics, such as `URL.createObjectURL`. Without a set trap, what the game
  // writes lands in `own`, not on the page.
  const botWindow = new Proxy(own, {
    has: () => true,
    get(_, name: string) {
      if (name in own) return own[name];
      const value = Reflect.get(page, name);
      return typeof value === 'function' && !/^[A-Z]/.test(name) ? value.bind(page) : value;
    },
  }) as unknown as RuntimeWindow;
  // Added once the proxy exists, so that `window.self.window` still leads back to the bot and not
  // to the page.
  for (const name of ['window', 'self', 'globalThis', 'frames']) own[name] = botWindow;

  return {
    window: botWindow,
    /** What the game still had under way when it said that it was done. */
    leftAtEnd: () => leftAtEnd,
    overrides: {
      ...environment,
      window: botWindow,
      // Takes the list at this very moment; until then `leftAtEnd()` answers null.
      dispose() {
        leftAtEnd = botLedger.left();
      },
    } satisfies RuntimeEnvironmentOverrides,
  };
}

const bench = { ledger, createBotEnvironment };
export type RuntimeBench = typeof bench;

Object.assign(window, { runtimeBench: bench });
