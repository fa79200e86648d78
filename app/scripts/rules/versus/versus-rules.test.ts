/*
 * Pins down how raw match rules become valid ones and what is then derived from them: the time of
 * a level, the competitive level and the state of a rule session. The tables feed partial or
 * damaged input and compare exact numbers, so a changed default, step or limit shows up here. The
 * session test runs its steps on one shared object, and their order matters.
 */
import { describe, expect, it } from 'vitest';
import { createVersusRuleSession } from '../../game/deathmatch/versus-rule-session';
import { competitiveLevelForRules } from './competitive-level';
import { resolveVersusTimeMs, versusTimeFromSlider, versusTimeToSlider } from './versus-level-time';
import { DEFAULT_VERSUS_RULES, normalizeVersusRules } from './versus-rules';

describe('rules that were stored or sent', () => {
  it.each([undefined, null, 'deathmatch', 7, { cardsMode: 3, missionsMode: [], timeMinutes: {} }])(
    'give the default rules when %j is all there is',
    (input) => expect(normalizeVersusRules(input)).toEqual(DEFAULT_VERSUS_RULES),
  );

  // Only xpPerUpgrade converts strings; the other numbers must already be numbers, so '15000'
  // gives the default. 15250 is within the limits but 250 off the 500 step. Swapped pairs are put
  // in order.
  it.each([
    [{ xpPerUpgrade: '500' }, { xpPerUpgrade: 500 }],
    [{ xpPerUpgrade: 750 }, { xpPerUpgrade: 1000 }],
    [{ deathmatchHealth: '15000' }, { deathmatchHealth: 20000 }],
    [{ deathmatchHealth: 15250 }, { deathmatchHealth: 20000 }],
    [{ deathmatchHealth: 15500 }, { deathmatchHealth: 15500 }],
    [{ timeMinutes: 3 }, { timeMinutes: 0 }],
    [{ timeMinutes: 20 }, { timeMinutes: 20 }],
    [{ timeMinutes: 21 }, { timeMinutes: 0 }],
    [
      { deathmatchInitialSpeed: 80, deathmatchMaxSpeed: 40 },
      { deathmatchInitialSpeed: 40, deathmatchMaxSpeed: 80 },
    ],
    [{ deathmatchInitialSpeed: 100 }, { deathmatchInitialSpeed: 100, deathmatchMaxSpeed: 100 }],
    [
      { deathmatchInitialSpeed: 95, deathmatchMaxSpeed: null },
      { deathmatchInitialSpeed: 95, deathmatchMaxSpeed: 95 },
    ],
    [
      { duelPointsMin: 3000, duelPointsMax: 1000 },
      { duelPointsMin: 1000, duelPointsMax: 3000 },
    ],
    [
      { duelCombosMin: 0, duelCombosMax: 30 },
      { duelCombosMin: 2, duelCombosMax: 2 },
    ],
  ])('%j becomes %j', (input, expected) => expect(normalizeVersusRules(input)).toMatchObject(expected));
});

describe('the time of a level', () => {
  // Rows are spread over this base, so an empty row is a mixed duel with automatic time.
  const duel = { missionsMode: 'duel', timeMinutes: 0, deathmatchTimeMinutes: 10, duelObjective: 'mixed' };

  // A duel takes its slower target: 25 combos at 7 a minute need 3.57 minutes, and 0.75 + 3.57 ×
  // 1.25 = 5.21 rounds up to 6. A deathmatch ignores timeMinutes, and a campaign uses its own time
  // only when timeMinutes is 0.
  it.each([
    [{ missionsMode: 'deathmatch', timeMinutes: 5 }, null, 0, 10],
    [{ missionsMode: 'campaign', timeMinutes: 7 }, null, 60000, 7],
    [{ missionsMode: 'campaign' }, null, 240000, 4],
    [{ missionsMode: 'campaign' }, null, 0, 3],
    [{ missionsMode: 'campaign' }, null, null, 3],
    [{}, { points: 1500, combos: 2 }, 0, 2],
    [{}, { points: 4000, combos: 25 }, 0, 6],
    [{ duelObjective: 'combos' }, { points: 4000, combos: 10 }, 0, 3],
    [{}, null, 0, 2],
  ])('%j with targets %j and %s ms takes %i minutes', (rules, targets, campaignMs, minutes) => {
    expect(resolveVersusTimeMs({ ...duel, ...rules }, targets, campaignMs)).toBe(minutes * 60000);
  });

  it('skips the shortest minutes on its slider', () => {
    // 0.5 rounds to position 1, which is 5 minutes; 99 is held at position 16, which is 20
    // minutes; text counts as 0.
    expect([0, 0.4, 0.5, 1, 16, 99, 'abc'].map(versusTimeFromSlider)).toEqual([0, 0, 5, 5, 20, 20, 0]);
    expect([0, 5, 20].map(versusTimeToSlider)).toEqual([0, 1, 16]);
  });
});

// The first three rows show the missions mode alone moving the result from 86 to 62 or 40.
it.each([
  [{}, 86],
  [{ missionsMode: 'duel' }, 62],
  [{ missionsMode: 'campaign' }, 40],
  [{ xpPerUpgrade: 500 }, 100],
  [{ xpPerUpgrade: 1500, cardsMode: 'mixed', sequenceMode: 'independent', missionsMode: 'campaign' }, 0],
])('a match by %j is as fierce as %i', (rules, level) => expect(competitiveLevelForRules(rules)).toBe(level));

it('a game has the rules of its match, a game alone has none of them, and nothing outlives the instance', () => {
  const session = createVersusRuleSession(20000);
  // Taken before anything is configured. structuredClone throws on functions, hence the two nulls,
  // which the last comparison replaces with the real methods.
  const fresh = structuredClone({ ...session, configure: null, release: null });
  const versusRules = { missionsMode: 'deathmatch', deathmatchHealth: 5000, duelObjective: 'points' };
  session.duelScoreStart = 700;
  session.configure({ versus: true, versusRules });
  expect(session).toMatchObject({
    missionsMode: 'deathmatch',
    deathmatchMaxHealth: 5000,
    duelObjective: 'points',
    duelScoreStart: 700,
  });
  // Without the versus flag the same rules are ignored.
  session.configure({ versusRules });
  expect(session).toMatchObject({
    missionsMode: 'campaign',
    deathmatchMaxHealth: 20000,
    duelObjective: 'mixed',
  });
  session.release();
  expect(session).toMatchObject({ ...fresh, configure: session.configure, release: session.release });
  expect(session.missionsMode).toBe('duel');
});
