import type { Challenge } from '../../../rules/wire/challenge';
import type { ClientMatchMessage, MatchScope } from '../../../rules/wire/socket';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { BotHostBridge } from '../../match/lobby-runtime/lobby-runtime-types';
import type { ToldRank } from '../../stream/live-rank-session';
import type { AttackPacket } from '../../stream/stream-types';
import type { CreateBotRunner } from '../runtime/bot-runtime-host';

type Unscoped<Message> = Message extends unknown ? Omit<Message, keyof MatchScope> : never;

/** A match without a service leaves out what it doesn't have. */
export interface BotHostTransportBridge extends Partial<Omit<BotHostBridge, 'onAttack'>> {
  environment: Pick<
    RuntimeEnvironment,
    'startTimeout' | 'cancelTimeout' | 'startInterval' | 'cancelInterval' | 'performance'
  > & { crypto: Pick<Crypto, 'randomUUID'> };
  createRunner?: CreateBotRunner;
  /** False when refused. A record, or a promise of one, goes back to the bot. */
  onAttack?(botId: string, attack: AttackPacket): unknown;
  /** For the bots' chatter. */
  random?(): number;
}

/** The match as every piece of the bots' host sees it. */
export interface HostedMatch {
  readonly bridge: BotHostTransportBridge;
  /** Null while no bots run. */
  challenge: Challenge | null;
  /** The latest of every player, bot or human. */
  readonly ranks: Map<string, ToldRank>;
  ownId(): string;
  now(): number;
  serverNow(): number;
  scope(): MatchScope | null;
  /** Sends through the socket in the name of this match and round. */
  send(message: Unscoped<ClientMatchMessage>): boolean;
}

export function createHostedMatch(bridge: BotHostTransportBridge): HostedMatch {
  const match: HostedMatch = {
    bridge,
    challenge: null,
    ranks: new Map(),
    ownId: () => bridge.ownerId?.() ?? '',
    now: () => bridge.environment.performance.now(),
    serverNow: () => bridge.serverNow?.() || Date.now(),
    scope: () =>
      match.challenge && { challengeId: match.challenge.id, round: match.challenge.match?.world.round ?? 0 },
    send(message) {
      const scope = match.scope();
      return Boolean(scope && bridge.connected?.() && bridge.send?.({ ...message, ...scope }));
    },
  };
  return match;
}
