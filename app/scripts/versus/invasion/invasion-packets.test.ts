/*
 * Checks that packets from another player are refused when a key field is wrong, and brought into
 * bounds when a lesser detail is. `check` changes single fields of a packet that is otherwise
 * valid, so a failing case points at the field it names.
 */
import { expect, it } from 'vitest';
import { BLOCK_DEFS } from '../../rules/block-table';
import {
  isVersusInvasionTransferType,
  normalizeVersusInvasionControl,
  normalizeVersusInvasionOpen,
  normalizeVersusInvasionPiece,
} from './invasion-packets';

const ids = { portalId: 'a'.repeat(36), pieceId: 'B'.repeat(36) };
const check = (fields: object) =>
  normalizeVersusInvasionPiece(
    { ...ids, side: 'left', row: 3, typeId: 'brick', ...fields },
    { rows: 14, cols: 8 },
  );

// Row 14 is one past the end of a board with rows 0 to 13. `constructor` exists on every plain
// object, so a careless lookup by name would accept it.
it.each([
  { typeId: 'random_item' },
  { typeId: 'constructor' },
  { typeId: 3 },
  { side: 'up' },
  { row: 14 },
  { row: null },
  { pieceId: 'short' },
])('refuses a piece with %o', (fields) => expect(check(fields)).toBeNull());

// Bad details don't cost the piece: 5,000,000 ms is cut to 3,600,000, and an unknown colour is
// dropped.
it.each([
  [{ rotation: -90 }, { rotation: 270 }],
  [
    { anvilStrength: 100, lucky: 1 },
    { anvilStrength: 64, lucky: false },
  ],
  [{ mysteryTargetId: 'steel' }, { mysteryTargetType: undefined }],
  [
    { obstacleState: { curseElapsedMs: 5e6, brickColor: 'Red' } },
    { obstacleState: { curseElapsedMs: 3_600_000, brickColor: undefined } },
  ],
  [{ obstacleState: { brickColor: 'dark_green' } }, { obstacleState: { brickColor: 'dark_green' } }],
])('brings %o into bounds', (fields, piece) => expect(check(fields)).toMatchObject(piece));

it('takes one piece for a portal, columns up to 31, and only real types', () => {
  expect(normalizeVersusInvasionOpen({ ...ids, maxPieces: 2 })).toBeNull();
  expect(normalizeVersusInvasionControl({ ...ids, action: 'target_col', col: 32 })).toBeNull();
  expect(normalizeVersusInvasionControl({ ...ids, action: 'target_col', col: 31 })).toMatchObject({
    col: 31,
  });
  // The length is one past the last valid index.
  expect([BLOCK_DEFS.length, 2.5, -8, -1, -12].filter(isVersusInvasionTransferType)).toEqual([-1, -12]);
});
