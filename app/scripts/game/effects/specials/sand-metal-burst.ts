/*
 * Runs a short burst of falling grains over a cell, for sand or metal. createBurst builds the
 * meshes and their random motion, advanceBurst moves them by one frame, and finishBurst restores
 * the target's scale and frees the meshes. The caller has to call finishBurst once advanceBurst
 * returns true, or earlier to cut the burst short. Only a converted burst shows the wash and ring
 * and animates the target; a plain one shows just its grains.
 */
import {
  AdditiveBlending,
  type BufferGeometry,
  CircleGeometry,
  DoubleSide,
  type Group,
  type Mesh,
  type MeshBasicMaterial,
  PlaneGeometry,
  RingGeometry,
} from 'three';
import { clamp01 } from '../../../rules/numbers';
import type { SceneObject, ScenePoint } from '../../board/types';
import {
  disposeEffectGroup,
  effectGroup,
  glowBlending,
  overlayMesh,
  type PouredMaterial,
  smoothstep,
} from './sand-metal-materials';

type Part = Mesh<BufferGeometry, MeshBasicMaterial>;

/**
 * Positions are relative to the burst's group, speeds are per second, and a negative vy points
 * down.
 */
interface BurstParticle {
  mesh: Part;
  vx: number;
  vy: number;
  gravity: number;
  phase: number;
  /** Height at which it comes to rest. */
  floor: number;
  /**
   * Ends the vertical motion for good; the sideways drift goes on at the reduced vx.
   */
  settled: boolean;
  radius: number;
}

/** A short burst of grains over one cell. */
export interface MaterialBurst {
  group: Group;
  kind: PouredMaterial;
  /** The cell has turned into something else. */
  converted: boolean;
  targetObj: SceneObject | null;
  particles: BurstParticle[];
  wash: Part;
  ring: Part;
  glints: Part[];
  /** Seconds. */
  elapsed: number;
  duration: number;
}

/**
 * Two-number entries such as radius, fall and gravity are a base and a random range for between.
 * In colors, the first number is the chance of that colour when its turn comes.
 */
const LOOKS = {
  sand: {
    counts: { converted: 28, plain: 18 },
    duration: 0.68,
    colors: [
      [0.45, 0xf6d67c],
      [0.62, 0xc9953f],
    ],
    lastColor: 0x8a5b22,
    radius: [0.018, 0.026],
    segments: 7,
    opacity: 0.94,
    spread: 0.1,
    fall: [1.15, 0.85],
    gravity: [1.65, 0.75],
    bedColor: 0xe4b85b,
    ringColor: 0xf3c869,
    ringSegments: 18,
    ringGrowth: 1.3,
    ringOpacity: 0.42,
    slide: 0.32,
    spin: 2.2,
    liveOpacity: 0.88,
    fadeFrom: 0.62,
    pop: 0.055,
  },
  metal: {
    counts: { converted: 16, plain: 11 },
    duration: 0.76,
    colors: [
      [0.48, 0xeaf6ff],
      [0.64, 0x9fc0d0],
    ],
    lastColor: 0x526a78,
    radius: [0.025, 0.045],
    segments: 12,
    opacity: 0.98,
    spread: 0.16,
    fall: [0.72, 0.65],
    gravity: [0.35, 0.32],
    bedColor: 0xcbe7f2,
    ringColor: 0xdaf6ff,
    ringSegments: 28,
    ringGrowth: 1.65,
    ringOpacity: 0.72,
    slide: -0.18,
    spin: 4.8,
    liveOpacity: 0.94,
    fadeFrom: 0.7,
    pop: 0.075,
  },
} as const;

/**
 * Used for both kinds when the cell isn't converted, in place of the look's own duration.
 */
const PLAIN_DURATION = 0.46;
const FLOOR = -0.38;

/**
 * The result runs from base up to, but not including, base + range: [0.018, 0.026] gives 0.018 to
 * 0.044.
 */
const between = ([base, range]: readonly [number, number]): number => base + range * Math.random();

