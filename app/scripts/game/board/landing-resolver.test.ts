/*
 * Checks what happens when a falling piece lands, on boards drawn as text. `drawnBench` builds the
 * board and the piece; `dropPiece` lets the piece fall and land, while `land` on the bench lands
 * it in the row where it already stands, which is how the tests reach taken slots. A landing shows
 * its outcome in one of three ways: an entry in `turnEnds`, a cascade in `resolvingCombo`, or
 * neither, when the piece or something else still has to finish. Services are replaced where a
 * test has to force a case.
 */
import { describe, expect, it, vi } from 'vitest';
import { slotY } from '../../rules/slot-center';
import type { FallingPiece } from '../piece/types';
import { drawnCell, expectBoard } from './board-drawing.fixture';
import { type DrawnBenchOptions, drawnBench } from './drawn.fixture';
import type { BoardCell } from './types';

/**
 * Covers the usual case of dropping the piece at once; tests that must change the board or piece
 * first call `drawnBench` themselves.
 */
function land(drawing: string, options: DrawnBenchOptions) {
  const bench = drawnBench(drawing, options);
  bench.dropPiece();
  return bench;
}

describe('a landing', () => {
  it('without a match ends the turn', () => {
    const playLandSound = vi.fn();
    const bench = land('b .', { piece: 'a', services: { playLandSound } });
    // The quote marks the cell that this landing has dropped.
    expectBoard(bench.gameBoard.grid, "a' .\nb .");
    expect(bench.turnEnds).toEqual(['next piece']);
    expect(bench.boardLevelState.lastPlacedCol).toBe(0);
    expect(playLandSound).toHaveBeenCalledOnce();
  });

  it('with a match hands the turn to a cascade', () => {
    const bench = land('a .', { piece: 'a', col: 1 });
    expect(bench.turnEnds).toEqual([]);
    expect(bench.boardLevelState.resolvingCombo).toMatchObject({ comboCount: 1, score: 30 });
  });

  it('with a match joins a cascade that has waited for it', () => {
    const bench = drawnBench('a .', { piece: 'a', col: 1 });
    const waiting = { ...bench.cascades.newState(500), comboCount: 1 };
    bench.boardLevelState.resolvingCombo = waiting;
    bench.dropPiece();
    expect(bench.boardLevelState.resolvingCombo).toBe(waiting);
    // The waiting cascade goes on from its own numbers: 500 + 30 for the pair, and combo 1 becomes
    // 2.
    expect(waiting).toMatchObject({ comboCount: 2, score: 530 });
    expect(bench.turnEnds).toEqual([]);
  });

  it.each([
    ["the partner's", { _coopRemoteOrigin: true }],
    ["an invader's", { versusInvasionPieceId: 'invader', suppressJackpot: true }],
  ])('wins its own jackpot while %s cascade resolves, and counts alone', (_, origin) => {
    const bench = drawnBench('a . a\nb a c', { piece: 'a', col: 1 });
    const others = { ...bench.cascades.newState(500), ...origin, comboCount: 1 };
    bench.boardLevelState.resolvingCombo = others;
    bench.dropPiece();
    expect(bench.boardLevelState.resolvingCombo).toBe(others);
    expect(others).toMatchObject({ comboCount: 1, score: 500, jackpotTargets: [] });
    // The landing counts in a chain of its own, so the other cascade keeps its 500 points; the
    // link's 270 are held with the jackpot target and not yet in the chain's score.
    expect(others).toHaveProperty('chains.1', expect.objectContaining({ comboCount: 1, score: 0 }));
    expect(others).toHaveProperty('chains.1.jackpotTargets', [{ targetType: 0, heldLinkScore: 270 }]);
  });

  it('of an obstacle never matches', () => {
    const bench = land('# .', { piece: '#', col: 1 });
    expectBoard(bench.gameBoard.grid, "# #!'");
    expect(bench.turnEnds).toEqual(['next piece']);
  });

  it('in a slot that has been taken keeps the piece in play above it', () => {
    const bench = drawnBench('b\na', { piece: 'c', row: 13 });
    const piece = bench.gameBoard.current!;
    Object.assign(piece, { lockTimer: 0.3, forceDrop: true });
    bench.land();
    expect(bench.gameBoard.current).toBe(piece);
    // Rows 13 and 12 are taken, so row 11 is the first free slot above. The lock timer and the
    // forced drop are reset, so the piece has to land anew from there.
    expect(piece).toMatchObject({ row: 11, vy: slotY(11), lockTimer: 0, forceDrop: false });
  });

  it('is the end of the game in a full column, or above the board', () => {
    // No row above 5 is free, so there is nowhere to lift the piece.
    const full = drawnBench(new Array(14).fill('a').join('\n'), { piece: 'b', row: 5 });
    full.land();
    const lifted = drawnBench('a', { piece: 'b', row: -1 });
    lifted.land();
    expect([full.turnEnds, lifted.turnEnds]).toEqual([['game over'], ['game over']]);
  });

  it.each<[string, (cell: BoardCell, piece: FallingPiece) => void]>([
    [
      'a cell that a board turn is bringing to the slot',
      (cell) => Object.assign(cell, { _boardFlipFall: {} }),
    ],
    ['the portal that has let it out', ({ obj }, piece) => Object.assign(piece, { portalExitObj: obj })],
  ])('waits for %s', (_, prepare) => {
    // Both cases find the slot at row 13 taken, yet the piece stays there instead of being lifted,
    // and the turn stays open.
    const bench = drawnBench('b', { piece: 'a', row: 13 });
    prepare(bench.gameBoard.grid[13][0]!, bench.gameBoard.current!);
    bench.land();
    expect([bench.gameBoard.current?.row, bench.turnEnds]).toEqual([13, []]);
  });

  it('moves a falling prize that it could not catch out of its way', () => {
    const bench = drawnBench('Po', { piece: 'a', row: 13, services: { _collectBoardItemAt: () => false } });
    // This speed marks the prize as falling; as collecting it fails, it moves up one row and
    // leaves row 13 to the piece.
    bench.gameBoard.grid[13][0]!._secretRewardFallCellsPerSecond = 6;
    bench.land();
    expectBoard(bench.gameBoard.grid, "Po\na'");
  });

  it('keeps what a portal traveller was', () => {
    const bench = drawnBench('.', { piece: '#' });
    // The cell that lands is built from this source and not from the piece's own type: reward and
    // colour stay, gravity is set, and the marks of its old place go.
    bench.gameBoard.current!.portalSourceCell = {
      ...drawnCell('%(Gb)'),
      brickColor: 'red',
      _landedByBoardGravity: true,
    };
    bench.dropPiece();
    expectBoard(bench.gameBoard.grid, '%(Gb)!');
    expect(bench.gameBoard.grid[13][0]).toMatchObject({ brickColor: 'red' });
    expect(bench.gameBoard.grid[13][0]).not.toHaveProperty('_landedByBoardGravity');
  });
});

