/**
 * Ziraroz in motion: he breathes, hurls, casts, recoils and falls, at 8 frames a second. The game spins the gem over
 * his hand at a fixed place, so in every frame the hand is under it.
 */

import { type DemonPose, drawDemon, STANDING } from '../kit/demon';
import { DEMON_SIZE } from '../kit/demon/colours';
import { GEM_SIZE, ruby } from '../kit/demon/gem';
import { createSheet } from '../kit/svg';
import { triumphPanel } from '../kit/worlds/parts';

const FOLDER = 'levels/campaign/inferno/demon';

/** Where the gem is once he has fallen. */
const FALLEN_GEM = [0.33 * DEMON_SIZE, 0.564 * DEMON_SIZE];

/** Frame and what has changed by then. */
export type Key = [number, Partial<DemonPose>];

/**
 * Blends numbers in a straight line and lists item by item, so the hand's two coordinates move
 * together. Anything else cannot be blended and switches at the halfway point: t 0.49 still gives
 * a, 0.5 gives b.
 */
const between = (a: unknown, b: unknown, t: number): unknown => {
  if (typeof a === 'number' && typeof b === 'number') return a + (b - a) * t;
  if (Array.isArray(a) && Array.isArray(b)) return a.map((value, i) => between(value, b[i], t));
  return t < 0.5 ? a : b;
};

/** The pose of one frame; a part that a key leaves out stays as it stands. */
function poseAt(keys: Key[], frame: number) {
  // The first key at or after the frame, but at least 1, so that frame 0 also has a key before it.
  // This needs two or more keys in rising order, the last one at or after the last frame drawn;
  // beyond it findIndex gives -1 and the pose would come from the start of the list.
  const next = Math.max(
    1,
    keys.findIndex(([at]) => at >= frame),
  );
  const [from, before] = keys[next - 1];
  const [to, after] = keys[next];
  const t = Math.min(1, Math.max(0, (frame - from) / (to - from)));
  // Slow at both ends and quick in the middle: a third of the way becomes 0.259, half stays 0.5.
  const eased = t * t * (3 - 2 * t);
  // Keys are differences from STANDING, not from the key before. HURL leaves out eyes and furnace
  // at frame 6, so both are back at their standing values by then.
  const a = { ...STANDING, ...before };
  const b = { ...STANDING, ...after };
  // The blend covers the parts that STANDING names, so a new part needs a standing value first.
  const parts = Object.keys(STANDING) as (keyof typeof STANDING)[];
  return {
    ...STANDING,
    ...Object.fromEntries(parts.map((part) => [part, between(a[part], b[part], eased)])),
  };
}

/** He breathes through everything, so that no animation begins or ends with a jump. */
function breathing(pose: DemonPose, phase: number, strength = 1) {
  // One breath is a phase from 0 to 1. Idle draws eighths from 0 to 7/8, and the next step would
  // be its first frame again, which closes the loop.
  const t = phase * Math.PI * 2;
  const [x, y] = pose.hand;
  // The fixed amounts taken off t let head, hand and jaw trail behind the chest. The jaw's share
  // runs from 0 to 0.14 at full strength, so breathing opens it but does not press it shut. The
  // furnace flickers in proportion to its own heat, whatever the strength.
  return {
    ...pose,
    phase,
    breath: pose.breath + Math.sin(t) * strength,
    head: [pose.head[0], pose.head[1] - 5 * Math.sin(t - 0.6) * strength],
    nod: pose.nod + 1.6 * Math.cos(t) * strength,
    jaw: pose.jaw + 0.07 * (1 + Math.sin(t - 1.2)) * strength,
    hand: [x + 5 * Math.cos(t) * strength, y + 9 * Math.sin(t - 0.9) * strength],
    grip: pose.grip + 0.1 * Math.sin(t) * strength,
    furnace: pose.furnace * (1 + 0.12 * Math.sin(t)),
  };
}

/**
 * Winds up until frame 3, throws in 4 and 5 and recovers. The last key sits at 9, one past the
 * last frame drawn, so the standing pose itself is left to the animation that follows.
 */
