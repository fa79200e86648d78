/*
 * Checks how two games keep one falling piece each in step: what a piece tells the partner, how
 * the copy of his piece moves, and what happens when the two meet in the air. The fixtures give
 * one player, or a pair with a clock, an outbox and a log on either side. Packets wait in the
 * outbox until a test hands them over, so it can look at both boards before and after the news,
 * and let a packet come late or twice.
 */
import { describe, expect, it } from 'vitest';
import { ANVIL_TYPE, BLOCK_DEFS } from '../../../rules/block-table';
import { coopPair, coopPlayer, fallingPiece } from '../coop-player.fixture';
import { coopAirFallMultiplier } from './air-contact';

const STATE = {
  kind: 'coop_piece_state',
  pieceId: 'bo:1',
  seq: 5,
  type: 0,
  row: 2,
  col: 1,
  vy: 4,
  speed: 10,
};

describe("the partner's piece", () => {
  it('follows the newest state, and gives way to the next piece', () => {
    const { receive, peerPiece, scene } = coopPlayer(0);
    receive(STATE);
    // A repeated or older sequence number is answered with true, but its column 2 is not taken.
    for (const seq of [5, 3]) expect(receive({ ...STATE, seq, col: 2 })).toBe(true);
    expect(peerPiece.piece?.col).toBe(1);
    receive({ ...STATE, seq: 6, vy: 1 });
    peerPiece.update(0.1);
    // The packet moved the piece from 4 to 1 and the update took 10 × 0.1 = 1 more, yet previousVy
    // still holds the 4 from before the packet.
    expect(peerPiece.piece).toMatchObject({ previousVy: 4, vy: 0 });
    // Sequence numbers are compared only within one piece: seq 1 of a new piece wins over seq 6 of
    // the old one, whose picture must leave the scene.
    receive({ ...STATE, pieceId: 'bo:2', seq: 1 });
    expect(scene.children.map(({ scale }) => scale.x)).toEqual([0.18]);
  });

  it.each([
    { pieceId: '' },
    { type: -8 },
    { type: BLOCK_DEFS.length },
    { col: 4 },
    { row: 14 },
    { vy: null },
    { seq: 'x' },
  ])('refuses a state with %o', (fault) => {
    const { receive, peerPiece } = coopPlayer(0);
    expect([receive({ ...STATE, ...fault }), peerPiece.piece]).toEqual([false, null]);
  });

  it('catches up 150 ms at most, and never the time for which it was held', () => {
    const { receive, peerPiece, world } = coopPlayer(0);
    // A delay of 400 ms counts as 150: 4 - 10 × 0.15 = 2.5. The 4.6 s until the first update add
    // nothing, and the next one falls by the 20 ms of the clock, 0.2 cells, not by the 0.1 s it is
    // given.
    world.now = 400;
    receive({ ...STATE, sentAt: 0 });
    world.now = 5000;
    peerPiece.update(0);
    expect(peerPiece.piece?.vy).toBeCloseTo(2.5);
    world.now += 20;
    peerPiece.update(0.1);
    expect(peerPiece.piece?.vy).toBeCloseTo(2.3);
  });

  it('runs out of brake within a step, and stops on its floor', () => {
    const { receive, peerPiece } = coopPlayer(0);
    // The brake lasts 0.5 / 10 = 0.05 s, in which the piece falls 0.5 at speed 10. The other 0.05
    // s run at speed 20 and take 1 more, which gives 2.5. The next step would end at 0.5, so the
    // floor at 1.5 stops it.
    receive({ ...STATE, coopBraking: true, coopBrakeRate: 10, coopBrakeRemaining: 0.5, floorY: 1.5 });
    peerPiece.update(0.1);
    expect(peerPiece.piece).toMatchObject({ vy: 2.5, speed: 20, coopBraking: false });
    peerPiece.update(0.1);
    expect(peerPiece.piece).toMatchObject({ vy: 1.5, row: 5 });
  });
});

