import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { AuthWriteQueue } from './auth-write-queue';
import { outlivesSignOut } from './queued-writes';

export interface SignOutFlowDeps extends Pick<RuntimeEnvironment, 'persistentStore'> {
  /** Whoever is signed out is no longer online. */
  withdrawPresence(): void;
  commitStats(): void;
  persistStats(): void;
  cancelPendingHelperSave(): void;
  userStateCacheKey(): string;
  /** Empty for a guest. */
  currentSub(): string;
  /** Everything of the player that the game holds. */
  clearMemory(): void;
  readQueue: AuthWriteQueue['read'];
  writeQueue: AuthWriteQueue['write'];
  removeStoredGoogleToken(): void;
  /** Does nothing outside the direct distribution. */
  signOutDirect(): unknown;
  /** Google picks this account no longer by itself. */
  disableAutoSelect(): void;
  setOnlineState(state: 'signed-out'): void;
  updateUserChip(): void;
}

/**
 * Forgets the player. What was played is saved first and the memory cleared before the store, so that nothing
 * of the player is written again. What the service hasn't heard of it yet stays, for whenever the player returns.
 */
export function createSignOutFlow(deps: SignOutFlowDeps): () => void {
  const { persistentStore } = deps;
  return () => {
    deps.withdrawPresence();
    deps.commitStats();
    deps.persistStats();
    deps.cancelPendingHelperSave();
    const cacheKey = deps.userStateCacheKey();
    const sub = deps.currentSub();
    deps.clearMemory();
    persistentStore.removeItem('qv_user');
    if (cacheKey) persistentStore.removeItem(cacheKey);
    if (sub)
      deps.writeQueue(deps.readQueue().filter((write) => write.userSub !== sub || outlivesSignOut(write)));
    deps.removeStoredGoogleToken();
    void (async () => deps.signOutDirect())().catch(() => {});
    try {
      deps.disableAutoSelect();
    } catch {
      // Google's client isn't there.
    }
    deps.setOnlineState('signed-out');
    deps.updateUserChip();
  };
}
