/*
 * Table-driven checks of the configuration model, built once from the fixture's game rules. Raw
 * sources go in, some with wrong types or out of range, and the cases pin down the defaults,
 * limits and rounding that come back. The model keeps no state between calls, so the cases can
 * share it in whatever order they run.
 */
import { describe, expect, it } from 'vitest';
import { blockIdToIndex } from '../../rules/block-table';
import { gameRules } from './config.fixture';
import { createEditorConfigModel } from './model';

const model = createEditorConfigModel(gameRules);

describe('the configuration model', () => {
  it.each([
    [10, { skull: 5.5, bomb: 3.6, hook: 0.9 }],
    [1, { hook: 0.4, portal: 0.3, joker: 0.3 }],
  ])('shares a chance of %d by the largest remainder', (chance, shares) => {
    // The keys of the expected shares double as the active ids passed in. Each row adds up to its
    // chance exactly, for example 5.5 + 3.6 + 0.9 = 10.
    expect(model.distributedSpecialPercents(chance, Object.keys(shares))).toEqual(shares);
  });

  it.each([
    [null, 10, { skull: 6, bomb: 4 }],
    [{ specialSpawnChance: 0 }, 0, {}],
    [{ allowedSpecials: { skull: 'true' } }, 10, { bomb: 10 }],
    [{ specialSpawnPercents: { skull: 80, bomb: 50 } }, 100, { skull: 80, bomb: 20 }],
    [{ specialSpawnPercents: { skull: 12.5, hook: 12 } }, 13, { skull: 12.5 }],
  ])('reads the specials of %j', (source, chance, falling) => {
    // The text 'true' does not switch skull on, so bomb takes the whole 10. Stored shares of 80
    // and 50 are cut to 80 and 20, and hook's 12 is dropped because it is not active by default.
    const { specialSpawnChance, specialSpawnPercents } = model.normalizeSpecials(source);
    expect(specialSpawnChance).toBe(chance);
    // Comparing entries instead of objects also checks the order of the specials.
    expect(Object.entries(specialSpawnPercents).filter(([, share]) => share > 0)).toEqual(
      Object.entries(falling),
    );
  });

  it.each([
    ['text', { fallMs: 500, maxTypes: 21, timeMs: 180_000 }],
    [
      { fallMs: 400, maxTypes: '12', timeMs: 7500 },
      { fallMs: 397, maxTypes: 12, timeMs: 15_000 },
    ],
    [
      { fallMs: 50, maxTypes: 1, timeMs: 700_000 },
      { fallMs: 63, maxTypes: 2, timeMs: 600_000 },
    ],
    [
      { maxTypes: 'abc', timeMs: 'abc' },
      { maxTypes: 21, timeMs: 0 },
    ],
    [{ timeMs: null }, { timeMs: 0 }],
    [{ timeMs: 120_000, timeUnlimited: true }, { timeMs: 0 }],
  ])('reads the parameters of %j', (source, params) => {
    expect(model.normalizeParams(source)).toMatchObject(params);
  });

  it('keeps the first five valid missions, with their blocks by id', () => {
    const links = [1, 2, 3, 4, 5].map((count) => ({ kind: 'simple', count }));
    // Of seven missions the unknown kind drops out first and the cut to five comes after, so the
    // link mission with count 5 is the one lost.
    const missions = [{ kind: 'block', blockIdx: blockIdToIndex('bomb') }, { kind: 'nonsense' }, ...links];
    expect(model.normalizeMissions({ missions })).toEqual([
      { kind: 'block', blockIdx: 'bomb', linkSize: 'simple', count: 1 },
      ...links.slice(0, 4),
    ]);
  });
});
