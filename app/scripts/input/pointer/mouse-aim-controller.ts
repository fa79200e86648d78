/*
 * Turns the predicted way of the falling piece into a guide on the stage, and maps pointer
 * positions to columns. Each unpaused update tries the route into a rival's board first and falls
 * back to the player's own. The own route is converted from board coordinates to stage pixels
 * here, while the rival's arrives converted. The view turns the guide on once it has drawn; update
 * turns it off when nothing was drawn. Piece, grid and hovered column are read through deps at the
 * moment of use, so no game state is kept here.
 */
import type { BlockType, Grid, ScenePoint } from '../../game/board/types';
import type { FallingPiece } from '../../game/piece/types';
import type { StagePoint } from '../../game/render/stage-projection';
import { slotX } from '../../rules/slot-center';
import type { EdgeRect } from '../../runtime/logical-viewport';
import { MOUSE_AIM_GUIDE_ID } from './mouse-aim-markup';
import { roundedMouseAimPath } from './mouse-aim-path';
import { type MouseAimRoute, predictMouseAimRoute } from './mouse-aim-route';
import { createMouseAimGuideView } from './mouse-aim-view';
import { POINTER_AIMS_CLASS } from './mouse-gameplay';

/** A way in stage pixels, and how wide a column is there. */
export interface AimRouteOnStage {
  points: readonly StagePoint[];
  colWidth: number;
}

/** The way of a piece into a rival's board: up to the own board's edge, and on from there. */
export interface OpponentAimRoute {
  /**
   * Null leaves only the rival's part to draw, and the player's layer is then hidden.
   */
  player: AimRouteOnStage | null;
  opponent: AimRouteOnStage;
}

export interface MouseAimControllerDeps {
  document: Document;
  rows: number;
  cols(): number;
  halfWidth(): number;
  halfHeight: number;
  portalType: BlockType;
  anvilType: BlockType;
  bufferedMoveDurationMs: number;
  clickMoveIntervalMs: number;
  getCamera(): unknown;
  getCurrent(): FallingPiece | null;
  getGrid(): Grid;

  currentY(): number;
  cellBlocksCurrentAt(row: number, col: number): boolean;
  canMoveCurrentToAtY(col: number, y: number): boolean;
  blockRowsAtY(y: number): readonly number[];
  cellPos(row: number, col: number): ScenePoint;
  stagePointFromWorld(x: number, y: number): StagePoint;
  clientToBodyPoint(x: number, y: number): StagePoint;
  rectToBodyRect(rect: EdgeRect): EdgeRect;

  isPushEffectEnabled(): boolean;
  /** Whether a key or a controller holds the drop. */
  downHeld(): boolean;
  fastDropPointerId(): number | null;
  hoverCol(): number;
  currentFallCellsPerSecond(): number;
  normalFallCellsPerSecond(): number;

  isRunning(): boolean;
  isPaused(): boolean;
  isDemo(): boolean;
  isAdminBot(): boolean;
  earthquakeActive(): boolean;
  bombEarthquakeActive(): boolean;
  /** Null unless the player's piece is on its way to a rival. */
  predictOpponentRoute(now: number): OpponentAimRoute | null;

  mountView(document: Document): unknown;
  releaseView(document: Document): void;
}

/** Shows where the piece would go if the player pressed now. */
export interface MouseAimController {
  mount(): void;
  release(): void;
  /** Once per frame, also while the game is paused; `now` in ms. */
  update(now: number): void;
  /** The column nearest to a pointer of the window, −1 while there is no board. */
  colFromClientX(clientX: number): number;
  predictRoute(targetCol: number): MouseAimRoute | null;
  setVisible(visible: boolean): void;
}

/**
 * Lower limit for the column width handed to the view, in stage pixels, so that the guide stays
 * readable on a small stage.
 */
