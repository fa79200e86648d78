import type { CardOfferDetails } from '../../game/cards/types';
import type { RandomSource } from '../../rules/seeded-random';
import { textOf } from '../stream/wire-values';

export interface WeightedWallOption<Value = string | number> {
  value: Value;
  weight: number;
}

/** Cells that are drawn one by one: blocks of the level, bombs, and a skull now and then. */
export const VERSUS_WALL_CHAOS_ROW_ID = 'playable_random';
/** A row with another material in each column. It is settled before it is sent. */
const MIXED_ROW_ID = 'random';
const FALLBACK_ID = 'brick';
const MAX_ROWS = 3;

const MATERIALS: readonly (readonly [id: string, weight: number])[] = [
  ['brick', 15],
  ['brick_damaged', 15],
  ['woodencrate', 15],
  ['ice', 10],
  ['mistery', 10],
  [VERSUS_WALL_CHAOS_ROW_ID, 10],
  ['steel', 5],
  ['lava', 5],
  ['cursed_statue', 5],
  ['steampunk_gear', 5],
  [MIXED_ROW_ID, 5],
];

export const VERSUS_WALL_MATERIAL_OPTIONS: readonly WeightedWallOption<string>[] = MATERIALS.map(
  ([value, weight]) => ({ value, weight }),
);
export const VERSUS_WALL_BLOCK_OPTIONS = VERSUS_WALL_MATERIAL_OPTIONS.filter(
  ({ value }) => value !== MIXED_ROW_ID && value !== VERSUS_WALL_CHAOS_ROW_ID,
);
export const VERSUS_WALL_BLOCK_ID_SET: ReadonlySet<string> = new Set(
  VERSUS_WALL_BLOCK_OPTIONS.map(({ value }) => value),
);
/** All that a message may name. */
export const VERSUS_WALL_PAYLOAD_ID_SET: ReadonlySet<string> = new Set([
  ...VERSUS_WALL_BLOCK_ID_SET,
  VERSUS_WALL_CHAOS_ROW_ID,
]);
export const VERSUS_WALL_HEIGHT_OPTIONS: readonly WeightedWallOption<number>[] = [
  { value: 1, weight: 80 },
  { value: 2, weight: 15 },
  { value: 3, weight: 5 },
];

/** An offer as cards have stored it, the older form with a single row included. */
export type VersusWallOffer = CardOfferDetails & { versusWallTypes?: unknown };

const weightOf = ({ weight }: WeightedWallOption): number => Math.max(0, Number(weight) || 0);

/** The option in whose share of the whole the value lies; null when nothing has weight. */
export function pickWeightedVersusWallOption<Option extends WeightedWallOption>(
  options: readonly Option[],
  randomValue: number,
): Option | null {
  const total = options.reduce((sum, option) => sum + weightOf(option), 0);
  if (total <= 0) return null;
  let roll = Math.min(0.999999999, Math.max(0, Number(randomValue) || 0)) * total;
  for (const option of options) {
    roll -= weightOf(option);
    if (roll < 0) return option;
  }
  return options.at(-1) ?? null;
}

const repeat = (cols: number, id: (col: number) => string): string[] =>
  Array.from({ length: cols }, (_, col) => id(col));

const fitRow = (row: readonly string[], cols: number): string[] =>
  row.length === cols ? [...row] : repeat(cols, (col) => row[col % row.length]!);

/** Rolls a wall for a board of this width. */
export function prepareVersusWallCardOffer(
  cols: number,
  random: RandomSource = Math.random,
): Required<CardOfferDetails> {
  const height = pickWeightedVersusWallOption(VERSUS_WALL_HEIGHT_OPTIONS, random())?.value ?? 1;
  const draw = (options: readonly WeightedWallOption<string>[]) =>
    pickWeightedVersusWallOption(options, random())?.value ?? FALLBACK_ID;
  const versusWallMaterials = Array.from({ length: height }, () => draw(VERSUS_WALL_MATERIAL_OPTIONS));
  return {
    versusWallHeight: height,
    versusWallMaterials,
    versusWallRows: versusWallMaterials.map((material) =>
      repeat(cols, () => (material === MIXED_ROW_ID ? draw(VERSUS_WALL_BLOCK_OPTIONS) : material)),
    ),
  };
}

const textRow = (row: unknown): string[] => (Array.isArray(row) ? row.map(textOf) : []);
const isPayloadRow = (row: readonly string[]): boolean =>
  row.length > 0 && row.every((id) => VERSUS_WALL_PAYLOAD_ID_SET.has(id));

/** The rows of an offer for a board of this width, or none when the offer holds nothing that can be sent. */
export function versusWallRowsForOffer(offer: VersusWallOffer | null | undefined, cols: number): string[][] {
  const allRows = Array.isArray(offer?.versusWallRows) ? offer.versusWallRows : [];
  const rows = allRows.slice(0, MAX_ROWS).map(textRow);
  const materials = textRow(offer?.versusWallMaterials).slice(0, MAX_ROWS);
  const rowsAreSound = rows.length > 0 && allRows.length <= MAX_ROWS && rows.every(isPayloadRow);

  if (rowsAreSound && rows.every((row) => row.length === cols)) return rows;
  if (rowsAreSound && materials.length === rows.length) {
    const isKnown = (id: string) => id === MIXED_ROW_ID || VERSUS_WALL_PAYLOAD_ID_SET.has(id);
    if (materials.every(isKnown)) {
      return rows.map((row, index) =>
        materials[index] === MIXED_ROW_ID ? fitRow(row, cols) : repeat(cols, () => materials[index]!),
      );
    }
  }
  if (isPayloadRow(materials)) return materials.map((material) => repeat(cols, () => material));
  const older = textRow(offer?.versusWallTypes);
  return older.length === cols && isPayloadRow(older) ? [older] : [];
}

/** The rows of a rival's message for a board of this width, or null when the message is not to be trusted. */
export function normalizeVersusWallAttackRows(
  payload: { wallRows?: unknown; wallTypes?: unknown } | null | undefined,
  cols: number,
  minCols: number,
  maxCols: number,
): string[][] | null {
  const { wallRows, wallTypes } = payload ?? {};
  const raw = Array.isArray(wallRows) && wallRows.length > 0 ? wallRows : null;
  const rows = raw ?? (Array.isArray(wallTypes) ? [wallTypes] : []);
  if (rows.length < 1 || rows.length > MAX_ROWS) return null;
  const texts = rows.map(textRow);
  const isSound = (row: string[]) => row.length >= minCols && row.length <= maxCols && isPayloadRow(row);
  return texts.every(isSound) ? texts.map((row) => fitRow(row, cols)) : null;
}
