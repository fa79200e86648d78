/*
 * Runs one cycle per stealing hook, from 'begin' to 'finish' or 'cancel'. A cycle owns the hook's
 * contour, those of the tiles lit so far, and the scale of the hook's face before the squash.
 * Stages add and remove contours, while sync animates them by the time since the cycle began.
 * Contour textures are cached by the tile picture they were drawn from, and the contours share one
 * plane, so removing a contour frees only its material.
 */
import {
  AdditiveBlending,
  CanvasTexture,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  SRGBColorSpace,
  type Texture,
  type Vector3,
} from 'three';
import type { SceneObject } from '../../board/types';
import type { HookStealStage } from '../../piece/fall/piece-interaction-types';
import { blockLook } from '../../render/block-look';
import { FRONT_SIDE } from '../../render/fixed-block-visuals';
import type { CanvasMaker } from '../../render/textures/tile-canvas';
import { CONTOUR_SCALE, drawStealContour } from './hook-steal-contour';

export interface HookStealViewDeps {
  document: CanvasMaker;
}

/** Marks a stealing hook and the tiles that it has charged with contours of red light. */
export interface HookStealView {
  /** `owner` is the hook's object, `target` a tile's. */
  stage(kind: HookStealStage, owner: SceneObject, target: SceneObject | null | undefined, now: number): void;
  /** Once per frame; also lets go of whatever has left the scene. */
  sync(now: number): void;
  clear(): void;
  textures(): Texture[];
  geometry(): PlaneGeometry | null;
  /** After the renderer has gone: the next contour makes everything anew. */
  forgetResources(): void;
}

type Contour = Mesh<PlaneGeometry, MeshBasicMaterial>;

/**
 * One theft in progress. `front` and `baseScale` are both null if the hook has no front mesh; it
 * then gets a contour but no squash.
 */
interface StealCycle {
  readonly owner: SceneObject;
  readonly front: Mesh | null;
  readonly baseScale: Vector3 | null;
  readonly hookOutline: Contour;
  readonly tiles: Map<SceneObject, Contour>;
  /** In milliseconds. */
  readonly startedAt: number;
}

const CONTOUR_RENDER_ORDER = 90;
/**
 * Depth relative to the front mesh, since the contour becomes its child.
 */
const FACE_Z = 0.04;
/** In front of a box; in front of a flat obstacle. */
const BOX_Z = 0.56;
const FLAT_Z = 0.06;

/**
 * One full sine wave: smallest at 125 ms, largest at 375 ms, back to the base scale at 500 ms.
 */
const SQUASH_MS = 500;
/** From dim to bright; as long again back. */
const PULSE_MS = 1000;

const isMesh = (part: SceneObject): part is Mesh => (part as Mesh).isMesh;

/**
 * A mesh with several materials is judged by the one on its front side.
 */
function pictureOf({ material }: Mesh): Texture | null {
  const front = Array.isArray(material) ? material[FRONT_SIDE] : material;
  return (front as MeshBasicMaterial | undefined)?.map ?? null;
}

/**
 * A picture without a width, such as one not loaded yet, counts as none.
 */
function imageOf(texture: Texture | null): CanvasImageSource | null {
  const image = texture?.image as (CanvasImageSource & { width?: number }) | null | undefined;
  return image?.width ? image : null;
}

function removeContour(contour: Contour): void {
  contour.removeFromParent();
  contour.material.dispose();
}

