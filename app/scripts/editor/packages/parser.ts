/*
 * Turns a package into level records with their boards, copying named fields so that others stay
 * behind. Root, schema and level count are checked first; then the levels are read in order, each
 * joined by id to its board. A level's column count is read before its secret and board, which are
 * measured against it. A cooperative variant takes the same path again, laid over the level's own
 * fields. Nothing is returned until the last level has passed, so a broken rule leaves no partial
 * result.
 */
import { NORMAL_BLOCK_COUNT } from '../../rules/block-table';
import { MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../rules/board-tuning';
import { isRecord } from '../../rules/is-record';
import {
  EDITOR_MAX_WORLD_LEVELS,
  LEVEL_HINT_MAX_LENGTH,
  LEVEL_RANGES,
  LEVEL_TITLE_MAX_LENGTH,
} from '../../rules/worlds/world-limits';
import type { EditorBoard, EditorLevel, EditorLevelSettings, EditorSecret } from '../document/types';
import { _editorJsonImportCells, _editorJsonImportSecret } from './boards';
import { _editorJsonImportNumber, demand, type Fields, isAbsent, shortText } from './fields';
import { readMissions } from './missions';
import { _editorJsonImportSpecials } from './specials';
import { _editorJsonImportWorldPatch, type WorldPatch } from './world-patch';

export const EDITOR_JSON_IMPORT_SCHEMA = 'quorravel-world-package-v1';

const TIME_STEP_MS = 15_000;
const COLS = { min: MIN_BOARD_COLS, max: MAX_BOARD_COLS };
const SYMBOLS = { min: 2, max: NORMAL_BLOCK_COUNT };

export interface ImportedLevel {
  level: EditorLevel & { id: string; title: string };
  cells: EditorBoard;
}

export interface EditorPackageParserDeps {
  /** Only the official campaign has secrets. */
  getCampaignMode(): boolean;
  roundSpecialSpawnPercent(value: number): number;
}

/** Turns a world package into the editor's records. Each operation throws at the first rule that is broken. */
export interface EditorPackageParser {
  prepare(payload: unknown): ImportedLevel[];
  worldPatch(payload: unknown): WorldPatch;
  secret(source: unknown, cols: number, label: string): EditorSecret | null;
}

function readPace(source: Fields, label: string, variant: '' | 'COOP ') {
  const name = (field: string) => `${label} ${variant}${field}`;
  const cols = _editorJsonImportNumber(source.cols, name('cols'), COLS);
  const fallMs = _editorJsonImportNumber(source.fallMs, name('fallMs'), LEVEL_RANGES.fallMs);
  const timeMs = _editorJsonImportNumber(source.timeMs, name('timeMs'), LEVEL_RANGES.timeMs);
  // Zero passes as a multiple, 7500 leaves a remainder of 7500 and is refused.
  demand(
    timeMs % TIME_STEP_MS === 0,
    `${label}: ${variant}timeMs must be 0 or a multiple of ${TIME_STEP_MS}`,
  );
  const maxTypes = _editorJsonImportNumber(source.maxTypes, name('maxTypes'), SYMBOLS);
  return { cols, fallMs, timeMs, maxTypes };
}

export function createEditorPackageParser(deps: EditorPackageParserDeps): EditorPackageParser {
  const readSpecials = (source: Fields, label: string) =>
    _editorJsonImportSpecials(source, label, (value) => deps.roundSpecialSpawnPercent(value));

  // Outside the campaign the source isn't looked at, so even a malformed secret causes no error
  // there.
  const readSecret: EditorPackageParser['secret'] = (source, cols, label) =>
    deps.getCampaignMode() ? _editorJsonImportSecret(source, cols, label) : null;

  function readHintAndSecret(
    source: Fields,
    cols: number,
    label: string,
  ): Pick<EditorLevel, 'hint' | 'secret'> {
    const hint = shortText(source.hint, LEVEL_HINT_MAX_LENGTH);
    const secret = readSecret(source.secret, cols, label);
    // An empty hint or a null secret adds no key at all, so the stored record has no blank fields.
    return { ...(hint && { hint }), ...(secret && { secret }) };
  }

  /** What the variant doesn't say is as in the level, its board included. */
  function readCoopConfig(level: Fields, board: unknown, label: string): EditorLevelSettings | null {
    const { coopConfig } = level;
    if (isAbsent(coopConfig)) return null;
    demand(isRecord(coopConfig), `${label}: coopConfig must be an object`);
    // The variant's fields win even when they are null: a null hint removes the level's hint here,
    // while a null cols is read as 0 and refused.
    const source = { ...level, ...coopConfig };
    const coopLabel = `${label} COOP`;
    const pace = readPace(source, label, 'COOP ');
    const specials = readSpecials(source, coopLabel);
    const hintAndSecret = readHintAndSecret(source, pace.cols, coopLabel);
    // The level's board is checked again because the variant may be narrower: column 7 fits 8
    // columns but not 4. The variant's own cells are asked for directly, as a cells field on the
    // level is not its board.
    const cells = _editorJsonImportCells(coopConfig.cells ?? board, pace.cols, coopLabel);
    return { ...pace, ...hintAndSecret, cells, ...specials };
  }

  function _editorJsonImportLevel(
    source: unknown,
    id: string,
    number: number,
    board: unknown,
  ): ImportedLevel {
    demand(isRecord(source), `Level ${number}: invalid object`);
    // Messages use the title as the package wrote it, spaces included; it is trimmed and cut only
    // for the stored record.
    const label = String(source.title || id);
    const pace = readPace(source, label, '');
    const missions = readMissions(source.missions, label, { coop: false });
    // Without a cooperative list the solo missions are read a second time under cooperative rules.
    // An empty list is not absent, so it is refused instead of being replaced.
    const coopMissions = readMissions(source.coopMissions ?? source.missions, label, { coop: true });
    const specials = readSpecials(source, label);
    const hintAndSecret = readHintAndSecret(source, pace.cols, label);
    const cells = _editorJsonImportCells(board, pace.cols, label);
    const coopConfig = readCoopConfig(source, board, label);

    // A title of spaces passes the fallback to the id above but is empty once trimmed, and then
    // the level's number names it.
    const title = shortText(label, LEVEL_TITLE_MAX_LENGTH) || `Level ${number}`;
    const variant = coopConfig && { coopConfig };
    return {
      level: { id, title, ...hintAndSecret, ...pace, missions, coopMissions, ...variant, ...specials },
      cells,
    };
  }

  function _editorPrepareJsonImport(payload: unknown): ImportedLevel[] {
    demand(isRecord(payload), 'Invalid root object');
    demand(payload.schema === EDITOR_JSON_IMPORT_SCHEMA, `Expected schema "${EDITOR_JSON_IMPORT_SCHEMA}"`);
    const { levels, cells } = payload;
    demand(
      Array.isArray(levels) && levels.length >= 1 && levels.length <= EDITOR_MAX_WORLD_LEVELS,
      `The package must contain between 1 and ${EDITOR_MAX_WORLD_LEVELS} levels`,
    );

    // A map finds only the boards that the package holds. Indexing the object with an id such as
    // "toString" would return an inherited function. If cells isn't a record, every level goes on
    // with an undefined board.
    const boards = new Map(isRecord(cells) ? Object.entries(cells) : []);
    const ids = new Set<string>();
    return levels.map((source: Fields | null, index) => {
      // A null entry or an id of 0 becomes an empty text and is refused as missing. Numbers turn
      // into text before the comparison, so 7 and "7" count as duplicates.
      const id = String(source?.id || '');
      // Boards are stored by level id, and the service reads no body with a member of that name.
      const isUsable = id !== '' && id !== '__proto__';
      demand(isUsable && !ids.has(id), `Level ${index + 1}: missing or duplicated id`);
      ids.add(id);
      return _editorJsonImportLevel(source, id, index + 1, boards.get(id));
    });
  }

  return Object.freeze({
    prepare: _editorPrepareJsonImport,
    worldPatch: _editorJsonImportWorldPatch,
    secret: readSecret,
  });
}
