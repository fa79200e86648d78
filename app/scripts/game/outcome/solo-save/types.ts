import type { EulerOrder } from 'three';
import type { BlackHoleState } from '../../blocks/black-hole/plan';
import type { SavedSkullShield } from '../../blocks/skull/shield-retention';
import type { BlockType } from '../../board/types';
import type { SavedAuxiliaryState } from './runtime';

/** The games that survive a closed window. */
export type SoloMode = 'campaign' | 'survival';

export type PlainRecord = Record<string, unknown>;

/** What only a block's scene object knows. */
export interface SavedCellVisual {
  lucky: boolean;
  /** Only on a board flip block. */
  boardFlipRemainingMs?: number;
  boardFlipIntervalMs?: number;
  position?: number[];
  scale?: number[];
  rotation?: [x: number, y: number, z: number, order: EulerOrder];
  frontAngle: number;
  oriented: boolean;
  /** As seen on screen: the object's turn and its face's together. */
  angle: number;
}

export interface SavedCell {
  type: BlockType;
  /** The cell's own fields; of the falling piece, also where it is. */
  data: PlainRecord;
  visual: SavedCellVisual;
}

export interface SavedPiece extends SavedCell {
  data: PlainRecord & { row: number; col: number; vy: number };
}

export interface SavedParasite {
  row: number;
  col: number;
  data: PlainRecord;
}

export interface SavedBoardEffects {
  holes?: BlackHoleState[];
  skullShields?: SavedSkullShield[];
}

/** Everything of a run but its board. The names come from their owners, and no two of them are the same. */
export interface SavedRunState extends PlainRecord {
  level: number;
  score: number;
  timeLeftMs: number | null;
  adminUsedForRun?: boolean | null;
  campaignWorldMode?: string;
  highscoreRunDurationSeconds?: number;
  survivalProgress?: object;
  survivalHazards?: object;
  bombDroughtCount?: number;
  hiddenRewards?: BlockType[];
  hideNextActive?: boolean;
  hideNextTurnsRemaining?: number;
  parasites?: SavedParasite[];
  boardEffects?: SavedBoardEffects;
  runtime?: SavedAuxiliaryState;
}

/** An interrupted game, as it lies in the store. */
export interface SoloSave {
  version: 1;
  mode: SoloMode;
  /** Milliseconds since the epoch. */
  savedAt: number;
  /** The world to launch it in. */
  worldRef: PlainRecord;
  board: {
    cols: number;
    /** Row 0 is the top. */
    grid: (SavedCell | null)[][];
    current: SavedPiece;
  };
  state: SavedRunState;
}
