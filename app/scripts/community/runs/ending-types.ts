import type { CampaignEndgameStats } from '../../campaign/campaign-endgame-runtime-domain';
import type { CardDefinition, LocalizedText } from '../../game/cards/types';
import type { ActiveLevelConfig } from '../../game/launch/types';
import type { WorldAssetResolver } from '../../game/render/world-asset-resolver';
import type { OnlineWorldRun } from '../../game/stage/world-run-content';
import type { InfernoVictoryView } from '../../inferno/ending/story-view-types';
import type { HighscoreSubmission, PostGameRankingTransition } from '../../rankings/record-types';
import type { BlockDef } from '../../rules/block-table';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

export interface CommunityEndgameDeps
  extends Pick<RuntimeEnvironment, 'fetch' | 'startTimeout' | 'cancelTimeout'> {
  /** The statistics of the whole run. */
  stats: Pick<CampaignEndgameStats, 'snapshot' | 'markTelemetryCompleted'>;
  postTelemetry(levelKey: string, event: string, signal?: AbortSignal): Promise<boolean>;
  statsApi: string;
  highscoresApi: string;
  isOnline(): boolean;
  isAdmin(): boolean;
  score(): number;
  runDurationSeconds(): number;
  totalPlaySeconds(contentId: string): number;
  savePlayTime(): void;
  blockMeta(id: string): BlockDef | undefined;
  itemMeta(id: string): { label: string; src: string };
  cardDefinitions(): readonly CardDefinition[];
  cardText(text: LocalizedText): string;
  localizedText(text: unknown): string;
  communityMapUrl: WorldAssetResolver['communityMapUrl'];
  locale(): string;
  playEndgameMusic(): void;
  view: Pick<InfernoVictoryView, 'showEndgame'>;
}

/** The last pages of a campaign that someone else has made. */
export interface CommunityEndgameFlow {
  /** Nothing shows if it is no longer wanted once the server has answered. */
  show(world: OnlineWorldRun, onContinue: () => void, isWanted: () => boolean): Promise<void>;
  /** The same pages, without asking the server how the run did. */
  preview(world: OnlineWorldRun, onContinue: () => void): void;
}

export interface CommunityPostGameRankingDeps {
  world(): OnlineWorldRun | null;
  level(): ActiveLevelConfig;
  score(): number;
  durationSeconds(): number;
  transition(): PostGameRankingTransition;
  ratingPending(): boolean;
  openRatingModal(next: () => void): void;
  showStartScreen(): void;
  openCommunityRankings(worldId: string, name: string): void;
  checkAndShowHighscore: HighscoreSubmission['check'];
  translate(key: string): string;
  showCampaignEndgame: CommunityEndgameFlow['show'];
  warn(message: string, error: unknown): void;
}

/** Leads from the last level of a community's world to its ranking. */
export interface CommunityPostGameRankingFlow {
  continueAfterVictory(): Promise<void>;
}
