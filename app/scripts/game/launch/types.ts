import type { BlockType } from '../board/types';

export interface SecretPatternCell {
  row: number;
  col: number;
  type: BlockType;
}

export interface LevelSecret {
  pattern: SecretPatternCell[];
  /** The value is the authored cell, with all its details. */
  rewards: { col: number; type: BlockType; value?: unknown }[];
}

/** The level in force. Replaced as a whole at every level load. */
export interface ActiveLevelConfig {
  /** "<world>.<level>", or the mode's name in deathmatch, survival and the boss encounter. */
  id: string;
  /** 1-based position in the whole run of the active world data. */
  globalLevel: number;
  world: number | string;
  worldKey: string;
  musicTheme: string;
  worldName: string;
  levelTitle?: string;
  level: number;
  /** Milliseconds per cell. */
  fallMs: number;
  boardCols: number;
  /** 0, negative or null: unlimited. */
  timeMs: number | null;
  /** Number of standard symbols that may spawn. */
  maxTypes: number;
  allowedSpecials: Record<string, boolean> | null;
  specialSpawnChance: number;
  /** Takes precedence over `specialSpawnChance` when present. */
  specialSpawnPercents: Record<string, number> | null;
  hint: string;
  secret: LevelSecret | null;
  survival?: true;
  inferno?: true;
  completedMinutes?: number;
  hasSteampunkGear?: boolean;
}
