/*
 * Drives the hallucination session by hand through tick, without a stage, canvas or frame, so that
 * the checks concern the falling piece, the next type, the morph class and the time left. The
 * setup keeps these in plain objects that a test can read, or alter between two ticks.
 */
import { OrthographicCamera, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { findFrontMesh } from '../../game/blocks/gear/front-mesh';
import { showPieceTurn } from '../../game/blocks/gear/piece-turn';
import { drawnCell } from '../../game/board/board-drawing.fixture';
import { landedCell } from '../../game/board/landing-cell';
import type { FallingPiece } from '../../game/piece/types';
import { BRICK_BLOCK_TYPE } from '../../rules/block-table';
import type { VersusHallucinationDeps } from '../card-attack-types';
import { createVersusHallucinationSession } from './hallucinations';

/**
 * With random fixed at 0, a change takes the first listed type that differs from the present one:
 * of 0, 1 and 2, a next type of 1 becomes 0, and 0 later becomes 1.
 */
function setup(types = [0, 1, 2]) {
  const classes = new Set<string>();
  const piece = {
    ...drawnCell('B'),
    row: 0,
    col: 0,
    vy: 6.5,
    mysteryTargetType: 3,
  } as unknown as FallingPiece;
  const state = { next: 1, running: true, piece };
  const classList = {
    add: (name: string) => classes.add(name),
    remove: (name: string) => classes.delete(name),
  };
  const faces = { _setBlockVisualRotation: vi.fn(), _setGearIndicatorOnCell: vi.fn() };
  const session = createVersusHallucinationSession({
    allowed: () => true,
    running: () => state.running,
    allowedDurations: () => [15, 30, 45],
    stage: () => null,
    canvas: () => null,
    frame: () => null,
    morphClassTarget: () => ({ classList }) as unknown as HTMLElement,
    camera: () => new OrthographicCamera(),
    rectToBodyRect: vi.fn() as unknown as VersusHallucinationDeps['rectToBodyRect'],
    Vector3,
    types: () => types,
    random: () => 0,
    nextType: () => state.next,
    setNext: (type) => {
      state.next = type;
    },
    refreshNext: vi.fn(),
    current: () => state.piece,
    createBlock: () => drawnCell('a').obj,
    addObject: vi.fn(),
    removeObject: vi.fn(),
    replaceGhost: vi.fn(),
    showTurn: () => showPieceTurn(faces, { current: state.piece, ghostObj: null }),
  });
  return { session, state, classes, faces };
}

test('the falling piece and the next one really turn into others, every three seconds of play', () => {
  const { session, state, classes } = setup();
  expect([session.start(20), session.start(15)]).toEqual([false, true]);
  // The swap waits for half of the 0.15 second morph: 0.05 is too early, 0.1 is past it, and 0.15
  // ends the morph and removes its class.
  session.tick(0.05);
  expect(state.next).toBe(1);
  session.tick(0.05);
  expect([state.next, state.piece.type, state.piece.mysteryTargetType]).toEqual([0, 0, undefined]);
  session.tick(0.05);
  expect(classes.size).toBe(0);
  // Brings the play time to 3 seconds, which opens the second morph; the 0.1 after it passes that
  // morph's half.
  session.tick(2.85);
  session.tick(0.1);
  expect([state.next, state.piece.type]).toEqual([1, 1]);
});

test('a piece that has come since then is left alone, and a pause costs no time', () => {
  const { session, state } = setup();
  session.start(15);
  // A copy is another object, and the session goes by identity, not by equal fields.
  const later = { ...state.piece, type: 7 };
  Object.assign(state, { piece: later, next: 5 });
  session.tick(0.1);
  expect([later.type, state.next]).toEqual([7, 5]);
  state.running = false;
  session.tick(100);
  state.running = true;
  expect(session.secondsRemaining).toBeCloseTo(14.9);
  // Restoring accepts 20, which start refuses, because it only has to lie within the longest
  // duration, 45.
  session.restore(20);
  expect([session.active, session.secondsRemaining]).toEqual([true, 20]);
  session.tick(20);
  expect(session.active).toBe(false);
});

test('a turned piece shows its turn on the new face', () => {
  const { session, state, faces } = setup();
  state.piece._rotation = 90;
  session.start(15);
  session.tick(0.1);
  // Read after the tick, so obj is the new block; the turn has to be shown once the piece holds
  // it.
  const { obj, type } = state.piece;
  expect(faces._setBlockVisualRotation.mock.calls).toEqual([[obj, findFrontMesh(obj), Math.PI / 2]]);
  expect(faces._setGearIndicatorOnCell.mock.calls).toEqual([[{ type, obj }, true]]);
});

test('a brick that came out of a portal and turned into a symbol lands as that symbol alone', () => {
  const { session, state } = setup();
  const { piece } = state;
  piece.type = BRICK_BLOCK_TYPE;
  piece.portalSourceCell = { kind: 'brick', resistance: 2, obj: piece.obj };
  session.start(15);
  session.tick(0.1);
  const cell = landedCell(piece, { createFixedObstacleCell: vi.fn() });
  expect(cell).toEqual({ type: 0, obj: piece.obj, _dropped: true });
});
