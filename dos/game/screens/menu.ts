/** What all screens share: lists to choose from, and waiting for a key. Arrows and Enter do for everything. */
import { BONE, GOLD, SLATE } from '../art-layout.ts';
import { KEY_DOWN, KEY_ENTER, KEY_SPACE, KEY_UP, takeKey } from '../pc/keyboard.ts';
import { mouseClicked, mouseMoved, mouseX, mouseY } from '../pc/mouse.ts';
import { play } from '../pc/speaker.ts';
import { MIDDLE, writeAt, writeCentred } from '../pc/text.ts';
import { frame } from '../pc/video.ts';
import { CLICK } from '../tunes.ts';

const ROW_HEIGHT = 12;
const HALF_WIDTH = 56;

export let choice = 0;
let top = 0;
let rows = 1;

export function openMenu(y: number, count: number, first: number): void {
  top = y;
  rows = count;
  choice = first;
}

function choose(row: number): void {
  if (row !== choice) play(CLICK, 1);
  choice = row;
}

/** Moves the choice by keys and mouse. Gives the key of this frame; Space and a click on a row are Enter. */
export function runMenu(): number {
  const key = takeKey();
  if (key === KEY_UP) choose((choice + rows - 1) % rows);
  if (key === KEY_DOWN) choose((choice + 1) % rows);
  const y = mouseY - top + 2;
  const pointed =
    y >= 0 && y < rows * ROW_HEIGHT && mouseX > MIDDLE - HALF_WIDTH && mouseX < MIDDLE + HALF_WIDTH;
  if (pointed && (mouseMoved || mouseClicked)) choose(Math.trunc(y / ROW_HEIGHT));
  return key === KEY_SPACE || (pointed && mouseClicked) ? KEY_ENTER : key;
}

export function drawMenuRow(row: number, text: string): void {
  const y = top + row * ROW_HEIGHT;
  writeCentred(MIDDLE, y, text, row === choice ? GOLD : SLATE);
  if (row !== choice) return;
  const reach = text.length * 3 + 6 + ((frame >> 4) & 1);
  writeAt(MIDDLE - reach - 6, y, '>', GOLD);
  writeAt(MIDDLE + reach, y, '<', GOLD);
}

export function wantsToGoOn(): boolean {
  const key = takeKey();
  return key === KEY_ENTER || key === KEY_SPACE || mouseClicked;
}

export function drawPrompt(y: number): void {
  if ((frame & 63) < 44) writeCentred(MIDDLE, y, 'PRESS ENTER', BONE);
}
