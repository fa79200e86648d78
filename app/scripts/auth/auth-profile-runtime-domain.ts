/*
 * Ties together three parts that need one another: the profile of the signed-in player, the helps
 * already seen, and the queue of writes for the backend. Profile and help changes leave through
 * the queue. When the backend confirms a card or progress, its answer flows back into the profile
 * or on to the campaign. Links to a part that is built later are functions, which may run only
 * once that part exists.
 */
import type { UserProgressSync } from '../campaign/user-progress-sync';
import { createHelperProgress, type HelperProgress } from '../game/launch/intros/helper-progress';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { AuthIdentityState } from './auth-identity-state';
import { type AuthWriteQueue, createAuthWriteQueue } from './auth-write-queue';
import type { AuthenticatedBackendClient } from './authenticated-backend-client';
import type { ProfileState } from './profile-state';
import {
  createProfileStateSession,
  type ProfileStateHooks,
  type ProfileStateSession,
} from './profile-state-session';
import { type QueuedAuthWrite, withQueuedCards } from './queued-writes';
import type { RememberedIdentity } from './remembered-identity';

export interface AuthProfileRuntimeDomainDeps
  extends Pick<RuntimeEnvironment, 'persistentStore' | 'windowStore' | 'startTimeout' | 'cancelTimeout'> {
  identity: AuthIdentityState;
  remembered: RememberedIdentity;
  /** The backend's address. */
  editorApi: string;
  cachePrefix: string;
  backend: Pick<AuthenticatedBackendClient, 'authHeader' | 'request'>;
  /**
   * Without `syncSeenHelpers`, which is wired to the help progress here.
   */
  hooks: Omit<ProfileStateHooks, 'syncSeenHelpers'>;
  lookUpCountry(): Promise<string>;
  pictureUrl(): string;
  /** Takes over the campaign's progress that the backend has confirmed. */
  mergeConfirmedProgress: UserProgressSync['mergeConfirmed'];
  /** Forgets which helps the current game has shown. */
  clearPresentedHelpers(): void;
  applyLanguage(): void;
}

/** What follows the signed-in player: the profile, the helps that were seen, the writes that wait. */
export interface AuthProfileRuntimeDomain {
  profileState: ProfileStateSession;
  helperProgress: HelperProgress;
  writeQueue: AuthWriteQueue;
}

export function createAuthProfileRuntimeDomain(deps: AuthProfileRuntimeDomainDeps): AuthProfileRuntimeDomain {
  const { identity, persistentStore, editorApi, backend } = deps;
  // Empty while nobody is signed in. Read afresh per call, since the player can change while a
  // write is under way.
  const currentSub = (): string => identity.googleUser?.sub ?? '';
  const profileAddress = `${editorApi}/user/profile`;

  const profileState = createProfileStateSession({
    ...deps.hooks,
    identity,
    persistentStore,
    remembered: deps.remembered,
    cachePrefix: deps.cachePrefix,
    lookUpCountry: deps.lookUpCountry,
    pictureUrl: deps.pictureUrl,
    // `helperProgress` and `writeQueue` are constants declared further down, so calling one of
    // these functions while the session is still being created would throw a ReferenceError.
    syncSeenHelpers: () => helperProgress.syncAfterUserStateLoaded(),
    writeProfile: (body) =>
      writeQueue.writeJson(profileAddress, { method: 'PUT', body, queueType: 'userProfile' }),
    // Asks the client not to turn to an interactive sign-in merely to load a profile.
    readProfile: () => backend.request(profileAddress, { authInteractive: false }),
    queuedWrites: () => writeQueue.read(),
  });

  const helperProgress = createHelperProgress<ProfileState, QueuedAuthWrite>({
    persistentStore,
    windowStore: deps.windowStore,
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
    getUser: () => identity.googleUser,
    // A function rather than the value, since `takeConfirmedCards` puts a new object in its place.
    getProfile: () => profileState.state,
    setProfile: profileState.setState,
    loadCached: profileState.loadCached,
    cache: profileState.cache,
    writeJson: (url, options) => writeQueue.writeJson(url, options),
    editorApi,
    readQueue: () => writeQueue.read(),
    writeQueue: (entries) => writeQueue.write(entries),
    clearTransient: deps.clearPresentedHelpers,
    applyLanguage: deps.applyLanguage,
  });

  // Replaces the owned cards only if the profile in memory belongs to the player whose write was
  // confirmed. An answer that arrives after a change of player is dropped.
  function takeConfirmedCards(ownedCards: unknown, sub: string): void {
    // Without a profile at hand the next one that loads brings them.
    if (!Array.isArray(ownedCards) || !profileState.state || profileState.loadedSub !== sub) return;
    // The answer may lack cards whose writes still wait. With `ent` confirmed and `golem` queued
    // the profile gets both; the plain list would make `golem` vanish until its own write is
    // confirmed.
    const state = { ...profileState.state, ownedCards: withQueuedCards(ownedCards, writeQueue.read(), sub) };
    profileState.setState(state, sub);
    // The cache gets the same object, or a later load from it could bring the older cards back.
    profileState.cache(state);
  }

  const writeQueue = createAuthWriteQueue({
    persistentStore,
    currentSub,
    authHeader: backend.authHeader,
    send: backend.request,
    // `userSub` is the player stored with the write, not whoever is signed in now. Answers to
    // other queue types change nothing here.
    onConfirmed({ queueType, userSub }, answer) {
      const confirmed = answer as { ownedCards?: unknown; progress?: unknown } | null;
      if (queueType === 'userCollectible') takeConfirmedCards(confirmed?.ownedCards, userSub);
      if (queueType === 'userProgress') deps.mergeConfirmedProgress(confirmed?.progress, userSub);
    },
    now: Date.now,
    random: Math.random,
  });

  return { profileState, helperProgress, writeQueue };
}
