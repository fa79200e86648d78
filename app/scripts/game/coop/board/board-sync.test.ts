/*
 * Feeds packets to a simulated player and checks the board, score, missions and log that result.
 * The packets cover general handling, the partner's landings and the partner's match waves. The
 * boards are four columns wide with row 13 at the bottom, and level 7 shows in the cell names.
 * Many cases send a packet twice or out of step with the local board, since both games must still
 * end with the same counts.
 */
import { describe, expect, it } from 'vitest';
import {
  ANVIL_TYPE,
  BRICK_BLOCK_TYPE,
  GOLDBAG_TYPE,
  ICE_TYPE,
  MISTERY_TYPE,
} from '../../../rules/block-table';
import { coopPair, coopPlayer } from '../coop-player.fixture';

const LAND = { kind: 'coop_land', eventId: 'coop-land:bo:1', pieceId: 'bo:1', row: 13, col: 2, type: 3 };

describe('packets', () => {
  it('are taken from the partner alone, and once', () => {
    const { receive, log } = coopPlayer(0);
    const open = { kind: 'coop_helper_open', eventId: 'e', helperKey: 'xp', helper: { key: 'other' } };
    // The log is the same array throughout and is compared after the calls in its row have run, so
    // an empty one proves that neither refused packet did anything.
    expect([receive(open, 'eve'), receive({ kind: 'coop_x' }), log]).toEqual([false, false, []]);
    // The repeat is answered with true as well, yet the log holds a single opening.
    expect([receive(open), receive(open), log]).toEqual([true, true, ['open xp']]);
  });

  it('push only the piece that they name, and keep it on the board', () => {
    const { receive, spawn } = coopPlayer(0);
    const piece = spawn();
    const push = { kind: 'coop_push', victimId: 'ana', pieceId: 'ana:1', col: 99 };
    // Each fault spoils one field of an otherwise valid push: a former piece, the wrong victim, no
    // column. The valid push asks for column 99 and ends at 3, the last of four.
    for (const fault of [{ pieceId: 'ana:0' }, { victimId: 'bo' }, { col: null }]) {
      expect([receive({ ...push, ...fault }), piece.col]).toEqual([false, 0]);
    }
    expect([receive(push), piece.col]).toEqual([true, 3]);
  });

  it.each([
    ['skull', 'Calavera', 'skull: gameover.reason.skull'],
    ['abandon', 'Adiós', 'abandon: Adiós'],
    ['lag', 'Lag', 'disconnect: DISCONNECTION'],
    ['score', '', 'score: gameover.reason.overflow'],
  ])('share one defeat by %s', (cause, causeLabel, shown) => {
    const { receive, log } = coopPlayer(0);
    // The two packets have different event ids, so remembering events can't be what keeps the
    // defeat single.
    for (const eventId of ['a', 'b']) receive({ kind: 'coop_gameover', eventId, cause, causeLabel });
    expect(log).toEqual([shown]);
  });

  it("don't echo the partner's close of a hint", () => {
    const { sender, state } = coopPlayer(0);
    expect(sender.sendHelperClose('xp')).toBe(true);
    // While the flag is up, the close comes from the partner, and sending it back would answer his
    // own message.
    state.applyingHelperClose = true;
    expect(sender.sendHelperClose('xp')).toBe(false);
  });

  it('raise the missions by an air match that comes too late, and never lower them', () => {
    const { receive, missions, log } = coopPlayer(0);
    // The told 9 is cut to the mission's 3, and the told 1 leaves the second mission at 2. The
    // pieces named are unknown here, but the award is still given.
    receive({ kind: 'coop_air_match', eventId: 'e', type: 0, pieces: ['a', 'b'], missionProgress: [9, 1] });
    expect([missions.map(({ completed }) => completed), log]).toEqual([[3, 2], ['award 0']]);
  });
});

