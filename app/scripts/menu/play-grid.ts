/** Where an item stands behind PLAY. The way back and CLASSIC stand beside the grid, in no row. */
export interface GridPlace {
  row: number | null;
  column: number;
}

const LEFT_OF_GRID = -1;
const RIGHT_OF_GRID = 3;

export function gridPlaceOf({ dataset }: HTMLElement): GridPlace {
  if (dataset.menuRow !== undefined)
    return { row: Number(dataset.menuRow), column: Number(dataset.menuColumn) };
  return { row: null, column: dataset.action === 'play' ? LEFT_OF_GRID : RIGHT_OF_GRID };
}

/**
 * The index of the place that lies next in a direction, -1 when there is none. From beside the grid the way leads
 * into `rememberedRow`, and only sideways.
 */
export function findNeighbor(
  places: readonly GridPlace[],
  from: number,
  rememberedRow: number,
  dx: number,
  dy: number,
): number {
  const current = places[from];
  if (!current || (dy !== 0 && current.row === null)) return -1;
  const row = current.row ?? rememberedRow;

  const liesThere = (place: GridPlace): boolean =>
    dy === 0
      ? (place.column - current.column) * dx > 0 && (place.row === null || place.row === row)
      : place.row !== null && (place.row - row) * dy > 0;

  let nearest = -1;
  let distance = Number.POSITIVE_INFINITY;
  places.forEach((place, index) => {
    const away = Math.abs(place.column - current.column);
    if (index === from || !liesThere(place) || away >= distance) return;
    nearest = index;
    distance = away;
  });
  return nearest;
}
