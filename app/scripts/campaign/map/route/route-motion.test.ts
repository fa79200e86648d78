/*
 * Checks the arithmetic of the route's offset and the three ways in which its motion can go:
 * chase, slide and freeze. The geometry cases compare plain numbers on the fixture page. The
 * motion cases drive frames and timeouts with fake timers, then read the offset back and count the
 * timers left, so that a movement that never ends would show up.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createMapPage } from '../map-page.fixture';
import {
  campaignPointerDeltaToRoute,
  campaignRouteCenterX,
  campaignRouteClampX,
  campaignTranslateXFromTransform,
} from './route-geometry';
import { createCampaignRouteMotion } from './route-motion';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['none', 0],
  ['', 0],
  ['matrix(1, 0, 0, 1, -240.5, 0)', -240.5],
  ['matrix(1, 0, 0, 1, -1.2e-7, 0)', -1.2e-7],
  ['matrix3d(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 77, 0, 0, 1)', 77],
  ['matrix(oops)', 0],
])('reads the offset of %s', (transform, x) => {
  expect(campaignTranslateXFromTransform(transform)).toBe(x);
});

describe('where the route may stand', () => {
  it('ends with its last thing in the middle, and begins with the first step left of it', () => {
    const { map, route, step } = createMapPage();
    expect(campaignRouteCenterX(map, step(1))).toBe(50);
    // Step 1 would be centred at 50, and the shift of 96 puts the upper limit at 50 - 96 = -46.
    // That is why even 20 is pulled back.
    expect([9999, 20, -9999].map((x) => campaignRouteClampX(map, route, x))).toEqual([-46, -46, -1900]);
  });

  it('counts the padding, and holds a short route at its start', () => {
    const { map, route } = createMapPage();
    const style = { paddingLeft: '700px', paddingRight: '300px' };
    // With the middle at 500, the left padding gives 500 - 700 = -200 as the upper limit, and the
    // right padding raises the lower one from -1900 to -1600.
    Object.assign(route, { ownerDocument: { defaultView: { getComputedStyle: () => style } } });
    expect([9999, -9999].map((x) => campaignRouteClampX(map, route, x))).toEqual([-200, -1600]);
    // The content now ends before the middle, so the lower limit is 0 and the upper one is lifted
    // to meet it.
    Object.assign(route, { scrollWidth: 600 });
    expect(campaignRouteClampX(map, route, -50)).toBe(0);
  });

  it('follows a pointer at the scale at which the map is shown', () => {
    const { map } = createMapPage();
    expect(campaignPointerDeltaToRoute(map, 10)).toBe(20);
    // Dividing by a width of 0 gives no finite scale, and the movement is passed on unchanged.
    expect(campaignPointerDeltaToRoute({ ...map, offsetWidth: 0 } as HTMLElement, 10)).toBe(10);
  });
});

describe('the moving route', () => {
  function setup() {
    const page = createMapPage();
    const state = { practice: true };
    const motion = createCampaignRouteMotion({ ...page.time, isPracticeMode: () => state.practice });
    return { ...page, state, motion };
  }

  it('chases its target, and a new one from wherever it is', async () => {
    const { motion, route, offset, state } = setup();
    await motion.chase(route, -1000);
    // A chase only requests a frame, so nothing has moved yet.
    expect(offset()).toBe(0);
    vi.advanceTimersByTime(16 * 12);
    const half = offset();
    // 12 frames of 16 ms at a time constant of 185 ms.
    expect(half).toBeCloseTo(-1000 * (1 - Math.exp(-192 / 185)), 5);
    await motion.chase(route, 0);
    vi.advanceTimersByTime(16);
    expect(offset()).toBeGreaterThan(half);
    // One more frame leaves exp(-16 / 185), about 0.917, of the way: the route turns round without
    // a jump.
    expect(offset()).toBeLessThan(half * 0.9);
    vi.advanceTimersByTime(3000);
    expect([offset(), vi.getTimerCount()]).toEqual([0, 0]);

    await motion.chase(route, -500);
    // The next step sees that practice is over and requests no further frame.
    state.practice = false;
    vi.advanceTimersByTime(100);
    expect([offset(), vi.getTimerCount()]).toEqual([0, 0]);
  });

  it('slides, and arrives even when nobody reports it', async () => {
    const { motion, route, offset, animations } = setup();
    const arrivals: unknown[] = [];
    const slide = { duration: 400, easing: 'linear' };
    void motion.animate(route, 0, -300, slide).then((arrived) => arrivals.push(arrived));
    // The fallback comes 80 ms after the duration, at 480 ms, so one millisecond earlier the
    // promise is still open.
    await vi.advanceTimersByTimeAsync(479);
    expect(arrivals).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    // A late finish finds the slide already settled and adds no second arrival.
    animations[0]!.finish();
    expect([arrivals, offset(), animations[0]!.running]).toEqual([[true], -300, false]);

    // Without the animation method, the fallback timer alone brings the route to its target.
    delete (route as Partial<HTMLElement>).animate;
    const headless = motion.animate(route, -300, -100, slide);
    await vi.advanceTimersByTimeAsync(480);
    expect([await headless, offset()]).toEqual([true, -100]);
  });

  it('ends a slide where it is seen when frozen, and where it began when stopped', async () => {
    const { motion, route, offset, moveTo } = setup();
    const slide = { duration: 400, easing: 'linear' };
    const frozen = motion.animate(route, 0, -300, slide);
    moveTo(-120);
    expect(motion.freeze(route)).toBe(-120);
    expect([await frozen, offset()]).toEqual([false, -120]);

    const timer = vi.fn();
    motion.schedule(timer, 50);
    const stopped = motion.animate(route, -120, -300, slide);
    motion.stop();
    // Stopping writes no offset: the -120 left inline by the freeze shows again once the slide is
    // cancelled.
    expect([await stopped, offset(), vi.getTimerCount()]).toEqual([false, -120, 0]);
    expect(timer).not.toHaveBeenCalled();
  });
});
