/*
 * Runs the victory flow against stubs that write what happens into one log, so that the order of
 * the steps can be compared as a list. Dialogs do not close by themselves: they leave their
 * continuation in waiting, and the test calls it to go on. Score, prompt and server answers are
 * read from run at the moment of use, so a test sets them before the step that needs them. The
 * last tests check the figures behind the pages: cards, legends, completion share and rank.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ScoreRow } from '../../rankings/record-types';
import { fightBench } from '../encounter.fixture';
import { createCampaignEndgameStats } from './campaign-endgame-stats';
import { completionShare } from './ending-ranking';
import { createInfernoVictoryFlow } from './victory-flow';
import { createInfernoVictoryRuntimeData } from './victory-runtime-data';
import type { InfernoVictoryDeps } from './victory-types';

// The stubs take the timer functions when victory() builds them, so the fake ones must be in place
// before each test.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Notice = { onDone?(end: { cancelled: boolean }): void };

/** A won fight. `log` tells what the player and the server would notice; the dialogs wait to be answered. */
function victory({ practice = false, admin = false, owns = false } = {}) {
  const log: string[] = [];
  // Makes a stub that logs its name and its plain arguments. Objects are dropped, which keeps the
  // entries short and comparable.
  const note =
    (name: string) =>
    (...details: unknown[]): void =>
      void log.push([name, ...details.filter((detail) => typeof detail !== 'object')].join(' '));
  const run = {
    inferno: true,
    prompt: false,
    token: 0,
    score: 500,
    campaignScore: 0,
    answers: {} as Record<string, unknown>,
  };
  // Holds the continuation of each dialog that is open. Calling one stands for the player closing
  // that dialog.
  const waiting: { notice?: Notice; gem?: () => void; score?: () => void; pages?: () => void } = {};
  let afterClose: (() => void) | null = null;
  const storage = { getItem: () => null, setItem() {} } as unknown as Storage;

  const deps = {
    startTimeout: globalThis.setTimeout,
    cancelTimeout: globalThis.clearTimeout,
    async fetch(address: string) {
      log.push(`ask ${address}`);
      const answer = Object.entries(run.answers).find(([part]) => address.includes(part))?.[1];
      // The first key of run.answers that occurs in the address decides the answer. Without a
      // match the promise never settles, which plays a silent server rather than a failing one.
      return answer === undefined ? new Promise(() => {}) : { json: async () => answer };
    },
    isInferno: () => run.inferno,
    isPractice: () => practice,
    isAdmin: () => admin,
    isOnline: () => true,
    stats: createCampaignEndgameStats({ storage }),
    postTelemetry: async (key: string, event: string) => {
      log.push(`tell ${key} ${event}`);
      return false;
    },
    telemetryKey: 'campaign:g0',
    highscoresApi: '/highscores',
    statsApi: '/stats',
    score: () => run.score,
    wonCampaign: () => ({ score: run.campaignScore, record: {} }),
    itemMeta: (id: string) => ({ label: id, src: '' }),
    blockMeta: (id: string) => (id === 'hook_shield' ? undefined : { label: id, asset: `${id}.png` }),
    cardDefinitions: [
      { id: 'time_1', label: 'Time', asset: 't.jpg', modes: ['campaign'] },
      { id: 'time_2', label: 'More time', asset: 't2.jpg', modes: ['campaign'] },
      { id: 'duel', label: 'Duel', asset: 'd.jpg', modes: ['duel'] },
      { id: 'bare', label: 'Bare', modes: ['campaign'] },
    ],
    cardText: (text: string) => text,
    legendaryDefinitions: () => [{ id: 'legendary_ent' }, { id: 'legendary_ziraroz' }],
    ownedLegendaryCards: () => [],
    legendaryTrophyName: () => 'Ent',
    legendaryMysteryAsset: () => '',
    ownsZirarozCard: () => owns,
    awardZirarozCard: note('card'),
    locale: () => 'en',
    getCampaignWorlds: () => [{ name: 'Forest' }],
    worldUiAsset: () => 'map.png',
    view: {
      captureGem: () => false,
      flyGemToReward() {},
      showGem(goOn: () => void) {
        log.push('gem');
        waiting.gem = goOn;
      },
      showEndgame(goOn: () => void, { rank }: { rank: number | null }) {
        log.push(`pages, rank ${rank}`);
        waiting.pages = goOn;
      },
      release() {},
    },
    showStartScreen: note('menu'),
    returnFromPractice: note('practice map'),
    transition: {
      signal: null,
      // Each begin raises the token, so whoever holds an earlier one is no longer current.
      begin: () => ++run.token,
      isCurrent: (token: number) => token === run.token,
      setAfterClose(action: (() => void) | null) {
        afterClose = action;
      },
    },
    async checkHighscore(score: number) {
      log.push(`record ${score}`);
      return run.prompt;
    },
    durationSeconds: () => 60,
    activeLevel: () => ({ world: 9, level: 1 }),
    liveRank: () => 12,
    totalPlaySeconds: () => null,
    stopGameplay() {},
    playVictoryMusic() {},
    playEndgameMusic: note('music'),
    recordGameFinished: note('finished'),
    awardScore(points: number, { ignoreMultiplier = false } = {}) {
      // Points count double unless the multiplier is ignored. From 500 the reward must therefore
      // lead to 1,000,500; without the flag it would be 2,000,500.
      run.score += points * (ignoreMultiplier ? 1 : 2);
    },
    // Clearing ends a waiting notice as cancelled, so a flow that cleared after showing its own
    // notice would cut itself off.
    clearFloatingTexts: () => waiting.notice?.onDone?.({ cancelled: true }),
    showFloatingText(...notice: unknown[]) {
      log.push(String(notice[0]));
      // The seventh argument carries the options with onDone.
      waiting.notice = notice[6] as Notice;
    },
    showGameoverImage(score: number, goOn: () => void) {
      log.push(`score ${score}`);
      waiting.score = goOn;
    },
    hideGameoverImage() {},
    rewardIcon: () => null,
  } as unknown as InfernoVictoryDeps;

  const flow = createInfernoVictoryFlow(deps);
  return { flow, deps, run, log, waiting, closePrompt: () => afterClose?.() };
}

