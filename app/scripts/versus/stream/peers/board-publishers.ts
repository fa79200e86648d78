/*
 * Sends the local board and intel to the rivals who watch, over one peer link for each watch.
 * `admit` registers a watcher and offers a channel, `signal` passes the watcher's socket messages
 * to it, and `publish` captures once and hands the result to the channels that can take it. The
 * sequence and the capture clock are shared, but each publisher remembers what its own watcher was
 * last sent, since the next packet builds on that. `relay` stops frames and intel until the
 * channel opens again.
 */
import type { StreamPacketMessage, StreamWatchMessage } from '../../../rules/wire/socket';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import { encodeBoard } from '../board-codec';
import type { BoardFrame, BoardStreamState } from '../board-frame';
import type { StreamMatch } from '../stream-match';
import type { StreamCaptures, VersusStreamBridge } from '../stream-types';
import { createPeerLink, type PeerLink } from './peer-link';

/** A still board is sent whole this often, so that a watcher can tell it from a broken channel. */
export const STREAM_HEARTBEAT_MS = 10_000;
const CAPTURE_SPACING_MS = 80;
const OPENING_LIMIT_MS = 2500;

interface Publisher {
  watchId: string;
  watcherId: string;
  /**
   * The watcher's socket, kept up to date by `signal`.
   */
  connectionId: string;
  link: PeerLink;
  fallback: TimerHandle;
  /** The next frame must be a full one. */
  full: boolean;
  /** The channel can't be used for frames. */
  relay: boolean;
  /**
   * Moves on only when the channel took the frame.
   */
  sent: BoardStreamState | null;
  intelSignature: string;
}

export interface BoardPublishersDeps {
  environment: VersusStreamBridge['environment'];
  match: StreamMatch;
  captures: StreamCaptures;
  onAttack(from: string, payload: unknown): void;
}

/** The watched side: the local board and intel, to each watcher over a channel of its own. */
export interface BoardPublishers {
  admit(watch: StreamWatchMessage): void;
  /** False when the message belongs to no watcher. */
  signal(message: StreamPacketMessage): boolean;
  publish(now: number, forced?: boolean): void;
  /** False when nobody watches. */
  publishFull(now: number): boolean;
  /** False when no channel to that player took it. */
  sendResult(watcherId: string, result: object): boolean;
  /** After a new socket: what a watcher answered to the old one is lost. */
  reconnect(): void;
  closeAll(): void;
}

