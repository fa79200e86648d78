/*
 * Paints small scenes and compares the red channel at chosen pixels, so most checks demand a clear
 * difference and not an exact colour. `under` sets the given layers beneath a plain blue sky with
 * a white light in the top left corner, and `rednessOf` paints that once and hands back a probe.
 * The last test compares recipes alone, for which nothing is painted.
 */
import { describe, expect, it } from 'vitest';
import { path } from '../svg';
import { W } from './canvas';
import { painting } from './paint';
import { figures, type Layer, massif, things, water } from './scene';

const under = (...layers: Layer[]) =>
  painting(() => ({
    sky: ['#2040a0', '#2040a0'],
    light: { x: 0, y: 0, colour: '#ffffff', reach: 200 },
    dusk: '#000000',
    layers,
  }));

/** How red the picture is at a place of the stage. */
function rednessOf(...layers: Layer[]) {
  const pixels = under(...layers).pixels();
  return (x: number, y: number) => pixels[(y * W + x) * 3];
}

const wall = (x: number, depth: number) =>
  things({ depth, grain: 0 }, path(`M${x} 400h100v200h-100Z`, '#c00000'));

describe('the painter', { timeout: 60_000 }, () => {
  it('pales things with their distance, and mirrors them in water', () => {
    const red = rednessOf(wall(340, 0), wall(1480, 0.8), water(600, '#2040a0'));
    expect(red(390, 500)).toBeGreaterThan(red(1530, 500) + 60);
    // At x 1400 there is only sky, as the far wall begins at 1480: even at depth 0.8 it must still
    // stand out.
    expect(red(1530, 500)).toBeGreaterThan(red(1400, 500) + 10);
    expect(red(390, 650)).toBeGreaterThan(red(520, 650) + 60);
  });

  it('lights land from the left', () => {
    const red = rednessOf(
      massif('hills', { foot: 800, summits: [[960, 400, 400]], lit: '#ff0000', shade: '#100000', depth: 0 }),
    );
    expect(red(740, 690)).toBeGreaterThan(red(1180, 690) + 60);
  });

  it('models a figure without its ink, lit from the left, with a shadow before its foot', () => {
    const drawing = path('M340 400h200v200h-200Z', '#c00000', { stroke: '#000000', width: 40 });
    const [red, bare] = [rednessOf(figures({ depth: 0, foot: 600 }, drawing)), rednessOf()];
    // The stroke would cover x 320 to 360, so 328 lies on ink outside the filled shape and must
    // show bare sky.
    expect(red(328, 500)).toBe(bare(328, 500));
    expect(red(376, 480)).toBeGreaterThan(red(510, 480) + 30);
    expect(red(480, 630)).toBeLessThan(bare(480, 630) - 10);
  });

  it('has another recipe when the scene changes, and only then', () => {
    expect(under(wall(340, 0)).recipe).toBe(under(wall(340, 0)).recipe);
    expect(under(wall(340, 0)).recipe).not.toBe(under(wall(340, 0.1)).recipe);
  });
});
