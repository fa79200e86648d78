import { isRecord } from '../../rules/is-record';
import { _editorCloneJson, boardOf } from './records';
import type {
  DesignMode,
  EditorBoard,
  EditorCells,
  EditorLevel,
  EditorLevelSettings,
  EditScope,
  MissionReader,
} from './types';

/** What a new co-op variant takes over from its level. */
const VARIANT_FIELDS = [
  'cols',
  'fallMs',
  'timeMs',
  'timeUnlimited',
  'maxTypes',
  'allowedSpecials',
  'specialSpawnChance',
  'specialSpawnPercents',
  'hint',
  'secret',
] as const;

type MaybeLevel = EditorLevel | null | undefined;

/** The design that is shown. */
export const activeDesignMode = (campaignMode: boolean, editScope: EditScope): DesignMode =>
  campaignMode && editScope === 'coop' ? 'coop' : 'single';

/** The designs that one edit writes. */
export const scopeModes = (campaignMode: boolean, editScope: EditScope): DesignMode[] =>
  campaignMode && editScope === 'all' ? ['single', 'coop'] : [activeDesignMode(campaignMode, editScope)];

const storedVariant = (level: EditorLevel): EditorLevelSettings | null =>
  isRecord(level.coopConfig) ? level.coopConfig : null;

function createVariant(level: EditorLevel): EditorLevelSettings {
  level.coopConfig = _editorCloneJson(
    Object.fromEntries(VARIANT_FIELDS.map((field) => [field, level[field]])),
  );
  return level.coopConfig;
}

export function coopConfig(level: MaybeLevel, { ensure = false } = {}): EditorLevelSettings | null {
  if (!level) return null;
  return storedVariant(level) ?? (ensure ? createVariant(level) : null);
}

/** The level as that mode plays it; to read only. */
export function levelVariant<Level extends MaybeLevel>(
  level: Level,
  mode: DesignMode,
  missionArray: MissionReader,
): Level {
  if (!level || mode !== 'coop') return level;
  const variant = storedVariant(level) ?? {};
  return { ...level, ...variant, missions: missionArray(level, 'coop'), coopConfig: variant };
}

/** The record that edits of that mode write to; creates the co-op variant. */
export const mutableLevelVariant = (level: EditorLevel, mode: DesignMode): EditorLevelSettings =>
  mode === 'coop' ? (storedVariant(level) ?? createVariant(level)) : level;

/** The board that is stored for just this mode, if any. */
export function storedBoard(
  level: EditorLevel,
  mode: DesignMode,
  cells: EditorCells,
): EditorBoard | undefined {
  const board = mode === 'coop' ? storedVariant(level)?.cells : boardOf(cells, level.id);
  return isRecord(board) ? board : undefined;
}

/** Co-op shows a copy of the single board until it has its own. */
export function variantCells(level: MaybeLevel, mode: DesignMode, cellsByLevel: EditorCells): EditorBoard {
  if (!level) return {};
  return (
    storedBoard(level, mode, cellsByLevel) ??
    _editorCloneJson(storedBoard(level, 'single', cellsByLevel) ?? {})
  );
}
