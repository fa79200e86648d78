/*
 * Draws the levels of the current world as rows and routes clicks, rename, hint and drag from a
 * row to the ports. Rendering replaces all rows, so it first ends an open rename and afterwards
 * asks the ports to restore what lived on the old rows: indicators, badges, read-only state and
 * highlight. One rename field can be open at a time, and it is shared state: row actions commit it
 * before they run. A committed rename comes back through the change callback, which renders the
 * list anew, so handlers must expect that their own row has been replaced.
 */
import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import { LEVEL_TITLE_MAX_LENGTH } from '../../rules/worlds/world-limits';
import { findLevel, levelsOf } from '../document/records';
import type { EditorId, EditorLevel, EditorLevelSelection, EditorWorld } from '../document/types';
import { editorIcon } from '../panel/icons';
import { openRenameField, type RenameField } from './rename-field';
import { levelList, levelRow } from './rows';

const ROW_MARKUP = `
  <span class="editor-level-drag-handle" draggable="false" aria-hidden="true">⠿</span>
  <span class="editor-level-num"></span>
  <span class="editor-level-name"></span>
  <span class="editor-level-spacer"></span>
  <span class="editor-level-actions">
    <button class="ed-tree-btn rename editor-level-action-tooltip" type="button">✎</button>
    <button class="ed-tree-btn hint editor-level-action-tooltip" type="button">${editorIcon('bulb')}</button>
  </span>
  <span class="editor-level-success success-empty">--</span>`;

export interface EditorTreeViewPorts {
  document: Document;
  getCurrentWorld(): EditorWorld | null;
  getCurrentWorldId(): EditorId | null;
  getCurrentLevel(): EditorLevelSelection | null;
  isCampaignMode(): boolean;
  getLanguage(): string;
  t(key: string): string;
  _officialLevelDisplayName(world: EditorWorld, level: EditorLevel, index: number): string;
  _levelDisplayName(level: EditorLevel, index: number): string;
  _levelCustomName(level: EditorLevel): string;
  _levelFallbackName(levelNumber: number): string;
  _editorGetLevelHint(worldId: EditorId | null, levelId: EditorId): string;
  _editorLevelHasSecret(level: EditorLevel): boolean;
  _editorSelectLevel(worldId: EditorId | null, levelId: EditorId): void;
  _editorOpenLevelHintDialog(worldId: EditorId | null, levelId: EditorId): unknown;
  _startTreePointerDrag(
    event: PointerEvent,
    worldId: EditorId | null,
    level: EditorLevel,
    row: HTMLElement,
  ): void;
  _editorRefreshSecretLevelIndicators(): void;
  _editorRefreshSavingLevelIndicators(): void;
  _updateEditorLevelSuccessBadges(): unknown;
  _editorApplyReadOnlyState(): void;
  /** Gives the highlight of keyboard and controller, which went with its row, to the new one. */
  renewHighlight(): void;
  _editorIsReadOnly(): boolean;
  _editorMarkDirty(): void;
  _renderEditorGrid(): void;
  _isBackActionKey(event: KeyboardEvent): boolean;
}

/** The list of the open world's levels. */
export interface EditorTreeView {
  render(): void;
  /** Opens the title field on the level's row. */
  startRename(level: EditorLevel, row: HTMLElement, index?: number): void;
  /** Ends a rename without touching the level. */
  release(): void;
}

