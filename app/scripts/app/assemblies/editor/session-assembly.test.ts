/*
 * Checks when the editor is loaded, and what becomes of calls made before, during and after that.
 * The module that builds the editor is replaced by a small fake, so a test can count the builds
 * and see what reaches the editor. The game's side is a handful of ports whose transition always
 * has the number 7, and reading any other port throws.
 */
import { expect, test, vi } from 'vitest';
import type { TransitionOptions } from '../../../game/stage/gameplay-transition';
import { type EditorSessionAssemblyPorts, editorCallsNames } from '../../ports/editor-session';
import { createEditorSessionAssembly } from './session-assembly';

const nothing = () => {};

/**
 * Vitest moves `vi.mock` above the other statements, so what its factory uses has to be hoisted as
 * well.
 */
const { built, editor } = vi.hoisted(() => ({
  built: vi.fn(),
  editor: { openWorldsScreen: vi.fn(), _editorIsReadOnly: () => true },
}));

vi.mock('./runtime-shell', () => ({
  createEditorRuntimeShellComposition() {
    built();
    return { editor };
  },
}));

/**
 * Holds the marks now set on the menu. It is shared by the tests and `assemble` doesn't empty it,
 * so a test that sets a mark should also see it removed.
 */
const outOfReach = new Set<string>();
const cover = {
  t: String,
  document: {
    querySelector: () => ({
      classList: {
        toggle: (mark: string, isSet: boolean) =>
          void (isSet ? outOfReach.add(mark) : outOfReach.delete(mark)),
      },
    }),
  },
  _isBackActionKey: ({ key }: KeyboardEvent) => key === 'Escape',
  _beginGameplayTransition: vi.fn((_title: string, _options: TransitionOptions) => 7),
  _finishGameplayTransition: nothing,
  _cancelGameplayTransition: vi.fn(),
};

/** Much of the game is built after the editor: reading a port too early is a fault of the wiring. */
function assemble() {
  // Forgets the recorded calls but keeps the implementations, so the transition still returns 7.
  vi.clearAllMocks();
  const nothingYet = new Proxy(cover, {
    get(built, name: string) {
      if (Object.hasOwn(built, name)) return Reflect.get(built, name);
      throw new Error(`${name} isn't built yet`);
    },
  });
  return createEditorSessionAssembly(nothingYet as unknown as EditorSessionAssemblyPorts);
}

test('it has every operation that others hold, and loads nothing for a question', async () => {
  const assembly = assemble();
  expect(editorCallsNames.filter((name) => typeof assembly[name] !== 'function')).toEqual([]);
  expect([assembly._editorIsReadOnly(), assembly._cfgGetCurrentLevel()]).toEqual([false, null]);
  // Waits for imports under way; otherwise the next check could pass merely because a load hadn't
  // finished.
  await vi.dynamicImportSettled();
  expect(built).not.toHaveBeenCalled();
});

test('the first opening builds the editor once, and operations held before then reach it', async () => {
  // Both functions are taken off the assembly before anything has loaded, and the question answers
  // true afterwards. It must therefore look for the editor at each call.
  const { openWorldsScreen, _editorIsReadOnly } = assemble();
  await Promise.all([openWorldsScreen(false), openWorldsScreen(true)]);
  expect(built).toHaveBeenCalledOnce();
  expect(editor.openWorldsScreen).toHaveBeenLastCalledWith(true, { onShown: expect.any(Function) });
  expect(_editorIsReadOnly()).toBe(true);
});

test.each<[string, (assembly: ReturnType<typeof assemble>) => unknown]>([
  ['by another screen', ({ _worldsScreenLauncher }) => _worldsScreenLauncher.invalidate()],
  [
    'by the back key',
    () => {
      // Fetches the key handler that the opening gave to the transition. The `x` must be ignored,
      // and only `Escape` calls the opening off.
      const [, { onKey }] = cover._beginGameplayTransition.mock.lastCall!;
      for (const key of ['x', 'Escape']) onKey?.({ key } as KeyboardEvent);
    },
  ],
])('an opening that is called off %s while the editor loads opens nothing', async (_, callOff) => {
  const assembly = assemble();
  const opening = assembly.openWorldsScreen();
  // There is no await between the opening and this call, so it falls into the time in which the
  // editor is still loading.
  callOff(assembly);
  await opening;
  expect(editor.openWorldsScreen).not.toHaveBeenCalled();
  expect(cover._cancelGameplayTransition).toHaveBeenCalledWith(7);
});

test('an editor that could not be had says so in the menu, until it is tried again', async () => {
  const { openWorldsScreen } = assemble();
  // Fails a single time, so the second opening succeeds and has to clear the mark that the first
  // one left.
  editor.openWorldsScreen.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await expect(openWorldsScreen()).rejects.toThrow('Failed to fetch');
  expect([...outOfReach]).toEqual(['out-of-reach']);
  await openWorldsScreen();
  expect(outOfReach.size).toBe(0);
});
