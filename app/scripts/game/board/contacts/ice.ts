/*
 * Makes things slide on ice: cells that gravity has set down, and the piece that the player
 * steers. Both sessions choose their side through the same function, but a cell changes its grid
 * slot at once, while the piece receives a slide record that its fall plays out. A sliding cell is
 * marked as landed again and handed back to gravity, so a long slide takes several calls. An
 * active ice boot prevents the slide in both cases, yet the frost still appears.
 */
import { ICE_TYPE } from '../../../rules/block-table';
import type { FallingPiece } from '../../piece/types';
import type { BoardCell, GravityBlocker, Grid, SceneObject, ScenePoint } from '../types';
import { type BoardContactDeps, contactsMayResolve } from './gate';
import type { BoardLandingContactSession } from './landing';

const BOARD_SLIDE_SOUND_SECONDS = 0.42;
/**
 * Slightly longer than the piece's slide of 0.14 seconds.
 */
const PIECE_SLIDE_SOUND_SECONDS = 0.18;
const PIECE_SLIDE_SECONDS = 0.14;

/** On in the preferred direction, else to a random side that is free; 0 when there is none. */
function slideDirection(
  preferred: number,
  random: () => number,
  isFree: (dir: number) => boolean,
): -1 | 0 | 1 {
  // Zero means no preference. With `preferred` 0 and a draw of 0.3 the left is tried first, and
  // the right if the left is taken.
  const first = preferred || (random() < 0.5 ? -1 : 1);
  if (isFree(first)) return first < 0 ? -1 : 1;
  // With a preference there is no turning back: a blocked way ends the slide.
  if (preferred || !isFree(-first)) return 0;
  return first < 0 ? 1 : -1;
}

export interface BoardIceContactSession {
  /** Lets one cell that gravity brought down on ice slide a column aside. True when one slid. */
  resolveIfSettled(): boolean;
}

export function createBoardIceContactSession(
  deps: BoardContactDeps,
  markGravityLanding: BoardLandingContactSession['markGravityLanding'],
): BoardIceContactSession {
  // Ends the cell's landing. The scan passes over it until gravity marks it again, and the next
  // slide starts without an inherited direction.
  function clearLanding(cell: BoardCell): void {
    cell._landedByBoardGravity = undefined;
    cell._boardGravityLandingChecked = undefined;
    cell._boardIceDir = undefined;
  }

  function directionOnIce(
    cell: BoardCell,
    row: number,
    col: number,
    blockers: readonly GravityBlocker[],
  ): -1 | 0 | 1 {
    const cells = deps.gameBoard.grid[row];
    // A cell already sliding keeps its direction; the player's last direction counts for its first
    // step.
    return slideDirection(cell._boardIceDir || deps.lastDirection(), deps.random, (dir) => {
      const to = col + dir;
      const inside = to >= 0 && to < deps.boardDimensions.cols;
      // The falling piece is not in the grid, so the slots it covers have to be checked
      // separately.
      return inside && !cells[to] && !blockers.some((slot) => slot.row === row && slot.col === to);
    });
  }

  function slide(cell: BoardCell, row: number, col: number, dir: -1 | 1): void {
    const { gameBoard, boardLevelState } = deps;
    deps.beginIceFrostTrail(cell, cell.obj);
    cell._boardIceFrostActive = true;
    deps.playIceSlideSound(BOARD_SLIDE_SOUND_SECONDS);
    gameBoard.grid[row][col + dir] = cell;
    gameBoard.grid[row][col] = null;
    // Carries the direction over to the next call. A cell that slides from column 2 to 3 and rests
    // on ice again goes on to column 4, even if the player has since turned left.
    cell._boardIceDir = dir;
    // Marked again, so that it is looked at once more where it comes to rest.
    markGravityLanding(cell, row, col + dir);
    // While this is set, the settled skull check no longer lets a piece in play hold it back.
    boardLevelState.iceAsyncResolution = true;
    // A cascade already in progress is kept; otherwise one starts with nothing gained.
    boardLevelState.resolvingCombo ??= deps.newCascadeState(0);
    // The cell's new column may have nothing beneath it, so gravity runs at once, with the piece's
    // slots read afresh.
    deps.applyGravity({ blockers: deps.gravityBlockers() });
    if (deps.runMode.running && !gameBoard.current) deps.spawnBlock();
  }

  return {
    resolveIfSettled() {
      if (!contactsMayResolve(deps)) return false;
      const { grid } = deps.gameBoard;
      const protectedByBoot = deps.boardLevelState.iceBootActive;
      // Fetched at the first marked cell and reused for the rest of the scan. It cannot go stale,
      // because the scan ends as soon as a cell slides.
      let blockers: readonly GravityBlocker[] | null = null;
      // The bottom row has no row below it to hold ice, so the scan starts one higher. This also
      // keeps `grid[row + 1]` within the grid.
      for (let row = grid.length - 2; row >= 0; row--) {
        for (let col = 0; col < grid[row].length; col++) {
          const cell = grid[row][col];
          // A cell that lost its support to a pickup still waits for the piece that took it.
          if (!cell?._landedByBoardGravity || cell._pickupSupportLost) continue;
          // Ice that belongs to the level's own layout stays where it lands, even on other ice.
          const isAuthoredIce = cell._authoredLevelCell && cell.type === ICE_TYPE;
          const onIce = !isAuthoredIce && grid[row + 1][col]?.type === ICE_TYPE;
          if (onIce) {
            const center = deps.cellPos(row, col);
            deps.spawnIceFrostContact(center.x, center.y);
          }
          blockers ??= deps.gravityBlockers();
          const dir = onIce && !protectedByBoot ? directionOnIce(cell, row, col, blockers) : 0;
          // Not on ice, protected by the boot, or no way free: in each case the landing is
          // finished.
          if (dir === 0) {
            clearLanding(cell);
            continue;
          }
          slide(cell, row, col, dir);
          // The slide has changed the grid and run gravity, so the scan cannot go on from here.
          // Other marked cells wait for the next call.
          return true;
        }
      }
      return false;
    },
  };
}

