import { isRecord } from '../../../rules/is-record';
import type {
  ClientMessage,
  QuickMessageMessage,
  RankUpdateMessage,
  ServiceMessage,
  StreamMessage,
} from '../../../rules/wire/socket';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import { withinTime } from '../../../runtime/time-limit';
import { isFiniteNumber, isSafeInteger, parseJson, textOf } from '../wire-values';
import { backoffMs } from './social-retry';
import { ANSWER_LIMIT_MS, openSocketLine, type SocketLine, type SocketLineDeps } from './socket-line';

const LONGEST_SOCKET_LIFE_MS = 480_000;
const UNAVAILABLE_RETRY_MS = 60_000;
const RETRY_JITTER_MS = 500;
/** In a match the first retries don't back off: the third would come after the player has forfeited. */
const PROMPT_RETRIES_IN_MATCH = 6;
const LOCAL_HOSTS = ['127.0.0.1', 'localhost'];

export interface SocialRealtimeOptions {
  environment: SocketLineDeps['environment'];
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
  // A late answer knows that it is late by its request.
  let ticketRequest: AbortController | null = null;
  /** Confirmed: all that is sent goes here. */
  let line: SocketLine | null = null;
  /** Opened, but not confirmed. Until it is, a line that works goes on working: a match may hang on it. */
  let successor: SocketLine | null = null;
  let attempts = 0;
  let retry: TimerHandle | null = null;
  let renewal: TimerHandle | null = null;

  const wanted = () => subject !== '' && options.active() && options.user()?.sub === subject;
  const connected = () => line?.isOpen() ?? false;

  function cancelRenewal(): void {
    environment.cancelTimeout(renewal);
    renewal = null;
  }

  function cancelRetry(): void {
    environment.cancelTimeout(retry);
    retry = null;
  }

  function tearDown(): void {
    cancelRenewal();
    ticketRequest?.abort();
    successor?.hangUp();
    line?.hangUp();
    ticketRequest = successor = line = null;
    options.onState?.(false);
  }

  function nextBackoffMs(): number {
    const hurries = !line && options.isInMatch?.();
    return backoffMs(attempts++ - (hurries ? PROMPT_RETRIES_IN_MATCH : 0));
  }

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
    if (!line) options.onState?.(false);
    scheduleRetry();
  }

  function loseLine(): void {
    line = null;
    attempts = 0;
    cancelRenewal();
    options.onState?.(false);
    // A successor that is on its way soon takes over.
    if (!successor && !ticketRequest) scheduleRetry();
  }

  function confirm(next: SocketLine, lifeMs: number): void {
    line?.hangUp();
    line = next;
    successor = null;
    attempts = 0;
    cancelRenewal();
    renewal = environment.startTimeout(() => {
      renewal = null;
      void connect();
    }, lifeMs);
    options.onState?.(true);
    options.onReady();
  }

  function dispatch(message: ServiceMessage): void {
    switch (message.type) {
      case 'pong':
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

  function open(address: string, lifeMs: number): void {
    const opened = openSocketLine({
      environment,
      address,
      onMessage(data) {
        const message = parseJson(data);
        if (!isServiceMessage(message)) return;
        if (message.type === 'pong') opened.answered();
        if (!wanted()) return;
        try {
          if (message.type === 'pong' && opened === successor) confirm(opened, lifeMs);
          dispatch(message);
        } catch {
          // Like a message that was lost: the next snapshot repairs it.
        }
      },
      onLost() {
        if (opened === line) return loseLine();
        successor = null;
        fail();
      },
    });
    successor = opened;
  }

  async function connect(): Promise<void> {
    if (!wanted() || successor || ticketRequest) return;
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
      if (isCurrent()) fail();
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
      if (force && !line) cancelRetry();
      if (retry === null && (!line || renewal === null)) void connect();
    },
    send: (message) => line?.write(message) ?? false,
    connected,
    stop: () => abandon(''),
  };
}
