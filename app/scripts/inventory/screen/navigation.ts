/*
 * Turns keys and controller input into moves of the inventory selection. Input goes to one of
 * three places: the tiles, the variants of a card, or the tab bar, as `variantNavActive` and
 * `modeNavActive` say. Keys pass through `act` and the controller through `handleGamepad`, and
 * directions from both meet in `move`. Tiles are looked up on the page for each move, so a rebuilt
 * catalogue needs no registration. Selecting a tile does not move the browser focus, which is why
 * the two can lie on different tiles.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { isStartScreenShown } from '../../runtime/start-screen';
import { scrollTargetOf, type TilePlace, tileAcross, tileBeside } from './tile-moves';
import {
  INVENTORY_MODES,
  type InventoryMode,
  type InventoryScreenActions,
  type MenuGamepad,
  type VariantNavOptions,
} from './types';

export interface InventoryNavigationDeps extends Pick<RuntimeEnvironment, 'document' | 'window'> {
  actions: InventoryScreenActions;
  getMode(): InventoryMode;
  setMode(mode: InventoryMode, options: { sound: boolean }): unknown;
  playAdvance(): void;
  positionIndicator(tile: HTMLElement): void;
  gamepad: MenuGamepad;
}

export interface InventorySelection {
  /** Among the tiles that show. */
  selectedIdx: number;
  /** The tile whose details show. */
  activeCardId: string | null;
  /** The arrow keys choose among a card's rarities. */
  variantNavActive: boolean;
  selectedVariantIdx: number;
  /** The arrow keys choose among the tabs. */
  modeNavActive: boolean;
}

/** Moves the selection by keyboard and controller, and knows where it is. */
export interface InventoryNavigation extends InventorySelection {
  mount(): void;
  release(): void;
  handleKeydown(event: KeyboardEvent): void;
  /** Once per frame. True while the screen is open: nobody else gets the controller then. */
  handleGamepad(pad: Gamepad, now: number): boolean;
  /** The tiles that show, in page order. */
  cards(): HTMLElement[];
  setSelected(index: number, options?: { scroll?: boolean }): void;
  syncSelectionFromCard(tile: HTMLElement, options?: { scroll?: boolean }): void;
  moveSelection(dx: number, dy: number): void;
  syncModeNavVisual(options?: { focus?: boolean }): void;
  enterModeNav(options?: { sound?: boolean }): boolean;
  exitModeNav(options?: VariantNavOptions): boolean;
  moveModeNav(direction: number): void;
}

/**
 * A direction held from time 0 moves at 0, 260, 420 and 580 ms, give or take a frame.
 */
const FIRST_REPEAT_MS = 260;
const REPEAT_MS = 160;

/**
 * Button indexes of the browser's standard gamepad layout.
 */
const BUTTON = { leftShoulder: 4, rightShoulder: 5, rightTrigger: 7, up: 12, down: 13, left: 14, right: 15 };

const ARROWS: Readonly<Record<string, readonly [dx: number, dy: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

/**
 * Matches a tile while the content lacks the class that `showFocus` sets, so a focus there is one
 * the player is not shown.
 */
const UNSEEN_FOCUS = '#inventory-content:not(.inventory-tab-focus) [data-inventory-id]';

const startSelection = (): InventorySelection => ({
  selectedIdx: 0,
  activeCardId: null,
  variantNavActive: false,
  selectedVariantIdx: 0,
  modeNavActive: false,
});

/**
 * Anything that is not a number counts as 0, and fractions are cut: 2.7 gives 2, and 9 among 5
 * tiles gives 4. An empty list gives -1, so callers must cope with finding no tile there.
 */
const clampIndex = (index: number, length: number): number =>
  Math.min(Math.max(Math.trunc(Number(index)) || 0, 0), length - 1);

/**
 * Centres in window coordinates, valid until the next scroll or layout change; they are measured
 * anew for each move.
 */
function placeOf(tile: HTMLElement): TilePlace {
  const { left, top, width, height } = tile.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2, height, section: tile.parentElement };
}

