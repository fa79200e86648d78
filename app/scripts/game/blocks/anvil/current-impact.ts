/*
 * Carries an anvil from falling piece to board cell. Crossed rows are turned into strength while
 * it falls; once it is stopped, `resolve` first settles its row, then looks at the support below
 * and either pays strength to break it or notes on the piece what it came to rest on. The support
 * is not removed here: the outcome is left in the piece's `_anvil` fields. `placeOnBoard` comes
 * last, because it takes the piece out of play. The closure keeps no state of its own.
 */
import { ANVIL_TYPE, SKULL_TYPE } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import type { BoardCell, Grid, GridSlot, SceneObject, ScenePoint } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import {
  addAnvilFallStrength,
  anvilCellResistance,
  cellKey,
  consumeAnvilStrength,
  placedAnvilCell,
} from './cell';

export interface CurrentAnvilImpactDeps {
  getCurrent(): FallingPiece | null;
  setCurrent(value: FallingPiece | null): void;
  getGrid(): Grid;
  /** The row whose slot is nearest to where the piece is seen. */
  visualCurrentRow(): number;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(obj: SceneObject): void;
  clearCurrentPushBlockedTilt(): void;
  detachLuckyHalo(obj: SceneObject): void;
  /** Lets a held fast drop act on the piece again. */
  syncHeldFastDrop(): void;
  setLastPlacedCol(col: number): void;
  getGhost(): SceneObject | null;
  clearGhost(): void;
  removeSceneObject(obj: SceneObject): void;
  playMetalConvertSound(): void;

  coopMode(): boolean;
  coopState(): { localPieceId: string; playerIndex: number };
  ensureCoopBoardCellIds(): void;
  setCoopOwnershipHalo(obj: SceneObject, owner: number, options: { falling: boolean }): void;
  coopSend(kind: string, payload: Record<string, unknown>): void;
}

/** The anvil that is the falling piece. */
export interface CurrentAnvilImpact {
  /** The piece has fallen across rows: each makes an anvil stronger. */
  addFallStrength(fromRow: number, toRow: number): void;
  /** Whether coming to rest on this support is shown by a blow. */
  shouldAnimate(support: GridSlot | undefined, strength: number | undefined): boolean;
  /** The anvil can't fall further: decides what it does to its support. True while it goes on falling. */
  resolve(): boolean;
  /** Writes the anvil into the board. */
  placeOnBoard(): BoardCell | null;
}

