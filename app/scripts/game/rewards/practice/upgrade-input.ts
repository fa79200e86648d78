/*
 * Translates clicks, wheel turns, pointer moves and keys into calls on the carousel, the selection
 * and the confirm and cancel callbacks. It holds no state of its own: the cursor and the choice
 * live in the selection, the scroll position and drags in the carousel. Listeners go on the
 * elements found at that moment, so the markup must be in the page before they are bound. Keydown
 * is not bound here; the caller has to pass those events in.
 */
import { isControllerKeyEvent } from '../../../runtime/gameplay-keys';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { UpgradeCarousel } from './upgrade-carousel';
import type { UpgradeSelection } from './upgrade-selection';

export interface UpgradeInputDeps extends Pick<RuntimeEnvironment, 'document'> {
  /**
   * Compared with the carousel's suppressClickUntil, so both must use the same clock.
   */
  now(): number;
  carousel: UpgradeCarousel;
  selection: UpgradeSelection;
  isBackActionKey(event: KeyboardEvent): boolean;
  setControlInputMode(mode: 'keyboard'): void;
  confirm(): void;
  cancel(): void;
}

export interface UpgradeInput {
  /** Call it once for every dialog that is made anew. */
  bindView(): void;
  /** While the picker is open, nobody else gets a key. */
  handleKeydown(event: KeyboardEvent): void;
  /** False when the element belongs to no card. */
  toggleFromTarget(element: Element | null): boolean;
}

export function createPracticeUpgradeInput(deps: UpgradeInputDeps): UpgradeInput {
  const { document, carousel, selection } = deps;
  // Looked up at each use, because the dialog can be replaced by a new one with the same ids.
  const find = (id: string) => document.getElementById(`practice-upgrades-${id}`);

  function toggleFromTarget(element: Element | null): boolean {
    const card = element?.closest<HTMLElement>('.xp-card');
    // No card, or a card without the attribute, gives NaN and ends in false.
    const index = Number(card?.dataset.practiceUpgradeIdx ?? Number.NaN);
    if (!Number.isInteger(index)) return false;
    selection.setKeyboardIndex(index, { forceScroll: true });
    selection.toggle(index);
    return true;
  }

  function onClick(event: Event): void {
    // A click that comes before this time is swallowed without a toggle. Later, a click between
    // the cards is left to the page.
    const isEndOfDrag = deps.now() < carousel.suppressClickUntil();
    if (!isEndOfDrag && !toggleFromTarget(event.target as Element)) return;
    event.preventDefault();
    event.stopPropagation();
  }

  // Tab switches between the confirm button and the card under the cursor; Shift+Tab goes to the
  // card from anywhere. The default is prevented, so Tab does not reach the other buttons.
  function moveFocus(event: KeyboardEvent): void {
    const button = find('confirm');
    const isAtButton = document.activeElement === button;
    const card = find('grid')?.querySelector<HTMLElement>('.xp-card.kb-selected');
    (event.shiftKey || isAtButton ? card : button)?.focus({ preventScroll: true });
  }

  // Held arrows keep acting, while Space and Enter ignore repeats: a held key must not flicker a
  // card or confirm by itself.
  const keys: Readonly<Record<string, (event: KeyboardEvent) => void>> = {
    // Not clamped here: at the first card this asks for -1.
    ArrowLeft: () => selection.setKeyboardIndex(selection.keyboardIndex() - 1),
    ArrowRight: () => selection.setKeyboardIndex(selection.keyboardIndex() + 1),
    ArrowUp: () => void selection.setSelected(selection.keyboardIndex(), true),
    ArrowDown: () => void selection.setSelected(selection.keyboardIndex(), false),
    Tab: moveFocus,
    ' ': (event) => void (event.repeat || selection.toggle()),
    Enter: (event) => void (event.repeat || deps.confirm()),
  };

  return {
    toggleFromTarget,
    bindView() {
      const strip = find('grid');
      strip?.addEventListener('scroll', () => carousel.updateArrows());
      // The wheel handler prevents the default, which a passive listener could not do.
      strip?.addEventListener('wheel', carousel.wheel, { passive: false });
      strip?.addEventListener('pointerdown', carousel.startDrag);
      strip?.addEventListener('pointermove', carousel.moveDrag);
      strip?.addEventListener('pointerup', carousel.endDrag);
      strip?.addEventListener('pointercancel', carousel.endDrag);
      strip?.addEventListener('click', onClick);
      find('left')?.addEventListener('click', () => carousel.scrollPage(-1));
      find('right')?.addEventListener('click', () => carousel.scrollPage(1));
      find('confirm')?.addEventListener('click', () => deps.confirm());
      find('close')?.addEventListener('click', (event) => {
        event.preventDefault();
        event.stopPropagation();
        deps.cancel();
      });
    },
    handleKeydown(event) {
      if (!find('modal')?.classList.contains('active')) return;
      event.preventDefault();
      // Also stops listeners on the same target that were added later, which stopPropagation would
      // not.
      event.stopImmediatePropagation();
      if (!isControllerKeyEvent(event)) deps.setControlInputMode('keyboard');
      // Own entries only, so a key named like an inherited property, such as "constructor", finds
      // no action.
      const act = Object.hasOwn(keys, event.key) ? keys[event.key] : undefined;
      if (act) act(event);
      else if (deps.isBackActionKey(event)) deps.cancel();
    },
  };
}
