/*
 * Checks attacks at two levels: timed effects, wall offers and column plans are called directly,
 * while walls, shrinking, scrambles and parasites run on a bench whose board is drawn from text,
 * with its last line lying in row 13. The bench tests mostly put an attack in its session queue,
 * call the matching start method, which answers whether it began, and then push time forward
 * through an update method that takes seconds. Results are read from the grid, the attack state,
 * the scene objects or the list of recorded calls. Starting and finishing are separate steps, so a
 * test that skips the update sees an attack that is still under way.
 */
import { describe, expect, test } from 'vitest';
import { drawBoard, expectBoard } from '../../game/board/board-drawing.fixture';
import { seededRandom } from '../../rules/seeded-random';
import { ATTACK_DURATIONS } from './attack-packets';
import { createVersusAttackRuntimeState, LEVEL_GENERATION_FIELDS } from './attack-state';
import { createAttacksBench } from './attacks.fixture';
import {
  normalizeVersusWallAttackRows,
  prepareVersusWallCardOffer,
  versusWallRowsForOffer,
} from './wall-offer';
import { planVersusZoneColumnChange } from './zone-column-plan';

/**
 * Each running fall attack adds 0.5, so the sums below can be read as a count: 1 means two
 * attacks, 0.5 means one.
 */
const BONUSES = { fallBonus: 0.5, timeBonus: 0.2 };
const VERSUS = { active: true, ...BONUSES };

describe('attacks that last', () => {
  // Two rules for overlapping attacks are told apart here. Fall attacks keep separate clocks and
  // their bonuses add up, whereas reversed controls have one clock that a shorter attack can't cut
  // down.
  test('falls add up and run out one by one; reversed controls only get longer', () => {
    const state = createVersusAttackRuntimeState();
    state.applyTimed('fall_speed', 0, 30, VERSUS);
    state.applyTimed('fall_speed', 0, 60, VERSUS);
    expect(state.fallSpeedAttackBonus).toBe(1);
    state.applyTimed('reverse', 0, 90, VERSUS);
    state.tickSeconds(10, BONUSES);
    state.applyTimed('reverse', 0, 30, VERSUS);
    // After 10 of the 90 seconds 80 remain, and the new 30 is less, so the longer time stands; it
    // is neither replaced nor summed to 110.
    expect(state.reverseSecondsRemaining).toBe(80);
    state.tickSeconds(20, BONUSES);
    // Thirty seconds have now passed since both falls began: the first is over, the second has 30
    // left, hence one bonus of 0.5.
    expect(state.fallSpeedAttackBonus).toBe(0.5);
    // The last 60 seconds use up both the remaining fall and the reversal (80 - 20 - 60 = 0). The
    // end of the reversal asks for a reset of horizontal input; the next display was not hidden,
    // so it needs no refresh.
    expect(state.tickSeconds(60, BONUSES)).toEqual({ resetHorizontalInput: true, refreshNextDisplay: false });
    expect([state.fallSpeedAttackBonus, state.reverseControlsActive]).toEqual([0, false]);
  });

  // A fresh state is at generation 0. The length 90 shows that lengths are checked per kind: it is
  // refused for falls here, though the test above uses it for reversed controls.
  test.each([
    ['an outdated level', 'fall_speed', 1, 30, true],
    ['another length', 'fall_speed', 0, 90, true],
    ['a length of another kind', 'reverse', 0, 180, true],
    ['a run without attacks', 'hide_next', 0, 30, false],
  ] as const)('refuses %s', (_, kind, generation, seconds, active) => {
    const state = createVersusAttackRuntimeState();
    expect(state.applyTimed(kind, generation, seconds, { ...VERSUS, active })).toBe(false);
  });

  test.each([
    ['fall_speed', 'resetFallSpeed'],
    ['reverse', 'resetReverse'],
    ['time_speed', 'resetTimeSpeed'],
    ['hide_next', 'resetHideNext'],
  ] as const)('%s that was on its way when a level ended is void in the next one', (kind, endLevel) => {
    const state = createVersusAttackRuntimeState();
    // Takes the first length listed for the kind, which is a valid one, so that a refusal can come
    // only from the generation.
    const strike = (generation: number) =>
      state.applyTimed(kind, generation, ATTACK_DURATIONS[kind][0], VERSUS);
    // The generation has to be read before the reset, because ending the level moves it on; this
    // is the number a late attack would still carry.
    const onItsWay = state[LEVEL_GENERATION_FIELDS[kind]];
    state[endLevel]();
    expect(strike(onItsWay)).toBe(false);
    expect(strike(state[LEVEL_GENERATION_FIELDS[kind]])).toBe(true);
  });

  test('survival covers the next pieces for ten of them, however long they take', () => {
    const state = createVersusAttackRuntimeState();
    // Sets the covered state by hand, counted in turns and not in seconds, so that the test
    // doesn't depend on how such an attack arrives.
    Object.assign(state, { hideNextActive: true, hideNextTurnsRemaining: 10 });
    state.tickSeconds(500, BONUSES);
    // Nine of the ten turns leave one, so the next piece is still covered. The tenth uncovers it
    // and asks for the display to be drawn again.
    for (let turn = 0; turn < 9; turn += 1) state.tickDeathmatchTurns();
    expect(state.hideNextActive).toBe(true);
    expect(state.tickDeathmatchTurns()).toMatchObject({ changed: true, refreshNextDisplay: true });
    expect(state.hideNextActive).toBe(false);
  });
});

