import { findLevel } from '../../../editor/document/records';
import type { EditorLevel } from '../../../editor/document/types';
import {
  createEditorVariantRuntime,
  type EditorVariantRuntime,
} from '../../../editor/document/variant-runtime';
import { mutableLevelVariant } from '../../../editor/document/variants';
import { createEditorStylesSession, type EditorStylesSession } from '../../../editor/panel/styles-session';
import { isWorldModalShown } from '../../../editor/world-dialog/elements';
import { activeChallenge } from '../../../runtime/lobby-window';
import { isMenuInFront } from '../../../runtime/start-screen';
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
  /** Completes at once, or when the game, the match or the lobby has gone that came before the editor meanwhile. */
  _untilEditorMaySpeak(): Promise<void>;
}

/** Between two looks at who is in front. */
const LOOK_MS = 250;

export function createEditorCommons(api: EditorPorts): EditorCommons {
  const variants = createEditorVariantRuntime({
    boardDocument: () => api._editorLevelBoardControllers.boardDocument,
    campaignMode: () => api._editorMode.campaign,
    editScope: () => api._editorMissionModes.editScope,
    missionArray: (level, mode) => api._editorMissionArray(level, mode),
    cells: () => api._editorDocument.cells,
  });

  // The lobby waits behind the world dialog.
  const maySpeak = () =>
    isWorldModalShown(api.document) || (isMenuInFront(api.document) && !activeChallenge(api.window));

  return {
    async _untilEditorMaySpeak() {
      // Whoever had to wait finds it free twice: a menu that comes back takes the focus for a moment.
      for (let free = maySpeak() ? 2 : 0; free < 2; free = maySpeak() ? free + 1 : 0)
        await new Promise((done) => api.startTimeout(() => done(null), LOOK_MS));
    },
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
