import { consumeKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { isStartScreenShown } from '../../runtime/start-screen';

/**
 * Keeps the second press of a double click from whatever the first has opened or uncovered. In a game, only its pause
 * menu needs that: the others mean the piece.
 */
export interface DoublePressGuard {
  bind(): void;
  release(): void;
}

interface Press {
  control: Element;
  inPauseMenu: boolean;
  button: number;
  x: number;
  y: number;
  at: number;
}

/** Whoever presses more slowly means what is there now: a wizard's "Confirm" comes where "Next" was. */
const DOUBLE_PRESS_MS = 300;
const DOUBLE_PRESS_PX = 5;
/** A finger doesn't come back to the same place. */
const DOUBLE_TAP_PX = 24;
const CONTROL = 'button, a, input, select, textarea, label, summary, [role], [tabindex]';

const controlOf = (element: Element): Element => element.closest(CONTROL) ?? element;

/** A list or panel that is drawn anew puts another element in the old one's place. */
const isSuccessor = (old: Element, element: Element): boolean =>
  !old.isConnected &&
  old.id === element.id &&
  old.textContent === element.textContent &&
  JSON.stringify((old as HTMLElement).dataset) === JSON.stringify((element as HTMLElement).dataset);

export function createDoublePressGuard({
  window,
  document,
}: Pick<RuntimeEnvironment, 'window' | 'document'>): DoublePressGuard {
  let first: Press | null = null;
  let isRefused = false;

  function controlAt(x: number, y: number): Element | null {
    const element = document.elementFromPoint(x, y);
    return element && controlOf(element);
  }

  /** Whether it can still be pressed, in its place or where it has moved to. */
  function isWithinReach({ control, x, y }: Press): boolean {
    const present = controlAt(x, y);
    if (present && (present === control || isSuccessor(control, present))) return true;
    const box = control.getBoundingClientRect();
    return controlAt(box.x + box.width / 2, box.y + box.height / 2) === control;
  }

  function press(event: PointerEvent): void {
    const { clientX: x, clientY: y, button, timeStamp: at } = event;
    const reach = event.pointerType === 'mouse' ? DOUBLE_PRESS_PX : DOUBLE_TAP_PX;
    const isSecond =
      first?.button === button &&
      at - first.at < DOUBLE_PRESS_MS &&
      Math.hypot(x - first.x, y - first.y) <= reach;
    const isGuarded = isStartScreenShown(document) || first?.inPauseMenu;
    isRefused = Boolean(isSecond && isGuarded && !isWithinReach(first!));
    if (isRefused) {
      consumeKey(event);
      return;
    }
    const control = controlOf(event.target as Element);
    first = { control, inPauseMenu: control.closest('#pause-overlay') !== null, button, x, y, at };
  }

  /** A key's click has no count. */
  function click(event: MouseEvent): void {
    if (isRefused && event.detail > 0) consumeKey(event);
  }

  return {
    // Ahead of every control. The same listener twice counts once.
    bind() {
      window.addEventListener('pointerdown', press, true);
      for (const type of ['click', 'dblclick'] as const) window.addEventListener(type, click, true);
    },
    release() {
      first = null;
      window.removeEventListener('pointerdown', press, true);
      for (const type of ['click', 'dblclick'] as const) window.removeEventListener(type, click, true);
    },
  };
}