describe('the rows of a rising wall', () => {
  test('an offer keeps its look on a board of another width', () => {
    // The draws are fixed, which settles the height and materials of the offer; a draw beyond the
    // fifth would get 0.
    const draws = [0.9, 0.96, 0.77, 0.2, 0.999];
    const offer = prepareVersusWallCardOffer(2, () => draws.shift() ?? 0);
    expect(offer.versusWallMaterials).toEqual(['random', 'steel']);
    const [mixed, steel] = versusWallRowsForOffer(offer, 5);
    // The offer was made for two columns and is read for five, so the row repeats: column 2 shows
    // column 0 again, column 3 shows column 1, and column 4 column 0. Nothing is drawn anew, which
    // is why the player gets the wall the card showed.
    expect(mixed).toEqual([0, 1, 0, 1, 0].map((col) => offer.versusWallRows[0]![col]));
    expect(steel).toEqual(Array(5).fill('steel'));
  });

  // Refusal means null and not an exception. The object whose toString is the number 1 matters
  // here, since turning it into a string throws a TypeError in JavaScript. The unsettled row is
  // refused because its random cells must have been decided before the message is sent.
  test.each([
    ['four rows', { wallRows: Array(4).fill(['brick', 'brick', 'brick']) }],
    ['a row of two', { wallRows: [['brick', 'brick']] }],
    ['a block that no wall has', { wallRows: [['brick', 'circle', 'brick']] }],
    ['an object that is no text', { wallRows: [[{ toString: 1 }, 'brick', 'brick']] }],
    ['an unsettled row', { wallRows: [['random', 'random', 'random']] }],
    ['nothing', {}],
  ])('a message with %s is refused', (_, payload) => {
    expect(normalizeVersusWallAttackRows(payload, 8, 3, 12)).toBeNull();
  });

  test('a message for another board repeats its ids', () => {
    const wallTypes = ['brick', 'steel', 'lava'];
    // With no rows given, the flat list of types serves as a single row. Three ids on four columns
    // wrap round, so the fourth column gets the first id, brick.
    expect(normalizeVersusWallAttackRows({ wallRows: [], wallTypes }, 4, 3, 12)).toEqual([
      [...wallTypes, 'brick'],
    ]);
  });
});

