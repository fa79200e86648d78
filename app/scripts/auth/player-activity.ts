import type { StatsCategory } from '../game/engine/gameplay-mode-session';
import type { RunMode, RunProgress } from '../game/engine/types';
import type { OnlineWorldRun, WorldRunContent } from '../game/stage/world-run-content';

/** The boards that remember a player's best on this machine. */
export type PersonalScoreMode = 'campaign' | 'coop' | 'survival' | 'classic';

/** The records are read when they are needed. */
export interface PlayerActivityDeps {
  runMode: RunMode;
  runProgress: Pick<RunProgress, 'level' | 'score' | 'adminUsed'>;
  runContent: Pick<WorldRunContent, 'onlineWorld'>;
  botRunner: boolean;
  /** Empty for a guest. */
  currentSub(): string;
  isAdminModeActive(): boolean;
  statsCategory(): StatsCategory | null;
  rememberLevelReached(world: OnlineWorldRun, level: number): void;
  /** Puts the world first in the player's list. */
  rememberPlayed(worldId: string): void;
  countGamePlayed(): void;
  offerPersonalBest(sub: string, mode: PersonalScoreMode, score: number): void;
}

/** What of a run counts for the player: the rules between the play statistics and the identity. */
export interface PlayerActivity {
  canRecordGame(): boolean;
  /** Call it on every frame of active play. */
  onActivePlay(): void;
  onGameFinished(category: StatsCategory): void;
}

export function createPlayerActivity(deps: PlayerActivityDeps): PlayerActivity {
  let noted: { world: OnlineWorldRun | null; sub: string; level: number } = {
    world: null,
    sub: '',
    level: 0,
  };

  const countsAsReached = (): boolean =>
    !deps.runMode.practice &&
    !deps.runMode.coop &&
    !deps.runMode.versus &&
    !deps.runMode.testingLevelSkip &&
    !deps.runProgress.adminUsed &&
    !deps.isAdminModeActive();

  function personalMode(category: StatsCategory): PersonalScoreMode | null {
    if (deps.runMode.survival) return 'survival';
    if (deps.runMode.coop) return 'coop';
    return category === 'campaign' ? 'campaign' : null;
  }

  return {
    canRecordGame: () =>
      !deps.isAdminModeActive() &&
      !deps.runMode.demo &&
      !deps.botRunner &&
      (deps.runMode.survival || deps.statsCategory() !== null),

    onActivePlay() {
      const world = deps.runContent.onlineWorld;
      if (!world?.isCommunity || deps.runMode.demo || deps.runMode.adminBot || deps.botRunner) return;
      const { level } = deps.runProgress;
      const sub = deps.currentSub();
      if (noted.world === world && noted.sub === sub && noted.level === level) return;
      noted = { world, sub, level };
      if (countsAsReached()) deps.rememberLevelReached(world, level);
      deps.rememberPlayed(String(world.worldId ?? ''));
    },

    onGameFinished(category) {
      deps.countGamePlayed();
      const sub = deps.currentSub();
      const mode = personalMode(category);
      if (!sub || !mode || deps.runProgress.adminUsed || deps.runMode.testingLevelSkip) return;
      deps.offerPersonalBest(sub, mode, deps.runProgress.score);
    },
  };
}
