/*
 * Checks the flow of rewards from a filling bar to resumed play, on a bench with fake time. A
 * table first leads a choice from each of its states through one event and compares the state and
 * log that result. The tests after it follow longer paths: several choices in a row, failed
 * dialogs, hints, completed levels, choices staged between levels, and saved games. The waits are
 * exact, since 420 ms is the reveal delay and 3000 ms the longest wait for pictures.
 */
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { createRewardsBench, type RewardsBench } from './experience-rewards.fixture';

// Fake timers must be in place before a bench is built and its first choice queued.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Exactly one full bar on the bench, with nothing left over.
 */
const fill = ({ progress }: RewardsBench) => progress.add(1000);

/** Brings a choice into each of its states. */
const REACH = {
  idle: () => {},
  queued: fill,
  // The earthquake makes the full bar an owed choice. Ending it changes nothing by itself, because
  // the choice stays owed until `flushDeferredIfReady` is called.
  deferred(bench: RewardsBench) {
    bench.board.earthquake = true;
    fill(bench);
    bench.board.earthquake = false;
  },
  async open(bench: RewardsBench) {
    fill(bench);
    await bench.wait(420);
  },
  async closing(bench: RewardsBench) {
    await REACH.open(bench);
    // Set by hand, as the bench has no closing animation that would set it.
    bench.state.dialogClosing = true;
  },
};

type Step = (bench: RewardsBench) => unknown;
const reveal: Step = ({ wait }) => wait(420);
/**
 * One frame of the game, as far as an owed choice is concerned.
 */
const frame: Step = ({ queue }) => queue.flushDeferredIfReady();
const abort: Step = ({ lifecycle }) => lifecycle.abortForMatchEnd();
const finish: Step = ({ lifecycle }) => lifecycle.finishDialogAndContinue();
const recover: Step = ({ lifecycle }) => lifecycle.recover();
/**
 * The session is released first because `resetDialog` only forgets the timer handle and doesn't
 * stop the timer.
 */
const newGame: Step = ({ flow, state }) => {
  flow.release();
  state.resetDialog();
};
const quake: Step = ({ board }) => {
  board.earthquake = true;
};
const cascade: Step = ({ board }) => {
  board.busy = true;
};
const jackpot: Step = ({ board }) => {
  board.jackpot = true;
};

// Each row gives the state to start from, the event in words, its steps, the state that must
// follow and the whole log. An earthquake or a jackpot defers the choice as soon as the bar is
// full, whereas a cascade lets it queue and defers it only at the reveal.
test.each<[keyof typeof REACH, string, Step[], string, string[]]>([
  ['idle', 'a full bar', [fill], 'queued', []],
  ['idle', 'a full bar in an earthquake', [quake, fill], 'deferred', []],
  ['idle', 'a full bar in a jackpot', [jackpot, fill], 'deferred', []],
  ['idle', 'a full bar in a cascade', [cascade, fill], 'queued', []],
  ['queued', 'its time', [reveal], 'open', ['open hand 1']],
  ['queued', 'a board that still resolves', [cascade, reveal], 'deferred', []],
  ['queued', 'a jackpot that came first', [jackpot, reveal], 'deferred', []],
  ['queued', 'more experience', [fill, reveal], 'open', ['open hand 1']],
  ['queued', 'the end of the match', [abort, reveal], 'idle', []],
  ['queued', 'a new game', [newGame, reveal], 'idle', []],
  ['deferred', 'a frame in which nothing holds it up', [frame], 'queued', []],
  ['deferred', 'a frame in an earthquake', [quake, frame], 'deferred', []],
  ['deferred', 'the end of the match', [abort, frame, reveal], 'idle', []],
  ['open', 'a failure', [recover], 'idle', ['open hand 1']],
  ['open', 'a second choice', [({ queue }) => queue.queue()], 'open', ['open hand 1']],
  ['open', 'the end of the match', [abort, reveal], 'idle', ['open hand 1']],
  ['closing', 'its last frame', [finish], 'idle', ['open hand 1', 'bar emptied']],
  ['closing', 'the end of the match', [abort, reveal], 'idle', ['open hand 1']],
])('a choice that is %s meets %s', async (from, _, steps, to, log) => {
  const bench = createRewardsBench();
  await REACH[from](bench);
  // Makes sure that the start was really reached, so a row can't pass from the wrong state.
  expect(bench.stage()).toBe(from);
  for (const step of steps) await step(bench);
  expect(bench.stage()).toBe(to);
  expect(bench.log).toEqual(log);
});

