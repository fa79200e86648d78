/*
 * Draws the marks of a block that need no picture file: a plain square in the block's colour, a
 * notch for its turn and a red halo. The functions work around the origin, so the caller has to
 * move and turn the context to the block's centre first. Sizes follow the cell, with least line
 * widths that keep outlines visible on small boards.
 */
import { cssColor } from '../../../game/effects/match-break-drawing';
import {
  ORIENTATION_NOTCH_DEPTH,
  ORIENTATION_NOTCH_HALF_WIDTH,
} from '../../../game/render/orientation-notch';
import { BLOCK_DEFS } from '../../../rules/block-table';
import { readSpriteName } from './sprite-name';

const UNKNOWN_COLOR = '#78618f';
/**
 * Being a Map, it finds nothing for a name such as 'constructor', which a plain object would
 * inherit. A later entry replaces an earlier one with the same id.
 */
const FALLBACK_COLORS = new Map([
  ...BLOCK_DEFS.map(({ id, color }): [string, string] => [id, cssColor(color)]),
  ['brick', '#7f8992'],
  ['brick_damaged', '#606970'],
  ['steel', '#aab5c1'],
  ['lava', '#d14d20'],
  ['woodencrate', '#9e612f'],
  ['cursed_statue', '#796444'],
  ['cursed_statue_awakened', '#a17745'],
  ['steampunk_gear', '#9a8a60'],
  ['ice', '#92d9f4'],
]);

/** A coloured square around the origin, for a sprite whose picture isn't there. */
export function drawFallback(ctx: CanvasRenderingContext2D, spriteId: string, cw: number, ch: number): void {
  // Only the first part after the prefixes picks the colour: 'reward:ice:diamond' becomes
  // 'ice:diamond' and then 'ice', and 'brick:terracotta' becomes 'brick'.
  const [id = ''] = readSpriteName(spriteId)
    .plain.replace(/^reward:/, '')
    .split(':');
  const square = [-0.44 * cw, -0.44 * ch, 0.88 * cw, 0.88 * ch] as const;
  ctx.fillStyle = FALLBACK_COLORS.get(id) ?? UNKNOWN_COLOR;
  ctx.fillRect(...square);
  ctx.strokeStyle = 'rgb(255 255 255 / 55%)';
  ctx.lineWidth = Math.max(2, 0.04 * Math.min(cw, ch));
  ctx.strokeRect(...square);
}

/** The notch in the upper edge of a block whose turn matters. */
export function drawOrientation(ctx: CanvasRenderingContext2D, cw: number, ch: number): void {
  const size = Math.min(cw, ch);
  const top = -0.49 * ch;
  ctx.save();
  ctx.beginPath();
  ctx.moveTo(-size * ORIENTATION_NOTCH_HALF_WIDTH, top);
  ctx.lineTo(0, top + size * ORIENTATION_NOTCH_DEPTH);
  ctx.lineTo(size * ORIENTATION_NOTCH_HALF_WIDTH, top);
  ctx.lineCap = 'square';
  ctx.lineJoin = 'miter';
  ctx.fillStyle = 'rgb(7 9 12 / 97%)';
  ctx.fill();
  ctx.strokeStyle = 'rgb(24 29 34 / 96%)';
  ctx.lineWidth = Math.max(1.5, 0.027 * size);
  ctx.stroke();
  // The same open path is stroked again, thinner and lighter, so this has to follow the broad dark
  // stroke. The upper side stays without a line, since only fill() closes the path.
  ctx.strokeStyle = 'rgb(226 232 235 / 78%)';
  ctx.lineWidth = Math.max(1, 0.007 * size);
  ctx.stroke();
  ctx.restore();
}

/** The red ring around a piece that came from another board. */
export function drawInvaderHalo(ctx: CanvasRenderingContext2D, cell: number): void {
  const radius = 0.55 * cell;
  // Stops count from the inner circle: the strongest one, 0.82, lies at 0.38 + 0.82 × 0.62 ≈ 0.89
  // of the radius, about 0.49 of a cell from the centre, near the block's edge.
  const ring = ctx.createRadialGradient(0, 0, 0.38 * radius, 0, 0, radius);
  ring.addColorStop(0, 'rgb(255 79 111 / 0%)');
  ring.addColorStop(0.64, 'rgb(255 79 111 / 18%)');
  ring.addColorStop(0.82, 'rgb(255 79 111 / 92%)');
  ring.addColorStop(1, 'rgb(255 79 111 / 0%)');
  ctx.fillStyle = ring;
  ctx.beginPath();
  ctx.arc(0, 0, radius, 0, 2 * Math.PI);
  ctx.fill();
}
