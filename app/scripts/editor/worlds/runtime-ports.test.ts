/*
 * Checks, with fake timers, that a request for the list waits for a queued card order, but not
 * without end. Both ports share one `_worldSaves`, which is what puts the list behind the order.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { createWorldOrderSave } from '../persistence/world-order';
import type { FetchWorlds } from '../persistence/world-requests';
import { createWorldSaves } from '../persistence/world-saves';
import type { EditorWorldsPorts } from './composition-ports';
import { createEditorWorldListRuntimePorts, createEditorWorldsScreenRuntimePorts } from './runtime-ports';

// Each row gives the service's answer time in milliseconds and the number of order requests sent
// before the list is read.
it.each([
  ['only once all that the designer has just arranged is stored whole', 100, 4],
  ['without the order that a slow service needs minutes for', 60_000, 1],
])('reads the list %s', async (_, answerMs, stored) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const calls: string[] = [];
  // The call is recorded before the wait, so `calls` shows requests sent, not answered.
  const _editorFetch: FetchWorlds = async (url, { method = 'GET' } = {}) => {
    calls.push(`${method} ${url}`);
    await new Promise((answer) => setTimeout(answer, answerMs));
    return Response.json({});
  };
  // Holds just the ports that this path uses.
  const own: Partial<EditorWorldsPorts> = {
    _editorFetch,
    _worldSaves: createWorldSaves(),
    WORLDS_API: '/w',
    startTimeout: (step, ms) => Number(setTimeout(step, ms)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
  };
  const api = own as EditorWorldsPorts;
  const { queue } = createWorldOrderSave(createEditorWorldListRuntimePorts(api).orderSave);
  // New order first, previous order second. The two changes undo each other, yet both are sent.
  void queue([...'ba'], [...'ab']);
  void queue([...'ab'], [...'ba']);
  const { fetchWorlds } = createEditorWorldsScreenRuntimePorts(api, () => {});
  void fetchWorlds('/w');
  // At 100 ms, four requests in a row take 400 ms. At 60 seconds, the first is still unanswered
  // after these 20 seconds, yet the list must have been asked for.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(calls).toEqual([...['PUT /w/b', 'PUT /w/a', 'PUT /w/a', 'PUT /w/b'].slice(0, stored), 'GET /w']);
});
