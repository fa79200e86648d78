/*
 * Decides what happens when this player's falling piece meets the partner's in the air.
 * horizontal() judges a sideways step and vertical() the way fallen since fromY: like pieces
 * match, an anvil crushes, and other pieces are pushed aside or carry the one above. A push or a
 * crush changes the partner's piece here at once and goes out as a packet. coopAirFallMultiplier()
 * works without the session and slows a piece by its distance from the other. Heights grow
 * upwards, so the piece with the larger vy is the upper one.
 */
import { ANVIL_TYPE } from '../../../rules/block-table';
import type {
  CoopAirContact,
  CoopAirContactDeps,
  CoopAirFall,
  CoopPeerPiece,
} from '../../piece/coop-piece-rules';
import type { CoopSideContact, SideDirection } from '../../piece/steering/horizontal-piece-movement';
import type { FallingPiece } from '../../piece/types';

/**
 * In the same column a gap of exactly 1 still touches; in the next column a piece one full row
 * higher or lower doesn't.
 */
const SAME_COLUMN_RANGE = 1;
const NEIGHBOUR_COLUMN_RANGE = 0.98;
const ANVIL_IMPACT_REPEAT_MS = 260;

const TRAILING_FACTOR = 0.65;
const TRAILING_REACH = 1.02;
const TIE_BAND = 0.015;
const AIR_MISSION_FACTOR = 0.88;

/** Both players derive the same id for a pair of pieces: a contact that both see counts once. */
const contactEventId = (ownId: string, peerId: string): string =>
  `coop-contact:${[ownId, peerId].sort().join(':')}`;

/**
 * Two anvils never match: they block or hold each other instead.
 */
const areAlike = (piece: FallingPiece, peer: CoopPeerPiece): boolean =>
  piece.type === peer.type && piece.type !== ANVIL_TYPE;

/** Whether the piece, this far above the partner's, is the upper one. At a tie it is the second player's. */
const trails = (gap: number, playerIndex: number): boolean =>
  Math.abs(gap) <= TIE_BAND ? playerIndex === 1 : gap > 0;

const crushes = (piece: FallingPiece, peer: CoopPeerPiece): boolean =>
  piece.type === ANVIL_TYPE && peer.type !== ANVIL_TYPE;

