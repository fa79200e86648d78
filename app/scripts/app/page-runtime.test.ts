/*
 * Runs startPageRuntime against a hand-made page, once with a composition that succeeds and once
 * with one that throws. fakePage gives the window for the code under test and two things to look
 * at afterwards: the reload spy and the nodes appended to the loading screen. The first test takes
 * the factory out of compose's recorded arguments and builds a bot with it; the second reads the
 * texts and fires the recorded click listener.
 */
import { expect, test, vi } from 'vitest';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { type ComposeRuntime, type RuntimeHandle, startPageRuntime } from './page-runtime';
import type { TitleStage } from './title-stage';

/** As much of a page as the news of a failed start needs. */
function fakePage(lang: string) {
  const element = () => {
    const made = {
      id: '',
      textContent: '',
      isConnected: true,
      children: [] as unknown[],
      listeners: {} as Record<string, () => void>,
      classList: { add() {} },
      append: (...nodes: unknown[]) => void made.children.push(...nodes),
      // Keeps one listener per event type, a later one replacing the earlier, so a test can call
      // it directly without dispatching an event.
      addEventListener: (type: string, run: () => void) =>
        void Object.assign(made.listeners, { [type]: run }),
      querySelector: () => null,
      setAttribute() {},
      focus() {},
    };
    return made;
  };
  const screen = element();
  const reload = vi.fn();
  const document = {
    documentElement: { lang },
    getElementById: (id: string) => (id === 'loading-screen' ? screen : null),
    createElement: element,
  };
  const window = { document, location: { reload } } as unknown as RuntimeWindow;
  return { window, reload, shown: screen.children as ReturnType<typeof element>[] };
}

test('the page builds one game behind its title, and a bot is built by the same factory without it', async () => {
  const { window } = fakePage('en');
  const compose = vi.fn<ComposeRuntime>(async () => ({}) as RuntimeHandle);
  const title = {} as TitleStage;
  await startPageRuntime({
    window,
    version: '1.0.73',
    showTitle: async () => title,
    loadComposition: async () => compose,
  });
  expect(compose.mock.calls[0]![3]).toBe(title);
  expect([window.QUORRAVEL_VERSION, compose.mock.calls.length]).toEqual(['1.0.73', 1]);
  const bot = { parent: window };
  await compose.mock.calls[0]![1](bot);
  // Three arguments here against four for the page: the title is absent, and the factory handed on
  // is the very same function.
  expect(compose.mock.calls[1]).toEqual([bot, compose.mock.calls[0]![1], '1.0.73']);
});

test('a failed start is told in the language of the page, with a way to try again', async () => {
  const { window, reload, shown } = fakePage('es');
  // This throws before any promise exists, but startPageRuntime calls it inside its own try block,
  // so the caller still sees a rejection.
  const compose: ComposeRuntime = () => {
    throw new Error('Unknown shared runtime port: x');
  };
  const start = startPageRuntime({
    window,
    version: '',
    showTitle: async () => null,
    loadComposition: async () => compose,
  });
  await expect(start).rejects.toThrow('Unknown shared');
  expect(shown.map((node) => node.textContent)).toEqual(['No se ha podido iniciar Quorravel.', 'Reintentar']);
  shown[1]!.listeners.click!();
  expect(reload).toHaveBeenCalled();
});
