/*
 * Checks that pictures are painted one per idle moment, with a fake clock in place of the
 * browser's. Idle requests and timeouts share one map of waiting callbacks, and next() runs the
 * oldest of them by hand, so every step of the painter is visible in the log.
 */
import { expect, test, vi } from 'vitest';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { createIdlePainter } from './idle-painter';
import { textureOnFirstUse } from './on-first-use';

test('paints one picture in each idle moment, looks for more later, and leaves nothing behind', () => {
  const log: string[] = [];
  const picture = (name: string) =>
    textureOnFirstUse(() => {
      log.push(name);
      return {} as HTMLCanvasElement;
    });
  const wanted = [picture('a'), null, picture('b')];
  const waiting = new Map<number, () => void>();
  let handles = 0;
  const wait = (callback: () => void) => {
    waiting.set(++handles, callback);
    return handles;
  };
  // Handles start at 1, so a null handle becomes 0 and deletes nothing; bind() cancels once before
  // anything is waiting.
  const cancel = vi.fn((handle?: number | null) => void waiting.delete(handle ?? 0));
  const window = { requestIdleCallback: wait, cancelIdleCallback: cancel } as unknown as RuntimeWindow;
  const painter = createIdlePainter({
    window,
    startTimeout: wait,
    cancelTimeout: cancel,
    wanted: () => wanted,
  });
  function next(): void {
    const [[handle, callback]] = waiting as unknown as [[number, () => void]];
    waiting.delete(handle);
    callback();
  }

  painter.bind();
  expect(log).toEqual([]);
  next();
  expect(log).toEqual(['a']);
  // The first step skips the null and paints 'b'; the second finds nothing left and starts the
  // pause.
  next();
  next();
  wanted.push(picture('c'));
  // One step ends the pause and asks for an idle moment, the next paints 'c'.
  next();
  next();
  expect(log).toEqual(['a', 'b', 'c']);
  painter.release();
  expect(waiting.size).toBe(0);
});
