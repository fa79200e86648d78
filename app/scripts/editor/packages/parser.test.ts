/*
 * Checks the package parser through its public operations, without a page or an editor session.
 * Small builders change one part of a valid package, so a refusal can be traced to the part that
 * was changed. A table covers the refusals with their exact messages; the tests after it compare
 * whole results, to show what is normalised, filled in or dropped on the way.
 */
import { expect, it } from 'vitest';
import { packageLevel, roundSpecialSpawnPercent, specials, worldPackage } from './package.fixture';
import { createEditorPackageParser } from './parser';

/**
 * Campaign mode is the default because secrets are read in no other mode, and their refusals need
 * it.
 */
const parser = (campaign = true) =>
  createEditorPackageParser({ getCampaignMode: () => campaign, roundSpecialSpawnPercent });
/**
 * The board is filed under "L", the fixture's own id. A level given another id here would be read
 * without its board.
 */
const level = (fields: object, board?: unknown) =>
  worldPackage({ levels: [packageLevel(fields)], cells: { L: board } });
const board = (cells: unknown) => level({}, cells);
/**
 * The count is valid from the start, so a mission gets as far as the rules for its kind, team or
 * assignee.
 */
const solo = (mission: object) => level({ missions: [{ count: 1, ...mission }] });
/**
 * The solo missions stay the fixture's valid ones, so only the cooperative list can be refused.
 */
const coop = (mission: object) => level({ coopMissions: [{ count: 1, ...mission }] });
const secret = (pattern: object, rewards: object = {}) => level({ secret: { pattern, rewards } });
const mystery = { type: 'mistery', mysteryTarget: 'bomb' };

// Cell keys are row, then column: "13,7" fits the level's 8 columns but not the variant's 4. Ids
// are compared as text, so 7 and "7" collide. A null fallMs counts as 0 and is therefore below the
// minimum, not an invalid number. The key "09,1" has to be read as row 9, or it wouldn't touch
// "8,1".
it.each<[string, unknown]>([
  ['Invalid root object', []],
  ['Expected schema "quorravel-world-package-v1"', {}],
  ['The package must contain between 1 and 50 levels', worldPackage({ levels: Array(51).fill(null) })],
  ['Level 1: missing or duplicated id', level({ id: 0 })],
  ['Level 1: missing or duplicated id', level({ id: '__proto__' })],
  ['Level 2: missing or duplicated id', worldPackage({ levels: [packageLevel({ id: 7 }), { id: '7' }] })],
  [' T  cols: invalid number', level({ title: ' T ', cols: 'wide' })],
  ['L cols: must be an integer', level({ cols: 2.5 })],
  ['L fallMs: below minimum 63', level({ fallMs: null })],
  ['L timeMs: above maximum 600000', level({ timeMs: 600001 })],
  ['L: timeMs must be 0 or a multiple of 15000', level({ timeMs: 7500 })],
  ['L: between 1 and 5 cooperative missions are required', level({ coopMissions: [] })],
  ['L: air missions are cooperative-only', solo({ kind: 'block', blockIdx: 'hook', linkSize: 'air' })],
  ['L: team combos are cooperative-only', solo({ kind: 'combo', comboSize: 2, team: true })],
  ['L: team missions are cooperative-only', solo({ kind: 'any', team: true })],
  ['L: block mission uses non-matchable block "3"', solo({ kind: 'block', blockIdx: 3 })],
  ['L: invalid mission kind "constructor"', solo({ kind: 'constructor' })],
  ['L: air missions are already cooperative', coop({ kind: 'air', team: true })],
  [
    'L: player assignment is not available for this mission',
    coop({ kind: 'any', team: true, assignee: 'host' }),
  ],
  ['L: allowedSpecials.skull must be boolean', level({ allowedSpecials: [] })],
  ['L specialSpawnPercents.skull: invalid number', level({ specialSpawnPercents: {} })],
  ['L: bomb probability must use at most one decimal', level(specials({ bomb: 12.34 }))],
  ['L: inactive special "skull" must have 0%', level({ specialSpawnPercents: { skull: 1 } })],
  ['L: special probabilities exceed 100%', level(specials({ bomb: 60, ice: 40.1 }, 100))],
  ['L: specialSpawnChance does not match the probability sum', level(specials({ bomb: 5 }, 5.2))],
  ['L: invalid secret pattern or rewards', level({ secret: 'x' })],
  ['L: invalid secret reward column "8"', secret({}, { 8: 'potion' })],
  ['L: invalid secret position "0,1"', secret({ '0,1': 'circle' })],
  ['L: secret pattern only accepts droppable blocks', secret({ '2,1': 'potion' })],
  ['L: invalid cell "__proto__"', board(JSON.parse('{"__proto__": "circle"}'))],
  ['L: cell "3,0" is outside the editable board', board({ '3,0': 'circle' })],
  ['L 4,0: unknown block "0"', board({ '4,0': 0 })],
  ['L 4,0: invalid hidden reward', board({ '4,0': { type: 'brick', hiddenReward: null } })],
  ['L 4,0: invalid mystery target', board({ '4,0': { ...mystery, type: 'ice' } })],
  [
    'L 4,0: invalid Cataclysm Clock interval',
    board({ '4,0': { type: 'board_flip', boardFlipIntervalMs: '60000' } }),
  ],
  ['L 4,0 blackHoleSize: above maximum 14', board({ '4,0': { type: 'black_hole', blackHoleSize: 15 } })],
  [
    'L: only one potion is allowed',
    board({ '4,0': 'potion', '9,0': { type: 'ice', hiddenReward: 'potion' } }),
  ],
  ['L: only one board flip is allowed', board({ '4,0': 'board_flip', '9,0': 'board_flip' })],
  [
    'L: a black hole overlaps another block',
    board({ '13,0': { type: 'black_hole', blackHoleSize: 2 }, '12,1': 'ice' }),
  ],
  ['L: "8,1" starts touching an equal matchable block', board({ '09,1': 'circle', '8,1': 'circle' })],
  [
    'L: Mystery at "9,1" would reveal beside an equal matchable block',
    board({ '9,1': mystery, '9,0': mystery }),
  ],
  ['L: coopConfig must be an object', level({ coopConfig: [] })],
  ['L: COOP timeMs must be 0 or a multiple of 15000', level({ coopConfig: { timeMs: 1 } })],
  [
    'L COOP: cell "13,7" is outside the editable board',
    level({ coopConfig: { cols: 4 } }, { '13,7': 'ice' }),
  ],
])('refuses with: %s', (message, payload) => {
  // Given an error object, toThrow compares the whole message; a plain text would also match a
  // part of it.
  expect(() => parser().prepare(payload)).toThrow(new Error(message));
});

