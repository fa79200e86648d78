import type { HighscorePayload } from '../../rankings/record-types';
import type { ActiveLevelConfig } from '../launch/types';

export type CardsMode = 'mixed' | 'versus';
export type BotLevel = 'beginner' | 'intermediate' | 'expert';

/** Which kind of game runs, and how. Lives as long as the runtime instance. */
export interface RunMode {
  /** The attract-mode demo plays. */
  demo: boolean;
  practice: boolean;
  survival: boolean;
  inferno: boolean;
  coop: boolean;
  /** A co-op dialog holds both players. */
  coopModalBlocked: boolean;
  versus: boolean;
  /** The simulation runs: the piece falls, the clocks advance. */
  running: boolean;
  paused: boolean;
  cardsMode: CardsMode;
  testingLevelSkip: boolean;
  adminBot: boolean;
  adminBotLevel: BotLevel;
  /** The bot's clock in ms: the time of the frame under way. */
  botSimulationNow: number;
  demoAudioPendingOnFocus: boolean;
  /** A demo start is abandoned once this differs from the value it began with. */
  demoStartToken: number;
  videoRecording: boolean;
  trailerCapture: boolean;
  trailerPerfectJackpotArmed: boolean;
  trailerUpgradeShowcaseArmed: boolean;
  /** Writes every default back. */
  release(): void;
}

/** The points of a campaign whose levels are all won: the fight with its boss begins with none. */
export interface WonCampaign {
  score: number;
  record: HighscorePayload & { worldId: string };
}

export interface RunProgress {
  /** Replaced as a whole at every level load: read it live. */
  activeLevelConfig: ActiveLevelConfig;
  score: number;
  level: number;
  /** The run's records are invalid. */
  adminUsed: boolean;
  /** Of a fight with the boss that ends a campaign; null for any other. */
  wonCampaign: WonCampaign | null;
}

export interface GameplayTiming {
  /** Milliseconds per cell of the normal fall. */
  dropMs: number;
  timeLeftMs: number;
}