describe('a full bar', () => {
  it('gives one choice after the other, each from a bar that fills anew', async () => {
    const bench = createRewardsBench();
    // Of 2600 points, 1000 fill the bar and 1600 wait. After the first choice another 1000 go in,
    // and after the second the last 600, which fill nothing.
    bench.progress.add(2600);
    expect(bench.state).toMatchObject({ value: 1000, pendingValue: 1600 });
    await bench.wait(420);
    expect(bench.lifecycle.finishDialogAndContinue()).toBe(true);
    expect(bench.state.value).toBe(0);
    // The emptied bar is shown for 80 ms before the waiting points pour in, then the usual reveal
    // delay runs.
    await bench.wait(80 + 420);
    expect(bench.takeLog()).toEqual(['open hand 1', 'bar emptied', 'open hand 2']);
    bench.lifecycle.finishDialogAndContinue();
    await bench.wait(80);
    expect(bench.state).toMatchObject({ value: 600, pendingValue: 0 });
    await bench.wait(500);
    expect(bench.takeLog()).toEqual(['bar emptied', 'play']);
  });

  it('is offered again with a new hand when its dialog fails, even half-way', async () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    let broken = true;
    // The type is written out because the override refers to `bench` itself, which TypeScript
    // couldn't infer.
    const bench: RewardsBench = createRewardsBench({
      showDialog() {
        bench.state.dialogCycle++;
        bench.state.dialogOpen = true;
        // Throws after the dialog is marked as open, so recovery has to clear a half-opened
        // choice.
        if (broken) throw new Error('no picture');
        return true;
      },
    });
    fill(bench);
    await bench.wait(420);
    expect(report).toHaveBeenCalledOnce();
    expect(bench.stage()).toBe('idle');
    broken = false;
    // Recovery takes 120 ms before it queues the choice again. The bar has stayed full, so no
    // experience is lost.
    await bench.wait(120 + 420);
    expect(bench.stage()).toBe('open');
    expect(bench.state.value).toBe(1000);
  });

  it('waits for the pictures of its cards, but not for ever', async () => {
    const signals: (AbortSignal | null | undefined)[] = [];
    const bench = createRewardsBench({
      preloadAssets(_, { signal }) {
        signals.push(signal);
        // Never settles, so only the time limit can end the wait.
        return new Promise(() => {});
      },
    });
    fill(bench);
    // One millisecond short of the limit, and long past the reveal delay, which alone doesn't open
    // the choice.
    await bench.wait(2999);
    expect(bench.stage()).toBe('queued');
    await bench.wait(1);
    expect(bench.stage()).toBe('open');
    // Giving up also aborts the preload, and the session is left with no timers or assets pending.
    expect(signals.map((signal) => signal?.aborted)).toEqual([true]);
    expect(bench.flow).toMatchObject({ pendingTimers: 0, pendingAssets: 0 });
  });

  it('keeps its place in the shared luck when the board puts its hand off', async () => {
    const bench = createRewardsBench();
    fill(bench);
    cascade(bench);
    await bench.wait(420);
    bench.board.busy = false;
    expect(bench.queue.flushDeferredIfReady()).toBe(true);
    await bench.wait(420);
    // Still hand 1: the postponed offer was reused, so no second roll was taken.
    expect(bench.takeLog()).toEqual(['open hand 1']);
  });
});

