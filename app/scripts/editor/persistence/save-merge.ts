/*
 * Reconciles the document sent in a save, the one being edited now and the one the service stored.
 * The three are walked together from the root, so an edit made during the save survives next to
 * values the service changed. A second function picks the levels to mark while the save runs.
 */
import { isRecord } from '../../rules/is-record';
import { _editorCloneJson, boardOf, findLevel, levelsOf, sameJson } from '../document/records';
import type { EditorCells, EditorWorld } from '../document/types';

type Members = Record<string, unknown>;

const hasId = (item: unknown): item is Members => isRecord(item) && item.id !== undefined && item.id !== null;
const byId = (list: unknown[]) => new Map(list.filter(hasId).map((item) => [String(item.id), item]));

function mergeLists(snapshot: unknown[], live: unknown[], saved: unknown[]): unknown[] {
  const items = [...snapshot, ...live, ...saved].filter((item) => item !== null && item !== undefined);
  // Items can be matched only by id, so a single one without it makes the live list win whole.
  // Null entries do not count here.
  if (items.length === 0 || !items.every(hasId)) return live;
  const sent = byId(snapshot);
  const kept = byId(live);
  const stored = byId(saved);
  const merged = live.map((item) => {
    if (!hasId(item)) return item;
    const id = String(item.id);
    return sent.has(id) && stored.has(id) ? merge(sent.get(id), item, stored.get(id)) : item;
  });
  // Only items new from the service are appended. One that was sent but is no longer live was
  // deleted meanwhile and must not come back.
  const added = [...stored].filter(([id]) => !sent.has(id) && !kept.has(id));
  return [...merged, ...added.map(([, item]) => item)];
}

function mergeRecords(snapshot: Members, live: Members, saved: Members): Members {
  const merged = new Map<string, unknown>();
  for (const key of new Set([snapshot, live, saved].flatMap((record) => Object.keys(record)))) {
    const wasSent = Object.hasOwn(snapshot, key);
    const isStored = Object.hasOwn(saved, key);
    if (key === '_textEdits' && !isStored && sameJson(live[key], snapshot[key])) continue;
    if (Object.hasOwn(live, key)) {
      // A key that was sent but is gone from the live record matches neither branch, so it stays
      // deleted.
      merged.set(key, wasSent && isStored ? merge(snapshot[key], live[key], saved[key]) : live[key]);
    } else if (!wasSent) merged.set(key, saved[key]);
  }
  return Object.fromEntries(merged);
}

/**
 * With a sent as 1 and stored as 9, and b sent as 2 but now 5, the result is a 9 and b 5.
 */
function merge(snapshot: unknown, live: unknown, saved: unknown): unknown {
  if (sameJson(live, snapshot)) return saved;
  if (Array.isArray(snapshot) && Array.isArray(live) && Array.isArray(saved))
    return mergeLists(snapshot, live, saved);
  if (isRecord(snapshot) && isRecord(live) && isRecord(saved)) return mergeRecords(snapshot, live, saved);
  return live;
}

/** What was sent, what is there now, what was stored: the service wins only where the designer changed nothing. */
export const _editorMergeSaveResult = <T>(snapshot: T, live: T, saved: T): T =>
  _editorCloneJson(merge(snapshot, live, saved) as T);

const isUntranslated = (text: unknown) => typeof text === 'string' && text.trim() !== '';

/** The levels that a save will change or translate. */
export function pendingEditorSaveLevelIds(
  world: EditorWorld | null,
  savedWorld: EditorWorld | null,
  cells: EditorCells,
  savedCells: EditorCells,
): string[] {
  // A missing board equals an empty one, so a level without cells is not listed for that alone.
  return levelsOf(world)
    .filter((level) => String(level.id ?? '') !== '')
    .filter(
      (level) =>
        !sameJson(level, findLevel(savedWorld, level.id)) ||
        !sameJson(boardOf(cells, level.id) ?? {}, boardOf(savedCells, level.id) ?? {}) ||
        [level.title, level.name, level.label, level.hint].some(isUntranslated),
    )
    .map((level) => String(level.id));
}
