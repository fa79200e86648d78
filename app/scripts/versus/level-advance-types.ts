import type { CampaignMapOptions, JourneyWorldSpan } from '../game/outcome/level-advance-flow';
import type { LevelStartFlow } from '../game/outcome/level-start-flow';
import type { AdvancePlan } from '../game/outcome/types';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';

/** The world that the players of a match go through. */
export interface MatchWorld {
  mode?: string;
  round?: number;
  /** Of a campaign race. */
  startGlobalLevel?: number;
  levelCount?: number;
  /** The highest level that the server has released for everyone. */
  readyLevel?: number;
  /** When the next level starts, in the server's milliseconds. */
  nextLevelAt?: number;
}

export interface MatchPlayer {
  id: string;
  status?: string;
  /** Levels of the world whose missions are met, and those that are reported with their score. */
  finishedLevels?: number;
  completedLevels?: number;
}

/** The match being played, as the server told it last. */
export interface MatchChallenge {
  id?: string;
  state?: string;
  /** With a result, once it is over. */
  match?: { world?: MatchWorld | null; players?: readonly MatchPlayer[]; result?: unknown } | null;
}

export interface VersusLevelAdvanceDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  pending(): AdvancePlan | null;
  setPending(plan: AdvancePlan | null): void;
  isVersus(): boolean;
  challenge(): MatchChallenge | null | undefined;
  ownId(): string | undefined;
  bonusPhase(): string | null;
  waitingForSpace(): boolean;
  setWaitingForSpace(waiting: boolean): void;
  score(): number;
  scoreCounterActive(): boolean;
  /** False for a bot, and while the page is hidden: what only shows something would then hold up the others. */
  isSeen(): boolean;
  /** Both answer whether the server took the report. */
  reportFinish(versusLevel: number): Promise<boolean>;
  reportLevel(versusLevel: number, finalScore: number): Promise<boolean>;
  /** Ends the wait and answers the experience that it was worth. */
  settleWaitXP(): number;
  /** False when there is nothing to transfer. */
  transferWaitXP(total: number, done: () => void): boolean;
  /** Offers the card choices still owed and goes on after them; false when none are. */
  resolveBonusXP(goOn: () => void): boolean;
  cancelCountdown(): void;
  startCountdown(plan: AdvancePlan, startAt: number): boolean;
  tickCards(): void;
  hideBanner(): void;
  continueCampaign: LevelStartFlow['continueAt'];
  openCampaignMap(options: CampaignMapOptions): void;
  worldForLevel(globalLevel: number): JourneyWorldSpan | null | undefined;
  markMapTransition(): void;
}

/** Stands between a won level of an online match and the next one: the server says when it begins. */
export interface VersusLevelAdvance {
  /** A level of a match is won and waits for the others. */
  isPending(): boolean;
  opponentsFinished(challenge: MatchChallenge | null | undefined, plan?: AdvancePlan | null): boolean;
  reportFinished(plan?: AdvancePlan | null): boolean;
  reportAfterBonuses(): boolean;
  cancelScoreReport(): void;
  finishWaitXPTransfer(plan: AdvancePlan): void;
  completeLevel(plan: AdvancePlan): boolean;
  sync(challenge: MatchChallenge | null | undefined): boolean;
}
