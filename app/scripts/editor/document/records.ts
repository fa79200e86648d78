import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import type { EditorBoard, EditorCells, EditorDesign, EditorId, EditorLevel, EditorWorld } from './types';

/** A deep copy through the JSON form: members keep their order, those without a value disappear. */
export const _editorCloneJson = <T>(value: T): T =>
  value === undefined ? value : JSON.parse(JSON.stringify(value));

export const sameJson = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);

/** Navigation never counts; the order of members does. */
export const sameEditorDesign = (
  a: Partial<EditorDesign> | null | undefined,
  b: Partial<EditorDesign> | null | undefined,
): boolean => sameJson(a?.world ?? null, b?.world ?? null) && sameJson(a?.cells ?? {}, b?.cells ?? {});

export const levelsOf = (world: EditorWorld | null | undefined): EditorLevel[] =>
  Array.isArray(world?.levels) ? world.levels : [];

export const findLevel = (
  world: EditorWorld | null | undefined,
  levelId: EditorId | null | undefined,
): EditorLevel | null => levelsOf(world).find((level) => sameEditorLevelId(level.id, levelId)) ?? null;

/** Empty for a world without an id. */
export const worldIdOf = (world: EditorWorld | null | undefined): string =>
  String(world?.worldId ?? world?.id ?? '');

/** The level's stored board, if it has one; a level may well be called "constructor". */
export const boardOf = (cells: EditorCells, levelId: EditorId): EditorBoard | undefined =>
  Object.hasOwn(cells, levelId) ? cells[levelId] : undefined;

export function storeBoard(cells: EditorCells, levelId: EditorId, board: EditorBoard): void {
  Object.defineProperty(cells, levelId, {
    value: board,
    enumerable: true,
    writable: true,
    configurable: true,
  });
}

export function cellPosition(key: string): { row: number; col: number } {
  const [row, col] = key.split(',');
  return { row: Number(row), col: Number(col) };
}
