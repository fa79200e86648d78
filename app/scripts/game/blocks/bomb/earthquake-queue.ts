export interface BombEarthquakeQueueDeps {
  /** Milliseconds. */
  now(): number;
  /** The later of the time and the end of every break effect. */
  explosionEnd(time: number): number;
  /** The later of the time and the end of every blast effect. */
  blastEnd(time: number): number;
  /** Whether an earthquake shakes or an effect still runs. */
  isBlocked(): boolean;
  trigger(resonanceSteps: number): void;
}

export interface PendingBombEarthquake {
  readonly readyAt: number;
  readonly resonanceSteps: number;
}

export interface BombEarthquakeSnapshot {
  remainingMs: number | null;
  resonanceSteps: number;
}

/** Holds one earthquake back until the explosions on screen are over. */
export interface BombEarthquakeQueue {
  queue(options?: { resonanceSteps?: number }): void;
  /** Answers whether the earthquake has started. */
  startIfReady(timestamp?: number): boolean;
  snapshot(): BombEarthquakeSnapshot;
  restore(remainingMs: number | null | undefined, resonanceSteps?: number): void;
  state(): PendingBombEarthquake | null;
  reset(): void;
}

const atLeastOne = (steps: unknown): number => Math.max(1, Math.trunc(Number(steps)) || 1);

export function createBombEarthquakeQueue(deps: BombEarthquakeQueueDeps): BombEarthquakeQueue {
  let pending: PendingBombEarthquake | null = null;
  return {
    queue({ resonanceSteps = 1 } = {}) {
      pending = {
        readyAt: deps.blastEnd(deps.explosionEnd(deps.now())),
        resonanceSteps: atLeastOne(resonanceSteps),
      };
    },
    startIfReady(timestamp = deps.now()) {
      if (!pending || deps.isBlocked() || timestamp < pending.readyAt) return false;
      const { resonanceSteps } = pending;
      // Off the queue first: the earthquake empties it, and may queue another.
      pending = null;
      deps.trigger(resonanceSteps);
      return true;
    },
    snapshot: () =>
      pending
        ? {
            remainingMs: Math.max(0, pending.readyAt - deps.now()),
            resonanceSteps: pending.resonanceSteps,
          }
        : { remainingMs: null, resonanceSteps: 1 },
    restore(remainingMs, resonanceSteps = 1) {
      pending =
        remainingMs === null || remainingMs === undefined
          ? null
          : {
              readyAt: deps.now() + Math.max(0, Number(remainingMs) || 0),
              resonanceSteps: atLeastOne(resonanceSteps),
            };
    },
    state: () => pending,
    reset() {
      pending = null;
    },
  };
}
