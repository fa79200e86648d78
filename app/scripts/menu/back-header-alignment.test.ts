/*
 * Drives the header alignment with hand-run frames and a made-up page, whose surface has two
 * pixels for each window pixel.
 */
import { expect, test } from 'vitest';
import { createSharedBackHeaderAlignment } from './back-header-alignment';

test('headers end before the player’s chip, measured once a frame', () => {
  const frames = new Map<number, (timeMs: number) => void>();
  const headers = [{ style: { paddingRight: '' } }, { style: { paddingRight: '' } }];
  const page: Record<string, unknown> = {
    'start-screen': { getBoundingClientRect: () => ({ left: 0, right: 960 }) },
  };
  const document = { getElementById: (id: string) => page[id] ?? null, querySelectorAll: () => headers };
  let measured = 0;
  const { align, release } = createSharedBackHeaderAlignment({
    document: document as unknown as Document,
    requestFrame: (callback) => {
      frames.set(frames.size + 1, callback);
      return frames.size;
    },
    cancelFrame: (frame) => void frames.delete(frame),
    rectToBodyRect({ left, right }) {
      measured += 1;
      return { left: left * 2, right: right * 2 };
    },
  });
  const runFrame = () => {
    for (const callback of frames.values()) callback(0);
    frames.clear();
  };
  // There is no chip yet, so the frame ends before anything is measured or padded.
  align();
  runFrame();
  expect(headers[0]!.style.paddingRight).toBe('');

  page['user-chip'] = { getBoundingClientRect: () => ({ left: 800.2, right: 940 }) };
  align();
  align();
  runFrame();
  // The screen ends at 960 × 2 = 1920 and the chip starts at 800.2 × 2 = 1600.4. The gap of 319.6
  // plus 64 rounds to 384. Two measurements, one per rectangle, show that the second request
  // replaced the first.
  expect([headers.map(({ style }) => style.paddingRight), measured]).toEqual([['384px', '384px'], 2]);
  // Releasing must cancel a frame that is still waiting.
  align();
  release();
  expect(frames.size).toBe(0);
});
