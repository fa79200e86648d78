// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { ActiveLevelConfig } from '../../game/launch/types';
import { createWorldRunContentState } from '../../game/stage/world-run-content';
import { createCampaignEndgameStats } from '../../inferno/ending/campaign-endgame-stats';
import { createPostGameRankingTransition } from '../../rankings/post-game-transition';
import { createPassingStore } from '../../runtime/page-store';
import { createCommunityEndgameFlow } from './campaign-ending';
import { buildCommunityCampaignRun } from './campaign-run';
import { createCommunityCampaignLauncher } from './launchers';
import { createCommunityPostGameRankingFlow } from './post-game-flow';
import { CAMPAIGN, TIMERS, textOf, worldOf } from './runs.fixture';

// victoryBench installs fake timers, which would otherwise stay on for the tests that follow.
afterEach(() => vi.useRealTimers());

/**
 * Returns the mocks beside the launcher's own functions, so that a test can call start and then
 * read what openMap and launchGameplay were given.
 */
function launcherBench() {
  const deps = { worldRunContent: createWorldRunContentState(), openMap: vi.fn(), launchGameplay: vi.fn() };
  return {
    ...deps,
    ...createCommunityCampaignLauncher({ ...deps, document, localizedText: textOf, getAudioCtx() {} }),
  };
}

test('a campaign starts at its first level, and gives the screen back when the map is left or fails', async () => {
  const { start, openMap, launchGameplay, worldRunContent } = launcherBench();
  const back = vi.fn();
  await start(CAMPAIGN, back);
  expect(worldRunContent.communityCampaign).toMatchObject({
    worldId: 'community-campaign:saga',
    mapUrl: 'assets/campaign-default-background.jpg',
    data: { cells: { 'a:l1': { '13,0': 'a' }, 'b:l1': { '13,0': 'b' } } },
  });
  // The mocked map does nothing by itself, so the test takes the callbacks handed to openMap and
  // calls them in the player's place.
  const [map] = openMap.mock.calls[0];
  // The 7 does not choose the level: the launch is still expected at startLevel 1.
  map.onStart(7, { revealGate: 'gate' });
  expect(launchGameplay.mock.calls[0][0]).toMatchObject({
    startLevel: 1,
    options: { mapRevealGate: 'gate' },
  });
  map.onBack();
  expect([worldRunContent.communityCampaign, back.mock.calls.length]).toEqual([null, 1]);

  // The count of back goes from 1 to 2 because a map that fails to open has to give the screen
  // back as well.
  openMap.mockRejectedValue(new Error('no map'));
  await expect(start(CAMPAIGN, back)).rejects.toThrow('no map');
  expect([worldRunContent.communityCampaign, back.mock.calls.length]).toEqual([null, 2]);
  await expect(start({ ...CAMPAIGN, worlds: [worldOf('a', 1)] }, back)).rejects.toThrow(
    'Invalid community campaign',
  );
});

test('practice counts the levels of the worlds before', () => {
  const { startPractice, launchGameplay } = launcherBench();
  const third = CAMPAIGN.worlds[2];
  startPractice(CAMPAIGN, third, 2);
  // The worlds before the third have 5 and 4 levels, so its level 2 is 5 + 4 + 2 = 11.
  expect(launchGameplay.mock.calls[0][0]).toMatchObject({ startLevel: 11, options: { practice: true } });
  // The third world has 6 levels: 0 and 7 lie just outside its range, and 1.5 is no whole level.
  for (const level of [0, 7, 1.5])
    expect(() => startPractice(CAMPAIGN, third, level)).toThrow('practice level');
  // The same worldId under another userId does not count as a world of the campaign.
  expect(() => startPractice(CAMPAIGN, { ...third, userId: 'else' }, 1)).toThrow('practice level');
});

/**
 * Joins the real transition, ending and ranking flow, and logs in steps, in order, what they ask
 * of their surroundings. The answer function plays the backend, and qualifies is what the
 * highscore check reports.
 */
