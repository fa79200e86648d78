import { isRecord } from '../../../rules/is-record';
import type {
  ClientMessage,
  QuickMessageMessage,
  RankUpdateMessage,
  ServiceMessage,
  StreamMessage,
} from '../../../rules/wire/socket';
import type {
  RuntimeEnvironment,
  RuntimeWindow,
  TimerHandle,
} from '../../../runtime/runtime-environment-types';
import { withinTime } from '../../../runtime/time-limit';
import { isFiniteNumber, isSafeInteger, parseJson, textOf } from '../wire-values';
import { backoffMs } from './social-retry';

/** For a ticket, for the socket to open, and for a pong. */
const ANSWER_LIMIT_MS = 15_000;
const HEARTBEAT_MS = 40_000;
const LONGEST_SOCKET_LIFE_MS = 480_000;
const UNAVAILABLE_RETRY_MS = 60_000;
const RETRY_JITTER_MS = 500;
/** In a match the first retries don't back off: the third would come after the player has forfeited. */
const PROMPT_RETRIES_IN_MATCH = 6;
const SOCKET_OPEN = 1;
const LOCAL_HOSTS = ['127.0.0.1', 'localhost'];

export interface SocialRealtimeOptions {
  environment: Pick<
    RuntimeEnvironment,
    'startTimeout' | 'cancelTimeout' | 'startInterval' | 'cancelInterval'
  > & {
    window: Pick<RuntimeWindow, 'WebSocket'>;
  };
  user(): { sub?: string } | null | undefined;
  /** Gives the parsed answer, and rejects on any failure. */
  request(path: string, options: { method: 'POST'; signal: AbortSignal }): Promise<unknown>;
  /** While false, no socket may exist. */
  active(): boolean;
  isInMatch?(): boolean;
  /** A social snapshot changed. */
  onChange(revision: number): void;
  /** A new socket was confirmed. */
  onReady(): void;
  onState?(connected: boolean): void;
  onRefresh?(): void;
  onChallengeChange?(): void;
  onPresenceChange?(playerId: string): void;
  onStream?(message: StreamMessage): void;
  onQuickMessage?(message: QuickMessageMessage): void;
  onRankUpdate?(message: RankUpdateMessage): void;
}

/** The signed-in player's one socket to the service. It renews itself and comes back after a failure. */
export interface SocialRealtime {
  /** Brings the connection in line with the account and the gate. With `force` it doesn't wait for a retry. */
  sync(force?: boolean): void;
  /** False when it wasn't sent; nothing is queued. */
  send(message: ClientMessage): boolean;
  /** The socket is open and has answered a ping. */
  connected(): boolean;
  stop(): void;
}

function socketAddress(url: unknown): string {
  const { protocol, hostname, href } = new URL(textOf(url));
  if (protocol === 'wss:' || (protocol === 'ws:' && LOCAL_HOSTS.includes(hostname))) return href;
  throw new Error('Invalid social socket endpoint');
}

const socketLifeMs = (renewAfterMs: unknown): number =>
  isFiniteNumber(renewAfterMs) && renewAfterMs > 0
    ? Math.min(renewAfterMs, LONGEST_SOCKET_LIFE_MS)
    : LONGEST_SOCKET_LIFE_MS;

/** The envelope is the service's word. What a rival put into it is checked by whoever takes it. */
const isServiceMessage = (value: unknown): value is ServiceMessage =>
  isRecord(value) && typeof value.type === 'string';

