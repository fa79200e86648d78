/*
 * Turns loosely typed level data into an `EstimatedLevel` whose numbers the estimators can index
 * and divide by. `normalizeInput` fills in defaults for what is missing and forces each number
 * into its range, while `normalizedMission` does the same for a single mission. Odd entries in the
 * lists are kept in a default form and not dropped.
 */
import { BOARD_ROWS, MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../../rules/board-tuning';
import { isRecord } from '../../../rules/is-record';
import { clamp, finiteOr } from '../numbers';

/**
 * The type and the run-time check in `asLinkKind` both come from this list, so a new kind is added
 * here once.
 */
const LINK_KINDS = ['simple', 'air', 'double', 'triple', 'any'] as const;
export type LinkKind = (typeof LINK_KINDS)[number];

export type EstimatedMission =
  | { kind: 'block'; blockIdx: string; linkSize: LinkKind; count: number }
  | { kind: 'combo'; comboSize: number; team: boolean; count: number }
  | { kind: LinkKind; count: number };

export interface EstimatedCell {
  row: number;
  col: number;
  typeId: string;
  mysteryTargetId: string;
}

export interface EstimatedLevel {
  /** In order of appearance: a level with n types spawns the first n. */
  standardIds: string[];
  /**
   * At least 1 even without ids, because the spawn odds divide by it.
   */
  standardTypes: number;
  columns: number;
  /** For each cell of a normal fall. */
  fallMs: number;
  /**
   * Each percentage is clamped on its own, so together they may exceed 100.
   */
  specialPercents: Map<string, number>;
  cells: EstimatedCell[];
  missions: EstimatedMission[];
}

/** Any member may be missing or odd. */
export type LevelTimeInput = Partial<Record<keyof EstimatedLevel, unknown>>;

const asRecord = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {});
const asList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
const asText = (value: unknown): string => String(value ?? '');
/**
 * Anything unknown becomes `simple`, so a mission of kind `score` is estimated as pairs.
 */
const asLinkKind = (value: unknown): LinkKind => LINK_KINDS.find((kind) => kind === value) ?? 'simple';

/**
 * Rounds down before clamping: a count of 2.9 becomes 2, and one of 0.5 becomes 0 and then 1.
 */
const whole = (value: unknown, fallback: number, least: number, most = Infinity): number =>
  clamp(Math.floor(finiteOr(value, fallback)), least, most);

function normalizedMission(source: unknown): EstimatedMission {
  const mission = asRecord(source);
  const { kind } = mission;
  const count = whole(mission.count, 1, 1);
  if (kind === 'block') {
    return { kind, blockIdx: asText(mission.blockIdx), linkSize: asLinkKind(mission.linkSize), count };
  }
  if (kind === 'combo') {
    // The lower bound of 2 keeps `comboSize - 2` from going negative in the combo estimate.
    return { kind, comboSize: whole(mission.comboSize, 2, 2, 10), team: mission.team === true, count };
  }
  return { kind: asLinkKind(kind), count };
}

export function normalizeInput(source: LevelTimeInput | null | undefined): EstimatedLevel {
  const input = source ?? {};
  const standardIds = asList(input.standardIds).map(asText);
  const mostTypes = Math.max(1, standardIds.length);
  // Settled before the cells, whose columns are clamped to it: column 11 on a board of 8 becomes
  // 7.
  const columns = whole(input.columns, 8, MIN_BOARD_COLS, MAX_BOARD_COLS);
  return {
    standardIds,
    standardTypes: whole(input.standardTypes, mostTypes, 1, mostTypes),
    columns,
    fallMs: clamp(finiteOr(input.fallMs, 250), 62.5, 500),
    specialPercents: new Map(
      Object.entries(asRecord(input.specialPercents)).map(([id, percent]) => [id, clamp(percent, 0, 100)]),
    ),
    cells: asList(input.cells)
      .map(asRecord)
      .map((cell) => ({
        row: whole(cell.row, 0, 0, BOARD_ROWS - 1),
        col: whole(cell.col, 0, 0, columns - 1),
        typeId: asText(cell.typeId),
        mysteryTargetId: asText(cell.mysteryTargetId),
      })),
    missions: asList(input.missions).map(normalizedMission),
  };
}
