/*
 * Turns key presses and polled gamepad state into calls on a popup: move, step, activate, close.
 * While the popup is open, keydown and keyup events are consumed and a gamepad poll answers true;
 * while it is closed, they pass untouched. Two values live on between gamepad polls: whether A
 * must first be let go, and which direction is held with the time of its next repeat.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import { type ButtonTest, PAD_BUTTON, type PadDirection } from '../../runtime/gamepad-layout';

const FIRST_REPEAT_MS = 260;
const REPEAT_MS = 165;

const KEY_MOVES = new Map<string, readonly [dx: number, dy: number]>([
  ['arrowleft', [-1, 0]],
  ['a', [-1, 0]],
  ['arrowright', [1, 0]],
  ['d', [1, 0]],
  ['arrowup', [0, -1]],
  ['w', [0, -1]],
  ['arrowdown', [0, 1]],
  ['s', [0, 1]],
]);

export interface PopupInputDeps {
  isBackActionKey(event: KeyboardEvent): boolean;
  buttonEdge: ButtonTest;
  buttonPressed: ButtonTest;
  primaryAxis(pad: Gamepad): PadDirection;
}

interface DrivenPopup {
  isOpen(): boolean;
  close(): void;
  activate(): void;
  move(dx: number, dy: number): void;
  /** To the next or previous control. */
  step(by: number): void;
  selectRemove(): void;
}

/** An open popup takes every key and all of the controller. */
export interface PopupInput {
  handleKeydown(event: KeyboardEvent): void;
  suppressKeyup(event: KeyboardEvent): void;
  /** Answers whether the popup is open. */
  handleGamepad(pad: Gamepad, now: number): boolean;
  /** The A button that is still held from opening the popup activates nothing. */
  setGamepadAwaitRelease(value: boolean): void;
  reset(): void;
}

/**
 * A held Delete acts once, since repeats are refused. Shift is not tested, so Shift+Delete still
 * counts as plain.
 */
const isPlainDelete = ({ key, repeat, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  key === 'Delete' && !(repeat || ctrlKey || metaKey || altKey);

export function createPopupInput(deps: PopupInputDeps, popup: DrivenPopup): PopupInput {
  let awaitRelease = false;
  let held: { direction: string; repeatAt: number } | null = null;

  function followDirection({ dx, dy }: PadDirection, now: number): void {
    if (dx === 0 && dy === 0) {
      held = null;
      return;
    }
    const direction = `${dx},${dy}`;
    const repeatAt = held?.direction === direction ? held.repeatAt : null;
    if (repeatAt !== null && now < repeatAt) return;
    // The first repeat waits longer than the later ones. Held from 0 and polled at 259, 260, 424
    // and 425, a direction moves at 0, 260 and 425. The next time counts from now, so a late poll
    // causes one move and not a burst.
    held = { direction, repeatAt: now + (repeatAt === null ? FIRST_REPEAT_MS : REPEAT_MS) };
    popup.move(dx, dy);
  }

  return {
    handleKeydown(event) {
      if (!popup.isOpen()) return;
      consumeKey(event);
      const move = KEY_MOVES.get(event.key.toLowerCase());
      // Back is tested first, so a key that is both Back and a move closes the popup.
      if (deps.isBackActionKey(event) || event.key === 'BrowserBack') popup.close();
      else if (event.key === 'Tab') popup.step(event.shiftKey ? -1 : 1);
      else if (event.key === 'Enter' || event.key === ' ') popup.activate();
      else if (move) popup.move(...move);
      else if (isPlainDelete(event)) {
        popup.selectRemove();
        popup.activate();
      }
    },

    suppressKeyup(event) {
      if (popup.isOpen()) consumeKey(event);
    },

    handleGamepad(pad, now) {
      if (!popup.isOpen()) return false;
      if (!deps.buttonPressed(pad, PAD_BUTTON.a)) awaitRelease = false;
      if (deps.buttonEdge(pad, PAD_BUTTON.b)) {
        popup.close();
      } else if (!awaitRelease && deps.buttonEdge(pad, PAD_BUTTON.a)) {
        popup.activate();
        // If the popup survives the activation, A must be released before it can activate again.
        awaitRelease = popup.isOpen();
      } else {
        followDirection(deps.primaryAxis(pad), now);
      }
      return true;
    },

    setGamepadAwaitRelease(value) {
      awaitRelease = value;
    },

    reset() {
      awaitRelease = false;
      held = null;
    },
  };
}
