/*
 * Declares, as types alone, what the editor's two controller navigations need from the rest of the
 * game. One set of dependencies serves the dialogs and one the level screen; both are put together
 * from the page, the menu repeat clock and a list of actions, with the common actions in
 * `SharedActions`. State that changes, such as the current level or the grid view, is offered as
 * functions, so a caller gets the value of the moment and should ask again instead of keeping it.
 */
import type { BlockType } from '../../game/board/types';
import type { ButtonTest, PadDirection } from '../../runtime/gamepad-layout';
import type { EditorId, EditorLevelSelection, EditorWorld } from '../document/types';
import type { EditorGridInteractionView } from '../grid/interaction-view';
import type { BlockTooltipOptions } from '../palette/block-tooltip';
import type { BlockTooltipContent } from '../palette/tooltip-data';
import type { EditorRecentPopupController } from '../recents/popup-controller';

export type ColumnSide = 'left' | 'right';

/** The one clock on which every menu of the game repeats a held direction. */
export interface MenuRepeatPorts {
  getMenuDirKey(): string;
  setMenuDirKey(key: string): void;
  /**
   * The time from which a held direction may act again. One first held at 1000 acts at once and
   * books 1260; still held then, it acts again and books 1405. A reset sets the key to '' and this
   * to 0.
   */
  getMenuRepeatAt(): number;
  setMenuRepeatAt(at: number): void;
}

/** What the dialogs' navigation and the level screen's both do. */
interface SharedActions {
  _gamepadButtonEdge: ButtonTest;
  _gamepadPrimaryAxis(pad: Gamepad): PadDirection;
  _dispatchGamepadKey(key: string): void;
  _isVirtualKeyboardTextTarget(element: Element | null): boolean;
  /**
   * The panels call this only when the navigation came from a gamepad; with the keyboard, a text
   * field just gets the page's focus.
   */
  _openVirtualKeyboard(field: Element): boolean;
  _scheduleEditorGamepadTooltip(element: HTMLElement): void;
  _clearEditorGamepadTooltip(): void;
  playCampaignPracticeAdvanceSound(): void;
  playMenuConfirmSound(): void;
}

export interface EditorGamepadModalActions extends SharedActions {
  _editorGamepadIsUsable(element: Element | null): boolean;
  _editorGamepadAdjustControl(element: Element | null, direction: number): boolean;
  /** Does nothing for an element that is no entry of the file browser. */
  _controllerFileBrowserPreview(element: Element): unknown;
  _controllerFileBrowserBack(): boolean;
  _cwColorPaletteIsOpen(): boolean;
  _cwCloseColorPalette(options: { returnFocus: boolean }): unknown;
  _cwMoveColorPaletteFocus(dx: number, dy: number): unknown;
}

export interface EditorGamepadPanelActions extends SharedActions {
  _gamepadButtonPressed: ButtonTest;
  _hasBlockingOverlayOpen(): boolean;
  _editorTutorialIsOpen(): boolean;
  /** Answers whether a dialog took the frame. */
  handleGamepadEditorModalInput(pad: Gamepad, now: number): boolean;

  /**
   * While this is true, the panels open `configuration` in place of `columns` or `blocks`, and
   * missions keep their order.
   */
  _editorIsReadOnly(): boolean;
  _editorMarkDirty(): void;
  _editorSelectLevel(worldId: EditorId | null, levelId: EditorId): void;
  /**
   * Called whenever a side panel is highlighted, with 'palette' for `blocks` and 'config' for
   * `configuration`, so that the visible tab matches the current panel.
   */
  _editorSwitchTab(tab: 'palette' | 'config'): void;
  _editorRenumberLevels(): void;
  _renderEditorLevels(): void;

  /** The nearest row on which the cursor may stand, looking in that direction. */
  _editorNavigableRow(row: number, direction?: number): number;
  _editorOpenRecentPopup(cell: HTMLElement, options: { source: 'gamepad' }): boolean;
  _editorRecentGamepadTargetCell(): HTMLElement | null;
  _editorRemoveEmbeddedObject(row: number, col: number): boolean;
  _editorRemoveBlock(row: number, col: number): unknown;
  _editorMinColsForCurrentCells(side: ColumnSide): number;
  _editorSetColsFromUI(count: number, options: { side: ColumnSide }): unknown;

  _editorSetLastDragged(type: BlockType): void;
  _editorBlockTooltipData(type: BlockType): BlockTooltipContent | null;
  _showEditorBlockTooltip(
    element: HTMLElement,
    data: BlockTooltipContent | null,
    options: BlockTooltipOptions,
  ): void;
  _hideEditorBlockTooltip(options: { immediate: boolean }): void;
}

export interface PagePorts {
  document: Document;
  /**
   * Only the event constructors are asked for; the panels, for one, build the `dblclick` for a
   * special's tile with `MouseEvent`.
   */
  window: Pick<typeof globalThis, 'CustomEvent' | 'MouseEvent' | 'PointerEvent'>;
}

export interface EditorGamepadModalDeps extends PagePorts, MenuRepeatPorts, EditorGamepadModalActions {
  resetVirtualKeyboardSuppressFocusOpen(): void;
}

export interface EditorGamepadPanelDeps extends PagePorts, MenuRepeatPorts, EditorGamepadPanelActions {
  /** As the last frame left them. */
  previousButtons(): readonly boolean[];
  isPlaytest(): boolean;
  isRunning(): boolean;
  currentWorld(): EditorWorld | null;
  currentWorldId(): EditorId | null;
  currentLevel(): EditorLevelSelection | null;
  visibleCols(): number;
  /**
   * Null while there is no grid view, so callers chain with `?.` and must cope with getting no
   * answer.
   */
  gridView(): EditorGridInteractionView | null;
  blockTooltipTarget(): HTMLElement | null;
  recentController(): Pick<EditorRecentPopupController, 'setAnchor' | 'setGamepadAwaitRelease'> | null;
}
