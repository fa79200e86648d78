import type { Challenge, LastRank, PlayerCard } from '../../rules/wire/challenge';
import type { ClientMatchMessage, MatchScope, StreamMessage } from '../../rules/wire/socket';
import type { RuntimeEnvironment, RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { BoardFrame, BoardSample, BoardStreamState } from './board-frame';
import type { BotSummary, IntelPayload, RankRecord } from './intel-types';

/** An attack to send, with whatever fields its kind needs. It gets an id when it has none. */
export interface OutgoingAttack {
  id?: string;
  kind: string;
}

/** An attack on the wire. Of a rival's, only `id` and `kind` have been checked. */
export interface AttackPacket extends Record<string, unknown> {
  id: string;
  kind: string;
}

/** A rival's answer to an attack; nothing in it has been checked. */
export type AttackResultPacket = Record<string, unknown>;

export interface AttackContext {
  from: string;
  /** The local player. */
  target: string;
}

export interface StreamAttackNotice extends MatchScope {
  id: string;
  from: string;
  targetId: string;
  attackKind: string;
  /** The local player is the attacker. */
  local?: boolean;
}

/** What the stream asks of the host of the match's bots. */
export interface StreamBotTransport {
  /** True when the message was its own. */
  handleNetworkMessage(message: StreamMessage): boolean;
  /** The empty id ends the observation. */
  observe(botId: string): unknown;
  /** The bots of the match run here. */
  authoritative(): boolean;
  /** This bot's runner is ready here. */
  active(botId: string): boolean;
  sendAttack(botId: string, packet: AttackPacket): boolean;
  sendAttackResult(botId: string, result: object): boolean;
  needsLocalState(now: number): boolean;
  sendLocalState(summary: BotSummary | null, rank: RankRecord | null, now: number): unknown;
}

export interface VersusStreamBridge {
  environment: Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout' | 'performance'> & {
    crypto: Pick<Crypto, 'randomUUID'>;
    window: Partial<Pick<RuntimeWindow, 'RTCPeerConnection'>>;
  };
  user(): { sub?: string } | null | undefined;
  /** False when it wasn't sent. */
  send(message: ClientMatchMessage): boolean;
  connected(): boolean;
  cards(): readonly PlayerCard[];
  readonly botTransport?: StreamBotTransport | null;
  /** Null clears the preview. */
  onBoard(sample: BoardSample | null, card: PlayerCard | null): void;
  /** As the rival sent it: normalize it before use. */
  onIntel(intel: unknown, card: PlayerCard | null): void;
  /** An object, or a promise of one, goes back to the attacker. */
  onAttack(payload: AttackPacket, context: AttackContext): unknown;
  onAttackResult(payload: AttackResultPacket, context: AttackContext): unknown;
  onAttackNotice(notice: StreamAttackNotice): unknown;
  onBotRank(botId: string, rank: RankRecord): unknown;
}

/** How the stream samples the local game. */
export interface StreamCaptures {
  frame?: ((now: number) => BoardFrame | null) | null;
  intel?: (() => IntelPayload | null) | null;
  rank?: (() => RankRecord | null) | null;
  summary?: (() => BotSummary | null) | null;
}

/** The traffic between the players of a match: boards, intel, attacks and ranks. */
export interface VersusStream {
  /** Takes the latest snapshot of the match. */
  ingest(challenge: Challenge | null | undefined): void;
  /** Selects a rival; false when nothing changed. */
  watch(id: string): boolean;
  handle(message: StreamMessage): void;
  tick(now: number): void;
  reset(): void;
  /** To the selected rival. */
  sendAttack<Attack extends OutgoingAttack>(payload: Attack): boolean;
  /** True when sent or queued. */
  sendAttackTo<Attack extends OutgoingAttack>(targetId: string, payload: Attack): boolean;
  /** Over the attacker's data channel when there is one. True when sent, or kept until it can be. */
  sendAttackResultTo(targetId: string, payload: object | null | undefined): boolean;
  /** Never over a data channel. */
  sendDirectResultTo(targetId: string, payload: object | null | undefined): boolean;
  /** True, once, when this attack was sent from here to this target. */
  consumeSentAttack(attackId: string, targetId: string): boolean;
  /** A frame without waiting for its turn. */
  captureNow(now: number): boolean;
  /** A full frame to every watcher; false when there is none. */
  captureFullNow(now: number): boolean;
  receiveBotFrame(
    botId: string,
    frame: BoardFrame | null | undefined,
    intel?: IntelPayload | null,
    rank?: RankRecord | null,
  ): boolean;
  receiveBotAttack(botId: string, packet: unknown): boolean;
  receiveBotAttackResult(botId: string, result: unknown): boolean;
  selected(): string | null;
  /** The selected rival's board. */
  state(): BoardStreamState | null;
  /** The selected rival can be attacked. */
  selectedIsActive(): boolean;
  setCapture(capture: StreamCaptures['frame']): void;
  setCaptureIntel(capture: StreamCaptures['intel']): void;
  setCaptureRank(capture: StreamCaptures['rank']): void;
  setCaptureSummary(capture: StreamCaptures['summary']): void;
  /** How the own game stands at this moment, whoever else is told. */
  ownRank(): LastRank;
  /** After a new socket: tells the watched rival the new way here. */
  reconnect(): void;
  /** Asks the selected rival for a full frame. */
  refresh(): void;
}
