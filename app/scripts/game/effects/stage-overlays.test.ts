/*
 * Runs the notice view and the match effects view on a fake element tree under a fake clock, and
 * the score loss flight with a mocked `showFlight`. The two setups build a 1920 by 1080 stage and
 * hand it out through `shown`, so that a test can take the stage away while the view lives on.
 * What a view did is read back from the stage's children: their texts, styles and attributes.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { BLOCK_DEFS } from '../../rules/block-table';
import type { SecretMatch } from '../board/types';
import type { FloatingNotice } from './floating-notice-element';
import { createFloatingNoticeView } from './floating-notice-view';
import { createMatchEffectsView } from './match-effects-view';
import { createScoreLossFlight } from './score-loss-flight';

beforeEach(() => {
  // Starts the clock at 1000 again for each test, so absolute times can be expected: a blast shown
  // at once ends at 1500.
  vi.useFakeTimers({ now: 1000 });
});

/** As much of an element as the overlays use. */
interface Part {
  children: Part[];
  parent: Part | null;
  textContent: string;
  className: string;
  style: Record<string, unknown>;
  attributes: Record<string, string>;
  [member: string]: unknown;
}

function createPart(size = { width: 400, height: 100 }): Part {
  const classes = new Set<string>();
  const attributes: Record<string, string> = {};
  const style: Record<string, unknown> = {
    // Custom properties land in the same record as plain ones, so a test reads
    // `style['--bomb-blast-width']` directly.
    setProperty: (name: string, value: string) => {
      style[name] = value;
    },
  };
  const part: Part = {
    children: [],
    parent: null,
    textContent: '',
    style,
    attributes,
    clientWidth: size.width,
    clientHeight: size.height,
    offsetWidth: size.width,
    offsetHeight: size.height,
    // Adds to the names already there instead of replacing them, and shares its set with
    // `classList.add`.
    set className(names: string) {
      for (const name of names.split(/\s+/)) classes.add(name);
    },
    get className() {
      return [...classes].join(' ');
    },
    classList: { add: (name: string) => classes.add(name) },
    setAttribute: (name: string, value: string) => {
      attributes[name] = value;
    },
    // Ignores the selector: the first direct child with "icon" in its class names answers any
    // query.
    querySelector: (): Part | undefined => part.children.find((child) => child.className.includes('icon')),
    getBoundingClientRect: () => ({ left: 0, top: 0, width: size.width, height: size.height }),
    append(child: Part) {
      child.parent = part;
      part.children.push(child);
    },
    remove() {
      part.parent?.children.splice(part.parent.children.indexOf(part), 1);
    },
  };
  return part;
}

const page = {
  document: { createElement: () => createPart(), createElementNS: () => createPart() } as unknown as Document,
  // Looks up `setTimeout` at the call, so it gets the fake one although this object is built
  // before the fake clock.
  startTimeout: (callback: () => void, delay?: number) => setTimeout(callback, delay) as unknown as number,
  cancelTimeout: (timer: number | null | undefined) => clearTimeout(timer ?? undefined),
  cellPos: (row: number, col: number) => ({ x: col, y: -row }),
  // A cell is 60 px wide, the origin is the middle of the stage and y is turned over: row 1,
  // column 2 is world (2, -1) and lands at (1080, 600).
  stagePointFromWorld: (x: number, y: number) => ({ x: 960 + 60 * x, y: 540 - 60 * y }),
};

