/*
 * Checks the small functions that decide what the machine writes and shows: labels by language,
 * line breaks, the fill of the timer and the instruction. They are called directly with plain
 * values, without a running round.
 */
import { expect, it } from 'vitest';
import { jackpotEffectLabel, jackpotText, jackpotTimeEffectLabel } from './jackpot-copy';
import { instructionCandidates, resultCandidates } from './jackpot-fitted-text';
import { instructionKey } from './jackpot-hud-controller';
import { segmentFills } from './jackpot-timer-view';
import type { JackpotRound } from './jackpot-types';

it('falls back to English, and to the key', () => {
  expect(jackpotText('es', 'noPrize')).toBe('SIN PREMIO');
  expect(jackpotText('fr', 'noPrize')).toBe('NO PRIZE');
  // An unknown key comes back as it is, even when it names something every object inherits.
  expect(jackpotText('en', 'toString')).toBe('toString');
  expect(jackpotEffectLabel('en', 'speed', 20)).toBe('-20% SPEED');
  expect(jackpotEffectLabel('es', 'luck', 30)).toBe('+30% PRECISIÓN');
  // Two stacks of five seconds each; a count that is not a number reads as zero.
  expect(jackpotTimeEffectLabel('en', 2)).toBe('+10s TIME');
  expect(jackpotTimeEffectLabel('zh-CN', Number.NaN)).toBe('时间 +0秒');
});

it('breaks texts between words, and Chinese anywhere', () => {
  expect(instructionCandidates('CLICK TO STOP')).toEqual([
    ['CLICK', 'TO STOP'],
    ['CLICK TO', 'STOP'],
  ]);
  expect(instructionCandidates('停下转')).toEqual([
    ['停', '下转'],
    ['停下', '转'],
  ]);
  // A result with an amount stays on one line; without one it may also be split.
  expect(resultCandidates('CHEST WON!', '+2,500')).toEqual([['CHEST WON!']]);
  expect(resultCandidates('NO PRIZE', '')).toEqual([['NO PRIZE'], ['NO', 'PRIZE']]);
});

it('the last segment of the time runs out first', () => {
  // Of 9000 ms, the first segment holds 5000, the second 4000 of 5000 and the third nothing.
  expect(segmentFills(9000, 3, 5000)).toEqual([1, 0.8, 0]);
});

it.each<[string, Partial<JackpotRound>, string | null]>([
  ['preview', { introPreview: true }, 'spinning'],
  ['paused preview', { introPreview: true, paused: true }, null],
  ['spin', { inputReady: true }, 'instructionMouse'],
  ['spin of its own', { inputReady: true, autoPerfect: true }, null],
  ['result', { inputReady: true, resolved: true }, null],
])('instruction: %s', (_, round, key) => {
  // Fields left out of a case are undefined and count as false.
  expect(instructionKey({ active: true, ...round } as JackpotRound, 'mouse')).toBe(key);
});
