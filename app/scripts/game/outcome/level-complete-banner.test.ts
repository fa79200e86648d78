/*
 * Checks two halves of the won-level banner: how a key or press is answered, and what the view
 * puts on the page. The input half runs on ports that only write words into a log, so the order of
 * the words is the order of the steps. The view half works on a small page and reads the hints
 * back after each change. Neither half runs the tally itself; its phase is handed in.
 */
import { expect, test, vi } from 'vitest';
import { createStagePage } from '../stage/stage-page.fixture';
import type { BonusPhase } from './bonus/tally';
import { createLevelCompleteInput, type LevelCompleteInputPorts } from './level-complete-banner-input';
import {
  bindLevelCompletePointerInput,
  presentLevelCompleteView,
  releaseLevelCompleteView,
  renderVersusLevelCountdown,
  setLevelCompleteHint,
} from './level-complete-banner-view';

/**
 * A flag left out reads as false and a phase left out as null, so `{}` is a moment in which
 * nothing waits for the player.
 */
interface Situation {
  phase?: BonusPhase;
  waiting?: boolean;
  match?: boolean;
  race?: boolean;
  coop?: boolean;
  partner?: boolean;
  playtest?: boolean;
  rating?: boolean;
}

/**
 * The ports read `now` at each call but never change it. A logged 'skip' leaves the phase as it
 * was, and 'go' leaves `waiting` as it was.
 */
function inputBench(now: Situation) {
  const log: string[] = [];
  const say = (word: string) => () => void log.push(word);
  const ports: LevelCompleteInputPorts = {
    versusWaiting: () => Boolean(now.match),
    isVersusRace: () => Boolean(now.race),
    bonusPhase: () => now.phase ?? null,
    skipBonus: say('skip'),
    bonusDone: say('done'),
    isCoop: () => Boolean(now.coop),
    // `push` returns the new length, which is above 0 here, so the port logs 'ask' and then
    // answers whether the partner is there.
    requestCoopContinue: () => log.push('ask') > 0 && Boolean(now.partner),
    waitingForSpace: () => Boolean(now.waiting),
    setWaitingForSpace: say('go'),
    isEditorPlaytest: () => Boolean(now.playtest),
    dismissEditorCompletion: say('dismiss'),
    hideBanner: say('hide'),
    prepareRating: say('prepare'),
    ratingPending: () => Boolean(now.rating),
    // Goes on at once, so that the step after the rating lands in the log as well: 'rate editor'.
    openRating(next) {
      log.push('rate');
      next();
    },
    returnToEditor: say('editor'),
    resumeGameplay: say('resume'),
    pendingCoopAdvanceKey: () => (now.partner ? '7:8' : ''),
    bannerVisible: () => true,
    getAudioContext: say('sound'),
  };
  return { input: createLevelCompleteInput(ports), log };
}

// Each row holds a name, the situation, whether the key is taken and the logged steps. Taken with
// no steps means that the key is swallowed: a match in phase 'time' gives true and ''. With `race`
// added, a tally still to come is skipped, which gives 'skip done'.
test.each<[string, Situation, boolean, string]>([
  ['counts the rest', { phase: 'time' }, true, 'skip done'],
  ['counts the rest and asks the partner', { phase: 'rows', coop: true }, true, 'skip done ask'],
  ['does nothing in a match', { phase: 'time', match: true, waiting: true }, true, ''],
  ['counts the rest in a race', { phase: 'scheduled', match: true, race: true }, true, 'skip done'],
  ['waits for the server in a race', { phase: 'done', match: true, race: true, waiting: true }, true, ''],
  ['leaves the way on to the partners', { phase: 'done', coop: true, partner: true }, true, 'ask'],
  ['goes on', { phase: 'done', waiting: true }, true, 'resume'],
  ['isn’t taken while nothing waits', {}, false, ''],
  ['leaves a playtest', { playtest: true, waiting: true }, true, 'dismiss go hide prepare editor'],
  [
    'asks how a playtest was first',
    { playtest: true, waiting: true, rating: true },
    true,
    'dismiss go hide prepare rate editor',
  ],
])('a key %s', (_, situation, taken, steps) => {
  const { input, log } = inputBench(situation);
  expect(input.advance()).toBe(taken);
  expect(log.join(' ')).toBe(steps);
});

test('only the primary button counts, and only while the banner has use for it', () => {
  const press = (situation: Situation, button: number, target = 'stage') => {
    const { input, log } = inputBench(situation);
    // It has to be cancelable, or `defaultPrevented` would stay false even after
    // `preventDefault()`. A plain `Event` has no `button`, so that is added.
    const event = Object.assign(new Event('pointerdown', { cancelable: true }), { button });
    // Finds something only if the selector asked for contains the target's id, so the third
    // argument of `press` decides where the press seems to land.
    const closest = (selector: string) => (selector.includes(`#${target}`) ? {} : null);
    // `target` is a read-only getter on events, so a plain assignment can't set it; a property of
    // the event's own hides it.
    Object.defineProperty(event, 'target', { value: { closest } });
    input.pointer(event as PointerEvent);
    return [event.defaultPrevented, log.join(' ')];
  };
  expect(press({ phase: 'time' }, 2)).toEqual([false, '']);
  expect(press({ phase: 'done' }, 0)).toEqual([false, '']);
  // The sound comes first, before the press has any effect on the tally.
  expect(press({ phase: 'time' }, 0)).toEqual([true, 'sound skip done']);
  // An invitation is answered there.
  expect(press({ phase: 'time' }, 0, 'versus-challenge-notice')).toEqual([false, '']);
});

test('the banner is shown, shown again and released without a trace', () => {
  const { document, find } = createStagePage('<section id="stage"></section>');
  // Binding returns early on a document without a window, so the page gets a bare event target as
  // its `defaultView`.
  const window = new EventTarget();
  Object.assign(document, { defaultView: window });
  // Gives back the key itself, so that the hint's text tells which key was chosen. Only the
  // countdown needs a pattern to fill.
  const translate = (key: string) => (key === 'lc.versusStarting' ? 'in {n}' : key);
  const show = () => presentLevelCompleteView(document, { imageSrc: 'won.png', waiting: false, translate });
  expect([show().fresh, show().fresh]).toEqual([true, false]);
  expect(find('#lc-bonus-time').hidden).toBe(true);

  const hint = () => {
    const { textContent, hidden } = find('#level-complete-hint');
    // A controller's player is told to press a button only when that leads on.
    return [textContent, hidden, find('#level-complete-gamepad-hint').hidden];
  };
  // Presenting writes the hint but keeps both forms of it hidden until the tally is through.
  expect(hint()).toEqual(['lc.hint', true, true]);
  setLevelCompleteHint(document, translate, false, true);
  expect(hint()).toEqual(['lc.hint', false, false]);
  setLevelCompleteHint(document, translate, 'race', true);
  expect(hint()).toEqual(['lc.versusAdvancing', false, true]);
  renderVersusLevelCountdown(document, translate, 3);
  expect(hint()).toEqual(['in 3', false, true]);

  const handler = vi.fn();
  bindLevelCompletePointerInput(document, handler);
  // Binding again replaces the listener from before, so one press still reaches the handler once.
  bindLevelCompletePointerInput(document, handler);
  window.dispatchEvent(new Event('pointerdown'));
  releaseLevelCompleteView(document);
  // After the release this press must not be heard, which leaves the count at one.
  window.dispatchEvent(new Event('pointerdown'));
  expect(handler).toHaveBeenCalledOnce();
  expect(find('#stage').children).toEqual([]);
});
