/*
 * Checks the pure rules that place the players of a campaign race on the map: the level, who
 * counts as dead, and the formation with its name offsets and drawing order. It also checks that
 * piece colours follow from the match's id and roster.
 */
import { expect, it } from 'vitest';
import { playerPieceAsset } from '../../../rules/versus/player-pieces';
import {
  isDeadRacePlayer,
  pawnDepths,
  pawnNameOffsets,
  pawnPositions,
  raceMapGlobalLevel,
} from './race-pawn-rule';

/**
 * The empty third world still counts as one level, so the map has 3 + 2 + 1 = 6.
 */
const worlds = [
  { id: 1, levelCount: 3 },
  { id: 2, levelCount: 2 },
  { id: 3, levelCount: 0 },
];

// World 2 begins at level 4, after the three of world 1. Nine completed levels stop at 6, the
// map's end, or at 5 when the race covers that world alone.
it.each([
  [{ id: 2 }, 0, 4],
  [{ id: '2' }, 1, 5],
  [{ id: 2 }, 9, 6],
  [{ id: 2, raceMode: 'world' }, 9, 5],
  [{ id: 3 }, undefined, 6],
  [{ id: 7 }, 1, null],
  [{ id: 2, mode: 'deathmatch' }, 1, null],
])('in a race from %j, who has completed %s levels stands on %s', (world, completedLevels, level) => {
  const match = { mode: 'campaign_race', ...world };
  expect(raceMapGlobalLevel(match, { id: 'a', completedLevels }, worlds)).toBe(level);
});

it('takes only those for dead who lost', () => {
  const eliminated = (reason?: string) => isDeadRacePlayer({ id: 'a', status: 'eliminated', reason });
  expect([eliminated(), eliminated('skull'), eliminated('disconnect')]).toEqual([true, true, false]);
  expect(isDeadRacePlayer({ id: 'a', status: 'alive', reason: 'death' })).toBe(false);
});

it('finds a place for everyone, and keeps the names off the skulls', () => {
  expect(pawnPositions(3)[1]).toEqual([29, -9, 66]);
  // The size falls by 4 for each pawn above four: 60 - 4 = 56 for five and 44 for eight. Nine
  // would give 40, but 42 is the least.
  expect([5, 8, 9, 12].map((count) => pawnPositions(count)[0]![2])).toEqual([56, 44, 42, 42]);
  const [first] = pawnPositions(5);
  expect([first![0], first![1]]).toEqual([expect.closeTo(50), expect.closeTo(-18)]);
  expect(pawnNameOffsets(pawnPositions(3), false)).toEqual([0, 0, 0]);
  // The rises are 18, -9 and -9. The names start 34 above the highest and go up by 28 each: 18 +
  // 34 + 28 + 9 = 89 for the second.
  expect(pawnNameOffsets(pawnPositions(3), true)).toEqual([34, 89, 117]);
});

it.each([
  ['abc', ['blue', 'red', 'obsidian', 'pink', 'green']],
  ['', ['blue', 'red', 'green', 'crystal', 'orange']],
])('gives everyone in match “%s” the same colours on every machine', (id, colors) => {
  const participants = [{ id: 'b' }, {}, { id: 'c', piece: 'rook' }, { id: 'd' }, { id: 'e', piece: 'x' }];
  const roster = { id, host: { id: 'a' }, participants };
  const shown = ['a', 'b', 'c', 'd', 'e'].map((player) => playerPieceAsset(roster, player));
  expect(shown).toEqual(
    colors.map((color, index) => `assets/player_${index === 2 ? 'rook' : 'pawn'}_${color}.png`),
  );
  expect(playerPieceAsset(roster, 'nobody')).toBe('assets/player_pawn_purple.png');
});

it.each([4, 6, 8])('lets nobody among %i pawns be covered by one who stands further back', (count) => {
  const places = pawnPositions(count);
  const depths = pawnDepths(places);
  // Lists the rises in drawing order. They must fall from first to last, as a smaller rise means
  // standing nearer.
  const drawn = places.map((_, index) => places[depths.indexOf(index)]![1]);
  expect(drawn).toEqual(places.map(([, rise]) => rise).sort((a, b) => b - a));
});
