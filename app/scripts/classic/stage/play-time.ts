const TICK_MS = 1000;
/** A tick that comes late, as after a sleep of the machine, isn't play. */
const LONGEST_TICK_SECONDS = 1.5;
const FLUSH_SECONDS = 5;

export interface PlayTimeDeps {
  window: Pick<Window, 'setInterval' | 'clearInterval'> & { performance?: Pick<Performance, 'now'> };
  signal: AbortSignal;
  isPlaying(): boolean;
  record(seconds: number): unknown;
}

/** Counts the time of play until the signal. What it returns hands over the whole seconds at once. */
export function startPlayTimeClock({ window, signal, isPlaying, record }: PlayTimeDeps): () => void {
  let lastTick: number | null = null;
  let counted = 0;

  function flush(): void {
    const seconds = Math.floor(counted);
    counted -= seconds;
    if (seconds > 0) record(seconds);
  }

  function tick(): void {
    const now = isPlaying() ? (window.performance ?? Date).now() : null;
    if (now !== null && lastTick !== null) {
      counted += Math.min(LONGEST_TICK_SECONDS, Math.max(0, (now - lastTick) / 1000));
    }
    lastTick = now;
    if (now === null || counted >= FLUSH_SECONDS) flush();
  }

  const timer = window.setInterval(tick, TICK_MS);
  signal.addEventListener('abort', () => window.clearInterval(timer));
  return flush;
}
