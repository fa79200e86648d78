import { randomBytes } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { ServiceMessage, ServiceNotice } from '../../app/scripts/rules/wire/socket';
import { KIB } from '../http/api';
import type { LiveRank } from '../matches/rules/record';
import type { Services } from '../services';
import { type Connection, createConnections, type Delivery } from './connections';
import { createMailbox } from './mailbox';
import { joinPeers } from './peers';
import { type Fields, type RelayedMatch, routeMessage } from './routing';
import { createRunningMatches } from './running-matches';

const MAX_MESSAGE_BYTES = 256 * KIB;
/** Clients ping every 40 s; a hidden page's timers may run only once a minute. */
const SILENCE_MS = 150_000;
const FORGET_MS = 10_000;
/** Attacks and their results, and all that co-op partners say to each other. */
const LASTING_TYPES: readonly ServiceMessage['type'][] = ['match.event', 'bot.attack', 'bot.attack_result'];
const PONG = JSON.stringify({ type: 'pong' } satisfies ServiceMessage);

export interface RelayDeps {
  loadRunningMatches(): Promise<RelayedMatch[]>;
  /** Another process needs the ranks that came through this one. */
  saveRanks(challengeId: string): Promise<unknown>;
}

/** Passes the messages of running matches between sockets, and the service's notices to them. */
export interface Relay {
  accept(socket: WebSocket, sub: string): void;
  /** To every socket of these players, at whichever process. */
  notify(players: string[], notice: ServiceNotice): void;
  /** Tells all processes how a match stands. */
  announce(match: RelayedMatch): void;
  /** Tells this process alone, in case an announcement died with its sender. */
  track(match: RelayedMatch): void;
  ranksOf(challengeId: string): ReadonlyMap<string, LiveRank>;
  /** Has the other processes save the ranks that they hold. */
  gatherRanks(challengeId: string): void;
  /** Tells the other processes that this one has written down what its players sent. */
  reportSweep(): void;
  /** When the last of those other processes did so that haven't for so long. */
  lastLostProcess(patienceMs: number): number;
  close(): Promise<void>;
}

export async function createRelay(services: Services, deps: RelayDeps): Promise<Relay> {
  const { clock, log, every } = services;
  const processId = randomBytes(8).toString('hex');
  const connections = createConnections();
  const matches = createRunningMatches(clock);
  const mailbox = createMailbox(clock);
  let linked = true;

  async function loadMatches(): Promise<void> {
    for (const match of await deps.loadRunningMatches()) matches.track(match);
  }

  const peers = await joinPeers(services, {
    processId,
    localPlayers: connections.players,
    onDelivery: connections.deliver,
    reaches: connections.reaches,
    onReceived: mailbox.discard,
    onReachable(sub) {
      for (const text of mailbox.collect(sub)) post(sub, text);
    },
    onMatch: matches.track,
    onRanksWanted(challengeId) {
      if (matches.ranksOf(challengeId).size === 0) return;
      deps.saveRanks(challengeId).catch((error) => log.error(error, 'Ranks were not saved'));
    },
    // Nobody shall wait for a packet that was lost: clients notice a closed socket, and come back.
    onBroken() {
      linked = false;
      connections.dropAll();
    },
    onRestored() {
      linked = true;
      loadMatches().catch((error) => log.error(error, 'The running matches were not loaded'));
    },
  });
  await loadMatches().catch(async (error) => {
    await peers.close();
    throw error;
  });
  every(SILENCE_MS, async () => connections.dropSilent());
  every(FORGET_MS, async () => {
    matches.forgetEnded();
    mailbox.clearOld();
  });

  function deliver(delivery: Delivery): void {
    connections.deliver(delivery);
    peers.forward(delivery);
  }

  /** The process that should hold the player's socket may be dead, so the word is kept until it has arrived. */
  function post(sub: string, text: string): void {
    peers.forward({ players: [sub], text, letter: mailbox.keep(sub, text) });
  }

  function relay(connection: Connection, sent: Fields): void {
    const match = typeof sent.challengeId === 'string' && matches.get(sent.challengeId);
    if (!match) return;
    const route = routeMessage(match, connection, sent);
    if (!route) return;
    const { players, connectionId, message } = route;
    if (message.type === 'rank.update') matches.noteRank(match.id, message);
    const expendable = message.type === 'stream.message' && message.kind === 'board';
    const text = JSON.stringify(message);
    const isAway = (sub: string) => !connections.reaches(sub);
    if (LASTING_TYPES.includes(message.type) && players.every(isAway))
      for (const sub of players) post(sub, text);
    else deliver({ players, connectionId, text, expendable });
  }

  // A player without a socket soon forfeits, so whatever is wrong with a message, it is only dropped.
  function receive(connection: Connection, data: Buffer): void {
    connection.heard = true;
    if (data.length > MAX_MESSAGE_BYTES) return;
    const admitted = connections.admit(connection.sub);
    // Beyond the allowance only a ping is still worth reading.
    if (!admitted && data.length > KIB) return;
    try {
      const sent: Fields = JSON.parse(data.toString());
      const { sub, connectionId } = connection;
      if (sent.action === 'ping') connections.deliver({ players: [sub], connectionId, text: PONG });
      else if (admitted) relay(connection, sent);
    } catch {
      // Not JSON, not a record, or nested too deeply to be written again.
    }
  }

  return {
    accept(socket, sub) {
      if (!linked) return socket.terminate();
      const connection = {
        sub,
        socket,
        connectionId: `${processId}-${randomBytes(8).toString('hex')}`,
        heard: true,
      };
      if (connections.add(connection)) peers.tellAll({ kind: 'joined', sub });
      for (const text of mailbox.collect(sub)) socket.send(text);
      socket.on('message', (data: Buffer) => receive(connection, data));
      socket.on('close', () => {
        if (connections.remove(connection)) peers.tellAll({ kind: 'left', sub });
      });
    },
    notify: (players, notice) => deliver({ players, text: JSON.stringify(notice) }),
    announce(match) {
      matches.track(match);
      peers.tellAll({ kind: 'match', match });
    },
    track: matches.track,
    ranksOf: matches.ranksOf,
    gatherRanks: (challengeId) => peers.tellAll({ kind: 'ranks', challengeId }),
    reportSweep: () => peers.tellAll({ kind: 'swept' }),
    lastLostProcess: peers.lastLost,
    close: peers.close,
  };
}