const HURL: Key[] = [
  [0, {}],
  [
    2,
    {
      hand: [886, 350],
      palm: 354,
      bend: 1,
      grip: 0.3,
      lean: 5,
      chest: [8, -6],
      jaw: 0.35,
      nod: 6,
      eyes: 1.3,
      furnace: 1.3,
      wings: 1,
    },
  ],
  [
    3,
    {
      hand: [896, 336],
      palm: 366,
      bend: 1,
      grip: 0.2,
      lean: 7,
      chest: [12, -8],
      jaw: 0.5,
      nod: 8,
      eyes: 1.5,
      furnace: 1.5,
      wings: 1,
    },
  ],
  [
    4,
    {
      hand: [838, 520],
      palm: 298,
      bend: 0.5,
      reach: 1.25,
      grip: 0,
      lean: -4,
      chest: [-8, 8],
      jaw: 1,
      nod: -5,
      eyes: 1.5,
      furnace: 1.5,
      wings: 0.7,
    },
  ],
  [
    5,
    {
      hand: [742, 690],
      palm: 232,
      bend: -0.3,
      reach: 1.35,
      grip: 0,
      lean: -7,
      chest: [-14, 14],
      jaw: 1,
      nod: -8,
      eyes: 1.4,
      furnace: 1.3,
      wings: 0.6,
    },
  ],
  [
    6,
    {
      hand: [790, 740],
      palm: 212,
      reach: 1.2,
      grip: 0.2,
      lean: -5,
      chest: [-10, 10],
      jaw: 0.7,
      nod: -5,
      wings: 0.65,
    },
  ],
  [9, {}],
];

/** What flies, by frame. */
const FIRE: Record<number, DemonPose['fire']> = {
  1: { at: [800, 400], size: 24 },
  2: { at: [878, 196], size: 54 },
  3: { at: [904, 180], size: 64 },
  4: { at: [690, 470], size: 96, trail: [890, 240] },
  5: { at: [540, 640], size: 140, trail: [820, 330] },
  6: { at: [520, 680], size: 168, fading: 0.62 },
};

const CAST: Key[] = [
  [0, {}],
  [
    2,
    {
      hand: [872, 600],
      palm: 356,
      bend: 0.4,
      grip: 0.2,
      jaw: 0.45,
      nod: -4,
      chest: [0, -12],
      eyes: 1.4,
      furnace: 1.5,
      wings: 0.95,
    },
  ],
  [
    5,
    {
      hand: [878, 540],
      palm: 362,
      bend: 1,
      grip: 0.12,
      jaw: 0.8,
      nod: 4,
      chest: [0, -18],
      eyes: 1.6,
      furnace: 1.8,
      wings: 1,
    },
  ],
  [8, {}],
];
/**
 * The size of the circle for each frame of the summoning: it overshoots to 1.08 at frame 4, then
 * shrinks. It needs as many entries as the animation has frames.
 */
const CIRCLE = [0, 0.25, 0.7, 1, 1.08, 1, 0.6, 0.2];

/**
 * Unlike HURL and CAST this starts away from the standing pose, since the blow has already landed
 * at frame 0. The nod swings from 14 to -12 and back to 12, which shakes the head.
 */
const RECOIL: Key[] = [
  [0, { lean: 3, chest: [10, 0], jaw: 0.5, hand: [900, 700], palm: 200 }],
  [
    1,
    {
      hand: [896, 470],
      palm: 374,
      bend: 0.8,
      grip: 0,
      lean: 10,
      chest: [22, -4],
      head: [8, -8],
      nod: 14,
      jaw: 1,
      eyes: 0.5,
      furnace: 1.8,
      wings: 0.4,
    },
  ],
  [
    3,
    {
      hand: [888, 560],
      palm: 352,
      bend: 0.8,
      grip: 0.7,
      lean: 8,
      chest: [18, 12],
      head: [4, 6],
      nod: -12,
      jaw: 0.9,
      eyes: 0.6,
      furnace: 0.7,
      wings: 0.35,
    },
  ],
  [
    5,
    {
      hand: [886, 540],
      palm: 366,
      bend: 0.8,
      grip: 0.1,
      lean: 7,
      chest: [14, 8],
      head: [0, -8],
      nod: 12,
      jaw: 1.1,
      eyes: 1.2,
      furnace: 1.2,
      wings: 0.5,
    },
  ],
  [9, {}],
];
/**
 * One value per frame of the recoil, strongest at frame 1 and gone from frame 3 on.
 */
