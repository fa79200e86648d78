import type { WonCampaign } from '../engine/types';
import type { LevelActivationOptions } from './level-activation-controller';

/** How a game starts. Each way into the game sets what makes it different from a campaign level. */
export interface GameplayStartOptions extends LevelActivationOptions {
  /** A level already reached, without progress. */
  practice?: boolean;
  /** Cards to begin with, in a practice or a playtest. */
  practiceCards?: readonly unknown[];
  survival?: boolean;
  /** The boss encounter. */
  inferno?: boolean;
  wonCampaign?: WonCampaign | null;

  /** A later round of the same match: experience, cards and items stay. */
  versusContinuation?: boolean;
  /** The player's score in the match so far. */
  versusScore?: number;
  versusSeed?: number;
  versusRound?: number;
  versusRoster?: readonly string[];
  versusRules?: object | null;
  /** The ids of the two players. */
  coopRoster?: readonly (string | number)[];
  coopHostId?: string | number | null;
  coopChallengeId?: string;
  coopSeed?: number;

  /** The first piece is left to whoever called. */
  skipInitialSpawn?: boolean;
  silentAudio?: boolean;
  /** A demo that goes on until it is stopped. */
  disableDemoEndTimer?: boolean;
  /** Called once the level is active. */
  onStarted?(): void;
}
