/*
 * Runs the bots of a match on the machine of its host, and connects them with the local player,
 * the service and the other machines. Match snapshots decide which runners exist; what the bots
 * send back is handed to the parts for attacks, boards, ranks and chatter, and messages from the
 * network take the same routes inward. All parts share one match object, whose challenge and ranks
 * are set here and emptied when hosting ends. Its challenge must be set before anything is sent,
 * because the socket messages take their match and round from it.
 */
import { isRecord } from '../../../rules/is-record';
import { isBotId } from '../../../rules/versus/versus-bots';
import type { Challenge } from '../../../rules/wire/challenge';
import type { StreamMessage } from '../../../rules/wire/socket';
import type { LobbyBotTransport } from '../../match/lobby-runtime/lobby-runtime-types';
import { isAttackPacket } from '../../stream/attack-traffic';
import type { ToldRank } from '../../stream/live-rank-session';
import { isFiniteNumber, textOf, wholeOf } from '../../stream/wire-values';
import { BOT_STATUS_INTERVAL_MS, type BotMessage, type RivalReport } from '../runner-packets';
import type { BotRunnerStatus } from '../runtime/memory-runner';
import { isLiving, livingPlayers, seedRank } from '../standings';
import { createAttackRoutes } from './attack-routes';
import { createBotRunners, type RunnerEntry } from './bot-runners';
import { createBotViewers } from './bot-viewers';
import { createHostChatter } from './host-chatter';
import { type BotHostTransportBridge, createHostedMatch } from './hosted-match';
import { createRankPublisher } from './rank-publisher';

export interface BotHostDiagnostics {
  authoritative: boolean;
  engine: 'canonical-memory-runtime';
  iframes: 0;
  browsingContexts: 0;
  detachedDocuments: number;
  observedBotId: string;
  /**
   * Runtime is null for an entry that has no port.
   */
  runners: Record<string, { ready: boolean; runtime: BotRunnerStatus | null }>;
  frames: Record<string, number>;
  matchFrames: Record<string, number>;
  remoteViewers: number;
}

/** Runs the bots of the match that the local player hosts, and stands between them and everybody else. */
export interface BotHostTransport extends LobbyBotTransport {
  /** Takes every snapshot of the match; true while bots run. */
  update(challenge: Challenge): boolean;
  /** True when the local player now watches a bot. */
  observe(botId: string): boolean;
  /** This bot is ready; without an id, any bot runs. */
  active(botId?: string): boolean;
  needsLocalState(now?: number): boolean;
  /** Of a player on another machine; true when a bot was told. */
  updateOpponentRank(playerId: string, rank: ToldRank): boolean;
  runnerCount(): number;
  /** Players on other machines who watch this bot, or any. */
  viewerCount(botId?: string): number;
  diagnostics(): BotHostDiagnostics;
}

