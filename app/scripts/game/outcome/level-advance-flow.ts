import type { OnlineWorldRun } from '../stage/world-run-content';
import type { LevelStartOptions } from './level-start-flow';
import type { AdvancePlan } from './types';

/** A world of the campaign's journey, from its first to its last global level. */
export interface JourneyWorldSpan {
  world: { id?: string | number; finalEncounter?: boolean } | null;
  start: number;
  end: number;
}

/** Begins the level's intro. The map calls it once the board can be seen. */
export type LevelActivation = () => void;

export interface CampaignMapOptions {
  selectedWorldId?: string | number;
  selectedGlobalLevel: number;
  /** The pawn hops there. */
  transitionToGlobalLevel: number;
  centerOnOpen: true;
  /** Any key departs at once. */
  allowTransitionSkip?: true;
  autoContinue?: true;
  title?: unknown;
  onStart(selectedLevel?: number, options?: LevelStartOptions): unknown;
}

export interface LevelAdvanceSnapshot {
  plan: AdvancePlan | null;
  waitingForSpace: boolean;
  onlineWorld: OnlineWorldRun | null;
  practice: boolean;
  editorPlay: boolean;
  demo: boolean;
  coop: boolean;
  level: number;
}

export interface LevelAdvanceFlowDeps {
  getState(): LevelAdvanceSnapshot;
  clearPending(): void;
  hideBanner(): void;
  returnFromPractice(reason: NonNullable<AdvancePlan['practiceReturnReason']>): void;
  /** The match decides when the next level begins. */
  reportVersus(): void;
  tickCards(): void;
  activateCards(): void;
  worldForLevel(globalLevel: number): JourneyWorldSpan | null | undefined;
  openCampaignMap(options: CampaignMapOptions): void;
  markMapTransition(): void;
  /** Since `markMapTransition`, no level has begun. */
  isOnMap(): boolean;
  continueLevel(level: number, options?: LevelStartOptions): LevelActivation | undefined;
  startInferno(options?: LevelStartOptions): unknown;
  preloadWorldUiAssets(world: JourneyWorldSpan['world']): PromiseLike<unknown>;
  logger?: Pick<Console, 'warn'>;
}

/** Leads on from a won level, once the player has seen what it brought. */
export interface LevelAdvanceFlow {
  resume(): void;
  /** While the run stands on the map between two levels: what brings it there again. Null otherwise. */
  wayBackToMap(): (() => void) | null;
}

export function createLevelAdvanceFlow(deps: LevelAdvanceFlowDeps): LevelAdvanceFlow {
  const logger = deps.logger ?? console;
  let openMap: (() => void) | null = null;

  async function preload(world: JourneyWorldSpan['world']): Promise<void> {
    try {
      await deps.preloadWorldUiAssets(world);
    } catch (error) {
      logger.warn('Campaign world asset preload failed', error);
    }
  }

  async function startFromMap(level: number, options?: LevelStartOptions): Promise<unknown> {
    const world = deps.worldForLevel(level)?.world;
    if (world?.finalEncounter) return deps.startInferno(options);
    if (world) await preload(world);
    if (options?.isCurrent?.() === false) return undefined;
    return deps.continueLevel(level, options);
  }

  function hopOverMap(run: LevelAdvanceSnapshot, nextLevel: number): void {
    openMap = () => hopOverMap(run, nextLevel);
    deps.markMapTransition();
    deps.openCampaignMap({
      selectedWorldId: deps.worldForLevel(run.level)?.world?.id,
      selectedGlobalLevel: run.level,
      transitionToGlobalLevel: nextLevel,
      centerOnOpen: true,
      allowTransitionSkip: true,
      ...(run.onlineWorld ? { title: run.onlineWorld.name } : {}),
      onStart: (selectedLevel, options) =>
        startFromMap(Number.isFinite(selectedLevel) ? selectedLevel! : nextLevel, options),
    });
  }

  /** Worlds that are played on their own, and partners, go on without the map. */
  function goesOverMap(run: LevelAdvanceSnapshot, plan: AdvancePlan, nextLevel: number): boolean {
    if (run.practice || run.editorPlay || run.demo || run.coop) return false;
    if (plan.infernoUnlock && !run.onlineWorld) return true;
    if (run.onlineWorld && !run.onlineWorld.isCommunityCampaign) return false;
    return Boolean(deps.worldForLevel(run.level) && deps.worldForLevel(nextLevel));
  }

  return {
    resume() {
      const run = deps.getState();
      const { plan } = run;
      if (!run.waitingForSpace || !plan) return;
      if (plan.practiceReturnReason) {
        deps.clearPending();
        deps.hideBanner();
        deps.returnFromPractice(plan.practiceReturnReason);
        return;
      }
      if (plan.versusLevel !== undefined) {
        deps.reportVersus();
        return;
      }
      const { nextLevel } = plan;
      if (nextLevel === undefined) return;
      deps.tickCards();
      deps.activateCards();
      deps.clearPending();
      deps.hideBanner();
      if (goesOverMap(run, plan, nextLevel)) hopOverMap(run, nextLevel);
      else deps.continueLevel(nextLevel);
    },
    wayBackToMap: () => (deps.isOnMap() ? openMap : null),
  };
}
