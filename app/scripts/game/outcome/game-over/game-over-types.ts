import type { HighscorePayload } from '../../../rankings/record-types';
import type { WonCampaign } from '../../engine/types';
import type { ActiveLevelConfig } from '../../launch/types';
import type { OnlineWorldRun } from '../../stage/world-run-content';
import type { EliminationCause } from './death-causes';

/** What the flow needs to know of the game that was lost. */
export interface GameOverState {
  running: boolean;
  coop: boolean;
  survival: boolean;
  inferno: boolean;
  versus: boolean;
  demo: boolean;
  /** The demo is a scene of the trailer. */
  trailerCapture: boolean;
  practice: boolean;
  /** This co-op game is already lost. */
  coopGameOverActive: boolean;
  /** The editor tries a level out. */
  editorPlay: boolean;
  autoPotionRescueActive: boolean;
  potionUseFxPending: boolean;
  levelCompletePendingCascade: boolean;
  pendingLevelAdvance: unknown;
  score: number;
  onlineWorld: OnlineWorldRun | null;
  wonCampaign: WonCampaign | null;
  activeLevelConfig: Pick<ActiveLevelConfig, 'world' | 'level' | 'globalLevel'>;
}

/** The record of a lost game, without its score and the player's name. */
export type LostGameRecord = HighscorePayload & { worldId: string };

export interface HighscoreCheckOptions {
  signal: AbortSignal | undefined;
  /** Whether this check still has a game to speak of. */
  isCurrent(): boolean;
}

/** What follows a lost game of the campaign or of an online world. */
export interface PostGameDeps {
  showStartScreen(): unknown;
  ratingPending(): boolean;
  /** Asks for the rating, then goes on. */
  openRating(afterClose: () => void): unknown;
  openRankingsAfterRecord(worldId: string): unknown;
  openCommunityRankings(worldId: string, worldName: unknown): unknown;
  /** Ends every older flow and answers a token for this one. */
  beginPostGameRanking(): unknown;
  postGameRankingCurrent(token: unknown): boolean;
  postGameRankingSignal(): AbortSignal | undefined;
  /** What happens when the prompt for a new record closes. */
  setHighscoreAfterClose(step: (() => void) | null): void;
  /** Answers whether the prompt was shown. */
  checkAndShowHighscore(
    score: number,
    gameData: LostGameRecord,
    options: HighscoreCheckOptions,
  ): Promise<boolean>;
  warn(message: string, error: unknown): void;
}

export interface DeathPresentation {
  coopRemote: boolean;
  coop: boolean;
  versus: boolean;
}

export interface GameOverDeps extends PostGameDeps {
  state(): GameOverState;
  /** True when a potion saves the game. */
  tryAutoPotionRescue(): boolean;
  /**
   * Announces the death, then calls back with whether the announcement ran its whole course, or with nothing
   * when there was no stage for it.
   */
  presentDeath(cause: EliminationCause, game: DeathPresentation, next: (completed?: boolean) => void): void;
  /** Forgets the saved game of the mode that is played, if the mode has one. */
  discardSavedGame(): void;
  recordGameFinished(): unknown;
  /** From here on nothing saves the game, not even a level that was won at the same moment. */
  beginCoopDefeat(cause: EliminationCause): void;
  sendCoopDefeat(defeat: { cause: EliminationCause; causeLabel: string }): unknown;
  abortSpecialIntro(): void;
  controlsIntroActive(): boolean;
  /** Without a word to the partner, like the next one. */
  closeControlsIntro(): void;
  hideCreatorHint(): void;
  clearVersusInvasion(): void;
  stopAdminBot(): void;
  setSocialGameplay(active: boolean): void;
  resetLegendaryResonance(): void;
  /** Ends every reward that is open or on its way: each would set play going again. */
  dropRewards(): void;
  /** Stops the run, removes the piece, silences the clock and plays the music of defeat. */
  setupDefeat(): void;
  /** From here on nothing that ends late sets this run going again. */
  endRun(): void;
  restartDemo(): void;
  /** Arms the rating of a community world. */
  prepareCommunityRating(): void;
  showGameover(causeLabel: string, score: number, action: () => void): void;
  hideGameover(): void;
  returnToEditor(): void;
  reportLevelFinished(completed: boolean): unknown;
  invalidateCoopHighscores(): void;
  continueCoopRankings(cause: EliminationCause, causeLabel: string): unknown;
  continueSurvivalRankings(cause: EliminationCause, causeLabel: string): unknown;
  /** True when an online match takes the loss over. */
  eliminateVersusPlayer(cause: EliminationCause): boolean;
  /** Whether that match shows its result. */
  versusMatchVisible(): boolean;
  /** To the solo game that waits for the match, or else where `goOn` leads. */
  leaveMatch(goOn: () => void): void;
  returnFromPractice(reason: string): void;
  /** The run's whole seconds, at least 1. */
  currentHighscoreDuration(): number;
}

export interface GameOverFlow {
  /**
   * The one way in which a game is lost. `skipSetup`: play has already been stopped. `coopRemote`: the partner
   * lost it.
   */
  gameOver(cause: EliminationCause, causeLabel: string, skipSetup?: boolean, coopRemote?: boolean): void;
  /** What follows the death that is being announced. Null when none is. */
  following(): (() => void) | null;
}
