/*
 * Dresses the mouse cursor in the medal of the player's best podium place over the personal boards
 * and the Elo board, and reports whether the player leads one. update() works it out from rows
 * already at hand, while refresh() asks for new ones, at most one run at a time. Rows handed in
 * from outside and rows that a refresh brings both pass through keep(), which updates again.
 * start() ties refresh() to a timer and to page events; release() ends everything for good.
 */
import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';
import type { EloPlayer, EloRankingsStore, RankingCursorController } from './hall-of-fame/hall-of-fame-types';
import { isPlayerScore, PERSONAL_SCORE_MODES } from './personal-bests';
import type { HighscoreStore, ScoreRow } from './record-types';

export interface RankingCursorDeps
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'startInterval' | 'cancelInterval'> {
  /** Empty for a guest. */
  getUserSub(): string;
  /** The boards as they were last seen, without what still waits to be sent. */
  readModeScores(mode: string): readonly ScoreRow[] | null;
  eloStore: Pick<EloRankingsStore, 'getCache' | 'load' | 'invalidate'>;
  refreshScores: HighscoreStore['refreshHighscoresInBackground'];
  isOnline(): boolean;
  /** The absolute address of an asset. */
  assetUrl(path: string): string;
  refreshMs: number;
  eloCacheTtlMs: number;
  /** Whether the player leads a board; null while that isn't known. */
  onGoldStatusChange(playerId: string, gold: boolean | null): void;
}

const MEDALS = ['gold', 'silver', 'bronze'];
const HOTSPOT = '13 12';

/** The player's place among the first three of a board, from 1; Infinity for none. */
function podiumPlace(rows: readonly ScoreRow[] | null, sub: string): number {
  if (!sub || !rows) return Number.POSITIVE_INFINITY;
  // Unsent rows go before the cut to three, so they neither earn a medal nor push anyone down:
  // behind one unsent row, the second row counts as first place.
  const index = rows
    .filter(({ pendingSync }) => !pendingSync)
    .slice(0, MEDALS.length)
    .findIndex((row) => isPlayerScore(row, sub));
  return index < 0 ? Number.POSITIVE_INFINITY : index + 1;
}

/**
 * Gives an Elo player the shape of a score row, so that podiumPlace() can treat all boards alike.
 */
const asRow = ({ id }: EloPlayer): ScoreRow => ({ userSub: String(id ?? '') });

export function createRankingCursorController(deps: RankingCursorDeps): RankingCursorController {
  const { window, document, eloStore } = deps;
  // Rows handed in for a mode hide the stored board of that mode until release().
  const handedIn = new Map<string, readonly ScoreRow[]>();
  let isActive = true;
  let listeners: AbortController | null = null;
  let timer: TimerHandle | null = null;
  let refreshing: Promise<void> | null = null;
  /** The one that has to follow it. */
  let following: Promise<void> | null = null;
  // When the last run began, whether or not it succeeded; 0 lets the next call through at once.
  let attemptedAt = 0;
  let reportedGold = '';

  const rowsOf = (mode: string) => handedIn.get(mode) ?? deps.readModeScores(mode);

  function update(): void {
    if (!isActive) return;
    const sub = deps.getUserSub();
    const players = eloStore.getCache()?.players;
    const boards = [...PERSONAL_SCORE_MODES.map(rowsOf), players?.map(asRow) ?? null];
    const best = Math.min(...boards.map((rows) => podiumPlace(rows, sub)));

    // One first place is enough for true, even while other boards are unknown. False needs every
    // board to be known; otherwise the answer stays null.
    const gold = best === 1 || (boards.every((rows) => rows !== null) ? false : null);
    // The player is part of the comparison, so a change of player is reported even when the answer
    // is the same.
    const report = JSON.stringify([sub, gold]);
    if (report !== reportedGold) {
      reportedGold = report;
      deps.onGoldStatusChange(sub, gold);
    }
    // Without a place, best is Infinity and no medal is found, which leaves the plain picture.
    const medal = MEDALS[best - 1];
    const picture = deps.assetUrl(`assets/cursor${medal ? `-${medal}` : ''}.png`);
    // The value follows the CSS cursor syntax: the picture, its hot spot, and auto for when the
    // picture can't be used.
    document.documentElement.style.setProperty('--qv-cursor', `url("${picture}") ${HOTSPOT}, auto`);
  }

  function keep(mode: string, scores: readonly ScoreRow[]): void {
    // An answer may arrive after release(), and then it must not fill the map again.
    if (!isActive || !PERSONAL_SCORE_MODES.some((known) => known === mode)) return;
    handedIn.set(mode, scores);
    update();
  }

  async function refreshAll(force: boolean): Promise<void> {
    const elo = eloStore.getCache();
    const isEloStale = force || !elo || Date.now() - elo.cachedAt > deps.eloCacheTtlMs;
    // A board that fails to load must not hold back the others, and the closing update() has to
    // run all the same.
    await Promise.allSettled([
      ...PERSONAL_SCORE_MODES.map(async (mode) => {
        const rows = await deps.refreshScores({ force, worldId: mode });
        // The campaign's rows come by themselves.
        if (rows && mode !== 'campaign') keep(mode, rows);
      }),
      isEloStale ? eloStore.load() : null,
    ]);
    update();
  }

  async function refresh({ force = false } = {}): Promise<void> {
    if (!isActive) return;
    // Comes before the checks below, so the cursor follows the known rows even when nothing may be
    // asked.
    update();
    if (!deps.getUserSub() || document.hidden || !deps.isOnline()) return;
    if (refreshing) {
      if (!force) return refreshing;
      // All forced calls during a run share one successor. It is cleared before the nested call,
      // which by then finds the finished run cleared too and can start its own.
      following ??= refreshing.then(() => {
        following = null;
        return refresh({ force });
      });
      return following;
    }
    // With refreshMs at 60,000, a call 59,999 ms after the last attempt is dropped and one at
    // 60,000 ms goes through.
    if (!force && attemptedAt > 0 && Date.now() - attemptedAt < deps.refreshMs) return;
    attemptedAt = Date.now();
    refreshing = refreshAll(force).finally(() => {
      refreshing = null;
    });
    await refreshing;
  }

  return {
    update,
    refresh,
    setCampaignScores: (scores) => keep('campaign', scores),
    setModeScores: keep,

    start() {
      // A second start() would double the timer and the listeners; after release() there is no new
      // start.
      if (listeners || !isActive) return;
      listeners = new AbortController();
      const { signal } = listeners;
      const refreshSoon = () => void refresh();
      timer = deps.startInterval(refreshSoon, deps.refreshMs);
      document.addEventListener('visibilitychange', refreshSoon, { signal });
      window.addEventListener('focus', refreshSoon, { signal });
      window.addEventListener('online', () => void refresh({ force: true }), { signal });
      window.addEventListener(
        'quorravel:match-finished',
        () => {
          eloStore.invalidate();
          // The forced refresh gives up on a hidden page or without a network. With 0 here, the
          // next ordinary call needn't wait out the minute.
          attemptedAt = 0;
          void refresh({ force: true });
        },
        { signal },
      );
    },

    release() {
      isActive = false;
      listeners?.abort();
      listeners = null;
      deps.cancelInterval(timer);
      timer = null;
      handedIn.clear();
      reportedGold = '';
      attemptedAt = 0;
      refreshing = null;
    },
  };
}
