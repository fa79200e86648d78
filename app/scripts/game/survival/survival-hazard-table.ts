export interface SurvivalHazardDef {
  /** The versus card whose attack it borrows. */
  readonly cardId: string;
  /** The survival level from which it may strike. */
  readonly unlockLevel: number;
  readonly weight: number;
  /** Turns between its announcement and its strike. */
  readonly warningTurns?: number;
  /** Quiet turns after it. */
  readonly recoveryTurns?: number;
}

/** What changes how the game obeys is announced a turn ahead. A roll walks the list in this order. */
export const SURVIVAL_HAZARD_DEFS: readonly SurvivalHazardDef[] = [
  { cardId: 'vs_hidenext', unlockLevel: 10, weight: 3 },
  { cardId: 'vs_wallup', unlockLevel: 15, weight: 2.5 },
  { cardId: 'vs_shrinkzone', unlockLevel: 20, weight: 1.5 },
  { cardId: 'vs_piece_rain', unlockLevel: 25, weight: 1.5, warningTurns: 1 },
  { cardId: 'vs_parasite_swarm', unlockLevel: 30, weight: 3 },
  { cardId: 'vs_fallspeed', unlockLevel: 35, weight: 1, warningTurns: 1 },
  { cardId: 'vs_mess', unlockLevel: 40, weight: 0.8 },
  { cardId: 'vs_reverse', unlockLevel: 45, weight: 0.8, warningTurns: 1 },
  { cardId: 'vs_board_flip', unlockLevel: 50, weight: 0.3, warningTurns: 1, recoveryTurns: 2 },
  { cardId: 'vs_hallucinations', unlockLevel: 55, weight: 0.6, warningTurns: 1 },
  { cardId: 'vs_steal_xp', unlockLevel: 60, weight: 1, warningTurns: 1 },
];

/** Turns for which the hide-next hazard covers the queue. */
export const SURVIVAL_HIDDEN_NEXT_TURNS = 10;

const LAST_CALM_LEVEL = 9;
const PERCENT_PER_LEVEL = 1.5;
const MAX_PERCENT = 20;

/** The chance that a turn brings any hazard. */
export const survivalHazardChancePercent = (level: number): number =>
  Math.min(MAX_PERCENT, Math.max(0, (Math.floor(level) - LAST_CALM_LEVEL) * PERCENT_PER_LEVEL));
