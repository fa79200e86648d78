/*
 * Reads the `create` part of an import package into a patch of world settings, checking each field
 * and bringing it to one form. A payload without a `create` record yields an empty patch, and an
 * undefined field stays out of it, so the absence of a key means "leave as it is".
 */
import { isRecord } from '../../rules/is-record';
import { MUSIC_THEME_OPTIONS } from '../../rules/worlds/music-themes';
import { WORLD_DESCRIPTION_MAX_LENGTH, WORLD_NAME_MAX_LENGTH } from '../../rules/worlds/world-limits';
import { demand, shortText, textOf } from './fields';

const EDITOR_JSON_IMPORT_MUSIC_THEMES: readonly string[] = MUSIC_THEME_OPTIONS.map(({ id }) => id);

/** What a package says of its world; only what it names is changed. */
export interface WorldPatch {
  name?: string;
  description?: string;
  accent?: string;
  musicTheme?: string;
}

export function _editorJsonImportWorldPatch(payload: unknown): WorldPatch {
  const patch: WorldPatch = {};
  if (!isRecord(payload) || !isRecord(payload.create)) return patch;
  const { name, description, accent, musicTheme } = payload.create;

  if (name !== undefined) {
    patch.name = shortText(name, WORLD_NAME_MAX_LENGTH);
    demand(patch.name !== '', 'create.name cannot be empty');
  }
  if (description !== undefined) patch.description = shortText(description, WORLD_DESCRIPTION_MAX_LENGTH);
  if (accent !== undefined) {
    const color = textOf(accent).trim();
    demand(/^#[0-9a-f]{6}$/i.test(color), 'create.accent must use #RRGGBB');
    // Upper case gives equal colours one spelling: `#ab12ef` becomes `#AB12EF`. The short `#abc`
    // has already failed the six-digit pattern.
    patch.accent = color.toUpperCase();
  }
  if (musicTheme !== undefined) {
    patch.musicTheme = textOf(musicTheme).trim().toLowerCase();
    demand(EDITOR_JSON_IMPORT_MUSIC_THEMES.includes(patch.musicTheme), 'create.musicTheme is invalid');
  }
  return patch;
}
