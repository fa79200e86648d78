/*
 * Checks when a running solo game is written to storage, when its record is erased, and how it
 * comes back. The saving tests keep a game at rest, alter the bench's records, save again and
 * compare what lies in storage. For the way back, `comeBack` sets a second session over the same
 * store with doubles for view and launch, so a test decides what the player answers and whether
 * the launch succeeds. The bench's intervals never fire; apart from the test with fake timers, a
 * save comes from a call and not from the clock.
 */
import { describe, expect, test, vi } from 'vitest';
import { drawnCell } from '../../board/board-drawing.fixture';
import type { FallingPiece } from '../../piece/types';
import { createSoloResumeLaunch } from './solo-resume-launch';
import { createSoloResumeSession, type SoloResumeChoice } from './solo-resume-session';
import { createSoloSaveBench } from './solo-save.fixture';

type Bench = ReturnType<typeof createSoloSaveBench>;

const KEY = 'qv_solo_save_v1_campaign';
const createGame = () => createSoloSaveBench('a b c\nd e f');

describe('a running game is kept', () => {
  // Each row is one disturbance that alone must hold back a save. The won level has a
  // `pendingAdvance` without `gameComplete`, so its record stays; with that flag the record goes,
  // as a later test shows.
  test.each<[string, (game: Bench) => unknown]>([
    ['in a cascade', ({ levelState }) => Object.assign(levelState, { resolvingCombo: {} })],
    ['while a gear match waits', ({ levelState }) => levelState.pendingGearMatchResolutions.add({})],
    ['while blocks break', ({ records }) => records.dyingBlocks.push({})],
    ['in an earthquake', ({ records }) => Object.assign(records.earthquake, { state: {} })],
    ['while a pushed block slides', ({ records }) => records.pushed.gravityHoldCells.push({})],
    ['while points fly', ({ records }) => Object.assign(records.hudAwards, { activeFlights: 1 })],
    ['while a card is chosen', ({ records }) => Object.assign(records.xp, { dialogOpen: true })],
    ['in a jackpot', ({ records }) => Object.assign(records.jackpot, { round: { active: true } })],
    ['in a won level', ({ records }) => Object.assign(records.completion, { pendingAdvance: {} })],
    ['while a wall rises', ({ records }) => Object.assign(records.attacks, { wallRise: {} })],
    ['while a parasite falls', ({ records }) => records.parasites.entries.push({ phase: 'falling' })],
    ['while a block falls', ({ board }) => board.grid[13][1]!.obj.position.setY(-6.4)],
    ['while a block slides', ({ board }) => board.grid[13][1]!.obj.position.setX(0.06)],
    ['after a turn of the board', ({ board }) => Object.assign(board.grid[13][1]!, { _boardFlipFall: {} })],
    ['without a piece', ({ board }) => Object.assign(board, { current: null })],
    ['with a piece in a portal', ({ board }) => Object.assign(board.current!, { portalAnim: {} })],
    ['behind its intro', ({ shown }) => shown.set('level-intro-overlay', 'active')],
    ['while it stands still', ({ runMode }) => Object.assign(runMode, { running: false })],
  ])('only at rest: not %s', (_, disturb) => {
    const game = createGame();
    expect(game.runtime.session.save()).toBe(true);
    const kept = game.storage.texts.get(KEY);
    // This differs from the 500 points already kept, so a write that got through would change the
    // text, even if `save` answered false.
    game.records.fields.score = 900;
    disturb(game);
    expect(game.runtime.session.save()).toBe(false);
    expect(game.storage.texts.get(KEY)).toBe(kept);
  });

  test('and one whose record is refused is told of once, until the next is kept', () => {
    const { records, runtime } = createGame();
    const warn = vi.spyOn(console, 'warn').mockReturnValue(undefined);
    // Level 0 is refused. The first refusal warns, the second is silent, the game kept at level 3
    // ends the silence, and the last refusal warns again: two warnings in all.
    const saved = [0, 0, 3, 0].map((level) => {
      records.fields.level = level;
      return runtime.session.save();
    });
    expect(saved).toEqual([false, false, true, false]);
    expect(warn).toHaveBeenCalledTimes(2);
    warn.mockRestore();
  });

  test('as soon as its board rests again, and then at the usual pace', () => {
    vi.useFakeTimers();
    const { runtime } = createGame();
    let isAtRest = false;
    const write = vi.fn(() => true);
    const session = createSoloResumeSession({
      window: { addEventListener() {}, removeEventListener() {} },
      startInterval: (callback, periodMs) => setInterval(callback, periodMs) as unknown as number,
      cancelInterval: (handle) => clearInterval(handle ?? undefined),
      store: { ...runtime.store, write },
      checkpoint: runtime.checkpoint,
      view: runtime.view,
      saveMode: () => 'campaign',
      recordMode: () => 'campaign',
      score: () => 500,
      canCapture: () => isAtRest,
      ended: () => false,
      launch: async () => true,
      startPlay() {},
    });
    session.install();
    vi.advanceTimersByTime(1000);
    expect(write).not.toHaveBeenCalled();
    isAtRest = true;
    // One write within 100 ms shows that the session tries often while it waits for the board.
    vi.advanceTimersByTime(100);
    expect(write).toHaveBeenCalledTimes(1);
    // Two more writes in 1500 ms make three: once a game is kept, the pace is slower.
    vi.advanceTimersByTime(1500);
    expect(write).toHaveBeenCalledTimes(3);
    // The release comes while the session waits for rest again, so the quick tries too must leave
    // no timer behind.
    isAtRest = false;
    vi.advanceTimersByTime(1000);
    session.release();
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
  });

  test.each<[string, (game: Bench) => unknown]>([
    ['practice', ({ runMode }) => Object.assign(runMode, { practice: true })],
    ['versus', ({ runMode }) => Object.assign(runMode, { versus: true })],
    ['the boss encounter', ({ runMode }) => Object.assign(runMode, { inferno: true })],
    ['a playtest', ({ records }) => Object.assign(records.editorMode, { playtest: true })],
    [
      'the world of another player',
      ({ records }) => Object.assign(records.worldContent, { onlineWorld: {} }),
    ],
  ])('but %s neither saves nor forgets', (_, enter) => {
    const game = createGame();
    game.runtime.session.save();
    const kept = game.storage.texts.get(KEY);
    enter(game);
    // In a campaign a score of 0 means that a new game begins, and erases the record. Here it
    // would show whether another mode still reaches the campaign's record.
    game.records.progress.score = 0;
    game.runtime.session.save();
    expect(game.storage.texts.get(KEY)).toBe(kept);
  });
});