/** Each player's game judges only what its own piece does; the partner's follows the packets. */
export function createCoopAirContactSession(deps: CoopAirContactDeps): CoopAirContact {
  function match({ type }: FallingPiece, peer: CoopPeerPiece): void {
    const pieces = [deps.localPieceId(), peer.pieceId];
    const eventId = contactEventId(pieces[0], pieces[1]);
    // When this returns false, no packet goes out, but the callers still report the contact.
    if (!deps.resolveAirMatch(eventId, type, pieces)) return;
    deps.send('coop_air_match', { eventId, type, pieces, missionProgress: deps.missionProgressSnapshot() });
  }

  function crush({ pieceId }: CoopPeerPiece): void {
    const byPieceId = deps.localPieceId();
    const eventId = contactEventId(byPieceId, pieceId);
    deps.playAirImpactSound({ anvil: true });
    deps.send('coop_destroy', { eventId, victimId: deps.peerId(), pieceId, byPieceId });
    deps.clearPeerPiece({ explode: true });
  }

  function bounce(dir: SideDirection, anvil: boolean): CoopSideContact {
    deps.playAirImpactSound({ anvil });
    deps.triggerBlockedTilt(dir);
    return 'blocked';
  }

  // The column is checked first, because the grid is then read there for each row the piece covers
  // at this height.
  const hasRoom = (col: number, y: number): boolean =>
    col >= 0 &&
    col < deps.cols() &&
    deps.blockRowsAtY(y).every((row) => deps.cellPassesCurrent(deps.grid()[row][col]));

  function push(peer: CoopPeerPiece, dir: SideDirection): CoopSideContact {
    const col = peer.col + dir;
    if (!hasRoom(col, peer.vy)) return bounce(dir, false);
    // Moved without waiting for an answer, so that the local piece can take the freed column. The
    // packet names the new column, not a step, so applying it twice gives the same place.
    peer.col = col;
    deps.playAirImpactSound({ anvil: false });
    deps.send('coop_push', { eventId: deps.randomId(), victimId: deps.peerId(), pieceId: peer.pieceId, col });
    return 'moved';
  }

  function holdOnAnvil(piece: FallingPiece): void {
    // The fall stops at each contact, while sound and tilt come back after more than 260 ms. The
    // first contact compares with -Infinity and so passes.
    piece._coopContactSpeed = 0;
    const now = deps.now();
    if (now - (piece._coopLastImpactAt ?? -Infinity) <= ANVIL_IMPACT_REPEAT_MS) return;
    piece._coopLastImpactAt = now;
    bounce(deps.lastDirection() || 1, true);
  }

  /** Never above where the step began: a late packet must not lift the piece. */
  function restOn(piece: FallingPiece, peer: CoopPeerPiece, y: number, fromY: number): void {
    // On a piece at 5 the resting height is 6. A step from 6.3 to 5.8 is set back to 6; one from
    // 5.7 to 5.5 goes back to 5.7.
    const contactY = peer.vy + 1;
    if (fromY === peer.vy || y >= contactY) return;
    piece.vy = Math.min(fromY, contactY);
    piece._coopContactSpeed = Math.max(0, peer.speed ?? 0);
    piece.lockTimer = 0;
  }

  function horizontal(dir: SideDirection, y = deps.currentY()): CoopSideContact {
    const piece = deps.current();
    const peer = deps.peer();
    if (!deps.isCoop() || !piece || !peer || !deps.peerOverlaps(piece.col + dir, y)) return 'none';
    if (areAlike(piece, peer)) {
      match(piece, peer);
      return 'consumed';
    }
    if (crushes(piece, peer)) {
      crush(peer);
      return 'moved';
    }
    // What remains is an anvil, which not even another anvil can move, or an unlike ordinary
    // piece, which can be pushed.
    return peer.type === ANVIL_TYPE ? bounce(dir, true) : push(peer, dir);
  }

  // True after a match or a hold on an anvil. False also follows a crush or a rest, though both
  // have changed something by then.
  function vertical(fromY = deps.currentY()): boolean {
    const piece = deps.current();
    if (!piece) return false;
    // The speed from a contact lasts until the next call; restOn() or holdOnAnvil() sets it again
    // while the pieces still touch.
    if (piece._coopContactSpeed !== undefined) delete piece._coopContactSpeed;
    const peer = deps.peer();
    if (!deps.isCoop() || !peer || piece.portalAnim || piece.iceSlide) return false;

    // The whole way of both pieces in this frame counts, so that a hard drop can't pass through.
    const y = deps.currentY();
    const gap = y - peer.vy;
    const fromGap = fromY - (peer.previousVy ?? peer.vy);
    const columnsApart = Math.abs(piece.col - peer.col);
    const range = columnsApart === 0 ? SAME_COLUMN_RANGE : NEIGHBOUR_COLUMN_RANGE;
    // No contact if both gaps lie above the range or both below it. A drop from 10 to 4 past a
    // piece at 7 has the gaps 3 and -3, so it counts, and restOn() puts it at 8.
    if (columnsApart > 1 || Math.min(gap, fromGap) > range || Math.max(gap, fromGap) < -range) return false;

    if (areAlike(piece, peer)) {
      match(piece, peer);
      return true;
    }
    const areAnvils = piece.type === ANVIL_TYPE && peer.type === ANVIL_TYPE;
    // Near a tie both games could take their anvil for the upper one, or neither; trails() gives
    // it to the second player in both.
    const isUpper = areAnvils ? trails(fromGap, deps.playerIndex()) : fromGap >= 0;
    // Neighbouring columns matter to like pieces alone. A lower piece does nothing here, as the
    // partner's game judges the upper one.
    if (columnsApart !== 0 || !isUpper) return false;
    if (peer.type === ANVIL_TYPE) {
      holdOnAnvil(piece);
      return true;
    }
    if (crushes(piece, peer)) crush(peer);
    else restOn(piece, peer, y, fromY);
    return false;
  }

  return Object.freeze({ horizontal, vertical });
}

/** Of two unlike pieces the trailing one gives way; of two like ones that a mission wants, the lower waits. */
export function coopAirFallMultiplier(fall: CoopAirFall): number {
  const { local, peer, anvilType } = fall;
  if (!fall.active || !local || !peer) return 1;
  if (local.fastDrop || local.forceDrop || local.portalAnim || local.iceSlide) return 1;
  if (local.type === anvilType || peer.type === anvilType || Math.abs(local.col - peer.col) > 1) return 1;
  const gap = fall.y - peer.vy;
  // With a mission pending, a like piece 0.5 below the other falls at 0.88 of its speed, so the
  // upper one can catch up.
  if (local.type === peer.type) return fall.pendingAirMission && gap < -TIE_BAND ? AIR_MISSION_FACTOR : 1;
  // An unlike piece 0.5 above falls at 0.65, and from 1.02 on at full speed. At a gap of 0.01 the
  // second player's piece is the one slowed.
  return trails(gap, fall.playerIndex) && Math.abs(gap) < TRAILING_REACH ? TRAILING_FACTOR : 1;
}
