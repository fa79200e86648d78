import { onInterrupt, readPort, writePort } from '../../compiler/machine.ts';

export const NO_KEY = 0;
export const KEY_ENTER = 0x1c;
export const KEY_SPACE = 0x39;
export const KEY_UP = 0x48;
export const KEY_LEFT = 0x4b;
export const KEY_RIGHT = 0x4d;
export const KEY_DOWN = 0x50;
export const KEY_A = 0x1e;
export const KEY_S = 0x1f;
export const KEY_D = 0x20;

const RELEASED = 0x80;
const EXTENDED = 0xe0;
/** By scan code; a blank for keys that have no character. */
const CHARACTERS = "  1234567890-=  QWERTYUIOP    ASDFGHJKL '   ZXCVBNM,./";

const held = new Uint8Array(256);
/** Pressed since it was last asked for: a tap shorter than a frame still counts. */
const tapped = new Uint8Array(256);
const presses = new Uint8Array(16);
let pressesIn = 0;
let pressesOut = 0;

function onKey(): void {
  const code = readPort(0x60);
  if (code < RELEASED) {
    if (!held[code] && pressesIn - pressesOut < presses.length) {
      presses[pressesIn % presses.length] = code;
      pressesIn++;
    }
    if (!held[code]) tapped[code] = 1;
    held[code] = 1;
  } else if (code < EXTENDED) held[code - RELEASED] = 0;
  writePort(0x20, 0x20);
}

export function installKeyboard(): void {
  onInterrupt(9, onKey);
}

/** To be asked once a frame. */
export function isKeyDown(key: number): boolean {
  const down = held[key] + tapped[key] > 0;
  tapped[key] = 0;
  return down;
}

/** The oldest press not yet taken, or `NO_KEY`. */
export function takeKey(): number {
  if (pressesOut === pressesIn) return NO_KEY;
  const key = presses[pressesOut % presses.length];
  pressesOut++;
  return key;
}

export function forgetKeys(): void {
  pressesOut = pressesIn;
  for (let key = 0; key < RELEASED; key++) tapped[key] = 0;
}

export function characterOf(key: number): number {
  return CHARACTERS.charCodeAt(key < CHARACTERS.length ? key : 0);
}
