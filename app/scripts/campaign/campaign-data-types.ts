import type { AuthoredMission } from '../game/outcome/types';

/** A text, or one text for each language ("en", "es", "zh-CN"). */
export type LocalizedContent = string | Partial<Record<string, string>>;

export interface AuthoredCellRecord {
  type: string | number;
  hiddenReward?: string | number;
  hiddenRewardType?: string | number;
  reward?: string | number;
  mysteryTarget?: string | number;
  mysteryTargetType?: string | number;
  brickColor?: string;
  /** Only true counts: a fixed obstacle or ice that falls. */
  gravity?: boolean;
  blackHoleSize?: number;
  boardFlipIntervalMs?: number | 'random';
}

/** A block id, a block type, or either with details. */
export type AuthoredCell = string | number | AuthoredCellRecord;

/** Cells by "row,col"; row 0 is the top row. */
export type AuthoredBoard = Record<string, AuthoredCell>;

export interface AuthoredSecret {
  pattern: AuthoredBoard;
  /** By column. */
  rewards: Record<string, AuthoredCell>;
}

/** What a level may set, and what its co-op variant may set differently. */
export interface LevelSettings {
  cols?: number;
  fallMs?: number;
  /** Null, 0 or less: unlimited. */
  timeMs?: number | null;
  timeUnlimited?: boolean;
  maxTypes?: number | null;
  allowedSpecials?: Record<string, boolean>;
  specialSpawnChance?: number | null;
  specialSpawnPercents?: Record<string, number>;
  hint?: LocalizedContent;
  secret?: AuthoredSecret;
  /** Takes the place of the board kept in the record's own `cells`. */
  cells?: AuthoredBoard;
}

export interface LevelEntry extends LevelSettings {
  id?: string | number;
  title?: LocalizedContent;
  label?: LocalizedContent;
  name?: LocalizedContent;
  missions?: AuthoredMission[];
  coopMissions?: AuthoredMission[];
  coopConfig?: LevelSettings | null;
}

export interface WorldEntry {
  id?: number | string;
  worldId?: string;
  key?: string;
  assetKey?: string;
  name?: LocalizedContent;
  levels?: LevelEntry[];
  musicTheme?: string;
  /** "campaign" marks a world of the official campaign. */
  userId?: string;
  /** Number of an official world while it is played on its own. */
  _campaignWorldNum?: number;
  /** A player's world is in the catalogue once he has published it and it has been approved. */
  isPublic?: boolean;
  approved?: boolean;
  accent?: string;
  mapCustom?: boolean;
  mapKey?: string;
  mapTs?: number;
  bgCustom?: boolean;
  bgKey?: string;
  bgExt?: string;
  bgTs?: number;
  cells?: Record<string, AuthoredBoard>;
}

/** Worlds in play order, and their boards by "<world id>:<level id>". */
export interface CampaignData {
  worlds: WorldEntry[];
  cells?: Record<string, AuthoredBoard>;
  [field: string]: unknown;
}