describe('notices', () => {
  function setup(locale = 'en-US') {
    const stage = createPart({ width: 1920, height: 1080 });
    const shown: { stage: Part | null } = { stage };
    const view = createFloatingNoticeView({
      ...page,
      getStage: () => shown.stage as unknown as HTMLElement,
      rectToBodyRect: (rect) => rect,
      playPickupSound() {},
      // `view` has no value until the factory returns, so this may not be called during creation.
      onLayout: () => view.layout(),
      blockDefs: BLOCK_DEFS,
      translate: () => '¡ENLACE SECRETO!',
      locale: () => locale,
      assetUrl: ({ asset }) => asset,
    });
    const notice = (text: string, details: Partial<FloatingNotice> = {}): FloatingNotice => ({
      text,
      x: 0,
      y: 0,
      kind: 'item',
      lifetimeMs: 1000,
      ...details,
    });
    const lines = () => stage.children.map(({ children }) => children.map(({ textContent }) => textContent));
    return { view, stage, shown, notice, lines };
  }

  it('follow one another; a priority one goes ahead of what waits, not of what shows', () => {
    const { view, shown, stage, notice, lines } = setup();
    shown.stage = null;
    view.enqueue(notice('first'));
    view.enqueue(notice('second'));
    expect(lines()).toEqual([]);
    shown.stage = stage;
    view.drain();
    view.enqueue(notice('urgent'), { priority: true });
    // Due at 3500, while "second" still shows from 3000 to 4000, so it comes up at 4000.
    view.enqueue(notice('late'), { delayMs: 2500 });
    expect(lines()).toEqual([['first']]);
    vi.advanceTimersByTime(1000);
    expect(lines()).toEqual([['urgent']]);
    vi.advanceTimersByTime(1000);
    expect(lines()).toEqual([['second']]);
    vi.advanceTimersByTime(1000);
    expect(lines()).toEqual([['late']]);
  });

  it('tell their owners once how they ended', () => {
    const { view, stage, notice } = setup();
    const ends: string[] = [];
    const owned = (text: string) =>
      notice(text, { onDone: ({ cancelled }) => void ends.push(`${text} ${cancelled}`) });
    view.enqueue(owned('a'));
    vi.advanceTimersByTime(1000);
    for (const text of ['b', 'c', 'd']) view.enqueue(owned(text));
    view.enqueue(owned('delayed'), { delayMs: 10 });
    const dropped = view.clear();
    // Goes through the dropped notices twice: the second `finish` of the same entry must stay
    // silent. The delayed notice leaves no line in `ends`, although more than its delay passes.
    for (const entry of [...dropped, ...dropped]) view.finish(entry, { cancelled: true });
    vi.advanceTimersByTime(5000);
    expect(ends).toEqual(['a false', 'c true', 'd true', 'b true']);
    expect([stage.children.length, vi.getTimerCount()]).toEqual([0, 0]);
  });

  // A combo has its count split off into a part of its own, with a capital X, also from full-width
  // signs. The same text as an item stays in one piece and loses just its exclamation mark.
  it.each([
    ['COMBO x3!', 'combo link-silver', ['COMBO', 'X3']],
    ['COMBO x3!', 'item', ['COMBO x3']],
    ['连击！ × 12', 'combo', ['连击', 'X12']],
  ])('"%s" as %s', (text, kind, expected) => {
    const { view, notice, lines } = setup();
    view.enqueue(notice(text, { kind }));
    expect(lines()).toEqual([expected]);
  });

  it('name the points of a secret match in the player’s digits', () => {
    const { view, lines } = setup('es-ES');
    // Spanish number formatting leaves four digits ungrouped by default, so the expected point
    // holds the view to grouping them too. The minus is the typographic sign, not a hyphen.
    view.showSecretMatch({ center: { row: 2, col: 3 }, centerType: 4 } as SecretMatch, -1250);
    expect(lines()).toEqual([['', 'ENLACE SECRETO', '−1.250']]);
  });

  it('stay on the stage, and their picture starts on its cell', () => {
    const { view, stage, notice } = setup();
    view.enqueue(notice('far out', { x: -30, y: 30 }));
    // The point itself would be at (-840, -1260). For a notice of 400 by 100, the expected
    // position is half its size plus 40 px from the left and 44 px from the top.
    expect(stage.children[0].style).toMatchObject({ left: '240px', top: '94px' });
    view.clear();
    view.showItemPickup({ src: 'a.png', label: 'potion' }, { x: 2, y: -3 });
    // The cell lies at x = 1080 and the notice at 960, so the picture starts 120 px to the right.
    expect(stage.children[0].style).toMatchObject({
      left: '960px',
      '--pickup-from-x': '120px',
      '--pickup-start-scale': '0.6',
    });
  });
});

describe('match effects', () => {
  function setup() {
    const stage = createPart({ width: 1920, height: 1080 });
    const shown: { stage: Part | null } = { stage };
    const view = createMatchEffectsView({
      ...page,
      getStage: () => shown.stage as unknown as HTMLElement,
      now: () => Date.now(),
    });
    return { view, stage, shown };
  }

  it('a blast ends by itself, so that no earthquake waits for ever', () => {
    const { view, stage, shown } = setup();
    view.showBomb(1, 1);
    vi.advanceTimersByTime(200);
    view.showBomb(2, 2);
    expect(view.bombs.map(({ endAt }) => endAt)).toEqual([1500, 1700]);
    expect(stage.children[0].style['--bomb-blast-width']).toBe('240px');
    vi.advanceTimersByTime(300);
    expect([view.bombs.length, stage.children.length]).toEqual([1, 1]);
    view.clearBombs();
    expect([view.bombs.length, stage.children.length, vi.getTimerCount()]).toEqual([0, 0, 0]);
    shown.stage = null;
    expect([view.showBomb(1, 1), view.bombs]).toEqual([null, []]);
  });

  it('a trace runs around the diamond and then through it', () => {
    const { view, stage } = setup();
    const at = (row: number, col: number) => ({ row, col });
    const ring = [at(1, 2), at(2, 3), at(3, 2), at(2, 1)];
    view.showSecret({ center: at(2, 2), ring } as SecretMatch);
    const [trace] = stage.children;
    expect(trace.attributes.viewBox).toBe('0 0 1920 1080');
    // The 76 characters cover seven points: the four of the ring, the first again to close it,
    // then the centre at (1080, 660) and on to the right. Both paths of the trace share them.
    expect(trace.children.map(({ attributes }) => attributes.d.slice(0, 76))).toEqual(
      Array(2).fill('M 1080 600 L 1140 660 L 1080 720 L 1020 660 L 1080 600 L 1080 660 L 1140 660'),
    );
    vi.advanceTimersByTime(820);
    expect(stage.children).toEqual([]);
  });
});

// Points are rounded, and a negative or unreadable loss counts as zero, still with its minus sign.
it.each([
  [1234.6, '−1,235'],
  [-5, '−0'],
  [Number.NaN, '−0'],
])('a loss of %d flies as %s', (points, text) => {
  const showFlight = vi.fn();
  createScoreLossFlight({ showFlight, locale: () => 'en-US', eventFontSize: () => 30 })(points, 1, 2);
  expect(showFlight.mock.calls[0][3]).toMatchObject({ text, copyTargetPaint: false });
});
