// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { TRANSLATIONS } from '../../i18n/tables';
import { mountEditorPanelView } from '../panel/panel-view';
import { tutorialLayout } from './placement';
import { createEditorTutorialSession, type EditorTutorialSessionPorts } from './session';
import { clipEdges } from './targets';

const english: Record<string, string> = TRANSLATIONS.en;
const part = (name: string) => document.getElementById(`editor-tutorial-${name}`) as HTMLElement;
/**
 * Returns false when a listener prevented the default, which is how the tests see that the
 * tutorial took the key.
 */
const press = (key: string, repeat = false) =>
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key, repeat, bubbles: true, cancelable: true }));

beforeEach(() => {
  // Frames, fades and the clock all run on fake time, so the tests can stop in the middle of a
  // fade.
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="start-screen" class="level-open"></div>';
  mountEditorPanelView(document);
});
afterEach(() => vi.useRealTimers());

/**
 * Opens a session as the editor would: load, activate, schedule, then let all frames run. The
 * current visit is always 1, so another generation stands for one that has ended.
 */
async function visit(changes: Partial<EditorTutorialSessionPorts> = {}, generation = 1) {
  const seen = new Map<string, number>();
  const startTimeout = (run: () => void, ms = 16) => window.setTimeout(run, ms);
  const cancelTimeout = (timer?: number | null) => window.clearTimeout(timer ?? undefined);
  const session = createEditorTutorialSession({
    currentGeneration: () => 1,
    createPorts: () => ({
      document,
      window,
      startTimeout,
      cancelTimeout,
      performance: Date,
      // Frames are ordinary 16 ms timers here, so running or counting the timers covers them too.
      requestFrame: (run) => startTimeout(() => run(0)),
      cancelFrame: cancelTimeout,
      // A key without a text shows up as "missing" plus its name, which the test of all steps
      // looks for.
      translate: (key) => english[key] ?? `missing ${key}`,
      switchTab() {},
      hideEditorTooltips() {},
      markSeenHelper: (key, version) => seen.set(key, version),
      hasSeenHelper: (key, version) => (seen.get(key) ?? 0) >= version,
      tipsEnabled: () => true,
      isReadOnly: () => false,
      hasCurrentWorld: () => true,
      isBackActionKey: ({ key }) => key === 'Escape',
      ...changes,
    }),
  });
  // Releases the session even if the test fails, so no key listener on the window reaches the next
  // test.
  onTestFinished(session.release);
  await session.ensure(generation);
  session.activate();
  session.schedule();
  vi.runAllTimers();
  return { session, seen };
}

test('opens by itself until it is dismissed, and takes the keys while it fades', async () => {
  const { session, seen } = await visit();
  expect([part('kicker').textContent, part('previous').hidden]).toEqual([
    'Editor guide · Step 1 of 14',
    true,
  ]);
  expect(document.activeElement).toBe(part('dismiss'));
  // The previous button is hidden on step 1, so going back from dismiss wraps round to next. The
  // repeated press after it must not move the focus again.
  press('ArrowLeft');
  press('ArrowLeft', true);
  expect(document.activeElement).toBe(part('next'));
  // Sent as a repeat to show that a held back key still closes.
  press('Escape', true);
  // One millisecond before the fade of 320 ms ends, the layer is still open and takes the key.
  vi.advanceTimersByTime(319);
  expect([press('x'), [...seen]]).toEqual([false, [['editorTutorial:addLevel', 8]]]);
  // The tutorial now counts as seen, so scheduling it again opens nothing; running the timers also
  // completes the fade.
  session.schedule();
  vi.runAllTimers();
  expect([session.isOpen(), press('x')]).toEqual([false, true]);
});

// The last column tells whether a forced show opens it: switched-off hints only stop it from
// opening by itself.
test.each([
  ['hints are off', { tipsEnabled: () => false }, true],
  ['the world is read-only', { isReadOnly: () => true }, false],
  ['no world is open', { hasCurrentWorld: () => false }, false],
])('stays shut when %s', async (_, changes, whenAsked) => {
  const { session } = await visit(changes);
  expect(session.isOpen()).toBe(false);
  session.show({ force: true });
  expect(session.isOpen()).toBe(whenAsked);
});

test('every step has its texts, and leaving records nothing and leaves nothing', async () => {
  const { session, seen } = await visit();
  // Index 14 is one past the end and stays on the last step, so the checks after the loop see that
  // step.
  for (let step = 0; step <= 14; step++) {
    session.setStep(step);
    expect(part('bubble').textContent).not.toContain('missing editor');
  }
  expect([part('next').textContent, part('advice').hidden]).toEqual(['Finish', true]);
  session.release();
  // The clock stood still during the loop, so the frames of all those steps were still waiting; a
  // count of 0 shows that release cancelled them.
  expect([part('layer').hidden, seen.size, vi.getTimerCount()]).toEqual([true, 0, 0]);
});

test('keeps its place when the window changes its size during a match', async () => {
  const target = document.getElementById('btn-add-level')!;
  const box = vi.spyOn(target, 'getBoundingClientRect').mockReturnValue(new DOMRect(40, 50, 100, 30));
  await visit();
  const place = part('focus').style.cssText;
  // The target's left edge at 40 minus a pad of 7.
  expect(place).toContain('left: 33px');
  // Hides the level screen as a match does. The empty box set next would move the ring if the
  // resize were not ignored.
  document.getElementById('start-screen')!.style.display = 'none';
  box.mockReturnValue(new DOMRect());
  window.dispatchEvent(new Event('resize'));
  expect(part('focus').style.cssText).toBe(place);
});

test('a visit that was replaced while loading gets no tutorial', async () => {
  expect((await visit({}, 0)).session.controller).toBeNull();
});

// With pad 10 the first target gives 990 - 24 - 430 = 536. The last leaves no room on either side:
// left would be -364 and right 1834, beyond the limit of 1474, so the preferred left is kept and
// moved in to the margin of 16.
test.each([
  [1000, 1100, 'left', 536],
  [100, 200, 'right', 234],
  [100, 1800, 'left', 16],
])('beside %i to %i the bubble stands on the %s, at %i', (left, right, side, at) => {
  const target = { left, right, top: 0, bottom: 40 };
  const layout = tutorialLayout(
    target,
    { placement: 'left', focusPad: 10 },
    { width: 1920, height: 1080 },
    { width: 430, height: 300 },
  );
  // The target's middle is 20, so the centred top of -130 is raised to 16, and the arrow at 20 -
  // 16 = 4 is moved to its inset of 28.
  expect(layout).toMatchObject({ side, left: at, top: 16, arrowY: 28 });
});

// The rows cover a section cut off at the top, one wholly above the list and one wholly below; the
// last two shrink to a line at the nearer edge.
test.each([
  [50, 150, 100, 150],
  [0, 50, 100, 100],
  [600, 700, 500, 500],
])('of a section from %i to %i its list shows %i to %i', (top, bottom, shownTop, shownBottom) => {
  const shown = clipEdges(
    { left: 0, right: 90, top, bottom },
    { left: 10, right: 99, top: 100, bottom: 500 },
  );
  expect(shown).toEqual({ left: 10, right: 90, top: shownTop, bottom: shownBottom });
});
