/*
 * Replaces a destroyed block with a short burst: shards, a flash and, on request, the block's own
 * face, gathered in one group at the block's old place. killBlock builds the burst, removes the
 * block and enters the burst in the live list and in the capture effects; updateDyingBlocks then
 * moves it on with each call and drops it when its time is up. In versus and co-op mode a kill
 * also asks for a picture of the board, taken in a microtask. The time given to updateDyingBlocks
 * must come from the same clock as deps.performance, which stamps the start.
 */
import { BoxGeometry, Group, type Material, Mesh, MeshStandardMaterial, type Sprite } from 'three';
import {
  BLOCK_DEFS,
  CURSED_STATUE_BLOCK_TYPE,
  LAVA_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import { matchStream } from '../../runtime/lobby-window';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { BlockType, SceneObject } from '../board/types';
import { blockLook } from '../render/block-look';
import { createBreakFlash } from './break-flash';
import {
  type CapturedBreak,
  createVersusMatchCaptureEffects,
  type VersusMatchCaptureEffects,
} from './versus-match-capture-effects';

/** How long a destroyed block takes to break. */
export const MATCH_BREAK_DURATION_MS = 620;

interface Shard {
  mesh: Mesh<BoxGeometry, MeshStandardMaterial>;
  vx: number;
  vy: number;
  vz: number;
  /** Radians per update. */
  spinX: number;
  spinY: number;
  spinZ: number;
}

/** One block that is breaking. */
export interface BlockBurst extends CapturedBreak {
  readonly group: Group;
  readonly shards: readonly Shard[];
  readonly flash: Sprite;
  /** The block's own face, popping out of the burst. */
  readonly burstArt: SceneObject | null;
  readonly burstArtMaterials: readonly Material[];
}

export interface BlockDeathEffectsDeps
  extends Pick<RuntimeEnvironment, 'window' | 'performance' | 'enqueueMicrotask'> {
  /**
   * Must give a fresh object on each call, because createArt replaces its materials, disposes of
   * the unshared ones and adds it to the burst's group.
   */
  createBlockGroup(type: BlockType): SceneObject;
  removeSceneObject(obj: SceneObject): void;
  /** Materials that other blocks use, too. */
  sharedMaterials: ReadonlySet<Material>;
  _destroyVersusParasitesForHostObject(obj: SceneObject): void;
  scene: SceneObject;
  isVersusMode(): boolean;
  isCoopMode(): boolean;
}

/** The one way in which a destroyed block leaves the board. */
export interface BlockDeathEffects {
  /** The live list. Earthquakes and the solo save wait until it is empty. */
  readonly dyingBlocks: BlockBurst[];
  readonly SHARD_GEO: BoxGeometry;
  readonly matchCaptureEffects: VersusMatchCaptureEffects;
  /** Takes the object off the scene and lets it burst. The cell on the board is the caller's. */
  killBlock(obj: SceneObject, options?: { artBurst?: boolean }): void;
  /** Once per frame. */
  updateDyingBlocks(now: number): void;
  /** Ends every burst at once. */
  releaseSceneEffects(): void;
}

const SHARD_COUNT = 14;
const STONE_COLORS = [0xa8b1bd, 0xc7d0da, 0x6e7886];
const OBSTACLE_COLORS: ReadonlyMap<BlockType, number> = new Map([
  [WOODEN_CRATE_BLOCK_TYPE, 0xb9783c],
  [LAVA_BLOCK_TYPE, 0xff5a24],
  [STEEL_BLOCK_TYPE, 0xb8c2cc],
  [CURSED_STATUE_BLOCK_TYPE, 0x7a3aaa],
]);
const RUBBLE_COLOR = 0x9ea8b4;

const ART_Z = 0.6;
/** Over everything on the board. */
const ART_RENDER_ORDER = 120;
/** The share of the time for which the art stays whole. */
const ART_HOLD = 0.12;

/** What flies when a block of this type breaks, as 24-bit RGB. */
const breakColor = (type: BlockType): number =>
  BLOCK_DEFS[type]?.color ?? OBSTACLE_COLORS.get(type) ?? RUBBLE_COLOR;

function shardMaterial(color: number, emissiveIntensity: number): MeshStandardMaterial {
  return new MeshStandardMaterial({
    color,
    emissive: color,
    emissiveIntensity,
    roughness: 0.46,
    metalness: 0.08,
    transparent: true,
    depthWrite: false,
  });
}

/**
 * Spreads the shards evenly round a circle and varies the rest by index, without random numbers.
 * Shard 0 starts at x 0.08, y 0 and z 0.08 and heads right with vx 0.48 and vy 0.22.
 */
function createShard(geometry: BoxGeometry, material: MeshStandardMaterial, index: number): Shard {
  const mesh = new Mesh(geometry, material);
  const angle = (2 * Math.PI * index) / SHARD_COUNT;
  const radius = 0.08 + 0.035 * (index % 4);
  const speed = 0.48 + 0.08 * (index % 5);
  mesh.position.set(radius * Math.cos(angle), radius * Math.sin(angle), 0.08 + 0.025 * (index % 3));
  mesh.rotation.set(0.7 * index, 0.43 * index, 0.31 * index);
  return {
    mesh,
    vx: speed * Math.cos(angle),
    vy: speed * Math.sin(angle) + 0.22,
    vz: 0.18 + 0.04 * (index % 4),
    spinX: 0.08 + 0.006 * index,
    spinY: 0.11 + 0.005 * index,
    spinZ: 0.09 + 0.007 * index,
  };
}

/** One step of the way; the fade and the size follow the clock instead. */
function advanceShards({ shards }: BlockBurst, progress: number, ease: number): void {
  // Halfway through, 0.5 ** 1.35 is about 0.39, so the shards are still about 61 percent opaque.
  const opacity = Math.max(0, 1 - progress ** 1.35);
  // The sine swells the shards in the middle and the last term shrinks them: 1 at the start, 1.175
  // halfway, 0.45 at the end.
  const scale = 1 + 0.45 * Math.sin(Math.PI * progress) - 0.55 * progress;
  for (const { mesh, vx, vy, vz, spinX, spinY, spinZ } of shards) {
    mesh.position.x += 0.018 * vx;
    // The downward pull grows with ease from 0 to 1 and so bends the path over time.
    mesh.position.y += 0.018 * vy - 0.01 * ease;
    mesh.position.z += 0.01 * vz;
    mesh.rotation.x += spinX;
    mesh.rotation.y += spinY;
    mesh.rotation.z += spinZ;
    mesh.scale.setScalar(scale);
    mesh.material.opacity = opacity;
  }
}

function advanceArt({ burstArt, burstArtMaterials }: BlockBurst, progress: number, ease: number): void {
  if (!burstArt) return;
  // Whole up to 0.12, then a straight line down to 0: at progress 0.56 it is 1 - 0.44 / 0.88 =
  // 0.5.
  const opacity = progress < ART_HOLD ? 1 : Math.max(0, 1 - (progress - ART_HOLD) / (1 - ART_HOLD));
  for (const material of burstArtMaterials) material.opacity = opacity;
  burstArt.scale.setScalar(1 + 1.15 * ease);
  burstArt.rotation.z = 0.22 * Math.sin(Math.PI * progress);
}

export function createBlockDeathEffects(deps: BlockDeathEffectsDeps): BlockDeathEffects {
  const { scene, removeSceneObject } = deps;
  const dyingBlocks: BlockBurst[] = [];
  const geometry = new BoxGeometry(0.18, 0.18, 0.12);
  const breakFlash = createBreakFlash();
  const matchCaptureEffects = createVersusMatchCaptureEffects();
  let captureRequested = false;

  /** All breaks of one wave go out to the rivals in a single picture of the board. */
  function requestCapture(): void {
    // While a microtask waits, further breaks need no second one, since the picture is taken after
    // them.
    if (captureRequested || !(deps.isVersusMode() || deps.isCoopMode())) return;
    captureRequested = true;
    deps.enqueueMicrotask(() => {
      // Cleared before the capture, so that a capture that throws does not block all later ones.
      captureRequested = false;
      matchStream(deps.window)?.captureNow(deps.performance.now());
    });
  }

  /** The block's face with materials of its own, so that it can fade. */
  function createArt(type: BlockType): { art: SceneObject; materials: Material[] } {
    const art = deps.createBlockGroup(type);
    const materials: Material[] = [];
    const ownCopy = (material: Material): Material => {
      const copy = material.clone();
      Object.assign(copy, { transparent: true, opacity: 1, depthWrite: false, depthTest: false });
      // The copy takes this material's place here, but a shared one must live on for the other
      // blocks.
      if (!deps.sharedMaterials.has(material)) material.dispose();
      materials.push(copy);
      return copy;
    };
    art.traverse((part) => {
      const mesh = part as Mesh;
      if (!mesh.isMesh) return;
      mesh.material = Array.isArray(mesh.material) ? mesh.material.map(ownCopy) : ownCopy(mesh.material);
      mesh.renderOrder = ART_RENDER_ORDER;
    });
    art.position.set(0, 0, ART_Z);
    art.rotation.set(0, 0, 0);
    return { art, materials };
  }

  return {
    dyingBlocks,
    SHARD_GEO: geometry,
    matchCaptureEffects,
    killBlock(obj, { artBurst = false } = {}) {
      // Runs first, while obj is still in the scene; its type, position and rotation are likewise
      // read before removeSceneObject.
      deps._destroyVersusParasitesForHostObject(obj);
      const type = blockLook(obj).typeIdx ?? 0;
      const group = new Group();
      group.position.copy(obj.position);
      group.rotation.copy(obj.rotation);
      scene.add(group);

      // The face is made only for a whole, non-negative type; otherwise the burst has shards and
      // flash alone.
      const burstArt = artBurst && Number.isInteger(type) && type >= 0 ? createArt(type) : null;
      if (burstArt) group.add(burstArt.art);

      const color = breakColor(type);
      const materials = STONE_COLORS.map((stone) => shardMaterial(stone, 0.015));
      materials.push(shardMaterial(color, 0.06));
      // Four materials serve the 14 shards in turn: indices 3, 7 and 11 take the block's colour,
      // the others a stone colour. They are made anew for each burst, because the fade writes
      // their opacity.
      const shards = Array.from({ length: SHARD_COUNT }, (_, index) =>
        createShard(geometry, materials[index % materials.length], index),
      );
      const flash = breakFlash.create(color);
      group.add(flash, ...shards.map(({ mesh }) => mesh));

      removeSceneObject(obj);

      // versusSprite carries the colour as six hex digits: 0xff5a24 gives match:ff5a24, and the
      // padding keeps leading zeros, as in 0x00ff00.
      const burst: BlockBurst = {
        group,
        shards,
        flash,
        burstArt: burstArt?.art ?? null,
        burstArtMaterials: burstArt?.materials ?? [],
        startMs: deps.performance.now(),
        duration: MATCH_BREAK_DURATION_MS,
        versusSprite: `match:${color.toString(16).padStart(6, '0')}`,
      };
      dyingBlocks.push(burst);
      matchCaptureEffects.add(burst);
      requestCapture();
    },
    updateDyingBlocks(now) {
      // Runs backwards, so that splice shifts only entries already handled.
      for (let index = dyingBlocks.length - 1; index >= 0; index--) {
        const burst = dyingBlocks[index];
        const progress = Math.min(1, (now - burst.startMs) / burst.duration);
        if (progress >= 1) {
          removeSceneObject(burst.group);
          dyingBlocks.splice(index, 1);
          continue;
        }
        // Fast at first, then slower: halfway in time, ease is already 0.75.
        const ease = 1 - (1 - progress) ** 2;
        advanceShards(burst, progress, ease);
        advanceArt(burst, progress, ease);
        breakFlash.advance(burst.flash, progress);
        // Comes on top of each part's own scale, peaks at 1.12 halfway and returns to 1.
        burst.group.scale.setScalar(1 + 0.12 * Math.sin(Math.PI * progress));
      }
    },
    releaseSceneEffects() {
      for (const { group } of dyingBlocks) removeSceneObject(group);
      // Emptied in place, because the returned object exposes this same array.
      dyingBlocks.length = 0;
    },
  };
}
