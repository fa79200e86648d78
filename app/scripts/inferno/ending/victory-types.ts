import type { MatchEffectsComposition } from '../../app/assemblies/board/match-effects-types';
import type { CampaignEndgameRuntimeDomain } from '../../campaign/campaign-endgame-runtime-domain';
import type { CampaignMapWorld } from '../../campaign/campaign-map-worlds';
import type { ScoreAccounting } from '../../game/board/matching/score-accounting';
import type { CardDefinition, LocalizedText } from '../../game/cards/types';
import type { WonCampaign } from '../../game/engine/types';
import type { ActiveLevelConfig } from '../../game/launch/types';
import type { PlainItemKind } from '../../inventory/types';
import type {
  HighscoreSubmission,
  PostGameRankingTransition,
  RankingDuration,
  ScoreRow,
} from '../../rankings/record-types';
import type { BlockDef } from '../../rules/block-table';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { InfernoVictoryProgress } from '../encounter-types';
import type { CampaignRunRecord } from './campaign-endgame-stats';
import type { EndingData, EndingRanking } from './ending-types';
import type { InfernoVictoryView } from './story-view-types';

export interface InfernoVictoryDeps
  extends Pick<RuntimeEnvironment, 'fetch' | 'startTimeout' | 'cancelTimeout'> {
  isInferno(): boolean;
  isPractice(): boolean;
  isAdmin(): boolean;
  isOnline(): boolean;
  /** What the whole campaign run has counted. */
  stats: {
    snapshot(): CampaignRunRecord;
    markTelemetryStarted(): boolean;
    markTelemetryCompleted(): boolean;
  };
  postTelemetry: CampaignEndgameRuntimeDomain['postTelemetry'];
  telemetryKey: string;
  highscoresApi: string;
  statsApi: string;
  score(): number;
  wonCampaign(): WonCampaign | null;
  itemMeta(item: PlainItemKind): { label: string; src: string };
  blockMeta(id: string): BlockDef | undefined;
  cardDefinitions: readonly CardDefinition[];
  cardText(text: LocalizedText): string;
  legendaryDefinitions(): readonly CardDefinition[];
  ownedLegendaryCards(): readonly string[];
  legendaryTrophyName(card: CardDefinition): string;
  legendaryMysteryAsset(card: CardDefinition): string;
  ownsZirarozCard(): boolean;
  awardZirarozCard(): unknown;
  /** The locale for numbers. */
  locale(): string;
  getCampaignWorlds(): readonly CampaignMapWorld[];
  worldUiAsset(world: CampaignMapWorld, file: string): string;
  view: InfernoVictoryView;
  showStartScreen(): void;
  returnFromPractice(reason: string): void;
  transition: PostGameRankingTransition;
  checkHighscore: HighscoreSubmission['check'];
  durationSeconds: RankingDuration['currentSeconds'];
  activeLevel(): ActiveLevelConfig;
  liveRank: InfernoVictoryRuntimeData['liveRank'];
  totalPlaySeconds: InfernoVictoryRuntimeData['totalPlaySeconds'];
  stopGameplay(): void;
  playVictoryMusic(): void;
  playEndgameMusic(): void;
  recordGameFinished(): void;
  awardScore: ScoreAccounting['applyGain'];
  clearFloatingTexts(): void;
  showFloatingText: MatchEffectsComposition['showFloatingText'];
  /** The game-over image, which serves as the score screen. */
  showGameoverImage(score: number, action: () => void): void;
  hideGameoverImage(): void;
  /** The picture in the reward's notice. */
  rewardIcon(): HTMLElement | null;
}

/** From the boss's last breath to the end of the story. */
export interface InfernoVictoryFlow {
  /**
   * Takes the boss's gem, if its picture is there. Runs once in a victory. With `resumed` an online match has
   * interrupted the victory after its reward: it goes on at the record, or behind it with `recorded`.
   */
  begin(gemImage?: HTMLElement | null, progress?: Partial<InfernoVictoryProgress>): void;
  reset(): void;
  active(): boolean;
  register(): unknown;
  showEndgame(): unknown;
  fetchRanking(): Promise<EndingRanking>;
  endgameData(ranking: Partial<EndingRanking>): EndingData;
  /** `onClose` runs when the pages close. */
  preview(onClose: () => void, options?: { useLiveData?: boolean }): void;
}

export interface InfernoVictoryRuntimeDataDeps {
  score(): number;
  /** Null when no leaderboard is loaded. */
  computeRank(score: number): number | null;
  readCampaignScores(): readonly (ScoreRow | number)[] | null;
  /** Empty for a guest. */
  userId(): string;
  confirmedPlaySeconds(): number;
  unconfirmedPlaySeconds(): number;
}

export interface InfernoVictoryRuntimeData {
  liveRank(): number | null;
  totalPlaySeconds(): number | null;
}