export function createInventoryNavigation(deps: InventoryNavigationDeps): InventoryNavigation {
  const { document, window, actions, gamepad } = deps;
  let removeListener: (() => void) | null = null;

  const isOpen = (): boolean =>
    isStartScreenShown(document) &&
    Boolean(document.getElementById('start-screen')?.classList.contains('inventory-open'));

  const hasVariants = (): boolean => deps.getMode() !== 'blocks';

  function cards(): HTMLElement[] {
    // Filtered tiles stay in the page with `display: none`, so an index counts visible tiles and
    // can mean another tile once the filter changes.
    const tiles = document.querySelectorAll<HTMLElement>('#inventory-content [data-inventory-id]');
    return [...tiles].filter((tile) => window.getComputedStyle(tile).display !== 'none');
  }

  function scrollTo(tiles: readonly HTMLElement[], index: number): void {
    const list = document.querySelector('.inv-list');
    const target = scrollTargetOf(tiles.map(placeOf), index);
    if (target === 'nearest') tiles[index]?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
    else list?.scrollTo({ top: target === 'top' ? 0 : list.scrollHeight, behavior: 'smooth' });
  }

  function select(tiles: readonly HTMLElement[], index: number, scroll: boolean): void {
    const selected = clampIndex(index, tiles.length);
    const tile = tiles[selected];
    if (!tile) return;
    // Stored before the card is activated and the indicator placed, so whatever they read is
    // already the new index.
    navigation.selectedIdx = selected;
    actions._activateInventoryCard?.(tile.dataset.inventoryId ?? '');
    deps.positionIndicator(tile);
    if (scroll) scrollTo(tiles, selected);
  }

  /** To the neighbouring tab; at the ends nothing happens. */
  function stepMode(direction: number): void {
    const current = Math.max(0, INVENTORY_MODES.indexOf(deps.getMode()));
    // `Math.sign` makes it one tab however large the step. At the first tab, -1 is clamped back to
    // 0, the mode comes out the same, and `setMode` is not called.
    const next = INVENTORY_MODES[clampIndex(current + Math.sign(direction), INVENTORY_MODES.length)]!;
    if (next !== deps.getMode()) deps.setMode(next, { sound: true });
  }

  function toggleVariantNav(): void {
    // The flag is read here but not written: entering and leaving belong to the actions, and
    // without them nothing happens.
    if (navigation.variantNavActive) actions._exitInventoryVariantNav?.();
    else actions._enterInventoryVariantNav?.();
  }

  /** Both the arrow keys and the controller's directions end here. */
  function move(dx: number, dy: number): void {
    if (navigation.modeNavActive) {
      // Down leads from the tabs back to the tiles, and wins a diagonal: (1, 1) leaves, (1, 0)
      // goes to the next tab, and (0, -1) does nothing.
      if (dy > 0 && Math.abs(dy) >= Math.abs(dx)) navigation.exitModeNav();
      else if (dx !== 0) navigation.moveModeNav(dx);
    } else if (navigation.variantNavActive) {
      // Sideways leaves the variants without also moving to the next tile; that takes a second
      // press.
      if (dx !== 0) actions._exitInventoryVariantNav?.();
      else actions._moveInventoryVariantSelection?.(dy);
    } else {
      // A diagonal from the controller counts as sideways, so (1, 1) becomes (1, 0).
      navigation.moveSelection(dx, dx === 0 ? dy : 0);
    }
  }

  /** The focus is worth showing only where the Tab key leads it past the selection. */
  function showFocus(visible: boolean): void {
    document.getElementById('inventory-content')?.classList.toggle('inventory-tab-focus', visible);
  }

  /** True when the key was for this screen. */
  function act(key: string): boolean {
    const arrow = ARROWS[key];
    if (arrow) {
      showFocus(false);
      move(...arrow);
      return true;
    }
    if (key === 'Tab') {
      // Tab closes the tab bar first, then switches the variants on or off. In the blocks tab,
      // which has none, false lets the browser move the focus as usual.
      if (navigation.modeNavActive) navigation.exitModeNav();
      else if (hasVariants()) toggleVariantNav();
      else {
        showFocus(true);
        return false;
      }
      return true;
    }
    // The selection has left the focus behind, unseen: a press there would call it back.
    if (key === 'Enter' || key === ' ') return document.activeElement?.matches(UNSEEN_FOCUS) ?? false;
    // Q and E are ignored while the tabs or variants are being navigated; the key then goes on to
    // other listeners. At the outermost tab it is still consumed.
    const step = { q: -1, e: 1 }[key.toLowerCase()];
    if (!step || navigation.modeNavActive || navigation.variantNavActive) return false;
    stepMode(step);
    return true;
  }

  function direction(pad: Gamepad, less: number, more: number, axis: number): number {
    // Buttons go before the stick. Two opposite buttons cancel out to 0, and then the stick
    // decides.
    const pressed = Number(gamepad.buttonPressed(pad, more)) - Number(gamepad.buttonPressed(pad, less));
    return pressed || gamepad.axisDir(pad.axes[axis] ?? 0);
  }

  const navigation: InventoryNavigation = {
    ...startSelection(),

    mount() {
      // Mounting again first drops the earlier listener. Adding and removing need the same capture
      // flag, or the removal would miss it.
      removeListener?.();
      // Ahead of the menu's own keys.
      document.addEventListener('keydown', navigation.handleKeydown, true);
      removeListener = () => document.removeEventListener('keydown', navigation.handleKeydown, true);
    },
    release() {
      removeListener?.();
      removeListener = null;
      // Reset in place, since other parts hold this very object. The class on the page follows
      // from the flag, so it is synced afterwards.
      Object.assign(navigation, startSelection());
      navigation.syncModeNavVisual();
    },

    handleKeydown(event) {
      // `act` has to stay last, because it already carries out the key. Shift is not excluded, so
      // Shift+Tab counts as Tab here.
      if (!isOpen() || event.altKey || event.ctrlKey || event.metaKey || !act(event.key)) return;
      event.preventDefault();
      // Also keeps the key from listeners added later to the document itself, which
      // `stopPropagation` would not.
      event.stopImmediatePropagation();
    },

    handleGamepad(pad, now) {
      if (!document.getElementById('start-screen')?.classList.contains('inventory-open')) return false;
      if (hasVariants() && !navigation.modeNavActive && gamepad.buttonEdge(pad, BUTTON.rightTrigger)) {
        toggleVariantNav();
        return true;
      }
      const back = gamepad.buttonEdge(pad, BUTTON.leftShoulder);
      const forward = gamepad.buttonEdge(pad, BUTTON.rightShoulder);
      // Unlike Q and E, the shoulder buttons change the tab during variant or tab navigation too.
      // If both are pressed in one frame, back wins.
      if (back || forward) {
        stepMode(back ? -1 : 1);
        return true;
      }

      const dx = direction(pad, BUTTON.left, BUTTON.right, 0);
      const dy = direction(pad, BUTTON.up, BUTTON.down, 1);
      if (dx === 0 && dy === 0) {
        // Letting go clears the key, so pressing the same direction again moves at once instead of
        // waiting for the repeat.
        gamepad.setRepeat('', 0);
        return true;
      }
      const key = `${dx},${dy}`;
      const repeat = gamepad.getRepeat();
      // A changed direction counts as a new press: going from "1,0" to "0,1" moves immediately and
      // starts the longer delay again.
      const isFirst = repeat.key !== key;
      if (isFirst || now >= repeat.at) {
        move(dx, dy);
        gamepad.setRepeat(key, now + (isFirst ? FIRST_REPEAT_MS : REPEAT_MS));
      }
      return true;
    },

    cards,
    setSelected: (index, { scroll = true } = {}) => select(cards(), index, scroll),
    syncSelectionFromCard(tile, { scroll = false } = {}) {
      const tiles = cards();
      const index = tiles.indexOf(tile);
      // A tile that is hidden or no longer on the page is not found, and the selection stays where
      // it was.
      if (index >= 0) select(tiles, index, scroll);
    },
    moveSelection(dx, dy) {
      const tiles = cards();
      if (navigation.variantNavActive || navigation.modeNavActive || tiles.length === 0) return;
      const places = tiles.map(placeOf);
      const current = clampIndex(navigation.selectedIdx, tiles.length);
      const next = dx !== 0 ? tileBeside(places, current, dx) : tileAcross(places, current, dy);
      // A negative `next` means there is no tile that way. Above the tiles lie the tabs; below,
      // the current tile is selected again so that the list can still scroll; sideways nothing
      // happens.
      if (next >= 0) select(tiles, next, true);
      else if (dx === 0 && dy < 0) navigation.enterModeNav();
      else if (dx === 0 && dy > 0) select(tiles, current, true);
    },

    syncModeNavVisual({ focus = false } = {}) {
      const { modeNavActive } = navigation;
      for (const element of document.querySelectorAll('.inventory-tabs, #inventory-content')) {
        element.classList.toggle('inventory-mode-nav-active', modeNavActive);
      }
      if (!focus || !modeNavActive) return;
      document
        .querySelector<HTMLElement>(`[data-inventory-mode="${deps.getMode()}"]`)
        ?.focus({ preventScroll: true });
    },
    enterModeNav({ sound = true } = {}) {
      if (navigation.modeNavActive) return true;
      // Variants are left before the tabs take over, so the two kinds of navigation do not
      // overlap. It is silent and keeps the focus alone, as both follow here.
      actions._exitInventoryVariantNav?.({ focus: false, sound: false });
      navigation.modeNavActive = true;
      navigation.syncModeNavVisual({ focus: true });
      if (sound) deps.playAdvance();
      return true;
    },
    exitModeNav({ focus = true, sound = true } = {}) {
      if (!navigation.modeNavActive) return false;
      navigation.modeNavActive = false;
      navigation.syncModeNavVisual();
      // The focus returns to the selected tile, not to the one that had it before the tabs.
      if (focus) cards()[navigation.selectedIdx]?.focus({ preventScroll: true });
      if (sound) deps.playAdvance();
      return true;
    },
    moveModeNav(direction) {
      if (!navigation.modeNavActive || direction === 0) return;
      stepMode(direction);
      // At the ends `stepMode` changes nothing, yet the focus still belongs on the current tab.
      navigation.syncModeNavVisual({ focus: true });
    },
  };
  return navigation;
}
