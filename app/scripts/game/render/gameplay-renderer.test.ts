import type * as Three from 'three';
import { expect, test } from 'vitest';
import { createGameplayRenderer } from './gameplay-renderer';

test('a shader stays when the last material that used it goes, and a new context begins with none', () => {
  const info = { programs: [{ usedTimes: 1 }] };
  /** A library that compiles one more shader in each of its frames. */
  class WebGLRenderer {
    info = info;
    render = () => void info.programs.push({ usedTimes: 1 });
    setPixelRatio() {}
    setClearColor() {}
  }
  const renderer = createGameplayRenderer({
    THREE: { WebGLRenderer } as unknown as typeof Three,
    canvas: {} as HTMLCanvasElement,
  });
  const draw = () => renderer.render({} as Three.Scene, {} as Three.Camera);
  draw();
  draw();
  // After the first draw the counts are [2, 2]; the second adds a 1 and raises just that one.
  expect(info.programs.map(({ usedTimes }) => usedTimes)).toEqual([2, 2, 2]);

  info.programs = [];
  draw();
  expect(info.programs.map(({ usedTimes }) => usedTimes)).toEqual([2]);
});
