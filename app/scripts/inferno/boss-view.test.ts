/*
 * Exercises the boss view and the portal view on the small page that `storyPage` builds, and reads
 * the results from classes, inline styles and picture names. `mounted` supplies a boss already on
 * the stage; the portal tests lay a portal over the same page, which reaches the boss through his
 * `image` function. Time moves in two ways: the boss advances by `tick`, the portal by fake
 * timers.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { advanceBossFrame } from './boss-frames';
import { createInfernoBossView } from './boss-view';
import { storyPage } from './ending/story-page.fixture';
import { createInfernoPortalFinaleView, tileFlight } from './portal-finale-view';

// The portal ends its effects by timeouts, so the clock has to be fake before a test starts one.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * `frame` cuts the picture's address down to its name, such as `idle_01`. It and `has` look the
 * element up at each call, so they also see a boss mounted anew.
 */
function mounted() {
  const page = storyPage();
  const boss = createInfernoBossView(page.deps);
  boss.mount();
  const frame = () => /demon\/(.*)\.png/.exec(page.find('.inferno-demon').src as string)?.[1];
  const has = (element: string, name: string) =>
    (page.find(element).classList as DOMTokenList).contains(name);
  return { ...page, boss, frame, has };
}

describe('the boss', () => {
  // Attack stands on its last frame at 8: one step leads to idle 0, the second to idle 1. A
  // knock-out never returns to idle but stops at 6, even after 40 steps, while idle wraps from 7
  // to 0.
  it.each([
    ['attack', 8, 2, 'idle', 1],
    ['damage', 0, 8, 'damage', 8],
    ['damage', 8, 1, 'idle', 0],
    ['ko', 0, 40, 'ko', 6],
    ['idle', 7, 1, 'idle', 0],
  ] as const)('%s at frame %d, %d frames later: %s %d', (animation, frame, steps, next, nextFrame) => {
    expect(advanceBossFrame({ animation, frame }, steps)).toEqual({ animation: next, frame: nextFrame });
  });

  // 0.2 s is short of a frame; only with the next 0.05 s does it make one. Neither NaN seconds nor
  // an unknown animation may disturb the picture.
  it('keeps the time that makes no whole frame', () => {
    const { boss, frame } = mounted();
    boss.tick(0.2);
    expect(frame()).toBe('idle_01');
    boss.tick(0.05);
    expect(frame()).toBe('idle_02');
    boss.tick(Number.NaN);
    boss.play('dance' as never);
    expect(frame()).toBe('idle_02');
  });

  // At 0.5 the zoom is 0.75 + 0.25 × 0.5 = 0.875 and the blur 4 × 0.5 = 2px. 0.9999995 is within
  // the tolerance and counts as 1, which `is-front` depends on; NaN counts as 0.
  it.each([
    [0.5, '0.875', '2px', 0.5, false],
    [0.9999995, '1', '0px', 0, true],
    [Number.NaN, '0.75', '4px', 1, false],
  ])('at a focus of %d', (focus, zoom, blur, grid, isFront) => {
    const { boss, find, opacity, has } = mounted();
    boss.setFocus(focus);
    const { style } = find('.inferno-demon');
    expect([
      style.getPropertyValue('--inferno-demon-zoom'),
      style.getPropertyValue('--inferno-demon-blur'),
    ]).toEqual([zoom, blur]);
    expect([opacity.grid, has('.inferno-demon-gem', 'is-front')]).toEqual([grid, isFront]);
  });

  it('holds a frame against the time, with the gem where the frame wants it', () => {
    const { boss, frame, has } = mounted();
    boss.holdFrame('damage', 5);
    expect([frame(), has('.inferno-demon-gem', 'is-ko')]).toEqual(['damage_05', false]);
    // After a hold, time runs on from the last knock-out frame, so a whole second brings `ko_06`
    // and not an idle picture.
    boss.tick(1);
    expect(frame()).toBe('ko_06');
  });

  it('leaves nothing behind, and stands once however often he is called', () => {
    const { boss, find, opacity, document } = mounted();
    boss.showAttackCard({ title: 'MESS', asset: 'a.png', attribution: 'ATTACK' });
    // A second mount releases the first, which takes the card along.
    boss.mount();
    expect(document.querySelectorAll('.inferno-demon')).toHaveLength(1);
    expect(find('.inferno-attack-card')).toBeNull();
    boss.showAttackCard({ title: 'MESS', asset: 'a.png', attribution: 'ATTACK' });
    boss.setFocus(1);
    boss.release();
    // Full focus had put the grid at 0, so the 1 here proves that release restores it.
    expect([find('#stage').children.length, opacity.grid, boss.image()]).toEqual([1, 1, null]);
  });

  it('stays inside the frame, with the gem in his hand, as the board narrows', () => {
    const page = storyPage('<div id="game-frame"></div>');
    const frame = page.find('#game-frame');
    let resized = () => {};
    const watched: unknown[] = [];
    class ResizeObserver {
      constructor(notice: () => void) {
        resized = notice;
      }
      observe = (element: unknown) => void watched.push(element);
    }
    Object.assign(page.deps.window, { ResizeObserver });
    page.find('#game-canvas').getBoundingClientRect = () => ({ left: 0, top: 0, width: 1078, height: 978 });
    // Calls the captured observer callback by hand, as a browser would after a resize.
    const sizeAt = (frameWidth: number): number => {
      frame.offsetWidth = frameWidth;
      resized();
      expect(page.find('.inferno-demon').style.getPropertyValue('--inferno-frame-width')).toBe(
        `${frameWidth}px`,
      );
      return Number.parseFloat(page.find('.inferno-demon-gem').style.width);
    };
    createInfernoBossView(page.deps).mount();
    expect(watched).toContain(frame);
    // Its far edge is 38 % of his size away from his middle.
    for (const frameWidth of [381, 650, 718]) expect(sizeAt(frameWidth) * 0.38).toBeLessThan(frameWidth / 2);
    // With a frame of 381 the gem is 381 × 1.23 = 468.63 px wide and reaches 178 px from the
    // middle, within the half of 190.5. At 988 the frame no longer limits it.
    expect(sizeAt(988)).toBeCloseTo(0.9 * 978);
  });

  it('needs a board', () => {
    const { boss, find } = mounted();
    // Without the canvas, mount stops before it creates anything, and a later update must pass
    // without an error.
    (find('#game-canvas') as unknown as HTMLElement).remove();
    boss.mount();
    boss.update({ health: 1, maxHealth: 2 });
    expect(boss.image()).toBeNull();
  });
});

