import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import { SEEN_HELPERS_LOCAL_KEY, SPECIAL_INTRO_HELPER_PREFIX, SPECIAL_INTRO_SEEN_KEY } from './helper-keys';
import { helperVersion, normalizeSeenHelpers, raiseSeenHelpers, type SeenHelpers } from './seen-helpers';

/** What the progress uses of a player's profile. */
export interface HelperProfile {
  seenHelpers?: unknown;
}

/** What it uses of a write that waits for the network. */
export interface QueuedHelperWrite {
  userSub: string;
  queueType: string;
  body?: unknown;
}

export interface HelperProgressDeps<Profile extends HelperProfile, Queued extends QueuedHelperWrite>
  extends Pick<RuntimeEnvironment, 'persistentStore' | 'windowStore' | 'startTimeout' | 'cancelTimeout'> {
  /** The signed-in player; nothing for a guest. */
  getUser(): { sub: string } | null | undefined;
  getProfile(): Profile | null | undefined;
  setProfile(profile: Profile, sub: string): void;
  /** Loads the player's cached profile and makes it the current one. */
  loadCached(): Profile | null | undefined;
  cache(profile: Profile): void;
  /** Sends a write, or keeps it until it can be sent. */
  writeJson(
    url: string,
    options: { method: 'PUT'; body: object; queueType: string; interactive: false },
  ): Promise<unknown>;
  /** The backend's address. */
  editorApi: string;
  /** Oldest first. */
  readQueue(): readonly Queued[];
  writeQueue(entries: Queued[]): void;
  /** Forgets which helps the current game has shown. */
  clearTransient(): void;
  /** Translates the mounted views anew, and with them the button that resets the helps. */
  applyLanguage(): void;
}

/** Remembers which helps the player doesn't need again: on this machine, in the profile and on the backend. */
export interface HelperProgress {
  has(helperKey: string, version?: number): boolean;
  hasToReset(): boolean;
  mark(helperKey: string, version?: number): void;
  /** Forgets everything, everywhere. */
  reset(): void;
  /** Call it whenever a profile has been loaded: it learns what this machine knows. */
  syncAfterUserStateLoaded(): void;
  writeLocal(seen: SeenHelpers): void;
  cancelPendingSave(): void;
}

const SAVE_DELAY_MS = 350;
const QUEUE_TYPE = 'userHelpers';

