/*
 * Tests the level sources in two ways: the shipped campaign as a whole, and one-level worlds
 * written inside the tests. The campaign is built once, checked for faults and compared with the
 * files on disk, without writing any. The small worlds go through readWorld, and the tests look at
 * the cells that come out, at the error that stops the reading, or at the faults found afterwards.
 * A mistake of form throws, while a level that reads well but can't work is reported as text.
 */
import { readFileSync } from 'node:fs';
import { describe, expect, it } from 'vitest';
import { buildCampaign, campaignFiles } from './build-campaign.ts';
import { campaignFaults } from './campaign-check.ts';
import { readWorld } from './campaign-format.ts';

/**
 * Puts the lines under a fixed head. The board's key is therefore "1:test", and with 4 symbols
 * only diamond, cross, circle and emerald fall.
 */
const level = (lines: string) => {
  const { world, cells } = readWorld(
    `world 1 forest | Forest | Bosque | 森林\n== Test | Prueba | 测试\nplay 3 columns, 4 symbols, fall 400, no clock\n${lines}`,
  );
  return { worlds: [world], cells };
};
/**
 * A world of one level can't have two secrets, so that fault would turn up in every case here.
 */
const faultsOf = (lines: string): string[] =>
  campaignFaults(level(lines)).filter((fault) => !fault.endsWith('needs two secrets'));

describe('the shipped campaign', () => {
  // Runs while the tests are being collected, and both tests below share the result.
  const campaign = buildCampaign();

  it('has its 77 levels, none with a fault', () => {
    // Levels per world, in the order of the world ids. A level added to a source needs its count
    // changed here.
    expect(campaign.worlds.map(({ levels }) => levels.length)).toEqual([10, 8, 8, 11, 10, 10, 10, 10]);
    expect(campaignFaults(campaign)).toEqual([]);
  });

  it('is built from the sources as they stand', () => {
    for (const [path, text] of Object.entries(campaignFiles(campaign))) {
      // Comparing to a boolean keeps a failure to one line that says what to run, instead of a
      // diff of the whole file.
      expect(readFileSync(path, 'utf8') === text, `${path}: run node tools/launch.mjs build-campaign`).toBe(
        true,
      );
    }
  });
});

describe('a level source', () => {
  it('draws its board on the floor', () => {
    // The board has 14 rows, so the two drawn lines become rows 12 and 13.
    const { cells } = level('goals 3 simple\n1 = brick, hides goldbag, colour navy\n\nboard\nd..\n.1x');
    expect(cells['1:test']).toEqual({
      '12,0': 'diamond',
      '13,1': { type: 'brick', hiddenReward: 'goldbag', brickColor: 'navy' },
      '13,2': 'cross',
    });
  });

  it.each([
    ['an unknown goal', 'goals many', /unknown goal/],
    ['a drawing of another width', 'goals 3 simple\n\nboard\ndx', /has 2 cells, not 3/],
    ['a line that means nothing', 'gaols 3 simple', /unknown line/],
  ])('refuses %s', (_, lines, message) => {
    expect(() => level(lines)).toThrow(message);
  });

  it.each([
    ['a symbol that never falls', 'goals 3 simple\n\nboard\ny..', 'never falls here'],
    ['twins that touch', 'goals 3 simple\n\nboard\ndd.', 'touch'],
    ['a goal that nothing can meet', 'goals 3 simple of bomb', 'never falls here'],
    ['more goals than there is room for', 'goals 1 any, 2 any, 3 any, 4 any, 5 any, 6 any', 'at most 5'],
    [
      'an hourglass without a clock',
      'goals 3 simple\n1 = brick, hides hourglass_gold\n\nboard\n1..',
      'without a clock',
    ],
    [
      'a secret that stands from the start',
      'goals 3 simple\n\nboard\nd.x\n\nsecret 0 goldbag\nd.x',
      'complete',
    ],
    [
      'a secret in the air',
      'goals 3 simple\n\nboard\nd.x\n\nsecret 0 goldbag\n..e\n...\n...',
      'closed in no order',
    ],
  ])('reports %s', (_, lines, fault) => {
    // A level may have other faults as well, so the expected one is looked for in all of them.
    expect(faultsOf(lines).join('\n')).toContain(fault);
  });
});
