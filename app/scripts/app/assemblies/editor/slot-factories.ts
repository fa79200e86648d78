/*
 * Builds the factories for four of the editor's sessions: the media of the world dialog, the
 * mission modes, saving and the panel's navigation. Nothing is created until a factory is called,
 * and each call creates anew, so whoever holds the factories decides when a session starts and how
 * long it is kept. All four sessions start from one bag of ports. Plain members of that bag are
 * read from the api once, when the factories are made; state that changes during editing is
 * wrapped in functions that look it up at each question.
 */
import { createEditorMissionModeController } from '../../../editor/missions/mode-controller';
import { createEditorPanelNavigation } from '../../../editor/panel/navigation';
import { createEditorSaveProgressSession } from '../../../editor/persistence/save-progress';
import type { EditorSlotFactories } from '../../../editor/slots/runtime-slots';
import {
  WORLD_MAP_MIN_TRANSPARENT_RATIO,
  WORLD_MAP_SIZE,
} from '../../../editor/world-dialog/choices/image-files';
import { createWorldModalMediaSession } from '../../../editor/world-dialog/media-session';
import { showsFallbackBackground } from '../../../editor/world-dialog/session';
import { elementHas } from '../../../editor/worlds/screen-marks';
import { pickMembers } from '../../../runtime/pick-members';
import type { EditorPorts } from './ports';
import { guideTooltipHiders, pagePorts } from './shared-bags';

/** For the finished editor: every part of it must stand. */
export function createEditorRuntimeSlotFactories(api: EditorPorts): EditorSlotFactories {
  // These members are copied at once, so the api must already hold them when this function runs. A
  // factory spreads the bag first, which lets its own entries win over a shared one of the same
  // name.
  const shared = {
    ...pagePorts(api),
    isReadOnly: api._editorIsReadOnly,
    isCampaignMode: () => api._editorMode.campaign,
    readConfigPanel: api._readConfigPanel,
    renderConfigPanel: api._renderConfigPanel,
    getConfigLevel: api._cfgGetCurrentLevel,
    renderGrid: api._renderEditorGrid,
    syncPotionTile: api._editorSyncPotionTile,
    updateBoardToolbar: api._editorUpdateBoardToolbar,
  };

  return {
    worldModalMedia: () =>
      createWorldModalMediaSession({
        ...shared,
        ...pickMembers(api, ['playMenuConfirmSound', 'getAudioCtx', 'playMainMenuMusic']),
        mapSize: WORLD_MAP_SIZE,
        minTransparentRatio: WORLD_MAP_MIN_TRANSPARENT_RATIO,
        music: api.ZUZeziz,
        isAudioActive: api.isAppAudioActive,
        playMoveSound: api.playCampaignPracticeAdvanceSound,
        setGamepadFocus: api._editorGamepadModalSetFocus,
        isGamepadUsable: api._editorGamepadIsUsable,
        getFocusedElement: () => api._editorGamepadModal.focusedElement(),
        getControlInputSource: () => api._inputModeSession.source(),
        isLocked: () => api._cwSession.locked,
        shouldRefreshPreview: () => showsFallbackBackground(api._cwSession),
        refreshFallbackPreview: () => api._worldModalRuntimePolicy.refreshFallbackPreview(),
      }),

    missionModes: () =>
      createEditorMissionModeController({
        ...shared,
        isLevelOpen: () => elementHas(api.document, 'start-screen', 'level-open'),
      }),

    saveProgress: () =>
      createEditorSaveProgressSession({ ...shared, isDirty: () => api._editorDocument.dirty }),

    panelNavigation: () =>
      createEditorPanelNavigation({
        ...shared,
        ...guideTooltipHiders(api),
        letGo: api._editorLetGo,
        // A getter, so that each access finds the board history that stands at that moment.
        // Spreading this object would run the getter once and freeze its result.
        get boardHistory() {
          return api._editorLevelBoardControllers.boardHistory;
        },
        getCurrentWorld: () => api._editorDocument.currentWorld,
        // Without a grid resizer the callback is dropped, not run at once.
        afterPaint: (callback) => api._editorBoardFoundation.gridResize?.afterPaint(callback),
        releaseBlockTooltip: () => api._editorLevelInteractionViews.blockTooltip?.release(),
        getCampaignWorldNum: () => api._editorMode.campaignWorldNum,
        // Before the worlds screen exists the list is empty; the fallback below may be undefined
        // instead.
        getCampaignWorlds: () => api._editorWorldsControllers.screen?.campaignWorlds() ?? [],
        getFallbackCampaignWorlds: () => api._worldRunContent.campaignData?.worlds,
        resolveUnsavedBefore: api._editorResolveUnsavedBefore,
        openLevelEditor: api.openLevelEditor,
      }),
  };
}
