/*
 * Opens, fills and closes the inventory screen, sharing the navigation state, the current mode and
 * one `actions` object with its collaborators. Opening mounts the view, starts again at the first
 * tile of the blocks tab, builds the content and leaves the focus to the next frame. Closing lets
 * go of listeners and actions at once but empties the content after the fade. Rebuilding reads the
 * selection, focus and scroll position first, because emptying the area destroys them, and puts
 * them back on request.
 */
import { buildBlockInventory } from './block-catalogue';
import { buildCardInventory } from './card-catalogue';
import type { InventoryModeSession } from './mode-session';
import type { InventoryNavigation } from './navigation';
import type { InventorySelectionIndicator } from './selection-indicator';
import type { InventoryRuntimePorts, InventoryScreenActions } from './types';
import { INVENTORY_FADE_MS, mountInventoryView, releaseInventoryView } from './view';

export interface InventoryControllerDeps {
  ports: InventoryRuntimePorts;
  actions: InventoryScreenActions;
  modeSession: InventoryModeSession;
  navigation: InventoryNavigation;
  selectionIndicator: InventorySelectionIndicator;
}

/** Opens and closes the screen and fills it. */
export interface InventoryController {
  openInventoryScreen(): void;
  closeInventoryScreen(): void;
  /** Builds the content anew. With `preserveSelection` the player finds everything where it was. */
  initInventoryScreen(options?: { preserveSelection?: boolean }): void;
}

const OPEN_MARK = 'inventory-open';
const VARIANT_NAV_MARK = 'inventory-variant-nav-active';

export function createInventoryController(deps: InventoryControllerDeps): InventoryController {
  const { ports, actions, modeSession, navigation, selectionIndicator } = deps;
  const { document, requestFrame, startTimeout, cancelTimeout } = ports;
  /** What the frame that sets the focus belongs to. */
  let opening = 0;
  // The pending emptying of a closed screen; opening has to cancel it, or it could clear content
  // that has just been built.
  let cleanup: ReturnType<typeof startTimeout> | null = null;
  let releaseCatalogue: (() => void) | null = null;

  const menu = (): HTMLElement | null => document.getElementById('start-screen');
  const content = (): HTMLElement | null => document.getElementById('inventory-content');
  const isOpen = (): boolean => Boolean(menu()?.classList.contains(OPEN_MARK));

  function releaseContent(): void {
    releaseCatalogue?.();
    releaseCatalogue = null;
    // The keys are deleted one by one because navigation holds this same object; a new object
    // would leave it calling the old catalogue's actions.
    for (const name of Object.keys(actions) as (keyof InventoryScreenActions)[]) delete actions[name];
  }

  /** Never replaces what stands: whoever wants that empties the content first. */
  function buildInventory(): void {
    const area = content();
    if (!area || area.childElementCount > 0) return;
    // The previous catalogue is released before the next is built. The other way round, this would
    // delete the actions the new one has just been handed.
    releaseContent();
    modeSession.syncTabs();
    const catalogue = { content: area, ports, actions, navigation };
    releaseCatalogue =
      modeSession.mode === 'blocks'
        ? buildBlockInventory(catalogue)
        : buildCardInventory({ ...catalogue, mode: modeSession.mode });
  }

  function initInventoryScreen({ preserveSelection = false }: { preserveSelection?: boolean } = {}): void {
    const area = content();
    if (!area) return;
    // Taken before the area is emptied: afterwards the focused element is gone from the page and
    // the navigation fields are reset.
    const { activeCardId, selectedIdx, selectedVariantIdx, variantNavActive } = navigation;
    const focused = area.contains(document.activeElement) ? document.activeElement : null;
    const isTileFocused = Boolean(focused?.closest('.inventory-card'));
    const isVariantFocused = Boolean(focused?.closest('.inv-variant'));
    const scrollTop = area.querySelector('.inv-list')?.scrollTop ?? 0;

    area.replaceChildren();
    navigation.activeCardId = null;
    navigation.selectedIdx = 0;
    buildInventory();
    if (!preserveSelection || !activeCardId) return;

    const tiles = navigation.cards();
    const known = tiles.findIndex((tile) => tile.dataset.inventoryId === activeCardId);
    // The same tile wins, then the same position, then the first. If the tile at index 4 has
    // disappeared, index 4 is used again while at least five tiles show; with three left it is 0.
    const index = known >= 0 ? known : tiles[selectedIdx] ? selectedIdx : 0;
    const tile = tiles[index];
    if (!tile) return;
    navigation.setSelected(index, { scroll: false });
    // The variant comes after the tile, since `setSelected` activates the card whose variants are
    // meant. `variantNavActive` is written directly, so restoring it runs no enter action.
    if (modeSession.mode !== 'blocks') {
      actions._selectInventoryVariant?.(selectedVariantIdx);
      navigation.variantNavActive = variantNavActive;
      area.classList.toggle(VARIANT_NAV_MARK, variantNavActive);
    }
    // Comes after the selection, which was told not to scroll, so no smooth movement competes with
    // the old position.
    area.querySelector('.inv-list')?.scrollTo({ top: scrollTop, behavior: 'instant' });
    if (isVariantFocused && variantNavActive) {
      area.querySelector<HTMLElement>('.inv-variant[aria-checked="true"]')?.focus({ preventScroll: true });
    } else if (isTileFocused) {
      tile.focus({ preventScroll: true });
    }
  }

  return {
    openInventoryScreen() {
      // Each opening and closing takes a new number, so a frame requested earlier can tell that it
      // is out of date.
      const own = ++opening;
      cancelTimeout(cleanup);
      const { section, fresh } = mountInventoryView(ports);
      // Binding and translating are needed once per mounted section; one that already stood is
      // reused as it is.
      if (fresh) {
        ports.bindInventoryView(section);
        ports.applyI18n();
      }
      navigation.mount();
      selectionIndicator.mount();
      actions._exitInventoryVariantNav?.({ focus: false, sound: false });
      navigation.modeNavActive = false;
      navigation.variantNavActive = false;
      // Written directly rather than through `setMode`, which would render and move the focus as
      // well; the build below marks the tab.
      modeSession.mode = 'blocks';
      navigation.selectedIdx = 0;
      navigation.selectedVariantIdx = 0;
      initInventoryScreen();
      menu()?.classList.add(OPEN_MARK);
      requestFrame(() => {
        if (own !== opening || !isOpen()) return;
        // On a slow machine the player may be elsewhere by now.
        const holdsFocus = navigation.modeNavActive || navigation.variantNavActive;
        if (!holdsFocus) navigation.cards()[0]?.focus({ preventScroll: true });
        selectionIndicator.sync();
      });
    },

    closeInventoryScreen() {
      opening++;
      navigation.release();
      selectionIndicator.release();
      releaseContent();
      menu()?.classList.remove(OPEN_MARK);
      releaseInventoryView(ports);
      // A second close would otherwise lose the handle of the first timer, which could then no
      // longer be cancelled.
      cancelTimeout(cleanup);
      cleanup = startTimeout(() => {
        if (isOpen()) return;
        content()?.replaceChildren();
        navigation.activeCardId = null;
      }, INVENTORY_FADE_MS);
    },

    initInventoryScreen,
  };
}
