// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { worldLevelsText } from '../../campaign/map/practice/practice-popover-markup';
import { onlineCellColor } from '../../game/stage/level-sketch-colors';
import { TRANSLATIONS, type TranslationKey } from '../../i18n/tables';
import { levelTotalText } from '../card-parts';
import { verticalGridCardTarget } from '../screen/card-grids';
import { getDifficultyRating } from './difficulty';
import { _setupOnlineLevelAutoScroll } from './level-auto-scroll';
import { popoverPlace } from './popover-place';
import { _accessibleOnlineUiAccent } from './readable-accent';

// Pure blue is lightened up to the limit, while the green needs only the least lightness. 300 is
// cut to 255. The dull ones fall back to the default: white has no hue, 0,0,15 is too dark,
// 30,30,34 too grey, and 1,2 lacks a channel.
test.each([
  ['177,85,255', '191,120,251'],
  ['0,0,255', '136,136,251'],
  ['0,128,0', '37,248,37'],
  ['rgb(300, -0, 0)', '250,107,107'],
  ...['255,255,255', '0,0,15', '30,30,34', '1,2', ''].map((dull) => [dull, '160,80,255']),
])('the accent %s reads as %s', (accent, readable) => {
  expect(_accessibleOnlineUiAccent(accent)).toBe(readable);
});

test.each([
  ['en', 1, '1 LEVEL', '1 level'],
  ['en', 4, '4 LEVELS', '4 levels'],
  ['es', 1, '1 NIVEL', '1 nivel'],
  ['zh-CN', 1, '1 关卡', '1 个关卡'],
] as const)(
  'in "%s", a world of %i has "%s" on its page and "%s" on the map',
  (language, count, page, map) => {
    // A key missing from the table comes back as itself, so a failure shows its name.
    const translate = (key: string) => TRANSLATIONS[language][key as TranslationKey] ?? key;
    expect([levelTotalText(translate, count), worldLevelsText(translate, count)]).toEqual([page, map]);
  },
);

// Several rows sit right on a bound: 1 of 20 is exactly 5 percent and no longer 'extreme', and 9
// of 10 is exactly 90 and so 'veryEasy'.
test.each([
  [9, 0, 'unrated'],
  [10, 0, 'extreme'],
  [20, 1, 'veryDifficult'],
  [10, 1, 'difficult'],
  [10, 2, 'medium'],
  [100, 89, 'easy'],
  [10, 9, 'veryEasy'],
])('%i plays with %i completions are %s', (played, completed, id) => {
  expect(getDifficultyRating(played, completed).id).toBe(id);
});

// 'constructor' is a name that plain objects inherit, so a careless lookup would find a function
// instead of no colour.
test('a thumbnail colours obstacles and blocks, and leaves chance empty', () => {
  const cells = [{ type: 'lava' }, 0, 'emerald', 'random_block', -12, 'constructor', null];
  expect(cells.map(onlineCellColor)).toEqual(['#FF5A24', '#e31b3d', '#00a85a', null, null, null, null]);
});

// Centred on 1850 the popover would start at 1610, but 1920 - 480 - 24 holds it at 1416, which
// puts the tail at 434. At 200 there is no room above, so it goes to 250 + 16. 881 is just past
// 1000 - 120, where the list fades.
test.each([
  [500, { left: 1416, top: 284, tailX: 434, isBelow: false }],
  [200, { left: 1416, top: 266, tailX: 434, isBelow: true }],
  [881, null],
])('the popover of a button at the right edge, %i px down', (top, place) => {
  const list = { left: 700, right: 1900, top: 100, bottom: 1000 };
  expect(popoverPlace({ left: 1800, right: 1900, top, bottom: top + 50 }, list, 480, 200)).toEqual(place);
});

// Cards 0 and 1 form the first grid, 2 to 6 the second. Card 4 is in the third column, which the
// upper grid lacks, so it leads to the last card there. Below it is no card, and cards[-1] is
// undefined.
test.each([
  [1, 1, 3],
  [4, -1, 1],
  [5, -1, 2],
  [4, 1, -1],
])('of two cards above five, card %i leads by %i rows to card %i', (from, direction, to) => {
  const grid = (count: number) =>
    `<div style="grid-template-columns: 1fr 1fr 1fr">${'<p></p>'.repeat(count)}</div>`;
  document.body.innerHTML = grid(2) + grid(5);
  const cards = [...document.querySelectorAll('p')];
  expect(verticalGridCardTarget(cards, cards[from] as HTMLElement, direction)).toBe(cards[to]);
});

test('a list left alone drifts down, yields to the wheel and to a selected level, rests at its end and comes back', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const list = document.body.appendChild(document.createElement('div'));
  // Leaves 96 pixels to scroll, two seconds at 48 pixels a second.
  Object.defineProperties(list, { scrollHeight: { value: 196 }, clientHeight: { value: 100 } });
  const end = _setupOnlineLevelAutoScroll(list, {
    startTimeout: window.setTimeout,
    cancelTimeout: (timer) => window.clearTimeout(timer ?? undefined),
    requestFrame: window.requestAnimationFrame,
    cancelFrame: window.cancelAnimationFrame,
  });
  // Lets the time pass, then gives the offset to the nearest 8, as frames don't end exactly on the
  // second.
  const after = (ms: number) => [vi.advanceTimersByTime(ms), Math.round(list.scrollTop / 8) * 8][1];
  expect([after(5000), after(1000)]).toEqual([0, 48]);
  list.dispatchEvent(new Event('wheel'));
  // Five idle seconds after the wheel, one second to the end, three of rest, and one halfway back.
  expect([after(5000), after(1100), after(2900), after(1050)]).toEqual([48, 96, 96, 48]);
  const level = list.appendChild(document.createElement('button'));
  level.focus();
  expect(after(9000)).toBe(48);
  level.blur();
  // The retry begun during the focus has about a second left, and the way from 48 to 0 takes
  // another.
  expect(after(2100)).toBe(0);
  end();
  end.resume?.();
  expect(vi.getTimerCount()).toBe(0);
});
