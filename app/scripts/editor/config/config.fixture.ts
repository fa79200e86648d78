/*
 * Mounts the configuration tab in the test page, with the real composition, mission modes, history
 * and chip view, and simple replies for the rest of the editor. The parts depend on each other in
 * a circle: modes and history call `config` through closures, while the views need dependencies
 * that `config` returns. Hence the order of creating modes and history, then `config`, then
 * filling the views, then mounting the session. `openConfig` goes on to render and read the tab
 * once, and the helpers at the end send the events a user would cause.
 */
import { normalizeLevelMissions } from '../../game/outcome/missions/mission-records';
import { BLOCK_DEFS, blockIdToIndex, blockIndexToId } from '../../rules/block-table';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { createEditorBoardHistory } from '../document/history';
import { _editorCloneJson } from '../document/records';
import type { EditorLevel, EditorWorld, EditScope } from '../document/types';
import { activeDesignMode, levelVariant, mutableLevelVariant, scopeModes } from '../document/variants';
import { createEditorMissionAvailability } from '../missions/availability';
import { createMissionChipView } from '../missions/chip-view';
import { missionsOf } from '../missions/level-lists';
import { createEditorMissionModeController } from '../missions/mode-controller';
import { mountEditorPanelView } from '../panel/panel-view';
import * as actions from './actions';
import * as clipboard from './clipboard';
import { createEditorConfigRuntimeComposition } from './composition';
import type { EditorConfigRuntimePorts } from './composition-ports';
import * as listeners from './listeners';
import type { EditorConfigModelDeps } from './model';
import * as reader from './panel-reader';
import { createEditorConfigPanelSession } from './panel-session';
import * as view from './panel-view';
import * as sliders from './sliders';
import * as percent from './specials/percent-controls';
import * as repeats from './specials/percent-repeats';
import * as drag from './specials/tile-pointer-drag';
import * as tiles from './specials/tiles-view';

const nothing = () => {};
const never = () => false;
/**
 * Limits to 0 through 100, so 140 becomes 100 and -5 becomes 0.
 */
const withinHundred = (value: number) => Math.min(100, Math.max(0, value));

export const gameRules: EditorConfigModelDeps = {
  // Whole percentages, with 10 for a missing value: 12.6 becomes 13.
  clampSpecialSpawnChancePercent: (value) => withinHundred(Math.round(Number(value ?? 10))),
  // Tenths of a percent: 12.34 is scaled to 123.4, rounded to 123 and divided back to 12.3.
  // Anything that isn't a number counts as 0.
  roundSpecialSpawnPercent: (value) => withinHundred(Math.round((Number(value) || 0) * 10) / 10),
  // Uses the real rules and block table, but every id that is asked for is 1, so results are the
  // same on each run.
  normalizeLevelMissions: (missions) =>
    normalizeLevelMissions(missions, { blockDefs: BLOCK_DEFS, blockIdToIndex, nextUid: () => 1 }),
};

