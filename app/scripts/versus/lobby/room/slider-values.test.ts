/*
 * Pins down how slider positions become rule values, starting from the default rules. The cases
 * cover a thumb held back by its partner, single settings with their limits, time positions, and
 * the choice between two thumbs at one value.
 */
import { expect, it } from 'vitest';
import { DEFAULT_VERSUS_RULES, DUEL_RANGES } from '../../../rules/versus/versus-rules';
import { boundChange, nearerBound, settingChange, timeChange } from './slider-values';

it('stops a thumb at the other one', () => {
  expect(boundChange(DEFAULT_VERSUS_RULES, 'deathmatchMaxSpeed', 0)).toEqual({ deathmatchMaxSpeed: 30 });
  expect(boundChange(DEFAULT_VERSUS_RULES, 'duelPointsMin', 3900)).toEqual({ duelPointsMin: 1500 });
});

it('snaps and clamps single settings, and knows no others', () => {
  expect(settingChange('deathmatchHealth', 12345)).toEqual({ deathmatchHealth: 12500 });
  expect(settingChange('deathmatchBlockTypes', 30)).toEqual({ deathmatchBlockTypes: 21 });
  expect(settingChange('deathmatchMaxSpeed', 10)).toBeNull();
  expect([0, 1, 16.4, Number.NaN].map((place) => timeChange(place).timeMinutes)).toEqual([0, 5, 20, 0]);
});

it('parts two thumbs that sit together by the side of the press', () => {
  // Both default points thumbs stand at 1500, so a press at 1500 goes to the lower one and 1501 to
  // the upper.
  const taken = [1500, 1501].map((value) => nearerBound(DEFAULT_VERSUS_RULES, DUEL_RANGES.points, value));
  expect(taken).toEqual(['duelPointsMin', 'duelPointsMax']);
});
