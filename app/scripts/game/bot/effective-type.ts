/*
 * Predicts as what type the bot's falling piece will count on landing, so that jokers and mystery
 * pieces can be judged like ordinary blocks. The joker's answer comes through a callback, which
 * runs only for a joker.
 */
import { BOMB_TYPE, JOKER_TYPE, MISTERY_TYPE, SKULL_TYPE } from '../../rules/block-table';
import { copyCandidates, interactionType, isCopiableCell } from '../blocks/joker/targeting';
import type { BlockType, Grid } from '../board/types';
import type { FallingPiece } from '../piece/types';
import type { DemoBoardEvaluation } from './demo-board-evaluation';

/**
 * Outweighs every bonus, so a bonus decides only between links of equal size: two ordinary cells
 * give 200, a single bomb 140.
 */
const PER_LINKED_CELL = 100;
const TYPE_BONUS: ReadonlyMap<BlockType, number> = new Map([
  [BOMB_TYPE, 40],
  [SKULL_TYPE, 30],
]);

/** What a joker will most likely become there; a joker when there is nothing to copy. */
export function adminBotJokerTargetType(
  grid: Grid,
  row: number,
  col: number,
  matchPlan: DemoBoardEvaluation['matchPlan'],
): BlockType {
  const below = grid[row + 1]?.[col];
  const typeBelow = interactionType(below);
  // A bomb or skull right below wins at once, whatever links the neighbours offer.
  if (isCopiableCell(below) && TYPE_BONUS.has(typeBelow)) return typeBelow;
  let best = { type: JOKER_TYPE, score: -Infinity };
  for (const at of copyCandidates(row, col)) {
    const cell = grid[at.row]?.[at.col];
    if (!isCopiableCell(cell)) continue;
    const type = interactionType(cell);
    const { groupSize } = matchPlan(row, col, type, cell._rotation);
    const score = PER_LINKED_CELL * groupSize + (TYPE_BONUS.get(type) ?? 0);
    // On a tie the earlier candidate stays.
    if (score > best.score) best = { type, score };
  }
  return best.type;
}

/** What the falling piece will be once it lies there, −1 without a piece. */
export function adminBotEffectiveType(
  piece: Pick<FallingPiece, 'type' | 'mysteryTargetType'> | null,
  jokerTargetType: () => BlockType,
): BlockType {
  if (!piece) return -1;
  if (piece.type === JOKER_TYPE) return jokerTargetType();
  // A mystery piece without a target keeps its own type.
  return (piece.type === MISTERY_TYPE ? piece.mysteryTargetType : undefined) ?? piece.type;
}
