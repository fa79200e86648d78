import {
  BOARD_CLEAR_TYPE,
  CARD_UPGRADE_TYPE,
  CHEST_BRONZE_TYPE,
  CHEST_GOLD_TYPE,
  CHEST_JEWELS_TYPE,
  CHEST_SILVER_TYPE,
  EARTHQUAKE_TYPE,
  GOLDBAG_TYPE,
  HOURGLASS_BRONZE_TYPE,
  HOURGLASS_GOLD_TYPE,
  HOURGLASS_SILVER_TYPE,
  ICE_BOOT_TYPE,
} from '../../rules/block-table';
import type { RewardChance, SurvivalRewardContext } from '../blocks/hidden-reward/rolls';
import type { Grid } from '../board/types';
import { cardFamilyId, cardRequiredSpecial } from '../cards/card-families';
import type { CardDefinition } from '../cards/types';
import { settledCellId, survivalBombPressure } from './survival-bomb-pressure';

/** With less time than this the run starts to help. */
const URGENT_TIME_MS = 120000;
/** A board filled to this share is roomy; this much more, and it is full. */
const ROOMY_SHARE = 0.35;
const CROWDED_SPAN = 0.4;
const CLOCK_BOOST = 0.625;

const clampShare = (value: number): number => Math.min(1, Math.max(0, value));

/** What the state of the board and the clock says about the help that the player needs. */
export function survivalRewardContext({
  grid = [],
  timeLeftMs,
  cols,
  iceBootActive = false,
}: {
  grid?: Grid;
  timeLeftMs: number;
  /** The width of the grid when left out. */
  cols?: number;
  iceBootActive?: boolean;
}): SurvivalRewardContext {
  const counts: Record<string, number> = {};
  let occupied = 0;
  for (const row of grid) {
    for (const cell of row) {
      if (!cell) continue;
      occupied += 1;
      const id = settledCellId(cell);
      counts[id] = (counts[id] ?? 0) + 1;
    }
  }
  const rows = grid.length;
  const width = cols || grid[0]?.length || 1;
  return {
    counts,
    urgency: Number.isFinite(timeLeftMs) ? clampShare((URGENT_TIME_MS - timeLeftMs) / URGENT_TIME_MS) : 0,
    crowding: clampShare((occupied / Math.max(1, rows * width) - ROOMY_SHARE) / CROWDED_SPAN),
    pressure: survivalBombPressure({ grid, rows, cols: width }).pressure,
    iceBootActive,
  };
}

/** How much likelier the run offers a card that would help right now. */
export function survivalCardWeightMultiplier(
  card: CardDefinition,
  { counts, urgency, crowding, pressure }: SurvivalRewardContext,
  family: string = cardFamilyId(card),
): number {
  switch (family) {
    case 'time':
      return 1.25 + 1.25 * urgency;
    case 'black_hole_reduce':
      return counts.black_hole ? Math.min(2.5, 1.5 + 0.25 * counts.black_hole) : 1;
    case 'bomb_power':
    case 'bomb_expand':
    case 'earthquake_grant':
      return 1 + pressure;
    case 'speed_reduce':
    case 'vs_expandzone':
      return 1 + 0.75 * crowding;
    case 'centinel':
      return 1 + 0.5 * pressure;
  }
  const special = cardRequiredSpecial(card);
  return 1 + Math.min(0.75, 0.15 * ((special && counts[special]) || 0));
}

/** What a new container may hide, with the chance of each. */
export function survivalHiddenRewardChances({
  counts,
  urgency,
  iceBootActive,
}: SurvivalRewardContext): readonly RewardChance[] {
  const clockBoost = 1 + CLOCK_BOOST * urgency;
  const chances: RewardChance[] = [
    [HOURGLASS_BRONZE_TYPE, 0.08 * clockBoost],
    [HOURGLASS_SILVER_TYPE, 0.04 * clockBoost],
    [HOURGLASS_GOLD_TYPE, 0.02 * clockBoost],
    [CHEST_BRONZE_TYPE, 0.04],
    [CHEST_SILVER_TYPE, 0.03],
    [CHEST_GOLD_TYPE, 0.02],
    [CHEST_JEWELS_TYPE, 0.01],
    [GOLDBAG_TYPE, 0.05],
    [EARTHQUAKE_TYPE, 0.01],
    [CARD_UPGRADE_TYPE, 0.008],
    [BOARD_CLEAR_TYPE, 0.002],
  ];
  if (counts.ice && !iceBootActive) chances.push([ICE_BOOT_TYPE, 0.005]);
  return chances;
}
