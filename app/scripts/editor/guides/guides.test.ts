// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { blockIdToIndex } from '../../rules/block-table';
import { type ConfigSliderName, configSlider } from '../config/controls';
import { mountGuides } from './guides.fixture';
import { blockVarietyTierKey, effectiveBlockVarietyTypeCount } from './variety-guide';

let opened: ReturnType<typeof mountGuides>;
// The fake clock has to be in place before mounting. The translator returns the last part of a
// key, so expectations hold short words such as 'medium'.
beforeEach(() => {
  vi.useFakeTimers();
  opened = mountGuides((key) => key.replace(/^.*\./, ''));
});
afterEach(() => {
  opened.guides.release();
  // Releasing must leave no timeout or frame behind. The count is only available while the fake
  // clock is still installed.
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

const byId = (id: string) => document.getElementById(id) as HTMLElement;
const tooltip = (name: ConfigSliderName) => byId(`editor-${name}-tooltip`);
const openGuides = () => (['speed', 'variety', 'time'] as const).filter((name) => !tooltip(name).hidden);
/**
 * Sets the value without firing an event, so nothing reacts until a guide or the feedback is
 * called.
 */
const slide = (name: ConfigSliderName, value: number) =>
  Object.assign(configSlider(document, name) as HTMLInputElement, { value: String(value) });

/**
 * Returns the lines of the tooltip joined by ' | '. If the guide refuses to open, that is whatever
 * text it held before.
 */
function show(name: ConfigSliderName, value: number): string {
  opened.guides[name]?.show(slide(name, value));
  return [...tooltip(name).children].map((line) => line.textContent).join(' | ');
}

/**
 * Also fixes speed and variety, so that estimates do not depend on what a test did earlier. A test
 * that needs other values has to slide after this call.
 */
function setMission(kind: string, count: number, block = ''): void {
  slide('speed', 50);
  slide('variety', 5);
  byId('cfg-missions-list').innerHTML =
    `<div class="cfg-mission-chip" data-kind="${kind}" data-count="${count}" data-block-idx="${block}"></div>`;
}

/**
 * Writes into the object that the feedback reads as the board, with keys of the form 'row,col'.
 */
function fillRows(rows: number[], block: string, columns = 8): void {
  for (const row of rows) for (let col = 0; col < columns; col++) opened.cells[`${row},${col}`] = block;
}

// The last four cases leave the speed unchanged. Steel in a single column does so because the most
// shortened of eight columns is dropped before averaging, the portal because its weight is 0.
test.each([
  [[7], 'steel', 8, [42, 57, 74]],
  [[10, 11, 12, 13], 'circle', 8, [36, 52, 69]],
  [[3], 'steel', 1, [34, 50, 67]],
  [[3], 'portal', 8, [34, 50, 67]],
  [[3], 'black_hole', 8, [34, 50, 67]],
  [[3], 'goldbag', 8, [34, 50, 67]],
])('how fast it feels with rows %j of %s in %i columns', (rows, block, columns, speeds) => {
  fillRows(rows, block, columns);
  expect([34, 50, 67].map(opened.feedback.perceivedFallSpeed)).toEqual(speeds);
});

test('the speed guide names the felt speed over the chosen one', () => {
  expect([17, 18, 50, 84].map((value) => show('speed', value))).toEqual([
    'verySlow | 17%',
    'slow | 18%',
    'medium | 50%',
    'extreme | 84%',
  ]);
  // Steel across row 7 raises a chosen 50 to a felt 57, which changes the name while the
  // percentage shown stays the chosen one.
  fillRows([7], 'steel');
  expect(show('speed', 50)).toBe('fast | 50%');
});

test('variety counts the tiles that fall, or without tiles the stored specials', () => {
  // There is no tile zone yet, so the stored 6 % and 4 % count. The expected 11.1 equals 10 + 6/9
  // + 4/9, where 9 % is the share of each of ten blocks in the remaining 90 %.
  expect(show('variety', 10)).toContain('varied | 10+2 VARIETYTYPESUNIT = 11.1 ');
  byId('cfg-fields').insertAdjacentHTML(
    'beforeend',
    '<div id="cfg-specials-active" class="cfg-specials-zone"></div>',
  );
  // The hook at 0 % must not count, which is why three tiles still read '+2'.
  byId('cfg-specials-active').innerHTML = Object.entries({ ice: 10, sand: 5, hook: 0 })
    .map(
      ([id, percent]) =>
        `<div class="cfg-special-tile" data-special-id="${id}" data-spawn-percent="${percent}"></div>`,
    )
    .join('');
  // The locale changes after mounting and must still turn the decimal point into a comma.
  opened.screen.locale = 'es-ES';
  expect(show('variety', 8)).toContain('low | 8+2 VARIETYTYPESUNIT = 9,4 ');
  opened.guides.updateVarietyValueLabel();
  expect(byId('cfg-max-types-val').textContent).toBe('8+2');
  expect([effectiveBlockVarietyTypeCount(21, [10, 10]), effectiveBlockVarietyTypeCount(8, [60, 40])]).toEqual(
    [23, 2],
  );
  expect([16, 17, 25].map((types) => blockVarietyTierKey(types, 8).split('.')[2])).toEqual([
    'varied',
    'veryVaried',
    'excessive',
  ]);
});

test('the time guide grades the missions of the panel', () => {
  expect(show('time', 135)).toBe('veryGenerous | 2m 15s · timeGuideTarget ≈ 0s');
  setMission('block', 5, String(blockIdToIndex('diamond')));
  expect(show('time', 60)).toBe('scarce | 1m · timeGuideTarget ≈ 1m 30s');
  // 'pacman' is no block index, and the expected target is then endless, so even unlimited time is
  // graded insufficient.
  setMission('block', 5, 'pacman');
  expect(show('time', 0)).toBe('insufficient | unlimitedTime · timeGuideTarget ≈ ∞');
});

// The pairs 33 and 34 for speed pin the edge between low and normal. Severities are compared with
// closeTo at its default of two decimals, so 0.322 is only a near value.
test.each<[ConfigSliderName, number, string, number]>([
  ['speed', 33, 'low', 1 / 33],
  ['speed', 34, 'normal', 0],
  ['speed', 100, 'high', 1],
  ['variety', 2, 'low', 1],
  ['variety', 10, 'normal', 0],
  ['time', 15, 'low', 0.65],
  ['time', 30, 'low', 0.322],
  ['time', 45, 'normal', 0],
  ['time', 90, 'high', 16 / 45],
  ['time', 0, 'high', 1],
])('%s at %i is %s', (name, value, direction, severity) => {
  setMission('simple', 10);
  // The slide must follow setMission, which would otherwise reset speed and variety.
  const tone = opened.feedback.sliderTone(slide(name, value));
  expect(tone).toMatchObject({ direction, severity: expect.closeTo(severity) });
});

test('slider and guide take the colour of the tone', () => {
  show('speed', 1);
  opened.feedback.updateWarnings();
  expect(byId('cfg-fall-ms').style.getPropertyValue('--slider-thumb-color')).toBe('rgb(190, 44, 70)');
  expect(tooltip('speed').style.getPropertyValue('--guide-rgb')).toBe('255, 56, 82');
});

// A refused show must not close the guide that is already open, so speed survives the read-only
// attempt.
test('one guide at most is open; read-only changes nothing, the tutorial closes the others', () => {
  show('time', 60);
  show('speed', 50);
  opened.screen.readOnly = true;
  show('variety', 5);
  expect(openGuides()).toEqual(['speed']);
  Object.assign(opened.screen, { readOnly: false, tutorial: true });
  show('time', 60);
  expect(openGuides()).toEqual([]);
});

// The second show comes 100 ms after the hide, and the 2000 ms that follow would let a forgotten
// hide take effect. The class is checked as well as the hidden attribute. A later hide must still
// work, finished within 960 ms even with the delay of 800.
test.each([{ delay: 800 }, {}])('showing again calls off a hide with %j', (options) => {
  show('time', 60);
  opened.guides.hideTime(options);
  vi.advanceTimersByTime(100);
  show('time', 60);
  vi.advanceTimersByTime(2000);
  expect([openGuides(), tooltip('time').classList.contains('is-visible')]).toEqual([['time'], true]);
  opened.guides.hideTime(options);
  vi.advanceTimersByTime(960);
  expect(openGuides()).toEqual([]);
});

test('an open guide follows a value that changes under it, and still goes when it is left', () => {
  show('speed', 93);
  opened.guides.hideSpeed({ delay: 800 });
  slide('speed', 10);
  // Refreshing must update the text and colour without calling off the pending hide.
  opened.feedback.updateWarnings();
  expect(tooltip('speed').textContent).toContain('verySlow');
  expect(tooltip('speed').style.getPropertyValue('--guide-rgb')).toMatch(/^255, /);
  vi.advanceTimersByTime(960);
  // A refresh after the guide has gone must not open it again.
  opened.feedback.updateWarnings();
  expect(openGuides()).toEqual([]);
});

test('ghosts wait for a column with room, follow the slider and end with the guide', () => {
  const grid = byId('editor-grid');
  // One column of four cells with its top filled, so the first attempt finds no lane and waits for
  // the retry.
  grid.innerHTML = ['filled', '', '', 'black-hole-occupied']
    .map((mark, row) => `<div class="editor-cell ${mark}" data-r="${row}" data-c="0"></div>`)
    .join('');
  const fall = { playbackRate: 1, cancel: vi.fn(), onfinish() {} };
  const animate = vi.fn((_frames: unknown, _timing: unknown) => fall);
  Object.assign(HTMLElement.prototype, { animate });
  const ghost = () => grid.querySelector<HTMLElement>('.editor-board-fall-ghost img')?.dataset.block;

  show('speed', 34);
  expect(ghost()).toBeUndefined();
  grid.children[0].classList.remove('filled');
  vi.advanceTimersByTime(500);
  // Row 3 is still covered, so the ghost lands in row 2 and 500 ms means 250 ms per row. Speed 67
  // halves that, hence the playback rate of 2.
  expect([ghost(), animate.mock.calls[0][1]]).toMatchObject(['diamond', { duration: 500 }]);
  show('speed', 67);
  expect(fall.playbackRate).toBe(2);
  fall.onfinish();
  vi.advanceTimersByTime(180);
  expect(ghost()).toBe('cross');
  opened.guides.hideSpeed({ immediate: true });
  // A finish that arrives after hiding must neither bring a new ghost nor cancel a second time.
  fall.onfinish();
  expect([ghost(), fall.cancel.mock.calls.length]).toEqual([undefined, 1]);
});
