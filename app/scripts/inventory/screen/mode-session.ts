import { INVENTORY_MODES, type InventoryMode } from './types';

export interface InventoryModeSessionDeps {
  document: Document;
  /** The old tab's catalogue still stands. */
  beforeChange(): void;
  resetNavigation(): void;
  render(): void;
  syncNavigation(): void;
  playAdvance(): void;
}

/** Which tab the screen shows. */
export interface InventoryModeSession {
  /** Writing it changes nothing on the page. */
  mode: InventoryMode;
  /** Shows another tab; false for the one that shows already. Unknown tabs mean the first. */
  setMode(value: string, options?: { sound?: boolean }): boolean;
  /** Marks the tab in the tab bar. */
  syncTabs(): void;
}

const toMode = (value: string): InventoryMode => INVENTORY_MODES.find((mode) => mode === value) ?? 'blocks';

export function createInventoryModeSession(deps: InventoryModeSessionDeps): InventoryModeSession {
  const session: InventoryModeSession = {
    mode: 'blocks',
    setMode(value, { sound = false } = {}) {
      const mode = toMode(value);
      if (mode === session.mode) return false;
      deps.beforeChange();
      session.mode = mode;
      deps.resetNavigation();
      session.syncTabs();
      deps.render();
      deps.syncNavigation();
      if (sound) deps.playAdvance();
      return true;
    },
    syncTabs() {
      for (const tab of deps.document.querySelectorAll<HTMLElement>('[data-inventory-mode]')) {
        const isCurrent = tab.dataset.inventoryMode === session.mode;
        tab.setAttribute('aria-selected', String(isCurrent));
        tab.tabIndex = isCurrent ? 0 : -1;
      }
    },
  };
  return session;
}
