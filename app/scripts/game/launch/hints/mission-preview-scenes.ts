/*
 * Builds short demonstrations of how blocks link, each as a list of timed phases in playing order.
 * A builder first fixes the places of its blocks from the measures of the stage, then returns
 * phases whose draw functions work out the picture from the elapsed seconds. Pair, trio and
 * quartet arrange their blocks and leave the sequence to one shared function, while the air and
 * combo scenes bring their own. A phase begins with the picture in which the one before it ended,
 * so positions and durations must be changed together.
 */
import type { BlockDef } from '../../../rules/block-table';
import { easeOutCubic } from '../../../rules/numbers';
import {
  burstOpacity,
  burstSink,
  burstSize,
  cssColor,
  shardAngle,
  shardColor,
  shardSpeed,
  shardStart,
} from '../../effects/match-break-drawing';
import type { PreviewBlock, PreviewOwner, PreviewStage } from './mission-preview-stage';
import type { LinkPreviewOptions } from './mission-preview-types';

/** A stretch of an animation. What it shows follows from the time since its start alone. */
export interface PreviewPhase {
  seconds: number;
  draw(seconds: number): void;
  onEnd?(): void;
}

const SETTLE_SECONDS = 0.06;
const SPAWN_SECONDS = 0.12;
const LINK_PAUSE_SECONDS = 0.55;

/**
 * Grows a block from 0.18 of its size to full size within 0.12 seconds. The cap at 1 then holds it
 * there for the rest of the fall.
 */
const spawnScale = (seconds: number): number =>
  0.18 + 0.82 * easeOutCubic(Math.min(1, seconds / SPAWN_SECONDS));

const drawAll = (stage: PreviewStage, blocks: readonly PreviewBlock[]): void => {
  for (const block of blocks) stage.draw(block);
};

/** A block drops in from above, among others that lie there already. */
function fallPhase(
  stage: PreviewStage,
  faller: PreviewBlock,
  resting: readonly PreviewBlock[],
): PreviewPhase {
  // The way starts one block above the canvas and ends at the faller's own y. With a size of 40, a
  // fall speed of 236 and a y of 118, it is 158 pixels and takes about 0.67 seconds.
  return {
    seconds: (faller.y + stage.size) / stage.fallSpeed,
    draw(seconds) {
      drawAll(stage, resting);
      stage.draw(faller, seconds * stage.fallSpeed - stage.size, spawnScale(seconds));
    },
  };
}

interface Link {
  faller: PreviewBlock;
  /** What the faller links with. */
  partners: readonly PreviewBlock[];
  /** What stays. */
  others?: readonly PreviewBlock[];
}

function linkPhases(
  stage: PreviewStage,
  { faller, partners, others = [] }: Link,
  breakSeconds: number,
  options: LinkPreviewOptions,
): PreviewPhase[] {
  const linked = [...partners, faller];
  // The mean of the upper left corners, moved by half a block to the centre of the link. Two
  // blocks of size 40 at y 162 and 122 give 142 + 20 = 162, the edge where they touch.
  const middle = (axis: 'x' | 'y') =>
    linked.reduce((sum, block) => sum + block[axis], 0) / linked.length + stage.size / 2;
  return [
    fallPhase(stage, faller, [...partners, ...others]),
    {
      seconds: SETTLE_SECONDS,
      draw() {
        drawAll(stage, linked);
        drawAll(stage, others);
      },
      onEnd: () => options.onMatch?.({ x: middle('x'), y: middle('y') }),
    },
    {
      seconds: breakSeconds,
      draw(seconds) {
        drawAll(stage, others);
        for (const block of linked) stage.drawBreak(block, seconds / breakSeconds);
      },
    },
    { seconds: options.pauseSeconds ?? LINK_PAUSE_SECONDS, draw: () => drawAll(stage, others) },
  ];
}

/**
 * Without a team link every owner becomes undefined, and the stage then draws no halo around the
 * block.
 */
const ownersOf = (options: LinkPreviewOptions) => (owner: PreviewOwner) =>
  options.teamLink === true ? owner : undefined;

/** A block lands on one like it. */
export function pairPhases(
  stage: PreviewStage,
  def: BlockDef,
  breakSeconds: number,
  options: LinkPreviewOptions,
): PreviewPhase[] {
  const owner = ownersOf(options);
  const x = stage.columns(1)[0]!;
  const partner = { def, x, y: stage.floor, owner: owner(0) };
  // One size above the partner, not one pitch, so the two touch without the gap that trio and
  // quartet leave between their rows.
  const faller = { def, x, y: stage.floor - stage.size, owner: owner(1) };
  return linkPhases(stage, { faller, partners: [partner] }, breakSeconds, options);
}

