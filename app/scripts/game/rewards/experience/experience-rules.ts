import { normalizeVersusRules } from '../../../rules/versus/versus-rules';
import { cardFamilyId } from '../../cards/card-families';
import type { ActiveCard } from '../../cards/types';
import type { CardsMode } from '../../engine/types';
import { DEFAULT_XP_MAX } from './experience-state';

/** The most that one theft takes from a player or gives to one. */
export const MAX_VERSUS_XP_MAX = 10000;

/** From a full bar to the choice, and the longest wait for the pictures of its cards. */
export const XP_REWARD_REVEAL_DELAY_MS = 420;
export const XP_REWARD_ASSET_WAIT_MS = 3000;

/** What a game is started with, as far as experience is concerned. */
export interface ExperienceGameOptions {
  versus?: boolean;
  versusRules?: unknown;
}

export const experienceThresholdForGame = (options?: ExperienceGameOptions | null): number =>
  options?.versus ? normalizeVersusRules(options.versusRules).xpPerUpgrade : DEFAULT_XP_MAX;

/** Which cards the choices of the game offer. */
export const experienceCardsModeForGame = (options?: ExperienceGameOptions | null): CardsMode =>
  options?.versus ? normalizeVersusRules(options.versusRules).cardsMode : 'mixed';

/** What an amount of experience is worth with these doubling cards. They don't add up. */
export function xpBoostedAmount(points: number, xpPlusCount: number): number {
  const amount = Math.max(0, Math.round(Number(points) || 0));
  return xpPlusCount > 0 ? amount * 2 : amount;
}

/** The cards of a hand. One that waits for the next level to begin widens it already. */
export const experienceChoiceCount = (activeCards: readonly ActiveCard[]): number =>
  activeCards.some((card) => cardFamilyId(card) === 'extra_choice') ? 4 : 3;

/** Rerolls of one choice: one is free, every card that works adds another. */
export const activeRerollCount = (activeCards: readonly ActiveCard[]): number =>
  1 + activeCards.filter((card) => !card.pendingActivation && cardFamilyId(card) === 'reroll').length;
