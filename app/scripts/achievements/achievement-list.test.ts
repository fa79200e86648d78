/*
 * Checks the shipped catalogue against the ids and milestones in the code, then the list's
 * sections, card navigation and progress on small made-up entries. The first test is what keeps
 * the JSON and the TypeScript lists from drifting apart.
 */
import { expect, test } from 'vitest';
import catalogue from '../../data/achievements.json';
import type { AchievementEntry } from './achievement-catalogue';
import { ACHIEVEMENT_IDS, GAME_MILESTONES } from './achievement-ids';
import { achievementProgress, achievementSections, cardInNextRow } from './achievement-list';

const entries = catalogue as readonly AchievementEntry[];

test('the catalogue tells of every achievement, in every language', () => {
  // Sorted on both sides, so the order is free, but a missing, extra or doubled id fails.
  expect(entries.map(({ id }) => id).sort()).toEqual([...ACHIEVEMENT_IDS].sort());
  for (const language of ['en', 'es', 'zh-CN']) {
    const texts = entries.map(({ translations }) => translations[language]);
    expect(texts.filter((text) => !text?.name || !text.description)).toEqual([]);
    // Two achievements of the same name in one language would make the set smaller than the list.
    expect(new Set(texts.map((text) => text?.name)).size).toBe(entries.length);
  }
  const targets = entries.filter(({ target }) => target);
  // Not sorted: the catalogue has to bring its targets in the order of GAME_MILESTONES.
  expect(targets.map(({ id, target, counter = 'gamesPlayed' }) => ({ id, counter, target }))).toEqual(
    GAME_MILESTONES,
  );
});

const entry = (id: string, group?: string) => ({ id, group }) as AchievementEntry;
/**
 * The group of b is unknown and d has none, so both count under base.
 */
const LIST = [entry('a', 'coop'), entry('b', 'unheard-of'), entry('c', 'coop'), entry('d')];

test.each([
  ['all', ['base 0/2 bd', 'coop 1/2 ac']],
  ['unlocked', ['coop 1/2 c']],
  ['locked', ['base 0/2 bd', 'coop 1/2 a']],
] as const)('the filter "%s" hides cards, never counts', (filter, expected) => {
  const sections = achievementSections(LIST, { unlocked: { c: 1 } }, filter);
  const told = sections.map(
    ({ group, unlocked, total, shown }) =>
      `${group} ${unlocked}/${total} ${shown.map(({ id }) => id).join('')}`,
  );
  expect(told).toEqual(expected);
});

// The rows are 0 1, 2 3, 4, 5 6. From 3 down, the row of 4 has no second column, so its last card
// is taken; steps past either end stay in the row.
test.each([
  [3, 1, 4],
  [4, 1, 5],
  [4, -1, 2],
  [6, -1, 4],
  [0, -1, 0],
  [6, 1, 6],
] as const)('from card %i by %i rows to card %i', (from, step, to) => {
  // Five cards in the first group, two in the next.
  expect(cardInNextRow([5, 2], from, step)).toBe(to);
});

test('progress ends at its target', () => {
  const snapshot = { unlocked: { done: 1 }, gamesPlayed: 1500, classicGamesFinished: 4 };
  const progress = (more: Partial<AchievementEntry>) =>
    achievementProgress({ ...entry('x'), target: 1000, ...more }, snapshot);
  // 1500 games are cut to 1000, 4 classic games stay 4, and an unlocked entry counts as full
  // whatever was played.
  expect([progress({}), progress({ counter: 'classicGamesFinished' }), progress({ id: 'done' })]).toEqual([
    1000, 4, 1000,
  ]);
});