describe('a rising wall', () => {
  // Queues a wall and tries to start the next one. False doesn't mean that the wall is lost: it
  // may simply wait in the queue behind a running one.
  const raise = (bench: ReturnType<typeof createAttacksBench>, ...wallRows: string[][]) => {
    bench.attacks._versusAttackSession.wallQueue.push({ id: 'w', wallRows });
    return bench.attacks._startNextVersusWallAttack();
  };

  test('lifts the board and the piece on it, and then lets the next one come', () => {
    const bench = createAttacksBench('a . b', { piece: 'c', row: 12 });
    const { attacks, board, calls } = bench;
    expect(raise(bench, ['brick', 'steel', 'lava'])).toBe(true);
    // The first wall is still rising, so this one stays queued; the updates below start it without
    // another call.
    expect(raise(bench, ['steel', 'steel', 'steel'])).toBe(false);
    // Eleven steps of 0.05 make 0.55 seconds, enough to finish the first wall and begin the
    // second, but not to finish both.
    for (let frame = 0; frame < 11; frame += 1) attacks.updateVersusWallRise(0.05);
    expect(drawBoard(board.grid)).toBe('a . b\n# = ~\n= = =');
    // The grid already stands two rows higher, from row 13 to 11, while the piece has gone up by
    // one, from 12 to 11: only the finished wall counts for it so far.
    expect(board.current).toMatchObject({ row: 11, lockTimer: 0 });
    expect(board.current!.vy).toBeCloseTo(-4.5);
    expect(calls).not.toContain('triggerGameOver');
    // The second wall has only begun, but the grid knows it already.
    expect(attacks._versusAttackState.wallRise?.attack.wallRows).toEqual([['steel', 'steel', 'steel']]);
  });

  // The height of a falling reward is not that of its cell. Placing it by its cell would cut the
  // fall short, so the wall has to add its own two rows to the current height: 3 becomes 5, while
  // the cell goes from row 13 to 11.
  test('lifts a reward that is still falling by its own height', () => {
    const bench = createAttacksBench('Po .');
    const reward = bench.board.grid[13]![0]!;
    reward._secretRewardFallCellsPerSecond = 6;
    reward.obj.position.y = 3;
    raise(bench, ['brick', 'brick'], ['brick', 'brick']);
    bench.attacks.updateVersusWallRise(1);
    expect(bench.board.grid[11]![0]).toBe(reward);
    expect(reward.obj.position.y).toBe(5);
  });

  test('ends the game when it pushes a block off the top', () => {
    const bench = createAttacksBench(Array(14).fill('a .').join('\n'));
    // The object must be kept before the wall comes, because the slot it is found through will
    // then hold another block or none.
    const top = bench.board.grid[0]![0]!.obj;
    raise(bench, ['brick', 'brick']);
    bench.attacks.updateVersusWallRise(1);
    expect(bench.calls).toContain('triggerGameOver');
    // A block without a parent has left the scene; dropping it from the grid alone would leave it
    // visible.
    expect(top.parent).toBeNull();
  });

  test('a wall that is too narrow leaves nothing behind', () => {
    const bench = createAttacksBench('a . b');
    // Counting the scene's children before and after shows whether a refused wall left blocks
    // behind that the grid doesn't know of.
    const objects = bench.scene.children.length;
    expect(raise(bench, ['brick', 'brick'])).toBe(false);
    expect([drawBoard(bench.board.grid), bench.scene.children.length]).toEqual(['a . b', objects]);
  });

  // Follows one chaos row through both of its stages: held in place while it rises, then released
  // and handed to the matching code once it has landed.
  test('a chaos row links as soon as it stands, and hides no skull under a block', () => {
    const waves: unknown[] = [];
    const bench = createAttacksBench('a . .', {
      ports: {
        // Records where the wave starts and returns 0 as its score: push gives the new length,
        // which is above zero, so the expression goes on to the 0.
        processMatchWave: ({ anchors }: { anchors: unknown }) => waves.push(anchors) && 0,
        _newCascadeState: () => ({}),
        _cascadeWaveHadMatches: () => false,
      },
    });
    raise(bench, Array(3).fill('playable_random'));
    // While the wall rises its cells must not fall, so each has gravity switched off.
    expect(bench.board.grid[13]!.every((cell) => cell?.gravity === false)).toBe(true);
    bench.attacks.updateVersusWallRise(1);
    // The whole row starts one single wave, not one wave for each cell.
    expect(waves).toEqual([[0, 1, 2].map((col) => ({ row: 13, col }))]);
    // After landing the key is gone altogether. Checking for its presence is stricter than
    // checking its value, for a leftover true or undefined would fail too.
    expect(bench.board.grid[13]!.some((cell) => cell && 'gravity' in cell)).toBe(false);
  });
});

