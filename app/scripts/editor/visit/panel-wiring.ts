/*
 * Connects the panel and its dragging to the rest of the level screen through one `api` object.
 * `wirePanelView` comes first, since `wirePanelDrag` takes the session that it returns. Ports
 * written as arrow functions look their member up on `api` at each call and so follow a later
 * change. Those passed directly keep the value from the moment the ports are built, which for the
 * panel screen is when `create` runs, not when the wiring is done.
 */
import {
  BLOCK_DEFS,
  blockIdToIndex,
  configuredStandardTypes,
  NORMAL_BLOCK_COUNT,
} from '../../rules/block-table';
import { pickMembers } from '../../runtime/pick-members';
import type { EditorId } from '../document/types';
import { _dragInsertBeforeElement, _lockDragCloneGeometry, _setDragBoxSize } from '../drag/geometry';
import { missionFromChip } from '../missions/chip-record';
import type { MissionChipViewPorts } from '../missions/chip-view';
import type { MissionWizardDeps } from '../missions/wizard/dialog';
import {
  type ChipDragPorts,
  createEditorPanelDragRuntime,
  type EditorPanelDragRuntime,
} from '../panel/drag-runtime';
import { createEditorPanelScreenRuntimePorts } from '../panel/panel-screen-ports';
import { createEditorPanelViewSession, type EditorPanelViewSession } from '../panel/panel-view-session';
import { renderWorldAssetOptions, selectWorldAssetOption } from '../world-dialog/choices/asset-options';
import type { EditorLevelScreenApi } from './composition-ports';

/**
 * The type argument is what the chip view asks for beyond the ports that the drag runtime's
 * `ChipDragPorts` covers.
 */
export type EditorPanelDrag = EditorPanelDragRuntime<Omit<MissionChipViewPorts, keyof ChipDragPorts>>;

/** The ways out of the level screen. */
interface PanelExits {
  closeEditor(): void;
  playLevel(worldId: EditorId | null, levelId: EditorId): unknown;
}

const wizardDependencies = (api: EditorLevelScreenApi): MissionWizardDeps => ({
  BLOCK_DEFS,
  NORMAL_BLOCK_COUNT,
  blockIdToIndex,
  configuredStandardTypes,
  ...pickMembers(api, [
    'document',
    'window',
    't',
    'tLabel',
    'MATCH_BREAK_DURATION_MS',
    'blockPreviewURLs',
    '_coopOwnerGlowTexture',
    '_drawVersusOpponentMatch',
    '_editorMissionAvailableBlockDefs',
    '_isBackActionKey',
    '_missionComboTargetLabel',
    '_missionTeamComboTargetLabel',
  ]),
  // A function, so that a wizard sees the mode of the moment. A copied boolean would keep the one
  // from when the dependencies were built.
  getEditorCampaignMode: () => api._editorMode.campaign,
  getEditorMissionMode: () => api._editorMissionModes.missionMode,
});

/** Made with each visit's panel, when all that it names exists. */
function panelScreenPorts(api: EditorLevelScreenApi, exits: PanelExits, bindKeyboard: () => void) {
  // Looked up at each use, because the view is null until it is made and again after it is
  // cleared.
  const grid = () => api._editorLevelInteractionViews.gridInteractionView;
  const tutorial = api._editorTutorialSession;

  return createEditorPanelScreenRuntimePorts<MissionWizardDeps>({
    document: api.document,
    rectToBodyRect: api.rectToBodyRect,
    // Built when asked for, not along with the panel's ports, so the members picked from `api` are
    // those of that moment.
    wizardDependencies: () => wizardDependencies(api),
    state: {
      saveProgress: api._editorSaveProgress,
      editorDocument: api._editorDocument,
      panelNavigation: api._editorPanelNavigation,
      interaction: api._editorInteractionState,
      tutorial: () => tutorial.controller,
      // Does nothing while there are no listeners.
      releaseConfigPanel: () => api._editorConfigSession.listeners?.releasePanel(),
    },
    actions: {
      ...exits,
      bindKeyboard,
      renderWorldAssetOptions,
      selectWorldAssetOption,
      // Loads the tools at the first call. Later calls get the same module from the module cache.
      loadMissionTools: () => import('../missions/tools'),
      translate: api.t,
      applyI18n: api.applyI18n,
      communityAssetUrl: api.communityAssetUrl,
      // The modes are read anew at each call. Neighbours such as `isReadOnly` are handed over as
      // bare functions, so they have to work without `api` as their `this`.
      isCampaignMode: () => api._editorMode.campaign,
      isPlaytest: () => api._editorMode.playtest,
      isReadOnly: api._editorIsReadOnly,
      setReadOnly: api._editorSetReadOnly,
      syncReadOnlyPopover: api._editorSyncReadOnlyPopover,
      isAdminSupervision: api._editorIsAdminSupervision,
      initJsonDropImport: api._editorInitJsonDropImport,
      installActionTooltipListeners: api._editorInstallLevelActionTooltipListeners,
      markDirty: api._editorMarkDirty,
      switchTab: api._editorSwitchTab,
      withdrawWorld: api._withdrawEditorWorld,
      openWorldSettings: api.openEditWorldModal,
      showTutorial: tutorial.show,
      closeTutorial: tutorial.close,
      setTutorialStep: tutorial.setStep,
      cycleLanguage: () => api._campaignEditorLanguage.cycle(),
      cycleEditScope: api._editorCycleEditScope,
      toggleSecretMode: api._editorToggleSecretMode,
      undo: api._editorUndoBoard,
      redo: api._editorRedoBoard,
      clearBoard: api._editorClearBoard,
      addLevel: api._editorAddLevel,
      footerAction: api._editorFooterAction,
      save: api._editorSave,
      discard: api._editorDiscard,
      refreshWorldAppearance() {
        // Read once per refresh, so the biome and the header map are drawn from the same world.
        const world = api._editorDocument.currentWorld;
        api._editorWorldAppearance.applyBiome(world);
        api._updateEditorHeaderMap(world);
      },
      // With `||`, any falsy answer goes on to delete the level, whether the grid view is missing
      // or `deleteSelection` returned false. A truthy answer means that the key press is used up
      // and the level stays.
      deleteLevel: () => grid()?.deleteSelection() || api._editorDeleteCurrentLevel(),
      // With `??`, only null or undefined moves the whole board. A false from `moveSelection`
      // counts as an answer and stops there, unlike in `deleteLevel`.
      moveBoard: (rows, columns) =>
        grid()?.moveSelection(rows, columns) ?? api._editorMoveBoard(rows, columns),
    },
  });
}

