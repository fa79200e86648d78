import { z } from 'zod';
import type { AuthoredBoard, LevelEntry } from '../../app/scripts/campaign/campaign-data-types';
import { clampEditorCols, editorCellType } from '../../app/scripts/rules/authored-cell-rules';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BLOCK_DEFS,
  BOARD_FLIP_TYPE,
  blockIdToIndex,
  NORMAL_BLOCK_COUNT,
} from '../../app/scripts/rules/block-table';
import { BOARD_ROWS, MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../app/scripts/rules/board-tuning';
import {
  EDITOR_MAX_WORLD_LEVELS,
  EDITOR_MIN_WORLD_LEVELS,
  LEVEL_RANGES,
  MAX_LEVEL_MISSIONS,
} from '../../app/scripts/rules/worlds/world-limits';
import { few, identifier } from '../http/fields';
import { badRequest, parse } from '../http/refusal';
import { sentTextSchema } from './texts';

/** Those of deleted levels may still be among them. */
const MAX_SENT_BOARDS = 1000;

/** Boards by level id. */
export type Cells = Record<string, AuthoredBoard>;

/** What a designer has built: the levels in play order, and their boards. */
export interface Design {
  levels: LevelEntry[];
  cells: Cells;
}

const within = ({ min, max }: { min: number; max: number }) => z.number().min(min).max(max);
const percent = z.number().min(0).max(100);

const block = z.union([z.string(), z.int()]).refine((id) => {
  const type = blockIdToIndex(id);
  return type >= BLACK_HOLE_BLOCK_TYPE && type < BLOCK_DEFS.length;
}, 'is no block');

const cell = z.union([
  block,
  z.object({
    type: block,
    hiddenReward: block.nullish(),
    mysteryTarget: block.nullish(),
    brickColor: z.string().nullish(),
    blackHoleSize: z.int().min(1).max(BOARD_ROWS).nullish(),
    boardFlipIntervalMs: z.literal(['random', 30_000, 60_000, 90_000]).nullish(),
  }),
]);
const board = few(BOARD_ROWS * MAX_BOARD_COLS, z.record(z.string().regex(/^\d{1,2},\d{1,2}$/), cell));

const missions = z
  .array(
    z.object({
      kind: z.enum(['simple', 'double', 'triple', 'any', 'air', 'combo', 'block']),
      count: z.int().min(1),
      comboSize: within(LEVEL_RANGES.comboSize).int().nullish(),
      blockIdx: block.nullish(),
      linkSize: z.enum(['simple', 'air', 'double', 'triple', 'any']).nullish(),
    }),
  )
  .max(MAX_LEVEL_MISSIONS);

const settings = z.object({
  cols: z.int().min(MIN_BOARD_COLS).max(MAX_BOARD_COLS).nullish(),
  fallMs: within(LEVEL_RANGES.fallMs).nullish(),
  timeMs: within(LEVEL_RANGES.timeMs).nullish(),
  timeUnlimited: z.boolean().nullish(),
  maxTypes: z.int().min(2).max(NORMAL_BLOCK_COUNT).nullish(),
  allowedSpecials: z.record(z.string(), z.boolean()).nullish(),
  specialSpawnPercents: z.record(z.string(), percent).nullish(),
  specialSpawnChance: percent.nullish(),
  hint: sentTextSchema.nullish(),
  secret: z.object({ pattern: board, rewards: z.record(z.string().regex(/^\d{1,2}$/), cell) }).nullish(),
  cells: board.nullish(),
});

export const levelIdSchema = z.union([identifier(160), z.number()]);

const level = settings.extend({
  id: levelIdSchema,
  title: sentTextSchema.nullish(),
  name: sentTextSchema.nullish(),
  label: sentTextSchema.nullish(),
  missions: missions.nullish(),
  coopMissions: missions.nullish(),
  coopConfig: settings.nullish(),
});

const designSchema = z.object({
  levels: few(EDITOR_MAX_WORLD_LEVELS, z.array(level).min(EDITOR_MIN_WORLD_LEVELS)).refine(
    (levels) => new Set(levels.map(({ id }) => String(id))).size === levels.length,
    'repeat an id',
  ),
  cells: few(MAX_SENT_BOARDS, z.record(z.string(), board)),
});

function assertShape(sent: unknown): asserts sent is Design {
  parse(designSchema, sent);
}

function checkBoard(levelId: string, cells: AuthoredBoard | undefined, cols: number | undefined): void {
  for (const position of Object.keys(cells ?? {})) {
    const [row, col] = position.split(',').map(Number);
    if (row >= BOARD_ROWS || col >= clampEditorCols(cols)) {
      throw badRequest(`Level ${levelId}: the cell ${position} is outside the board.`);
    }
  }
  if (Object.values(cells ?? {}).filter((value) => editorCellType(value) === BOARD_FLIP_TYPE).length > 1) {
    throw badRequest(`Level ${levelId}: only one board flip is allowed.`);
  }
}

/**
 * Refuses what the editor can't make. The levels stay the very records that were sent, with their unknown members
 * and their order, since the editor compares designs as text. Boards of levels that are gone are dropped.
 */
export function readDesign(sent: { levels: unknown; cells: unknown }): Design {
  assertShape(sent);
  const ids = new Set(sent.levels.map(({ id }) => String(id)));
  const boards = new Map(Object.entries(sent.cells).filter(([id]) => ids.has(id)));
  for (const { id, cols, cells, coopConfig } of sent.levels) {
    checkBoard(String(id), boards.get(String(id)), cols);
    checkBoard(String(id), cells, cols);
    checkBoard(String(id), coopConfig?.cells, coopConfig?.cols ?? cols);
  }
  return { levels: sent.levels, cells: Object.fromEntries(boards) };
}
