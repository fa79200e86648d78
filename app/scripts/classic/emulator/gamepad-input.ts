/*
 * Turns the state of one game controller into presses and releases of keyboard codes. Each frame
 * picks a pad, works out which keys it wants held, and sends only the difference from the frame
 * before. When the pad is missing, changes, or the input is inactive, all keys are let go and
 * nothing counts until the pad has been seen at rest. The animation loop drives this and ends with
 * its abort signal.
 */
import { PAD_AXIS, PAD_BUTTON } from '../../runtime/gamepad-layout';

/** One controller, as held keys. */
export interface ClassicGamepadInput {
  /** Once in every animation frame. */
  update(): void;
  /** Lets go of every key. Nothing counts again until the player has let go, too. */
  release(): void;
}

export interface ClassicGamepadDeps {
  navigator: Pick<Navigator, 'getGamepads'>;
  sendKey(code: string, pressed: boolean): void;
  isActive(): boolean;
  /** Takes the place of the key Escape. */
  onBack?(): void;
  deadZone?: number;
}

function wantedKeys(pad: Gamepad, deadZone: number): string[] {
  const isDown = (button: number) => Boolean(pad.buttons[button]?.pressed);

  // The directional buttons win over the stick, and two opposite ones cancel out to 0. With a dead
  // zone of 0.42, a tilt of -0.5 gives -0.5 and so a left or up arrow, while 0.3 gives 0.
  function direction(back: number, forth: number, axis: number): number {
    if (isDown(back) || isDown(forth)) return Number(isDown(forth)) - Number(isDown(back));
    const tilt = pad.axes[axis] ?? 0;
    return Math.abs(tilt) >= deadZone ? tilt : 0;
  }

  const across = direction(PAD_BUTTON.left, PAD_BUTTON.right, PAD_AXIS.leftX);
  const down = direction(PAD_BUTTON.up, PAD_BUTTON.down, PAD_AXIS.leftY);
  const keys = [];
  if (across) keys.push(across < 0 ? 'ArrowLeft' : 'ArrowRight');
  if (down) keys.push(down < 0 ? 'ArrowUp' : 'ArrowDown');
  if (isDown(PAD_BUTTON.a) || isDown(PAD_BUTTON.start)) keys.push('Enter');
  if (isDown(PAD_BUTTON.b)) keys.push('Escape');
  return keys;
}

export function createClassicGamepadInput({
  navigator,
  sendKey,
  isActive,
  onBack,
  deadZone = 0.42,
}: ClassicGamepadDeps): ClassicGamepadInput {
  let held: string[] = [];
  let followed: number | null = null;
  let waitsForNeutral = true;

  function choosePad(): Gamepad | undefined {
    try {
      const pads = [...navigator.getGamepads()].filter((pad): pad is Gamepad => Boolean(pad?.connected));
      // Stays with the pad it already follows while that is connected, so a second controller
      // can't take over in mid-play.
      return (
        pads.find(({ index }) => index === followed) ??
        pads.find(({ mapping }) => mapping === 'standard') ??
        pads[0]
      );
    } catch {
      return undefined;
    }
  }

  function send(code: string, pressed: boolean): void {
    // With a back handler, Escape acts once on its press, and its release is dropped.
    if (code !== 'Escape' || !onBack) sendKey(code, pressed);
    else if (pressed) onBack();
  }

  function hold(wanted: string[]): void {
    const before = held;
    held = wanted;
    // Releases go first: a flip from left to right sends ArrowLeft up before ArrowRight down.
    for (const code of before) if (!wanted.includes(code)) send(code, false);
    for (const code of wanted) if (!before.includes(code)) send(code, true);
  }

  function release(): void {
    hold([]);
    waitsForNeutral = true;
  }

  function update(): void {
    const pad = choosePad();
    if (!pad) followed = null;
    if (!pad || !isActive()) {
      release();
      return;
    }
    if (pad.index !== followed) release();
    followed = pad.index;
    const wanted = wantedKeys(pad, deadZone);
    // The frame that finds the pad at rest only lifts the wait; keys count from the next one.
    if (waitsForNeutral) waitsForNeutral = wanted.length > 0;
    else hold(wanted);
  }

  return { update, release };
}

/** Updates the input in every animation frame, until the signal. */
export function pollGamepad(window: Window, input: ClassicGamepadInput, signal: AbortSignal): void {
  let frame = window.requestAnimationFrame(function poll() {
    // Asked for before the update, so an error there doesn't end the loop, and `frame` names the
    // request still pending.
    frame = window.requestAnimationFrame(poll);
    input.update();
  });
  signal.addEventListener('abort', () => window.cancelAnimationFrame(frame));
}
