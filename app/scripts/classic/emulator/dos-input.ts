import type { CommandInterface } from 'emulators';
import { dosKeyCode } from './dos-key-codes';
import { createClassicGamepadInput, pollGamepad } from './gamepad-input';

type KeySource = 'keyboard' | 'gamepad';

/** Keyboard, mouse and controller, as the DOS machine's own. */
export interface DosInput {
  /** A key is down in DOS for as long as any source holds it. */
  key(code: string, pressed: boolean, source?: KeySource): void;
  /** Pausing lets go of every key and of the mouse. */
  setPaused(value: boolean): void;
  close(): void;
}

/** These lead back to the menu, which is the host's business. */
const isHostKey = ({ code, altKey }: KeyboardEvent) =>
  code === 'Escape' || code === 'Backspace' || (altKey && code === 'ArrowLeft');

export function createDosInput(
  window: Window,
  canvas: HTMLCanvasElement,
  instance: Pick<CommandInterface, 'sendKeyEvent' | 'sendMouseMotion' | 'sendMouseButton'>,
  sound: { resume(): void },
): DosInput {
  const { document, navigator } = window;
  const life = new AbortController();
  const { signal } = life;
  const holders = new Map<number, Set<KeySource>>();
  const heldButtons = new Set<number>();
  /** The mouse, or each finger that is down. */
  const pressing = new Set<number>();
  let paused = false;

  function key(code: string, pressed: boolean, source: KeySource = 'keyboard'): void {
    const number = dosKeyCode(code);
    if (number === null || (paused && pressed)) return;
    const wasDown = holders.has(number);
    const sources = holders.get(number) ?? new Set();
    if (pressed) sources.add(source);
    else sources.delete(source);
    if (sources.size > 0) holders.set(number, sources);
    else holders.delete(number);
    if (holders.has(number) === wasDown) return;
    sound.resume();
    instance.sendKeyEvent(number, pressed);
  }

  const gamepad = createClassicGamepadInput({
    navigator,
    sendKey: (code, pressed) => key(code, pressed, 'gamepad'),
    isActive: () => !paused && !document.hidden && document.hasFocus(),
    onBack() {},
  });

  function releaseMouse(): void {
    for (const button of heldButtons) instance.sendMouseButton(button, false);
    heldButtons.clear();
    pressing.clear();
  }

  function releaseAll(): void {
    gamepad.release();
    for (const number of holders.keys()) instance.sendKeyEvent(number, false);
    holders.clear();
    releaseMouse();
  }

  function onKey(event: KeyboardEvent): void {
    const pressed = event.type === 'keydown';
    if (isHostKey(event) || dosKeyCode(event.code) === null) {
      // The left arrow may have gone down before Alt did, and would stay down for ever.
      if (!pressed) key(event.code, false);
      return;
    }
    event.preventDefault();
    if (!(pressed && event.repeat)) key(event.code, pressed);
  }

  function sendPosition({ clientX, clientY }: PointerEvent): void {
    const { left, top, width, height } = canvas.getBoundingClientRect();
    instance.sendMouseMotion((clientX - left) / width, (clientY - top) / height);
  }

  function onPointerDown(event: PointerEvent): void {
    sound.resume();
    canvas.focus({ preventScroll: true });
    sendPosition(event);
    pressing.add(event.pointerId);
    // Two friends may each have a finger on the screen, and the second one's is a press of its own.
    if (heldButtons.has(event.button)) instance.sendMouseButton(event.button, false);
    heldButtons.add(event.button);
    instance.sendMouseButton(event.button, true);
  }

  /** Of several buttons, the page tells the first that goes down and the last that goes up. */
  function onPointerEnd({ button, pointerId }: PointerEvent): void {
    heldButtons.add(button);
    pressing.delete(pointerId);
    if (pressing.size === 0) releaseMouse();
  }

  window.addEventListener('keydown', onKey, { signal });
  window.addEventListener('keyup', onKey, { signal });
  for (const type of ['pointerup', 'pointercancel'] as const)
    window.addEventListener(type, onPointerEnd, { signal });
  window.addEventListener('blur', releaseAll, { signal });
  document.addEventListener('visibilitychange', () => document.hidden && releaseAll(), { signal });
  canvas.addEventListener('pointerdown', onPointerDown, { signal });
  canvas.addEventListener('pointerenter', sendPosition, { signal });
  canvas.addEventListener('pointermove', sendPosition, { signal });
  canvas.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  pollGamepad(window, gamepad, signal);

  return {
    key,
    setPaused(value) {
      paused = value;
      if (paused) releaseAll();
    },
    close() {
      life.abort();
      releaseAll();
    },
  };
}
