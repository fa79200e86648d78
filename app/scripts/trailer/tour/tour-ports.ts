import type { PlayerRecord } from '../../auth/identity-types';
import type { EditorWorld } from '../../editor/document/types';
import type { GameplayStartOptions } from '../../game/launch/start-options';
import type { Challenge } from '../../rules/wire/challenge';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { BotHostTransportBridge } from '../../versus/bots/host/hosted-match';
import type { CreateBotRunner } from '../../versus/bots/runtime/bot-runtime-host';
import type { ToldRank } from '../../versus/stream/live-rank-session';
import type { StreamCaptures, VersusStreamBridge } from '../../versus/stream/stream-types';

/** A world of the public catalogue. */
export type TourWorld = EditorWorld & { worldId: string };

export interface TourPagePorts {
  window: RuntimeWindow;
  document: Document;
  /** The page's monotonic clock. */
  now(): number;
}

export interface LocalMatchPorts extends Pick<TourPagePorts, 'window'> {
  environment: BotHostTransportBridge['environment'] & VersusStreamBridge['environment'];
  randomUUID(): string;
  createBotRunner: CreateBotRunner;
  storeRank(playerId: string, rank: ToldRank): unknown;
  attackNotice: VersusStreamBridge['onAttackNotice'];
  opponentBoard: VersusStreamBridge['onBoard'];
  opponentIntel: VersusStreamBridge['onIntel'];
  receiveAttack: VersusStreamBridge['onAttack'];
  receiveAttackResult: VersusStreamBridge['onAttackResult'];
  captureBoard: StreamCaptures['frame'];
  captureIntel: StreamCaptures['intel'];
  captureRank: StreamCaptures['rank'];
  captureSummary: StreamCaptures['summary'];
}

export interface MatchScriptPorts extends Pick<TourPagePorts, 'now'> {
  randomUUID(): string;
  /** The card in each visible place of the inventory; nothing for any other item. */
  items(): readonly (string | undefined)[];
  /** True when it was used. */
  useItem(index: number): boolean;
  wallRows(count: number): string[][];
}

export interface VersusStagePorts extends TourPagePorts, LocalMatchPorts, MatchScriptPorts {
  user(): PlayerRecord | null;
  selfLabel(): string;
  showMenu(): void;
  hideMenu(): void;
  stopAttractor(): void;
  startGame(globalLevel: number, options: GameplayStartOptions): void;
  prepareDeathmatchAssets(): Promise<unknown>;
  /** Makes the match look three minutes old. */
  prepareDeathmatch(): void;
  prepareVersusBoard(): void;
  /** The bot plays the local board too. */
  beginBot(): void;
  renderOpponents(challenge: Challenge): void;
  storeCard(id: string): void;
  freezeGameplay(): void;
}

export interface EditorStagePorts extends TourPagePorts {
  /** On a copy that can't be saved. */
  openEditor(world: TourWorld): Promise<void>;
  closeEditor(): void;
}

export interface ScreenStagePorts extends TourPagePorts {
  openCommunity(): Promise<unknown>;
  openInventory(): void;
  openRankings(): Promise<unknown>;
  stopRankingScroll(): void;
}

export interface TrailerTourPorts extends VersusStagePorts, EditorStagePorts, ScreenStagePorts {
  /** The public catalogue's worlds without their levels; with a world's id in the query, that one whole. */
  fetchCommunityWorlds(query?: string): Promise<{ worlds?: TourWorld[]; world?: TourWorld }>;
  communityBackground(world: TourWorld): string;
  communityMap(world: TourWorld): string;
  preloadEditor(): Promise<unknown>;
}
