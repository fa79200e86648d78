/*
 * Drives the recovery of a won level frame by frame, without a game behind it. The gates are the
 * real runtime state, and the operations log their names and move the gates as far as a test
 * needs. The tests then set the gates by hand between calls and compare the whole log, so that a
 * step made twice shows up too.
 */
import { expect, test } from 'vitest';
import { createLevelCompletionRecovery } from './level-completion-recovery';
import { createLevelCompletionRuntimeState } from './level-completion-state';

/** A level whose last mission has just been met. */
function setup() {
  const gates = createLevelCompletionRuntimeState();
  const log: string[] = [];
  // Maps an element's id to the one class it carries. Every id finds an element, and one without
  // an entry counts as not showing.
  const shown = new Map<string, string>();
  const level = { won: true, commit: () => {}, held: false };
  const recovery = createLevelCompletionRecovery({
    document: {
      getElementById: (id) =>
        ({ classList: { contains: (name: string) => shown.get(id) === name } }) as unknown as HTMLElement,
    },
    // Spreading makes a new snapshot at each call, so a change of the gates is seen only by
    // reading the state again.
    state: () => ({ ...gates, waitingForXP: gates.waitingForXPReward, demo: false }),
    setTransitionStarted(started) {
      gates.transitionStarted = started;
    },
    freeze() {
      gates.timerFrozen = true;
    },
    advance() {
      log.push('commit');
      // Set before the commit runs, so a commit that throws leaves the transition started with no
      // advance pending.
      gates.transitionStarted = true;
      level.commit();
      gates.pendingAdvance = { nextLevel: 2 };
      gates.pendingCascade = true;
    },
    missionsComplete: () => level.won,
    nudgePending: () => log.push('nudge') > 0,
    continueAfterXP: () => log.push('cards') > 0,
    holdForXP: () => level.held,
    present: () => log.push('present') > 0,
    logger: { warn: (text: string) => log.push(text), error: (text: string) => log.push(text) },
  });
  return { gates, log, shown, level, recovery };
}

// Each `reconcile` is one frame: the cascade is nudged, then the cards continue, then the banner
// is presented. Once the banner shows, the last frame adds nothing to the log.
test('a won level is committed once and then driven on to its banner', () => {
  const { gates, log, shown, recovery } = setup();
  expect(recovery.completeBeforeResume('spawn')).toBe(true);
  expect(gates.timerFrozen).toBe(true);
  recovery.reconcile();
  gates.pendingCascade = false;
  gates.waitingForXPReward = true;
  recovery.reconcile();
  gates.waitingForXPReward = false;
  recovery.reconcile();
  shown.set('level-complete-banner', 'show');
  recovery.reconcile();
  expect(log).toEqual(['commit', 'nudge', 'nudge', 'cards', 'present']);
});

test('a commit that fails is made again on the next frame', () => {
  const { gates, log, level, recovery } = setup();
  level.commit = () => {
    throw new Error('broken');
  };
  // The level is won even though its commit failed, so the answer stays true and play doesn't
  // resume.
  expect(recovery.reconcile()).toBe(true);
  expect(gates.transitionStarted).toBe(false);
  level.commit = () => {};
  recovery.reconcile();
  expect(log).toEqual(['commit', 'Level completion recovery failed after frame', 'commit', 'nudge']);
});

test('a commit that was cut off half-way is taken up again', () => {
  const { gates, log, recovery } = setup();
  gates.transitionStarted = true;
  recovery.completeBeforeResume();
  expect(log).toEqual(['Recovering an uncommitted level completion after interruption', 'commit', 'nudge']);
});

// The first three rows make the level count as not won. In the last it is won, but the result card
// already shows. All of them end before the clock is frozen.
test.each<[string, (bench: ReturnType<typeof setup>) => void]>([
  ['missions open', ({ level }) => (level.won = false)],
  ['playtest left', ({ gates }) => (gates.dismissed = true)],
  ['on the map', ({ gates }) => (gates.advancingThroughMap = true)],
  ['game finished', ({ shown }) => shown.set('overlay-card', 'active-overlay')],
])('nothing to reconcile: %s', (_, change) => {
  const bench = setup();
  change(bench);
  expect(bench.recovery.reconcile()).toBe(false);
  expect(bench.log).toEqual([]);
  expect(bench.gates.timerFrozen).toBe(false);
});