function victoryBench(answer: (address: string) => Promise<Response>, qualifies: boolean) {
  vi.useFakeTimers();
  const steps: string[] = [];
  const showEndgame = vi.fn();
  const transition = createPostGameRankingTransition({ ...TIMERS, AbortSource: AbortController });
  const ending = createCommunityEndgameFlow({
    ...TIMERS,
    stats: createCampaignEndgameStats({ storage: createPassingStore() }),
    // push returns the new length, so the comparison is true: one expression logs the step and
    // reports success.
    postTelemetry: async (key, event) => steps.push(`${event} ${key}`) > 0,
    fetch: (address) => answer(String(address)),
    statsApi: '/stats',
    highscoresApi: '',
    isOnline: () => true,
    isAdmin: () => false,
    // The address answered in the first victory test has score=70. Sent with its fraction, the
    // score would find no answer there.
    score: () => 70.9,
    runDurationSeconds: () => 60,
    totalPlaySeconds: () => 90,
    savePlayTime() {},
    blockMeta: () => undefined,
    itemMeta: (id) => ({ label: id, src: '' }),
    cardDefinitions: () => [],
    cardText: textOf,
    localizedText: textOf,
    communityMapUrl: () => '',
    locale: () => 'en',
    playEndgameMusic() {},
    view: { showEndgame },
  });
  const flow = createCommunityPostGameRankingFlow({
    world: () => buildCommunityCampaignRun(CAMPAIGN, textOf),
    // The last level of the campaign: 5 + 4 levels come before the third world, and its sixth
    // makes 15.
    level: () => ({ world: 3, level: 6, globalLevel: 15 }) as ActiveLevelConfig,
    score: () => 70,
    durationSeconds: () => 60,
    transition: () => transition,
    ratingPending: () => true,
    openRatingModal(next) {
      steps.push('rating');
      next();
    },
    showStartScreen: () => steps.push('menu'),
    openCommunityRankings: (id, name) => steps.push(`board ${id} ${name}`),
    checkAndShowHighscore: async (_score, { level }) => steps.push(`record ${level}`) > 0 && qualifies,
    translate: textOf,
    showCampaignEndgame: ending.show,
    warn: (message) => steps.push(message),
  });
  return { ...flow, steps, showEndgame, transition };
}

test('a victory leads through record, ending and rating to the board', async () => {
  const answers: Record<string, object> = {
    '/highscores/check?score=70&worldId=community-campaign%3Asaga': { ok: true, rank: 3 },
    '/stats?levelKey=user%3Acommunity-campaign%3Asaga%3Ag0': { timesPlayed: 40, timesCompleted: 9 },
  };
  const run = victoryBench(async (address) => new Response(JSON.stringify(answers[address])), true);
  await run.continueAfterVictory();
  expect(run.steps).toEqual(['record 15']);
  // With a qualifying score the sequence rests at the record prompt, which is why steps held one
  // entry until now.
  run.transition.closePrompt();
  await vi.waitFor(() => expect(run.showEndgame).toHaveBeenCalled());
  const [goOn, data] = run.showEndgame.mock.calls[0];
  // 9 completions of 40 plays are 22.5 percent.
  expect(data).toMatchObject({ rank: 3, completionPercent: 22.5, communityCampaign: true });
  goOn();
  expect(run.steps.slice(1)).toEqual([
    'completed user:community-campaign:saga:g0',
    'rating',
    'menu',
    'board community-campaign:saga Saga',
  ]);
});

test('neither a silent backend nor failing pages hold the player', async () => {
  const run = victoryBench(() => new Promise(() => {}), false);
  run.showEndgame.mockImplementation(() => {
    throw new Error('no pages');
  });
  // Awaiting here would hang, since the fake clock stands still until the next line advances it.
  void run.continueAfterVictory();
  await vi.advanceTimersByTimeAsync(3500);
  expect(run.showEndgame.mock.calls[0][1]).toMatchObject({ rank: null, completionPercent: null });
  expect(run.steps.slice(2, 5)).toEqual(['Community campaign ending failed', 'rating', 'menu']);
});

test('the ending stays away from a player who has gone elsewhere while the backend was silent', async () => {
  const run = victoryBench(() => new Promise(() => {}), false);
  void run.continueAfterVictory();
  await vi.advanceTimersByTimeAsync(3000);
  // The ending still waits for the backend at 3000 ms. The further 1000 ms go past the 3500 that
  // suffice in the test above, so a late ending would show up here.
  run.transition.cancel();
  await vi.advanceTimersByTimeAsync(1000);
  expect([run.steps.length, run.showEndgame.mock.calls.length]).toEqual([2, 0]);
});

test('a sequence that another game has overtaken leads nowhere', async () => {
  const run = victoryBench(() => new Promise(() => {}), false);
  const sequence = run.continueAfterVictory();
  // The cancel comes while the sequence is pending. Its promise must settle all the same, and no
  // ending, rating or menu may follow the record check.
  run.transition.cancel();
  await sequence;
  expect(run.steps).toEqual(['record 15']);
});
