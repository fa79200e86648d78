/*
 * Opens mystery blocks near the falling piece and turns them into what they hide. `start` fixes
 * the target of each block and puts a reveal on a shared list; `update` advances that list, swaps
 * the cell and its object half-way, and collects what the finished reveals ask for. When the list
 * is empty, the board resolution gets the collected anchors and gravity, unless a joker has begun
 * to change and will match the board later. While reveals remain, the wish for gravity is kept in
 * `pendingForceGravity`. A cell can move during its reveal, so its place is looked up again in
 * each update.
 */
import {
  ANVIL_TYPE,
  isBoardCollectibleType,
  isFixedEditorBlockType,
  JOKER_TYPE,
  METAL_TYPE,
  MISTERY_TYPE,
  SAND_TYPE,
} from '../../../rules/block-table';
import { findCellRef } from '../../board/board-interaction';
import type { GravityOptions } from '../../board/gravity/runtime';
import type { MysteryRevealContext, TransformResolutionSession } from '../../board/transform-resolution';
import type { BlockType, BoardCell, Grid, GridPosition, SceneObject, ScenePoint } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import type { CoopCellChanges } from '../coop-cell-changes';
import type { ObstacleCells } from '../obstacle-cells';

/** What follows a wave of reveals. */
export interface RevealContext extends MysteryRevealContext {
  /** The player's piece was still falling: its landing matches the board. */
  deferMatchUntilCurrentLands?: boolean;
}

/** One mystery block that is turning into something else. */
export interface MysteryReveal extends GridPosition {
  /** The mystery's cell; from half-way on, the cell of what it hid. */
  cell: BoardCell;
  /**
   * What is on the scene now: the mystery's object until the swap, the new one after it.
   */
  obj: SceneObject;
  targetType: BlockType;
  gravity?: boolean;
  _dropped?: boolean;
  _authoredLevelCell?: boolean;
  /** Seconds. */
  elapsed: number;
  duration: number;
  swapped: boolean;
  /**
   * Shared by all the reveals that one call of `start` began.
   */
  context: RevealContext;
}

export interface MysteryRevealDeps extends Pick<ObstacleCells, 'createFixedObstacleCell'> {
  getGrid(): Grid;
  getCurrent(): FallingPiece | null;
  /**
   * An empty list makes the search fall back on the piece's own row; the columns work the same
   * way.
   */
  currentTouchedRows(): readonly number[];
  currentTouchedCols(): readonly number[];
  chooseRevealType(cell: BoardCell): BlockType;
  createBlockGroup(type: BlockType): SceneObject;
  removeSceneObject(object: SceneObject): void;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(object: SceneObject): void;
  addToScene(object: SceneObject): void;
  playRevealSound(): void;
  /** Lets sand or metal act where it appeared, without ending the turn. */
  resolveSandMetal(reveal: MysteryReveal): void;
  /** True when the joker began to change. */
  startJoker(reveal: MysteryReveal): boolean;
  /** Makes the next match cover the whole board. */
  setPendingMatch(value: boolean): void;
  applyGravity(options: GravityOptions): void;
  finishContext: TransformResolutionSession['finishMysteryRevealContext'];
  coopCellChanges?: CoopCellChanges;
}

export interface MysteryRevealSession {
  /** The live list. Most of the board waits until it is empty. */
  readonly reveals: readonly MysteryReveal[];
  /** A reveal that needs board gravity has ended while others still run. */
  readonly pendingForceGravity: boolean;
  /** Opens the mystery blocks near the falling piece. True when there was one. */
  start(context?: RevealContext): boolean;
  /** Once per gameplay frame; `delta` in seconds. */
  update(delta: number): void;
  /** Drops the reveals of an object that another effect takes off the board. */
  removeForObject(obj: SceneObject): void;
  /** Takes every reveal and its object off the scene. */
  release(): void;
  /** Forgets the reveals and leaves the scene alone. */
  detach(): void;
  restore(saved: readonly MysteryReveal[] | null | undefined, forceGravity?: boolean): void;
}

/**
 * The swap comes at half of this, 0.24 seconds in.
 */
const REVEAL_SECONDS = 0.48;
/** How far the falling piece reaches, in cells. */
const REACH = 2;

/** What the reveals that ended in one frame ask for. */
interface Outcome {
  /**
   * Taken from the first reveal found to be over in this frame, and used for the whole outcome.
   */
  context: RevealContext;
  anchors: GridPosition[];
  needsGravity: boolean;
  jokerStarted: boolean;
}

