// Loads with the game, long before the editor does: the sessions made here take nothing but types from the rest.
import {
  createEditorBoardFoundationSession,
  type EditorBoardFoundationSession,
} from '../board/foundation-session';
import { createEditorConfigPanelSession, type EditorConfigPanelSession } from '../config/panel-session';
import { createEditorDocumentSession, type EditorDocumentSession } from '../document/session';
import type { EditorMissionModeController } from '../missions/mode-controller';
import type { EditorPanelNavigation } from '../panel/navigation';
import { createEditorSessionGeneration, type EditorSessionGeneration } from '../panel/session-generation';
import type { EditorSaveProgressSession } from '../persistence/save-progress';
import { createEditorRecentBlockSession, type EditorRecentBlockSession } from '../recents/session';
import {
  createEditorInteractionState,
  type EditorInteractionState,
  restingInteraction,
} from '../visit/interaction-state';
import { createEditorLevelFlowSession, type EditorLevelFlowSession } from '../visit/level-flows';
import type { WorldModalMediaSession } from '../world-dialog/media-session';
import {
  createEditorWorldsControllerSession,
  type EditorWorldsControllerSession,
  EMPTY_WORLDS_CONTROLLERS,
} from '../worlds/controller-session';
import { createLazyEditorSessionSlot, type LazyEditorSessionSlot as Slot } from './lazy-slot';

/** Make the four sessions that call back into the editor. */
export interface EditorSlotFactories {
  /**
   * Runs at the slot's first `mount` or first write of a real value, and again after each release,
   * so it must give a new session each time.
   */
  worldModalMedia(): WorldModalMediaSession;
  /**
   * Any of the slot's eight declared mount methods can run this, even one that reads like a query,
   * such as `missionField`.
   */
  missionModes(): EditorMissionModeController;
  /**
   * This slot declares no properties, so only `begin`, `setProgress` and `refreshLevelIndicators`
   * make a session.
   */
  saveProgress(): EditorSaveProgressSession;
  /**
   * Writing null to `currentLevel` does not run it; writing a level does.
   */
  panelNavigation(): EditorPanelNavigation;
}

/** Everything that belongs to one visit of the editor, behind references that outlive it. */
export interface EditorRuntimeSlots {
  readonly recent: Slot<EditorRecentBlockSession>;
  /**
   * There is no plain `mount` here: `mountBase` or `mountSpecials`, whichever comes first, makes
   * the session that both then share.
   */
  readonly config: Slot<EditorConfigPanelSession>;
  readonly boardFoundation: Slot<EditorBoardFoundationSession>;
  /**
   * The property names come from the keys of `EMPTY_WORLDS_CONTROLLERS`, so a key added there can
   * be read here at once, while a new mount method must still be listed by hand.
   */
  readonly worldsControllers: Slot<EditorWorldsControllerSession>;
  readonly levelFlows: Slot<EditorLevelFlowSession>;
  /**
   * Without a session `cells` and `savedCells` read as a new empty object each time, so what a
   * caller writes into one is lost and never shows up in the next visit.
   */
  readonly document: Slot<EditorDocumentSession>;
  /**
   * No method makes this session, only a write that differs from the resting value. With
   * `visibleCols` resting at 8, writing 8 changes nothing and writing 10 makes the session.
   */
  readonly interaction: Slot<EditorInteractionState>;
  readonly worldModalMedia: Slot<WorldModalMediaSession>;
  /**
   * It ends through `reset`, not `release`. Until it is made, both of its properties read as
   * 'single'.
   */
  readonly missionModes: Slot<EditorMissionModeController>;
  readonly saveProgress: Slot<EditorSaveProgressSession>;
  readonly panelNavigation: Slot<EditorPanelNavigation>;
  /**
   * Not a slot: it is made at once and kept, and `releaseAll` invalidates it instead of dropping
   * it.
   */
  readonly generation: EditorSessionGeneration;
  /** May run at any time, any number of times. */
  releaseAll(): void;
}

/**
 * `Object.keys` is typed as plain strings, hence the cast. A member absent from the object stays
 * undeclared: the slot would then answer a read of it with a function and refuse a write.
 */
const namesOf = <Members extends object>(members: Members) => Object.keys(members) as (keyof Members)[];
/**
 * Answers both `capture` and `savedSnapshot` while there is no document. It builds a new object at
 * each call, so callers can't share or spoil one another's `cells`.
 */
const noDesign = () => ({ world: null, cells: {} });

/**
 * Wires each slot to its factory without running any of them. Only the generation and the resting
 * interaction values are made here, so calling this at game start costs little.
 */
