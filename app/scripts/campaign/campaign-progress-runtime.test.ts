/*
 * Drives the campaign progress runtime through a fake game and checks what it awards, marks, posts
 * and writes. Ports read one mutable state object when they are called, so a test changes that
 * object between calls to sign a player in, switch worlds or alter the backend's answer. Outgoing
 * calls land in plain arrays, which the assertions compare. Each test builds its own game, so
 * nothing carries over.
 */
import { expect, it } from 'vitest';
import type { ActiveLevelConfig } from '../game/launch/types';
import type { OnlineWorldRun } from '../game/stage/world-run-content';
import type { ProfileRecord, QueuedWrite } from '../rules/profile-progress';
import type { CampaignData, LevelEntry } from './campaign-data-types';
import { createCampaignProgressRuntime } from './campaign-progress-runtime';
import type { ActiveChallenge, AttemptFlags, EditorAttempt } from './level-attempt-session';

const levels = (count: number): LevelEntry[] =>
  Array.from({ length: count }, (_, index) => ({ id: `l${index + 1}` }));
/**
 * Assumes eight levels in each earlier world: world 1, level 8 gives 8, and world 3, level 10
 * gives 2 * 8 + 10 = 26.
 */
const config = (world: number, level: number) =>
  ({
    world,
    level,
    worldKey: `w${world}`,
    worldName: '',
    globalLevel: (world - 1) * 8 + level,
  }) as ActiveLevelConfig;

/**
 * An ordinary campaign game: only `progressEligible` is on. Each game copies these flags, so a
 * test can switch one without touching the others' games.
 */
const PLAYING: AttemptFlags = {
  versus: false,
  coop: false,
  inferno: false,
  survival: false,
  practice: false,
  demo: false,
  editorPlay: false,
  progressEligible: true,
  admin: false,
  trailerCapture: false,
  videoRecording: false,
  testingLevelSkip: false,
  botRunner: false,
};

function game() {
  // The first two worlds have no level list, so their size has to come from `levelsPerWorld`; the
  // third has ten levels, more than that default. Player and profile owner are separate fields so
  // that they can disagree.
  const state = {
    flags: { ...PLAYING },
    level: config(1, 8),
    runLevel: 8,
    data: { worlds: [{}, {}, { levels: levels(10) }] } as CampaignData | null,
    online: null as OnlineWorldRun | null,
    editor: { campaign: false, playContext: null, currentWorld: null } as EditorAttempt,
    player: 'ana' as string | undefined,
    owner: 'ana',
    profile: null as ProfileRecord | null,
    cached: null as ProfileRecord | null,
    challenge: undefined as ActiveChallenge | undefined,
    queue: [] as QueuedWrite[],
    answer: { ok: false, queued: true } as object,
    now: 100,
  };
  const awards: string[] = [];
  const posted: unknown[] = [];
  const written: unknown[] = [];
  const marked: unknown[] = [];
  const runtime = createCampaignProgressRuntime({
    campaignData: () => state.data,
    editor: () => state.editor,
    activeLevelConfig: () => state.level,
    runLevel: () => state.runLevel,
    onlineWorld: () => state.online,
    playerId: () => state.player,
    challenge: () => state.challenge,
    completionConfig: () => state.level,
    flags: () => state.flags,
    // Compares ids as text, so 3 equals "3", and null, undefined and the empty text count as the
    // same id.
    sameLevelId: (a, b) => String(a ?? '') === String(b ?? ''),
    levelsPerWorld: 8,
    levelFallbackName: (level) => `Level ${level}`,
    gameplayMode: () => 'campaign',
    markCampaignLevelCompleted: (level) => marked.push(['completed', level]),
    markCampaignLevelReached: (level) => marked.push(['reached', level]),
    awardAchievement: (id) => awards.push(id),
    fetch: (async (_: string, { body }: { body: string }) => {
      // The body is logged before the throw, so a test sees the attempt although statistics never
      // get through. Everything else must work despite that failure.
      posted.push(JSON.parse(body));
      throw new TypeError('Failed to fetch');
    }) as never,
    statsApi: 'stats',
    profileState: () => state.profile,
    profileOwner: () => state.owner,
    loadCachedProfile: () => state.cached,
    setProfile: (profile, owner) => Object.assign(state, { profile, owner }),
    cacheProfile: (profile) => {
      state.cached = profile;
    },
    write: async (url, { body }) => {
      written.push([url, body]);
      // The answer is read when `json()` is called, so a test sets `state.answer` before the call
      // that is to receive it.
      return { ok: true, json: async () => state.answer } as Response;
    },
    writeQueue: () => state.queue,
    editorApi: 'backend',
    // Each reading moves the clock on by one from 100, so a timestamp in a record tells which
    // event wrote it.
    now: () => state.now++,
  });
  return { ...runtime, state, awards, posted, written, marked };
}

