/*
 * Checks the counters of a campaign run against a small in-memory store. Creating a second stats
 * object on the same store stands for a new launch or another window, since each one loads the
 * saved record when it is made. The cases cover what is counted, how old or damaged records are
 * taken in, and what happens when saving fails.
 */
import { expect, it } from 'vitest';
import { type CampaignRunRecord, createCampaignEndgameStats } from './campaign-endgame-stats';

const KEY = 'qv_campaign_endgame_stats_v1';

/**
 * Entries are stored as JSON text, as the stats write them. A missing key gives null, like a real
 * Storage, and saved reads a record past the stats object, to show what was really written.
 */
function storageWith(entries: Record<string, unknown> = {}) {
  const values = new Map(Object.entries(entries).map(([key, value]) => [key, JSON.stringify(value)]));
  const storage = {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => void values.set(key, value),
  } as Storage;
  return { storage, saved: (key = KEY): CampaignRunRecord => JSON.parse(values.get(key) ?? 'null') };
}

type Stats = ReturnType<typeof createCampaignEndgameStats>;

// Seven falls under quadruples, which take every size from four up. A secret pattern raises two
// counters, and a link below two raises none, even when marked as secret.
it.each<[string, (stats: Stats) => void, object]>([
  [
    'a pair, a trio and seven',
    (s) => [2, 3, 7].map((n) => s.addLink(n)),
    { pairs: 1, triples: 1, quadruples: 1 },
  ],
  ['a secret pattern', (s) => s.addLink(4, true), { quadruples: 1, diamonds: 1 }],
  ['a link of one', (s) => s.addLink(1, true), { pairs: 0, triples: 0, quadruples: 0, diamonds: 0 }],
  ['a combo', (s) => s.addCombo(), { combos: 1 }],
])('counts %s', (_, play, links) => {
  const { storage } = storageWith();
  play(createCampaignEndgameStats({ storage }));
  // The next launch reads what this one has counted.
  expect(createCampaignEndgameStats({ storage }).snapshot().links).toMatchObject(links);
});

it('takes levels once, experience in whole points, and only named items', () => {
  const stats = createCampaignEndgameStats(storageWith());
  // 12.9 is cut to 12, so the following 12 is a repeat. 0 and text are no levels.
  for (const level of [12.9, 12, 0, 'x', 3]) stats.levelStarted(level);
  // Experience is rounded for each call: 2.5 gives 3, while 0.4, the negative amount and the text
  // give 0.
  for (const amount of [2.5, -4, 0.4, 'x']) stats.addXP(amount);
  stats.addItem('potion');
  stats.useItem('potion');
  stats.addItem('');
  stats.addCard('time_1');
  stats.addCard('time_1');
  expect(stats.snapshot()).toMatchObject({
    levelsPlayed: [12, 3],
    xpEarned: 3,
    items: { potion: { acquired: 1, used: 1 } },
    cards: { time_1: 2 },
  });
});

it('adds secret patterns to the fours of an old record, once', () => {
  // The record lacks the marker for included secrets, so loading adds 7 to 20 and saves the sum
  // with the marker. The second launch finds it and leaves 27 alone.
  const { storage, saved } = storageWith({ [KEY]: { links: { diamonds: 7, quadruples: 20 } } });
  createCampaignEndgameStats({ storage });
  expect(saved().links).toMatchObject({ diamonds: 7, quadruples: 27 });
  expect(createCampaignEndgameStats({ storage }).snapshot().links.quadruples).toBe(27);
});

it('keeps each campaign apart', () => {
  const { storage, saved } = storageWith();
  const stats = createCampaignEndgameStats({ storage });
  stats.addXP(10);
  stats.selectScope('community-campaign:7');
  stats.addXP(1);
  // Without an argument the official campaign is chosen, whose key has no suffix. Its 10 points
  // are loaded again from the store.
  stats.selectScope();
  expect(stats.snapshot().xpEarned).toBe(10);
  expect(saved(`${KEY}:community-campaign:7`).xpEarned).toBe(1);
});

it.each([false, true])(
  'goes on with what another window has counted, unless the store is full (%s)',
  (isFull) => {
    const { storage } = storageWith();
    const [first, second] = [
      createCampaignEndgameStats({ storage }),
      createCampaignEndgameStats({ storage }),
    ];
    second.addXP(10);
    if (isFull)
      storage.setItem = () => {
        throw new Error('full');
      };
    second.addXP(5);
    // Selecting the current scope again reloads it. With a full store only the first 10 points
    // were saved: the first window takes those over, while the second keeps its 15, because a
    // reload would lose the unsaved 5.
    first.selectScope();
    second.selectScope();
    expect([first, second].map((window) => window.snapshot().xpEarned)).toEqual(isFull ? [10, 15] : [15, 15]);
  },
);

it('marks a run once, until the next begins', () => {
  const stats = createCampaignEndgameStats(storageWith());
  const marks = () => [stats.markTelemetryStarted(), stats.markTelemetryStarted()];
  expect(marks()).toEqual([true, false]);
  // Both telemetry markers are part of the record, so emptying it lets the next run be marked
  // again.
  stats.reset();
  expect(marks()).toEqual([true, false]);
});

it('goes on from a saved game, whatever that lacks, and hands out copies', () => {
  const stats = createCampaignEndgameStats(storageWith());
  // Missing counters become 0 and a list that is no array becomes empty. The null after it is
  // ignored and leaves the five pairs.
  stats.restore({ links: { pairs: 5 }, levelsPlayed: 'none' });
  stats.restore(null);
  // Changes only the copy: the link that follows makes 6 pairs, not 100.
  stats.snapshot().links.pairs = 99;
  stats.addLink(2);
  stats.levelStarted(1);
  expect(stats.snapshot()).toMatchObject({ links: { pairs: 6, combos: 0 }, levelsPlayed: [1] });
});

it('counts on when nothing can be stored', () => {
  const storage = {
    // Text that can't be parsed starts an empty record, and the failing write is caught, so
    // counting goes on in memory.
    getItem: () => '{broken',
    setItem() {
      throw new Error('full');
    },
  } as unknown as Storage;
  const stats = createCampaignEndgameStats({ storage });
  stats.addCombo();
  expect(stats.snapshot().links.combos).toBe(1);
});

it('takes only finite counters from the store, and counts on', () => {
  // Values are checked without being converted: the text '12' counts as 0, and the object with a
  // broken toString, which would throw when turned into a number, does too. Items that are no
  // objects and cards without a valid count are dropped, so potion and luck_1 begin again at 1.
  const { storage } = storageWith({
    [KEY]: {
      xpEarned: '12',
      levelsPlayed: [1, {}, 2],
      links: { pairs: 4, triples: -1, diamonds: { toString: 1 } },
      items: { potion: 5, earthquake: { acquired: 2, used: [] } },
      cards: { luck_1: 'many', bull_1: 2 },
    },
  });
  const stats = createCampaignEndgameStats({ storage });
  stats.addItem('potion');
  stats.addCard('luck_1');
  stats.addXP(5);
  expect(stats.snapshot()).toMatchObject({
    xpEarned: 5,
    levelsPlayed: [1, 2],
    links: { pairs: 4, triples: 0, quadruples: 0, diamonds: 0 },
    items: { potion: { acquired: 1, used: 0 }, earthquake: { acquired: 2, used: 0 } },
    cards: { luck_1: 1, bull_1: 2 },
  });
});
