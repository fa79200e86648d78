/*
 * Ties activity codes to a text key and an accent colour, and paints such a label over a view of
 * the rival's board. The caller looks the code up, turns the key into a label and hands it to
 * drawBadge with the colour; a code without an entry has no badge. Drawing goes from back to
 * front: the dimming, the plate, then the text.
 */
import { clamp } from '../../../rules/numbers';
import {
  VERSUS_BOARD_ACTIVITY_CARD_DECK,
  VERSUS_BOARD_ACTIVITY_COMPLETED,
  VERSUS_BOARD_ACTIVITY_JACKPOT,
  VERSUS_BOARD_ACTIVITY_LEVEL,
  VERSUS_BOARD_ACTIVITY_MAP,
  VERSUS_BOARD_ACTIVITY_PAUSED,
} from '../../../rules/versus/board-activity';
import type { Rectangle } from './miniature-geometry';

/** What a rival may be busy with instead of playing. */
export const ACTIVITY_BADGES: ReadonlyMap<number, { text: string; accent: string }> = new Map([
  [VERSUS_BOARD_ACTIVITY_PAUSED, { text: 'versus.activityPaused', accent: '#d7d1de' }],
  [VERSUS_BOARD_ACTIVITY_CARD_DECK, { text: 'versus.activityCardDeck', accent: '#d7b3ff' }],
  [VERSUS_BOARD_ACTIVITY_JACKPOT, { text: 'versus.activityJackpot', accent: '#ffd166' }],
  [VERSUS_BOARD_ACTIVITY_COMPLETED, { text: 'versus.activityCompleted', accent: '#a7ffca' }],
  [VERSUS_BOARD_ACTIVITY_MAP, { text: 'versus.activityMap', accent: '#d7b3ff' }],
  [VERSUS_BOARD_ACTIVITY_LEVEL, { text: 'versus.activityLevel', accent: '#a8d6ff' }],
]);

/** Dims the view, and writes the label on a plate in its middle. */
export function drawBadge(
  ctx: CanvasRenderingContext2D,
  view: Rectangle,
  label: string,
  accent: string,
): void {
  // A view 300 wide gives 31.5 px; one of 160 would give 16.8 and is raised to 22, one of 500
  // would give 52.5 and is held at 46.
  const size = clamp(view.width * 0.105, 22, 46);
  // Pairs with the restore at the end, which undoes the shifted origin, the font and the glow for
  // whatever is drawn next.
  ctx.save();
  ctx.fillStyle = 'rgb(8 4 15 / 66%)';
  ctx.fillRect(view.x, view.y, view.width, view.height);

  // From here on the origin is the middle of the view, so the plate starts at minus half its size
  // and the text sits at 0, 0.
  ctx.translate(view.x + view.width / 2, view.y + view.height / 2);
  ctx.font = `900 ${size}px "Segoe UI", Arial, sans-serif`;
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.letterSpacing = `${Math.max(1, 0.08 * size)}px`;

  // Font and letter spacing must be set before this, because both change the measured width. The
  // plate stays 12 px away from either side of the view.
  const width = Math.min(view.width - 24, ctx.measureText(label).width + 1.15 * size);
  const height = 1.85 * size;
  ctx.beginPath();
  // Canvases without roundRect get square corners.
  if (ctx.roundRect) ctx.roundRect(-width / 2, -height / 2, width, height, 0.32 * size);
  else ctx.rect(-width / 2, -height / 2, width, height);
  ctx.fillStyle = 'rgb(23 13 36 / 94%)';
  ctx.fill();
  ctx.strokeStyle = accent;
  ctx.lineWidth = Math.max(2, 0.055 * size);
  ctx.stroke();

  ctx.fillStyle = accent;
  // Set only after the plate has been filled and stroked, so that just the letters glow.
  ctx.shadowColor = accent;
  ctx.shadowBlur = 0.38 * size;
  // On a narrow board a long word is squeezed rather than cut off.
  ctx.fillText(label, 0, 0, width - 0.4 * size);
  ctx.restore();
}