export function createHookStealView({ document }: HookStealViewDeps): HookStealView {
  const cycles = new Map<SceneObject, StealCycle>();
  // Outlives the cycles, so a second theft of a tile with the same picture draws nothing new.
  const textures = new Map<Texture | 'fallback', CanvasTexture>();
  let plane: PlaneGeometry | null = null;

  function contourTexture(source: Texture | null): CanvasTexture {
    const image = imageOf(source);
    // A texture whose image isn't ready shares the plain square instead of being cached under its
    // own key; once the image is there, the next contour is drawn from it.
    const key = image && source ? source : 'fallback';
    let texture = textures.get(key);
    if (!texture) {
      texture = new CanvasTexture(drawStealContour(document, image));
      texture.colorSpace = SRGBColorSpace;
      textures.set(key, texture);
    }
    return texture;
  }

  // Hangs the contour on the front mesh, or on the object itself if it has none, so it moves and
  // scales with its parent.
  function createContour(obj: SceneObject): Contour {
    const face = blockLook(obj).blockFrontMesh;
    const body = face ?? obj.children.find(isMesh);
    const material = new MeshBasicMaterial({
      map: contourTexture(body ? pictureOf(body) : null),
      transparent: true,
      opacity: 0.8,
      depthTest: false,
      depthWrite: false,
      blending: AdditiveBlending,
    });
    plane ??= new PlaneGeometry(1, 1);
    const contour: Contour = new Mesh(plane, material);
    // The canvas is wider than the tile by its margins, 312 to 256 pixels, so the plane grows to
    // about 1.22 and the rim falls on the tile's edge.
    contour.scale.set(CONTOUR_SCALE, CONTOUR_SCALE, 1);
    contour.renderOrder = CONTOUR_RENDER_ORDER;
    const isBox = body?.geometry.type === 'BoxGeometry';
    contour.position.z = face ? FACE_Z : isBox ? BOX_Z : FLAT_Z;
    (face ?? obj).add(contour);
    return contour;
  }

  function removeTile(cycle: StealCycle, tile: SceneObject): void {
    const contour = cycle.tiles.get(tile);
    if (contour) removeContour(contour);
    cycle.tiles.delete(tile);
  }

  // Accepts undefined, so ending a theft that never began does nothing.
  function removeCycle(cycle: StealCycle | undefined): void {
    if (!cycle) return;
    const { owner, front, baseScale, hookOutline, tiles } = cycle;
    // Without this the face would keep whatever squash it had, and the next `begin` would take
    // that as its base.
    if (front && baseScale) front.scale.copy(baseScale);
    removeContour(hookOutline);
    for (const contour of tiles.values()) removeContour(contour);
    cycles.delete(owner);
  }

  // The old cycle has to end first: that restores the face's scale before it is cloned as the new
  // base.
  function begin(owner: SceneObject, startedAt: number): void {
    removeCycle(cycles.get(owner));
    const front = blockLook(owner).blockFrontMesh ?? null;
    cycles.set(owner, {
      owner,
      front,
      baseScale: front?.scale.clone() ?? null,
      hookOutline: createContour(owner),
      tiles: new Map(),
      startedAt,
    });
  }

  function advance(cycle: StealCycle, now: number): void {
    const { owner, front, baseScale, hookOutline, tiles, startedAt } = cycle;
    // A hook taken off its parent gets no further stage necessarily, so its tiles are cleared
    // here.
    if (!owner.parent) {
      removeCycle(cycle);
      return;
    }
    const age = now - startedAt;
    if (front && baseScale) {
      // The age is capped at one wave, so the squash runs once and the face then rests.
      const squash = Math.sin(2 * Math.PI * Math.min(1, age / SQUASH_MS));
      // Starts from the base each frame; multiplying the current scale would add up the squash.
      front.scale.copy(baseScale).multiplyScalar(1 - 0.055 * squash);
    }
    // Swings between 0.55 and 0.95, for example 0.75 at 500 ms. Tiles take the hook's value, so
    // they glow in step no matter when they were lit.
    const opacity = 0.55 + 0.4 * ((1 - Math.cos((Math.PI * age) / PULSE_MS)) / 2);
    hookOutline.material.opacity = opacity;
    for (const [tile, contour] of tiles) {
      if (tile.parent) contour.material.opacity = opacity;
      else removeTile(cycle, tile);
    }
  }

  return {
    // 'begin', 'finish' and 'cancel' work without a target. Other stages need both a running cycle
    // and a target; 'light' adds a contour once per tile, and the rest, such as 'drain', take it
    // away.
    stage(kind, owner, target, now) {
      const cycle = cycles.get(owner);
      if (kind === 'begin') begin(owner, now);
      else if (kind === 'finish' || kind === 'cancel') removeCycle(cycle);
      else if (!cycle || !target) return;
      else if (kind !== 'light') removeTile(cycle, target);
      else if (!cycle.tiles.has(target)) cycle.tiles.set(target, createContour(target));
    },
    sync(now) {
      for (const cycle of cycles.values()) advance(cycle, now);
    },
    clear() {
      for (const cycle of cycles.values()) removeCycle(cycle);
    },
    textures: () => [...textures.values()],
    geometry: () => plane,
    // Only the references go; contours in the scene keep their texture and plane until removed.
    forgetResources() {
      textures.clear();
      plane = null;
    },
  };
}