export function wirePanelView(api: EditorLevelScreenApi, exits: PanelExits): EditorPanelViewSession {
  const { document, window } = api;
  // The written type is needed because `create` refers to the constant inside its own initializer.
  // `create` must therefore not run before the session has been returned: reading `panelView`
  // earlier would throw.
  const panelView: EditorPanelViewSession = createEditorPanelViewSession({
    load: () => import('../panel/panel-screen-controller'),
    create: (module) =>
      module.createEditorPanelScreenController(panelScreenPorts(api, exits, panelView.bindKeyboard)),
    // A function, so the handlers are read from `api` when the bindings are asked for and not
    // while the panel is being wired.
    keyboardBindings: () => [
      [document, 'keydown', api._handleEditorHistoryShortcut],
      [window, 'keydown', api._handleEditorRecentPopupKeydown],
      [window, 'keyup', api._suppressEditorRecentPopupKeyup],
      [document, 'keydown', api._handleEditorPanelKeyboard],
    ],
  });
  return panelView;
}

export function wirePanelDrag(
  api: EditorLevelScreenApi,
  panelViewSession: EditorPanelViewSession,
): EditorPanelDrag {
  // Spread into both the runtime and its chip ports, so levels and chips follow the same read-only
  // check and mark the same document as changed.
  const shared = {
    document: api.document,
    isReadOnly: () => api._editorIsReadOnly(),
    markDirty: () => api._editorMarkDirty(),
  };

  return createEditorPanelDragRuntime<Omit<MissionChipViewPorts, keyof ChipDragPorts>>({
    ...shared,
    window: api.window,
    panelViewSession,
    missionFromChip,
    dragInsertBeforeElement: _dragInsertBeforeElement,
    setDragBoxSize: _setDragBoxSize,
    lockDragCloneGeometry: _lockDragCloneGeometry,
    // The wrappers call each member on `api`, which keeps it as `this` and picks up a member that
    // was replaced after the wiring.
    requestFrame: (callback) => api.requestFrame(callback),
    cancelFrame: (frame) => api.cancelFrame(frame),
    getBodyTransformInfo: () => api.getBodyTransformInfo(),
    rectToRenderedBodyRect: (rect) => api.rectToRenderedBodyRect(rect),
    clientToRenderedBodyPoint: (x, y) => api.clientToRenderedBodyPoint(x, y),
    missionChipView: () => api._editorLevelInteractionViews.missionChipView,
    getCurrentWorld: () => api._editorDocument.currentWorld,
    getCurrentLevel: () => api._editorPanelNavigation.currentLevel,
    renumberLevels: () => api._editorRenumberLevels(),
    renderLevels: () => api._renderEditorLevels(),
    renderGrid: () => api._renderEditorGrid(),
    renderConfigPanel: (level) => api._renderConfigPanel(level),
    chipPorts: {
      ...shared,
      translate: (key) => api.t(key),
      missionLabel: (mission) => api._missionChipLabel(mission),
      // A getter, so each read gives the map that `api` holds now. Spreading `chipPorts` into
      // another object would read it once and fix that value.
      get blockPreviewUrls() {
        return api.blockPreviewURLs;
      },
      refreshAvailability: () => api._cfgRefreshMissionAvailabilityConstraints(),
      onAvailabilityChanged: () => api._updateEditorSliderWarnings(),
    },
  });
}
