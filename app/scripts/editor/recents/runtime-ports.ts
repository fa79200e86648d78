/*
 * Wires one set of editor inputs into the dependencies of the history, the cell replacement, the
 * popup view, its controller and the pointer hold. These pieces call one another, so each such
 * call looks up its target in recentSession at that moment, not while wiring. Where the target is
 * not there yet, the call does nothing or answers false or an empty list. The current state is
 * likewise read when a port is called, so the ports can be made once and kept.
 */
import type { BlockType } from '../../game/board/types';
import { isBrickBlockType } from '../../rules/block-table';
import { normalizeBrickColor } from '../../rules/brick-colors';
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorDragState } from '../drag/types';
import { type BlockLabels, blockName } from '../palette/block-name';
import { paletteTiles, tileType } from '../palette/tiles';
import { type CellDetailDeps, createCellDetailSetters } from './cell-details';
import { valueInCell } from './cell-edits';
import type { EditorRecentCellReplacementDeps } from './cell-replacement';
import type { EditorRecentHistoryDeps, RecentChoice } from './history';
import type { EditorRecentPointerHoldDeps } from './pointer-hold';
import type { EditorRecentControllerDeps } from './popup-controller';
import type { PopupInputDeps } from './popup-input';
import type { EditorRecentPopupViewDeps } from './popup-view';
import type { EditorRecentPieces } from './session';

export const EDITOR_RECENT_HOLD_MS = 480;
/** The release that ends a hold must place nothing. */
const HOLD_SUPPRESS_CLICK_MS = 700;

/** Read at each call. */
export interface EditorRecentInputs
  extends Omit<EditorRecentCellReplacementDeps, 'isAvailable'>,
    Pick<CellDetailDeps, 'selectionPositions' | 'rememberRecentBlock'>,
    Pick<EditorRecentPopupViewDeps, 'translate' | 'blockPreviewMarkupForType'>,
    Pick<
      EditorRecentControllerDeps,
      'removeObject' | 'removeBlock' | 'removeSelection' | 'showCursorPreview'
    >,
    Pick<EditorRecentPointerHoldDeps, 'window' | 'startTimeout' | 'cancelTimeout'>,
    PopupInputDeps,
    BlockLabels {
  readonly state: EditorDragState & { readonly visibleCols: number };
  readonly recentSession: Readonly<EditorRecentPieces>;
  now(): number;
  hideBlockTooltip(options: { immediate: boolean }): void;
}

export interface EditorRecentRuntimePorts {
  history: EditorRecentHistoryDeps;
  cellReplacement: EditorRecentCellReplacementDeps;
  popupView: EditorRecentPopupViewDeps;
  controller: EditorRecentControllerDeps;
  pointerHold: EditorRecentPointerHoldDeps;
  blockLabel(type: BlockType): string;
}

function selectedChoice({
  lastDraggedBlock,
  lastDraggedDetails,
  brickColorByType,
}: EditorDragState): RecentChoice | null {
  // Compared with null and not tested for truth, because block index 0 is a real choice.
  if (lastDraggedBlock === null) return null;
  // The colour carried by the dragged block wins over the one preferred for its type: blue in the
  // details and navy as the preference give blue. For a block that is not a brick the result is
  // dropped, and its details are null.
  const brickColor = normalizeBrickColor(
    lastDraggedDetails?.brickColor ?? brickColorByType[lastDraggedBlock],
  );
  return { blockIdx: lastDraggedBlock, details: isBrickBlockType(lastDraggedBlock) ? { brickColor } : null };
}

