import type { BlockType } from '../../game/board/types';

export const TILE_CLASS = 'palette-tile';

/** The classes that others set on a tile. */
export const TILE_MARK = {
  selected: 'selected',
  /** The level holds as many of it as it may. */
  limitReached: 'limit-reached',
  secretUnavailable: 'is-secret-unavailable',
} as const;

export const paletteTiles = (root: ParentNode): HTMLElement[] => [
  ...root.querySelectorAll<HTMLElement>(`.${TILE_CLASS}`),
];

export const tileType = (tile: HTMLElement): BlockType => Number(tile.dataset.type);

export const isTileGreyed = ({ classList }: HTMLElement): boolean =>
  classList.contains(TILE_MARK.limitReached) || classList.contains(TILE_MARK.secretUnavailable);

export function markSelectedTiles(root: ParentNode, type: BlockType | null): void {
  for (const tile of paletteTiles(root)) tile.classList.toggle(TILE_MARK.selected, tileType(tile) === type);
}