describe('walls in and out', () => {
  type Bench = ReturnType<typeof createAttacksBench>;
  // Generation 0 is that of a new bench, so an attack counts as current unless a test passes
  // another number.
  const shrink = (bench: Bench, levelGeneration = 0) => {
    bench.attacks._versusAttackSession.shrinkZoneQueue.push({ id: 's', levelGeneration });
    return bench.attacks._startNextVersusShrinkZoneAttack();
  };

  // The plan is worked out without running the effect: from four columns the left one goes, one
  // block is listed as removed, and b, c and d each move one column down in number.
  test('the left column goes with its blocks, and everything else moves on', () => {
    const { nextGrid, nextCols, removedCells } = planVersusZoneColumnChange(
      createAttacksBench('a b c d').board.grid,
      14,
      4,
      'left',
      'shrink',
    );
    expect([drawBoard(nextGrid), nextCols, removedCells.length]).toEqual(['b c d', 3, 1]);
  });

  // The side that goes depends on the piece. In column 0 the right column is taken and the piece
  // stays at 0; in column 3 the left one is taken, and the piece becomes column 2, still above d.
  test.each([
    [0, 'a b c', 0],
    [3, 'b c d', 2],
  ])('a piece in column %i keeps its column, and a bot aims it anew', (col, board, nextCol) => {
    const bench = createAttacksBench('a b c d', { piece: 'e', col });
    expect(shrink(bench)).toBe(true);
    expect(drawBoard(bench.board.grid)).toBe(board);
    expect(bench.board.current!.col).toBe(nextCol);
    // The bot's plan names columns by number, and those may mean other places after the change.
    expect(bench.calls).toContain('_invalidateAdminBotPlanAfterBoardChange');
  });

  // The pieces rain in columns 0 and 2. When the left wall comes in, the first goes with its
  // column and the second lands in column 1; when it goes out, they land in 1 and 3. The 0.1
  // handed to the expansion picks the left side.
  test.each([
    ['comes in', (bench: Bench) => shrink(bench), ". e' .\nb c d"],
    ['goes out', (bench: Bench) => bench.attacks._applyVersusExpandZoneCard(0.1), ". e' . e' .\n. a b c d"],
  ])('what rains slides with its column when the left wall %s', (_, move, landed) => {
    const bench = createAttacksBench('a b c d', { piece: 'e', col: 3 });
    const falling = [0, 2].map((col) => ({ type: 4, col, row: 12, elapsed: 0.2, duration: 0.55 }));
    // With none remaining to be dropped, only the two pieces listed here can land.
    bench.rain.restore({ remaining: 0, untilNext: 0, falling });
    expect(move(bench)).toBe(true);
    bench.attacks.updateVersusShrinkZone(0.7);
    const placesNow = () => {
      const places: number[] = [];
      bench.rain.forEachFallingVisual(({ position }) => places.push(position.x));
      return places;
    };
    // Once the slide is over the visuals must already stand where the rain itself puts them. A
    // tiny tick would otherwise make them jump sideways.
    const places = placesNow();
    bench.rain.tick(0.01);
    expect(placesNow()).toEqual(places);
    // Of the 0.55 seconds a piece falls, 0.2 had passed at the start; with 0.01 and 0.4 more it is
    // at least 0.61, so both are down.
    bench.rain.tick(0.4);
    expectBoard(bench.board.grid, landed);
  });

  // Play is halted as soon as the change begins, and no wall may start meanwhile. After 0.7
  // seconds the change is complete.
  test('play stops for the change and goes on after it, unless the level is won', () => {
    const bench = createAttacksBench('a b c d');
    shrink(bench);
    expect([bench.run.running, bench.attacks._versusWallAttackCanStart()]).toEqual([false, false]);
    bench.attacks.updateVersusShrinkZone(0.7);
    expect([bench.run.running, bench.dimensions.cols]).toEqual([true, 3]);

    const won = createAttacksBench('a b c d', {
      ports: { _completeFinishedMissionsBeforeResume: () => true },
    });
    shrink(won);
    won.attacks.updateVersusShrinkZone(0.7);
    expect(won.run.running).toBe(false);
  });

  test('walls wait until the falling anvil has struck', () => {
    const bench = createAttacksBench('a b c d', { piece: 'An' });
    const { current } = bench.board;
    current!._anvilResistanceImpactFx = {};
    // The attack is refused for now but stays queued, so clearing the impact is enough for the
    // later start, which queues nothing new.
    expect(shrink(bench)).toBe(false);
    current!._anvilResistanceImpactFx = null;
    expect(bench.attacks._startNextVersusShrinkZoneAttack()).toBe(true);
  });

  test('never makes a board of two columns, and forgets attacks of another level', () => {
    // Three columns are the least a board may have, so the attack has nothing to take.
    expect(shrink(createAttacksBench('a b c'))).toBe(false);
    const bench = createAttacksBench('a b c d');
    expect(shrink(bench, 5)).toBe(false);
    // An attack of another level is thrown away, unlike one that merely has to wait; if it stayed
    // at the head, it could hold up those behind it.
    expect(bench.attacks._versusAttackSession.shrinkZoneQueue).toEqual([]);
  });

  // In versus a board grows back no further than the width of its level, here four. Survival may
  // go beyond it, and the 0.9 puts the new empty column on the right.
  test.each([
    ['versus', false],
    ['survival', true],
  ] as const)('a board of the level’s own width grows in %s: %s', (mode, grows) => {
    const bench = createAttacksBench('a b c d', { mode });
    expect(bench.attacks._applyVersusExpandZoneCard(0.9)).toBe(grows);
    expect(drawBoard(bench.board.grid)).toBe(grows ? 'a b c d .' : 'a b c d');
  });
});

