/*
 * Checks which controller the device session picks, and when a button, a stick or the Guide button
 * counts as input. The fakes change in place, so one session sees them plugged, pressed and
 * leaning without being rebuilt.
 */
import { describe, expect, test } from 'vitest';
import { gamepadPrimaryAxis, PAD_BUTTON, pressedButtons } from '../../runtime/gamepad-layout';
import { fakeGamepad } from './gamepad.fixture';
import { createGamepadDeviceSession } from './gamepad-device-session';

function session(...fakes: ReturnType<typeof fakeGamepad>[]) {
  const pads = fakes.map(({ pad }) => pad);
  return createGamepadDeviceSession({ navigator: { getGamepads: () => pads }, deadZone: 0.42 });
}

describe('the controller that plays', () => {
  test('gives way to one in the standard layout', () => {
    const raw = fakeGamepad({ mapping: '' });
    const steam = fakeGamepad({ index: 1 });
    const devices = session(raw, steam);
    devices.setActiveIndex(0);
    // Slot 0 is active and connected, but its layout is not the standard one and slot 1's is.
    expect(devices.activeOrFirst()?.index).toBe(1);
    steam.unplug();
    expect(devices.activeOrFirst()?.index).toBe(0);
  });

  test('stays while it is there, and is not replaced by another while it is locked', () => {
    const first = fakeGamepad();
    const second = fakeGamepad({ index: 1 });
    const devices = session(first, second);
    devices.setActiveIndex(1);
    expect(devices.activeOrFirst()?.index).toBe(1);
    second.unplug();
    expect(devices.activeOrFirst({ lockActive: true })).toBeNull();
    // A locked question leaves the index alone, so slot 1 is still the active one if it returns.
    // The unlocked question below moves it to 0.
    expect(devices.activeIndex()).toBe(1);
    expect(devices.activeOrFirst()?.index).toBe(0);
  });

  test.each([
    ['without a list of them', {}],
    [
      'on a page that may not ask',
      {
        getGamepads() {
          throw new Error('forbidden');
        },
      },
    ],
  ])('is nobody %s', (_, navigator) => {
    const devices = createGamepadDeviceSession({ navigator, deadZone: 0.42 });
    expect(devices.activeOrFirst()).toBeNull();
    expect(devices.buttonEdge(null, 0)).toBe(false);
  });
});

test('a press is seen once, by whoever asks first, until the button has been up', () => {
  const { pad, press } = fakeGamepad();
  const devices = session();
  const edge = () => devices.buttonEdge(pad, PAD_BUTTON.a);
  press('a');
  expect([edge(), edge()]).toEqual([true, false]);
  press();
  // This look is needed: it records the button as up. Without it the next press would seem to be
  // the old one.
  expect(edge()).toBe(false);
  press('a');
  expect(edge()).toBe(true);
  devices.clearButtons();
  // With its memory cleared, a button that is still held counts as a new press. Handing over the
  // pressed buttons has the opposite effect.
  expect(edge()).toBe(true);
  devices.setPreviousButtons(pressedButtons(pad));
  expect(edge()).toBe(false);
});

test('a stick counts from the dead zone on, and the d-pad before it', () => {
  const { pad, press, lean } = fakeGamepad();
  const { axisDir, buttonPressed } = session();
  // The limit itself counts: 0.42 gives 1 and 0.41 gives 0. A missing axis is read as 0.
  expect([0.41, 0.42, -0.42, undefined].map((value) => axisDir(value))).toEqual([0, 1, -1, 0]);
  // The stick leans right but the d-pad's left wins, so `dx` is -1. Nothing on the d-pad is
  // pressed up or down, so `dy` comes from the stick's -0.5.
  lean(1, -0.5);
  press('left');
  expect(gamepadPrimaryAxis(pad, axisDir, buttonPressed)).toEqual({ dx: -1, dy: -1 });
});

test('a Guide button that the system goes on reporting is no sign of the player', () => {
  const { pad, press } = fakeGamepad();
  const raw = fakeGamepad({ mapping: '' });
  const devices = session();
  press('guide');
  raw.press('guide');
  expect(devices.hasMeaningfulInput(pad)).toBe(true);
  // Records Guide as down. From then on a standard controller that still holds it shows no input,
  // while one in another layout does.
  devices.buttonEdge(pad, PAD_BUTTON.guide);
  expect(devices.hasMeaningfulInput(pad)).toBe(false);
  expect(devices.hasMeaningfulInput(raw.pad)).toBe(true);
});
