/*
 * Turns key events and controller polls into focus moves, slider steps, clicks and closing for one
 * dialog. Keyboard and controller share `moveFocus`, which reads the controls and the focused
 * element from the page on each call, so the rows may be redrawn in between. Only the controller
 * path keeps state: the buttons of the last poll, the last direction and the time of the next
 * repeat. `takeGamepad` therefore has to be called again and again, with `now` in milliseconds on
 * one clock.
 */
import { gamepadPrimaryAxis, PAD_BUTTON, pressedButtons } from '../../runtime/gamepad-layout';

export interface AudioBrowserKeysDeps {
  document: Document;
  dialog: HTMLElement;
  close(): void;
}

/** Moves through the dialog's controls, one after the other, by keyboard and controller. */
export interface AudioBrowserKeys {
  takeKey(event: KeyboardEvent): void;
  takeGamepad(pad: Gamepad, now: number): void;
}

/**
 * A held direction moves at once, again after 260 ms, and from then on at most every 150 ms.
 */
const FIRST_REPEAT_MS = 260;
const REPEAT_MS = 150;
const STICK_THRESHOLD = 0.5;
const SLIDER_STEP = 5;

const ARROW_STEPS: ReadonlyMap<string, number> = new Map([
  ['ArrowDown', 1],
  ['ArrowUp', -1],
]);
const SIDE_STEPS: ReadonlyMap<string, number> = new Map([
  ['ArrowRight', 1],
  ['ArrowLeft', -1],
]);

const stickDirection = (value = 0): -1 | 0 | 1 =>
  value > STICK_THRESHOLD ? 1 : value < -STICK_THRESHOLD ? -1 : 0;
const isPressed = (pad: Gamepad | null, index: number): boolean => pad?.buttons[index]?.pressed ?? false;

const isSlider = (element: Element | null): element is HTMLInputElement =>
  element?.matches('input[type="range"]') ?? false;

export function createAudioBrowserKeys({ document, dialog, close }: AudioBrowserKeysDeps): AudioBrowserKeys {
  let held: boolean[] = [];
  let lastDirection = '';
  let nextRepeat = 0;

  const controls = () => [...dialog.querySelectorAll<HTMLElement>('button, input')];

  function focus(control: HTMLElement | undefined): void {
    control?.focus({ preventScroll: true });
    control?.scrollIntoView({ block: 'nearest' });
  }

  // Stops at both ends. With the focus on none of the controls `indexOf` gives -1, so a step of 1
  // lands on the first control, and a step of -1 is clamped to it as well.
  function moveFocus(step: number): void {
    const all = controls();
    const next = all.indexOf(document.activeElement as HTMLElement) + step;
    focus(all[Math.max(0, Math.min(all.length - 1, next))]);
  }

  /** From the last control to the first and back; elsewhere Tab goes its own way. */
  function wrapFocus(event: KeyboardEvent): void {
    const all = controls();
    const [from, to] = event.shiftKey ? [all[0], all.at(-1)] : [all.at(-1), all[0]];
    if (event.target !== from) return;
    event.preventDefault();
    focus(to);
  }

  // The side arrows step only between tabs; in the search field and on the slider they keep their
  // native use.
  function stepOf(key: string, target: HTMLElement): number | undefined {
    const isTab = target.classList.contains('audio-debug-tab');
    return ARROW_STEPS.get(key) ?? (isTab ? SIDE_STEPS.get(key) : undefined);
  }

  function moveSlider(slider: HTMLInputElement, direction: number): void {
    slider.valueAsNumber = Math.max(0, Math.min(100, slider.valueAsNumber + direction * SLIDER_STEP));
    // A value set by script fires no event, so the volume listener has to be told by hand.
    slider.dispatchEvent(new Event('input', { bubbles: true }));
  }

  function takeDirection(pad: Gamepad, now: number): void {
    const { dx, dy } = gamepadPrimaryAxis(pad, stickDirection, isPressed);
    const direction = dx || dy ? `${dx} ${dy}` : '';
    const isNew = direction !== lastDirection;
    // Letting go is stored as well, as an empty string; that is what makes the next push in the
    // same direction count as new.
    lastDirection = direction;
    if (!direction || (!isNew && now < nextRepeat)) return;
    nextRepeat = now + (isNew ? FIRST_REPEAT_MS : REPEAT_MS);
    const focused = document.activeElement;
    if (dx && isSlider(focused)) moveSlider(focused, dx);
    else moveFocus(dy || dx);
  }

  return {
    takeKey(event) {
      const target = event.target as HTMLElement;
      if (!dialog.contains(target)) return;
      // Also done for keys that nothing here handles, so listeners further on don't act on them;
      // typing still works, because the default action stays.
      event.stopImmediatePropagation();
      if (event.key === 'Escape') {
        event.preventDefault();
        close();
      } else if (event.key === 'Tab') wrapFocus(event);
      else {
        const step = stepOf(event.key, target);
        if (step === undefined) return;
        event.preventDefault();
        moveFocus(step);
      }
    },
    takeGamepad(pad, now) {
      const pressed = pressedButtons(pad);
      const isNew = (button: number): boolean => Boolean(pressed[button] && !held[button]);
      const isClosing = isNew(PAD_BUTTON.b) || isNew(PAD_BUTTON.start);
      const isChosen = isNew(PAD_BUTTON.a);
      held = pressed;
      if (isClosing) close();
      else if (isChosen && document.activeElement?.matches('button')) {
        (document.activeElement as HTMLElement).click();
      }
      // Closing takes the dialog out of the page, and the same poll must not then move the focus.
      if (dialog.isConnected) takeDirection(pad, now);
    },
  };
}
