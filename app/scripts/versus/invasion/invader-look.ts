import { AdditiveBlending, DoubleSide, MathUtils, Mesh, MeshBasicMaterial, RingGeometry } from 'three';
import type { GamePorts } from '../../app/ports/game-ports';
import type { BlockType, SceneObject } from '../../game/board/types';
import { isFixedEditorBlockType } from '../../rules/block-table';
import type { CrossingVisual, Invader } from './invasion-session';

export type PieceGroupPorts = Pick<GamePorts, 'createBlockGroup' | 'createFixedObstacleGroup'>;
export type FaceTurnPorts = Pick<GamePorts, '_gearIndicatorFrontMesh' | '_setBlockVisualRotation'>;

export const createPieceGroup = (
  game: PieceGroupPorts,
  type: BlockType,
  details: { brickColor?: string },
): SceneObject =>
  isFixedEditorBlockType(type)
    ? game.createFixedObstacleGroup(type, details)
    : game.createBlockGroup(type, details);

/** Gives a piece its orientation at once, face and all. */
export function turnPiece(
  game: FaceTurnPorts,
  piece: { obj: SceneObject; _rotation?: number; _gearOrientationMarked?: boolean },
  degrees: number,
): void {
  piece._rotation = degrees;
  piece._gearOrientationMarked = true;
  const front = game._gearIndicatorFrontMesh(piece);
  if (front) game._setBlockVisualRotation(piece.obj, front, MathUtils.degToRad(degrees));
}

/** The red ring by which a rival's block is known, for as long as it stays on the board. */
export function decorateVersusInvaderObject(obj: SceneObject): SceneObject {
  if (obj.userData.versusInvader) return obj;
  obj.userData.versusInvader = true;
  const halo = new Mesh(
    new RingGeometry(0.49, 0.59, 48),
    new MeshBasicMaterial({
      color: 0xff496b,
      opacity: 0.9,
      transparent: true,
      blending: AdditiveBlending,
      side: DoubleSide,
      depthTest: false,
      depthWrite: false,
    }),
  );
  halo.position.z = -0.03;
  halo.renderOrder = 96;
  return obj.add(halo);
}

/** The attacker's piece thins out as it slides through the edge. */
export function showCrossing({ obj, fromX, toX }: CrossingVisual, progress: number): void {
  const eased = MathUtils.smoothstep(progress, 0, 1);
  obj.position.x = MathUtils.lerp(fromX, toX, eased);
  obj.scale.set(Math.max(0.1, 1 - 0.9 * eased), 1 - 0.08 * eased, 1);
}

/** And it fills out again on the other board. */
export function showEntry({ obj, fromX, toX }: Invader, progress: number): void {
  const eased = 1 - (1 - progress) ** 3;
  obj.position.x = MathUtils.lerp(fromX, toX, eased);
  obj.scale.set(MathUtils.lerp(0.14, 1, eased), MathUtils.lerp(0.92, 1, eased), 1);
}