/** Each colour but the last gets a draw of its own. */
function particleColor(kind: PouredMaterial): number {
  // For sand the first colour comes up in 45% of cases, the second in 0.55 * 0.62, about 34%, and
  // the last in the remaining 21%.
  const { colors, lastColor } = LOOKS[kind];
  for (const entry of colors) {
    if (Math.random() < entry[0]) return entry[1];
  }
  return lastColor;
}

function createParticle(kind: PouredMaterial, converted: boolean): BurstParticle {
  const look = LOOKS[kind];
  const radius = between(look.radius);
  const mesh = overlayMesh(new CircleGeometry(radius, look.segments), particleColor(kind), 36, {
    opacity: look.opacity,
    blending: glowBlending(kind),
  });
  const spread = converted ? 0.42 : 0.28;
  mesh.position.set((Math.random() - 0.5) * spread, 0.54 + 0.42 * Math.random(), 0.04 + 0.08 * Math.random());
  // Grains of a converted cell come to rest near its bottom, between -0.38 and -0.28; those of a
  // plain burst stop around the middle, between -0.05 and 0.13.
  return {
    mesh,
    vx: Math.cos(2 * Math.PI * Math.random()) * look.spread * Math.random(),
    vy: -between(look.fall),
    gravity: between(look.gravity),
    phase: 2 * Math.PI * Math.random(),
    floor: converted ? FLOOR + 0.1 * Math.random() : -0.05 + 0.18 * Math.random(),
    settled: false,
    radius,
  };
}

function createGlint(index: number): Part {
  const geometry = new PlaneGeometry(0.035, 0.3 + 0.16 * Math.random());
  const glint = overlayMesh(geometry, index === 0 ? 0xffffff : 0xbfeeff, 38, { blending: AdditiveBlending });
  // The four glints start at x = -0.5, -0.2, 0.1 and 0.4. They are invisible until coverCell
  // raises their opacity from the default 0.
  glint.position.set(-0.5 + 0.3 * index, -0.03 + 0.18 * (Math.random() - 0.5), 0.08);
  glint.rotation.z = Math.PI / 4;
  return glint;
}

/** Builds a burst with its group, which the caller adds to the scene. */
export function createBurst(
  kind: PouredMaterial,
  center: ScenePoint,
  targetObj: SceneObject | null,
  converted: boolean,
): MaterialBurst {
  const look = LOOKS[kind];
  const group = effectGroup(center);
  const count = converted ? look.counts.converted : look.counts.plain;
  const particles = Array.from({ length: count }, () => createParticle(kind, converted));

  // In a plain burst the wash keeps its opacity of 0, because coverCell, which would raise it,
  // doesn't run. The same holds for the ring.
  const wash = overlayMesh(new PlaneGeometry(0.88, 0.88), look.bedColor, 35, {
    opacity: converted ? 0.06 : 0,
    blending: glowBlending(kind),
  });
  wash.position.set(0, converted ? FLOOR : 0, 0.025);
  wash.scale.y = converted ? 0.04 : 0.01;

  const ring = overlayMesh(new RingGeometry(0.24, 0.34, look.ringSegments), look.ringColor, 37, {
    blending: AdditiveBlending,
  });
  ring.material.side = DoubleSide;
  ring.position.set(0, FLOOR, 0.05);
  ring.scale.setScalar(0.55);

  const glints = kind === 'metal' && converted ? [0, 1, 2, 3].map(createGlint) : [];
  group.add(...particles.map(({ mesh }) => mesh), wash, ring, ...glints);
  // Matches the scale that coverCell sets at progress 0, so the block doesn't jump on the first
  // frame.
  if (converted) targetObj?.scale.setScalar(0.86);
  return {
    group,
    kind,
    converted,
    targetObj,
    particles,
    wash,
    ring,
    glints,
    elapsed: 0,
    duration: converted ? look.duration : PLAIN_DURATION,
  };
}

