import { findLevel } from '../../../editor/document/records';
import type { EditorLevel } from '../../../editor/document/types';
import {
  createEditorVariantRuntime,
  type EditorVariantRuntime,
} from '../../../editor/document/variant-runtime';
import { mutableLevelVariant } from '../../../editor/document/variants';
import { createEditorStylesSession, type EditorStylesSession } from '../../../editor/panel/styles-session';
import type { EditorPorts } from './ports';

/** What board, views and configuration all ask for. */
export interface EditorCommons {
  _editorStyles: EditorStylesSession;
  /** The selected level of the open world. */
  _cfgGetCurrentLevel(): EditorLevel | null;
  _editorLevelVariant: EditorVariantRuntime['levelVariant'];
  _editorVariantCells: EditorVariantRuntime['variantCells'];
  _editorScopeModes: EditorVariantRuntime['scopeModes'];
  _editorMutableLevelVariant: typeof mutableLevelVariant;
  _editorSyncEditScopeButton(): void;
  _syncCampaignEditorLanguageButton(): void;
  _restoreCampaignEditorLanguage(): void;
}

export function createEditorCommons(api: EditorPorts): EditorCommons {
  const variants = createEditorVariantRuntime({
    boardDocument: () => api._editorLevelBoardControllers.boardDocument,
    campaignMode: () => api._editorMode.campaign,
    editScope: () => api._editorMissionModes.editScope,
    missionArray: (level, mode) => api._editorMissionArray(level, mode),
    cells: () => api._editorDocument.cells,
  });

  return {
    _editorStyles: createEditorStylesSession(api.document),
    _cfgGetCurrentLevel() {
      const selected = api._editorPanelNavigation.currentLevel;
      return selected && findLevel(api._editorDocument.currentWorld, selected.levelId);
    },
    _editorLevelVariant: variants.levelVariant,
    _editorVariantCells: variants.variantCells,
    _editorScopeModes: variants.scopeModes,
    _editorMutableLevelVariant: mutableLevelVariant,
    _editorSyncEditScopeButton: () => api._editorMissionModes.syncEditScopeButton(),
    _syncCampaignEditorLanguageButton: () => api._campaignEditorLanguage.syncButton(),
    _restoreCampaignEditorLanguage: () => api._campaignEditorLanguage.restore(),
  };
}
