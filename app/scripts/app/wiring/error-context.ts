/*
 * Registers a provider with the page's error reporter, if there is one, and reads the game's state
 * afresh whenever the reporter asks.
 */
import type { RunMode } from '../../game/engine/types';
import type { GamePorts } from '../ports/game-ports';

/**
 * Order decides when several flags are set: versus beats coop, and coop beats survival. The online
 * world counts only when none is set.
 */
function reportedMode({ versus, coop, survival }: RunMode, isOnlineWorld: boolean): string {
  if (versus) return 'versus';
  if (coop) return 'coop';
  if (survival) return 'survival';
  return isOnlineWorld ? 'community' : 'campaign';
}

/** Tells the page's error reports who played, and what. */
export function installErrorContext(game: GamePorts): void {
  game.window.QuorravelErrorReporter?.setContextProvider(() => {
    const { googleUser, steamUser } = game._identity;
    const userId = googleUser?.sub ?? steamUser?.steamId;
    // A missing start screen also ends here, since undefined is not 'none'.
    if (game.document.getElementById('start-screen')?.style.display !== 'none') return { userId };
    const { activeLevelConfig: config, score } = game._runProgress;
    const { onlineWorld } = game._worldRunContent;
    return {
      userId,
      mode: reportedMode(game._runMode, Boolean(onlineWorld)),
      world: onlineWorld?.worldId ?? config?.worldKey,
      level: config?.id ?? config?.globalLevel,
      playSeconds: game._currentHighscoreDurationSeconds(),
      score,
    };
  });
}
