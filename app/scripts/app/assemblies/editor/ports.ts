import type { EditorBoardRuntimeComposition } from '../../../editor/board/runtime/composition';
import type { EditorConfigRuntimeComposition } from '../../../editor/config/composition';
import type { FetchWorlds } from '../../../editor/persistence/world-requests';
import type { EditorSessionAssemblyPorts } from '../../ports/editor-session';
import type { EditorCommons } from './commons';
import type { EditorInterruption } from './interruption';
import type { EditorRecords } from './records';
import type { EditorScreensRuntimeComposition } from './screens-composition';
import type { EditorTutorialWiring } from './tutorial-wiring';
import type { EditorViewRuntimeComposition } from './view-composition';

/** What is there before the editor's code has loaded. */
export type EditorShellPorts = EditorSessionAssemblyPorts &
  EditorRecords & {
    readonly WORLDS_API: string;
    readonly console: Console;
    _editorFetch: FetchWorlds;
  };

/** All that edits a level, without the screens that show it. */
export type EditorBoardConfigRuntimeComposition = EditorCommons &
  EditorTutorialWiring &
  EditorBoardRuntimeComposition &
  EditorViewRuntimeComposition &
  EditorConfigRuntimeComposition;

/** Every name within the editor. While a part is being built, it may read only those that stand before it. */
export type EditorPorts = EditorShellPorts &
  EditorBoardConfigRuntimeComposition &
  EditorScreensRuntimeComposition &
  EditorInterruption;
