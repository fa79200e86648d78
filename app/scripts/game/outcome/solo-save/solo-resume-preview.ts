import { BOARD_ROWS } from '../../../rules/board-tuning';
import type { BlockPreviewMarkup } from '../../render/block-preview-markup';
import { cssImage } from '../../stage/css-image';
import { FRAME_SLICE_SRC, type FrameSlices } from '../../stage/frame-slices';
import type { SavedCell, SoloSave } from './types';

const CELL_PX = 28;
const BOARD_PX = 292;
/** A frame's height in cells: the board's own, and what the frame adds above and below. */
const FRAME_CELLS = 15.8;
/** How far the frame lies over the board's edges, of its height. */
const FRAME_OVERLAP = 0.0169;

export interface SoloResumePreviewDeps {
  document: Document;
  blockMarkup: BlockPreviewMarkup['blockPreviewMarkupForType'];
}

const px = (length: number): string => `${length}px`;

/** The saved board, as it will be when play goes on. */
export function createSavedBoardPreview(
  { cols, grid, current }: SoloSave['board'],
  holes: NonNullable<SoloSave['state']['boardEffects']>['holes'],
  { document, blockMarkup }: SoloResumePreviewDeps,
): HTMLElement {
  const cellPx = Math.min(CELL_PX, BOARD_PX / cols);
  const board = document.createElement('div');
  board.className = 'solo-resume-board';
  board.style.setProperty('--resume-cell', px(cellPx));
  board.style.width = px(cols * cellPx);
  board.style.height = px(BOARD_ROWS * cellPx);

  function addTile({ type, data, visual }: SavedCell, row: number, col: number, size = 1): HTMLElement {
    const tile = document.createElement('div');
    tile.className = 'solo-resume-tile';
    tile.classList.toggle('is-lucky', visual.lucky);
    tile.style.cssText = `left:${px(col * cellPx)};top:${px(row * cellPx)};width:${px(size * cellPx)}`;
    // The scene turns the other way round than the page.
    if (visual.angle) tile.style.transform = `rotate(${-visual.angle}rad)`;
    tile.innerHTML = blockMarkup(type, { label: '', details: { brickColor: data.brickColor as string } });
    board.append(tile);
    return tile;
  }

  grid.forEach((cells, row) => {
    cells.forEach((cell, col) => {
      if (!cell || cell.data._blackHoleSegment) return;
      const hole = holes?.find((candidate) => candidate.row === row && candidate.col === col);
      if (hole) addTile(cell, hole.bounds.top, hole.bounds.left, hole.size);
      else addTile(cell, row, col);
    });
  });
  const { col, vy } = current.data;
  addTile(current, Math.max(-1, BOARD_ROWS / 2 - 0.5 - vy), col).classList.add('is-falling');
  return board;
}

export interface SavedBoardFrame {
  element: HTMLElement;
  /** Draws the frame from its parts, which fit every board. */
  setSlices(slices: FrameSlices): void;
}

/** The world's frame around a preview. Its picture shows whole until its parts are there. */
export function createSavedBoardFrame(
  document: Document,
  board: HTMLElement,
  { cols }: SoloSave['board'],
  address: string,
): SavedBoardFrame {
  const cellPx = Math.min(CELL_PX, BOARD_PX / cols);
  const height = cellPx * FRAME_CELLS;
  const scale = height / FRAME_SLICE_SRC.h;
  const inner = FRAME_SLICE_SRC.innerX * scale;

  const element = document.createElement('div');
  element.className = 'solo-resume-frame';
  const lengths = {
    width: cols * cellPx + 2 * inner - height * FRAME_OVERLAP,
    height,
    '--game-frame-h': height,
    '--game-frame-inner-x': inner,
    '--game-frame-center-w': cols * cellPx,
    '--game-frame-outer-w': FRAME_SLICE_SRC.outerW * scale,
    '--game-frame-top-h': FRAME_SLICE_SRC.topH * scale,
    '--game-frame-bottom-h': FRAME_SLICE_SRC.bottomH * scale,
  };
  for (const [name, length] of Object.entries(lengths)) element.style.setProperty(name, px(length));

  const whole = document.createElement('img');
  whole.className = 'solo-resume-frame-whole';
  whole.alt = '';
  whole.draggable = false;
  // A world without its picture gets the plain frame of the style sheet.
  whole.addEventListener('error', () => element.classList.add('is-plain'));
  whole.src = address;
  element.append(board, whole);

  return {
    element,
    setSlices({ left, center, right }) {
      const pieces = { left, 'center-top': center, 'center-bottom': center, right };
      for (const [place, picture] of Object.entries(pieces)) {
        const piece = document.createElement('div');
        piece.className = `game-frame-piece game-frame-${place}`;
        piece.style.backgroundImage = cssImage(picture);
        element.append(piece);
      }
      whole.hidden = true;
    },
  };
}
