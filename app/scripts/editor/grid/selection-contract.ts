/** What the rest of the editor may ask of the board selection. */
export interface EditorGridSelectionOperations {
  /** Answers whether there was one. */
  clearSelection(): boolean;
  selectCell(cell: HTMLElement | null, options?: { preserve?: boolean; toggle?: boolean }): boolean;
  extendSelection(from: HTMLElement | null, to: HTMLElement | null): boolean;
  finishSelectionExtension(): void;
  /** Null without a selection, else whether it moved. */
  moveSelection(dr: number, dc: number): boolean | null;
  selectionPositions(cell?: HTMLElement | null): string[];
  deleteSelection(cell?: HTMLElement | null): boolean;
  hasSelection(): boolean;
  /** Ends a pointer's gesture and restores the selection held before it. */
  cancelGesture(): boolean;
}

/** The board selection as the grid view drives it. */
export interface EditorGridSelection extends EditorGridSelectionOperations {
  /** Both answer whether their gesture took the press. */
  beginAreaSelection(event: PointerEvent, cell: HTMLElement): boolean;
  beginSelectionDrag(event: PointerEvent, cell: HTMLElement): boolean;
  /** A click with Ctrl or Meta (`toggle`: in or out) or Shift (alone) on a filled cell. */
  selectByClick(cell: HTMLElement, toggle: boolean): void;
  /** A pressed gesture is `idle` until its pointer has travelled. */
  gesture(): 'idle' | 'active' | null;
  paintSelection(): void;
  /** True while a move of the selection is applied: the redraw that it causes keeps the selection. */
  preserveSelectionOnRender(): boolean;
  /** Clicks before this time on the page's clock belong to the last gesture. */
  selectionSuppressClickUntil(): number;
  /** The browser dates a click as the release that it follows, however late a busy page hears of it. */
  gestureEndedWith(click: MouseEvent): boolean;
}

/** What the grid view lends to its selection. */
export interface EditorGridSelectionHost {
  /** Null before the grid is built and after its release. */
  frame(): HTMLElement | null;
  refreshCursorPreview(): void;
}
