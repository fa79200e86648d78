/*
 * Plays whole challenges in memory, without sockets or a real clock, and checks the record that
 * comes out. The helper `room` holds the current record and one movable clock; its methods put
 * actions, passing time and absences through the pure steps and return the helper, so that a test
 * reads as one chain. A match needs its calls in order: `start`, then `choose` where a world is
 * selected, then `ready`, and only then levels, deaths and departures. Expected times are sums of
 * the values in `MATCH_TIMINGS`, often tried one millisecond before the limit and again on it.
 */
import { describe, expect, it } from 'vitest';
import { normalizeVersusRules } from '../../../app/scripts/rules/versus/versus-rules';
import type { ChallengeContent, LastRank, MatchWorld } from '../../../app/scripts/rules/wire/challenge';
import { nextDeadline } from './deadlines';
import { isListedFor, type Lease, snapshotFor } from './record';
import { openRoom } from './room';
import { MATCH_TIMINGS as timings } from './timings';
import { applyAction, applyRanks, applyReturn, applyTime, type Step } from './transition';

const DEATHMATCH = { missionsMode: 'deathmatch' };
const FULL_RACE = { missionsMode: 'campaign', campaignRaceMode: 'full' };
const WORLD_RACE = { missionsMode: 'campaign', campaignRaceMode: 'world' };
const DUEL = { missionsMode: 'duel' };
/**
 * The prefix "bot:" matters: `room` uses it to leave these ids out of `humans`, so they never
 * accept or report ready themselves.
 */
const [JUNIOR, HAL] = ['bot:beginner', 'bot:expert'];
/**
 * Its worlds have 4 and 5 levels, 9 together, while the ordinary campaign in `room` has 2 and 3. A
 * plan made from the wrong source therefore shows in its level count.
 */
const CAMPAIGN: ChallengeContent = {
  type: 'campaign',
  id: 'c',
  name: 'C',
  imageKey: '',
  worldCount: 2,
  levelCount: 9,
  worlds: [4, 5].map((levelCount) => ({
    worldId: `w${levelCount}`,
    userId: 'u',
    name: 'W',
    revision: 1,
    levelCount,
  })),
};

