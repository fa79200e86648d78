/*
 * Declares, with types alone, how the HUD receives its deathmatch and survival lists and the black
 * hole's picture. The survival view gets callbacks instead of values, so it can ask for the state
 * and the language whenever it draws.
 */
import type { BlockDef } from '../board/block-table';
import type { CardDefinition } from '../cards/types';
import type { DeathmatchHudViewDeps, MissionListRenderer } from './mission-panel-domain';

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
  /**
   * Undefined for an id without a definition, so the view has to allow for that.
   */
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
  createDeathmatchHudView(deps: DeathmatchHudViewDeps): MissionListRenderer;
  createSurvivalStatsView(deps: SurvivalStatsViewDeps): MissionListRenderer;
  /** The drawn middle of a black hole: it has no picture file. */
  blackHoleCoreUrl(document: Document): string;
}
