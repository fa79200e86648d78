/*
 * Checks for a release once, downloads it and holds its installation back until the app quits. The
 * check hands a newer release to a download that runs on by itself and leaves behind an install
 * function. A restart is then requested, and installDownloaded, called while quitting, runs that
 * function. Every change of state is published as a copy.
 */
import { messageOf } from '../helpers';
import type { Release, UpdateFeed } from './update-feed';

/** Long enough for the loading screen to show that the download is complete. */
const RESTART_MS = 700;

export interface UpdateState {
  phase:
    | 'idle'
    | 'disabled'
    | 'development'
    | 'checking'
    | 'downloading'
    | 'current'
    | 'installing'
    | 'error';
  percent: number;
  version: string;
}

export interface UpdaterDeps {
  selfUpdates: boolean;
  /** Unpackaged or automated. */
  development: boolean;
  installedVersion: string;
  loadFeed(): Promise<UpdateFeed>;
  onStatus(state: UpdateState): void;
  restart(): void;
}

export interface Updater {
  /** Answers when the check has ended; a download goes on. Only the first call checks. */
  startDirectUpdater(): Promise<UpdateState>;
  getStatus(): UpdateState;
  /** For the moment of quitting. Does nothing unless an update is downloaded. */
  installDownloaded(): void;
}

/**
 * Compares digits as numbers, so 1.10.0 is newer than 1.9.0. An equal version isn't newer.
 */
const isNewer = (version: string, than: string) => version.localeCompare(than, 'en', { numeric: true }) > 0;

export function createUpdater(deps: UpdaterDeps): Updater {
  let state: UpdateState = { phase: deps.selfUpdates ? 'idle' : 'disabled', percent: 0, version: '' };
  let started = false;
  // Set from the end of a download until installDownloaded has tried it.
  let install: (() => void) | undefined;
  const getStatus = () => ({ ...state });

  function publishDirectUpdateState(fields: Partial<UpdateState>): UpdateState {
    state = { ...state, ...fields };
    deps.onStatus(getStatus());
    return getStatus();
  }

  function fail(warning: string, error: unknown): void {
    console.warn(`[Updater] ${warning}:`, messageOf(error));
    publishDirectUpdateState({ phase: 'error', percent: 0 });
  }
  const failCheck = (error: unknown) => fail('Direct update check failed', error);

  async function download(feed: UpdateFeed, release: Release): Promise<void> {
    publishDirectUpdateState({ phase: 'downloading', percent: 0, version: release.version });
    install = await feed.download(release, (reported) => {
      // Holds progress between the last value and 100: reports of 30, 20, 50 show as 30, 30, 50.
      // NaN counts as 0.
      publishDirectUpdateState({ percent: Math.max(state.percent, Math.min(100, reported || 0)) });
    });
    publishDirectUpdateState({ phase: 'installing', percent: 100 });
    setTimeout(deps.restart, RESTART_MS);
  }

  async function check(feed: UpdateFeed): Promise<void> {
    publishDirectUpdateState({ phase: 'checking', percent: 0, version: '' });
    const release = await feed.latest();
    // Not awaited, so that the check can end first. The download therefore needs its own catch;
    // the one around check wouldn't see its failure.
    if (isNewer(release.version, deps.installedVersion)) download(feed, release).catch(failCheck);
    else publishDirectUpdateState({ phase: 'current', percent: 0, version: release.version });
  }

  return {
    getStatus,

    async startDirectUpdater() {
      if (!deps.selfUpdates) return publishDirectUpdateState({ phase: 'disabled', percent: 0 });
      if (deps.development) return publishDirectUpdateState({ phase: 'development', percent: 0 });
      if (started) return getStatus();
      // Set before the first await, or two calls at once would both check. It stays set after a
      // failure, so there is no second try.
      started = true;
      // As the second argument, the loading handler doesn't see errors from check, which has its
      // own warning.
      await deps.loadFeed().then(
        (feed) => check(feed).catch(failCheck),
        (error) => fail('Direct updater unavailable', error),
      );
      return getStatus();
    },

    installDownloaded() {
      try {
        install?.();
      } catch (error) {
        fail('Could not install the update', error);
      }
      // Cleared after a failure too, so that a second call doesn't move the folders again.
      install = undefined;
    },
  };
}