/** A room of the host "a"; without rules it is co-op. */
function room(
  guests: string[],
  rules?: object,
  content: ChallengeContent | null = null,
  elos: Record<string, number> = {},
) {
  const card = (id: string) => ({ id, name: id, avatar: '', elo: elos[id] ?? 300, piece: 'pawn' as const });
  const campaign = [
    { id: 1, levelCount: 2 },
    { id: 2, levelCount: 3 },
  ];
  const gameMode = rules ? 'versus' : 'coop';
  // One object for the whole game: `wait` and `miss` move `now` in place, and the next action sees
  // the new time. The fixed random value makes draws repeatable; the tests expect it to give the
  // second of two worlds, and level 2 of that world's three.
  const moment = { now: 0, timings, random: () => 0.5 };
  const humans = ['a', ...guests.filter((id) => !id.startsWith('bot:'))];
  const game = {
    record: openRoom(
      { id: 'x', gameMode, host: card('a'), guests: guests.map(card), rules, content, campaign },
      0,
    ),
    // A getter, because each step may put another record in place. A challenge kept in a variable
    // would go on showing the state before the step.
    get challenge() {
      return game.record.challenge;
    },
    // Holds only once the match has been started; before that there is nothing behind the `!`.
    get match() {
      return game.record.challenge.match!;
    },
    // When the step throws, the assignment doesn't happen, so the game keeps its last good record
    // and can be played on after a refusal.
    act(id: string, step: Step) {
      game.record = applyAction(game.record, id, step, moment);
      return game;
    },
    /** Players without a lease here are heard all the time. */
    wait(ms: number, leases: Record<string, Lease> = {}) {
      // The clock moves before the deadlines are settled, so a limit is judged at the end of the
      // wait. `wait(0, leases)` looks again at the same moment with other leases.
      moment.now += ms;
      game.record = applyTime(game.record, new Map(Object.entries(leases)), moment);
      return game;
    },
    // Guests accept first, since the host is refused while nobody has accepted. `guestGuide` lets
    // guests report something else about the controls guide than the host; by default they report
    // the same.
    start(guide = {}, guestGuide = guide) {
      for (const id of humans.slice(1)) game.act(id, { action: 'accept', ...guestGuide });
      return game.act('a', { action: 'start', chooserId: 'a', ...guide });
    },
    // The round must be the current one, as a ready for an old round changes nothing. With the
    // last human's ready the launch is set, `launchMs` after the clock's present time.
    ready() {
      for (const id of humans) game.act(id, { action: 'ready_world', round: game.match.world.round });
      return game;
    },
    // Works only while a world is being selected, when there is a chooser. The round sent is the
    // one before the choice: 0 for the first world, which then becomes round 1.
    choose(worldId: number) {
      const { chooserId, round } = game.match.world;
      return game.act(chooserId!, { action: 'choose_world', round, worldId });
    },
    /** As soon as it can be. */
    complete(id: string, level: number, score = 0) {
      // With the launch at 5000, level 1 counts from 6000 and level 2 from 7000. If that time has
      // already come, the clock still moves by 1 ms, so two players finishing the same level do so
      // at 6000 and 6001.
      const earliest = (game.challenge.launchAt ?? 0) + level * timings.fastestLevelMs;
      return game.wait(Math.max(1, earliest - moment.now)).report(id, level, score);
    },
    // Sends the level at the present time without waiting, which is what the tests for reports
    // that come too soon need.
    report: (id: string, level: number, score = 0) =>
      game.act(id, { action: 'level_complete', round: game.match.world.round, level, score }),
    /** The service was away for so long. */
    miss(ms: number, forgivenMs: number = timings.forgivenMs) {
      // Moves the clock without `applyTime`: deadlines that pass during the absence are not
      // settled here, but at the next `wait`. Forgiveness is counted from the return, so
      // `miss(10_000)` at 0 forgives until 40,000.
      moment.now += ms;
      game.record = applyReturn(game.record, moment.now, moment.now + forgivenMs);
      return game;
    },
    die: (id: string, cause = 'overflow') => game.act(id, { action: 'eliminate', cause }),
    quit: (id: string) => game.act(id, { action: 'forfeit', cause: 'abandon' }),
    /** As "id:place:reason", best first. */
    places: () =>
      game.match.result?.standings
        .map(
          ({ id, placement }) =>
            `${id}:${placement}:${game.match.players.find((p) => p.id === id)?.reason ?? ''}`,
        )
        .join(' '),
  };
  return game;
}
type Game = ReturnType<typeof room>;
/**
 * Leaves the clock at 0 and the launch at 5000. Not for rules that select a world first, because
 * `ready` would come before `choose`.
 */
const playing = (...setup: Parameters<typeof room>): Game =>
  room(...setup)
    .start()
    .ready();
const SILENT = { polledAt: 0, beatAt: 0 };
/** Just after the launch. */
const HEARD_ONCE = { polledAt: 0, beatAt: 5001 };