const levelEntry = ({ state }: ReturnType<typeof game>, key = 'campaign:g8') =>
  state.profile?.progress?.levels?.[key];

it('counts a level that a guest completes', () => {
  const run = game();
  run.state.player = undefined;
  run.reportLevelFinished(true);
  expect(run.marked).toEqual([['completed', 8]]);
  // Level 8 is the first level completed and also the last of world 1, which falls back to eight
  // levels, hence two awards at once.
  expect(run.awards).toEqual(['FIRST_LEVEL', 'WORLD_1']);
  expect(run.posted).toEqual([{ levelKey: 'campaign:g8', event: 'finished', completed: true }]);
  // Without a player id nothing goes to the profile endpoint, though the local mark and the
  // statistics post still happen.
  expect(run.written).toEqual([]);
});

it('has a signed-in player’s progress at hand at once, and the backend’s when it answers', async () => {
  const run = game();
  await run.recordUserProgress('started');
  // This call isn't awaited and the entry is read right after it, so the profile has to be updated
  // synchronously, before any answer.
  run.reportLevelFinished(false);
  // Finishing adds no play: `timesPlayed` keeps the 1 from "started". The clock gave 100 to the
  // start and 101 to this failed finish.
  expect(levelEntry(run)).toMatchObject({
    timesPlayed: 1,
    timesCompleted: 0,
    unlockedAt: 100,
    lastPlayedAt: 101,
  });
  run.reportLevelFinished(true);
  expect(levelEntry(run)).toMatchObject({
    timesPlayed: 1,
    timesCompleted: 1,
    unlockedAt: 100,
    completedAt: 102,
    levelName: 'Level 8',
  });
  // The same object is in memory and in the cache, not merely an equal one.
  expect(run.state.cached).toBe(run.state.profile);
  expect(run.written[0]).toMatchObject([
    'backend/user/progress',
    { event: 'started', levelKey: 'campaign:g8' },
  ]);

  const confirmed = { type: 'campaign', globalLevel: 8, unlockedAt: 4, timesCompleted: 7 };
  run.state.answer = { progress: { worlds: {}, levels: { 'campaign:g8': confirmed } } };
  await run.recordUserProgress('started');
  // `toEqual` allows no leftovers: the backend's entry, with 7 completions, replaces the local one
  // instead of being merged or added to it.
  expect(levelEntry(run)).toEqual(confirmed);
  expect(run.marked.at(-1)).toEqual(['reached', 8]);
});

it('lays what still waits in the queue over the backend’s answer', () => {
  const run = game();
  const event = { type: 'campaign', levelKey: 'campaign:g9', worldKey: 'campaign:w2', globalLevel: 9 };
  const body = { ...event, event: 'finished', completed: true };
  // Only the first write may count: the second belongs to another player, and the third isn't
  // progress.
  run.state.queue = [
    { userSub: 'ana', queueType: 'userProgress', createdAt: 50, body },
    { userSub: 'ben', queueType: 'userProgress', createdAt: 51, body: { ...body, levelKey: 'campaign:g30' } },
    { userSub: 'ana', queueType: 'userSettings', createdAt: 52, body: {} },
  ];
  run.mergeConfirmedProgress({ worlds: {}, levels: {} }, 'ana');
  expect(Object.keys(run.state.profile?.progress?.levels ?? {})).toEqual(['campaign:g9']);
  // The completion takes the time at which the write was queued, 50, and not the clock, which
  // stands at 100.
  expect(levelEntry(run, 'campaign:g9')).toMatchObject({ timesCompleted: 1, completedAt: 50 });
});

it('writes nothing into another player’s profile', async () => {
  const run = game();
  Object.assign(run.state, {
    owner: 'ben',
    profile: { ownedCards: ['his'] },
    cached: { ownedCards: ['hers'] },
  });
  await run.recordUserProgress('started');
  // The profile in memory belonged to "ben", so the cached one of "ana" takes its place before the
  // start is recorded.
  expect(run.state).toMatchObject({ owner: 'ana', profile: { ownedCards: ['hers'] } });
  const { profile } = run.state;
  run.mergeConfirmedProgress({ levels: {} }, 'ben');
  // Progress that arrives for "ben" while "ana" plays is dropped; the profile stays the very same
  // object.
  expect(run.state.profile).toBe(profile);
});

