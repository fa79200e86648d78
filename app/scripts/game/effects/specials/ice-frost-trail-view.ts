/*
 * Lays small additive sprites where a block touches or slides over ice and ages them until they
 * fade. A slide goes through `begin`, repeated `emit` and `finish`, with its trail id and last
 * laid point kept on the caller's tracker, so the view holds no list of slides. A contact is a
 * single burst with an id of its own. `update` moves, grows and removes the marks from one shared
 * list, which `snapshot`, `detach` and `restore` can hand over and take back.
 */
import { AdditiveBlending, Sprite, SpriteMaterial } from 'three';
import type { RandomSource } from '../../../rules/seeded-random';
import type { SceneObject } from '../../board/types';
import type { EnvironmentFxTextures } from '../../render/textures/environment-fx-textures';
import { disposeSprite } from '../effect-sprites';
import { smoothstep } from './sand-metal-materials';

export interface IceFrostTrailDeps {
  scene: SceneObject | null;
  getTexture: EnvironmentFxTextures['get'];
  playIceContactSound(): void;
  random?: RandomSource;
}

/** One flake of frost. Times in seconds, ways in scene units. */
export interface FrostMark {
  readonly sprite: Sprite;
  /**
   * Ties the mark to its slide, so `finish` can find it.
   */
  readonly trailId: number;
  elapsed: number;
  duration: number;
  startOpacity: number;
  readonly startScaleX: number;
  readonly startScaleY: number;
  readonly driftY: number;
  /** Radians per second. */
  spin: number;
  /**
   * Scene units per second. Marks of a slide have 0 here and move by `driftY` alone.
   */
  vx: number;
  vy: number;
  /** Set when its slide has ended before the mark has. */
  stopFadeStartedAt?: number;
  /**
   * In seconds, and set together with `stopFadeStartedAt`.
   */
  stopFadeDuration?: number;
  stopFadeOpacity?: number;
}

export interface FrostSnapshot {
  effects: FrostMark[];
  sequence: number;
}

/** The frost that a block scrapes off the ice: a puff where it touches, a trail where it slides. */
export interface IceFrostTrailView {
  /** `tracker` is the record of the slide: the piece's, or the sliding cell itself. */
  begin(tracker: object | null | undefined, obj: SceneObject | null | undefined): void;
  contact(x: number, y: number): void;
  /** Lays frost along the way since the last call. */
  emit(tracker: object | null | undefined, obj: SceneObject | null | undefined): void;
  finish(tracker: object | null | undefined): void;
  /** Once per gameplay frame. */
  update(deltaSeconds?: number): void;
  clear(): void;
  /** The live list, not a copy. */
  snapshot(): FrostSnapshot;
  /** Takes the frost off the scene and leaves it to whoever holds the snapshot. */
  detach(): void;
  restore(state: Partial<FrostSnapshot> | null | undefined): void;
}

/** What the view writes on the record of a slide. */
interface FrostTracker {
  /**
   * Its presence means that a slide is under way; `emit` and `finish` do nothing without it.
   */
  _iceFrostTrailId?: number;
  _iceFrostLastX?: number;
  _iceFrostLastY?: number;
}

/**
 * Distance between marks in scene units, which makes the density of a trail independent of the
 * frame rate.
 */
const MARK_SPACING = 0.105;
const CONTACT_MARKS = 7;
/** The lower edge of a block, where it scrapes the ice. */
const EDGE_Y = -0.4;
const MARK_Z = 0.38;
const MARK_RENDER_ORDER = 7;
const WHITE = 0xffffff;
const PALE_BLUE = 0xbceeff;

const isPoint = (x: unknown, y: unknown): boolean => Number.isFinite(x) && Number.isFinite(y);

