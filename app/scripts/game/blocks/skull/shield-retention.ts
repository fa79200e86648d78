/*
 * Remembers which covered skulls stay harmless, together with their place and the block above
 * them. Entries are checked lazily: asking about a skull, refreshing or taking a snapshot compares
 * the entry with the present board and drops it once its cover no longer counts. Queries can
 * therefore change both the stored shields and the skull's texture.
 */
import { SKULL_TYPE } from '../../../rules/block-table';
import { findCellRef } from '../../board/board-interaction';
import type { BoardCell, Grid, GridPosition, SceneObject } from '../../board/types';

export interface SkullShieldRetentionDeps<Face> {
  grid(): Grid;
  setTexture(skull: BoardCell, texture: Face): void;
  normalTexture(): Face;
  shieldTexture(): Face;
  /** Whether a Skull Shield card protects from every skull. */
  globalShieldActive?(): boolean;
}

export interface SavedSkullShield extends GridPosition {
  /**
   * Left out of a snapshot when false; only a literal true counts on restoring.
   */
  untilUncovered?: boolean;
}

/** Skulls that stay harmless for what lay on them when their shield ended, or when the board turned. */
export interface SkullShieldRetention {
  /** Forgets all: a card now protects from every skull. */
  activate(): void;
  /** The last card has ended: what is covered now stays protected. */
  expire(): void;
  /** With `untilUncovered` any cover counts, and the shield follows the skull. */
  retainCovered(options?: { untilUncovered?: boolean }): void;
  /** Drops the shields whose cover has gone. */
  refresh(): void;
  isProtected(skull: BoardCell): boolean;
  isProtectedObject(object: SceneObject | null | undefined): boolean;
  snapshot(): SavedSkullShield[];
  restore(saved?: readonly SavedSkullShield[] | null): void;
  reset(): void;
}

interface RetainedShield extends GridPosition {
  /** What lay on the skull. */
  support: BoardCell;
  /**
   * True accepts any cover and lets the skull move; false demands the same block and the same
   * slot.
   */
  untilUncovered: boolean;
}

export function createSkullShieldRetention<Face>(
  deps: SkullShieldRetentionDeps<Face>,
): Readonly<SkullShieldRetention> {
  // Keyed by the cell object itself, so an entry can outlive a move of its skull.
  const retained = new Map<BoardCell, RetainedShield>();
  // Slots off the board read as null, like empty ones.
  const cellAt = (row: number, col: number) => deps.grid()[row]?.[col] ?? null;

  function retain(row: number, col: number, untilUncovered: boolean): void {
    const skull = cellAt(row, col);
    const support = cellAt(row - 1, col);
    // Anything but a covered skull is passed over silently, so callers may offer every slot, or
    // stale saved ones. Row 0 has nothing above it and never qualifies.
    if (skull?.type !== SKULL_TYPE || !support) return;
    retained.set(skull, { row, col, support, untilUncovered });
    deps.setTexture(skull, deps.shieldTexture());
  }

  function isStillCovered(skull: BoardCell, shield: RetainedShield): boolean {
    if (skull.type !== SKULL_TYPE) return false;
    if (shield.untilUncovered && cellAt(shield.row, shield.col) !== skull) {
      // Updates the stored place. If the skull is nowhere on the board, assigning null changes
      // nothing and the next check fails.
      Object.assign(shield, findCellRef(deps.grid(), skull));
    }
    if (cellAt(shield.row, shield.col) !== skull) return false;
    const cover = cellAt(shield.row - 1, shield.col);
    // Identity matters for a strict shield: an equal block in the same slot is still a different
    // cover.
    return shield.untilUncovered ? cover !== null : cover === shield.support;
  }

  function isProtected(skull: BoardCell): boolean {
    const shield = retained.get(skull);
    if (!shield) return false;
    if (isStillCovered(skull, shield)) return true;
    retained.delete(skull);
    // A lapsed entry does not bare the skull while a card still protects all of them.
    deps.setTexture(skull, deps.globalShieldActive?.() ? deps.shieldTexture() : deps.normalTexture());
    return false;
  }

  function refresh(): void {
    // Removing the current key while walking a Map is allowed and skips no other entry.
    for (const skull of retained.keys()) isProtected(skull);
  }

  function retainCovered({ untilUncovered = false } = {}): void {
    refresh();
    const grid = deps.grid();
    for (let row = 1; row < grid.length; row++) {
      for (let col = 0; col < grid[row].length; col++) retain(row, col, untilUncovered);
    }
  }

  const forgetAll = () => retained.clear();

  return Object.freeze<SkullShieldRetention>({
    activate: forgetAll,
    reset: forgetAll,
    expire() {
      // Emptied first, so entries with the looser rule do not survive; what is covered now is
      // entered under the strict one.
      forgetAll();
      retainCovered();
    },
    retainCovered,
    refresh,
    isProtected,
    isProtectedObject(object) {
      if (!object) return false;
      for (const skull of retained.keys()) if (skull.obj === object) return isProtected(skull);
      return false;
    },
    snapshot() {
      // Drops lapsed shields and updates moved skulls, so the saved places match the board.
      refresh();
      return [...retained.values()].map(({ row, col, untilUncovered }) =>
        untilUncovered ? { row, col, untilUncovered } : { row, col },
      );
    },
    restore(saved) {
      forgetAll();
      for (const shield of Array.isArray(saved) ? saved : []) {
        // The cover is not saved: whatever lies on the skull now becomes the remembered block.
        if (shield) retain(shield.row, shield.col, shield.untilUncovered === true);
      }
    },
  });
}