/** A block completes a corner of three. */
export function trioPhases(
  stage: PreviewStage,
  def: BlockDef,
  other: BlockDef,
  breakSeconds: number,
  options: LinkPreviewOptions,
): PreviewPhase[] {
  const owner = ownersOf(options);
  const [left, right] = stage.columns(2) as [number, number];
  const upper = stage.floor - stage.pitch;
  // The partners lie below the faller and to its right. The other block fills the fourth cell, so
  // that the upper right partner doesn't hang in the air, and it alone stays after the break.
  const link = {
    faller: { def, x: left, y: upper, owner: owner(0) },
    partners: [
      { def, x: left, y: stage.floor, owner: owner(0) },
      { def, x: right, y: upper, owner: owner(1) },
    ],
    others: [{ def: other, x: right, y: stage.floor }],
  };
  return linkPhases(stage, link, breakSeconds, options);
}

/** A block falls into the middle of a T. */
export function quartetPhases(
  stage: PreviewStage,
  def: BlockDef,
  otherLeft: BlockDef,
  otherRight: BlockDef,
  breakSeconds: number,
  options: LinkPreviewOptions,
): PreviewPhase[] {
  const owner = ownersOf(options);
  const [left, middle, right] = stage.columns(3) as [number, number, number];
  const upper = stage.floor - stage.pitch;
  // Three blocks in the upper row and the middle one below form the T, two for each owner. The two
  // others hold up its arms.
  const link = {
    faller: { def, x: middle, y: upper, owner: owner(1) },
    partners: [
      { def, x: left, y: upper, owner: owner(0) },
      { def, x: middle, y: stage.floor, owner: owner(0) },
      { def, x: right, y: upper, owner: owner(1) },
    ],
    others: [
      { def: otherLeft, x: left, y: stage.floor },
      { def: otherRight, x: right, y: stage.floor },
    ],
  };
  return linkPhases(stage, link, breakSeconds, options);
}

const AIR_FALL_SECONDS = 0.78;
const AIR_PAUSE_SECONDS = 0.5;
/** The share of the fall after which the blocks approach each other. */
const AIR_SLIDE_START = 0.34;

/** Two players' blocks meet before either lands. */
export function airPhases(stage: PreviewStage, def: BlockDef, breakSeconds: number): PreviewPhase[] {
  const { width, height, size } = stage;
  const margin = Math.round(0.14 * width);
  const y = Math.round(0.48 * height);
  // Here the two meet, side by side: on a canvas 220 wide with blocks of 40, at x 70 and 110. The
  // slide must end exactly there, since drawBreak uses the block's own x and y.
  const left: PreviewBlock = { def, x: Math.round(width / 2 - size), y, owner: 0 };
  const right: PreviewBlock = { def, x: Math.round(width / 2), y, owner: 1 };
  return [
    {
      seconds: AIR_FALL_SECONDS,
      draw(seconds) {
        const fall = seconds / AIR_FALL_SECONDS;
        // Stays 0 for the first 0.34 of the fall, so the blocks drop straight down, then runs to
        // 1. On a canvas 220 wide, the left block moves from 31 to 70 and the right one from 149
        // to 110.
        const slide = easeOutCubic(Math.max(0, (fall - AIR_SLIDE_START) / (1 - AIR_SLIDE_START)));
        const top = (y + size) * fall - size;
        stage.draw(left, top, 1, margin + (left.x - margin) * slide);
        const start = width - margin - size;
        stage.draw(right, top, 1, start + (right.x - start) * slide);
      },
    },
    {
      seconds: breakSeconds,
      draw(seconds) {
        stage.drawBreak(left, seconds / breakSeconds);
        stage.drawBreak(right, seconds / breakSeconds);
      },
    },
    { seconds: AIR_PAUSE_SECONDS, draw() {} },
  ];
}

const COMBO_SHOW_SECONDS = 0.38;
const COMBO_BREAK_SECONDS = 0.62;
const COMBO_LABEL_SECONDS = 0.55;
const COMBO_PAUSE_SECONDS = 0.38;
const labelFont = (size: number): string => `900 ${Math.round(size)}px Nunito, "Segoe UI", Arial, sans-serif`;
const SHARDS = 14;

/** In a chain the shards fly farther than in a single link. */
function drawComboBurst(stage: PreviewStage, { def, x, y }: PreviewBlock, progress: number): void {
  const { context, size } = stage;
  const seconds = progress * COMBO_BREAK_SECONDS;
  const color = cssColor(def.color);
  context.save();
  context.translate(x + size / 2, y + size / 2);
  context.globalAlpha = burstOpacity(progress);
  for (let shard = 0; shard < SHARDS; shard++) {
    const side = (Math.max(3, Math.round(0.18 * size)) + (shard % 4 === 3 ? 2 : 0)) * burstSize(progress);
    if (side < 0.5) continue;
    const angle = shardAngle(shard);
    // Distances count in block sizes until fillRect multiplies them by the size. `up` is
    // subtracted there because y grows downwards on a canvas.
    const flown = 2.7 * seconds;
    const right = Math.cos(angle) * (shardStart(shard) + shardSpeed(shard) * flown);
    const up = Math.sin(angle) * (shardStart(shard) + shardSpeed(shard) * flown) + 0.22 * flown;
    context.fillStyle = shardColor(shard, color);
    context.fillRect(right * size - side / 2, (burstSink(progress) - up) * size - side / 2, side, side);
  }
  context.restore();
}

