/*
 * Paints the rival's board from the latest sample, anew at each renderBoard call. A paint works
 * out the geometry, fits the frame, clips to the board and then lays ground, entities and activity
 * label over one another in that order. The picture store gets renderBoard as its repaint
 * callback, so a paint can also start from there. The level in play is carried from paint to paint
 * and decides whether a level notice is shown, so the order in which states are painted matters.
 */
import { drawMatchBreak } from '../../../game/effects/match-break-drawing';
import { STANDARD_APPEARANCE_ORDER_IDS } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import {
  VERSUS_BOARD_ACTIVITY_COMPLETED,
  VERSUS_BOARD_ACTIVITY_LEVEL,
  VERSUS_BOARD_ACTIVITY_MAP,
  VERSUS_BOARD_ACTIVITY_PLAYING,
} from '../../../rules/versus/board-activity';
import {
  type BoardEntity,
  type BoardSample,
  ENTITY,
  FULL_OPACITY,
  META,
  UNITS_PER_CELL,
  UNITS_PER_RADIAN,
} from '../../stream/board-frame';
import { ACTIVITY_BADGES, drawBadge } from './activity-badge';
import { drawFallback, drawInvaderHalo, drawOrientation } from './block-marks';
import { boardAngle, burstProgress, entityPose } from './entity-pose';
import {
  type MiniatureBoard,
  miniatureBoard,
  type Rectangle,
  surfaceX,
  surfaceY,
} from './miniature-geometry';
import { findOpponentCanvas } from './opponent-view';
import { createSpriteImages, isLoaded, type SpriteImages, type SpriteImagesDeps } from './sprite-images';
import { burstColorOf, readSpriteName } from './sprite-name';

/** Their pictures hold only the symbol, and lie on the common base. */
const STANDARD_SPRITES: ReadonlySet<string> = new Set(STANDARD_APPEARANCE_ORDER_IDS);

/**
 * Each of these ends the level in play, so a later notice for the same level number is shown
 * again.
 */
const BETWEEN_LEVELS: ReadonlySet<number> = new Set([
  VERSUS_BOARD_ACTIVITY_COMPLETED,
  VERSUS_BOARD_ACTIVITY_MAP,
  VERSUS_BOARD_ACTIVITY_LEVEL,
]);

export interface VersusOpponentPainterDeps extends SpriteImagesDeps {
  document: Document;
  now(): number;
  /**
   * The text may hold {n}, which drawActivity replaces with the level.
   */
  translate(key: string): string;
  cameraHeight: number;
  /** Those of the player's own board. */
  boardAlphas: { background: number; grid: number; edge: number };
  isVersusMode(): boolean;
  /**
   * Null leaves an empty ground, with slotCols() and BOARD_ROWS for its size.
   */
  getSample(now: number): BoardSample | null;
  /**
   * May be a fraction while the board narrows; `cols` is the full number.
   */
  displayedCols(now: number, cols: number): number;
  slotCols(): number;
  resizeFrame(cols: number): unknown;
}

/** Draws the watched rival's board. Between two paints it keeps nothing but pictures. */
export interface VersusOpponentCanvasPainter extends SpriteImages {
  drawFallback: typeof drawFallback;
  drawOrientation: typeof drawOrientation;
  drawMatch: typeof drawMatchBreak;
  /** Over the viewport, else the whole canvas. Nothing for a rival who plays. */
  drawActivity(
    ctx: CanvasRenderingContext2D,
    canvas: HTMLCanvasElement,
    activity: number,
    viewport?: Rectangle | null,
    level?: number,
  ): void;
  /**
   * Does nothing outside versus mode or while the view has no canvas.
   */
  renderBoard(now: number): void;
}

/** The board counts angles counter-clockwise with y up; the surface's y points down. */
function moveToEntity(ctx: CanvasRenderingContext2D, board: MiniatureBoard, entity: BoardEntity): void {
  // Moving comes before turning, so the entity turns about its own centre and later drawing can be
  // centred on 0, 0.
  ctx.translate(surfaceX(board, entity[ENTITY.x]), surfaceY(board, entity[ENTITY.y]));
  ctx.rotate(-entity[ENTITY.angle] / UNITS_PER_RADIAN);
}