/** The configuration tab with the real mission list and history, on a world of this one level. Not yet rendered. */
export function mountConfig(
  settings: Omit<EditorLevel, 'id'> = {},
  { scope, ports }: { scope?: EditScope; ports?: Partial<EditorConfigRuntimePorts> } = {},
) {
  // The start screen is added only if it's missing, so a second mount in the same page leaves the
  // body as it is.
  if (!document.getElementById('start-screen')) document.body.innerHTML = '<div id="start-screen"></div>';
  mountEditorPanelView(document);
  // Passing any scope, even `single`, makes this a campaign. Leaving it out gives the other editor
  // mode.
  const campaign = scope !== undefined;
  // Tests change or inspect this object directly: `readOnly` is asked anew each time, and `cards`
  // collects the messages of the overlays that were shown.
  const screen = { readOnly: false, visibleCols: 8, cards: [] as string[] };
  // The settings are spread into a single level with the id 1. The holder itself stays the same
  // object while `currentWorld` is replaced.
  const opened: { currentWorld: EditorWorld | null } = { currentWorld: { levels: [{ id: 1, ...settings }] } };
  // Looks the level up on every call, because undoing swaps in a new world. A level kept from
  // before an undo is no longer the one being edited.
  const level = () => opened.currentWorld?.levels?.[0] as EditorLevel;
  const isReadOnly = () => screen.readOnly;
  // Mentions `config` before it is defined, which works only because nothing calls this until
  // `config` has its value.
  const render = (): void => config._renderConfigPanel(level());
  const session = createEditorConfigPanelSession();
  // Passed to the composition with everything null; the two mission views are filled in once
  // `config` exists.
  const views: EditorConfigRuntimePorts['_editorLevelInteractionViews'] = {
    missionAvailability: null,
    missionChipView: null,
    gridInteractionView: null,
    pointerDrag: null,
    levelActionTooltip: null,
  };

  const modes = createEditorMissionModeController({
    document,
    isCampaignMode: () => campaign,
    isLevelOpen: () => true,
    translate: (key) => key,
    readConfigPanel: (): void => config._readConfigPanel(),
    renderConfigPanel: render,
    getConfigLevel: level,
    renderGrid: nothing,
    syncPotionTile: nothing,
    updateBoardToolbar: nothing,
  });
  // Set before the tab is mounted, and the mission mode is derived from the scope so that the two
  // agree from the start.
  modes.editScope = scope ?? 'single';
  modes.missionMode = activeDesignMode(campaign, modes.editScope);

  const history = createEditorBoardHistory({
    document,
    isReadOnly,
    captureSnapshot({ flushPanel = false } = {}) {
      // Writes the panel's inputs into the level first, so that the snapshot includes values not
      // yet read from them.
      if (flushPanel) config._readConfigPanel();
      // Cloned, as the world goes on being edited in place and would otherwise change the stored
      // snapshot too.
      return { world: _editorCloneJson(opened.currentWorld), cells: {}, levelId: 1, secretMode: false };
    },
    // Cloned again on the way back, so edits after an undo don't alter the snapshot that a redo or
    // another undo may need.
    applySnapshot: ({ world }) => Object.assign(opened, { currentWorld: _editorCloneJson(world) }),
    savedSnapshot: () => ({ world: null, cells: {} }),
    afterRestore: render,
    setDirty: nothing,
    refreshDirtyUi: nothing,
    refreshSpecialPercents: nothing,
    refreshToolbar: nothing,
    isPlayMode: never,
    isRunning: never,
    isPaused: never,
    isLevelCompleteWaiting: never,
    isTypingTarget: never,
    hasBlockingOverlayOpen: never,
    tutorialIsOpen: never,
    recentPopupIsOpen: never,
  });

  // `Date` serves as the clock because only `now` is needed. Storage is the page's real one, so a
  // copied section carries over to the next mount unless a test clears it. `ports` is spread last,
  // which lets a test replace any of these replies.
  const config = createEditorConfigRuntimeComposition({
    ...gameRules,
    document,
    window: window as RuntimeWindow,
    performance: Date,
    persistentStore: localStorage,
    // Answers the key itself, so tests can compare with keys instead of translated texts.
    t: (key) => key,
    tLabel: (definition) => definition?.id ?? '',
    fixedObstacleLabel: blockIndexToId,
    blockPreviewMarkupForType: () => '<img alt="">',
    // Cuts to two decimals and drops trailing zeros: 12.5 becomes "12.50", then 12.5, and is shown
    // as "12.5%".
    formatSpawnPercent: (value) => `${Number(value.toFixed(2))}%`,
    rectToRenderedBodyRect: (rect) => rect,
    clientToRenderedBodyPoint: (x, y) => ({ x, y }),
    setSliderVisual: nothing,
    showOverlay: (_title, message) => screen.cards.push(message),
    hideOverlay: nothing,
    _missionPairLabel: ({ kind }) => kind,
    _levelDisplayName: () => 'Level',
    _officialLevelDisplayName: () => 'Level',
    _isBackActionKey: never,
    _runMode: { running: false, paused: false },
    _levelCompletionState: { waitingForSpace: false },
    _editorMode: { campaign, playtest: false },
    _editorDocument: opened,
    _editorInteractionState: screen,
    _editorConfigSession: session,
    _editorMissionModes: modes,
    _editorPanelNavigation: {
      currentLevel: null,
      navigateLevel: never,
      openCampaignWorldByNumber: never,
      switchTab: nothing,
      cycleTab: nothing,
    },
    _editorPanelDrag: { release: () => false, releaseTree: () => false },
    _editorExtraControllers: { gamepadPanelNavigation: null, columnHandles: null },
    _editorBoardFoundation: { keyboardHandler: null, gridResize: null },
    _editorLevelInteractionViews: views,
    _cfgGetCurrentLevel: level,
    // The default mode is worked out on each call, so it follows a scope that changes after
    // mounting.
    _editorLevelVariant: (shown, mode = activeDesignMode(campaign, modes.editScope)) =>
      levelVariant(shown, mode, missionsOf),
    _editorMutableLevelVariant: mutableLevelVariant,
    _editorScopeModes: () => scopeModes(campaign, modes.editScope),
    _editorIsReadOnly: isReadOnly,
    _editorBeginHistoryGroup: history.beginGroup,
    _editorEndHistoryGroup: history.endGroup,
    _editorMarkDirty: history.markDirty,
    // Writes to `screen`, which is also the interaction state passed above, so a test can read the
    // new number of columns there.
    _editorSetVisibleCols: (visibleCols) => Object.assign(screen, { visibleCols }),
    _editorRecentBlockLabel: blockIndexToId,
    _editorApplyReadOnlyState: nothing,
    _editorSave: nothing,
    _editorPlayLevel: nothing,
    _editorToggleSecretMode: nothing,
    _editorSyncSecretPalette: nothing,
    _bindEditorBlockTooltip: nothing,
    _hideEditorBlockTooltip: nothing,
    _showEditorLevelActionPortalTooltip: nothing,
    _hideEditorLevelActionPortalTooltip: nothing,
    _showEditorSpeedTooltip: nothing,
    _hideEditorSpeedTooltip: nothing,
    _showEditorVarietyTooltip: nothing,
    _hideEditorVarietyTooltip: nothing,
    _showEditorTimeTooltip: nothing,
    _hideEditorTimeTooltip: nothing,
    _updateEditorVarietyValueLabel: nothing,
    _updateEditorSliderWarnings: nothing,
    ...ports,
  });

  // Possible only now, since its dependencies come out of `config`. The composition finds it
  // through the shared `views` object.
  views.missionAvailability = createEditorMissionAvailability(config._editorMissionAvailabilityDeps);
  views.missionChipView = createMissionChipView({
    document,
    isReadOnly,
    translate: (key) => key,
    missionLabel: config._missionChipLabel,
    blockPreviewUrls: {},
    refreshAvailability: config._cfgRefreshMissionAvailabilityConstraints,
    markDirty: history.markDirty,
    onAvailabilityChanged: nothing,
    openMissionWizard: nothing,
    dragSource: () => null,
    clearDropMarkers: nothing,
    moveDragImage: nothing,
    updateDragPlaceholder: nothing,
    moveDragPlaceholder: nothing,
    commitDrag: never,
    startPointerDrag: nothing,
  });

  function mount(): void {
    // The base comes first, as it puts the listeners into the session. Binding comes last, because
    // before that it would find nothing to bind and do nothing.
    session.mountBase(
      { listeners, repeats, drag, view, reader, clipboard },
      {
        listeners: config._editorConfigListenersDeps,
        repeats: config._cfgSpecialPercentRepeatsDeps,
        drag: config._cfgSpecialTilePointerDragDeps,
        view: config._editorConfigPanelViewDeps,
        reader: config._editorConfigPanelReaderDeps,
        clipboard: config._editorConfigClipboardDeps,
      },
    );
    session.mountSpecials(
      { percent, tiles, sliders, actions },
      { percent: config._specialPercentControlsDeps },
    );
    config._initConfigPanelListeners();
  }

  mount();
  // `mount` is returned as well, so a test can mount the controllers again on the same
  // composition.
  return { config, session, screen, history, level, render, mount };
}

