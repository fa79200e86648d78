/*
 * Feeds small match snapshots to `summarizeResult` as the player ana, with English texts, and
 * checks the wording that comes out. The cases are those where two sources compete: content
 * against rules, place against cause of death, and local loss against a missing result.
 */
import { expect, it } from 'vitest';
import { snapshot, standing } from '../session/match.fixture';
import { summarizeResult } from './result-summary';
import { resultTexts } from './result-texts';

it.each([
  ['campaign', 'FULL CAMPAIGN'],
  ['world', 'WORLD RACE'],
] as const)('a race through a whole community %s is called %s', (type, label) => {
  const content = { type, id: 'c', name: '', imageKey: '', worldCount: 1, levelCount: 1, worlds: [] };
  const active = snapshot({ content, result: { winnerId: 'ana' } });
  // The rules say "full" in both cases, so the second passes only if the content type is looked at
  // first.
  active.rules = { ...active.rules!, missionsMode: 'campaign', campaignRaceMode: 'full' };
  const summary = summarizeResult({ active, localLoss: null, localCause: '' }, 'ana', resultTexts('en'));
  expect(summary?.modeLabel).toBe(label);
});

// Ana is out by skull in both cases; only her place decides whether she reads of a tie or of her
// own end.
it.each([
  ['shares the first place', 1, 'The top players share a place.'],
  ['stands behind it', 3, 'Death by skull'],
])('without a winner, a player who %s reads why', (_, place, subtitle) => {
  const roster = ['ana', 'ben', 'cy'];
  const result = { standings: standing(place, 1200, 0) };
  const active = snapshot({ roster, out: { ana: 'skull', ben: 'score', cy: 'score' }, result });
  const summary = summarizeResult({ active, localLoss: null, localCause: '' }, 'ana', resultTexts('en'));
  expect([summary?.title, summary?.subtitle]).toEqual(['No winner this time', subtitle]);
});

it('promises no mark to a racer whose connection is lost', () => {
  const active = snapshot({ world: { mode: 'campaign_race' } });
  const summary = summarizeResult({ active, localLoss: 'forfeit', localCause: '' }, 'ana', resultTexts('en'));
  expect([summary?.title, summary?.subtitle, summary?.confirming]).toEqual([
    'Connection lost',
    'Confirming the result…',
    false,
  ]);
});
