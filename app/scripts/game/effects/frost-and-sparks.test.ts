/*
 * Drives the frost and lava-spark views against a bare three.js scene and judges them by the
 * scene's children, with no renderer involved. Time passes only through explicit update calls, so
 * lifetimes are pinned between two steps, one just before the end and one just after it. A fixed
 * random value keeps sizes and places repeatable.
 */
import { Scene, Texture } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { createLavaSizzleView } from './obstacles/lava-sizzle-view';
import { createIceFrostTrailView } from './specials/ice-frost-trail-view';

describe('frost', () => {
  function setup() {
    const scene = new Scene();
    const playIceContactSound = vi.fn();
    const view = createIceFrostTrailView({
      scene,
      getTexture: () => new Texture(),
      playIceContactSound,
      random: () => 0.5,
    });
    return { scene, view, playIceContactSound, slide: {}, block: new Scene() };
  }

  it('lies evenly along a slide, however the frames fall, and fades when the slide ends', () => {
    const { scene, view, slide, block } = setup();
    view.begin(slide, block);
    for (const x of [0.05, 0.1, 0.4, 1]) {
      block.position.x = x;
      view.emit(slide, block);
    }
    const xs = scene.children.map(({ position }) => position.x);
    // Marks lie 0.105 apart, so a slide from 0 to 1 holds those at 0, 0.105 and so on up to 0.945;
    // the next would be at 1.05.
    expect(xs).toHaveLength(10);
    xs.forEach((x, index) => {
      expect(x).toBeCloseTo(0.105 * index);
    });
    view.finish(slide);
    // Ending the slide must leave no tracking data on the object, and a later emit with it must
    // add nothing.
    expect(slide).toEqual({});
    block.position.x = 2;
    view.emit(slide, block);
    view.update(0.37);
    expect(scene.children).toHaveLength(10);
    view.update(0.02);
    expect(scene.children).toEqual([]);
  });

  it('puffs where a block touches ice, and waits out another game', () => {
    const { scene, view, playIceContactSound } = setup();
    view.contact(0, 0);
    expect([scene.children.length, playIceContactSound.mock.calls.length]).toEqual([7, 1]);
    const parked = view.snapshot();
    // The parked snapshot has to survive a second contact, a clear and ten seconds that belong to
    // another game.
    view.detach();
    view.contact(1, 1);
    view.clear();
    view.update(10);
    expect(scene.children).toEqual([]);
    view.restore(parked);
    expect([scene.children.length, view.snapshot().sequence]).toEqual([7, 1]);
  });
});

describe('sparks on lava', () => {
  function setup() {
    const scene = new Scene();
    const view = createLavaSizzleView({
      scene,
      cellPos: (row, col) => ({ x: col, y: -row }),
      getTexture: () => new Texture(),
      random: () => 0.5,
    });
    return { scene, view };
  }

  // Heat that is not a number counts like 0, and heat above the threshold still gives a finite
  // number of sparks.
  it.each([
    [0, 6, 2],
    [Number.NaN, 6, 2],
    [1, 8, 3],
    [3, 6, 4],
    [9, 6, 6],
  ])('heat %d of %d gives %d', (heat, threshold, count) => {
    const { scene, view } = setup();
    view.spawn(5, 2, heat, { threshold });
    expect(scene.children[0].children).toHaveLength(count);
  });

  it('end by themselves, and with the block that they heat', () => {
    const { scene, view } = setup();
    view.spawn(5, 2, 6);
    // The sparks spawned at row 5 belong to the block above, so clearing row 5 keeps them and
    // clearing row 4 removes them.
    view.clearForCell(5, 2);
    expect(scene.children).toHaveLength(1);
    view.clearForCell(4, 2);
    expect(scene.children).toHaveLength(0);
    view.spawn(5, 2, 6, { burst: true });
    expect(scene.children[0].children).toHaveLength(13);
    view.update(0.6);
    expect(scene.children).toHaveLength(1);
    view.update(0.1);
    expect([scene.children.length, view.snapshot().length]).toEqual([0, 0]);
  });
});
