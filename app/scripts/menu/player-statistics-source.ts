/*
 * Gives the settings screen its statistics. Most accessors simply read the runtime's current
 * values when they are called, while a request fetches one mode's full board. That request ends
 * with the time limit or the caller's signal, whichever aborts first, and its timer is cancelled
 * however it ends.
 */
import type { NavigationRuntimeAssemblyPorts } from '../app/ports/navigation-runtime';
import type { ScoreRow } from '../rankings/record-types';
import type { SettingsRuntimePorts } from '../settings/settings-runtime-domain';

const SCORE_MODES = ['campaign', 'coop', 'survival', 'classic'] as const;
const LOAD_LIMIT_MS = 10_000;

type PlayerStatisticsPorts = Pick<
  NavigationRuntimeAssemblyPorts,
  | 'HS_API'
  | 'fetch'
  | 'startTimeout'
  | 'cancelTimeout'
  | 't'
  | '_languagePreferences'
  | '_identity'
  | '_profileStateSession'
  | '_gameplayStats'
  | '_readHighscoresCache'
  | '_loadUserStateFromServer'
  | 'getCampaignMapWorlds'
  | 'playMenuRuleSelectionSound'
>;

/** Loads one mode's whole board. Fails when it can't be had within the limit, or when nobody waits for it any more. */
async function loadScores(
  api: PlayerStatisticsPorts,
  mode: string,
  signal?: AbortSignal | null,
): Promise<readonly ScoreRow[]> {
  const limit = new AbortController();
  const timer = api.startTimeout(() => limit.abort(new Error('player-statistics-timeout')), LOAD_LIMIT_MS);
  // The combined signal carries the reason of whichever aborted first, so a caller can tell the
  // timeout from its own abort.
  const given = signal ? AbortSignal.any([signal, limit.signal]) : limit.signal;

  async function load(): Promise<readonly ScoreRow[]> {
    const address = `${api.HS_API}/highscores/top?limit=1000&worldId=${mode}`;
    const response = await api.fetch(address, { cache: 'no-store', signal: given });
    // After an HTTP error the body isn't read. The null is then refused below, just like a falsy
    // ok or a missing list; an empty list passes.
    const answer: { ok?: unknown; scores?: unknown } | null = response.ok ? await response.json() : null;
    if (!answer?.ok || !Array.isArray(answer.scores)) throw new Error('player-statistics-scores');
    return answer.scores;
  }

  try {
    // A signal that is already aborted sends no further event, so the listener below would wait in
    // vain. Thrown inside the try, this still cancels the timer.
    given.throwIfAborted();
    // The desktop's request proxy carries no abort signal, so the signal races the answer.
    const abandoned = new Promise<never>((_, reject) => {
      given.addEventListener('abort', () => reject(given.reason), { once: true });
    });
    return await Promise.race([load(), abandoned]);
  } finally {
    api.cancelTimeout(timer);
  }
}

/** What the statistics of the settings screen are made of. */
export const createPlayerStatisticsSource = (
  api: PlayerStatisticsPorts,
): SettingsRuntimePorts['statistics'] => ({
  translate: (key) => api.t(key),
  getLanguage: () => api._languagePreferences.language,
  getUser: () => api._identity.googleUser,
  getProfile: () => api._profileStateSession.state,
  getWorlds: () => api.getCampaignMapWorlds(),
  pendingSeconds: () => api._gameplayStats.unconfirmedSeconds(),
  playSound: () => api.playMenuRuleSelectionSound(),
  // A mode without a cache gets an empty list, so all four keys are present.
  readScores: () =>
    Object.fromEntries(SCORE_MODES.map((mode) => [mode, api._readHighscoresCache(mode) ?? []])),
  refreshProfile: () => api._loadUserStateFromServer({ force: true }),
  loadScores: (mode, signal) => loadScores(api, mode, signal),
});
