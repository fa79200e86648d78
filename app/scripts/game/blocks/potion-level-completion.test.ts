/*
 * Checks that an accepted potion wins its level exactly once, whether its animation ends, fails or
 * never reports back. Each test builds its own game with `potionGame`, whose fakes write their
 * calls to one list in order. Timers, frames and animation callbacks are only stored, so a test
 * decides itself when each of them runs.
 */
import { describe, expect, it } from 'vitest';
import type { Mission } from '../outcome/types';
import { createPotionLevelCompletion, type PotionLevelCompletionDeps } from './potion-level-completion';

/**
 * Entries in `own` replace the fakes of the same name, and a replaced fake no longer writes to
 * `calls` unless the test makes it do so.
 */
function potionGame(own: Partial<PotionLevelCompletionDeps<string>> = {}) {
  const calls: string[] = [];
  const timers: { run(): void; delayMs?: number }[] = [];
  const frames: (() => void)[] = [];
  const feedback = { potionDone: () => {}, cardDone: () => {}, cardCancelled: () => {} };
  const missions = [{ count: 3, completed: 1 } as Mission];
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      void calls.push([name, ...values].join(' '));
  const potion = createPotionLevelCompletion<string>({
    requestFrame: (run) => frames.push(() => run(0)),
    startTimeout: (run, delayMs) => timers.push({ run, delayMs }),
    // A handle is the timer's index plus one, so the first is 1 and not a falsy 0. Cancelling
    // swaps the callback for an empty one and keeps the entry, so later handles still fit.
    cancelTimeout(handle) {
      if (handle) timers[handle - 1].run = () => {};
    },
    levelCompletePendingCascade: () => false,
    pendingLevelAdvance: () => null,
    missionsComplete: () => false,
    completeFinishedMissionsBeforeResume: note('finish'),
    currentMissions: () => missions,
    advanceLevelFromMissions() {
      // Notes the count at the moment of the advance: `advance 3` proves that the mission was
      // filled from 1 to 3 beforehand.
      calls.push(`advance ${missions[0].completed}`);
      return true;
    },
    updateMissionUI: () => {},
    resetTimeWarningState: () => {},
    cancelSkullDeath: note('skull'),
    cancelDeathFlowForAutoPotion: note('revive'),
    pauseGameplayForAutoPotion: note('pause'),
    playPotionUseFeedback(source, onDone) {
      calls.push(`fly ${source}`);
      feedback.potionDone = onDone;
    },
    playAutoPotionCardConsumeFeedback(onDone, onCancel) {
      calls.push('card');
      Object.assign(feedback, { cardDone: onDone, cardCancelled: onCancel });
    },
    resumeGameplayIfNotPaused: note('resume'),
    resolveComboIfSettled: note('resolve'),
    reportError: (message) => void calls.push(message),
    ...own,
  });
  return { potion, calls, timers, frames, feedback, missions };
}

describe('a potion', () => {
  it('wins the level at once, and holds the board until it has landed', () => {
    const { potion, calls, feedback } = potionGame();
    expect(potion.complete('slot 2')).toBe(true);
    expect([calls, potion.usePending]).toEqual([['skull', 'advance 3', 'fly slot 2'], true]);
    // A second potion during the flight is accepted but starts nothing, so the list stays at three
    // calls.
    potion.complete('slot 3');
    expect(calls).toHaveLength(3);
    feedback.potionDone();
    expect([potion.usePending, potion.snapshotToken(), calls.length]).toEqual([false, null, 3]);
  });

  it('that rescues a lost game wins it after the card and the potion', () => {
    const { potion, calls, feedback } = potionGame();
    potion.complete('slot', { auto: true });
    expect([calls, potion.autoRescueActive]).toEqual([['pause', 'revive', 'skull', 'card'], true]);
    feedback.cardDone();
    feedback.potionDone();
    // Cancelling the card leads to the same finish as landing. Coming after it, the call must not
    // advance the level again.
    feedback.cardCancelled();
    expect([calls.slice(4), potion.autoRescueActive]).toEqual([['fly slot', 'advance 3'], false]);
  });

  it('is not needed for a level that is already won', () => {
    const { potion, calls } = potionGame({ missionsComplete: () => true });
    potion.complete(null, { auto: true });
    expect([calls, potion.usePending]).toEqual([['finish auto-potion'], false]);
  });

  it('that never lands counts after 8 s', () => {
    const { potion, timers } = potionGame();
    potion.complete();
    expect(timers[0].delayMs).toBe(8000);
    // The landing is never reported here, so the timer alone ends the wait.
    timers[0].run();
    expect(potion.usePending).toBe(false);
  });

  it.each<[string, Partial<PotionLevelCompletionDeps<string>>, string[]]>([
    ['its flight', { playPotionUseFeedback: fail }, ['Potion feedback failed; completing level']],
    ['the level', { advanceLevelFromMissions: fail }, ['finish potion-feedback']],
    ['the skull', { cancelSkullDeath: fail }, ['Potion presentation failed; preserving completion']],
  ])('wins the level although %s fails', (_, own, expected) => {
    const { potion, calls, feedback } = potionGame(own);
    potion.complete();
    feedback.potionDone();
    // Other calls are noted too, so only the presence of the expected one is checked.
    expect(calls).toEqual(expect.arrayContaining(expected));
    expect(potion.usePending).toBe(false);
  });

  it('lets the board finish what it held, as long as no other game has begun', () => {
    let cascade = false;
    const { potion, calls, feedback, frames } = potionGame({ levelCompletePendingCascade: () => cascade });
    potion.complete();
    // Set only after `complete`, which would otherwise take the level for one already won and
    // start no potion.
    cascade = true;
    feedback.potionDone();
    frames[0]();
    expect(calls.slice(-2)).toEqual(['resume', 'resolve']);
    // The first frame has resolved once and asked for a second. After the reset that second frame
    // must do nothing, so the count stays at one.
    potion.reset();
    frames[1]();
    expect(calls.filter((call) => call === 'resolve')).toHaveLength(1);
  });

  it('outlives a game that was set aside', () => {
    const { potion, timers } = potionGame();
    potion.complete();
    const token = potion.snapshotToken();
    potion.reset();
    potion.restoreToken({ generation: 0, finish: fail });
    // A token with generation 0 is refused and starts no timer, so the only one is still that of
    // the first `complete`.
    expect(timers).toHaveLength(1);
    potion.restoreToken(token);
    // Restoring a token brings back its timer but not this flag, so the test sets it by hand to
    // see the finish clear it.
    potion.usePending = true;
    timers[1].run();
    expect(potion.usePending).toBe(false);
  });
});

/**
 * A function declaration is hoisted, so the table above can use it. Its `never` result fits
 * callbacks of any return type.
 */
function fail(): never {
  throw new Error('broken');
}
