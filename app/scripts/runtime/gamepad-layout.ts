/** The buttons of the standard layout. */
export const PAD_BUTTON = {
  a: 0,
  b: 1,
  x: 2,
  y: 3,
  l1: 4,
  r1: 5,
  l2: 6,
  r2: 7,
  start: 9,
  up: 12,
  down: 13,
  left: 14,
  right: 15,
  guide: 16,
} as const;

/** The axes of the standard layout, from −1 to 1; up and left are negative. */
export const PAD_AXIS = { leftX: 0, leftY: 1, rightX: 2, rightY: 3 } as const;

/** By button: whether it is down now. */
export const pressedButtons = (pad: Gamepad | null): boolean[] =>
  pad?.buttons.map(({ pressed }) => pressed) ?? [];

/** Whether a controller was the last device that did something. One that only lies there, plugged in, is polled too. */
export const isGamepadInUse = ({ body }: Pick<Document, 'body'>): boolean =>
  body.classList.contains('gamepad-active');

export type ButtonTest = (pad: Gamepad | null, index: number) => boolean;
export type AxisDirection = (value: number | undefined, threshold?: number) => -1 | 0 | 1;

/** A direction of menus: right and down are positive. */
export interface PadDirection {
  dx: -1 | 0 | 1;
  dy: -1 | 0 | 1;
}

/** What the player points at: on each axis the d-pad counts before the left stick. */
export function gamepadPrimaryAxis(
  pad: Gamepad | null,
  axisDir: AxisDirection,
  buttonPressed: ButtonTest,
): PadDirection {
  const { left, right, up, down } = PAD_BUTTON;
  const along = (back: number, forth: number, axis: number): -1 | 0 | 1 => {
    if (buttonPressed(pad, back)) return -1;
    if (buttonPressed(pad, forth)) return 1;
    return axisDir(pad?.axes?.[axis]);
  };
  return { dx: along(left, right, PAD_AXIS.leftX), dy: along(up, down, PAD_AXIS.leftY) };
}
