/*
 * Tests how items are grouped into stacks, spread over the nine slots and the queue, selected and
 * described, and when potions are available. The slot tests fill a real state through its own
 * lists and regroup it with the real `stackKey`, so state and grouping are tested together. The
 * description tests run the real item code on a two-card catalogue with stubbed texts. The last
 * table asks `potionAvailable` about different kinds of run.
 */
import { describe, expect, test } from 'vitest';
import type { CardDefinition } from '../game/cards/types';
import { createGameplayItems, makeInventoryCardItem, stackKey, stacksOf } from './gameplay-items';
import { potionAvailable } from './potion-availability';
import { createGameplayInventoryState } from './slot-state';
import type { InventoryItem } from './types';

const card = (cardId: string, payload = {}): InventoryItem => ({ type: 'card', cardId, payload });
const cards = (count: number): InventoryItem[] => Array.from({ length: count }, (_, i) => card(`card ${i}`));
/**
 * Turns a list into short texts of count and stack key, such as `11 item:potion`.
 */
const shown = (items: readonly InventoryItem[]) =>
  stacksOf(items).map(({ item, count }) => `${count} ${stackKey(item)}`);

function filledState(visible: InventoryItem[], queued: InventoryItem[] = []) {
  const state = createGameplayInventoryState();
  // Pushes into the lists that the state itself holds; the grouping then happens in
  // `fillFromQueue`.
  state.visible.push(...visible);
  state.queued.push(...queued);
  state.fillFromQueue(stackKey);
  return state;
}

describe('the slots', () => {
  test('nine stacks show, the tenth waits and moves up when one is used up', () => {
    const state = filledState(cards(9), ['potion']);
    expect(state.queued).toEqual(['potion']);
    // Eight cards and the potion remain, which makes nine stacks, so regrouping brings the potion
    // into the last slot.
    state.visible.splice(3, 1);
    state.fillFromQueue(stackKey);
    expect(shown(state.visible).at(-1)).toBe('1 item:potion');
    expect(state.queued).toEqual([]);
  });

  test('a full row of one kind takes one slot, and what waited behind it shows', () => {
    // Nine potions and two from the queue make one stack of eleven. With the boot that is two
    // stacks, so twelve items are visible: the limit of nine counts stacks, not items.
    const state = filledState(Array(9).fill('potion'), ['potion', 'ice_boot', 'potion']);
    expect(shown(state.visible)).toEqual(['11 item:potion', '1 item:ice_boot']);
    expect(state.queued).toEqual([]);
  });

  test('clearing empties the lists that others hold, detaching leaves them alone', () => {
    const state = filledState(['potion']);
    const kept = state.visible;
    state.detach();
    // `detach` swaps in new arrays, so the old one keeps its potion, whereas `clear` below
    // shortens the array that is in use.
    expect(kept).toEqual(['potion']);
    state.visible.push('earthquake');
    const held = state.visible;
    state.clear();
    expect(held).toEqual([]);
  });

  test('cards drawn differently share a stack, and the older one is used first', () => {
    const items = [card('vs_wallup', { versusWallHeight: 2 }), card('vs_wallup', { versusWallHeight: 3 })];
    // The different wall heights don't split the stack, and its `item` and `index` point to the
    // first card.
    expect(stacksOf(items)).toEqual([{ item: items[0], index: 0, count: 2 }]);
  });
});

