/** What the host of a match and the game of one of its bots tell each other. */
import type { Challenge } from '../../rules/wire/challenge';
import type { BoardFrame } from '../stream/board-frame';
import type { BotSummary, IntelPayload, RankRecord } from '../stream/intel-types';
import type { ToldRank } from '../stream/live-rank-session';
import type { AttackPacket } from '../stream/stream-types';

export const BOT_PACKET_SOURCE = 'quorravel-versus-bot';
/** How often a bot tells of itself, and is told of the host's own player. */
export const BOT_STATUS_INTERVAL_MS = 400;
/** A bot's loss is reported again after this long, until a snapshot shows it. */
export const BOT_LOSS_REPEAT_MS = 10_000;

export type BotAction = 'level_finish' | 'level_complete' | 'eliminate' | 'forfeit';

export interface BotBoardReport {
  frame: BoardFrame;
  intel: IntelPayload | null;
  rank: RankRecord | null;
}

export interface RivalReport {
  playerId: string;
  summary: BotSummary | null;
  rank: ToldRank | null;
}

export type HostMessage =
  | { type: 'state'; challenge: Challenge; serverNow: number }
  | { type: 'observe'; observed: boolean }
  | ({ type: 'opponent_summary' } & RivalReport)
  | { type: 'opponent_attack'; from: string; attack: AttackPacket }
  | { type: 'opponent_attack_result'; from: string; result: object }
  | { type: 'action_result'; requestId: string; challenge?: Challenge | null; error?: string };

export type BotMessage =
  | { type: 'ready' }
  | { type: 'status'; summary: BotSummary | null; rank: RankRecord | null }
  | ({ type: 'frame' } & BotBoardReport)
  | { type: 'attack'; targetId: string; attack: AttackPacket }
  | { type: 'attack_result'; targetId: string; result: object }
  | { type: 'action'; requestId: string; action: BotAction; data: object };

interface Envelope {
  source: typeof BOT_PACKET_SOURCE;
  challengeId: string | undefined;
  /** Empty in the `ready` of a bot, which doesn't know yet who it is. */
  botId: string;
}

export type HostPacket = Envelope & HostMessage;
export type BotPacket = Envelope & BotMessage;

/** Both ends are this program in one page, so the tag vouches for the rest. */
export const isRunnerPacket = <Packet extends Envelope>(packet: unknown): packet is Packet =>
  (packet as Partial<Envelope> | null | undefined)?.source === BOT_PACKET_SOURCE;

/** What goes back to an attacker for a handler's answer: only a record does, named after its attack. */
export const resultOfAnswer = (answer: unknown, { id, kind }: AttackPacket): object | null =>
  typeof answer === 'object' && answer !== null ? { id, kind, ...answer } : null;
