/*
 * Takes an item off the board when the player reaches it and routes its reward to the matching
 * handler. `collect` first runs through its refusals, then removes the cell, has the support
 * released and passes the cell to `award`. `award` can also be called by itself, since it reads
 * the cell and its position but leaves the grid alone. No state is kept here: grid and piece are
 * asked for at each call.
 */
import {
  BOARD_CLEAR_TYPE,
  CARD_UPGRADE_TYPE,
  EARTHQUAKE_TYPE,
  GOLDBAG_TYPE,
  ICE_BOOT_TYPE,
  isBoardCollectibleType,
  isHourglassType,
  isTreasureChestType,
  POTION_TYPE,
  SECRET_GOGGLES_TYPE,
} from '../../rules/block-table';
import type { CoopCellChanges } from '../blocks/coop-cell-changes';
import type { BlockType, BoardCell, Grid, SceneObject, ScenePoint } from './types';

/** Where the item was picked up: its flight starts there. */
export interface ItemAwardOptions {
  source: ScenePoint;
}

export interface BoardCollectibleDeps {
  grid(): Grid;
  current(): { obj: SceneObject } | null;
  currentY(): number;
  /** Whether two moving block squares touch during a step. */
  secretRewardSweptContact(
    rewardFrom: ScenePoint,
    rewardTo: ScenePoint,
    playerFrom: ScenePoint,
    playerTo: ScenePoint,
  ): boolean;
  secretGogglesAvailable(): boolean;
  removeSceneObject(object: SceneObject): void;
  /** The end of this turn lets the board fall and resolves it before the next piece. */
  markBoardItemCollected(): void;
  /** Lets go of what stood on the item. */
  releaseSupport(row: number, col: number): void;
  awardIceBoot(options: ItemAwardOptions): void;
  awardPotion(options: ItemAwardOptions): void;
  awardEarthquake(options: ItemAwardOptions): void;
  awardBoardClear(options: ItemAwardOptions): void;
  awardSecretGoggles(options: ItemAwardOptions): void;
  awardUpgradeCard(options: ItemAwardOptions): void;
  awardGoldBag(row: number, col: number): void;
  awardTreasureChest(type: BlockType, row: number, col: number): void;
  awardHourglass(type: BlockType, row: number, col: number): void;
  showTreasurePickup(type: BlockType, source: ScenePoint): void;
  applyInfernoCard(cardId: string): void;
  coopCellChanges?: Pick<CoopCellChanges, 'removing'>;
}

export interface BoardCollectibleController {
  /** True when the slot held an item that the player takes. */
  collect(row: number, col: number, options?: { touchConfirmed?: boolean }): boolean;
  /** Hands an item's reward out; taking the cell off the board is the caller's part. */
  award(cell: BoardCell, row: number, col: number, source: ScenePoint): void;
}

export function createBoardCollectibleController(deps: BoardCollectibleDeps): BoardCollectibleController {
  // Passing each point as both start and end turns the sweep into a test of the present positions.
  // Without a piece there is no touch.
  function touchesPiece(reward: ScenePoint): boolean {
    const piece = deps.current();
    if (!piece) return false;
    const player = { x: piece.obj.position.x, y: deps.currentY() };
    return deps.secretRewardSweptContact(reward, reward, player, player);
  }

  // Types in the first group get the pickup point alone. Gold bags, chests and hourglasses get
  // their slot instead, followed by a separate pickup display at that point.
  function award(cell: BoardCell, row: number, col: number, source: ScenePoint): void {
    const type = cell.type as BlockType;
    if (type === ICE_BOOT_TYPE) deps.awardIceBoot({ source });
    else if (type === POTION_TYPE) deps.awardPotion({ source });
    else if (type === EARTHQUAKE_TYPE) deps.awardEarthquake({ source });
    else if (type === BOARD_CLEAR_TYPE) deps.awardBoardClear({ source });
    else if (type === SECRET_GOGGLES_TYPE) deps.awardSecretGoggles({ source });
    else if (type === CARD_UPGRADE_TYPE) {
      // An upgrade item that carries a card id applies that very card in place of the usual
      // upgrade award.
      if (cell._infernoCardId) deps.applyInfernoCard(cell._infernoCardId);
      else deps.awardUpgradeCard({ source });
    } else {
      if (type === GOLDBAG_TYPE) deps.awardGoldBag(row, col);
      else if (isTreasureChestType(type)) deps.awardTreasureChest(type, row, col);
      else if (isHourglassType(type)) deps.awardHourglass(type, row, col);
      deps.showTreasurePickup(type, source);
    }
  }

  return {
    award,
    collect(row, col, { touchConfirmed = false } = {}) {
      const slots = deps.grid()[row];
      const cell = slots?.[col];
      if (!slots || !cell) return false;
      // Copied out before the object is removed, so the reward still knows where the item stood.
      const { x, y } = cell.obj.position;
      // A missing or zero speed means the item rests, and then no contact test is made.
      const falling = (cell._secretRewardFallCellsPerSecond ?? 0) > 0;
      if (falling && !touchConfirmed && !touchesPiece({ x, y })) return false;
      if (cell.type === SECRET_GOGGLES_TYPE && !deps.secretGogglesAvailable()) return false;
      // The last refusal: up to here nothing has changed, so false means that the item is still in
      // its slot.
      if (!isBoardCollectibleType(cell.type)) return false;

      // Reported while the cell is still in the grid.
      deps.coopCellChanges?.removing([{ cell, row, col }]);
      deps.removeSceneObject(cell.obj);
      // Emptied before `releaseSupport` and the award, so both find the slot free.
      slots[col] = null;
      deps.markBoardItemCollected();
      deps.releaseSupport(row, col);
      award(cell, row, col, { x, y });
      return true;
    },
  };
}