export function createIceFrostTrailView(deps: IceFrostTrailDeps): IceFrostTrailView {
  const { scene, random = Math.random } = deps;
  let effects: FrostMark[] = [];
  let sequence = 0;

  // Adds one mark at the block's lower edge, or returns null without a scene or with a coordinate
  // that isn't finite. The values suit a slide; `contact` overwrites some of them.
  function addMark(x: number, y: number, trailId: number): FrostMark | null {
    if (!scene || !isPoint(x, y)) return null;
    const sprite = new Sprite(
      new SpriteMaterial({
        map: deps.getTexture('iceFrostTrail'),
        color: random() < 0.28 ? WHITE : PALE_BLUE,
        transparent: true,
        opacity: 0.68,
        depthWrite: false,
        blending: AdditiveBlending,
      }),
    );
    // Between 0.25 and 0.38 wide, and 0.68 to 0.86 of that high, so flakes are wider than tall.
    const width = 0.25 + 0.13 * random();
    const height = width * (0.68 + 0.18 * random());
    sprite.scale.set(width, height, 1);
    sprite.position.set(x, y + EDGE_Y + 0.055 * (random() - 0.5), MARK_Z);
    sprite.material.rotation = 0.72 * (random() - 0.5);
    sprite.renderOrder = MARK_RENDER_ORDER;
    scene.add(sprite);
    const mark: FrostMark = {
      sprite,
      trailId,
      elapsed: 0,
      duration: 0.52 + 0.14 * random(),
      startOpacity: 0.58 + 0.18 * random(),
      startScaleX: width,
      startScaleY: height,
      driftY: 0.035 + 0.045 * random(),
      spin: 0.55 * (random() - 0.5),
      vx: 0,
      vy: 0,
    };
    effects.push(mark);
    return mark;
  }

  // A mark normally dims from its start opacity to 0 over its life. Once its slide has ended, it
  // fades from the opacity it had at that moment instead.
  function opacityOf(mark: FrostMark, age: number): number {
    const { stopFadeStartedAt, stopFadeDuration = 0, stopFadeOpacity = 0 } = mark;
    if (stopFadeStartedAt === undefined) return mark.startOpacity * (1 - age) ** 1.15;
    return stopFadeOpacity * (1 - smoothstep((mark.elapsed - stopFadeStartedAt) / stopFadeDuration));
  }

  /** Answers whether the mark has faded. */
  function advance(mark: FrostMark, delta: number): boolean {
    const { sprite, stopFadeStartedAt, stopFadeDuration = 0 } = mark;
    mark.elapsed += delta;
    // The lower bound keeps a duration of 0 from dividing by zero.
    const age = Math.min(1, mark.elapsed / Math.max(0.001, mark.duration));
    sprite.material.opacity = opacityOf(mark, age);
    sprite.material.rotation += mark.spin * delta;
    sprite.position.x += mark.vx * delta;
    sprite.position.y += (mark.vy + mark.driftY) * delta;
    const growth = 1 + 0.18 * age;
    sprite.scale.set(mark.startScaleX * growth, mark.startScaleY * growth, 1);
    // Whichever ends first counts. A mark stopped at 0.5 of its 0.6 seconds still goes at 0.6,
    // even if its stop fade would take 0.34.
    return (
      age === 1 || (stopFadeStartedAt !== undefined && mark.elapsed - stopFadeStartedAt >= stopFadeDuration)
    );
  }

  return {
    begin(tracker: FrostTracker | null | undefined, obj) {
      if (!tracker || !obj) return;
      // Slides and contacts draw from the same counter, so a `finish` doesn't touch the marks of a
      // contact.
      sequence += 1;
      const { x, y } = obj.position;
      tracker._iceFrostTrailId = sequence;
      tracker._iceFrostLastX = x;
      tracker._iceFrostLastY = y;
      addMark(x, y, sequence);
    },
    contact(x, y) {
      sequence += 1;
      for (let index = 0; index < CONTACT_MARKS; index++) {
        // Scatters the marks up to 0.23 to either side of the point.
        const mark = addMark(x + 0.46 * (random() - 0.5), y + 0.045 * random(), sequence);
        // Without a scene there are no marks, but the sound below is still played.
        if (!mark) continue;
        mark.duration = 0.3 + 0.12 * random();
        mark.startOpacity = 0.52 + 0.2 * random();
        mark.vx = 0.34 * (random() - 0.5);
        mark.vy = 0.06 + 0.12 * random();
        mark.spin *= 1.6;
      }
      deps.playIceContactSound();
    },
    emit(tracker: FrostTracker | null | undefined, obj) {
      const trailId = tracker?._iceFrostTrailId;
      if (!tracker || !obj || trailId === undefined) return;
      const { x, y } = obj.position;
      let lastX = tracker._iceFrostLastX as number;
      let lastY = tracker._iceFrostLastY as number;
      // Without a usable last point the trail restarts here, with distance 0 and no mark in this
      // call.
      if (!isPoint(lastX, lastY)) {
        lastX = x;
        lastY = y;
      }
      let distance = Math.hypot(x - lastX, y - lastY);
      // Steps toward the block one spacing at a time. A way of 0.25 gives marks at 0.105 and 0.21
      // and leaves 0.04. The finite check ends the loop for an infinite position, which could
      // never be reached.
      while (distance >= MARK_SPACING && Number.isFinite(distance)) {
        lastX += ((x - lastX) / distance) * MARK_SPACING;
        lastY += ((y - lastY) / distance) * MARK_SPACING;
        addMark(lastX, lastY, trailId);
        distance = Math.hypot(x - lastX, y - lastY);
      }
      // Stores the last mark's place, not the block's, so the leftover counts next time; otherwise
      // a slide slower than one spacing per frame would lay no frost.
      tracker._iceFrostLastX = lastX;
      tracker._iceFrostLastY = lastY;
    },
    finish(tracker: FrostTracker | null | undefined) {
      const trailId = tracker?._iceFrostTrailId;
      if (!tracker || trailId === undefined) return;
      for (const mark of effects) {
        if (mark.trailId !== trailId) continue;
        // Measured on the mark's own clock, which `update` advances, so the fade stands still
        // whenever updates do.
        mark.stopFadeStartedAt = mark.elapsed;
        mark.stopFadeDuration = 0.34 + 0.08 * random();
        // Starting from the opacity on the sprite avoids a jump when the fade takes over.
        mark.stopFadeOpacity = mark.sprite.material.opacity;
      }
      // Ends the slide for this tracker; further `emit` calls are ignored until the next `begin`.
      delete tracker._iceFrostTrailId;
      delete tracker._iceFrostLastX;
      delete tracker._iceFrostLastY;
    },
    update(deltaSeconds = 0) {
      // Goes backwards, so that splicing a mark out doesn't shift those still to be visited.
      for (let index = effects.length - 1; index >= 0; index--) {
        const mark = effects[index];
        if (!advance(mark, deltaSeconds)) continue;
        disposeSprite(mark.sprite);
        effects.splice(index, 1);
      }
    },
    clear() {
      for (const { sprite } of effects) disposeSprite(sprite);
      // Empties the live list in place, so a snapshot taken from it is emptied too.
      effects.length = 0;
    },
    snapshot: () => ({ effects, sequence }),
    detach() {
      for (const { sprite } of effects) sprite.removeFromParent();
      // Swaps in a new list instead of emptying the old one, which the snapshot still refers to.
      // Take the snapshot before this call, or the marks are out of reach.
      effects = [];
    },
    restore(state) {
      // Anything that isn't a list becomes an empty one, and entries without a sprite are dropped.
      // The filter makes a new array, but the marks in it are the same objects.
      effects = Array.isArray(state?.effects) ? state.effects.filter((mark) => mark?.sprite) : [];
      // Continuing the old count keeps new trail ids apart from those of the restored marks.
      sequence = Number.isFinite(state?.sequence) ? (state?.sequence as number) : 0;
      // Only sprites without a parent are added, as after `detach`; the others stay where they
      // are.
      for (const { sprite } of effects) if (!sprite.parent) scene?.add(sprite);
    },
  };
}
