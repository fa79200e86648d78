import { isRecord } from '../../../rules/is-record';
import { isBotId } from '../../../rules/versus/versus-bots';
import type { StreamKind, StreamPacketMessage } from '../../../rules/wire/socket';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { StreamMatch } from '../stream-match';
import type { AttackPacket, VersusStreamBridge } from '../stream-types';
import { createPeerLink } from './peer-link';

export const SUBSCRIBE_RETRY_MS = 5000;
export const SUBSCRIBE_ATTEMPTS = 3;
/** Two heartbeats missed. */
export const STREAM_STALE_MS = 20_000;
/** A channel that keeps failing to open gets up to so many times as long. */
const MOST_PATIENCE = 8;

export interface BoardViewerDeps {
  environment: VersusStreamBridge['environment'];
  match: StreamMatch;
  targetId: string;
  watchId: string;
  /** How many viewings of this rival have failed in a row; each gives the next one more time. */
  failures: number;
  /** True when the packet was accepted. */
  onBoard(packet: unknown): boolean;
  onIntel(payload: unknown): void;
  onResult(payload: unknown): void;
  /** The rival's socket was renewed, and the channel with it. */
  onRenewed(): void;
}

/** One viewing of a rival who plays on another machine. */
export interface BoardViewer {
  readonly watchId: string;
  /** 0 once the channel has opened. */
  readonly failures: number;
  subscribe(): void;
  /** The timer of a hidden page may be late, so the frames ask too. */
  repeatSubscriptionIfDue(now: number): void;
  signal(message: StreamPacketMessage): void;
  /** Through the socket, once the watched side is known. */
  tell(kind: 'close' | 'resync'): void;
  /** Over the channel, else through the socket. */
  sendAttack(packet: AttackPacket): boolean;
  /** The channel has been silent for too long, or hasn't opened in time. */
  isStale(now: number): boolean;
  close(): void;
}

export function createBoardViewer(deps: BoardViewerDeps): BoardViewer {
  const { environment, match, targetId, watchId } = deps;
  /** The watched player's socket; empty until it has answered. */
  let connectionId = '';
  let { failures } = deps;
  let lastPacketAt = environment.performance.now();
  let lastSubscribeAt = 0;
  let subscribeAttempts = 0;
  let retry: TimerHandle | null = null;
  let isBroken = false;

  const send = (kind: StreamKind, payload: unknown, to = connectionId) =>
    to !== '' && match.send({ action: 'stream.send', watchId, connectionId: to, kind, payload });
  const maySubscribe = () => connectionId === '' && subscribeAttempts < SUBSCRIBE_ATTEMPTS;
  /** A bot's board comes from the host of the match. */
  const speaksForTarget = (from: string) =>
    from === targetId || (isBotId(targetId) && from === match.hostId());

  const link = createPeerLink({
    window: environment.window,
    signal: send,
    onOpen() {
      failures = 0;
      isBroken = false;
      link.send('resync');
    },
    onMessage: take,
    onUnusable() {
      isBroken = true;
    },
  });

  function take(kind: unknown, payload: unknown): void {
    if (kind === 'intel') deps.onIntel(payload);
    else if (kind === 'attack_result') deps.onResult(payload);
    else if (kind === 'board' && deps.onBoard(payload)) lastPacketAt = environment.performance.now();
  }

  function subscribe(): void {
    environment.cancelTimeout(retry);
    lastSubscribeAt = environment.performance.now();
    subscribeAttempts++;
    if (maySubscribe()) retry = environment.startTimeout(subscribe, SUBSCRIBE_RETRY_MS);
    match.send({ action: 'stream.subscribe', targetId, watchId });
  }

  /** A bot's board comes through the socket, and who is out may have left. */
  const opensChannel = () => !isBotId(targetId) && match.isAlive(targetId);
  const openingLimitMs = () =>
    opensChannel() ? STREAM_STALE_MS * Math.min(2 ** failures, MOST_PATIENCE) : Infinity;

  const silenceLimitMs = () => (match.isCoop() && !isBroken ? Infinity : STREAM_STALE_MS);

  return {
    watchId,
    get failures() {
      return failures;
    },
    subscribe,
    repeatSubscriptionIfDue(now) {
      if (maySubscribe() && now - lastSubscribeAt >= SUBSCRIBE_RETRY_MS) subscribe();
    },
    signal(message) {
      const { kind, payload } = message;
      if (message.watchId !== watchId || !speaksForTarget(message.from)) return;
      const isRenewed = kind === 'offer' && isRecord(payload) && payload.renewed === true;
      const isFollowed = connectionId === '' || message.connectionId === connectionId || isRenewed;
      // Bots run in one window of the host's, and stay there when its socket is renewed.
      if (!isFollowed && !isBotId(targetId)) {
        // The rival has a second window open; the first to answer is the one that is followed.
        if (kind === 'offer') send('close', null, message.connectionId);
        return;
      }
      connectionId = message.connectionId;
      environment.cancelTimeout(retry);
      if (kind === 'offer') link.acceptOffer(payload);
      else if (kind === 'candidate') link.addCandidate(payload);
      else if (kind === 'close') link.close();
      else take(kind, payload);
      if (isRenewed) deps.onRenewed();
    },
    tell: (kind) => void send(kind, null),
    sendAttack: (packet) =>
      link.send('attack', packet) ||
      (isBotId(targetId)
        ? send('attack', packet)
        : match.send({ action: 'match.event', targetId, kind: 'attack', payload: packet })),
    isStale: (now) => now - lastPacketAt >= (link.isOpen() ? silenceLimitMs() : openingLimitMs()),
    close() {
      environment.cancelTimeout(retry);
      link.close();
    },
  };
}
