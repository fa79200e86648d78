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
