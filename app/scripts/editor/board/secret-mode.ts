/*
 * Gives the campaign editor's board a second mode, in which the cells hold a secret pattern
 * instead of the normal design. Its own state is one flag, and it counts only while campaign mode
 * is on, so callers ask isActive rather than the flag. Toggling ends the gestures under way, flips
 * the flag and leaves the redraw to the renderGrid callback, whereas sync writes the mode to the
 * screen, button, board and palette. Setting or releasing the flag touches no element, so a sync
 * has to follow before the screen agrees. Palette and cell checks share one test of which types
 * fit a pattern.
 */
import type { BlockType } from '../../game/board/types';
import { setKeyedText } from '../../i18n/keyed-text';
import { isSecretPatternType } from '../../rules/authored-cell-rules';
import { EDITOR_INVENTORY_ITEM_TYPES } from '../../rules/block-catalog';
import {
  blockIndexToId,
  isConfiguredStandardType,
  isStandardType,
  NORMAL_BLOCK_COUNT,
  RANDOM_ITEM_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
} from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { EDITOR_MIN_PLACE_ROW, EDITOR_SECRET_MIN_ROW, EDITOR_SECRET_REWARD_ROW } from '../document/limits';
import type { EditorLevel, EditorLevelSettings } from '../document/types';
import type { SelectedBlockState } from '../drag/types';
import { drawRowLabels } from '../grid/axis-labels';
import { CELL_MARK, cellPlace, editorGrid, gridCells } from '../grid/cells';
import { isTileGreyed, markSelectedTiles, paletteTiles, TILE_MARK, tileType } from '../palette/tiles';
import { buttonById } from '../persistence/buttons';
import { canPlaceAtRow } from './placement-rules';

export interface EditorSecretModeDeps {
  readonly document: Document;
  /**
   * Written as well as read: syncPalette sets it to null when the selected block can't be used in
   * the mode.
   */
  readonly state: Pick<SelectedBlockState, 'lastDraggedBlock'>;
  translate(key: string): string;
  isCampaignMode(): boolean;
  currentLevel(): EditorLevel | null;
  /** The design of it that is edited. */
  currentLevelVariant(): EditorLevelSettings | null;
  specialMissionState(specialId: string): { active: boolean; probability: number } | undefined;
  /** A block is on its way, by pointer or from the grid. */
  isDragging(): boolean;
  closeRecentPopup(): void;
  cancelRecentPointerHold(): void;
  setRecentAnchor(cell: null): void;
  endVisualDrag(): void;
  clearHoverPreview(cell: HTMLElement): void;
  /** Forgets where a controller's cursor stood on the board. */
  clearBoardFocus(): void;
  setBoardNavigation(navigation: { secretMode: boolean }): void;
  renderGrid(): void;
  syncPotionTile(): void;
  tooltipTarget(): Element | null;
  showTooltip(target: HTMLElement): void;
}

/** The campaign editor's second layout: a level's secret pattern, with its rewards in the top row. */
export interface EditorSecretModeController {
  isActive(): boolean;
  /** Makes the screen show the mode. */
  sync(): void;
  toggle(): void;
  /** The nearest row on which the cursor may stand. */
  navigableRow(row: number, direction?: number): number;
  allowsTypeAtCell(cell: HTMLElement, blockIdx: BlockType): boolean;
  isSecretPatternType(blockIdx: BlockType): boolean;
  paletteTypeDisabled(blockIdx: BlockType): boolean;
  syncPalette(): void;
  /** Draws nothing. */
  setActive(value: boolean): void;
  release(): void;
}

/**
 * These types may miss the pattern test and still stay usable in the palette, because the reward
 * row takes them.
 */
const isReward = (type: BlockType) =>
  type === RANDOM_ITEM_BLOCK_TYPE || EDITOR_INVENTORY_ITEM_TYPES.includes(type);

