/*
 * Builds the ports that the palette view and the random previews run on from one inputs object.
 * Four palette ports are derived from the selected-block state and the pointer drag, and
 * `extendPorts` joins them to the inputs. The derived ports look into `inputs` when called, not
 * when built, so a drag that is set or replaced later is picked up.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorPointerBlockDrag } from '../drag/pointer-drag';
import type { SelectedBlockState } from '../drag/types';
import type { EditorPaletteViewDeps } from './palette-view';
import type { EditorRandomPreviewsDeps } from './random-previews';

type Derived = 'suppressClickUntil' | 'hasLastDragged' | 'placementDetails' | 'beginPointerDrag';

/** Read at each call. */
export interface EditorPaletteInputs extends Omit<EditorPaletteViewDeps, Derived> {
  readonly state: SelectedBlockState;
  readonly pointerDrag: Pick<EditorPointerBlockDrag, 'begin' | 'suppressClickUntil'> | null;
}

export function createEditorPaletteRuntimePorts(inputs: EditorPaletteInputs): EditorPaletteViewDeps {
  const derived: Pick<EditorPaletteViewDeps, Derived> = {
    suppressClickUntil: () => inputs.pointerDrag?.suppressClickUntil ?? 0,
    beginPointerDrag: (press, payload) => inputs.pointerDrag?.begin(press, payload),
    hasLastDragged: () => inputs.state.lastDraggedBlock !== null,
    // The block dragged last answers with that drag's details as they stand; another type gets
    // just its stored brick colour, or null without one.
    placementDetails(type) {
      const { lastDraggedBlock, lastDraggedDetails, brickColorByType } = inputs.state;
      if (type === lastDraggedBlock) return lastDraggedDetails;
      const brickColor = brickColorByType[type];
      return brickColor ? { brickColor } : null;
    },
  };
  return extendPorts(inputs, derived);
}

export function createEditorPaletteRuntimeBundle(inputs: EditorPaletteInputs & EditorRandomPreviewsDeps): {
  randomPreviews: EditorRandomPreviewsDeps;
  palette: EditorPaletteViewDeps;
} {
  // The random previews receive the inputs object itself, not a copy.
  return { randomPreviews: inputs, palette: createEditorPaletteRuntimePorts(inputs) };
}
