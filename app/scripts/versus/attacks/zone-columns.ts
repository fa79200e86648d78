/*
 * Takes one column off the board or adds one at an edge, and slides everything to its new place
 * while play is paused. `expand` answers a direct call and `startShrink` works through a queue of
 * attacks; both plan the new grid and hand it to `begin`, which installs it at once and notes
 * where each object has to go. `update` then eases the objects and the grid's lines until `finish`
 * settles them, resumes play where that applies and lets other attacks start. The change under way
 * is kept behind `deps.state` and `deps.setState`, with null for none.
 */
import type { BoardCell, GameBoard, Grid, SceneObject } from '../../game/board/types';
import type { ObstacleRain } from '../../game/piece/obstacle-rain-types';
import type { RandomSource } from '../../rules/seeded-random';
import type { QueuedLevelAttack } from './attack-session-state';
import {
  planVersusZoneColumnChange,
  type ZoneColumnPlan,
  type ZoneDirection,
  type ZoneSide,
  zoneColumnOffset,
} from './zone-column-plan';
import type { ZoneFrameView } from './zone-frame-view';

interface SlidingObject {
  obj: SceneObject;
  fromX: number;
  toX: number;
}

/** An edge on its way in or out. The grid already has its new width. */
export interface ZoneChangeState {
  /** Left out when the board shrinks. */
  kind?: 'expand';
  /**
   * The attack and the two removed fields are set together, when a queued attack caused the
   * change.
   */
  attack?: QueuedLevelAttack;
  removedCol?: number;
  removedCells?: BoardCell[];
  side: ZoneSide;
  moving: SlidingObject[];
  /** How much wider the grid's lines look at first. */
  gridStartScaleX: number;
  elapsedMs: number;
  durationMs: number;
  /**
   * Whether the game was running before the change paused it; otherwise the end doesn't resume it.
   */
  resumeRunning: boolean;
}

export interface ZoneColumnDeps {
  random: RandomSource;
  queue: QueuedLevelAttack[];
  rows: number;
  minCols: number;
  maxCols: number;
  /** The width that the level was made for. */
  levelCols(): number;
  durationMs: number;
  generation(): number;
  board: Pick<GameBoard, 'grid' | 'current' | 'ghostObj'>;
  cols(): number;
  state(): ZoneChangeState | null;
  setState(state: ZoneChangeState | null): void;
  isVersus(): boolean;
  /** Survival and the boss encounter. */
  isSurvival(): boolean;
  isRunning(): boolean;
  /** Whether nothing else changes the board. */
  canChangeBoard(): boolean;
  pauseAndResetInput(): void;
  replaceBoard(grid: Grid, cols: number): void;
  cellX(row: number, col: number): number;
  shiftLastPlacedCol(offset: number): void;
  /** For all that rains onto the board. */
  shiftRain: ObstacleRain['shiftColumns'];
  buildGridVisuals(): void;
  /** The grid's lines. */
  gridVisuals(): SceneObject;
  resize(): void;
  markGravityMotion(): void;
  playSound(): void;
  clearLavaHeat(cell: BoardCell): void;
  killBlock(obj: SceneObject): void;
  applyPosTilt(obj: SceneObject): void;
  frame: ZoneFrameView;
  /** A match without a result yet. */
  activeVersusMatch(): boolean;
  /** True when the level ends instead of going on. */
  completeMissions(reason: string): boolean;
  resume(): void;
  /** Whatever else waits for the board. */
  startNextAttacks(): void;
}

/** Takes a column from the board, or gives it one, while the game holds its breath. */
export interface ZoneColumnEffect {
  /** Never the side on which the piece falls. */
  chooseShrinkSide(randomValue: number): ZoneSide;
  canShrink(): boolean;
  expandMaxCols(): number;
  expand(randomValue?: number): boolean;
  /** True when a waiting attack began. */
  startShrink(): boolean;
  /** False while nothing changes. */
  update(deltaSeconds: number): boolean;
  clear(options?: { clearQueue?: boolean }): void;
}

