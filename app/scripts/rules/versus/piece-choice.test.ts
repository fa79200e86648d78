// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import {
  GOLD_STATUS_EVENT,
  nextPlayerPiece,
  rememberedPlayerPiece,
  rememberPlayerPiece,
  setPlayerGoldStatus,
} from './piece-choice';

// Stepping back from the pawn wraps to the last piece of the cycle, and a direction of 0 counts as
// forward. Without gold a king isn't in the cycle, so either direction leads to the pawn.
it.each([
  ['rook', 1, false, 'pawn'],
  ['pawn', -1, false, 'rook'],
  ['rook', 0, true, 'queen'],
  ['king', 1, true, 'pawn'],
  ['king', -1, false, 'pawn'],
])('steps from %s by %i (gold: %s) to %s', (piece, direction, gold, next) => {
  expect(nextPlayerPiece(piece, direction, gold)).toBe(next);
});

it('holds a queen back while gold is undecided, and takes her for good when it is lost', () => {
  const page = { window: window as RuntimeWindow, persistentStore: localStorage };
  const heard = vi.fn();
  window.addEventListener(GOLD_STATUS_EVENT, heard);
  rememberPlayerPiece(localStorage, 'ana', 'queen');
  // The pawn is only the answer for now: the store still holds the queen.
  expect(rememberedPlayerPiece(localStorage, 'ana')).toBe('pawn');
  // Only the first true is news: null equals the undecided start, the second true repeats, and 1
  // is no boolean.
  for (const gold of [null, true, true, 1]) setPlayerGoldStatus('ana', gold, page);
  expect(heard).toHaveBeenCalledOnce();
  expect(rememberedPlayerPiece(localStorage, 'ana')).toBe('queen');
  setPlayerGoldStatus('ana', false, page);
  // Read straight from the store, because the status change itself must have overwritten the
  // queen.
  expect(localStorage.getItem('qv_versus_piece:ana')).toBe('pawn');
});

it('keeps the choice for the run when the store is full', () => {
  // Still answers the older knight after the failed write, so the rook can only come from memory.
  const full = {
    getItem: () => 'knight',
    setItem() {
      throw new Error('Full');
    },
  };
  rememberPlayerPiece(full, 'ben', 'rook');
  expect(rememberedPlayerPiece(full, 'ben')).toBe('rook');
});