it("a match in the air counts for both, and the partner's late states don't bring his piece back", () => {
  const { ana, bo } = coopPair({}, { col: 1 });
  ana.contact.horizontal(1);
  // At this point bo hasn't heard of the match and still reports his piece as falling.
  bo.broadcast(true);
  for (const state of bo.outbox.splice(0)) ana.receive(state);
  expect(ana.peerPiece.piece).toBeNull();
  // His piece lands before he hears of it.
  bo.state.localPieceId = '';
  // Every packet comes twice and the award still counts once. With no piece id left to fit the
  // news, the current piece of bo stays where it is.
  for (const packet of ana.outbox.splice(0)) for (const copy of [packet, packet]) bo.receive(copy);
  expect([ana.log, bo.log, bo.gameBoard.current]).toEqual([['award 0'], ['award 0'], expect.anything()]);
});

it('a piece that is lost in the air lets go of the column that stands on it', () => {
  const { ana, bo, deliver } = coopPair({}, { col: 1, pickupGravityActive: true });
  ana.contact.horizontal(1);
  deliver();
  // The column has to be let go before the award, and only on the side whose piece carried it.
  expect([ana.log, bo.log]).toEqual([['award 0'], ['column falls', 'award 0']]);
});

describe('the broadcast', () => {
  it('speaks on a change or a heartbeat, and tries again after a refusal', () => {
    const { spawn, broadcast, world, outbox } = coopPlayer(0);
    const piece = spawn();
    world.now = 1399;
    expect(broadcast()).toBe(false);
    world.now = 1400;
    broadcast();
    // The game is offline for this change, so seq 3 is used up and lost. The next call sends the
    // same change as seq 4, which shows that a refused message isn't remembered as sent.
    Object.assign(piece, { lockTimer: 0.1, coopBraking: true });
    world.online = false;
    broadcast();
    world.online = true;
    broadcast();
    expect(outbox).toMatchObject([
      { eventId: 'ana:1:1', motion: 'fall', speed: 2, reconciliation: false },
      { seq: 2, reconciliation: true },
      { seq: 4, motion: 'hold', speed: 0, coopBraking: false },
    ]);
  });
});

