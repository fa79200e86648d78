import type { BlockType } from '../../game/board/types';
import type { PieceDetails } from '../../game/piece/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { cellHiddenRewardType, editorCellType } from '../../rules/authored-cell-rules';
import { blockIndexToId, isBrickHiddenRewardType, MISTERY_TYPE, POTION_TYPE } from '../../rules/block-table';
import type { EditorBoardDocument } from '../document/board-document';
import { valueForSave } from '../document/cell-codec';
import { EDITOR_SECRET_REWARD_ROW } from '../document/limits';
import type { EditorBoard, EditorCell, EditorId, EditorLevel, EditorLevelSelection } from '../document/types';
import {
  type CellPlace,
  cellPlace,
  editorGrid,
  emptyCell,
  gridCellAt,
  isFilled,
  positionKey,
  resetCell,
} from '../grid/cells';
import { withHiddenReward, withoutHiddenReward } from './cell-values';

const REWARD_GHOST_CLASS = 'editor-secret-reward-preview';

export interface PlaceBlockOptions {
  /** Never put the block into a container or a mystery block. */
  skipHiddenReward?: boolean;
  /** The caller has pushed a step, or holds a group. */
  skipHistory?: boolean;
  /** The caller has run the drop test. */
  skipValidation?: boolean;
  /** The whole value of a block that comes from another cell. */
  cellValue?: EditorCell | null;
  details?: PieceDetails | null;
}

export interface EditorBoardOperationsDeps {
  document: Document;
  alertDialog(message: string): void;
  t(key: string): string;
  blockPreviewMarkupForType: BlockPreviewMarkup['blockPreviewMarkupForType'];
  playLandSound(): void;
  editorCampaignMode(): boolean;
  editorCurrentLevel(): EditorLevelSelection | null;
  _cfgGetCurrentLevel(): EditorLevel | null;
  _editorLevelVariant: EditorBoardDocument['variant'];
  _editorIsSecretMode(): boolean;
  _editorIsReadOnly(): boolean;
  _editorCurrentLevelKey(): EditorId | null;
  _editorBoardCells(key?: EditorId | null): EditorBoard;
  _editorWriteBoardCell: EditorBoardDocument['writeCell'];
  _editorCanPlaceAtRow(row: number): boolean;
  _editorSecretAllowsTypeAtCell(cell: HTMLElement, type: BlockType): boolean;
  _editorCanDropOnCell(cell: HTMLElement, type: BlockType, sourceCell: CellPlace | null): boolean;
  _editorCanSetBrickHiddenReward(cell: HTMLElement, type: BlockType, sourceCell: CellPlace | null): boolean;
  _editorCanSetMysteryTarget(cell: HTMLElement, type: BlockType): boolean;
  _editorPotionWouldConflict(cell: HTMLElement, exceptPosition: string): boolean;
  _editorLevelHasPotion(): boolean;
  _setCellBlock(cell: HTMLElement, value: EditorCell): void;
  _editorRememberRecentBlock(type: BlockType, details?: PieceDetails | null): void;
  _editorPushBoardHistory(): void;
  _editorMarkDirty(): void;
  _editorUpdateBoardToolbar(): void;
}

/** Edits of single positions. Each redraws its cell at once and is one undo step; a refusal changes nothing. */
export interface EditorBoardOperations {
  /** On a container or a mystery block, the type goes inside where it may. */
  placeBlock(cell: HTMLElement, r: number, c: number, type: BlockType, options?: PlaceBlockOptions): void;
  setBrickHiddenReward(
    cell: HTMLElement,
    r: number,
    c: number,
    rewardType: BlockType,
    options?: { sourceCell?: CellPlace | null },
  ): boolean;
  setMysteryTarget(cell: HTMLElement, r: number, c: number, type: BlockType): boolean;
  /** Takes the reward out of a container. */
  removeEmbeddedObject(r: number, c: number): boolean;
  /** With `skipSync` the caller marks the world dirty and updates tile and toolbar, once for many blocks. */
  removeBlock(r: number, c: number, options?: { skipHistory?: boolean; skipSync?: boolean }): void;
  refreshCellFromState(cell: HTMLElement | null, r: number, c: number): void;
  /** Shows faintly, over the normal layout, where a secret's reward will fall. */
  renderSecretRewardPreview(
    cell: HTMLElement | null,
    row?: number,
    col?: number,
    level?: EditorLevel | null,
  ): boolean;
  /** Greys the palette's potion while the board has one. */
  syncPotionTile(): void;
}

function placedValue(type: BlockType, { cellValue, details }: PlaceBlockOptions): EditorCell {
  if (cellValue !== undefined && cellValue !== null) return valueForSave(cellValue);
  const id = blockIndexToId(type);
  return details
    ? valueForSave({ ...details, hiddenRewardType: details.hiddenRewardType ?? undefined, type: id })
    : id;
}

