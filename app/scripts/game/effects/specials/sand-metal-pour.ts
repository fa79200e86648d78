/*
 * Animates sand or metal running out of a sinking piece and piling up into an obstacle. createPour
 * lays out a grid of grains and a bed and puts the handed objects in their starting poses;
 * advancePour then derives most poses from the elapsed time. The piece sinks while the bed and the
 * obstacle grow, the covered block is removed once they hide it, and from progress 0.72 grains and
 * bed drop away to show the obstacle. When advancePour returns true, the caller removes the piece
 * and disposes the group and the cropped geometries.
 */
import {
  type BufferGeometry,
  CircleGeometry,
  type Group,
  type Material,
  Mesh,
  MeshStandardMaterial,
  PlaneGeometry,
  SphereGeometry,
  type Vector3,
} from 'three';
import { clamp01 } from '../../../rules/numbers';
import type { SceneObject, ScenePoint } from '../../board/types';
import {
  drawnColor,
  effectGroup,
  overlayMesh,
  type PouredMaterial,
  smoothstep,
} from './sand-metal-materials';
import { type CropEntry, cropFromBelow, prepareCrop } from './sand-metal-pour-source';

/** One grain; positions in cells from the centre of the target slot, times in seconds. */
export interface PourGrain {
  mesh: Mesh<BufferGeometry, Material>;
  startX: number;
  startY: number;
  targetX: number;
  targetY: number;
  /**
   * Counted from the start of the pour; until then the grain stays hidden.
   */
  delay: number;
  fallDuration: number;
  /** A share of the pour's duration. */
  exitDelay: number;
  exitDistance: number;
  exitDrift: number;
  phase: number;
}

export interface Pour {
  kind: PouredMaterial;
  sandPour: boolean;
  metalPour: boolean;
  group: Group;
  particles: PourGrain[];
  /** The bed that the grains make. */
  wash: Mesh<BufferGeometry, Material>;
  /** The new obstacle. */
  targetObj: SceneObject | null;
  /**
   * A copy, because the obstacle's own position is rewritten on each frame while it grows. It
   * serves as the base for that and as the final place.
   */
  targetStartPosition: Vector3 | null;
  /** The block that turned into it, until it is hidden from view. */
  coveredObj: SceneObject | null;
  /** The piece that sinks. */
  sourceObj: SceneObject | null;
  sourceStartPosition: Vector3 | null;
  sourceStartRotation: number;
  /**
   * The faces whose geometries prepareCrop replaced with copies. The view also tells a pour from a
   * burst by the presence of this field.
   */
  sourceCropMeshes: CropEntry[];
  onComplete?(): void;
  elapsed: number;
  duration: number;
}

export interface PourParts {
  center: ScenePoint;
  /** The pour runs into the cell below the piece. */
  flowsDown: boolean;
  sourceObj: SceneObject | null;
  targetObj: SceneObject | null;
  coveredObj: SceneObject | null;
  onComplete?(): void;
}

const GRAINS_PER_ROW = 9;
const GRAIN_COUNT = GRAINS_PER_ROW ** 2;
const BED_SIZE = 0.88;
const BED_FLOOR = -0.43;
const HALF_BLOCK = 0.49;
const BLOCK_HEIGHT = 0.98;
/**
 * Keeps the obstacle's starting height above zero, as a zero scale would make its matrix
 * impossible to invert.
 */
const OBSTACLE_SLIVER = 0.02;
/**
 * Just below the z that effectGroup gives to the grains and the bed.
 */
const SOURCE_Z = 0.8;
/** Before the growing obstacle, behind the bed. */
const COVERED_Z_SHIFT = 0.62;

/**
 * The colour limits are cumulative and tested against a single draw: for sand they give 30%, 38%,
 * 20% and 12%. Delays and falls are in seconds, but exitDelay is a share of the progress.
 */
const LOOKS = {
  sand: {
    duration: 1.18,
    colors: [
      [0.3, 0xffe39a],
      [0.68, 0xe3b85b],
      [0.88, 0xbd7d2d],
      [1, 0x8b5420],
    ],
    startSpread: 0.3,
    startHeight: 0.11,
    jitterX: 0.025,
    jitterY: 0.022,
    delay: { base: 0.025, layer: 0.045, random: 0.025 },
    fall: { base: 0.19, random: 0.075 },
    exitDelay: 0.065,
    exitDistance: { base: 0.88, random: 0.34 },
    exitDrift: 0.18,
    bedColor: 0xe4b85b,
    bedOpacity: 0.92,
    bedFade: 1.15,
    bedDrop: 0.96,
    sway: 0.018,
    bounce: 0.035,
    shimmer: 0.008,
    shimmerSpeed: 21,
    grainFade: 1.35,
    exitShrink: 0.28,
  },
  metal: {
    duration: 1.16,
    colors: [
      [0.22, 0xf5fbff],
      [0.58, 0xb8c5ce],
      [0.84, 0x71818c],
      [1, 0x3e4a52],
    ],
    startSpread: 0.32,
    startHeight: 0.12,
    jitterX: 0.02,
    jitterY: 0.018,
    delay: { base: 0.022, layer: 0.043, random: 0.022 },
    fall: { base: 0.17, random: 0.07 },
    exitDelay: 0.06,
    exitDistance: { base: 0.92, random: 0.36 },
    exitDrift: 0.2,
    bedColor: 0x9aabb5,
    bedOpacity: 0.8,
    bedFade: 1.12,
    bedDrop: 1.02,
    sway: 0.01,
    bounce: 0.052,
    shimmer: 0.006,
    shimmerSpeed: 25,
    grainFade: 1.28,
    exitShrink: 0.24,
  },
} as const;

