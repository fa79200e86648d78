/*
 * Takes an invader through portal blocks in three phases kept in its portalAnim: it is drawn in,
 * shrinks away in the entrance, then grows out of the exit. approach starts this when the fall has
 * touched an entrance, and update moves it on frame by frame until the piece falls again. Without
 * an exit the invader disappears and counts as landed. While portalAnim is set, this code decides
 * the piece's height, scale and spin.
 */
import { MathUtils } from 'three';
import type { GamePorts } from '../../app/ports/game-ports';
import {
  findPortalExit,
  isOpenPortal,
  isPortalEntrance,
  setPortalForeground,
} from '../../game/blocks/portal/travel';
import { PORTAL_APPROACH_END_SCALE, PORTAL_ROT_SPEED } from '../../rules/block-catalog';
import { PORTAL_TYPE } from '../../rules/block-table';
import { clamp } from '../../rules/numbers';
import { slotX, slotY } from '../../rules/slot-center';
import type { Invader, InvaderApproach, InvaderPassage } from './invasion-session';

export interface InvasionPortalTravelDeps
  extends Pick<
    GamePorts,
    | '_animatePortalClose'
    | '_boardDimensions'
    | '_gameBoard'
    | 'applyPosTilt'
    | 'blockRowsAtY'
    | 'playPortalEntrySound'
    | 'playPortalExitSound'
    | 'removeSceneObject'
  > {
  /** In cells per second. */
  fallSpeed(piece: Invader): number;
  finish(outcome: 'landed'): boolean;
}

/** An invader's way through the portal blocks of the invaded board. */
export interface InvasionPortalTravel {
  /** Draws it into a portal that it has reached since it was at `previousY`. */
  approach(piece: Invader, previousY?: number): boolean;
  enter(piece: Invader, entryRow: number, entryCol: number, startScale?: number): boolean;
  /** True when a portal has had the invader in this frame. */
  update(piece: Invader, delta: number): boolean;
}

const SMALLEST = 0.001;
const SLOWEST = 0.01;
const PASSAGE_SECONDS = 0.45;
const SHORTEST_APPROACH_SECONDS = 0.12;
const ENTRY_SPIN = 3 * PORTAL_ROT_SPEED;

