/*
 * Drives the game-over flow through whole losses and checks what it asks of the game around it.
 * lostGame() builds a flow on fake dependencies that share one mutable game state and one log. A
 * test calls gameOver, then settle to end the announcement, then dismiss to leave the image; each
 * step works only with the callback that the step before it has handed over. The campaign tests
 * also collect the records that reach the highscore check.
 */
import { beforeEach, describe, expect, it, test } from 'vitest';
import type { EliminationCause } from './death-causes';
import { createGameOverFlow } from './game-over-flow';
import type { GameOverDeps, GameOverState } from './game-over-types';

/**
 * With every mode off and nothing pending, a loss stands and takes the last branch, that of the
 * campaign. Each test switches on just what it needs.
 */
const CAMPAIGN: GameOverState = {
  running: true,
  coop: false,
  survival: false,
  inferno: false,
  versus: false,
  demo: false,
  trailerCapture: false,
  practice: false,
  coopGameOverActive: false,
  editorPlay: false,
  autoPotionRescueActive: false,
  potionUseFxPending: false,
  levelCompletePendingCascade: false,
  pendingLevelAdvance: null,
  score: 900,
  onlineWorld: null,
  wonCampaign: null,
  activeLevelConfig: { world: 3, level: 2, globalLevel: 22 },
};

/** A lost game. Everything that the flow asks for is noted by name, with its arguments. */
function lostGame(state: Partial<GameOverState> = {}, deps: Partial<GameOverDeps> = {}) {
  const log: string[] = [];
  const game = { ...CAMPAIGN, ...state };
  const screen = { dismiss() {} };
  const death = { settle: (_?: boolean) => {} };
  const own: Partial<GameOverDeps> = {
    // A copy, so that the flow keeps the state from the moment of the loss: setupDefeat changes
    // game.running without touching the copy that the flow already holds.
    state: () => ({ ...game }),
    // Only keeps the callback. The announcement lasts until the test calls settle.
    presentDeath(_cause, _game, next) {
      death.settle = next;
    },
    endRun() {},
    setupDefeat() {
      game.running = false;
    },
    beginCoopDefeat() {
      game.coopGameOverActive = true;
    },
    showGameover(label, score, action) {
      log.push(`image ${label} ${score}`);
      screen.dismiss = action;
    },
    hideGameover() {},
    currentHighscoreDuration: () => 77,
    beginPostGameRanking: () => 'token',
    postGameRankingCurrent: () => true,
    checkAndShowHighscore: async () => false,
    ...deps,
  };
  // A dependency without a fake of its own writes its name and JSON arguments to the log and
  // returns undefined. Questions such as tryAutoPotionRescue or ratingPending are thus answered
  // with no. Fakes from own or deps log nothing unless they do so themselves.
  const flow = createGameOverFlow(
    new Proxy(own, {
      get: (target, name: keyof GameOverDeps) =>
        target[name] ??
        ((...args: unknown[]) => {
          // Callbacks have no JSON form, so leaveMatch(showStartScreen) is logged as plain
          // "leaveMatch".
          const values = args.filter((arg) => typeof arg !== 'function');
          log.push([name, ...values.map((value) => JSON.stringify(value))].join(' '));
        }),
    }) as GameOverDeps,
  );
  return {
    log,
    game,
    gameOver: (cause: EliminationCause = 'overflow', ...rest: [boolean?, boolean?]) =>
      flow.gameOver(cause, 'Overflow', ...rest),
    settle: (completed?: boolean) => death.settle(completed),
    /** To the next screen. */
    async dismiss() {
      // Emptied in place, since the fakes and the test hold this same array. What remains is what
      // follows the dismissal.
      log.length = 0;
      screen.dismiss();
      // A timeout runs after the promise callbacks already queued, so the asynchronous highscore
      // check has led on by the time the log is read.
      await new Promise((done) => setTimeout(done));
      return log;
    },
  };
}

