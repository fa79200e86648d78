/*
 * Refreshes the gameplay HUD in one pass and keeps no state of its own. Each updateUI call reads
 * the game's present values through the deps and hands them to the controller as one set. The
 * score counter follows when nothing else is moving it, and the missions and the timer are drawn
 * last.
 */
import type { ActiveLevelConfig } from '../../launch/types';
import type { GameplayHudController, HudRenderOptions } from './gameplay-hud-controller';

export interface GameplayHudRuntimeDeps {
  controller: GameplayHudController;
  /** Credits a duel's score missions with the points gained. */
  syncDuelScoreMission(): unknown;
  getConfig(): ActiveLevelConfig;
  getScore(): number;
  isScoreAnimating(): boolean;
  setCurrentWorldNumber(world: ActiveLevelConfig['world']): void;
  isDeathmatch(): boolean;
  isSurvival(): boolean;
  getSurvivalLevel(): number;
  getOnlineWorld(): HudRenderOptions['onlineWorld'];
  getCampaignAccent(globalLevel: number): unknown;
  getDefaultAccent(world: ActiveLevelConfig['world']): unknown;
  /** Sets what the score counter shows and where it heads. */
  syncScore(score: number): void;
  renderMissions(): void;
  renderTimer(): void;
}

export interface UpdateUIOptions {
  /** A flight will bring the new points. */
  preserveScore?: boolean;
}

export interface GameplayHudRuntime {
  readonly controller: GameplayHudController;
  updateUI(options?: UpdateUIOptions): void;
}

export function createGameplayHudRuntime(deps: GameplayHudRuntimeDeps): GameplayHudRuntime {
  function updateUI({ preserveScore = false }: UpdateUIOptions = {}): void {
    // Comes before the score is read and the missions are drawn, so that what it credits can show
    // in the same pass.
    deps.syncDuelScoreMission();
    const config = deps.getConfig();
    const score = deps.getScore();
    // Read once, so that the controller and the check below it go by the same answer even if
    // drawing changes the animation.
    const scoreAnimating = deps.isScoreAnimating();
    deps.setCurrentWorldNumber(config.world);
    deps.controller.render({
      config,
      score,
      preserveScore,
      scoreAnimating,
      deathmatch: deps.isDeathmatch(),
      survival: deps.isSurvival(),
      survivalLevel: deps.getSurvivalLevel(),
      onlineWorld: deps.getOnlineWorld(),
      campaignAccent: deps.getCampaignAccent(config.globalLevel),
      defaultAccent: deps.getDefaultAccent(config.world),
    });
    // With a score of 500 and a flight on its way, or a count already running, setting the counter
    // here would make it jump to 500 too early.
    if (!preserveScore && !scoreAnimating) deps.syncScore(score);
    deps.renderMissions();
    deps.renderTimer();
  }

  return Object.freeze({ controller: deps.controller, updateUI });
}
