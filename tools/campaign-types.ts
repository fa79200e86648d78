// The campaign as its level sources give it. Names of blocks are plain texts here: the check finds the wrong ones.

export type Language = 'en' | 'es' | 'zh-CN';
export type Localized = Record<Language, string>;

export interface CellDetails {
  type: string;
  hiddenReward?: string;
  mysteryTarget?: string;
  brickColor?: string;
  /** Never in a source: the saved form marks an obstacle that stands on another. */
  gravity?: boolean;
  boardFlipIntervalMs?: number;
}

export type Cell = string | CellDetails;
/** Cells by "row,col". */
export type Board = Record<string, Cell>;
export type Pattern = Record<string, string>;

export interface Secret {
  pattern: Pattern;
  /** By column. */
  rewards: Record<string, string>;
}

export interface Goal {
  kind: string;
  count: number;
  blockIdx?: string;
  linkSize?: string;
  comboSize?: number;
  team?: boolean;
  assignee?: string;
}

export interface Settings {
  cols: number;
  maxTypes?: number;
  fallMs?: number;
  /** Null for a level without a clock. */
  timeMs?: number | null;
}

export interface Falls {
  allowedSpecials: Record<string, boolean>;
  specialSpawnPercents: Record<string, number>;
}

/** What may differ when two play. */
interface Rules extends Settings, Falls {
  hint?: Localized;
  secret?: Secret | null;
}

export interface CoopConfig extends Partial<Rules> {
  cells?: Board;
}

export interface Level extends Rules {
  id: string;
  title: Localized;
  missions: Goal[];
  coopMissions?: Goal[];
  coopConfig?: CoopConfig;
}

export interface World {
  id: number;
  key: string;
  name: Localized;
  userId: string;
  levels: Level[];
}

export interface Campaign {
  worlds: World[];
  /** The boards by "world id:level id". */
  cells: Record<string, Board>;
}
