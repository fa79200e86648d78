import type { LanguageCode } from './languages';
import { readStored, writeStored } from './languages';

/** One record per runtime instance, shared by reference: read its fields at the moment of use. */
export interface LanguagePreferences {
  language: LanguageCode;
  tipsEnabled: boolean;
}

const TIPS_STORE_KEY = 'qv_tips_enabled';

export function createLanguagePreferencesState(initial: {
  language: LanguageCode;
  tipsEnabled: unknown;
}): LanguagePreferences {
  return { language: initial.language, tipsEnabled: Boolean(initial.tipsEnabled) };
}

/** Tips are on until the player switches them off. */
export function readTipsEnabled(storage: Pick<Storage, 'getItem'>): boolean {
  return readStored(storage, TIPS_STORE_KEY) !== '0';
}

export function storeTipsEnabled(storage: Pick<Storage, 'setItem'>, enabled: boolean): void {
  writeStored(storage, TIPS_STORE_KEY, enabled ? '1' : '0');
}
