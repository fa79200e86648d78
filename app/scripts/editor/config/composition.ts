/*
 * Turns the editor's ports into the dependencies of the configuration tab's controllers, plus a
 * flat set of calls for the rest of the editor. The controllers aren't created here: others build
 * them from the `Deps` members and put them into the session and view holders. The returned calls
 * look into those holders each time they run, so they work with whatever is mounted at that
 * moment. That allows composing before the level screen exists and mounting it again later without
 * composing anew.
 */
import type { AuthoredMission } from '../../game/outcome/types';
import type { PanelMission } from '../../game/stage/mission-panel/mission-panel-types';
import { MATCHABLE_SPECIALS } from '../../rules/authored-cell-rules';
import { createEditorLetGo, type EditorLetGo } from '../controls/let-go';
import type { EditorLevel } from '../document/types';
import type { EditorMissionAvailability, EditorMissionAvailabilityPorts } from '../missions/availability';
import { missionFromChip } from '../missions/chip-record';
import { createEditorMissionConsistency } from '../missions/consistency';
import {
  createEditorConsistencyController,
  type EditorConsistencyController,
} from '../missions/consistency-controller';
import { ensureWorldMissionModes } from '../missions/level-lists';
import type { EditorMissionModeController } from '../missions/mode-controller';
import type { EditorConfigRuntimePorts } from './composition-ports';
import { createEditorConfigContext } from './context';
import { createEditorConfigInteractionsRuntime } from './interactions-runtime';
import { createEditorPanelKeyboardRuntimePorts, type EditorPanelKeyboardPorts } from './keyboard-ports';
import type { EditorConfigModel } from './model';
import { createEditorConfigPanelRuntimePorts } from './panel-ports';
import type { ConfigBaseDeps } from './panel-session';
import type { SpecialPercentControls, SpecialPercentControlsPorts } from './specials/percent-controls';
import { createEditorSpecialPercentRuntimePorts } from './specials/runtime-ports';

/** The dependencies of the configuration tab's controllers, and what the rest of the editor may ask of them. */
export interface EditorConfigRuntimeComposition {
  _MATCHABLE_SPECIALS: ReadonlySet<string>;

  /**
   * This and the next five are handed over together when the base of the panel session is mounted.
   */
  _editorConfigListenersDeps: ConfigBaseDeps['listeners'];
  _cfgSpecialPercentRepeatsDeps: ConfigBaseDeps['repeats'];
  _cfgSpecialTilePointerDragDeps: ConfigBaseDeps['drag'];
  _editorConfigPanelViewDeps: ConfigBaseDeps['view'];
  _editorConfigPanelReaderDeps: ConfigBaseDeps['reader'];
  _editorConfigClipboardDeps: ConfigBaseDeps['clipboard'];
  /**
   * Mounted in a second step, apart from the base controllers.
   */
  _specialPercentControlsDeps: SpecialPercentControlsPorts;
  /**
   * The availability view is made from this and then placed in the holder that the composition
   * reads, so it can't exist before the composition does.
   */
  _editorMissionAvailabilityDeps: EditorMissionAvailabilityPorts;
  _editorPanelKeyboardDeps: EditorPanelKeyboardPorts;

  _cfgActiveSpecialIds: EditorConfigModel['activeSpecialIds'];
  _cfgSpecialPercentsForLevel: EditorConfigModel['specialPercentsForLevel'];
  _editorEnsureWorldMissionModes: typeof ensureWorldMissionModes;
  _editorMissionArray: EditorMissionModeController['missionArray'];
  /**
   * The same object also goes into the keyboard dependencies, so both work with one instance.
   */
  _editorLetGo: EditorLetGo;
  _editorCycleEditScope(): void;
  _editorSwitchTab(tab: string): void;
  _missionChipLabel(mission: AuthoredMission): string;
  _missionFromChip: typeof missionFromChip;
  _editorWorldConsistencyIssues: EditorConsistencyController['worldIssues'];
  _showEditorConsistencyIssues: EditorConsistencyController['showIssues'];

  // These do nothing while no level screen is mounted.
  _initConfigPanelListeners(): void;
  _renderConfigPanel(level: EditorLevel | null): void;
  _readConfigPanel(): void;
  _cfgRefreshMissionAvailabilityConstraints(): void;
  _cfgRefreshSpecialPercentControls: SpecialPercentControls['refresh'];
  _cfgSyncClipboardButtons(): void;
  _editorMissionAvailableBlockDefs: EditorMissionAvailability['availableBlockDefs'];
  _updateAddMissionButtonState(): void;
  _releaseMissionDragController(): void;
  _handleEditorPanelKeyboard(event: KeyboardEvent): void;
}

