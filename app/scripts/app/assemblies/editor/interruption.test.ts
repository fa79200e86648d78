// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createEditorLetGo, type EditorLetGoPorts } from '../../../editor/controls/let-go';
import { openDragBoard } from '../../../editor/drag/drag.fixture';
import { createEditorInterruption } from './interruption';
import type { EditorPorts } from './ports';

const nothing = () => {};

// Plays one drag through its whole life: press, move, interruption, an emptied page and a late
// release. The board must end with the same single cell it began with.
test('a block that the pointer holds as a match begins is still on the board after it', () => {
  const { boards, cell, pointerDrag } = openDragBoard({ '13,3': 'circle' });
  // Only the ports that the interruption touches are filled in. The let-go is the real one and
  // gets the fixture's own `pointerDrag`, so the drag is ended by the code that the editor uses.
  const { _interruptEditor } = createEditorInterruption({
    document,
    _globalDialogRuntime: { overlayPresence: { closeInSilence: nothing } },
    _editorWorldsControllers: {},
    _editorGlobalDialogs: {},
    _editorLevelFlows: { play: null },
    _editorSessionGeneration: { invalidate: nothing },
    _editorCloseRecentPopup: nothing,
    _editorLetGo: createEditorLetGo({
      _editorConfigSession: {},
      _editorExtraControllers: {},
      _editorLevelInteractionViews: { pointerDrag },
      _editorPanelDrag: { release: () => false, releaseTree: () => false },
    } as unknown as EditorLetGoPorts),
  } as unknown as EditorPorts);
  const send = (target: EventTarget, type: string, clientX: number) =>
    target.dispatchEvent(new PointerEvent(type, { clientX, pointerId: 1, isPrimary: true, bubbles: true }));

  send(cell(13, 3), 'pointerdown', 0);
  send(document, 'pointermove', 500);
  // Proves that the move of 500 pixels did start a drag. Without this check the test would also
  // pass if nothing had ever been held.
  expect(document.querySelector('.editor-drag-ghost')).not.toBeNull();
  _interruptEditor();
  // No cell is there any more.
  document.body.replaceChildren();
  send(document, 'pointerup', 500);
  expect(boards.boardCells()).toEqual({ '13,3': 'circle' });
});
