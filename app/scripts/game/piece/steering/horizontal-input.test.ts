/*
 * Checks sideways steering from the key press to the piece's column. The state, the capture rule,
 * the key handler and the listener session are tested alone with small fakes; reversal, board
 * flips, invasions and co-op contact run through a whole bench, whose ports are overridden for
 * each case. Several tests change a captured variable or object midway, so the later calls must
 * read it afresh.
 */
import { describe, expect, it } from 'vitest';
import { pieceBench } from '../piece.fixture';
import type { MoveDirection } from '../types';
import { createHorizontalInputState } from './horizontal-input-state';
import {
  canCaptureGameplayHorizontalInput,
  createGameplayHorizontalKeyHandler,
  createHorizontalInputSession,
} from './horizontal-key-capture';

describe('the remembered move', () => {
  it('survives an interruption for exactly the time that it had left', () => {
    let now = 1000;
    const before = createHorizontalInputState(() => now);
    before.currentLastDir = 1;
    before.queueBuffer(-1, 300);
    // Uses up 100 of the 300 ms, so the snapshot holds 200. The minute that follows lies between
    // saving and restoring and must cost nothing.
    now += 100;
    const saved = before.snapshot();
    now += 60000;
    const after = createHorizontalInputState(() => now);
    after.restore(saved);
    expect([after.currentLastDir, after.bufferedDir]).toEqual([1, -1]);
    now += 200;
    // Exactly at the new deadline the move is still valid; one millisecond later it is gone.
    expect(after.bufferExpired(true)).toBe(false);
    now += 1;
    expect(after.bufferExpired(true)).toBe(true);
    expect(after.snapshot()).toMatchObject({ bufferedDir: 0, bufferedRemainingMs: 0 });
  });
});

describe('reversed controls', () => {
  it('turn keys and pointers around, but only against rivals', () => {
    const bench = pieceBench('. . . . . . . .', {
      ports: { _versusAttackState: { reverseControlsActive: true, wallRise: null } },
    });
    // Eight columns make 7 the last one, so 8 and NaN both stand for no column.
    const answers = () => [
      bench._versusHorizontalInputDirection(1),
      bench._versusHorizontalInputTargetCol(0),
      bench._versusHorizontalInputTargetCol(8),
      bench._versusHorizontalInputTargetCol(Number.NaN),
    ];
    // The reversal is already active here, yet nothing turns around until the mode is versus.
    expect(answers()).toEqual([1, 0, -1, -1]);
    bench.modes.versus = true;
    // Column 0 mirrors to 7 − 0 = 7. The −1 answers stay, because the range is checked before
    // mirroring.
    expect(answers()).toEqual([-1, 7, -1, -1]);
  });
});

it('a piece is not steered while its board turns', () => {
  let turning = true;
  const bench = pieceBench('. . .', { piece: 'a', ports: { _boardFlipActive: () => turning } });
  bench.moveRight();
  expect(bench.piece.col).toBe(0);
  turning = false;
  bench.moveRight();
  expect(bench.piece.col).toBe(1);
});

describe('a piece on a rival’s board', () => {
  it('is steered instead of the one at home, and leaves over the edge', () => {
    // The cast lets the test set outbound to null later, on the same object that the bench holds.
    const invasion = { outbound: { phase: 'controlling' } as object | null, inbound: null };
    const crossings: string[] = [];
    const bench = pieceBench('. . .', {
      piece: 'a',
      ports: {
        _versusInvasionState: invasion,
        // push returns the new length, so this notes the side and accepts the crossing in one
        // expression.
        _beginVersusInvasionCross: (side: string) => crossings.push(side) > 0,
      },
    });
    bench.moveRight();
    bench.startFastDrop();
    bench.hardDrop();
    expect(bench.calls).toEqual(['steer right', 'steer fast_on', 'steer hard_drop']);
    // The piece at home took neither the step nor the fast drop.
    expect([bench.piece.col, bench.piece.fastDrop]).toEqual([0, false]);
    invasion.outbound = null;
    bench.moveLeft();
    bench.moveRight();
    // Left at column 0 is a crossing and leaves the column alone. Right starts from 0, which isn't
    // the right edge, so it is a plain step to 1.
    expect([crossings, bench.piece.col]).toEqual([['left'], 1]);
  });
});

