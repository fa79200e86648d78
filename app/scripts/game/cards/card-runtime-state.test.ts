/*
 * Exercises the cards' state by itself, without a card system around it. A snapshot shares its
 * lists with the state, so the first test follows the order that a suspended game needs: snapshot,
 * detach, play on, restore.
 */
import { expect, test } from 'vitest';
import { bindCardRuntimeState, CARD_COUNTERS, createCardRuntimeState } from './card-runtime-state';

test('a game that a match interrupts keeps its cards', () => {
  const state = createCardRuntimeState();
  const ports = bindCardRuntimeState({}, state);
  state.activeCards.push({ id: 'luck_1', levelsRemaining: 1 });
  ports._cardLuckCount = 2;
  const saved = state.snapshot();

  // Without this the push below would land in the saved list too, since the snapshot holds the
  // same array.
  state.detach();
  state.resetEffects();
  state.activeCards.push({ id: 'bull_1', levelsRemaining: 1 });
  expect(saved.activeCards).toHaveLength(1);

  state.restore(saved);
  expect(state.activeCards).toEqual([{ id: 'luck_1', levelsRemaining: 1 }]);
  expect(state.luckCount).toBe(2);
  // Cards reach the restored counters, not those of the time when they were made.
  ports._cardLuckCount++;
  expect(state.luckCount).toBe(3);
  expect(ports._lookaheadQueue).toBe(state.lookaheadQueue);
});

test('sixteen counters go back to nothing, the lists stay', () => {
  const state = createCardRuntimeState();
  expect(CARD_COUNTERS).toHaveLength(16);
  for (const counter of CARD_COUNTERS) state[counter] = 3;
  state.activeCards.push({ id: 'x', levelsRemaining: 0 });
  state.resetEffects();
  expect(CARD_COUNTERS.every((counter) => state[counter] === 0)).toBe(true);
  expect(state.activeCards).toHaveLength(1);
});

test('older and broken saves give sound values', () => {
  const state = createCardRuntimeState();
  // On restore -3 is raised to 0 by `Math.max`, and undefined turns into NaN and then into 0.
  const saved = { ...state.snapshot(), cardHookShieldCount: -3, cardVersusStealGuardCount: undefined };
  const { lookaheadDetailsQueue: _, ...old } = saved;
  state.restore(old as unknown as ReturnType<typeof state.snapshot>);
  expect(state).toMatchObject({ hookShieldCount: 0, versusStealGuardCount: 0, lookaheadDetailsQueue: [] });
});
