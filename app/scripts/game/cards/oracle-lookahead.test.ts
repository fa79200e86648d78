/*
 * Runs the lookahead session on a plain array and a counter in place of a game. The counter
 * numbers each piece taken from the forecast, so the array tells which pieces were drawn and in
 * what order. Adding and removing ignore the cards; only a sync reads them.
 */
import { expect, test, vi } from 'vitest';
import { cardFamilyId } from './card-families';
import { createOracleLookaheadSession } from './oracle-lookahead';
import type { ActiveCard } from './types';

function oracle() {
  const shown: number[] = [];
  const activeCards: ActiveCard[] = [];
  let nextPiece = 0;
  const refresh = vi.fn();
  const session = createOracleLookaheadSession({
    queue: () => shown,
    activeCards: () => activeCards,
    familyId: cardFamilyId,
    limit: () => 3,
    consumeForecast: () => ({ type: nextPiece++, lucky: false }),
    ensureForecasts: () => {},
    push: ({ type }) => void shown.push(type),
    pop: () => void shown.pop(),
    refresh,
  });
  return { ...session, shown, activeCards, refresh };
}

test('each card shows one piece more, up to three, and no piece of the sequence is lost', () => {
  const { add, remove, shown, refresh } = oracle();
  expect([add(), add(), add(), add()]).toEqual([true, true, true, false]);
  expect(shown).toEqual([0, 1, 2]);
  expect(refresh).toHaveBeenCalledTimes(3);
  expect([remove(), remove(), remove(), remove()]).toEqual([true, true, true, false]);
  // Pieces 0 to 2 left the forecast when they were first shown, so this one is 3.
  expect(add()).toBe(true);
  expect(shown).toEqual([3]);
});

test('the forecast follows the cards in effect', () => {
  const { sync, shown, activeCards } = oracle();
  const card = { id: 'oracle_peek_3', levelsRemaining: 4 };
  // Only the first counts: the second is still pending, and the third is of another family.
  activeCards.push(card, { ...card, pendingActivation: true }, { id: 'luck_1', levelsRemaining: 2 });
  sync();
  expect(shown).toEqual([0]);
  // The same card counts once per copy, so three copies alone reach the limit of 3.
  activeCards.push(card, card, { id: 'oracle_peek_perm', levelsRemaining: 0 });
  sync();
  expect(shown).toEqual([0, 1, 2]);
  activeCards.length = 0;
  sync();
  expect(shown).toEqual([]);
});