describe('the room', () => {
  it.each<[string, string, Step, string]>([
    ['a stranger', 'z', { action: 'heartbeat' }, 'FORBIDDEN'],
    ['a guest who starts', 'b', { action: 'start' }, 'FORBIDDEN'],
    ['a guest who cancels', 'b', { action: 'cancel' }, 'FORBIDDEN'],
    ['a guest who sets rules', 'b', { action: 'configure', rules: normalizeVersusRules() }, 'FORBIDDEN'],
    ['a host who accepts', 'a', { action: 'accept' }, 'FORBIDDEN'],
    ['a start before all have replied', 'a', { action: 'start' }, 'NO_ACCEPTED_PLAYERS'],
    ['accepting after declining', 'c', { action: 'accept' }, 'CHALLENGE_CLOSED'],
  ])('refuses %s', (_, id, step, code) => {
    // One guest has declined and the other hasn't replied, so the same room serves both the start
    // that nobody has accepted and the acceptance that comes too late. The stranger has no seat
    // and is refused before the step is looked at, even for a heartbeat, which changes nothing for
    // a player.
    const game = room(['b', 'c'], DEATHMATCH).act('c', { action: 'decline' });
    expect(() => game.act(id, step)).toThrow(expect.objectContaining({ code }));
  });

  // A late step whose aim is already reached, such as a second click on start, must not show the
  // player an error. One that contradicts the outcome is refused: leaving a match that has
  // started, or getting ready in a cancelled room.
  it.each<['start' | 'cancel', string, Step, boolean]>([
    ['start', 'b', { action: 'ready' }, true],
    ['start', 'a', { action: 'start' }, true],
    ['cancel', 'b', { action: 'decline' }, true],
    ['cancel', 'b', { action: 'leave' }, true],
    ['cancel', 'a', { action: 'cancel' }, true],
    ['start', 'b', { action: 'leave' }, false],
    ['start', 'c', { action: 'accept' }, false],
    ['cancel', 'b', { action: 'ready' }, false],
  ])("after the host's %s, takes from %s a late %o as done: %s", (end, id, step, isDone) => {
    const game = room(['b', 'c'], DEATHMATCH).act('b', { action: 'accept' }).act('c', { action: 'decline' });
    const { record } = game.act('a', { action: end });
    // `toBe` asks for the very same object, not an equal one. It would fail if the step had raised
    // the revision or given back a copy.
    if (isDone) expect(game.act(id, step).record).toBe(record);
    else expect(() => game.act(id, step)).toThrow(expect.objectContaining({ code: 'CHALLENGE_CLOSED' }));
  });

  it('closes when the last guest goes, and has only the host clear the selection', () => {
    const game = room(['b', 'c'], DEATHMATCH).act('b', { action: 'decline' });
    // One visible change raises the revision by exactly one, here from 1 to 2. The other guest's
    // missing reply then runs out at 120,000, which leaves the host alone.
    expect(game.challenge).toMatchObject({ state: 'waiting', roster: ['a', 'c'], revision: 2 });
    game.wait(119_999);
    expect(game.challenge.state).toBe('waiting');
    game.wait(1);
    expect(snapshotFor(game.record, 'a')).toMatchObject({ state: 'cancelled', clearSelection: true });
    expect(snapshotFor(game.record, 'c').clearSelection).toBe(false);
  });

  it('loses a silent guest, and is cancelled by a silent host', () => {
    // The host has no lease in this call and so counts as heard; only the guest reaches the 90,000
    // ms. The bot is ready without having accepted, and keeps the room open until the host is
    // found silent at the same moment.
    const game = room(['b', JUNIOR], DEATHMATCH).act('b', { action: 'accept' }).wait(90_000, { b: SILENT });
    expect(game.challenge.participants.map(({ status }) => status)).toEqual(['left', 'ready']);
    expect(game.wait(0, { a: SILENT }).challenge.state).toBe('cancelled');
  });
});

