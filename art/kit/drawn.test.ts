/*
 * Checks when a project's pictures count as drawn, on a tiny project in a temporary folder that is
 * built before each test and removed after it. Each test notes the pictures as complete with the
 * sources of that moment, and then asks again, in most cases after changing a file.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { drawnPicturesOf } from './drawn';

let project: string;
/**
 * Makes the folders too, so a test can name any path.
 */
const put = (path: string, text: string) => {
  mkdirSync(dirname(join(project, path)), { recursive: true });
  writeFileSync(join(project, path), text);
};

beforeEach(() => {
  project = mkdtempSync(join(tmpdir(), 'drawn-'));
  put('package-lock.json', '{}');
  // This import is what makes app/sizes.ts part of the sources; nothing imports app/other.ts.
  put('art/pictures/rock.ts', "import { SIZE } from '../../app/sizes';");
  put('app/sizes.ts', 'export const SIZE = 1;');
  put('app/other.ts', '');
  // An empty file will do, as a picture is only looked for, not read.
  put('app/assets/rock.png', '');
});
afterEach(() => rmSync(project, { recursive: true }));

test('the first pictures alone are not all of them', () => {
  const pictures = drawnPicturesOf(project);
  // The note says that only the first pictures were drawn, which answers the narrower question but
  // not the wider one.
  pictures.complete(pictures.sources(), ['rock.png'], true);
  expect([pictures.isComplete(true), pictures.isComplete()]).toEqual([true, false]);
});

test.each([
  { change: 'nothing', isComplete: true, make: () => {} },
  { change: 'a file that no picture uses', isComplete: true, make: () => put('app/other.ts', '1') },
  {
    change: 'a missing picture',
    isComplete: false,
    make: () => rmSync(join(project, 'app/assets/rock.png')),
  },
  { change: 'a new drawing program', isComplete: false, make: () => put('art/pictures/tree.ts', '') },
  {
    change: 'what a program imports',
    isComplete: false,
    make: () => put('app/sizes.ts', 'export const SIZE = 2;'),
  },
])('after $change, all pictures are there: $isComplete', ({ isComplete, make }) => {
  const pictures = drawnPicturesOf(project);
  // No note has been written yet, and a note that can't be read counts as incomplete.
  expect(pictures.isComplete()).toBe(false);
  pictures.complete(pictures.sources(), ['rock.png']);
  make();
  expect(pictures.isComplete()).toBe(isComplete);
});