export function createSocialRealtime(options: SocialRealtimeOptions): SocialRealtime {
  const { environment } = options;
  let subject = '';
  // A late callback knows that it is late by the request or the socket that it belongs to.
  let ticketRequest: AbortController | null = null;
  let socket: WebSocket | null = null;
  /** The one before, heard until its successor is confirmed: nobody repeats what a rival sends meanwhile. */
  let retired: WebSocket | null = null;
  let confirmed = false;
  let attempts = 0;
  let retry: TimerHandle | null = null;
  let renewal: TimerHandle | null = null;
  let heartbeat: TimerHandle | null = null;
  let watchdog: TimerHandle | null = null;

  const wanted = () => subject !== '' && options.active() && options.user()?.sub === subject;
  const connected = () => confirmed && socket?.readyState === SOCKET_OPEN;

  function write(message: ClientMessage): boolean {
    if (socket?.readyState !== SOCKET_OPEN) return false;
    try {
      socket.send(JSON.stringify(message));
      return true;
    } catch {
      return false;
    }
  }

  function hangUp(line: WebSocket | null): void {
    if (!line) return;
    line.onopen = line.onmessage = line.onclose = line.onerror = null;
    line.close();
  }

  function letGo(): void {
    environment.cancelTimeout(renewal);
    environment.cancelTimeout(watchdog);
    environment.cancelInterval(heartbeat);
    ticketRequest?.abort();
    ticketRequest = socket = renewal = watchdog = heartbeat = null;
    confirmed = false;
    options.onState?.(false);
  }

  function tearDown(): void {
    hangUp(retired);
    hangUp(socket);
    retired = null;
    letGo();
  }

  function cancelRetry(): void {
    environment.cancelTimeout(retry);
    retry = null;
  }

  const nextBackoffMs = () => backoffMs(attempts++ - (options.isInMatch?.() ? PROMPT_RETRIES_IN_MATCH : 0));

  function scheduleRetry(fixedDelayMs?: number): void {
    if (!wanted()) return;
    cancelRetry();
    retry = environment.startTimeout(
      () => {
        retry = null;
        void connect();
      },
      fixedDelayMs ?? nextBackoffMs() + Math.random() * RETRY_JITTER_MS,
    );
  }

  function fail(): void {
    tearDown();
    scheduleRetry();
  }

  function armWatchdog(): void {
    environment.cancelTimeout(watchdog);
    watchdog = environment.startTimeout(fail, ANSWER_LIMIT_MS);
  }

  function ping(): void {
    if (write({ action: 'ping' })) armWatchdog();
    else fail();
  }

  function takePong(): void {
    environment.cancelTimeout(watchdog);
    if (confirmed) return;
    confirmed = true;
    attempts = 0;
    hangUp(retired);
    retired = null;
    options.onState?.(true);
    options.onReady();
  }

  function dispatch(message: ServiceMessage): void {
    switch (message.type) {
      case 'pong':
        takePong();
        break;
      case 'social.changed':
        if (isSafeInteger(message.revision)) options.onChange(message.revision);
        break;
      case 'social.refresh':
        options.onRefresh?.();
        break;
      case 'challenge.changed':
        options.onChallengeChange?.();
        break;
      case 'presence.changed':
        if (typeof message.playerId === 'string') options.onPresenceChange?.(message.playerId);
        break;
      case 'quick.message':
        options.onQuickMessage?.(message);
        break;
      case 'rank.update':
        options.onRankUpdate?.(message);
        break;
      case 'match.event':
      case 'attack.notice':
      case 'bot.attack':
      case 'bot.attack_result':
        options.onStream?.(message);
        break;
      default:
        if (message.type.startsWith('stream.')) options.onStream?.(message);
    }
  }

  function receive(line: WebSocket, data: unknown): void {
    const message = parseJson(data);
    try {
      // A pong only speaks for its own socket.
      if (isServiceMessage(message) && (line === socket || message.type !== 'pong')) dispatch(message);
    } catch {
      // Like a message that was lost: the next snapshot repairs it.
    }
  }

  function renew(): void {
    hangUp(retired);
    retired = socket;
    letGo();
    void connect();
  }

  function open(address: string, lifeMs: number): void {
    const opened = new environment.window.WebSocket(address);
    const whileCurrent =
      <Args extends unknown[]>(act: (...args: Args) => void) =>
      (...args: Args) => {
        if (socket === opened && wanted()) act(...args);
      };
    socket = opened;
    armWatchdog();
    opened.onopen = whileCurrent(() => {
      renewal = environment.startTimeout(renew, lifeMs);
      heartbeat = environment.startInterval(whileCurrent(ping), HEARTBEAT_MS);
      ping();
    });
    opened.onmessage = ({ data }) => {
      if ((opened === socket || opened === retired) && wanted()) receive(opened, data);
    };
    opened.onclose = opened.onerror = whileCurrent(fail);
  }

  async function connect(): Promise<void> {
    if (!wanted() || socket || ticketRequest) return;
    const request = new AbortController();
    const isCurrent = () => ticketRequest === request && wanted();
    ticketRequest = request;
    try {
      const ticket = await withinTime(environment, ANSWER_LIMIT_MS, (late) => {
        late.addEventListener('abort', () => request.abort(late.reason));
        return options.request('/social/realtime', { method: 'POST', signal: request.signal });
      });
      if (!isCurrent()) return;
      if (isRecord(ticket) && ticket.available === true)
        open(socketAddress(ticket.url), socketLifeMs(ticket.renewAfterMs));
      else scheduleRetry(UNAVAILABLE_RETRY_MS);
    } catch {
      if (!isCurrent()) return;
      options.onState?.(false);
      scheduleRetry();
    } finally {
      if (ticketRequest === request) ticketRequest = null;
    }
  }

  function abandon(nextSubject: string): void {
    subject = nextSubject;
    attempts = 0;
    cancelRetry();
    tearDown();
  }

  return {
    sync(force = false) {
      const current = options.user()?.sub ?? '';
      if (current !== subject || !options.active()) abandon(current);
      if (force && !socket) cancelRetry();
      if (retry === null) void connect();
    },
    send: (message) => connected() && write(message),
    connected,
    stop: () => abandon(''),
  };
}
