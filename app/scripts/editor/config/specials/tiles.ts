// While the tab is shown, the tiles themselves hold which specials fall and how often.

export const ACTIVE_ZONE_ID = 'cfg-specials-active';
export const INACTIVE_ZONE_ID = 'cfg-specials-inactive';
export const SPECIAL_ZONE = '.cfg-specials-zone';
export const PERCENT_BUTTON = '.cfg-special-prob-btn';

/**
 * The active zone comes first. A zone that isn't in the document is left out, because flatMap
 * turns the empty array into no entry.
 */
export const specialZones = (document: Document): HTMLElement[] =>
  [ACTIVE_ZONE_ID, INACTIVE_ZONE_ID].flatMap((id) => document.getElementById(id) ?? []);

export const specialTiles = (root: ParentNode): HTMLElement[] => [
  ...root.querySelectorAll<HTMLElement>(`${SPECIAL_ZONE} > .cfg-special-tile`),
];

export const percentButtons = (tile: HTMLElement): HTMLButtonElement[] => [
  ...tile.querySelectorAll<HTMLButtonElement>(PERCENT_BUTTON),
];

/**
 * Without a readable number the delta is NaN, which isn't below 0, so the button counts as 1.
 */
export const directionOf = (button: HTMLElement): -1 | 1 => (Number(button.dataset.probDelta) < 0 ? -1 : 1);

export const isActiveTile = (tile: HTMLElement): boolean => tile.parentElement?.id === ACTIVE_ZONE_ID;

export const specialIdOf = (tile: HTMLElement): string => tile.dataset.specialId ?? '';

/**
 * A missing or unreadable percentage counts as 0, not as NaN.
 */
export const tilePercent = (tile: HTMLElement): number => Number(tile.dataset.spawnPercent) || 0;
