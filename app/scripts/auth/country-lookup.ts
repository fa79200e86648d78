import { arrivesWithin } from '../game/stage/arrival';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';

export interface CountryLookupDeps
  extends Pick<RuntimeEnvironment, 'fetch' | 'startTimeout' | 'cancelTimeout'> {
  /** Answers with {country}. Nobody is asked while it is empty. */
  url: string;
}

/** The profile waits for it. */
const LIMIT_MS = 4000;

/** Finds the country that the player's address belongs to; empty when that can't be told soon. */
export function createCountryLookup(deps: CountryLookupDeps): () => Promise<string> {
  return async () => {
    if (!deps.url) return '';
    let country = '';
    async function ask(): Promise<void> {
      const response = await deps.fetch(deps.url, { credentials: 'omit' });
      if (response.ok) country = String((await response.json())?.country ?? '');
    }
    await arrivesWithin(ask(), LIMIT_MS, deps);
    return country;
  };
}
