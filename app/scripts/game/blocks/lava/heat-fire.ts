/*
 * Draws the heat of a block as sprites that hang on the block's scene object: smoke in one effect,
 * and cracks, embers and flames in the other. The factories build their sprites once, with random
 * offsets and phases, and `show` then works out position, size and opacity from those and its two
 * arguments. No clock is kept here, so the caller has to advance `phase` for anything to move.
 * Sprites start at opacity 0 and stay unseen until the first `show`; `release` ends the effect.
 */
import {
  AdditiveBlending,
  type Blending,
  Color,
  Group,
  LinearSRGBColorSpace,
  NormalBlending,
  Sprite,
  SpriteMaterial,
} from 'three';
import { clamp01 } from '../../../rules/numbers';
import type { SceneObject } from '../../board/types';
import type { EnvironmentFxTextures } from '../../render/textures/environment-fx-textures';

const TAU = 2 * Math.PI;
const randomPhase = (): number => TAU * Math.random();

export type GetFxTexture = EnvironmentFxTextures['get'];

/** Something that burns on a heated block. */
export interface LavaHeatEffect {
  /** `heat` runs from 0 to 1, the burn; `phase` drives every flicker, in radians. */
  show(heat: number, phase: number): void;
  release(): void;
}

interface SpriteLook {
  blending?: Blending;
  color?: number;
  renderOrder?: number;
}

export function createFxSprite(
  texture: ReturnType<GetFxTexture>,
  { blending = AdditiveBlending, color = 0xffffff, renderOrder = 0 }: SpriteLook = {},
): Sprite {
  // Each sprite gets a material of its own, because opacity lives on the material and the sprites
  // fade separately. Without a depth test, `renderOrder` decides what covers what.
  const sprite = new Sprite(
    new SpriteMaterial({
      map: texture,
      // As light, not as paint: orange fire stays orange instead of turning blood-red.
      color: new Color().setHex(color, LinearSRGBColorSpace),
      blending,
      transparent: true,
      opacity: 0,
      depthWrite: false,
      depthTest: false,
    }),
  );
  sprite.renderOrder = renderOrder;
  return sprite;
}

/** A sprite that can't be seen costs no draw call. */
export function fadeSprite(sprite: Sprite, opacity: number): void {
  sprite.material.opacity = opacity;
  sprite.visible = opacity > 0.002;
}

/**
 * Expects nothing but sprites in the group, as the cast is unchecked. Disposing a material leaves
 * its textures alive, so other effects can go on using them.
 */
function releaseSprites(group: Group): void {
  group.removeFromParent();
  for (const part of group.children) (part as Sprite).material.dispose();
}

function groupOn(obj: SceneObject, y: number, z: number, renderOrder: number): Group {
  const group = new Group();
  group.position.set(0, y, z);
  // three.js sorts by the order of the enclosing group before that of the sprite, so the smoke
  // group at 24 is drawn before the whole combustion group at 25.
  group.renderOrder = renderOrder;
  obj.add(group);
  return group;
}

export function createLavaHeatSmoke(obj: SceneObject, getTexture: GetFxTexture): LavaHeatEffect {
  const group = groupOn(obj, 0.32, 0.72, 24);
  const puffs = [0, 1, 2, 3].map((index) => {
    const sprite = createFxSprite(getTexture('lavaSmoke'), { blending: NormalBlending, renderOrder: 24 });
    group.add(sprite);
    return {
      sprite,
      phase: randomPhase(),
      offsetX: (index - 1.5) * 0.16 + 0.07 * (Math.random() - 0.5),
      drift: 0.04 + 0.04 * Math.random(),
      baseScale: 0.34 + 0.12 * Math.random(),
    };
  });

  return {
    show(heat, phase) {
      for (const { sprite, phase: ownPhase, offsetX, drift, baseScale } of puffs) {
        // `lift` swings between 0 and 1 and drives height, size and opacity together, so a puff is
        // largest and densest at the top. Smoke shows even at heat 0, with an opacity of at least
        // 0.1 * 0.55 = 0.055.
        const at = 0.72 * phase + ownPhase;
        const lift = (Math.sin(at) + 1) / 2;
        sprite.position.set(offsetX + Math.sin(0.7 * at) * drift, 0.04 + 0.34 * lift, 0);
        sprite.scale.setScalar(baseScale * (1 + 0.44 * lift));
        fadeSprite(sprite, (0.1 + 0.42 * clamp01(heat)) * (0.55 + 0.45 * lift));
      }
    },
    release: () => releaseSprites(group),
  };
}

const EMBER_FLOOR = -0.38;
const FLAME_BRIGHTNESS = 2.4;
/** Only the middle of the puff lets the fire through. */
const FLAME_SPREAD = 1.8;

