import { MathUtils } from 'three';
import { BOARD_ROWS, FORCE_DROP_CELLS_PER_SECOND } from '../../../rules/board-tuning';
import { slotY } from '../../../rules/slot-center';
import { rowAtY } from '../../piece/fall/row-at-y';
import { type CoopPacket, numberField, textField } from '../wire/packets';
import { COOP_BRAKE_MULTIPLIER, coopBrakeRemaining } from './brake';

/** How the partner's piece falls until its owner says otherwise. Speeds are cells per second. */
export interface CoopPeerMotion {
  row: number;
  vy: number;
  speed: number;
  /** The lowest height that the prediction may reach. */
  floorY: number;
  /** "portal", "ice", "fall" or "hold". */
  motion: string;
  fastDrop: boolean;
  forceDrop: boolean;
  coopBraking: boolean;
  coopBrakeHeld: boolean;
  coopBrakeRemaining: number;
  coopBrakeRate: number;
  /** The speed once the brake is spent. */
  coopBrakeReleaseSpeed: number;
}

const LAST_ROW = BOARD_ROWS - 1;
const BOTTOM_Y = slotY(LAST_ROW);

const speedField = (value: unknown): number =>
  MathUtils.clamp(numberField(value, 0), 0, FORCE_DROP_CELLS_PER_SECOND);

/** Whatever the packet says, the piece neither outruns a hard drop nor leaves the board's bottom. */
export function readPeerMotion(packet: CoopPacket, row: number, vy: number): CoopPeerMotion {
  const speed = speedField(packet.speed);
  return {
    row,
    vy,
    speed,
    floorY: Math.max(BOTTOM_Y, Math.min(vy, numberField(packet.floorY, BOTTOM_Y))),
    motion: textField(packet.motion),
    fastDrop: packet.fastDrop === true,
    forceDrop: packet.forceDrop === true,
    coopBraking: packet.coopBraking === true,
    coopBrakeHeld: packet.coopBrakeHeld === true,
    coopBrakeRemaining: coopBrakeRemaining({ coopBrakeRemaining: numberField(packet.coopBrakeRemaining) }),
    coopBrakeRate: speedField(packet.coopBrakeRate),
    coopBrakeReleaseSpeed: speedField(
      numberField(packet.coopBrakeReleaseSpeed, 0) || speed / COOP_BRAKE_MULTIPLIER,
    ),
  };
}

/** Spends the brake, and answers the way fallen meanwhile. */
function brakedDistance(piece: CoopPeerMotion, seconds: number): number {
  const { coopBrakeRate: rate, coopBrakeRemaining: reserve, coopBrakeReleaseSpeed: releaseSpeed } = piece;
  const braked = rate > 0 ? Math.min(seconds, reserve / rate) : seconds;
  const distance = piece.speed * braked + releaseSpeed * (seconds - braked);
  piece.coopBrakeRemaining = Math.max(0, reserve - rate * seconds);
  if (piece.coopBrakeRemaining === 0) {
    piece.coopBraking = false;
    piece.speed = releaseSpeed;
  }
  return distance;
}

export function advancePeerMotion(piece: CoopPeerMotion, seconds: number): void {
  const distance = piece.coopBraking ? brakedDistance(piece, seconds) : piece.speed * seconds;
  piece.vy = Math.max(piece.floorY, piece.vy - distance);
  piece.row = MathUtils.clamp(rowAtY(piece.vy), 0, LAST_ROW);
}
