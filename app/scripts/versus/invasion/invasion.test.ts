// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { drawnCell, expectBoard } from '../../game/board/board-drawing.fixture';
import { ANVIL_TYPE, blockIdToIndex } from '../../rules/block-table';
import { createInvasionDuel } from './invasion.fixture';

// Fake timers let a duel of thirty seconds run at once, and the count of pending timers in the
// last test works only with them.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Plays a whole invasion. The first 500 ms bring the piece over the edge, since a hard drop sent
 * during the crossing would be refused. The next 1500 ms leave time for the fall, a portal passage
 * or a clear, and for the report to reach the sender.
 */
function dropOn(board: string, token: string, extra = {}) {
  const duel = createInvasionDuel(board);
  duel.invade(token, extra);
  duel.play(500);
  duel.steer('hard_drop');
  duel.play(1500);
  return duel;
}

describe('an invader', () => {
  it.each([1, 2])('is steered, lands and frees both players, each packet arriving %i times', (copies) => {
    const { ana, ben, line, invade, play, steer } = createInvasionDuel();
    // With two copies, a repeated packet must change nothing: a second landing report finds no
    // piece away any more, so it can't spawn another piece.
    line.copies = copies;
    invade('b');
    expect(ana.board.current).toBeNull();
    expect(ben.state.inbound?.activePiece).toMatchObject({ row: 5, col: 0, phase: 'entering' });
    expect(ben.page.querySelector('.versus-invasion-avatar-bubble')?.textContent).toBe('AD');
    // The piece is still crossing. Controls go out only in the controlling phase, so this one is
    // refused.
    expect(steer('right')).toBe(false);

    play(500);
    for (const action of ['right', 'rotate', 'hard_drop']) steer(action);
    play(500);
    expectBoard(ben.board.grid, ". b>' . .");
    expect(ben.board.grid[13][1]?._versusInvasionOwnerId).toBe('ana');
    // Column 2 is where a new piece starts. A piece given back would stand in column 3, the edge
    // it left by.
    expect(ana.board.current?.col).toBe(2);
    expect([ana.state.outbound, ben.state.inbound]).toEqual([null, null]);
    expect(ben.page.querySelector('.versus-invasion-avatar-bubble')).toBeNull();
  });

  // Column 31 lies far beyond a board of four columns, so the invader goes as far as column 3. The
  // victim's own piece is held there in row 9, and the invader stops in row 8, right above it.
  it('walks to a column picked during the crossing, and stops on the piece of the victim', () => {
    const { ana, ben, invade, play, steer } = createInvasionDuel();
    ben.hold('c', 9, 3);
    invade('b');
    Object.assign(ana.state.outbound ?? {}, { pointerTargetCol: 31 });
    play(800);
    steer('fast_on');
    play(200);
    expect(ben.invasion._versusInvasionGravityBlockers()).toEqual([{ row: 8, col: 3 }]);
  });

  // Row 12 of column 0 is taken, while rows 11 and 13 are free and equally near. The expected 11
  // settles the tie in favour of the upper one.
  it('enters at the nearest free row, the upper one first', () => {
    const { ben, invade } = createInvasionDuel('= . . .\n. . . .');
    invade('b', {}, 12);
    expect(ben.state.inbound?.activePiece?.row).toBe(11);
  });

  // The first board fills rows 11 to 13. The invader falls into the portal in row 11 of column 0,
  // comes out in row 12 of column 3 and lands below it in row 13. Both portals are used up on the
  // way, so neither is left in the expected board.
  it.each([
    ['comes out of the other portal', 'P . . .\n= . . P\n= . . .', "= . . .\n= . . b'"],
    ['is gone in a portal without exit', 'P . . .', '. . . .'],
  ])('%s', (_, before, after) => {
    const { ana, ben } = dropOn(before, 'b');
    expectBoard(ben.board.grid, after);
    // Even an invader that vanishes counts as landed. Otherwise its sender would go on waiting
    // without a piece.
    expect(ana.board.current).not.toBeNull();
  });

  it('waits for a portal that a turn of the board still brings down', () => {
    const { ben, invade, play, steer } = createInvasionDuel('P . . .\n= . . P\n= . . .');
    const portal = ben.board.grid[11][0]!;
    // The portal counts as still falling, and a cascade is under way. The invader, though already
    // hard dropped, has to rest in row 10, right above the portal, with no portal animation begun.
    portal._boardFlipFall = {};
    ben.levelState.resolvingCombo = ben.ports._newCascadeState();
    invade('b');
    play(500);
    steer('hard_drop');
    play(500);
    expect(ben.state.inbound?.activePiece).toMatchObject({ row: 10, portalAnim: null });
    // Once both marks are gone the same piece goes through without another key, and the result is
    // the same as with a portal that was at rest from the start.
    portal._boardFlipFall = undefined;
    ben.levelState.resolvingCombo = null;
    play(1500);
    expectBoard(ben.board.grid, "= . . .\n= . . b'");
  });

  // The expected cells show what the crossing converts: a mystery piece lands as its target type
  // 4, and a gear sent with a turn count of 100 arrives with 4.
  it.each([
    ['An', {}, { type: ANVIL_TYPE, kind: 'anvil', anvilStrength: 1 }],
    ['?', { mysteryTargetType: 4 }, { type: 4, obj: { userData: { versusInvader: true } } }],
    [
      '*',
      {
        type: blockIdToIndex('steampunk_gear'),
        portalSourceCell: { ...drawnCell('*'), _gearTurnCount: 100 },
      },
      { kind: 'steampunk_gear', gravity: true, _gearTurnCount: 4, _dropped: false },
    ],
  ])('%s lands as its own kind of cell', (token, extra, cell) => {
    expect(dropOn('. . . .', token, extra).ben.board.grid[13][0]).toMatchObject(cell);
  });

  it('comes to rest on the blocks that have filled its column, and crushes none', () => {
    const { ben, invade, play } = createInvasionDuel();
    invade('b');
    play(600);
    // Rows 4 to 13 fill up while the piece is in the air, so the only place left for it is on top,
    // in row 3. The expected picture therefore has eleven rows: the invader and ten untouched
    // blocks.
    for (let row = 4; row < 14; row++) ben.board.grid[row][0] = drawnCell('=');
    play(1000);
    expectBoard(ben.board.grid, ["b' . . .", ...Array(10).fill('= . . .')].join('\n'));
  });

  // Here only rows 4 and 5 are filled, with free cells below. Type 1, the invader's, in the bottom
  // row proves that it wasn't stopped or pushed up by them.
  it('falls on below blocks that a turn of the board has left in its place for a moment', () => {
    const { ben, invade, play } = createInvasionDuel();
    invade('b');
    play(600);
    for (const row of [4, 5]) ben.board.grid[row][0] = drawnCell('a');
    play(10_000);
    expect(ben.board.grid[13][0]).toMatchObject({ type: 1 });
  });

  it('leaves no picture of the item on which it lands', () => {
    const { ben, invade, play } = createInvasionDuel('Gb . . .');
    const item = drawnCell('Gb');
    // The item is replaced by one whose object is known to be in the scene. Without that, the
    // missing parent at the end would prove nothing.
    ben.board.grid[13][0] = item;
    ben.ports.scene.add(item.obj);
    invade('b', {}, 12);
    play(2500);
    expectBoard(ben.board.grid, "b' . . .");
    expect(item.obj.parent).toBeNull();
  });

  // The invader lands beside its match and both clear. The victim's cascade scores 0, because the
  // points belong to the sender.
  it('scores for its sender, once', () => {
    const { ana, ben, line, deliver } = dropOn('. b . .', 'b');
    const cascade = ben.levelState.resolvingCombo;
    expectBoard(ben.board.grid, '. . . .');
    expect(cascade).toMatchObject({ score: 0, suppressJackpot: true });
    expect(ana.board.current).not.toBeNull();
    const sent = cascade && ben.invasion._deliverVersusInvasionAwards(cascade, 2, 2);
    // The score packet now arrives twice, yet the sender's total must equal the amount sent, not
    // double it.
    line.copies = 2;
    deliver();
    expect(sent).toBeGreaterThan(0);
    expect(ana.told.score).toBe(sent);
  });

  // In the first half the invader lands straight on a skull. In the second it has already settled
  // on an empty board, and the skull is handed to the check as an argument, so the board is empty
  // once the cell has died.
  it('kills its sender on a skull, at landing or long after', () => {
    const now = dropOn('S . . .', 'b');
    expectBoard(now.ben.board.grid, 'S . . .');
    expect(now.ana.told.gameOver).toHaveBeenCalledOnce();
    expect(now.ben.told.gameOver).not.toHaveBeenCalled();

    const { ana, ben, play } = dropOn('. . . .', 'b');
    const cell = ben.board.grid[13][0] ?? drawnCell('b');
    expect(ben.invasion._resolveSettledVersusInvaderSkullDeath(cell, drawnCell('S'))).toBe(true);
    play(3000);
    expectBoard(ben.board.grid, '. . . .');
    expect(ana.told.gameOver).toHaveBeenCalledOnce();
  });
});

