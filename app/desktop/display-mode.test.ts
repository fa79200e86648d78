/*
 * Checks, against real files in a temporary folder, that unusable settings start fullscreen and
 * that saving the mode keeps unrelated fields.
 */
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { folderWith } from './desktop.fixture';
import { createDisplayModeFile } from './display-mode';
import { readJsonRecord } from './helpers';

// Broken JSON, JSON that is no object, and a mode in the wrong case: the comparison is exact.
it.each(['{', 'null', '{"displayMode":"Window"}'])('starts fullscreen with the file %s', (content) => {
  expect(createDisplayModeFile(folderWith({ 'desktop-settings.json': content })).getSavedDisplayMode()).toBe(
    'fullscreen',
  );
});

it('keeps the other fields of the file', () => {
  const folder = folderWith({ 'desktop-settings.json': '{"other":1}' });
  createDisplayModeFile(folder).saveDisplayMode('window');
  expect(readJsonRecord(join(folder, 'desktop-settings.json'))).toEqual({ other: 1, displayMode: 'window' });
});