function drawCentred(ctx: CanvasRenderingContext2D, image: HTMLImageElement, side: number): void {
  ctx.drawImage(image, -side / 2, -side / 2, side, side);
}

/**
 * The shadow stays on for all that is drawn next, until the caller restores the context.
 */
function glow(ctx: CanvasRenderingContext2D, color: string, blur: number): void {
  ctx.shadowColor = color;
  ctx.shadowBlur = blur;
}

export function createVersusOpponentCanvasPainter(
  deps: VersusOpponentPainterDeps,
): VersusOpponentCanvasPainter {
  // The callback may only run later: renderBoard uses levelInPlay, which is declared after this
  // line.
  const sprites = createSpriteImages(deps, () => renderBoard(deps.now()));
  /** The level that the rival is in the middle of; 0 between two levels. */
  let levelInPlay = 0;

  const drawActivity: VersusOpponentCanvasPainter['drawActivity'] = (
    ctx,
    canvas,
    activity,
    viewport = null,
    level = 1,
  ) => {
    const badge = ACTIVITY_BADGES.get(activity);
    if (!badge) return;
    const view = viewport ?? { x: 0, y: 0, width: canvas.width, height: canvas.height };
    drawBadge(ctx, view, deps.translate(badge.text).replace('{n}', String(level)), badge.accent);
  };

  /** Only the ground is turned: the entities' places carry the board's rotation already. */
  function drawGround(ctx: CanvasRenderingContext2D, board: MiniatureBoard, angle: number): void {
    const { width, height } = board;
    const { background, grid, edge } = deps.boardAlphas;
    ctx.save();
    // Moves the origin to the centre, turns, and moves it back to the corner, so the board turns
    // in place and the lines below can count from 0.
    ctx.translate(board.x + width / 2, board.y + height / 2);
    ctx.rotate(-angle);
    ctx.translate(-width / 2, -height / 2);
    ctx.fillStyle = `rgb(5 5 7 / ${background})`;
    ctx.fillRect(0, 0, width, height);

    ctx.beginPath();
    // Inner lines only, seven for eight columns; the edge is stroked separately. Columns use
    // colWidth, which shrinks with the board, while rows keep the full cell.
    for (let col = 1; col < board.cols; col++) {
      ctx.moveTo(col * board.colWidth, 0);
      ctx.lineTo(col * board.colWidth, height);
    }
    for (let row = 1; row < board.rows; row++) {
      ctx.moveTo(0, row * board.cell);
      ctx.lineTo(width, row * board.cell);
    }
    ctx.lineWidth = 2;
    ctx.strokeStyle = `rgb(255 255 255 / ${grid})`;
    ctx.stroke();
    ctx.strokeStyle = `rgb(255 255 255 / ${edge})`;
    // Set in by half the line width of 2, so the whole edge line lies inside the board and an
    // unturned board's clip doesn't cut it.
    ctx.strokeRect(1, 1, width - 2, height - 2);
    ctx.restore();
  }

  function drawBlock(ctx: CanvasRenderingContext2D, board: MiniatureBoard, pose: BoardEntity): void {
    const { cell } = board;
    const sprite = pose[ENTITY.sprite];
    const name = readSpriteName(sprite);
    // Set before anything is drawn, so halo, base, picture and notch fade together.
    ctx.globalAlpha = pose[ENTITY.opacity] / FULL_OPACITY;
    moveToEntity(ctx, board, pose);
    ctx.scale(pose[ENTITY.scaleX] / UNITS_PER_CELL, pose[ENTITY.scaleY] / UNITS_PER_CELL);

    // The halo is drawn before the glow is set, so it casts no shadow itself, and it lies beneath
    // the block.
    if (name.invader) {
      drawInvaderHalo(ctx, cell);
      glow(ctx, '#ff4f70', 0.34 * cell);
    }
    if (STANDARD_SPRITES.has(name.plain)) {
      const base = sprites.imageFor('__base');
      if (isLoaded(base)) drawCentred(ctx, base, 0.98 * cell);
    }
    // Replaces an invader's red glow from here on; the base beneath has been drawn with the red
    // one.
    if (name.lucky) glow(ctx, '#ffd75e', 0.35 * cell);
    const image = sprites.imageFor(sprite);
    if (isLoaded(image)) drawCentred(ctx, image, 0.96 * cell);
    else drawFallback(ctx, sprite, cell, cell);
    if (name.oriented) drawOrientation(ctx, cell, cell);
  }

  function drawEntities(
    ctx: CanvasRenderingContext2D,
    board: MiniatureBoard,
    sample: BoardSample,
    now: number,
  ): void {
    for (const entity of sample.current.entities.values()) {
      // A burst is drawn at the place it was sent with. Its opacity tells its progress, so it
      // isn't used as transparency as a block's is.
      const burstColor = burstColorOf(entity[ENTITY.sprite]);
      ctx.save();
      if (burstColor === null) {
        drawBlock(ctx, board, entityPose(entity, sample, now, board.rows));
      } else {
        moveToEntity(ctx, board, entity);
        drawMatchBreak(ctx, burstColor, burstProgress(entity, sample, now), board.cell);
      }
      ctx.restore();
    }
  }

  /** A board that an attack or a card choice has just stopped also tells that its level is being readied. */
  function shownActivity(activity: number, level: number): number {
    // After play at level 12, a notice for level 12 counts as play and leaves levelInPlay as it
    // is, so repeated paints stay quiet too. A notice for 13 passes and sets it to 0. Activities
    // outside both branches, such as a card choice, don't touch it.
    if (activity === VERSUS_BOARD_ACTIVITY_LEVEL && level === levelInPlay)
      return VERSUS_BOARD_ACTIVITY_PLAYING;
    if (activity === VERSUS_BOARD_ACTIVITY_PLAYING) levelInPlay = level;
    else if (BETWEEN_LEVELS.has(activity)) levelInPlay = 0;
    return activity;
  }

  function renderBoard(now: number): void {
    const canvas = findOpponentCanvas(deps.document);
    const ctx = deps.isVersusMode() ? canvas?.getContext('2d') : null;
    if (!canvas || !ctx) return;
    const sample = deps.getSample(now);
    const meta = sample?.current.meta;
    // With `||`, a width of 0 falls back just as a missing one does.
    const cols = meta?.[META.cols] || deps.slotCols();
    const rows = meta?.[META.rows] || BOARD_ROWS;
    const shownCols = deps.displayedCols(now, cols);
    const board = miniatureBoard(canvas, deps.cameraHeight, { cols, rows, shownCols });
    // Without a sample the comparison is false, which takes the class off again.
    canvas.classList.toggle('versus-opponent-hallucinating', meta?.[META.hallucinating] === 1);
    deps.resizeFrame(shownCols);

    // Comes before the clip, so the margins around the board are cleared as well.
    ctx.clearRect(0, 0, canvas.width, canvas.height);
    ctx.save();
    // The pictures are several times the size of a cell here, and would sparkle as they move.
    ctx.imageSmoothingQuality = 'medium';
    ctx.beginPath();
    ctx.rect(board.x, board.y, board.width, board.height);
    ctx.clip();
    drawGround(ctx, board, sample ? boardAngle(sample, now) : 0);
    if (sample && meta) {
      drawEntities(ctx, board, sample, now);
      // A level of 0 is read as 1, so it can't match the 0 that levelInPlay holds between levels.
      const level = meta[META.level] || 1;
      drawActivity(ctx, canvas, shownActivity(meta[META.activity], level), board, level);
    } else levelInPlay = 0;
    ctx.restore();
  }

  return { ...sprites, drawFallback, drawOrientation, drawActivity, drawMatch: drawMatchBreak, renderBoard };
}
