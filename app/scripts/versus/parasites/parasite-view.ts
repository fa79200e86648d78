/*
 * Draws the parasites: it makes their sprites and textures, and on each update moves every entry
 * according to its phase. A falling one eases down onto its block and becomes attached, a draining
 * one shows a second picture for a while and becomes attached again, and those that missed or were
 * released leave the screen and are removed. The view writes phases and times into the entries
 * themselves, which the session's timers then rely on. Textures are made at first use and shared
 * until they are released or forgotten.
 */
import { type Scene, Sprite, SpriteMaterial, SRGBColorSpace, type Texture, Vector3 } from 'three';
import type { SceneObject, ScenePoint } from '../../game/board/types';
import { disposeSprite } from '../../game/effects/effect-sprites';
import { clamp01 } from '../../rules/numbers';
import type { Parasite } from './parasite-types';

export interface ParasiteTextures {
  wait: Texture;
  drain: Texture;
}

export interface ParasiteViewDeps {
  document: Pick<Document, 'createElement'>;
  getScene(): Pick<Scene, 'add'>;
  /** A picture of the game; it may come later. */
  loadTexture(address: string): Texture;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
  scale: number;
}

export interface ParasiteFrame {
  cellPos(row: number, col: number): ScenePoint;
  rows: number;
  removeEntry(entry: Parasite, options?: { notify?: boolean }): unknown;
  fadeMs: number;
  holdMs: number;
}

/** What is seen of the parasites on the board. */
export interface ParasiteView {
  textures(boosted?: boolean): ParasiteTextures;
  createSprite(texture: unknown, opacity?: number): Sprite;
  createShadowSprite(): Sprite;
  /** Places it on its block; false when that is gone. */
  position(entry: Parasite): boolean;
  disposeEntry(entry: Parasite): void;
  /** Those made so far. */
  allTextures(): Texture[];
  /** For whoever has disposed them. */
  forgetTextures(): void;
  releaseTextures(): void;
  /** Once per gameplay frame; `now` in milliseconds. */
  update(entries: readonly Parasite[], now: number, deltaSeconds: number, frame: ParasiteFrame): void;
}

const PICTURES = {
  plain: { wait: 'assets/parasite_wait.png', drain: 'assets/parasite_drain.png' },
  boosted: { wait: 'assets/parasite_wait_boost.png', drain: 'assets/parasite_drain_boost.png' },
} as const;
type Breed = keyof typeof PICTURES;

const BODY_ORDER = 120;
/**
 * One below the body: without a depth test it is this order that puts the shadow beneath.
 */
const SHADOW_ORDER = 119;
const SHADOW_COLOR = 0x05010a;
const RESTING_SHADOW = 0.34;
const BODY_Z = 0.82;
const SHADOW_Z = 0.76;
/**
 * One that misses takes longer: with a fall of 1000 ms it is gone after 1350.
 */
const FALL_AWAY_FACTOR = 1.35;
const SETTLE_MS = 360;
const RELEASE_SECONDS = 1.12;
/** How far below the bottom row a parasite is gone. */
const EXIT_DEPTH = 3;

/**
 * Eases from 0 to 1 with a gentle start and end, and passes 0.5 in the middle. Expects a `p`
 * within 0 to 1.
 */
const smooth = (p: number): number => p * p * (3 - 2 * p);

function drawShadow(document: ParasiteViewDeps['document']): HTMLCanvasElement {
  const canvas = document.createElement('canvas') as HTMLCanvasElement;
  canvas.width = 128;
  canvas.height = 128;
  const context = canvas.getContext('2d');
  // Without a 2D context the canvas stays blank, so the shadow isn't seen but the sprites still
  // work.
  if (!context) return canvas;
  const gradient = context.createRadialGradient(64, 64, 3, 64, 64, 58);
  gradient.addColorStop(0, 'rgba(0,0,0,.7)');
  gradient.addColorStop(0.36, 'rgba(0,0,0,.42)');
  gradient.addColorStop(0.72, 'rgba(0,0,0,.13)');
  gradient.addColorStop(1, 'rgba(0,0,0,0)');
  context.fillStyle = gradient;
  context.fillRect(0, 0, 128, 128);
  return canvas;
}