const HIT = [0.55, 1, 0.5, 0, 0, 0, 0, 0, 0];

/**
 * He does not get up: the last key is the last frame. Each key repeats the gem's place, because a
 * key without it would fall back to STANDING.
 */
const FALL: Key[] = [
  [
    0,
    {
      gem: FALLEN_GEM,
      chest: [34, 50],
      lean: 6,
      nod: 12,
      jaw: 1,
      hand: [892, 560],
      palm: 368,
      bend: 0.8,
      grip: 0,
      eyes: 0.8,
      furnace: 1.2,
      wings: 0.4,
    },
  ],
  [
    2,
    {
      gem: FALLEN_GEM,
      chest: [38, 120],
      lean: 8,
      nod: -6,
      head: [0, 24],
      jaw: 0.7,
      hand: [880, 760],
      palm: 262,
      bend: -0.6,
      grip: 0.2,
      eyes: 0.5,
      furnace: 0.6,
      wings: 0.2,
    },
  ],
  [
    4,
    {
      gem: FALLEN_GEM,
      chest: [36, 206],
      lean: 9,
      nod: 12,
      head: [6, 56],
      jaw: 0.2,
      hand: [818, 880],
      palm: 250,
      grip: 0.5,
      eyes: 0.15,
      furnace: 0.35,
      wings: 0,
    },
  ],
  [
    6,
    {
      gem: FALLEN_GEM,
      chest: [34, 194],
      lean: 8,
      nod: 9,
      head: [4, 50],
      jaw: 0.14,
      hand: [818, 872],
      palm: 250,
      grip: 0.5,
      eyes: 0.04,
      furnace: 0.3,
      wings: 0.02,
    },
  ],
];

/**
 * Fire, circle and hit are laid over the finished pose, so they change from frame to frame without
 * blending. FIRE has no entry for frames 0, 7 and 8, where nothing flies. Breathing is weaker
 * during actions, to leave the keyed movement clear.
 */
const animations = {
  idle: { frames: 8, draw: (i: number) => breathing(STANDING, i / 8) },
  attack: { frames: 9, draw: (i: number) => ({ ...breathing(poseAt(HURL, i), i / 8, 0.4), fire: FIRE[i] }) },
  summon: {
    frames: 8,
    draw: (i: number) => ({ ...breathing(poseAt(CAST, i), i / 8, 0.4), circle: CIRCLE[i] }),
  },
  damage: { frames: 9, draw: (i: number) => ({ ...breathing(poseAt(RECOIL, i), i / 8, 0.4), hit: HIT[i] }) },
  ko: { frames: 7, draw: (i: number) => breathing(poseAt(FALL, i), i / 8, 0.2) },
};

function gem() {
  const sheet = createSheet(GEM_SIZE, GEM_SIZE);
  sheet.add(ruby(sheet));
  return sheet.toString();
}

/**
 * Two digits keep the files in order when sorted by name: 3 becomes 03, as in idle_03.png.
 */
const number = (i: number) => String(i).padStart(2, '0');

export const pictures = Object.fromEntries([
  [`${FOLDER}/gem.png`, { width: GEM_SIZE, height: GEM_SIZE, svg: gem }],
  [`${FOLDER}/defeated.png`, { width: 1200, height: 1000, svg: () => triumphPanel(ruby) }],
  ...Object.entries(animations).flatMap(([name, { frames, draw }]) =>
    Array.from({ length: frames }, (_, i) => [
      `${FOLDER}/${name}_${number(i)}.png`,
      { width: DEMON_SIZE, height: DEMON_SIZE, palette: true, quality: 100, svg: () => drawDemon(draw(i)) },
    ]),
  ),
]);
