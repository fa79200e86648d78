/*
 * Checks how a co-op jackpot is turned into one request that contains everything both players need
 * to see the same rounds. The first player's game is built from fixed stubs, so reels, limits and
 * ids can be compared exactly. The cases cover asking, finishing, repeated wins and wins that
 * belong to the partner.
 */
import { expect, test, vi } from 'vitest';
import type { CascadeState } from '../board/types';
import { createSharedJackpotStart, type SharedJackpotStartDeps } from './shared-jackpot-start';

/**
 * Targets come in two forms: a bare type, which counts as a held score of 0, and an object that
 * brings its own score.
 */
const TARGETS = [4, { targetType: 7, heldLinkScore: 90 }];

/** The first player's game, at level 3. */
function createStart() {
  const requests: unknown[][] = [];
  const held: number[] = [];
  const contexts: SharedJackpotStartDeps['contexts'] = new Map();
  const completeFinishedMissions = vi.fn();
  let ids = 0;
  const start = createSharedJackpotStart({
    policy: {
      // The pool depends on the target, so the two rounds can be told apart by their symbols: 4
      // and 30, then 7 and 30.
      symbolPool: (targetType) => [{ type: targetType }, { type: 30 }] as never,
      reelSpeed: () => 7,
      reelTimeLimitMs: () => 15000,
      reelTimeSegmentCount: () => 3,
      brakeStacks: () => 1,
      timeStacks: () => 0,
      luckAssistPercent: () => 0.1,
    },
    cardState: {
      luckCount: 1,
      activeCards: ['luck_3', 'time_30_1', 'jackpot_brake_1'].map((id) => ({ id, levelsRemaining: 1 })),
    },
    playerIndex: () => 0,
    level: () => 3,
    randomId: () => `fresh ${++ids}`,
    // A constant draw makes the phase of each of the three reels 0.5.
    random: () => 0.5,
    contexts,
    addCascadeWaveScore: (_cascade, points) => void held.push(points),
    // The new length of the list is at least 1, so the stub reports each request as accepted.
    request: (...request) => Boolean(requests.push(request)),
    completeFinishedMissions,
  });
  // The targets are copied because a start empties the list of its cascade, and the shared
  // constant has to last for the next one.
  const cascade = (own: Partial<CascadeState> = {}) =>
    ({ jackpotTargets: [...TARGETS], ...own }) as CascadeState;
  return { start, cascade, requests, held, contexts, completeFinishedMissions };
}

test('a jackpot of two rounds is prepared once, for both players', () => {
  const { start, cascade, requests, contexts, completeFinishedMissions } = createStart();
  const won = cascade({ _coopResolutionId: 'landing', _coopTriggerOwnerIndex: 0 });
  const goOn = vi.fn();
  expect(start(won, goOn)).toBe(true);

  const [type, payload, finish, id] = requests[0]!;
  // The id joins the level and the resolution id of the cascade. The targets are taken out of the
  // cascade, so the same win cannot be started twice.
  expect([type, id, won.jackpotTargets]).toEqual(['jackpot', 'jackpot:3:landing', []]);
  const shared = { phases: [0.5, 0.5, 0.5], speed: 7, timeLimit: 15000, segments: 3 };
  // The hourglass time_30_1 is active in the stub but absent here: of the active cards, only those
  // that matter to the jackpot travel with the request.
  expect(payload).toEqual({
    queue: [
      { targetType: 4, heldLinkScore: 0 },
      { targetType: 7, heldLinkScore: 90 },
    ],
    configs: [
      { ...shared, symbolTypes: [4, 30] },
      { ...shared, symbolTypes: [7, 30] },
    ],
    effects: {
      brakeStacks: 1,
      timeStacks: 0,
      luckAssistPercent: 0.1,
      luckCount: 1,
      activeCards: [
        { id: 'luck_3', levelsRemaining: 1 },
        { id: 'jackpot_brake_1', levelsRemaining: 1 },
      ],
    },
  });
  expect(contexts.get('jackpot:3:landing')?.cascade).toBe(won);

  // Finishing forgets the context first of all that is checked here, then the game goes on, and
  // finished missions are completed after that.
  (finish as () => void)();
  expect(contexts.size).toBe(0);
  expect(goOn).toHaveBeenCalledBefore(completeFinishedMissions);

  // Without a resolution id a fresh one is drawn each time, so two wins on the same level remain
  // two requests.
  start(cascade());
  start(cascade());
  expect(requests.slice(1).map((request) => request[3])).toEqual(['jackpot:3:fresh 1', 'jackpot:3:fresh 2']);
});

// Either sign is enough: the cascade came from the other side, or its owner is 1 while this player
// is 0.
test.each([{ _coopRemoteOrigin: true }, { _coopTriggerOwnerIndex: 1 }])(
  "the partner's jackpot is the partner's to ask for: %o",
  (origin) => {
    const { start, cascade, requests, held } = createStart();
    const won = cascade(origin);
    expect(start(won)).toBe(false);
    // Nothing is asked for, but the held scores 0 and 90 are still added to the cascade and its
    // targets are cleared, so the points of the links are not lost.
    expect([requests, held, won.jackpotTargets]).toEqual([[], [0, 90], []]);
  },
);