export function createVersusParasiteView(deps: ParasiteViewDeps): ParasiteView {
  const pairs = new Map<Breed, ParasiteTextures>();
  let shadow: Texture | null = null;
  // Shared by all lookups: the place that `findHost` answers holds good only until its next call.
  const hostPlace = new Vector3();

  function textures(boosted = false): ParasiteTextures {
    const breed: Breed = boosted ? 'boosted' : 'plain';
    // Each breed is loaded once and kept, so the sprites of all its swarms share the two textures.
    let pair = pairs.get(breed);
    if (!pair) {
      pair = {
        wait: deps.loadTexture(PICTURES[breed].wait),
        drain: deps.loadTexture(PICTURES[breed].drain),
      };
      for (const texture of [pair.wait, pair.drain]) texture.colorSpace = SRGBColorSpace;
      pairs.set(breed, pair);
    }
    return pair;
  }

  function addSprite(texture: Texture, opacity: number, renderOrder: number, color = 0xffffff): Sprite {
    // Every sprite has a material of its own, because opacity and rotation are set on the material
    // and differ between parasites. Without the depth test the sprites aren't hidden behind
    // blocks.
    const material = new SpriteMaterial({
      map: texture,
      color,
      opacity,
      transparent: true,
      depthTest: false,
      depthWrite: false,
    });
    const sprite = new Sprite(material);
    sprite.renderOrder = renderOrder;
    deps.getScene().add(sprite);
    return sprite;
  }

  /** Where the block is now, tilted and shaken as it may be. */
  function findHost(entry: Parasite): Vector3 | null {
    const obj: SceneObject | undefined = entry.host?.obj;
    // An object without a parent has been taken off the board, which counts the same as having no
    // host.
    return obj?.parent ? obj.getWorldPosition(hostPlace) : null;
  }

  function placeShadow(
    { shadowSprite }: Parasite,
    x: number,
    y: number,
    z: number,
    width: number,
    height: number,
    opacity: number,
  ): void {
    shadowSprite.position.set(x, y, z);
    shadowSprite.scale.set(width, height, 1);
    shadowSprite.material.opacity = opacity;
  }

  function position(entry: Parasite): boolean {
    const host = findHost(entry);
    if (!host) return false;
    const { waitSprite, drainSprite, baseScale } = entry;
    waitSprite.position.set(host.x + (entry.offsetX || 0), host.y + (entry.offsetY || 0), host.z + BODY_Z);
    drainSprite.position.copy(waitSprite.position);
    const { x, y } = waitSprite.position;
    // The fall ends with these same shadow values. Changing them in one place alone would make the
    // shadow jump at the landing.
    placeShadow(
      entry,
      x + 0.07,
      y - 0.1,
      host.z + SHADOW_Z,
      0.66 * baseScale,
      0.28 * baseScale,
      RESTING_SHADOW,
    );
    return true;
  }

  /** True when it has flown off. */
  function flyOff(entry: Parasite, now: number, delta: number, floorY: number): boolean {
    // In seconds, unlike the other times, to match the speeds.
    const elapsed = Math.max(0, (now - (entry.releaseStartedAt ?? now)) / 1000);
    // Fully visible for 0.65 seconds, then fading to 0 at 1.1, just before the flight ends at
    // 1.12.
    const opacity = Math.max(0, 1 - Math.max(0, elapsed - 0.65) / 0.45);
    for (const sprite of [entry.waitSprite, entry.drainSprite]) {
      sprite.position.x += (entry.releaseVx ?? 0) * delta;
      // The upward speed shrinks by 11.6 each second: one that starts with 1.16 turns downwards
      // after 0.1 seconds.
      sprite.position.y += ((entry.releaseVy ?? 0) - 11.6 * elapsed) * delta;
      sprite.material.rotation += (entry.releaseSpin ?? 0) * delta;
      sprite.material.opacity = opacity;
    }
    return elapsed >= RELEASE_SECONDS || entry.waitSprite.position.y < floorY - EXIT_DEPTH;
  }

  /** True when it has fallen past the board. */
  function fallAway(entry: Parasite, now: number): boolean {
    const { waitSprite, drainSprite, fallStartedAt = now, fallDuration = 1, startY = 0, exitY = 0 } = entry;
    const p = clamp01((now - fallStartedAt) / (FALL_AWAY_FACTOR * fallDuration));
    // Two full swings from side to side, which die out as `p` nears 1.
    const x = (entry.missX ?? 0) + Math.sin(4 * Math.PI * p + (entry.fallPhase ?? 0)) * 0.2 * (1 - p);
    const y = startY + (exitY - startY) * smooth(p);
    waitSprite.position.x = x;
    waitSprite.position.y = y;
    drainSprite.position.copy(waitSprite.position);
    // Stays opaque for the first 62 percent of the way and then fades: at `p` = 0.81 the opacity
    // is 0.5, at 1 it is 0.
    const opacity = p < 0.62 ? 1 : Math.max(0, 1 - (p - 0.62) / 0.38);
    waitSprite.material.opacity = opacity;
    entry.shadowSprite.position.set(x + 0.12, y - 0.24, waitSprite.position.z - 0.06);
    entry.shadowSprite.material.opacity = 0.24 * opacity;
    return p >= 1;
  }

  function fall(entry: Parasite, host: Vector3, now: number): void {
    const { waitSprite, baseScale, fallStartedAt = now, fallDuration = 1, startY = host.y } = entry;
    const phase = entry.fallPhase ?? 0;
    // Stays 0 until the parasite's own start, which may lie ahead, so the later ones of a swarm
    // wait above the board.
    const p = clamp01((now - fallStartedAt) / fallDuration);
    // Fast at first and slow towards the landing: halfway through the time, about 79 percent of
    // the height is behind it.
    const eased = 1 - (1 - p) ** 2.25;
    // Runs from 1 to 0 and takes the swinging, the tilt and the shadow's distance with it.
    const air = (1 - p) ** 0.72;
    const wobble =
      Math.sin(4.4 * Math.PI * p + phase) * 0.2 * air + Math.sin(1.35 * Math.PI * p) * (entry.sway ?? 0);
    const x = host.x + entry.offsetX + wobble;
    // Aims at the block's present place in each frame, so the parasite still lands on it when the
    // block moves meanwhile.
    const y = startY + (host.y + entry.offsetY - startY) * eased;
    waitSprite.position.set(x, y, host.z + BODY_Z);
    entry.drainSprite.position.copy(waitSprite.position);
    waitSprite.material.rotation = Math.sin(4.4 * Math.PI * p + phase) * 0.12 * air;
    // Stays 0 for the first 52 percent of the fall and then grows to 1. The body shrinks from 1.5
    // times its base size to 1, while the shadow draws together and darkens to its resting state.
    const near = smooth(clamp01((p - 0.52) / 0.48));
    const size = baseScale * (1.5 - 0.5 * near);
    waitSprite.scale.set(size, size, 1);
    placeShadow(
      entry,
      x + 0.32 * air + 0.07,
      y - (0.48 * air + 0.1),
      host.z + SHADOW_Z,
      baseScale * (1.16 - 0.5 * near),
      baseScale * (0.5 - 0.22 * near),
      0.17 + 0.17 * near,
    );
    if (p < 1) return;
    // From here on the session counts it towards a drain, starting from 0, so the time of the fall
    // isn't charged.
    entry.phase = 'attached';
    entry.settleStartedAt = now;
    entry.drainElapsedMs = 0;
  }

  function showDrain(entry: Parasite, now: number, { fadeMs, holdMs }: ParasiteFrame): void {
    const { drainSprite, baseScale } = entry;
    // Fading in, holding and fading out. With a fade of 200 and a hold of 600 the length is 1000,
    // and the opacity is 0.5 at 100, 1 at 500 and 0.5 again at 900.
    const length = 2 * fadeMs + holdMs;
    // A saved game doesn't tell when a drain began: it counts as shown.
    const elapsed = entry.drainStartedAt === undefined ? length : Math.max(0, now - entry.drainStartedAt);
    if (elapsed >= length) {
      entry.phase = 'attached';
      drainSprite.material.opacity = 0;
      return;
    }
    drainSprite.material.opacity = clamp01(Math.min(elapsed, length - elapsed) / fadeMs);
    const size = baseScale * (1 + 0.1 * Math.sin(0.028 * elapsed));
    drainSprite.scale.set(size, size, 1);
  }

  function sit(entry: Parasite, index: number, now: number, frame: ParasiteFrame): void {
    // Done first in each frame, so the parasite follows a moving block. The answer isn't needed,
    // as `update` has just found the host.
    position(entry);
    const { waitSprite, baseScale, settleStartedAt } = entry;
    // Without a landing time the settling counts as over, and there is no bounce.
    const q = settleStartedAt === undefined ? 1 : Math.min(1, (now - settleStartedAt) / SETTLE_MS);
    // A bounce that dies out within the settling time: at a sixth of it the body is about 18
    // percent larger.
    const bounce = q < 1 ? Math.sin(3 * Math.PI * q) * (1 - q) * 0.22 : 0;
    // The index shifts the slow breathing, so that neighbours in the list don't swell in unison.
    const size = baseScale * (1 + bounce + Math.sin(0.004 * now + index) * 0.025);
    waitSprite.scale.set(size, size, 1);
    if (entry.phase === 'draining') showDrain(entry, now, frame);
    else entry.drainSprite.material.opacity = 0;
  }

  const allTextures = (): Texture[] => [
    ...[...pairs.values()].flatMap(({ wait, drain }) => [wait, drain]),
    ...(shadow ? [shadow] : []),
  ];

  function forgetTextures(): void {
    // Lets go of the textures without disposing them; the next use makes new ones.
    pairs.clear();
    shadow = null;
  }

  return {
    textures,
    position,
    allTextures,
    forgetTextures,
    createSprite(texture, opacity = 1) {
      const sprite = addSprite(texture as Texture, opacity, BODY_ORDER);
      sprite.scale.set(deps.scale, deps.scale, 1);
      return sprite;
    },
    createShadowSprite() {
      // Drawn once, when the first parasite needs it, and then shared by all shadows.
      shadow ??= deps.textureFromCanvas(drawShadow(deps.document));
      return addSprite(shadow, RESTING_SHADOW, SHADOW_ORDER, SHADOW_COLOR);
    },
    disposeEntry({ waitSprite, drainSprite, shadowSprite }) {
      for (const sprite of [waitSprite, drainSprite, shadowSprite]) if (sprite) disposeSprite(sprite);
    },
    releaseTextures() {
      // Disposes first, since the references are gone after `forgetTextures`.
      for (const texture of allTextures()) texture.dispose();
      forgetTextures();
    },
    update(entries, now, deltaSeconds, frame) {
      const floorY = frame.cellPos(frame.rows - 1, 0).y;
      // From the last to the first: entries leave the list on the way.
      for (let index = entries.length - 1; index >= 0; index -= 1) {
        const entry = entries[index]!;
        if (entry.phase === 'releasing') {
          // Silent, because the source was already told when the release began.
          if (flyOff(entry, now, deltaSeconds, floorY)) frame.removeEntry(entry, { notify: false });
        } else if (entry.phase === 'falling_away') {
          // One that missed never sat on a block, so its end is no news for the attacker.
          if (fallAway(entry, now)) frame.removeEntry(entry, { notify: false });
        } else {
          const host = findHost(entry);
          // The block is gone and its parasite with it. This removal does notify, so the attacker
          // learns when it was the last of its swarm.
          if (!host) frame.removeEntry(entry);
          else if (entry.phase === 'falling') fall(entry, host, now);
          else sit(entry, index, now, frame);
        }
      }
    },
  };
}