export function createEditorSecretModeController(deps: EditorSecretModeDeps): EditorSecretModeController {
  const { document } = deps;
  let chosen = false;

  // Leaving campaign mode ends the secret mode at once, even before sync lowers the flag.
  const isActive = () => chosen && deps.isCampaignMode();

  // The field's text wins over the stored setting. An empty field is falsy and falls through to
  // the variant's maxTypes, and without a variant or a value there to NORMAL_BLOCK_COUNT. The
  // result may thus be a string or a number.
  const typeCount = () =>
    document.querySelector<HTMLInputElement>('#cfg-max-types')?.value ||
    (deps.currentLevelVariant()?.maxTypes ?? NORMAL_BLOCK_COUNT);

  /** A pattern can only be made of what the level deals. */
  function fitsPattern(type: BlockType): boolean {
    if (!isSecretPatternType(type)) return false;
    // Standard blocks depend on the number of types alone and never reach the special mission
    // check below.
    if (isStandardType(type)) return isConfiguredStandardType(type, typeCount());
    const special = deps.specialMissionState(blockIndexToId(type));
    // Both conditions count: a special that is active with probability 0 is refused, and so is one
    // without any state.
    return !!special?.active && special.probability > 0;
  }

  const paletteTypeDisabled = (type: BlockType) => isActive() && !isReward(type) && !fitsPattern(type);

  function syncPalette(): void {
    for (const tile of paletteTiles(document)) {
      tile.classList.toggle(TILE_MARK.secretUnavailable, paletteTypeDisabled(tileType(tile)));
      // Takes its value from isTileGreyed, asked after the class is set, and not straight from
      // this mode's own test.
      tile.setAttribute('aria-disabled', String(isTileGreyed(tile)));
    }
    const selected = deps.state.lastDraggedBlock;
    // A selection that is still usable survives the switch. One that isn't is dropped, together
    // with its mark in the palette and its previews on the grid, so that it can't be placed by a
    // later click.
    if (selected === null || !paletteTypeDisabled(selected)) return;
    deps.state.lastDraggedBlock = null;
    markSelectedTiles(document, null);
    for (const cell of gridCells(editorGrid(document))) {
      if (cell.classList.contains(CELL_MARK.previewing)) deps.clearHoverPreview(cell);
    }
  }

  function syncButton(): void {
    const button = buttonById(document, 'btn-editor-secret-mode');
    if (!button) return;
    const levelOpen = document.getElementById('start-screen')?.classList.contains('level-open');
    // The label names the mode that a press leads to, while aria-pressed tells the present one.
    const otherMode = isActive() ? 'editor.designMode' : 'editor.secretMode';
    button.hidden = !(deps.isCampaignMode() && levelOpen);
    button.disabled = !deps.currentLevel();
    button.setAttribute('aria-pressed', String(isActive()));
    button.setAttribute('data-i18n-aria', otherMode);
    button.setAttribute('aria-label', deps.translate(otherMode));
    // A tooltip already open on the button is shown again, since its label may just have changed.
    if (deps.tooltipTarget() === button) deps.showTooltip(button);
  }

  function syncBoard(active: boolean): void {
    const badge = document.getElementById('editor-secret-mode-badge');
    if (badge) badge.hidden = !active;
    setKeyedText(badge, 'editor.secretMode', (key) => deps.translate(key));
    // The stylesheet gets the number of locked rows as a custom property, on the grid and its
    // frame alike, so both must be written together.
    const lockedRows = String(active ? EDITOR_SECRET_MIN_ROW : EDITOR_MIN_PLACE_ROW);
    for (const element of document.querySelectorAll<HTMLElement>('#editor-grid, .editor-board-frame')) {
      element.style.setProperty('--ed-locked-rows', lockedRows);
    }
    drawRowLabels(document, (row) => canPlaceAtRow(row, active));
  }

  function setActive(value: boolean): void {
    chosen = value;
  }

  return Object.freeze<EditorSecretModeController>({
    isActive,
    isSecretPatternType,
    paletteTypeDisabled,
    syncPalette,
    setActive,
    release: () => setActive(false),

    allowsTypeAtCell(cell, type) {
      // In the mode the reward row accepts any type here, and the other rows accept what fits the
      // pattern. A reward that doesn't fit is therefore refused below the reward row.
      if (isActive()) return cellPlace(cell).r === EDITOR_SECRET_REWARD_ROW || fitsPattern(type);
      // Steel never makes room for the pattern.
      return type !== STEEL_BLOCK_TYPE || !cell.classList.contains(CELL_MARK.secretClue);
    },

    sync() {
      // Lowers the flag if campaign mode has ended, so that a later return to it doesn't bring the
      // secret mode back.
      chosen = isActive();
      document.getElementById('editor-screen')?.classList.toggle('is-secret-mode', chosen);
      syncButton();
      syncBoard(chosen);
      syncPalette();
    },

    toggle() {
      // Switching during a drag would change the rules for the target cells under a block that is
      // already on its way.
      if (!deps.isCampaignMode() || !deps.currentLevel() || deps.isDragging()) return;
      deps.closeRecentPopup();
      deps.cancelRecentPointerHold();
      deps.endVisualDrag();
      chosen = !chosen;
      deps.setRecentAnchor(null);
      deps.clearBoardFocus();
      deps.setBoardNavigation({ secretMode: chosen });
      // Drawn after the flag has flipped, so that whatever asks isActive during the drawing gets
      // the new mode.
      deps.renderGrid();
      deps.syncPotionTile();
    },

    navigableRow(row, direction = 1) {
      const first = isActive() ? EDITOR_SECRET_REWARD_ROW : EDITOR_MIN_PLACE_ROW;
      // Clamps first, so a row of BOARD_ROWS becomes BOARD_ROWS - 1. The clamped row can still be
      // one where nothing may be placed; then a negative direction leads to the reward row and any
      // other to the first pattern row.
      const held = Math.max(first, Math.min(BOARD_ROWS - 1, row));
      if (canPlaceAtRow(held, isActive())) return held;
      return direction < 0 ? EDITOR_SECRET_REWARD_ROW : EDITOR_SECRET_MIN_ROW;
    },
  });
}