export function createVersusInvasionPortalTravel(deps: InvasionPortalTravelDeps): InvasionPortalTravel {
  function place(piece: Invader, y: number): void {
    piece.vy = y;
    piece.obj.position.x = slotX(piece.col, deps._boardDimensions.cols);
    piece.obj.position.y = y;
  }

  // Does nothing for a cell that isn't an open portal. The closing block loses its gravity so that
  // it stays put during its animation, and its removal from the grid is deferred.
  function closePortal(gridRow: number, gridCol: number): void {
    const portal = deps._gameBoard.grid[gridRow]?.[gridCol];
    if (!isOpenPortal(portal)) return;
    portal.portalClosing = true;
    portal.gravity = false;
    deps._animatePortalClose(portal.obj, { gridRow, gridCol, deferGridRemoval: true });
  }

  function fallOn(piece: Invader): void {
    piece.obj.scale.setScalar(1);
    piece.obj.rotation.z = 0;
    setPortalForeground(piece.obj, false);
    piece.portalAnim = null;
    piece.lockTimer = 0;
  }

  function startApproach(piece: Invader, entryRow: number): void {
    const toY = slotY(entryRow);
    const zoneStartY = toY + 1;
    // A fast piece may have crossed the whole cell in one frame: it is drawn in all the same.
    const fromY = piece.vy <= toY ? zoneStartY : Math.min(piece.vy, zoneStartY);
    piece.row = entryRow;
    place(piece, fromY);
    setPortalForeground(piece.obj, true);
    // The time follows from the distance and the fall speed: one cell at 4 cells per second takes
    // 0.25 s, while at 20 it would take 0.05 s and is stretched to 0.12 s. The floor on the speed
    // avoids a division by zero.
    piece.portalAnim = {
      phase: 'approach',
      elapsed: 0,
      duration: Math.max(SHORTEST_APPROACH_SECONDS, (fromY - toY) / Math.max(SLOWEST, deps.fallSpeed(piece))),
      entryRow,
      entryCol: piece.col,
      fromY,
      toY,
      zoneStartY,
      startScale: Math.max(SMALLEST, piece.obj.scale.x),
      endScale: PORTAL_APPROACH_END_SCALE,
    };
  }

  // The entrance is checked here again, since the board may have changed during the approach. The
  // exit is chosen now and kept in portalAnim; null for both parts means there is none.
  function enter(piece: Invader, entryRow: number, entryCol: number, startScale = piece.obj.scale.x) {
    if (!isPortalEntrance(deps._gameBoard.grid[entryRow]?.[entryCol])) return false;
    closePortal(entryRow, entryCol);
    const exit = findPortalExit(deps._gameBoard.grid, entryRow, entryCol);
    deps.playPortalEntrySound();
    piece.portalAnim = {
      phase: 'enter',
      elapsed: 0,
      duration: PASSAGE_SECONDS,
      startScale: Math.max(SMALLEST, startScale),
      exitRow: exit?.row ?? null,
      exitCol: exit?.col ?? null,
    };
    return true;
  }

  function updateApproach(piece: Invader, approach: InvaderApproach, progress: number): void {
    const { fromY, toY, zoneStartY, startScale, endScale } = approach;
    place(piece, MathUtils.lerp(fromY, toY, progress));
    // Depth runs from 0 at one cell above the portal to 1 at its centre, so the piece shrinks by
    // where it is, not by how long it has travelled.
    const depth = MathUtils.smoothstep((zoneStartY - piece.vy) / (zoneStartY - toY), 0, 1);
    piece.obj.scale.setScalar(MathUtils.lerp(startScale, endScale, depth));
    deps.applyPosTilt(piece.obj);
    // If the entrance is gone on arrival, the piece gets its full size back and simply falls on.
    if (progress === 1 && !enter(piece, approach.entryRow, approach.entryCol, endScale)) fallOn(piece);
  }

  function updateEntry(piece: Invader, passage: InvaderPassage, progress: number, delta: number): void {
    const { obj } = piece;
    // The square makes it shrink fast at first: half way through, a quarter of the starting scale
    // is left. It never reaches zero.
    obj.scale.setScalar(Math.max(SMALLEST, passage.startScale * (1 - progress) ** 2));
    obj.rotation.z += delta * ENTRY_SPIN;
    if (progress < 1) return;

    const { exitRow, exitCol } = passage;
    if (exitRow === null || exitCol === null) {
      setPortalForeground(obj, false);
      deps.removeSceneObject(obj);
      deps.finish('landed');
      return;
    }
    closePortal(exitRow, exitCol);
    piece.row = exitRow;
    piece.col = exitCol;
    place(piece, slotY(exitRow));
    // The exit takes as long as the entry. The spin reached so far is handed over so that it can
    // be unwound.
    piece.portalAnim = { ...passage, phase: 'exit', elapsed: 0, exitStartRot: obj.rotation.z };
    deps.playPortalExitSound();
  }

  function updateExit(piece: Invader, { exitStartRot = 0 }: InvaderPassage, progress: number): void {
    // Eases out: half way through, the piece already has 0.875 of its size, and an eighth of the
    // spin is left.
    const eased = 1 - (1 - progress) ** 3;
    piece.obj.scale.setScalar(Math.max(SMALLEST, eased));
    piece.obj.rotation.z = exitStartRot * (1 - eased);
    place(piece, slotY(piece.row));
    deps.applyPosTilt(piece.obj);
    if (progress === 1) fallOn(piece);
  }

  return {
    enter,

    approach(piece, previousY = piece.vy) {
      if (piece.portalAnim || piece.type === PORTAL_TYPE) return false;
      // Covers the rows touched before and after the step, so a fast piece can't skip a portal
      // between two frames. The search goes from the top down, and the upper of two portals wins.
      const rows = [...deps.blockRowsAtY(previousY), ...deps.blockRowsAtY(piece.vy)];
      const lastRow = Math.max(...rows);
      for (let row = Math.min(...rows); row <= lastRow; row++) {
        if (!isPortalEntrance(deps._gameBoard.grid[row][piece.col])) continue;
        startApproach(piece, row);
        return true;
      }
      return false;
    },

    update(piece, delta) {
      const travel = piece.portalAnim;
      if (!travel) return false;
      travel.elapsed += delta;
      // A long frame stops at 1, and the time left over isn't carried into the next phase.
      const progress = clamp(travel.elapsed / travel.duration, 0, 1);
      if (travel.phase === 'approach') updateApproach(piece, travel, progress);
      else if (travel.phase === 'enter') updateEntry(piece, travel, progress, delta);
      else updateExit(piece, travel, progress);
      // Also true in the frame that ends the passage.
      return true;
    },
  };
}
