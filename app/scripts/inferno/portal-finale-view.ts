/*
 * Stages the portal of the boss's finale by building elements and switching CSS classes on them.
 * One portal element serves the teasing, finalizing, opening and closing states, and each summons
 * fits it to the boss's inline box again. Teasing and engulfing share one timer, so whichever
 * comes later cancels the other's pending step. `release` stops the timers and takes back the
 * elements and classes, after which the view can start anew.
 */
import type { TimerHandle } from '../runtime/runtime-environment-types';
import type { BoardBurst, InfernoPortalFinaleView, InfernoPortalFinaleViewDeps } from './boss-view-types';

export const PORTAL_ART = 'assets/blocks/special/portal.png';

const TEASE_MS = 1150;
const ENGULF_MS = 1500;
const CLOSE_MS = 850;
const BURST_MS = 1250;
/** Portals in one link that stir it strongly. */
const STRONG_LINK = 3;

/** Of a cell. */
const TILE_SIZE = 0.8;
/** What the canvas shows beyond the board's height, in rows. Its width says nothing about the board's. */
const SPARE_ROWS = 0.5;

const STATES = ['is-pair', 'is-triple', 'is-finalizing', 'is-open', 'is-closing'] as const;
type PortalState = (typeof STATES)[number];

/** How the tile of a cell flies: every cell its own way, the same in every burst. */
export function tileFlight(row: number, col: number): { x: number; y: number; spin: number } {
  // The angle is in degrees before the conversion. Row 1, column 2 gives 73 + 274 = 347 degrees,
  // so x is 0.974 * 88, rounded to 86, y is -0.225 * 94, rounded to -21, and the odd sum spins it
  // by 290.
  const angle = ((73 * row + 137 * col) * Math.PI) / 180;
  return {
    x: Math.round(Math.cos(angle) * (80 + 8 * row)),
    y: Math.round(Math.sin(angle) * (80 + 7 * col)),
    spin: (row + col) % 2 === 0 ? -290 : 290,
  };
}

