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

const AT_ONCE = { immediate: true };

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
      hasCurrentWorld: () => api._editorDocument.currentWorld !== null,
      hideEditorTooltips() {
        api._hideEditorBlockTooltip(AT_ONCE);
        api._hideEditorSpeedTooltip(AT_ONCE);
        api._hideEditorVarietyTooltip(AT_ONCE);
        api._hideEditorTimeTooltip(AT_ONCE);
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
