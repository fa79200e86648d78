import type { CreateQuorravelRuntime } from '../../../app/page-runtime';
import { createSilentMusic } from '../../../audio/silent-music';
import { createPassingStore } from '../../../runtime/page-store';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { createMemoryWindow } from './memory-window';
import { createTrackedScheduler } from './tracked-scheduler';

export interface BotRunnerStatus {
  state: 'starting' | 'ready' | 'failed';
  /** Empty until a failure. */
  error: string;
}

/** One bot's game, seen from outside. */
export interface BotRunner {
  /** The bot has handled the packet when this returns. False once closed. */
  postMessage(packet: unknown): boolean;
  /** Leaves the game inert, to be dropped with its runner. */
  close(): void;
  status(): BotRunnerStatus;
}

export interface MemoryBotRunnerDeps {
  botId: string;
  /** Gets every packet of the bot at once. */
  emit(packet: unknown): void;
  hostWindow: RuntimeWindow;
  /** The page's whole markup. */
  markup: string;
  /** Tells the game that it is a bot. */
  address: URL;
  createRuntime: CreateQuorravelRuntime;
}

const VIEWPORT = {
  innerWidth: 1920,
  innerHeight: 1080,
  devicePixelRatio: 1,
  // A listener on the page's would keep the bot in memory for good.
  visualViewport: undefined,
};

/** An animation in a bot's document never ends, so its game must not begin one that it would wait for. */
const matchMedia = (page: RuntimeWindow, query: string) =>
  page.matchMedia(query.includes('prefers-reduced-motion: reduce') ? 'all' : query);

/** Never displayed: it runs no script and loads no picture. */
function createPrivateDocument(page: RuntimeWindow, markup: string): Document {
  const document = page.document.implementation.createHTMLDocument('');
  const parsed = new page.DOMParser().parseFromString(markup, 'text/html');
  document.documentElement.remove();
  document.appendChild(document.importNode(parsed.documentElement, true));
  // It has no address of its own to resolve those of the game's files against.
  document.head.prepend(Object.assign(document.createElement('base'), { href: page.document.baseURI }));
  return document;
}

const describeFailure = (error: unknown): string =>
  (error instanceof Error && error.stack) || String(error ?? '') || 'Unknown bot runtime failure';

/** Builds the whole game once more, over a page that exists only in memory. */
export function createCanonicalMemoryBotRunner(deps: MemoryBotRunnerDeps): BotRunner {
  const { hostWindow: page, address } = deps;
  const scheduler = createTrackedScheduler(page);
  const { close } = scheduler;
  const events = new page.EventTarget();
  let status: BotRunnerStatus = { state: 'starting', error: '' };

  const parent = Object.freeze({
    postMessage(packet: unknown) {
      if (!scheduler.closed) deps.emit(packet);
    },
  });

  function postMessage(data: unknown): boolean {
    if (scheduler.closed) return false;
    // A `MessageEvent` takes only a real window for its source.
    const message = Object.assign(new page.Event('message'), {
      data,
      origin: address.origin,
      source: parent,
    });
    return events.dispatchEvent(message);
  }

  const facilities = {
    document: createPrivateDocument(page, deps.markup),
    parent,
    // A bot reads its address, and never goes anywhere.
    location: address as unknown as Location,
    navigator: page.navigator,
    performance: page.performance,
    crypto: page.crypto,
    ZUZeziz: Object.freeze(createSilentMusic()),
  };
  const persistentStore = createPassingStore();
  const windowStore = createPassingStore();
  const window = createMemoryWindow(page, {
    ...facilities,
    ...VIEWPORT,
    top: parent,
    matchMedia: (query: string) => matchMedia(page, query),
    localStorage: persistentStore,
    sessionStorage: windowStore,
    QuorravelDesktop: undefined,
    addEventListener: events.addEventListener.bind(events),
    removeEventListener: events.removeEventListener.bind(events),
    dispatchEvent: events.dispatchEvent.bind(events),
    postMessage,
    setTimeout: scheduler.startTimeout,
    clearTimeout: scheduler.cancelTimeout,
    setInterval: scheduler.startInterval,
    clearInterval: scheduler.cancelInterval,
    requestAnimationFrame: scheduler.requestFrame,
    cancelAnimationFrame: scheduler.cancelFrame,
    queueMicrotask: scheduler.enqueueMicrotask,
    close,
  });

  deps
    .createRuntime({ ...facilities, ...scheduler, window, persistentStore, windowStore, dispose: close })
    .then(
      () => {
        status = { state: 'ready', error: '' };
      },
      (error) => {
        status = { state: 'failed', error: describeFailure(error) };
        console.error(`Canonical memory bot runtime failed for ${deps.botId}`, error);
      },
    );

  return Object.freeze({ postMessage, close, status: () => ({ ...status }) });
}
