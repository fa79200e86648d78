/*
 * Builds all controllers of a level visit in one fixed sequence and releases them in two. `ensure`
 * waits for the styles and the modules, checks that the visit still counts, and then mounts
 * everything without a pause. Taking apart starts with `releaseInteractions`, and `releaseHelpers`
 * follows once nothing listens any more. Both work on the holders that mounting filled.
 */
import type { LevelPortBags, LevelVisitHolders } from './composition-ports';
import type { EditorExitDialogPorts } from './exit-dialog';
import type { EditorLevelControllerModules } from './modules';
import type { EditorLevelSlotMounter } from './slot-mounter';

export interface EditorLevelControllerLifecycleDeps {
  /** Read at each use. */
  holders: LevelVisitHolders;
  bags: LevelPortBags;
  /**
   * A function and not a value, because the exit ports are created after the lifecycle; it is
   * called during mounting.
   */
  exitDialogDeps(): EditorExitDialogPorts;
  /** Completes with true when every sheet has loaded. */
  mountStyles(): Promise<boolean>;
  loadModules(): Promise<EditorLevelControllerModules>;
  isCurrent(visit: number): boolean;
  createMounter(): EditorLevelSlotMounter;
  releaseKeyboard(): void;
  releaseJsonImport(): void;
  releaseTreeDrag(): void;
  releaseMissionDrag(): void;
  resetHeaderMap(): void;
}

/** Makes the controllers of a level visit, and takes them apart again. The order of each sequence matters. */
export interface EditorLevelControllerLifecycle {
  /** Mounts nothing, and completes with false, when the sheets failed or the visit has ended meanwhile. */
  ensure(visit: number): Promise<boolean>;
  /** All that listens to the designer. */
  releaseInteractions(): void;
  /** All the rest. */
  releaseHelpers(): void;
}

export function createEditorLevelControllerLifecycle(
  deps: EditorLevelControllerLifecycleDeps,
): EditorLevelControllerLifecycle {
  const { holders, bags } = deps;

  // Runs synchronously from start to end, so the visit cannot change between two steps. Foundation
  // and flows come first, the screen last, when the controllers it works with are in their
  // holders.
  function mount({ modules, gamepadPanelModule, levelScreenModule }: EditorLevelControllerModules): void {
    const stage = deps.createMounter();
    const extras = holders._editorExtraControllers;
    stage.foundation(modules);
    holders._editorReadOnlyView.mount(modules.readOnlyModule);
    extras.mountFoundation(modules, {
      secretSession: bags._editorSecretSessionDeps,
      columnHandles: bags._editorColumnHandlesDeps,
      boardHover: bags._editorBoardHoverDeps,
      exitDialog: deps.exitDialogDeps(),
    });
    stage.flows(modules);
    stage.boardControllers(modules);
    stage.configBase(modules);
    stage.interactionViews(modules);
    extras.mountConfig(modules, { sliderFeedback: bags._editorSliderFeedbackDeps });
    stage.configSpecials(modules);
    extras.mountBoard(modules, {
      boardDrag: bags._editorBoardDragViewDeps,
      boardCommands: bags._editorBoardCommandsDeps,
    });
    stage.guides(modules);
    extras.mountHeader(modules.headerMapModule, bags._editorHeaderMapDeps);
    stage.gamepadModal(modules.gamepadModalModule);
    stage.recent(modules);
    extras.mountGamepadPanel(gamepadPanelModule, bags._editorGamepadPanelDeps);
    stage.screen(levelScreenModule);
  }

  return Object.freeze<EditorLevelControllerLifecycle>({
    async ensure(visit) {
      // Both loads start at once, so the wait is as long as the slower one. A rejection of either
      // makes `ensure` reject.
      const [styled, loaded] = await Promise.all([deps.mountStyles(), deps.loadModules()]);
      // The check belongs after the wait: a designer who leaves while modules load ends the visit,
      // and mounting then would fill holders that nobody releases.
      if (!styled || !deps.isCurrent(visit)) return false;
      mount(loaded);
      return true;
    },

    releaseInteractions() {
      // Read from `holders` at each call, so the release acts on what is there now.
      const { _editorExtraControllers: extras, _editorLevelInteractionViews: views } = holders;
      deps.releaseKeyboard();
      deps.releaseJsonImport();
      deps.releaseTreeDrag();
      deps.releaseMissionDrag();
      views.clear('levelActionTooltip');
      extras.clear('sliderFeedback');
      // The recent session stays; only a hold in progress, if there is one, is ended.
      holders._editorRecentSession.pointerHold?.release();
      extras.clear('boardHoverController');
      extras.clear('boardDragView');
      extras.clear('boardCommands');
      holders._editorLevelGuides.release();
      // Must follow the release of the guides on the line above, as its name demands.
      views.releaseAfterGuides();
      holders._editorConfigSession.releaseInteraction();
      extras.clear('levelHintDialogFactory');
      deps.resetHeaderMap();
      extras.clear('headerMapView');
    },

    releaseHelpers() {
      const extras = holders._editorExtraControllers;
      holders._editorBoardFoundation.release();
      holders._editorReadOnlyView.release();
      extras.clear('secretSession');
      extras.clear('columnHandles');
      // The worlds screen shares this dialog. With a worlds lifecycle present it is kept, and
      // otherwise it goes with the visit.
      if (!holders._editorWorldsControllers.lifecycle) extras.clear('exitDialog');
      holders._editorLevelFlows.release();
      holders._editorLevelBoardControllers.release();
    },
  });
}
