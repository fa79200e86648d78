/*
 * Plays the READY, SET, GO sequence on fake timers against a page fixture. Cues, bonus, start,
 * cancel and clue calls are written to one `log` in the order they happen, so the tests check
 * order as well as timing. The beats fall at 0, 600 and 1200 ms; the bonus starts at 120 ms, and
 * GO leaves the page when its animation ends or 900 ms later.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createIntroPage } from './intro-page.fixture';
import { createLevelIntroSequence, type LevelStartHelp } from './ready-set-go';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Builds a sequence whose helps all decline unless a test passes its own, so `startAfterHelpers`
 * runs straight through those left alone.
 */
function intro({ seconds = 0, helps = {} as Record<string, LevelStartHelp> } = {}) {
  const page = createIntroPage();
  const log: string[] = [];
  const decline: LevelStartHelp = () => false;
  const sequence = createLevelIntroSequence({
    document: page.document,
    startTimeout: (run, delay) => setTimeout(run, delay) as unknown as number,
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    translate: (key) => key,
    applyI18n: () => log.push('translated'),
    levelTitleParts: () => ({ level: 'The garden' }),
    playCue: (cue) => log.push(cue),
    consumeTimeBonus: () => seconds,
    startTimeBonus: (bonus) => log.push(`+${bonus}`),
    showXPIntro: decline,
    showMissionIntro: decline,
    showFixedObstacleIntros: decline,
    showGearRotationHelp: decline,
    showLegendarySecretsTip: decline,
    ...helps,
    revealSecretClues: () => log.push('clues'),
    clueStartDelayMs: 500,
  });
  // Looks the word up anew on each call, as the overlay exists only between `play` and its
  // release.
  const word = () => page.present()[0]?.querySelector('.li-text').textContent;
  return { page, log, sequence, word, go: () => log.push('started'), off: () => log.push('cancelled') };
}

it('says a word every 600 ms and starts the level at the third, with the bonus right after the first', () => {
  const { page, log, sequence, word, go, off } = intro({ seconds: 10 });
  sequence.play(go, { onCancel: off });
  expect([word(), page.present()[0]!.querySelector('.li-level-title').textContent]).toEqual([
    'intro.ready',
    'The garden',
  ]);
  // One millisecond short of the bonus delay; the 481 ms further down complete the first beat of
  // 600.
  vi.advanceTimersByTime(119);
  expect(log).toEqual(['translated', 'ready']);
  vi.advanceTimersByTime(481);
  expect(word()).toBe('intro.set');
  vi.advanceTimersByTime(599);
  // The second 'ready' belongs to SET, which shares its cue with READY.
  expect(log).toEqual(['translated', 'ready', '+10', 'ready']);
  vi.advanceTimersByTime(1);
  expect(word()).toBe('intro.go');
  expect(log.slice(4)).toEqual(['go', 'started']);
  // The end of the animation must also drop the 900 ms fallback timer, hence the count of 0.
  page.present()[0]!.querySelector('.li-text').dispatch('animationend');
  expect([page.present(), vi.getTimerCount()]).toEqual([[], 0]);
});

it('leaves nothing behind in a game without animations', () => {
  const { page, sequence, go } = intro();
  sequence.play(go);
  // No `animationend` comes here, so the overlay stays until 1200 + 900 ms.
  vi.advanceTimersByTime(1200 + 899);
  expect(page.present()).toHaveLength(1);
  vi.advanceTimersByTime(1);
  expect([page.present(), vi.getTimerCount()]).toEqual([[], 0]);
});

it('leaves the bonus alone when told to', () => {
  const { log, sequence, go } = intro({ seconds: 10 });
  sequence.play(go, { timeBonus: false });
  vi.runAllTimers();
  expect(log).not.toContain('+10');
});

// At 800 ms GO is still ahead, so its timer is dropped and `onCancel` runs. At 1300 ms the level
// has already started, and GO has cleared the cancel callback, so a cancel just takes the fading
// word away.
it.each([
  [800, ['cancelled']],
  [1300, ['go', 'started']],
])('cancelled after %i ms it ends at once', (time, after) => {
  const { page, log, sequence, go, off } = intro();
  sequence.play(go, { onCancel: off });
  vi.advanceTimersByTime(time);
  sequence.cancel();
  // The first three entries are 'translated' and the cues of READY and SET; with 0 seconds there
  // is no bonus entry among them.
  expect([log.slice(3), page.present(), vi.getTimerCount()]).toEqual([after, [], 0]);
  // A second cancel must not report again: the callback is forgotten before it is called.
  sequence.cancel();
  expect(log.slice(3)).toEqual(after);
});

it('removes nothing of the next intro when the level ends at GO', () => {
  const { page, sequence, go } = intro();
  sequence.play(() => {
    sequence.cancel();
    sequence.play(go);
  });
  // The second play begins at 1200 ms. By 2200 ms a fade timer of the first would have run out at
  // 2100, while the second hasn't reached its own GO at 2400, so its overlay must still stand.
  vi.advanceTimersByTime(1200 + 1000);
  expect(page.present()).toHaveLength(1);
});

it('shows one help after the other before the level starts', () => {
  const log: string[] = [];
  let close = () => {};
  const show =
    (name: string): LevelStartHelp =>
    (goOn) => {
      log.push(name);
      close = goOn;
      return true;
    };
  // `after` logs what the sequence itself does, apart from `log`, which names the helps as they
  // open.
  const {
    log: after,
    sequence,
    go,
  } = intro({
    helps: { showXPIntro: show('xp'), showGearRotationHelp: show('gear') },
  });
  sequence.startAfterHelpers(go);
  expect(log).toEqual(['xp']);
  close();
  expect([log, after]).toEqual([['xp', 'gear'], []]);
  close();
  expect(after).toEqual(['started']);
  vi.advanceTimersByTime(500);
  expect(after).toEqual(['started', 'clues']);
});