describe("the controller's selection", () => {
  // Eight stacks fill rows 0–2, 3–5 and 6–7. From 1 downward both 4 and 7 lie that way, and 4 wins
  // with a distance of 1 against 2. From 4 to the lower left, 6 is one column and one row away.
  test.each([
    { from: 2, move: [1, 0], to: 2 },
    { from: 1, move: [0, -1], to: 1 },
    { from: 0, move: [1, 0], to: 1 },
    { from: 1, move: [0, 1], to: 4 },
    // Straight down from the third there is nothing: only what lies exactly that way counts.
    { from: 5, move: [0, 1], to: 5 },
    { from: 4, move: [-1, 1], to: 6 },
  ])('goes from $from by $move to $to', ({ from, move: [dx = 0, dy = 0], to }) => {
    const state = createGameplayInventoryState();
    state.selectedIdx = from;
    // A move that finds nothing must return false and also leave the selection where it was.
    expect(state.moveSelection(dx, dy, stacksOf(cards(8)))).toBe(to !== from);
    expect(state.selectedIdx).toBe(to);
  });

  test('returns to the first slot when its stack is gone, and nowhere without any', () => {
    const state = createGameplayInventoryState();
    state.selectedIdx = 7;
    // Five stacks have no index 7, so the selection falls back to 0. Without stacks the answer is
    // −1, although the stored index stays 0.
    expect(state.normalizeSelection(stacksOf(cards(5)))).toBe(0);
    expect(state.normalizeSelection([])).toBe(-1);
  });
});

describe('what a slot tells of its item', () => {
  const definitions = [
    {
      id: 'vs_wallup',
      label: 'Wall',
      desc: 'Raises a wall',
      asset: 'wall.jpg',
      // Picks what a stored card keeps of its offer; the last test of this group relies on it.
      inventoryPayload: ({ height }: { height: number }) => ({ height }),
    },
    { id: 'vs_reverse', label: 'Reverse', desc: 'Swaps keys for {duration}', durationSeconds: 30 },
  ] as unknown as CardDefinition[];
  const items = (owner = false) =>
    createGameplayItems({
      cardDefinitions: () => definitions,
      cardText: (text) => String(text ?? ''),
      cardDescriptionText: ({ desc }) => String(desc),
      cardDurationLabel: ({ durationSeconds }) => `${durationSeconds} seconds`,
      // Returns the key itself, so the expectations below name translation keys instead of texts.
      translate: (key) => key,
      ownsAnyLegendaryCreature: () => owner,
    });

  test('the goggles keep their secret until the player owns a creature', () => {
    expect(items().itemMeta('secret_goggles').detail).toBe('block.secret_goggles.descLocked');
    expect(items(true).itemMeta('secret_goggles').detail).toBe('block.secret_goggles.desc');
  });

  test('a card has its own text, else that of the catalogue; an unknown one is still an item', () => {
    const { itemMeta } = items();
    expect(itemMeta(card('vs_wallup'))).toMatchObject({ label: 'Wall', detail: 'Raises a wall', card: true });
    // A `desc` in the payload goes before the catalogue's text.
    expect(itemMeta(card('vs_wallup', { desc: 'Three rows' })).detail).toBe('Three rows');
    // `{duration}` is filled with the stubbed duration label, here made from 30.
    expect(itemMeta(card('vs_reverse')).detail).toBe('Swaps keys for 30 seconds');
    expect(itemMeta(card('gone'))).toMatchObject({ src: '', label: 'item.generic' });
  });

  test('a kind that nobody knows shows as a potion', () => {
    // `constructor` is a name that plain objects inherit, so a bare lookup in a table would find a
    // function instead of nothing.
    expect(items().itemMeta('constructor' as InventoryItem).label).toBe('block.potion.label');
  });

  test('a stored card keeps what its offer drew', () => {
    // Just the height ends up in the payload; label, text and picture stay with the definition.
    expect(makeInventoryCardItem({ ...definitions[0]!, height: 3 } as CardDefinition)).toEqual(
      card('vs_wallup', { height: 3 }),
    );
  });
});

// In versus, only the campaign's missions allow potions: neither a duel nor a missing mode does.
test.each([
  [{}, true],
  [{ survival: true }, false],
  [{ inferno: true }, false],
  [{ versus: true, missionsMode: 'campaign' }, true],
  [{ versus: true, missionsMode: 'duel' }, false],
  [{ versus: true }, false],
])('potions in %o: %s', (run, available) => {
  expect(potionAvailable(run)).toBe(available);
});
