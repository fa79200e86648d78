import { type CardOrId, cardFamilyId } from './card-families';
import type { AnyCardMode } from './card-modes';
import type { CardRunModes } from './card-run-modes';
import type { CardDefinition } from './types';

/** One level of a card's duration in deathmatch. */
export const DEATHMATCH_TURNS_PER_LEVEL = 15;
/** One level of a card's duration against the clock, for cards that don't say. */
export const SECONDS_PER_LEVEL = 30;

/** Families that pay out at once wherever there are no levels to wait for. */
export const TURN_MODE_INSTANT_CARD_FAMILIES: ReadonlySet<string> = new Set([
  'chest_bronze',
  'chest_silver',
  'chest_gold',
  'chest_jewels',
  'time',
]);

/** Families whose duration can be told in turns. */
export const DEATHMATCH_TURN_CARD_FAMILIES: ReadonlySet<string> = new Set([
  'extra_choice',
  'vs_stealguard',
  'vs_reveal_cards',
  'vs_reveal_items',
  'centinel',
  'speed_reduce',
  'reroll',
  'score_x2',
  'xp_plus',
  'luck',
  'bull',
  'skull_shield',
  'oracle_peek',
  'bomb_power',
  'bomb_expand',
  'ice',
  'lava_resist',
  'cursed_statue_delay',
  'woodencrate_resist',
  'cursed_statue_shield',
  'steampunk_gear_block',
]);

type Lasting = Pick<CardDefinition, 'duration' | 'versusDurationSeconds'>;

/** Whole levels; 0 for cards that last the whole game and for cards without a duration. */
export function normalizedCardDuration(card: Pick<CardDefinition, 'duration'> | null | undefined): number {
  const levels = Math.floor(Number(card?.duration));
  return levels > 0 && Number.isFinite(levels) ? levels : 0;
}

/** A card's length against the clock. */
export function cardSecondsAgainstClock(card: Lasting): number {
  const seconds = Number(card.versusDurationSeconds);
  return seconds > 0 ? seconds : normalizedCardDuration(card) * SECONDS_PER_LEVEL;
}

export const isTurnModeInstantFamily = (card: CardOrId): boolean =>
  TURN_MODE_INSTANT_CARD_FAMILIES.has(cardFamilyId(card));

type Card = CardDefinition | null | undefined;

/** Turns a card's duration into what an active card starts with. */
export interface CardDurationRules {
  /** Active cards run out by the clock. */
  isTimedMode(): boolean;
  isTurnModeInstantFamily(card: CardOrId): boolean;
  /** Whether the card pays out at once. Without a mode, in the running game. */
  isTurnModeInstant(card: Card, mode?: AnyCardMode | null): boolean;
  /** The duration in deathmatch turns; 0 when it has none. */
  equivalentTurns(card: Card): number;
  /** The turns that the card lasts in the running game; 0 where turns aren't counted. */
  turnDuration(card: Card): number;
  /** The levels that an active card starts with; 0 is permanent. */
  runtimeDuration(card: Card): number;
  /** The seconds that it starts with; null when none are counted. */
  runtimeSeconds(card: Card): number | null;
}

export function createCardDurationRules(modes: CardRunModes['lasting']): CardDurationRules {
  const isTimedMode = (): boolean => !modes.isSurvival() && (modes.isVersus() || modes.isDeathmatch());

  const isTurnModeInstant: CardDurationRules['isTurnModeInstant'] = (card, mode) => {
    if (cardFamilyId(card) === 'time') return true;
    if (!isTurnModeInstantFamily(card)) return false;
    return mode ? mode === 'deathmatch' || mode === 'survival' : isTimedMode();
  };

  const equivalentTurns: CardDurationRules['equivalentTurns'] = (card) =>
    DEATHMATCH_TURN_CARD_FAMILIES.has(cardFamilyId(card))
      ? normalizedCardDuration(card) * DEATHMATCH_TURNS_PER_LEVEL
      : 0;

  return Object.freeze({
    isTimedMode,
    isTurnModeInstantFamily,
    isTurnModeInstant,
    equivalentTurns,
    turnDuration(card: Card) {
      if (isTurnModeInstant(card) || modes.isSurvival() || !modes.isDeathmatch()) return 0;
      return equivalentTurns(card);
    },
    runtimeDuration: (card: Card) => (isTurnModeInstant(card) ? 0 : normalizedCardDuration(card)),
    runtimeSeconds(card: Card) {
      const lasts = card && normalizedCardDuration(card) > 0 && !isTurnModeInstant(card);
      return lasts && isTimedMode() ? cardSecondsAgainstClock(card) : null;
    },
  });
}