export function createVersusZoneColumnEffect(deps: ZoneColumnDeps): Readonly<ZoneColumnEffect> {
  // The limits are read once here, while `levelCols` is asked on each call and may change with the
  // level.
  const { queue, board, minCols, maxCols } = deps;

  // In versus a level can lower the limit: with a maximum of 12 and a level width of 10 this gives
  // 10, elsewhere 12. A level width of 0 counts as no limit of its own.
  const expandMaxCols = (): number =>
    deps.isVersus() ? Math.min(maxCols, deps.levelCols() || maxCols) : maxCols;

  function chooseShrinkSide(randomValue: number): ZoneSide {
    // Undefined without a piece, which matches neither edge, so the random value decides.
    const col = board.current?.col;
    if (col === 0) return 'right';
    if (col === deps.cols() - 1) return 'left';
    return randomValue < 0.5 ? 'left' : 'right';
  }

  /** The piece keeps its place over the board, one column further when the left edge moves. */
  function carryPiece(offset: number, cols: number): void {
    const { current } = board;
    if (!current) return;
    // When the left edge moves in, column 3 becomes 2. The clamp keeps the piece on the board if
    // the shift would carry it past an edge.
    current.col = Math.min(cols - 1, Math.max(0, current.col + offset));
    // The piece gets its full lock time again, and a drop begun before the change doesn't carry on
    // after it.
    current.lockTimer = 0;
    current.fastDrop = false;
    current.forceDrop = false;
  }

  function begin(
    direction: ZoneDirection,
    side: ZoneSide,
    plan: ZoneColumnPlan,
    attack?: QueuedLevelAttack,
  ): void {
    // Must be read before the pause below, which would otherwise hide that the game was running.
    const resumeRunning = deps.isRunning();
    // Uses the old width, so it has to come before `replaceBoard`: going from 10 to 9 columns
    // gives about 1.11, from 9 to 10 gives 0.9.
    const gridStartScaleX = deps.cols() / plan.nextCols;
    const offset = zoneColumnOffset(side, direction);
    deps.pauseAndResetInput();
    if (board.ghostObj) board.ghostObj.visible = false;
    deps.frame.begin(direction);
    deps.replaceBoard(plan.nextGrid, plan.nextCols);

    const moving: SlidingObject[] = [];
    // Called once the board is replaced, so the start is where the object still is and the end is
    // its slot in the new grid.
    const slide = (obj: SceneObject, row: number, col: number) =>
      moving.push({ obj, fromX: obj.position.x, toX: deps.cellX(row, col) });
    plan.nextGrid.forEach((cells, row) => {
      cells.forEach((cell, col) => {
        if (cell?.obj) slide(cell.obj, row, col);
      });
    });
    // The piece needs its new column before it is added to the sliding objects, as its target is
    // worked out from it.
    carryPiece(offset, plan.nextCols);
    if (board.current?.obj) slide(board.current.obj, board.current.row, board.current.col);
    deps.shiftLastPlacedCol(offset);
    // Gets `slide` as well, so that falling objects can join the same list and move with the
    // board.
    deps.shiftRain(offset, slide);

    deps.buildGridVisuals();
    // Set after the lines are rebuilt, so the new ones start at the old width and ease to 1.
    deps.gridVisuals().scale.x = gridStartScaleX;
    deps.resize();
    deps.markGravityMotion();
    deps.playSound();
    deps.setState({
      ...(direction === 'expand' && { kind: direction }),
      side,
      moving,
      gridStartScaleX,
      elapsedMs: 0,
      durationMs: deps.durationMs,
      resumeRunning,
      ...(attack && { attack, removedCol: plan.removedCol!, removedCells: plan.removedCells }),
    });
  }

  const planFor = (side: ZoneSide, direction: ZoneDirection): ZoneColumnPlan =>
    planVersusZoneColumnChange(board.grid, deps.rows, deps.cols(), side, direction);

  // Jumps straight to the end state. `finish` uses it after the last frame and `clear` to cut a
  // change short.
  function settle({ moving }: ZoneChangeState): void {
    for (const { obj, toX } of moving) {
      // An object that has left its parent during the slide is no longer on show and is left
      // alone.
      if (!obj.parent) continue;
      obj.position.x = toX;
      deps.applyPosTilt(obj);
    }
    deps.gridVisuals().scale.x = 1;
    deps.frame.clear();
    deps.setState(null);
  }

  function finish(change: ZoneChangeState): void {
    settle(change);
    // Play resumes only if it was running before and there is still something to play: survival or
    // an undecided match.
    const goesOn = change.resumeRunning && (deps.isSurvival() || deps.activeVersusMatch());
    const reason = change.kind === 'expand' ? 'expand-zone' : 'versus-shrink-zone';
    // The missions are checked only when play would go on, and their ending the level takes the
    // place of resuming.
    if (goesOn && !deps.completeMissions(reason)) deps.resume();
    // Runs whether or not play resumes, and after `settle` has set the state to null.
    deps.startNextAttacks();
  }

  return Object.freeze({
    chooseShrinkSide,
    canShrink: () => deps.cols() > minCols && deps.canChangeBoard(),
    expandMaxCols,
    // The default draws from the random source even when the call is then refused.
    expand(randomValue = deps.random()) {
      if (!deps.isVersus() && !deps.isSurvival()) return false;
      if (deps.cols() >= expandMaxCols() || !deps.canChangeBoard()) return false;
      const side: ZoneSide = randomValue < 0.5 ? 'left' : 'right';
      begin('expand', side, planFor(side, 'expand'));
      return true;
    },
    startShrink() {
      while (queue.length > 0) {
        const attack = queue[0]!;
        // Attacks meant for another level, or that meet a board already at its minimum, are
        // dropped and the next one is looked at.
        if (attack.levelGeneration !== deps.generation() || deps.cols() <= minCols) {
          queue.shift();
          continue;
        }
        // The attack stays at the head of the queue and can be tried again later.
        if (!deps.canChangeBoard()) return false;
        queue.shift();
        const side = chooseShrinkSide(deps.random());
        const plan = planFor(side, 'shrink');
        // These cells are not in the planned grid, so nothing would slide or remove them after
        // this point.
        for (const cell of plan.removedCells) {
          deps.clearLavaHeat(cell);
          deps.killBlock(cell.obj);
        }
        begin('shrink', side, plan, attack);
        return true;
      }
      return false;
    },
    update(deltaSeconds: number) {
      const change = deps.state();
      if (!change) return false;
      change.elapsedMs = Math.min(change.durationMs, change.elapsedMs + deltaSeconds * 1000);
      const progress = change.elapsedMs / change.durationMs;
      if (progress >= 1) {
        finish(change);
        return true;
      }
      // Cubic ease-out: halfway through, 0.125 of the way is left, so an object going from 2 to 1
      // is already at 1.125.
      const left = (1 - progress) ** 3;
      for (const { obj, fromX, toX } of change.moving) {
        if (!obj.parent) continue;
        obj.position.x = toX + (fromX - toX) * left;
        deps.applyPosTilt(obj);
      }
      deps.gridVisuals().scale.x = 1 + (change.gridStartScaleX - 1) * left;
      return true;
    },
    // A change under way is completed at once, but play isn't resumed and no further attack is
    // started.
    clear({ clearQueue = true } = {}) {
      const change = deps.state();
      if (change) settle(change);
      if (clearQueue) queue.length = 0;
    },
  });
}