/**
 * Advancing by 0 ms lets pending promises and timers already due run, without reaching any later
 * time limit.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

describe('a victory', () => {
  // The second begin must leave no trace: finished, card and notice are logged once. Each
  // splice(0) reads the log and empties it, so the next comparison sees new entries only.
  it('leads from the reward to the last pages and to the menu', async () => {
    const { flow, run, log, waiting } = victory();
    run.answers = { '/check': { ok: true, rank: 3 }, '/stats': { timesPlayed: 40, timesCompleted: 1 } };
    flow.begin();
    flow.begin();
    expect(log.splice(0)).toEqual(['finished', 'card', '+1.000.000']);
    waiting.notice?.onDone?.({ cancelled: false });
    waiting.gem?.();
    waiting.score?.();
    await settle();
    expect(log.splice(0)).toEqual([
      'gem',
      'score 1000500',
      'record 1000500',
      'tell campaign:g0 played',
      'tell campaign:g0 completed',
      'ask /highscores/check?score=1000500&worldId=campaign',
      'ask /stats?levelKey=campaign%3Ag0',
      'music',
      'pages, rank 3',
    ]);
    waiting.pages?.();
    expect(log).toEqual(['menu']);
  });

  // The ranking request gets no answer here. The pages must hold back at first and then, within
  // 3500 ms, open with the live rank of 12.
  it('shows the live rank when the server is silent', async () => {
    const { flow, log } = victory({ owns: true });
    flow.begin(null, { resumed: true });
    await settle();
    expect(log).not.toContain('pages, rank 12');
    await vi.advanceTimersByTimeAsync(3500);
    expect(log.at(-1)).toBe('pages, rank 12');
  });

  // Practice skips the points, the card, the telemetry and the pages, but the score of 500 is
  // still offered as a record.
  it('of practice is neither rewarded nor told', async () => {
    const { flow, log } = victory({ practice: true });
    flow.begin();
    await settle();
    expect(log).toEqual(['finished', 'record 500', 'practice map inferno_completed']);
  });

  // The first begin has already raised the score from 500 to 1,000,500. The resumed one passes the
  // guard against a second start and must leave that score alone. An admin's flow asks no server,
  // so the rank is the live 12.
  it('that was interrupted goes on at the record, without a second reward', async () => {
    const { flow, run, log } = victory({ admin: true });
    flow.begin();
    log.length = 0;
    flow.begin(null, { resumed: true });
    await settle();
    expect([run.score, ...log]).toEqual([1_000_500, 'record 1000500', 'music', 'pages, rank 12']);
  });

  // While the prompt is open, nothing notes the record as done, so each return asks for it again.
  // Closing the prompt leads to the pages and reports the record; from then on each return opens
  // the pages directly. The score stays at 500 because the fight is restored with its victory
  // already begun, which skips the reward.
  it('that a match interrupts twice asks for its record until that is answered', async () => {
    const { flow, run, log, closePrompt } = victory({ admin: true });
    const { encounter, pass, read } = fightBench({ onVictory: flow.begin });
    /** A match takes the game away, and the finale plays again. */
    async function interrupt(): Promise<string[]> {
      const saved = encounter.capture();
      encounter.stop();
      flow.reset();
      log.length = 0;
      encounter.start();
      encounter.restore(saved);
      pass(0);
      read();
      pass(900);
      await settle();
      return log.splice(0);
    }
    run.prompt = true;
    encounter.restore({ ...encounter.capture(), phase: 'finale', victoryBegun: true });
    expect(await interrupt()).toEqual(['record 500']);
    expect(await interrupt()).toEqual(['record 500']);
    closePrompt();
    await settle();
    expect(await interrupt()).toEqual(['music', 'pages, rank 12']);
    expect(await interrupt()).toEqual(['music', 'pages, rank 12']);
    // As for a player who leaves the pages to follow a friend.
    await flow.register();
    // A flow resumed behind its record counts the record as started, so registering again does
    // nothing.
    expect(log).toEqual([]);
  });

  // The higher score wins: 3,000,000 campaign points beat the 500 of the fight, while 400 lose to
  // them. The rank must be asked for the same number that was entered.
  it.each([
    [3_000_000, 3_000_000],
    [400, 500],
  ])('after a campaign of %i points is entered, and placed, with %i', async (campaignScore, entered) => {
    const { flow, run, log } = victory();
    run.campaignScore = campaignScore;
    flow.begin(null, { resumed: true });
    await settle();
    const asked = `ask /highscores/check?score=${entered}&worldId=campaign`;
    expect(log).toEqual(expect.arrayContaining([`record ${entered}`, asked]));
  });

  // With a prompt open the flow stops after the record, and only closing the prompt leads on to
  // the map.
  it('waits for the prompt of a record', async () => {
    const { flow, run, log, closePrompt } = victory({ practice: true });
    run.prompt = true;
    flow.begin();
    await settle();
    expect(log.at(-1)).toBe('record 500');
    closePrompt();
    expect(log.at(-1)).toBe('practice map inferno_completed');
  });

  // A rejected check is warned about once and must not strand the player before the next screen.
  it('goes on when the record fails', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { flow, deps, log } = victory({ practice: true });
    deps.checkHighscore = () => Promise.reject(new Error('offline'));
    flow.begin();
    await settle();
    expect(warn).toHaveBeenCalledOnce();
    expect(log.at(-1)).toBe('practice map inferno_completed');
    warn.mockRestore();
  });

  // The notice ends normally, not cancelled, yet the gem must not appear, since the flow was reset
  // in the meantime.
  it('ends where the player leaves it', () => {
    const { flow, run, log, waiting } = victory();
    flow.begin();
    flow.reset();
    run.inferno = false;
    waiting.notice?.onDone?.({ cancelled: false });
    expect(log).not.toContain('gem');
  });
});