describe('the portal', () => {
  function portalOver(page: ReturnType<typeof mounted>) {
    const portal = createInfernoPortalFinaleView({ ...page.deps, bossImage: page.boss.image });
    const look = () => page.find('.inferno-finale-portal')?.className;
    return { portal, look };
  }

  // The second flash starts at 1000 ms. If the timeout of the first survived, it would strip
  // `is-triple` before the look at 2000 ms.
  it('flashes anew for every link', () => {
    const { portal, look } = portalOver(mounted());
    portal.tease(2);
    vi.advanceTimersByTime(1000);
    portal.tease(3);
    vi.advanceTimersByTime(1000);
    expect(look()).toBe('inferno-finale-portal is-triple');
    vi.advanceTimersByTime(150);
    expect(look()).toBe('inferno-finale-portal');
  });

  it.each([
    [0, 0, { x: 80, y: 0, spin: -290 }],
    [1, 0, { x: 26, y: 77, spin: 290 }],
  ])('throws the tile of row %d, column %d', (row, col, flight) => {
    expect(tileFlight(row, col)).toMatchObject(flight);
  });

  it('bursts the blocks that have a picture', () => {
    const page = mounted();
    const { portal } = portalOver(page);
    const cells = ['a.png', '', 'b.png'].map((asset, col) => ({ row: 0, col, asset }));
    portal.explodeBoard({ rows: 1, cols: 3, cells });
    expect(page.document.querySelectorAll('.inferno-finale-burst')).toHaveLength(2);
    expect(page.has('#game-canvas', 'inferno-finale-board-vanish')).toBe(true);
    vi.advanceTimersByTime(1250);
    expect(page.find('.inferno-finale-bursts')).toBeNull();
  });

  it('bursts each block in its cell, in the middle of a canvas that is wider than the board', () => {
    const page = mounted();
    page.find('#game-canvas').getBoundingClientRect = () => ({
      left: 100,
      top: 10,
      width: 1000,
      height: 290,
    });
    const cells = [
      { row: 0, col: 0, asset: 'a.png' },
      { row: 13, col: 6, asset: 'b.png' },
    ];
    portalOver(page).portal.explodeBoard({ rows: 14, cols: 7, cells });
    const places = [...page.document.querySelectorAll<HTMLElement>('.inferno-finale-burst')].map(
      ({ style: { left, top, width, height } }) => [left, top, width, height].map(Number.parseFloat),
    );
    // The 7 columns are 20 px apart and take 140 of the 1000 px, so they start at 100 + 430 = 530
    // and the first middle is 540. Places are middles, and a tile fills 16 of its 20 px.
    expect(places).toEqual([
      [540, 25, 16, 16],
      [660, 285, 16, 16],
    ]);
  });

  it('swallows the boss, unless somebody leaves meanwhile', () => {
    const page = mounted();
    const { portal } = portalOver(page);
    const swallowed = vi.fn();
    portal.open();
    portal.engulf(swallowed);
    vi.advanceTimersByTime(2349);
    expect(swallowed).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    expect(swallowed).toHaveBeenCalledOnce();
    portal.engulf(swallowed);
    // Release drops the pending callback for good, and the boss loses the class that engulfing
    // gave him.
    portal.release();
    vi.advanceTimersByTime(5000);
    expect(swallowed).toHaveBeenCalledOnce();
    expect(page.has('.inferno-demon', 'is-engulfed')).toBe(false);
    // With no boss left to swallow, `complete` comes at once, so that the caller isn't left
    // waiting.
    page.boss.release();
    portal.engulf(swallowed);
    expect(swallowed).toHaveBeenCalledTimes(2);
  });
});
