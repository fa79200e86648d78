// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { blockIdToIndex, configuredStandardTypes } from '../../rules/block-table';
import { openDragBoard } from '../drag/drag.fixture';
import { createEditorRandomPreviews } from './random-previews';
import { paletteTiles } from './tiles';
import { placeBeside } from './tooltip-placement';

// Tooltip delays and preview intervals run on fake time, so the tests can step to either side of a
// limit.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe('the palette', () => {
  it('starts with the circle, and keeps its tiles when the language changes', () => {
    let language = 'en';
    // The translation reads `language` when it is called, so changing the variable is enough for
    // the next mount to produce other texts.
    const { palette, tile, remembered } = openDragBoard({}, (key) => `${language}:${key}`);
    const circle = tile('circle');
    const { length } = paletteTiles(document);
    language = 'es';
    palette.mount();
    expect(paletteTiles(document)).toHaveLength(length);
    expect([...document.querySelectorAll('.palette-tile.selected')]).toEqual([circle]);
    expect(tile('steel').textContent).toBe('es:block.steel.label');
    // The circle was chosen by default with `remember: false`, and the second mount chooses
    // nothing, so no block has been remembered.
    expect(remembered).toEqual([]);
  });

  it('refuses a greyed tile, and every tile while read-only', () => {
    const { tile, put, screen, state, pointerDrag } = openDragBoard();
    // Tries both ways of taking a block, the press that would start a drag and the click that
    // would select. Block 0, the circle, must stay the last dragged one, with no drag under way.
    function tryTile(id: string): void {
      tile(id).dispatchEvent(new PointerEvent('pointerdown', { isPrimary: true }));
      tile(id).click();
      expect([state.lastDraggedBlock, pointerDrag.drag]).toEqual([0, null]);
    }
    put(13, 0, 'potion');
    tryTile('potion');
    screen.readOnly = true;
    // No cross was put on the board, so here only the read-only state can be the reason for the
    // refusal.
    tryTile('cross');
  });
});

describe('the tooltip', () => {
  const part = (name = '') => document.getElementById(`editor-block-tooltip${name}`);

  // The columns are the block, the number of compatible icons and whether the hideable section is
  // shown. `mistery` has the section with no icons in it, which is why the two are checked
  // separately.
  it.each([
    ['skull', 7, true],
    ['random_item', 7, true],
    ['brick_damaged', 18, true],
    ['mistery', 0, true],
    ['chest_gold', 0, false],
    ['random_block', 0, false],
  ])('of %s shows %i compatible blocks after its delay', (id, icons, hasSection) => {
    const { tooltip, tile, dataForBlock } = openDragBoard();
    // The focus class stands in for `:hover`: together with `controller: true` it makes the tile
    // count as attended when the delay ends.
    tile(id).classList.add('editor-gamepad-focus');
    tooltip.show(tile(id), dataForBlock(blockIdToIndex(id)), { controller: true, delayMs: 500 });
    vi.advanceTimersByTime(499);
    expect(part()?.hidden).toBe(true);
    // Going on to 519 ms passes both the 500 ms timer and the animation frame after it, which adds
    // `visible`.
    vi.advanceTimersByTime(20);
    expect(part()?.matches('.visible:not([hidden])')).toBe(true);
    expect(part('-compatible-icons')?.children).toHaveLength(icons);
    expect(part('-hideable')?.hidden).toBe(!hasSection);
    tooltip.hide();
    vi.advanceTimersByTime(180);
    expect(part()?.hidden).toBe(true);
  });

  it('stays away from a tile that nobody points at any more', () => {
    const { tooltip, tile, dataForBlock } = openDragBoard();
    // The tile has neither the focus class nor a pointer on it, so the check at the end of the
    // delay turns the card down.
    tooltip.show(tile('circle'), dataForBlock(0), { controller: true });
    vi.advanceTimersByTime(500);
    expect(part()?.hidden).toBe(true);
  });

  it('explains a block under a finger that rests on it, until the finger leaves', () => {
    const { tile } = openDragBoard();
    const finger = { pointerType: 'touch' };
    tile('skull').dispatchEvent(new PointerEvent('pointerenter', finger));
    // Long enough for the default delay of 160 ms, since `bind` passes none of its own.
    vi.advanceTimersByTime(200);
    expect(part()?.hidden).toBe(false);
    tile('skull').dispatchEvent(new PointerEvent('pointerleave', finger));
    vi.advanceTimersByTime(180);
    expect(part()?.hidden).toBe(true);
  });

  it('lets a hidden mouse lie that the tiles have come to, until it moves', () => {
    // The board starts with a controller in use, so the first `pointerenter` only puts the tile to
    // sleep. Once the controller is off, a plain move has to start the usual delay.
    const { tile, device } = openDragBoard();
    const send = (type: string) => {
      tile('skull').dispatchEvent(new PointerEvent(type, { pointerType: 'mouse' }));
      vi.advanceTimersByTime(200);
    };
    send('pointerenter');
    expect(part()?.hidden).toBe(true);
    device.isController = false;
    send('pointermove');
    expect(part()?.hidden).toBe(false);
  });

  it('goes when the language changes', () => {
    const { palette, tooltip, tile, dataForBlock } = openDragBoard();
    tile('circle').classList.add('editor-gamepad-focus');
    tooltip.show(tile('circle'), dataForBlock(0), { controller: true });
    vi.advanceTimersByTime(500);
    expect(part()?.hidden).toBe(false);
    // Mounting over tiles that already stand hides the card at once, so no time has to pass before
    // the check.
    palette.mount();
    expect(part()?.hidden).toBe(true);
  });

  // A card 400 wide does not fit left of 20, so it goes to the right, 17 past the edge at 80. Its
  // top of 766 puts the bottom at 1066, 14 above the screen's end. The target's middle would set
  // the arrow at 1070 - 766 = 304, beyond the card's height of 300, so it is held at 276.
  it('changes sides at the left edge and stays on the screen', () => {
    expect(
      placeBeside(
        { left: 20, right: 80, middle: 1070 },
        { width: 400, height: 300 },
        { width: 1920, height: 1080 },
      ),
    ).toEqual({ side: 'right', left: 97, top: 766, arrowTop: 276 });
  });
});

