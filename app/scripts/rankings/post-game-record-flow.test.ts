/*
 * Plays finished games through the flow with a transition reduced to a counter and one stored
 * step. Beginning or cancelling raises the counter, which makes older tokens stale. The flow
 * stores its way to the rankings before it checks the score; then either the prompt takes that
 * step later, or the flow clears it and goes there itself.
 */
import { expect, test, vi } from 'vitest';
import { createPostGameRecordFlow } from './post-game-record-flow';
import type { HighscorePayload } from './record-types';

/** A flow over a transition that any other flow may end. */
function createFlow(check: (record: HighscorePayload) => Promise<boolean>) {
  const state = { token: 0, afterClose: null as (() => void) | null };
  const log: string[] = [];
  const flow = createPostGameRecordFlow({
    transition: {
      signal: null,
      begin: () => ++state.token,
      cancel: () => void state.token++,
      isCurrent: (token) => token === state.token,
      setAfterClose: (step) => void Object.assign(state, { afterClose: step }),
      closePrompt: () => false,
    },
    checkHighscore: (_, record) => check(record),
    openRankings: (board) => log.push(`rankings ${board}`),
    score: () => 900,
    durationSeconds: () => 61,
    survivalData: () => ({ world: 1, level: 7, worldId: 'survival' }),
    coopData: () => ({ world: 2, level: 3, worldId: 'coop' }),
    prepareCoop: () => log.push('match left'),
    warn: (message) => log.push(message),
  });
  return { flow, state, log };
}

test('without a record the rankings follow at once, and a co-op match is left first', async () => {
  const check = vi.fn(async () => false);
  const { flow, state, log } = createFlow(check);
  await flow.coop('skull', 'Skull');
  const record = {
    world: 2,
    level: 3,
    worldId: 'coop',
    cause: 'skull',
    causeLabel: 'Skull',
    durationSeconds: 61,
  };
  expect(check).toHaveBeenCalledWith(record);
  expect(log).toEqual(['match left', 'rankings coop']);
  // Cleared before the rankings open, or a later closing of a prompt could open them a second
  // time.
  expect(state.afterClose).toBeNull();
});

test('the question for a new record leads on by itself', async () => {
  const { flow, state, log } = createFlow(async () => true);
  await flow.survival('timeout', 'Time');
  expect(log).toEqual([]);
  // Stands in for the prompt's closing, since the flow itself stops once the check says that a
  // prompt was shown.
  state.afterClose?.();
  expect(log).toEqual(['rankings survival']);
});

test('a failure is told and passed over, unless a newer game has begun', async () => {
  const fail = () => Promise.reject(new Error('Offline'));
  const lost = createFlow(fail);
  await lost.flow.survival('timeout', 'Time');
  expect(lost.log).toEqual(['Survival highscore flow failed; continuing', 'rankings survival']);

  const stale = createFlow(fail);
  const running = stale.flow.survival('timeout', 'Time');
  // Comes after begin has handed out its token but before the rejection is handled, so neither the
  // warning nor the rankings may follow.
  stale.state.token++;
  await running;
  expect(stale.log).toEqual([]);
});