// time_1 and time_2 merge into one entry with 2 + 3 = 5 and take label and picture of the first.
// The duel card and the one without a picture are left out. The boss counts as captured although
// ownsZirarozCard answers false.
it('sums up cards by family and puts the boss last among the legends', () => {
  const { flow, deps } = victory();
  deps.stats.snapshot = () => ({
    ...createCampaignEndgameStats({ storage: { getItem: () => null } as unknown as Storage }).snapshot(),
    cards: { time_1: 2, time_2: 3 },
    items: { potion: { acquired: 4, used: 1 } },
  });
  const { cards, items, legends } = flow.endgameData({});
  expect(cards).toEqual([{ id: 'time', label: 'Time', src: 't.jpg', count: 5 }]);
  expect(items).toHaveLength(15);
  expect(items.find(({ id }) => id === 'potion')?.acquired).toBe(4);
  expect(legends?.map(({ id, captured }) => [id, captured])).toEqual([
    ['legendary_ent', false],
    ['legendary_ziraroz', true],
  ]);
});

// 1 of 40 is 2.5 %, and 1 of 2000, which is 0.05 %, is shown as 0.1. There is no share for as few
// as 9 runs, for more completions than runs (12 of 10), or for a count that is not a number.
it.each([
  [9, 5, null],
  [40, 1, 2.5],
  [2000, 1, 0.1],
  [10, 12, null],
  ['x', 1, null],
])('of %s runs %s came to the end: %s %%', (played, completed, share) => {
  expect(completionShare(played, completed)).toBe(share);
});

// Against 500 points the cached 900 and 501 are higher, so the rank is 1 + 2 = 3; the equal 500
// does not push it down. A loaded rank of 4 wins over the cache, and an empty cache gives null.
it.each<[string, number | null, (ScoreRow | number)[] | null, number | null]>([
  ['the loaded leaderboard', 4, [1], 4],
  ['only strictly higher scores of the cached one', null, [900, { score: 500 }, { score: 501 }, 20], 3],
  ['nothing', null, [], null],
])('ranks by %s', (_, loaded, cached, rank) => {
  const data = createInfernoVictoryRuntimeData({
    score: () => 500,
    computeRank: () => loaded,
    readCampaignScores: () => cached,
    userId: () => '',
    confirmedPlaySeconds: () => 5,
    unconfirmedPlaySeconds: () => 5,
  });
  expect([data.liveRank(), data.totalPlaySeconds()]).toEqual([rank, null]);
});
