/*
 * Checks that a requested level picks a preset, and that the preset's own score comes back as the
 * level. It also covers the change from duel to death match and which draft values survive a
 * preset.
 */
import { expect, it } from 'vitest';
import {
  competitiveLevelForLobbyRules,
  normalizeLobbyRules,
  rulesForCompetitiveLevel,
} from './competitive-presets';

it.each([
  [
    false,
    [Number.NaN, 4, 5, 15, 25, 35, 45, 55, 65, 75, 94, 95, 250],
    [0, 0, 10, 20, 25, 35, 45, 55, 60, 80, 90, 100, 100],
  ],
  [true, [6, 7, 19, 32, 44, 57, 69, 82, 94], [0, 13, 25, 31, 44, 56, 69, 75, 100]],
])('shows the level of the preset that a request selects (fixed content: %s)', (fixed, requested, shown) => {
  // Of eleven presets, level 5 picks index round(5 * 10 / 100) = 1, which scores 10. Fixed content
  // leaves nine: level 7 picks round(0.56) = 1, and 10 * 1.25 shows as 13.
  const levels = requested.map((level) =>
    competitiveLevelForLobbyRules(rulesForCompetitiveLevel({}, level, fixed), fixed),
  );
  expect(levels).toEqual(shown);
});

it('counts a duel as a death match, and rounds only the sum', () => {
  const duel = {
    missionsMode: 'duel',
    xpPerUpgrade: 500,
    deathmatchTimeMinutes: 7,
    deathmatchHealth: 12500,
    timeMinutes: 12,
  };
  expect(normalizeLobbyRules(duel)).toMatchObject({ missionsMode: 'deathmatch', timeMinutes: 0 });
  // 50 for the XP, 20 and 10 for the default cards and sequence, then 10 + 2 + 2.5 for the death
  // match: 94.5 rounds to 95.
  expect(competitiveLevelForLobbyRules(duel)).toBe(95);
});

it('keeps what a preset does not set, but races a single world to its end', () => {
  const draft = { campaignRaceMode: 'world', deathmatchHealth: 9000 } as const;
  expect(rulesForCompetitiveLevel(draft, 0, { type: 'campaign' })).toMatchObject(draft);
  expect(rulesForCompetitiveLevel(draft, 0, { type: 'world' }).campaignRaceMode).toBe('full');
});
