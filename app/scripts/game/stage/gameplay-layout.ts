/*
 * Turns measurements of the page into pixel lengths for the game canvas, the decorative frame and,
 * in versus, the two boards. Outside versus the canvas gets what the HUD and the world map leave
 * over; in versus one shared calculation supplies the canvas size, the frame height and the
 * placing of the boards. The frame's width follows from the canvas height, so a change to the
 * canvas rule moves the frame as well. Mode, columns and level come through getters at the time of
 * use, while the game size, camera height and frame slice are taken once at creation.
 */
import type { ActiveLevelConfig } from '../launch/types';
import type { CanvasSize } from '../render/gameplay-camera';
import type { FrameSlice } from './frame-slices';
import {
  applyVersusBoardLayout,
  calculateVersusBoardLayout,
  clearVersusBoardLayout,
  type VersusBoardLayout,
} from './versus-board-layout';

export interface GameplayLayoutDeps {
  document: Document;
  getComputedStyle(element: Element): CSSStyleDeclaration;
  gameWidth: number;
  gameHeight: number;
  /** Visible scene units from the canvas's top to its bottom. */
  cameraHeight: number;
  frameSlice: FrameSlice;
  minBoardCols: number;
  maxBoardCols: number;
  getCols(): number;
  getVersusMode(): boolean;
  getDeathmatchMode(): boolean;
  getLevelConfig(): Pick<ActiveLevelConfig, 'boardCols'> | null | undefined;
  /** The width of the rival's level where it may be another one. */
  getOpponentBoardCols?(): number | null | undefined;
  /** Mounts the rival's board. */
  ensureVersusView(): void;
}

/** Sizes the board's canvas and the world's frame, in surface pixels. Measures the page at every call. */
export interface GameplayLayoutController {
  canvasSize(): CanvasSize;
  resizeGameFrame(): void;
  versusMetrics(): VersusBoardLayout;
  /** Mounts and places the rival's board in versus, and keeps it from being read out otherwise. */
  layoutVersusBoards(): void;
}

const SIDE_MARGIN = 18;
const FALLBACK_HUD_WIDTH = 250;
const FALLBACK_MAP_WIDTH = 400;
/**
 * This floor applies before the frame's inset comes off, so a framed canvas can shrink to 360 - 2
 * * 60 = 240 by 420 - 2 * 33 = 354.
 */
const MIN_CANVAS = { w: 360, h: 420 };
/** What a frame takes from the canvas on each side. */
const FRAME_INSET = { x: 60, y: 33 };
const FRAME_MARGIN = 14;
/** The frame lies a little over the board's edges. */
const FRAME_OVERLAP = 18;
/**
 * Horizontal and vertical factors, pasted as the two arguments of the last CSS scale().
 */
const DEATHMATCH_SCALE = '0.985, 0.99';

/** The frame moves with the canvas below it, whatever shakes, shifts or skews the board. */
const frameTransform = (scale: string): string =>
  'translate(-50%, -50%)' +
  ' translate(var(--earthquake-board-x, 0px), var(--earthquake-board-y, 0px))' +
  ' rotate(var(--earthquake-board-rotation, 0deg))' +
  ' translateY(var(--versus-shift-y, 0px)) scale(var(--versus-shift-scale, 1))' +
  ` skewX(var(--versus-hallucination-skew, 0deg)) scale(${scale})`;

