/*
 * Reads a fresh snapshot on each call, decides whether a running campaign level has lost its
 * missions, and if so resets them and redraws. It remembers nothing between calls, so a failed
 * attempt is repeated whenever the caller asks again.
 */
import type { ActiveLevelConfig } from '../../launch/types';

export interface MissionlessCampaignSnapshot {
  running: boolean;
  /** Something holds play. */
  held: boolean;
  versus: boolean;
  coop: boolean;
  survival: boolean;
  inferno: boolean;
  demo: boolean;
  practice: boolean;
  onlineWorld: boolean;
  missionsCount: number;
  levelConfig: ActiveLevelConfig | null;
  pendingAdvance: unknown;
  pendingCascade: boolean;
  transitionStarted: boolean;
  /** The completion banner or the result card shows. */
  completionVisible: boolean;
}

export interface MissionlessCampaignRecoveryDeps {
  read(): MissionlessCampaignSnapshot;
  resetMissions(): void;
  updateUI(): void;
  logger?: Pick<Console, 'warn' | 'error'>;
}

/** A campaign level without missions could never be won: it gets its missions back. */
export interface MissionlessCampaignRecovery {
  /** True when it restored the missions. */
  repairIfNeeded(): boolean;
}

/**
 * An empty mission list is normal in other modes and while a level is ending or changing, so every
 * one of these states rules a repair out.
 */
function hasLostItsMissions(game: MissionlessCampaignSnapshot): boolean {
  if (game.missionsCount > 0 || !game.running || !game.levelConfig) return false;
  if (game.versus || game.coop || game.survival || game.inferno || game.demo || game.practice) return false;
  if (game.onlineWorld || game.pendingAdvance || game.pendingCascade || game.transitionStarted) return false;
  return !game.completionVisible && !game.held;
}

export function createMissionlessCampaignRecovery(
  deps: MissionlessCampaignRecoveryDeps,
): MissionlessCampaignRecovery {
  const logger = deps.logger ?? console;
  return {
    repairIfNeeded() {
      const game = deps.read();
      if (!hasLostItsMissions(game)) return false;
      try {
        // The reset comes first so that the redraw shows the new missions. If either call throws,
        // the answer is false and the warning is not logged.
        deps.resetMissions();
        deps.updateUI();
      } catch (error) {
        logger.error('Campaign objective recovery failed', error);
        return false;
      }
      logger.warn('Restored missing campaign objectives', game.levelConfig?.globalLevel);
      return true;
    },
  };
}
