/*
 * Composes square canvases that show a reward inside a broken container, or the two layers of a
 * gear: the reward in its window and the face with a hole. `traceHiddenRewardHole` supplies one
 * jagged outline, which rim, opening and bevel use at different scales, so they stay in step.
 * Painting order matters: later layers cover earlier ones, and the clip to the opening must be
 * lifted before the edge is stroked. No picture is kept between calls; a canvas is reused only
 * when the pose brings one.
 */
import { type CanvasMaker, createTile, TILE_SIZE, type TileImage } from './tile-canvas';

/** How the reward stands in the hole. Absent, zero and invalid scales count as 1. */
export interface HiddenRewardPose {
  /** A canvas to draw on again instead of a new one. */
  canvas?: HTMLCanvasElement;
  /** Squeezes the reward sideways, as a card that turns over. */
  rewardScaleX?: number;
  /**
   * Sizes both directions. It has a lower bound but no upper one; what grows past the opening is
   * cut off there.
   */
  rewardScale?: number;
  /** Radians. */
  rewardRotation?: number;
}

/** Paints containers that are broken open, with what they hide inside. Every canvas is square. */
export interface HiddenRewardArt {
  makeHiddenRewardHoleCanvas(
    containerImage: TileImage,
    rewardImage: TileImage,
    size?: number,
    pose?: HiddenRewardPose,
  ): HTMLCanvasElement;
  /** The reward in a round dark window: it stands still behind a gear's face while that turns. */
  makeHiddenRewardGearObjectCanvas(
    rewardImage: TileImage,
    size?: number,
    pose?: HiddenRewardPose,
  ): HTMLCanvasElement;
  /** The gear's face with a see-through opening. */
  makeHiddenRewardGearShellCanvas(containerImage: TileImage, size?: number): HTMLCanvasElement;
}

type Context = CanvasRenderingContext2D;
type Stops = readonly (readonly [offset: number, color: string])[];

/** The broken edge: the distance of each corner from the middle, point 0 straight up, then clockwise. */
export const HIDDEN_REWARD_HOLE_RADII: readonly number[] = [
  1.0, 0.91, 1.06, 0.94, 1.03, 0.89, 1.05, 0.93, 1.01, 0.9, 1.07, 0.92, 1.04, 0.88, 1.02, 0.95, 1.0, 0.89,
  1.06, 0.94, 1.03, 0.9, 1.05, 0.92,
];

// Fractions of the tile.
const CENTER_X = 0.5;
const CENTER_Y = 0.51;
const HOLE_RADIUS = 0.292;
const HOLE_STRETCH = 1.04;
/**
 * Smaller than the shell's opening, whose nearest corner lies at 0.292 × 0.96 × 0.88 = 0.247, so
 * the whole window fits inside when the two are laid over each other unturned.
 */
const WINDOW_RADIUS = 0.235;
const CRACK_START = 0.315;

// The outline's scale for each layer.
const RIM = 1.1;
/**
 * The rim is filled out to 1.1 and the opening takes its inside away up to 0.96, which leaves a
 * dark band of about 0.292 × 0.14 = 0.041 of the tile.
 */
const OPENING = 0.96;
const BEVEL = 1.01;

const MIN_SCALE = 0.004;

/** Angle from the middle, length, bend at half the way. */
const CRACKS = [
  [-2.48, 0.082, -0.14],
  [-1.72, 0.065, 0.18],
  [-0.67, 0.075, -0.18],
  [0.08, 0.09, 0.16],
  [0.92, 0.072, -0.16],
  [1.73, 0.084, 0.14],
  [2.55, 0.068, -0.18],
] as const;

/** Starts a new path along the broken edge. */
export function traceHiddenRewardHole(context: Context, size: number, radiusScale = 1): void {
  context.beginPath();
  HIDDEN_REWARD_HOLE_RADII.forEach((factor, index) => {
    // The 24 points stand 15 degrees apart. At size 100 and scale 1, point 0 lands at (50, 20.6),
    // as 51 − 29.2 × 1.04 = 20.6, and point 6 at (80.7, 51).
    const angle = (index / HIDDEN_REWARD_HOLE_RADII.length) * 2 * Math.PI - Math.PI / 2;
    const radius = HOLE_RADIUS * size * radiusScale * factor;
    const x = CENTER_X * size + Math.cos(angle) * radius;
    const y = CENTER_Y * size + Math.sin(angle) * radius * HOLE_STRETCH;
    if (index === 0) context.moveTo(x, y);
    else context.lineTo(x, y);
  });
  context.closePath();
}

function addStops(gradient: CanvasGradient, stops: Stops): CanvasGradient {
  for (const [offset, color] of stops) gradient.addColorStop(offset, color);
  return gradient;
}

/** Darkens the tile from a ring around the hole's middle outwards. */
function fillShade(context: Context, size: number, inner: number, outer: number, edgeOpacity: number): void {
  const x = CENTER_X * size;
  const y = CENTER_Y * size;
  // Beyond the outer radius the edge opacity holds right to the tile's corners, so callers clip
  // first. With the hole's radii 0.2 and 0.31, the middle stop lies at 0.2 + 0.72 × 0.11 = 0.279.
  context.fillStyle = addStops(context.createRadialGradient(x, y, inner * size, x, y, outer * size), [
    [0, 'rgba(0,0,0,0)'],
    [0.72, 'rgba(0,0,0,0.10)'],
    [1, `rgba(0,0,0,${edgeOpacity})`],
  ]);
  context.fillRect(0, 0, size, size);
}

