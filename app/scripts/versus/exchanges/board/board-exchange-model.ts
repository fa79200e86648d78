/*
 * Defines the form in which a board travels, makes it from live cells and checks it on arrival.
 * Capture drops fields that can't travel, while the check refuses the whole snapshot for a single
 * one. References to black hole cores become row and column pairs, since objects can't be sent.
 * Capture doesn't judge its own result, so it has to go through `normalizeBoardExchangeSnapshot`
 * before use.
 */
import { BLACK_HOLE_INTERVAL_MS } from '../../../game/blocks/black-hole/bounds';
import type { BlackHoleField } from '../../../game/blocks/black-hole/field';
import { BOARD_FLIP_INTERVAL_MS, flipClockOf } from '../../../game/blocks/board-flip/timing';
import { isObstacleKind } from '../../../game/board/cell-type';
import type { BoardCell, Grid } from '../../../game/board/types';
import type { FallingPiece } from '../../../game/piece/types';
import { blockLook } from '../../../game/render/block-look';
import { isRecord } from '../../../rules/is-record';

/** With its envelope, a snapshot must fit the 24 KiB that the relay takes for one event. */
export const MAX_PAYLOAD_CHARS = 22000;
/**
 * Counts every field of a record, `_owner` and the glow included, so a cell with 33 fields makes
 * the snapshot invalid.
 */
export const MAX_CELL_FIELDS = 32;
const MAX_TEXT_CHARS = 80;
const MAX_MAGNITUDE = 1e9;
const MAX_HOLES = 24;
const MAX_ABSORBED = 1000;

/**
 * One leading letter or underscore and up to 39 more characters: 40 in all.
 */
const FIELD_NAME = /^[A-Za-z_]\w{0,39}$/;
/**
 * The first two hold live objects. The others could reach an object's prototype when fields are
 * copied by name.
 */
const LOCAL_FIELDS: ReadonlySet<string> = new Set([
  'obj',
  '_blackHoleOwner',
  '__proto__',
  'prototype',
  'constructor',
]);

type Slot = [row: number, col: number];

/** How the clock of a flip block stands. */
interface FlipTime {
  boardFlipIntervalMs?: number;
  boardFlipRemainingMs?: number;
}

export interface CellRecord extends Omit<BoardCell, 'obj' | '_blackHoleOwner'>, FlipTime {
  _visualLuckyGlow?: true;
  /** Of a black hole's segment: where its core lies. */
  _owner?: Slot;
}

export interface PieceRecord extends Omit<FallingPiece, 'obj'>, FlipTime {
  _visualLuckyGlow?: true;
  rotationZ: number;
}

export interface HoleRecord {
  owner: Slot;
  size: number;
  absorbed: number;
  elapsedMs: number;
}

/** A whole board as it travels to the rival. */
export interface BoardExchangeSnapshot {
  cols: number;
  rows: number;
  cells: (CellRecord | null)[][];
  current: PieceRecord | null;
  holes: HoleRecord[];
}

export interface LiveBoard {
  grid: Grid;
  cols: number;
  rows: number;
  current: FallingPiece | null;
  holeStates: ReturnType<BlackHoleField['states']>;
}

export interface BoardExchangeBounds {
  rows: number;
  minCols: number;
  maxCols: number;
  typeCount: number;
}

/**
 * Both ends are included. NaN fails both comparisons and so never passes.
 */
const isWithin = (value: unknown, least: number, most: number): value is number =>
  typeof value === 'number' && value >= least && value <= most;

const isWhole = (value: unknown, least: number, most: number): value is number =>
  Number.isInteger(value) && isWithin(value, least, most);

const isScalar = (value: unknown): boolean =>
  value === null ||
  typeof value === 'boolean' ||
  isWithin(value, -MAX_MAGNITUDE, MAX_MAGNITUDE) ||
  (typeof value === 'string' && value.length <= MAX_TEXT_CHARS);

/**
 * Used on both sides: as a filter in `recordOf`, as a condition in `isCell`. A change here alters
 * what is sent and what is accepted alike.
 */
const travels = ([name, value]: [string, unknown]): boolean =>
  FIELD_NAME.test(name) && !LOCAL_FIELDS.has(name) && isScalar(value);

function recordOf<Live extends BoardCell | FallingPiece>(live: Live) {
  // Nested objects, functions, undefined and numbers beyond the limit fall out silently here.
  const record = Object.fromEntries(Object.entries(live).filter(travels));
  if (blockLook(live.obj).luckyGlow) record._visualLuckyGlow = true;
  const clock = flipClockOf(live.obj);
  // The glow and the flip clock live on the scene object, not on the cell, so they have to be
  // added by hand. A clock that hasn't stored its times yet is sent with the default interval and
  // all of it remaining.
  if (clock.updateBoardFlipClock) {
    record.boardFlipIntervalMs = clock.boardFlipIntervalMs ?? BOARD_FLIP_INTERVAL_MS;
    record.boardFlipRemainingMs = clock.boardFlipRemainingMs ?? record.boardFlipIntervalMs;
  }
  return record as Omit<Live, 'obj'>;
}

