/*
 * Tests the drawing of the items panel on a page double, and the controller's decision when to
 * draw it again. The drawing tests share a bench that calls the renderer with fixed options,
 * collects clicked slot numbers and holds back frame callbacks until a test asks for them.
 * Successive `show` calls on one bench draw into the same grid, so their order matters: each
 * drawing is compared with the one before it. The controller test uses no page and only records
 * what would have been drawn.
 */
import { expect, test } from 'vitest';
import { MAP_PANEL_MARKUP } from '../game/stage/hud/gameplay-hud-markup';
import { createStagePage, type PageElementDouble } from '../game/stage/stage-page.fixture';
import { TRANSLATIONS } from '../i18n/tables';
import { stackKey, stacksOf } from './gameplay-items';
import { createInventoryPanelController, type InventoryPanelControllerDeps } from './panel-controller';
import { type InventoryPanelRenderOptions, renderInventoryPanel } from './panel-view';
import type { InventoryItem } from './types';

function panelBench() {
  const { document, find } = createStagePage(MAP_PANEL_MARKUP.replace(/\n\s*>/g, '>'));
  const used: number[] = [];
  const nextFrame: (() => void)[] = [];
  const slots = () => find('#items-zone-slots').children;
  return {
    used,
    find,
    slots,
    // Empties the queue before running the steps, so a step that asks for another frame would wait
    // for the next `endFrame`.
    endFrame() {
      for (const step of nextFrame.splice(0)) step();
    },
    // Gives undefined when the slot has no count badge, which is how the tests see that a badge is
    // missing or gone.
    count: (slot = 0) =>
      slots()[slot]!.children.find(({ className }) => /item-stack-count/.test(`${className}`)),
    picture: (slot: number) => slots()[slot]!.children[0] as PageElementDouble,
    show: (items: InventoryItem[], options: { opponentView?: boolean; queuedCount?: number } = {}) =>
      renderInventoryPanel({
        document,
        requestFrame: (step) => nextFrame.push(step as () => void),
        stacks: stacksOf(items),
        opponentView: false,
        queuedCount: 0,
        opponentLabel: 'OPPONENT ITEMS',
        revealAccess: true,
        autoPotion: true,
        translate: (key) => TRANSLATIONS.en[key as keyof typeof TRANSLATIONS.en] ?? key,
        stackKey,
        itemMeta: (item) => ({ src: `${item}.png`, label: String(item), detail: '', card: false }),
        isUnavailable: (item) => item === 'ice_boot',
        useSlot: (slot) => used.push(slot),
        ...options,
      }),
  };
}

test('nine numbered slots, and a badge for what waits behind them', () => {
  const { show, slots, find } = panelBench();
  show([]);
  // An empty slot holds nothing but its number, so the joined text is just the nine digits.
  expect(
    slots()
      .map(({ textContent }) => textContent)
      .join(''),
  ).toBe('123456789');
  expect(find('#items-queue-badge').textContent).toBe('');
  show(['potion'], { queuedCount: 3 });
  expect(find('#items-queue-badge')).toMatchObject({ textContent: '+3', title: '3 queued items' });
  show(['potion'], { queuedCount: 1 });
  expect(find('#items-queue-badge').title).toBe('1 queued item');
});

test('a count swells and shrinks with its stack, and a last one leaves it', () => {
  const { show, count, endFrame } = panelBench();
  show(['potion']);
  expect(count()).toBeUndefined();
  show(['potion', 'potion']);
  expect(count()).toMatchObject({ textContent: 'x2', className: 'item-stack-count is-increased' });
  // The last drawing had 2 and this one has 1, so the badge is still made, as "x1", in order to
  // shrink away.
  show(['potion']);
  expect(count()).toMatchObject({ textContent: 'x1', className: 'item-stack-count is-decreased' });
  // Nothing is animated here, as with reduced motion.
  endFrame();
  expect(count()).toBeUndefined();
});

test("a rival's items are looked at only, and the way back moves no count", () => {
  const { show, used, count, picture, find } = panelBench();
  const titleKey = () => (find('.inventory-img-label') as unknown as Element).getAttribute('data-i18n');
  show(['potion', 'potion']);
  expect(titleKey()).toBe('hud.items');
  expect(picture(0).title).toBe('potion (x2) — press 1 to use');
  show(['potion'], { opponentView: true });
  expect(picture(0).title).toBe('potion');
  // No listener is attached in a rival's view, so the click leaves `used` empty.
  picture(0).dispatchEvent(new Event('click'));
  expect(used).toEqual([]);
  expect(find('.inventory-img-label').textContent).toBe('OPPONENT ITEMS');
  // Another view that opens would write the player's own title back.
  expect(titleKey()).toBeNull();
  // The grid belonged to the rival before this drawing, so its counts are not compared. Otherwise
  // 3 against the rival's 1 would add `is-increased` to the class.
  show(['potion', 'potion', 'potion']);
  expect(count()).toMatchObject({ className: 'item-stack-count' });
});

test('what the game greys or lights is drawn anew, once', () => {
  const useless = new Set<InventoryItem>();
  const drawn: boolean[] = [];
  const panel = createInventoryPanelController({
    inventoryState: { queued: [], normalizeSelection: () => 0 },
    fillSlotsFromQueue() {},
    stacks: () => stacksOf(['potion', 'hook_shield']),
    opponentViewActive: () => false,
    hasRevealAccess: () => false,
    hasAutoPotion: () => false,
    isControllerConnected: () => false,
    syncGamepadSelection() {},
    isUnavailable: (item: InventoryItem) => useless.has(item),
    // Each drawing leaves one entry, telling whether the hook shield was grey in it. The length of
    // the list is therefore the number of drawings.
    render: ({ isUnavailable }: InventoryPanelRenderOptions) => drawn.push(isUnavailable('hook_shield')),
  } as unknown as InventoryPanelControllerDeps);
  // Two frames pass for each question. The first redraws if the greyness has changed, and the
  // second finds the new state already drawn, so one change gives one entry.
  const frames = () => {
    panel.syncAvailability();
    panel.syncAvailability();
    return drawn.splice(0);
  };
  panel.update();
  // This entry comes from the `update` call above; neither frame adds one, since nothing has
  // changed.
  expect(frames()).toEqual([false]);
  useless.add('hook_shield');
  expect(frames()).toEqual([true]);
  useless.clear();
  expect(frames()).toEqual([false]);
});

test('a greyed item still answers a click', () => {
  const { show, used, slots, picture } = panelBench();
  show(['potion', 'ice_boot']);
  expect(
    slots()
      .slice(0, 2)
      .map(({ className }) => className),
  ).toEqual(['item-slot-wrap auto-potion-ready', 'item-slot-wrap is-unusable']);
  // The ice boot lies in the second slot, and slots are reported counting from 1, hence 2.
  picture(1).dispatchEvent(new Event('click'));
  expect(used).toEqual([2]);
});
