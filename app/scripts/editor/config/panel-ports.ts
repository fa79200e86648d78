/*
 * Connects the parts of the configuration panel to the editor's shared api, as three sets of
 * ports: for the view, for the reader and for the check of which missions are possible. Most ports
 * are thin closures that look up the session, the mission modes or the views on the api when
 * called, not when the ports are made. This lets the sets be built before the controllers they
 * reach are mounted. Calls to a controller that is still null, or null again after a release, do
 * nothing.
 */
import type { EditorLevel } from '../document/types';
import type { EditorMissionAvailabilityPorts } from '../missions/availability';
import type { EditorConfigContext } from './context';
import type { EditorConfigPanelReaderDeps } from './panel-reader';
import type { EditorConfigPanelViewDeps } from './panel-view';
import type { SpecialTilesPorts } from './specials/tiles-view';

export interface EditorConfigPanelRuntimePorts {
  panelView: EditorConfigPanelViewDeps;
  panelReader: EditorConfigPanelReaderDeps;
  missionAvailability: EditorMissionAvailabilityPorts;
}

export function createEditorConfigPanelRuntimePorts(
  { api, model, availability, isReadOnly, storeMissions }: EditorConfigContext,
  tiles: SpecialTilesPorts,
): EditorConfigPanelRuntimePorts {
  const { document } = api;
  // Looked up anew on each call, so a session put in place later is the one that gets used. The
  // session itself must exist by then; only its members are allowed to be null.
  const session = () => api._editorConfigSession;
  const modes = () => api._editorMissionModes;
  const views = () => api._editorLevelInteractionViews;
  const getCurrentLevel = () => api._cfgGetCurrentLevel();
  const levelVariant = (level: EditorLevel) => api._editorLevelVariant(level);
  const setSliderVisual = (slider: HTMLInputElement) => api.setSliderVisual(slider);

  return {
    panelView: {
      document,
      model,
      levelVariant,
      setSliderVisual,
      ensureWorldMissionModes: (world) => modes().ensureWorldMissionModes(world),
      missionArray: (level) => modes().missionArray(level),
      syncMissionModeTabs: () => modes().syncMissionModeTabs(),
      syncEditScope: () => modes().syncEditScopeButton(),
      updateSliderWarnings: () => api._updateEditorSliderWarnings(),
      updateVarietyLabel: () => api._updateEditorVarietyValueLabel(),
      setVisibleCols: (cols) => api._editorSetVisibleCols(cols, true),
      applyReadOnlyState: () => api._editorApplyReadOnlyState(),
      syncClipboardButtons: () => session().clipboard?.syncButtons(),
      clearPercentRepeats: () => session().specialPercentRepeats?.clear(),
      releaseTileDrag: () => session().specialTilePointerDrag?.release(),
      // The values shown are spread last, so they win over a port of the same name. Once the
      // session has let go of its specials, renderSpecialTiles is null and a render leaves the
      // tiles as they are.
      renderSpecialTiles: (shown) => session().renderSpecialTiles?.({ ...tiles, ...shown }),
      addMissionRow: (mission) => views().missionChipView?.add(mission),
      refreshMissionAvailability: () => views().missionAvailability?.refreshConstraints(),
      updateAddMissionButton: () => views().missionChipView?.updateAddButton(),
    },
    panelReader: {
      document,
      model,
      isReadOnly,
      getCurrentLevel,
      levelVariant,
      scopeModes: () => api._editorScopeModes(),
      mutableLevelVariant: (level, mode) => api._editorMutableLevelVariant(level, mode),
      // The column count is read from the editor's interaction state, not from a control in the
      // panel.
      getVisibleCols: () => api._editorInteractionState.visibleCols,
      // The availability object is fetched at the time of the call, as the reader may have been
      // made before it.
      enforceMissionVarietyMinimum: (slider) => availability().enforceVarietyMinimum(slider),
      storeMissions,
    },
    missionAvailability: {
      document,
      getCurrentLevel,
      setSliderVisual,
      specialIsActive: model.specialIsActive,
      specialPercentsForLevel: model.specialPercentsForLevel,
      // This and the next two getters read the current value each time. Passing the values
      // themselves would freeze the mode and scope at the moment the ports were made.
      getCampaignMode: () => api._editorMode.campaign,
      getEditScope: () => modes().editScope,
      getMissionMode: () => modes().missionMode,
      clampSpecialSpawnChancePercent: (value) => api.clampSpecialSpawnChancePercent(value),
      roundSpecialSpawnPercent: (value) => api.roundSpecialSpawnPercent(value),
      updateVarietyValueLabel: (slider) => api._updateEditorVarietyValueLabel(slider),
      refreshSpecialPercentControls: (missions) => session().specialPercentControls?.refresh(missions),
    },
  };
}