export function createInfernoPortalFinaleView(deps: InfernoPortalFinaleViewDeps): InfernoPortalFinaleView {
  const { document, window, rectToBodyRect } = deps;
  let portal: HTMLElement | null = null;
  let bursts: HTMLElement | null = null;
  let closeTimer: TimerHandle | undefined;
  let finishTimer: TimerHandle | undefined;
  let burstTimer: TimerHandle | undefined;

  function createPortal(): HTMLElement {
    const element = document.createElement('div');
    element.className = 'inferno-finale-portal';
    element.setAttribute('aria-hidden', 'true');
    const art = document.createElement('img');
    art.className = 'inferno-finale-portal-art';
    art.src = PORTAL_ART;
    art.alt = '';
    art.draggable = false;
    element.append(art);
    return element;
  }

  /** Brings the portal behind the boss, in its size; nothing without a boss. */
  function summon(): HTMLElement | null {
    const boss = deps.bossImage();
    if (!boss?.isConnected || !boss.parentElement) return null;
    portal ??= createPortal();
    if (portal.parentElement !== boss.parentElement) boss.parentElement.append(portal);
    // Only inline styles are copied, so the boss's box has to be set there for the portal to match
    // it.
    const { left, top, width, height } = boss.style;
    Object.assign(portal.style, { left, top, width, height });
    return portal;
  }

  // Clears every state first, so that the portal carries one at most, and none when no state is
  // given.
  const enter = (element: HTMLElement, state?: PortalState): void => {
    element.classList.remove(...STATES);
    if (state) element.classList.add(state);
  };

  function show(state: PortalState): HTMLElement | null {
    const element = summon();
    if (!element) return null;
    // A step of `engulf` that is still waiting would otherwise replace this state with the closing
    // one.
    window.clearTimeout(closeTimer);
    enter(element, state);
    return element;
  }

  function scatterTiles({ rows = 0, cols = 0, cells = [] }: Partial<BoardBurst>, board: HTMLElement): void {
    const stage = document.getElementById('stage');
    if (!stage || rows <= 0 || cols <= 0 || cells.length === 0) return;
    const stageRect = rectToBodyRect(stage.getBoundingClientRect());
    const { left, top, width, height } = rectToBodyRect(board.getBoundingClientRect());
    // A canvas 420 pixels high with 10 rows gives 420 / 10.5 = 40 pixels a cell.
    const cell = height / (rows + SPARE_ROWS);
    // Both rectangles are in the same body coordinates, so the difference places the board's
    // middle within the stage, where the tiles are put.
    const middle = { x: left - stageRect.left + width / 2, y: top - stageRect.top + height / 2 };
    bursts?.remove();
    bursts = document.createElement('div');
    bursts.className = 'inferno-finale-bursts';
    bursts.setAttribute('aria-hidden', 'true');
    for (const { row, col, asset } of cells) {
      if (!asset) continue;
      const tile = document.createElement('img');
      tile.className = 'inferno-finale-burst';
      tile.alt = '';
      tile.draggable = false;
      tile.src = asset;
      const flight = tileFlight(row, col);
      // Counted from the middle to the cell's centre: with 8 columns of 40 pixels, column 0 lies
      // at (0.5 - 4) * 40 = -140 and column 7 at +140.
      tile.style.left = `${middle.x + (col + 0.5 - cols / 2) * cell}px`;
      tile.style.top = `${middle.y + (row + 0.5 - rows / 2) * cell}px`;
      tile.style.width = `${cell * TILE_SIZE}px`;
      tile.style.height = `${cell * TILE_SIZE}px`;
      tile.style.setProperty('--burst-x', `${flight.x}px`);
      tile.style.setProperty('--burst-y', `${flight.y}px`);
      tile.style.setProperty('--burst-spin', `${flight.spin}deg`);
      bursts.append(tile);
    }
    stage.append(bursts);
    // The end of an earlier burst would otherwise remove these new tiles too soon.
    window.clearTimeout(burstTimer);
    burstTimer = window.setTimeout(() => bursts?.remove(), BURST_MS);
  }

  return {
    tease(linkSize) {
      const element = summon();
      if (!element) return;
      window.clearTimeout(closeTimer);
      enter(element);
      // Applies the styles, so that the same flash starts again.
      element.getBoundingClientRect();
      enter(element, linkSize >= STRONG_LINK ? 'is-triple' : 'is-pair');
      // Ends the flash only; the portal element stays in place for the next link.
      closeTimer = window.setTimeout(() => element.classList.remove('is-pair', 'is-triple'), TEASE_MS);
    },

    prepareFinale: () => void show('is-finalizing'),
    open: () => void show('is-open'),

    explodeBoard(burst) {
      const board = document.getElementById('game-canvas');
      // The board is measured here, before the class below can change how it is laid out.
      if (board) scatterTiles(burst, board);
      board?.classList.add('inferno-finale-board-vanish');
      document.body.classList.add('inferno-finale-active');
    },

    engulf(complete) {
      const boss = deps.bossImage();
      // Without a boss there is nothing to wait for, so the caller goes on within this same call.
      if (!boss) {
        complete();
        return;
      }
      boss.classList.remove('is-floating');
      boss.classList.add('is-engulfed');
      window.clearTimeout(closeTimer);
      closeTimer = window.setTimeout(() => {
        if (portal) enter(portal, 'is-closing');
        finishTimer = window.setTimeout(() => {
          // Reached 1500 + 850 = 2350 ms after the start. The caller hears of it only while a
          // portal is in the document, so one must have been summoned before `engulf`.
          if (portal?.isConnected) complete();
        }, CLOSE_MS);
      }, ENGULF_MS);
    },

    release() {
      for (const timer of [closeTimer, finishTimer, burstTimer]) window.clearTimeout(timer);
      bursts?.remove();
      portal?.remove();
      bursts = null;
      portal = null;
      document.getElementById('game-canvas')?.classList.remove('inferno-finale-board-vanish');
      document.body.classList.remove('inferno-finale-active');
      deps.bossImage()?.classList.remove('is-engulfed');
    },
  };
}
