import type { MusicEngine } from '../audio/music-engine';
import type { WindowGlobals } from './window-globals';

/** Everything of the page that one runtime instance may touch. */
export interface RuntimeEnvironment {
  window: RuntimeWindow;
  document: Document;
  parent: Pick<Window, 'postMessage'>;
  location: Location;
  persistentStore: Storage;
  windowStore: Storage;
  navigator: Navigator;
  performance: Pick<Performance, 'now'>;
  crypto: Crypto;
  requestFrame(callback: (timeMs: number) => void): number;
  cancelFrame(handle: number): void;
  startTimeout(callback: () => void, delayMs?: number): TimerHandle;
  cancelTimeout(handle: TimerHandle | null | undefined): void;
  startInterval(callback: () => void, periodMs?: number): TimerHandle;
  cancelInterval(handle: TimerHandle | null | undefined): void;
  enqueueMicrotask(callback: () => void): void;
  /** Looks the window's own request function up at each call. */
  fetch: typeof fetch;
  /** The page's music, once the page has made it. */
  ZUZeziz?: MusicEngine;
}

export type TimerHandle = number;

/** The page's window with what this game publishes on it. */
export type RuntimeWindow = Window & typeof globalThis & Pick<RuntimeEnvironment, 'ZUZeziz'> & WindowGlobals;
