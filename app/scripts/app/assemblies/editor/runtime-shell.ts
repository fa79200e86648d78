import { createEditorBoardRuntimeComposition } from '../../../editor/board/runtime/composition';
import { createEditorConfigRuntimeComposition } from '../../../editor/config/composition';
import type { EditorSlotFactories } from '../../../editor/slots/runtime-slots';
import { createGrowingPorts, type GrowingPorts } from '../../../runtime/growing-ports';
import { createEditorBoardRuntimePorts } from './board-ports';
import { createEditorCommons } from './commons';
import { createEditorInterruption } from './interruption';
import type { EditorPorts, EditorShellPorts } from './ports';
import { createEditorScreensRuntimeComposition } from './screens-composition';
import { createEditorRuntimeSlotFactories } from './slot-factories';
import { wireEditorTutorial } from './tutorial-wiring';
import { createEditorViewRuntimeComposition } from './view-composition';

/** The loaded editor. It lasts as long as the runtime, and holds nothing of a visit. */
export interface EditorRuntimeShell {
  editor: EditorPorts;
  slotFactories: EditorSlotFactories;
}

function createEditorBoardConfigRuntimeComposition({ ports, add }: GrowingPorts<EditorPorts>): void {
  add(createEditorCommons(ports));
  add(wireEditorTutorial(ports));
  add(createEditorBoardRuntimeComposition(createEditorBoardRuntimePorts(ports)));
  add(createEditorViewRuntimeComposition(ports));
  add(createEditorConfigRuntimeComposition(ports));
}

/** Joins what edits a level with the screens that show it. Each half calls the other, but not while it is built. */
export function createEditorRuntimeShellComposition(api: EditorShellPorts): EditorRuntimeShell {
  const growing = createGrowingPorts<EditorPorts>(api);
  createEditorBoardConfigRuntimeComposition(growing);
  growing.add(createEditorScreensRuntimeComposition(growing.ports));
  growing.add(createEditorInterruption(growing.ports));
  return { editor: growing.ports, slotFactories: createEditorRuntimeSlotFactories(growing.ports) };
}
