/*
 * Collects failures from the window's error events and from direct calls, and posts them one at a
 * time to the endpoint. A failure passes the host check, the limit per minute and the check for
 * repeats before its cleaned payload enters a short queue. A single sending loop empties that
 * queue from the front, and one timer at most waits to try again. The queue, the timer and the
 * noted times live in memory, so a reload forgets them.
 */
import type { WindowGlobals } from '../runtime/window-globals';

/** Sends failures of the players' games to the makers. It never throws and never reports itself. */
export interface ErrorReporter {
  report(source: string, error: unknown, details?: ErrorDetails): void;
  /** Installs what tells each report of the player and the game; anything but a function removes it. */
  setContextProvider(provider: unknown): void;
}

export interface ErrorDetails {
  message?: string;
  location?: string;
}

export interface ErrorContext {
  userId?: string | null;
  mode?: string | null;
  world?: string | number | null;
  level?: string | number | null;
  playSeconds?: number | null;
  score?: number | null;
}

export interface ErrorReporterDeps {
  window: Window;
  endpoint: string;
  /** Host of the game's public address. Only pages from there, and the desktop game, send anything. */
  webHost: string;
}

/**
 * The payload is built when the failure happens, so a later retry still tells the time and game
 * state of that moment. `attempts` counts failed posts.
 */
interface QueuedReport {
  payload: object;
  attempts: number;
}

const MINUTE_MS = 60000;
const REPORTS_PER_MINUTE = 5;
const MAX_FINGERPRINTS = 50;
const MAX_QUEUED = 5;
const MAX_ATTEMPTS = 2;
const RETRY_MS = 30000;

/** A text as it may be sent: without sign-in tokens and address queries, cut to its limit. */
export function cleanText(value: unknown, limit: number): string {
  // The limit is applied last, so it counts the cleaned text. An address ends at a space or a
  // closing bracket, which keeps the bracket around a stack frame's address in place.
  return String(value ?? '')
    .replace(/\b(Bearer|SteamTicket|QuorravelSession)\s+\S+/gi, '$1 [redacted]')
    .replace(/https?:\/\/[^\s)]+/g, (address) => {
      try {
        // Origin and path leave out the query, the fragment and any user name or password in the
        // address.
        const { origin, pathname } = new URL(address);
        return origin + pathname;
      } catch {
        return address;
      }
    })
    .slice(0, limit);
}

const textOrNull = (value: unknown, limit: number) => cleanText(value, limit) || null;
/**
 * Takes finite numbers from zero up and floors them: 12.7 gives 12, while -1, NaN and the text "5"
 * give null.
 */
const countOrNull = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0 ? Math.floor(value) : null;

