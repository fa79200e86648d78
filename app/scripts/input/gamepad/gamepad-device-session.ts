import { type AxisDirection, type ButtonTest, PAD_BUTTON } from '../../runtime/gamepad-layout';

export interface GamepadDeviceSessionDeps {
  /** A browser without controllers has no list of them. */
  navigator: Partial<Pick<Navigator, 'getGamepads'>>;
  /** How far a stick has to lean before it counts. */
  deadZone: number;
}

type Pads = readonly (Gamepad | null)[];

/** Which controller plays, and which of its buttons are old news. */
export interface GamepadDeviceSession {
  /** Every slot as it is now; null when the browser can't tell. */
  snapshot(): Pads | null;
  /** Controllers in the standard layout come first: Steam Input presents its own one in it. */
  firstConnected(excludedIndex?: number | null): Gamepad | null;
  /** The controller to read this time. With `lockActive`, no other takes the place of one that is gone. */
  activeOrFirst(options?: { lockActive?: boolean }): Gamepad | null;
  buttonPressed: ButtonTest;
  /** True once for each press, for whoever asks first. */
  buttonEdge: ButtonTest;
  axisDir: AxisDirection;
  /** Whether the player is doing something with it. */
  hasMeaningfulInput(pad: Gamepad): boolean;
  activeIndex(): number | null;
  setActiveIndex(index: number | null): void;
  /** By button: whether it was down when last looked at. */
  previousButtons(): readonly boolean[];
  setPreviousButtons(pressed: readonly boolean[]): void;
  clearButtons(): void;
  release(): void;
}

function preferredOf(pads: Pads | null, excludedIndex: number | null): Gamepad | null {
  let first: Gamepad | null = null;
  for (const pad of pads ?? []) {
    if (!pad?.connected || pad.index === excludedIndex) continue;
    if (pad.mapping === 'standard') return pad;
    first ??= pad;
  }
  return first;
}

export function createGamepadDeviceSession({
  navigator,
  deadZone,
}: GamepadDeviceSessionDeps): GamepadDeviceSession {
  let active: number | null = null;
  let previous: boolean[] = [];

  function snapshot(): Pads | null {
    try {
      return navigator.getGamepads?.() ?? null;
    } catch {
      // A page may be forbidden to ask.
      return null;
    }
  }

  const buttonPressed: ButtonTest = (pad, index) => Boolean(pad?.buttons?.[index]?.pressed);

  /** The system may report the Guide button as held long after the overlay that it opened has closed. */
  const isLingeringGuide = (pad: Gamepad, index: number): boolean =>
    index === PAD_BUTTON.guide && pad.mapping === 'standard' && Boolean(previous[index]);

  return {
    snapshot,
    firstConnected: (excludedIndex = null) => preferredOf(snapshot(), excludedIndex),
    activeOrFirst({ lockActive = false } = {}) {
      const pads = snapshot();
      if (!pads) return null;
      const preferred = preferredOf(pads, null);
      if (active !== null) {
        const current = pads[active];
        if (current?.connected) {
          if (preferred?.mapping !== 'standard' || current.mapping === 'standard') return current;
        } else if (lockActive) {
          return null;
        }
      }
      if (preferred) active = preferred.index;
      return preferred;
    },
    buttonPressed,
    buttonEdge(pad, index) {
      const isDown = buttonPressed(pad, index);
      const wasDown = Boolean(previous[index]);
      previous[index] = isDown;
      return isDown && !wasDown;
    },
    axisDir(value = 0, threshold = deadZone) {
      if (value <= -threshold) return -1;
      return value >= threshold ? 1 : 0;
    },
    hasMeaningfulInput: (pad) =>
      pad.buttons.some(({ pressed }, index) => pressed && !isLingeringGuide(pad, index)) ||
      pad.axes.some((value) => Math.abs(value) >= deadZone),
    activeIndex: () => active,
    setActiveIndex(index) {
      active = index;
    },
    previousButtons: () => previous,
    setPreviousButtons(pressed) {
      previous = [...pressed];
    },
    clearButtons() {
      previous = [];
    },
    release() {
      active = null;
      previous = [];
    },
  };
}
