/**
 * Ties the types of a visit's controllers to one module that is imported on demand. This type is
 * erased when the code is compiled, so the module itself is fetched when the loader below is
 * called. The mapped types at the end take the return type and the first parameter of each
 * factory, so a changed signature reaches whoever mounts or wires that controller.
 */
export type WorldScreenModules = typeof import('./visit-modules');

export const loadWorldScreenModules = (): Promise<WorldScreenModules> => import('./visit-modules');

/** The factory of each controller that a visit makes. */
interface Factories {
  cardDrag: WorldScreenModules['worldCardDrag']['createWorldCardDragController'];
  navigation: WorldScreenModules['worldsNavigation']['createEditorWorldsNavigation'];
  modalSave: WorldScreenModules['modalSave']['createWorldModalSaveController'];
  publication: WorldScreenModules['worldPublication']['createEditorWorldPublicationController'];
  modalMode: WorldScreenModules['modalMode']['createWorldModalModeView'];
  orderSave: WorldScreenModules['worldOrder']['createWorldOrderSave'];
  deleteDialog: WorldScreenModules['deleteDialogModule']['createEditorDeleteDialogController'];
  publishDialog: WorldScreenModules['publishDialogModule']['createEditorPublishDialogController'];
  gamepadModal: WorldScreenModules['gamepadModalModule']['createEditorGamepadModalNavigation'];
  screen: WorldScreenModules['worlds']['createEditorWorldsScreenController'];
  lifecycle: WorldScreenModules['lifecycle']['createEditorWorldsLifecycleController'];
  modalScreen: WorldScreenModules['modal']['createWorldModalScreenController'];
  exitDialog: WorldScreenModules['exitDialogModule']['createEditorExitDialogController'];
  gamepadPanelNavigation: WorldScreenModules['gamepad']['createEditorGamepadPanelNavigation'];
}

/**
 * For example, `orderSave` here is whatever `createWorldOrderSave` returns.
 */
export type VisitControllers = { [Name in keyof Factories]: ReturnType<Factories[Name]> };
/**
 * Just the first parameter counts, so a factory has to take its dependencies as one object there.
 */
export type VisitDeps = { [Name in keyof Factories]: Parameters<Factories[Name]>[0] };
