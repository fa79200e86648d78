/** Cards that differ by no more stand in one row or column. */
const SAME_LINE = 8;
/** A step prefers the next row or column to the card straight ahead. */
const AHEAD_WEIGHT = 5;

function centreOf(element: Element): { x: number; y: number } {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

/** The earlier card on a tie; none whose score is infinite. */
function lowestScoring(
  cards: HTMLElement[],
  scoreOf: (card: HTMLElement) => number,
): HTMLElement | undefined {
  const scores = cards.map(scoreOf);
  const lowest = Math.min(...scores);
  return lowest === Infinity ? undefined : cards[scores.indexOf(lowest)];
}

/** One of `dx` and `dy` is ±1, the other 0. */
export function cardInDirection(cards: HTMLElement[], from: Element, dx: number, dy: number) {
  const origin = centreOf(from);
  const nearest = (among: HTMLElement[]) =>
    lowestScoring(among, (card) => {
      const { x, y } = centreOf(card);
      const ahead = (x - origin.x) * dx + (y - origin.y) * dy;
      const aside = Math.abs(dx === 0 ? x - origin.x : y - origin.y);
      return ahead > SAME_LINE ? AHEAD_WEIGHT * ahead + aside : Infinity;
    });
  // Campaigns stand centred above the worlds: one between two columns is nearer than the next world in the row.
  const ofOneGroup = cards.filter((card) => dx !== 0 && card.parentElement === from.parentElement);
  return nearest(ofOneGroup) ?? nearest(cards);
}

export function firstRowCardBelow(cards: HTMLElement[], control: Element) {
  const topOf = (card: Element) => card.getBoundingClientRect().top;
  const highest = Math.min(...cards.map(topOf));
  const origin = centreOf(control);
  return lowestScoring(cards, (card) =>
    topOf(card) - highest <= SAME_LINE ? Math.abs(centreOf(card).x - origin.x) : Infinity,
  );
}
