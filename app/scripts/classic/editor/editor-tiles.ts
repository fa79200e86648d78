/*
 * Ties tile numbers to their names, signs and pictures, for the palette, board and miniatures
 * alike. The map's order is also the order in which the palette begins.
 */
import {
  TILE_BOMB,
  TILE_BRICK,
  TILE_EMPTY,
  TILE_GIFT,
  TILE_ICE,
  TILE_POTION,
  TILE_RANDOM,
  TILE_SKULL,
  TILE_STONE,
} from '../../rules/classic/dos-formats';
import type { ClassicEditorCopy, EditorTextKey } from './editor-copy';

const NAMED_TILES = new Map<number, EditorTextKey>([
  [TILE_EMPTY, 'erase'],
  [TILE_BRICK, 'brick'],
  [TILE_ICE, 'ice'],
  [TILE_STONE, 'stone'],
  [TILE_SKULL, 'skull'],
  [TILE_BOMB, 'bomb'],
  [TILE_POTION, 'potion'],
  [TILE_RANDOM, 'random'],
]);

/** Tools and obstacles, then the symbols. A gift can only fall. */
export const PALETTE_TILES = [...new Set([...NAMED_TILES.keys(), ...new Array(TILE_GIFT).keys()])];

/**
 * Tiles without a name of their own show their number, such as "Block 3".
 */
export function tileName(copy: ClassicEditorCopy, tile: number): string {
  const key = NAMED_TILES.get(tile);
  return key ? copy[key] : `${copy.tile} ${tile}`;
}

/** What is written on a tile that has no picture to speak of. */
export const tileSign = (tile: number): string =>
  tile === TILE_RANDOM ? '?' : tile === TILE_EMPTY ? '·' : '';

/**
 * The data attribute remembers what is shown, so a redraw touches only the tiles that changed.
 */
export function showTile(element: HTMLElement, tile: number): void {
  if (element.dataset.tile === String(tile)) return;
  element.dataset.tile = String(tile);
  element.style.setProperty('--tile', String(tile));
  element.textContent = tileSign(tile);
}

/**
 * World indexes start at 0 but file names at 1.
 */
export const worldPicture = (world: number, kind: 'tiles' | 'guardian'): string =>
  `assets/classic/editor/world-${world + 1}-${kind}.png`;