describe('a game that is over is never offered again', () => {
  // The second `save` does the erasing here, without `forgetEndedGame`: the regular saving notices
  // the end by itself.
  test.each<[string, (game: Bench) => unknown]>([
    ['the skull pulses', ({ flags }) => Object.assign(flags, { skullObject: {} })],
    ['the game-over image shows', ({ shown }) => shown.set('gameover-img-overlay', 'active-overlay')],
    ['a record is asked for', ({ shown }) => shown.set('hs-modal', 'active')],
    [
      'the campaign is won',
      ({ records }) => Object.assign(records.completion, { pendingAdvance: { gameComplete: true } }),
    ],
    ['a new one begins', ({ records }) => Object.assign(records.progress, { score: 0 })],
  ])('when %s', (_, end) => {
    const game = createGame();
    game.runtime.session.save();
    end(game);
    game.runtime.session.save();
    expect(game.storage.texts.size).toBe(0);
  });

  test('however fast the player leaves it, and even when another page had saved it', () => {
    const { storage, runtime } = createGame();
    runtime.session.save();
    // This is a second page over the same storage, which has saved nothing itself.
    // `forgetEndedGame` erases at once and doesn't wait for a tick.
    createSoloSaveBench('a b c', storage).runtime.session.forgetEndedGame();
    expect(storage.texts.size).toBe(0);
  });

  test('nor when the boss, who follows its last level, has ended it', () => {
    const { storage, runtime, runMode } = createGame();
    runtime.session.save();
    // In this mode `save` leaves the record alone, as shown above, but `forgetEndedGame` still
    // counts the lost fight as the campaign's end. With `practice` set as well it doesn't, as the
    // next test shows.
    Object.assign(runMode, { inferno: true });
    runtime.session.forgetEndedGame();
    expect(storage.texts.size).toBe(0);
  });

  test.each([{ practice: true }, { inferno: true, practice: true }, { survival: true }])(
    'but it stays when the player left it and loses another: %o',
    (modes) => {
      const game = createGame();
      game.runtime.session.save();
      Object.assign(game.runMode, { ...modes, running: false });
      game.shown.set('gameover-img-overlay', 'active-overlay');
      game.runtime.session.forgetEndedGame();
      game.runtime.session.save();
      // Comparing the keys shows as well that no record was added for the mode being played.
      expect([...game.storage.texts.keys()]).toEqual([KEY]);
    },
  );

  test('but a game that waits for the end of a match stays', () => {
    const game = createGame();
    game.runtime.session.save();
    // The campaign is set aside while the match runs, so the game-over image belongs to the match
    // and says nothing about the stored game.
    Object.assign(game.records.interrupted, { snapshot: {} });
    Object.assign(game.runMode, { versus: true });
    game.shown.set('gameover-img-overlay', 'active-overlay');
    game.runtime.session.save();
    expect(game.storage.texts.size).toBe(1);
  });
});