describe('contact in the air', () => {
  it.each([true, false])('awards a match once on each side; seen by both: %s', (both) => {
    const { ana, bo, deliver } = coopPair({ type: 4 }, { type: 4, col: 1, vy: 3.9 });
    expect(ana.contact.vertical()).toBe(true);
    // Here bo finds the match by himself before the news comes, so the packet that follows must
    // not award it again.
    if (both) expect(bo.contact.horizontal(-1)).toBe('consumed');
    deliver();
    for (const { log, gameBoard, peerPiece } of [ana, bo]) {
      expect([log, gameBoard.current, peerPiece.piece]).toEqual([['award 4'], null, null]);
    }
  });

  // Straight above, exactly one cell apart is a match. One column aside, 0.99 of a cell apart is
  // not, and two columns aside are too far even at one height. The fall from 6 to 0 counts because
  // its path passes 3, though neither end is near it.
  it.each([
    [0, 4, 4, true],
    [1, 3.99, 3.99, false],
    [2, 3, 3, false],
    [1, 6, 0, true],
  ])('like pieces %i columns apart, falling from %f to %f past 3: %s', (col, fromY, vy, matched) => {
    expect(coopPair({ vy }, { col }).ana.contact.vertical(fromY)).toBe(matched);
  });

  it('pushes the partner aside, but not into a block or off the board', () => {
    const free = coopPair({ col: 1 }, { type: 1, col: 2, lockTimer: 0.2 });
    expect(free.ana.contact.horizontal(1)).toBe('moved');
    free.deliver();
    expect(free.boPiece).toMatchObject({ col: 3, vy: 3, lockTimer: 0, pushSlideX: true });

    // A push to the right would put bo into the block in column 2, and one to the left would put
    // ana at column -1. A blocked push sends nothing.
    const { ana, bo } = coopPair({ vy: -6 }, { type: 1, col: 1, vy: -6 }, '. . a .');
    expect([ana.contact.horizontal(1), bo.contact.horizontal(-1)]).toEqual(['blocked', 'blocked']);
    expect([...ana.outbox, ...bo.outbox]).toEqual([]);
  });

  it('carries the upper piece on the lower one, and leaves the lower one alone', () => {
    const { ana, bo, anaPiece, boPiece } = coopPair({ vy: 3.5 }, { type: 1 });
    anaPiece.lockTimer = 0.2;
    // The fall from 4.2 to 3.5 would end inside the piece at 3, so the upper one is set back to 3
    // + 1 = 4. The same check made by the lower piece changes nothing.
    ana.contact.vertical(4.2);
    bo.contact.vertical(3.1);
    expect(anaPiece).toMatchObject({ vy: 4, lockTimer: 0, _coopContactSpeed: 2 });
    expect([boPiece.vy, boPiece._coopContactSpeed]).toEqual([3, undefined]);
  });

  it('holds on an anvil, and knocks no more often than every 260 ms', () => {
    const { ana } = coopPair({ type: ANVIL_TYPE, vy: 3.9 }, { type: ANVIL_TYPE });
    // Contact holds at all three times, but only 0 and 261 tilt: exactly 260 ms after the last
    // knock is still too soon.
    for (const now of [0, 260, 261]) {
      ana.world.now = now;
      expect(ana.contact.vertical()).toBe(true);
    }
    expect(ana.log).toEqual(['tilt 1', 'tilt 1']);
  });

  it('of two anvils at one height, holds only that of the second player, and says so', () => {
    // Heights of 3 and 2.995 count as equal, so the player index decides. After a full second the
    // copy on ana's side hasn't moved, because the state that bo sent carries speed 0.
    const { ana, bo, deliver } = coopPair({ type: ANVIL_TYPE }, { type: ANVIL_TYPE, vy: 2.995 });
    expect([ana.contact.vertical(), bo.contact.vertical()]).toEqual([false, true]);
    bo.broadcast();
    deliver();
    ana.peerPiece.update(1);
    expect(ana.peerPiece.piece).toMatchObject({ vy: 2.995, speed: 0 });
  });

  // The crush at 0 makes the new piece due at 180, so 179 is too early. A pause or hanging blocks
  // hold it back even then, and a lost game gets none. Finished missions are looked at before the
  // delay, so the last case needs no clock.
  it.each([
    [{ now: 179 }, false, '', []],
    [{ now: 180, paused: true }, false, '', []],
    [{ now: 180, blocksHang: true }, false, '', []],
    [{ now: 180 }, false, 'bo:2', []],
    [{ now: 180 }, true, '', []],
    [{ missionsDone: true }, false, '', ['coop-air-contact']],
  ])('replaces a crushed piece at %o, game lost: %s', (world, lost, pieceId, log) => {
    const { ana, bo, deliver } = coopPair({ type: ANVIL_TYPE, vy: 3.9 }, {});
    // The anvil isn't stopped by the piece that it crushes, hence false.
    expect(ana.contact.vertical()).toBe(false);
    deliver();
    Object.assign(bo.world, world);
    bo.state.gameOverActive = lost;
    bo.replacement.repair();
    expect([bo.state.localPieceId, bo.log]).toEqual([pieceId, log]);
  });

  // The partner is at height 0, so the second number is the distance. Within 0.01 the heights
  // count as equal and the second player is the one to slow down, even from just below: so one of
  // the two gives way, not both. A piece of the same type 3 cells above slows the lower one to
  // 0.88 while an air mission is open.
  it.each([
    [1, 0.5, 0, 0.65],
    [1, 1.02, 0, 1],
    [1, -0.5, 1, 1],
    [1, 0.01, 0, 1],
    [1, -0.01, 1, 0.65],
    [0, -3, 0, 0.88],
    [0, 0.5, 0, 1],
    [ANVIL_TYPE, 0.5, 0, 1],
  ])('beside type %i, %f higher, player %i falls at %f', (type, y, playerIndex, factor) => {
    const peer = { pieceId: 'bo:1', type, col: 1, vy: 0 };
    const fall = { active: true, local: fallingPiece(), anvilType: ANVIL_TYPE, pendingAirMission: true };
    expect(coopAirFallMultiplier({ ...fall, peer, y, playerIndex })).toBe(factor);
  });
});
