/*
 * Checks that players who share a match seed draw the same luck without exchanging anything, and
 * that other games keep their own. Each simulated player has a session of its own, so equal
 * results can come only from equal seeds and equal counts of offers.
 */
import { expect, it } from 'vitest';
import type { OfferedCard } from '../cards/types';
import { createVersusSynchronizedRandomSession, seedFromText } from './versus-random';

function player({ handSize = 3, versus = true } = {}) {
  const rolls: { count: number; options?: { random?: () => number } }[] = [];
  const session = createVersusSynchronizedRandomSession({
    activeLevelConfig: () => ({ worldKey: 'forest', globalLevel: 1, level: 1 }),
    isVersusMode: () => versus,
    // Each card takes one draw of the offer's generator as its id, so equal ids prove equal draws.
    rollXPCards(count, options) {
      rolls.push({ count, options });
      const random = (options?.random ?? (() => 0)) as () => number;
      return Array.from({ length: count }, () => ({ id: String(random()) }) as OfferedCard);
    },
    experienceChoiceCount: () => handSize,
    resetForecast: () => {},
    random: () => 0.5,
  });
  return { session, rolls };
}

// The hash of "abc" is 440920331, below the modulus, and the final 1 is added to keep a seed from
// being 0.
it('makes a seed of a text', () => expect(seedFromText('abc')).toBe(440920332));

it('takes the seed of the match, or one from its id', () => {
  const { session } = player();
  const seedOf = (versusSeed: unknown) => {
    session.configure({ versusSeed, versusChallengeId: 'abc', versusRound: 2.7 });
    return session.pieceSeed();
  };
  // 2147483647 is one above the largest seed. Like 0, -5 and 3.5 it is refused, and the match id
  // supplies the seed.
  expect([77, '77', 0, -5, 2147483647, 3.5].map(seedOf)).toEqual([77, 77, ...Array(4).fill(440920332)]);
  expect(session.pieceRound()).toBe(2);
});

it('offers everyone the same cards, and one more to a larger hand', () => {
  const one = player().session;
  const other = player({ handSize: 4 }).session;
  const first = one.rollSynchronizedCardOffer('xp');
  expect(other.rollSynchronizedCardOffer('xp').slice(0, 3)).toEqual(first);
  other.rollSynchronizedCardOffer('upgrade');
  // `reuse` keeps the present offer, which is the upgrade, whatever source is passed. The counter
  // of xp offers stays at 1, so both players' next xp offers still match.
  const rerolled = other.rollSynchronizedCardOffer('xp', { reuse: true, reroll: true });
  expect(rerolled.slice(0, 3)).not.toEqual(first);
  expect(other.rollSynchronizedCardOffer('xp').slice(0, 3)).toEqual(one.rollSynchronizedCardOffer('xp'));
});

it('leaves games without a shared sequence to their own luck', () => {
  const { session, rolls } = player();
  session.configure({ versusRules: { sequenceMode: 'independent' } });
  session.resetForLevel();
  // 0.5 is the player's own source.
  expect([session.nextGameplayRandom('brick-color'), session.pieceRandom()]).toEqual([0.5, null]);
  session.rollSynchronizedCardOffer('xp', { reuse: true });
  // Without a shared offer exactly the hand of 3 is rolled, not the shared four.
  expect(rolls).toEqual([{ count: 3, options: undefined }]);
});
