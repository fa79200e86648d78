/*
 * Creates the editor's tutorial session and publishes it together with four of its methods under
 * the names by which the rest of the editor calls them. The session gets its ports through a
 * function, so the api's members are read when ports are made and not during the wiring. That
 * matters for the tooltips, which ask this wiring whether the tutorial is open while the tutorial
 * asks them to hide.
 */
import { createEditorTutorialSession, type EditorTutorialSession } from '../../../editor/tutorial/session';
import type { EditorPorts } from './ports';
import { pagePorts } from './shared-bags';

export interface EditorTutorialWiring {
  _editorTutorialSession: EditorTutorialSession;
  _editorTutorialIsOpen: EditorTutorialSession['isOpen'];
  _releaseEditorTutorial: EditorTutorialSession['release'];
  _renderEditorTutorialStep: EditorTutorialSession['renderStep'];
  _closeEditorAddLevelTutorial: EditorTutorialSession['close'];
}

export function wireEditorTutorial(api: EditorPorts): EditorTutorialWiring {
  const tutorial = createEditorTutorialSession({
    currentGeneration: () => api._editorLevelEntry.currentGeneration(),
    createPorts: () => ({
      ...pagePorts(api),
      switchTab: api._editorSwitchTab,
      markSeenHelper: api._markSeenHelper,
      hasSeenHelper: api._hasSeenHelper,
      isReadOnly: api._editorIsReadOnly,
      isBackActionKey: api._isBackActionKey,
      tipsEnabled: () => api._languagePreferences.tipsEnabled,
      // Only null counts as having no world; an empty object, as the test passes, is a world.
      hasCurrentWorld: () => api._editorDocument.currentWorld !== null,
      hideEditorTooltips() {
        api._hideEditorBlockTooltip({ immediate: true });
        // The sliders' too, and the one that a controller's focus still waits for.
        api._clearEditorGamepadTooltip();
      },
    }),
  });

  return {
    _editorTutorialSession: tutorial,
    _editorTutorialIsOpen: tutorial.isOpen,
    _releaseEditorTutorial: tutorial.release,
    _renderEditorTutorialStep: tutorial.renderStep,
    _closeEditorAddLevelTutorial: tutorial.close,
  };
}
