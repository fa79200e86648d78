/*
 * Checks that an interrupted solo game can be written, read and taken up again without loss. Most
 * of the tests build one bench from a drawn board, change its state, capture or save it, and
 * restore the record into a second bench that starts out different, so that a match can only come
 * from the record. The rest go at the copying of plain data, the validation and the store
 * directly. Benches that are meant to share a store get the same storage double.
 */
import { describe, expect, test, vi } from 'vitest';
import { PORTAL_TYPE } from '../../../rules/block-table';
import { advanceSteampunkGearsOnLanding } from '../../blocks/gear/landing-count';
import { drawBoard } from '../../board/board-drawing.fixture';
import { cloneSoloData } from './data';
import { createSoloSaveBench, createStoreDouble } from './solo-save.fixture';
import { createSoloSaveStore } from './store';
import type { SoloSave } from './types';
import { validSoloSave } from './validation';

/**
 * The key under which the store keeps campaign games. It is spelled out here because the store
 * tests put text under it, and look it up, without going through the store.
 */
const KEY = 'qv_solo_save_v1_campaign';

/** A valid record, with the value at the path replaced. */
function saveWith(path = '', value?: unknown): SoloSave {
  // An empty path leaves the record as it is: splitting '' gives one empty name, so the check of
  // `last` skips the assignment.
  const { runtime } = createSoloSaveBench('. . .\na b c');
  // The round trip through JSON gives the record the form it has when read from the store, and a
  // copy of its own, so that a replaced value can't reach back into the bench.
  const save = JSON.parse(JSON.stringify(runtime.checkpoint.capture('campaign')));
  const names = path.split('.');
  const last = names.pop() as string;
  // Walks to the owner of the last name: for 'board.grid.13.0.type' that is the cell in row 13,
  // column 0. The owner has to exist in the captured record, or the assignment throws.
  const owner = names.reduce((record, name) => record[name], save);
  if (last) owner[last] = value;
  return save;
}

