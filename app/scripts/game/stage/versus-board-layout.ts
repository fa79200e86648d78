/*
 * Works out where the local board and the rival's miniature stand between the HUD and the world
 * map, then writes the result to the page. The calculation reads the document but changes nothing;
 * a separate step turns its numbers into style values and canvas sizes, and another removes those
 * set on the body. Both steps that use a frame slice need the same one, or the drawn borders won't
 * match the computed widths.
 */
import type { ActiveLevelConfig } from '../launch/types';
import type { FrameSlice } from './frame-slices';

export interface VersusBoardLayoutInputs {
  document: Document;
  getComputedStyle(element: Element): Pick<CSSStyleDeclaration, 'width'>;
  gameWidth: number;
  gameHeight: number;
  minBoardCols: number;
  maxBoardCols: number;
  /** The local board's present width, which may be less than its level's. */
  cols: number;
  /** Visible scene units from the canvas's top to its bottom. */
  cameraHeight: number;
  frameSlice: FrameSlice;
  levelConfig: Pick<ActiveLevelConfig, 'boardCols'> | null | undefined;
  /** Where the rival may play another level: the width of theirs. */
  opponentCols?: number | null;
}

/** Where the two boards of a versus game stand, in surface pixels. A slot is as wide as the level's board. */
export interface VersusBoardLayout {
  canvasW: number;
  canvasH: number;
  frameH: number;
  frameW: number;
  slotFrameW: number;
  /** The middle of the local board. */
  playerX: number;
  previewSlotCols: number;
  previewSlotBoardW: number;
  /** The miniature's size against the local board's. */
  previewScale: number;
  previewFrameW: number;
  previewFrameH: number;
  previewCanvasW: number;
  previewCanvasH: number;
  /** The middle of the miniature. */
  previewX: number;
  previewY: number;
}

const SIDE_MARGIN = 18;
const FALLBACK_HUD_WIDTH = 250;
const COLUMN_GAP = 28;
const BOARD_GAP = 36;
const CANVAS_MARGIN = 40;
const MIN_PREVIEW_WIDTH = 120;
const MAX_PREVIEW_SCALE = 0.4;
/** The miniature stands a little to the left of the middle of its place, and above the frame's foot. */
const PREVIEW_NUDGE = 18;
const PREVIEW_RISE = 24;
const FRAME_OVERLAP = 18;
const CANVAS_DROP = 25;

/**
 * Takes the widest of the HUD and the sidebar's panels, so that the board clears them all. A HUD
 * that is absent or has no width counts as 250.
 */
function hudWidth({ document, getComputedStyle }: VersusBoardLayoutInputs, hud: HTMLElement | null): number {
  let width = hud?.offsetWidth || FALLBACK_HUD_WIDTH;
  for (const panel of document.getElementById('sidebar')?.children ?? []) {
    // A width such as "auto" parses to NaN and counts as 0, which would otherwise spoil the
    // maximum.
    const styled = Number.parseFloat(getComputedStyle(panel).width) || 0;
    width = Math.max(width, (panel as HTMLElement).offsetWidth || 0, styled);
  }
  return width;
}

export function calculateVersusBoardLayout(inputs: VersusBoardLayoutInputs): VersusBoardLayout {
  const { document, gameWidth, gameHeight, cameraHeight, frameSlice, cols } = inputs;
  // Anything that truncates to 0 or isn't a number gives the other value: 12.7 becomes 12, while
  // null, undefined and 0.5 fall through.
  const whole = (value: unknown, otherwise: number) => Math.trunc(Number(value)) || otherwise;
  const inBounds = (count: number) => Math.min(inputs.maxBoardCols, Math.max(inputs.minBoardCols, count));

  const hud = document.querySelector<HTMLElement>('.hud');
  const left = (hud?.offsetLeft || SIDE_MARGIN) + hudWidth(inputs, hud) + COLUMN_GAP;
  const map = document.getElementById('world-map');
  const right = (map ? map.offsetLeft : gameWidth - 418) - COLUMN_GAP;

  const fullFrameH = gameHeight - 14;
  const fullCanvasH = gameHeight - 36 - 66;
  // A board that walls have narrowed keeps its place.
  const slotCols = Math.max(cols, inBounds(whole(inputs.levelConfig?.boardCols, cols)));
  // Without a width of their own, the rival gets the local slot's. It is held to the bounds here
  // because the slot may follow an unbounded `cols`.
  const previewSlotCols = inBounds(whole(inputs.opponentCols, slotCols));
  // The side borders keep the picture's proportions, so they grow with the frame's height. With a
  // board of 400, innerX 100, h 1000 and frameH 500, the frame is 400 + 100 - 18 = 482 wide.
  const frameWidth = (boardW: number, frameH: number) =>
    boardW + (frameSlice.innerX * 2 * frameH) / frameSlice.h - FRAME_OVERLAP;

  // First the size at full height, to learn whether it has to shrink.
  const fullSlotFrameW = frameWidth((slotCols * fullCanvasH) / cameraHeight, fullFrameH);
  const widestFrame = right - left - BOARD_GAP - MIN_PREVIEW_WIDTH - PREVIEW_NUDGE;
  // Only the width before the overlap is taken off grows in proportion to the scale, so the
  // overlap is added back on both sides. For a full width of 982 and 782 to spare, 800 / 1000
  // gives 0.8, and 1000 * 0.8 - 18 is exactly 782.
  const scale = Math.min(1, (widestFrame + FRAME_OVERLAP) / (fullSlotFrameW + FRAME_OVERLAP));
  const canvasH = fullCanvasH * scale;
  const frameH = fullFrameH * scale;

  // One column is one scene unit wide: 10 columns on a canvas 800 high that shows 20 units take
  // 400 pixels.
  const boardWidth = (count: number) => (count * canvasH) / cameraHeight;
  const slotFrameW = frameWidth(boardWidth(slotCols), frameH);
  const previewSlotBoardW = boardWidth(previewSlotCols);
  const previewSlotFrameW = frameWidth(previewSlotBoardW, frameH);
  // When the local board had to shrink, this comes out at MIN_PREVIEW_WIDTH; otherwise it is
  // larger.
  const room = right - (left + slotFrameW + BOARD_GAP) - PREVIEW_NUDGE;
  // For a frame 600 wide, a room of 120 gives 0.2, while a room of 300 would give 0.5 and is held
  // to 0.4.
  const previewScale = Math.min(MAX_PREVIEW_SCALE, room / previewSlotFrameW);
  const previewFrameW = previewSlotFrameW * previewScale;
  const previewFrameH = frameH * previewScale;
  const previewX = right - previewFrameW / 2 - PREVIEW_NUDGE;

  // The local board is centred between the HUD and the miniature. Its position rests on the slot's
  // width and only `frameW` on the present columns, so a narrowed board shrinks around the same
  // middle.
  return {
    canvasW: boardWidth(slotCols) + CANVAS_MARGIN,
    canvasH,
    frameH,
    frameW: frameWidth(boardWidth(cols), frameH),
    slotFrameW,
    playerX: (left + previewX - previewFrameW / 2 - BOARD_GAP) / 2,
    previewSlotCols,
    previewSlotBoardW,
    previewScale,
    previewFrameW,
    previewFrameH,
    previewCanvasW: (previewSlotBoardW + CANVAS_MARGIN) * previewScale,
    previewCanvasH: canvasH * previewScale,
    previewX,
    previewY: gameHeight / 2 + frameH / 2 - PREVIEW_RISE - previewFrameH / 2,
  };
}