/** The broken edge has a thickness: it lies in the dark. */
function fillRim(context: Context, size: number, opacity: number): void {
  // Restoring the state takes the shadow away again. Otherwise later layers would cast it too, and
  // in the gear's shell it would erase beyond the opening.
  context.save();
  context.shadowColor = 'rgba(0,0,0,0.92)';
  context.shadowBlur = 0.065 * size;
  context.fillStyle = `rgba(9,7,12,${opacity})`;
  traceHiddenRewardHole(context, size, RIM);
  context.fill();
  context.restore();
}

function strokeBevel(context: Context, size: number): void {
  context.strokeStyle = addStops(
    context.createLinearGradient(0.24 * size, 0.23 * size, 0.76 * size, 0.79 * size),
    [
      [0, 'rgba(8,6,10,0.94)'],
      [0.45, 'rgba(24,18,23,0.88)'],
      [0.62, 'rgba(255,243,211,0.50)'],
      [1, 'rgba(255,250,229,0.78)'],
    ],
  );
  context.lineWidth = 0.027 * size;
  context.lineJoin = 'bevel';
  traceHiddenRewardHole(context, size, BEVEL);
  context.stroke();
}

function strokeCracks(context: Context, size: number): void {
  context.strokeStyle = 'rgba(4,3,6,0.72)';
  // Below a size of 187.5 the minimum takes over: 128 would give a line of only 1.02 pixels.
  context.lineWidth = Math.max(1.5, 0.008 * size);
  context.lineJoin = 'bevel';
  for (const [angle, length, bend] of CRACKS) {
    const x = (CENTER_X + Math.cos(angle) * CRACK_START) * size;
    const y = (CENTER_Y + Math.sin(angle) * CRACK_START * HOLE_STRETCH) * size;
    const reach = length * size;
    context.beginPath();
    context.moveTo(x, y);
    context.lineTo(x + Math.cos(angle + bend) * 0.52 * reach, y + Math.sin(angle + bend) * 0.52 * reach);
    context.lineTo(x + Math.cos(angle) * reach, y + Math.sin(angle) * reach);
    context.stroke();
  }
}

function drawReward(context: Context, image: TileImage, size: number, pose: HiddenRewardPose): void {
  // A negative scale isn't replaced by 1 but ends at `MIN_SCALE`. The squeeze can only narrow: a
  // scale of 1.2 with a squeeze of 0.5 draws 0.6 across and 1.2 upright.
  const scale = Math.max(MIN_SCALE, pose.rewardScale || 1);
  const squeeze = Math.min(1, Math.max(MIN_SCALE, pose.rewardScaleX || 1));
  context.save();
  context.translate(0.5 * size, 0.5 * size);
  context.rotate(pose.rewardRotation || 0);
  // Set after the rotation, so that the squeeze follows the picture's own width even when it is
  // turned.
  context.scale(scale * squeeze, scale);
  context.drawImage(image, -0.5 * size, -0.5 * size, size, size);
  context.restore();
}

export function createHiddenRewardArt(document: CanvasMaker): HiddenRewardArt {
  function clearTile(canvas: HTMLCanvasElement | undefined, size: number): Context {
    if (!canvas) return createTile(document, size);
    // Assigning a width, even the same one, empties a canvas and resets its context, so it is done
    // only on a change.
    if (canvas.width !== size) canvas.width = size;
    if (canvas.height !== size) canvas.height = size;
    const context = canvas.getContext('2d')!;
    // This obeys the transform and clip in force, so each painting must end with both restored for
    // the canvas to be used again.
    context.clearRect(0, 0, size, size);
    return context;
  }

  return {
    makeHiddenRewardHoleCanvas(containerImage, rewardImage, size = TILE_SIZE, pose = {}) {
      const context = clearTile(pose.canvas, size);
      context.drawImage(containerImage, 0, 0, size, size);
      fillRim(context, size, 0.94);

      context.save();
      traceHiddenRewardHole(context, size, OPENING);
      context.clip();
      context.fillStyle = addStops(
        context.createRadialGradient(
          0.56 * size,
          0.58 * size,
          0.03 * size,
          CENTER_X * size,
          CENTER_Y * size,
          0.36 * size,
        ),
        [
          [0, 'rgb(53,43,55)'],
          [0.62, 'rgb(24,19,28)'],
          [1, 'rgb(5,4,8)'],
        ],
      );
      context.fillRect(0, 0, size, size);
      drawReward(context, rewardImage, size, pose);
      fillShade(context, size, 0.2, 0.31, 0.78);
      context.restore();

      // Comes after `restore`, since the clip would cut off these strokes, which lie mostly
      // outside the opening.
      strokeBevel(context, size);
      strokeCracks(context, size);
      return context.canvas;
    },

    makeHiddenRewardGearObjectCanvas(rewardImage, size = TILE_SIZE, pose = {}) {
      const context = clearTile(pose.canvas, size);
      context.save();
      context.beginPath();
      context.arc(CENTER_X * size, CENTER_Y * size, WINDOW_RADIUS * size, 0, 2 * Math.PI);
      context.clip();
      context.fillStyle = 'rgb(5,4,8)';
      context.fillRect(0, 0, size, size);
      drawReward(context, rewardImage, size, pose);
      fillShade(context, size, 0.15, 0.24, 0.72);
      context.restore();
      return context.canvas;
    },

    makeHiddenRewardGearShellCanvas(containerImage, size = TILE_SIZE) {
      const context = createTile(document, size);
      context.drawImage(containerImage, 0, 0, size, size);
      fillRim(context, size, 0.96);
      // Erases what lies under the next fill, of which only the opacity counts, not the colour.
      // The mode must go back before the bevel, or that stroke would erase too.
      context.globalCompositeOperation = 'destination-out';
      context.fillStyle = '#000';
      traceHiddenRewardHole(context, size, OPENING);
      context.fill();
      context.globalCompositeOperation = 'source-over';
      strokeBevel(context, size);
      return context.canvas;
    },
  };
}