describe('a saved game', () => {
  test('comes back as it was: blocks, obstacles, a grown black hole, the piece', () => {
    const before = createSoloSaveBench('. . . . . .\n# % = & . .\nS b> c ~ . .');
    // The hole comes from a bench of its own and is put into an empty cell of the first board, so
    // its object has to be moved to that cell by hand below.
    const hole = createSoloSaveBench('@').board.grid[13][0]!;
    hole._blackHoleInitialSize = 2;
    before.board.grid[12][4] = hole;
    const { x, y } = before.records.cellPos(12, 4);
    hole.obj.position.set(x, y, 0);
    before.records.blackHoles.syncCores();
    // An odd time that no fresh hole would have: a restore that started the hole anew would fail
    // the comparison of states.
    before.records.blackHoles.states()[0][1].elapsedMs = 4321;
    Object.assign(before.board.current!, { row: 3, col: 2, vy: 3.2 });
    before.board.current!.obj.position.y = 3.2;

    expect(before.runtime.session.save()).toBe(true);
    const drawing = drawBoard(before.board.grid);

    // This bench starts one column wide with another block, so the six columns and the drawing
    // must come from the record.
    const after = createSoloSaveBench('u', before.storage);
    after.runtime.checkpoint.restore(after.runtime.store.read('campaign')!);
    expect(after.dimensions.cols).toBe(6);
    expect(drawBoard(after.board.grid)).toBe(drawing);
    expect(after.board.current).toMatchObject({ type: 2, row: 3, col: 2, vy: 3.2 });
    expect(after.board.current!.obj.position.y).toBe(3.2);
    const [[restored, state]] = after.records.blackHoles.states();
    expect(state).toEqual(before.records.blackHoles.states()[0][1]);
    const segments = after.board.grid.flat().filter((cell) => cell?._blackHoleSegment);
    // A size of 2 covers 2 × 2 = 4 cells, the core and three segments. All three have to name the
    // core that runs on the restored board.
    expect(segments.map((cell) => cell?._blackHoleOwner)).toEqual([restored, restored, restored]);
    // A cell whose object hangs in no scene, or still in that of the first bench, would be in the
    // grid but not be seen here.
    expect(after.board.grid.flat().every((cell) => !cell || cell.obj.parent === after.scene)).toBe(true);
  });

  test('keeps clocks and queues, and parasites whose block is still there', () => {
    const { board, records, runtime, storage } = createSoloSaveBench('a b c');
    records.bombEarthquake.queue({ resonanceSteps: 3 });
    // The host is a link to a cell and can't be stored as such. The record holds its row and
    // column, and restoring looks up the cell that stands there on the new board.
    const parasite = { phase: 'draining', drainPoints: 12, host: board.grid[13][1], sprite: {} };
    records.parasites.entries.push(parasite);
    runtime.session.save();

    const after = createSoloSaveBench('a', storage);
    // The second bench is given other values than the expected ones first, so that its own
    // defaults can't pass for restored state.
    Object.assign(after.records.attacks, { reverseControlsActive: false });
    after.records.attackQueues.wallQueue.length = 0;
    after.runtime.checkpoint.restore(runtime.store.read('campaign')!);
    expect(after.records.bombEarthquake.snapshot()).toEqual({ remainingMs: 800, resonanceSteps: 3 });
    expect(after.records.attacks.reverseControlsActive).toBe(true);
    expect(after.records.attackQueues.wallQueue).toEqual([{ id: 'w' }]);
    expect(after.records.ranking.elapsedSeconds).toBe(61.5);
    expect(after.records.parasites.entries).toMatchObject([
      { phase: 'draining', drainPoints: 12, host: after.board.grid[13][1] },
    ]);
  });

  test('a parasite that falls has landed when the game comes back, and one that leaves has gone', () => {
    const { board, records, runtime } = createSoloSaveBench('a b c');
    records.parasites.entries.push(
      { phase: 'falling', host: board.grid[13][1] },
      { phase: 'releasing', host: board.grid[13][2] },
    );
    const after = createSoloSaveBench('a');
    after.runtime.checkpoint.restore(runtime.checkpoint.capture('campaign'));
    // Of the two parasites one is left: the falling one sits on its host as 'attached', and the
    // releasing one isn't brought back.
    expect(after.records.parasites.entries).toEqual([
      expect.objectContaining({ phase: 'attached', host: after.board.grid[13][1] }),
    ]);
  });

  test('keeps what was shown and counted: a clue that flashes, hints, the landings on a gear', () => {
    const before = createSoloSaveBench('a . .\n* b c');
    before.records.secretReveal.showFlash([{ row: 13, col: 2 }]);
    before.records.helpers.markPresented('xpIntro', 2);
    // The gear has counted three landings, and the block above it is noted as its load.
    Object.assign(before.board.grid[13][0]!, {
      _gearTurnCount: 3,
      _gearLoadedObj: before.board.grid[12][0]!.obj,
    });
    expect(before.runtime.session.save()).toBe(true);

    const after = createSoloSaveBench('a', before.storage);
    after.runtime.checkpoint.restore(after.runtime.store.read('campaign')!);
    expect(after.records.secretReveal.persistentSnapshot().clue?.pattern).toEqual([{ row: 13, col: 2 }]);
    expect(after.records.helpers.hasShown('xpIntro', 2)).toBe(true);
    const twitch = vi.fn();
    advanceSteampunkGearsOnLanding({
      grid: after.board.grid,
      rows: 14,
      cols: 3,
      turnsPerRotation: 5,
      portalType: PORTAL_TYPE,
      protectedMatchCells: new Set(),
      rotationBlocked: false,
      isRotationActive: () => false,
      twitch,
      rotate: () => null,
      rotatedAnchors: [],
      rotationAnimations: [],
    });
    // Counting goes on from the stored 3, so the gear reports 4. That is short of the 5 turns for
    // a rotation, which is why a twitch is expected. A count that was lost would show a lower
    // number.
    expect(twitch.mock.calls.map(([, , count]) => count)).toEqual([4]);
  });

  test.each([
    { stored: false, resumed: false },
    { stored: true, resumed: true },
    { stored: undefined, resumed: true },
  ])('counts as honest only when it says so: $stored', ({ stored, resumed }) => {
    const { records, runtime } = createSoloSaveBench();
    // A missing flag is taken as true: only a stored false lets the run count as honest.
    runtime.checkpoint.restore(saveWith('state.adminUsedForRun', stored));
    expect(records.fields.adminUsedForRun).toBe(resumed);
  });

  test.each([
    ['campaign', { id: 'x', levelsRemaining: 2, secondsRemaining: 9 }],
    ['survival', { id: 'x', levelsRemaining: 2 }],
  ])('counts the life of its cards by the rules of %s', (mode, card) => {
    const { records, runtime } = createSoloSaveBench();
    // Both modes get the same card with both limits. Campaign keeps the seconds, and survival
    // drops them and counts levels alone.
    const save = saveWith('state.activeCards', [{ id: 'x', levelsRemaining: 2, secondsRemaining: 9 }]);
    runtime.checkpoint.restore({ ...save, mode: mode as SoloSave['mode'] });
    expect(records.cards.activeCards).toEqual([card]);
  });
});

test('only plain data is copied', () => {
  class Clock {}
  // Used twice but not in a circle, so it has to be copied in both places. Only the link of `loop`
  // back to itself is left out.
  const shared = { deep: [1] };
  const loop: Record<string, unknown> = { name: 'loop' };
  loop.self = loop;
  // In a list, what can't be copied becomes null, so that later entries keep their index. In a
  // record, the field is dropped, as with `map`, `clock` and even the plain number under `obj`.
  const source = {
    nan: Number.NaN,
    list: [undefined, () => 1, 2],
    map: new Map(),
    clock: new Clock(),
    obj: 1,
  };
  expect(cloneSoloData({ ...source, a: shared, b: shared, loop, mesh: { isObject3D: true } })).toEqual({
    nan: null,
    list: [null, null, 2],
    a: { deep: [1] },
    b: { deep: [1] },
    loop: { name: 'loop' },
  });
  // `JSON.parse` makes `__proto__` an ordinary field of its own. A copy that simply assigned it
  // would change the prototype of the result.
  const hostile = JSON.parse('{"__proto__": {"admin": true}, "fine": 1}');
  expect(Object.getPrototypeOf(cloneSoloData(hostile))).toBe(Object.prototype);
});