export function openConfig(...request: Parameters<typeof mountConfig>) {
  const tab = mountConfig(...request);
  tab.render();
  // The first read may write values from the panel into the level. The history is reset after it,
  // so that tests start counting changes from this state.
  tab.config._readConfigPanel();
  tab.history.reset();
  return tab;
}

/**
 * The cast hides a missing element: the result is then null despite its type, and the test fails
 * where it is first used.
 */
export const find = <Found extends HTMLElement = HTMLInputElement>(selector: string) =>
  document.querySelector(selector) as Found;

/**
 * Bubbles, so handlers on an ancestor hear it too. The pointer id is 1 throughout unless `init`
 * names another, which keeps a down, move and up sequence together as one pointer.
 */
export function point(target: EventTarget, type: string, init: PointerEventInit = {}): void {
  target.dispatchEvent(new PointerEvent(type, { bubbles: true, cancelable: true, pointerId: 1, ...init }));
}

export function press(target: EventTarget, key: string, init: KeyboardEventInit = {}): void {
  target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...init }));
}

export function enter(selector: string, value: string | number): void {
  find(selector).value = String(value);
  // This event doesn't bubble, so it reaches listeners on the field itself but not ones that wait
  // on an ancestor. The value has to be set first, as handlers read it from the field.
  find(selector).dispatchEvent(new Event('input'));
}
