import type { BlockDef } from '../board/block-table';
import type { CardDefinition } from '../cards/types';
import type { GameplayTiming, RunMode, RunProgress } from '../engine/types';
import type { LevelCompletionState } from '../outcome/types';
import type { DeathmatchHudViewDeps, MissionListRenderer } from './mission-panel-domain';

/** What a saved game keeps of the clock's alarm. */
export interface GameTimerWarningState {
  lastWarningSecond: number | null;
  hurryActive: boolean;
}

/** The level clock on the HUD. */
export interface GameTimerSession {
  update(deltaSeconds: number): void;
  render(): void;
  updateWarning(): void;
  reset(): void;
  /** Stops the hourglass where it stands. */
  freeze(): void;
  state(): GameTimerWarningState;
  restore(state: GameTimerWarningState): void;
}

export interface GameTimerDomain {
  readonly session: GameTimerSession;
  reset(): void;
  update(deltaSeconds: number): void;
}

export interface GameTimerDomainDeps<Overtime = unknown> {
  document: Document;
  runMode: RunMode;
  levelCompletionState: LevelCompletionState;
  runProgress: RunProgress;
  gameplayTiming: GameplayTiming;
  versusAttackState: { readonly timeSpeedAttackBonus: number };
  setHurry(active: boolean): void;
  setOvertimeMusic(active: boolean): void;
  playWarningSound(secondsLeft: number): void;
  missionsComplete(): boolean;
  completeFinishedMissions(source: string): unknown;
  triggerTimeOver(): void;
  overtime: Overtime;
  /** The level's fall speed on the scale from 1 to 100. */
  dropSpeed(): number;
}

export interface SurvivalHazardChance {
  cardId: string;
  chancePercent: number;
}

export interface SurvivalStatsViewDeps {
  getState(): {
    standardDefs: BlockDef[];
    specialIds: readonly string[];
    hazards: readonly SurvivalHazardChance[];
  };
  getBlockDef(id: string): BlockDef | undefined;
  getCardDef(id: string): CardDefinition | undefined;
  getBlockPreviewUrl(def: BlockDef): string;
  getBlockAssetUrl(def: BlockDef): string;
  getSpriteUrl(id: string): string;
  translateLabel(def: BlockDef | CardDefinition): string;
  translate(key: string): string;
  escapeAttr(text: unknown): string;
  localeForLang(): string;
}

/** What other subsystems put into the HUD. */
export interface GameplayHudParts {
  createGameplayTimerRuntimeDomain(deps: GameTimerDomainDeps): GameTimerDomain;
  createDeathmatchHudView(deps: DeathmatchHudViewDeps): MissionListRenderer;
  createSurvivalStatsView(deps: SurvivalStatsViewDeps): MissionListRenderer;
  /** The drawn middle of a black hole: it has no picture file. */
  blackHoleCoreUrl(document: Document): string;
}
