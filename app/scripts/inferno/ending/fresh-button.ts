/** The lowest-numbered button that went down in this frame, if any. */
export function freshButton(
  pad: Pick<Gamepad, 'buttons'>,
  buttonEdge: (pad: Gamepad, index: number) => boolean,
): number | undefined {
  const index = pad.buttons.findIndex((_, button) => buttonEdge(pad as Gamepad, button));
  return index < 0 ? undefined : index;
}