/** Doesn't check what it makes. */
export function captureBoardExchangeSnapshot(board: LiveBoard): BoardExchangeSnapshot {
  const { grid, cols, rows, current, holeStates } = board;
  // Keyed by the cell itself and filled in a pass of its own, because a segment may lie above its
  // core and needs the core's slot by then.
  const cores = new Map<BoardCell, Slot>();
  grid.forEach((cells, row) => {
    cells.forEach((cell, col) => {
      if (cell?.kind === 'black_hole' && !cell._blackHoleSegment) cores.set(cell, [row, col]);
    });
  });

  function cellRecord(cell: BoardCell | null | undefined): CellRecord | null {
    if (!cell) return null;
    // A segment whose core is no longer on the grid is sent without `_owner`.
    const owner = cell._blackHoleSegment && cell._blackHoleOwner && cores.get(cell._blackHoleOwner);
    return owner ? { ...recordOf(cell), _owner: owner } : recordOf(cell);
  }

  return {
    cols,
    rows,
    cells: Array.from({ length: rows }, (_, row) =>
      Array.from({ length: cols }, (_, col) => cellRecord(grid[row]?.[col])),
    ),
    current: current && { ...recordOf(current), vy: current.vy, rotationZ: current.obj.rotation.z || 0 },
    holes: holeStates.flatMap(([core, { size, absorbed, elapsedMs }]) => {
      // States whose core has left the grid are dropped, since a hole record without a slot
      // couldn't be matched again.
      const owner = cores.get(core);
      return owner ? [{ owner, size, absorbed, elapsedMs }] : [];
    }),
  };
}

function isSnapshot(raw: unknown, { rows, minCols, maxCols, typeCount }: BoardExchangeBounds): boolean {
  // The row count must be equal, while the column count may differ from the live board's as long
  // as it is within the bounds.
  if (!isRecord(raw) || raw.rows !== rows) return false;
  const { cols, cells, current, holes } = raw;
  if (!isWhole(cols, minCols, maxCols) || !Array.isArray(cells) || cells.length !== rows) return false;

  const isSlot = (slot: unknown): slot is Slot =>
    Array.isArray(slot) &&
    slot.length === 2 &&
    isWhole(slot[0], 0, rows - 1) &&
    isWhole(slot[1], 0, cols - 1);

  function isCell(cell: unknown): cell is Record<string, unknown> {
    if (!isRecord(cell)) return false;
    // A cell needs a type from 0 to `typeCount` - 1, so 0 to 19 for 20 types. Without a type, its
    // kind must be an obstacle.
    const fields = Object.entries(cell);
    const known =
      (cell.type ?? null) === null ? isObstacleKind(cell.kind) : isWhole(cell.type, 0, typeCount - 1);
    return (
      known &&
      fields.length <= MAX_CELL_FIELDS &&
      fields.every((field) => (field[0] === '_owner' ? isSlot(field[1]) : travels(field)))
    );
  }

  const isRow = (row: unknown): boolean =>
    Array.isArray(row) && row.length === cols && row.every((cell) => cell === null || isCell(cell));

  // Stricter than a cell: an obstacle without a type passes `isCell` but can't be a falling piece.
  const isPiece = (piece: unknown): boolean =>
    isCell(piece) &&
    Number.isInteger(piece.type) &&
    isSlot([piece.row, piece.col]) &&
    Number.isFinite(piece.vy);

  // The owner must be a black hole in the same snapshot. The size can't exceed the shorter side:
  // with 20 rows and 10 columns, 1 to 10.
  const isHole = (hole: unknown): boolean =>
    isRecord(hole) &&
    isSlot(hole.owner) &&
    cells[hole.owner[0]][hole.owner[1]]?.kind === 'black_hole' &&
    isWhole(hole.size, 1, Math.min(rows, cols)) &&
    isWhole(hole.absorbed, 0, MAX_ABSORBED) &&
    isWithin(hole.elapsedMs, 0, BLACK_HOLE_INTERVAL_MS);

  // The order matters: `isHole` indexes into `cells`, which is sound only once every row has
  // passed.
  return (
    cells.every(isRow) &&
    ((current ?? null) === null || isPiece(current)) &&
    Array.isArray(holes) &&
    holes.length <= MAX_HOLES &&
    holes.every(isHole)
  );
}

/** A copy that shares nothing with `raw`; null when anything in it can't be true. */
export function normalizeBoardExchangeSnapshot(
  raw: unknown,
  bounds: BoardExchangeBounds,
): BoardExchangeSnapshot | null {
  // Input that can't be turned into text, such as a cyclic object, throws on the way. That counts
  // as invalid and doesn't reach the caller.
  try {
    if (!isSnapshot(raw, bounds)) return null;
    const text = JSON.stringify(raw);
    // A text of exactly 22000 characters still passes; one more gives null.
    return text.length <= MAX_PAYLOAD_CHARS ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}
