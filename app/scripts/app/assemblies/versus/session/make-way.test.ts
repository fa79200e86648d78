// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { createPostGameRecordFlow } from '../../../../rankings/post-game-record-flow';
import { createPostGameRankingTransition } from '../../../../rankings/post-game-transition';
import type { VersusSessionAssemblyPorts } from '../../../ports/versus-session';
import { createMakeWay } from './make-way';

test('a late word on whether a score has a place opens no rankings over the match that has begun', async () => {
  const transition = createPostGameRankingTransition({
    startTimeout: () => 0,
    cancelTimeout() {},
    AbortSource: AbortController,
  });
  // Replaced by the promise's own `resolve` once the flow asks, which lets the test choose when
  // the answer comes.
  let answer = (_: boolean) => {};
  const openRankings = vi.fn();
  const place = () => ({ world: 1, level: 1, worldId: 'survival' });
  const records = createPostGameRecordFlow({
    transition,
    checkHighscore: () => new Promise((resolve) => (answer = resolve)),
    openRankings,
    score: () => 5000,
    durationSeconds: () => 60,
    survivalData: place,
    coopData: place,
    prepareCoop() {},
    warn() {},
  });

  const own: Record<string, unknown> = { document, _postGameRankingTransition: transition };
  // Stands in for whatever port the clearing touches: each property leads back to the same proxy,
  // and a call returns null, so a chain of any depth goes through.
  const nothing: object = new Proxy(() => null, { get: () => nothing });
  // Two ports are real, the document and the transition shared with `records`; without that
  // sharing the clearing would cancel something else.
  const api = new Proxy(own, { get: (target, name: string) => target[name] ?? nothing });
  const goesOn = records.survival('overflow', 'Overflow');
  // Cancels the transition while the question is still open.
  createMakeWay(api as unknown as VersusSessionAssemblyPorts, () => {})();
  answer(false);
  // Waits for the flow to end, so that anything it would open has been opened before the check.
  await goesOn;
  expect(openRankings).not.toHaveBeenCalled();
});