export function createErrorReporter({ window, endpoint, webHost }: ErrorReporterDeps): ErrorReporter {
  const page: Window & WindowGlobals = window;
  const fingerprints = new Map<string, number>();
  const queue: QueuedReport[] = [];
  // Times at which reports were admitted, whether or not they were delivered later.
  let sentAt: number[] = [];
  let contextProvider: (() => ErrorContext | null | undefined) | null = null;
  let sending = false;
  let retryTimer: number | null = null;

  function isProduction() {
    const { hostname, protocol } = page.location;
    // The host must match exactly; a subdomain of the public host doesn't count.
    return hostname === webHost || hostname === 'app.quorravel.invalid' || protocol === 'quorravel:';
  }

  function rememberedPlayer(): unknown {
    try {
      // With nothing stored, the text "null" is parsed and the result is undefined. Broken JSON
      // ends in the catch, so the report still goes out without a player.
      return JSON.parse(page.localStorage.getItem('qv_user') ?? 'null')?.sub;
    } catch {
      return null;
    }
  }

  function context(): ErrorContext {
    try {
      // A provider that throws or returns nothing costs the report its context, not its sending.
      return contextProvider?.() ?? {};
    } catch {
      return {};
    }
  }

  function contextFields() {
    const { userId, mode, world, level, playSeconds, score } = context();
    return {
      userId: textOrNull(userId, 128) ?? textOrNull(rememberedPlayer(), 128),
      mode: textOrNull(mode, 40),
      world: textOrNull(world, 128),
      level: textOrNull(level, 64),
      playSeconds: countOrNull(playSeconds),
      score: countOrNull(score),
    };
  }

  /** Whether a failure is worth sending now: neither a flood nor one that was just reported. */
  function admit(fingerprint: string, now: number) {
    // A fingerprint not seen yet counts as infinitely old and passes. A repeat passes once a full
    // minute has gone by since the last one admitted; repeats turned away don't extend that time.
    if (now - (fingerprints.get(fingerprint) ?? Number.NEGATIVE_INFINITY) < MINUTE_MS) return false;
    fingerprints.set(fingerprint, now);
    // Keeps the map from growing without end. The 51st entry empties it, itself included, and the
    // limit per minute still holds after that.
    if (fingerprints.size > MAX_FINGERPRINTS) fingerprints.clear();
    sentAt.push(now);
    return true;
  }

  function enqueue(source: string, error: unknown, details: ErrorDetails) {
    if (!isProduction()) return;
    const now = Date.now();
    sentAt = sentAt.filter((time) => now - time < MINUTE_MS);
    // Checked before `admit`, so a failure turned away here leaves no fingerprint and can be
    // reported as soon as there is room.
    if (sentAt.length >= REPORTS_PER_MINUTE) return;

    const failure = error as { message?: unknown; stack?: unknown } | null | undefined;
    // Anything may be thrown: an object's message is taken first, then the thrown value itself,
    // then the message from the details.
    const message = cleanText(failure?.message || error || details.message, 500);
    const stack = textOrNull(failure?.stack, 4000);
    const location = textOrNull(details.location, 300);
    // Where a stack opens with its message, the second line is the innermost frame, so equal
    // messages from two places count as two failures. Without such a line the location serves
    // instead.
    const firstFrame = stack?.split('\n')[1] ?? location ?? '';
    if (!admit(`${source}|${message}|${firstFrame}`, now)) return;

    queue.push({
      attempts: 0,
      payload: {
        eventType: 'client_error',
        source: cleanText(source, 60),
        occurredAt: new Date(now).toISOString(),
        version: textOrNull(page.QUORRAVEL_VERSION, 32),
        platform: page.QuorravelDesktop?.isQuorravelDesktop === true ? 'desktop' : 'web',
        message: message || 'Unknown error',
        stack,
        location,
        ...contextFields(),
      },
    });
    // Drops the oldest report, which may be the one being posted right now; `send` allows for
    // that.
    if (queue.length > MAX_QUEUED) queue.shift();
    void send();
  }

  /** The answer's status, or 0 when none came. */
  async function post(payload: object) {
    try {
      // `keepalive` lets the request outlive the page, and `omit` keeps cookies out of it.
      const answer = await page.fetch(endpoint, {
        method: 'POST',
        mode: 'cors',
        credentials: 'omit',
        keepalive: true,
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(payload),
      });
      return answer.status;
    } catch {
      return 0;
    }
  }

  async function send() {
    // One loop at a time, or the front report could be posted twice. The running loop looks at the
    // queue again after each delivery and so finds reports added meanwhile.
    if (sending) return;
    // This run does the work that the timer was waiting for.
    if (retryTimer !== null) page.clearTimeout(retryTimer);
    retryTimer = null;
    sending = true;
    while (queue.length > 0) {
      const report = queue[0]!;
      const status = await post(report.payload);
      const delivered = status >= 200 && status < 300;
      // A 4xx answer is final, as the same payload would be sent again. Everything else that isn't
      // a 2xx, including 0 for no answer, leads to a retry.
      const refused = status >= 400 && status < 500;
      // New reports may have pushed this one out of the queue meanwhile.
      if ((delivered || refused) && queue[0] === report) queue.shift();
      if (delivered) continue;
      if (!refused) scheduleRetry(report);
      break;
    }
    sending = false;
  }

  function scheduleRetry(report: QueuedReport) {
    if (queue.length === 0 || retryTimer !== null) return;
    report.attempts += 1;
    // The first failure makes `attempts` 1 and sets the timer; the second makes it 2 and drops the
    // report. The comparison makes sure that no other report is removed if this one has already
    // left the queue.
    if (report.attempts >= MAX_ATTEMPTS && queue[0] === report) {
      queue.shift();
      return;
    }
    retryTimer = page.setTimeout(() => {
      retryTimer = null;
      void send();
    }, RETRY_MS);
  }

  function report(source: string, error: unknown, details: ErrorDetails = {}) {
    try {
      // The parameter's default covers only undefined, so null needs its own fallback.
      enqueue(source, error, details ?? {});
    } catch {
      // A failure in here must not become one more failure.
    }
  }

  page.addEventListener('error', (event: ErrorEvent) => {
    // Pictures and scripts that don't load raise the same event, without a message.
    if (!event.message) return;
    // Leaves out an empty file name and zero positions; main.js, 1 and 2 give "main.js:1:2".
    const location = [event.filename, event.lineno, event.colno].filter(Boolean).join(':');
    report('uncaught_error', event.error ?? event.message, { message: event.message, location });
  });
  page.addEventListener('unhandledrejection', (event) => report('unhandled_rejection', event.reason));
  // Back online, waiting reports go out without sitting out the retry delay.
  page.addEventListener('online', () => void send());

  return Object.freeze({
    report,
    setContextProvider(provider: unknown) {
      contextProvider = typeof provider === 'function' ? (provider as typeof contextProvider) : null;
    },
  });
}
