/*
 * Wires the level screen together from one `api` and returns the functions by which the rest of
 * the editor opens, plays and leaves it. Opening goes through the entry session, which asks the
 * lifecycle for the controllers and then opens the screen from the level flows. Leaving goes
 * through the exit runtime, which asks about unsaved changes where needed. The parts refer to one
 * another in a circle, so several links are arrow functions that look up their target only when
 * called; the order of the `const` declarations matters for the rest.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorId } from '../document/types';
import type { EditorPanelViewSession } from '../panel/panel-view-session';
import { createEditorPlayRuntimePorts } from '../playtest/runtime-ports';
import type { EditorLevelScreenApi } from './composition-ports';
import {
  createEditorLevelControllerLifecycle,
  type EditorLevelControllerLifecycle,
} from './controller-lifecycle';
import type { EditorExitDialogPorts } from './exit-dialog';
import { createEditorExitRuntimePorts } from './exit-ports';
import { createEditorExitRuntime, type EditorExitRuntime } from './exit-runtime';
import { createEditorLevelEntrySession, type EditorLevelEntrySession } from './level-entry';
import { loadEditorLevelControllerModules } from './modules';
import { type EditorPanelDrag, wirePanelDrag, wirePanelView } from './panel-wiring';
import { createEditorLevelScreenRuntimePorts, type LevelScreenParts } from './screen-ports';
import { createEditorLevelSlotMounter } from './slot-mounter';

/** The level screen, as the rest of the editor sees it. */
export interface EditorLevelScreenComposition {
  openLevelEditor: EditorLevelEntrySession['open'];
  _editorLevelEntry: EditorLevelEntrySession;
  _closeEditorNow(): void;
  _editorResolveUnsavedBefore: EditorExitRuntime['resolveUnsavedBefore'];
  closeEditorExitDialog(): void;
  handleEditorExitDialogBack: EditorExitRuntime['handleBack'];
  handleEditorExitDialogKeydown(event: KeyboardEvent): void;
  handleEditorDeleteDialogKeydown(event: KeyboardEvent): void;
  /** For the worlds screen, which makes the same dialog. */
  _editorExitDialogDeps: EditorExitDialogPorts;
  closeWorldsScreen(): boolean;
  _editorPlayLevel(worldId: EditorId | null, levelId: EditorId): Promise<void> | undefined;
  _returnToEditor(): void;
  _editorPanelViewSession: EditorPanelViewSession;
  _editorPanelDrag: EditorPanelDrag;
  _releaseEditorInteractionListeners(): void;
  _releaseEditorPanelView(): void;
  _releaseMissionWizard(): void;
}

export function createEditorLevelScreenComposition(api: EditorLevelScreenApi): EditorLevelScreenComposition {
  // Gives `undefined` instead of a promise when no visit has filled the `play` flow.
  const playLevel: EditorLevelScreenComposition['_editorPlayLevel'] = (worldId, levelId) =>
    api._editorLevelFlows.play?.play(worldId, levelId);
  // `exit` is declared last, yet the entry session and the exit ports need this function earlier.
  // Passing `exit.closeNow` directly would throw, because a `const` cannot be read before its
  // declaration has run.
  const closeNow = () => exit.closeNow();

  const panelView = wirePanelView(api, { playLevel, closeEditor: () => exit.close() });
  const panelDrag = wirePanelDrag(api, panelView);

  // `exitPorts`, `entry` and `parts` do not exist yet at this point. The callbacks that name them
  // are safe to create, but must not be called until this whole function has finished.
  const lifecycle: EditorLevelControllerLifecycle = createEditorLevelControllerLifecycle({
    holders: api,
    bags: api,
    exitDialogDeps: () => exitPorts.dialog,
    mountStyles: () => api._editorStyles.mount(),
    loadModules: loadEditorLevelControllerModules,
    isCurrent: (visit) => entry.isCurrent(visit),
    // Builds a new mounter at each mount, so the ports are put together when a visit needs them
    // and not while the screen is composed.
    createMounter: () =>
      createEditorLevelSlotMounter(
        api,
        extendPorts(api, {
          ...createEditorPlayRuntimePorts(api),
          levelScreen: createEditorLevelScreenRuntimePorts(api, parts),
          missionChipView: panelDrag.chipViewDeps,
        }),
      ),
    releaseKeyboard: panelView.releaseKeyboard,
    releaseJsonImport: () => api._releaseEditorJsonImport(),
    releaseTreeDrag: panelDrag.releaseTree,
    releaseMissionDrag: panelDrag.release,
    resetHeaderMap: () => api._resetEditorHeaderMap(),
  });
  // The lifecycle's functions are copied in beside the panel view, which gives the exit ports
  // `releaseInteractions` and `releaseHelpers` as plain members.
  const parts: LevelScreenParts = { ...lifecycle, panelView };

  // Has to come after `lifecycle` and before `exitPorts`: `lifecycle.ensure` is read here at once,
  // and `entry.invalidate` is read at once below.
  const entry: EditorLevelEntrySession = createEditorLevelEntrySession({
    ensureTutorial: (visit) => api._editorTutorialSession.ensure(visit),
    activateTutorial: () => api._editorTutorialSession.activate(),
    ensureControllers: lifecycle.ensure,
    // Being `async`, this returns a promise even when there is no screen, in which case it
    // completes with `undefined`.
    openScreen: async (...request) => api._editorLevelFlows.screen?.open(...request),
    hasWorldsLifecycle: () => Boolean(api._editorWorldsControllers.lifecycle),
    releaseStyles: () => api._editorStyles.release(),
    closeScreen: closeNow,
  });

  const exitPorts = createEditorExitRuntimePorts(api, {
    ...parts,
    closeNow,
    invalidateEntry: entry.invalidate,
  });
  const exit: EditorExitRuntime = createEditorExitRuntime(exitPorts.runtime);

  return {
    openLevelEditor: entry.open,
    _editorLevelEntry: entry,
    _closeEditorNow: exit.closeNow,
    _editorResolveUnsavedBefore: exit.resolveUnsavedBefore,
    closeEditorExitDialog: exit.closeDialog,
    handleEditorExitDialogBack: exit.handleBack,
    handleEditorExitDialogKeydown: exit.handleKeydown,
    handleEditorDeleteDialogKeydown: exit.handleDeleteKeydown,
    _editorExitDialogDeps: exitPorts.dialog,
    // Looked up on the `api` at the call, as are the launchers and flows above, so composing does
    // not depend on the worlds screen being ready.
    closeWorldsScreen: () => api._worldsScreenLauncher.close(),
    _editorPlayLevel: playLevel,
    _returnToEditor: () => api._editorLevelFlows.playReturn?.returnToEditor(),
    _editorPanelViewSession: panelView,
    _editorPanelDrag: panelDrag,
    _releaseEditorInteractionListeners: lifecycle.releaseInteractions,
    _releaseEditorPanelView: panelView.release,
    _releaseMissionWizard: panelView.releaseWizard,
  };
}
