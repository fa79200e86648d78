/*
 * Tests how active cards are grouped and ordered, and how the row pages and follows a drag. The
 * grouping cases reduce each group to a short text such as "luck x2", so that a whole row compares
 * as a list. The scroll cases run the real scroll code on a plain object with fixed widths, so the
 * expected distances follow from arithmetic and no browser layout is needed.
 */
import { expect, it, test, vi } from 'vitest';
import type { ActiveCard, CardDefinition } from '../../cards/types';
import { groupActiveCards } from './cards-groups';
import { createPauseCardsScroll } from './cards-scroll';

/**
 * The order counts: luck stands before slow, and the catalogue case expects that order when what
 * is left is equal.
 */
const CARDS = [
  { id: 'luck' },
  { id: 'slow' },
  { id: 'guard', consumableActive: true },
  { id: 'item', inventory: true },
] as CardDefinition[];

const rowOf = (...active: ActiveCard[]) =>
  groupActiveCards(active, CARDS, (card) => Boolean(card.consumableActive)).map(
    ({ card, count }) => `${card.id} x${count}`,
  );
const levels = (id: string, levelsRemaining: number, more: Partial<ActiveCard> = {}): ActiveCard => ({
  id,
  levelsRemaining,
  ...more,
});

test.each([
  ['equal cards are one', [levels('luck', 3), levels('luck', 3)], ['luck x2']],
  ['what is left tells them apart', [levels('luck', 2), levels('luck', 3)], ['luck x1', 'luck x1']],
  ['charges add up', [levels('guard', 1), levels('guard', 2)], ['guard x2']],
  [
    'a pending card stands alone',
    [levels('guard', 1), levels('guard', 1, { pendingActivation: true })],
    ['guard x1', 'guard x1'],
  ],
  [
    'what lasts longest comes first',
    [
      levels('slow', 1, { secondsRemaining: 40 }),
      levels('luck', 1, { secondsRemaining: 90 }),
      levels('slow', 0),
    ],
    ['slow x1', 'luck x1', 'slow x1'],
  ],
  ['then as in the catalogue', [levels('slow', 2), levels('luck', 2)], ['luck x1', 'slow x1']],
  ['items and unknown cards stay out', [levels('item', 0), levels('gone', 0)], []],
])('%s', (_, active, row) => expect(rowOf(...active)).toEqual(row));

/** Cards of 213 pixels with gaps of 28. */
function scroller({ cards = 4, clientWidth = 760, scale = 1 } = {}) {
  const classes = new Set<string>();
  const classList = {
    add: (name: string) => classes.add(name),
    remove: (name: string) => classes.delete(name),
    toggle: (name: string, on: boolean) => (on ? classes.add(name) : classes.delete(name)),
  };
  // A card takes 213 + 28 = 241 pixels and the last one has no gap after it, so 12 cards make 12 *
  // 241 - 28 = 2864.
  const row = {
    classList,
    clientWidth,
    scrollWidth: cards * 241 - 28,
    scrollLeft: 0,
    querySelectorAll: () => Array.from({ length: cards }, () => ({ offsetWidth: 213 })),
    scrollTo: vi.fn(),
    setPointerCapture: vi.fn(),
    releasePointerCapture: vi.fn(),
  };
  const arrow = { classList: { toggle: vi.fn() } };
  const scroll = createPauseCardsScroll({
    document: {
      getElementById: (id: string) => (id === 'pause-active-grid' ? row : arrow),
    } as unknown as Document,
    computedStyle: () =>
      ({ columnGap: '28px', paddingLeft: '0px', paddingRight: '0px' }) as CSSStyleDeclaration,
    getBodyScale: () => scale,
    isMoving: () => false,
    startTimeout: () => 1,
    cancelTimeout() {},
  });
  return { row, scroll, classes };
}

// Three cards with their gaps need 695 of the 760 pixels and a fourth would need 936, so 3 fit, a
// page is 2 cards and the distance 2 * 241 = 482. The mocked scrollTo leaves scrollLeft at 0; the
// second target of 964 therefore shows that paging adds to the last target, not to the current
// position.
it('pages by one card less than fits, from where the last page was heading', () => {
  const { row, scroll } = scroller({ cards: 12 });
  expect(scroll.pageMetrics(row as unknown as HTMLElement)).toEqual({
    visibleCards: 3,
    stepCards: 2,
    distance: 482,
  });
  expect([scroll.scrollPage(-1), scroll.scrollPage(1), scroll.scrollPage(1)]).toEqual([false, true, true]);
  expect(row.scrollTo.mock.calls.map(([to]) => to.left)).toEqual([482, 964]);
  expect(scroller({ cards: 3 }).scroll.scrollPage(1)).toBe(false);
});

// At scale 0.5, 3 pixels of pointer travel move the row by 6. That is still too short to count as
// a drag, so preventDefault is not called, and the pointer with id 2 is ignored. After 5 pixels it
// is a drag and remains one, even when the pointer comes back to 1 pixel from its start.
it('follows a drag on the scaled page, and keeps it from clicking a card', () => {
  const { row, scroll, classes } = scroller({ cards: 12, scale: 0.5 });
  const preventDefault = vi.fn();
  const pointer = (clientX: number, pointerId = 1) =>
    ({ clientX, pointerId, button: 0, preventDefault, stopPropagation() {} }) as unknown as PointerEvent;
  scroll.startDrag(pointer(100));
  scroll.moveDrag(pointer(97));
  scroll.moveDrag(pointer(0, 2));
  expect([row.scrollLeft, preventDefault.mock.calls.length]).toEqual([6, 0]);
  scroll.moveDrag(pointer(95));
  scroll.moveDrag(pointer(99));
  expect([row.scrollLeft, preventDefault.mock.calls.length]).toEqual([2, 2]);
  scroll.endDrag(pointer(99));
  expect(classes.has('is-dragging')).toBe(false);
  expect(row.releasePointerCapture).toHaveBeenCalledWith(1);
});
