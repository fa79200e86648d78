/*
 * Checks what the captures send: sprite names, the frame of a piece in its fall and after its
 * landing, the intel payload, and how a rank session takes a rival's messages. The board and intel
 * snapshots are created once, with fixed answers from their dependencies, and are shared by the
 * tests. Object ids therefore run on from test to test: the expected id 1 holds because no earlier
 * test captures a frame.
 */
import { Group } from 'three';
import { expect, it } from 'vitest';
import type { BoardCell } from '../../../game/board/types';
import { BLACK_HOLE_BLOCK_TYPE, POTION_TYPE } from '../../../rules/block-table';
import { createVersusLiveRankSession } from '../live-rank-session';
import { matchOf, SCOPE } from '../stream.fixture';
import { createVersusBoardSnapshot } from './board-snapshot';
import { createVersusIntelSnapshot } from './intel-snapshot';

const board = createVersusBoardSnapshot({
  // Type 0 alone can be oriented, which is why the rotated cells below use it.
  isGearOrientableCell: (cell) => cell.type === 0,
  gearIndicatorFrontMesh: () => null,
  captureEffects: () => ({ forEachActive() {} }),
  // The four speeds differ, so a frame that used the wrong one would show it.
  currentFallCellsPerSecond: () => 2,
  normalFallCellsPerSecond: () => 1,
  fastDropCellsPerSecond: () => 28,
  forceDropCellsPerSecond: () => 140,
});
const intel = createVersusIntelSnapshot({
  // `luck` has no attack kind and `wall` has one, so the pair shows which ids may appear as
  // attacks.
  getCardDefs: () => [
    { id: 'luck', asset: 'a' },
    { id: 'wall', asset: 'b', attackKind: 'wallup' },
  ],
  isBoardClearTarget: () => true,
});

// The first brick has no resistance and still counts as whole. The crate is tried with and without
// a Sentinel, and the turn of 360 must look like no turn. The last cell has a kind that settles no
// type, and its new object notes none either.
it.each<[Omit<BoardCell, 'obj'>, number, string]>([
  [{ kind: 'brick', brickColor: 'red' }, 0, 'brick:red'],
  [{ kind: 'brick', brickColor: 'red', resistance: 1 }, 0, 'brick_damaged:red'],
  [{ kind: 'woodencrate', hiddenRewardType: POTION_TYPE }, 1, 'reward:woodencrate:potion'],
  [{ kind: 'woodencrate', hiddenRewardType: POTION_TYPE }, 0, 'woodencrate'],
  [{ type: 0, _rotation: 90, _versusInvasionOwnerId: 'ann' }, 0, 'invader:oriented:circle'],
  [{ type: 0, _rotation: 360 }, 0, 'circle'],
  [{ kind: 'black_hole' }, 0, 'unknown'],
])('pictures %o with %i Sentinels as %s', (cell, sentinels, sprite) => {
  expect(board.cellSpriteId({ ...cell, obj: new Group() }, sentinels)).toBe(sprite);
});

it('pictures a black hole once, by its core', () => {
  const obj = new Group();
  // The type has to come from the object, since the kind `black_hole` isn't enough to name a
  // sprite.
  obj.userData.typeIdx = BLACK_HOLE_BLOCK_TYPE;
  const hole = { kind: 'black_hole', obj } as const;
  expect(board.cellSpriteId(hole)).toBe('black_hole');
  expect(board.cellSpriteId({ ...hole, _blackHoleSegment: true })).toBe('unknown');
});