function grainMesh(kind: PouredMaterial): Mesh<BufferGeometry, Material> {
  const color = drawnColor(LOOKS[kind].colors, Math.random());
  if (kind === 'sand') {
    return overlayMesh(new CircleGeometry(0.038 + 0.012 * Math.random(), 9), color, 36);
  }
  // overlayMesh makes unlit parts, so metal needs a material of its own here. It repeats the
  // transparency and depth settings, so that render order works for both kinds.
  const material = new MeshStandardMaterial({
    color,
    // With nothing around them to mirror, metal grains would be almost black.
    emissive: color,
    emissiveIntensity: 0.35,
    metalness: 0.92,
    roughness: 0.19,
    transparent: true,
    opacity: 0,
    depthWrite: false,
    depthTest: false,
  });
  const mesh = new Mesh(new SphereGeometry(0.04 + 0.012 * Math.random(), 8, 6), material);
  mesh.renderOrder = 36;
  return mesh;
}

/** The bed fills from the bottom row up, each row from the left. */
function createGrain(kind: PouredMaterial, index: number, flowsDown: boolean): PourGrain {
  const look = LOOKS[kind];
  // Index 40 gives layer 4 and slot 4, which puts the target at (0, 0), the middle of the bed,
  // before jitter.
  const layer = Math.floor(index / GRAINS_PER_ROW);
  const slot = index % GRAINS_PER_ROW;
  const around = (width: number) => width * (Math.random() - 0.5);
  const startX = around(look.startSpread);
  const startY = (flowsDown ? 0.51 : 0.39) + look.startHeight * Math.random();
  const mesh = grainMesh(kind);
  mesh.visible = false;
  mesh.position.set(startX, startY, 0.04 + 0.08 * Math.random());
  // The layer term makes rows land one after another. The last sand grain starts before 0.442 s
  // and falls for less than 0.265 s, so it lies still well before the exit begins at about 0.85 s.
  return {
    mesh,
    startX,
    startY,
    targetX: -0.4 + 0.1 * slot + around(look.jitterX),
    targetY: -0.4 + 0.1 * layer + around(look.jitterY),
    delay: look.delay.base + look.delay.layer * layer + 0.004 * slot + look.delay.random * Math.random(),
    fallDuration: look.fall.base + look.fall.random * Math.random(),
    exitDelay: look.exitDelay * Math.random(),
    exitDistance: look.exitDistance.base + look.exitDistance.random * Math.random(),
    exitDrift: around(look.exitDrift),
    phase: 2 * Math.PI * Math.random(),
  };
}

/** The obstacle stands on the bottom edge of its slot, this share of its height. */
function raiseObstacle(target: SceneObject, slot: Vector3, share: number): void {
  // Scaling works around the centre, so the obstacle must sink by half of the height it lacks to
  // keep its bottom edge in place. At a share of 0.5 it sits 0.245 lower. This assumes a block
  // 0.98 high, centred on its origin.
  target.position.set(slot.x, slot.y - HALF_BLOCK * (1 - share), slot.z);
  target.scale.set(1, share, 1);
}

/** Builds a pour with its group, which the caller adds to the scene. */
export function createPour(kind: PouredMaterial, parts: PourParts): Pour {
  const { sourceObj, targetObj, coveredObj, onComplete } = parts;
  const look = LOOKS[kind];
  const group = effectGroup(parts.center);
  const particles = Array.from({ length: GRAIN_COUNT }, (_, index) =>
    createGrain(kind, index, parts.flowsDown),
  );
  const wash = overlayMesh(new PlaneGeometry(BED_SIZE, BED_SIZE), look.bedColor, 35);
  wash.position.set(0, BED_FLOOR, 0.025);
  wash.scale.set(1, 0.01, 1);
  group.add(...particles.map(({ mesh }) => mesh), wash);

  if (coveredObj) coveredObj.position.z += COVERED_Z_SHIFT;
  // Has to be copied before raiseObstacle moves the obstacle.
  const targetStartPosition = targetObj?.position.clone() ?? null;
  if (targetObj && targetStartPosition) {
    targetObj.visible = true;
    raiseObstacle(targetObj, targetStartPosition, OBSTACLE_SLIVER);
  }
  return {
    kind,
    sandPour: kind === 'sand',
    metalPour: kind === 'metal',
    group,
    particles,
    wash,
    targetObj,
    targetStartPosition,
    coveredObj,
    sourceObj,
    sourceStartPosition: sourceObj?.position.clone() ?? null,
    sourceStartRotation: sourceObj?.rotation.z ?? 0,
    sourceCropMeshes: prepareCrop(sourceObj),
    onComplete,
    elapsed: 0,
    duration: look.duration,
  };
}

