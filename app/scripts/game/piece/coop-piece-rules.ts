import type { BoardCollision } from '../board/piece-collision';
import type { BlockType, Grid } from '../board/types';
import type { CoopSideContact, SideDirection } from './steering/horizontal-piece-movement';
import type { FallingPiece, MoveDirection } from './types';

/** The co-op partner's falling piece, as far as this player's game knows. */
export interface CoopPeerPiece {
  pieceId: string;
  type: BlockType;
  col: number;
  vy: number;
  previousVy?: number;
  speed?: number;
}

export interface CoopAirContactDeps
  extends Pick<BoardCollision, 'blockRowsAtY' | 'cellPassesCurrent' | 'currentY'> {
  isCoop(): boolean;
  /** 0 host, 1 guest. */
  playerIndex(): number;
  current(): FallingPiece | null;
  peer(): CoopPeerPiece | null;
  localPieceId(): string;
  peerId(): string;
  peerOverlaps(col: number, y: number): boolean;
  /** True when these two pieces have matched for the first time. */
  resolveAirMatch(eventId: string, type: BlockType, pieceIds: string[]): boolean;
  send(kind: string, payload: Record<string, unknown>): void;
  missionProgressSnapshot(): unknown;
  clearPeerPiece(options: { explode: boolean }): void;
  playAirImpactSound(options: { anvil: boolean }): void;
  triggerBlockedTilt(dir: SideDirection): void;
  grid(): Grid;
  cols(): number;
  now(): number;
  lastDirection(): MoveDirection;
  randomId(): string;
}

/** What happens when the two falling pieces of a co-op game meet. */
export interface CoopAirContact {
  horizontal(dir: SideDirection, y?: number): CoopSideContact;
  /** True when the partner's piece holds this one up, or the two have matched. */
  vertical(fromY?: number): boolean;
}

export interface CoopAirFall {
  active: boolean;
  local: FallingPiece;
  peer: CoopPeerPiece | null;
  y: number;
  playerIndex: number;
  anvilType: BlockType;
  pendingAirMission: boolean;
}

export interface CoopBrake {
  piece: FallingPiece;
  active: boolean;
  held: boolean;
  automatic: number;
  normalSpeed: number;
  delta: number;
}

export interface CoopPieceRules {
  createCoopAirContactSession(deps: CoopAirContactDeps): CoopAirContact;
  /** How much the piece gives way to the partner's. */
  coopAirFallMultiplier(fall: CoopAirFall): number;
  /** The same, with the brake that the player holds. */
  coopBrakeMultiplier(brake: CoopBrake): number;
}