export function createEditorRecentRuntimePorts(inputs: EditorRecentInputs): EditorRecentRuntimePorts {
  const { document } = inputs;
  // A function and not a value, since the controller may be set after the ports are made.
  const popup = () => inputs.recentSession.controller;
  const blockLabel = (type: BlockType) => blockName(inputs, type);
  const canBegin = (cell: HTMLElement) => !inputs.isReadOnly() && inputs.canPlaceAtCell(cell);
  // One set of setters serves two ports: the view gets those for a black hole's size, the
  // controller those for the clock and the colour.
  const setters = createCellDetailSetters(
    extendPorts(inputs, {
      setBrickColorPreference(type: BlockType, color: string) {
        // Written whole: before its first write the state's slot only lends a map that it forgets.
        const { state } = inputs;
        // Object.assign changes the map and returns it, so the colours of other types are kept and
        // the assignment stores the whole map with the new entry.
        state.brickColorByType = Object.assign(state.brickColorByType, {
          [type]: normalizeBrickColor(color),
        });
      },
    }),
  );

  return {
    blockLabel,

    history: {
      // Searches the palette's tiles in the page at each call, so a change of the palette counts
      // at once.
      hasPaletteTile: (type) => paletteTiles(document).some((tile) => tileType(tile) === type),
      getBoardCells: () => inputs.boardCells(),
      getSelectedChoice: () => selectedChoice(inputs.state),
    },

    cellReplacement: extendPorts(inputs, {
      isAvailable: (type: BlockType) => inputs.recentSession.history?.isAvailable(type) ?? false,
    }),

    popupView: {
      document,
      blockLabel,
      translate: inputs.translate,
      blockPreviewMarkupForType: inputs.blockPreviewMarkupForType,
      maxBlackHoleSize: setters.maxBlackHoleSize,
      setBlackHoleSize: setters.setBlackHoleSize,
      // A false answer makes the view mark the choice as disabled, so without a cellReplacement
      // every block is shown but refused.
      canUseBlock: (cell, type) => inputs.recentSession.cellReplacement?.canUse(cell, type) ?? false,
      cellValue: (cell) => valueInCell(inputs, cell),
      selectionSize: (cell) => inputs.selectionPositions(cell).length,
      select: (index) => popup()?.setSelected(index),
      activate: () => popup()?.activate(),
      close: () => popup()?.close(),
      brickColorLabel(color) {
        const key = `editor.brickColor.${color}`;
        const text = inputs.translate(key);
        // An empty text, or the key handed back unchanged, counts as a missing translation. The
        // colour's own name then serves, so that "dark_red" would read "dark red".
        return text && text !== key ? text : color.replaceAll('_', ' ');
      },
    },

    controller: {
      document,
      isBackActionKey: inputs.isBackActionKey,
      buttonEdge: inputs.buttonEdge,
      buttonPressed: inputs.buttonPressed,
      primaryAxis: inputs.primaryAxis,
      removeObject: inputs.removeObject,
      removeBlock: inputs.removeBlock,
      removeSelection: inputs.removeSelection,
      showCursorPreview: inputs.showCursorPreview,
      setClockInterval: setters.setClockInterval,
      setBrickColor: setters.setBrickColor,
      visibleCols: () => inputs.state.visibleCols,
      choices: () => inputs.recentSession.history?.choices() ?? [],
      replaceCell: (...change) => inputs.recentSession.cellReplacement?.replace(...change) ?? false,
      // Opening needs a current level on top of what a press needs to begin: an editor that is not
      // read-only, and a cell that can take a block.
      canOpen: (cell) => inputs.currentLevelKey() !== null && canBegin(cell),
      beforeOpen(cell) {
        // The tooltip and the hover preview are cleared before the popup appears, as they would
        // otherwise linger beside it.
        inputs.hideBlockTooltip({ immediate: true });
        inputs.clearHoverPreview(cell);
      },
    },

    pointerHold: extendPorts(inputs, {
      holdMs: EDITOR_RECENT_HOLD_MS,
      canBegin,
      setAnchor: (cell: HTMLElement) => popup()?.setAnchor(cell),
      // The hold learns from this answer whether a popup has opened. Without a controller it is
      // false.
      open: (cell: HTMLElement) => popup()?.open(cell, { source: 'pointer' }) ?? false,
      close: () => popup()?.close(),
      position: () => popup()?.position(),
      onOpened() {
        // Counts from the opening, not from the release: a popup that opens at 1000 suppresses
        // clicks until 1700.
        inputs.state.recentSuppressClickUntil = inputs.now() + HOLD_SUPPRESS_CLICK_MS;
      },
    }),
  };
}
