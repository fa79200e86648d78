/*
 * Remembers the directions that steering needs between frames, among them a blocked move that
 * waits until a deadline on the given clock. A snapshot stores the time left instead of the
 * deadline, so a restored move goes on from the clock's new reading.
 */
import type { HorizontalInputState } from '../types';

export function createHorizontalInputState(now: () => number): HorizontalInputState {
  const remainingMs = (): number => (state.bufferedDir ? Math.max(0, state.bufferedUntilMs - now()) : 0);

  const state: HorizontalInputState = {
    currentLastDir: 0,
    bufferedDir: 0,
    bufferedUntilMs: 0,
    heldBlockedMoveDir: 0,
    pushBlockedTiltHeldDir: 0,
    clearBuffer() {
      state.bufferedDir = 0;
      state.bufferedUntilMs = 0;
    },
    queueBuffer(dir, durationMs) {
      state.bufferedDir = dir;
      state.bufferedUntilMs = now() + durationMs;
    },
    // The deadline itself still counts: a move queued at 1000 for 300 ms is valid at 1300 and
    // expired at 1301.
    bufferExpired: (hasPiece) => !hasPiece || !state.bufferedDir || now() > state.bufferedUntilMs,
    resetTransient() {
      state.clearBuffer();
      state.heldBlockedMoveDir = 0;
      state.pushBlockedTiltHeldDir = 0;
    },
    reset() {
      state.resetTransient();
      state.currentLastDir = 0;
    },
    snapshot() {
      const bufferedRemainingMs = remainingMs();
      return {
        currentLastDir: state.currentLastDir,
        bufferedDir: bufferedRemainingMs > 0 ? state.bufferedDir : 0,
        bufferedRemainingMs,
      };
    },
    restore(snapshot) {
      // Clears everything first, so a missing snapshot leaves an empty state.
      state.reset();
      state.currentLastDir = snapshot?.currentLastDir ?? 0;
      const { bufferedDir = 0, bufferedRemainingMs = 0 } = snapshot ?? {};
      if (bufferedDir && bufferedRemainingMs > 0) state.queueBuffer(bufferedDir, bufferedRemainingMs);
    },
  };
  return state;
}
