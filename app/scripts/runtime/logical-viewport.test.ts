/*
 * Checks the fitting arithmetic by itself, then the whole viewport over a fake page with just the
 * styles and measures it reads. The fake's measured box is fixed and doesn't follow the transform,
 * so the sizes given to `fakePage` must agree with it.
 */
import { expect, test } from 'vitest';
import { createLogicalViewport, fitSurface } from './logical-viewport';

// At 1000 × 1000 the width decides: the surface becomes 562.5 high, and half of the remaining
// 437.5 is 218.75, rounded to 219.
test.each([
  [1920, 1200, { scale: 1, x: 0, y: 60 }],
  [1366, 768, { scale: 768 / 1080, x: 0, y: 0 }],
  [1000, 1000, { scale: 1000 / 1920, x: 0, y: 219 }],
  [2560, 1080, { scale: 1, x: 320, y: 0 }],
])('a window of %i × %i', (width, height, place) => {
  expect(fitSurface(width, height, 1920, 1080)).toEqual(place);
});

function fakePage(width: number, height: number, isMobile = false) {
  const style = () => {
    const values: Record<string, unknown> = {
      setProperty: (name: string, value: string) => Object.assign(values, { [name]: value }),
      removeProperty: (name: string) => void delete values[name],
    };
    return values;
  };
  const root = style();
  const body = {
    style: { ...style(), transform: '' },
    offsetWidth: 1920,
    offsetHeight: 1080,
    // The top of 60 suits a window of 960 × 660: the surface is 540 high there and leaves 120 for
    // two bars.
    getBoundingClientRect: () => ({ left: 0, top: 60, width, height: (width * 1080) / 1920 }),
  };
  const viewport = createLogicalViewport({
    document: { documentElement: { style: root }, body } as unknown as Document,
    window: { visualViewport: { width, height }, innerWidth: 0, innerHeight: 0 } as Window,
    width: 1920,
    height: 1080,
    isMobile,
  });
  return { viewport, root, body };
}

test('window points and boxes arrive in body units, by either way', () => {
  const { viewport } = fakePage(960, 660);
  viewport.applyScale();
  expect(viewport.getBodyTransformInfo()).toEqual({ x: 0, y: 60, scale: 0.5 });
  // Across, 480 / 0.5 is 960; down, the bar goes first: (330 − 60) / 0.5 is 540.
  expect(viewport.clientToBodyPoint(480, 330)).toEqual({ x: 960, y: 540 });
  expect(viewport.clientToRenderedBodyPoint(480, 330)).toEqual({ x: 960, y: 540 });
  const box = { left: 10, top: 70, right: 30, bottom: 90, width: 20, height: 20 };
  const expected = { left: 20, top: 20, right: 60, bottom: 60, width: 40, height: 40 };
  expect(viewport.rectToBodyRect(box)).toEqual(expected);
  expect(viewport.rectToRenderedBodyRect(box)).toEqual(expected);
});

test('a phone keeps its own size', () => {
  const { viewport, root, body } = fakePage(390, 844, true);
  viewport.applyScale();
  expect([body.style.transform, root['--qv-vw']]).toEqual(['', '1vw']);
  // With no transform on the body, the conversion falls back to offset 0 and scale 1.
  expect(viewport.clientToBodyPoint(7, 9)).toEqual({ x: 7, y: 9 });
});
