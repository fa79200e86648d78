import type { BlockType, Grid, SceneObject } from '../../board/types';
import { type BoardFlipMotion, startBoardFlipMotion } from './motion';
import { type BoardFlipRelayoutDeps, createBoardFlipRelayout, type RelayoutProgress } from './relayout';
import { BOARD_FLIP_INTERVAL_MS, type FlipClock, flipClockOf } from './timing';

/** How long the board is seen turning. */
export const BOARD_FLIP_DURATION_MS = 300;

export interface BoardFlipRequest {
  /** Accept the request in any case and turn once more after the turns that already wait. */
  queue?: boolean;
}

/** Turns the whole board by half a revolution, on request or when a flip block's countdown runs out. */
export interface BoardFlipSession {
  readonly active: boolean;
  /** Whether this board turns, or is still to turn on request. */
  readonly pending: boolean;
  /** Once per frame; true while a turn takes the frame. */
  tick(deltaSeconds: number): boolean;
  /** False when the request was refused. */
  requestFlip(options?: BoardFlipRequest): boolean;
  /** Ends a turn: back to where it began, or on to its end once the turned board stands in the grid. */
  abort(): void;
  /** Forgets turns and requests: another board has come. */
  reset(): void;
}

export interface BoardFlipSessionDeps extends BoardFlipRelayoutDeps {
  /** The landing preview. */
  ghost?(): SceneObject | null;
  boardFlipType: BlockType;
  /** The back of the board and its lines. */
  boardVisual?(): SceneObject | null;
  /** False while the board moves or something on it is being resolved. */
  canFlip(): boolean;
  onBegin?(): void;
  /** What sits on the blocks and turns with them. */
  riders?(): readonly SceneObject[];
  /** Cuts the picture off at the board's edge while the board turns. */
  setTurnClip?(active: boolean): void;
  onCommitted?(): void;
}

interface Turn extends RelayoutProgress {
  elapsedMs: number;
  motion: BoardFlipMotion;
}

export function createBoardFlipSession(deps: BoardFlipSessionDeps): BoardFlipSession {
  const relayout = createBoardFlipRelayout(deps);
  let turn: Turn | null = null;
  let seenGrid: Grid | null = null;
  let requested = false;
  let queued = 0;

  /** There is never more than one flip block in play. */
  function findTile(): SceneObject | null {
    const { boardFlipType } = deps;
    const grid = deps.grid();
    for (let row = 0; row < grid.length; row++) {
      const cells = grid[row];
      for (let col = 0; col < cells.length; col++) {
        const cell = cells[col];
        if (cell?.type === boardFlipType) return cell.obj;
      }
    }
    const piece = deps.current();
    if (piece?.type === boardFlipType) return piece.obj;
    const peer = deps.peer?.();
    return peer?.type === boardFlipType ? peer.obj : null;
  }

  /** A piece inside a portal has no place of its own on the turned board: it is let out first. */
  const isPieceInCell = () =>
    [deps.current(), deps.peer?.()].some((piece) => piece && deps.grid()[piece.row]?.[piece.col]);

  const canTurn = () => deps.canFlip() && !isPieceInCell();

  function reset(): void {
    // The board that was turning may come back, as that of a game that makes way for a match.
    if (turn && !turn.committed) turn.motion.undo();
    turn = null;
    requested = false;
    queued = 0;
    deps.setTurnClip?.(false);
    seenGrid = deps.grid();
    const visual = deps.boardVisual?.();
    // Each turn leaves a whole revolution on the tile: a saved tile tells how its board stands.
    if (visual) visual.rotation.z = (findTile()?.rotation.z ?? 0) / 2;
  }

  function noticeNewBoard(): void {
    if (deps.grid() !== seenGrid) reset();
  }

  function setClock(clock: FlipClock, remainingMs: number): void {
    clock.boardFlipRemainingMs = remainingMs;
    clock.updateBoardFlipClock?.(remainingMs);
  }

  function begin(tile: SceneObject | null): void {
    deps.onBegin?.();
    const ghost = deps.ghost?.();
    if (ghost) ghost.visible = false;
    if (tile) {
      const clock = flipClockOf(tile);
      setClock(clock, clock.boardFlipIntervalMs ?? BOARD_FLIP_INTERVAL_MS);
    }
    const carriers = [...deps.grid().flat(), deps.current(), deps.peer?.()];
    const objects = carriers.flatMap((carrier) => (carrier?.obj ? [carrier.obj] : []));
    turn = {
      elapsedMs: 0,
      motion: startBoardFlipMotion([...objects, ...(deps.riders?.() ?? [])], deps.boardVisual?.()),
      committed: false,
      gravityApplied: false,
      fastFallScheduled: false,
    };
    deps.setTurnClip?.(true);
  }

  function takeQueued(): void {
    if (queued === 0) return;
    queued--;
    requested = true;
  }

  function advance(running: Turn, deltaMs: number): void {
    running.elapsedMs += Math.max(0, deltaMs);
    const progress = Math.min(1, running.elapsedMs / BOARD_FLIP_DURATION_MS);
    running.motion.turnTo(Math.PI * progress * progress * (3 - 2 * progress));
    if (progress < 1) return;
    relayout.run(running);
    turn = null;
    takeQueued();
    deps.setTurnClip?.(false);
    deps.onCommitted?.();
  }

  function abort(): void {
    const broken = turn;
    turn = null;
    deps.setTurnClip?.(false);
    if (!broken) return;
    if (!broken.committed) {
      queued = 0;
      broken.motion.undo();
      return;
    }
    takeQueued();
    try {
      deps.onCommitted?.();
    } finally {
      relayout.recover(broken);
    }
  }

  function countDown(tile: SceneObject, deltaMs: number): number {
    const clock = flipClockOf(tile);
    const left = clock.boardFlipRemainingMs ?? clock.boardFlipIntervalMs ?? BOARD_FLIP_INTERVAL_MS;
    const remaining = Math.max(0, left - Math.max(0, deltaMs));
    setClock(clock, remaining);
    return remaining;
  }

  return {
    get active() {
      return turn !== null;
    },
    get pending() {
      return (turn !== null || requested) && deps.grid() === seenGrid;
    },
    tick(deltaSeconds) {
      const deltaMs = deltaSeconds * 1000;
      noticeNewBoard();
      if (turn) {
        try {
          advance(turn, deltaMs);
        } catch (error) {
          try {
            abort();
          } catch (failure) {
            console.error('Board flip abort failed', failure);
          }
          throw error;
        }
        return true;
      }
      const tile = findTile();
      if (requested) {
        if (!canTurn()) return false;
        requested = false;
      } else if (!tile || countDown(tile, deltaMs) > 0 || !canTurn()) {
        return false;
      }
      begin(tile);
      return true;
    },
    requestFlip({ queue = false } = {}) {
      noticeNewBoard();
      if (!turn && !requested) requested = true;
      else if (queue) queued++;
      else return false;
      return true;
    },
    abort,
    reset,
  };
}