describe('a scrambled board', () => {
  test('changes every block halfway, with no like neighbours, and leaves obstacles alone', () => {
    const bench = createAttacksBench(`
      a a b .
      a = a a
      b b a #`);
    const { attacks, board, calls } = bench;
    // Types are copied out as plain values, since the grid is changed by the scramble.
    const before = board.grid.map((cells) => cells.map((cell) => cell?.type));
    attacks._versusAttackSession.messQueue.push({ id: 'm', levelGeneration: 0 });
    expect(attacks._startNextVersusMessAttack()).toBe(true);
    expect(calls).toContain('versus.messHit');
    attacks.updateVersusMess(0.4);
    // Nothing is swapped at 0.4 seconds; the next 0.1 reaches the halfway point, where all the
    // blocks change at once.
    expect(board.grid.map((cells) => cells.map((cell) => cell?.type))).toEqual(before);
    attacks.updateVersusMess(0.1);
    board.grid.forEach((cells, row) => {
      cells.forEach((cell, col) => {
        // Empty slots and obstacles have no type and are skipped; the obstacles are checked by
        // kind further down.
        if (cell?.type === undefined) return;
        expect(cell.type).not.toBe(before[row]![col]);
        // Looking only below and to the right is enough, as each pair of neighbours is then met
        // once. Beyond the edge the type is undefined and can't equal a number.
        for (const neighbour of [board.grid[row + 1]?.[col], cells[col + 1]]) {
          expect(neighbour?.type).not.toBe(cell.type);
        }
      });
    });
    expect([board.grid[12]![1]?.kind, board.grid[13]![3]?.kind]).toEqual(['steel', 'brick']);
    attacks.updateVersusMess(1);
    expect(attacks._versusAttackState.mess).toBeNull();
    // The blocks turn during the scramble and must end upright, without a leftover angle.
    expect(board.grid[13]![0]!.obj.rotation.z).toBe(0);
  });
});

describe('parasites', () => {
  const ID = '01234567-89ab-cdef-0123-456789abcdef';

  test('sit on different blocks that score, and the rest fall past', () => {
    const { attacks } = createAttacksBench('a b = # I');
    const { attached } = attacks._applyVersusParasiteSwarmAttack(ID, 'survival');
    const { entries } = attacks._versusParasiteSession;
    expect(attached).toBe(2);
    expect(entries.length).toBeGreaterThanOrEqual(3);
    // Parasites without a host drop out through the empty array, so the set counts different
    // blocks only: two hosts for two attached parasites means none is shared.
    expect(new Set(entries.flatMap(({ host }) => host ?? [])).size).toBe(2);
    expect(attacks._applyVersusParasiteSwarmAttack(ID, 'survival').attached).toBe(0);
  });

  test('turn with the board only while they sit on it', () => {
    const { attacks } = createAttacksBench('a b = # I');
    attacks._applyVersusParasiteSwarmAttack(ID, 'survival');
    const { entries, objects, releaseAll } = attacks._versusParasiteSession;
    // Asks only for the objects that turn with the board, which must leave out parasites still in
    // the air.
    const riders = () => objects({ sitting: true });
    const spritesOf = (phase: string) =>
      entries.filter((entry) => entry.phase === phase).map(({ waitSprite }) => waitSprite);
    expect([spritesOf('falling').length, riders()]).toEqual([2, []]);
    // The first number is the clock in milliseconds, the second the seconds since the last update;
    // by 1200 both hosted parasites have landed.
    attacks.updateVersusParasites(1200, 0.1);
    expect(spritesOf('falling_away')).not.toEqual([]);
    // Two seated parasites bring three objects each, the waiting sprite among them.
    expect(riders()).toHaveLength(6);
    expect(riders()).toEqual(expect.arrayContaining(spritesOf('attached')));
    releaseAll();
    expect(riders()).toEqual([]);
  });

  test('drain the score together every 15 seconds, and go with their block', () => {
    const taken: number[] = [];
    const bench = createAttacksBench('a a a a a a a a', {
      ports: { _hudAwards: { showParasiteSteal: (points: number) => taken.push(points) && points } },
    });
    const { attacks, board } = bench;
    const { attached } = attacks._applyVersusParasiteSwarmAttack(ID, 'survival');
    // The clock jumps ahead so that the parasites are seated before the draining is timed.
    bench.now = 3000;
    attacks.updateVersusParasites(bench.now, 0.1);
    attacks.updateVersusParasites(bench.now, 14.9);
    expect(taken).toEqual([]);
    // The steps of 14.9 and 0.2 seconds lie on either side of the 15-second mark: nothing is taken
    // before it, and afterwards one amount for each parasite.
    attacks.updateVersusParasites(bench.now, 0.2);
    expect(taken).toHaveLength(attached);
    expect(taken.every((points) => points > 0)).toBe(true);
    const host = attacks._versusParasiteSession.entries[0]!.host!;
    expect(attacks._destroyVersusParasitesForHostObject(host.obj)).toBe(1);
    // The blocks leave the scene while their cells stay in the grid. That alone must be enough for
    // the next update to drop the parasites on them.
    board.grid[13]!.forEach((cell) => void cell?.obj.removeFromParent());
    attacks.updateVersusParasites(bench.now, 0.1);
    expect(attacks._versusParasiteSession.entries).toEqual([]);
  });

  // The guard works from the inventory without being played: the swarm is reported as blocked, no
  // parasite is made, and the card is gone.
  test('a guard keeps a swarm away and is used up', () => {
    const bench = createAttacksBench('a b c');
    bench.api._inventoryState.visible.push({ type: 'card', cardId: 'vs_parasite_guard', payload: {} });
    const result = bench.attacks._applyVersusParasiteSwarmAttack(ID, 'inferno');
    expect(result).toEqual({ blocked: true, attached: 0 });
    expect([bench.api._inventoryState.visible, bench.attacks._versusParasiteSession.entries]).toEqual([
      [],
      [],
    ]);
    expect(bench.calls).toContain('versus.parasiteBlocked');
  });
});

