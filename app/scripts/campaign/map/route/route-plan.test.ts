/*
 * Checks what the map shows for a given progress, and where one step along the route leads. Each
 * plan starts from a new player on level 1 and overrides only what the case is about. The worlds
 * have eight levels each, so their first levels are 1, 9, 17 and 25, and the last encounter stands
 * at 33. The expectations pick out sight, locks and art, and leave the other fields open.
 */
import { describe, expect, it } from 'vitest';
import type { CampaignMapWorld } from '../../campaign-map-worlds';
import { stepAlongRoute } from '../practice/practice-step-rule';
import { planRoute, type RoutePlanInput, stepFloat } from './route-plan';

const world = (id: number, levelCount = 8): CampaignMapWorld => ({ id, name: `World ${id}`, levelCount });
/**
 * Counts no levels itself, yet its start of 33 still serves as the level at which it is current.
 */
const boss = { ...world(5, 0), finalEncounter: true };
const worlds = [world(1), world(2), world(3), world(4)];
const startOf = ({ id }: { id: number }) => (id - 1) * 8 + 1;

const plan = (given: Partial<RoutePlanInput> = {}) =>
  planRoute({
    worlds,
    levelsPerWorld: 8,
    startOf,
    isPractice: false,
    unlockPreview: false,
    highestUnlocked: 1,
    highestCompleted: 0,
    visualLevel: 1,
    pawnLevel: 1,
    selectedWorldId: 1,
    selectedLevel: null,
    ownsZiraroz: false,
    ...given,
  });

describe('the map shows', () => {
  it('the world of the player, the dark one ahead, and that there are more', () => {
    const route = plan();
    expect(route.map(({ sight, isLocked }) => [sight, isLocked])).toEqual([
      ['revealed', false],
      ['dark', true],
      ['mystery', true],
      ['mystery', true],
    ]);
    // The second step of each world is taken as a sample: its art follows the world's sight.
    expect(route.map(({ steps }) => steps[1]!.art)).toEqual(['world', 'dark', 'mystery', 'mystery']);
    expect(route[0]!.steps.filter(({ isPlayerLevel }) => isPlayerLevel)).toMatchObject([{ globalLevel: 1 }]);
  });

  it('in practice, what is reached, and a stone with a lock for what isn’t', () => {
    // Level 13 lies in the second world (9 to 16), so the third, starting at 17, is locked and
    // merely dark.
    const practice = { isPractice: true, highestUnlocked: 13, highestCompleted: 12, visualLevel: 13 };
    const route = plan({ ...practice, pawnLevel: 13, selectedLevel: 13 });
    expect(route.map(({ sight, isLocked }) => [sight, isLocked])).toEqual([
      ['revealed', false],
      ['revealed', false],
      ['dark', true],
      ['mystery', true],
    ]);
    // Indexes 3 to 5 of a world that starts at 9 are levels 12, 13 and 14: completed, current and
    // not yet reached.
    expect(route[1]!.steps.slice(3, 6)).toMatchObject([
      { globalLevel: 12, art: 'world', isComplete: true, hasLock: false, isSelected: false },
      { globalLevel: 13, art: 'world', isComplete: false, hasLock: false, isSelected: true },
      { globalLevel: 14, art: 'placeholder', revealedArt: 'placeholder', hasLock: true },
    ]);
    expect(route[2]!.steps[0]).toMatchObject({ art: 'dark', hasLock: true });
  });

  it('the last encounter without steps, in the light once it is won', () => {
    // Level 25 is in the fourth world, which puts the encounter exactly one place ahead and
    // therefore in the dark.
    const withBoss = { worlds: [...worlds, boss], visualLevel: 25, selectedWorldId: 4 };
    const pending = { sight: 'dark', isLocked: true, isFinalLegendPending: true, steps: [] };
    expect(plan(withBoss).at(-1)).toMatchObject(pending);
    const won = { sight: 'revealed', isLocked: false, isFinalLegendPending: false };
    // Winning it overrides the distance: it is revealed even with the map at level 1.
    expect(plan({ ...withBoss, ownsZiraroz: true, visualLevel: 1 }).at(-1)).toMatchObject(won);
    // Here it isn't won, but the map's current level is its own start, so it is the current world.
    expect(plan({ ...withBoss, visualLevel: 33 }).at(-1)).toMatchObject({ sight: 'revealed' });
  });

  it('an administrator everything', () => {
    const route = plan({ unlockPreview: true, worlds: [...worlds, boss] });
    expect(route.every(({ sight, isLocked }) => sight === 'revealed' && !isLocked)).toBe(true);
    expect(route[3]!.steps[7]).toMatchObject({ isLocked: false, art: 'world' });
  });
});

// Level 1 gives 3.6 + 7 * 0.18 = 4.86 s and -11 * 0.17 = -1.87 s. At level 9 the first remainder
// is 0, at level 23 the second, which gives the shortest duration and no delay.
it.each([
  [1, '4.86s', '-1.87s'],
  [2, '4.50s', '-3.74s'],
  [9, '3.60s', '-1.19s'],
  [23, '5.04s', '0.00s'],
])('step %i floats in its own time', (level, duration, delay) => {
  expect(stepFloat(level)).toEqual({ duration, delay });
});

// A world's card lies between the last level of the world before and its own first level, so level
// 8 leads on to the card at 9, and level 9 leads back to it.
it.each([
  ['world', 9, 1, 'level 9'],
  ['world', 9, -1, 'level 8'],
  ['world', 1, -1, null],
  ['world', 33, 1, null],
  ['level', 9, -1, 'world 9'],
  ['level', 8, 1, 'world 9'],
  ['level', 10, 1, 'level 11'],
  ['level', 16, 1, null],
  ['level', 13, 1, null],
] as const)('from %s %i a step of %i leads to %s', (kind, level, direction, expected) => {
  const all = [...worlds, boss];
  // Level 8 gives index 0 and level 9 index 1; level 33 gives index 4, the encounter.
  const current = all[Math.floor((level - 1) / 8)]!;
  const span = { world: current, start: startOf(current), end: startOf(current) + 7, worlds: all };
  // With the limit at 13, neither the step from 13 to 14 nor the one from 16 to the next world is
  // allowed.
  const reach = { limit: level === 33 ? 33 : 13, startOf };
  const next = stepAlongRoute(kind, level, direction, span, reach);
  // A null result passes through the && unchanged and is compared as null.
  expect(next && `${next.kind} ${next.globalLevel}`).toBe(expected);
});
