/*
 * Keeps one glowing sprite over each hook while hooks are protected, and passes the stages of a
 * theft on to the steal view. Each sync collects the hooks that should be covered, removes bubbles
 * from the others, then creates or animates the rest. A bubble and its pulse deadline are stored
 * in the hook's `userData`, while a set of owners remembers which hooks have one. The forcefield
 * picture is drawn once, on first need, and shared by the bubbles.
 */
import {
  AdditiveBlending,
  type BufferGeometry,
  CanvasTexture,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  type Texture,
} from 'three';
import { HOOK_TYPE } from '../../../rules/block-table';
import type { Grid, SceneObject } from '../../board/types';
import type { HookStealStage } from '../../piece/fall/piece-interaction-types';
import type { FallingPiece } from '../../piece/types';
import type { CanvasMaker } from '../../render/textures/tile-canvas';
import { createHookStealView } from './hook-steal-view';

export interface HookShieldViewDeps {
  document: CanvasMaker;
  getScene(): SceneObject | null;
}

export interface HookShieldState {
  /** Whether hooks are kept from stealing. */
  active: boolean;
  /**
   * The falling piece; it is looked at in addition to the grid, and null when there is none.
   */
  current: Pick<FallingPiece, 'type' | 'obj'> | null;
  grid: Grid;
  /** In milliseconds of the page's clock, as everywhere in this view. */
  now: number;
}

/** The bubble over every hook that is kept from stealing, and the contours of those that steal. */
export interface HookShieldView {
  /** Lets the bubble swell: it has just held off a theft. */
  pulse(owner: SceneObject, now: number): void;
  stageSteal(
    kind: HookStealStage,
    owner: SceneObject,
    target: SceneObject | null | undefined,
    total: number,
    now: number,
  ): void;
  /** Once per frame, and whenever the protection changes. */
  sync(state: HookShieldState): void;
  clear(): void;
  /** What the renderer has to free; null or empty before the first use. */
  texture(): Texture | null;
  stealTextures(): Texture[];
  stealGeometry(): BufferGeometry | null;
  spriteGeometry(): BufferGeometry | null;
  /** After the renderer has gone: the next bubble and the next contour make everything anew. */
  forgetTexture(): void;
  ownerCount(): number;
}

const PULSE_MS = 520;
const BUBBLE_Z = 0.76;
const BUBBLE_RENDER_ORDER = 44;

const TEXTURE_SIZE = 256;
/**
 * Offsets run from radius 58 to 124, so 0.9 lies at 58 + 0.9 * 66 = 117.4 pixels. Both ends are
 * fully transparent, which keeps the middle clear and lets the halo fade out before the canvas
 * edge at 128.
 */
const HALO = [
  [0, 'rgba(34,132,255,0)'],
  [0.72, 'rgba(72,177,255,.12)'],
  [0.9, 'rgba(86,207,255,.55)'],
  [1, 'rgba(185,244,255,0)'],
] as const;
const ARC_COUNT = 8;

function drawForcefield(document: CanvasMaker): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = TEXTURE_SIZE;
  canvas.height = TEXTURE_SIZE;
  const context = canvas.getContext('2d')!;
  const middle = TEXTURE_SIZE / 2;

  const halo = context.createRadialGradient(middle, middle, 58, middle, middle, 124);
  for (const [offset, color] of HALO) halo.addColorStop(offset, color);
  context.fillStyle = halo;
  context.fillRect(0, 0, TEXTURE_SIZE, TEXTURE_SIZE);

  context.strokeStyle = 'rgba(174,239,255,.9)';
  context.lineWidth = 7;
  context.beginPath();
  context.arc(middle, middle, 104, 0, 2 * Math.PI);
  context.stroke();

  context.strokeStyle = 'rgba(49,139,255,.62)';
  context.lineWidth = 3;
  for (let index = 0; index < ARC_COUNT; index++) {
    // Eight arcs start 0.785 radians apart and are 0.54 long, leaving gaps of about 0.245.
    const start = (2 * Math.PI * index) / ARC_COUNT + 0.08;
    context.beginPath();
    context.arc(middle, middle, 90, start, start + 0.54);
    context.stroke();
  }
  return canvas;
}

