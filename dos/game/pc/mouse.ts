/*
 * Resets the mouse driver through interrupt 0x33, then polls it and keeps position, movement and
 * buttons in exported variables until the next poll.
 */
import { interrupt } from '../../compiler/machine.ts';

const READ_MOUSE = 3;
const READ_PRESSES = 5;

const registers = new Uint16Array(4);
export let mouseX = 0;
export let mouseY = 0;
export let mouseMoved = false;
export let mouseClicked = false;
export let mouseHeld = false;

export function installMouse(): void {
  registers[0] = 0;
  interrupt(0x33, registers);
  pollMouse();
}

export function pollMouse(): void {
  registers[0] = READ_PRESSES;
  registers[1] = 0;
  interrupt(0x33, registers);
  // The driver counts presses since it was last asked, so a click between two polls is not lost.
  mouseClicked = registers[1] > 0;
  registers[0] = READ_MOUSE;
  interrupt(0x33, registers);
  mouseHeld = (registers[1] & 1) > 0;
  // The driver counts 640 across.
  mouseMoved = registers[2] >> 1 !== mouseX || registers[3] !== mouseY;
  mouseX = registers[2] >> 1;
  mouseY = registers[3];
}