describe("the partner's landing", () => {
  it.each([
    [{ mysteryTargetType: 5 }, { type: 3, mysteryTargetType: 5 }],
    [{ type: ANVIL_TYPE }, { kind: 'anvil', anvilStrength: 1, gravity: true, _anvilSettledOn: '14:2' }],
    [
      { type: BRICK_BLOCK_TYPE, hiddenRewardType: null },
      { kind: 'brick', fixed: false, suppressAutomaticHiddenReward: true },
    ],
  ])('turns its piece into one cell: %o', (fields, cell) => {
    const { ana } = coopPair({}, { col: 2 });
    // The second packet repeats the event id with another row. It is accepted but places nothing:
    // the scene ends with one child, the landed cell, and the moving piece is gone.
    expect([ana.receive({ ...LAND, ...fields }), ana.receive({ ...LAND, row: 12 })]).toEqual([true, true]);
    expect(ana.gameBoard.grid[13][2]).toMatchObject({
      ...cell,
      _coopCellId: 'piece:bo:1',
      _coopOwnerIndex: 1,
    });
    expect([ana.peerPiece.piece, ana.scene.children.length]).toEqual([null, 1]);
  });

  it.each([
    { type: MISTERY_TYPE, mysteryTargetType: 5 },
    { type: ICE_TYPE, hiddenRewardType: GOLDBAG_TYPE },
  ])('lets a card see into it: %o', (hiding) => {
    const { receive, faced } = coopPlayer(0);
    receive({ ...LAND, ...hiding });
    expect(faced).toMatchObject([hiding]);
  });

  it('lets an anvil strike the one below it, as on the other board', () => {
    const { ana } = coopPair({}, { col: 2 }, '. . An .');
    ana.receive({ ...LAND, row: 12, type: ANVIL_TYPE });
    // On the floor an anvil in row 13 settles on "14:2", as the landing cases show. Here another
    // anvil lies beneath, so the mark must still be undefined.
    expect(ana.gameBoard.grid[12][2]).toMatchObject({ kind: 'anvil', _anvilSettledOn: undefined });
  });

  it('falls on where a link has taken away what it has landed on', () => {
    const { receive, gameBoard } = coopPlayer(0);
    receive({ ...LAND, row: 12 });
    // Row 13 is empty in this game, so the cell told for row 12 can't stay there and drops by one.
    expect([gameBoard.grid[12][2], gameBoard.grid[13][2]?.type]).toEqual([null, 3]);
  });

  it('leaves an occupied slot and the next piece alone', () => {
    const { ana } = coopPair({}, {}, '. . a .');
    const cell = ana.gameBoard.grid[13][2];
    // The packet names an earlier piece than the one now moving. The cell must remain the very
    // same object, and the moving piece must not be taken for the landed one.
    ana.receive({ ...LAND, pieceId: 'bo:0' });
    expect(ana.gameBoard.grid[13][2]).toBe(cell);
    expect(ana.peerPiece.piece?.pieceId).toBe('bo:1');
  });

  it('joins what still resolves, and each player keeps what is his', () => {
    const { receive, boardLevelState, world, cascades } = coopPlayer(0);
    const own = cascades.newState(100);
    boardLevelState.resolvingCombo = own;
    world.wavePoints = 30;
    receive(LAND);
    // The resolution id leads back to the chain of the first landing, so one partner's chain is
    // expected after the first, not two. The own score of 100 takes nothing from it.
    receive({ ...LAND, eventId: 'next', pieceId: 'bo:2', col: 3, resolutionId: 'bo:1' });
    expect(boardLevelState.resolvingCombo).toBe(own);
    expect(own.score).toBe(100);
    expect(own.chains?.slice(1)).toMatchObject([
      { _coopRemoteOrigin: true, _coopTriggerOwnerIndex: 1, _coopResolutionId: 'bo:1' },
    ]);
  });

  it('links nothing when it takes the place of another block: that is left to its owner', () => {
    const { receive, gameBoard, boardLevelState, world } = coopPlayer(0, '. . a .');
    world.wavePoints = 30;
    const cells = [['seed:7:13:2:0', 13, 2, 0]];
    // The wave empties the slot without opening a cascade, and the landing then fills it. Points
    // for a link are at hand, so a null resolvingCombo proves that none was started.
    receive({ kind: 'coop_match_wave', eventId: 'w', cells, replaced: true });
    receive({ ...LAND, replaces: true });
    expect([gameBoard.grid[13][2]?.type, boardLevelState.resolvingCombo]).toEqual([3, null]);
  });

  it('counts as much as over there, even where its cascade has ended here before he linked again', () => {
    const { receive, world, endCascade } = coopPlayer(0);
    // He linked what this board had never seen, so only his word tells its worth.
    const tell = (wave: number) =>
      receive({
        ...{
          kind: 'coop_match_wave',
          eventId: `wave ${wave}`,
          resolutionId: 'bo:1',
          cells: [['gone', 0, 0, 0]],
        },
        ...{ comboCount: wave, waveScore: 50 },
      });
    world.wavePoints = 30;
    receive(LAND);
    endCascade();
    expect(world.score).toBe(0);
    // The cascade has ended and no cell is found, so nothing is left to wait for and the 50 points
    // count at once. The local 30 never count, because the partner's word decides.
    tell(1);
    expect(world.score).toBe(50);
    receive({ ...LAND, eventId: 'next', pieceId: 'bo:2', col: 3, resolutionId: 'bo:1' });
    tell(2);
    endCascade();
    // Both waves belong to one chain, worth (50 + 50) * 4 = 400 at combo 2. The 50 already counted
    // are part of that total; adding them again would give 450.
    expect(world.score).toBe((50 + 50) * 4);
  });
});

