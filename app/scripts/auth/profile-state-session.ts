import { isRecord } from '../rules/is-record';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { AuthIdentityState } from './auth-identity-state';
import type { PlayerRecord } from './identity-types';
import type { ProfileState } from './profile-state';
import { type QueuedAuthWrite, withQueuedWrites } from './queued-writes';
import type { RememberedIdentity } from './remembered-identity';

/** The backend's answer to the reading and to the writing of a profile. */
interface ProfileAnswer {
  editorAccess?: unknown;
  editorTermsStatus?: unknown;
  state?: ProfileState | null;
}

/** What the public identity of a player is sent as. */
export interface ProfileIdentity {
  name?: string;
  email?: string;
  picture: string;
  countryCode: string;
}

/** What others do with a profile. */
export interface ProfileStateHooks {
  /** Both are for the player who is signed in. */
  gameStats(stats: ProfileState['gameStats'], sub: string): void;
  campaignProgress(progress: ProfileState['progress'], sub: string): void;
  applySettings(settings: ProfileState['settings']): void;
  /** The profile learns which helps this machine knows to be seen. */
  syncSeenHelpers(): void;
  updateUserChip(): void;
  applyEditorAccess(access: unknown): void;
  applyEditorTerms(status: unknown, state?: ProfileState | null): void;
  awardLegendaryHunter(ownedCards: readonly string[]): void;
  /** Sends the play statistics that wait. */
  flushStats(): void;
  scheduleSettingsSave(): void;
  /** Called when a profile is asked for: what it returns answers the player's settings that are newer than that. */
  watchSettings(): () => object | null;
}

export interface ProfileStateSessionDeps extends ProfileStateHooks {
  identity: AuthIdentityState;
  persistentStore: Pick<RuntimeEnvironment['persistentStore'], 'getItem' | 'setItem'>;
  remembered: Pick<RememberedIdentity, 'write'>;
  /** In front of the player's key. */
  cachePrefix: string;
  /** Two letters, from the address that the player comes from. Empty when nobody knows. */
  lookUpCountry(): Promise<string>;
  pictureUrl(): string;
  writeProfile(identity: ProfileIdentity): Promise<Response>;
  readProfile(): Promise<Response>;
  queuedWrites(): readonly QueuedAuthWrite[];
}

/** The signed-in player's profile: at hand at once and offline, and in step with the backend. */
export interface ProfileStateSession {
  state: ProfileState | null;
  /** Whose profile is held; empty when none is. */
  loadedSub: string;
  setState(state: ProfileState | null, sub?: string): void;
  /** Takes over a profile that came with the answer to something else, with what the backend can't know of yet. */
  adopt(received: ProfileState, sub?: string): void;
  clear(): void;
  /** Of the signed-in player when no other is named; empty for a guest. */
  cacheKey(sub?: string): string;
  cache(state: ProfileState | null | undefined): void;
  /** Makes the cached profile the current one. */
  loadCached(): ProfileState | null;
  /** Tells the backend who the player is, and takes its profile. */
  syncToServer(): Promise<void>;
  loadFromServer(options?: { force?: boolean }): Promise<ProfileState | null>;
}