it('random symbols avoid their neighbours, and rest with the level screen', () => {
  const { cell, markup, boards } = openDragBoard({
    '13,0': 'random_standard',
    '13,1': 'random_standard',
    '13,2': 'diamond',
  });
  const previews = createEditorRandomPreviews({
    ...markup,
    document,
    getCurrentLevel: () => ({ id: 'a', maxTypes: 4 }),
    getLevelKey: () => 'a',
    getBoardCells: boards.boardCells,
    levelVariant: (level) => level,
    randomConfiguredStandardType: ({ excludeTypes, typeCount } = {}) =>
      configuredStandardTypes(typeCount).find((type) => !new Set(excludeTypes).has(type)) ?? 0,
    randomTypeFromPool: (pool) => pool[0],
    randomEditorItemType: () => blockIdToIndex('potion'),
    startInterval: (callback, ms) => window.setInterval(callback, ms),
    cancelInterval: (timer) => window.clearInterval(timer),
  });
  const shown = (col: number) =>
    Number(cell(13, col).querySelector<HTMLElement>('.editor-random-preview')?.dataset.currentType);
  const startScreen = document.getElementById('start-screen');
  const screen = startScreen?.classList;

  // The level screen is not open yet, so this start must leave no timer.
  previews.start();
  expect(previews.active()).toBe(false);
  screen?.add('level-open');
  // The second start has to keep the first timer. A doubled interval would outlive the single
  // cancel and show up in the timer count at the end.
  previews.start();
  previews.start();
  for (let tick = 0; tick < 6; tick++) {
    // The middle cell must differ from its own last symbol, from the one its left neighbour shows
    // after the same tick, and from the diamond to its right.
    const last = shown(1);
    vi.advanceTimersByTime(250);
    expect([last, shown(0), blockIdToIndex('diamond')]).not.toContain(shown(1));
  }
  // A test of the level hides the screen without closing it.
  const beforeTest = shown(1);
  // The interval keeps running here and only the drawing pauses, so the symbols move again once
  // the screen is back, without a new start.
  startScreen?.style.setProperty('display', 'none');
  vi.advanceTimersByTime(250);
  expect(shown(1)).toBe(beforeTest);
  startScreen?.style.removeProperty('display');
  vi.advanceTimersByTime(250);
  expect(shown(1)).not.toBe(beforeTest);
  // Nobody calls `stop`: the next tick finds the screen closed and ends the timer itself.
  screen?.remove('level-open');
  vi.advanceTimersByTime(250);
  expect([previews.active(), vi.getTimerCount()]).toEqual([false, 0]);
});
