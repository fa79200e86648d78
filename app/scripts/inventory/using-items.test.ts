/*
 * Tests what happens when items are won and used, on a bench that stands in for the game. A test
 * sets the conditions on `game`, acts through `runtime` and compares the log from `calls()` and
 * the visible items. Reading the log also empties it, so a bare `calls()` drops what the
 * preparation has logged. The last group adds an attack stream and a card flight that the test
 * itself ends, to look at the time between launch and arrival.
 */
import { describe, expect, test } from 'vitest';
import type { CardDefinition } from '../game/cards/types';
import type { CardAttackStream } from './card-use';
import { inventoryBench } from './inventory.fixture';
import type { InventoryItem } from './types';

const card = (cardId: string, payload = {}): InventoryItem => ({ type: 'card', cardId, payload });

describe('an item that is won', () => {
  // The way an item is announced depends on the options: a potion without a source gets a notice,
  // with a source it gets a pickup picture, and an earthquake without one is shown in place.
  // Silent awards skip this, but the item still counts as won.
  test.each([
    ['potion', {}, ['earned', 'notice items.earnedPotion', 'won potion']],
    ['potion', { source: { x: 1, y: 2 } }, ['pickup potion', 'won potion']],
    ['earthquake', {}, ['pickup in place earthquake', 'won earthquake']],
    ['ice_boot', { silent: true }, ['won ice_boot']],
  ] as const)('%s with %o', (item, options, expected) => {
    const { runtime, calls } = inventoryBench();
    expect(runtime.award(item, options)).toBe(true);
    expect(calls()).toEqual(expected);
  });

  test('a potion is refused where there are none', () => {
    const { runtime, game, calls } = inventoryBench();
    game.potions = false;
    // A refusal returns false, stores nothing and stays silent.
    expect(runtime.award('potion')).toBe(false);
    expect(runtime.state.visible).toEqual([]);
    expect(calls()).toEqual([]);
  });

  test('a parasite guard works at once while parasites cling to the board, and is kept otherwise', () => {
    const { runtime, game, calls } = inventoryBench();
    game.versus = true;
    game.targets.parasites = true;
    // True means that the card was accepted, not that it was stored: here it is used up at once
    // and the list stays empty.
    expect(runtime.award(card('vs_parasite_guard'))).toBe(true);
    expect(runtime.state.visible).toEqual([]);
    expect(calls()).toContain('parasites go');
    game.targets.parasites = false;
    runtime.award(card('vs_parasite_guard'));
    expect(runtime.state.visible).toHaveLength(1);
  });
});

describe('an item that is used', () => {
  test('a slot without one sounds empty and shakes', () => {
    const { runtime, calls } = inventoryBench();
    // Slots count from 1 here, unlike the indices of the list.
    runtime.useSlot(4);
    expect(calls()).toEqual(['empty', 'shake 4']);
  });

  test('ice boots stay in their slot where there is no ice, and protect one level where there is', () => {
    const { runtime, game, calls } = inventoryBench();
    // The earthquake takes slot 1, so the boots lie in slot 2 and the test also shows that the
    // right stack is used.
    runtime.award('earthquake', { silent: true });
    runtime.award('ice_boot', { silent: true });
    calls();
    runtime.useSlot(2);
    expect(calls()).toEqual(['empty', 'shake 2']);
    game.targets.ice = true;
    runtime.useSlot(2);
    expect(calls()).toEqual(['used ice_boot', 'flight ice_boot']);
    expect(runtime.state.visible).toEqual(['earthquake']);
    // One use blocks further boots until the level is reset.
    expect(runtime.environmental.isUnavailable('ice_boot')).toBe(true);
    runtime.environmental.resetForLevel();
    expect(runtime.environmental.isUnavailable('ice_boot')).toBe(false);
  });

  test('a potion wins the level; on a level that is won already it is kept', () => {
    const { runtime, game, calls } = inventoryBench();
    runtime.award('potion', { silent: true });
    calls();
    game.won = true;
    runtime.useSlot(1);
    expect(calls()).toEqual(['finish potion-item']);
    // The attempt finishes the level that is already won, without using up the potion.
    expect(runtime.state.visible).toEqual(['potion']);
    game.won = false;
    runtime.useSlot(1);
    expect(calls()).toEqual(['used potion', 'achievement USE_POTION', 'potion from 1']);
    expect(runtime.state.visible).toEqual([]);
  });

  test('a refused board clear keeps its slot', () => {
    const { runtime, game, calls } = inventoryBench();
    runtime.award('board_clear', { silent: true });
    calls();
    // Names the action that the bench turns down. The item may leave its slot only after the
    // effect was accepted.
    game.refused = ['board clear'];
    runtime.useSlot(1);
    expect(calls()).toEqual(['empty', 'shake 1']);
    expect(runtime.state.visible).toEqual(['board_clear']);
  });

  test('while a wall rises, cards work and plain items wait', () => {
    // `void used++` makes the effect return undefined, which counts as success; the refused card
    // further down returns false.
    let used = 0;
    const { runtime, game } = inventoryBench({
      cardDefinitions: [
        { id: 'any', consumable: true, effect: () => void used++ } as unknown as CardDefinition,
      ],
    });
    game.wallRise = true;
    runtime.award('earthquake', { silent: true });
    runtime.award(card('any'), { silent: true });
    // Slot 1 holds the earthquake, which has to wait; the card in slot 2 works and leaves the
    // list.
    runtime.useSlot(1);
    runtime.useSlot(2);
    expect(used).toBe(1);
    expect(runtime.state.visible).toEqual(['earthquake']);
  });

  test('a card whose effect fails is refused and stays', () => {
    const { runtime, calls } = inventoryBench({
      cardDefinitions: [{ id: 'no', consumable: true, effect: () => false } as unknown as CardDefinition],
    });
    runtime.award(card('no'), { silent: true });
    calls();
    runtime.useSlot(1);
    expect(calls()).toEqual(['empty', 'shake 1']);
    expect(runtime.state.visible).toHaveLength(1);
  });
});

