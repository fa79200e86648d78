/*
 * Runs the disposer against recorders in place of an instance's parts, then checks the order of
 * the calls and what is left on the window. The setup builds the parts, disposes once and hands
 * back the shared call list, to which the host's own dispose writes as well. The cases differ only
 * in whether a stage element exists and whether the frame session is active.
 */
import { expect, test } from 'vitest';
import { createRuntimeDisposer, type RuntimeDisposerDeps } from './runtime-disposer';

/** Every part of an instance, of which each operation only writes down its name. */
function recorder(path: string, calls: string[], fixed: Record<string, unknown> = {}): unknown {
  // The target is a function because a proxy can be called only if its target can.
  return new Proxy(() => {}, {
    get: (_, name: string) =>
      name in fixed ? fixed[name] : recorder(path ? `${path}.${name}` : name, calls, {}),
    apply: () => void calls.push(path),
  });
}

function setup({ stage, active }: { stage: boolean; active: boolean }) {
  const calls: string[] = [];
  const botDebug = {};
  const window: Record<string, unknown> = { QuorravelVersusLobby: {}, QuorravelBot: botDebug };
  const part = (name: string, fixed = {}) => recorder(name, calls, fixed);
  const dispose = createRuntimeDisposer({
    window,
    document: { getElementById: () => (stage ? {} : null) },
    runtimeEnvironment: { dispose: () => void calls.push('host') },
    game: part('game', { frameSlot: { current: { active } }, soloResumeRuntime: null }),
    editor: part('editor'),
    versus: part('versus', { botTransport: null }),
    menu: part('menu'),
    app: part('app', { botDebug }),
    actions: part('actions'),
  } as unknown as RuntimeDisposerDeps);
  dispose();
  return { calls, window };
}

test.each([
  { stage: false, active: false, released: false },
  { stage: true, active: false, released: true },
  { stage: false, active: true, released: true },
])('with a stage: $stage, with a game: $active', ({ released, ...state }) => {
  const { calls } = setup(state);
  // Position 0 holds because soloResumeRuntime is null here and records nothing ahead of it; -1
  // means that the exit was not called.
  expect(calls.indexOf('game.sessionExit.dispose')).toBe(released ? 0 : -1);
  expect(calls.at(-1)).toBe('host');
});

test('nothing that the instance published stays on its window', () => {
  expect(setup({ stage: false, active: false }).window).toEqual({ QuorravelActiveChallenge: null });
});
