/*
 * Follows links from their type and size to the rewards that end up in the pending list. The
 * helper queueOf supplies an active mode and an empty list, and a test overrides only the deps it
 * is about. The boss case plugs in the real inferno rules with scripted dice.
 */
import { expect, test } from 'vitest';
import {
  BOMB_TYPE,
  blockIdToIndex,
  CARD_UPGRADE_TYPE,
  CHEST_BRONZE_TYPE,
  CHEST_GOLD_TYPE,
  CHEST_SILVER_TYPE,
  HOURGLASS_BRONZE_TYPE,
  SKULL_TYPE,
} from '../../rules/block-table';
import { infernoTripleReward, infernoTripleRewardCard } from '../rewards/triple-link-reward';
import { createDeathmatchTripleRewards, type DeathmatchTripleRewardDeps } from './triple-link-rewards';

function queueOf(deps: Partial<DeathmatchTripleRewardDeps> = {}) {
  const pending: unknown[] = [];
  const rewards = createDeathmatchTripleRewards({
    isActive: () => true,
    pendingRewards: () => pending,
    ...deps,
  });
  return { pending, ...rewards };
}

// The size must match exactly, so a link of 5 earns nothing where 4 earns a chest. A bomb is
// neither skull nor standard type and earns nothing at any size.
test.each([
  [SKULL_TYPE, 4, CARD_UPGRADE_TYPE],
  [blockIdToIndex('crown'), 4, CHEST_GOLD_TYPE],
  [blockIdToIndex('ghost'), 4, CHEST_SILVER_TYPE],
  [blockIdToIndex('circle'), 4, CHEST_BRONZE_TYPE],
  [blockIdToIndex('circle'), 5, null],
  [BOMB_TYPE, 4, null],
])('a link of type %i and size %i earns %s', (type, size, reward) => {
  const { queue, pending } = queueOf();
  expect(queue(type, size)).toBe(reward);
  expect(pending).toEqual(reward === null ? [] : [reward]);
});

test('other modes have no such rewards', () => {
  expect(queueOf({ isActive: () => false }).queue(SKULL_TYPE, 4)).toBeNull();
});

test('against the boss a link may earn a certain card, or time', () => {
  // Two draws per circle link. 0.149 wins a card and 0.99 picks which; 0.15 just misses the card
  // and 0.24 turns the chest into an hourglass; 0.15 misses again and 0.25 leaves the chest as it
  // is.
  const draws = [0.149, 0.99, 0.15, 0.24, 0.15, 0.25];
  const random = () => draws.shift()!;
  const { queue, pending } = queueOf({
    rewardCardId: (blockType, size) => infernoTripleRewardCard({ inferno: true, blockType, size, random }),
    transformReward: (reward, blockType) => infernoTripleReward(reward, { inferno: true, blockType, random }),
  });
  const circle = blockIdToIndex('circle');
  queue(circle, 4);
  queue(circle, 4);
  queue(circle, 4);
  // Draws nothing, and so leaves the dice to the others.
  queue(SKULL_TYPE, 4);
  expect(pending).toEqual([
    { type: CARD_UPGRADE_TYPE, cardId: 'vs_magic_mirror' },
    HOURGLASS_BRONZE_TYPE,
    CHEST_BRONZE_TYPE,
    CARD_UPGRADE_TYPE,
  ]);
});
