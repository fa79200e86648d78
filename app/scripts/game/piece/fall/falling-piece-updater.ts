/*
 * Moves the current piece by one frame and decides when it lands. A frame takes one main path:
 * resting on a partner, an ice slide, a portal animation, riding a rising wall, standing on a
 * support, or falling freely. The height piece.vy is the working value; the object's position
 * follows it, and piece.row goes up as vy goes down. Helpers that answer false have already drawn,
 * landed or handed over the piece, so the common drawing at the end is skipped. State between
 * frames lives on the piece, and service calls can replace the current piece.
 */
import { PORTAL_ROT_SPEED, portalPulseScale } from '../../../rules/block-catalog';
import { ANVIL_TYPE, ICE_TYPE, PORTAL_TYPE } from '../../../rules/block-table';
import {
  BOARD_HORIZONTAL_LERP,
  BOARD_ROWS,
  CURRENT_LANDING_GRACE_SECONDS,
} from '../../../rules/board-tuning';
import { easeInOutCubic } from '../../../rules/numbers';
import { slotX, slotY } from '../../../rules/slot-center';
import { isPortalEntrance } from '../../blocks/portal/travel';
import type { PieceIceSlide } from '../../board/contacts/ice';
import type { GridPosition } from '../../board/types';
import type { FallingPiece } from '../types';
import { createAnvilContact } from './falling-anvil';
import type { FallingPieceServices } from './falling-piece-services';
import { currentLandingGraceElapsed } from './landing-grace';
import { rowAtY } from './row-at-y';

/** A new piece grows to its full size in this time. */
const SPAWN_GROWTH_SECONDS = 0.18;
export const SPAWN_SCALE = 0.18;
/** Just behind the plane of the board. */
const GHOST_DEPTH = -0.02;
/**
 * The exponential approach in alignX never quite reaches its target, so the rest of the way is
 * jumped once it is shorter than this.
 */
const SLIDE_SNAP_DISTANCE = 0.018;

export interface FallingPieceUpdater {
  /** One frame of the falling piece, from the last to its landing. */
  updateFall(delta: number): void;
}

