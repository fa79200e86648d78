/*
 * Ties the play tracker to the app around it. The tracker asks here who is signed in, whether
 * somebody plays right now and whether the backend can take a category, and it hands its updates
 * over to be posted with the player's authorization. Game statistics in a confirmed answer flow
 * back into the shared profile session and its cache, so the session always has to be checked
 * against the player the update belongs to. Finished matches announced on the window reach the
 * tracker's recordFinish. Calling release ends both the window listener and the tracker's own
 * timers and listeners.
 */
import type { AuthIdentityState } from '../../auth/auth-identity-state';
import type { AuthenticatedBackendClient } from '../../auth/authenticated-backend-client';
import type { PlayerActivity } from '../../auth/player-activity';
import type { ProfileStateSession } from '../../auth/profile-state-session';
import type { StatsCategory } from '../../game/engine/gameplay-mode-session';
import type { RunMode } from '../../game/engine/types';
import { isRecord } from '../../rules/is-record';
import { isGameShown } from '../../runtime/start-screen';
import type { PlayUpdate } from './play-statistics-record';
import { createGameplayStatsTracker, type StatisticsEnvironment } from './play-statistics-tracker';

export interface GameplayStatsRuntimeDeps extends StatisticsEnvironment, PlayerActivity {
  identity: AuthIdentityState;
  profileState: ProfileStateSession;
  runMode: Pick<RunMode, 'running' | 'paused'>;
  recovery: { readonly lost: boolean };
  category(): StatsCategory | null;
  authHeader: AuthenticatedBackendClient['authHeader'];
  fetch: AuthenticatedBackendClient['request'];
  apiBase: string;
  cacheProfile: ProfileStateSession['cache'];
}

/** The play statistics of the signed-in player. */
export interface GameplayStatsRuntime {
  accumulate(frameTime: number): void;
  /** True when a game is being recorded afterwards. */
  recordStart(options?: {
    restoredSnapshot?: unknown;
    versusContinuation?: unknown;
    challengeId?: string;
  }): boolean;
  recordFinish(options?: { challengeId?: string }): boolean;
  abandon(): void;
  /**
   * True when an update was confirmed, false when sending failed or went unconfirmed, null when
   * nothing was sent, as for a guest or with empty counts.
   */
  flush(): Promise<boolean | null>;
  /**
   * Moves the whole seconds gathered from frames into the stored counts; the fractions stay in
   * memory.
   */
  commit(): void;
  persist(): void;
  unconfirmedSeconds(): number;
  addExternalSeconds(category: string, seconds: number): boolean;
  release(): void;
}

/** The end of a match, as the lobby announces it on the window. */
interface MatchFinished {
  id?: string;
  state?: string;
  gameMode?: string;
  match?: { players?: readonly { id?: string; reason?: string | null }[] } | null;
}

/** Whoever ends a match so hasn't played it to its end. */
const LEFT_EARLY: ReadonlySet<unknown> = new Set(['disconnect', 'abandon', 'forfeit']);

/** Binds the play statistics to the signed-in player, the game on the screen and the backend. */
export function createGameplayStatsRuntime(deps: GameplayStatsRuntimeDeps): GameplayStatsRuntime {
  const { document, window, identity, profileState, runMode, recovery } = deps;
  const listeners = new AbortController();

  // Read anew at each call, because the player can change while a request is under way. A guest is
  // the empty string.
  const currentSub = () => identity.googleUser?.sub ?? '';
  // A guest never counts as loaded, even if loadedSub were empty too.
  const isProfileLoaded = (sub: string) => Boolean(sub) && profileState.loadedSub === sub;
  const isActive = () =>
    runMode.running && !runMode.paused && !document.hidden && !recovery.lost && isGameShown(document);

  async function sendUpdate(owner: string, update: PlayUpdate): Promise<Record<string, unknown> | null> {
    const { Authorization } = await deps.authHeader({ interactive: false });
    // Getting the header may outlast a change of player. Without this check one player's time
    // could be sent under the authorization of another.
    if (!Authorization || currentSub() !== owner) return null;
    const response = await deps.fetch(`${deps.apiBase}/user/progress`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization },
      body: JSON.stringify({ event: 'gameStats', ...update }),
      authInteractive: false,
    });
    // Null tells the tracker that the update wasn't taken; it stays pending and goes out again
    // under the same operationId.
    if (!response.ok) return null;
    // An accepted update with an unreadable body still counts as confirmed: the empty object is
    // truthy for the tracker, and onConfirmed ignores its missing gameStats.
    const answer: unknown = await response.json().catch(() => null);
    return isRecord(answer) ? answer : {};
  }

  const tracker = createGameplayStatsTracker({
    document,
    window,
    persistentStore: deps.persistentStore,
    performance: deps.performance,
    crypto: deps.crypto,
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
    startInterval: deps.startInterval,
    cancelInterval: deps.cancelInterval,
    getUserSub: currentSub,
    getCategory: deps.category,
    isActive,
    sendUpdate,
    // A backend that doesn't know the category yet would lose what it is sent.
    canSyncCategory: (category) =>
      isProfileLoaded(currentSub()) &&
      Object.hasOwn(profileState.state?.gameStats?.hoursPlayed?.byCategorySeconds ?? {}, category),
    onConfirmed(gameStats, owner) {
      if (!isRecord(gameStats) || currentSub() !== owner || !isProfileLoaded(owner)) return;
      // Only gameStats is replaced; the rest of the profile state is carried over into a new
      // object.
      const state = { ...profileState.state, gameStats };
      Object.assign(profileState, { state, loadedSub: owner });
      deps.cacheProfile(state);
    },
    canRecordGame: deps.canRecordGame,
    onGameFinished: deps.onGameFinished,
  });

  function countMatch(event: Event): void {
    const { id, state, gameMode, match } = (event as Event & { detail?: MatchFinished }).detail ?? {};
    const own = match?.players?.find((player) => player.id === currentSub());
    // A match counts only for a listed player who stayed to the end. The id is required because
    // recordFinish compares it with the challengeId given at the start.
    if (state !== 'finished' || !id || gameMode === 'coop' || !own || LEFT_EARLY.has(own.reason)) return;
    tracker.recordFinish({ challengeId: id });
  }
  window.addEventListener('quorravel:match-finished', countMatch, { signal: listeners.signal });

  return {
    ...tracker,
    // Stands after the spread and so replaces the tracker's own method. Idle frames are passed on
    // as well, since they are what stops the tracker's clock.
    accumulate(frameTime) {
      if (isActive()) deps.onActivePlay();
      tracker.accumulate(frameTime);
    },
    release() {
      listeners.abort();
      tracker.release();
    },
  };
}
