/** What a game has under way: timers, frames, and listeners on what outlives it. */
export interface RuntimeLedger {
  /** Answers a version of `schedule` that notes what it schedules until that has run. */
  schedule<Args extends unknown[]>(
    kind: string,
    schedule: (callback: (...values: unknown[]) => void, ...args: Args) => number,
    repeats?: boolean,
  ): (callback: (...values: unknown[]) => void, ...args: Args) => number;
  cancel(kind: string, cancel: (handle: number) => void): (handle: number) => void;
  /** Notes the listeners of everything that inherits from `target`, or of it alone. */
  watchListeners(target: EventTarget): void;
  /** From now on, what is under way already doesn't count. */
  forget(): void;
  /** What is still under way, and who began it. */
  left(): string[];
}

interface Listening {
  target: EventTarget;
  type: string;
  listener: unknown;
  capture: boolean;
  place: string;
}

const isCapture = (options: unknown): boolean =>
  typeof options === 'object' && options
    ? Boolean((options as { capture?: unknown }).capture)
    : Boolean(options);

/** An element that leaves the page takes its listeners along, and so do requests and sounds. */
const outlivesGame = (target: EventTarget): boolean =>
  target instanceof Element
    ? target === target.ownerDocument.documentElement || target === target.ownerDocument.body
    : ![AbortSignal, XMLHttpRequest, AudioContext].some((kind) => target instanceof kind);

export function createRuntimeLedger(): RuntimeLedger {
  const scheduled = new Map<string, string>();
  let listening: Listening[] = [];

  /** The page's own functions on the way here, or nothing: whoever drives the page listens too. */
  const place = () =>
    [...(new Error().stack ?? '').matchAll(/at (?:async )?(.*?) ?\(?http.*\/build\/.*?(:\d+:\d+)/g)]
      .slice(0, 5)
      .map(([, name, position]) => name + position)
      .join(' < ');

  return {
    schedule: (kind, schedule, repeats = false) =>
      function noted(callback, ...args) {
        const handle = schedule(
          (...values) => {
            if (!repeats) scheduled.delete(`${kind} ${handle}`);
            callback(...values);
          },
          ...args,
        );
        scheduled.set(`${kind} ${handle}`, place());
        return handle;
      },
    cancel: (kind, cancel) => (handle) => {
      scheduled.delete(`${kind} ${handle}`);
      cancel(handle);
    },
    watchListeners(watched) {
      const { addEventListener, removeEventListener } = watched;
      const drop = (target: EventTarget, type: string, listener: unknown, capture: boolean) => {
        listening = listening.filter(
          (entry) =>
            entry.target !== target ||
            entry.type !== type ||
            entry.listener !== listener ||
            entry.capture !== capture,
        );
      };
      watched.addEventListener = function (this: EventTarget, type, listener, options) {
        const target = this ?? window;
        addEventListener.call(target, type, listener, options);
        if (!listener || !outlivesGame(target)) return;
        const capture = isCapture(options);
        drop(target, type, listener, capture);
        listening.push({ target, type, listener, capture, place: place() });
        const { once, signal } = (typeof options === 'object' && options) || {};
        const forget = () => drop(target, type, listener, capture);
        if (once) addEventListener.call(target, type, forget, { once, capture });
        if (signal) addEventListener.call(signal, 'abort', forget, { once: true });
      };
      watched.removeEventListener = function (this: EventTarget, type, listener, options) {
        const target = this ?? window;
        removeEventListener.call(target, type, listener, options);
        drop(target, type, listener, isCapture(options));
      };
    },
    forget() {
      scheduled.clear();
      listening = [];
    },
    left: () =>
      [
        ...[...scheduled].map(([name, begun]) => [name, begun]),
        ...listening.map(({ target, type, place: begun }) => [`${type} on ${target}`, begun]),
      ]
        .filter(([, begun]) => begun)
        .map((entry) => entry.join(', from ')),
  };
}