describe('whether a loss stands', () => {
  const pending = { levelCompletePendingCascade: true };
  // A remote loss, a lost connection and a survival timeout stand even with a completed level
  // pending. The last row is turned away earlier, because the co-op defeat has already begun.
  test.each<[boolean, string, Partial<GameOverState>, EliminationCause, boolean?]>([
    [false, 'the level is complete', pending, 'overflow'],
    [false, 'the next level is planned', { pendingLevelAdvance: {} }, 'skull'],
    [false, 'a potion works', { potionUseFxPending: true }, 'timeout'],
    [true, 'a survival run has no time left', { ...pending, survival: true }, 'timeout'],
    [true, 'the partner is gone', { ...pending, coop: true }, 'disconnect'],
    [true, 'the partner lost', { ...pending, coop: true }, 'skull', true],
    [false, 'the co-op game is lost already', { coop: true, coopGameOverActive: true }, 'skull', true],
  ])('%s: %s', (stands, _, state, cause, remote) => {
    const { gameOver, game } = lostGame(state);
    gameOver(cause, false, remote);
    // Only setupDefeat stops the game here, so running tells whether the loss got through.
    expect(game.running).toBe(!stands);
  });

  it('gives way to a potion, except at the end of a survival run', () => {
    const rescue = { tryAutoPotionRescue: () => true };
    const { gameOver, game, log } = lostGame({}, rescue);
    gameOver('timeout');
    // The empty log shows that a rescued loss ends before any other dependency is asked for
    // anything.
    expect([game.running, log]).toEqual([true, []]);
    const survival = lostGame({ survival: true }, rescue);
    survival.gameOver('timeout');
    expect(survival.game.running).toBe(false);
  });

  it('counts once while the death is announced, and anew when play has gone on', () => {
    const { gameOver, settle, game, log } = lostGame();
    gameOver();
    const first = settle;
    gameOver('timeout');
    expect(log.filter((entry) => entry === 'recordGameFinished')).toHaveLength(1);
    // While an announcement is up, a second loss is ignored only if the game stands still; running
    // again makes it a new loss.
    game.running = true;
    gameOver('timeout');
    expect(log.filter((entry) => entry === 'recordGameFinished')).toHaveLength(2);
    first(true);
    expect(log.filter((entry) => entry.startsWith('image'))).toHaveLength(1);
  });

  it('forgets the saved game before anything is shown, and nothing follows a cancelled death', () => {
    const { gameOver, settle, log } = lostGame();
    gameOver();
    expect(log).toContain('discardSavedGame');
    // Only an explicit false means cancelled; settling with true or without an answer leads on.
    settle(false);
    expect(log.some((entry) => entry.startsWith('image'))).toBe(false);
  });

  it('drops the rewards, and stops the play that one has set going while the skull pulsed', () => {
    const { gameOver, game, log } = lostGame({ running: true });
    // The second argument asks to skip the defeat setup, but a game that is still running gets it
    // anyway.
    gameOver('skull', true);
    expect(log).toContain('dropRewards');
    expect(game.running).toBe(false);
  });
});

describe('what follows the death', () => {
  test.each<[string, Partial<GameOverState>, string[]]>([
    ['editor', { editorPlay: true }, ['returnToEditor']],
    ['co-op', { coop: true }, ['continueCoopRankings "skull" "Overflow"']],
    ['versus without a match', { versus: true }, ['leaveMatch']],
    ['practice', { practice: true }, ['returnFromPractice "game_over_skull"']],
    ['the boss', { inferno: true }, ['showStartScreen']],
    ['survival', { survival: true }, ['continueSurvivalRankings "skull" "Overflow"']],
  ])('in %s', async (_, state, next) => {
    const { gameOver, settle, dismiss, log } = lostGame(state);
    gameOver('skull');
    settle(true);
    expect(log.at(-1)).toBe('image Overflow 900');
    expect(log.some((entry) => entry.startsWith('reportLevelFinished'))).toBe(
      !state.editorPlay && !state.inferno,
    );
    // The editor asks whether a rating is pending before it returns; that question is logged but
    // is no screen.
    expect((await dismiss()).filter((entry) => entry !== 'ratingPending')).toEqual(next);
  });

  it.each([
    ['is another level in the demo', false],
    ['is left to the next scene in the trailer', true],
  ])('%s, which is no game', (_, trailerCapture) => {
    const { gameOver, settle, log } = lostGame({ demo: true, trailerCapture });
    gameOver();
    settle();
    expect(log.includes('restartDemo')).toBe(!trailerCapture);
    expect(log.filter((entry) => /recordGame|report|image/.test(entry))).toEqual([]);
  });

  it('is left to an online match that takes the loss over, at once when there is nothing to announce', () => {
    const { gameOver, log } = lostGame({ versus: true }, { eliminateVersusPlayer: () => true });
    // A deathmatch loss isn't announced, so the flow goes straight on and no settle is needed.
    gameOver('deathmatch');
    expect(log).toContain('recordGameFinished');
    expect(log.some((entry) => entry.startsWith('image'))).toBe(false);
  });

  it('tells the partner of the own death, and doesn’t echo his', () => {
    const own = lostGame({ coop: true });
    own.gameOver('skull');
    expect(own.log).toContain('sendCoopDefeat {"cause":"skull","causeLabel":"Overflow"}');
    const his = lostGame({ coop: true });
    his.gameOver('skull', false, true);
    expect(his.log.some((entry) => entry.startsWith('sendCoopDefeat'))).toBe(false);
  });
});

