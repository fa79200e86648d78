import type { PreloadOptions } from '../../../runtime/decoded-image-cache';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { CardStateFields, OfferedCard } from '../../cards/types';
import type { RunMode } from '../../engine/types';
import type { LevelCompletionState } from '../../outcome/types';
import type { CardOfferOptions, CardOfferSource } from '../../piece/versus-random';
import type { ExperienceFlowSession } from './experience-flow-session';
import type { ExperienceState } from './experience-state';

/** Shows a hint, if there is one to show: true, and `onClose` runs once the player has closed it. */
export type ShowPendingHint = (onClose: () => void) => boolean;

/** What the flow of rewards asks of the rest of the game. */
export interface ExperienceRewardActions {
  /** Settles when every picture has been tried. */
  preloadAssets(addresses: readonly string[], options: PreloadOptions): Promise<unknown>;
  boostedAmount(points: number): number;
  onEarned(points: number): void;
  updateUI(): void;
  /** Empties the bar at one stroke. */
  resetXPBarInstantly(): void;
  trailerCaptureMode(): boolean;
  trailerUpgradeShowcaseArmed(): boolean;
  boardResolutionBlocking(): boolean;
  earthquakeActive(): boolean;
  bombEarthquakeQueued(): boolean;
  earthquakeResolutionPending(): boolean;
  /** Something else has the player's attention, and a choice under it would get his keys unseen. */
  screenTaken(): boolean;
  rollSynchronizedOffer(source: CardOfferSource, options?: CardOfferOptions): OfferedCard[];
  /** False when no dialog opened. */
  showDialog(hand: OfferedCard[]): boolean;
  cancelVersusSkipCountdown(): void;
  releaseReroll(): void;
  /** False when there is no dialog. */
  resetView(document: Document): boolean;
  releaseView(document: Document): void;
  releaseDecodedCardImages(): void;
  resumeGameplayIfNotPaused(): void;
  showPendingSecretHint: ShowPendingHint;
  showLegendarySecretsTip: ShowPendingHint;
  showPendingUpgradeCardsTip: ShowPendingHint;
  nudgePendingLevelCompletion(): void;
  presentLevelCompletion(): void;
}

export interface ExperienceRewardDeps extends Pick<RuntimeEnvironment, 'document' | 'cancelTimeout'> {
  xpState: ExperienceState;
  cardState: Pick<CardStateFields, 'pendingCardRoll'>;
  flowSession: ExperienceFlowSession;
  /** The pictures on the cards of a hand. */
  cardAssets(hand: readonly OfferedCard[]): readonly string[];
  levelCompletion: Pick<
    LevelCompletionState,
    'waitingForXPReward' | 'timerFrozen' | 'pendingAdvance' | 'pendingCascade'
  >;
  runMode: Pick<RunMode, 'running'>;
  hudAwards: { readonly pendingXPFlightAwards: number };
  constants: { assetWaitMs: number; revealDelayMs: number };
  actions: ExperienceRewardActions;
}

/** Turns points into experience, and a full bar into a choice. */
export interface ExperienceProgress {
  add(points: number, options?: { alreadyBoosted?: boolean }): void;
  /** Pours what waits into the bar. True when that queued a choice. */
  drain(): boolean;
  /** For points between two levels: the choices that they earn wait for the next level. */
  stageDeferredLevelBonus(points: number): boolean;
  /** True when the level has to wait: `continuation` begins it, once every staged choice is made. */
  resolveLevelBonusAtStart(continuation?: (() => void) | null): boolean;
}

/** Draws a hand and opens the choice, as soon as the board allows it. */
export interface ExperienceRewardQueue {
  prepareAssets(hand: readonly OfferedCard[]): Promise<boolean>;
  /** False when there can't be a choice now. One that the board holds up is owed. */
  queue(deferredChoice?: boolean): boolean;
  boardResolutionBlocking(): boolean;
  shouldDefer(): boolean;
  /** Queues the owed choice once nothing holds it up. */
  flushDeferredIfReady(): boolean;
}

/** Ends a choice, however it ends, and goes on with what comes next. */
export interface ExperienceRewardLifecycle {
  resetDialogDom(): void;
  abortForMatchEnd(): void;
  /** Offers a choice again that failed. */
  recover(): void;
  /** Both answer false when it is up to the caller to go on with ordinary play. */
  continueAfterDialog(): boolean;
  finishDialogAndContinue(): boolean;
}

/** Holds a completed level back while its experience is on the way. */
export interface ExperienceCompletionBridge {
  blocksLevelCompletion(): boolean;
  resumeLevelStartIfReady(): boolean;
  holdLevelCompletionIfNeeded(): boolean;
  /** True when it took the level over. */
  continueLevelCompletion(): boolean;
}

export interface ExperienceRewardDomain {
  progress: ExperienceProgress;
  queue: ExperienceRewardQueue;
  lifecycle: ExperienceRewardLifecycle;
  completion: ExperienceCompletionBridge;
}