export function createGameplayLayoutController(deps: GameplayLayoutDeps): GameplayLayoutController {
  const { document, gameWidth, gameHeight, cameraHeight, frameSlice } = deps;
  const findFrame = () => document.getElementById('game-frame');

  const versusMetrics = (): VersusBoardLayout =>
    calculateVersusBoardLayout({
      document,
      getComputedStyle: deps.getComputedStyle,
      gameWidth,
      gameHeight,
      minBoardCols: deps.minBoardCols,
      maxBoardCols: deps.maxBoardCols,
      cols: deps.getCols(),
      cameraHeight,
      frameSlice,
      levelConfig: deps.getLevelConfig(),
      opponentCols: deps.getOpponentBoardCols?.(),
    });

  function canvasSize(): CanvasSize {
    if (deps.getVersusMode()) {
      const { canvasW, canvasH } = versusMetrics();
      return { w: canvasW, h: canvasH };
    }
    // A hidden element measures 0, not undefined, so || is needed here: ?? would give its space to
    // the canvas instead of using the fallback.
    const hudWidth = document.querySelector<HTMLElement>('.hud')?.offsetWidth || FALLBACK_HUD_WIDTH;
    const mapWidth = document.getElementById('world-map')?.offsetWidth || FALLBACK_MAP_WIDTH;
    const frame = findFrame();
    // A frame without a data-src, or one hidden by its inline style, takes nothing from the
    // canvas. Hiding it through a stylesheet would not be noticed here.
    const framed = Boolean(frame?.dataset.src) && frame?.style.display !== 'none';
    const inset = framed ? FRAME_INSET : { x: 0, y: 0 };
    // With a gameWidth of 1600, both fallback widths and a frame, the width is 1600 - 250 - 400 -
    // 72 = 878, less 120, which gives 758.
    return {
      w: Math.max(MIN_CANVAS.w, gameWidth - hudWidth - mapWidth - 4 * SIDE_MARGIN) - 2 * inset.x,
      h: Math.max(MIN_CANVAS.h, gameHeight - 2 * SIDE_MARGIN) - 2 * inset.y,
    };
  }

  function resizeGameFrame(): void {
    const frame = findFrame();
    if (!frame?.dataset.src) return;
    const height = deps.getVersusMode() ? versusMetrics().frameH : gameHeight - FRAME_MARGIN;
    const scale = height / frameSlice.h;
    // The camera shows cameraHeight units over the canvas height and a column is one unit wide.
    // Ten columns on a canvas 800 high with a camera height of 20 make 10 * 800 / 20 = 400 pixels.
    const boardWidth = (deps.getCols() * canvasSize().h) / cameraHeight;
    const inner = {
      width: boardWidth + 2 * frameSlice.innerX * scale - FRAME_OVERLAP,
      height,
      '--game-frame-h': height,
      '--game-frame-inner-x': frameSlice.innerX * scale,
      '--game-frame-center-w': boardWidth,
    };
    const borders = {
      '--game-frame-outer-w': frameSlice.outerW * scale,
      '--game-frame-top-h': frameSlice.topH * scale,
      '--game-frame-bottom-h': frameSlice.bottomH * scale,
    };
    const transform = frameTransform(deps.getDeathmatchMode() ? DEATHMATCH_SCALE : '1, 1');
    const place = (element: HTMLElement, lengths: Record<string, number>) => {
      // Custom properties can only be written through setProperty; assigning them as fields of
      // style would have no effect.
      for (const [name, length] of Object.entries(lengths)) element.style.setProperty(name, `${length}px`);
      element.style.transform = transform;
    };
    place(frame, { ...inner, ...borders });
    const glow = document.getElementById('versus-invasion-player-glow');
    if (glow) place(glow, inner);
  }

  function layoutVersusBoards(): void {
    const versus = deps.getVersusMode();
    const findOpponent = () => document.getElementById('versus-opponent');
    if (versus && !findOpponent()) deps.ensureVersusView();
    // Looked up again because ensureVersusView may just have added the element. If it is still
    // absent, the layout is skipped without an error.
    const opponent = findOpponent();
    opponent?.setAttribute('aria-hidden', String(!versus));
    if (!versus) clearVersusBoardLayout(document);
    else if (opponent) applyVersusBoardLayout({ document, opponent, layout: versusMetrics(), frameSlice });
  }

  return { canvasSize, resizeGameFrame, versusMetrics, layoutVersusBoards };
}
