import { createRuntimeDomainSlot, type RuntimeDomainSlot } from '../../runtime/runtime-domain-slot';
import { createInventoryRuntimeDomain, type InventoryRuntimeDomain } from './domain';
import type { InventoryRuntimePorts } from './types';
import type { BindInventoryView } from './view';

export interface InventoryScreenSessionDeps {
  domainPorts: InventoryRuntimePorts;
  /** The community screen may be about to open. */
  cancelPendingCommunityOpen(): void;
  bindControls: BindInventoryView;
}

/** The INVENTORY screen as the rest of the game knows it. Without an open screen most of this does nothing. */
export interface InventoryScreenSession {
  slot: RuntimeDomainSlot<InventoryRuntimeDomain>;
  openInventoryScreen(): void;
  closeInventoryScreen(): void;
  /** Shows the content anew, in another language or with other cards. */
  initInventoryScreen(options?: { preserveSelection?: boolean }): void;
  setInventoryMode(mode: string, options?: { sound?: boolean }): boolean;
  syncSelectionIndicator(options?: { immediate?: boolean }): void;
  bindView(section: HTMLElement): void;
}

export function createInventoryScreenSession(
  deps: InventoryScreenSessionDeps,
): Readonly<InventoryScreenSession> {
  const slot = createRuntimeDomainSlot(() => createInventoryRuntimeDomain(deps.domainPorts));

  function closeInventoryScreen(): void {
    slot.close(({ controller }) => controller.closeInventoryScreen());
  }

  return Object.freeze({
    slot,
    openInventoryScreen() {
      deps.cancelPendingCommunityOpen();
      slot.ensure().controller.openInventoryScreen();
    },
    closeInventoryScreen,
    initInventoryScreen: (options) => slot.current?.controller.initInventoryScreen(options),
    setInventoryMode: (mode, options) => slot.ensure().setMode(mode, options),
    syncSelectionIndicator: (options) => slot.current?.selectionIndicator.sync(options),
    // A section that fades out can still be clicked, and has no screen behind it.
    bindView(section) {
      deps.bindControls(section, {
        close: closeInventoryScreen,
        exitModeNavigation() {
          const navigation = slot.current?.navigation;
          if (!navigation) return;
          navigation.modeNavActive = false;
          navigation.syncModeNavVisual();
        },
        setMode(mode) {
          const domain = slot.current;
          if (!domain) return;
          domain.navigation.exitModeNav({ focus: false, sound: false });
          domain.setMode(mode, { sound: true });
        },
      });
    },
  } satisfies InventoryScreenSession);
}
