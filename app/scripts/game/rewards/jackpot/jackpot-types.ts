import type { InventoryItem } from '../../../inventory/types';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { JackpotRewardNotice } from '../../blocks/treasure-reward-session';
import type { BlockType, CascadeState, JackpotTarget } from '../../board/types';
import type { ActiveCard } from '../../cards/types';

export const JACKPOT_REEL_COUNT = 3;

/** One symbol of the strip. All reels of a round carry the same strip. */
export interface JackpotSymbol {
  /** The block's id; symbols are compared by it. */
  key: string;
  type: BlockType;
  /** `standard`, or the mechanic of a special block. */
  kind: string;
  asset: string;
  points: number;
}

/** A reel. Its positions count symbols from the start of the strip, over and over. */
export interface JackpotReel {
  el: HTMLElement;
  /** Each shows one of the five symbols around the centre. */
  images: readonly HTMLImageElement[];
  symbols: readonly JackpotSymbol[];
  /** The symbol at the centre is the one at floor(phase), modulo the strip's length. */
  phase: number;
  spinStartPhase: number;
  /** Symbols per second. */
  speed: number;
  spinning: boolean;
  stopping: boolean;
  stopped: boolean;
  stopFrom: number;
  /** A whole number. */
  stopTo: number;
  stopStartedAt: number;
  stopDuration: number;
}

export const JACKPOT_TIERS = ['none', 'win', 'exact', 'special', 'skull'] as const;
export type JackpotTier = (typeof JACKPOT_TIERS)[number];

export const JACKPOT_RESULT_STATES = ['prize', 'no-prize', 'fatal'] as const;
export type JackpotResultState = (typeof JACKPOT_RESULT_STATES)[number];

export const JACKPOT_RESULT_VARIANTS = [
  'jackpot-score-prize',
  'jackpot-potion-prize',
  'jackpot-hourglass-prize',
  'jackpot-skull-penalty',
  'jackpot-luck-save',
] as const;
export type JackpotResultVariant = (typeof JACKPOT_RESULT_VARIANTS)[number];

/** What the machine tells at the end of a round. */
export interface JackpotResult {
  label: string;
  value: string;
  state: JackpotResultState;
  variant?: JackpotResultVariant;
}

export interface JackpotOutcome {
  tier: JackpotTier;
  /** How long the result is shown. */
  holdMs: number;
}

/** What the owner of a shared round sends along with the last stop. */
export interface SharedJackpotOutcome extends JackpotOutcome {
  result: JackpotResult | null;
}

/** One round of a shared jackpot, the same on both screens. */
export interface JackpotSharedConfig {
  /** The strip, in its order. */
  symbolTypes: BlockType[];
  /** One number from 0 to 1 for each reel: where it starts to spin. */
  phases: number[];
  speed: number;
  /** Milliseconds to stop one reel, and the segments of its bar. */
  timeLimit: number;
  segments: number;
}

/** The cards of the player who has won a shared jackpot. */
export interface JackpotEffects {
  brakeStacks: number;
  timeStacks: number;
  /** A fraction. */
  luckAssistPercent: number;
  luckCount: number;
  activeCards: ActiveCard[];
}

/** Tells the partner's screen where a reel comes to rest. */
export interface JackpotStopAction {
  op: 'stop';
  /** Counted from 1. */
  round: number;
  index: number;
  phase: number;
  stopAt: number;
  key: string;
  /** Only with the last reel. */
  outcome?: SharedJackpotOutcome | null;
}

export type JackpotNotice = JackpotRewardNotice<InventoryItem>;

/** The rounds that one cascade has won. */
export interface JackpotSequence {
  /** Still to play, in the order of the links. */
  queue: (JackpotTarget | BlockType)[];
  /** Takes the held link scores and the bonuses. */
  cascadeState: CascadeState;
  /** Called once, after the overlay has closed. */
  continuation: (() => void) | null;
  /** The rounds play themselves, and win. */
  trailerAutoPerfect: boolean;
  /** Shown after the machine has closed. */
  rewardNotices: JackpotNotice[];

  /** Both players of a co-op game see it. The fields below come with it. */
  shared?: boolean;
  /** This player only watches. */
  spectator?: boolean;
  configs?: JackpotSharedConfig[];
  /** Rounds taken so far. */
  roundIndex?: number;
  effects?: JackpotEffects | null;
  /** Called once, when the first round is ready to spin. */
  onReady?: (() => void) | null;
  /** Both players are ready. */
  coopStarted?: boolean;
}

/** The round on screen. Times are those of the performance clock; 0 stands for a timer that isn't set. */
export interface JackpotRound {
  /** Set from the preparation until the result has been shown. */
  active: boolean;
  /** The player may stop the next reel. */
  inputReady: boolean;
  targetType: BlockType;
  targetKey: string;
  reels: JackpotReel[];
  /** Reels stop from left to right. */
  nextReel: number;
  stoppedSymbols: JackpotSymbol[];
  lastFrame: number;
  /** All reels have stopped, and the result is about to follow. */
  resultScheduled: boolean;
  /** The outcome has been applied. */
  resolved: boolean;
  /** The link's points, held back until the round is over. */
  heldLinkScore: number;
  heldLinkScoreApplied: boolean;
  /** The reels have begun to spin. */
  started: boolean;
  /** The pause menu holds the round. */
  paused: boolean;
  startTimer: TimerHandle;
  resolveTimer: TimerHandle;
  holdTimer: TimerHandle;
  raf: number;

  reelTimerEnabled: boolean;
  reelTimerId: TimerHandle;
  reelDeadline: number;
  reelTimeLimitMs: number;
  reelTimeSegmentCount: number;
  /** Segments that have been announced as spent. */
  reelTimerConsumedSegments: number;
  /** The player's stops are ignored until then: the time limit has just stopped a reel. */
  autoStopInputGuardUntil: number;

  introPreview: boolean;
  previewEndsAt: number;
  /** Stops itself on the target. */
  autoPerfect: boolean;
  autoStopTimers: TimerHandle[];
  /** The symbols on which an administrator has the reels stop. They wait for the reels to move. */
  forcedKeys: readonly string[] | null;

  spectator: boolean;
  sharedConfig: JackpotSharedConfig | null;
  /** The round's number within a shared sequence, from 1. */
  sharedRound: number;
  /** Ready, and waiting for the other player. */
  pendingCoopStart: boolean;
  /** Decided with the last stop, ahead of the animation. */
  coopOutcome: SharedJackpotOutcome | null;
  coopResult: JackpotResult | null;
  preparingOutcome: boolean;
}