describe("the partner's wave", () => {
  const WAVE = {
    kind: 'coop_match_wave',
    eventId: 'w',
    waveScore: 40,
    comboCount: 2,
    missionProgress: [2, 4],
  };
  // Row and column are 0 on purpose, far from where the cells lie: they have to be found by name.
  const entry = (col: number, type: number | null = 0) => [`seed:7:13:${col}:0`, 0, 0, type];

  // The last column is how many of the two cells remain. An unknown name, a differing type and a
  // malformed entry each spare cells without refusing the rest of the wave.
  it.each([
    ['removes what is new here', [entry(0), entry(1)], 0],
    ['removes what is left of it', [entry(0), entry(3)], 1],
    ['skips another type', [entry(0), entry(1, 2)], 1],
    ['changes no cell that it can not match', [entry(0, null), 'x'], 2],
  ])('%s, and counts once', (_name, cells, left) => {
    const { receive, gameBoard, missions, endCascade, world } = coopPlayer(0, 'a a . .');
    expect([receive({ ...WAVE, cells }), receive({ ...WAVE, cells })]).toEqual([true, false]);
    expect(gameBoard.grid[13].filter(Boolean)).toHaveLength(left);
    endCascade();
    // 40 points at combo 2 make 160 in each case, even where no cell was removed, and the refused
    // repeat adds nothing.
    expect([world.score, missions[1].completed]).toEqual([40 * 4, 4]);
  });

  it('counts even when the level was won meanwhile, and then leaves the board alone', () => {
    const { receive, gameBoard, boardLevelState, world } = coopPlayer(0, 'a a . .');
    world.levelOver = true;
    receive({ ...WAVE, cells: [entry(0), entry(1)] });
    expect(gameBoard.grid[13].filter(Boolean)).toHaveLength(2);
    // No endCascade is called here: with the level over, the score has to arrive directly.
    expect([world.score, boardLevelState.resolvingCombo]).toEqual([40 * 4, null]);
  });

  it('is refused, and not remembered, with 129 cells', () => {
    const { receive, state } = coopPlayer(0);
    // One more than the 128 that a wave may hold. The size is checked before the event is
    // remembered, so the id stays free.
    expect([receive({ ...WAVE, cells: Array(129).fill(entry(0)) }), state.resolvedEvents.size]).toEqual([
      false,
      0,
    ]);
  });
});
