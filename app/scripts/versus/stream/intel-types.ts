import type { MissionKind, MissionLinkSize } from '../../game/outcome/types';

/** The most cards, effects or items that a player tells of. */
export const MAX_INTEL_ENTRIES = 64;
export const MAX_INTEL_MISSIONS = 5;

export const VERSUS_RANK_PROGRESS_MAX = 1_000_000;
export const RANK_PROGRESS_FIELDS = [
  'missionProgress',
  'xpProgress',
  'pointsProgress',
  'comboProgress',
] as const;

export interface IntelCard {
  id: string;
  /** Whole levels left. */
  remaining: number;
  /** Waits for the next level. */
  pending?: true;
  seconds?: number;
}

export interface IntelEffect {
  id: string;
  /** Levels left of a card, turns left of an attack. */
  remaining: number;
  /** A rival's attack, and not a card of one's own. */
  status?: true;
  seconds?: number;
}

export interface IntelMission {
  kind: MissionKind;
  count: number;
  completed: number;
  /** A block's index, or its id. */
  blockIdx?: number | string;
  linkSize?: MissionLinkSize;
  comboSize?: number;
  team?: true;
}

export interface IntelHealth {
  current: number;
  max: number;
}

/** What a player tells the watchers beside the board. */
export interface IntelPayload {
  v: 1;
  cards: IntelCard[];
  effects: IntelEffect[];
  /** Item kinds, and "card:" with the id of a card item. */
  items: string[];
  missions: IntelMission[];
  iceBootActive?: true;
  hookShieldActive?: true;
  /** In a deathmatch only. */
  health?: IntelHealth;
}

/** A rival's payload after its check. */
export interface NormalizedIntel extends Omit<IntelPayload, 'v' | 'effects' | 'health'> {
  effects?: IntelEffect[];
  health: IntelHealth | null;
}

/** All that a bot knows of a rival. */
export interface BotSummary {
  v: 1;
  cols: number;
  rows: number;
  /** The highest occupied row; the row count on an empty board. */
  top: number;
  occupied: number;
  /** Cells that a board clear would remove. */
  clearable: number;
  activity: number;
  score: number;
  xp: number;
  xpMax: number;
  intel: IntelPayload;
}

/** A rival's attack that acts on the local board. */
export interface AttackEffect {
  /** The attack's card. */
  id: string;
  /** Turns left; 0 when it doesn't count turns. */
  remaining: number;
  seconds?: number;
}

/** The numbers that order the players of a match. Progress is counted in millionths. */
export interface RankValues {
  level: number;
  score: number;
  xpProgress?: number;
  health?: number;
  missionProgress?: number;
  pointsProgress?: number;
  comboProgress?: number;
}

export interface RankRecord extends RankValues {
  effects: readonly IntelEffect[];
  iceBootActive: boolean;
  hookShieldActive: boolean;
}
