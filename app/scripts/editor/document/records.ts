import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import { isRecord } from '../../rules/is-record';
import type { EditorBoard, EditorCells, EditorDesign, EditorId, EditorLevel, EditorWorld } from './types';

/** A deep copy through the JSON form: members keep their order, those without a value disappear. */
export const _editorCloneJson = <T>(value: T): T =>
  value === undefined ? value : JSON.parse(JSON.stringify(value));

const membersOf = (record: Record<string, unknown>) =>
  Object.entries(record).filter(([, value]) => value !== undefined);

/** Whether both have one JSON form. What they share costs nothing. */
export function sameJson(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (Array.isArray(a) && Array.isArray(b))
    return a.length === b.length && a.every((item, at) => sameJson(item ?? null, b[at] ?? null));
  if (!isRecord(a) || !isRecord(b)) return JSON.stringify(a) === JSON.stringify(b);
  const others = membersOf(b);
  const members = membersOf(a);
  return (
    members.length === others.length &&
    members.every(([name, value], at) => name === others[at][0] && sameJson(value, others[at][1]))
  );
}

/** A copy of `value` that shares with `earlier`, another copy, all that hasn't changed since. Neither may be edited. */
export function copyChanges<T>(value: T, earlier: unknown): T {
  if (sameJson(value, earlier)) return earlier as T;
  if (Array.isArray(value) && Array.isArray(earlier))
    return value.map((item, at) => copyChanges(item, earlier[at])) as T;
  if (!isRecord(value) || !isRecord(earlier)) return _editorCloneJson(value);
  return Object.fromEntries(
    membersOf(value).map(([name, member]) => [
      name,
      copyChanges(member, Object.hasOwn(earlier, name) ? earlier[name] : undefined),
    ]),
  ) as T;
}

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
