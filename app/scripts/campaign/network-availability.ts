import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';

export interface NetworkAvailabilityDeps<Answer>
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'startTimeout' | 'cancelTimeout'> {
  /** Asks the backend; nothing when it can't be reached. */
  check(): Promise<Answer | null>;
  /** The backend answers again after it was unavailable. */
  onRecovered(answer: Answer): void;
  onChange(next: boolean, changed: boolean): void;
}

/** Whether online features can be offered. */
export interface NetworkAvailability {
  start(): void;
  isAvailable(): boolean;
  setAvailable(available: boolean): void;
  release(): void;
}

/** The first retry comes soon, the later ones ever more rarely. */
const FIRST_PROBE_MS = 5000;
const SLOWEST_PROBE_MS = 60000;

export function createNetworkAvailability<Answer>(
  deps: NetworkAvailabilityDeps<Answer>,
): NetworkAvailability {
  // The first request that fails tells otherwise, and with it everyone who listens.
  let available = true;
  let timer: number | null = null;
  let delay = FIRST_PROBE_MS;
  let probing = false;
  let started = false;

  function stopTimer(): void {
    if (timer !== null) deps.cancelTimeout(timer);
    timer = null;
  }

  function scheduleProbe(): void {
    if (!started || available || timer !== null || probing) return;
    timer = deps.startTimeout(() => {
      timer = null;
      void probe();
    }, delay);
    delay = Math.min(SLOWEST_PROBE_MS, delay * 2);
  }

  async function probe(): Promise<void> {
    if (!started || probing) return;
    const isDoubt = available;
    probing = true;
    const answer = await deps.check().catch(() => null);
    probing = false;
    if (!started) return;
    if (answer && !available) {
      deps.onRecovered(answer);
      setAvailable(true);
    }
    if (!answer && isDoubt) setAvailable(false);
    scheduleProbe();
  }

  function setAvailable(next: boolean): void {
    const changed = next !== available;
    available = next;
    if (next) {
      stopTimer();
      delay = FIRST_PROBE_MS;
    } else {
      scheduleProbe();
    }
    deps.onChange(next, changed);
  }

  function probeNow(): void {
    if (available) return;
    stopTimer();
    delay = FIRST_PROBE_MS;
    void probe();
  }

  const lose = () => setAvailable(false);
  /** A part of the game that can't be fetched may also be blocked or gone: the backend tells which it is. */
  const doubt = () => {
    if (available) void probe();
  };
  const probeWhenSeen = () => {
    if (!deps.document.hidden) probeNow();
  };

  return {
    start() {
      if (started) return;
      started = true;
      deps.window.addEventListener('online', probeNow);
      deps.window.addEventListener('offline', lose);
      deps.window.addEventListener('vite:preloadError', doubt);
      deps.document.addEventListener('visibilitychange', probeWhenSeen);
      scheduleProbe();
    },
    isAvailable: () => available,
    setAvailable: (next) => setAvailable(Boolean(next)),
    release() {
      started = false;
      stopTimer();
      deps.window.removeEventListener('online', probeNow);
      deps.window.removeEventListener('offline', lose);
      deps.window.removeEventListener('vite:preloadError', doubt);
      deps.document.removeEventListener('visibilitychange', probeWhenSeen);
    },
  };
}
