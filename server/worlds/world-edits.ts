// What the editor sends about a world, turned into what is stored.
import { z } from 'zod';
import type { LevelEntry, LevelSettings } from '../../app/scripts/campaign/campaign-data-types';
import { sameEditorLevelId } from '../../app/scripts/rules/authored-cell-rules';
import {
  BASE_PACK,
  COMMUNITY_ASSET_PACKS,
  RANDOM_ASSET_PACK,
} from '../../app/scripts/rules/worlds/asset-packs';
import { normalizeMusicTheme } from '../../app/scripts/rules/worlds/music-themes';
import {
  LEVEL_HINT_MAX_LENGTH,
  LEVEL_TITLE_MAX_LENGTH,
  WORLD_DESCRIPTION_MAX_LENGTH,
  WORLD_NAME_MAX_LENGTH,
} from '../../app/scripts/rules/worlds/world-limits';
import { few } from '../http/fields';
import { badRequest } from '../http/refusal';
import { type Design, levelIdSchema, readDesign } from './design';
import {
  hasText,
  languageSchema,
  mergeTexts,
  sentTextSchema,
  type Texts,
  textsSchema,
  toTexts,
} from './texts';
import { designColumns, type WorldChanges, type WorldRow } from './world-rows';

/**
 * Used only when neither the edit nor a stored row gives an accent.
 */
const DEFAULT_ACCENT = '#A050FF';
/** Some translations of the shipped names are longer than what a designer may type. */
const OFFICIAL_NAME_MAX_LENGTH = 32;
const MAX_TEXT_EDITS = 500;
/**
 * `withTexts` goes through this list for a level and again for its `coopConfig`. A text field that
 * is missing here would be stored as sent, neither cut nor merged with its translations.
 */
const LEVEL_TEXT_LIMITS = [
  ['title', LEVEL_TITLE_MAX_LENGTH],
  ['name', LEVEL_TITLE_MAX_LENGTH],
  ['label', LEVEL_TITLE_MAX_LENGTH],
  ['hint', LEVEL_HINT_MAX_LENGTH],
] as const;

/**
 * Without a `levelId` the entry means the world's own name or description. `variant` tells a text
 * in a level's `coopConfig` from the same field of the level itself.
 */
const textEditSchema = z.object({
  levelId: levelIdSchema.optional(),
  variant: z.literal('coopConfig').optional(),
  field: z.string(),
  values: textsSchema,
});
type TextEdit = z.output<typeof textEditSchema>;

/**
 * `levels` and `cells` pass unchecked here, because `readDesign` checks them later, together. A
 * missing or unknown `language` becomes 'en' instead of failing the request.
 */
