/*
 * Plays whole rounds on the bench and compares what the player reads, the cascade's bonus, the
 * score and the notice. Every round starts from the same seed, so the strip read once at the top
 * tells which symbols the reels can be stopped on. `play` wins a round, waits out the preview,
 * stops the reels and lets the machine close before it gathers the results.
 */
import { expect, it, vi } from 'vitest';
import { createJackpotBench, typeOf } from './jackpot.fixture';

/**
 * A row names only what its round changes: a missing bonus means 0, a missing score 12,345 and a
 * missing notice none at all.
 */
interface Expected {
  says: string;
  bonus?: number;
  score?: number;
  notice?: string;
}

/** Plays one round on a held link of 360 and a score of 12,345. */
function play(keys: readonly string[], { score = 12_345, luck = 0, own = {} } = {}) {
  const bench = createJackpotBench({ seed: 5, ...own });
  bench.progress.score = score;
  bench.cards.luckCount = luck;
  const cascade = bench.win({ targetType: typeOf('diamond'), heldLinkScore: 360 });
  // The reels start to move only after the preview, so time has to pass before they can be
  // stopped.
  bench.pass(1300);
  bench.stopOn(...keys);
  const says = bench.log.find((entry) => entry.includes(' | '));
  // Notices are held back until the machine has closed, so the hold and the exit must run out
  // before the log is searched for one.
  bench.pass(2000);
  return {
    says,
    bonus: cascade.jackpotBonus,
    held: cascade.score,
    score: bench.progress.score,
    notice: bench.log.find((entry) => entry.startsWith('notice')),
  };
}

const triple = (key: string) => [key, key, key];
const strip = createStrip();

/** The strip of the seed that every round here uses. */
function createStrip() {
  const bench = createJackpotBench({ seed: 5 });
  bench.win({ targetType: typeOf('diamond'), heldLinkScore: 0 });
  return bench.held.round!.reels[0].symbols;
}
/**
 * The seed decides which chest and hourglass are on the strip, so they are found by the start of
 * their key.
 */
const named = (start: string) => strip.find(({ key }) => key.startsWith(start))!.key;
/**
 * Exactly 50 points, because the table counts on it: a bonus of 450 and the held 360 make the 810
 * on show.
 */
const other = strip.find(
  ({ kind, key, points }) => kind === 'standard' && key !== 'diamond' && points === 50,
)!;

it.each<[string, string[], Expected]>([
  ['the target', triple('diamond'), { says: 'PERFECT JACKPOT | +3,600 | prize', bonus: 3240 }],
  ['another symbol', triple(other.key), { says: 'JACKPOT | +810 | prize', bonus: 450 }],
  ['nothing', ['diamond', other.key, 'potion'], { says: 'NO PRIZE | no-prize' }],
  ['skulls', triple('skull'), { says: 'SKULL JACKPOT | +1,200 | prize', bonus: 1200 }],
  ['one skull', ['diamond', 'diamond', 'skull'], { says: 'CURSED JACKPOT | -600 | fatal', score: 11_745 }],
  ['two skulls', ['skull', 'diamond', 'skull'], { says: 'CURSED JACKPOT | -1,200 | fatal', score: 11_145 }],
  ['earthquakes', triple('earthquake'), { says: 'EARTHQUAKE WON! | prize', notice: 'notice earthquake' }],
  ['board clears', triple('board_clear'), { says: 'BOARD CLEAR WON! | prize', notice: 'notice board_clear' }],
  ['gold', triple('goldbag'), { says: 'GOLD BAG! | +1,000 | prize', notice: `notice ${typeOf('goldbag')}` }],
])('three reels on %s', (_, keys, { says, bonus = 0, score = 12_345, notice }) => {
  // The held link stays at 360 in each row, even when skulls rob the player: they take from the
  // score, not from the cascade.
  expect(play(keys)).toEqual({ says, bonus, held: 360, score, notice });
});

it('pays chests and hourglasses by their metal', () => {
  const points = {
    chest_bronze: '2,500',
    chest_silver: '5,000',
    chest_gold: '10,000',
    chest_jewels: '25,000',
  };
  const seconds = { hourglass_bronze: 60, hourglass_silver: 90, hourglass_gold: 120 };
  // Only the metals on this strip are played. The tables list the others so that another seed
  // would still find its amount.
  const chest = named('chest_') as keyof typeof points;
  const hourglass = named('hourglass_') as keyof typeof seconds;
  expect(play(triple(chest)).says).toBe(`CHEST WON! | +${points[chest]} | prize`);
  expect(play(triple(hourglass))).toMatchObject({
    says: `HOURGLASS WON! | +${seconds[hourglass]}s | prize`,
    notice: `notice ${typeOf(hourglass)}`,
  });
});

it('never takes more than there is', () => {
  const skull = ['skull', 'diamond', 'diamond'];
  expect(play(skull, { score: 50 })).toMatchObject({ says: 'CURSED JACKPOT | -50 | fatal', score: 0 });
  // With no points to take, the share itself is shown in place of an amount.
  expect(play(skull, { score: 0 })).toMatchObject({ says: 'CURSED JACKPOT | -5% | fatal', score: 0 });
});

it('luck may keep the skulls away', () => {
  // Lies between the chances of two and three luck cards, 0.5 and 0.75, so only the third card
  // stops the theft.
  const draw = vi.spyOn(Math, 'random').mockReturnValue(0.74);
  const skull = ['skull', 'diamond', 'diamond'];
  expect(play(skull, { luck: 3 })).toMatchObject({ says: 'LUCK: THEFT BLOCKED | prize', score: 12_345 });
  expect(play(skull, { luck: 2 }).score).toBe(11_745);
  draw.mockRestore();
});

it('a refused item is told as a full inventory', () => {
  // Replaces the award on the bench, so the refusal doesn't depend on how many potions fit.
  const refused = play(triple('potion'), { own: { _awardPotion: () => false } });
  expect(refused).toMatchObject({ says: 'INVENTORY FULL | no-prize', notice: undefined });
});
