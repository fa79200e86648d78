/*
 * Turns frame times and finished games into updates for the backend. Time gathers as fractions in
 * memory, moves in whole seconds into a stored draft per category, and from there into a single
 * pending update that stays stored until it is confirmed. The counts of one player are loaded at a
 * time, and ownPlay exchanges them when another player signs in, so code that touches them goes
 * through it first. Flushes are set off by an interval, a timer, the page becoming visible and the
 * connection coming back, but they share one sending at a time.
 */
import type { StatsCategory } from '../../game/engine/gameplay-mode-session';
import { readStored, writeStored } from '../../i18n/languages';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type { GameplayStatsRuntime } from './gameplay-stats-runtime';
import {
  GAMEPLAY_STATS_CATEGORIES,
  type GameplayStatsCategory,
  isEmptyDraft,
  isStatsCategory,
  type PendingPlay,
  type PlayUpdate,
  readPendingPlay,
  stageUpdate,
  wholeCount,
} from './play-statistics-record';

export type StatisticsEnvironment = Pick<
  RuntimeEnvironment,
  | 'document'
  | 'window'
  | 'persistentStore'
  | 'performance'
  | 'crypto'
  | 'startTimeout'
  | 'cancelTimeout'
  | 'startInterval'
  | 'cancelInterval'
>;

export interface GameplayStatsTrackerDeps extends StatisticsEnvironment {
  /** Empty or nothing for a guest, who isn't counted. */
  getUserSub(): string | null | undefined;
  getCategory(): StatsCategory | null;
  /** Somebody plays at this moment. */
  isActive(): boolean;
  /** Nothing when it wasn't sent, or not taken. */
  sendUpdate(owner: string, update: PlayUpdate): Promise<{ gameStats?: unknown } | null>;
  onConfirmed(gameStats: unknown, owner: string): void;
  /**
   * False holds the update back. It stays pending and is asked about again at the next flush.
   */
  canSyncCategory?(category: GameplayStatsCategory): boolean;
  canRecordGame?(): boolean;
  onGameFinished?(category: StatsCategory): void;
}

interface GameRecord {
  owner: string;
  category: StatsCategory;
  challengeId: string;
  /** It was seen in active play. */
  played: boolean;
  /**
   * A finished game is kept rather than dropped, so a second finish or a continuation can't count
   * it again.
   */
  finished: boolean;
}

export const GAMEPLAY_STATS_FLUSH_INTERVAL_MS = 15_000;
const STORE_KEY = 'qv_gameplay_stats_pending_v1:';
/** A category's fractions wait until they are worth storing. */
const COMMIT_SECONDS = 5;
/** The machine may have been asleep. */
const LONGEST_GAP_SECONDS = 1;

