/** Which control of the picker has the focus, and how arrows and Tab move it. */

const HIGHLIGHT = 'is-navigation-focused';
const NAVIGATION_ROW = '.vs-world-navigation';

export interface PickerFocus {
  /** The `data-action` of the focused control. */
  action(): string | undefined;
  clearHighlight(): void;
  /** False when there is no such control, or it is disabled. */
  focusAction(action: string): boolean;
  focusCard(options?: { silent: boolean }): void;
  tab(step: number): void;
  /** Call before the panel is rebuilt; the result gives the focus back. */
  remember(): () => void;
}

export function createPickerFocus(overlay: HTMLElement, playNavigate: () => void): PickerFocus {
  const controls = () => [...overlay.querySelectorAll('button')].filter(({ disabled }) => !disabled);
  const control = (action?: string) => controls().find(({ dataset }) => dataset.action === action);
  const selectedCard = () => overlay.querySelector<HTMLElement>('.is-selected');
  const focused = () => overlay.querySelector<HTMLElement>(':focus');
  const highlighted = () => overlay.querySelector<HTMLElement>(`.${HIGHLIGHT}`);
  const clearHighlight = () => highlighted()?.classList.remove(HIGHLIGHT);

  function moveTo(target: HTMLElement | null | undefined, silent = false): boolean {
    if (!target) return false;
    const moves = target !== focused();
    clearHighlight();
    if (target.closest(NAVIGATION_ROW)) target.classList.add(HIGHLIGHT);
    target.focus({ preventScroll: true });
    if (moves && !silent) playNavigate();
    return true;
  }

  return {
    clearHighlight,
    action: () => focused()?.dataset.action,
    focusAction: (action) => moveTo(control(action)),
    focusCard: (options) => void moveTo(selectedCard(), options?.silent),
    tab(step) {
      const order = controls().filter((button) => button.getAttribute('tabindex') !== '-1');
      const index = order.findIndex((button) => button.matches(':focus'));
      moveTo(order.at((index < 0 ? Math.min(step, 0) : index + step) % order.length));
    },
    remember() {
      const action = focused()?.dataset.action;
      const lit = highlighted()?.dataset.action;
      return () => {
        const target = control(action) ?? selectedCard() ?? control('choose');
        target?.focus({ preventScroll: true });
        if (lit && target?.dataset.action === lit) target.classList.add(HIGHLIGHT);
      };
    },
  };
}