// With 500 points the forgotten window could overwrite the record, with 0 it could erase it.
// Neither may happen once another window has saved.
test.each([500, 0])('a forgotten window with %i points leaves a newer game alone', (score) => {
  const forgotten = createGame();
  forgotten.records.progress.score = score;
  forgotten.runtime.session.save();
  createSoloSaveBench('a b c', forgotten.storage).runtime.session.save();
  const newer = forgotten.storage.texts.get(KEY);
  forgotten.runtime.session.save();
  // The first part makes sure that there is a newer record, since two missing ones would be equal
  // too.
  expect([newer === undefined, forgotten.storage.texts.get(KEY)]).toEqual([false, newer]);
});

describe('coming back', () => {
  // Saves a game, then builds a session over the same store whose `restore` is a double and whose
  // `canCapture` says no. The default `launch` restores and reports success.
  function comeBack(
    choice: SoloResumeChoice,
    launch = async (_: unknown, restore: () => void) => {
      restore();
      return true;
    },
  ) {
    const game = createGame();
    game.runtime.session.save();
    const logger = { warn: vi.fn() };
    const view = { show: vi.fn(async () => choice), tellUnreadable: vi.fn(async () => choice) };
    const canCapture = vi.fn(() => false);
    const restore = vi.fn();
    /** Whether the game was still on its way back each time that it was asked to run. */
    const starts: boolean[] = [];
    const startPlay = () => starts.push(session.restoring);
    const session = createSoloResumeSession({
      window: { addEventListener() {}, removeEventListener() {} },
      startInterval: () => 1,
      cancelInterval() {},
      store: game.runtime.store,
      checkpoint: { capture: game.runtime.checkpoint.capture, restore },
      view,
      saveMode: () => 'campaign',
      recordMode: () => 'campaign',
      score: () => 500,
      canCapture,
      ended: () => false,
      launch,
      startPlay,
      logger,
    });
    const startNew = vi.fn(() => 'new game');
    return { ...game, session, view, restore, startNew, logger, canCapture, starts };
  }

  // 'new' erases the record and passes on what `startNew` returns. Closing keeps the record and
  // answers false. 'continue' keeps it too and starts play once, when `restoring` is already
  // false.
  test.each([
    { choice: 'new', answer: 'new game', kept: 0, started: [] },
    { choice: null, answer: false, kept: 1, started: [] },
    { choice: 'continue', answer: true, kept: 1, started: [false] },
  ] as const)('choosing $choice', async ({ choice, answer, kept, started }) => {
    const { session, startNew, storage, starts } = comeBack(choice);
    expect(await session.request('campaign', startNew)).toBe(answer);
    expect(storage.texts.size).toBe(kept);
    expect(startNew).toHaveBeenCalledTimes(choice === 'new' ? 1 : 0);
    expect(starts).toEqual(started);
  });

  test('the old record guards the resumed game until it has one of its own', async () => {
    const { session, startNew, storage, canCapture, records } = comeBack('continue');
    const old = storage.texts.get(KEY);
    await session.request('campaign', startNew);
    expect(storage.texts.get(KEY)).toBe(old);
    canCapture.mockReturnValue(true);
    // The bench's `capture` reads this from `fields`; the session's own `score` still says 500.
    records.fields.score = 900;
    session.save();
    expect(JSON.parse(storage.texts.get(KEY)!).state.score).toBe(900);
  });

  test('nothing is saved while the game is being put together, and nobody asks twice', async () => {
    const second = vi.fn();
    // This runs in the midst of the first request. The second must answer false at once: if it
    // waited for the first, neither would end.
    const { session, startNew } = comeBack('continue', async () => {
      second(session.save(), await session.request('campaign', startNew));
      return false;
    });
    expect(await session.request('campaign', startNew)).toBe(false);
    expect(second).toHaveBeenCalledWith(false, false);
    expect(startNew).not.toHaveBeenCalled();
  });

  test('a launch that fails may be tried again; a record that fails is set aside with a word', async () => {
    // The launch fails before it restores anything, so the record is not to blame and stays under
    // its key.
    const offline = comeBack('continue', () => Promise.reject(new Error('No assets')));
    expect(await offline.session.request('campaign', offline.startNew)).toBe(false);
    expect([...offline.storage.texts.keys()]).toEqual([KEY]);

    // Here the launch calls `restore`, which throws, so the record is set aside under its key with
    // '_unreadable'. The notice is answered with 'continue', yet this request gives false. The
    // next one finds no record and starts a new game without a question.
    const broken = comeBack('continue');
    broken.restore.mockImplementation(() => {
      throw new Error('Unknown block');
    });
    expect(await broken.session.request('campaign', broken.startNew)).toBe(false);
    expect([...broken.storage.texts.keys()]).toEqual([`${KEY}_unreadable`]);
    expect(broken.view.tellUnreadable).toHaveBeenCalledOnce();
    expect(broken.logger.warn).toHaveBeenCalledWith(
      'Solo game recovery could not be restored',
      expect.any(Error),
    );
    expect(await broken.session.request('campaign', broken.startNew)).toBe('new game');
    expect(broken.view.tellUnreadable).toHaveBeenCalledOnce();
  });

  test.each([
    ['continue', 'new game'],
    [null, false],
  ] as const)('after the word on an unreadable game, %s leads to: %s', async (choice, answer) => {
    const { session, startNew, storage, view } = comeBack('continue');
    // The JSON breaks off, so the reading fails before a launch. Unlike after a failed restore,
    // 'continue' on this notice starts the new game within the same request.
    storage.texts.set(KEY, '{"version":1');
    view.tellUnreadable.mockResolvedValue(choice);
    expect(await session.request('campaign', startNew)).toBe(answer);
    expect(startNew).toHaveBeenCalledTimes(choice ? 1 : 0);
  });

  test('the player is counted in, and the menu comes back when the game never started', async () => {
    const returnToMenu = vi.fn();
    const playResumeIntro = vi.fn(async () => true);
    const launched = { start: true };
    const launch = createSoloResumeLaunch({
      campaignSession: { worldMode: 'practice', practiceReturnContext: {} },
      async launchGameplay(request) {
        if (launched.start) request.options?.onStarted?.();
      },
      saveMode: () => 'campaign',
      returnToMenu,
      playResumeIntro,
    });
    const save = createGame().runtime.checkpoint.capture('campaign');
    expect(await launch(save, () => {})).toBe(true);
    expect([playResumeIntro.mock.calls.length, returnToMenu.mock.calls.length]).toEqual([1, 0]);
    // The mocks aren't cleared, so the counts add up: the intro stays at 1, and the return to the
    // menu goes from 0 to 1.
    launched.start = false;
    expect(await launch(save, () => {})).toBe(false);
    expect([playResumeIntro.mock.calls.length, returnToMenu.mock.calls.length]).toEqual([1, 1]);
  });
});

test('an administrator marks the stored game too', () => {
  const { runtime, board } = createGame();
  board.current = { ...drawnCell('a'), row: 0, col: 0, vy: 6.5 } as FallingPiece;
  runtime.session.save();
  runtime.session.markRecordInvalid();
  // `adminUsedForRun` starts as false in the bench and no save follows the mark, so the mark must
  // reach the stored record itself. A refused record would fail here too, which shows that a piece
  // in mid-fall can be kept.
  expect(runtime.store.read('campaign')?.state.adminUsedForRun).toBe(true);
});