/** A slide of the falling piece along ice; the piece's fall animates it. */
export interface PieceIceSlide {
  from: ScenePoint;
  to: ScenePoint;
  /**
   * The piece's own `col` is left unchanged when the slide starts.
   */
  toCol: number;
  elapsed: number;
  duration: number;
}

export interface FallingIceContactDeps {
  current(): FallingPiece | null;
  grid(): Grid;
  cols(): number;
  cellPos(row: number, col: number): ScenePoint;
  iceBootActive(): boolean;
  /** The player's last sideways direction: -1, 0 or 1. */
  lastDirection(): number;
  setLastDirection(dir: -1 | 1): void;
  random(): number;
  clearBufferedMove(): void;
  spawnIceFrostContact(x: number, y: number): void;
  beginIceFrostTrail(owner: PieceIceSlide, obj: SceneObject): void;
  playIceSlideSound(seconds: number): void;
}

export interface FallingIceContactSession {
  /** Asked while the piece rests on support. True when it starts to slide. */
  trySlide(): boolean;
}

export function createFallingIceContactSession(deps: FallingIceContactDeps): FallingIceContactSession {
  function showFrostOnce(piece: FallingPiece): void {
    // The piece is asked again and again while it rests, so the slot, such as `12:3`, is
    // remembered to show the frost once for it.
    const slot = `${piece.row}:${piece.col}`;
    if (piece._iceContactFxKey === slot) return;
    piece._iceContactFxKey = slot;
    const center = deps.cellPos(piece.row, piece.col);
    deps.spawnIceFrostContact(center.x, center.y);
  }

  function startSlide(piece: FallingPiece, dir: -1 | 1): void {
    // Copied as numbers, because the object's position changes while the slide is drawn.
    const { x, y, z } = piece.obj.position;
    const slide: PieceIceSlide = {
      from: { x, y, z },
      to: deps.cellPos(piece.row, piece.col + dir),
      toCol: piece.col + dir,
      elapsed: 0,
      duration: PIECE_SLIDE_SECONDS,
    };
    piece.lockTimer = 0;
    piece.fastDrop = false;
    piece.iceDir = dir;
    piece.iceStopped = false;
    piece.iceControlLocked = true;
    piece.iceSlide = slide;
    // The next choice of side looks at the last direction first, so this keeps the piece going the
    // same way.
    deps.setLastDirection(dir);
    deps.beginIceFrostTrail(slide, piece.obj);
    deps.playIceSlideSound(PIECE_SLIDE_SOUND_SECONDS);
    deps.clearBufferedMove();
  }

  return {
    trySlide() {
      const piece = deps.current();
      const grid = deps.grid();
      if (!piece || piece.iceStopped || grid[piece.row + 1]?.[piece.col]?.type !== ICE_TYPE) return false;
      showFrostOnce(piece);
      if (deps.iceBootActive()) return false;

      // Unlike a sliding cell, the piece follows the player's last direction before its own.
      const dir = slideDirection(deps.lastDirection() || piece.iceDir || 0, deps.random, (side) => {
        const to = piece.col + side;
        return to >= 0 && to < deps.cols() && !grid[piece.row]?.[to];
      });
      if (dir !== 0) {
        startSlide(piece, dir);
        return true;
      }
      // Must be read before `iceDir` is cleared below. A piece that has slid and is now blocked is
      // not tried again, whereas one that has not yet slid may still start once a side is free.
      if (piece.iceDir) piece.iceStopped = true;
      piece.landImmediatelyOnBlock = true;
      piece.iceDir = 0;
      return false;
    },
  };
}
