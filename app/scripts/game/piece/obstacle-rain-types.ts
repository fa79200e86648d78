import type { BlockType, Grid, SceneObject, ScenePoint } from '../board/types';

/** How one rain falls, and what becomes of its blocks. */
export interface ObstacleRainSettings {
  random?: () => number;
  grid(): Grid;
  rows: number;
  cols(): number;
  skullType: BlockType;
  obstacleTypes: () => readonly BlockType[];
  /** Columns that must receive no block now. */
  blockedCols(): readonly number[];
  createVisual(type: BlockType): SceneObject;
  removeVisual(obj: SceneObject): void;
  /** Makes a landed block part of the board. */
  landVisual(type: BlockType, obj: SceneObject, row: number, col: number): void;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(obj: SceneObject): void;
  /** The size of one rain. */
  minCount?: number;
  maxCount?: number;
  intervalMinSeconds?: number;
  intervalMaxSeconds?: number;
  /** Keeps a column to itself while a block falls into it. True unless told otherwise. */
  reserveInFlightColumns?: boolean;
}

export interface ObstacleRainSnapshot {
  remaining: number;
  untilNext: number;
  falling: { type: BlockType; col: number; row: number; elapsed: number; duration: number }[];
}

export interface ObstacleRain {
  /** Blocks still to come. */
  readonly pending: number;
  /** Blocks in the air. */
  readonly falling: number;
  canStart(): boolean;
  /** False when no column is safe. */
  start(options?: { append?: boolean; count?: number }): boolean;
  tick(seconds: number): void;
  /** Every column has moved by so many: what falls stays over its own, and each block is handed out to slide there. */
  shiftColumns(offset: number, slide: (obj: SceneObject, row: number, col: number) => void): void;
  stop(): void;
  capture(): ObstacleRainSnapshot;
  restore(saved: ObstacleRainSnapshot | null | undefined): void;
  /** `speed` is vertical, negative downward. */
  forEachFallingVisual(visitor: (obj: SceneObject, type: BlockType, speed: number) => void): void;
}
