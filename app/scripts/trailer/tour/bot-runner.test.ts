/*
 * Checks that a "ready" sent too early is passed on once the bot's status turns to ready, and is
 * dropped when the bot fails or is closed. Fake timers drive the polling, and the test steers the
 * outcome by changing the status object that the fake runner keeps returning.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { BOT_PACKET_SOURCE } from '../../versus/bots/runner-packets';
import type { BotRunnerStatus } from '../../versus/bots/runtime/memory-runner';
import { createTrailerBotRunner } from './bot-runner';

afterEach(() => void vi.useRealTimers());

test.each<[BotRunnerStatus['state'], boolean, number]>([
  ['ready', false, 1],
  ['failed', false, 0],
  ['ready', true, 0],
])(
  'an early "ready" of a bot that ends up %s (closed: %s) is heard %i times',
  async (state, closes, times) => {
    vi.useFakeTimers();
    const status: BotRunnerStatus = { state: 'starting', error: '' };
    const heard = vi.fn();
    const runner = createTrailerBotRunner(
      (_, emit) => {
        // Sent before the factory has returned, so the wrapper has no runner to ask yet and must
        // count it as starting.
        emit({ source: BOT_PACKET_SOURCE, type: 'ready' });
        return { postMessage: () => true, close() {}, status: () => status };
      },
      'bot:intermediate',
      heard,
      { wait: (ms) => new Promise((waited) => setTimeout(waited, ms)), isCurrent: () => true },
    );
    await vi.advanceTimersByTimeAsync(1000);
    expect(heard).not.toHaveBeenCalled();
    status.state = state;
    if (closes) runner?.close();
    // The status has to leave 'starting' before this, or the polling would set new timers without
    // end.
    await vi.runAllTimersAsync();
    expect(heard).toHaveBeenCalledTimes(times);
  },
);
