/*
 * Plays a timed sequence in the real editor by clicking, dragging, scrolling and moving a slider
 * on its page. The steps are built once the world is open, share one start time and run strictly
 * one after another. The tour's context is asked after each step, and the editor is closed however
 * the sequence ends.
 */
import { GRID_CELL_SELECTOR } from '../../editor/grid/cells';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { glide } from '../pacing';
import type { TourContext } from '../trailer-types';
import { drag } from './pointer-drag';
import type { EditorStagePorts, TourWorld } from './tour-ports';
import { markStage, overflowOf, scrollTo } from './tour-stage';

const CELL = `#editor-grid ${GRID_CELL_SELECTOR}`;
const LEVELS_SHOWN = 4;
const LEVEL_MS = 450;
const PALETTE_SCROLL_PIXELS = 420;
const FALL_SPEED = { rise: 20, most: 90 };

/** The last free cell in which a block would stay. */
function dropTarget(document: Document): HTMLElement | undefined {
  // A block rests on the floor row or on a filled cell directly below: an empty cell in row 5
  // needs a filled one in row 6 of the same column.
  const isSupported = ({ dataset: { r, c } }: HTMLElement) =>
    Number(r) === BOARD_ROWS - 1 ||
    document.querySelector(`${CELL}.filled[data-r="${Number(r) + 1}"][data-c="${c}"]`);
  // The query answers in document order, so reversing it makes find() stop at the last fitting
  // cell.
  return [...document.querySelectorAll<HTMLElement>(`${CELL}:not(.filled, .locked)`)]
    .reverse()
    .find(isSupported);
}

/**
 * The tile must lie wholly inside the palette's visible box, because the drag grabs it at its
 * centre on the screen. With no such tile the result is undefined, and drag() throws.
 */
function firstTileInView(palette: HTMLElement | null): Element | undefined {
  if (!palette) return undefined;
  const view = palette.getBoundingClientRect();
  return [...palette.querySelectorAll('.palette-tile:not(.limit-reached, .is-secret-unavailable)')].find(
    (tile) => {
      const { top, bottom } = tile.getBoundingClientRect();
      return top >= view.top && bottom <= view.bottom;
    },
  );
}

/** The editor's eight seconds, step by step. */
function editorSteps(api: EditorStagePorts, context: TourContext): (() => unknown)[] {
  const { document, now } = api;
  const start = now();
  const find = (selector: string) => document.querySelector<HTMLElement>(selector);
  const click = (selector: string) => () => find(selector)?.click();
  // Waits for a moment counted from the start, not for a fixed length, so small delays don't add
  // up: a drag that ends at 2700 ms leaves 150 ms before the 2850 mark. A mark already passed
  // costs no wait.
  const until = (ms: number) => () => context.wait(Math.max(0, start + ms - now()));

  // Read when the steps are built, so the editor must already be showing its level list.
  const levels = [...document.querySelectorAll<HTMLElement>('.editor-level-item')].slice(0, LEVELS_SHOWN);
  if (levels.length < LEVELS_SHOWN) throw new Error('Trailer editor needs four levels');

  async function scrollPalette(): Promise<void> {
    const palette = find('#editor-palette');
    if (!palette) return;
    const distance = Math.min(overflowOf(palette), PALETTE_SCROLL_PIXELS);
    await glide(context, now, 650, (share) => scrollTo(palette, distance * share));
  }

  async function raiseFallSpeed(): Promise<void> {
    const slider = document.querySelector<HTMLInputElement>('#cfg-fall-ms');
    if (!slider) return;
    const from = Number(slider.value);
    // A slider at 30 glides to 50, and one at 80 stops at 90.
    const to = Math.min(FALL_SPEED.most, from + FALL_SPEED.rise);
    slider.focus({ preventScroll: true });
    const hasArrived = await glide(context, now, 950, (share) => {
      slider.value = String(Math.round(from + (to - from) * share));
      // Setting a value from script fires no event, so the editor's listeners would miss the
      // change without this one.
      slider.dispatchEvent(new Event('input', { bubbles: true }));
    });
    // A glide that was broken off sends no final change.
    if (hasArrived) slider.dispatchEvent(new Event('change', { bubbles: true }));
  }

  // The level clicks fall at about 0, 450, 900 and 1350 ms, and the first drag starts at 1800 ms.
  // Each entry is a function, so a drag looks for its source and target only when its turn comes.
  return [
    // Looked up anew each time: a click draws the list again.
    ...levels.flatMap(({ dataset }, index) => [
      click(`.editor-level-item[data-level="${dataset.level}"]`),
      until((index + 1) * LEVEL_MS),
    ]),
    () => drag(api, context, find(`${CELL}.filled:not(.locked)`), dropTarget(document), 800),
    until(2850),
    click('.editor-tab[data-tab="palette"]'),
    scrollPalette,
    () => drag(api, context, firstTileInView(find('#editor-palette')), dropTarget(document), 950),
    until(4900),
    click('.editor-tab[data-tab="config"]'),
    until(5300),
    raiseFallSpeed,
    until(8000),
  ];
}

/** Shows the editor at work on a copy of the world. */
export async function playTrailerEditor(
  api: EditorStagePorts,
  context: TourContext,
  world: TourWorld,
): Promise<void> {
  try {
    // Inside the try, so that an opening that fails halfway is closed as well.
    await api.openEditor(world);
    if (!context.isCurrent()) return;
    markStage(api.document, 'editor');
    for (const step of editorSteps(api, context)) {
      await step();
      if (!context.isCurrent()) return;
    }
  } finally {
    api.closeEditor();
  }
}