describe('rounds', () => {
  const race = { mode: 'campaign_race' } as const;
  // The fourth column is the choice sent, or null where the match goes straight to preparing.
  // World 2 of the campaign starts at global level 3, after the two levels of world 1; a community
  // world starts at 1 and is told apart by its `communityWorldId`.
  it.each<[string, object | undefined, ChallengeContent | null, number | null, Partial<MatchWorld>]>([
    ['deathmatch', DEATHMATCH, null, null, { id: 'deathmatch', mode: 'deathmatch', levelCount: 1 }],
    [
      'full race',
      FULL_RACE,
      null,
      null,
      { ...race, id: 1, raceMode: 'full', startGlobalLevel: 1, levelCount: 5 },
    ],
    [
      'world race',
      WORLD_RACE,
      null,
      2,
      { ...race, id: 2, raceMode: 'world', startGlobalLevel: 3, levelCount: 3 },
    ],
    ['community race', FULL_RACE, CAMPAIGN, null, { ...race, id: 1, levelCount: 9 }],
    [
      'community world',
      WORLD_RACE,
      CAMPAIGN,
      2,
      { ...race, id: 1, startGlobalLevel: 1, levelCount: 5, communityWorldId: 'w5' },
    ],
    ['co-op', undefined, null, null, { id: 1, levelCount: 5 }],
    ['duel', DUEL, null, 2, { id: 2, levelCount: 3 }],
    ['random duel', DUEL, null, 0, { id: 2, mode: 'random', level: 2, levelCount: 1 }],
  ])('plans a %s', (_, rules, content, choice, world) => {
    const game = room(['b'], rules, content).start();
    if (choice !== null) {
      expect(game.match.world).toMatchObject({
        round: 0,
        phase: 'selecting',
        chooserId: 'a',
        chooseBy: 20_000,
      });
      game.choose(choice);
    }
    expect(game.match.world).toMatchObject({ ...world, round: 1, phase: 'preparing' });
    // `toMatchObject` passes over keys that a row leaves out. This line makes sure that co-op and
    // the plain duel really have no mode.
    expect(game.match.world.mode).toBe(world.mode);
    // The launch is counted from the last ready, not from the start of the match: 100 + 5000.
    expect(game.wait(100).ready().challenge.launchAt).toBe(5100);
  });

  it('draws a world for a chooser who does nothing', () => {
    const game = room(['b'], WORLD_RACE).start();
    // 20,000 to choose and 5000 of grace. `nextDeadline` has to name the later time, when the
    // service itself must act.
    expect(nextDeadline(game.record, timings)).toBe(25_000);
    expect(game.wait(25_000).match.world).toMatchObject({ round: 1, id: 2 });
  });

  it('waits for the controls guide, and then no longer than 45 s for a player', () => {
    const guide = { controlsGuideSupported: 1, controlsGuideSeen: 1 };
    expect(room(['b'], DEATHMATCH).start(guide).match.controlsGuide.required).toBe(false);
    // The bot keeps the match alive when "b" is dropped; with two players it would be over at
    // once. The guide closes at 45,000, and only then do the 45 s for getting ready begin, so they
    // end at 90,000.
    const game = room(['b', JUNIOR], DEATHMATCH).start(guide, { ...guide, controlsGuideSeen: 0 });
    game.act('a', { action: 'ready_world', round: 1 }).wait(45_000);
    expect(game.match.controlsGuide).toEqual({ required: true, closed: true });
    expect(game.wait(44_999).match.world.phase).toBe('preparing');
    expect(game.wait(1).match.world.phase).toBe('playing');
    expect(game.match.players[1]).toMatchObject({ status: 'eliminated', reason: 'disconnect' });
  });

  it('cancels, unrated, when a player goes before any play', () => {
    const game = room(['b'], DEATHMATCH).start().quit('b');
    expect([game.challenge.state, game.match.result]).toEqual(['cancelled', undefined]);
  });

  it('releases the levels of a duel together, and goes on to another world', () => {
    const game = room(['b'], DUEL).start().choose(1).ready().complete('a', 1, 50);
    // "a" is through level 1, but "b" is not, so no level is released yet.
    expect(game.match.world.readyLevel).toBeUndefined();
    game.complete('b', 1).complete('a', 2, 90);
    // "b" finished level 1 at 6001, and `nextLevelMs` later is 10,001. That "a" has reported level
    // 2 meanwhile doesn't move it.
    expect(game.match.world).toMatchObject({ readyLevel: 1, nextLevelAt: 10_001 });
    // Whoever has the most points chooses.
    const choice = { phase: 'selecting', round: 1, completed: [1], chooserId: 'a' };
    expect(game.complete('b', 2, 80).match.world).toMatchObject(choice);
    // World 1 is completed and can't be chosen again. The other world starts everybody's level
    // count from 0.
    expect(() => game.choose(1)).toThrow();
    expect(game.choose(2).match.players[0].completedLevels).toBe(0);
  });

  it('has a level that comes too soon sent again', () => {
    const game = playing(['b'], FULL_RACE);
    // At 0 the launch is still to come. Status 425 tells the client to repeat the report, which is
    // accepted at 6000; level 2 at that same moment is again too early.
    expect(() => game.report('b', 1)).toThrow(expect.objectContaining({ status: 425 }));
    expect(game.complete('b', 1).match.players[1].completedLevels).toBe(1);
    expect(() => game.report('b', 2)).toThrow();
  });

  it.each<[string, Step]>([
    ['a heartbeat', { action: 'heartbeat' }],
    ['a repeated level', { action: 'level_complete', round: 1, level: 1, score: 999 }],
    ['a skipped level', { action: 'level_complete', round: 1, level: 5, score: 999 }],
    ['another round', { action: 'level_finish', round: 0, level: 2 }],
    ['a late ready', { action: 'ready_world', round: 1 }],
    ['a late choice', { action: 'choose_world', round: 0, worldId: 1 }],
  ])('changes nothing for %s', (_, step) => {
    // The wait brings the clock to 15,000, past the 10,000 at which level 5 becomes possible. The
    // skipped level is thus ignored for being out of order and not refused for being too soon.
    const game = playing(['b'], FULL_RACE).complete('a', 1, 10).wait(9000);
    const { record } = game;
    expect(game.act('a', step).record).toBe(record);
  });
});