describe('a partner beside the piece', () => {
  // Only `none` goes on to the usual check of the next column; `moved` steps without it, and the
  // other two end the move.
  it.each([
    ['consumed', 0],
    ['blocked', 0],
    ['moved', 1],
    ['none', 1],
  ] as const)('who answers %s leaves it in column %d', (contact, col) => {
    const bench = pieceBench('. . .', {
      piece: 'a',
      ports: { _coopBroadcastPieceState: () => {}, _coopPeerOverlaps: () => false },
      coopRules: {
        createCoopAirContactSession: () => ({ horizontal: () => contact, vertical: () => false }),
      },
    });
    bench.modes.coop = true;
    bench.moveRight();
    expect(bench.piece.col).toBe(col);
  });
});

describe('Left and Right', () => {
  // A state in which the keys are taken; each row below changes just what it tests.
  const playing = {
    running: true,
    paused: false,
    demo: false,
    startScreenHidden: true,
    adminBot: false,
    blockingOverlay: false,
    quickMessageActive: false,
    hasQuickMessages: false,
    ctrlKey: false,
    waitingForSpace: false,
    bonusPhase: null,
  };

  // Ctrl matters only together with quick messages, and a bonus phase blocks the keys until it is
  // `done`.
  it.each([
    [{}, true],
    [{ ctrlKey: true }, true],
    [{ ctrlKey: true, hasQuickMessages: true }, false],
    [{ bonusPhase: 'done' }, true],
    [{ bonusPhase: 'count' }, false],
    [{ paused: true }, false],
    [{ startScreenHidden: false }, false],
    [{ blockingOverlay: true }, false],
  ])('with %j belong to the board: %s', (state, taken) => {
    expect(canCaptureGameplayHorizontalInput({ ...playing, ...state })).toBe(taken);
  });

  it('move once for each press, in the direction that the controls mean', () => {
    const calls: string[] = [];
    const note = (name: string) => (dir?: unknown) => void calls.push(dir ? `${name} ${dir}` : name);
    const handle = createGameplayHorizontalKeyHandler({
      canMove: () => true,
      consume: () => calls.push('consume'),
      markKeyboardInput: () => {},
      // Reversed on purpose: ArrowRight has to end in a held −1 and a step to the left.
      inputDirection: (dir) => -dir as MoveDirection,
      setPortalSlideDirection: () => {},
      startHeldMove: note('hold'),
      moveLeft: note('left'),
      moveRight: note('right'),
    });
    const press = (key: string, repeat = false) => handle({ key, repeat } as KeyboardEvent);
    // The repeated press is consumed but moves nothing, which is why a lone `consume` closes the
    // list. The letter isn't even consumed.
    expect([press('ArrowRight'), press('ArrowRight', true), press('a')]).toEqual([true, true, false]);
    expect(calls).toEqual(['consume', 'hold -1', 'left', 'consume']);
  });

  it('are heard once while bound, and not after', () => {
    // A bare EventTarget is enough, since the session only adds and removes listeners.
    const page = new EventTarget();
    let heard = 0;
    const session = createHorizontalInputSession({
      document: page as Document,
      onKeyDown: () => void heard++,
    });
    const press = () => page.dispatchEvent(new Event('keydown'));
    session.bind();
    session.bind();
    press();
    session.release();
    press();
    // One press is heard despite two binds. A release that didn't match the capture flag of the
    // bind would leave the listener in place and give 2.
    expect([heard, session.active()]).toEqual([1, false]);
  });
});