export function createHookShieldView({ document, getScene }: HookShieldViewDeps): HookShieldView {
  const stealView = createHookStealView({ document });
  // Hooks that have a bubble now. It must change together with `userData.hookShieldVisual`, or
  // bubbles would be missed when they are to be removed.
  const owners = new Set<SceneObject>();
  /** Of the present sync; one set for all frames. */
  const visible = new Set<SceneObject>();
  let texture: CanvasTexture | null = null;
  let spriteGeometry: BufferGeometry | null = null;

  const bubbleOf = (owner: SceneObject) => owner.userData.hookShieldVisual as Sprite | undefined;

  // Draws the picture on the first call only; later bubbles reuse the texture until
  // `forgetTexture` drops it.
  function forcefield(): CanvasTexture {
    if (!texture) {
      texture = new CanvasTexture(drawForcefield(document));
      texture.colorSpace = SRGBColorSpace;
    }
    return texture;
  }

  // Returns the hook's bubble, making it if needed, or null while there is no scene. Nothing is
  // recorded in that case, so a later sync tries again.
  function ensureBubble(owner: SceneObject): Sprite | null {
    const present = bubbleOf(owner);
    if (present) return present;
    const scene = getScene();
    if (!scene) return null;
    const bubble = new Sprite(
      new SpriteMaterial({
        map: forcefield(),
        transparent: true,
        opacity: 0.78,
        depthTest: false,
        blending: AdditiveBlending,
      }),
    );
    // In three.js all sprites share one geometry, so any bubble's will do here.
    spriteGeometry = bubble.geometry;
    bubble.scale.setScalar(1.32);
    bubble.position.set(owner.position.x, owner.position.y, BUBBLE_Z);
    bubble.renderOrder = BUBBLE_RENDER_ORDER;
    bubble.userData.environmentalProtectionVisual = true;
    // The bubble is a child of the scene, not of the hook, so it doesn't move along by itself;
    // `advance` copies the position on every sync.
    scene.add(bubble);
    owner.userData.hookShieldVisual = bubble;
    owners.add(owner);
    return bubble;
  }

  // Frees the bubble's own material but not its map, which other bubbles still use.
  function removeBubble(owner: SceneObject): void {
    const bubble = bubbleOf(owner);
    bubble?.removeFromParent();
    bubble?.material.dispose();
    delete owner.userData.hookShieldVisual;
    owners.delete(owner);
  }

  // Refills the shared set. Without protection it stays empty, and sync then removes every bubble.
  // Being a set, it holds a hook once even if it is both the current piece and in the grid.
  function findVisible({ active, current, grid }: HookShieldState): void {
    visible.clear();
    if (!active) return;
    if (current?.type === HOOK_TYPE) visible.add(current.obj);
    for (const cells of grid) {
      for (const cell of cells) if (cell?.type === HOOK_TYPE && cell.obj) visible.add(cell.obj);
    }
  }

  function advance(owner: SceneObject, now: number): void {
    const bubble = ensureBubble(owner);
    if (!bubble) return;
    const pulseUntil = (owner.userData.hookShieldPulseUntil as number | undefined) ?? 0;
    // Falls from 1 to 0 over the pulse: after a pulse at 1000 the deadline is 1520, so at 1260
    // this is 0.5 and adds 0.1 to the scale. A hook that was never pulsed has deadline 0 and gets
    // 0.
    const blocked = Math.min(1, Math.max(0, (pulseUntil - now) / PULSE_MS));
    // A slow breath between 0 and 1, about 1.4 seconds long. It moves the scale between 1.25 and
    // 1.32; a fresh pulse can lift that to 1.52.
    const idle = (Math.sin(0.0045 * now) + 1) / 2;
    bubble.scale.setScalar(1.25 + 0.07 * idle + 0.2 * blocked);
    bubble.material.opacity = 0.62 + 0.18 * idle + 0.2 * blocked;
    bubble.position.set(owner.position.x, owner.position.y, BUBBLE_Z);
  }

  return {
    // Stores the deadline before asking for a bubble, so the swelling still shows if the scene
    // appears in time. Another pulse restarts it at full strength instead of adding up.
    pulse(owner, now) {
      owner.userData.hookShieldPulseUntil = now + PULSE_MS;
      ensureBubble(owner);
    },
    stageSteal: (kind, owner, target, _total, now) => stealView.stage(kind, owner, target, now),
    sync(state) {
      stealView.sync(state.now);
      findVisible(state);
      // Removing an entry from a set while looping over it is allowed in JavaScript; the remaining
      // owners are still visited.
      for (const owner of owners) if (!visible.has(owner)) removeBubble(owner);
      for (const owner of visible) advance(owner, state.now);
    },
    clear() {
      for (const owner of owners) removeBubble(owner);
      stealView.clear();
    },
    texture: () => texture,
    stealTextures: stealView.textures,
    stealGeometry: stealView.geometry,
    spriteGeometry: () => spriteGeometry,
    // Lets go of the references without disposing them. Bubbles that already exist keep their old
    // map until they are removed.
    forgetTexture() {
      texture = null;
      spriteGeometry = null;
      stealView.forgetResources();
    },
    ownerCount: () => owners.size,
  };
}
