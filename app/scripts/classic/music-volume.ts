import { DEFAULT_VOLUMES, readVolume, SETTING_KEYS } from '../settings/settings-record';

/** The player's music volume, from 0 to 100. All of the cabinet's sound follows it. */
export function musicVolume(window: Pick<Window, 'localStorage'>): number {
  try {
    return readVolume(window.localStorage.getItem(SETTING_KEYS.musicVol), DEFAULT_VOLUMES.musicVol);
  } catch {
    return DEFAULT_VOLUMES.musicVol;
  }
}
