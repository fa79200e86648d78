import type { Mesh } from 'three';
import { BLOCK_DEFS } from '../../../rules/block-table';
import type { BlockType, BoardCell, Grid, SceneObject } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { createPlayerTurn, type GearAnimation } from './animation-controller';

/** What orientation asks of a cell, of the falling piece or of its preview. */
export type OrientedBlock = Pick<
  BoardCell,
  'type' | 'obj' | 'fixed' | '_rotation' | '_gearOrientationMarked' | '_gearRotationPending'
>;

export interface ManualGearTurnDeps {
  frontMesh(block: OrientedBlock): Mesh | null;
  cancelAnimations(frontMesh: Mesh, gearMesh: null): void;
  normalizedRotation(block: OrientedBlock): number;
  /** Shows or hides the notch on a face. */
  setIndicator(block: OrientedBlock, show: boolean): void;
  notchEligible(block: OrientedBlock): boolean;
  playSound(): void;
  addAnimation(animation: GearAnimation): void;
  setVisualRotation(obj: SceneObject, front: Mesh, angle: number): void;
}

export interface GearRotationPolicyDeps extends ManualGearTurnDeps {
  grid(): Grid;
  current(): FallingPiece | null;
  /** The landing preview. */
  ghost(): SceneObject | null;
  running(): boolean;
  /** The piece that this player steers on a rival's board. */
  outboundInvasion(): { phase?: string; active?: { type: BlockType } | null } | null | undefined;
  /** False when it could not be sent. */
  sendInvasionControl(action: 'rotate'): boolean;
}

/** Which blocks have an orientation, and when the player may turn the falling one. */
export interface GearRotationPolicy {
  /** One of the plain symbols, not held in place. */
  isStandardCell(cell: Pick<OrientedBlock, 'type' | 'fixed'> | null | undefined): boolean;
  isOrientableCell(cell: Pick<OrientedBlock, 'type' | 'fixed'> | null | undefined): boolean;
  /** Whether orientation matters on this board. */
  levelUsesManualRotation(): boolean;
  canRotateCurrent(): boolean;
  /** False when the piece can't be turned. */
  rotateCurrentClockwise(): boolean;
}

const ORIENTABLE_MECHANICS: ReadonlySet<string | undefined> = new Set(['skull', 'bomb', 'hook']);

/** Turns the falling piece. Its orientation changes at once, so that a drop meanwhile lands as it was chosen. */
export function rotateManualGearPiece(
  piece: FallingPiece,
  ghost: SceneObject | null,
  deps: ManualGearTurnDeps,
): true {
  const front = deps.frontMesh(piece) as Mesh;
  deps.cancelAnimations(front, null);
  const rotation = (deps.normalizedRotation(piece) + 90) % 360;
  piece._rotation = rotation;
  piece._gearOrientationMarked = true;
  deps.setIndicator(piece, deps.notchEligible(piece));
  deps.playSound();
  const turn = createPlayerTurn(piece.obj, front);
  deps.addAnimation(turn);
  if (ghost) {
    const preview = { type: piece.type, obj: ghost, _rotation: rotation, _gearOrientationMarked: true };
    deps.setIndicator(preview, deps.notchEligible(preview));
    const previewFront = deps.frontMesh(preview);
    if (previewFront) deps.setVisualRotation(ghost, previewFront, turn.frontEnd);
  }
  return true;
}

export function createGearRotationPolicy(deps: GearRotationPolicyDeps): Readonly<GearRotationPolicy> {
  const isStandardCell: GearRotationPolicy['isStandardCell'] = (cell) => {
    if (!cell || cell.fixed) return false;
    const def = BLOCK_DEFS[cell.type ?? -1];
    return Boolean(def && !def.hazard && !def.special);
  };

  const isOrientableCell: GearRotationPolicy['isOrientableCell'] = (cell) => {
    if (!cell || cell.fixed) return false;
    const def = BLOCK_DEFS[cell.type ?? -1];
    return isStandardCell(cell) || ORIENTABLE_MECHANICS.has(def?.hazard ?? def?.special);
  };

  const isTurned = (block: OrientedBlock | null) =>
    Boolean(block && isOrientableCell(block) && deps.normalizedRotation(block) !== 0);

  function levelUsesManualRotation(): boolean {
    return (
      isTurned(deps.current()) ||
      deps.grid().some((row) => row.some((cell) => cell?.kind === 'steampunk_gear' || isTurned(cell)))
    );
  }

  /** The piece on a rival's board, while this player steers it. */
  function steeredInvader(): { type: BlockType } | null {
    const invasion = deps.outboundInvasion();
    return invasion?.phase === 'controlling' ? (invasion.active ?? null) : null;
  }

  function canRotateCurrent(): boolean {
    if (!deps.running()) return false;
    const invader = steeredInvader();
    if (invader) return isOrientableCell(invader);
    const piece = deps.current();
    return Boolean(piece && levelUsesManualRotation() && isOrientableCell(piece) && deps.frontMesh(piece));
  }

  return Object.freeze<GearRotationPolicy>({
    isStandardCell,
    isOrientableCell,
    levelUsesManualRotation,
    canRotateCurrent,
    rotateCurrentClockwise() {
      if (!canRotateCurrent()) return false;
      if (steeredInvader()) return deps.sendInvasionControl('rotate');
      return rotateManualGearPiece(deps.current() as FallingPiece, deps.ghost(), deps);
    },
  });
}