export function createBoardPublishers({
  environment,
  match,
  captures,
  onAttack,
}: BoardPublishersDeps): BoardPublishers {
  const publishers = new Map<string, Publisher>();
  // Counts captured frames, not packets: all watchers get the same number for the same frame.
  let sequence = 0;
  // Makes the first capture due whatever the clock says.
  let capturedAt = Number.NEGATIVE_INFINITY;

  function drop(publisher: Publisher): void {
    publishers.delete(publisher.watchId);
    environment.cancelTimeout(publisher.fallback);
    publisher.link.close();
  }

  function startOver(publisher: Publisher): void {
    // A channel that is still shut is given up for now; a late `onOpen` takes it back into use.
    publisher.full = true;
    if (!publisher.link.isOpen()) publisher.relay = true;
  }

  function admit({ targetId, watchId, watcherId, connectionId }: StreamWatchMessage): void {
    if (targetId !== match.ownId() || !match.isRival(watcherId) || typeof watchId !== 'string') return;
    // A viewer repeats its subscription while it waits; starting again would throw away the
    // channel that is being opened.
    if (publishers.get(watchId)?.connectionId === connectionId) return;
    // One connection watches one board at a time.
    for (const other of publishers.values()) {
      if (other.watchId === watchId || other.connectionId === connectionId) drop(other);
    }

    const link = createPeerLink({
      window: environment.window,
      // Reads the publisher's connection at the time of sending, so signals follow a renewed
      // socket. The publisher is declared below, so the link must not signal before then; that is
      // why `offer` comes last.
      signal: (kind, payload) =>
        match.send({ action: 'stream.send', watchId, connectionId: publisher.connectionId, kind, payload }),
      onOpen() {
        environment.cancelTimeout(publisher.fallback);
        publisher.relay = false;
        publisher.full = true;
      },
      onMessage(kind, payload) {
        if (kind === 'resync') publisher.full = true;
        else if (kind === 'attack') onAttack(watcherId, payload);
      },
      onUnusable() {
        publisher.relay = true;
      },
    });
    // The empty signature differs from the JSON of any intel, so the first one is always sent.
    const publisher: Publisher = {
      watchId,
      watcherId,
      connectionId,
      link,
      fallback: environment.startTimeout(() => startOver(publisher), OPENING_LIMIT_MS),
      full: true,
      relay: false,
      sent: null,
      intelSignature: '',
    };
    publishers.set(watchId, publisher);
    link.offer();
  }

  function signal({ watchId, connectionId, from, kind, payload }: StreamPacketMessage): boolean {
    const publisher = publishers.get(watchId);
    // Knowing a watch id isn't enough; the message must come from the player who opened that
    // watch.
    if (!publisher || from !== publisher.watcherId) return false;
    publisher.connectionId = connectionId;
    if (kind === 'answer') publisher.link.acceptAnswer(payload);
    else if (kind === 'candidate') publisher.link.addCandidate(payload);
    else if (kind === 'attack') onAttack(from, payload);
    else if (kind === 'resync') startOver(publisher);
    else if (kind === 'close') drop(publisher);
    return true;
  }

  const isReachable = ({ relay, link }: Publisher) => !relay && link.isOpen();

  function deliver(publisher: Publisher, kind: 'board' | 'intel', payload: unknown): boolean {
    if (!isReachable(publisher)) return false;
    // One failed send blocks the channel, and only `onOpen` lifts that.
    publisher.relay = !publisher.link.send(kind, payload);
    return !publisher.relay;
  }

  function deliverFrame(publisher: Publisher, frame: BoardFrame): void {
    const { sent } = publisher;
    // Whole on request, for the first frame, or after a heartbeat: sent at 5000, a frame at 15000
    // is full.
    const full = publisher.full || !sent || frame.time - sent.time >= STREAM_HEARTBEAT_MS;
    const encoded = encodeBoard(frame, sent, sequence, full);
    // When nothing was encoded or taken, `sent` and `full` stay, so the next frame still covers
    // the difference. The old `sent.time` also lets a still board reach its heartbeat.
    if (!encoded || !deliver(publisher, 'board', encoded.packet)) return;
    publisher.sent = encoded.state;
    publisher.full = false;
  }

  function publish(now: number, forced = false): void {
    // Without watchers nothing is captured.
    if (publishers.size === 0 || (!forced && now - capturedAt < CAPTURE_SPACING_MS)) return;
    capturedAt = now;
    const frame = captures.frame?.(now);
    const intel = captures.intel?.();
    const intelSignature = intel ? JSON.stringify(intel) : '';
    if (frame) sequence++;

    for (const publisher of publishers.values()) {
      // The signature is stored only after delivery, so refused intel is tried again with the next
      // publish.
      if (intel && intelSignature !== publisher.intelSignature && deliver(publisher, 'intel', intel)) {
        publisher.intelSignature = intelSignature;
      }
      if (frame && isReachable(publisher)) deliverFrame(publisher, frame);
    }
  }

  return {
    admit,
    signal,
    publish,
    // True tells only that somebody watches, not that a frame was taken; where none was, `full`
    // stays set.
    publishFull(now) {
      for (const publisher of publishers.values()) publisher.full = true;
      publish(now, true);
      return publishers.size > 0;
    },
    // Stops at the first link that takes it, so a player who watches from two windows gets one
    // result.
    sendResult: (watcherId, result) =>
      [...publishers.values()].some(
        (publisher) => publisher.watcherId === watcherId && publisher.link.send('attack_result', result),
      ),
    reconnect() {
      for (const { link } of publishers.values()) if (!link.isOpen()) link.offer(true);
    },
    closeAll: () => publishers.forEach(drop),
  };
}
