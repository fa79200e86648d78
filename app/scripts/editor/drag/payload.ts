import { editorCellType } from '../../rules/authored-cell-rules';
import { brickDetailsOf, contentOf } from '../board/cell-values';
import type { EditorCell } from '../document/types';
import { cellPlace } from '../grid/cells';
import type { PointerDragPayload } from './types';

/** A container or mystery block gives up what it holds; it moves itself only when it is empty. */
export function cellPayload(cell: HTMLElement, value: EditorCell): PointerDragPayload {
  const content = contentOf(value);
  return {
    blockIdx: content?.type ?? editorCellType(value),
    details: content ? null : brickDetailsOf(value),
    sourceCell: cellPlace(cell),
    sourceElement: cell,
    hiddenRewardSource: content !== null,
  };
}
