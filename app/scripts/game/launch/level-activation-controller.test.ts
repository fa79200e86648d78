/*
 * Follows a level start through its waits by giving the controller an input whose callbacks each
 * log a word and go on. The table compares the complete log for several kinds of start, so a step
 * that is skipped, repeated or out of order shows. The remaining tests keep a callback back and
 * call it late, once after the start has arrived and once after it was cancelled.
 */
import { expect, test } from 'vitest';
import {
  createLevelActivationController,
  type LevelActivationInput,
  type LevelActivationOptions,
} from './level-activation-controller';

/**
 * A timer fires after the promise callbacks that are already queued, so a start behind a settled
 * gate has gone its whole way by then.
 */
const settled = () => new Promise<void>((resolve) => setTimeout(resolve));

/** A start whose waits end at once, and that writes its way down. */
function start(options: LevelActivationOptions, replaced: Partial<LevelActivationInput> = {}) {
  const log: string[] = [];
  const input: LevelActivationInput = {
    options,
    versusContinuation: false,
    isDemoCurrent: () => true,
    canPlayVersus: () => true,
    resolveBonusXp: () => false,
    activatePendingCards: () => void log.push('cards'),
    applyLevelStartCardEffects: () => void log.push('effects'),
    updateUi: () => void log.push('hud'),
    showControlsIntro: async () => void log.push('controls'),
    showLevelIntro(goOn) {
      log.push('intro');
      goOn();
    },
    startAfterLevelIntro(goOn) {
      log.push('hints');
      goOn();
    },
    activateLevel: () => void log.push('go'),
    ...replaced,
  };
  return { input, log };
}

const lostCover = Promise.reject(new Error('gone'));
// Handles the rejection at once, or it would be reported as unhandled before a table row hands the
// promise to the controller.
lostCover.catch(() => {});

test.each<[string, LevelActivationOptions, Partial<LevelActivationInput>, string[]]>([
  ['a first start', {}, {}, ['controls', 'intro', 'hints', 'go']],
  ['from the map', { mapRevealGate: Promise.resolve() }, {}, ['intro', 'hints', 'go']],
  ['behind a cover that failed', { versusStartGate: lostCover }, {}, ['intro', 'hints', 'go']],
  ['a restored game', { skipIntro: true, restoredSnapshot: {} }, {}, ['go']],
  [
    'a later round of a match',
    { versus: true },
    { versusContinuation: true },
    ['cards', 'effects', 'hud', 'intro', 'hints', 'go'],
  ],
  [
    'a match that was called off',
    { versus: true, versusChallengeId: 'c' },
    { canPlayVersus: () => false },
    [],
  ],
  ['a demo that has ended', { demo: true }, { isDemoCurrent: () => false }, []],
])('%s', async (_, options, replaced, way) => {
  const { input, log } = start(options, replaced);
  createLevelActivationController().begin(input);
  await settled();
  expect(log).toEqual(way);
});

test('only the latest start arrives, and only once', async () => {
  const controller = createLevelActivationController();
  const first = start({ mapRevealGate: Promise.resolve() });
  let again = () => {};
  const second = start(
    { mapRevealGate: Promise.resolve() },
    {
      startAfterLevelIntro(goOn) {
        again = goOn;
        goOn();
      },
    },
  );
  controller.begin(first.input);
  controller.begin(second.input);
  await settled();
  // The run was released when it reached its first piece, so this second call finds no input and
  // logs no further "go".
  again();
  expect(first.log).toEqual([]);
  // No "hints" here, because the replaced callback doesn't log.
  expect(second.log).toEqual(['intro', 'go']);
});

test('a start that was cancelled stays where it waits', async () => {
  const controller = createLevelActivationController();
  let goOn = () => {};
  const { input, log } = start(
    { versus: true },
    {
      showLevelIntro(next) {
        goOn = next;
      },
    },
  );
  // A versus start without a gate goes on synchronously, so goOn is already the intro's callback
  // when begin returns.
  controller.begin(input);
  controller.cancel();
  goOn();
  expect(log).toEqual([]);
});