/** Counts the time and the games that a player plays, and carries them to the backend, each exactly once. */
export function createGameplayStatsTracker(deps: GameplayStatsTrackerDeps): GameplayStatsRuntime {
  const { document, window, persistentStore, startTimeout, cancelTimeout, getUserSub } = deps;
  const canRecordGame = deps.canRecordGame ?? (() => deps.getCategory() !== null);
  const listeners = new AbortController();

  let loaded: { owner: string; play: PendingPlay } | null = null;
  /** Seconds that aren't committed yet. */
  const fractions = new Map<GameplayStatsCategory, number>();
  let game: GameRecord | null = null;
  /** 0 while the clock stands. */
  let previousFrame = 0;
  let flushUnderWay: Promise<boolean | null> | null = null;
  let timer: TimerHandle | null = null;

  /** The signed-in player's; nothing for a guest. */
  function ownPlay(): PendingPlay | null {
    const owner = getUserSub();
    if (!owner) return null;
    if (loaded?.owner !== owner) {
      loaded = { owner, play: readPendingPlay(readStored(persistentStore, STORE_KEY + owner)) };
      // These fractions belong to the player loaded before and would otherwise be counted for the
      // new one.
      fractions.clear();
    }
    return loaded.play;
  }

  function persist(): void {
    // Uses the owner the counts were loaded for, not the current player, who may have changed
    // since.
    if (loaded) writeStored(persistentStore, STORE_KEY + loaded.owner, JSON.stringify(loaded.play));
  }

  function armFlush(delay: number): void {
    // One timer at most is waiting; the newest delay replaces the one before.
    cancelTimeout(timer);
    timer = startTimeout(() => void flush(), delay);
  }

  function queue(category: string, playSeconds: number, games: number): boolean {
    const play = isStatsCategory(category) ? ownPlay() : null;
    const seconds = wholeCount(playSeconds);
    // Refuses guests, unknown categories and amounts that come to nothing, such as 0.9 s without a
    // game.
    if (!play || (seconds === 0 && games === 0)) return false;
    const draft = play.draft[category as GameplayStatsCategory];
    draft.playTimeSeconds += seconds;
    draft.gamesPlayed += games;
    // Keeps the time of the last play from going back when the system clock does.
    draft.lastPlayedAt = Math.max(draft.lastPlayedAt, Date.now());
    persist();
    // A finished game is sent at once, while mere time waits for up to one interval.
    armFlush(games > 0 ? 0 : GAMEPLAY_STATS_FLUSH_INTERVAL_MS);
    return true;
  }

  function commit(): void {
    // Comes before the fractions are read, because loading another player's counts clears them.
    if (!ownPlay()) return;
    for (const category of GAMEPLAY_STATS_CATEGORIES) {
      const held = fractions.get(category) ?? 0;
      const seconds = Math.floor(held);
      if (seconds === 0) continue;
      // Only whole seconds move on: of 5.3 s held, 5 are queued and 0.3 stay for the next time.
      fractions.set(category, held - seconds);
      queue(category, seconds, 0);
    }
  }

  function accumulate(frameTime: number): void {
    const owner = getUserSub();
    const isActive = deps.isActive();
    // One active frame of the game's own player is enough; recordFinish refuses a game without it.
    if (game && game.owner === owner && isActive && !game.played && canRecordGame()) game.played = true;
    const category = owner && isActive ? deps.getCategory() : null;
    if (!category) {
      // Stops the clock, so that the idle time isn't counted when play goes on.
      previousFrame = 0;
      return;
    }
    const now = Math.max(0, frameTime ?? deps.performance.now());
    const previous = previousFrame;
    previousFrame = now;
    // The first frame after a stop has nothing to be measured against and only starts the clock.
    if (previous === 0) return;
    // Two frames 16 ms apart give 0.016 s, a gap of 55 s gives 1, and a time that runs backwards
    // gives 0.
    const elapsed = Math.max(0, Math.min(LONGEST_GAP_SECONDS, (now - previous) / 1000));
    // Loading a new player's counts clears the fractions.
    ownPlay();
    const played = (fractions.get(category) ?? 0) + elapsed;
    fractions.set(category, played);
    // Waiting for 5 s keeps the store from being written on every frame.
    if (played >= COMMIT_SECONDS) commit();
  }

  const operationId = (): string =>
    deps.crypto.randomUUID?.() ??
    `gameStats:${Date.now().toString(36)}:${Math.random().toString(36).slice(2, 14)}`;

  async function send(): Promise<boolean | null> {
    // Takes along the whole seconds that are still held as fractions.
    commit();
    const play = ownPlay();
    const owner = loaded?.owner;
    if (!play || !owner) return null;
    const update = stageUpdate(play, operationId, Date.now());
    if (!update) return null;
    // Stored before it is sent: after a reload the same operationId goes out again, and the
    // backend can tell that it has counted it.
    persist();
    if (deps.canSyncCategory?.(update.category) === false) return null;
    const answer = await deps.sendUpdate(owner, update);
    // During the wait another player may have been loaded. The answer may then not clear an update
    // that isn't its own.
    const isStaged = loaded?.owner === owner && loaded.play.pending?.operationId === update.operationId;
    if (!answer || !isStaged) return false;
    loaded!.play.pending = null;
    persist();
    deps.onConfirmed(answer.gameStats, owner);
    return true;
  }

  async function sendNext(): Promise<boolean | null> {
    try {
      return await send();
    } catch {
      return false;
    } finally {
      // Cleared on every outcome; otherwise each later flush would get this settled promise back
      // and send nothing.
      flushUnderWay = null;
      const play = loaded?.play;
      // Goes on with the backlog at once only when nothing is pending. An unconfirmed update waits
      // for the next flush instead of being retried without a pause.
      if (play && !play.pending && Object.values(play.draft).some((draft) => !isEmptyDraft(draft))) {
        armFlush(0);
      }
    }
  }

  function flush(): Promise<boolean | null> {
    if (flushUnderWay) return flushUnderWay;
    if (!getUserSub()) return Promise.resolve(null);
    // Set before the sending starts: that may end at once.
    const flushing = Promise.resolve().then(sendNext);
    flushUnderWay = flushing;
    return flushing;
  }

  const { signal } = listeners;
  document.addEventListener(
    'visibilitychange',
    () => {
      // The time while the page was hidden isn't counted, not even as a gap of one second.
      previousFrame = 0;
      commit();
      if (!document.hidden) void flush();
    },
    { signal },
  );
  window.addEventListener('online', () => void flush(), { signal });
  // Whatever counts is stored at once. To store the rest again would undo what another window has counted since.
  window.addEventListener('pagehide', commit, { signal });
  // Also brings in amounts below the commit threshold and retries an update that wasn't confirmed.
  const interval = deps.startInterval(() => {
    commit();
    void flush();
  }, GAMEPLAY_STATS_FLUSH_INTERVAL_MS);

  return {
    accumulate,
    commit,
    persist,
    flush,

    recordStart({ restoredSnapshot, versusContinuation, challengeId = '' } = {}) {
      const owner = getUserSub();
      // A restored or continued game of the same player keeps its record, with what was already
      // played or finished, so it counts once.
      if ((restoredSnapshot || versusContinuation) && game && game.owner === owner) return false;
      const category = owner && canRecordGame() ? deps.getCategory() : null;
      // Without a player or a category the former game is dropped too, so it can't be finished
      // later.
      game = owner && category ? { owner, category, challengeId, played: false, finished: false } : null;
      return game !== null;
    },

    recordFinish({ challengeId } = {}) {
      if (!game?.played || game.finished || !canRecordGame() || game.owner !== getUserSub()) return false;
      if (challengeId && challengeId !== game.challengeId) return false;
      // Set before the callback runs, so that a finish called from within it is refused.
      game.finished = true;
      deps.onGameFinished?.(game.category);
      queue(game.category, 0, 1);
      return true;
    },

    abandon() {
      game = null;
    },

    unconfirmedSeconds() {
      const play = ownPlay();
      if (!play) return 0;
      // Adds up all three stages: 300 s pending, 100 s in a draft and 0.5 s of fractions make
      // 400.5.
      let seconds = play.pending?.playTimeSeconds ?? 0;
      for (const category of GAMEPLAY_STATS_CATEGORIES) {
        seconds += play.draft[category].playTimeSeconds + (fractions.get(category) ?? 0);
      }
      return seconds;
    },

    addExternalSeconds: (category, seconds) => queue(category, seconds, 0),

    release() {
      listeners.abort();
      deps.cancelInterval(interval);
      cancelTimeout(timer);
    },
  };
}