it('follows a piece through its fall and its landing', () => {
  const obj = new Group();
  obj.position.set(0.5, -6.5, 0);
  const current = {
    row: 0,
    col: 0,
    type: 0,
    obj,
    vy: 0,
    lockTimer: 0,
    fastDrop: false,
    forceDrop: false,
    spawnAge: 0,
    iceControlLocked: false,
    lucky: false,
  };
  // The values are chosen for their edge cases: the xp is above its maximum, the time left is just
  // over 59 seconds, and without a `globalLevel` the level 3 is sent.
  const state = {
    versus: true,
    running: true,
    paused: false,
    grid: [],
    current,
    earthquakeActive: false,
    bombEarthquakeActive: false,
    boardIceAsyncResolution: null,
    cols: 8,
    rows: 14,
    config: { timeMs: 180_000 },
    boardRotation: Math.PI,
    level: 3,
    score: 9,
    xpValue: 700,
    xpMax: 500,
    timeLeftMs: 59_001,
    centinelCount: 0,
    hallucinating: false,
    activity: 0,
  };
  // The position 0.5, -6.5 becomes 32, -416 and the scale 1 becomes 64. The fall of 2 cells per
  // second becomes -128, and the rotation of π becomes 3217.
  expect(board.capture(5, state)).toEqual({
    time: 5,
    meta: [8, 14, 3, 9, 0, 500, 500, 60_000, 180_000, 0, 3217],
    entities: [[1, 'circle', 32, -416, 0, 64, 64, 255, 0, -128]],
  });
  // The object is now in the grid and is still the current piece. It must appear once, keep its id
  // from the first capture, and have the grid's velocity of 0.
  expect(board.capture(6, { ...state, grid: [[{ type: 0, obj }]] })?.entities).toEqual([
    [1, 'circle', 32, -416, 0, 64, 64, 255, 0, 0],
  ]);
});

it('lists a waiting card without its effect, and only attacks as attacks', () => {
  // `luck` is given both as a waiting card and as an attack, and must give no effect in either
  // role.
  const payload = intel.capture({
    versus: true,
    activeCards: [{ id: 'luck', levelsRemaining: 2, pendingActivation: true }],
    attackEffects: [
      { id: 'wall', remaining: 0, seconds: 12.01 },
      { id: 'luck', remaining: 1 },
    ],
    iceBootActive: false,
    hookShieldActive: false,
    itemSlots: ['potion', null],
    queuedItemSlots: [{ type: 'card', cardId: 'wall', payload: {} }],
    missions: [],
    deathmatch: false,
    health: 0,
    maxHealth: 0,
  });
  // Strict equality also refuses keys that hold undefined, so the boot, the shield and the health
  // must be absent.
  expect(payload).toStrictEqual({
    v: 1,
    cards: [{ id: 'luck', remaining: 2, pending: true }],
    effects: [{ id: 'wall', remaining: 0, seconds: 12.25, status: true }],
    items: ['potion', 'card:wall'],
    missions: [],
  });
});

it("never moves a rival back a level, and filters the rival's effects", () => {
  const session = createVersusLiveRankSession({
    missionProgress: () => ({ total: 0 }),
    rankMissionProgress: () => 0,
    normalizeEffects: intel.normalizeEffects,
    onRankChanged() {},
  });
  const context = { challenge: matchOf(['me', 'ann']), versus: true, now: 1, ownId: 'me' };
  // The order matters, because the session remembers the level 4 of the first message when the
  // level 3 arrives. The message under the player's own id and the one with round 2 are refused as
  // well.
  const told = [
    { level: 4, health: 9 },
    { level: 3 },
    { from: 'me' },
    { round: 2 },
    { level: 5, score: 120.9, effects: [null, { id: '<b>' }, { id: 'luck' }] },
  ];
  expect(told.map((fields) => session.receive({ ...SCOPE, from: 'ann', ...fields }, context))).toEqual([
    true,
    false,
    false,
    false,
    true,
  ]);
  // The score 120.9 is cut to 120. Of the three effects, null and the malformed id are dropped,
  // and `luck`, told without a time, gets 0 remaining.
  expect(session.ranks.get('ann')).toMatchObject({
    level: 5,
    score: 120,
    effects: [{ id: 'luck', remaining: 0 }],
  });
  // The last message names no health, so the 9 from the first must not linger.
  expect(session.ranks.get('ann')?.health).toBeUndefined();
});
