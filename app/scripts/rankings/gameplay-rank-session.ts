/*
 * Joins the board of records to the HUD of the running game. A change of the board calls
 * updateDisplay, which reads the run anew and hands the view a versus placement, a rank or
 * neither. Drawing doesn't choose the board: refresh does, by the run's mode, so it has to be
 * called after a change between campaign and survival before the rank is that of the right board.
 */
import type { PlayerSessionAssemblyPorts } from '../app/ports/player-session';
import { createRankHudView } from '../game/stage/hud/rank-hud-view';
import { calculateVersusLivePlacement } from '../rules/versus/live-placement';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { GameplayLeaderboard, ScoreMode } from './gameplay-leaderboard';
import { createGameplayLeaderboard } from './gameplay-leaderboard';

export interface RankedRun {
  playerId: string | undefined;
  versusMode: boolean;
  practiceMode: boolean;
  survivalMode: boolean;
  editorPlayMode: boolean;
  deathmatchMode: boolean;
  level: number;
  score: number;
  health: number;
}

export interface GameplayRankDeps extends Pick<RuntimeEnvironment, 'document'> {
  translate: PlayerSessionAssemblyPorts['t'];
  localeForLang: PlayerSessionAssemblyPorts['localeForLang'];
  readCache(mode: ScoreMode): unknown;
  fetchTop(mode: ScoreMode, count: number): Promise<unknown>;
  state(): RankedRun;
  durationSeconds(): number;
  /** The online match being played; absent outside one. */
  challenge(): unknown;
  liveRanks(): PlayerSessionAssemblyPorts['_versusLiveRankByPlayer'];
  syncOpponentBadges(): void;
}

/** Where the running game would stand on the board of records. */
export interface GameplayRankSession {
  leaderboard: GameplayLeaderboard;
  /** Absent outside versus. */
  livePlacement(playerId?: string): { place: number; count: number } | null;
  updateDisplay(): void;
  /** Never fails. */
  refresh(): Promise<void>;
}

export function createGameplayRankSession(deps: GameplayRankDeps): GameplayRankSession {
  const view = createRankHudView(deps);

  // updateDisplay uses this constant. That works because building the board doesn't call onChange;
  // only a later reset or new rows do.
  const leaderboard = createGameplayLeaderboard({
    readCache: deps.readCache,
    fetchTop: deps.fetchTop,
    onChange: updateDisplay,
    now: Date.now,
  });

  // Without an id it places the run's own player. The run is read at each call, so the score and
  // health are those of the moment.
  function livePlacement(playerId?: string): { place: number; count: number } | null {
    const run = deps.state();
    if (!run.versusMode) return null;
    return calculateVersusLivePlacement({
      challenge: deps.challenge(),
      ownId: run.playerId,
      playerId: playerId ?? run.playerId,
      liveRanks: deps.liveRanks(),
      level: run.level,
      score: run.score,
      health: run.health,
      deathmatchMode: run.deathmatchMode,
    });
  }

  function updateDisplay(): void {
    // When the view doesn't exist, the opponents' badges aren't synced either.
    if (!view.exists()) return;
    deps.syncOpponentBadges();
    const { practiceMode, editorPlayMode, versusMode, survivalMode, score } = deps.state();
    const unavailable = practiceMode || editorPlayMode;
    // A score of 0 is shown without a rank, though computeRank would give it one. Practice, editor
    // play and versus have no rank on the records' board at all.
    const isRanked = !unavailable && !versusMode && score > 0;
    // Asking for the rank doesn't change the board, so drawing can't set off another onChange.
    view.render({
      unavailable,
      versusMode,
      versusPlacement: !unavailable && versusMode ? livePlacement() : null,
      score,
      rank: isRanked
        ? leaderboard.computeRank(score, { durationSeconds: survivalMode ? deps.durationSeconds() : 0 })
        : null,
    });
  }

  return {
    leaderboard,
    livePlacement,
    updateDisplay,
    async refresh() {
      try {
        // Another mode than the held one resets the board first, so the HUD is drawn without a
        // rank until cached or fetched rows come in.
        await leaderboard.load({ mode: deps.state().survivalMode ? 'survival' : 'campaign' });
      } catch {
        // The rank is told by what was seen last.
      }
    },
  };
}