it('gives the item back that paid for a choice that failed, and leaves the bar alone', async () => {
  const returned = vi.fn();
  const bench = createRewardsBench();
  bench.state.value = 300;
  // Opens a choice directly, without a full bar, as one that an item pays for. The payment is set
  // afterwards and belongs to this choice.
  bench.actions.showDialog([]);
  bench.state.returnPayment = returned;
  bench.lifecycle.recover();
  expect(returned).toHaveBeenCalledOnce();
  await bench.wait(120);
  expect(bench.runMode.running).toBe(true);

  bench.actions.showDialog([]);
  bench.state.returnPayment = returned;
  // A finished choice has used up its payment, so the failure after it must not return the item a
  // second time. The bar keeps its 300 in both cases.
  bench.lifecycle.finishDialogAndContinue();
  bench.lifecycle.recover();
  expect(returned).toHaveBeenCalledOnce();
  expect(bench.state.value).toBe(300);
});

it('shows the hints that a choice has left one by one, then goes on', async () => {
  const closes: (() => void)[] = [];
  // `push` returns the new length, which is at least 1, so the hint always reports that it was
  // shown.
  const hint = (onClose: () => void) => Boolean(closes.push(onClose));
  const bench = createRewardsBench({ showPendingSecretHint: hint, showPendingUpgradeCardsTip: hint });
  await REACH.open(bench);
  expect(bench.lifecycle.finishDialogAndContinue()).toBe(true);
  expect(closes).toHaveLength(1);
  closes[0]!();
  expect(closes).toHaveLength(2);
  // However long the second hint stays open, play doesn't begin under it.
  await bench.wait(1000);
  expect(bench.takeLog()).toEqual(['open hand 1', 'bar emptied']);
  closes[1]!();
  // Nobody else may start play before its time.
  expect(bench.flow.playWaits).toBe(true);
  await bench.wait(500);
  expect([bench.flow.playWaits, ...bench.takeLog()]).toEqual([false, 'play']);
});

it('goes on after a hint under which another choice has come and gone', async () => {
  let close = () => {};
  const bench = createRewardsBench({
    showPendingSecretHint(onClose) {
      close = onClose;
      return true;
    },
  });
  await REACH.open(bench);
  bench.lifecycle.finishDialogAndContinue();
  // Stands for another choice that opened and closed while the hint was up. Closing the hint must
  // still resume play, or the game would stand still.
  bench.state.dialogCycle++;
  bench.takeLog();
  close();
  expect(bench.takeLog()).toEqual(['play']);
});

describe('a completed level', () => {
  // Answers whether the level was held back.
  function completeLevel(bench: RewardsBench) {
    bench.levelCompletion.pendingAdvance = { nextLevel: 2 };
    return bench.completion.holdLevelCompletionIfNeeded();
  }

  it('waits for experience in the air, and for the choice that it earns', async () => {
    const bench = createRewardsBench();
    bench.hudAwards.pendingXPFlightAwards = 1;
    expect(completeLevel(bench)).toBe(true);
    expect(bench.levelCompletion).toMatchObject({ waitingForXPReward: true, timerFrozen: true });
    expect(bench.runMode.running).toBe(false);

    // The points land: the flight count drops first, then the bar fills, and only then may the
    // level go on.
    bench.hudAwards.pendingXPFlightAwards = 0;
    fill(bench);
    expect(bench.completion.continueLevelCompletion()).toBe(true);
    await bench.wait(420);
    expect(bench.takeLog()).toEqual(['open hand 1']);
    expect(bench.lifecycle.finishDialogAndContinue()).toBe(true);
    // The banner follows the choice directly, with no play in between.
    expect(bench.takeLog()).toEqual(['bar emptied', 'banner']);
    expect(bench.levelCompletion.waitingForXPReward).toBe(false);
  });

  it('shows its banner at once when the last experience fills nothing', () => {
    const bench = createRewardsBench();
    bench.hudAwards.pendingXPFlightAwards = 1;
    completeLevel(bench);
    bench.hudAwards.pendingXPFlightAwards = 0;
    // 10 of 1000 points earn no choice, so nothing stands between the level and its banner.
    bench.progress.add(10);
    expect(bench.completion.continueLevelCompletion()).toBe(true);
    expect(bench.log).toEqual(['banner']);
  });

  it('lets its cascade end first', () => {
    const bench = createRewardsBench();
    fill(bench);
    // The bar is full and a choice is queued, yet the level isn't held and play keeps running, so
    // the cascade can finish.
    bench.levelCompletion.pendingCascade = true;
    expect(completeLevel(bench)).toBe(false);
    expect(bench.runMode.running).toBe(true);
  });
});

