/*
 * Adapts the editor's state object and its actions to the ports that the level screen's controller
 * expects. State is wrapped in functions that look it up when called, so the controller sees a
 * replaced world or selection without being built again. The actions pass through, and the
 * finished object also serves as its own set of panel actions.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorDocumentSession } from '../document/session';
import type { EditorLevelSelection } from '../document/types';
import type { EditorPanelActions } from './panel-controls';
import type { EditorPanelScreenPorts } from './panel-screen-controller';

type Surroundings = 'document' | 'rectToBodyRect' | 'wizardDependencies';
/**
 * These names are answered from state and are therefore left out of the actions a caller must
 * supply. A port moved to state has to be added here and in the object built below.
 */
type FromState =
  | 'isSaving'
  | 'isDirty'
  | 'currentWorld'
  | 'currentLevel'
  | 'setModerationEditing'
  | 'tutorial'
  | 'onPanelReleased';

export interface EditorPanelScreenRuntimeDeps<WizardDeps>
  extends Pick<EditorPanelScreenPorts<WizardDeps>, Surroundings> {
  /** Read anew at each call. */
  state: {
    saveProgress: { isSaving(): boolean };
    editorDocument: Pick<EditorDocumentSession, 'currentWorld' | 'dirty'>;
    panelNavigation: { currentLevel: EditorLevelSelection | null };
    interaction: { moderationEditing: boolean };
    tutorial: EditorPanelActions['tutorial'];
    releaseConfigPanel(): void;
  };
  actions: Omit<
    EditorPanelScreenPorts<WizardDeps> & EditorPanelActions,
    Surroundings | FromState | 'actions'
  >;
}

export function createEditorPanelScreenRuntimePorts<WizardDeps>({
  state,
  actions,
  ...surroundings
}: EditorPanelScreenRuntimeDeps<WizardDeps>): EditorPanelScreenPorts<WizardDeps> {
  const ports = extendPorts(actions, {
    ...surroundings,
    isSaving: () => state.saveProgress.isSaving(),
    isDirty: () => state.editorDocument.dirty,
    currentWorld: () => state.editorDocument.currentWorld,
    currentLevel: () => state.panelNavigation.currentLevel,
    tutorial: () => state.tutorial(),
    onPanelReleased: () => state.releaseConfigPanel(),
    // The one port here that writes to state instead of reading it.
    setModerationEditing(value: boolean) {
      state.interaction.moderationEditing = value;
    },
  });
  // The panel controls receive the same ports under actions, so they share the state lookups above
  // with the controller.
  return extendPorts(ports, { actions: ports });
}
