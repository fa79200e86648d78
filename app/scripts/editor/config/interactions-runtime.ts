/*
 * Wires the configuration panel's clipboard, sliders, action buttons and mission tabs to the
 * editor's runtime, keeping no state of its own. Most dependencies are functions that look up the
 * session, the views or the level when called, so the record can be built before a level screen is
 * mounted. The clipboard's read functions bring the panel's values in first and normalize the
 * result through the model.
 */
import type { EditorMissionConsistency } from '../missions/consistency';
import type { EditorConsistencyController } from '../missions/consistency-controller';
import type { EditorConfigClipboardDeps } from './clipboard';
import type { EditorConfigContext } from './context';
import type { EditorConfigListenersDeps } from './listeners';

const CLIPBOARD_KEY = 'qv_editor_specials_clipboard';

export interface EditorConfigInteractionsRuntime {
  clipboard: EditorConfigClipboardDeps;
  listeners: EditorConfigListenersDeps;
}

export function createEditorConfigInteractionsRuntime(
  { api, model, availability, isReadOnly, markDirty, readPanel, storeMissions }: EditorConfigContext,
  checks: EditorMissionConsistency & Pick<EditorConsistencyController, 'showIssues'>,
): EditorConfigInteractionsRuntime {
  const { document } = api;
  const session = () => api._editorConfigSession;
  // Throws if no level screen is mounted, as `availability` does, so it may be called only during
  // a visit.
  const missionsFromPanel = () => availability().missionsFromPanel();

  function readShownVariant(): unknown {
    // Read before the level is fetched, so that the variant is taken after the panel's reader has
    // run and not before it.
    readPanel();
    const level = api._cfgGetCurrentLevel();
    // Without a current level the empty value is passed on, and the normalizing functions of the
    // model receive it.
    return level && api._editorLevelVariant(level);
  }

  function bindSliders(signal: AbortSignal): void {
    // Does nothing if the session offers no such function. The signal comes from the caller, whose
    // abort ends the binding.
    session().bindSliders?.({
      document,
      signal,
      isReadOnly,
      markDirty,
      guides: {
        speed: { show: api._showEditorSpeedTooltip, hide: api._hideEditorSpeedTooltip },
        variety: { show: api._showEditorVarietyTooltip, hide: api._hideEditorVarietyTooltip },
        time: { show: api._showEditorTimeTooltip, hide: api._hideEditorTimeTooltip },
      },
      beginHistoryGroup: api._editorBeginHistoryGroup,
      endHistoryGroup: api._editorEndHistoryGroup,
      setSliderVisual: api.setSliderVisual,
      updateVarietyLabel: api._updateEditorVarietyValueLabel,
      updateSliderWarnings: api._updateEditorSliderWarnings,
      // Looked up at each call, since the rules belong to the visit and are not there before the
      // level screen is mounted.
      enforceMissionVarietyMinimum: (slider) => availability().enforceVarietyMinimum(slider),
    });
  }

  function bindActions(signal: AbortSignal): void {
    session().bindActions?.({
      document,
      signal,
      isReadOnly,
      markDirty,
      // Passed as a function because the session may receive its clipboard after the buttons are
      // bound.
      clipboard: () => session().clipboard,
      addMissionRow: (mission) => api._editorLevelInteractionViews.missionChipView?.add(mission),
      // Hands all arguments on unchanged, and does nothing while the window offers no wizard.
      openMissionWizard: (...request) => api.window._openMissionWizard?.(...request),
    });
  }

  return {
    clipboard: {
      document,
      storage: api.persistentStore,
      storageKey: CLIPBOARD_KEY,
      model,
      isReadOnly,
      markDirty,
      missionsFromPanel,
      missionIssues: checks.levelMissionIssues,
      secretIssues: checks.levelSecretIssues,
      showIssues: checks.showIssues,
      getLevel: () => api._cfgGetCurrentLevel(),
      getWorld: () => api._editorDocument.currentWorld,
      readSpecials: () => model.normalizeSpecials(readShownVariant()),
      readParams: () => model.normalizeParams(readShownVariant()),
      // Unlike the specials and the parameters, missions are taken from the panel's own list and
      // not from the level's variant.
      readMissions() {
        readPanel();
        return model.normalizeMissions(missionsFromPanel());
      },
      storeMissions,
      missionMode: () => api._editorMissionModes.missionMode,
      scopeModes: () => api._editorScopeModes(),
      mutableVariant: (level, mode) => api._editorMutableLevelVariant(level, mode),
      levelVariant: (level, mode) => api._editorLevelVariant(level, mode),
      requiredStandardCount: () => availability().requiredStandardTypeCount(),
      // Without a mounted panel view there is nothing to redraw, and the call is skipped.
      renderPanel: (level) => session().panelView?.render(level),
    },
    listeners: {
      document,
      isReadOnly,
      bindSliders,
      bindActions,
      setMissionMode: (mode) => api._editorMissionModes.setMissionMode(mode),
    },
  };
}
