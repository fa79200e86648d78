import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';

const LABEL = 'SUCCESS';
const TONES = ['success-high', 'success-mid', 'success-low', 'success-empty'] as const;
type Tone = (typeof TONES)[number];

export interface PauseSuccessBadgeDeps extends Pick<RuntimeEnvironment, 'fetch'> {
  document: Pick<Document, 'getElementById'>;
  /** Where the levels' statistics are asked for. */
  statsApi(): string;
  /** Empty for a level of which no statistics are kept. */
  levelKey(): string | null | undefined;
  /** The locale for numbers. */
  locale(): string;
  AbortSource: typeof AbortController;
  isOpen(): boolean;
}

/** How many of all players' tries at this level have won it. */
export interface PauseSuccessBadge {
  readonly label: string;
  /** Asks for the rate and shows it when it comes. */
  update(): Promise<void>;
  cancel(): void;
  release(): void;
}

const toneOf = (percent: number): Tone => {
  if (percent > 75) return 'success-high';
  return percent >= 25 ? 'success-mid' : 'success-low';
};

/** The rate in percent. Null for a level that nobody has played. */
function successRate(stats: { timesPlayed?: unknown; timesCompleted?: unknown } | null): number | null {
  const played = Number(stats?.timesPlayed) || 0;
  const completed = Number(stats?.timesCompleted) || 0;
  return played > 0 ? Math.min(100, Math.max(0, (completed / played) * 100)) : null;
}

export function createPauseSuccessBadge(deps: PauseSuccessBadgeDeps): PauseSuccessBadge {
  let requests = 0;
  let running: AbortController | null = null;

  function show(text: string, tone: Tone): void {
    const badge = deps.document.getElementById('pause-level-success');
    if (!badge) return;
    badge.textContent = `${LABEL} ${text}`;
    badge.classList.remove(...TONES);
    badge.classList.add(tone);
  }

  function showRate(percent: number | null): void {
    if (percent === null) show('--', 'success-empty');
    else {
      const digits = percent.toLocaleString(deps.locale(), { maximumFractionDigits: 0 });
      show(`${digits}%`, toneOf(percent));
    }
  }

  function cancel(): void {
    requests++;
    running?.abort();
    running = null;
  }

  async function update(): Promise<void> {
    cancel();
    if (!deps.document.getElementById('pause-level-success')) return;
    const key = deps.levelKey();
    if (!key) {
      showRate(null);
      return;
    }
    show('...', 'success-empty');
    const request = requests;
    const abort = new deps.AbortSource();
    running = abort;
    const isWanted = () => request === requests && deps.isOpen();
    try {
      const address = `${deps.statsApi()}?levelKey=${encodeURIComponent(key)}`;
      const response = await deps.fetch(address, { signal: abort.signal });
      const rate = successRate(await response.json());
      if (isWanted()) showRate(rate);
    } catch {
      if (isWanted()) showRate(null);
    } finally {
      if (running === abort) running = null;
    }
  }

  return { label: LABEL, update, cancel, release: cancel };
}
