import { type Mesh, type Object3D, Vector3 } from 'three';
import { blockLook } from './block-look';

/** How far a block's depth card moves out from behind its face at the top and bottom edge of the board. */
export const BLOCK_DEPTH_SHIFT = 0.14;

/** The centre of a cell in scene units: one unit a cell, the board's middle at the origin, row 0 on top. */
export function blockCellPosition(row: number, col: number, halfWidth: number, halfHeight: number): Vector3 {
  return new Vector3(col - halfWidth + 0.5, halfHeight - row - 0.5, 0);
}

function placeDepthCard(object: Object3D, angle: number, halfHeight: number, depthShift: number): void {
  const card = blockLook(object).depthCard;
  if (!card) return;
  if (card.rotation.z !== angle) card.rotation.z = angle;
  card.position.x = 0;
  card.position.y = -(object.position.y / halfHeight) * depthShift;
}

/**
 * Shows the block's thickness as seen from the middle of the board: the dark card behind its face looks out
 * below the face in the upper half and above it in the lower half. Call it whenever a block has moved.
 */
export function applyBlockPositionTilt(object: Object3D, halfHeight: number, depthShift: number): void {
  // Writing an angle works out the whole rotation anew, for every block of every frame.
  if (object.rotation.x !== 0) object.rotation.x = 0;
  if (object.rotation.y !== 0) object.rotation.y = 0;
  const angle = blockLook(object).blockFrontMesh?.rotation.z;
  placeDepthCard(object, Number.isFinite(angle) ? (angle as number) : 0, halfHeight, depthShift);
}

/** Turns the face and its depth card; the group itself always stays upright. */
export function setBlockVisualRotation(
  object: Object3D,
  front: Mesh | null | undefined,
  angle: number,
  halfHeight: number,
  depthShift: number,
): void {
  if (front) front.rotation.z = angle;
  placeDepthCard(object, angle, halfHeight, depthShift);
}