export function createEditorConfigRuntimeComposition(
  api: EditorConfigRuntimePorts,
): EditorConfigRuntimeComposition {
  const context = createEditorConfigContext(api);
  // `availability` is a function, to be called for each question. Calling it here and keeping the
  // answer would fix the state from before the view is mounted.
  const { model, availability } = context;
  // Functions, not values, so that each call goes through `api` and sees the holder's current
  // members.
  const session = () => api._editorConfigSession;
  const views = () => api._editorLevelInteractionViews;

  // The checks are created right away, but their arrows put off every lookup until a question is
  // asked. By then the availability view can be in place.
  const levelChecks = createEditorMissionConsistency({
    specialState: (...question) => availability().specialMissionState(...question),
    blockLabel: (definition) => api.tLabel(definition),
    recentBlockLabel: (type) => api._editorRecentBlockLabel(type),
  });
  // Extends the level checks into checks of a whole world and the card that shows the issues. The
  // spread comes first, so the members listed after it win if a name occurs twice.
  const consistency = createEditorConsistencyController({
    ...levelChecks,
    isCampaign: () => api._editorMode.campaign,
    currentWorld: () => api._editorDocument.currentWorld,
    officialLevelName: (world, level, index) => api._officialLevelDisplayName(world, level, index),
    levelName: (level, index) => api._levelDisplayName(level, index),
    translate: (key) => api.t(key),
    showOverlay: (...card) => api.showOverlay(...card),
    hideOverlay: () => api.hideOverlay(),
    // Without a mounted grid the action is dropped, so whatever waits for the paint doesn't
    // happen.
    afterPaint: (action) => api._editorBoardFoundation.gridResize?.afterPaint(action),
    // Focus moves without scrolling, which keeps the page behind the card where it is.
    focusOverlayButton: () => api.document.getElementById('overlay-btn')?.focus({ preventScroll: true }),
  });

  const letGo = createEditorLetGo(api);
  const specials = createEditorSpecialPercentRuntimePorts(context);
  // Has to follow the special percentage ports, because the panel takes its tiles from them.
  const panel = createEditorConfigPanelRuntimePorts(context, specials.tiles);
  // Receives the level checks and the world checks as one object, with the controller's members
  // winning on a shared name. Both must exist by this point.
  const interactions = createEditorConfigInteractionsRuntime(context, { ...levelChecks, ...consistency });

  return {
    _MATCHABLE_SPECIALS: MATCHABLE_SPECIALS,

    _editorConfigListenersDeps: interactions.listeners,
    _cfgSpecialPercentRepeatsDeps: specials.repeats,
    _cfgSpecialTilePointerDragDeps: specials.tilePointerDrag,
    _editorConfigPanelViewDeps: panel.panelView,
    _editorConfigPanelReaderDeps: panel.panelReader,
    _editorConfigClipboardDeps: interactions.clipboard,
    _specialPercentControlsDeps: specials.controls,
    _editorMissionAvailabilityDeps: panel.missionAvailability,
    _editorPanelKeyboardDeps: createEditorPanelKeyboardRuntimePorts(api, letGo),

    _cfgActiveSpecialIds: model.activeSpecialIds,
    _cfgSpecialPercentsForLevel: model.specialPercentsForLevel,
    _editorEnsureWorldMissionModes: ensureWorldMissionModes,
    // The wrappers here and below call the method on its holder, so it keeps its `this` and a
    // replaced controller is picked up.
    _editorMissionArray: (level, mode) => api._editorMissionModes.missionArray(level, mode),
    _editorLetGo: letGo,
    _editorCycleEditScope: () => api._editorMissionModes.cycleEditScope(),
    _editorSwitchTab: (tab) => api._editorPanelNavigation.switchTab(tab),
    // Not normalised first: a mission that the game would drop still needs a name on its chip.
    _missionChipLabel: (mission) => api._missionPairLabel({ ...mission, completed: 0 } as PanelMission),
    _missionFromChip: missionFromChip,
    _editorWorldConsistencyIssues: consistency.worldIssues,
    _showEditorConsistencyIssues: consistency.showIssues,

    // Binds nothing if the session has no listeners yet, so it has to be called after the base is
    // mounted.
    _initConfigPanelListeners: () => session().listeners?.bind(),
    _renderConfigPanel: (level) => session().panelView?.render(level),
    _readConfigPanel: context.readPanel,
    _cfgRefreshMissionAvailabilityConstraints: () => views().missionAvailability?.refreshConstraints(),
    _cfgRefreshSpecialPercentControls: (missions) => session().specialPercentControls?.refresh(missions),
    _cfgSyncClipboardButtons: () => session().clipboard?.syncButtons(),
    // Answers an empty list while no availability view is mounted, so callers can loop over it
    // without a check.
    _editorMissionAvailableBlockDefs: () => views().missionAvailability?.availableBlockDefs() ?? [],
    _updateAddMissionButtonState: () => views().missionChipView?.updateAddButton(),
    // The answer of `release` is of no interest to these callers and is passed on only where the
    // type allows it to be ignored.
    _releaseMissionDragController: () => api._editorPanelDrag.release(),
    _handleEditorPanelKeyboard: (event) => api._editorBoardFoundation.keyboardHandler?.(event),
  };
}
