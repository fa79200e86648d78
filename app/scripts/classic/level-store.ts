/** Where the classic campaign comes from and goes to: the service, with the shipped file to fall back on. */
import {
  type ClassicCampaign,
  classicCampaignSignature,
  decodeClassicLevels,
  unifyClassicBoards,
} from '../rules/classic/campaign-file';
import { API_ORIGIN } from '../runtime/service-origins';
import { withinTime } from '../runtime/time-limit';

export const CLASSIC_API = API_ORIGIN;

const LOAD_LIMIT_MS = 5000;
const SAVE_LIMIT_MS = 15_000;
/** For a save that waits for its player to sign in again. */
const SIGN_IN_LIMIT_MS = 10 * 60_000;
const MIRROR_LIMIT_MS = 10_000;

export interface LoadedClassicLevels {
  data: ClassicCampaign;
  /** 0 while nothing is published; null when the service gave no usable answer. */
  revision: number | null;
}

export interface ClassicLevelStore {
  load(options?: { signal?: AbortSignal }): Promise<LoadedClassicLevels>;
  /** The campaign that is shipped with the game. */
  bundled(options?: { signal?: AbortSignal }): Promise<ClassicCampaign>;
  /**
   * Publishes an edit of the campaign that had this revision and this signature, and gives the new revision.
   * A refusal carries the `code` CONFLICT or SAVE_FAILED.
   */
  save(data: ClassicCampaign, revision: number | null, baseline: string): Promise<number>;
}

export interface ClassicLevelStoreDeps {
  window: Pick<Window, 'fetch' | 'setTimeout' | 'clearTimeout'> & { location: Pick<Location, 'hostname'> };
  apiBase?: string;
  fetchAuthenticated?(address: string, init: RequestInit & { authInteractive?: boolean }): Promise<Response>;
}

const UNAUTHORIZED = 401;
const FORBIDDEN = 403;

const refusal = (message: string, code: 'CONFLICT' | 'SAVE_FAILED') =>
  Object.assign(new Error(message), { code });

export function createClassicLevelStore({
  window,
  apiBase = CLASSIC_API,
  fetchAuthenticated,
}: ClassicLevelStoreDeps): ClassicLevelStore {
  const timers = {
    startTimeout: window.setTimeout.bind(window),
    cancelTimeout: window.clearTimeout.bind(window),
  };

  const bundled: ClassicLevelStore['bundled'] = async ({ signal } = {}) => {
    const response = await window.fetch('data/classic/levels.dat', { cache: 'no-store', signal });
    if (!response.ok) throw new Error('Classic fallback unavailable');
    return unifyClassicBoards(decodeClassicLevels(new Uint8Array(await response.arrayBuffer())));
  };

  async function loadPublished(signal?: AbortSignal): Promise<LoadedClassicLevels> {
    const { ok, found, revision, data } = await withinTime(timers, LOAD_LIMIT_MS, async (limit) => {
      const response = await window.fetch(`${apiBase}/classic/levels`, {
        cache: 'no-store',
        signal: signal ? AbortSignal.any([signal, limit]) : limit,
      });
      if (!response.ok) throw new Error('Classic service unavailable');
      return response.json();
    });
    if (ok === true && Number.isInteger(revision) && revision >= 0) {
      if (found === true) return { data: unifyClassicBoards(data), revision };
      if (found === false && revision === 0) return { data: await bundled({ signal }), revision };
    }
    throw new Error('Invalid Classic response');
  }

  const load: ClassicLevelStore['load'] = async ({ signal } = {}) => {
    try {
      return await loadPublished(signal);
    } catch {
      signal?.throwIfAborted();
      return { data: await bundled({ signal }), revision: null };
    }
  };

  /** An edit that began offline may only replace the very campaign that it began from. */
  async function revisionOf(baseline: string): Promise<number> {
    const { data, revision } = await load();
    if (revision === null) throw new Error('Classic service unavailable');
    if (classicCampaignSignature(data) !== baseline) {
      throw refusal('Classic campaign changed while offline', 'CONFLICT');
    }
    return revision;
  }

  async function mirrorIntoProject(): Promise<void> {
    if (!['localhost', '127.0.0.1'].includes(window.location.hostname)) return;
    const response = await withinTime(timers, MIRROR_LIMIT_MS, (signal) =>
      window.fetch('/__dev/classic/levels/sync', { method: 'POST', cache: 'no-store', signal }),
    ).catch(() => null);
    if (!response?.ok)
      console.warn('Classic was published; project fallback will sync before the next build');
  }

  const save: ClassicLevelStore['save'] = async (data, startedFrom, baseline) => {
    if (!fetchAuthenticated) throw new Error('Classic service unavailable');
    const revision = startedFrom ?? (await revisionOf(baseline));
    const body = JSON.stringify({ data: unifyClassicBoards(data), revision });
    const publish = (limitMs: number, authInteractive: boolean) =>
      withinTime(timers, limitMs, async (signal) => {
        const response = await fetchAuthenticated(`${apiBase}/admin/classic/levels`, {
          method: 'PUT',
          headers: { 'Content-Type': 'application/json' },
          body,
          cache: 'no-store',
          authInteractive,
          signal,
        });
        return { response, answer: await response.json() };
      });
    let published = await publish(SAVE_LIMIT_MS, false);
    // Whoever left the editor to sign in would lose the changes, and so would who took the wrong account for it.
    for (const refusal of [UNAUTHORIZED, FORBIDDEN]) {
      if (published.response.status === refusal) published = await publish(SIGN_IN_LIMIT_MS, true);
    }
    const { response, answer } = published;
    if (
      !response.ok ||
      answer?.ok !== true ||
      !Number.isInteger(answer.revision) ||
      answer.revision <= revision
    ) {
      throw refusal('Classic save failed', response.status === 409 ? 'CONFLICT' : 'SAVE_FAILED');
    }
    await mirrorIntoProject();
    return answer.revision;
  };

  return { load, bundled, save };
}