export interface ComboScene {
  /** What the first link is made of. */
  first: BlockDef;
  /** What falls into the second. */
  second: BlockDef;
  other: BlockDef;
  isTeam: boolean;
  /** Empty for none. */
  label: string;
}

/** A link lets a block fall into another link. */
export function comboPhases(stage: PreviewStage, scene: ComboScene): PreviewPhase[] {
  const { size, pitch, floor, context } = stage;
  const owner = (index: PreviewOwner) => (scene.isTeam ? index : undefined);
  const [left, right] = stage.columns(2) as [number, number];
  const middle = floor - pitch;
  const top = middle - pitch;

  // The faller and its partner form the first link, in the middle row. Once they are gone, the
  // block above the partner can drop one pitch onto its like on the floor.
  const faller: PreviewBlock = { def: scene.first, x: left, y: middle, owner: owner(0) };
  const partner: PreviewBlock = { def: scene.first, x: right, y: middle, owner: owner(1) };
  const dropped: PreviewBlock = { def: scene.second, x: right, y: top, owner: owner(0) };
  const landed: PreviewBlock = { ...dropped, y: middle };
  const target: PreviewBlock = { def: scene.second, x: right, y: floor, owner: owner(1) };
  const other: PreviewBlock = { def: scene.other, x: left, y: floor };
  const board = [dropped, partner, target, other];

  /** As long as the first fall, so that the eye can follow. */
  const dropSeconds = (middle + size) / stage.fallSpeed;

  // measureText uses the font that is set on the context, so the full size has to be set before
  // the label is measured.
  context.font = labelFont(0.6 * size);
  // Shrinks a label wider than 94 percent of the canvas: with 206.8 pixels of room and a text of
  // 413.6, the share is 0.5. The lower bound of 1 avoids a division by zero for a text without
  // width.
  const labelShare = Math.min(1, (0.94 * stage.width) / Math.max(1, context.measureText(scene.label).width));
  const font = labelFont(0.6 * size * labelShare);

  function drawLabel(opacity: number): void {
    if (!scene.label || opacity <= 0) return;
    const x = stage.width / 2;
    const y = top - Math.round(0.55 * size);
    // Sets every shadow value anew on each pass. Without the default, the offset of the dark pass
    // would carry over to the two violet ones above it.
    const write = (fill: string, glow: string, blur: number, offset = 0) => {
      context.fillStyle = fill;
      context.shadowColor = glow;
      context.shadowBlur = blur;
      context.shadowOffsetY = offset;
      context.fillText(scene.label, x, y);
    };
    context.save();
    context.globalAlpha = opacity;
    context.font = font;
    context.textAlign = 'center';
    context.textBaseline = 'middle';
    write('rgba(10,18,32,0.85)', 'rgba(10,18,32,0.85)', 0, Math.round(0.08 * size));
    write('#A050FF', 'rgba(160,80,255,0.55)', size);
    write('#A050FF', 'rgba(160,80,255,0.95)', Math.round(0.38 * size));
    context.restore();
  }

  return [
    { seconds: COMBO_SHOW_SECONDS, draw: () => drawAll(stage, board) },
    fallPhase(stage, faller, board),
    {
      seconds: SETTLE_SECONDS,
      draw() {
        drawAll(stage, board);
        stage.draw(faller);
      },
    },
    {
      seconds: dropSeconds + SETTLE_SECONDS,
      // The first link bursts while the upper block drops. The phase outlasts the drop by the
      // settling time, and the caps at 1 keep the block on its target and the burst at its end
      // until then.
      draw(seconds) {
        stage.draw(other);
        stage.draw(target);
        stage.draw(dropped, top + pitch * Math.min(1, seconds / dropSeconds));
        const progress = Math.min(1, seconds / COMBO_BREAK_SECONDS);
        drawComboBurst(stage, faller, progress);
        drawComboBurst(stage, partner, progress);
      },
    },
    {
      seconds: COMBO_BREAK_SECONDS,
      draw(seconds) {
        const progress = seconds / COMBO_BREAK_SECONDS;
        stage.draw(other);
        drawComboBurst(stage, landed, progress);
        drawComboBurst(stage, target, progress);
        // Reaches full opacity after a third of the break. The next phase starts at 1 as well, so
        // the label fades out without a jump.
        drawLabel(Math.min(1, 3 * progress));
      },
    },
    {
      seconds: COMBO_LABEL_SECONDS,
      draw(seconds) {
        stage.draw(other);
        drawLabel(1 - seconds / COMBO_LABEL_SECONDS);
      },
    },
    { seconds: COMBO_PAUSE_SECONDS, draw: () => stage.draw(other) },
  ];
}
