import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { BUTTON, cell, designerAt, levelRow, openNewWorld, tile } from './editor-level.fixture';
import { useOnlineGame } from './online.fixture';
import { doubleClick, roomForAccents } from './page.fixture';
import { PATIENCE, SLOW_TEST_MS, untilPieceFalls } from './played-game.fixture';

const online = useOnlineGame();

const [CIRCLE, DIAMOND, GOLD_CHEST, BRICK, STEEL, GEAR, RANDOM_STANDARD, BLACK_HOLE] = [
  0, 1, 30, -1, -2, -7, -8, -12,
];
/** A full board costs a drag hardly more than an empty one. Work that grows with its blocks costs it many times as much. */
const MOST_TIMES_AS_SLOW = 8;

/** Carries steel across the second level, with so many blocks on it. Answers how long the moves took, and the ghost's places. */
async function carrySteel(page: Page, blocks: number) {
  const { click, pointAt } = designerAt(page);
  await page.evaluate((length) => {
    const { game } = window.QuorravelTest;
    const id = document.querySelector<HTMLElement>('.editor-level-item.active')?.dataset.level ?? '';
    const places = Array.from({ length }, (_, at) => `${4 + Math.floor(at / 12)},${at % 12}`);
    game._editorDocument.cells[id] = Object.fromEntries(places.map((place) => [place, 'brick']));
  }, blocks);
  await click(`${levelRow(2)} .editor-level-name`);
  expect(await page.locator('.editor-cell.filled').count()).toBe(blocks);

  await pointAt(tile(STEEL));
  await page.mouse.down();
  await pointAt(cell(4, 11), 2);
  // The drag listens on the document: these two stand before and after it.
  const moves = await page.evaluateHandle(() => {
    const seen: { ms: number; place?: string }[] = [];
    const watch = new AbortController();
    const options = { capture: true, signal: watch.signal };
    let start = 0;
    window.addEventListener('pointermove', () => (start = performance.now()), options);
    document.addEventListener(
      'pointermove',
      () => {
        const place = document.querySelector<HTMLElement>('.editor-drag-ghost')?.style.transform;
        seen.push({ ms: performance.now() - start, place });
      },
      options,
    );
    return { seen, watch };
  });
  await pointAt(cell(13, 0), 21);
  await page.mouse.up();

  const seen = await moves.evaluate(({ seen, watch }) => {
    watch.abort();
    return seen;
  });
  // The machine's other work only ever lengthens a move, so the shorter ones tell what it costs.
  const shortest = seen.map(({ ms }) => ms).sort((a, b) => a - b);
  const ms = shortest.slice(0, 6).reduce((sum, each) => sum + each);
  return { ms, places: new Set(seen.map(({ place }) => place)).size };
}

async function expectFullBoardToBearDrag(page: Page) {
  const { click, columns, drag, pointAt } = designerAt(page);
  await click(`${levelRow(2)} .editor-level-name`);
  await drag('[data-cols-side="right"]', '.editor-tab[data-tab="config"]');
  expect(await columns()).toBe(12);
  const empty = await carrySteel(page, 0);
  const full = await carrySteel(page, 120);
  expect(full.places).toBe(21);
  expect(full.ms).toBeLessThan(MOST_TIMES_AS_SLOW * empty.ms);

  // Without its mark, a random block on its way looks like the symbol that it shows just then.
  await pointAt(tile(RANDOM_STANDARD));
  await page.mouse.down();
  await pointAt(cell(4, 11), 2);
  const mark = await page
    .locator('.editor-drag-ghost .editor-random-preview')
    .evaluate((block) => getComputedStyle(block, '::after').content);
  await page.mouse.up();
  expect(mark).toBe('"?"');
}

/** Also where a controller was in use until now, as on a handheld. */
async function expectFingerToShowItsBlock(page: Page) {
  expect(await page.getAttribute('body', 'class')).toContain('gamepad-active');
  const box = await page.locator(tile(CIRCLE)).boundingBox();
  const [x, y] = [(box?.x ?? 0) + 5, (box?.y ?? 0) + 5];
  const finger = await page.context().newCDPSession(page);
  const touch = (
    type: 'touchStart' | 'touchMove' | 'touchCancel',
    ...touchPoints: { x: number; y: number }[]
  ) => finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x, y });
  await touch('touchMove', { x: x - 40, y });
  await touch('touchMove', { x: x - 80, y });
  await page.waitForSelector('.editor-drag-ghost', { state: 'visible' });
  await touch('touchCancel');
  await page.waitForSelector('.editor-drag-ghost', { state: 'detached' });
}

