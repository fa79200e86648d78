import type { PieceIceSlide } from '../board/contacts/ice';
import type { BlockType, BoardCell, SceneObject } from '../board/types';

/** What a choice carries beside its type; copied into the falling piece at spawn. */
export interface PieceDetails {
  /** Turn interval of a board flip block: 30000, 60000 or 90000 ms. */
  boardFlipIntervalMs?: number;
  mysteryTargetType?: BlockType;
  /** Present, even as null, on container pieces only. */
  hiddenRewardType?: BlockType | null;
  brickColor?: string;
}

export interface NextPieceChoice extends PieceDetails {
  type: BlockType;
  lucky: boolean;
}

/** A bare number stands for a plain type without luck. */
export type PieceChoiceInput = BlockType | (PieceDetails & { type: BlockType; lucky?: boolean });

/** The one falling block, from its spawn to its landing. */
export interface FallingPiece extends PieceDetails {
  row: number;
  col: number;
  type: BlockType;
  obj: SceneObject;
  /** Continuous height in scene units: the centre of row r lies at 7 − r − 0.5. */
  vy: number;
  /** Seconds rested on support; it lands at 0.3. */
  lockTimer: number;
  fastDrop: boolean;
  forceDrop: boolean;
  spawnAge: number;
  iceControlLocked: boolean;
  lucky: boolean;
  kind?: BoardCell['kind'];
  resistance?: number;
  anvilStrength?: number;

  landImmediatelyOnBlock?: boolean;
  iceSlide?: PieceIceSlide | null;
  iceDir?: number;
  iceStopped?: boolean;

  portalAnim?: import('../blocks/portal/travel').PortalTravel | null;
  portalExitObj?: SceneObject | null;
  /** The cell record carried through a portal: kind, colour, hit points and reward survive. */
  portalSourceCell?: BoardCell | null;
  boardPortalDrop?: boolean;

  /** A rival's board has refused it at this edge: only a fresh press pushes it out again. */
  givenBack?: boolean;

  pushSlideX?: unknown;
  pushBlockedTilt?: unknown;
  pushBlockedTiltLastMs?: number;
  pushDirty?: boolean;

  _rotation?: number;
  _gearOrientationMarked?: boolean;

  coopBraking?: boolean;
  coopBrakeHeld?: boolean;
  coopBrakeRemaining?: number;
  coopBrakeRate?: number;
  coopBrakeReleaseSpeed?: number;
  /** What braking may cost in this frame, and how far it lets the piece fall; in cells. */
  _coopBrakeFrame?: { cost: number; distance: number } | null;
  /** The speed of the partner's piece, while this one rests on it. */
  _coopContactSpeed?: number;
  /** When it last knocked on the partner's anvil, in milliseconds. */
  _coopLastImpactAt?: number;

  _anvilSettledOn?: BoardCell | SceneObject | string | null;
  _anvilSkullDeathObj?: SceneObject | null;
  _anvilPendingSoftBreak?: { row: number; col: number } | null;
  _anvilActivateBelowRow?: number | null;
  _anvilSkipFallStrengthRow?: number | null;
  _anvilResistanceImpactFx?: unknown;
  _anvilResistanceImpactResolved?: boolean;

  _boardFlipReservedFloorRow?: number | null;
  _boardFlipReservedFloorCol?: number | null;

  specialIntroShown?: boolean;
  pickupGravityActive?: boolean;
  _iceContactFxKey?: string | null;
}

export type MoveDirection = -1 | 0 | 1;

export interface HorizontalInputSnapshot {
  currentLastDir: MoveDirection;
  bufferedDir: MoveDirection;
  bufferedRemainingMs: number;
}

/** What the player wants sideways: the last move, a buffered move, a blocked move still held. */
export interface HorizontalInputState {
  currentLastDir: MoveDirection;
  bufferedDir: MoveDirection;
  bufferedUntilMs: number;
  heldBlockedMoveDir: MoveDirection;
  pushBlockedTiltHeldDir: MoveDirection;
  clearBuffer(): void;
  queueBuffer(dir: MoveDirection, durationMs: number): void;
  /** True without a piece, without a buffered direction, or past the deadline. */
  bufferExpired(hasPiece: boolean): boolean;
  resetTransient(): void;
  reset(): void;
  snapshot(): HorizontalInputSnapshot;
  restore(snapshot: Partial<HorizontalInputSnapshot> | null | undefined): void;
}

/** Held keyboard and controller input that outlives a single key event. */
export interface HeldGameplayInput {
  direction: MoveDirection;
  downHeld: boolean;
  readonly moveTimerActive: boolean;
  repeating(direction: MoveDirection): boolean;
}
