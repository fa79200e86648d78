/*
 * Resolves what happens when a falling cell comes down on a skull or a cursed statue. Gravity
 * fills the slot before the object is seen there, so a landing is first marked on the cell and its
 * contact waits until the object arrives. A deadly skull is dealt with first, otherwise a statue
 * may wake. A separate sweep over the grid handles skull deaths without waiting for the object;
 * flags on the cells keep the two routes from resolving one landing twice.
 */
import { slotX, slotY } from '../../../rules/slot-center';
import type { FallingPiece } from '../../piece/types';
import type { BoardCell, GridSlot } from '../types';
import { type BoardContactDeps, contactsMayResolve } from './gate';
import { dieOnSkull, type SkullContactDeps, standsOnDeadlySkull } from './skull';
import { type StatueContactDeps, wakeCursedStatue } from './statue';

const ARRIVAL_TOLERANCE = 0.025;

export interface BoardLandingContactSession {
  /** Marks a cell that a fall has just brought into this slot of the grid. */
  markGravityLanding(cell: GridSlot | undefined, row: number, col: number): void;
  /** Resolves the contact of a marked cell once it is seen in its slot. True when a death took over. */
  resolveGravityLandingContact(row: number, col: number, cell: BoardCell): boolean;
  /** Deaths of cells that fell onto a skull, or of every cell on a skull. True when one took over. */
  resolveSkullDeaths(options?: { requireGravityLanding?: boolean }): boolean;
  /** The same, once the board rests and no piece is in play. */
  resolveSkullDeathsIfSettled(): boolean;
}

export function createBoardLandingContactSession(deps: BoardContactDeps): BoardLandingContactSession {
  const skullDeps: SkullContactDeps = {
    isSkullLethalVictim: (cell, skull) => deps.isSkullLethalVictim(cell, skull),
    resolveVersusInvaderSkullDeath: (cell, skull) => deps.resolveVersusInvaderSkullDeath(cell, skull),
    // Read through a function, so that a shield gained or spent after the session was created
    // counts.
    skullShieldCount: () => deps.cardState.skullShieldCount,
    isSkullShieldRetained: (skull) => deps.isSkullShieldRetained(skull),
    triggerSkullGameOver: (skull) => deps.triggerSkullGameOver(skull),
  };
  const statueDeps: StatueContactDeps = {
    cursedStatueShield: () => deps.cardState.cursedStatueShield,
    cursedStatueCanWake: (row, col, above) => deps.cursedStatueCanWake(row, col, above),
    refreshCursedStatueTexture: (statue) => deps.refreshCursedStatueTexture(statue),
  };

  // Slots outside the grid read as null, so a cell in the bottom row has no support.
  const cellAt = (row: number, col: number): GridSlot => deps.gameBoard.grid[row]?.[col] ?? null;

  function markGravityLanding(cell: GridSlot | undefined, row: number, col: number): void {
    if (!cell) return;
    cell._landedByBoardGravity = true;
    cell._boardGravityLandingChecked = false;
    const deadly = standsOnDeadlySkull(cell, cellAt(row + 1, col), skullDeps);
    // Written when there is something to set or an old mark to remove; other cells are left
    // without the field.
    if (deadly || cell._landedOnSkullByGravity) cell._landedOnSkullByGravity = deadly || undefined;
  }

  function isSeenAt(x: number, y: number, row: number, col: number): boolean {
    return (
      Math.abs(x - slotX(col, deps.boardDimensions.cols)) <= ARRIVAL_TOLERANCE &&
      Math.abs(y - slotY(row)) <= ARRIVAL_TOLERANCE
    );
  }

  function pieceCarries(piece: FallingPiece, row: number, col: number): boolean {
    // The logical height goes before the drawn one when the piece has it.
    const y = piece.vy ?? piece.obj.position.y;
    return !piece.portalAnim && isSeenAt(piece.obj.position.x, y, row, col);
  }

  function resolveGravityLandingContact(row: number, col: number, cell: BoardCell): boolean {
    if (!cell._landedByBoardGravity || cell._boardGravityLandingChecked) return false;
    // Still on its way: the mark stays, and a later call looks again. An object 0.02 from the
    // centre of its slot has arrived, one 0.03 away has not.
    if (!isSeenAt(cell.obj.position.x, cell.obj.position.y, row, col)) return false;

    let support: BoardCell | null = cellAt(row + 1, col);
    const piece = deps.gameBoard.current;
    if (!support && cell._pickupSupportLost && piece?.col === col) {
      // The item that carried the cell is gone; the piece that took it is still arriving below.
      if (!pieceCarries(piece, row + 1, col)) return false;
      // From here on the piece stands in for the cell below, for the skull as well as for the
      // statue.
      support = piece;
    }

    // Set before the outcome is known, so that a landing spared by a shield is not judged again.
    // The landing mark itself stays, because the ice scan looks for it.
    cell._boardGravityLandingChecked = true;
    cell._pickupSupportLost = undefined;
    cell._landedOnSkullByGravity = undefined;
    if (standsOnDeadlySkull(cell, support, skullDeps)) return dieOnSkull(cell, support, skullDeps);
    wakeCursedStatue(support, row + 1, col, cell, statueDeps);
    return false;
  }

  function resolveSkullDeaths({ requireGravityLanding = true } = {}): boolean {
    const { grid } = deps.gameBoard;
    for (let row = 0; row < grid.length; row++) {
      for (let col = 0; col < grid[row].length; col++) {
        const cell = grid[row][col];
        if (!cell || (requireGravityLanding && !cell._landedOnSkullByGravity)) continue;
        // Cleared before the test. If the skull has gone since the landing was marked, the mark
        // lapses without a death.
        cell._landedOnSkullByGravity = undefined;
        cell._pickupSupportLost = undefined;
        cell._boardGravityLandingChecked = true;
        const below = cellAt(row + 1, col);
        // The support is looked up now instead of being taken from the mark. A spared cell lets
        // the sweep go on; the first death that takes over ends it, leaving later cells their
        // marks.
        if (standsOnDeadlySkull(cell, below, skullDeps) && dieOnSkull(cell, below, skullDeps)) return true;
      }
    }
    return false;
  }

  return {
    markGravityLanding,
    resolveGravityLandingContact,
    resolveSkullDeaths,
    resolveSkullDeathsIfSettled() {
      // During an ice slide the piece may already be on the board, so it does not postpone the
      // deaths then.
      const pieceInPlay = deps.gameBoard.current && !deps.boardLevelState.iceAsyncResolution;
      return !pieceInPlay && contactsMayResolve(deps) && resolveSkullDeaths();
    },
  };
}