/** Cracks, then embers, then flames: the hotter the block, the more of them. */
export function createLavaHeatCombustion(obj: SceneObject, getTexture: GetFxTexture): LavaHeatEffect {
  const group = groupOn(obj, 0, 0.74, 25);
  const cracks = createFxSprite(getTexture('lavaCrack'), { renderOrder: 25 });
  cracks.position.y = -0.045;
  group.add(cracks);

  const flames = [-0.29, 0, 0.29].map((baseX, index) => {
    const isMiddle = baseX === 0;
    const sprite = createFxSprite(getTexture('lavaFlame'), {
      color: isMiddle ? 0xfff0ae : 0xff8a24,
      renderOrder: 26,
    });
    sprite.position.z = 0.015 + 0.002 * index;
    // The picture has a hard rim: seen through a puff of smoke it becomes a soft tongue of fire.
    sprite.material.alphaMap = getTexture('lavaSmoke');
    // Scaled after creation because a hex colour can't hold a channel above 1: a red of 0xff ends
    // at 2.4.
    sprite.material.color.multiplyScalar(FLAME_BRIGHTNESS);
    group.add(sprite);
    const [baseWidth, baseHeight] = isMiddle ? [0.25, 0.38] : [0.2, 0.31];
    return {
      sprite,
      baseX,
      baseWidth: baseWidth * FLAME_SPREAD,
      baseHeight: baseHeight * FLAME_SPREAD,
      phase: randomPhase(),
    };
  });
  const embers = Array.from({ length: 6 }, (_, index) => {
    const sprite = createFxSprite(getTexture('lavaSizzle'), {
      color: index % 3 === 0 ? 0xfff0a0 : 0xff5a12,
      renderOrder: 27,
    });
    group.add(sprite);
    return {
      sprite,
      baseX: 0.72 * (Math.random() - 0.5),
      baseScale: 0.055 + 0.035 * Math.random(),
      phase: randomPhase(),
      speed: 0.72 + 0.5 * Math.random(),
    };
  });

  function showFlames(strength: number, warning: number, phase: number): void {
    for (const { sprite, baseX, baseWidth, baseHeight, phase: ownPhase } of flames) {
      const flicker = (Math.sin(1.85 * phase + ownPhase) + 1) / 2;
      sprite.position.x = baseX + 0.025 * Math.sin(1.3 * phase + ownPhase);
      sprite.position.y = -0.28 + 0.045 * flicker;
      sprite.scale.set(
        baseWidth * (0.84 + 0.3 * flicker),
        baseHeight * (0.82 + 0.42 * flicker + 0.18 * warning),
        1,
      );
      fadeSprite(sprite, strength * (0.32 + 0.43 * flicker + 0.12 * warning));
    }
  }

  function showEmbers(strength: number, warning: number, phase: number): void {
    for (const { sprite, baseX, baseScale, phase: ownPhase, speed } of embers) {
      // Runs from 0 to 1 and starts over, provided `phase` isn't negative. `life` is 0 at both
      // ends, so the jump from the top back to the floor happens while the ember is invisible.
      const cycle = ((phase * speed + ownPhase) % TAU) / TAU;
      const life = Math.sin(Math.PI * cycle);
      sprite.position.set(
        baseX + 0.055 * Math.sin(2 * TAU * cycle + ownPhase),
        EMBER_FLOOR + cycle * (0.3 + 0.14 * warning),
        0.03,
      );
      sprite.scale.setScalar(baseScale * (0.72 + 0.62 * life));
      fadeSprite(sprite, strength * life * (0.52 + 0.3 * warning));
    }
  }

  return {
    show(heat, phase) {
      // The stages overlap: embers start above heat 0.26, cracks above 0.34, flames above 0.66 and
      // the warning above 0.84. At heat 0.5 the embers have strength 0.24 / 0.54 = 0.44 and the
      // cracks 0.16 / 0.66 = 0.24, while flames and warning are still 0.
      const warning = clamp01((heat - 0.84) / 0.16);
      const warningPulse = 0.74 + 0.26 * Math.sin(phase * (1 + 0.85 * warning));
      const cracked = clamp01((heat - 0.34) / 0.66);
      fadeSprite(cracks, cracked * (0.38 + 0.48 * warningPulse));
      cracks.scale.setScalar(0.82 + 0.09 * cracked + 0.035 * warning * warningPulse);
      showFlames(clamp01((heat - 0.66) / 0.34), warning, phase);
      showEmbers(clamp01((heat - 0.26) / 0.54), warning, phase);
    },
    release: () => releaseSprites(group),
  };
}
