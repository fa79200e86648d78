/*
 * Connects the modules for special tiles to the editor's API and the config context. It builds one
 * set of ports for each of them and keeps no state. The controls, the repeats, the pointer drag
 * and the listeners are looked up in the session at the moment of a call, because the modules
 * reach each other through it: tiles and repeats call the controls. Where one of them is absent,
 * the call does nothing or answers false.
 */
import { SPECIAL_SPAWN_PERCENT_STEP } from '../../../game/piece/spawn/spawn-runtime-composition';
import type { EditorConfigContext } from '../context';
import type { SpecialPercentControlsPorts } from './percent-controls';
import type { SpecialPercentRepeatsPorts } from './percent-repeats';
import type { SpecialTilePointerDragPorts } from './tile-pointer-drag';
import type { SpecialTilesPorts } from './tiles-view';

export interface EditorSpecialPercentRuntimePorts {
  controls: SpecialPercentControlsPorts;
  repeats: SpecialPercentRepeatsPorts;
  tilePointerDrag: SpecialTilePointerDragPorts;
  tiles: SpecialTilesPorts;
}

export function createEditorSpecialPercentRuntimePorts(
  context: EditorConfigContext,
): EditorSpecialPercentRuntimePorts {
  const { api, availability, isReadOnly, markDirty, readPanel } = context;
  const { document, window } = api;
  // Controls and repeats must share one step: the controls disable + when a further step wouldn't
  // fit, and the repeats make that step.
  const step = SPECIAL_SPAWN_PERCENT_STEP;
  // A function and not a value, so ports that were handed out earlier follow when the API gets
  // another session.
  const session = () => api._editorConfigSession;
  // The controls are created from ports such as these, so they can't be captured here and may
  // still be absent when a port is called.
  const controls = () => session().specialPercentControls;
  const translate = (key: string) => api.t(key);
  const hideTooltip = (options: { immediate: boolean }) => api._hideEditorBlockTooltip(options);
  // Used by the pointer drag and by the tiles' own drag events, so both obey the same read-only
  // and requirement checks.
  const dragging = {
    document,
    isReadOnly,
    hideTooltip,
    // Asks at the time of the drag, not when the tiles were drawn.
    isRequired: (id: string) => availability().specialRequired(id),
    setDragActive: (active: boolean) => session().listeners?.setDragActive(active),
  };

  return {
    controls: {
      document,
      step,
      translate,
      isReadOnly,
      markDirty,
      readConfigPanel: readPanel,
      hideBlockTooltip: hideTooltip,
      // The arrow keeps api as the receiver and looks the method up at the call, as in the lines
      // below.
      roundPercent: (value) => api.roundSpecialSpawnPercent(value),
      formatPercent: (value) => api.formatSpawnPercent(value),
      missionRequiredIds: (missions) => availability().requiredSpecialIds(missions),
      secretRequiredIds: () => availability().secretRequiredSpecialIds(),
      minimumForMission: (id, missions) => availability().minimumSpecialMissionProbability(id, missions),
      getPortalTarget: () => api._editorLevelInteractionViews.levelActionTooltip?.getTarget(),
      showPortalTooltip: (target) => api._showEditorLevelActionPortalTooltip(target),
      hidePortalTooltip: () => api._hideEditorLevelActionPortalTooltip(),
      updateVarietyLabel: () => api._updateEditorVarietyValueLabel(),
      updateSliderWarnings: () => api._updateEditorSliderWarnings(),
      syncSecretPalette: () => api._editorSyncSecretPalette(),
    },
    repeats: {
      window,
      step,
      isReadOnly,
      // Only differences of this clock are used, to tell how long a button has been held.
      now: () => api.performance.now(),
      // The false also ends a hold, so repeating stops by itself once the controls are gone.
      adjust: (...change) => controls()?.adjust(...change) ?? false,
      snap: (...change) => controls()?.snapToInteger(...change) ?? false,
      beginHistoryGroup: () => api._editorBeginHistoryGroup(),
      endHistoryGroup: () => api._editorEndHistoryGroup(),
    },
    tilePointerDrag: {
      ...dragging,
      window,
      rectToBodyRect: (rect) => api.rectToRenderedBodyRect(rect),
      clientToBodyPoint: (x, y) => api.clientToRenderedBodyPoint(x, y),
    },
    tiles: {
      ...dragging,
      translate,
      markDirty,
      readPanel,
      // Without a definition the obstacle's label is tried, and if that is empty the translation
      // by id, such as block.ice.label.
      labelForType: (type, definition, id) =>
        definition ? api.tLabel(definition) : api.fixedObstacleLabel(type) || translate(`block.${id}.label`),
      // A negative type is drawn even without a definition. The empty string for the rest makes
      // the tiles view leave that special out.
      previewForType: (type, definition, label) =>
        definition || type < 0 ? api.blockPreviewMarkupForType(type, { label }) : '',
      setTilePercent: (tile, percent) => controls()?.setTile(tile, percent),
      setNewActiveDefault: (tile) => controls()?.setNewActiveDefault(tile),
      clampPercents: () => controls()?.clampToMaximum(),
      refreshControls: () => controls()?.refresh(),
      // The listeners' signal releases the binding together with the panel's other listeners.
      // Without a signal it lasts until it is disposed of or cleared.
      bindPercentButton: (button, tile, activeZone) =>
        session().specialPercentRepeats?.bind(button, tile, activeZone, session().listeners?.signal()),
      bindBlockTooltip: (tile, type, id) => api._bindEditorBlockTooltip(tile, type, id),
      pointerDrag: { bind: (tile, zones) => session().specialTilePointerDrag?.bind(tile, zones) },
    },
  };
}
