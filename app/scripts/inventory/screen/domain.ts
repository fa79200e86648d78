/*
 * Wires the parts of the inventory screen together and returns them as one object. All of them
 * share a single `actions` object, which starts empty and is filled and emptied in place. A tab
 * change runs from the mode session through the callbacks given here to navigation and controller,
 * so the parts need not know each other directly.
 */
import { createInventoryController, type InventoryController } from './controller';
import { createInventoryModeSession, type InventoryModeSession } from './mode-session';
import { createInventoryNavigation, type InventoryNavigation } from './navigation';
import { createInventorySelectionIndicator, type InventorySelectionIndicator } from './selection-indicator';
import type { InventoryRuntimePorts, InventoryScreenActions } from './types';

/** The INVENTORY screen while it is open. */
export interface InventoryRuntimeDomain {
  actions: InventoryScreenActions;
  modeSession: InventoryModeSession;
  selectionIndicator: InventorySelectionIndicator;
  navigation: InventoryNavigation;
  controller: InventoryController;
  setMode: InventoryModeSession['setMode'];
}

export function createInventoryRuntimeDomain(ports: InventoryRuntimePorts): InventoryRuntimeDomain {
  const { document, playAdvance } = ports;
  const actions: InventoryScreenActions = {};

  const modeSession = createInventoryModeSession({
    document,
    playAdvance,
    // Optional because `actions` has no entries before a catalogue is built and after it is
    // released.
    beforeChange: () => actions._exitInventoryVariantNav?.({ focus: false, sound: false }),
    // `modeNavActive` stays as it is, so a player walking along the tabs can go on after the
    // change.
    resetNavigation() {
      navigation.selectedIdx = 0;
      navigation.activeCardId = null;
      navigation.variantNavActive = false;
    },
    // `controller` and `navigation` are declared further down; that works because these callbacks
    // run only once a mode is set, after this function has finished.
    render: () => controller.initInventoryScreen(),
    syncNavigation: () => navigation.syncModeNavVisual({ focus: true }),
  });
  const selectionIndicator = createInventorySelectionIndicator(ports);
  const navigation = createInventoryNavigation({
    document,
    window: ports.window,
    gamepad: ports.gamepad,
    playAdvance,
    actions,
    // A function, not a value, since the mode changes while navigation lives on.
    getMode: () => modeSession.mode,
    setMode: modeSession.setMode,
    positionIndicator: (tile) => selectionIndicator.position(tile),
  });
  const controller = createInventoryController({
    ports,
    actions,
    modeSession,
    navigation,
    selectionIndicator,
  });

  return { actions, modeSession, selectionIndicator, navigation, controller, setMode: modeSession.setMode };
}