describe('choices earned between two levels', () => {
  it('are made before the next one begins', async () => {
    const bench = createRewardsBench();
    const begin = vi.fn();
    // Nothing is staged yet, so the caller starts the level itself and the continuation isn't
    // called.
    expect(bench.progress.resolveLevelBonusAtStart(begin)).toBe(false);
    // 2500 points make two choices and leave 500 in the bar. They are only counted here, and no
    // dialog is queued.
    expect(bench.progress.stageDeferredLevelBonus(2500)).toBe(true);
    expect(bench.state).toMatchObject({ value: 500, pendingValue: 0, deferredRewardChoices: 2 });
    expect(bench.stage()).toBe('idle');

    expect(bench.progress.resolveLevelBonusAtStart(begin)).toBe(true);
    for (const left of [1, 0]) {
      await bench.wait(500);
      expect(bench.stage()).toBe('open');
      bench.lifecycle.finishDialogAndContinue();
      // The staged choices were paid for when they were counted, so finishing one lowers the count
      // and leaves the 500 alone.
      expect(bench.state).toMatchObject({ deferredRewardChoices: left, value: 500 });
    }
    // The level begins exactly 120 ms after the last choice, and only once.
    await bench.wait(119);
    expect(begin).not.toHaveBeenCalled();
    await bench.wait(1);
    expect(begin).toHaveBeenCalledOnce();
    expect(bench.takeLog()).toEqual(['open hand 1', 'open hand 2']);
  });

  it.each([0, -5, Number.NaN])('are not earned by %s points', (points) => {
    const bench = createRewardsBench();
    // Comparing whole snapshots shows that refused points leave no trace in any saved field.
    const before = bench.state.snapshot();
    expect(bench.progress.stageDeferredLevelBonus(points)).toBe(false);
    expect(bench.state.snapshot()).toEqual(before);
  });
});

it('gives the trailer one choice for one link', () => {
  const armed = { value: false };
  const bench = createRewardsBench({
    trailerCaptureMode: () => true,
    trailerUpgradeShowcaseArmed: () => armed.value,
  });
  bench.state.value = 900;
  // While the showcase isn't armed, capture mode ignores the points and the bar stays at 900.
  bench.progress.add(500);
  expect(bench.state.value).toBe(900);
  armed.value = true;
  bench.progress.add(500);
  // 900 and 500 make 1400, but the bar stops at 1000 and the other 400 are dropped, so no second
  // choice can follow.
  expect(bench.state).toMatchObject({ value: 1000, pendingValue: 0 });
});

describe('a game that is put aside', () => {
  it.each(['queued', 'deferred', 'open', 'closing'] as const)('owes a choice that was %s', async (from) => {
    const bench = createRewardsBench();
    await REACH[from](bench);
    const snapshot = bench.state.snapshot();
    // A second bench takes the snapshot, so no timer or dialog of the first can help it along.
    const later = createRewardsBench();
    later.state.restore(snapshot);
    expect(later.stage()).toBe('deferred');
    expect(later.queue.flushDeferredIfReady()).toBe(true);
    await later.wait(420);
    expect(later.stage()).toBe('open');
  });

  it.each([undefined, 0, -1])('takes the usual bar when its own is %s', (xpThreshold) => {
    const { state } = createRewardsBench();
    // A bar other than the default, to show that `restore` falls back to the bench's 1000 and
    // doesn't keep what was there.
    state.threshold = 500;
    state.restore({ xpThreshold });
    expect(state.threshold).toBe(1000);
  });
});
