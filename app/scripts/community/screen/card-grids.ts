/** The geometry of cards that stand in one grid, or in several beneath each other. */

const SAME_ROW_PX = 4;

/**
 * Counts the computed column tracks, so "90px 90px 90px" gives 3. Without tracks it measures the
 * first row instead. The result is 1 when there are no cards, so callers can divide by it.
 */
export function gridColumnCount(grid: Element | null | undefined, cards: readonly Element[]): number {
  const [first] = cards;
  if (!grid || !first) return 1;
  const tracks = grid.ownerDocument.defaultView?.getComputedStyle(grid).gridTemplateColumns.trim();
  if (tracks && tracks !== 'none') return tracks.split(/\s+/).length;
  const { top } = first.getBoundingClientRect();
  // The index of the first card on another row equals the number of cards in the first row.
  const below = cards.findIndex((card) => Math.abs(card.getBoundingClientRect().top - top) > SAME_ROW_PX);
  return below < 0 ? cards.length : below;
}

export const cardsInGrid = (cards: readonly HTMLElement[], grid: Element | null | undefined): HTMLElement[] =>
  cards.filter((card) => card.parentElement === grid);

/** The card below (1) or above (-1), if there is one. */
export function verticalGridCardTarget(
  cards: readonly HTMLElement[],
  current: HTMLElement,
  direction: number,
): HTMLElement | undefined {
  const own = cardsInGrid(cards, current.parentElement);
  const columns = gridColumnCount(current.parentElement, own);
  const position = own.indexOf(current);
  const near = own[position + direction * columns];
  if (near) return near;

  const grids = [...new Set(cards.map((card) => card.parentElement))];
  const grid = grids[grids.indexOf(current.parentElement) + direction];
  const others = cardsInGrid(cards, grid);
  const width = gridColumnCount(grid, others);
  // Going up enters at the last row: with 8 cards in 3 columns it starts at floor(7 / 3) * 3 = 6.
  // From the third column that gives index 8, which is missing, so the last card is taken.
  const rowStart = direction > 0 ? 0 : Math.floor((others.length - 1) / width) * width;
  return others[rowStart + (position % columns)] ?? others.at(-1);
}
