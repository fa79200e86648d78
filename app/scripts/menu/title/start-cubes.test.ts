/*
 * Drives the falling cubes with real Three.js scenes and a fake renderer that only records what it
 * is told. Each test passes its own times to update(), so no clock is involved, and compares the
 * positions and scales of the meshes between frames.
 */
import * as THREE from 'three';
import { expect, test, vi } from 'vitest';
import { createStagePage } from '../../game/stage/stage-page.fixture';
import { seededRandom } from '../../rules/seeded-random';
import { createStartCubes, type StartCubesDeps } from './start-cubes';

/** The cubes on a page without a graphics card. `scene` is what was drawn last. */
function createBench() {
  const { document, find } = createStagePage(
    '<div id="start-screen"><canvas id="start-cubes-canvas"></canvas></div>',
  );
  // A ratio of 3 lies above the cap of 1.25, so the first test can see the cap at work.
  const screen = { devicePixelRatio: 3 };
  Object.assign(document, { hidden: false, defaultView: screen });
  const canvas = find('#start-cubes-canvas');
  // The cubes take their document, and through it the window, from the canvas.
  Object.assign(canvas, { ownerDocument: document });
  const seen = {
    scene: null as THREE.Scene | null,
    frames: 0,
    size: [0, 0],
    ratio: 0,
    lost: 0,
    isBlind: false,
  };

  class Renderer {
    constructor() {
      // Throws where a browser without WebGL would, before any scene is stored.
      if (seen.isBlind) throw new Error('Error creating WebGL context.');
    }
    setPixelRatio(ratio: number) {
      seen.ratio = ratio;
    }
    setClearColor() {}
    setSize(...size: number[]) {
      seen.size = size.slice(0, 2);
    }
    render(scene: THREE.Scene) {
      seen.scene = scene;
      seen.frames += 1;
    }
    forceContextLoss() {
      seen.lost += 1;
    }
    dispose() {}
  }
  const cubes = createStartCubes({
    THREE: { ...THREE, WebGLRenderer: Renderer } as unknown as StartCubesDeps['THREE'],
    canvas: canvas as unknown as HTMLCanvasElement,
    blockTextures: [],
    seededRandom,
    configuredStandardTypes: (count) => Array.from({ length: count }, (_, index) => index),
    normalBlockCount: 21,
    gameWidth: 1920,
    gameHeight: 1080,
  });
  // Lights are children of the scene too, hence the filter. The numbers are copied out, so an
  // earlier picture stays as it was when the cubes move on.
  const picture = () =>
    seen
      .scene!.children.filter((child) => child instanceof THREE.Mesh)
      .map(({ position, scale }) => [position.x, position.y, position.z, scale.x]);
  return { cubes, seen, picture, screen, classes: find('#start-screen').classList as DOMTokenList, find };
}

test('every return to the menu begins with the same picture, drawn for the present screen', () => {
  const { cubes, seen, picture, screen } = createBench();
  cubes.init();
  // The first frame after a start has a step of zero, so this shows the untouched seeded layout.
  cubes.update(1000);
  const first = picture();
  expect(first).toHaveLength(24);
  expect(seen).toMatchObject({ size: [1920, 1080], ratio: 1.25 });
  screen.devicePixelRatio = 1;
  cubes.resize();
  expect(seen.ratio).toBe(1);
  cubes.update(1100);
  cubes.release();
  // Releasing again must not lose the context a second time.
  cubes.release();
  expect(seen.lost).toBe(1);
  cubes.resume();
  cubes.update(9000);
  expect(picture()).toEqual(first);
});

test('cubes rest under another screen and go on without a jump', () => {
  const { cubes, seen, picture, classes } = createBench();
  cubes.init();
  cubes.update(0);
  const before = picture();
  classes.add('settings-open');
  cubes.update(16);
  expect(seen.frames).toBe(1);
  classes.remove('settings-open');
  // Almost a minute has passed, but the first frame after a rest takes its own time as the
  // previous one, so nothing moves.
  cubes.update(60_000);
  expect(picture()).toEqual(before);
});

test('a late frame moves a cube by a tenth of a second at most, and a fallen one starts above the screen', () => {
  const { cubes, picture } = createBench();
  // Only respawned cubes draw from Math.random: 6.2 + 4.8 × 0.5 puts them at a height of 8.6.
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  cubes.init();
  cubes.update(0);
  const before = picture();
  cubes.update(2000);
  for (const [index, [, y]] of picture().entries()) {
    const fallen = before[index]![1]! - y!;
    // The fastest cube falls 1 + 1.1 + 0.05 × 3.4 = 2.27 units per second, thus 0.227 in the
    // longest step of 0.1 s.
    if (fallen > 0) expect(fallen).toBeLessThanOrEqual(0.2271);
    else expect(y).toBeCloseTo(8.6);
  }
  // These 179 steps of 0.1 s take even the slowest cube down 17.9 units, more than the 14.4 from
  // the highest start to the respawn line at -6.4.
  for (let now = 2100; now < 20_000; now += 100) cubes.update(now);
  for (const [, y] of picture()) expect(y).toBeGreaterThan(-6.41);
});

test('the menu comes back without cubes where nothing can be drawn in 3D', () => {
  const { cubes, seen } = createBench();
  // Set before resume(), which is what first creates the renderer here.
  seen.isBlind = true;
  cubes.resume();
  cubes.update(0);
  expect(seen.frames).toBe(0);
});
