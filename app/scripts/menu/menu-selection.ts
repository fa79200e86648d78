import { findNeighbor, gridPlaceOf } from './play-grid';

export interface MenuSelectionDeps {
  document: Document;
  computedStyle(element: Element): CSSStyleDeclaration;
  playMoveSound(): void;
}

/** Which items of the menu can be reached, and which of them is selected. */
export interface MenuSelection {
  /** Those that show, in document order. */
  readonly items: readonly HTMLElement[];
  readonly selected: HTMLElement | undefined;
  /** Reads the items again and selects the one with this action; the same as before unless told otherwise. */
  rebuild(preferredAction?: string): void;
  /** Past either end it goes on at the other. */
  select(index: number): void;
  selectItem(item: HTMLElement): void;
  step(delta: number): void;
  /** In the grid behind PLAY. Does nothing where no item lies in that direction. */
  stepInGrid(dx: number, dy: number): void;
  clear(): void;
}

export function createMenuSelection(deps: MenuSelectionDeps): MenuSelection {
  const { document } = deps;
  let items: HTMLElement[] = [];
  let selectedIndex = 0;
  /** What was to be selected and isn't there yet: the editor's item shows only after the menu. */
  let awaitedAction: string | undefined;
  /** The row of the grid into which the items beside it lead. */
  let playRow = 0;

  const allItems = () => [...document.querySelectorAll<HTMLElement>('#start-menu .sim-item')];

  const isNavigable = (item: HTMLElement): boolean =>
    !item.classList.contains('menu-collapsed') &&
    !item.classList.contains('menu-layer-hidden') &&
    deps.computedStyle(item).display !== 'none';

  function mark(): void {
    const selected = items[selectedIndex];
    const present = allItems();
    for (const item of present) item.classList.remove('selected');
    for (const item of items) item.tabIndex = item === selected ? 0 : -1;
    if (!selected) return;
    selected.classList.add('selected');
    playRow = gridPlaceOf(selected).row ?? playRow;
    const holder = present.find((item) => item.contains(document.activeElement));
    if (holder && holder !== selected) selected.focus({ preventScroll: true });
  }

  function select(index: number): void {
    if (items.length === 0) return;
    const before = selectedIndex;
    awaitedAction = undefined;
    selectedIndex = ((index % items.length) + items.length) % items.length;
    mark();
    if (selectedIndex !== before) deps.playMoveSound();
  }

  return {
    get items() {
      return items;
    },
    get selected() {
      return items[selectedIndex];
    },

    rebuild(preferredAction = awaitedAction ?? items[selectedIndex]?.dataset.action) {
      items = allItems().filter(isNavigable);
      const wanted = items.findIndex(({ dataset }) => dataset.action === preferredAction);
      awaitedAction = wanted < 0 ? preferredAction : undefined;
      selectedIndex = wanted >= 0 ? wanted : Math.max(0, Math.min(selectedIndex, items.length - 1));
      mark();
    },

    select,
    selectItem(item) {
      const index = items.indexOf(item);
      if (index >= 0) select(index);
    },
    step: (delta) => select(selectedIndex + delta),

    stepInGrid(dx, dy) {
      const neighbor = findNeighbor(items.map(gridPlaceOf), selectedIndex, playRow, dx, dy);
      if (neighbor >= 0) select(neighbor);
    },

    clear() {
      items = [];
      selectedIndex = 0;
      awaitedAction = undefined;
    },
  };
}
