import type { WebSocket } from 'ws';
import { MIB } from '../http/api';
import type { Sender } from './routing';

const MESSAGES_A_SECOND = 100;
/** A line that stalled for some seconds delivers all that waited at once. */
const MESSAGE_BURST = 500;
const CONGESTED_BYTES = MIB;
/** Who lets this much pile up reads nothing at all. */
const HOPELESS_BYTES = 32 * MIB;

export interface Delivery {
  players: string[];
  /** Only this connection, provided it belongs to one of the players. */
  connectionId?: string;
  text: string;
  /** A board frame: the viewer asks for a new one when it misses some. */
  expendable?: boolean;
  /** A word to one player that must not be lost: its number in the sender's mailbox, until it has arrived. */
  letter?: number;
}

export interface Connection extends Sender {
  socket: WebSocket;
  /** Since the last look for dead sockets. */
  heard: boolean;
}

/** The open sockets of this process. A player may have several, and each gets every message. */
export interface Connections {
  /** True for the player's first. */
  add(connection: Connection): boolean;
  /** True for the player's last. */
  remove(connection: Connection): boolean;
  players(): string[];
  /** One of the player's sockets takes messages. */
  reaches(sub: string): boolean;
  /** Counts a message against the player's allowance; false when that is used up. */
  admit(sub: string): boolean;
  deliver(delivery: Delivery): void;
  dropSilent(): void;
  dropAll(): void;
}

export function createConnections(): Connections {
  const players = new Map<string, { connections: Set<Connection>; allowance: number; countedAt: number }>();
  const all = (): Connection[] => [...players.values()].flatMap(({ connections }) => [...connections]);

  return {
    add(connection) {
      const known = players.get(connection.sub);
      if (known) known.connections.add(connection);
      else
        players.set(connection.sub, {
          connections: new Set([connection]),
          allowance: MESSAGE_BURST,
          countedAt: 0,
        });
      return !known;
    },
    remove(connection) {
      const connections = players.get(connection.sub)?.connections;
      connections?.delete(connection);
      return connections?.size === 0 && players.delete(connection.sub);
    },
    players: () => [...players.keys()],
    reaches: (sub) =>
      [...(players.get(sub)?.connections ?? [])].some(({ socket }) => socket.readyState === socket.OPEN),
    admit(sub) {
      const player = players.get(sub);
      if (!player) return false;
      const now = performance.now();
      const earned = ((now - player.countedAt) * MESSAGES_A_SECOND) / 1000;
      player.allowance = Math.min(MESSAGE_BURST, player.allowance + earned);
      player.countedAt = now;
      if (player.allowance < 1) return false;
      player.allowance -= 1;
      return true;
    },
    deliver({ players: receivers, connectionId: only, text, expendable }) {
      for (const sub of receivers) {
        for (const { connectionId, socket } of players.get(sub)?.connections ?? []) {
          if (only !== undefined && only !== connectionId) continue;
          if (socket.bufferedAmount > HOPELESS_BYTES) socket.terminate();
          else if (!expendable || socket.bufferedAmount <= CONGESTED_BYTES) socket.send(text);
        }
      }
    },
    dropSilent() {
      for (const connection of all()) {
        if (!connection.heard) connection.socket.terminate();
        connection.heard = false;
      }
    },
    dropAll() {
      for (const { socket } of all()) socket.terminate();
    },
  };
}