describe('a card that attacks a rival', () => {
  /** The card flies until the test lets it land. */
  function attackBench(isRivalThere = true) {
    const sent: string[] = [];
    const stream: CardAttackStream = {
      selected: () => 'rival',
      // The effect below calls this, yet the tests expect the attack in `sendAttackTo`, with the
      // target chosen and at the time of landing.
      sendAttack: () => true,
      sendAttackTo(target, { height }) {
        sent.push(`${target} ${height}`);
        // False stands for a rival who is no longer there.
        return isRivalThere;
      },
    };
    const wall = {
      id: 'wall',
      consumable: true,
      attackKind: 'wallup',
      // The height comes from the payload of the card that was won, since the definition has none.
      // Kind and id turn up again in the log when the attack is settled.
      effect: ({ height }: { height: number }) => stream.sendAttack({ kind: 'wallup', id: 'a1', height }),
    } as unknown as CardDefinition;
    let end = () => {};
    const finished = new Promise<void>((resolve) => {
      // A promise runs its executor at once, so `end` is already the real resolver when a flight
      // is launched.
      end = resolve;
    });
    // Cancelling a flight also resolves `finished`, so the code under test can't take the end of a
    // flight for an arrival.
    const bench = inventoryBench({
      cardDefinitions: [wall],
      cardUse: { stream: () => stream, launchFlight: () => ({ finished, cancel: end }) },
    });
    bench.game.versus = true;
    // The card with height 3 comes first and is the one launched; the one with height 2 stays
    // behind.
    for (const height of [3, 2]) bench.runtime.award(card('wall', { height }), { silent: true });
    bench.runtime.useSlot(1);
    bench.calls();
    async function land() {
      end();
      // Reactions to a promise run in the order they were added, so code that already waits for
      // the flight gets its turn before the test goes on.
      await finished;
    }
    return { ...bench, sent, stream, land };
  }

  test('sends its attack when it has reached the rival, as it was drawn, and no other card meanwhile', async () => {
    const { runtime, sent, land, stream } = attackBench();
    runtime.useSlot(1);
    // The second use during the flight has no effect: the remaining card stays in its slot.
    expect(runtime.state.visible).toHaveLength(1);
    expect(sent).toEqual([]);
    await land();
    expect(sent).toEqual(['rival 3']);
    expect(runtime.cardUse.isLaunching()).toBe(false);
    // With the launch over, an attack sent directly is accepted.
    expect(stream.sendAttack({ kind: 'mess' })).toBe(true);
  });

  test('comes back when the rival is gone', async () => {
    const { runtime, land, calls } = attackBench(false);
    await land();
    // The attack is settled under its kind and id, then the card is won back and the refusal
    // sounds.
    expect(calls()).toEqual(['settle wallup a1', 'won', 'denied']);
    expect(runtime.state.visible).toHaveLength(2);
  });

  test('never arrives once the launch is cancelled', async () => {
    const { runtime, sent, land } = attackBench();
    // Returns true while there is a launch to cancel, and false once there is none.
    expect(runtime.cardUse.cancelLaunch()).toBe(true);
    await land();
    expect(sent).toEqual([]);
    expect(runtime.cardUse.cancelLaunch()).toBe(false);
  });
});
