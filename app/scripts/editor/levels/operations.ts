/*
 * Adds, deletes and renumbers the levels of the current world. Adding and deleting change the
 * record first, then select a level, mark the document as changed and draw the list; whatever
 * needs the new row waits for afterPaint. Deletion has two stages: requestDelete opens the dialog,
 * and performDelete removes the level after checking the limits again. Renumbering neither marks
 * the document nor draws, which is left to its caller.
 */
import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import { EDITOR_MAX_WORLD_LEVELS, EDITOR_MIN_WORLD_LEVELS } from '../document/limits';
import { _editorCloneJson, levelsOf } from '../document/records';
import type { EditorId, EditorLevel, EditorLevelSelection, EditorWorld } from '../document/types';
import { revealLevelRow } from './rows';

/** What a new level takes over from the last one: how it plays, but nothing of what it shows. */
const INHERITED_FIELDS = [
  'fallMs',
  'cols',
  'timeMs',
  'timeUnlimited',
  'maxTypes',
  'allowedSpecials',
  'specialSpawnChance',
  'specialSpawnPercents',
  'missions',
  'coopMissions',
  'coopConfig',
] as const satisfies readonly (keyof EditorLevel)[];

export interface EditorLevelOperationsPorts {
  document: Document;
  alertDialog(message: string): void;
  translate(key: string): string;
  /** Milliseconds since the epoch. */
  now(): number;
  getCurrentWorld(): EditorWorld | null;
  getCurrentWorldId(): EditorId | null;
  getCurrentLevel(): EditorLevelSelection | null;
  isReadOnly(): boolean;
  isAutoLevelName(name: unknown): boolean;
  selectLevel(worldId: EditorId | null, levelId: EditorId): void;
  markDirty(): void;
  renderLevels(): void;
  afterPaint(callback: () => void): void;
  startLevelRename(level: EditorLevel, row: HTMLElement, index: number): void;
  deleteLevelCells(levelId: EditorId): void;
  clearCurrentLevel(): void;
  renderGrid(): void;
  updateBoardToolbar(): void;
  renderConfig(level: null): void;
  openDeleteDialog(request: {
    titleKey: string;
    bodyKey: string;
    confirmKey: string;
    level: EditorLevelSelection;
  }): void;
}

export interface EditorLevelOperations {
  /** Drops names like "Level 4", which a new order has made wrong. */
  renumber(): void;
  /** Appends a level and opens its title field. */
  add(): void;
  performDelete(worldId: EditorId | null, levelId: EditorId): void;
  /** Asks for confirmation. */
  requestDelete(worldId: EditorId | null, levelId: EditorId): void;
  /** Asks about the selected level. */
  deleteCurrent(): void;
}

/**
 * With no last level, or one that lacks a field, the value is undefined and does not survive the
 * clone.
 */
function levelAfter(last: EditorLevel | undefined, id: string): EditorLevel {
  const inherited = Object.fromEntries(INHERITED_FIELDS.map((field) => [field, last?.[field]]));
  const level: EditorLevel = { id, ..._editorCloneJson(inherited) };
  // Removed after cloning, so the last level keeps them. Without a coopConfig there is nothing to
  // remove.
  for (const field of ['cells', 'secret', 'hint'] as const) delete level.coopConfig?.[field];
  return level;
}

export function createEditorLevelOperations(ports: EditorLevelOperationsPorts): EditorLevelOperations {
  // Null both when editing is not allowed and when no world is open, so callers need a single
  // check.
  const editableWorld = () => (ports.isReadOnly() ? null : ports.getCurrentWorld());

  /** Tells the designer when the world can't. */
  function canSpareLevel(): boolean {
    // Asked before a deletion, so the count must be above the minimum: with a minimum of 3, three
    // levels are refused and four may become three.
    if (levelsOf(ports.getCurrentWorld()).length > EDITOR_MIN_WORLD_LEVELS) return true;
    ports.alertDialog(ports.translate('editor.minWorldLevels'));
    return false;
  }

  function renumber(): void {
    // Goes through the whole world, since moving one level shifts the numbers of others. A level
    // left without a name shows one made from its position.
    for (const level of levelsOf(ports.getCurrentWorld())) {
      if (ports.isAutoLevelName(level.name)) delete level.name;
      if (ports.isAutoLevelName(level.title)) delete level.title;
    }
  }

  function add(): void {
    const world = editableWorld();
    if (!world) return;
    const levels = levelsOf(world);
    if (levels.length >= EDITOR_MAX_WORLD_LEVELS) {
      ports.alertDialog(ports.translate('editor.maxWorldLevels'));
      return;
    }
    const level = levelAfter(levels.at(-1), `l${Math.floor(ports.now())}`);
    // push answers the new length: the fifth level gives 5, and so position 4.
    const position = levels.push(level) - 1;
    // Stored back so that the new level counts even if levelsOf answered an array other than the
    // world's own.
    world.levels = levels;
    ports.selectLevel(ports.getCurrentWorldId(), level.id);
    ports.markDirty();
    ports.renderLevels();
    // The row exists only after the list has been drawn. If it is gone by then, the level stays
    // and no field opens.
    ports.afterPaint(() => {
      const row = revealLevelRow(ports.document, level.id);
      if (row) ports.startLevelRename(level, row, position);
    });
  }

  function requestDelete(worldId: EditorId | null, levelId: EditorId): void {
    if (!canSpareLevel()) return;
    ports.openDeleteDialog({
      titleKey: 'editor.deleteLevelDialogTitle',
      bodyKey: 'editor.deleteLevelDialogBody',
      confirmKey: 'editor.deleteLevelConfirm',
      level: { worldId, levelId },
    });
  }

  function deleteCurrent(): void {
    const selected = ports.getCurrentLevel();
    if (selected && editableWorld()) requestDelete(selected.worldId, selected.levelId);
  }

  // Checks everything before the first change, so a read-only world, too few levels or an unknown
  // id leave the records untouched.
  function performDelete(worldId: EditorId | null, levelId: EditorId): void {
    const world = editableWorld();
    if (!world || !canSpareLevel()) return;
    const levels = levelsOf(world);
    const position = levels.findIndex(({ id }) => sameEditorLevelId(id, levelId));
    if (position < 0) return;
    // Chosen while the deleted level is still in the array: for the third of a, b, c, d it is b,
    // and for the first, where position - 1 finds nothing, also b.
    const next = levels[position - 1] ?? levels[position + 1];

    world.levels = levels.filter((_, index) => index !== position);
    ports.deleteLevelCells(levelId);
    // Cleared before the next selection, so that selectLevel does not find the deleted level as
    // the current one.
    ports.clearCurrentLevel();
    ports.markDirty();
    if (next) {
      ports.selectLevel(worldId, next.id);
      // Waits because the list is drawn again below, and a row revealed now could be replaced.
      ports.afterPaint(() => revealLevelRow(ports.document, next.id));
    } else {
      ports.renderGrid();
      ports.renderConfig(null);
      ports.updateBoardToolbar();
    }
    // With the next level selected, since the highlight of a row that has gone moves to the selected one.
    ports.renderLevels();
  }

  return { renumber, add, performDelete, requestDelete, deleteCurrent };
}