describe('the end', () => {
  const timeOut = (ranks: Record<string, [health: number, score: number]>) => (game: Game) => {
    const entries = Object.entries(ranks).map(
      ([id, [health, score]]) => [id, { health, score, at: 1 }] as const,
    );
    // The ranks must be in the record before the deaths, since the timeouts carry no health or
    // score of their own. The result is then held for 3000 ms, so that reports arriving apart are
    // still judged together.
    game.record = applyRanks(game.record, new Map(entries));
    for (const id of Object.keys(ranks)) game.die(id, 'timeout');
    expect(game.wait(2999).challenge.state).toBe('started');
    game.wait(1);
  };

  /** Among bots no ranks come through the socket, and an old one may be left from before. */
  const endAmongBots = (cause: string, reports: Record<string, LastRank>) => (game: Game) => {
    // This rank of zeros must lose to what "a" reports with the elimination; if it were used, "a"
    // would come last in the cases where health or score should save the place.
    game.record = applyRanks(game.record, new Map([['a', { health: 0, score: 0, at: 1 }]]));
    for (const [id, rank] of Object.entries(reports)) {
      const report = { cause, ...rank };
      if (id === 'a') game.act('a', { action: 'eliminate', ...report });
      else game.act('a', { action: 'bot_eliminate', targetId: id, ...report });
    }
    game.wait(3000);
  };

  // The last column is undefined where the match must still be running. Deaths at the same clock
  // time are placed by the order of their reports. A page heard at 5001 is lost at 35,001; one not
  // heard since the launch at 5000 has until 50,000. In a race the dead keep their mark: with
  // level 1 and 9 points set, 9 points don't beat it but 10 end the match at once, and giving up
  // forfeits it.
  it.each<[string, string[], object, (game: Game) => unknown, string | undefined]>([
    [
      'the later death is placed higher',
      ['b', 'c'],
      DEATHMATCH,
      (g) => g.die('a', 'skull').die('c'),
      'b:1: c:2:overflow a:3:skull',
    ],
    ['health decides at the bell', ['b'], DEATHMATCH, timeOut({ a: [5, 9], b: [6, 1] }), 'b:1: a:2:timeout'],
    ['then the score', ['b'], DEATHMATCH, timeOut({ a: [5, 9], b: [5, 1] }), 'a:1: b:2:score'],
    ['else it is a draw', ['b'], DEATHMATCH, timeOut({ a: [5, 1], b: [5, 1] }), 'a:1:timeout b:1:timeout'],
    ['a lone timeout loses', ['b'], DEATHMATCH, timeOut({ a: [9, 9] }), 'b:1: a:2:timeout'],
    [
      'health decides among bots too',
      [HAL],
      DEATHMATCH,
      endAmongBots('timeout', { [HAL]: { health: 3, score: 9 }, a: { health: 5, score: 1 } }),
      `a:1: ${HAL}:2:timeout`,
    ],
    [
      'also for the last human of a rated match',
      ['b', HAL],
      DEATHMATCH,
      (g) =>
        endAmongBots('timeout', { a: { health: 5, score: 2 }, [HAL]: { health: 5, score: 1 } })(g.die('b')),
      `a:1: ${HAL}:2:score b:3:overflow`,
    ],
    [
      'or else it is a draw',
      [HAL],
      DEATHMATCH,
      endAmongBots('timeout', { a: { health: 5, score: 1 }, [HAL]: { health: 5, score: 1 } }),
      `a:1:timeout ${HAL}:1:timeout`,
    ],
    [
      'a race that nobody got on in goes by points',
      [HAL],
      FULL_RACE,
      endAmongBots('overflow', { a: { score: 9 }, [HAL]: { score: 3 } }),
      `a:1:overflow ${HAL}:2:overflow`,
    ],
    ['silence loses', ['b'], DEATHMATCH, (g) => g.wait(35_001, { b: HEARD_ONCE }), 'a:1: b:2:disconnect'],
    ['two lost beats do not', ['b'], DEATHMATCH, (g) => g.wait(35_000, { b: HEARD_ONCE }), undefined],
    ['nor does a page that still loads', ['b'], DEATHMATCH, (g) => g.wait(49_999, { b: SILENT }), undefined],
    ['for 45 s', ['b'], DEATHMATCH, (g) => g.wait(50_000, { b: SILENT }), 'a:1: b:2:disconnect'],
    [
      'bots left over go by their scores',
      [JUNIOR, HAL],
      DEATHMATCH,
      (g) => g.act('a', { action: 'eliminate', cause: 'skull', botScores: { [JUNIOR]: 1, [HAL]: 2 } }),
      `${HAL}:1: ${JUNIOR}:2:score a:3:skull`,
    ],
    [
      'also when their host gives up a race that nobody got on in',
      [JUNIOR, HAL],
      FULL_RACE,
      (g) => g.act('a', { action: 'forfeit', cause: 'abandon', botScores: { [JUNIOR]: 1, [HAL]: 2 } }),
      `${HAL}:1: ${JUNIOR}:2:score a:3:abandon`,
    ],
    ['bots play on after their host died', ['b', HAL], DEATHMATCH, (g) => g.die('a'), undefined],
    [
      'and are lost when he falls silent',
      ['b', HAL],
      DEATHMATCH,
      (g) => g.die('a').wait(50_000, { a: SILENT }),
      `b:1: ${HAL}:2:disconnect a:3:overflow`,
    ],
    ['leaving a bot is no victory', [HAL], FULL_RACE, (g) => g.quit('a'), `${HAL}:1: a:2:abandon`],
    [
      'the last level wins a race',
      ['b'],
      FULL_RACE,
      (g) => [1, 2, 3, 4, 5].map((n) => g.complete('b', n)),
      'b:1: a:2:score',
    ],
    [
      'a saved mark must be beaten',
      ['b'],
      FULL_RACE,
      (g) => g.complete('a', 1, 9).die('a').complete('b', 1, 9),
      undefined,
    ],
    [
      'as by more points',
      ['b'],
      FULL_RACE,
      (g) => g.complete('a', 1, 9).die('a').complete('b', 1, 10),
      'b:1: a:2:overflow',
    ],
    [
      'or it wins',
      ['b'],
      FULL_RACE,
      (g) => g.complete('a', 1, 9).die('a').complete('b', 1, 9).die('b'),
      'a:1:overflow b:2:overflow',
    ],
    [
      'unless it is given up',
      ['b'],
      FULL_RACE,
      (g) => g.complete('a', 1, 9).die('a').quit('a'),
      'b:1: a:2:abandon',
    ],
  ])('%s', (_, guests, rules, play, places) => {
    const game = playing(guests, rules);
    play(game);
    expect(game.places()).toBe(places);
    const [first, second] = game.match.result?.standings ?? [];
    // A shared first place has no winner. Without a result both sides are undefined, so the check
    // also holds for matches still running.
    expect(game.match.result?.winnerId).toBe(second?.placement === 1 ? undefined : first?.id);
  });

  it.each<[string, (game: Game) => unknown, string]>([
    [
      'those whose time is up together',
      timeOut({ a: [0, 5], b: [0, 9], c: [0, 7] }),
      'b:1: c:2:score a:3:score',
    ],
    ['and those who leave one behind', timeOut({ a: [0, 5], b: [0, 3] }), 'c:1: a:2:timeout b:3:timeout'],
  ])('points part %s in a duel', (_, play, places) => {
    // `playing` won't do here, as a duel selects its world before anyone can get ready.
    const game = room(['b', 'c'], DUEL).start().choose(1).ready();
    play(game);
    expect(game.places()).toBe(places);
  });

  const disconnect: Step = { action: 'forfeit', cause: 'disconnect' };
  // The service returns at 10,000 and forgives until 40,000, exclusive: a disconnect at 39,999
  // cancels, one at 40,000 counts. A beat at 10,001 shows the page was there after the return, and
  // its lease ends at 40,001, just too late to be forgiven; with the long span, until 70,000, it
  // still is. A timeout from before the absence is held anew from the return, here until 13,000.
  it.each<[string, string, (game: Game) => unknown]>([
    ['cancelled', 'a broken connection', (g) => g.miss(10_000).wait(29_999).act('b', disconnect)],
    ['finished', 'a later one', (g) => g.miss(10_000).wait(30_000).act('b', disconnect)],
    ['finished', 'giving up', (g) => g.miss(10_000).quit('b')],
    [
      'cancelled',
      'silence ever since',
      (g) => g.miss(10_000).wait(50_000, { b: { polledAt: 0, beatAt: 10_000 } }),
    ],
    [
      'finished',
      'silence after a heartbeat',
      (g) => g.miss(10_000).wait(50_000, { b: { polledAt: 0, beatAt: 10_001 } }),
    ],
    [
      'cancelled',
      'the same while another process stands still',
      (g) => g.miss(10_000, timings.forgivenLongMs).wait(50_000, { b: { polledAt: 0, beatAt: 10_001 } }),
    ],
    ['started', 'a timeout that others may share', (g) => g.die('b', 'timeout').miss(10_000).wait(2999)],
    [
      'started',
      'one while another player is still unheard',
      (g) =>
        g
          .die('b', 'timeout')
          .miss(10_000)
          .wait(29_999, { a: { polledAt: 0, beatAt: 10_000 } }),
    ],
  ])('after an absence of the service, the match is %s by %s', (state, _, play) => {
    const game = playing(['b'], DEATHMATCH);
    play(game);
    expect(game.challenge.state).toBe(state);
  });

  // The figures agree with Elo at a factor of 32, averaged over the opponents. Equal ratings give
  // 16; beating 700 with 300 gives 29. A loser at 105 drops only to 100. In the last row "a" gets
  // about 32 for the strong bot and 16 for "b", so 24, while the bot's own rating stays. Against
  // bots alone nothing is rated.
  it.each<[string[], Record<string, number>, number[]]>([
    [['b'], {}, [16, -16]],
    [['b'], { b: 700 }, [29, -29]],
    [['b'], { a: 105, b: 105 }, [16, -5]],
    [['b', 'c'], {}, [16, 0, -16]],
    [[HAL], {}, [0, 0]],
    [[HAL, 'b'], { [HAL]: 3000 }, [24, 0, -8]],
  ])('rates a win over %j at %j', (guests, elos, deltas) => {
    const game = playing(guests, DEATHMATCH, null, elos);
    // Whoever goes last is placed highest, so the guests go in reverse. The standings then run "a"
    // first and the guests in their given order, which is the order of the deltas.
    for (const id of guests.toReversed()) {
      if (id === HAL) game.act('a', { action: 'bot_eliminate', targetId: id });
      else game.die(id);
    }
    expect(game.match.result?.standings.map(({ eloDelta }) => eloDelta)).toEqual(deltas);
    const { record } = game;
    // A finished match is settled for good: neither giving up nor silence afterwards may touch
    // places or ratings.
    expect(game.quit('a').wait(99_000, { a: SILENT }).record).toBe(record);
  });

  it('takes reports for bots from the host alone, and only for bots', () => {
    const game = playing(['b', HAL], DEATHMATCH);
    expect(() => game.act('b', { action: 'bot_forfeit', targetId: HAL })).toThrow();
    expect(() => game.act('a', { action: 'bot_forfeit', targetId: 'b' })).toThrow();
  });

  it('ends co-op quietly for who still asks for the inbox, and openly when a partner is gone', () => {
    // The inbox is asked for at 30,000, but no heartbeat has come since 0: the page is open, but
    // no longer in the game. The match goes on for the partner and ends when the same is found of
    // both.
    const polling = { beatAt: 0, polledAt: 30_000 };
    const quiet = playing(['b']).wait(30_000, { a: polling });
    expect([quiet.challenge.state, isListedFor(quiet.record, 'a'), isListedFor(quiet.record, 'b')]).toEqual([
      'started',
      false,
      true,
    ]);
    quiet.wait(0, { b: polling });
    expect([quiet.challenge.state, isListedFor(quiet.record, 'b')]).toEqual(['finished', false]);

    // Without inbox requests either, the silence has to last the full `coopSilenceMs`. Then the
    // match ends for both, with a result that is never rated.
    const left = playing(['b']).wait(59_999, { b: SILENT });
    expect(left.challenge.state).toBe('started');
    expect(left.wait(1, { b: SILENT }).match.result).toMatchObject({ cooperative: true, rated: false });
  });
});
