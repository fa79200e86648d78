/*
 * Keeps account of who watches which bot, and brings the bot's board to them. A bot's report is
 * numbered, stored as its latest, given to the bridge for the local page, and then encoded
 * separately for each remote viewer against what that viewer already holds. Watch messages add
 * viewers, and later signals from them ask for a full frame, attack the bot or end the watch.
 * Whenever the viewers or the locally observed bot change through these calls, the bot is told
 * whether it is still watched, which has to come after the change because the answer is worked out
 * from the current tables.
 */
import { isBotId } from '../../../rules/versus/versus-bots';
import type { StreamPacketMessage, StreamWatchMessage } from '../../../rules/wire/socket';
import { isAttackPacket } from '../../stream/attack-traffic';
import { encodeBoard } from '../../stream/board-codec';
import { type BoardStreamState, ENTITY } from '../../stream/board-frame';
import type { BotBoardReport } from '../runner-packets';
import { isLiving } from '../standings';
import type { AttackRoutes } from './attack-routes';
import type { BotRunners } from './bot-runners';
import type { HostedMatch } from './hosted-match';

/** A viewer who got nothing for so long gets a full frame. */
const FRAME_HEARTBEAT_MS = 10_000;

/** A player on another machine who watches a bot, through the socket. */
interface ViewerPeer {
  readonly watchId: string;
  readonly connectionId: string;
  readonly watcherId: string;
  readonly botId: string;
  /** The next frame must be a full one. */
  full: boolean;
  /** What the viewer holds. */
  state: BoardStreamState | null;
  /**
   * JSON of the intel that was last sent, so that unchanged intel isn't sent with every frame.
   */
  intelSignature: string;
  lastSentAt: number;
}

interface LatestFrame extends BotBoardReport {
  sequence: number;
}

/** Who watches which bot. Only a watched bot sends its board. */
export interface BotViewers {
  /** The bot that the local player watches; empty for none. */
  readonly observedBotId: string;
  observe(botId: string): boolean;
  /** Tells the bot whether anybody watches it. */
  syncObservation(botId: string): void;
  publish(botId: string, report: BotBoardReport): void;
  /** These two answer whether the message was about a bot. */
  admit(message: StreamWatchMessage): boolean;
  signal(message: StreamPacketMessage): boolean;
  /** Of one bot, or of all. */
  count(botId?: string): number;
  /** How many frames the bot has sent, and how many of them showed a link breaking. */
  frameCounts(botId: string): { frames: number; matchFrames: number };
  forget(botId: string): void;
  clear(): void;
}

export function createBotViewers(
  match: HostedMatch,
  runners: Pick<BotRunners, 'entries' | 'setObserved'>,
  routes: Pick<AttackRoutes, 'attack'>,
): BotViewers {
  const peers = new Map<string, ViewerPeer>();
  const latestFrames = new Map<string, LatestFrame>();
  const matchFrames = new Map<string, number>();
  let observedBotId = '';

  const peersOf = (botId: string) => [...peers.values()].filter((peer) => peer.botId === botId);

  function syncObservation(botId: string): void {
    // The local player and the remote viewers count alike: a bot stays observed until both are
    // gone. An id without a runner, such as the empty one, has no effect.
    runners.setObserved(botId, botId === observedBotId || peersOf(botId).length > 0);
  }

  const sendTo = ({ watchId, connectionId }: ViewerPeer, kind: 'board' | 'intel', payload: unknown) =>
    connectionId !== '' && match.send({ action: 'stream.send', watchId, connectionId, kind, payload });

  function show(peer: ViewerPeer, { frame, intel, sequence }: LatestFrame): void {
    // A report without intel keeps the old signature, so nothing is sent and the viewer keeps what
    // it has.
    const signature = intel ? JSON.stringify(intel) : peer.intelSignature;
    if (signature !== peer.intelSignature && sendTo(peer, 'intel', intel)) peer.intelSignature = signature;

    const now = match.now();
    // With a last delivery at 5,000 ms, a frame at 14,999 may still build on the held state, and
    // one at 15,000 is sent in full.
    const full = peer.full || now - peer.lastSentAt >= FRAME_HEARTBEAT_MS;
    const encoded = encodeBoard(frame, peer.state, sequence, full);
    // What the viewer holds is only moved on after a successful send. If it moved on regardless,
    // the next frame would build on a state that the viewer never got, and a requested full frame
    // would be lost.
    if (!encoded || !sendTo(peer, 'board', encoded.packet)) return;
    peer.state = encoded.state;
    peer.full = false;
    peer.lastSentAt = now;
  }

  function publish(botId: string, { frame, intel, rank }: BotBoardReport): void {
    // Counts the frame once, however many such sprites it shows.
    if (frame.entities.some((entity) => entity[ENTITY.sprite].startsWith('match:'))) {
      matchFrames.set(botId, (matchFrames.get(botId) ?? 0) + 1);
    }
    const latest = { frame, intel, rank, sequence: (latestFrames.get(botId)?.sequence ?? 0) + 1 };
    latestFrames.set(botId, latest);
    match.bridge.onFrame?.(botId, frame, intel, rank);
    for (const peer of peersOf(botId)) show(peer, latest);
  }

  return {
    get observedBotId() {
      return observedBotId;
    },
    syncObservation,
    publish,

    observe(botId) {
      const previous = observedBotId;
      // Asking for an id that has no runner ends the local watch and returns false.
      observedBotId = runners.entries.has(botId) ? botId : '';
      // The previous bot is asked about after the switch, and stays observed if a remote viewer
      // still has it.
      syncObservation(previous);
      syncObservation(observedBotId);
      return observedBotId !== '';
    },

    admit({ watchId, connectionId, watcherId, targetId: botId }) {
      if (!isBotId(botId) || !isLiving(match.challenge, botId)) return false;
      const replaced = peers.get(watchId);
      const fresh = { full: true, state: null, intelSignature: '', lastSentAt: 0 };
      peers.set(watchId, { watchId, connectionId, watcherId, botId, ...fresh });
      // The same watch id may now point at another bot, and the earlier one may have lost its last
      // viewer by that.
      if (replaced) syncObservation(replaced.botId);
      syncObservation(botId);
      const latest = latestFrames.get(botId);
      if (latest) publish(botId, latest);
      return true;
    },

    signal({ watchId, connectionId, kind, from, payload }) {
      const peer = peers.get(watchId);
      if (!peer) return false;
      // A signal from another connection than the one admitted is dropped, but still answered with
      // true, since the watch does belong to a bot.
      if (connectionId !== peer.connectionId) return true;
      if (kind === 'resync') peer.full = true;
      if (kind === 'attack' && isAttackPacket(payload))
        routes.attack(from || peer.watcherId, peer.botId, payload);
      if (kind === 'close') {
        peers.delete(watchId);
        syncObservation(peer.botId);
      }
      return true;
    },

    count: (botId) => (botId ? peersOf(botId).length : peers.size),
    frameCounts: (botId) => ({
      frames: latestFrames.get(botId)?.sequence ?? 0,
      matchFrames: matchFrames.get(botId) ?? 0,
    }),
    forget(botId) {
      latestFrames.delete(botId);
      for (const { watchId } of peersOf(botId)) peers.delete(watchId);
    },
    clear() {
      for (const table of [peers, latestFrames, matchFrames]) table.clear();
      observedBotId = '';
    },
  };
}
