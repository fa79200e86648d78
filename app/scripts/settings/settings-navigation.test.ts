/*
 * Checks how the settings navigation moves, and how fast a held slider runs, on a small page
 * double with a clock set by hand. createBench() builds the page and the navigation, and returns
 * the switches that tests use to hold controller buttons, run a frame or hide a control. The last
 * two tables test the pacing and the pointer arithmetic directly, without a page.
 */
import { expect, test, vi } from 'vitest';
import { createStagePage, type PageElementDouble } from '../game/stage/stage-page.fixture';
import { createSettingsNavigation } from './settings-navigation';
import { sliderValueAt } from './slider-drag';
import { sliderRepeatMs, sliderStepMs } from './slider-hold';

/**
 * Three cases in three rows: two buttons of which the second is the current choice, a slider, and
 * a row with nothing to select.
 */
const ROWS = `<div id="start-screen" class="settings-open"><section id="settings-screen">
  <div class="settings-row"><button id="en"></button><button id="es" class="active"></button></div>
  <div class="settings-row"><input id="music" class="settings-slider"></input></div>
  <div class="settings-row"></div>
</section></div>`;

const BUTTONS = { a: 0, left: 14, right: 15 };

function createBench() {
  const { document, body, find } = createStagePage(ROWS);
  for (const element of (body.querySelectorAll as (name: string) => PageElementDouble[])(
    'button, input, div, section',
  )) {
    // One client rect makes an element count as displayed; `contains` is true for the element
    // itself only.
    Object.assign(element, { getClientRects: () => [{}], contains: (other: unknown) => other === element });
  }
  const music = Object.assign(find('#music'), { value: '50', min: '0', max: '100', step: '1' });
  const click = vi.fn();
  find('#es').addEventListener('click', click);
  let held: number[] = [];
  // One object for the whole bench: setRepeat writes into it, and the next frame reads it back.
  const repeat = { dirKey: '', repeatAt: 0 };
  const playMoveSound = vi.fn();
  // Must stay above 0, because the navigation reads a last step at 0 as no step yet.
  const clock = { now: 1000 };
  const navigation = createSettingsNavigation({
    document,
    computedStyle: () => ({ visibility: 'visible' }) as CSSStyleDeclaration,
    now: () => clock.now,
    playMoveSound,
    isPublicNameEditing: () => false,
    savePublicNameEdit() {},
    cancelPublicNameEdit() {},
    gamepad: {
      // Edge and pressed both report the held state, so a held button counts as newly pressed in
      // each frame.
      buttonEdge: (_, button) => held.includes(button),
      buttonPressed: (_, button) => held.includes(button),
      axisDir: () => 0,
      getRepeat: () => repeat,
      setRepeat: (dirKey, repeatAt) => void Object.assign(repeat, { dirKey, repeatAt }),
      onHome() {},
    },
    statistics: { isOpen: () => false },
  });
  const hold = (...buttons: number[]) => {
    held = buttons;
  };
  const frame = (now: number) => navigation.handleGamepad({ axes: [] } as unknown as Gamepad, now);
  const show = (id: string, isShown: boolean) =>
    Object.assign(find(`#${id}`), { getClientRects: () => (isShown ? [{}] : []) });
  return { navigation, music, click, playMoveSound, clock, hold, frame, show };
}

test('rows and controls end where they end, and a row starts with its current choice', () => {
  const { navigation, playMoveSound, click } = createBench();
  // Row 0 was already selected, so this makes no sound, but it moves to the active second button.
  // moveRow(9) then stops at row 2 with the only sound, and moveRow(10) changes nothing. The empty
  // row ignores both moveControl and activate, which leaves one click in all.
  navigation.moveRow(0);
  expect([navigation.rowIndex, navigation.controlIndex]).toEqual([0, 1]);
  navigation.activate();
  navigation.moveControl(1);
  expect(navigation.controlIndex).toBe(1);
  navigation.moveRow(9);
  navigation.moveRow(10);
  navigation.moveControl(1);
  navigation.activate();
  expect([navigation.rowIndex, navigation.controlIndex]).toEqual([2, 0]);
  expect([playMoveSound.mock.calls.length, click.mock.calls.length]).toEqual([1, 1]);
});

test('a control stays selected when others come, and hands over when it goes', () => {
  const { navigation, click, show } = createBench();
  // With `en` hidden, `es` is control 0; when `en` returns, `es` becomes 1. When `es` goes, index
  // 1 is cut back to 0, and nothing is clicked.
  show('en', false);
  navigation.moveRow(0);
  expect(navigation.controlIndex).toBe(0);
  show('en', true);
  navigation.followControls();
  expect(navigation.controlIndex).toBe(1);
  show('es', false);
  navigation.followControls();
  expect([navigation.controlIndex, click.mock.calls.length]).toEqual([0, 0]);
});

test('a key that repeats too fast moves the slider at its own pace, and afresh the other way', () => {
  const { navigation, music, clock, frame } = createBench();
  navigation.moveRow(1);
  // Calls come every 30 ms, and steps pass at 1000, 1150, 1300, 1450, 1600, 1750 and 1900: seven
  // steps, from 50 to 57. The turn afterwards counts at once, as a new hold.
  for (clock.now = 1000; clock.now < 2000; clock.now += 30) {
    navigation.moveControl(1);
    // A controller is plugged in, and nobody touches it.
    frame(clock.now);
  }
  // At 1000 ms and then every 150 ms: the first repetition after 135 ms.
  expect(music.value).toBe('57');
  navigation.moveControl(-1);
  expect(music.value).toBe('56');
});

test('a controller waits after the first step, then goes on', () => {
  const { navigation, music, hold, frame } = createBench();
  navigation.moveRow(1);
  hold(BUTTONS.right);
  const steps: number[] = [];
  for (let now = 1000; now < 1700; now += 10) {
    const before = music.value;
    frame(now);
    if (music.value !== before) steps.push(now);
  }
  // The first step sets the next for 260 ms later, and those after it follow at 160 ms.
  expect(steps).toEqual([1000, 1260, 1420, 1580]);
  // Letting go must also end the slider's hold, or the next press would continue it.
  hold();
  frame(1700);
  expect(navigation.sliderHold.id).toBe('');
});

// Columns: time held, interval for keys, interval for the controller. Both are unchanged at 1000
// ms and shorter after that: at 1800 ms the key interval is 50 ms less, and at 9000 ms both are
// 62.
test.each([
  [0, 135, 160],
  [1000, 135, 160],
  [1800, 85, 160 - 800 / 14],
  [2168, 62, 160 - 1168 / 14],
  [9000, 62, 62],
])('after %i ms a held slider steps every %i ms', (heldMs, step, repeat) => {
  // The hold starts at 500, so the result has to depend on the time since then and not on the
  // clock itself.
  const hold = { id: 'music', direction: 1, startedAt: 500, lastStepAt: 0 } as const;
  expect([sliderStepMs(hold, 500 + heldMs), sliderRepeatMs(hold, 500 + heldMs)]).toEqual([step, repeat]);
});

// The track starts at x = 100: a pointer at 200 is 100 px into 200, so 50. Beyond either end the
// value stops at 0 or 100, and a track without width gives 0.
test.each([
  [100, 200, 0],
  [200, 200, 50],
  [300, 200, 100],
  [999, 200, 100],
  [150, 0, 0],
])('a pointer at %i on a track of %i px gives %i', (x, width, value) => {
  expect(sliderValueAt({ min: '', max: '' }, { left: 100, width } as DOMRect, x)).toBe(value);
});