describe('a landing on a skull', () => {
  it.each([
    ['a', {}, true],
    ['S>', {}, true],
    ['S', {}, false],
    ['P', {}, false],
    ['J', {}, false],
    ['a', { skullShieldCount: 1 }, false],
  ])('by %s with %j is deadly: %s', (piece, state, deadly) => {
    // Lets each landed cell keep its turn, which the turned skull `S>` needs to differ from the
    // upright one that survives.
    const services = { _isGearOrientableCell: () => true };
    const bench = land('b S b', { piece, col: 1, state, services });
    expect(bench.turnEnds.includes('game over')).toBe(deadly);
  });

  it('is survived by completing the diamond around it', () => {
    // The piece lands above the skull, whose other three sides hold its type; the match goes
    // before the deadly contact.
    const bench = land('a S a\nb a b', { piece: 'a', col: 1 });
    expect([bench.turnEnds, bench.boardLevelState.resolvingCombo?.comboCount]).toEqual([[], 1]);
  });
});

describe('a landing beside special blocks', () => {
  it('protects its link from the gears', () => {
    const seen: unknown[] = [];
    const bench = land('a . .\n* b b', {
      piece: 'a',
      col: 1,
      services: {
        advanceSteampunkGearsOnLanding({ grid, protectedMatchCells }) {
          // The `a` beside the piece belongs to the link, the `b` in the row below does not.
          seen.push(protectedMatchCells.has(grid[12][0]!), protectedMatchCells.has(grid[13][1]!));
        },
      },
    });
    expect(seen).toEqual([true, false]);
    expect(bench.boardLevelState.gearLandingMatchBypassCell).toBeNull();
  });

  it('matches the cells that a gear has turned at once', () => {
    const bench = land('b . c .\n* . c .', {
      piece: 'h',
      col: 3,
      services: {
        // Reporting the slot as rotated gets the pair of `c` checked, although the landed `h`
        // matches nothing.
        advanceSteampunkGearsOnLanding: ({ rotatedAnchors }) => rotatedAnchors.push({ row: 13, col: 2 }),
      },
    });
    expect(bench.boardLevelState.resolvingCombo?.comboCount).toBe(1);
    expectBoard(bench.gameBoard.grid, "b . . .\n* . . h'");
  });

  it('goes on when a statue or a gear fails', () => {
    const fail = () => {
      throw new Error('jammed');
    };
    const bench = land('&', {
      piece: 'a',
      services: { _cursedStatueCanWake: fail, advanceSteampunkGearsOnLanding: fail },
    });
    expect(bench.turnEnds).toEqual(['next piece']);
  });

  it('wakes the statue below unless a card calms it', () => {
    const services = { _cursedStatueCanWake: () => true };
    const statueUnder = (state: object) =>
      land('&', { piece: 'a', services, state }).gameBoard.grid[13][0]?._curseActive;
    expect([statueUnder({}), statueUnder({ cursedStatueShield: 1 })]).toEqual([true, undefined]);
  });

  it('leaves the match to the mystery blocks that are opening', () => {
    const reveals = [{ context: { own: 1 } }];
    const bench = land('a .', { piece: 'a', col: 1, services: { mysteryReveals: () => reveals } });
    // The reveal keeps its own data and is told to defer the match, so neither a turn end nor a
    // cascade follows here.
    expect(reveals[0].context).toEqual({ own: 1, deferMatchUntilCurrentLands: true, gravityBlockers: [] });
    expect(bench.transforms.pendingFullBoardMatch).toBe(true);
    expect([bench.turnEnds, bench.boardLevelState.resolvingCombo]).toEqual([[], null]);
  });

  it('covers the whole board when a reveal has ended during the fall', () => {
    // The piece matches nothing where it lands; the pair at the far left goes only because the
    // pending check covers the board, and that check is then used up.
    const bench = drawnBench('a a . h', { piece: 'b', col: 3 });
    bench.transforms.pendingFullBoardMatch = true;
    bench.dropPiece();
    expectBoard(bench.gameBoard.grid, ". . . b'\n. . . h");
    expect(bench.transforms.pendingFullBoardMatch).toBe(false);
  });

  it('lets a joker copy, or go when there is nothing to copy', () => {
    const startJokerTransform = vi.fn();
    const services = { startJokerTransform, chooseJokerTargetType: () => 4 };
    expect(land('e', { piece: 'J', services }).turnEnds).toEqual([]);
    // Row, column and the chosen type; the joker sits on top of the block in row 13.
    expect(startJokerTransform.mock.calls[0].slice(0, 3)).toEqual([12, 0, 4]);
    const alone = land('.', { piece: 'J' });
    expect([alone.gameBoard.grid[13][0], alone.turnEnds]).toEqual([null, ['next piece']]);
  });

  it('numbers portals', () => {
    const bench = land('. . .', { piece: 'P' });
    // The cell takes the counter's value before it rises.
    expect(bench.gameBoard.grid[13][0]?.portalSeq).toBe(0);
    expect(bench.boardLevelState.portalSeq).toBe(1);
  });

  it('tells the co-op partner once, before any special rule', () => {
    const calls: string[] = [];
    const bench = land('a', {
      piece: 'b',
      state: { coopMode: true, coopLocalPieceId: 'p1', coopPlayerIndex: 1 },
      services: {
        _coopSend: (kind, { eventId }) => calls.push(`${kind} ${eventId}`),
        _checkLevelSecretPattern: () => calls.push('secret'),
      },
    });
    expect(calls.slice(0, 2)).toEqual(['coop_land coop-land:p1', 'secret']);
    expect(bench.gameBoard.grid[12][0]).toMatchObject({ _coopCellId: 'piece:p1', _coopOwnerIndex: 1 });
  });

  it('tells the co-op partner of each block that a portal has carried, under a name of its own', () => {
    const told: unknown[] = [];
    for (const name of ['seed:1', 'piece:p0']) {
      const bench = drawnBench('a', {
        piece: 'b',
        state: { coopMode: true },
        services: { _coopSend: (_kind, { eventId }) => told.push(eventId) },
      });
      // The name comes from the carried cell, since the state given here holds no id for the
      // piece; the two names must give two events.
      const portalSourceCell = { ...drawnCell('b'), _coopCellId: name };
      Object.assign(bench.gameBoard.current!, { boardPortalDrop: true, portalSourceCell });
      bench.dropPiece();
    }
    expect(told).toEqual(['coop-land:seed:1', 'coop-land:piece:p0']);
  });
});
