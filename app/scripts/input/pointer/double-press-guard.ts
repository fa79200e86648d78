import { consumeKey, hasModifier, isConfirmKey } from '../../runtime/dialog-keys';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { isStartScreenShown } from '../../runtime/start-screen';
import { openOverlays } from '../overlay-presence';

/**
 * Keeps the second press of a double click, or of a key that was pressed twice, from whatever the first has opened or
 * uncovered. In a game, only its pause menu needs that: the others mean the piece.
 */
export interface DoublePressGuard {
  bind(): void;
  release(): void;
}

interface Press {
  control: Element;
  /** What else of its kind the page had. */
  others: WeakSet<Element>;
  inPauseMenu: boolean;
  button: number;
  x: number;
  y: number;
  at: number;
}

interface KeyPress {
  key: string;
  /** What was open when it came. */
  scene: string;
  at: number;
}

/** Whoever presses more slowly means what is there now: a wizard's "Confirm" comes where "Next" was. */
export const DOUBLE_PRESS_MS = 300;
const DOUBLE_PRESS_PX = 5;
/** A finger doesn't come back to the same place. */
const DOUBLE_TAP_PX = 24;
/** Pages and questions that a screen of the menu shows in its place, or over itself. */
const WITHIN_SCREENS = '.online-detail, [role="dialog"], [role="alertdialog"]';
const CONTROL = 'button, a, input, select, textarea, label, summary, [role], [tabindex]';

const controlOf = (element: Element): Element => element.closest(CONTROL) ?? element;

const hasSameWords = (old: Element, element: Element): boolean =>
  old.textContent === element.textContent &&
  old.getAttribute('aria-label') === element.getAttribute('aria-label');

/**
 * A list or panel that is drawn anew puts another element in the old one's place. The next row that moves up is none.
 * Where the data name the player whom it acts on, the words may tell what the first press has changed.
 */
const isSuccessor = ({ control: old, others }: Press, element: Element): boolean =>
  !old.isConnected &&
  !others.has(element) &&
  old.id === element.id &&
  JSON.stringify((old as HTMLElement).dataset) === JSON.stringify((element as HTMLElement).dataset) &&
  (old.hasAttribute('data-uid') || hasSameWords(old, element));

export function createDoublePressGuard({
  window,
  document,
}: Pick<RuntimeEnvironment, 'window' | 'document'>): DoublePressGuard {
  let first: Press | null = null;
  let isRefused = false;
  let firstKey: KeyPress | null = null;

  function controlAt(x: number, y: number): Element | null {
    const element = document.elementFromPoint(x, y);
    return element && controlOf(element);
  }

  /** Whether it can still be pressed, in its place or where it has moved to. */
  function isWithinReach(press: Press): boolean {
    const { control, x, y } = press;
    const present = controlAt(x, y);
    if (present && (present === control || isSuccessor(press, present))) return true;
    const box = control.getBoundingClientRect();
    return controlAt(box.x + box.width / 2, box.y + box.height / 2) === control;
  }

  function press(event: PointerEvent): void {
    firstKey = null;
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
    const others = new WeakSet(document.getElementsByTagName(control.tagName));
    first = { control, others, inPauseMenu: control.closest('#pause-overlay') !== null, button, x, y, at };
  }

  /** A key's click has no count. */
  function click(event: MouseEvent): void {
    if (isRefused && event.detail > 0) consumeKey(event);
  }

  const isPauseMenuOpen = (): boolean =>
    document.getElementById('pause-overlay')?.classList.contains('active') ?? false;

  /** The screens and dialogs that are open in the menu, or the pause menu over a game. */
  function sceneNow(): string {
    if (!isStartScreenShown(document)) return isPauseMenuOpen() ? 'pause' : 'game';
    const marks = document.getElementById('start-screen')!.classList;
    const screens = [...marks].filter((mark) => mark.endsWith('-open'));
    const within = [...document.querySelectorAll(WITHIN_SCREENS)].filter(
      (element) => element.getClientRects().length > 0,
    );
    return [...screens, ...openOverlays(document), within.length].join();
  }

  /** Also for a controller's A, which comes as such a key. Whatever else sends keys never presses one too often. */
  function pressKey(event: KeyboardEvent): void {
    if ((!event.isTrusted && !isControllerKeyEvent(event)) || event.repeat) return;
    if (!isConfirmKey(event) || event.isComposing || hasModifier(event)) {
      firstKey = null;
      return;
    }
    const { key, timeStamp: at } = event;
    const scene = sceneNow();
    const isSecond = firstKey?.key === key && at - firstKey.at < DOUBLE_PRESS_MS;
    const isGuarded = scene !== 'game' || firstKey?.scene === 'pause';
    if (isSecond && isGuarded && scene !== firstKey!.scene) consumeKey(event);
    else firstKey = { key, scene, at };
  }

  return {
    // Ahead of every control. The same listener twice counts once.
    bind() {
      window.addEventListener('pointerdown', press, true);
      window.addEventListener('keydown', pressKey, true);
      for (const type of ['click', 'dblclick'] as const) window.addEventListener(type, click, true);
    },
    release() {
      first = null;
      firstKey = null;
      window.removeEventListener('pointerdown', press, true);
      window.removeEventListener('keydown', pressKey, true);
      for (const type of ['click', 'dblclick'] as const) window.removeEventListener(type, click, true);
    },
  };
}