/**
 * Grows from 1 to 1.34 at half-way and shrinks back, so the objects change places near the largest
 * size.
 */
const pulseScale = (progress: number): number => 1 + 0.34 * Math.sin(Math.PI * progress);

export function createMysteryRevealSession(deps: MysteryRevealDeps): MysteryRevealSession {
  let reveals: MysteryReveal[] = [];
  let pendingForceGravity = false;

  function nearbyMysteries(): (GridPosition & { cell: BoardCell })[] {
    const piece = deps.getCurrent();
    if (!piece) return [];
    // A piece between two rows touches both. With rows 4 and 5 the search covers rows 2 to 7.
    const touched = (slots: readonly number[], logical: number) => (slots.length > 0 ? slots : [logical]);
    const rows = touched(deps.currentTouchedRows(), piece.row);
    const cols = touched(deps.currentTouchedCols(), piece.col);
    const grid = deps.getGrid();
    const found: (GridPosition & { cell: BoardCell })[] = [];
    // Rows are held inside the grid because indexing a missing row would throw. A column past the
    // edge merely gives undefined, which the check on the cell passes over.
    const lastRow = Math.min(grid.length - 1, Math.max(...rows) + REACH);
    const lastCol = Math.max(...cols) + REACH;
    for (let row = Math.max(0, Math.min(...rows) - REACH); row <= lastRow; row++) {
      for (let col = Math.max(0, Math.min(...cols) - REACH); col <= lastCol; col++) {
        const cell = grid[row][col];
        // A mystery that is already opening is skipped, so calling `start` again does not begin it
        // twice.
        if (cell?.type === MISTERY_TYPE && !cell.revealing) found.push({ row, col, cell });
      }
    }
    return found;
  }

  function revealedCell(reveal: MysteryReveal, obj: SceneObject): BoardCell {
    const { targetType, _authoredLevelCell: isAuthored } = reveal;
    const falls = reveal.gravity === true;
    if (isFixedEditorBlockType(targetType)) {
      return deps.createFixedObstacleCell(targetType, obj, isAuthored ? { gravity: falls } : {});
    }
    // Order matters for gravity. A collectible falls whatever the mystery said; a cell authored in
    // a level gets a definite true or false; otherwise only an explicit false is kept, and the
    // field stays unset.
    const cell: BoardCell = { type: targetType, obj };
    if (targetType === ANVIL_TYPE) Object.assign(cell, { kind: 'anvil', anvilStrength: 1 });
    if (isBoardCollectibleType(targetType)) cell.gravity = true;
    else if (isAuthored) cell.gravity = falls;
    else if (reveal.gravity === false) cell.gravity = false;
    return cell;
  }

  function swap(reveal: MysteryReveal): void {
    const { row, col, cell: mystery } = reveal;
    // Reported while the mystery is still on the grid; `placed` follows once the new cell has
    // taken its position.
    deps.coopCellChanges?.replacing([{ cell: mystery, row, col }]);
    deps.removeSceneObject(reveal.obj);
    const obj = deps.createBlockGroup(reveal.targetType);
    deps.addToScene(obj);
    const cell = revealedCell(reveal, obj);
    if (reveal._dropped) cell._dropped = true;
    if (reveal._authoredLevelCell) cell._authoredLevelCell = true;
    deps.getGrid()[row][col] = cell;
    deps.coopCellChanges?.placed({ cell, row, col });
    // The reveal must now point at the new cell. The next update searches the grid for it, and the
    // old one would count as lost.
    Object.assign(reveal, { cell, obj, swapped: true });
  }

  function pose({ obj, row, col }: MysteryReveal, scale: number): void {
    // Read anew on each call, so the object follows its cell if the board shifts during the
    // reveal.
    const { x, y, z = 0 } = deps.cellPos(row, col);
    obj.position.set(x, y, z);
    obj.scale.setScalar(scale);
    deps.applyPosTilt(obj);
  }

  function finish(reveal: MysteryReveal, outcome: Outcome): void {
    const { row, col, targetType } = reveal;
    if (targetType === JOKER_TYPE) {
      // A joker leaves no anchor, because its own change leads to the match.
      if (deps.startJoker(reveal)) outcome.jokerStarted = true;
      return;
    }
    outcome.anchors.push({ row, col });
    if (isBoardCollectibleType(targetType)) outcome.needsGravity = true;
    if (targetType === SAND_TYPE || targetType === METAL_TYPE) {
      deps.resolveSandMetal(reveal);
      outcome.needsGravity = true;
    }
  }

  /** Answers whether the reveal is over. */
  function advance(reveal: MysteryReveal, delta: number): boolean {
    reveal.elapsed += delta;
    const progress = Math.min(1, reveal.elapsed / reveal.duration);
    // A long frame can jump straight to the end. With a delta of 1 second progress is cut to 1,
    // and the swap still happens before the reveal is over.
    if (progress >= 0.5 && !reveal.swapped) swap(reveal);
    pose(reveal, progress >= 1 ? 1 : pulseScale(progress));
    return progress >= 1;
  }

  function resolve({ context, anchors, needsGravity, jokerStarted }: Outcome): void {
    // Adds what earlier frames left behind. If sand ended first and a plain block ends last, the
    // last one asks for no gravity itself, but the board still gets it.
    const forceGravity = needsGravity || pendingForceGravity;
    if (reveals.length > 0) {
      // Other reveals are still running, so the match is only noted, and for the whole board, as
      // the anchors of this frame are not kept.
      deps.setPendingMatch(true);
      pendingForceGravity = forceGravity;
      return;
    }
    // Reset before the calls below, so that the wish for gravity is not carried into a later wave.
    pendingForceGravity = false;
    if (!jokerStarted) {
      deps.finishContext(context, anchors, { forceGravity });
      return;
    }
    // The board is matched when the joker has changed.
    if (context.deferMatchUntilCurrentLands) deps.setPendingMatch(true);
    if (forceGravity) deps.applyGravity({ blockers: context.gravityBlockers });
  }

  return {
    // A getter, because the list is replaced by a new array in several methods and a stored
    // reference would go stale.
    get reveals() {
      return reveals;
    },
    get pendingForceGravity() {
      return pendingForceGravity;
    },
    start(context = {}) {
      const found = nearbyMysteries();
      for (const { cell, row, col } of found) {
        const targetType = deps.chooseRevealType(cell);
        // The choice is written back to the cell, so the block and its reveal agree on the target.
        cell.mysteryTargetType = targetType;
        cell.revealing = true;
        cell._mysteryRevealInteractionType = targetType;
        const { obj, gravity, _dropped, _authoredLevelCell } = cell;
        reveals.push({
          cell,
          row,
          col,
          obj,
          targetType,
          gravity,
          _dropped,
          _authoredLevelCell,
          elapsed: 0,
          duration: REVEAL_SECONDS,
          swapped: false,
          context,
        });
      }
      // One sound for the whole wave, however many blocks open.
      if (found.length > 0) deps.playRevealSound();
      return found.length > 0;
    },
    update(delta) {
      let outcome: Outcome | null = null;
      // Runs backwards, so removing a finished reveal does not shift those still to be visited.
      for (let index = reveals.length - 1; index >= 0; index--) {
        const reveal = reveals[index];
        const at = findCellRef(deps.getGrid(), reveal.cell);
        if (at) {
          reveal.row = at.row;
          reveal.col = at.col;
          if (!advance(reveal, delta)) continue;
        }
        // Reached when the reveal is over or its cell is no longer on the grid. A lost cell gives
        // no anchor and is not finished; it only asks for gravity.
        outcome ??= { context: reveal.context, anchors: [], needsGravity: false, jokerStarted: false };
        reveals.splice(index, 1);
        if (at) finish(reveal, outcome);
        else outcome.needsGravity = true;
      }
      if (outcome) resolve(outcome);
    },
    removeForObject(obj) {
      // Compares with the object now on the scene, so after the swap the mystery's old object
      // matches nothing. Removing the object itself is left to the caller.
      reveals = reveals.filter((reveal) => reveal.obj !== obj);
    },
    release() {
      for (const { obj } of reveals) deps.removeSceneObject(obj);
      reveals = [];
      pendingForceGravity = false;
    },
    detach() {
      reveals = [];
      pendingForceGravity = false;
    },
    restore(saved, forceGravity = false) {
      // Copies the list but not the reveals in it, so they continue from their saved `elapsed` and
      // `swapped`. Nothing saved means an empty list.
      reveals = [...(saved ?? [])];
      pendingForceGravity = forceGravity;
    },
  };
}
