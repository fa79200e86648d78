/*
 * Keeps the display mode in the profile folder's settings file. Reading and saving both normalize,
 * so callers get one of two modes whatever the file or the page holds. Nothing is cached: each
 * call reads the file again.
 */
import { join } from 'node:path';
import type { DisplayMode } from '../scripts/rules/player-choices';
import { readJsonRecord, writeJsonFile } from './helpers';

export const normalizeDisplayMode = (mode: unknown): DisplayMode =>
  mode === 'window' ? 'window' : 'fullscreen';

/** Only decides how the next window starts. */
export interface DisplayModeFile {
  getSavedDisplayMode(): DisplayMode;
  saveDisplayMode(mode: unknown): DisplayMode;
}

export function createDisplayModeFile(profileFolder: string): DisplayModeFile {
  const file = join(profileFolder, 'desktop-settings.json');
  const readDesktopSettings = () => readJsonRecord(file);

  function writeDesktopSettings<Fields extends object>(fields: Fields): Fields {
    // The new fields come last and win; the others in the file survive.
    const merged = { ...readDesktopSettings(), ...fields };
    try {
      writeJsonFile(file, merged);
    } catch {
      // The choice still holds for this run.
    }
    return merged;
  }

  return {
    getSavedDisplayMode: () => normalizeDisplayMode(readDesktopSettings().displayMode),
    // Answers the normalized mode even when writing failed.
    saveDisplayMode: (mode) => writeDesktopSettings({ displayMode: normalizeDisplayMode(mode) }).displayMode,
  };
}