export function createHelperProgress<Profile extends HelperProfile, Queued extends QueuedHelperWrite>(
  deps: HelperProgressDeps<Profile, Queued>,
): HelperProgress {
  const { persistentStore, windowStore } = deps;
  let saveTimer: TimerHandle | null = null;

  function writeLocal(seen: SeenHelpers): void {
    try {
      persistentStore.setItem(SEEN_HELPERS_LOCAL_KEY, JSON.stringify(seen));
    } catch {
      // A full or forbidden store: the player sees the help again.
    }
  }

  /** Takes over what an earlier release noted for this window. */
  function migrateWindowList(seen: SeenHelpers): void {
    try {
      const ids: unknown = JSON.parse(windowStore.getItem(SPECIAL_INTRO_SEEN_KEY) || '[]');
      if (!Array.isArray(ids) || ids.length === 0) return;
      for (const id of ids) if (id) seen[`${SPECIAL_INTRO_HELPER_PREFIX}${id}`] = 1;
      writeLocal(seen);
      windowStore.removeItem(SPECIAL_INTRO_SEEN_KEY);
    } catch {
      // Nobody misses a list that can't be read.
    }
  }

  function readLocal(): SeenHelpers {
    let seen: SeenHelpers = {};
    try {
      seen = normalizeSeenHelpers(JSON.parse(persistentStore.getItem(SEEN_HELPERS_LOCAL_KEY) || '{}'));
    } catch {
      // The next mark writes a good one.
    }
    migrateWindowList(seen);
    return seen;
  }

  function seenInProfile(profile: Profile): SeenHelpers {
    const seen = normalizeSeenHelpers(profile.seenHelpers);
    profile.seenHelpers = seen;
    return seen;
  }

  /** The signed-in player's profile counts alone; a guest has what this machine knows. */
  function currentSeen(): SeenHelpers {
    const profile = deps.getUser() && deps.getProfile();
    return profile ? seenInProfile(profile) : readLocal();
  }

  function send(seenHelpers: SeenHelpers): void {
    deps
      .writeJson(`${deps.editorApi}/user/helpers`, {
        method: 'PUT',
        body: { seenHelpers },
        queueType: QUEUE_TYPE,
        interactive: false,
      })
      .catch(() => {});
  }

  function cancelPendingSave(): void {
    deps.cancelTimeout(saveTimer);
    saveTimer = null;
  }

  function scheduleSave(): void {
    if (!deps.getUser() || !deps.getProfile()) return;
    cancelPendingSave();
    saveTimer = deps.startTimeout(() => {
      saveTimer = null;
      const profile = deps.getUser() && deps.getProfile();
      if (profile) send({ ...seenInProfile(profile) });
    }, SAVE_DELAY_MS);
  }

  function keep(profile: Profile, sub: string): void {
    deps.setProfile(profile, sub);
    deps.cache(profile);
  }

  const isOwnWrite = (entry: Queued, sub: string): boolean =>
    entry.queueType === QUEUE_TYPE && entry.userSub === sub;

  /** What the player's writes said that the backend hasn't taken yet, oldest first. */
  const waitingRecords = (sub: string): SeenHelpers[] =>
    deps
      .readQueue()
      .filter((entry) => isOwnWrite(entry, sub))
      .map(({ body }) => normalizeSeenHelpers((body as HelperProfile | null | undefined)?.seenHelpers));

  const dropWaiting = (sub: string): void =>
    deps.writeQueue(deps.readQueue().filter((entry) => !isOwnWrite(entry, sub)));

  /**
   * Brings what waits together with a profile that has just been loaded, and that may know helps from another
   * machine: only after a reset they are forgotten. True when the backend has to learn of it.
   */
  function mergeWaiting(profile: Profile, sub: string): boolean {
    const waiting = waitingRecords(sub);
    const last = waiting.at(-1);
    if (!last) return false;
    if (waiting.some((seen) => Object.keys(seen).length === 0)) {
      profile.seenHelpers = last;
      return false;
    }
    raiseSeenHelpers(seenInProfile(profile), last);
    // It would replace the whole record.
    dropWaiting(sub);
    return true;
  }

  return {
    has: (helperKey, version = 1) => (currentSeen()[helperKey] ?? 0) >= version,
    hasToReset: () => Object.keys(currentSeen()).length > 0,

    mark(helperKey, version = 1) {
      const marked = { [helperKey]: helperVersion(version) };
      const local = readLocal();
      if (raiseSeenHelpers(local, marked)) writeLocal(local);
      const user = deps.getUser();
      // Without a profile nothing is made up: the one that loads learns it from this machine.
      const profile = user && (deps.getProfile() ?? deps.loadCached());
      if (profile && raiseSeenHelpers(seenInProfile(profile), marked)) {
        keep(profile, user.sub);
        scheduleSave();
      }
      deps.applyLanguage();
    },

    reset() {
      if (Object.keys(currentSeen()).length > 0) {
        cancelPendingSave();
        deps.clearTransient();
        writeLocal({});
        try {
          windowStore.removeItem(SPECIAL_INTRO_SEEN_KEY);
        } catch {
          // It was read and taken over above, if it could be.
        }
        const user = deps.getUser();
        if (user) {
          dropWaiting(user.sub);
          const profile = deps.getProfile() ?? deps.loadCached();
          if (profile) {
            profile.seenHelpers = {};
            keep(profile, user.sub);
          }
          send({});
        }
      }
      deps.applyLanguage();
    },

    syncAfterUserStateLoaded() {
      const user = deps.getUser();
      const profile = user && deps.getProfile();
      if (!profile) return;
      const merged = mergeWaiting(profile, user.sub);
      const rose = raiseSeenHelpers(seenInProfile(profile), readLocal());
      deps.cache(profile);
      if (merged || rose) scheduleSave();
      deps.applyLanguage();
    },

    writeLocal,
    cancelPendingSave,
  };
}
