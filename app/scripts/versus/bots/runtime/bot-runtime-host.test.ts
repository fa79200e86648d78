// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { CreateQuorravelRuntime } from '../../../app/page-runtime';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { createBotRuntimeHost } from './bot-runtime-host';

const page = window as RuntimeWindow;

/**
 * Serves for both levels: `own` may be the page or a bot's window, while `hostWindow` stays the
 * real page.
 */
function hostOn(own: RuntimeWindow, createRuntime: CreateQuorravelRuntime) {
  const { parent, location, document } = own;
  return createBotRuntimeHost({ window: own, parent, location, document, hostWindow: page, createRuntime });
}

/**
 * The default boot never settles, which holds the runner at `starting`. The runtime is created
 * within `createRunner`, so its first call, with the bot's window, is already recorded when this
 * returns.
 */
function startBot(boot: () => Promise<never> = () => new Promise(() => {})) {
  const createRuntime = vi.fn<CreateQuorravelRuntime>(boot);
  const emit = vi.fn();
  const runner = hostOn(page, createRuntime).createRunner('bot:expert', emit)!;
  return { runner, emit, own: createRuntime.mock.calls[0][0]!.window! };
}

test('a bot has a page of its own, knows that it is one, and hosts none', () => {
  page.history.replaceState(null, '', '/play?versusBotRunner=1&lang=es#top');
  document.body.innerHTML = '<div id="start-screen"></div><template id="game-ui-placeholder"></template>';
  page.QUORRAVEL_VERSION = 'page';
  const { own } = startBot();
  // The address is built anew from the one parameter, so `lang` and the hash are gone. The version
  // isn't among the bot window's own members and is read through from the page.
  expect([own.location.href, own.QUORRAVEL_VERSION]).toEqual([
    `${page.location.origin}/play?versusBotRunner=1`,
    'page',
  ]);

  own.QUORRAVEL_VERSION = 'bot';
  own.localStorage.setItem('key', 'bot');
  own.document.getElementById('start-screen')!.remove();
  // The page keeps its version and both body elements, and a second bot begins with an empty
  // storage.
  expect([page.QUORRAVEL_VERSION, startBot().own.localStorage.length, document.body.children.length]).toEqual(
    ['page', 0, 2],
  );

  // Inside a bot the address has the parameter and the parent differs from the window, so the host
  // is in runner mode and has no markup to build from.
  const inner = hostOn(own, vi.fn());
  expect([inner.runnerMode, inner.createRunner('bot:expert', vi.fn())]).toEqual([true, null]);
});

test('after its close nothing of a bot runs, and nothing passes', async () => {
  const { runner, emit, own } = startBot();
  const ran = vi.fn();
  // Echoes only what names the parent as its source, so one `heard` in `emit` proves both
  // directions.
  own.addEventListener(
    'message',
    ({ data, source }) => source === own.parent && own.parent.postMessage(data),
  );
  runner.postMessage('heard');
  own.setTimeout(ran);
  own.setInterval(ran);
  own.requestAnimationFrame(ran);
  own.queueMicrotask(ran);

  runner.close();
  own.parent.postMessage('late');
  expect([runner.postMessage('late'), own.setTimeout(ran), own.requestAnimationFrame(ran)]).toEqual([
    false,
    0,
    0,
  ]);
  // Waits for a frame and a timer of the real page, long enough for the bot's callbacks to have
  // run if they were still scheduled.
  await new Promise((resolve) => page.requestAnimationFrame(() => page.setTimeout(resolve, 5)));
  expect([ran.mock.calls, emit.mock.calls]).toEqual([[], [['heard']]]);
});

test('a game that fails to start is recorded, and never thrown into the page', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { runner } = startBot(() => Promise.reject(new Error('no stage')));
  // The rejection is handled in a later microtask, so the failure can't show yet.
  expect(runner.status().state).toBe('starting');
  await vi.waitFor(() =>
    expect(runner.status()).toEqual({ state: 'failed', error: expect.stringContaining('no stage') }),
  );
  expect(logged).toHaveBeenCalledOnce();
  logged.mockRestore();
});
