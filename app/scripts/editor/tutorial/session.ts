import {
  EDITOR_ADD_LEVEL_HELPER_KEY,
  EDITOR_ADD_LEVEL_HELPER_VERSION,
} from '../../game/launch/intros/helper-keys';
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorTutorial, EditorTutorialOperations, EditorTutorialPorts } from './controller';

/** The session adds the steps and the key under which the tutorial counts as seen. */
export type EditorTutorialSessionPorts = Omit<
  EditorTutorialPorts,
  'createSteps' | 'helperKey' | 'helperVersion'
>;

export interface EditorTutorialSessionDeps {
  /** The number of the level screen's current visit. */
  currentGeneration(): number;
  createPorts(): EditorTutorialSessionPorts;
}

/** Holds the tutorial of one visit. Without one, its operations do nothing. */
export interface EditorTutorialSession extends EditorTutorialOperations {
  readonly controller: EditorTutorial | null;
  /** False when that visit ended while the modules loaded. */
  ensure(generation: number): Promise<boolean>;
}

export function createEditorTutorialSession(deps: EditorTutorialSessionDeps): EditorTutorialSession {
  let controller: EditorTutorial | null = null;

  return Object.freeze<EditorTutorialSession>({
    get controller() {
      return controller;
    },

    async ensure(generation) {
      if (controller) return true;
      const [{ createEditorTutorialSteps }, { createEditorTutorial }] = await Promise.all([
        import('./steps'),
        import('./controller'),
      ]);
      if (generation !== deps.currentGeneration()) return false;
      controller ??= createEditorTutorial(
        extendPorts(deps.createPorts(), {
          createSteps: createEditorTutorialSteps,
          helperKey: EDITOR_ADD_LEVEL_HELPER_KEY,
          helperVersion: EDITOR_ADD_LEVEL_HELPER_VERSION,
        }),
      );
      return true;
    },

    release() {
      controller?.release();
      controller = null;
    },

    activate: () => controller?.activate(),
    isOpen: () => controller?.isOpen() ?? false,
    reposition: () => controller?.reposition(),
    renderStep: (options) => controller?.renderStep(options),
    setStep: (index, options) => controller?.setStep(index, options),
    close: (options) => controller?.close(options),
    show: (options) => controller?.show(options),
    schedule: () => controller?.schedule(),
  });
}