describe('the boss’s attacks', () => {
  // A boss has no rival behind it, yet the generation is still checked: 1 is refused on a level at
  // 0, and the same attack with 0 is accepted.
  test('go through the rules of versus, without a rival', () => {
    const { attacks } = createAttacksBench('a b c d', { mode: 'inferno' });
    const { apply } = attacks._versusAttackEffects;
    const reverse = { id: 'r', kind: 'reverse', durationSeconds: 30 };
    expect(apply({ ...reverse, levelGeneration: 1 }, { from: 'inferno' })).toBe(false);
    expect(apply({ ...reverse, levelGeneration: 0 }, { from: 'inferno' })).toBe(true);
    expect(attacks._versusAttackState.reverseControlsActive).toBe(true);
    expect(apply({ id: 's', kind: 'shrink_zone', levelGeneration: 0 })).toBe(true);
    expect(attacks._versusAttackState.shrinkZone).not.toBeNull();
    // Plain objects inherit a property named constructor, so a careless lookup by kind would find
    // a function here instead of nothing.
    expect(apply({ id: 'x', kind: 'constructor' })).toBe(false);
  });

  test('none reaches a solo game', () => {
    const { attacks } = createAttacksBench('a b c d', { mode: 'survival' });
    expect(attacks._versusAttackEffects.apply({ id: 'f', kind: 'board_flip' })).toBe(false);
  });

  // Of the two mirrors the pending one doesn't count. The first call uses up the active one, and
  // the second finds only the pending one and fails.
  test('a mirror counts once it is in force, and only once', () => {
    const { attacks, api } = createAttacksBench('a');
    api._cardState.activeCards.push(
      { id: 'vs_magic_mirror', levelsRemaining: 0, pendingActivation: true },
      { id: 'vs_magic_mirror', levelsRemaining: 0 },
    );
    expect([attacks._versusMagicMirror.consume(), attacks._versusMagicMirror.consume()]).toEqual([
      true,
      false,
    ]);
  });
});

// The seed makes the 2000 draws the same on each run, so the test can't fail by chance. A
// precision of 1 allows a share to differ by less than 0.05, for instance 0.75 to 0.85 for walls
// of one row.
test('walls are drawn by their weights', () => {
  const random = seededRandom(7);
  const heights = Array.from({ length: 2000 }, () => prepareVersusWallCardOffer(8, random).versusWallHeight);
  const share = (height: number) => heights.filter((value) => value === height).length / heights.length;
  expect(share(1)).toBeCloseTo(0.8, 1);
  expect(share(2)).toBeCloseTo(0.15, 1);
});
