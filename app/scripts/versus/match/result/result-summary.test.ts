import { expect, it } from 'vitest';
import { snapshot } from '../session/match.fixture';
import { summarizeResult } from './result-summary';
import { resultTexts } from './result-texts';

it.each([
  ['campaign', 'FULL CAMPAIGN'],
  ['world', 'WORLD RACE'],
] as const)('a race through a whole community %s is called %s', (type, label) => {
  const content = { type, id: 'c', name: '', imageKey: '', worldCount: 1, levelCount: 1, worlds: [] };
  const active = snapshot({ content, result: { winnerId: 'ana' } });
  active.rules = { ...active.rules!, missionsMode: 'campaign', campaignRaceMode: 'full' };
  const summary = summarizeResult({ active, localLoss: null, localCause: '' }, 'ana', resultTexts('en'));
  expect(summary?.modeLabel).toBe(label);
});
