import { elementHas } from '../../../editor/worlds/screen-marks';
import type { EditorOverlayCloses } from '../../../input/overlay-presence';
import type { EditorPorts } from './ports';

export interface EditorInterruption {
  /**
   * A match takes the screen: the dialogs close with nothing done of what they offer, and nothing more opens or
   * starts. An open level stays as it is. With `keepsText`, so do the dialogs in which the designer writes.
   */
  _interruptEditor(options?: { keepsText?: boolean }): void;
}

const IN_SILENCE = { restoreFocus: false };
const nothing = () => {};
const TEXTS_STAY = {
  'create-world-modal': nothing,
  'editor-campaign-dialog': nothing,
  'editor-level-hint-dialog': nothing,
};

const silentCloses = (api: EditorPorts): EditorOverlayCloses => {
  const { _editorWorldsControllers: visit, _editorGlobalDialogs: dialogs, document } = api;
  return {
    'create-world-modal': () => api.closeCreateWorldModal(),
    'editor-campaign-dialog': () => visit.screen?.closeCampaign(),
    'editor-exit-dialog': () => api.closeEditorExitDialog(),
    'editor-notice-dialog': () => visit.dialogsView?.closeEditorNotice(document, IN_SILENCE),
    'editor-delete-level-dialog': () => visit.deleteDialog?.release(),
    'editor-json-import-dialog': () => api._editorCloseJsonImportDialog(),
    'editor-level-hint-dialog': () => api._editorExtraControllers.levelHintDialog?.close(IN_SILENCE),
    'editor-publish-world-dialog': () => visit.publishDialog?.release(),
    'image-moderation-dialog': () => dialogs.closeModeration(),
    'editor-terms-dialog'() {
      dialogs.closeTerms();
      // An acceptance may be on its way: the next visit asks the service.
      api._editorTermsSession.reset();
    },
    'mission-wizard': () => api._editorPanelViewSession.current()?.closeWizard(),
  };
};

export function createEditorInterruption(api: EditorPorts): EditorInterruption {
  const closes = silentCloses(api);
  return {
    _interruptEditor({ keepsText = false } = {}) {
      api._globalDialogRuntime.overlayPresence.closeInSilence({ ...closes, ...(keepsText && TEXTS_STAY) });
      // Released over the match, a block would fall off the board.
      api._editorLetGo();
      api._editorCloseRecentPopup();
      api._editorLevelFlows.play?.invalidate();
      // Whatever waits for a module, a file or a save leads nowhere any more.
      api._editorSessionGeneration.invalidate();
      if (elementHas(api.document, 'start-screen', 'editor-loading')) api._closeEditorNow();
    },
  };
}
