/**
 * What a rival sees of a board. Lengths count from the board's centre, x to the right and y upwards; times are
 * the publisher's clock in milliseconds.
 */

export const STREAM_VERSION = 2;
export const MAX_ENTITIES = 384;

/** Wire units of one cell, and of scale 1. */
export const UNITS_PER_CELL = 64;
export const UNITS_PER_RADIAN = 1024;
export const FULL_OPACITY = 255;

export const SPRITE_PATTERN = /^[\w:.-]{1,80}$/;

type StillEntity = readonly [
  id: number,
  sprite: string,
  x: number,
  y: number,
  angle: number,
  scaleX: number,
  scaleY: number,
  opacity: number,
];

/** One visible thing on a board. Velocities are units per second; `velocityY` is negative in a fall. */
export type BoardEntity = readonly [...StillEntity, velocityX: number, velocityY: number];

/** The index of each field of an entity. */
export const ENTITY = Object.freeze({
  id: 0,
  sprite: 1,
  x: 2,
  y: 3,
  angle: 4,
  scaleX: 5,
  scaleY: 6,
  opacity: 7,
  velocityX: 8,
  velocityY: 9,
} as const);

/** The facts of a board. We always send all of them; a peer may stop after the activity. */
export type BoardMeta = readonly [
  cols: number,
  rows: number,
  level: number,
  score: number,
  activity: number,
  xp?: number,
  xpMax?: number,
  timeLeftMs?: number,
  timeLimitMs?: number,
  hallucinating?: number,
  rotation?: number,
];

/** The index of each field of the meta array. */
export const META = Object.freeze({
  cols: 0,
  rows: 1,
  level: 2,
  score: 3,
  activity: 4,
  xp: 5,
  xpMax: 6,
  timeLeftMs: 7,
  timeLimitMs: 8,
  hallucinating: 9,
  rotation: 10,
} as const);

/** One capture of a board. */
export interface BoardFrame {
  time: number;
  meta: BoardMeta;
  entities: readonly (BoardEntity | StillEntity)[];
}

/** An entity's id, a mask of the fields that changed, and their new values in rising order. */
export type EntityPatch = readonly [id: number, mask: number, ...values: (number | string)[]];

export interface BoardPacket {
  v: typeof STREAM_VERSION;
  /** Sequence: rises strictly, and may skip. */
  s: number;
  t: number;
  full?: BoardEntity[];
  m?: BoardMeta;
  /** The sequence of the state that a delta applies to. */
  b?: number;
  /** New and changed entities. */
  p?: (BoardEntity | EntityPatch)[];
  /** Ids of removed entities. */
  d?: number[];
}

/** What one watcher holds of a board. */
export interface BoardStreamState {
  entities: ReadonlyMap<number, BoardEntity>;
  /** For each entity, the time at which its position and velocity were last sent. */
  entityTimes: ReadonlyMap<number, number>;
  meta: BoardMeta;
  sequence: number;
  time: number;
}

/** The two latest states of a watched board. */
export interface BoardSample {
  previous: BoardStreamState | null;
  current: BoardStreamState;
  /** When `current` arrived, on the watcher's clock. */
  receivedAt: number;
}
