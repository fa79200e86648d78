import { _editorCloneJson } from './records';
import type { EditorWorld } from './types';

/** What the world dialog stores through its own request. */
export const EDITOR_WORLD_METADATA_FIELDS = [
  'name',
  'description',
  'accent',
  'musicTheme',
  'assetPack',
  'bgCustom',
  'bgTs',
  'bgExt',
  'bgKey',
  'mapCustom',
  'mapTs',
  'mapKey',
  'approved',
  'updatedAt',
  'contentRevision',
] as const satisfies readonly (keyof EditorWorld)[];

/**
 * Neither an undo nor a discard may publish a withdrawn world again. The world's own text edits are of its name and its
 * description.
 */
const STORED_APART: ReadonlySet<string> = new Set([
  ...EDITOR_WORLD_METADATA_FIELDS,
  'isPublic',
  '_textEdits',
]);

/** `world` with the settings of `source`, in the member order of `source`: designs are compared as text. */
export function withWorldMetadata(world: EditorWorld, source: EditorWorld): EditorWorld {
  const own = new Map(Object.entries(world).filter(([field]) => !STORED_APART.has(field)));
  const ordered = Object.entries(source).flatMap(([field, value]) => {
    if (STORED_APART.has(field)) return [[field, _editorCloneJson(value)]];
    return own.has(field) ? [[field, own.get(field)]] : [];
  });
  return Object.fromEntries([...ordered, ...own]);
}

/** `open`, but with the settings of `saved` except those that have been stored since. */
export function withStoredSettings(
  open: EditorWorld,
  saved: EditorWorld,
  stored: readonly string[],
): EditorWorld {
  const isUnsaved = (field: string) => STORED_APART.has(field) && !stored.includes(field);
  const before = Object.fromEntries(Object.entries(saved).filter(([field]) => isUnsaved(field)));
  const now = Object.entries(open).filter(([field]) => !isUnsaved(field) || Object.hasOwn(before, field));
  return { ...Object.fromEntries(now), ...before };
}