it('keeps what the editor knows of a level, in its stored form', () => {
  // The blank title falls back to the level's number, " 6 " is read as 6, and the stray field
  // disappears. The variant's null hint overrides the level's "up", so the variant ends up with no
  // hint.
  const fields = { title: '  ', hint: ' up ', cols: ' 6 ', stray: 1, coopConfig: { hint: null, fallMs: 63 } };
  // These add up to 100 while the package states 100.1. That is accepted and stored as 100,
  // whereas 5.2 for a sum of 5 is refused in the table above.
  const percents = { bomb: 33.3, ice: 33.3, sand: 33.4 };
  const payload = level(
    { ...fields, ...specials(percents, 100.1), missions: [{ kind: 'any', count: true, assignee: 'me' }] },
    {
      '13,0': { type: 'brick', hiddenReward: 'hourglass', brickColor: 'red', gravity: true },
      '13,1': { type: 'brick', brickColor: 'plaid' },
      '13,2': 'circle',
      '12,3': { type: 'circle' },
      '13,5': { type: 'board_flip' },
    },
  );
  // A cell with nothing left to say beyond its type is stored as the bare type. The unknown colour
  // and the gravity field are dropped, and a board flip without an interval gets "random".
  const cells = {
    '13,0': { type: 'brick', hiddenReward: 'hourglass', brickColor: 'red' },
    '13,1': 'brick',
    '13,2': 'circle',
    '12,3': 'circle',
    '13,5': { type: 'board_flip', boardFlipIntervalMs: 'random' },
  };
  const shared = { cols: 6, timeMs: 0, maxTypes: 5, ...specials(percents, 100) };
  // The count true is read as 1 and the unknown assignee "me" is dropped without an error. The
  // same list is expected for cooperative play, as the package names none for it.
  const missions = [{ kind: 'any', count: 1 }];
  const coopConfig = { ...shared, fallMs: 63, cells };
  // The strict comparison also fails on keys that hold undefined, so optional fields have to be
  // left out altogether.
  expect(parser().prepare(payload)).toStrictEqual([
    {
      level: {
        id: 'L',
        title: 'Level 1',
        hint: 'up',
        fallMs: 300,
        ...shared,
        missions,
        coopMissions: missions,
        coopConfig,
      },
      cells,
    },
  ]);
});

it.each([
  [30, '🎨'],
  [31, ''],
])('cuts a title at its limit, but no emoji in two: %i letters', (count, kept) => {
  // The emoji takes two UTF-16 units and the limit is 32. After 30 letters the first one just
  // fits; after 31 only its first half would, and that half is removed.
  const letters = 'a'.repeat(count);
  expect(parser().prepare(level({ title: `${letters}🎨🎨` }))[0]?.level.title).toBe(letters + kept);
});

it('reads secrets for the official campaign alone', () => {
  const layout = { pattern: { '2,0': 'bomb', '3,0': 'ice' }, rewards: { 7: 'potion' } };
  expect(parser().prepare(level({ secret: layout }))[0]?.level.secret).toEqual(layout);
  // The same malformed secret is refused in the campaign. Here it must be passed over unread, so
  // the level is still accepted.
  expect(parser(false).prepare(level({ secret: 'x' }))[0]?.level).not.toHaveProperty('secret');
});

it('patches only what the package names', () => {
  const patch = (create: unknown) => parser().worldPatch({ create });
  // Text is trimmed and its case made uniform. A null description is still named by the package,
  // so it clears the text, while isPublic is left out of the patch.
  expect(patch({ accent: ' #a050ff', musicTheme: 'ICE ', description: null, isPublic: true })).toStrictEqual({
    description: '',
    accent: '#A050FF',
    musicTheme: 'ice',
  });
  // A name that is present but null is refused, whereas a name that is absent, as in the patch
  // above, is simply not changed.
  expect(() => patch({ name: null, accent: '' })).toThrow('create.name cannot be empty');
  expect(() => patch({ accent: '#a050f' })).toThrow('create.accent must use #RRGGBB');
  expect(() => patch({ musicTheme: 'deathmatch' })).toThrow('create.musicTheme is invalid');
});