export function createEditorTreeView(ports: EditorTreeViewPorts): EditorTreeView {
  const { document } = ports;
  let rename: RenameField | null = null;

  // Compares by id rather than by object, so a level still counts as selected when its record has
  // been replaced by another with the same id.
  function isSelected(level: EditorLevel): boolean {
    const selected = ports.getCurrentLevel();
    return selected !== null && sameEditorLevelId(selected.levelId, level.id);
  }

  function release(): void {
    rename?.end();
    rename = null;
  }

  // The title goes both into the overlay's text and into an attribute of the grid; either element
  // may be absent.
  function showBoardTitle(title: string): void {
    const overlay = document.getElementById('editor-grid-level-title');
    if (overlay) overlay.textContent = title;
    document.getElementById('editor-grid')?.setAttribute('data-level-title', title);
  }

  function bindRow(row: HTMLElement, level: EditorLevel, index: number): void {
    // The world id is fixed when the row is built, so its handlers keep naming the world the row
    // was drawn for.
    const worldId = ports.getCurrentWorldId();
    const onButton = (selector: string, run: () => void) =>
      row.querySelector(selector)?.addEventListener('click', (event) => {
        // Without this the click would also reach the row's own listener, which selects the level.
        event.stopPropagation();
        rename?.commit();
        run();
      });

    // A rename that ended at the press would rebuild this row and lose the click: it ends at the click.
    row.addEventListener('mousedown', (event) => {
      // Preventing the default keeps the focus in the title field, so the press alone does not
      // take it away.
      if (rename?.isOpen()) event.preventDefault();
    });
    row.addEventListener('click', () => {
      rename?.commit();
      ports._editorSelectLevel(worldId, level.id);
    });
    // The commit before this callback may have rebuilt the list. The row is therefore looked up
    // again by id, and the captured one serves only when no such row is found.
    onButton('.rename', () => startRename(level, levelRow(document, level.id) ?? row, index));
    onButton('.hint', () => ports._editorOpenLevelHintDialog(worldId, level.id));
    row.addEventListener('dragstart', (event) => event.preventDefault());
    row.querySelector<HTMLElement>('.editor-level-drag-handle')?.addEventListener('pointerdown', (event) => {
      if (event.button !== 0) return;
      // An open rename is settled before the drag begins, since its rendering would replace the
      // row being dragged. The next step then looks up the current row for the same reason.
      rename?.commit();
      ports._startTreePointerDrag(event, worldId, level, levelRow(document, level.id) ?? row);
    });
  }

  function buildRow(world: EditorWorld, level: EditorLevel, index: number): HTMLElement {
    const worldId = ports.getCurrentWorldId();
    // An empty text counts as no hint; it decides both the button's label and its mark.
    const hasHint = ports._editorGetLevelHint(worldId, level.id) !== '';
    const name = ports.isCampaignMode()
      ? ports._officialLevelDisplayName(world, level, index)
      : ports._levelDisplayName(level, index);

    const row = document.createElement('div');
    const part = (selector: string) => row.querySelector(selector);
    row.className = 'editor-level-item';
    row.classList.toggle('active', isSelected(level));
    // Data attributes hold strings, so a missing id is written as an empty string instead of
    // "null" or "undefined".
    row.dataset.world = String(worldId ?? '');
    row.dataset.level = String(level.id ?? '');
    // The markup has to be in place before the parts are looked up; part() would find nothing
    // earlier.
    row.innerHTML = ROW_MARKUP;
    part('.editor-level-num')?.append(String(index + 1));
    part('.editor-level-num')?.classList.toggle('has-secret', ports._editorLevelHasSecret(level));
    // Appending a string creates a text node, so a title containing angle brackets is shown
    // literally and not parsed as markup.
    part('.editor-level-name')?.append(name);
    part('.rename')?.setAttribute('aria-label', ports.t('editor.renameLevelTitle'));
    part('.hint')?.setAttribute(
      'aria-label',
      ports.t(hasHint ? 'editor.editLevelHint' : 'editor.addLevelHint'),
    );
    part('.hint')?.classList.toggle('has-hint', hasHint);
    // Building the selected row also refreshes the title at the board, so a render after a rename
    // carries the new name there.
    if (isSelected(level)) showBoardTitle(name);
    bindRow(row, level, index);
    return row;
  }

  function render(): void {
    const list = levelList(document);
    const world = ports.getCurrentWorld();
    // With no list in the page or no open world, the method returns before release(), leaving an
    // open rename as it is.
    if (!list || !world) return;
    // The field sits in a row that is about to be discarded, so it is ended first, without a
    // commit.
    release();
    list.replaceChildren(...levelsOf(world).map((level, index) => buildRow(world, level, index)));
    ports._editorRefreshSecretLevelIndicators();
    ports._updateEditorLevelSuccessBadges();
    ports._editorRefreshSavingLevelIndicators();
    ports._editorApplyReadOnlyState();
    ports.renewHighlight();
  }

  function startRename(level: EditorLevel, row: HTMLElement, index?: number): void {
    const world = ports.getCurrentWorld();
    const name = row.querySelector<HTMLElement>('.editor-level-name');
    // An input already in the row means that this level is being renamed; a second call leaves
    // that field alone.
    if (!world || !name || ports._editorIsReadOnly() || row.querySelector('input')) return;
    release();
    if (!isSelected(level)) ports._editorSelectLevel(ports.getCurrentWorldId(), level.id);
    // Callers may omit the index; it is then found by id. The fallback name counts from 1, so
    // index 0 asks for the name of level 1.
    const position = index ?? levelsOf(world).findIndex(({ id }) => sameEditorLevelId(id, level.id));
    // The record is looked up at each use because it may be exchanged while the field is open. The
    // level passed in serves when the world no longer holds that id.
    const currentRecord = () => findLevel(ports.getCurrentWorld(), level.id) ?? level;

    rename = openRenameField({
      level: currentRecord,
      name,
      customName: ports._levelCustomName(currentRecord()),
      fallbackName: ports._levelFallbackName(position + 1),
      label: ports.t('editor.renameLevelTitle'),
      language: ports.getLanguage() || 'en',
      maxLength: LEVEL_TITLE_MAX_LENGTH,
      isBackKey: (event) => ports._isBackActionKey(event),
      onChange(step) {
        ports._editorMarkDirty();
        // A commit rebuilds the list, which ends the field through release(). Other steps leave
        // the rows alone, so the field stays open while the grid follows.
        if (step === 'commit') render();
        if (isSelected(level)) ports._renderEditorGrid();
      },
    });
  }

  return { render, startRename, release };
}
