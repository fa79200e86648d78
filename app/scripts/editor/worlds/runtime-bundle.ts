/*
 * Wires the launcher of the worlds screen to the editor's ports. The launcher gets the module
 * loader and `mountVisit`, which creates the visit's controllers from the loaded module.
 * Controllers are stored on objects of `api`, where the port builders look them up later, so ports
 * may refer to a controller that is mounted after them.
 */
import type { EditorWorldsPorts } from './composition-ports';
import type { WorldsScreenPorts } from './controller-session';
import { createWorldsScreenLauncher, type WorldsScreenLauncher } from './launcher';
import { loadWorldScreenModules, type WorldScreenModules } from './modules';
import { createEditorWorldsReturnFrame } from './return-frame';
import {
  createEditorWorldListRuntimePorts,
  createEditorWorldsLifecyclePorts,
  createEditorWorldsScreenRuntimePorts,
} from './runtime-ports';

/** The launcher, wired. Port bags are built at each open, when all of the editor exists. */
export function createEditorWorldsRuntimeBundle(
  api: EditorWorldsPorts,
  renderWorldCards: WorldsScreenPorts['renderWorldCards'],
): { launcher: WorldsScreenLauncher } {
  const { document, _editorWorldsControllers: visit } = api;
  const returnFrame = createEditorWorldsReturnFrame({
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    // Read when the frame runs, as the carousel may become ready after the wiring.
    isCarouselReady: () => Boolean(api.window._startCarouselReady),
    rebuildCarousel: () => api.StartCarousel.rebuild(),
  });

  function mountVisit(modules: WorldScreenModules): void {
    const extras = api._editorExtraControllers;
    // Built once per mount, so the cards and the order save get ports from the same bag.
    const list = createEditorWorldListRuntimePorts(api);
    // An exit dialog that already exists is kept. `releaseVisitSessions` clears it, so the next
    // mount after that makes a new one.
    extras.exitDialog ??= modules.exitDialogModule.createEditorExitDialogController(
      api._editorExitDialogDeps,
    );
    visit.mountViews(modules);
    api._worldModalMedia.mount(modules);
    visit.mountSavePublication(modules, {
      save: api._worldModalSaveDeps,
      publication: api._editorWorldPublicationDeps,
    });
    visit.mountCards(modules, list);
    visit.mountDialogMode(modules, api._worldModalModeDeps);
    visit.mountDialogs(modules, {
      orderSave: list.orderSave,
      deleteDialog: api._editorDeleteDialogDeps,
      publishDialog: api._editorPublishDialogDeps,
      gamepadModal: api._editorGamepadModalDeps,
    });
    // Kept in the same way, but cleared by the lifecycle's `stopPendingWork` port.
    extras.gamepadPanelNavigation ??= modules.gamepad.createEditorGamepadPanelNavigation(
      api._editorGamepadPanelDeps,
    );
    visit.mountScreen(modules, {
      screen: createEditorWorldsScreenRuntimePorts(api, renderWorldCards),
      lifecycle: createEditorWorldsLifecyclePorts(api, returnFrame),
      modalScreen: api._worldModalScreenDeps,
    });
  }

  const launcher = createWorldsScreenLauncher({
    document,
    visit,
    styles: api._editorStyles,
    loadModules: loadWorldScreenModules,
    mountVisit,
    // Resets what outlives the mounted views: the mission mode, the dialog's media and the exit
    // dialog.
    releaseVisitSessions() {
      api._editorMissionModes.reset();
      api._worldModalMedia.release();
      api._editorExtraControllers.clear('exitDialog');
    },
    cancelCommunityOpen: () => api._communitySlot.cancelPending(),
    cancelReturnFrame: returnFrame.cancel,
    // Looked up at the call rather than handed over now, since the bundle may be built before the
    // port is filled.
    closeTermsDialog: () => api.closeEditorTermsDialog(),
  });
  return { launcher };
}
