/** A tile as it lies on the screen. */
export interface TilePlace {
  /** Of its centre. */
  x: number;
  y: number;
  height: number;
  /** Tiles of one section share it. */
  section: unknown;
}

/** Closer than this, two tiles lie side by side. */
const NEAR = 4;
/** How much of a tile's height two centres of one row may differ. */
const ROW_TOLERANCE = 0.45;
/** Straight on counts less than sideways. */
const ALONG_WEIGHT = 0.18;

/** The one with the lowest rating, −1 when none has one. */
function lowest(tiles: readonly TilePlace[], rate: (tile: TilePlace) => number | null): number {
  let best = -1;
  let bestRating = Infinity;
  tiles.forEach((tile, index) => {
    const rating = rate(tile);
    if (rating === null || rating >= bestRating) return;
    best = index;
    bestRating = rating;
  });
  return best;
}

/** The next tile of the row; −1 at its end. */
export function tileBeside(tiles: readonly TilePlace[], from: number, direction: number): number {
  const current = tiles[from]!;
  return lowest(tiles, (tile) => {
    const tolerance = ROW_TOLERANCE * Math.max(tile.height, current.height);
    const isSameRow = tile.section === current.section && Math.abs(tile.y - current.y) <= tolerance;
    const distance = (tile.x - current.x) * Math.sign(direction);
    return isSameRow && distance > NEAR ? distance : null;
  });
}

/** The tile above or below, in any section; −1 when there is none. */
export function tileAcross(tiles: readonly TilePlace[], from: number, direction: number): number {
  const current = tiles[from]!;
  return lowest(tiles, (tile) => {
    const distance = (tile.y - current.y) * Math.sign(direction);
    return distance > NEAR ? Math.abs(tile.x - current.x) + ALONG_WEIGHT * distance : null;
  });
}

/** How far a list scrolls to show a tile: the first and the last row bring its ends with them. */
export function scrollTargetOf(tiles: readonly TilePlace[], index: number): 'top' | 'bottom' | 'nearest' {
  const { y, height } = tiles[index]!;
  const rows = tiles.map((tile) => tile.y);
  const tolerance = Math.max(NEAR, ROW_TOLERANCE * height);
  if (y - Math.min(...rows) <= tolerance) return 'top';
  return Math.max(...rows) - y <= tolerance ? 'bottom' : 'nearest';
}