export function createEditorRuntimeSlots(factories: EditorSlotFactories): EditorRuntimeSlots {
  // `releaseAll` reaches the slots through this constant and not through `this`, so it still works
  // when taken off the object.
  const slots: EditorRuntimeSlots = {
    recent: createLazyEditorSessionSlot(createEditorRecentBlockSession, {
      properties: ['history', 'cellReplacement', 'view', 'controller', 'pointerHold'],
    }),
    config: createLazyEditorSessionSlot(createEditorConfigPanelSession, {
      mountMethods: ['mountBase', 'mountSpecials'],
      properties: [
        'specialPercentControls',
        'renderSpecialTiles',
        'bindSliders',
        'bindActions',
        'specialPercentRepeats',
        'specialTilePointerDrag',
        'panelView',
        'panelReader',
        'clipboard',
        'listeners',
      ],
    }),
    boardFoundation: createLazyEditorSessionSlot(createEditorBoardFoundationSession, {
      properties: [
        'placementRules',
        'breakView',
        'columnResize',
        'dropTarget',
        'gridResize',
        'tooltipData',
        'keyboardHandler',
      ],
    }),
    worldsControllers: createLazyEditorSessionSlot(createEditorWorldsControllerSession, {
      mountMethods: [
        'mountSessionDialogs',
        'mountViews',
        'mountCards',
        'mountSavePublication',
        'mountDialogMode',
        'mountDialogs',
        'mountScreen',
        'mountGamepadModal',
      ],
      releaseMethods: ['clear', 'releaseWithoutLifecycle'],
      properties: namesOf(EMPTY_WORLDS_CONTROLLERS),
    }),
    levelFlows: createLazyEditorSessionSlot(createEditorLevelFlowSession, {
      mountMethods: ['mountControllers', 'mountScreen'],
      properties: ['screen', 'playReturn', 'save', 'play'],
    }),
    document: createLazyEditorSessionSlot(createEditorDocumentSession, {
      mountMethods: ['beginLoad', 'load', 'markSaved', 'commit', 'restore'],
      properties: [
        'currentWorld',
        'currentWorldId',
        'currentWorldUserId',
        'savedWorld',
        'preview',
        'cells',
        'savedCells',
        'dirty',
        'baselineDoubted',
      ],
      propertyDefaults: { cells: () => ({}), savedCells: () => ({}), dirty: false, baselineDoubted: false },
      fallbackMethods: { capture: noDesign, savedSnapshot: noDesign },
    }),
    interaction: createLazyEditorSessionSlot(createEditorInteractionState, {
      mountMethods: [],
      properties: namesOf(restingInteraction()),
      propertyDefaults: { ...restingInteraction(), brickColorByType: () => Object.create(null) },
    }),
    worldModalMedia: createLazyEditorSessionSlot(factories.worldModalMedia, {
      properties: ['colorPalette', 'imageFiles', 'preview', 'assetHelp', 'musicSelector'],
    }),
    missionModes: createLazyEditorSessionSlot(factories.missionModes, {
      mountMethods: [
        'missionField',
        'missionArray',
        'ensureWorldMissionModes',
        'syncEditScopeButton',
        'syncMissionModeTabs',
        'setEditScope',
        'cycleEditScope',
        'setMissionMode',
      ],
      releaseMethods: ['reset'],
      properties: ['missionMode', 'editScope'],
      propertyDefaults: { missionMode: 'single', editScope: 'single' },
    }),
    saveProgress: createLazyEditorSessionSlot(factories.saveProgress, {
      mountMethods: ['begin', 'setProgress', 'refreshLevelIndicators'],
      fallbackMethods: { isSaving: () => false },
    }),
    panelNavigation: createLazyEditorSessionSlot(factories.panelNavigation, {
      mountMethods: ['selectLevel', 'switchTab', 'cycleTab', 'openCampaignWorldByNumber'],
      properties: ['currentLevel'],
      fallbackMethods: { navigateLevel: () => false },
    }),
    generation: createEditorSessionGeneration(),

    // The order matters: pending loads first, then the worlds lifecycle while its session still
    // exists, then the sessions. An ending operation on an empty slot does nothing, which makes a
    // second run harmless.
    releaseAll() {
      // Comes first so that a world load still under way is aborted before the sessions it would
      // fill are gone.
      slots.generation.invalidate();
      // Reads null when no worlds session exists, and the close is skipped. It can't move below
      // `releaseWithoutLifecycle`, after which `lifecycle` is null as well.
      slots.worldsControllers.lifecycle?.close({ force: true, silent: true });
      slots.panelNavigation.release();
      slots.missionModes.reset();
      slots.saveProgress.release();
      slots.recent.release();
      slots.config.release();
      slots.boardFoundation.release();
      slots.levelFlows.release();
      slots.worldModalMedia.release();
      slots.worldsControllers.releaseWithoutLifecycle();
      // The document and the interaction go last, so whatever the releases above still read from
      // them is the visit's own state and not the defaults.
      slots.document.release();
      slots.interaction.release();
    },
  };
  // The freeze is shallow: no slot can be replaced, but declared properties can still be written
  // through each slot.
  return Object.freeze(slots);
}
