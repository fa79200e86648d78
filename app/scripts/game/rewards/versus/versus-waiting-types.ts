import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { AdvancePlan } from '../../outcome/types';

export interface VersusLevelCountdownDeps
  extends Pick<RuntimeEnvironment, 'startInterval' | 'cancelInterval'> {
  currentPending(): AdvancePlan | null;
  /** The server's clock, in ms. */
  serverNow(): number;
  complete(plan: AdvancePlan): unknown;
  render(seconds: number): void;
}

/** Counts down on the banner of a won level to the moment at which the next one begins for everyone. */
export interface VersusLevelCountdown {
  /** True while it counts for this plan and this time. */
  start(plan: AdvancePlan, startAt: number): boolean;
  cancel(): void;
  readonly active: boolean;
  readonly pendingLevel: AdvancePlan | null;
}

export interface VersusWaitXPViewDeps {
  document: Document;
  /** What fills the experience bar. */
  getXPMax(): number;
}

export interface VersusWaitXPView {
  render(earned: number, pulseClass?: string): void;
  pulseHUD(): void;
  animateWrap(from: number, to: number): void;
  clearPulses(): void;
}

/** What one step of the transfer did to the experience bar. */
export interface StagedXP {
  previousXP: number;
  currentXP: number;
  /** The bar was filled and began anew. */
  wrapped: boolean;
}

export interface VersusWaitXPDeps
  extends VersusWaitXPView,
    Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout' | 'startInterval' | 'cancelInterval'> {
  now(): number;
  isPending(): boolean;
  opponentsFinished(): boolean;
  stageXP(points: number): StagedXP;
  playTick(): void;
}

/** Whoever waits for the others earns experience. */
export interface VersusWaitXPSession {
  forElapsed(ms: number): number;
  /** False when there is nobody to wait for. */
  start(): boolean;
  update(now: number): number;
  /** Ends the wait and answers what it was worth. */
  settle(): number;
  /** Pours the experience into the bar. False when there is none. */
  startTransfer(total: number, done: () => void): boolean;
  cancelTransfer(): void;
  cancel(): void;
  readonly earned: number;
  readonly active: boolean;
}
