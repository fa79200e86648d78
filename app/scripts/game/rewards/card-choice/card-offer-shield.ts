import { BOARD_FLIP_TYPE } from '../../../rules/block-table';
import type { RandomSource } from '../../../rules/seeded-random';
import type { GameBoard } from '../../board/types';
import { cardFamilyId } from '../../cards/card-families';
import type { CardDefinition, OfferedCard } from '../../cards/types';
import { pickWeighted, plainOfferWeight } from './card-offer-picks';

const SHIELD_FAMILY = 'skull_shield';
/** Every hand shows at least these. */
const SLOTS_ALWAYS_SEEN = 3;

const isFlipClockInPlay = ({ current, grid }: Pick<GameBoard, 'current' | 'grid'>): boolean =>
  current?.type === BOARD_FLIP_TYPE || grid.some((row) => row.some((cell) => cell?.type === BOARD_FLIP_TYPE));

const isShield = (card: CardDefinition): boolean => cardFamilyId(card) === SHIELD_FAMILY;

/**
 * A board that is about to turn drops skulls on the player: while its clock ticks, every hand holds a shield
 * against them. Answers the hand itself when nothing has to change.
 */
export function ensureCataclysmShieldOffer(
  hand: OfferedCard[],
  {
    board,
    definitions,
    random = Math.random,
  }: {
    board: Pick<GameBoard, 'current' | 'grid'>;
    definitions: readonly CardDefinition[];
    random?: RandomSource;
  },
): OfferedCard[] {
  if (hand.length === 0 || hand.some(isShield) || !isFlipClockInPlay(board)) return hand;
  const shields = definitions.filter(isShield);
  if (shields.length === 0) return hand;
  const shield = pickWeighted(shields, plainOfferWeight, random)!;
  const slot = hand
    .slice(0, SLOTS_ALWAYS_SEEN)
    .findLastIndex((card) => !card.collectible && cardFamilyId(card) !== 'time');
  return slot < 0 ? hand : hand.with(slot, shield);
}
