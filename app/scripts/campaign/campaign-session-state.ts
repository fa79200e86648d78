import type { TimerHandle } from '../runtime/runtime-environment-types';

export type CampaignWorldMode = 'campaign' | 'practice';
export type PracticeSelectionKind = 'world' | 'level';

/** Where a practice game returns. */
export interface PracticeReturnContext {
  source: 'campaign_map';
  selectedWorldId: number;
  globalLevel: number;
  selectionKind: PracticeSelectionKind;
  /** The player practises the world from its first level to its last. */
  wholeWorld: boolean;
  worldStartGlobalLevel: number;
  worldEndGlobalLevel: number;
}

/** How the map hands a departure to whoever opened it between two levels. */
export type CampaignStartOverride = (
  selectedLevel?: number,
  options?: { deferIntro: true; revealGate: PromiseLike<unknown>; isCurrent(): boolean },
) => unknown;

/** What the map, the start of a game and the level flow share. Read and written in place. */
export interface CampaignSessionState {
  /** The world that the HUD last showed. */
  currentWorldNum: number | string;
  /** The running game may record progress. */
  progressEligible: boolean;
  infernoUnlockPending: boolean;
  /** Who has won the way to the boss; absent for a guest. */
  infernoUnlockedBy?: string;

  selectedWorldId: number;
  /** The level on which the map's pawn stands; null on a fresh entry. */
  selectedGlobalLevel: number | null;
  /** A start or a jump of the pawn is under way: the map takes no input. */
  selecting: boolean;
  startTimer: TimerHandle | null;
  startOverride: CampaignStartOverride | null;
  returnToEditor: boolean;
  allowBack: boolean;
  routeLayoutRaf: number;
  worldMode: CampaignWorldMode;
  /** An administrator sees every level as open. */
  unlockAllPreview: boolean;

  practiceSelectedGlobalLevel: number;
  practiceSelectionKind: PracticeSelectionKind;
  practiceStartPending: boolean;
  practicePopoverTimer: TimerHandle | null;
  practicePopoverPositionRaf: number;
  /** 0 plays, 1 plays with chosen upgrades. */
  practicePopoverActionIdx: number;
  practiceLastPopoverActionIdx: number;
  practiceReturnContext: PracticeReturnContext | null;

  /** Set by the visit under way: the map departs by itself. */
  autoContinue?: boolean;
  returnAction?: (() => unknown) | null;
  /** The name of a community campaign, else empty. */
  communityTitle?: string;
}

export function createCampaignSessionState(): CampaignSessionState {
  return {
    currentWorldNum: 1,
    progressEligible: false,
    infernoUnlockPending: false,
    selectedWorldId: 1,
    selectedGlobalLevel: null,
    selecting: false,
    startTimer: null,
    startOverride: null,
    returnToEditor: false,
    allowBack: false,
    routeLayoutRaf: 0,
    worldMode: 'campaign',
    unlockAllPreview: false,
    practiceSelectedGlobalLevel: 1,
    practiceSelectionKind: 'world',
    practiceStartPending: false,
    practicePopoverTimer: null,
    practicePopoverPositionRaf: 0,
    practicePopoverActionIdx: 0,
    practiceLastPopoverActionIdx: 0,
    practiceReturnContext: null,
  };
}