/** The art packs whose names don't fit into the menu while the toolbar is at its narrowest. */
function cutPackNames(picker: HTMLElement): string[] {
  const chosen = picker.querySelector('#editor-asset-pack-name') as HTMLElement;
  const chosenName = chosen.textContent;
  chosen.textContent = '';
  picker.toggleAttribute('open', true);
  const names = [...picker.querySelectorAll<HTMLElement>('.cw-asset-option-name')];
  const cut = names.filter((name) => {
    const text = document.createRange();
    text.selectNodeContents(name);
    const { paddingLeft, paddingRight, width } = getComputedStyle(name);
    const scale = name.getBoundingClientRect().width / Number.parseFloat(width);
    const room = Number.parseFloat(width) - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight);
    return text.getBoundingClientRect().width > room * scale;
  });
  picker.toggleAttribute('open', false);
  chosen.textContent = chosenName;
  return names.length > 0 ? cut.map((name) => name.textContent ?? '') : ['none'];
}

test('a level that is built by mouse, keys and controller is the level that is played', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const { page, errors } = await online().open('Ana', {
    window: { viewport: { width: 640, height: 360 }, reducedMotion: 'reduce', isUnseen: true },
  });
  const { click, columns, design, drag, hold, keys, levelNames, plugInController, pointAt, tap } =
    designerAt(page);
  const board = async () => (await design()).board;
  await openNewWorld(page);
  expect(await page.locator('#editor-world-title').evaluate(roomForAccents)).toBeGreaterThanOrEqual(0);
  const overhangOfOneLongWord = await page.locator('#editor-world-map-world-title').evaluate((title) => {
    const name = title.textContent;
    title.textContent = 'Constantinopolitan';
    const overhang = title.scrollWidth - title.clientWidth;
    title.textContent = name;
    return overhang;
  });
  expect(overhangOfOneLongWord).toBe(0);
  expect(await page.locator('#editor-asset-picker').evaluate(cutPackNames)).toEqual([]);

  for (let step = 1; step <= 14; step++) {
    await page.waitForSelector(`#editor-tutorial-kicker:has-text("Step ${step} of 14")`);
    await page.locator('#editor-tutorial-next').press('Enter');
  }
  await page.waitForSelector('#editor-tutorial-layer', { state: 'hidden' });
  // The name of a tool that has nothing to do yet is drawn inside its button, and mustn't fade with it.
  const undo = page.locator('#btn-editor-undo:disabled');
  expect(await undo.evaluate((button) => getComputedStyle(button).opacity)).toBe('1');
  // Its press touches the level without changing it.
  await click('[data-cols-side="right"]');
  expect((await design()).dirty).toBe(false);

  // The gear's way is steep: a finger would scroll the palette with it.
  await click('.editor-tab[data-tab="palette"]');
  await drag(tile(GEAR), cell(13, 7));
  await drag(tile(BRICK), cell(13, 0));
  await drag(tile(GOLD_CHEST), cell(13, 0));
  await drag(tile(DIAMOND), cell(13, 1));
  const brick = { type: 'brick', hiddenReward: 'chest_gold' };
  expect(await board()).toEqual({ '13,0': brick, '13,1': 'diamond', '13,7': 'steampunk_gear' });

  // Where a busy machine brings the first move too late, the press opens the recent blocks instead.
  await expect
    .poll(async () => {
      if (await page.isVisible('.editor-recent-popup')) await keys('Escape');
      await drag(cell(12, 2), cell(13, 0));
      return page.locator('.editor-cell.area-selected').count();
    }, PATIENCE)
    .toBe(2);
  await keys('ArrowRight', 'Escape');
  await page.click(cell(13, 1), { button: 'right' });
  await page.locator('.editor-recent-color').nth(2).click();
  const built = { '13,1': { ...brick, brickColor: 'green' }, '13,2': 'diamond', '13,7': 'steampunk_gear' };
  expect(await board()).toEqual(built);

  // The grid follows the width through undo, redo and a change of level.
  await drag('[data-cols-side="right"]', '.editor-tab[data-tab="palette"]');
  const width = await columns();
  expect(width).toBeGreaterThan(8);
  await keys('Control+z');
  expect(await columns()).toBe(8);
  await keys('Control+y');
  expect(await columns()).toBe(width);
  // The keyboard stands on one button, the pointer on the next: one name is read at a time, that of the last move.
  const names = () =>
    page
      .locator('#btn-editor-move-up, #btn-editor-move-down')
      .evaluateAll((buttons) => buttons.map((button) => getComputedStyle(button, '::after').display));
  await pointAt('#btn-editor-move-down');
  await page.press('#btn-editor-move-down', 'ArrowLeft');
  expect(await names()).toEqual(['block', 'none']);
  await pointAt('#btn-editor-move-left');
  await pointAt('#btn-editor-move-down');
  expect(await names()).toEqual(['none', 'block']);
  await click('#btn-add-level');
  expect(await columns()).toBe(8);

  await page.waitForSelector('.editor-level-rename-input:focus');
  await page.keyboard.type('Deep sea');
  await keys('Enter');
  await drag(`${levelRow(6)} .editor-level-drag-handle`, '#btn-add-level');
  await expect.poll(async () => (await levelNames())[0], PATIENCE).toContain('Deep sea');
  await click(`${levelRow(1)} .editor-level-name`);
  await click('#btn-editor-delete-level');
  // The second click of an impatient hand builds nothing on the board behind.
  await doubleClick(page.locator('#editor-delete-level-dialog .editor-action-danger'));
  await expect.poll(levelNames, PATIENCE).toEqual([1, 2, 3, 4, 5].map((number) => `Level ${number}`));
  await click(`${levelRow(1)} .editor-level-name`);
  expect([await columns(), await board()]).toEqual([width, built]);

  // Undo works while the slider still has the focus.
  await click('.editor-tab[data-tab="config"]');
  await click('#cfg-time-sec');
  expect(await page.innerText('#editor-time-tooltip-value')).toContain('5m');
  await keys('Control+z');
  expect(await page.inputValue('#cfg-time-sec')).toBe('180');
  await keys('Control+y');
  await page.dblclick('#cfg-specials-inactive [data-special-id="hook"]');
  for (const control of ['cfg-add-mission', 'mw-type-item-block', 'mw-btn-next', 'mw-block-card-hook'])
    await click(`#${control}`);
  for (const control of ['mw-btn-next', 'mw-btn-next']) await click(`#${control}`);
  await page.press('#mw-btn-confirm', 'Tab');
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('mw-close');
  // It has come where the last click was, so the next one might be that click's double.
  await page.press('#mw-btn-confirm', 'Enter');
  expect((await design()).level).toMatchObject({
    cols: width,
    timeMs: 300_000,
    allowedSpecials: { hook: true },
    missions: [{ kind: 'any' }, { kind: 'double' }, { kind: 'block', blockIdx: 'hook' }],
  });

  await click('.editor-tab[data-tab="palette"]');
  await expectFullBoardToBearDrag(page);
  await click(`${levelRow(1)} .editor-level-name`);
  // The palette takes no click for a moment after a drag.
  await expect
    .poll(async () => {
      await click(tile(CIRCLE));
      return page.isVisible(`${tile(CIRCLE)}.selected`);
    }, PATIENCE)
    .toBe(true);
  await pointAt(tile(BLACK_HOLE));
  const halo = await page.locator('#editor-block-tooltip.visible .black-hole-art-halo').boundingBox();
  const name = await page.locator('#editor-block-tooltip-name').boundingBox();
  expect(halo!.x + halo!.width).toBeLessThan(name!.x);
  const passingHole = await page.evaluate(
    (types) => {
      const [random, hole] = types.map((type) =>
        window.QuorravelTest!.game.blockPreviewMarkupForType(type),
      ) as [string, string];
      const free = document.querySelector('.editor-cell:not(.filled)')!;
      free.innerHTML = random;
      free.querySelector('.editor-random-preview-content')!.innerHTML = hole;
      const halo = free.querySelector('.black-hole-art-halo')!.getBoundingClientRect();
      free.replaceChildren();
      return halo.width / free.getBoundingClientRect().width;
    },
    [RANDOM_STANDARD, BLACK_HOLE],
  );
  expect(passingHole).toBeLessThan(1.2);
  await pointAt('#editor-level-logo');
  await pointAt(tile(CIRCLE));
  await page.waitForSelector('#editor-block-tooltip.visible');
  await plugInController();
  await page.waitForSelector('#editor-block-tooltip', { state: 'hidden' });
  await page.mouse.down();
  await pointAt(cell(12, 0), 2);
  await plugInController();
  await page.mouse.up();
  expect(await board()).toEqual(built);
  await pointAt('#editor-level-logo');
  await tap(BUTTON.RB);
  await expectFingerToShowItsBlock(page);
  for (let turn = 0; turn < 7 && !(await page.isVisible('.editor-cell.editor-gamepad-focus')); turn++)
    await tap(BUTTON.RB);
  const cursor = page.locator('.editor-cell.editor-gamepad-focus');
  const [row, col] = [await cursor.getAttribute('data-r'), Number(await cursor.getAttribute('data-c'))];
  await tap(BUTTON.A);
  await hold([BUTTON.A], [BUTTON.A, BUTTON.LEFT]);
  expect(await board()).toEqual({ ...built, [`${row},${col - 1}`]: 'circle' });
  await keys('Delete');
  expect(await board()).toEqual(built);

  // Going from level to level draws the list anew; the button says what it does all the same.
  await page.focus(`${levelRow(1)} .rename`);
  await keys('ArrowDown');
  await page.waitForSelector('#editor-level-action-portal-tooltip.is-visible:text("Rename level")');
  await keys('ArrowUp');

  // No slider is passed over, and the wizard's highlight stays on what was chosen.
  await page.focus('.editor-tab[data-tab="config"]');
  await keys('Enter');
  await page.focus('#cfg-copy-params');
  await keys('ArrowDown');
  expect(await page.getAttribute('.editor-gamepad-focus', 'id')).toBe('cfg-fall-ms');
  const hook = '#cfg-specials-active [data-special-id="hook"]';
  await page.press(`${hook} [data-prob-delta="1"]`, 'Enter');
  expect(await page.innerText(`${hook}:has(.editor-gamepad-focus) .cfg-special-prob-value`)).toBe('1.1%');
  // The lock above it says why the special must stay.
  await keys('ArrowUp');
  await page.waitForSelector('#editor-level-action-portal-tooltip.is-visible:text("an existing mission")');
  // The next press is on the next mission, not on whatever the panel starts with.
  const firstRemoval = '.cfg-mission-chip:first-child .chip-remove';
  await page.press(firstRemoval, 'Enter');
  expect(await page.locator(`${firstRemoval}.editor-gamepad-focus:focus`).count()).toBe(1);
  // A refused save says why in a card, which has the keys then.
  const outlineUnderCard = (marked: Element) => {
    const card = Object.assign(document.createElement('div'), { id: 'overlay-card' });
    document.body.append(card);
    const outlines = ['active-overlay', ''].map((shown) => {
      card.className = shown;
      return getComputedStyle(marked).outlineStyle;
    });
    card.remove();
    return outlines;
  };
  expect(await page.locator('.editor-gamepad-focus').evaluate(outlineUnderCard)).toEqual(['none', 'solid']);
  await keys('Control+z');
  await page.press('#cfg-add-mission', 'Enter');
  // The controller lies there, plugged in.
  await page.waitForSelector('#mission-wizard.mw-active #mw-btn-next:focus');
  await tap(BUTTON.DOWN, BUTTON.A);
  await page.waitForSelector('#mw-type-item-combo.selected');
  expect(await page.getAttribute('.editor-gamepad-modal-focus', 'id')).toBe('mw-type-item-combo');
  await tap(BUTTON.B);
  await page.waitForSelector('#mission-wizard', { state: 'hidden' });

  await keys('F5');
  await page.click('#practice-upgrades-confirm');
  await untilPieceFalls(page);
  const played = await page.evaluate(() => {
    const { _gameBoard, _boardDimensions, _missionState } = window.QuorravelTest.game;
    return {
      cols: _boardDimensions.cols,
      blocks: _gameBoard.grid.flatMap((line, r) =>
        line.flatMap((block, c) =>
          block
            ? [
                {
                  r,
                  c,
                  type: block.type,
                  kind: block.kind,
                  color: block.brickColor,
                  hidden: block.hiddenRewardType,
                },
              ]
            : [],
        ),
      ),
      missions: _missionState.currentMissions.map(({ kind }) => kind),
    };
  });
  expect(played).toMatchObject({
    cols: width,
    blocks: [
      { r: 13, c: 1, kind: 'brick', color: 'green', hidden: GOLD_CHEST },
      { r: 13, c: 2, type: DIAMOND },
      { r: 13, c: 7, kind: 'steampunk_gear' },
    ],
    missions: ['any', 'double', 'block'],
  });
  expect(errors).toEqual([]);
});
