import type { BlockType } from '../board/types';

export type MissionKind =
  'block' | 'simple' | 'air' | 'double' | 'triple' | 'any' | 'combo' | 'score' | 'duel_combo';
export type MissionLinkSize = 'simple' | 'air' | 'double' | 'triple' | 'any';

export interface Mission {
  kind: MissionKind;
  blockIdx?: BlockType;
  linkSize?: MissionLinkSize;
  comboSize?: number;
  /** Only a link to which both co-op players contributed counts. */
  team?: true;
  count: number;
  completed: number;
  /** Identity within the run. */
  _uid: number;
  assignee?: 'host' | 'guest';
  _removing?: boolean;
  /** Its progress still has to hurt the boss: that happens when the cascade ends. */
  _infernoPendingDamage?: boolean;
  _infernoStartedAt?: number;
}

/** A mission as level data, world packages and the editor store it. */
export interface AuthoredMission {
  kind: string;
  count?: number;
  blockIdx?: string | number;
  linkSize?: string;
  comboSize?: number;
  team?: boolean;
  assignee?: string;
}

export interface MissionState {
  /** Anything that is not a list is stored as an empty one. */
  currentMissions: Mission[];
  uid: number;
  nextUid(): number;
  /** Empties the list and keeps the counter. */
  reset(): void;
}

/** Where a completed level leads. */
export interface AdvancePlan {
  nextLevel?: number;
  infernoUnlock?: true;
  gameComplete?: true;
  practiceReturnReason?: 'completed' | 'world_completed';
  editorReturn?: true;
  versusLevel?: number;
  versusWorldEnd?: boolean;
  versusChallengeId?: string;
  versusRound?: number;
  versusFinishReporting?: boolean;
  versusFinishReported?: boolean;
  versusReporting?: boolean;
  versusReported?: boolean;
  versusFinalScore?: number;
  versusWaitXPTransferStarted?: boolean;
  versusWaitXPTransferDone?: boolean;
  versusAdvanceStarted?: boolean;
}

/** The gates between the last mission and the next level. */
export interface LevelCompletionState {
  pendingAdvance: AdvancePlan | null;
  /** The level clock does not count down. */
  timerFrozen: boolean;
  /** The board still has to finish the completion cascade. */
  pendingCascade: boolean;
  waitingForXPReward: boolean;
  /** Makes the commit happen once. */
  transitionStarted: boolean;
  /** The banner waits for the confirmation key or click. */
  waitingForSpace: boolean;
  advancingThroughMap: boolean;
  /** The run is over, won or lost: nothing more comes of its missions, and nothing sets it going again. */
  dismissed: boolean;
  reset(): void;
}