export function createFallingPieceUpdater(services: FallingPieceServices): FallingPieceUpdater {
  // One contact handler serves every anvil, because the state of a blow is kept on the piece and
  // not in the handler.
  const contactOfAnvil = createAnvilContact(services, { followColumn, hold });

  /** An explosion and its shake stop the piece, and so does a rival's piece that is coming to rest. */
  const isFrozen = (): boolean =>
    services.invasionPiece()?.phase === 'settling' || services.earthquakeActive();

  // Without a push slide the piece jumps to its column at once. With one it covers a share of the
  // remaining distance that depends on delta, so two half frames bring it as far as one whole
  // frame.
  function alignX(piece: FallingPiece, delta: number): void {
    const { position } = piece.obj;
    const target = slotX(piece.col, services.cols());
    if (piece.pushSlideX) {
      position.x += (target - position.x) * (1 - Math.exp(-BOARD_HORIZONTAL_LERP * delta));
      if (Math.abs(target - position.x) >= SLIDE_SNAP_DISTANCE) return;
      piece.pushSlideX = null;
    }
    position.x = target;
  }

  // Leaves position.y alone, whereas hold writes piece.vy into it.
  function followColumn(piece: FallingPiece, delta: number): void {
    alignX(piece, delta);
    services.applyPosTilt(piece.obj);
  }

  function hold(piece: FallingPiece, delta: number): void {
    piece.obj.position.y = piece.vy;
    alignX(piece, delta);
    services._updateCurrentPushBlockedTilt();
    services.applyPosTilt(piece.obj);
  }

  // Snaps to the centre of the slot first, which also cuts short an unfinished push slide. After
  // land() the current piece may be another one, so callers return without touching this one.
  function landInSlot(piece: FallingPiece): void {
    piece.vy = slotY(piece.row);
    piece.obj.position.x = slotX(piece.col, services.cols());
    piece.obj.position.y = piece.vy;
    services.land();
  }

  // Keeping the timer at zero means that time spent on the partner never counts towards landing.
  function restOnPartner(piece: FallingPiece): void {
    piece.fastDrop = false;
    piece.forceDrop = false;
    piece.lockTimer = 0;
    piece.obj.position.y = piece.vy;
    services._updateCurrentPushBlockedTilt();
    services.applyPosTilt(piece.obj);
  }

  const isBlockedBelow = (piece: FallingPiece): boolean =>
    piece.row + 1 >= BOARD_ROWS || services.cellBlocksCurrentAt(piece.row + 1, piece.col);

  /**
   * Between two rows the bull pushes only the nearer block aside. While the lower one is still sliding out, the piece
   * doesn't go back up onto it, nor into the one above. Over a lower one that stays it does, at once.
   */
  function isWedged({ row, col, vy, pushSlideX }: FallingPiece): boolean {
    // Heights grow upwards, so a piece at or above the centre of its row can't be wedged below it.
    if (vy >= slotY(row)) return false;
    const grid = services.grid();
    return pushSlideX
      ? !grid[row + 1]?.[col] || Boolean(grid[row]?.[col])
      : services.cellBlocksCurrentAt(row, col);
  }

  // The sideways path is eased while the height stays at that of the start. The column changes
  // only when progress reaches 1, so until then the drawn x and piece.col disagree.
  function slideOnIce(piece: FallingPiece, slide: PieceIceSlide, delta: number): void {
    slide.elapsed += delta;
    const progress = Math.min(1, slide.elapsed / slide.duration);
    const { position } = piece.obj;
    position.x = slide.from.x + (slide.to.x - slide.from.x) * easeInOutCubic(progress);
    position.y = slide.from.y;
    services.applyPosTilt(piece.obj);
    services._emitIceFrostTrail(slide, piece.obj);
    if (progress < 1) return;

    services._finishIceFrostTrail(slide);
    piece.col = slide.toCol;
    piece.vy = slotY(piece.row);
    piece.iceSlide = null;
    piece.landImmediatelyOnBlock = true;
    const ghost = services.ghostObj();
    if (ghost) ghost.visible = false;
    // Above more ice the piece isn't landed here, which lets the next frame try another slide. On
    // any other block or the floor it lands in this same frame.
    const onIce = services.grid()[piece.row + 1]?.[piece.col]?.type === ICE_TYPE;
    if (!onIce && isBlockedBelow(piece)) landInSlot(piece);
  }

  // Taking the higher of the two heights lets the piece fall towards the wall but be lifted by it.
  // The row is worked out anew from the height because it can go down as well as up, and the
  // cleared timer prevents a landing during the rise.
  function rideRisingWall(piece: FallingPiece, speed: number, delta: number): void {
    const fromY = services.currentY();
    piece.vy = Math.max(fromY - speed * delta, services._versusWallCurrentSupportY());
    piece.row = rowAtY(piece.vy);
    piece.lockTimer = 0;
    piece.landImmediatelyOnBlock = false;
    services._tryBufferedMoveThroughFall(fromY, piece.vy);
  }

  function collectItem(row: number, col: number): void {
    // What a board turn is bringing down isn't there yet.
    if (!services.grid()[row]?.[col]?._boardFlipFall) services._collectBoardItemAt(row, col);
  }

  // A portal piece doesn't travel through portals, and a running animation must not be started
  // twice.
  function enterPortal(piece: FallingPiece, speed: number): void {
    if (piece.type === PORTAL_TYPE || piece.portalAnim) return;
    if (!isPortalEntrance(services.grid()[piece.row]?.[piece.col])) return;
    services._startPortalApproach(piece.row, piece.col, {
      fromY: services.currentY(),
      cellsPerSecond: speed,
    });
  }

  /** Answers whether the frame goes on with the piece. */
  function enterRow(piece: FallingPiece, from: GridPosition, speed: number, delta: number): boolean {
    // A fast piece passes several rows in one frame; one that slipped aside on its way knows its row.
    const slippedAside = piece.row > from.row;
    if (!slippedAside) {
      // From row 3, with a visual row of 5 and a ghost row of 13, this gives min(13, max(4, 5)) =
      // 5. The piece advances at least one row, but not past its landing row.
      piece.row = Math.min(services.calcGhostRow(), Math.max(from.row + 1, services.visualCurrentRow()));
    }
    if (piece.type === ANVIL_TYPE) services.addCurrentAnvilFallStrength(from.row, piece.row);
    piece.landImmediatelyOnBlock = false;
    if (services._maybeShowSpecialIntroForCurrent()) {
      piece.obj.position.y = piece.vy;
      followColumn(piece, delta);
      return false;
    }
    // Falling straight from row 3 to 6 collects rows 4 and 5 in the old column. Row 6 waits until
    // after the buffered move, which may change the column.
    const lastPassedRow = slippedAside ? piece.row : piece.row - 1;
    for (let row = from.row + 1; row <= lastPassedRow; row++) collectItem(row, from.col);
    services._tryBufferedMove();
    collectItem(piece.row, piece.col);
    enterPortal(piece, speed);
    return true;
  }

  /** Answers whether the frame goes on with the piece. */
  function fallFreely(piece: FallingPiece, speed: number, delta: number): boolean {
    if (piece.iceControlLocked) {
      piece.iceControlLocked = false;
      piece.iceStopped = false;
    }
    piece.lockTimer = 0;
    // Copied because the calls below can change the row and column of the piece.
    const from: GridPosition = { row: piece.row, col: piece.col };
    const fromY = piece.vy;
    // The ghost row limits the step, so a long frame or a hard drop can't carry the piece past its
    // landing slot.
    piece.vy = Math.max(fromY - speed * delta, slotY(services.calcGhostRow()));
    if (services._resolveCoopVerticalContact(fromY) || services.current() !== piece) return false;
    services._tryBufferedMoveThroughFall(fromY, piece.vy);
    if (services._tryStartCurrentPortalApproach(fromY)) return false;
    // While the centre of the next row isn't reached, the row stays: 0.4 below row 4 is still row
    // 4.
    return piece.vy > slotY(from.row + 1) || enterRow(piece, from, speed, delta);
  }

  /** Answers whether the frame goes on with the piece. */
  function restOnSupport(piece: FallingPiece, delta: number): boolean {
    // Above the board there is no slot to place an anvil in; the landing knows what that means.
    if (piece.type === ANVIL_TYPE && piece.row >= 0) {
      contactOfAnvil(piece, delta);
      return false;
    }
    piece.fastDrop = false;
    // Something can block the piece without carrying it. The piece then hangs there with its timer
    // at zero and doesn't land.
    if (!services.cellSupportsCurrentAt(piece.row + 1, piece.col)) {
      piece.lockTimer = 0;
      piece.landImmediatelyOnBlock = false;
      hold(piece, delta);
      return false;
    }
    if (!isWedged(piece)) piece.vy = slotY(piece.row);
    // Tried before the grace period is counted, so that a slide takes precedence over landing.
    if (services.tryStartIceSlide()) return false;
    if (!currentLandingGraceElapsed(piece, delta, CURRENT_LANDING_GRACE_SECONDS)) return true;
    landInSlot(piece);
    return false;
  }

  function showPiece(piece: FallingPiece, delta: number): void {
    const { obj } = piece;
    obj.position.y = piece.vy;
    alignX(piece, delta);
    const growth = Math.min(1, piece.spawnAge / SPAWN_GROWTH_SECONDS);
    // Growth is fast at first and then slows: at 0.09 seconds growth is 0.5, the eased share is 1
    // - 0.125 = 0.875, and the scale is 0.18 + 0.875 * 0.82 = 0.8975.
    const scale = SPAWN_SCALE + (1 - (1 - growth) ** 3) * (1 - SPAWN_SCALE);
    if (piece.type === PORTAL_TYPE) {
      obj.rotation.z += delta * PORTAL_ROT_SPEED;
      obj.scale.setScalar(portalPulseScale(obj.rotation.z, scale));
      services.updatePortalGlow(obj);
    } else {
      obj.scale.setScalar(scale);
      services._updateCurrentPushBlockedTilt();
    }
    services.applyPosTilt(obj);
  }

  function boardTurnBringsCellsDown(): boolean {
    const grid = services.grid();
    for (let row = 0; row < grid.length; row++) {
      const cells = grid[row];
      for (let col = 0; col < cells.length; col++) if (cells[col]?._boardFlipFall) return true;
    }
    return false;
  }

  function showGhost(piece: FallingPiece): void {
    const ghost = services.ghostObj();
    if (!ghost) return;
    // Hidden first, so that the early return below leaves no outdated ghost on the board.
    ghost.visible = false;
    if (services.wallRising() || boardTurnBringsCellsDown()) return;
    const row = services.calcGhostRow();
    ghost.position.set(slotX(piece.col, services.cols()), slotY(row), GHOST_DEPTH);
    // A resting piece is already in its landing row, so it shows no ghost.
    ghost.visible = row > piece.row && !services.grid()[row]?.[piece.col];
    services.applyPosTilt(ghost);
  }

  return {
    updateFall(delta) {
      const falling = services.current();
      // Leaving before spawnAge is raised also stops the growth of a frozen piece.
      if (!falling || isFrozen()) return;
      falling.spawnAge += delta;

      const onPartner = services._resolveCoopVerticalContact();
      // Read again because resolving the contact may have removed or replaced the piece.
      const piece = services.current();
      if (!piece) return;
      if (onPartner) return restOnPartner(piece);
      if (piece.iceSlide) return slideOnIce(piece, piece.iceSlide, delta);
      if (piece.portalAnim) return services._updatePortalAnim(delta);

      const speed = services.currentFallCellsPerSecond(delta);
      // Must come before the check for blocked rows, since the grid is ahead of what the rising
      // wall shows.
      if (services.wallRising()) rideRisingWall(piece, speed, delta);
      else if (isBlockedBelow(piece)) {
        if (!restOnSupport(piece, delta)) return;
      } else if (!fallFreely(piece, speed, delta)) return;

      // A portal that has caught the piece takes over with the next frame.
      if (piece.portalAnim) return;
      showPiece(piece, delta);
      showGhost(piece);
      services._updateBombBlastOverlay();
    },
  };
}
