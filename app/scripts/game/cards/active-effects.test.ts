/*
 * Checks how active effects are gathered into icons, when their last seconds blink and tick, and
 * how a row of icons is drawn. The first three tests pass plain data to the collecting and timing
 * functions. The others drive a view over a small page: they change a shared state object, then
 * call update by hand, since the view notices nothing between updates. Time is a number in that
 * state, so animations end exactly when a test says so.
 */
import { expect, test, vi } from 'vitest';
import { createStagePage } from '../stage/stage-page.fixture';
import {
  type ActiveEffect,
  collectActiveEffects,
  crossesExpiryTick,
  finalSecondsOpacity,
} from './active-effects';
import { createActiveEffectsView } from './active-effects-view';
import type { ActiveCard, CardDefinition } from './types';

/**
 * The order matters: luck_1 is the first card with luck.jpg, so it gives the shared icon its key.
 * The flags on the last two keep them from being shown as active cards.
 */
const CARDS: CardDefinition[] = [
  ['luck_1', 'luck.jpg'],
  ['luck_3', 'luck.jpg'],
  ['bull_1', 'bull.jpg'],
  ['vs_mess', 'mess.jpg', { inventory: true }],
  ['chest_1', 'chest.jpg', { oneShotReward: true }],
].map(
  ([id, asset, details]) => ({ id, asset, label: id, desc: '', ...(details as object) }) as CardDefinition,
);

const collect = (activeCards: ActiveCard[], more: Partial<Parameters<typeof collectActiveEffects>[0]> = {}) =>
  collectActiveEffects({
    activeCards,
    cardDefs: CARDS,
    iceBootActive: false,
    hookShieldActive: false,
    cardText: String,
    durationLabel: ({ levelsRemaining }) => `${levelsRemaining} left`,
    translate: (key) => key,
    ...more,
  });

test('cards with one picture share an icon, which keeps its name', () => {
  const short = { id: 'luck_3', levelsRemaining: 1 };
  const long = { id: 'luck_1', levelsRemaining: 3 };
  // luck_3 takes the first place with a life of 1, then luck_1 with 3 replaces it there, ahead of
  // bull_1. Zero levels count as endless life.
  const both = collect([short, { id: 'bull_1', levelsRemaining: 0 }, long]);
  expect(both.map(({ key, label, duration }) => [key, label, duration])).toEqual([
    ['card:0:luck_1', 'luck_1', '3 left'],
    ['card:0:bull_1', 'bull_1', '0 left'],
  ]);
  expect(collect([short])[0]).toMatchObject({ key: 'card:0:luck_1', label: 'luck_3' });
});

test('only what is at work now has an icon', () => {
  // The inventory flag drops vs_mess only as an active card; as a status it still gets its icon.
  const effects = collect(
    [
      { id: 'luck_1', levelsRemaining: 1, pendingActivation: true },
      { id: 'vs_mess', levelsRemaining: 0 },
      { id: 'chest_1', levelsRemaining: 1 },
      { id: 'unknown', levelsRemaining: 1 },
    ],
    { iceBootActive: true, hookShieldActive: true, statusEffects: [{ id: 'vs_mess', secondsRemaining: 4 }] },
  );
  expect(effects.map(({ key, secondsRemaining }) => [key, secondsRemaining])).toEqual([
    ['item:ice_boot', null],
    ['item:hook_shield', null],
    ['status:0:vs_mess', 4],
  ]);
});

test('the last three seconds blink and tick', () => {
  for (const seconds of [null, Number.POSITIVE_INFINITY, 3.1, 3, 2, 1, 0]) {
    expect(finalSecondsOpacity(seconds)).toBeCloseTo(1);
  }
  for (const seconds of [2.5, 1.5, 0.5]) expect(finalSecondsOpacity(seconds)).toBeCloseTo(0);
  // Seconds before, seconds now, and whether a tick is due. Arriving at exactly 3 ticks, so going
  // on from 3 to 2.9 must not tick again; 0 is already outside the range.
  const ticks: [number | undefined, number, boolean][] = [
    [3.4, 2.9, true],
    [2.2, 1.9, true],
    [2.9, 2.1, false],
    [3.2, 3, true],
    [3, 2.9, false],
    [undefined, 2.5, true],
    [4, 3.1, false],
    [1, 0, false],
  ];
  for (const [before, now, ticked] of ticks)
    expect(crossesExpiryTick(before, now), `${before} ${now}`).toBe(ticked);
});

const effect = (key: string, secondsRemaining: number | null = null): ActiveEffect => ({
  key,
  asset: `${key}.jpg`,
  label: key,
  duration: '',
  secondsRemaining,
});

function viewBench(options: Partial<Parameters<typeof createActiveEffectsView>[0]> = {}) {
  const page = createStagePage('<div id="game-frame"><div id="game-active-effects"></div></div>');
  const state = { effects: [] as ActiveEffect[], now: 0 };
  const playTick = vi.fn();
  const view = createActiveEffectsView({
    document: page.document,
    // Read anew on each update, so a test may replace the whole array.
    effects: () => state.effects,
    now: () => state.now,
    playTick,
    ...options,
  });
  const row = page.find('#game-active-effects');
  return {
    state,
    view,
    playTick,
    row,
    size: () => (row.style as CSSStyleDeclaration).getPropertyValue('--active-effect-size'),
    icons: () =>
      row.children.map((icon) => `${icon.attributes.get('data-effect-key')} ${icon.attributes.get('class')}`),
  };
}

test('an icon that is over leaves slowly', () => {
  const { state, view, icons, row } = viewBench();
  state.effects = [effect('a'), effect('b')];
  view.update();
  state.effects = [effect('b')];
  view.update();
  expect(icons()).toEqual(['b game-active-effect', 'a game-active-effect is-expiring']);
  state.now = 300;
  view.update();
  expect(icons()).toEqual(['b game-active-effect']);
  // The exit is timed from the update that first misses the effect, here at 300, so the row is
  // empty only at 600.
  state.effects = [];
  view.update();
  state.now = 600;
  view.update();
  expect(row.hidden).toBe(true);
});

test('the icons share the width of the board', () => {
  const { state, view, size } = viewBench();
  const sizes = [2, 12, 20].map((count) => {
    state.effects = Array.from({ length: count }, (_, index) => effect(`effect${index}`));
    view.update();
    return size();
  });
  // With the default width of 540 and gaps of 6, two icons would get 267 and are capped at 52,
  // twelve get 39.5 rounded down, and twenty would get 21 but are held at 32.
  expect(sizes).toEqual(['52px', '39px', '32px']);
});

test('nothing is touched while nothing changes', () => {
  const { state, view, row, playTick } = viewBench();
  state.effects = [effect('a', 2.9)];
  view.update();
  const [icon] = row.children;
  view.update();
  expect(row.children[0]).toBe(icon);
  expect(playTick).toHaveBeenCalledTimes(1);
});

test("another rival's effects are there at once", () => {
  const rival = { id: 'x' };
  const { state, view, icons } = viewBench({ contextKey: () => rival.id, animateEntry: true });
  state.effects = [effect('a')];
  view.update();
  expect(icons()).toEqual(['a game-active-effect']);
  state.effects = [effect('a'), effect('b')];
  view.update();
  expect(icons()).toEqual(['a game-active-effect', 'b game-active-effect is-entering']);
  // A new context starts an empty memory, so a and b vanish without expiring and c doesn't enter.
  rival.id = 'y';
  state.effects = [effect('c')];
  view.update();
  expect(icons()).toEqual(['c game-active-effect']);
});
