import type { Page } from 'playwright-core';
import { PATIENCE } from './played-game.fixture';

declare global {
  interface Window {
    heldButtons: number[];
  }
}

export const BUTTON = { A: 0, B: 1, RB: 5, DOWN: 13, LEFT: 14 } as const;

export const cell = (row: number, col: number) => `.editor-cell[data-r="${row}"][data-c="${col}"]`;
export const tile = (type: number) => `.palette-tile[data-type="${type}"]`;
export const levelRow = (number: number) => `.editor-level-item:nth-child(${number})`;

/** From the menu to the first level of a new world, where the terms and the tutorial greet a new designer. */
export async function openNewWorld(page: Page): Promise<void> {
  page.setDefaultTimeout(PATIENCE.timeout);
  await page.click('#btn-level-editor');
  await page
    .locator('#editor-terms-dialog.open #editor-terms-scroll')
    .evaluate((terms) => terms.scrollTo(0, terms.scrollHeight));
  await page.click('#btn-editor-terms-accept');
  await page.click('#btn-create-world');
  await page.fill('#cw-name', 'Garden');
  await page.keyboard.press('Enter');
  await page.click('.world-card[data-world-id]');
  await page.waitForSelector('#editor-tutorial-layer.is-visible');
}

/** A designer's hands on the level screen, and what they have made. */
export function designerAt(page: Page) {
  const placeOf = (selector: string) =>
    page.locator(selector).evaluate((element) => {
      element.scrollIntoView({ block: 'nearest', behavior: 'instant' });
      const box = element.getBoundingClientRect();
      return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
    });

  async function pointAt(selector: string, steps = 1): Promise<void> {
    const { x, y } = await placeOf(selector);
    await page.mouse.move(x, y, { steps });
  }

  /** Holds each set of buttons for exactly one frame, however long that takes, so that nothing repeats. */
  const hold = (...frames: number[][]) =>
    page.evaluate(async (sets) => {
      for (const held of [...sets, []]) {
        await new Promise(requestAnimationFrame);
        window.heldButtons = held;
      }
      await new Promise(requestAnimationFrame);
    }, frames);

  return {
    pointAt,
    hold,
    async click(selector: string) {
      await pointAt(selector);
      await page.mouse.down();
      await page.mouse.up();
    },
    async drag(from: string, to: string) {
      const { x, y } = await placeOf(to);
      await pointAt(from);
      // A pointer that is down and rests opens the recent blocks, so the way is known before.
      await Promise.all([page.mouse.down(), page.mouse.move(x, y, { steps: 3 })]);
      await page.mouse.up();
    },
    async keys(...keys: string[]) {
      for (const key of keys) await page.keyboard.press(key);
    },
    tap: (...buttons: number[]) => hold(...buttons.flatMap((button) => [[button], []])),
    plugInController: () =>
      page.evaluate(() => {
        window.heldButtons = [];
        navigator.getGamepads = () => {
          const buttons = Array.from({ length: 17 }, (_, at) => ({
            pressed: window.heldButtons.includes(at),
          }));
          const pad = {
            id: 'Pad',
            index: 0,
            connected: true,
            mapping: 'standard',
            buttons,
            axes: [0, 0, 0, 0],
          };
          return [pad as unknown as Gamepad];
        };
        window.dispatchEvent(
          Object.assign(new Event('gamepadconnected'), { gamepad: navigator.getGamepads()[0] }),
        );
      }),
    /** The selected level as the document holds it. */
    design: () =>
      page.evaluate(() => {
        const { _editorDocument: session } = window.QuorravelTest.game;
        const id = document.querySelector<HTMLElement>('.editor-level-item.active')?.dataset.level ?? '';
        const level = session.currentWorld?.levels?.find((each) => String(each.id) === id);
        return { level, board: session.cells[id] ?? {}, dirty: session.dirty };
      }),
    columns: async () => (await page.locator('.editor-cell').count()) / 14,
    levelNames: () => page.locator('.editor-level-name').allTextContents(),
  };
}