// Each row spoils one value of a campaign record three columns wide. Some values are wrong only
// beside others: `survivalMode` contradicts the mode, a row of one cell is too short, and a hole
// of size 2 with top 5 has to end at row 6, not 5.
test.each([
  ['version', 2],
  ['mode', 'versus'],
  ['savedAt', null],
  ['state.level', 0],
  ['state.score', 0],
  ['state.timeLeftMs', 'soon'],
  ['state.itemSlots', null],
  ['state.itemSlots', [{ type: 'card' }]],
  ['state.earthquakeState', 1],
  ['state.resolvingCombo', {}],
  ['state.hookScoreAnim', 'x'],
  [
    'state.activeLevelConfig',
    { fallMs: 500, boardCols: 8, maxTypes: 4, level: 1, globalLevel: 1, secret: {} },
  ],
  ['state.dropMs', 'fast'],
  ['state.xpPendingValue', {}],
  ['state.practiceMode', true],
  ['state.infernoMode', 1],
  ['state.survivalMode', true],
  ['board.current.data._anvilResistanceImpactFx', { elapsed: 0.1 }],
  ['board.cols', 13],
  ['board.grid', []],
  ['board.grid.13', [null]],
  ['board.grid.13.0.type', -8],
  ['board.grid.13.0.type', -999],
  ['board.grid.13.0.type', 46],
  ['board.grid.13.0.visual.angle', null],
  ['board.grid.13.0.data.type', 5],
  ['board.current', null],
  ['board.current.data.row', 14],
  ['board.current.data.vy', null],
  ['state.boardEffects', {}],
  [
    'state.boardEffects.holes',
    [
      {
        row: 5,
        col: 1,
        size: 2,
        absorbed: 0,
        elapsedMs: 0,
        bounds: { top: 5, left: 1, bottom: 5, right: 2 },
      },
    ],
  ],
])('no game goes on from a record with %s %j', (path, value) => {
  // The untouched record has to pass first. Otherwise a fault of the bench would make each refusal
  // below look right.
  expect(validSoloSave(saveWith())).toBe(true);
  expect(validSoloSave(saveWith(path, value))).toBe(false);
});

describe('the store', () => {
  test.each([
    ['torn', '{"version":1,'],
    ['of another mode', JSON.stringify(saveWith('mode', 'survival'))],
    ['without a score', JSON.stringify(saveWith('state.score', 0))],
  ])('sets a record aside that is %s, and says so once', (_, text) => {
    const storage = createStoreDouble();
    // The text goes straight into the double, since `write` would refuse it.
    storage.texts.set(KEY, text);
    const store = createSoloSaveStore(storage, validSoloSave);
    expect(store.read('campaign')).toBeNull();
    expect([...storage.texts]).toEqual([[`${KEY}_unreadable`, text]]);
    // The first call uses the notice up, so the order of the two calls matters.
    expect([store.takeSetAsideNotice('campaign'), store.takeSetAsideNotice('campaign')]).toEqual([
      true,
      false,
    ]);
  });

  test('keeps the last good record when a worse one comes, and never throws', () => {
    const storage = createStoreDouble();
    const store = createSoloSaveStore(storage, validSoloSave);
    expect(store.write(saveWith())).toBe(true);
    const kept = storage.texts.get(KEY);
    expect(store.write(saveWith('state.score', 0))).toBe(false);
    storage.setItem = () => {
      throw new Error('The store is full');
    };
    // The score has to differ from the first record's. The store answers true for an unchanged
    // game without writing, and the full storage would never be reached.
    expect(store.write(saveWith('state.score', 900))).toBe(false);
    expect(storage.texts.get(KEY)).toBe(kept);
    // This mode has no key, so nothing is looked up and nothing removed.
    expect([store.read('versus'), store.remove('versus')]).toEqual([null, false]);
  });

  test('has copies of leaderboards make room for a game when it is full', () => {
    const storage = createStoreDouble();
    // The double's own `setItem` is kept before it is replaced, because the replacement still
    // needs it to store the text.
    const { texts, setItem } = storage;
    for (const world of ['campaign', 'w1']) texts.set(`qv_highscores_cache_v2_${world}`, '{}');
    storage.setItem = (key, text) => {
      if (texts.size > 1) throw new Error('The store is full');
      setItem(key, text);
    };
    expect(createSoloSaveStore(storage, validSoloSave).write(saveWith())).toBe(true);
    // One copy less would already satisfy the double, but the list shows that both are given up
    // for the game.
    expect([...texts.keys()]).toEqual([KEY]);
  });
});
