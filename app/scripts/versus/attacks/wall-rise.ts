/*
 * Pushes the board up by a queued wall of one to three rows and animates the way there. `start`
 * takes an attack and has `plan` build and install the new grid; after that only the heights of
 * the scene objects have to catch up. `update` moves them each frame, carries the falling piece
 * along and ends in `finish`, which either ends the game or runs the follow-up effects and gives
 * waiting attacks their turn. The rise in progress is kept behind `deps.state` and
 * `deps.setState`, where null means that no wall is moving.
 */
import type { BoardCell, GameBoard, Grid, GridSlot, SceneObject, ScenePoint } from '../../game/board/types';
import { easeInOutCubic } from '../../rules/numbers';
import type { QueuedWallAttack } from './attack-session-state';

interface RisingCell {
  cell: BoardCell;
  obj: SceneObject;
  fromY: number;
  toY: number;
  /** Where it was a frame ago. */
  previousY: number;
}

/** A wall on its way up. The grid already holds where everything will stand. */
export interface WallRiseState {
  attack: QueuedWallAttack;
  elapsedMs: number;
  durationMs: number;
  moving: RisingCell[];
  /** Pushed off the top. */
  overflowCells: BoardCell[];
  incomingCells: BoardCell[];
  /**
   * The subset of `incomingCells` that came from chaos ids; these take part in matching after the
   * rise.
   */
  incomingPlayableCells: BoardCell[];
}

export interface WallRiseDeps {
  queue: QueuedWallAttack[];
  /** Whether nothing else changes the board. */
  canStart(): boolean;
  state(): WallRiseState | null;
  setState(state: WallRiseState | null): void;
  board: Pick<GameBoard, 'grid' | 'current' | 'ghostObj'>;
  rows: number;
  cols(): number;
  halfHeight: number;
  collisionEps(): number;
  /** For one row. */
  durationMs: number;
  chaosRowId: string;
  chaosTypeId(grid: Grid, row: number, col: number): string;
  createCell(
    typeId: string | undefined,
    col: number,
    startRow: number,
    allowPlayable: boolean,
  ): BoardCell | null;
  clearLavaHeat(cell: BoardCell): void;
  removeSceneObject(obj: SceneObject): void;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(obj: SceneObject): void;
  markBoardMotion(): void;
  currentY(): number;
  cellPassesCurrent(cell: GridSlot): boolean;
  currentTouchedCols(): readonly number[];
  playLandSound(): void;
  triggerGameOver(): void;
  /** What follows for the new cells once they stand. */
  reconcileSupportedEffects(state: WallRiseState): void;
  /** The other attacks that wait for the board. */
  startShrink(): unknown;
  startMess(): unknown;
  /** Drops every attack that waits to be shown. */
  clearPresentations(): void;
}

export interface WallRiseEffect {
  /** True when a wall began to rise. */
  start(): boolean;
  /** False while no wall rises. */
  update(deltaSeconds: number): boolean;
  /** The lowest height at which the falling piece may be. `swept` takes the wall as it was a frame ago. */
  supportY(options?: { swept?: boolean }): number;
  clear(options?: { removeOverflow?: boolean; clearQueue?: boolean }): void;
}

const MAX_HEIGHT = 3;
/**
 * Added for each row after the first, so a wall of three rows takes `durationMs` + 280.
 */
const EXTRA_ROW_MS = 140;

