/*
 * Creates the state objects that the game and the editor share, once, and publishes them under
 * flat names. The slots come from a single call, and most of the names are shortcuts to members of
 * that one object, so a change made through a shortcut is seen by whoever goes through
 * `_editorSlots`. Three further objects don't belong to the slots and are made beside them.
 */
import {
  createEditorRuntimeSlots,
  type EditorRuntimeSlots,
  type EditorSlotFactories,
} from '../../../editor/slots/runtime-slots';
import {
  createEditorLevelBoardControllers,
  type EditorLevelBoardControllers,
} from '../../../editor/visit/board-controllers';
import {
  createEditorLevelInteractionViews,
  type EditorLevelInteractionViews,
} from '../../../editor/visit/interaction-views';
import {
  createEditorWorldAppearance,
  type EditorWorldAppearance,
} from '../../../editor/world-dialog/choices/world-appearance';
import { extendPorts } from '../../../runtime/extend-ports';
import type { EditorSessionAssemblyPorts } from '../../ports/editor-session';

/** The editor's lasting objects. The game looks into them whether or not the editor was ever opened. */
export interface EditorRecords {
  /**
   * The whole set, whose members also go by the shortcut names below.
   */
  readonly _editorSlots: EditorRuntimeSlots;
  readonly _editorRecentSession: EditorRuntimeSlots['recent'];
  readonly _editorConfigSession: EditorRuntimeSlots['config'];
  readonly _editorBoardFoundation: EditorRuntimeSlots['boardFoundation'];
  readonly _editorWorldsControllers: EditorRuntimeSlots['worldsControllers'];
  readonly _editorLevelFlows: EditorRuntimeSlots['levelFlows'];
  readonly _worldModalMedia: EditorRuntimeSlots['worldModalMedia'];
  readonly _editorDocument: EditorRuntimeSlots['document'];
  readonly _editorMissionModes: EditorRuntimeSlots['missionModes'];
  readonly _editorSaveProgress: EditorRuntimeSlots['saveProgress'];
  readonly _editorInteractionState: EditorRuntimeSlots['interaction'];
  readonly _editorPanelNavigation: EditorRuntimeSlots['panelNavigation'];
  readonly _editorSessionGeneration: EditorRuntimeSlots['generation'];
  /**
   * From here on the objects come from factories of their own, so they aren't found in
   * `_editorSlots`.
   */
  readonly _editorLevelBoardControllers: EditorLevelBoardControllers;
  readonly _editorLevelInteractionViews: EditorLevelInteractionViews;
  readonly _editorWorldAppearance: EditorWorldAppearance;
}

/**
 * Runs before the editor's code has loaded, so neither `api` nor `factories` may be relied on for
 * anything of the loaded editor while this executes.
 */
export function createEditorRecords(
  api: EditorSessionAssemblyPorts,
  factories: EditorSlotFactories,
): EditorRecords {
  // Must be called once for each set of records: a second call would make separate state that the
  // shortcuts don't point to.
  const slots = createEditorRuntimeSlots(factories);
  // The shortcuts are taken here and are not looked up again. Change the state inside a slot
  // rather than putting another object in its place, or the two names would part.
  return {
    _editorSlots: slots,
    _editorRecentSession: slots.recent,
    _editorConfigSession: slots.config,
    _editorBoardFoundation: slots.boardFoundation,
    _editorWorldsControllers: slots.worldsControllers,
    _editorLevelFlows: slots.levelFlows,
    _worldModalMedia: slots.worldModalMedia,
    _editorDocument: slots.document,
    _editorMissionModes: slots.missionModes,
    _editorSaveProgress: slots.saveProgress,
    _editorInteractionState: slots.interaction,
    _editorPanelNavigation: slots.panelNavigation,
    _editorSessionGeneration: slots.generation,
    _editorLevelBoardControllers: createEditorLevelBoardControllers(),
    _editorLevelInteractionViews: createEditorLevelInteractionViews(),
    _editorWorldAppearance: createEditorWorldAppearance(
      extendPorts(api, {
        // These three stay functions because the mode and the textures can change after the
        // records are made, and because their ports need not exist yet at this point.
        campaignWorldNum: () => api._editorMode.campaignWorldNum,
        isCampaignMode: () => api._editorMode.campaign,
        texturesReady: () => api._textureRefs.ready,
      }),
    ),
  };
}
