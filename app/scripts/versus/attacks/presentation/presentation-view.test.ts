// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { timers } from '../pipeline.fixture';
import { placePopover } from './popover-placement';
import { createVersusAttackPresentationView } from './presentation-view';
import { renderStolenItemPopover } from './stolen-item-popover';

// The first matching portrait on the page stands in for a missing anchor, so a portrait left over
// from one test would lend its name to the next. Real timers come back here even when a test fails
// halfway.
afterEach(() => {
  document.body.replaceChildren();
  vi.useRealTimers();
});

// The portrait is 80 square and the popover 158 by 184. From left 900 the centre is 940, and the
// tail sits at 158 / 2 = 79. With top 500 the popover ends 12 higher, at 488; with top 10 there is
// no room for 184 above, so it goes 12 below the bottom edge, 90 + 12 = 102. At the right edge x
// stops at 1920 - 79 - 18 = 1823. In the window of 180 it is centred at 90, and the tail still
// points at 40: 40 - (90 - 79) = 29.
test.each([
  ['above', 900, 500, 1920, { below: false, x: 940, y: 488, tailX: 79 }],
  ['at the top', 900, 10, 1920, { below: true, x: 940, y: 102, tailX: 79 }],
  ['at the right edge', 1870, 500, 1920, { below: false, x: 1823, y: 488, tailX: 140 }],
  ['in a narrow window', 0, 500, 180, { below: false, x: 90, y: 488, tailX: 29 }],
])('a popover %s', (_, left, top, width, placement) => {
  const portrait = { left, top, right: left + 80, bottom: top + 80 };
  expect(placePopover(portrait, { left: 0, top: 0, right: width, bottom: 1080 }, 158, 184)).toEqual(
    placement,
  );
});

/**
 * `anchorFor` gives null here, so the view has to fall back to the centre portrait, from which it
 * reads the name. The body doubles as the stage.
 */
function attackBy(name: string) {
  const portrait = document.createElement('button');
  portrait.className = 'versus-opponent-stats-avatar is-center';
  portrait.dataset.name = name;
  document.body.append(portrait);
  const view = createVersusAttackPresentationView({
    ...timers,
    document,
    window: {},
    logicalWidth: 1920,
    logicalHeight: 1080,
    clientToBodyPoint: (x, y) => ({ x, y }),
    rectToBodyRect: (rect) => rect,
    cardPresentation: () => ({ title: 'THEFT', asset: 'theft.jpg' }),
    anchorFor: () => null,
    attackLabel: () => 'ATTACK FROM {name}',
    stage: () => document.body,
    layoutNotice() {},
  });
  const popover = view.createPopover({ kind: 'steal_item' }, { from: 'ben' }) as HTMLElement;
  return { view, popover, card: popover.querySelector('img') as HTMLImageElement };
}

test.each([
  ['<b>$&</b>', '<b>$&</b>'],
  [' ', '?'],
])('the notice names the attacker %j as text, for 1500 ms', (name, shown) => {
  vi.useFakeTimers();
  const { view, popover, card } = attackBy(name);
  // Without layout the card measures 0 by 0, and the launch is refused until a size is supplied.
  expect(view.launch({ popover, attackNotice: null })).toBe(false);
  card.getBoundingClientRect = () => new DOMRect(0, 0, 124, 124);
  expect(view.launch({ popover, attackNotice: null })).toBe(true);
  vi.advanceTimersByTime(1499);
  expect(document.querySelector('.floating-notice-label')?.textContent).toBe(`ATTACK FROM ${shown}`);
  vi.advanceTimersByTime(1);
  view.clearPopovers();
  // Only the portrait is left of the body's children.
  expect([view.noticeCount, document.body.children.length]).toEqual([0, 1]);
});

test.each([
  [{ item: 'potion' as const, itemSrc: 'potion.png', itemLabel: 'POTION' }, 'potion.png', 'POTION', []],
  [{ item: null }, 'grin.svg', 'versus.noItem', ['is-empty-steal']],
  [{ blocked: true, guardCardId: 'guard' }, 'guard.jpg', 'versus.stealBlocked', ['is-steal-guard']],
])('a theft shows %j', (theft, src, title, marks) => {
  const { popover, card } = attackBy('Ben');
  const sounds: string[] = [];
  renderStolenItemPopover(popover, theft, {
    guardAsset: (id) => `${id}.jpg`,
    emptyIcon: 'grin.svg',
    translate: (key) => key,
    playGuardSound: () => sounds.push('is-steal-guard'),
    playEmptySound: () => sounds.push('is-empty-steal'),
  });
  expect([card.getAttribute('src'), popover.textContent]).toEqual([src, title]);
  // The first two classes, the card's own and `is-stolen-item`, are there in each case. Each sound
  // records the class that it belongs to, so one list checks both.
  expect([[...card.classList].slice(2), sounds]).toEqual([marks, marks]);
});