function moveParticle(burst: MaterialBurst, particle: BurstParticle, progress: number, delta: number): void {
  const { kind, elapsed } = burst;
  const look = LOOKS[kind];
  const { mesh, phase } = particle;
  mesh.position.x += particle.vx * delta;
  if (!particle.settled) {
    // Speed changes before position, so gravity already acts within the current frame.
    particle.vy -= particle.gravity * delta;
    mesh.position.y += particle.vy * delta;
    if (kind === 'sand') mesh.position.x += 0.035 * Math.sin(24 * elapsed + phase) * delta;
    // A long frame can carry a grain past its floor, so it is put back exactly on it. The slide
    // factor then acts once: sand keeps 0.32 of its vx, while metal's -0.18 turns it round, 0.1
    // becoming -0.018.
    if (mesh.position.y <= particle.floor) {
      mesh.position.y = particle.floor;
      particle.vy = 0;
      particle.vx *= look.slide;
      particle.settled = true;
    }
  }
  mesh.rotation.z += look.spin * delta * Math.sin(phase);
  // Holds full liveOpacity up to fadeFrom, then falls in a straight line to 0 at the end. For sand
  // at progress 0.81 this is 0.88 * 0.19 / 0.38 = 0.44.
  mesh.material.opacity = look.liveOpacity * clamp01((1 - progress) / (1 - look.fadeFrom));
  if (kind === 'metal') mesh.scale.setScalar(0.78 + 0.22 * Math.sin(18 * elapsed + phase));
}

function coverCell(burst: MaterialBurst, progress: number, settle: number, delta: number): void {
  const { kind, wash, ring, glints, targetObj } = burst;
  const look = LOOKS[kind];
  if (kind === 'sand') {
    // The sand bed rises to the cell's centre as settle goes from 0 to 1. Its opacity peaks at 0.3
    // halfway and is back at 0 when the bed is full.
    wash.scale.y = Math.max(0.04, settle);
    wash.position.y = FLOOR * (1 - settle);
    wash.material.opacity = 0.3 * Math.sin(Math.PI * settle);
  } else {
    // Metal spreads between progress 0.08 and 0.56, quickly at first: a coat of 0.5 already gives
    // 0.875 of the height. As the sine stops at 0.92 of its half wave, a faint sheen of about 0.13
    // stays until the burst is disposed.
    const coat = clamp01((progress - 0.08) / 0.48);
    const eased = 1 - (1 - coat) ** 3;
    wash.scale.y = Math.max(0.03, eased);
    wash.position.y = -0.4 * (1 - eased);
    wash.material.opacity = 0.52 * Math.sin(Math.PI * Math.min(1, 0.92 * coat));
  }
  for (let index = 0; index < glints.length; index++) {
    const glint = glints[index];
    glint.position.x += 0.64 * delta;
    // Each glint flashes for 0.22 of the progress, 0.055 after the one before it: the first from
    // 0.4 to 0.62, the last from 0.565 to 0.785.
    glint.material.opacity = 0.82 * Math.sin(Math.PI * clamp01((progress - 0.4 - 0.055 * index) / 0.22));
  }
  const spread = clamp01((progress - 0.22) / 0.42);
  ring.scale.setScalar(0.55 + spread * look.ringGrowth);
  ring.material.opacity = Math.sin(Math.PI * spread) * look.ringOpacity;
  // Growth from 0.86 to 1 comes from settle, with a swell on top that peaks at progress 0.36 and
  // is gone by 0.72. Both end so that the scale reaches 1.
  targetObj?.scale.setScalar(
    0.86 + 0.14 * settle + Math.sin(Math.PI * Math.min(1, progress / 0.72)) * look.pop,
  );
}

/** One frame of a burst. True when it has run its course. */
export function advanceBurst(burst: MaterialBurst, delta: number): boolean {
  burst.elapsed += Math.max(0, delta);
  const progress = Math.min(1, burst.elapsed / burst.duration);
  for (const particle of burst.particles) moveParticle(burst, particle, progress, delta);
  // settle runs between progress 0.18 and 0.76, so the block has its full size before the burst is
  // over.
  if (burst.converted) coverCell(burst, progress, smoothstep((progress - 0.18) / 0.58), delta);
  return progress >= 1;
}

/**
 * Also right for a burst that is cut short, as the scale is set outright and doesn't depend on
 * progress. The target stays in the scene; only the burst's own group is disposed.
 */
export function finishBurst({ group, targetObj }: MaterialBurst): void {
  targetObj?.scale.setScalar(1);
  disposeEffectGroup(group);
}