export function createEditorBoardOperations(deps: EditorBoardOperationsDeps): EditorBoardOperations {
  const canEdit = () => !deps._editorIsReadOnly() && deps.editorCurrentLevel() !== null;
  const shownCell = (r: number, c: number) => gridCellAt(editorGrid(deps.document), r, c);
  const write = (r: number, c: number, value: EditorCell | null) =>
    deps._editorWriteBoardCell(deps._editorCurrentLevelKey(), positionKey(r, c), value);

  function valueAt(r: number, c: number): EditorCell | undefined {
    const key = deps._editorCurrentLevelKey();
    return key === null ? undefined : deps._editorBoardCells(key)[positionKey(r, c)];
  }

  function announceChange(): void {
    deps._editorMarkDirty();
    operations.syncPotionTile();
    deps._editorUpdateBoardToolbar();
  }

  function land(
    cell: HTMLElement,
    { r, c }: CellPlace,
    value: EditorCell,
    type: BlockType,
    details: PieceDetails | null = null,
  ): void {
    write(r, c, value);
    deps._setCellBlock(cell, value);
    deps.playLandSound();
    deps._editorRememberRecentBlock(type, details);
    announceChange();
  }

  const operations: EditorBoardOperations = {
    placeBlock(cell, r, c, type, options = {}) {
      if (deps._editorIsReadOnly() || !deps._editorCanPlaceAtRow(r)) return;
      if (!deps._editorSecretAllowsTypeAtCell(cell, type)) return;
      if (!deps.editorCurrentLevel()) {
        deps.alertDialog(deps.t('editor.alertSelectLevel'));
        return;
      }
      const pushStep = () => {
        if (!options.skipHistory) deps._editorPushBoardHistory();
      };
      if (!options.skipHiddenReward && deps._editorCanSetBrickHiddenReward(cell, type, null)) {
        pushStep();
        operations.setBrickHiddenReward(cell, r, c, type);
        return;
      }
      if (!options.skipHiddenReward && deps._editorCanSetMysteryTarget(cell, type)) {
        pushStep();
        operations.setMysteryTarget(cell, r, c, type);
        return;
      }
      if (!options.skipValidation && !deps._editorCanDropOnCell(cell, type, null)) return;
      if (type === POTION_TYPE && deps._editorPotionWouldConflict(cell, positionKey(r, c))) return;
      pushStep();
      land(cell, { r, c }, placedValue(type, options), type, options.details);
    },

    setBrickHiddenReward(cell, r, c, rewardType, { sourceCell = null } = {}) {
      const container = valueAt(r, c);
      if (!canEdit() || container === undefined) return false;
      if (!deps._editorCanSetBrickHiddenReward(cell, rewardType, sourceCell)) return false;
      land(cell, { r, c }, withHiddenReward(container, rewardType), rewardType);
      return true;
    },

    setMysteryTarget(cell, r, c, type) {
      if (!canEdit() || !deps._editorCanSetMysteryTarget(cell, type)) return false;
      land(cell, { r, c }, { type: blockIndexToId(MISTERY_TYPE), mysteryTarget: blockIndexToId(type) }, type);
      return true;
    },

    removeEmbeddedObject(r, c) {
      const value = valueAt(r, c);
      if (!canEdit() || value === undefined || !isBrickHiddenRewardType(cellHiddenRewardType(value)))
        return false;
      deps._editorPushBoardHistory();
      write(r, c, withoutHiddenReward(value));
      operations.refreshCellFromState(shownCell(r, c), r, c);
      announceChange();
      return true;
    },

    removeBlock(r, c, { skipHistory = false, skipSync = false } = {}) {
      if (!canEdit() || valueAt(r, c) === undefined) return;
      if (!skipHistory) deps._editorPushBoardHistory();
      write(r, c, null);
      const cell = shownCell(r, c);
      if (cell) emptyCell(cell);
      if (!skipSync) announceChange();
    },

    refreshCellFromState(cell, r, c) {
      if (!cell) return;
      const value = valueAt(r, c);
      resetCell(cell);
      if (value === undefined) operations.renderSecretRewardPreview(cell, r, c);
      else deps._setCellBlock(cell, value);
    },

    renderSecretRewardPreview(cell, row, col, level = deps._cfgGetCurrentLevel()) {
      if (!cell || isFilled(cell) || !deps.editorCampaignMode() || deps._editorIsSecretMode()) return false;
      const { r, c } = cellPlace(cell);
      if ((row ?? r) !== EDITOR_SECRET_REWARD_ROW || cell.querySelector(`.${REWARD_GHOST_CLASS}`))
        return false;
      const reward = deps._editorLevelVariant(level)?.secret?.rewards?.[col ?? c];
      if (reward === undefined) return false;
      const ghost = deps.document.createElement('span');
      ghost.className = REWARD_GHOST_CLASS;
      ghost.setAttribute('aria-hidden', 'true');
      ghost.innerHTML = deps.blockPreviewMarkupForType(editorCellType(reward));
      cell.append(ghost);
      return true;
    },

    syncPotionTile() {
      const tile = deps.document.querySelector<HTMLElement>(`#editor-palette [data-type="${POTION_TYPE}"]`);
      if (!tile) return;
      const atLimit = deps._editorLevelHasPotion();
      tile.hidden = false;
      tile.classList.toggle('limit-reached', atLimit);
      tile.setAttribute('aria-disabled', String(atLimit));
    },
  };
  return operations;
}
