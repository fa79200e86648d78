/** VGA at 320 x 200. Each frame is the scene, copied to a page out of sight, drawn over, and then shown. */
import {
  copyRows,
  dataSegment,
  fillRows,
  interrupt,
  peek,
  readPort,
  tintRows,
  writePort,
} from '../../compiler/machine.ts';
import {
  FIRE,
  PALETTE_BYTES,
  SCENES_AT,
  SCREEN_BYTES,
  SCREEN_HEIGHT,
  SCREEN_WIDTH,
  TILE,
  TILE_KINDS,
  TILES_AT,
} from '../art-layout.ts';
import { readFar } from './files.ts';
import { forgetKeys } from './keyboard.ts';
import { pollMouse } from './mouse.ts';
import { runSpeaker } from './speaker.ts';

const ART_FILE = 'QX3.ART';
const VGA = 0xa000;
const RETRACE = 8;
const FULL_LIGHT = 16;

const registers = new Uint16Array(4);
const palette = new Uint8Array(PALETTE_BYTES);
let page = 0;
let scene = 0;
let sprites = 0;
let tileSet = TILES_AT;
let light = 0;
let lightWanted = 0;
/** Frames shown so far. */
export let frame = 0;

/** Answers whether the art could be read. */
export function openVideo(): boolean {
  page = dataSegment() + 0x1000;
  scene = page + 0x1000;
  sprites = scene + 0x1000;
  if (!readFar(ART_FILE, 0, sprites, SCENES_AT)) return false;
  for (let at = 0; at < PALETTE_BYTES; at++) palette[at] = peek(sprites, at);
  registers[0] = 0x13;
  interrupt(0x10, registers);
  sendPalette(0);
  return true;
}

function sendPalette(first: number): void {
  const turn = frame >> 2;
  writePort(0x3c8, first);
  for (let colour = first; colour < 256; colour++) {
    const at = 3 * (colour < FIRE ? colour : (colour & 0xf0) | ((colour + turn) & 15));
    writePort(0x3c9, (palette[at] * light) >> 4);
    writePort(0x3c9, (palette[at + 1] * light) >> 4);
    writePort(0x3c9, (palette[at + 2] * light) >> 4);
  }
}

/** Waits for the monitor, which sets the pace of the whole game: 70 a second. */
function awaitRetrace(): void {
  while (readPort(0x3da) & RETRACE) {}
  while (!(readPort(0x3da) & RETRACE)) {}
  frame++;
  if (light !== lightWanted) {
    light += light < lightWanted ? 1 : -1;
    sendPalette(0);
  } else if ((frame & 3) === 0) sendPalette(FIRE);
  runSpeaker();
}

/** Shows what was drawn, and wipes the page back to the scene. */
export function showFrame(): void {
  awaitRetrace();
  copyRows(VGA, 0, page, 0, SCREEN_BYTES, 1, 0);
  copyRows(page, 0, scene, 0, SCREEN_BYTES, 1, 0);
  pollMouse();
}

/** Fades out; the new scene fades in over the frames that follow. */
export function changeScene(index: number): void {
  lightWanted = 0;
  while (light > 0) awaitRetrace();
  readFar(ART_FILE, SCENES_AT + index * SCREEN_BYTES, scene, SCREEN_BYTES);
  copyRows(page, 0, scene, 0, SCREEN_BYTES, 1, 0);
  lightWanted = FULL_LIGHT;
  // The click that ended the old scene is not meant for this one, nor is a key that was pressed too often.
  pollMouse();
  forgetKeys();
}

export function useTilesOf(world: number): void {
  tileSet = TILES_AT + world * TILE_KINDS * TILE * TILE;
}

function isOnScreen(x: number, y: number, width: number, height: number): boolean {
  return (
    width > 0 && height > 0 && x >= 0 && y >= 0 && x + width <= SCREEN_WIDTH && y + height <= SCREEN_HEIGHT
  );
}

export function drawBox(x: number, y: number, width: number, height: number, colour: number): void {
  if (isOnScreen(x, y, width, height)) fillRows(page, y * SCREEN_WIDTH + x, width, height, colour);
}

export function drawOutline(x: number, y: number, width: number, height: number, colour: number): void {
  drawBox(x, y, width, 1, colour);
  drawBox(x, y + height - 1, width, 1, colour);
  drawBox(x, y, 1, height, colour);
  drawBox(x + width - 1, y, 1, height, colour);
}

/** Must lie wholly on the screen. */
export function drawTile(x: number, y: number, tile: number): void {
  copyRows(page, y * SCREEN_WIDTH + x, sprites, tileSet + tile * (TILE * TILE), TILE, TILE, TILE);
}

/** A square cut out of a tile. */
export function drawShard(x: number, y: number, tile: number, left: number, top: number, size: number): void {
  const from = tileSet + (tile * TILE + top) * TILE + left;
  if (isOnScreen(x, y, size, size)) copyRows(page, y * SCREEN_WIDTH + x, sprites, from, size, size, TILE);
}

/** A sprite that holds only shades, in the colours of a ramp. */
export function drawTinted(
  x: number,
  y: number,
  at: number,
  width: number,
  height: number,
  ramp: number,
): void {
  if (isOnScreen(x, y, width, height)) tintRows(page, y * SCREEN_WIDTH + x, sprites, at, width, height, ramp);
}