export function createProfileStateSession(deps: ProfileStateSessionDeps): ProfileStateSession {
  const { identity, persistentStore } = deps;

  const currentSub = (): string => identity.googleUser?.sub ?? '';
  const cacheKey = (sub = currentSub()): string => (sub ? `${deps.cachePrefix}${sub}` : '');

  function readCache(): ProfileState | null {
    try {
      const cached: unknown = JSON.parse(persistentStore.getItem(cacheKey()) ?? 'null');
      return isRecord(cached) ? cached : null;
    } catch {
      return null;
    }
  }

  function reportProgress({ gameStats, progress }: ProfileState): void {
    deps.gameStats(gameStats, currentSub());
    deps.campaignProgress(progress, currentSub());
  }

  function applyToGame({ settings }: ProfileState): void {
    deps.applySettings(settings);
    deps.syncSeenHelpers();
  }

  function cache(state: ProfileState | null | undefined): void {
    const key = cacheKey();
    if (!key || !state) return;
    try {
      persistentStore.setItem(key, JSON.stringify(state));
    } catch {
      // The backend has it.
    }
    reportProgress(state);
  }

  function loadCached(): ProfileState | null {
    const sub = currentSub();
    const cached = sub ? readCache() : null;
    if (!cached) {
      // What is held of the player before must not become part of this one's profile.
      if (sub && session.loadedSub !== sub) session.clear();
      return null;
    }
    session.setState(cached, sub);
    reportProgress(cached);
    applyToGame(cached);
    return cached;
  }

  /** Takes the profile out of an answer for that player, with what the backend can't know of yet. */
  function receive(
    answer: ProfileAnswer,
    sub: string,
    isLoad: boolean,
    newerSettings: () => object | null,
  ): ProfileState | null {
    const state = isRecord(answer.state)
      ? withQueuedWrites<ProfileState>(answer.state, deps.queuedWrites(), sub)
      : null;
    const settings = newerSettings();
    if (state && settings) state.settings = { ...state.settings, ...settings };
    deps.applyEditorAccess(answer.editorAccess);
    deps.applyEditorTerms(answer.editorTermsStatus, state);
    if (!state) return null;
    session.setState(state, sub);
    cache(state);
    if (isLoad) deps.awardLegendaryHunter(state.ownedCards ?? []);
    applyToGame(state);
    deps.updateUserChip();
    if (isLoad) deps.flushStats();
    else if (!Object.keys(state.settings ?? {}).length) deps.scheduleSettingsSave();
    return state;
  }

  async function findCountry(sub: string): Promise<void> {
    const country = await deps.lookUpCountry().catch(() => '');
    const user = identity.googleUser;
    if (!country || user?.sub !== sub) return;
    user.countryCode = country;
    // A Steam player isn't remembered: this machine may still know a Google player.
    if (user.provider !== 'steam') deps.remembered.write(user);
  }

  async function push({ sub, countryCode: knownCountry }: PlayerRecord): Promise<void> {
    if (!knownCountry) await findCountry(sub);
    const user = identity.googleUser;
    if (user?.sub !== sub) return;
    const { name, email, countryCode = '' } = user;
    const newerSettings = deps.watchSettings();
    const response = await deps.writeProfile({ name, email, picture: deps.pictureUrl(), countryCode });
    const answer: ProfileAnswer | null = response.ok ? await response.json() : null;
    if (answer && currentSub() === sub) receive(answer, sub, false, newerSettings);
  }

  async function load(sub: string, cached: ProfileState | null): Promise<ProfileState | null> {
    const isCurrent = () => currentSub() === sub;
    const newerSettings = deps.watchSettings();
    try {
      const response = await deps.readProfile();
      const answer: ProfileAnswer | null = response.ok ? await response.json() : null;
      if (!isCurrent()) return null;
      return (answer && receive(answer, sub, true, newerSettings)) ?? cached;
    } catch {
      return isCurrent() ? cached : null;
    }
  }

  const session: ProfileStateSession = {
    state: null,
    loadedSub: '',
    setState(state, sub = session.loadedSub) {
      Object.assign(session, { state, loadedSub: sub });
    },
    adopt(received, sub) {
      const state = withQueuedWrites<ProfileState>(received, deps.queuedWrites(), currentSub());
      session.setState(state, sub);
      cache(state);
    },
    clear: () => session.setState(null, ''),
    cacheKey,
    cache,
    loadCached,

    async syncToServer() {
      const user = identity.googleUser;
      if (!user) return;
      try {
        await push(user);
      } catch {
        // The next start or sign-in tells it again.
      }
    },

    async loadFromServer({ force = false } = {}) {
      const sub = currentSub();
      if (!sub) return null;
      if (!force && session.state && session.loadedSub === sub) return session.state;
      const cached = loadCached();
      if (cached) {
        deps.applyEditorTerms(undefined, cached);
        deps.updateUserChip();
      }
      return load(sub, cached);
    },
  };
  return session;
}