describe('after a campaign game', () => {
  let records: unknown[];
  beforeEach(() => {
    records = [];
  });
  // Notes the score and record it was given, then gives the chosen answer; an Error becomes a
  // rejected promise.
  const check =
    (answer: boolean | Error): GameOverDeps['checkAndShowHighscore'] =>
    async (score, record) => {
      records.push({ score, ...record });
      if (answer instanceof Error) throw answer;
      return answer;
    };
  async function nextScreens(state: Partial<GameOverState>, deps: Partial<GameOverDeps>) {
    const game = lostGame(state, deps);
    game.gameOver();
    game.settle(true);
    // Keeps only screens and warnings, leaving out bookkeeping calls.
    return (await game.dismiss()).filter((entry) => /^(show|open|warn)/.test(entry));
  }
  const community = { worldId: 'w7', name: 'Isle', isCommunityCampaign: true };

  it('the record decides what comes next', async () => {
    expect(await nextScreens({}, { checkAndShowHighscore: check(false) })).toEqual([
      'openRankingsAfterRecord "campaign"',
    ]);
    expect(records).toEqual([
      {
        score: 900,
        world: 3,
        level: 2,
        cause: 'overflow',
        causeLabel: 'Overflow',
        durationSeconds: 77,
        worldId: 'campaign',
      },
    ]);
    // When the check answers true, the flow opens no rankings after it.
    expect(await nextScreens({}, { checkAndShowHighscore: check(true) })).toEqual([]);
  });

  it('one that is lost to its boss is recorded with the points of its levels, and with its end', async () => {
    const record = { world: 8, level: 9, cause: null, durationSeconds: 9000, worldId: 'campaign' };
    const atBoss = { inferno: true, score: 40, wonCampaign: { score: 3_000_000, record } };
    expect(await nextScreens(atBoss, { checkAndShowHighscore: check(false) })).toEqual([
      'openRankingsAfterRecord "campaign"',
    ]);
    // The 40 points of the boss fight are left out. The stored record keeps its level and its 9000
    // seconds, and only its null cause is replaced by the real end.
    expect(records).toEqual([{ score: 3_000_000, ...record, cause: 'overflow', causeLabel: 'Overflow' }]);
  });

  it('a failed check leads on, unless another game has begun', async () => {
    const checkAndShowHighscore = check(new Error('offline'));
    // JSON.stringify writes an Error as {}, so its message doesn't show in the log.
    expect(await nextScreens({}, { checkAndShowHighscore })).toEqual([
      'warn "Post-game online flow failed; continuing game flow" {}',
      'openRankingsAfterRecord "campaign"',
    ]);
    const stale = { checkAndShowHighscore, postGameRankingCurrent: () => false };
    expect(await nextScreens({}, stale)).toEqual([]);
  });

  it('a community world asks for its rating first', async () => {
    const onlineWorld = community as unknown as GameOverState['onlineWorld'];
    const deps = { ratingPending: () => true, openRating: (next: () => void) => next() };
    const checkAndShowHighscore = check(false);
    // The faked openRating leads on at once and isn't logged, so only the screens after the rating
    // appear.
    expect(await nextScreens({ onlineWorld }, { ...deps, checkAndShowHighscore })).toEqual([
      'showStartScreen',
      'openCommunityRankings "w7" "Isle"',
    ]);
    expect(records).toMatchObject([{ level: 22, worldId: 'w7' }]);
    const unpublished = { ...community, worldId: undefined } as unknown as GameOverState['onlineWorld'];
    expect(await nextScreens({ onlineWorld: unpublished }, { checkAndShowHighscore })).toEqual([
      'showStartScreen',
    ]);
    // Still the one record from the published world: without a worldId, the highscore check isn't
    // called.
    expect(records).toHaveLength(1);
  });
});
