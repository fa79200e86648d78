import { AdditiveBlending, Group, Sprite, SpriteMaterial } from 'three';
import { LAVA_HEAT_STANDARD_PULSES_TO_BURN } from '../../../rules/board-tuning';
import type { RandomSource } from '../../../rules/seeded-random';
import type { SceneObject, ScenePoint } from '../../board/types';
import type { EnvironmentFxTextures } from '../../render/textures/environment-fx-textures';
import { disposeSprite } from '../effect-sprites';

export interface LavaSizzleDeps {
  scene: SceneObject;
  cellPos(row: number, col: number): ScenePoint;
  getTexture: EnvironmentFxTextures['get'];
  random?: RandomSource;
}

interface Spark {
  readonly sprite: Sprite;
  /** Scene units per second. */
  readonly vx: number;
  readonly vy: number;
  /** Radians per second; also sets the spark's own beat of flicker. */
  readonly spin: number;
  readonly startScale: number;
}

/** One puff of sparks. Times in seconds. */
export interface LavaSizzle {
  readonly group: Group;
  readonly particles: readonly Spark[];
  readonly lavaRow: number;
  /** The heated cell, above the lava. */
  readonly row: number;
  readonly col: number;
  elapsed: number;
  readonly duration: number;
}

export interface SizzleOptions {
  /** The block above is burning up. */
  burst?: boolean;
  /** The heat at which that block burns. */
  threshold?: number;
}

/** The sparks between lava and the block on it: more and brighter ones the hotter the block is. */
export interface LavaSizzleView {
  spawn(lavaRow: number, col: number, heat?: number, options?: SizzleOptions): void;
  /** Once per gameplay frame. */
  update(deltaSeconds?: number): void;
  /** Ends every puff that the predicate accepts; all of them without one. */
  clear(predicate?: ((sizzle: LavaSizzle) => boolean) | null): void;
  /** Ends those of the heated cell, not of the lava cell. */
  clearForCell(row: number, col: number): void;
  /** The live list, not a copy. */
  snapshot(): LavaSizzle[];
  /** Takes the sparks off the scene and leaves them to whoever holds the snapshot. */
  detach(): void;
  restore(list: unknown): void;
}

/** From the lava's centre to the seam with the cell above it. */
const SEAM_Y = 0.48;
const SIZZLE_Z = 0.5;
const BURST_SPARKS = 13;

/** How near the block is to burning, from 0 to 1. */
function heatRatio(heat: number, threshold: number): number {
  const ratio = (Number(heat) || 0) / Math.max(1, Number(threshold) || 1);
  return Math.min(1, Math.max(0, ratio));
}

function advance(sizzle: LavaSizzle, delta: number): void {
  sizzle.elapsed += delta;
  const age = Math.min(1, sizzle.elapsed / Math.max(0.001, sizzle.duration));
  for (const { sprite, vx, vy, spin, startScale } of sizzle.particles) {
    sprite.position.x += vx * delta;
    sprite.position.y += vy * delta;
    sprite.scale.setScalar(startScale * (1 + 0.85 * age));
    sprite.material.rotation += spin * delta;
    sprite.material.opacity = Math.max(0, 0.34 * (1 - age) * (0.75 + 0.18 * Math.sin(18 * age + spin)));
  }
}

const isOver = ({ elapsed, duration }: LavaSizzle): boolean => elapsed >= duration;

export function createLavaSizzleView(deps: LavaSizzleDeps): LavaSizzleView {
  const { scene, random = Math.random } = deps;
  let effects: LavaSizzle[] = [];

  function createSpark(ratio: number, burst: boolean): Spark {
    const sprite = new Sprite(
      new SpriteMaterial({
        map: deps.getTexture('lavaSizzle'),
        transparent: true,
        opacity: 0.18 + 0.16 * ratio,
        depthWrite: false,
        depthTest: false,
        blending: AdditiveBlending,
      }),
    );
    sprite.position.set((burst ? 0.58 : 0.34) * (random() - 0.5), 0.1 * (random() - 0.5), 0);
    const startScale = 0.09 + 0.05 * ratio + random() * (burst ? 0.09 : 0.05);
    sprite.scale.setScalar(startScale);
    return {
      sprite,
      startScale,
      vx: (random() - 0.5) * (burst ? 1.15 : 0.55),
      vy: 0.3 + 0.22 * ratio + random() * (burst ? 0.68 : 0.22),
      spin: 2.4 * (random() - 0.5),
    };
  }

  function end({ group, particles }: LavaSizzle): void {
    group.removeFromParent();
    for (const { sprite } of particles) disposeSprite(sprite);
  }

  function clear(predicate?: ((sizzle: LavaSizzle) => boolean) | null): void {
    for (let index = effects.length - 1; index >= 0; index--) {
      const sizzle = effects[index];
      if (predicate && !predicate(sizzle)) continue;
      end(sizzle);
      effects.splice(index, 1);
    }
  }

  return {
    spawn(lavaRow, col, heat = 1, { burst = false, threshold = LAVA_HEAT_STANDARD_PULSES_TO_BURN } = {}) {
      const ratio = heatRatio(heat, threshold);
      const { x, y } = deps.cellPos(lavaRow, col);
      const count = burst ? BURST_SPARKS : Math.round(2 + 4 * ratio);
      const particles = Array.from({ length: count }, () => createSpark(ratio, burst));
      const group = new Group();
      group.position.set(x, y + SEAM_Y, SIZZLE_Z);
      group.add(...particles.map(({ sprite }) => sprite));
      scene.add(group);
      effects.push({
        group,
        particles,
        lavaRow,
        row: lavaRow - 1,
        col,
        elapsed: 0,
        duration: (burst ? 0.48 : 0.3) + 0.12 * ratio + 0.06 * random(),
      });
    },
    update(deltaSeconds = 0) {
      try {
        for (const sizzle of effects) advance(sizzle, deltaSeconds);
        clear(isOver);
      } catch {
        // A few sparks never stop the game.
        clear();
      }
    },
    clear,
    clearForCell: (row, col) => clear((sizzle) => sizzle.row === row && sizzle.col === col),
    snapshot: () => effects,
    detach() {
      for (const { group } of effects) group.removeFromParent();
      effects = [];
    },
    restore(list) {
      effects = Array.isArray(list) ? list.filter((sizzle) => sizzle?.group && sizzle.particles) : [];
      for (const { group } of effects) if (!group.parent) scene.add(group);
    },
  };
}
