/*
 * Checks where a won level leads, with one table row per situation. Each row lays its changes over
 * the `CAMPAIGN` defaults, plans the advance and compares the result with the expected plan.
 */
import { expect, test } from 'vitest';
import type { MatchWorld } from '../../versus/level-advance-types';
import { type LevelAdvanceSituation, planMissionLevelAdvance } from './level-advance-plan';

const CAMPAIGN: LevelAdvanceSituation = {
  level: 15,
  practiceMode: false,
  practiceReturnContext: null,
  editorPlayMode: false,
  onlineWorld: null,
  versusMode: false,
  campaignLevelCount: () => 64,
};
/**
 * Level 15 lies before the end at 20, so practice goes on to 16; at 20 itself it returns.
 */
const wholeWorld = {
  practiceMode: true,
  practiceReturnContext: { wholeWorld: true, worldEndGlobalLevel: 20 },
};
/**
 * Two worlds with 2 and 1 levels count as 3, so level 2 leads on and level 3 completes the game.
 */
const threeLevels = { onlineWorld: { data: { worlds: [{ levels: [{}, {}] }, { levels: [{}] }] } } };
/**
 * Level 15 in a world from 9 to 16 is the match's level 15 - 9 + 1 = 7.
 */
const match = (world: MatchWorld) => ({
  versusMode: true,
  versusWorld: { start: 9, end: 16 },
  challenge: { id: 'c', match: { world: { round: 2, ...world } } },
});
/**
 * A race counts from its own start, not from the world's: level 24 gives 24 - 21 + 1 = 4, and 25
 * gives 5, which reaches the level count.
 */
const race = match({ mode: 'campaign_race', startGlobalLevel: 21, levelCount: 5 });

test.each<[string, Partial<LevelAdvanceSituation>, object]>([
  ['campaign', {}, { nextLevel: 16 }],
  ['campaign, last level', { level: 64 }, { nextLevel: 65, infernoUnlock: true }],
  ['co-op, last level', { level: 64, finalEncounterEnabled: false }, { gameComplete: true }],
  ['practice of a level', { practiceMode: true }, { practiceReturnReason: 'completed' }],
  ['practice of a world', wholeWorld, { nextLevel: 16 }],
  ['practice of a world, its end', { ...wholeWorld, level: 20 }, { practiceReturnReason: 'world_completed' }],
  ['playtest', { editorPlayMode: true }, { editorReturn: true }],
  ['community', { ...threeLevels, level: 2 }, { nextLevel: 3 }],
  ['community, last level', { ...threeLevels, level: 3 }, { gameComplete: true }],
  ['community without data', { onlineWorld: {}, level: 1 }, { gameComplete: true }],
  ['match', match({ mode: 'campaign' }), { nextLevel: 16, versusLevel: 7, versusWorldEnd: false }],
  ['match, world’s end', { ...match({}), level: 16 }, { versusLevel: 8, versusWorldEnd: true }],
  [
    'match, random world',
    match({ mode: 'random' }),
    { versusLevel: 1, versusWorldEnd: true, versusRound: 2 },
  ],
  ['race', { ...race, level: 24 }, { versusLevel: 4, versusWorldEnd: false, versusChallengeId: 'c' }],
  ['race, its end', { ...race, level: 25 }, { versusLevel: 5, versusWorldEnd: true }],
])('%s', (_, situation, plan) => {
  const planned = planMissionLevelAdvance({ ...CAMPAIGN, ...situation });
  expect(planned).toMatchObject(plan);
  // Match rows name only the fields they care about; the other plans must match in full, so a
  // stray `infernoUnlock` would fail.
  if (!situation.versusMode) expect(planned).toEqual(plan);
});
