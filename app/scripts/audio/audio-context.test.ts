/*
 * Checks the volume curves and the life of the single audio context: made on first use, suspended
 * with a hidden page, woken by a gesture and gone after release. The runtime under test is real,
 * while the page, the music and the context are fakes that a test can change midway. The timers
 * are real here, so a test has to wait for the fake context's delayed changes of state.
 */
import { expect, test, vi } from 'vitest';
import { createAudioContextRuntime, effectsOutputGain, musicOutputGain } from './audio-context';
import { createFakeAudioContext } from './audio-context.fixture';

function makeContext(): AudioContext {
  return createFakeAudioContext(setTimeout);
}

/**
 * `page` and `music` are returned so that a test can hide the page or pause the music after the
 * runtime was built. The window is a real event target, because the runtime listens there for
 * gestures.
 */
function setUp({ AudioContext = vi.fn(makeContext), bot = false } = {}) {
  const page = { hidden: false, hasFocus: () => true };
  const music = { init: vi.fn(), setVolume: vi.fn(), isPaused: vi.fn(() => false), pause: vi.fn() };
  const window = Object.assign(new EventTarget(), { AudioContext });
  const runtime = createAudioContextRuntime({
    window: window as never,
    document: page,
    music,
    // Different values for the two, so a mix-up would show: 25 makes a music gain of 0.15241, and
    // 50 an effects gain of 2.32947.
    loadSettings: () => ({ musicVol: 25, fxVol: 50 }),
    isBotRunnerMode: () => bot,
  });
  return { runtime, window, page, music, AudioContext };
}

/**
 * The fake context changes its state 5 ms after the request, so 10 ms are enough to see the
 * result.
 */
const settled = () => new Promise((done) => setTimeout(done, 10));

// Neither curve is linear: 50 gives music 46% of its 0.72 at the top, and effects 58% of their 4.
// A setting beyond the range stops at those tops, and one that is no number is silent.
test.each([
  [0, 0, 0],
  [1, 0.00414, 0.11017],
  [50, 0.33127, 2.32947],
  [250, 0.72, 4],
  ['loud', 0, 0],
])('the setting %s is music at %d and effects at %d', (setting, music, effects) => {
  expect(musicOutputGain(setting)).toBeCloseTo(music, 4);
  expect(effectsOutputGain(setting)).toBeCloseTo(effects, 4);
});

test('there is one context, made on first use at the stored volumes', () => {
  const { runtime, music, AudioContext } = setUp();
  expect(runtime.context()).toBeNull();
  const context = runtime.open();
  expect(context).not.toBeNull();
  expect(runtime.open()).toBe(context);
  expect(AudioContext).toHaveBeenCalledTimes(1);
  expect(music.init).toHaveBeenCalledExactlyOnceWith(context);
  expect(runtime.effectsGain()!.gain.value).toBeCloseTo(2.32947, 4);
  expect(music.setVolume.mock.lastCall![0]).toBeCloseTo(0.15241, 4);
});

test('a hidden page falls silent, and sounds again unless its music is paused', async () => {
  const { runtime, page, music } = setUp();
  const context = runtime.open()!;
  page.hidden = true;
  // The context exists but isn't handed out, so no caller can start a sound on a hidden page.
  expect(runtime.open()).toBeNull();
  await settled();
  expect(context.state).toBe('suspended');
  page.hidden = false;
  music.isPaused.mockReturnValue(true);
  // Opening succeeds although the music is paused, but it must not resume the context.
  expect(runtime.open()).toBe(context);
  await settled();
  expect(context.state).toBe('suspended');
  music.isPaused.mockReturnValue(false);
  runtime.open();
  await settled();
  expect(context.state).toBe('running');
});

test('a context that was opened without a gesture is woken by the next one', async () => {
  const context = makeContext();
  // Suspended before the runtime gets it, like a context that a browser made before the player
  // touched the page.
  await context.suspend();
  const { resume } = context;
  let isGesture = false;
  // Outside a gesture the promise stays pending for good, as it can in a browser, so code that
  // waited for it would hang.
  context.resume = () => (isGesture ? resume.call(context) : new Promise(() => {}));
  const { runtime, window, music } = setUp({
    AudioContext: vi.fn(function give() {
      // Called with `new`, a function that returns an object yields that object, so the runtime
      // gets the prepared context.
      return context;
    }),
  });
  // The gesture lasts only for the synchronous dispatch, so a listener that called `resume` after
  // an await would come too late.
  async function press(): Promise<AudioContextState> {
    isGesture = true;
    window.dispatchEvent(new Event('keydown'));
    isGesture = false;
    await settled();
    return context.state;
  }

  runtime.open();
  await settled();
  expect(context.state).toBe('suspended');
  // A press while the music is paused must neither wake the context nor use up the listening: the
  // next press still has to work.
  music.isPaused.mockReturnValue(true);
  expect(await press()).toBe('suspended');
  music.isPaused.mockReturnValue(false);
  expect(await press()).toBe('running');
});

// The fake tells its listeners before the promise resolves, so no further wait is needed. The
// second round, with the focus back, must leave the count at 1.
test('music that wakes the context in the background is paused again', async () => {
  const { runtime, music } = setUp();
  const context = runtime.open()!;
  runtime.setFocused(false);
  await context.suspend();
  await context.resume();
  expect(music.pause).toHaveBeenCalledTimes(1);
  runtime.setFocused(true);
  await context.suspend();
  await context.resume();
  expect(music.pause).toHaveBeenCalledTimes(1);
});

test('a game without sound, a headless one and a finished one get no context', () => {
  // A function and not an arrow, since it has to be callable with `new`.
  const refuse = vi.fn(function refuse(): AudioContext {
    throw new Error('No sound card');
  });
  expect(setUp({ AudioContext: refuse }).runtime.open()).toBeNull();
  const headless = setUp({ bot: true });
  expect(headless.runtime.open()).toBeNull();
  expect(headless.AudioContext).not.toHaveBeenCalled();
  const { runtime } = setUp();
  runtime.open();
  runtime.release();
  // The second release checks that repeating it does no harm.
  runtime.release();
  expect([runtime.open(), runtime.context(), runtime.effectsGain()]).toEqual([null, null, null]);
});
