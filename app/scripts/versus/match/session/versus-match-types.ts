import type { Challenge, ForfeitCause, LastRank } from '../../../rules/wire/challenge';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { MatchActionOptions } from '../../challenges/challenge-types';

/** How the player lost on this client, before the server has said so. */
export type LocalLoss = 'eliminate' | 'forfeit' | 'abandon';

export interface LeaveOptions {
  /** Forfeits a match that still runs; true when not given. */
  notify?: boolean;
  cause?: ForfeitCause;
  /** The death that is being announced ends a game that still has its say. */
  keepsAnnouncement?: boolean;
}

export interface VersusMatchBridge {
  readonly environment: Pick<
    RuntimeEnvironment,
    | 'window'
    | 'document'
    | 'windowStore'
    | 'navigator'
    | 'performance'
    | 'startTimeout'
    | 'cancelTimeout'
    | 'startInterval'
    | 'cancelInterval'
  >;
  user(): { sub?: string } | null | undefined;
  language(): string;
  send(action: string, challengeId: string, options?: MatchActionOptions): Promise<unknown>;
  /** Of the bots that run here. */
  botScores(): Record<string, number>;
  /** Goes with the report of a death: among bots, nothing else tells the server how the game stood. */
  ownRank(): LastRank;
  /** A versus or co-op game is running. */
  gameplayActive(): boolean;
  confirm(): void;
  playDeathSound(): void;
  onUpdate(challenge: Challenge): void;
  /** The game on this client must stop; once for each match. */
  onEliminated(challenge: Challenge): void;
  /** Once for each match, also for one that was left long ago. */
  onResult(challenge: Challenge): void;
  onExit(challenge: Challenge | null): void;
  /** The match has begun without the player, and lets go of them. Its result still brings the rating. */
  onMissed(challenge: Challenge): void;
}

/** Follows the player's match by the server's snapshots. Who is out and who has won is never decided here. */
export interface VersusMatch {
  ingest(challenge: Challenge | null | undefined): void;
  /** Records a local loss; false when the player cannot lose now. */
  eliminate(action?: LocalLoss, cause?: string): boolean;
  leave(options?: LeaveOptions): void;
  /** The player closes the match. */
  exit(): void;
  /** The result panel is shown. */
  visible(): boolean;
  /** The player is in a match, over or not, that nobody has led out of yet. */
  joined(): boolean;
  refreshLanguage(): void;
  /** This match runs, and the player is still in it. */
  canPlay(id: string): boolean;
  /** Leaves without a word, and forgets the earlier matches. */
  reset(): void;
  /** True while the result panel takes the controller. */
  handleGamepad(pad: Gamepad, now: number, edge: (index: number) => boolean): boolean;
}