export interface VersusBoardPlacement {
  document: Document;
  /** The rival's miniature. */
  opponent: HTMLElement;
  layout: VersusBoardLayout;
  frameSlice: FrameSlice;
}

export function applyVersusBoardLayout({
  document,
  opponent,
  layout,
  frameSlice,
}: VersusBoardPlacement): void {
  const { previewFrameW, previewFrameH, previewScale } = layout;
  const write = (element: HTMLElement, lengths: Record<string, number>) => {
    for (const [name, length] of Object.entries(lengths)) element.style.setProperty(name, `${length}px`);
  };

  // The panel starts beside the slot, not beside the present frame, and so stays put when the
  // board narrows.
  write(document.body, {
    '--versus-player-x': layout.playerX,
    '--versus-player-width': layout.frameW,
    '--versus-panel-left': layout.playerX + layout.slotFrameW / 2 + SIDE_MARGIN,
    '--versus-panel-right': SIDE_MARGIN,
  });
  write(opponent, {
    left: layout.previewX,
    top: layout.previewY,
    width: previewFrameW,
    height: previewFrameH,
  });
  opponent.dataset.slotCols = String(layout.previewSlotCols);

  // From the frame picture's own pixels to the miniature's: first to the local frame's height,
  // then down by the preview scale.
  const scale = (layout.frameH / frameSlice.h) * previewScale;
  const inner = {
    '--game-frame-h': previewFrameH,
    '--game-frame-inner-x': frameSlice.innerX * scale,
    '--game-frame-center-w': layout.previewSlotBoardW * previewScale,
  };
  const frame = opponent.querySelector<HTMLElement>('.versus-opponent-frame');
  if (frame) {
    write(frame, {
      ...inner,
      '--game-frame-outer-w': frameSlice.outerW * scale,
      '--game-frame-top-h': frameSlice.topH * scale,
      '--game-frame-bottom-h': frameSlice.bottomH * scale,
      width: previewFrameW,
    });
    const glow = opponent.querySelector<HTMLElement>('.versus-invasion-glow-layer');
    if (glow) write(glow, { ...inner, width: previewFrameW, height: previewFrameH });
  }

  const canvas = opponent.querySelector<HTMLCanvasElement>('.versus-opponent-grid');
  if (!canvas) return;
  write(canvas, {
    width: layout.previewCanvasW,
    height: layout.previewCanvasH,
    '--versus-opponent-canvas-offset-y': CANVAS_DROP * previewScale,
  });
  // Two canvas pixels for each style pixel keep the small picture sharp, and at least one keeps
  // the canvas from being empty.
  const width = Math.max(1, Math.round(layout.previewCanvasW * 2));
  const height = Math.max(1, Math.round(layout.previewCanvasH * 2));
  // Even an unchanged size would wipe the picture until the next frame.
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
}

/** The player's board goes back to the middle of the stage. */
export function clearVersusBoardLayout({ body }: Document): void {
  // These names have to match the ones written to the body above. The rival's own element keeps
  // its styles.
  for (const name of ['player-x', 'player-width', 'panel-left', 'panel-right']) {
    body.style.removeProperty(`--versus-${name}`);
  }
}