/** The piece sinks through the bottom edge of its own cell. */
function sinkSource(pour: Pour, progress: number): void {
  const { sourceObj, sourceStartPosition: start, sourceStartRotation } = pour;
  if (!sourceObj || !start) return;
  // The sinking takes the first 56% of the pour, slow at both ends. The sway shrinks with it and
  // is zero when the piece is gone.
  const consumed = smoothstep(progress / 0.56);
  const sway = LOOKS[pour.kind].sway * Math.sin(5 * Math.PI * progress) * (1 - consumed);
  sourceObj.position.set(start.x, start.y - BLOCK_HEIGHT * consumed, SOURCE_Z);
  sourceObj.rotation.z = sourceStartRotation + sway;
  // Cutting the same share as the piece has sunk keeps the cut on the lower edge of its cell. At
  // 0.5 the piece is 0.49 lower and has lost the lower half of its faces.
  cropFromBelow(pour.sourceCropMeshes, consumed);
  if (progress / 0.56 >= 0.995) sourceObj.visible = false;
}

function moveGrain(pour: Pour, grain: PourGrain, progress: number, delta: number): void {
  const age = pour.elapsed - grain.delay;
  if (age <= 0) return;
  const look = LOOKS[pour.kind];
  const { mesh, phase } = grain;
  const fall = clamp01(age / grain.fallDuration);
  // Squaring makes the grain speed up as it falls. The bounce is zero at both ends, so it alters
  // neither start nor target; halfway, sand has covered a quarter of the way and is lifted by
  // 0.0175.
  const eased = fall * fall;
  const bounce = Math.sin(Math.PI * fall) * (1 - fall) * look.bounce;
  // Each grain leaves at its own moment after progress 0.72 and takes 0.23 of the progress to
  // fade, shrink and fall.
  const exit = clamp01((progress - 0.72 - grain.exitDelay) / 0.23);
  const gone = exit * exit;
  mesh.visible = true;
  mesh.position.x =
    grain.startX +
    (grain.targetX - grain.startX) * eased +
    look.shimmer * Math.sin(look.shimmerSpeed * pour.elapsed + phase) +
    grain.exitDrift * gone;
  mesh.position.y =
    grain.startY + (grain.targetY - grain.startY) * eased + bounce - grain.exitDistance * gone;
  if (pour.kind === 'sand') {
    mesh.rotation.z += delta * (2.4 + 1.2 * Math.sin(phase));
  } else {
    mesh.rotation.x += delta * 5.2;
    mesh.rotation.y += delta * (3.6 + Math.sin(phase));
  }
  mesh.material.opacity = 0.96 * (1 - exit) ** look.grainFade;
  mesh.scale.setScalar(1 - look.exitShrink * exit);
}

/** One frame of a pour. True when it has run its course. */
export function advancePour(
  pour: Pour,
  delta: number,
  removeSceneObject: (obj: SceneObject) => void,
): boolean {
  const look = LOOKS[pour.kind];
  pour.elapsed += Math.max(0, delta);
  // The lower limit keeps a duration of 0 from dividing by zero.
  const progress = Math.min(1, pour.elapsed / Math.max(0.001, pour.duration));
  // The bed fills between progress 0.02 and 0.64 and drops between 0.72 and 0.98, so it stands
  // full for a moment in between.
  const filled = smoothstep((progress - 0.02) / 0.62);
  const dropped = clamp01((progress - 0.72) / 0.26);

  sinkSource(pour, progress);
  // The block may go only when bed and obstacle have nearly full height, or a gap would show.
  // Clearing the field keeps later frames and the view's cleanup from removing it a second time.
  if (pour.coveredObj && filled >= 0.999) {
    removeSceneObject(pour.coveredObj);
    pour.coveredObj = null;
  }
  for (const grain of pour.particles) moveGrain(pour, grain, progress, delta);

  const { wash, targetObj, targetStartPosition } = pour;
  wash.scale.y = Math.max(0.01, filled);
  // While the bed grows, its centre rises along with its height, so the lower edge stays within
  // 0.01 of BED_FLOOR. The squared drop then pulls it down with the grains.
  wash.position.y = BED_FLOOR * (1 - filled) - look.bedDrop * dropped * dropped;
  wash.material.opacity = look.bedOpacity * filled * (1 - dropped) ** look.bedFade;
  if (targetObj && targetStartPosition) {
    // At filled = 1 the share is 1 as well, which puts the obstacle exactly in its slot at full
    // height.
    raiseObstacle(targetObj, targetStartPosition, OBSTACLE_SLIVER + (1 - OBSTACLE_SLIVER) * filled);
  }
  return progress >= 1;
}