export function createVersusWallRiseEffect(deps: WallRiseDeps): Readonly<WallRiseEffect> {
  // The queue array is captured once and shared with its owner, so it is emptied in place and not
  // replaced. `board` stays an object for the opposite reason: its `grid` is swapped for a new
  // one.
  const { queue, rows, board } = deps;

  const slotY = (row: number, col: number): number => deps.cellPos(row, col).y;

  /** The whole board one wall higher; null, and nothing changed, when the wall doesn't fit. */
  function plan(attack: QueuedWallAttack): WallRiseState | null {
    // Rows past the third are ignored. An empty wall still counts as one row, with undefined ids
    // that `createCell` has to judge.
    const height = Math.min(MAX_HEIGHT, Math.max(1, attack.wallRows.length));
    const cols = deps.cols();
    const grid: Grid = Array.from({ length: rows }, () => Array<GridSlot>(cols).fill(null));
    const rise: WallRiseState = {
      attack,
      elapsedMs: 0,
      durationMs: deps.durationMs + (height - 1) * EXTRA_ROW_MS,
      moving: [],
      overflowCells: [],
      incomingCells: [],
      incomingPlayableCells: [],
    };
    const move = (cell: BoardCell, toY: number) => {
      // Starts from where the object is now, not from its slot, so a cell that is still moving
      // doesn't jump.
      const fromY = cell.obj.position.y;
      // A reward in the air is lifted like all the rest, and then falls on.
      const endY = cell._secretRewardFallCellsPerSecond ? fromY + height : toY;
      rise.moving.push({ cell, obj: cell.obj, fromY, toY: endY, previousY: fromY });
    };

    // Going column by column puts the old cells and the upper wall rows of a column into `grid`
    // before a chaos id is drawn below them, so the draw can see what lies above.
    for (let col = 0; col < cols; col += 1) {
      for (let row = 0; row < rows; row += 1) {
        const cell = board.grid[row]?.[col];
        if (!cell) continue;
        // With a height of 2, rows 0 and 1 overflow and row 5 moves to row 3. Overflow cells also
        // get a target, so they rise with the rest until the end.
        if (row < height) rise.overflowCells.push(cell);
        else grid[row - height]![col] = cell;
        move(cell, slotY(row, col) + height);
      }
      for (let wallRow = 0; wallRow < height; wallRow += 1) {
        const targetRow = rows - height + wallRow;
        const id = attack.wallRows[wallRow]?.[col];
        const isChaos = id === deps.chaosRowId;
        const typeId = isChaos ? deps.chaosTypeId(grid, targetRow, col) : id;
        // New cells start below the board, as far from their slots as the wall is high: with 20
        // rows and a height of 2, they go from rows 20 and 21 to 18 and 19.
        const cell = deps.createCell(typeId, col, rows + wallRow, isChaos);
        // One refused cell cancels the whole wall. The board's own grid is untouched until both
        // loops are done, so only the new objects need removing.
        if (!cell) {
          for (const { obj } of rise.incomingCells) deps.removeSceneObject(obj);
          return null;
        }
        grid[targetRow]![col] = cell;
        rise.incomingCells.push(cell);
        if (isChaos) rise.incomingPlayableCells.push(cell);
        move(cell, slotY(targetRow, col));
      }
    }
    for (const cell of rise.overflowCells) deps.clearLavaHeat(cell);
    board.grid = grid;
    return rise;
  }

  function start(): boolean {
    if (queue.length === 0 || !deps.canStart()) return false;
    // The attack leaves the queue before it is planned, so one that doesn't fit isn't tried again.
    const rise = plan(queue.shift()!);
    if (!rise) return false;
    if (board.ghostObj) board.ghostObj.visible = false;
    deps.markBoardMotion();
    deps.setState(rise);
    return true;
  }

  function supportY({ swept = false } = {}): number {
    const { current } = board;
    const rise = deps.state();
    const eps = deps.collisionEps();
    const pieceY = deps.currentY();
    // The slot height of the bottom row is the least support there is, with or without a wall.
    let support = slotY(rows - 1, current?.col ?? 0);
    if (!rise || !current) return support;
    for (const { cell, obj, previousY } of rise.moving) {
      // Only cells that overlap the piece sideways and that it can't pass through may hold it up.
      if (Math.abs(obj.position.x - current.obj.position.x) >= 1 - eps || deps.cellPassesCurrent(cell))
        continue;
      // A fast rise must not pass through the piece between two frames.
      if ((swept ? previousY : obj.position.y) <= pieceY + eps)
        support = Math.max(support, obj.position.y + 1);
    }
    return support;
  }

  function liftPiece(): void {
    const { current } = board;
    if (!current) return;
    const floor = supportY({ swept: true });
    if (deps.currentY() >= floor) return;
    current.vy = floor;
    current.obj.position.y = floor;
    // The row must agree with the new height: with a half height of 10 and a floor of -3.5 this is
    // 13.001, so row 13. The 0.001 keeps a rounding error from giving 12.
    current.row = Math.floor(deps.halfHeight - floor - 0.5 + 0.001);
    current.lockTimer = 0;
    deps.applyPosTilt(current.obj);
  }

  // A piece still above the board with a blocking cell in the top row beneath it has no way in,
  // which ends the game even without overflow.
  const pieceIsTrapped = (): boolean =>
    Boolean(board.current) &&
    board.current!.row < 0 &&
    deps.currentTouchedCols().some((col) => {
      const cell = board.grid[0]?.[col];
      return Boolean(cell) && !deps.cellPassesCurrent(cell!);
    });

  function finish(rise: WallRiseState): void {
    for (const { obj, toY } of rise.moving) {
      obj.position.y = toY;
      deps.applyPosTilt(obj);
    }
    for (const { obj } of rise.overflowCells) deps.removeSceneObject(obj);
    const isOver = rise.overflowCells.length > 0 || pieceIsTrapped();
    // Must come before `start` below, which may store the next rise; clearing afterwards would
    // wipe it.
    deps.setState(null);
    deps.playLandSound();
    if (isOver) {
      queue.length = 0;
      deps.triggerGameOver();
      return;
    }
    deps.reconcileSupportedEffects(rise);
    // The next wall gets the first chance at the board, before a shrink or a mess.
    start();
    deps.startShrink();
    deps.startMess();
  }

  return Object.freeze({
    start,
    supportY,
    update(deltaSeconds: number) {
      const rise = deps.state();
      if (!rise) return false;
      // The cap makes a long last frame end exactly at progress 1, never beyond the targets.
      rise.elapsedMs = Math.min(rise.durationMs, rise.elapsedMs + deltaSeconds * 1000);
      const progress = rise.elapsedMs / rise.durationMs;
      const way = easeInOutCubic(progress);
      for (const entry of rise.moving) {
        const { obj, fromY, toY } = entry;
        // Saved before the move, since the swept test in `liftPiece` needs the height of the frame
        // before.
        entry.previousY = obj.position.y;
        obj.position.y = fromY + (toY - fromY) * way;
        deps.applyPosTilt(obj);
      }
      liftPiece();
      if (progress >= 1) finish(rise);
      return true;
    },
    // With `removeOverflow` off, the objects pushed off the top stay in the scene; with
    // `clearQueue` off, waiting walls and presentations survive.
    clear({ removeOverflow = true, clearQueue = true } = {}) {
      const rise = deps.state();
      if (rise && removeOverflow) for (const { obj } of rise.overflowCells) deps.removeSceneObject(obj);
      deps.setState(null);
      if (!clearQueue) return;
      queue.length = 0;
      deps.clearPresentations();
    },
  });
}
