import type { BlockType } from '../../game/board/types';
import type { PieceDetails } from '../../game/piece/types';
import type { LogicalViewport } from '../../runtime/logical-viewport';
import type { EditorBoardCommands } from '../board/commands';
import type { EditorBoardOperations, EditorBoardOperationsDeps } from '../board/operations';
import type { CellPlace } from './cells';

/** What the grid reads and writes of the editor's interaction state. */
export interface GridInteractionState {
  readonly visibleCols: number;
  /** The block that a click places. */
  readonly lastDraggedBlock: BlockType | null;
  readonly lastDraggedDetails: PieceDetails | null;
  readonly recentSuppressClickUntil: number;
  dragFromGrid: boolean;
  dragSourceCell: CellPlace | null;
  draggingHiddenReward: boolean;
  dropWasHandled: boolean;
}

/** The editor's operations that the grid and its selection call. */
export interface GridActions
  extends Pick<LogicalViewport, 'clientToBodyPoint' | 'rectToBodyRect'>,
    Pick<
      EditorBoardOperationsDeps,
      | '_editorCurrentLevelKey'
      | '_editorBoardCells'
      | '_editorWriteBoardCell'
      | '_editorMarkDirty'
      | '_editorPushBoardHistory'
      | '_editorUpdateBoardToolbar'
      | '_editorCanPlaceAtRow'
      | '_editorCanDropOnCell'
      | '_editorIsReadOnly'
      | '_setCellBlock'
    > {
  _editorShowHoverPreview(cell: HTMLElement): void;
  _editorClearHoverPreview(cell: HTMLElement): void;
  _editorSetLastDragged(type: BlockType, options: { details: PieceDetails | null }): void;
  _editorCellFromPoint(x: number, y: number): HTMLElement | null;
  _editorUpdateVisualDrag(event: DragEvent, cell: HTMLElement | null): void;
  _editorEndVisualDrag(): void;
  _editorUseBlockDragImage(event: DragEvent, type: BlockType, details: PieceDetails | null): void;
  _editorEnsureDragListeners(): void;
  _editorDropBlockOnCell(event: DragEvent, cell: HTMLElement | null): unknown;
  _editorBreakCellVisual(cell: HTMLElement, type: BlockType, point?: { x: number; y: number } | null): void;
  _editorBeginRecentPointerHold(event: PointerEvent, cell: HTMLElement): void;
  _editorCancelRecentPointerHold(): void;
  _editorInitRecentPointerListeners(): void;
  _editorOpenRecentPopup(cell: HTMLElement, options: { source: 'pointer' }): unknown;
  _editorCloseRecentPopup(): void;
  _editorMoveBoardSelection: EditorBoardCommands['moveSelection'];
  _editorPlaceBlock: EditorBoardOperations['placeBlock'];
  _editorRemoveBlock: EditorBoardOperations['removeBlock'];
  _editorRefreshCellFromState: EditorBoardOperations['refreshCellFromState'];
  _editorSyncPotionTile: EditorBoardOperations['syncPotionTile'];
  _editorRenderSecretRewardPreview: EditorBoardOperations['renderSecretRewardPreview'];
  _editorSyncSecretMode(): void;
  _editorApplyReadOnlyState(): void;
}

/** What the grid asks of its neighbours on the level screen, at the moment of the call. */
export interface GridSurroundings {
  interactionState: GridInteractionState;
  sessionGeneration: { sequence(): number };
  recentPopupIsOpen(): boolean;
  setRecentAnchor(cell: HTMLElement): void;
  /** The block that the drag view carries. */
  draggedType(): BlockType | null;
  /** Arms the pointer drag with the cell's block, if it has one. */
  beginPointerDrag(event: PointerEvent, cell: HTMLElement): void;
  pointerDragSuppressClickUntil(): number;
}

export interface GridPage {
  document: Document;
  /** The page's monotonic clock. */
  now(): number;
  startTimeout(callback: () => void, delayMs?: number): unknown;
}

export interface EditorGridInteractionPorts extends GridActions, GridSurroundings, GridPage {}
