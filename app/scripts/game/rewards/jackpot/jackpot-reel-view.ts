import type { JackpotReel, JackpotSymbol } from './jackpot-types';
import { wrapIndex } from './reel-physics';

/** How many symbols of a drum face the player, at least in part. */
const VISIBLE_SYMBOLS = 5;
const CENTRE = 2;

/** Between two symbols of the drum. */
const DEGREES_PER_SYMBOL = 43;
const RADIANS_PER_SYMBOL = (DEGREES_PER_SYMBOL * Math.PI) / 180;
const LEAST_FACE = 0.08;
const AT_REST = 0.001;

export function createReelImages(document: Document): HTMLImageElement[] {
  return Array.from({ length: VISIBLE_SYMBOLS }, () => {
    const image = document.createElement('img');
    image.className = 'jackpot-reel-symbol';
    image.alt = '';
    image.draggable = false;
    // Otherwise a picture that is there already blinks as the reel turns.
    image.decoding = 'sync';
    image.addEventListener('load', () => {
      if (image.complete) image.style.visibility = '';
    });
    return image;
  });
}

/** An empty slot until the picture is there, rather than the symbol before. */
function showSymbol(image: HTMLImageElement, { key, asset }: JackpotSymbol): void {
  if (image.dataset.key === key) return;
  image.dataset.key = key;
  image.style.visibility = 'hidden';
  image.src = asset;
  if (image.complete && image.naturalWidth > 0) image.style.visibility = '';
}

/** Places one symbol on the drum, `position` symbols below the centre. */
function placeOnDrum(image: HTMLImageElement, position: number, isCentre: boolean): void {
  const angle = RADIANS_PER_SYMBOL * position;
  const face = Math.max(LEAST_FACE, Math.cos(angle));
  const { style } = image;
  style.top = `${(50 + 41 * Math.sin(angle)).toFixed(2)}%`;
  style.transform = `rotateX(${(-DEGREES_PER_SYMBOL * position).toFixed(2)}deg) scale(${(0.72 + 0.28 * face).toFixed(3)})`;
  style.opacity = Math.max(0.18, 0.34 + 0.66 * face).toFixed(3);
  style.zIndex = String(Math.round(30 + 20 * face));
  style.filter = `brightness(${(0.58 + 0.55 * face).toFixed(3)}) saturate(${(0.72 + 0.38 * face).toFixed(3)}) drop-shadow(0 ${(4 + 5 * face).toFixed(1)}px ${(5 + 6 * face).toFixed(1)}px rgb(0 0 0 / 62%))${isCentre ? ' drop-shadow(0 0 13px #fff)' : ''}`;
  image.classList.toggle('is-center', isCentre);
}

/** Draws a reel as a drum seen from the front: as it turns, the next symbol comes up from below. */
export function renderJackpotReel(reel: JackpotReel): void {
  // A game without a screen has no pictures to move.
  if (!reel.el.ownerDocument?.defaultView) return;
  const base = Math.floor(reel.phase);
  const fraction = reel.phase - base;
  for (let slot = 0; slot < VISIBLE_SYMBOLS; slot += 1) {
    const relative = slot - CENTRE;
    const index = base + relative;
    // A picture stays with its symbol while that crosses the window.
    const image = reel.images[wrapIndex(index, VISIBLE_SYMBOLS)];
    showSymbol(image, reel.symbols[wrapIndex(index, reel.symbols.length)]);
    placeOnDrum(image, relative - fraction, reel.stopped && relative === 0 && fraction < AT_REST);
  }
}