export function createBotHostTransport(bridge: BotHostTransportBridge): BotHostTransport {
  const match = createHostedMatch(bridge);
  // The handler uses parts that are only created further down. That works because no runner exists
  // before the first update, by which time they are all there.
  const runners = createBotRunners(match, receive);
  const chatter = createHostChatter(match);
  const routes = createAttackRoutes(match, runners, chatter);
  const viewers = createBotViewers(match, runners, routes);
  const rankPublisher = createRankPublisher(match);
  let localStateAt = -Infinity;

  const isHostOf = (challenge: Challenge | null) =>
    match.ownId() !== '' && challenge?.host.id === match.ownId();
  const authoritative = () => isHostOf(match.challenge);
  // The start value of minus infinity makes the first report due at once. After one at 1,000 ms,
  // the next is due at 1,400.
  const needsLocalState = (now = match.now()) =>
    authoritative() && now - localStateAt >= BOT_STATUS_INTERVAL_MS;

  function sendState(botId: string): void {
    const { challenge } = match;
    if (!challenge) return;
    // A bot that isn't ready misses this and the observation below. Its ready message leads here
    // again, so it then catches up on both.
    runners.send(botId, { type: 'state', challenge, serverNow: match.serverNow() });
    viewers.syncObservation(botId);
  }

  /** Tells the other bots how a player stands. */
  function forward(report: RivalReport): boolean {
    if (!isLiving(match.challenge, report.playerId)) return false;
    // A report without a rank leaves the last known one in place. The rank is kept even if no bot
    // is ready to hear of it.
    if (report.rank) match.ranks.set(report.playerId, report.rank);
    let delivered = false;
    for (const botId of runners.entries.keys()) {
      // The player itself is left out, and the loop goes on after a success, so that every other
      // bot is told.
      if (botId !== report.playerId && runners.send(botId, { type: 'opponent_summary', ...report }))
        delivered = true;
    }
    return delivered;
  }

  async function act(botId: string, { requestId, action, data }: BotMessage & { type: 'action' }) {
    const asker = runners.entries.get(botId);
    const answer = await askService(botId, action, data);
    // The bot may have been removed, or removed and made anew, while the service was answering.
    // Comparing the entries keeps an old game's answer from reaching a new game under the same id.
    if (runners.entries.get(botId) === asker)
      runners.send(botId, { type: 'action_result', requestId, ...answer });
  }

  async function askService(botId: string, action: string, data: object) {
    try {
      // Without a handler, or with an empty answer, the bot still gets a reply, with a null
      // challenge.
      return { challenge: (await bridge.onAction?.(botId, action, match.challenge?.id ?? '', data)) || null };
    } catch (error) {
      // Failures become an answer too, so a request doesn't stay open because the service threw,
      // and the caller needs no catch for it.
      return { error: textOf((error as { code?: unknown } | null)?.code) || 'BOT_ACTION_FAILED' };
    }
  }

  function receive(botId: string, message: BotMessage): void {
    switch (message.type) {
      case 'ready':
        sendState(botId);
        break;
      case 'status':
        if (message.rank) rankPublisher.publish(botId, message.rank);
        // The rank is stored before the chatter compares ranks, so its remarks rest on this
        // report.
        forward({ playerId: botId, summary: message.summary, rank: message.rank });
        chatter.commentRanks();
        break;
      case 'frame':
        viewers.publish(botId, message);
        break;
      case 'attack':
        routes.attack(botId, message.targetId, message.attack);
        break;
      case 'attack_result':
        routes.result(botId, message.targetId, message.result);
        break;
      case 'action':
        void act(botId, message);
        break;
    }
  }

  function keepOnly(botIds: readonly string[]): void {
    // Removing entries during the loop is fine: a Map's iterator copes with deletion of the
    // current key.
    for (const botId of runners.entries.keys()) {
      if (botIds.includes(botId)) continue;
      runners.remove(botId);
      viewers.forget(botId);
      rankPublisher.forget(botId);
    }
  }

  // Also runs for a match without living bots, so it must bear being called repeatedly with
  // nothing left to close.
  function close(): void {
    chatter.reset();
    keepOnly([]);
    viewers.clear();
    match.ranks.clear();
    match.challenge = null;
    localStateAt = -Infinity;
  }

  function update(next: Challenge): boolean {
    // Nothing of one match, and least of all a bot's game, goes on into another.
    if (match.challenge && match.challenge.id !== next.id) close();
    if (isHostOf(next) && next.state === 'finished') {
      // The farewell needs the challenge for its scope and for sending, so it is set first. A
      // finished match yields no bots below, and close then clears it again.
      match.challenge = next;
      chatter.sayFarewell(next);
    }
    const players = isHostOf(next) && next.state === 'started' ? livingPlayers(next) : [];
    const botIds = players.map(({ id }) => id).filter(isBotId);
    if (botIds.length === 0) {
      close();
      return false;
    }

    match.challenge = next;
    for (const player of next.match?.players ?? []) {
      // Only fills gaps: a rank that a player has reported since is not overwritten by the seed
      // from a snapshot.
      if (!match.ranks.has(player.id)) match.ranks.set(player.id, seedRank(player));
    }
    // Called for every snapshot; the chatter remembers which greetings it has set.
    chatter.greet(next);
    keepOnly(botIds);
    for (const botId of botIds) {
      // Leaves a running game alone, so repeated snapshots only refresh its state. It throws when
      // the bridge can't create runners, and the update ends there.
      runners.ensure(botId);
      sendState(botId);
    }
    return true;
  }

  function handleNetworkMessage(message: StreamMessage): boolean {
    const scope = match.scope();
    // A late message from round 1 is not taken once round 2 has begun.
    if (message.challengeId !== scope?.challengeId || message.round !== scope?.round) return false;
    if (message.type === 'stream.watch') return viewers.admit(message);
    if (message.type === 'stream.message') return viewers.signal(message);
    if (message.type === 'match.event') {
      const { from, botId, kind, payload } = message;
      if (!botId || !isBotId(botId)) return false;
      if (kind === 'attack' && isAttackPacket(payload)) routes.attack(from, botId, payload);
      // True means that the message was meant for a bot, even if its payload was unusable or the
      // attack wasn't delivered.
      return true;
    }
    if (message.type !== 'bot.attack_result' || !isBotId(message.botId)) return false;
    if (isRecord(message.payload)) routes.result(message.from, message.botId, message.payload);
    return true;
  }

  const byBot = <Value>(valueFor: (entry: RunnerEntry) => Value): Record<string, Value> =>
    Object.fromEntries([...runners.entries].map(([botId, entry]) => [botId, valueFor(entry)]));

  return {
    update,
    close,
    handleNetworkMessage,
    authoritative,
    needsLocalState,
    observe: viewers.observe,
    // With an id this asks for readiness, but without one a runner that is still starting counts
    // as well.
    active: (botId) => (botId ? runners.entries.get(botId)?.ready === true : runners.entries.size > 0),
    scores: () =>
      Object.fromEntries(
        [...match.ranks]
          .filter(([id, { score }]) => isBotId(id) && isFiniteNumber(score))
          .map(([id, { score }]) => [id, wholeOf(score)]),
      ),
    sendLocalState(summary, rank, now) {
      if (!needsLocalState(now)) return false;
      // The time is noted before delivery, so an attempt that reaches no bot also uses up the
      // interval.
      localStateAt = now;
      if (rank) match.ranks.set(match.ownId(), rank);
      chatter.commentRanks();
      return forward({ playerId: match.ownId(), summary, rank });
    },
    // Bots are refused here, as their ranks come from their own status messages.
    updateOpponentRank: (playerId, rank) => !isBotId(playerId) && forward({ playerId, summary: null, rank }),
    sendAttack: (targetId, attack) => routes.attack(match.ownId(), targetId, attack),
    sendAttackResult: (targetId, result) => routes.result(match.ownId(), targetId, result),
    runnerCount: () => runners.entries.size,
    viewerCount: viewers.count,
    // The records cover current runners only, so a removed bot disappears from them.
    diagnostics: () => ({
      authoritative: authoritative(),
      engine: 'canonical-memory-runtime',
      iframes: 0,
      browsingContexts: 0,
      detachedDocuments: runners.entries.size,
      observedBotId: viewers.observedBotId,
      runners: byBot(({ ready, port }) => ({ ready, runtime: port?.status() ?? null })),
      frames: byBot(({ botId }) => viewers.frameCounts(botId).frames),
      matchFrames: byBot(({ botId }) => viewers.frameCounts(botId).matchFrames),
      remoteViewers: viewers.count(),
    }),
  };
}
