import { AdditiveBlending, Color, DataTexture, LinearFilter, Sprite, SpriteMaterial } from 'three';

/** The light that a block gives off as it breaks. It falls on its neighbours, and colours the stone that flies. */
export interface BreakFlash {
  create(color: number): Sprite;
  /** `progress` is that of the whole break, from 0 to 1. */
  advance(flash: Sprite, progress: number): void;
}

const SIZE = 64;
/** The flash itself is over by then. */
const FLASH_SHARE = 0.5;
/** What glows on until the last shard is gone. */
const GLOW = 0.8;
const START_SCALE = 1.9;
const GROWTH = 0.7;
/** How far the block's colour is bleached. */
const HEAT = 0.1;
/** Over the shards, which come out of the light. */
const RENDER_ORDER = 8;

/** A soft disc, made without a canvas. */
function discTexture(): DataTexture {
  const pixels = new Uint8Array(SIZE * SIZE * 4).fill(255);
  const middle = (SIZE - 1) / 2;
  for (let y = 0; y < SIZE; y++) {
    for (let x = 0; x < SIZE; x++) {
      const distance = Math.min(1, Math.hypot(x - middle, y - middle) / middle);
      pixels[(y * SIZE + x) * 4 + 3] = 255 * (1 - distance ** 2) ** 2;
    }
  }
  const texture = new DataTexture(pixels, SIZE, SIZE);
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearFilter;
  texture.needsUpdate = true;
  return texture;
}

export function createBreakFlash(): BreakFlash {
  const texture = discTexture();
  const white = new Color(0xffffff);

  return {
    create(color) {
      const material = new SpriteMaterial({
        map: texture,
        color: new Color(color).lerp(white, HEAT),
        transparent: true,
        depthWrite: false,
        depthTest: false,
        blending: AdditiveBlending,
      });
      const flash = new Sprite(material);
      flash.scale.setScalar(START_SCALE);
      flash.renderOrder = RENDER_ORDER;
      return flash;
    },
    advance(flash, progress) {
      const rest = Math.max(0, 1 - progress / FLASH_SHARE);
      flash.material.opacity = Math.max(rest ** 2, GLOW * (1 - progress));
      flash.scale.setScalar(START_SCALE + GROWTH * (1 - rest ** 2));
    },
  };
}
