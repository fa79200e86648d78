/*
 * Sorts one set of editor inputs into the three dependency objects that grid resizing, column
 * resizing and the column handles take. The column count isn't copied: each object gets a function
 * that reads it from the shared interaction state when called. Only `columnResize` also gets the
 * setter, so a count written there is what the other two read next.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorColumnHandlesDeps } from './column-handles';
import type { EditorColumnResizeDeps } from './column-resize';
import type { EditorGridResizeDeps } from './resize-session';

type Platform = Pick<EditorGridResizeDeps, 'requestFrame' | 'cancelFrame'> &
  Pick<EditorColumnHandlesDeps, 'getComputedStyle' | 'clientToRenderedBodyPoint'>;

export interface EditorGridSizingInputs {
  document: Document;
  /**
   * `readonly` guards the reference alone; `visibleCols` stays writable, and `setVisibleCols`
   * relies on that.
   */
  state: { readonly interactionState: { visibleCols: number } };
  platform: Platform;
  actions: Omit<
    EditorColumnResizeDeps & EditorColumnHandlesDeps,
    keyof Platform | 'document' | 'visibleCols' | 'setVisibleCols'
  >;
}

export interface EditorGridSizingPorts {
  gridResize: EditorGridResizeDeps;
  columnResize: EditorColumnResizeDeps;
  columnHandles: EditorColumnHandlesDeps;
}

/** All three share one live column count. */
export function createEditorGridSizingRuntimePorts({
  document,
  state,
  platform,
  actions,
}: EditorGridSizingInputs): EditorGridSizingPorts {
  const { requestFrame, cancelFrame, getComputedStyle, clientToRenderedBodyPoint } = platform;
  // Goes through `state` at each call, since a number read once here would go stale after the
  // first resize.
  const visibleCols = () => state.interactionState.visibleCols;
  const setVisibleCols = (count: number) => {
    state.interactionState.visibleCols = count;
  };
  return {
    gridResize: { document, getVisibleCols: visibleCols, requestFrame, cancelFrame },
    columnResize: extendPorts(actions, { document, visibleCols, setVisibleCols }),
    columnHandles: extendPorts(actions, {
      document,
      visibleCols,
      getComputedStyle,
      clientToRenderedBodyPoint,
    }),
  };
}
