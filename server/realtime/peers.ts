import type { Services } from '../services';
import type { Delivery } from './connections';
import { type NotifyLink, openNotifyLink } from './notify-link';
import type { RelayedMatch } from './routing';

const ROLL_CALL_MS = 60_000;
/** A process that missed three roll calls is gone. */
const FORGET_MS = 3 * ROLL_CALL_MS;

/** What the processes tell each other. */
type Packet =
  | { kind: 'hello' }
  /** What its players sent is written down. */
  | { kind: 'swept' }
  | { kind: 'players'; subs: string[] }
  | { kind: 'joined' | 'left'; sub: string }
  | { kind: 'delivery'; delivery: Delivery }
  | { kind: 'received'; sub: string; letter: number }
  | { kind: 'match'; match: RelayedMatch }
  | { kind: 'ranks'; challengeId: string };

export interface PeerDeps {
  processId: string;
  /** The players who have a socket at this process. */
  localPlayers(): string[];
  onDelivery(delivery: Delivery): void;
  /** A player who has a socket here takes what is delivered. */
  reaches(sub: string): boolean;
  /** Another process has handed the letter to its player. */
  onReceived(sub: string, letter: number): void;
  /** Another process holds a socket of the player's. */
  onReachable(sub: string): void;
  onMatch(match: RelayedMatch): void;
  onRanksWanted(challengeId: string): void;
  onBroken(): void;
  onRestored(): void;
}

/** The service's other processes, and whose sockets each of them holds. On SQLite there are none. */
export interface Peers {
  /** Hands the delivery to every other process that has a receiver. */
  forward(delivery: Delivery): void;
  tellAll(packet: Exclude<Packet, { kind: 'delivery' }>): void;
  /** When the last of those processes swept that haven't for so long; before all time while there are none. */
  lastLost(patienceMs: number): number;
  close(): Promise<void>;
}

export async function joinPeers(
  { database, settings, clock, log, every }: Services,
  deps: PeerDeps,
): Promise<Peers> {
  const peers = new Map<string, { subs: Set<string>; heardAt: number; sweptAt: number }>();
  let link: NotifyLink | undefined;
  const tell = (packet: Packet, toProcess?: string): void => link?.send(JSON.stringify(packet), toProcess);
  const listPlayers = (toProcess?: string): void =>
    tell({ kind: 'players', subs: deps.localPlayers() }, toProcess);

  function confirm({ players: [sub], letter }: Delivery, toProcess: string): void {
    if (letter !== undefined && deps.reaches(sub)) tell({ kind: 'received', sub, letter }, toProcess);
  }

  function take(packet: Packet, fromProcess: string): void {
    const now = clock();
    const peer = peers.get(fromProcess) ?? { subs: new Set<string>(), heardAt: now, sweptAt: now };
    peers.set(fromProcess, peer);
    peer.heardAt = now;
    switch (packet.kind) {
      case 'hello':
        peer.subs.clear();
        listPlayers(fromProcess);
        break;
      case 'swept':
        peer.sweptAt = now;
        break;
      case 'players':
        peer.subs = new Set(packet.subs);
        packet.subs.forEach(deps.onReachable);
        break;
      case 'joined':
        peer.subs.add(packet.sub);
        deps.onReachable(packet.sub);
        break;
      case 'left':
        peer.subs.delete(packet.sub);
        break;
      case 'delivery':
        deps.onDelivery(packet.delivery);
        confirm(packet.delivery, fromProcess);
        break;
      case 'received':
        deps.onReceived(packet.sub, packet.letter);
        break;
      case 'match':
        deps.onMatch(packet.match);
        break;
      case 'ranks':
        deps.onRanksWanted(packet.challengeId);
    }
  }

  if (database.kind === 'postgres') {
    link = await openNotifyLink(
      settings.database,
      deps.processId,
      {
        onText(text, fromProcess) {
          try {
            take(JSON.parse(text), fromProcess);
          } catch (error) {
            log.error(error, 'A packet of another process failed');
          }
        },
        onBroken: deps.onBroken,
        onRestored() {
          tell({ kind: 'hello' });
          deps.onRestored();
        },
      },
      log,
    );
    tell({ kind: 'hello' });
    every(ROLL_CALL_MS, async () => {
      listPlayers();
      for (const [processId, { heardAt }] of peers)
        if (clock() > heardAt + FORGET_MS) peers.delete(processId);
    });
  }

  return {
    forward(delivery) {
      const { connectionId, players } = delivery;
      for (const [processId, { subs }] of peers) {
        const receives = connectionId
          ? connectionId.startsWith(processId)
          : players.some((sub) => subs.has(sub));
        if (receives) tell({ kind: 'delivery', delivery }, processId);
      }
    },
    tellAll: (packet) => tell(packet),
    lastLost(patienceMs) {
      const lost = [...peers.values()].filter(({ sweptAt }) => clock() > sweptAt + patienceMs);
      return Math.max(...lost.map(({ sweptAt }) => sweptAt));
    },
    close: async () => link?.close(),
  };
}
