/*
 * Builds a shell on a fake page that already holds a menu and checks that only the newly mounted
 * views remain, and that asset addresses follow the document's base. The fake root and the mount
 * functions share one list of children, which stands in for the markup.
 */
import { expect, test } from 'vitest';
import type { RunMode } from '../game/engine/types';
import { createRuntimeShell } from './runtime-shell';

test("a bot's page, parsed with a menu in it, ends up with one menu", () => {
  let children = ['menu of the parsed page'];
  const root = {
    replaceChildren: () => {
      children = [];
    },
  };
  // The list is looked up at mount time, because replaceChildren puts a new array in its place.
  const mount = (name: string) => () => {
    children.push(name);
    return root as unknown as HTMLElement;
  };
  const shell = createRuntimeShell({
    document: { getElementById: () => root, baseURI: 'https://q.example/play/' } as unknown as Document,
    window: { location: { href: 'https://q.example/' } as Location },
    hasTitle: false,
    createRunModeState: () => ({}) as RunMode,
    createEditorModeState: () => ({}),
    mountMainMenuView: mount('menu'),
    mountSplashPromptView: mount('splash'),
  });
  expect(children).toEqual(['menu', 'splash']);
  // Resolved against the window's address instead, the path would lack the play folder.
  expect(shell.cssAssetUrl('assets/logo.png')).toBe('https://q.example/play/assets/logo.png');
});
