/**
 * The realtime socket: one JSON object a message. The client names its `action`, the service its `type`.
 * The service vouches for `from`, `watcherId` and `connectionId`; every other field is as the rival sent it.
 */
import type { QuickMessage } from '../versus/quick-messages';

/** The answer of POST `/social/realtime`. */
export interface RealtimeTicket {
  available: boolean;
  url: string;
  renewAfterMs: number;
}

/** Receivers drop what belongs to another match or round. */
export interface MatchScope {
  challengeId: string;
  round: number;
}

export type StreamKind = 'offer' | 'answer' | 'candidate' | 'close' | 'resync' | 'attack' | 'board' | 'intel';
export type MatchEventKind = 'attack' | 'attack_result';

export interface RankFields {
  level: number;
  score: number;
  effects: readonly unknown[];
  iceBootActive: boolean;
  hookShieldActive: boolean;
  health?: unknown;
  missionProgress?: unknown;
  xpProgress?: unknown;
  pointsProgress?: unknown;
  comboProgress?: unknown;
}

interface StreamPacket {
  watchId: string;
  /** Sent: the connection that is addressed. Received: the one that sent it. */
  connectionId: string;
  kind: StreamKind;
  payload?: unknown;
}

interface AttackNotice {
  id: string;
  targetId: string;
  attackKind: string;
}

export type ClientMatchMessage = MatchScope &
  (
    | { action: 'stream.subscribe'; targetId: string; watchId: string }
    | ({ action: 'stream.send' } & StreamPacket)
    /** With `botId` it is an attack on that bot, and the target is the bot's host. */
    | { action: 'match.event'; targetId: string; botId?: string; kind: MatchEventKind; payload: unknown }
    | ({ action: 'attack.notice' } & AttackNotice)
    | ({ action: 'rank.update' } & RankFields)
    | { action: 'quick.message'; id: string; text: QuickMessage }
    | { action: 'bot.attack'; botId: string; targetId: string; payload: unknown }
    /** With `targetId` the host answers for its bot; without, a human answers the bot's attack. */
    | { action: 'bot.attack_result'; botId: string; targetId?: string; payload: unknown }
    | ({ action: 'bot.attack_notice'; botId: string } & AttackNotice)
    | ({ action: 'bot.rank.update'; botId: string } & RankFields)
    | {
        action: 'bot.quick_message';
        id: string;
        botId: string;
        targetId: string;
        category: string;
        text: QuickMessage;
      }
  );

export type ClientMessage = { action: 'ping' } | ClientMatchMessage;

interface Relayed extends MatchScope {
  from: string;
}

export interface StreamWatchMessage extends MatchScope {
  type: 'stream.watch';
  targetId: string;
  watchId: string;
  watcherId: string;
  /** The viewer's. */
  connectionId: string;
}

export interface StreamPacketMessage extends Relayed, StreamPacket {
  type: 'stream.message';
}

export interface MatchEventMessage extends Relayed {
  type: 'match.event';
  targetId: string;
  botId?: string;
  kind: MatchEventKind;
  payload: unknown;
}

export interface AttackNoticeMessage extends Relayed, AttackNotice {
  type: 'attack.notice';
}

export interface BotAttackMessage extends Relayed {
  type: 'bot.attack';
  botId: string;
  targetId: string;
  payload: unknown;
}

export interface BotAttackResultMessage extends Relayed {
  type: 'bot.attack_result';
  botId: string;
  targetId?: string;
  payload: unknown;
}

export interface QuickMessageMessage extends Relayed {
  type: 'quick.message';
  id: string;
  text: QuickMessage;
  /** Of a bot's line. */
  targetId?: string;
  category?: string;
}

export interface RankUpdateMessage extends Relayed, RankFields {
  type: 'rank.update';
}

/** What the board stream and the bot host take. */
export type StreamMessage =
  | StreamWatchMessage
  | StreamPacketMessage
  | MatchEventMessage
  | AttackNoticeMessage
  | BotAttackMessage
  | BotAttackResultMessage;

/** Says that a snapshot is worth fetching. */
export type ServiceNotice =
  | { type: 'challenge.changed' }
  | { type: 'social.changed'; revision: number }
  | { type: 'social.refresh' }
  | { type: 'presence.changed'; playerId: string };

export type ServiceMessage =
  { type: 'pong' } | ServiceNotice | StreamMessage | QuickMessageMessage | RankUpdateMessage;
