/*
 * Keeps a visit's controllers in named slots that are null until mounted. The mount methods build
 * controllers from the loaded modules and the given dependencies, while the three view slots
 * simply refer to modules. Ending a controller and forgetting it are separate steps, and the
 * ending must come first because it reaches the controller through its slot. The holder itself
 * outlives the visit and can be filled again.
 */
import type { WorldScreenModules as Modules, VisitControllers, VisitDeps } from './modules';

/**
 * The two omitted controllers have their slots in the editor's extra controllers. The three added
 * members are whole modules, not controllers made for a visit.
 */
interface Held extends Omit<VisitControllers, 'exitDialog' | 'gamepadPanelNavigation'> {
  worldsView: Modules['worldsView'];
  cardsView: Modules['worldCardsView'];
  dialogsView: Modules['sessionDialogs'];
}

/**
 * Adding a member to Held makes a slot of it, which then also needs an entry in the empty set
 * below.
 */
type Slots = { [Name in keyof Held]: Held[Name] | null };

/** The holder adds the creation of worlds itself. */
export type WorldSavePorts = Omit<VisitDeps['modalSave'], 'createEditorWorld'>;
/** And the catalogue's client. */
export type WorldsScreenPorts = Omit<VisitDeps['screen'], 'createPublicWorldsClient'>;

/** Holds the controllers of one visit. A second mount keeps those of the first. */
export interface EditorWorldsControllerSession extends Slots {
  mountViews(modules: Modules): void;
  mountCards(modules: Modules, deps: Pick<VisitDeps, 'cardDrag' | 'navigation'>): void;
  mountSavePublication(
    modules: Modules,
    deps: { save: WorldSavePorts } & Pick<VisitDeps, 'publication'>,
  ): void;
  mountDialogMode(modules: Modules, deps: VisitDeps['modalMode']): void;
  mountDialogs(
    modules: Modules,
    deps: Pick<VisitDeps, 'orderSave' | 'deleteDialog' | 'publishDialog' | 'gamepadModal'>,
  ): void;
  mountScreen(
    modules: Modules,
    deps: { screen: WorldsScreenPorts } & Pick<VisitDeps, 'lifecycle' | 'modalScreen'>,
  ): void;
  mountSessionDialogs(view: Modules['sessionDialogs']): void;
  mountGamepadModal(module: Modules['gamepadModalModule'], deps: VisitDeps['gamepadModal']): void;
  releaseView(document: Document): void;
  releaseGamepadModal(): void;
  /** Forgets everything, and ends nothing. */
  clear(): void;
  /** Ends a visit whose screen was never made. */
  releaseWithoutLifecycle(): void;
}

/**
 * The satisfies check rejects a missing or misspelt slot. As clear copies this set, a slot listed
 * here is also emptied at the end of a visit.
 */
export const EMPTY_WORLDS_CONTROLLERS = {
  worldsView: null,
  cardsView: null,
  cardDrag: null,
  navigation: null,
  modalSave: null,
  publication: null,
  dialogsView: null,
  modalMode: null,
  orderSave: null,
  deleteDialog: null,
  publishDialog: null,
  gamepadModal: null,
  screen: null,
  lifecycle: null,
  modalScreen: null,
} as const satisfies Slots;

export function createEditorWorldsControllerSession(): EditorWorldsControllerSession {
  // The methods go through held and not through this, so they keep working when passed on
  // detached.
  const held: EditorWorldsControllerSession = {
    ...EMPTY_WORLDS_CONTROLLERS,

    mountViews(modules) {
      // A plain assignment is enough, since no factory runs and there is nothing to end.
      held.worldsView = modules.worldsView;
      held.cardsView = modules.worldCardsView;
    },

    mountCards(modules, deps) {
      // The right side of ??= isn't evaluated when the slot is full: no second controller is made,
      // and the new dependencies are ignored until the slot is emptied.
      held.cardDrag ??= modules.worldCardDrag.createWorldCardDragController(deps.cardDrag);
      held.navigation ??= modules.worldsNavigation.createEditorWorldsNavigation(deps.navigation);
    },

    mountSavePublication(modules, deps) {
      const { createEditorWorld } = modules.worldCreate;
      held.modalSave ??= modules.modalSave.createWorldModalSaveController({
        ...deps.save,
        createEditorWorld,
      });
      held.publication ??= modules.worldPublication.createEditorWorldPublicationController(deps.publication);
    },

    mountDialogMode(modules, deps) {
      // Replaces the view even when the mode controller below is kept.
      held.mountSessionDialogs(modules.sessionDialogs);
      held.modalMode ??= modules.modalMode.createWorldModalModeView(deps);
    },

    mountDialogs(modules, deps) {
      held.orderSave ??= modules.worldOrder.createWorldOrderSave(deps.orderSave);
      held.deleteDialog ??= modules.deleteDialogModule.createEditorDeleteDialogController(deps.deleteDialog);
      held.publishDialog ??= modules.publishDialogModule.createEditorPublishDialogController(
        deps.publishDialog,
      );
      held.mountGamepadModal(modules.gamepadModalModule, deps.gamepadModal);
    },

    mountScreen(modules, deps) {
      const { createPublicWorldsClient } = modules.publicWorlds;
      held.screen ??= modules.worlds.createEditorWorldsScreenController({
        ...deps.screen,
        createPublicWorldsClient,
      });
      // The launcher looks at this slot to choose how to end a visit. If making the screen above
      // throws, the slot is still null and releaseWithoutLifecycle does the work.
      held.lifecycle ??= modules.lifecycle.createEditorWorldsLifecycleController(deps.lifecycle);
      held.modalScreen ??= modules.modal.createWorldModalScreenController(deps.modalScreen);
    },

    mountSessionDialogs(view) {
      held.dialogsView = view;
    },

    mountGamepadModal(module, deps) {
      held.gamepadModal ??= module.createEditorGamepadModalNavigation(deps);
    },

    // Dropping the cards view too means that a late request to draw cards does nothing.
    releaseView(document) {
      held.worldsView?.releaseEditorWorldsView(document);
      held.worldsView = null;
      held.cardsView = null;
    },

    // Emptying the slot after the reset lets the next mount make a new controller, and makes a
    // second release harmless.
    releaseGamepadModal() {
      held.gamepadModal?.reset();
      held.gamepadModal = null;
    },

    clear() {
      // Overwrites the slots alone; the methods on the same object stay.
      Object.assign(held, EMPTY_WORLDS_CONTROLLERS);
    },

    releaseWithoutLifecycle() {
      held.screen?.invalidate();
      held.cardDrag?.destroy();
      held.orderSave?.invalidate();
      // Uses release because close would be refused during a deletion.
      held.deleteDialog?.release();
      held.publishDialog?.release();
      held.releaseGamepadModal();
      held.clear();
    },
  };
  return held;
}