const NARROWEST_COL = 24;
/** Heights at which an opening is looked for, in cells. */
const OPENING_STEP = 0.06;
/** Points that lie closer on the stage are one. */
const SAME_POINT_PX = 0.5;

export function createMouseAimController(deps: MouseAimControllerDeps): MouseAimController {
  const { document } = deps;
  const colX = (col: number): number => slotX(col, deps.cols());

  function setVisible(visible: boolean): void {
    document.getElementById(MOUSE_AIM_GUIDE_ID)?.classList.toggle('active', visible);
  }

  const view = createMouseAimGuideView({
    document,
    roundedPath: roundedMouseAimPath,
    stagePointFromWorld: deps.stagePointFromWorld,
    halfWidth: deps.halfWidth,
    setVisible,
  });

  // Turns a height into the nearest row, then walks down until the cell below blocks or the floor
  // is reached. With halfHeight 7 and fromY 3.2 the start is round(3.3), row 3. The clamp keeps a
  // piece above the board at row 0.
  function landingRow(col: number, fromY: number): number {
    const last = deps.rows - 1;
    let row = Math.min(last, Math.max(0, Math.round(deps.halfHeight - fromY - 0.5)));
    while (row < last && !deps.cellBlocksCurrentAt(row + 1, col)) row++;
    return row;
  }

  // Looks for a height between fromY and the lower toY at which the piece fits into the column.
  // Row centres come first, because a gap one cell high may fit only there and steps of 0.06 could
  // pass over it.
  function findOpenY(col: number, fromY: number, toY: number): number | null {
    for (let row = 0; row < deps.rows; row++) {
      const { y } = deps.cellPos(row, col);
      if (y <= fromY && y >= toY && deps.canMoveCurrentToAtY(col, y)) return y;
    }
    for (let y = fromY; y > toY; y -= OPENING_STEP) {
      if (deps.canMoveCurrentToAtY(col, y)) return y;
    }
    // The loop stops short of toY, so the end is tested here. For a resting piece fromY equals toY
    // and the loop doesn't run at all.
    return deps.canMoveCurrentToAtY(col, toY) ? toY : null;
  }

  function touchesPortal(col: number, y: number): boolean {
    // A negative portalType switches the check off, and a piece that is itself a portal doesn't
    // count as touching one.
    if (deps.portalType < 0 || deps.getCurrent()?.type === deps.portalType) return false;
    const grid = deps.getGrid();
    return deps.blockRowsAtY(y).some((row) => grid[row]?.[col]?.type === deps.portalType);
  }

  function fallSpeed(piece: FallingPiece): number {
    // A drop held by the pointer doesn't count as driven, so the guide then reckons with the
    // normal speed.
    const isDriven = piece.forceDrop || (deps.downHeld() && deps.fastDropPointerId() === null);
    return isDriven ? deps.currentFallCellsPerSecond() : deps.normalFallCellsPerSecond();
  }

  function predictRoute(targetCol: number): MouseAimRoute | null {
    const current = deps.getCurrent();
    if (!current) return null;
    return predictMouseAimRoute({
      current,
      targetCol,
      cols: deps.cols(),
      startingY: deps.currentY(),
      fallSpeed: fallSpeed(current),
      pushEffectEnabled: deps.isPushEffectEnabled(),
      canMoveAtY: deps.canMoveCurrentToAtY,
      touchesPortal,
      landingRow,
      cellPos: deps.cellPos,
      findOpenY,
      bufferedMoveDurationMs: deps.bufferedMoveDurationMs,
      clickMoveIntervalMs: deps.clickMoveIntervalMs,
      anvilType: deps.anvilType,
    });
  }

  // Decides whether the own route may be drawn. predictRoute doesn't ask this, so a caller can get
  // a route while the guide stays hidden.
  function canAim(): boolean {
    if (!deps.isRunning() || deps.isDemo() || deps.isAdminBot()) return false;
    if (deps.earthquakeActive() || deps.bombEarthquakeActive()) return false;
    const piece = deps.getCurrent();
    if (!piece || piece.portalAnim || piece.iceSlide) return false;
    const col = deps.hoverCol();
    return (
      col >= 0 &&
      col < deps.cols() &&
      document.body.classList.contains(POINTER_AIMS_CLASS) &&
      Boolean(deps.getCamera() && document.getElementById('game-canvas') && document.getElementById('stage'))
    );
  }

  function routeOnStage({ finalCol, points }: MouseAimRoute): AimRouteOnStage {
    const x = colX(finalCol);
    const left = deps.stagePointFromWorld(x - 0.5, 0);
    const right = deps.stagePointFromWorld(x + 0.5, 0);
    const colWidth = Math.max(NARROWEST_COL, Math.abs(right.x - left.x));
    // Only the starting point has an x of its own, since the piece may still be between columns;
    // the others sit on their column's centre.
    const onStage = points.map((point) => deps.stagePointFromWorld(point.x ?? colX(point.col), point.y));
    // The way begins under the piece's face, not on it.
    onStage[0] = { x: onStage[0].x, y: onStage[0].y + Math.min(18, 0.22 * colWidth) };
    // Drops a point that lies within half a pixel of the one before it in the full list. A route
    // that shrinks to a single point is refused by the view, which needs two.
    const distinct = onStage.filter((point, index) => {
      const before = onStage[index - 1];
      return !before || Math.hypot(point.x - before.x, point.y - before.y) > SAME_POINT_PX;
    });
    return { points: distinct, colWidth };
  }

  function drawOwnRoute(now: number): boolean {
    // Comes before the checks, so the rival's layer is hidden even when no own route follows.
    view.useLocalRoute();
    const route = view.hasLocalRoute() && canAim() ? predictRoute(deps.hoverCol()) : null;
    if (!route) return false;
    const { points, colWidth } = routeOnStage(route);
    return view.renderRoute(points, colWidth, now);
  }

  function drawOpponentRoute(now: number): boolean {
    const route = deps.predictOpponentRoute(now);
    // Leaves before any layer is touched, so that update can go on to the own route.
    if (!route) return false;
    const { player, opponent } = route;
    view.useOpponentRoute(Boolean(player));
    // Both parts are drawn before the results are combined; a failed player's part doesn't keep
    // the rival's from being drawn.
    const isPlayerDrawn = !player || view.renderRoute(player.points, player.colWidth, now);
    const isOpponentDrawn = view.renderRoute(opponent.points, opponent.colWidth, now, { opponent: true });
    return isPlayerDrawn && isOpponentDrawn;
  }

  return {
    mount: () => void deps.mountView(document),
    release() {
      // The guide is looked up by its id, so it has to be switched off before releaseView gets the
      // document.
      setVisible(false);
      view.release();
      deps.releaseView(document);
    },
    update(now) {
      const isDrawn = !deps.isPaused() && (drawOpponentRoute(now) || drawOwnRoute(now));
      if (!isDrawn) setVisible(false);
    },
    colFromClientX(clientX) {
      const stage = document.getElementById('stage');
      if (!deps.getCamera() || !stage) return -1;
      // Pointer and stage edge are both brought into body coordinates before they are subtracted;
      // otherwise the difference would mix two scales.
      const stageX =
        deps.clientToBodyPoint(clientX, 0).x - deps.rectToBodyRect(stage.getBoundingClientRect()).left;
      let nearest = -1;
      let shortest = Infinity;
      for (let col = 0; col < deps.cols(); col++) {
        const distance = Math.abs(deps.stagePointFromWorld(colX(col), 0).x - stageX);
        // On a tie the lower column stays. With centres at 25 and 75, a pointer at 50 gives column
        // 0. Positions beside the board fall to the outermost column, because only the distance
        // counts.
        if (distance >= shortest) continue;
        nearest = col;
        shortest = distance;
      }
      return nearest;
    },
    predictRoute,
    setVisible,
  };
}
