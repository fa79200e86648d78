import { PAD_BUTTON } from '../../../runtime/gamepad-layout';

/** The input that holds the view open; empty while it is closed. */
export type ItemsViewSource = '' | 'keyboard' | 'gamepad';

export interface ItemsViewDeps {
  document: Document;
  canViewItems(): boolean;
  updateItemsPanel(): void;
  consumeKey(event: KeyboardEvent): void;
  markKeyboardInput(): void;
  markGamepadInput(): void;
  gamepadButtonPressed(pad: Gamepad | null, index: number): boolean;
}

/** The rival's inventory in place of one's own, while F or the left shoulder button is held. */
export interface ItemsView {
  /** True when the view is open afterwards. One input can take over the other's view, but not close it. */
  setItemsView(source: ItemsViewSource, active: boolean): boolean;
  itemsViewSource(): ItemsViewSource;
  /** Held open, and still allowed. */
  itemsViewActive(): boolean;
  /** Closes a view that is no longer allowed; answers as `itemsViewActive`. */
  syncItemsEligibility(): boolean;
  handleItemsKeyDown(event: KeyboardEvent): boolean;
  handleItemsKeyUp(event: KeyboardEvent): boolean;
  handleGamepadItems(pad: Gamepad | null): boolean;
}

const OPEN_CLASS = 'versus-opponent-items-view';

const isItemsKey = ({ key, code }: KeyboardEvent): boolean => key === 'f' || key === 'F' || code === 'KeyF';

/** `close` leaves the item panel alone, for it may be gone by then. */
export function createItemsView(deps: ItemsViewDeps): ItemsView & { close(): void } {
  let heldBy: ItemsViewSource = '';

  function hold(source: ItemsViewSource): void {
    heldBy = source;
    deps.document.body.classList.toggle(OPEN_CLASS, source !== '');
  }

  function setItemsView(source: ItemsViewSource, active: boolean): boolean {
    const requested = active && deps.canViewItems() ? source : '';
    if (active && !requested) return false;
    if (!active && source && heldBy && heldBy !== source) return false;
    if (requested !== heldBy) {
      hold(requested);
      deps.updateItemsPanel();
    }
    return heldBy !== '';
  }

  const itemsViewActive = () => heldBy !== '' && deps.canViewItems();

  return {
    setItemsView,
    itemsViewSource: () => heldBy,
    itemsViewActive,
    syncItemsEligibility() {
      if (heldBy && !deps.canViewItems()) setItemsView(heldBy, false);
      else deps.updateItemsPanel();
      return itemsViewActive();
    },
    handleItemsKeyDown(event) {
      if (!isItemsKey(event) || event.ctrlKey || event.altKey || event.metaKey) return false;
      const opens = heldBy !== 'keyboard';
      if (opens && !setItemsView('keyboard', true)) return false;
      deps.consumeKey(event);
      if (opens) deps.markKeyboardInput();
      return true;
    },
    handleItemsKeyUp(event) {
      if (!isItemsKey(event) || heldBy !== 'keyboard') return false;
      setItemsView('keyboard', false);
      deps.consumeKey(event);
      return true;
    },
    handleGamepadItems(pad) {
      if (deps.gamepadButtonPressed(pad, PAD_BUTTON.l1)) {
        if (heldBy !== 'gamepad' && !setItemsView('gamepad', true)) return false;
        deps.markGamepadInput();
        return true;
      }
      if (heldBy !== 'gamepad') return false;
      setItemsView('gamepad', false);
      return true;
    },
    close: () => hold(''),
  };
}
