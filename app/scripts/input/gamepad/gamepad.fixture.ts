import { PAD_BUTTON } from '../../runtime/gamepad-layout';

export type PadButton = keyof typeof PAD_BUTTON;

export interface FakeGamepadOptions {
  index?: number;
  id?: string;
  mapping?: GamepadMappingType;
  connected?: boolean;
}

/** A controller for tests: `press` and `lean` change what it reports from then on. */
export function fakeGamepad({
  index = 0,
  id = 'Pad',
  mapping = 'standard',
  connected = true,
}: FakeGamepadOptions = {}) {
  const buttons = Array.from({ length: 17 }, () => ({ pressed: false, touched: false, value: 0 }));
  const axes = [0, 0, 0, 0];
  const pad = { index, id, mapping, connected, buttons, axes };
  return {
    pad: pad as unknown as Gamepad,
    /** Holds exactly these buttons. */
    press(...names: PadButton[]) {
      const held = new Set<number>(names.map((name) => PAD_BUTTON[name]));
      buttons.forEach((button, at) => {
        button.pressed = held.has(at);
      });
    },
    /** The left stick, then the right one. */
    lean(...values: number[]) {
      for (let axis = 0; axis < axes.length; axis++) axes[axis] = values[axis] ?? 0;
    },
    unplug() {
      pad.connected = false;
    },
    plugIn() {
      pad.connected = true;
    },
  };
}