// Each row changes one flag of an otherwise countable game, so every flag has to block recording
// by itself.
it.each<Partial<AttemptFlags>>([
  { progressEligible: false },
  { admin: true },
  { videoRecording: true },
  { testingLevelSkip: true },
  { editorPlay: true },
  { practice: true },
  { coop: true },
  { demo: true },
])('records nothing of a game with %o', (flags) => {
  const run = game();
  Object.assign(run.state.flags, flags);
  run.reportLevelFinished(true);
  expect([run.marked, run.awards, run.posted, run.written]).toEqual([[], [], [], []]);
});

it('keeps the boss encounter out of the profile', async () => {
  const run = game();
  run.state.flags.inferno = true;
  await run.recordUserProgress('started');
  // The inferno flag is enough to stop the write, even with a signed-in player and
  // `progressEligible` still on.
  expect([run.isLegalCampaignProgressSession(), run.written]).toEqual([false, []]);
});

it('knows the level of a community world by its author', () => {
  const run = game();
  const world = { userId: 'ben', worldId: 'reef' };
  run.state.online = {
    data: {
      worlds: [
        { ...world, levels: levels(10) },
        { ...world, worldId: 'deep', levels: levels(3) },
      ],
    },
  };
  run.state.runLevel = 12;
  // Run level 12 passes the ten levels of the first world and lands on the second level of "deep".
  // Real level counts are used here, not eight per world.
  expect(run.currentLevelKey()).toBe('user:ben:deep:l2');
  run.reportLevelFinished(false);
  // The award comes even though the level wasn't completed, because "ana" plays a world by "ben".
  expect(run.awards).toEqual(['ONLINE_WORLD']);
  expect(run.posted).toHaveLength(1);
  run.state.player = 'ben';
  run.reportLevelFinished(true);
  // The author's own completed game adds no award, and community levels are never marked as
  // campaign levels.
  expect([run.awards.length, run.marked.length]).toEqual([1, 0]);
  run.state.online = { data: { worlds: [{ ...world, levels: [{}] }] } };
  run.state.runLevel = 1;
  // A level without an id has no key.
  expect(run.currentLevelKey()).toBeNull();
});

it('gives a level that is tried out in the editor the key under which players know it', () => {
  const run = game();
  run.state.flags.editorPlay = true;
  const options = { includeEditor: true };
  const tryOut = (currentWorld: EditorAttempt['currentWorld']) => {
    run.state.editor = { campaign: false, playContext: { worldId: 'new', levelId: 'l3' }, currentWorld };
    return run.currentLevelKey(options);
  };
  // No level is being tried out yet, as `playContext` is null, so there is no key even with the
  // editor included.
  expect(run.currentLevelKey(options)).toBeNull();
  // Two worlds of eight levels come before world 3, and "l3" is its third level: 16 + 3 = 19.
  expect(tryOut({ _campaignWorldNum: 3, levels: levels(4) })).toBe('campaign:g19');
  run.state.data = null;
  // Without campaign data the default size gives the same number.
  expect(tryOut({ _campaignWorldNum: 3, levels: levels(4) })).toBe('campaign:g19');
  // The world has no id of its own here, so "new" comes from the play context.
  expect(tryOut({ userId: 'ana' })).toBe('user:ana:new:l3');
  expect(tryOut({})).toBeNull();
  // Without `includeEditor` a level in the editor has no key.
  expect(run.currentLevelKey()).toBeNull();
});

it('awards a world that two have finished together, while both live', () => {
  const run = game();
  // World 3 has ten levels in the data, so level 10 is its last one and completing it can finish
  // the world.
  run.state.level = config(3, 10);
  // Progress is off, yet the award at the end still comes: it depends on the challenge instead.
  Object.assign(run.state.flags, { coop: true, progressEligible: false });
  const challenge = (gameMode: string, status = 'alive', missionsMode = 'campaign') => ({
    state: 'started',
    gameMode,
    rules: { missionsMode },
    match: { world: { mode: 'campaign' }, players: [{ id: 'ana', status }] },
  });
  run.state.challenge = challenge('coop', 'eliminated');
  run.reportLevelFinished(true);
  run.state.challenge = challenge('coop');
  run.reportLevelFinished(false);
  // Neither an eliminated player who completes the level nor a living one who fails it earns the
  // award.
  expect(run.awards).toEqual([]);
  run.reportLevelFinished(true);
  Object.assign(run.state.flags, { coop: false, versus: true });
  run.state.challenge = challenge('versus', 'alive', 'duel');
  run.reportLevelFinished(true);
  run.state.challenge = challenge('versus');
  run.reportLevelFinished(true);
  // The "duel" missions in between earned nothing; versus counts only with campaign missions.
  expect(run.awards).toEqual(['COOP_WORLD_3', 'VERSUS_WORLD_3']);
});