describe('the attacker', () => {
  it('keeps the card while the rival does not play, and gets it back when both attack at once', () => {
    const { ana, ben, deliver } = createInvasionDuel();
    ana.meta[4] = 1;
    expect(ana.invasion._sendVersusInvasionCard(1, 'card')).toBe(false);
    ana.meta[4] = 0;
    // Both cards are sent before anything is delivered, so each player has a portal out when the
    // other's request comes in. Both requests are refused, and each refusal gives the card back
    // with its id.
    for (const { invasion } of [ana, ben]) invasion._sendVersusInvasionCard(1, 'card');
    deliver();
    for (const { state, told } of [ana, ben]) {
      expect(state.outbound).toBeNull();
      expect(told.award.mock.calls).toEqual([[{ type: 'card', cardId: 'card', payload: {} }]]);
    }
  });

  // With all 14 rows of the entry column taken there is no free row, so the rival refuses. The
  // second crossing succeeds only because the refusal cleared the piece that was away and took it
  // off the portal's count.
  it('gets the piece back as it was from a full column, and may try again', () => {
    const { ana, invade } = createInvasionDuel(Array(14).fill('= . . .').join('\n'));
    invade('?', { mysteryTargetType: 4, _rotation: 90, lucky: true });
    expect(ana.board.current).toMatchObject({ row: 5, col: 3, mysteryTargetType: 4, _rotation: 90 });
    expect(ana.board.current?.obj.userData.luckyGlow).toBe(true);
    expect(ana.invasion._beginVersusInvasionCross('right')).toBe(true);
  });

  it.each(['board exchange', 'world shift', 'level won'] as const)(
    'gets the piece back from a rival held by a %s',
    (hold) => {
      const { ana, ben, invade } = createInvasionDuel();
      ben.holds.push(hold);
      invade('b');
      expect([ana.board.current?.type, ben.state.inbound?.activePiece]).toEqual([1, null]);
    },
  );

  // The rival's hold is lifted after 150 ms, so a second crossing would be accepted if one were
  // tried. With the key towards the edge the piece must stay in column 3; with the other it walks
  // from 3 to 1.
  it.each([
    ['towards the edge pushes a returned piece out no second time', 1, 3],
    ['the other way goes on to move a returned piece', -1, 1],
  ] as const)('a key that is held %s', (_, direction, col) => {
    const { ana, ben, invade, play } = createInvasionDuel();
    ben.holds.push('board exchange');
    ana.keys.startMove(direction);
    invade('b');
    play(150);
    ben.holds.length = 0;
    play(150);
    expect([ana.board.current?.col, ben.state.inbound?.activePiece]).toEqual([col, null]);
  });

  it('plays on when the rival wins the level, or dies, under a piece in the air', () => {
    const { ana, ben, invade, play } = createInvasionDuel();
    invade('b');
    play(1000);
    ben.holds.push('level won');
    play(100);
    // Type 0 is the next piece, type 1 the one that was sent. The attacker gets a new piece here,
    // not the old one back.
    expect([ana.state.outbound, ben.state.inbound, ana.board.current?.type]).toEqual([null, null, 0]);

    const other = createInvasionDuel();
    other.invade('b');
    other.play(1000);
    other.ben.invasion._clearVersusInvasionState({ notify: true });
    other.play(100);
    expect(other.ana.board.current?.type).toBe(0);
  });

  // Filling rows 6 to 13 leaves row 5 free, so the piece returns there. Filling from row 4 pushes
  // it up to row 3. From row 0 nothing is free, so the restore fails and the next piece starts in
  // column 2.
  it.each([
    ['where it left', 6, { type: 1, row: 5, col: 3 }],
    ['on top of blocks that have risen there', 4, { type: 1, row: 3, col: 3 }],
    ['not at all when its column is full', 0, { type: 0, col: 2 }],
  ])('gets an unanswered piece back after 5 s, %s', (_, top, piece) => {
    const { ana, line, invade, play } = createInvasionDuel();
    line.loses = ({ kind }) => kind === 'invasion_piece';
    invade('b');
    // 4.7 s is just short of the limit, and another 0.6 s takes the wait past 5 s.
    play(4700);
    expect(ana.board.current).toBeNull();
    for (let row = top; row < 14; row++) ana.board.grid[row][3] = drawnCell('=');
    play(600);
    expect(ana.board.current).toMatchObject(piece);
    expect(ana.told.notices).toContain('versus.invasionBlocked');
  });

  // An accepted piece may have landed over there, so the attacker gets the next piece, type 0, and
  // never the same one again. The waits add up to 31.5 s.
  it('writes an accepted piece off after 30 s', () => {
    const { ana, invade, play } = createInvasionDuel();
    invade('b');
    play(28_000, { bensGameRuns: false });
    expect(ana.board.current).toBeNull();
    play(3500, { bensGameRuns: false });
    expect(ana.board.current).toMatchObject({ type: 0, col: 2 });
    expect(ana.state.outbound).toBeNull();
  });

  it('hears a lost outcome again, even from the next level of the victim', () => {
    const { ana, ben, line, invade, play } = createInvasionDuel();
    line.loses = ({ kind }) => kind === 'invasion_outcome';
    invade('b', {}, 13);
    play(2000);
    // The victim's state is cleared while its report is still unheard. The attacker can go on only
    // if that report outlives the clearing and is sent again.
    ben.invasion._clearVersusInvasionState({ preservePendingOutcomes: true });
    expect(ana.board.current).toBeNull();
    line.loses = () => false;
    play(1200);
    expect(ana.board.current).not.toBeNull();
    play(26_000);
    expect(ben.state.pendingOutcomes.size).toBe(0);
  });

  // The limits are inclusive at 1,000,000,000, and zero is refused. The last case has acceptable
  // points and the right portal, but doesn't come from the invaded rival.
  it.each([
    ['ben', 1_000_000_000, true],
    ['ben', 1_000_000_001, false],
    ['ben', 0, false],
    ['eve', 10, false],
  ])('takes from %s a score of %i: %s', (from, points, taken) => {
    const { ana, invade } = createInvasionDuel();
    invade('b');
    const report = { id: 'x', kind: 'invasion_score', portalId: ana.state.outbound?.portalId, points };
    expect(ana.invasion._receiveVersusInvasionOutcome(report, { from })).toBe(taken);
  });
});

it('counts a portal down on both pages, warns, and leaves nothing behind', () => {
  const { ana, ben, play } = createInvasionDuel();
  const counters = (page: Document) =>
    [...page.querySelectorAll('.versus-invasion-counter')].map(({ textContent }) => textContent);
  ana.invasion._sendVersusInvasionCard(3);
  play(5600);
  // After 5.6 s both pages show the same 15 s. Three pieces were asked for, yet the counter reads
  // 0/1.
  expect(counters(ana.page)).toEqual(Array(2).fill('versus.invasionCounterOut 0/1 · 15s'));
  expect(counters(ben.page)).toEqual(Array(2).fill('versus.invasionCounterIn 0/1 · 15s'));
  expect(ana.page.querySelector('button')?.disabled).toBe(true);
  play(11_000);
  expect(ben.page.body.className).toBe('versus-invasion-inbound versus-invasion-warning');
  play(5500);
  for (const { page, state } of [ana, ben]) {
    expect([counters(page), page.body.className, state.outbound, state.inbound]).toEqual([
      [],
      '',
      null,
      null,
    ]);
  }
  expect(ana.page.querySelector('button')?.disabled).toBe(false);
  // No timer may outlive the portal, on either side.
  expect(vi.getTimerCount()).toBe(0);
});
