import type { Material, Mesh } from 'three';
import type { SceneObject, ScenePoint } from '../../board/types';

const COPY_OPACITY = 0.88;
const COPY_HEIGHT = 0.32;
const COPY_RENDER_ORDER = 95;
const POP_HEIGHT = 0.18;
const SMALLEST_POP = 0.06;

function translucentCopy(material: Material): Material {
  const copy = material.clone();
  copy.transparent = true;
  copy.depthWrite = false;
  copy.depthTest = false;
  copy.opacity = COPY_OPACITY;
  return copy;
}

/** Makes a fresh block group the ghost of a neighbour. Its materials are its own, so it can fade. */
export function createSuctionCopy(group: SceneObject, from: ScenePoint, rotation: number): SceneObject {
  group.position.set(from.x, from.y, COPY_HEIGHT);
  group.rotation.z = rotation;
  group.traverse((part) => {
    part.renderOrder = COPY_RENDER_ORDER;
    const mesh = part as Mesh;
    if (!mesh.isMesh) return;
    mesh.material = Array.isArray(mesh.material)
      ? mesh.material.map(translucentCopy)
      : translucentCopy(mesh.material);
  });
  return group;
}

/** Moves the ghost towards the joker, long and thin like something sucked in. Answers its opacity. */
export function poseSuctionCopy(
  copy: SceneObject,
  from: ScenePoint,
  to: ScenePoint,
  progress: number,
): number {
  const arc = Math.sin(Math.PI * progress);
  const eased = progress * progress * (3 - 2 * progress);
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  copy.position.set(from.x + dx * eased, from.y + dy * eased, COPY_HEIGHT + 0.12 * arc);
  const along = 1 + 0.72 * arc - 0.38 * progress;
  const across = Math.max(0.08, 1 - 0.9 * progress);
  if (Math.abs(dx) > Math.abs(dy)) copy.scale.set(along, across, 1);
  else copy.scale.set(across, along, 1);
  return COPY_OPACITY * (1 - 0.28 * progress);
}

/** The joker wobbles and spins ever faster while it swallows. */
export function poseJoker(joker: SceneObject, progress: number, delta: number): void {
  joker.scale.setScalar(1 + 0.055 * Math.sin(5 * Math.PI * progress) + 0.08 * progress);
  joker.rotation.z += delta * (1.8 + 5.2 * progress);
}

/** The new block jumps out, past its size and back. At the end it stands as every block does. */
export function posePop(block: SceneObject, progress: number): void {
  const left = progress - 1;
  block.scale.setScalar(Math.max(SMALLEST_POP, 1 + 2.70158 * left ** 3 + 1.70158 * left ** 2));
  block.position.z = POP_HEIGHT * (1 - progress);
  block.rotation.z = progress >= 1 ? 0 : 0.12 * Math.sin(Math.PI * progress) * (1 - progress);
}
