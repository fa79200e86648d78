import type {
  GameplayRankDeps,
  GameplayRankSession,
} from '../app/assemblies/engine/session-state-composition-parts';
import { createRankHudView } from '../game/stage/hud/rank-hud-view';
import { calculateVersusLivePlacement } from '../rules/versus/live-placement';
import { createGameplayLeaderboard } from './gameplay-leaderboard';

export function createGameplayRankSession(deps: GameplayRankDeps): GameplayRankSession {
  const view = createRankHudView(deps);

  const leaderboard = createGameplayLeaderboard({
    readCache: deps.readCache,
    fetchTop: deps.fetchTop,
    onChange: updateDisplay,
    now: Date.now,
  });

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
    if (!view.exists()) return;
    deps.syncOpponentBadges();
    const { practiceMode, editorPlayMode, versusMode, survivalMode, score } = deps.state();
    const unavailable = practiceMode || editorPlayMode;
    const isRanked = !unavailable && !versusMode && score > 0;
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
        await leaderboard.load({ mode: deps.state().survivalMode ? 'survival' : 'campaign' });
      } catch {
        // The rank is told by what was seen last.
      }
    },
  };
}
