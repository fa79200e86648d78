// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import type { ChallengeContent } from '../../../rules/wire/challenge';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { recorder, snapshot } from './match.fixture';
import { createVersusRuntimeEvents, type VersusRuntimeEventsDeps } from './runtime-events';
import { createVersusWorldLaunchController, type VersusWorldLaunchDeps } from './world-launch';

/**
 * The one campaign world has id 2 and eight levels, of which the first is global level 9. `given`
 * replaces single dependencies.
 */
const launcherOf = (given: Partial<VersusWorldLaunchDeps> = {}) =>
  createVersusWorldLaunchController(
    recorder<VersusWorldLaunchDeps>({
      getCampaignWorlds: () => [{ id: 2, name: 'Ice', levelCount: 8 }],
      campaignWorldStartGlobalLevel: () => 9,
      activeChallenge: () => snapshot(),
      ownPlayerId: () => 'ana',
      ...given,
    }).deps,
  );

it('wraps a random level into its world, and refuses one that is none', () => {
  const target = (level: number) =>
    launcherOf().launchTarget(snapshot({ world: { id: 2, mode: 'random', level } }));
  // Level 11 lies beyond the eight levels: (11 - 1) % 8 is 2, and 9 + 2 gives 11. That the global
  // level equals the one asked for is a coincidence of these numbers.
  expect(target(11).startLevel).toBe(11);
  // Zero is below the first level, and 2.5 is no whole number. Each call sits in a function,
  // because `toThrow` has to make the call itself.
  for (const level of [0, 2.5]) expect(() => target(level)).toThrow('Unknown Versus world or level');
});

it('launches a round once, again after a failure, and with the latest score', async () => {
  const start = vi
    .fn<VersusWorldLaunchDeps['launchPreparedGameplay']>()
    .mockRejectedValueOnce(new Error('no'));
  const active = snapshot();
  const { launch } = launcherOf({ launchPreparedGameplay: start, activeChallenge: () => active });
  const round = snapshot({ world: { id: 2, round: 2 } });
  await expect(launch(round)).rejects.toThrow('no');
  await launch(round);
  // The failure gave the round free, so the second call reached the launcher. The third finds the
  // round launched and answers false, which leaves the count at two.
  expect([await launch(round), start.mock.calls.length]).toEqual([false, 2]);
  // Changed after the launch on purpose: `versusScore` is a getter, so the comparison below reads
  // 70 from the active challenge. Round 2 makes it a continuation.
  active.match!.players[0]!.score = 70;
  expect(start.mock.lastCall?.[0].options).toMatchObject({ versusScore: 70, versusContinuation: true });
});

it('tries a failed preparation again', async () => {
  const run = { data: { worlds: [{ worldId: 'w' }] } };
  const load = vi.fn().mockRejectedValueOnce(new Error('lost')).mockResolvedValue(run);
  const { prepare, launchTarget } = launcherOf({ loadCommunityContent: load });
  const challenge = snapshot({ content: { id: 'w' } as ChallengeContent });
  await expect(prepare(challenge)).rejects.toThrow('lost');
  // No pause is needed before this. The handler that drops the failed preparation was attached
  // inside `prepare`, ahead of the test's own, and has run by now.
  await prepare(challenge);
  // `toBe` asks for the very object that was loaded, not a copy.
  expect(launchTarget(challenge).onlineWorld).toBe(run);
});

/**
 * Puts a stub lobby on the shared window before the events are made. The same mocks are part of
 * the answer, so a test can check what was called on them.
 */
function eventsOf(given: Partial<VersusRuntimeEventsDeps>) {
  const page = window as RuntimeWindow;
  const challenges = { readyWorld: vi.fn(), match: { leave: vi.fn() } };
  page.QuorravelVersusLobby = { challenges: challenges as never, close() {} };
  const { deps, calls } = recorder<VersusRuntimeEventsDeps>({
    window: page,
    console: { error() {} },
    currentUserId: () => 'ana',
    apiBase: '',
    ...given,
  });
  return { ...createVersusRuntimeEvents(deps), ...challenges, calls, page };
}

it('forfeits a match whose first launch fails, and brings the solo game back', async () => {
  const events = eventsOf({ launchWorld: () => Promise.reject(new Error('no')) });
  // The launch rejects, yet this await must not: the failure shows in the forfeit, the cleared
  // challenge and the restored solo game.
  await events.onChallengeStarted(snapshot());
  expect(events.match.leave).toHaveBeenCalledWith({ notify: true });
  expect([events.page.QuorravelActiveChallenge, events.calls.at(-1)?.[0]]).toEqual([
    null,
    'restoreInterruptedGame',
  ]);
});

it.each(['onChallengeStarted', 'onWorldStarted'] as const)(
  'draws what a rival has reached by the rules of the game that %s has started',
  async (start) => {
    let rules = 'duel';
    const drawn: string[] = [];
    const events = eventsOf({
      async launchWorld() {
        // The rules change only after a turn of the microtask queue, so stats drawn without
        // waiting for the launch would record `duel`.
        await null;
        rules = 'campaign';
      },
      renderOpponentStats: () => drawn.push(rules),
    });
    await events[start](snapshot());
    expect(drawn).toEqual(['campaign']);
  },
);

// Columns: whether the guide blocks, who is ready, and the reports expected. One goes out only
// when the guide is out of the way and the player, `ana`, isn't listed yet.
it.each([
  [false, [], 1],
  [true, [], 0],
  [false, ['ana'], 0],
])('with the guide open %s and %o ready, reports %i times', async (blocking, readyIds, reports) => {
  const prepared = Promise.resolve();
  const events = eventsOf({ syncControlsGuide: () => blocking, prepareWorldUi: () => prepared });
  events.onMatchUpdate(snapshot({ world: { phase: 'preparing', readyIds } }));
  // The same promise that the events were given, so the count is read only after it has settled.
  await prepared;
  expect(events.readyWorld).toHaveBeenCalledTimes(reports);
});

it('describes a refusal that is no JSON', async () => {
  // The body can't be parsed, so the status is all there is to tell; the retry hint falls back to
  // 0 and the scope to an empty string.
  const { request } = eventsOf({ fetch: async () => new Response('<html>', { status: 502 }) });
  await expect(request('/social/status')).rejects.toMatchObject({
    status: 502,
    retryAfterMs: 0,
    rateLimitScope: '',
  });
});