export function createCurrentAnvilImpact(deps: CurrentAnvilImpactDeps): CurrentAnvilImpact {
  function fallingAnvil(): FallingPiece | null {
    const piece = deps.getCurrent();
    return piece?.type === ANVIL_TYPE ? piece : null;
  }

  // Counts the rows after `fromRow` up to and including `toRow`, less the row of a support that
  // was already paid for. From row 4 to row 7 with row 5 marked, the gain is 2 instead of 3. The
  // mark is used up by that, but outlives a call whose range does not reach it.
  function addFallStrength(fromRow: number, toRow: number): void {
    const anvil = fallingAnvil();
    if (!anvil || toRow <= fromRow) return;
    let gain = toRow - fromRow;
    const skipped = anvil._anvilSkipFallStrengthRow;
    if (typeof skipped === 'number' && skipped > fromRow && skipped <= toRow) {
      gain--;
      anvil._anvilSkipFallStrengthRow = null;
    }
    addAnvilFallStrength(anvil, gain);
  }

  /** The frame may have carried the anvil past the row that it was counted in. */
  function snapToSlot(anvil: FallingPiece): void {
    // The larger row wins, so an anvil that is seen lagging behind its row is never moved back up.
    // Strength must be added before `anvil.row` changes, as the gain is the difference of the two.
    const reachedRow = Math.max(anvil.row, deps.visualCurrentRow());
    addFallStrength(anvil.row, reachedRow);
    anvil.row = reachedRow;
    const { x, y } = deps.cellPos(anvil.row, anvil.col);
    anvil.vy = y;
    anvil.obj.position.x = x;
    anvil.obj.position.y = y;
  }

  function payForSoftBreak(anvil: FallingPiece, row: number): boolean {
    const { col, _anvilPendingSoftBreak: pending } = anvil;
    // This support has been paid for and its break is still pending, so a repeated call must not
    // charge for it again.
    if (pending?.row === row && pending.col === col) return false;
    if (!consumeAnvilStrength(anvil)) {
      anvil._anvilSettledOn = cellKey(row, col);
      return false;
    }
    anvil._anvilSettledOn = '';
    anvil.lockTimer = 0;
    anvil.landImmediatelyOnBlock = false;
    // Falling into the slot of the broken support gives no strength; otherwise each break would
    // earn back part of its price.
    anvil._anvilSkipFallStrengthRow = row;
    anvil._anvilPendingSoftBreak = { row, col };
    deps.playMetalConvertSound();
    deps.syncHeldFastDrop();
    return true;
  }

  function tellCoopPartner(piece: FallingPiece, cell: BoardCell): void {
    deps.ensureCoopBoardCellIds();
    const coop = deps.coopState();
    const { localPieceId: pieceId, playerIndex: ownerIndex } = coop;
    cell._coopCellId = `piece:${pieceId}`;
    cell._coopOwnerIndex = ownerIndex;
    deps.setCoopOwnershipHalo(cell.obj, ownerIndex, { falling: false });
    const { row, col, type } = piece;
    deps.coopSend('coop_land', { eventId: `coop-land:${pieceId}`, pieceId, row, col, type, ownerIndex });
    coop.localPieceId = '';
  }

  return {
    addFallStrength,
    // A soft support gets a blow only from an anvil without strength, and a missing strength
    // counts as 0. Resistance 1 with strength 2 gives false, resistance 2 gives true at any
    // strength.
    shouldAnimate(support, strength) {
      if (!support || support.type === SKULL_TYPE || support.kind === 'anvil') return false;
      return anvilCellResistance(support) > 1 || (strength ?? 0) <= 0;
    },
    resolve() {
      const anvil = fallingAnvil();
      if (!anvil) return false;
      snapToSlot(anvil);
      const { col } = anvil;
      const below = anvil.row + 1;
      const support = below < BOARD_ROWS ? deps.getGrid()[below][col] : null;
      // On the floor or above an empty slot the anvil has been snapped into place, but no mark is
      // set.
      if (!support) return false;

      const isSkull = support.type === SKULL_TYPE;
      const isAnvil = support.kind === 'anvil';
      // Skulls and anvils are sorted out first, so their resistance never decides whether strength
      // is spent.
      if (!isSkull && !isAnvil && anvilCellResistance(support) <= 1) return payForSoftBreak(anvil, below);
      anvil._anvilSettledOn = cellKey(below, col);
      if (isSkull) anvil._anvilSkullDeathObj = support.obj ?? null;
      else if (isAnvil) anvil._anvilActivateBelowRow = below;
      else deps.playMetalConvertSound();
      return false;
    },
    placeOnBoard() {
      // Unlike `resolve`, this does not test the type: whatever piece is current gets written as
      // an anvil cell.
      const piece = deps.getCurrent();
      if (!piece) return null;
      const { row, col, obj } = piece;
      deps.clearCurrentPushBlockedTilt();
      deps.detachLuckyHalo(obj);
      obj.scale.setScalar(1);
      const { x, y, z = 0 } = deps.cellPos(row, col);
      obj.position.set(x, y, z);
      deps.applyPosTilt(obj);

      const cell = placedAnvilCell(piece);
      deps.getGrid()[row][col] = cell;
      if (deps.coopMode()) tellCoopPartner(piece, cell);

      deps.setLastPlacedCol(col);
      deps.setCurrent(null);
      const ghost = deps.getGhost();
      if (ghost) deps.removeSceneObject(ghost);
      deps.clearGhost();
      return cell;
    },
  };
}