export const worldEditSchema = z.object({
  name: sentTextSchema.optional(),
  description: sentTextSchema.optional(),
  accent: z
    .string()
    .regex(/^#[\da-f]{6}$/i)
    .optional(),
  musicTheme: z
    .string()
    .refine((theme) => normalizeMusicTheme(theme) === theme, 'is no theme')
    .optional(),
  assetPack: z.enum([RANDOM_ASSET_PACK, ...COMMUNITY_ASSET_PACKS]).optional(),
  levels: z.unknown().optional(),
  cells: z.unknown().optional(),
  textEdits: few(MAX_TEXT_EDITS, z.array(textEditSchema)).default([]),
  language: languageSchema,
});
export type WorldEdit = z.output<typeof worldEditSchema>;

/**
 * An empty string counts as content, since only undefined means not sent. `textEdits` and
 * `language` don't count by themselves.
 */
export const changesContent = (edit: WorldEdit): boolean =>
  [edit.name, edit.description, edit.accent, edit.musicTheme, edit.assetPack, edit.levels, edit.cells].some(
    (value) => value !== undefined,
  );

/** The languages in which a text was typed, if the editor has told them. */
const typed = ({ textEdits }: WorldEdit, field: string, { levelId, variant }: Partial<TextEdit> = {}) =>
  textEdits.find(
    (edit) => edit.field === field && edit.variant === variant && sameEditorLevelId(edit.levelId, levelId),
  )?.values;

type TextHolder = LevelSettings & Pick<LevelEntry, 'title' | 'name' | 'label'>;

/** `stored` is what the level said before: an edit in one language keeps the other two. */
function withTexts<Holder extends TextHolder>(
  holder: Holder,
  edit: WorldEdit,
  place: Partial<TextEdit>,
  stored?: TextHolder | null,
): Holder {
  // With { en: 'Start', es: 'Inicio' } stored, a plain 'Go' sent in 'en' gives { en: 'Go', es:
  // 'Inicio' }. A missing or empty field is skipped and so stays as sent: its stored translations
  // are not brought back. A stored plain string has no language and is not merged.
  const texts = LEVEL_TEXT_LIMITS.flatMap(([field, limit]) => {
    const sent = holder[field];
    if (!sent) return [];
    const before = stored?.[field];
    const now = toTexts(typed(edit, field, place) ?? sent, edit.language, limit);
    return [[field, mergeTexts(typeof before === 'object' ? before : undefined, now)]];
  });
  return { ...holder, ...Object.fromEntries(texts) };
}

/**
 * If only one half of the design was sent, the stored row supplies the other, so `readDesign` sees
 * levels and boards that belong together.
 */
function designOf(edit: WorldEdit, stored?: WorldRow): Design {
  const storedLevels: LevelEntry[] = JSON.parse(stored?.levels ?? '[]');
  const { levels, cells } = readDesign({
    levels: edit.levels ?? storedLevels,
    cells: edit.cells ?? JSON.parse(stored?.cells ?? '{}'),
  });
  function localize(level: LevelEntry): LevelEntry {
    const place = { levelId: level.id };
    // Matched by id, not by position, so that levels keep their translations when they are
    // reordered.
    const before = storedLevels.find(({ id }) => sameEditorLevelId(id, level.id));
    return {
      ...withTexts(level, edit, place, before),
      ...(level.coopConfig && {
        coopConfig: withTexts(
          level.coopConfig,
          edit,
          { ...place, variant: 'coopConfig' },
          before?.coopConfig,
        ),
      }),
    };
  }
  return { levels: levels.map(localize), cells };
}

/**
 * Texts typed by language win over the plain field, then comes what is stored. Passing `before` on
 * lets a text that is merely sent back keep everything: with { en: 'Garden', es: 'Jardín' }
 * stored, a plain 'Jardín' changes nothing, even if the language is 'en'.
 */
function textOf(edit: WorldEdit, field: 'name' | 'description', limit: number, stored?: WorldRow): Texts {
  const before = stored && JSON.parse(stored[field]);
  const sent = typed(edit, field) ?? edit[field] ?? before ?? '';
  return mergeTexts(before, toTexts(sent, edit.language, limit, before));
}

function settingsOf(edit: WorldEdit, stored?: WorldRow) {
  const name = textOf(
    edit,
    'name',
    stored?.official ? OFFICIAL_NAME_MAX_LENGTH : WORLD_NAME_MAX_LENGTH,
    stored,
  );
  // Checks the merged result: an edit that sends no name passes on the stored one, while a new
  // world without a name is refused.
  if (!hasText(name)) throw badRequest('name: must not be empty');
  return {
    name,
    description: textOf(edit, 'description', WORLD_DESCRIPTION_MAX_LENGTH, stored),
    accent: edit.accent ?? stored?.accent ?? DEFAULT_ACCENT,
    musicTheme: edit.musicTheme ?? stored?.musicTheme ?? 'random',
    assetPack: stored?.official ? '' : (edit.assetPack ?? stored?.assetPack ?? BASE_PACK),
  };
}

export const contentOfNewWorld = (edit: WorldEdit) => ({ ...settingsOf(edit), ...designOf(edit) });

/** What was not sent stays as it is. */
export function contentChanges(world: WorldRow, edit: WorldEdit): WorldChanges {
  // Settings are written each time, with stored values standing in for unsent ones. The design is
  // read and written only if a half of it was sent.
  const { name, description, ...settings } = settingsOf(edit, world);
  const sendsDesign = edit.levels !== undefined || edit.cells !== undefined;
  return {
    ...settings,
    name: JSON.stringify(name),
    description: JSON.stringify(description),
    ...(sendsDesign && designColumns(designOf(edit, world))),
  };
}
