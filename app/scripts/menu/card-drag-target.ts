type CardBox = Pick<HTMLElement, 'offsetLeft' | 'offsetTop' | 'offsetWidth' | 'offsetHeight'>;
type CardGrid = Pick<HTMLElement, 'offsetWidth' | 'offsetHeight' | 'getBoundingClientRect'>;

/** How far outside the grid a drag still finds a card. */
const REACH = 24;

const contains = ({ offsetLeft, offsetTop, offsetWidth, offsetHeight }: CardBox, x: number, y: number) =>
  x >= offsetLeft && x <= offsetLeft + offsetWidth && y >= offsetTop && y <= offsetTop + offsetHeight;

/** The squared distance from the card's centre, in units of its own size. */
function distance({ offsetLeft, offsetTop, offsetWidth, offsetHeight }: CardBox, x: number, y: number) {
  const dx = (x - offsetLeft - offsetWidth / 2) / Math.max(1, offsetWidth);
  const dy = (y - offsetTop - offsetHeight / 2) / Math.max(1, offsetHeight);
  return dx * dx + dy * dy;
}

/** The card that a dragged one is over, else the nearest; -1 when the pointer has left the grid. */
export function _worldCardTargetIndex(
  grid: CardGrid | null | undefined,
  cards: readonly CardBox[],
  clientX: number,
  clientY: number,
): number {
  if (!grid || cards.length === 0) return -1;
  const rect = grid.getBoundingClientRect();
  const scaleX = Math.max(0.001, rect.width / Math.max(1, grid.offsetWidth));
  const scaleY = Math.max(0.001, rect.height / Math.max(1, grid.offsetHeight));
  const x = (clientX - rect.left) / scaleX;
  const y = (clientY - rect.top) / scaleY;
  if (x < -REACH || y < -REACH || x > grid.offsetWidth + REACH || y > grid.offsetHeight + REACH) return -1;

  // Of two that share an edge, the later one.
  const under = cards.findLastIndex((card) => contains(card, x, y));
  if (under >= 0) return under;
  const distances = cards.map((card) => distance(card, x, y));
  return distances.indexOf(Math.min(...distances));
}
