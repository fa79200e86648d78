/*
 * Checks the file dialog's rules with tables of inputs and expected answers: size texts at their
 * unit borders, paths against roots, and root labels. One plain test covers which of several
 * nested roots wins. No translation is loaded, because the labels are compared with the text keys
 * themselves.
 */
import { expect, test } from 'vitest';
import {
  _controllerFileBrowserRootLabel,
  fileSizeText,
  isWithinRoot,
  rootOfFolder,
} from './file-browser-rules';

test.each([
  [1023, '1023 B'],
  [1024, '1 KB'],
  [1536, '2 KB'],
  [1048575, '1024 KB'],
  [1.5 * 1024 ** 2, '1.5 MB'],
  [10 * 1024 ** 2, '10 MB'],
])('%i bytes read %s', (bytes, text) => {
  expect(fileSizeText(bytes)).toBe(text);
});

test.each([
  ['/home/ana', '/home/ana', true],
  ['/home/ana/Maps', '/home/ana', true],
  ['/home/anabel', '/home/ana', false],
  ['C:\\Users\\Ana', 'c:\\', true],
  ['C:\\Users\\Ana', 'C:\\Users', true],
  ['/home', '', false],
])('%s within %s: %s', (path, root, expected) => {
  expect(isWithinRoot(path, root)).toBe(expected);
});

test('the innermost root holds the folder', () => {
  const roots = ['/home/ana', '/home/ana/Pictures', '/mnt'].map((path) => ({ id: path, label: '', path }));
  // The folder differs in case from its root, and both '/home/ana' (9 characters) and
  // '/home/ana/Pictures' (18) contain it.
  expect(rootOfFolder(roots, '/home/ana/pictures/maps')?.path).toBe('/home/ana/Pictures');
  expect(rootOfFolder(roots, '/srv')).toBeUndefined();
});

test.each([
  ['pictures', 'x', 'fileBrowser.root.pictures'],
  ['drive-d', 'D:', 'D:'],
  ['drive-d', '', 'fileBrowser.root.drive'],
  ['removable', 'x', 'fileBrowser.root.mounts'],
  ['nas', 'Attic', 'Attic'],
  ['nas', '', 'Home'],
])('the root %s, called "%s", reads %s', (id, label, expected) => {
  expect(_controllerFileBrowserRootLabel({ id, label }, (key) => key)).toBe(expected);
});
