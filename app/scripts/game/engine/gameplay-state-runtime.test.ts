/*
 * Checks two promises of the game's state: the sessions built over the board follow its grid when
 * it is replaced, and a used run mode can be reset in place.
 */
import { expect, test } from 'vitest';
import { drawnBoard } from '../board/board-drawing.fixture';
import type { ActiveLevelConfig } from '../launch/types';
import { createGameplayStateRuntime } from './gameplay-state-runtime';
import { createRunModeState } from './run-mode-state';

test('a board that is exchanged whole is the one that everybody sees', () => {
  const state = createGameplayStateRuntime({
    initialLevel: {} as ActiveLevelConfig,
    rows: 14,
    cols: () => 1,
    now: () => 0,
    requestFrame: () => 1,
    cancelFrame: () => {},
    hasWallRise: () => false,
    hasConversionEffect: () => false,
    settleDelayMs: () => 110,
  });
  expect(state.gravity.settledReady()).toBe(true);
  state.board.grid = drawnBoard('a');
  const { obj } = state.board.grid[13]![0]!;
  // Both sessions were built before this grid was assigned, so the move shows up only if they read
  // board.grid at the moment of the call.
  obj.position.y += 3;
  expect(state.gravity.settledReady()).toBe(false);
  state.arrival.prepare();
  expect(obj.visible).toBe(false);
});

test('the run mode goes back to what it was made with', () => {
  const mode = createRunModeState();
  Object.assign(mode, { versus: true, running: true, cardsMode: 'versus', adminBotLevel: 'beginner' });
  mode.release();
  // Functions are equal only by reference, so release is blanked on both sides.
  expect({ ...mode, release: null }).toEqual({ ...createRunModeState(), release: null });
});
