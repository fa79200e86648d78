import { BOARD_ROWS } from '../../rules/board-tuning';
import { DEFAULT_CELL_GAP } from './cells';

/** What the board's frame needs around the grid: labels, handles and the title. */
const MARGIN_X = 170;
const MARGIN_Y = 90;
const MIN_CELL_SIZE = 18;

export interface EditorGridResizeDeps {
  document: Document;
  getVisibleCols(): number;
  requestFrame(callback: () => void): number;
  cancelFrame(handle: number): void;
}

/** Keeps the cells as large as the stage allows, through its style value `--ed-cs`. */
export interface EditorGridResizeSession {
  measure(): void;
  /** Measures once before the next frame, however often it is asked. */
  schedule(): void;
  afterPaint(callback: () => void): void;
  release(): void;
}

export function createEditorGridResizeSession(deps: EditorGridResizeDeps): EditorGridResizeSession {
  const frames = new Set<number>();
  let scheduled = false;

  function nextFrame(callback: () => void): void {
    const handle = deps.requestFrame(() => {
      frames.delete(handle);
      callback();
    });
    frames.add(handle);
  }

  function measure(): void {
    const stage = deps.document.getElementById('editor-grid-wrap');
    if (!stage?.clientWidth || !stage.clientHeight) return;
    const largestCell = (room: number, count: number) =>
      Math.floor((room - (count - 1) * DEFAULT_CELL_GAP) / count);
    const size = Math.min(
      largestCell(stage.clientWidth - MARGIN_X, deps.getVisibleCols()),
      largestCell(stage.clientHeight - MARGIN_Y, BOARD_ROWS),
    );
    stage.style.setProperty('--ed-cs', `${Math.max(MIN_CELL_SIZE, size)}px`);
  }

  return {
    measure,
    schedule() {
      if (scheduled) return;
      scheduled = true;
      nextFrame(() => {
        scheduled = false;
        measure();
      });
    },
    // A frame's callbacks run before its paint.
    afterPaint: (callback) => nextFrame(() => nextFrame(callback)),
    release() {
      for (const handle of frames) deps.cancelFrame(handle);
      frames.clear();
      scheduled = false;
    },
  };
}
