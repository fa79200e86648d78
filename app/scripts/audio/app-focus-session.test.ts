/*
 * Checks what happens to the music and the pause menu when the app loses the focus and gets it
 * back. Each test starts from an idle state with a few fields changed, and drives a real session
 * against a fake page and a fake music engine that remembers whether it is paused. Fake timers let
 * the later recovery attempts run without waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type AppFocusState, createAppFocusSession } from './app-focus-session';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const IDLE: AppFocusState = {
  versus: false,
  coop: false,
  adminBot: false,
  demo: false,
  running: false,
  paused: false,
  deathmatch: false,
  jackpotActive: false,
  jackpotPaused: false,
  levelCompleteWaitingForSpace: false,
  settingsReturnTarget: 'menu',
  demoAudioPendingOnFocus: false,
};

/**
 * `startScreen` holds the classes of the start screen: null hides it, as during a game, and an
 * empty string shows it without a special class, which is the main menu.
 */
function setUp(given: Partial<AppFocusState> = {}, startScreen: string | null = null) {
  const state = { ...IDLE, ...given };
  const shown = new Set<string>();
  const element = (classes: string[], display = '') => ({
    classList: { contains: (name: string) => classes.includes(name) },
    style: { display },
  });
  // Built anew at each lookup, so the pause overlay carries the classes that `shown` has at that
  // moment.
  const elements = {
    'start-screen': () => element(startScreen?.split(' ') ?? [], startScreen === null ? 'none' : ''),
    'pause-overlay': () => element([...shown]),
  };
  let isPaused = false;
  const music = {
    pause: vi.fn(() => {
      isPaused = true;
    }),
    resume: vi.fn(() => {
      isPaused = false;
    }),
    isPaused: () => isPaused,
  };
  // The context counts as running throughout, so these tests turn on the music's own pause flag
  // and not on a suspended context.
  const context = { state: 'running' } as AudioContext;
  const session = createAppFocusSession({
    document: {
      hidden: false,
      hasFocus: () => true,
      getElementById: (id: string) => elements[id as keyof typeof elements]() as unknown as HTMLElement,
    },
    music,
    audio: { context: () => context, resume: vi.fn() },
    // The same object each time, so the session sees the `paused` that `showPauseMenu` sets below.
    readState: () => state,
    releaseInput: vi.fn(),
    showPauseMenu() {
      state.paused = true;
      shown.add('active');
    },
    isAudioActive: () => true,
    openAudioContext: () => context,
    playActiveLevelMusicTheme: music.resume,
    clearDemoAudioPending: vi.fn(),
    checkAndRefreshToken: vi.fn(),
    setAppWindowFocused: vi.fn(),
    startTimeout: (run, ms) => setTimeout(run, ms) as unknown as number,
    cancelTimeout: (timer) => clearTimeout(timer as unknown as number),
  });
  return { session, state, shown, music };
}

// Losing the focus opens the pause menu, and while that is shown `restoreAudio` refuses. The
// second of fake time proves that the later attempts are refused too.
test('a solo game waits in its pause menu, and its music with it', async () => {
  const { session, state, music } = setUp({ running: true });
  session.loseFocus();
  expect(state.paused).toBe(true);
  session.gainFocus();
  await vi.advanceTimersByTimeAsync(1000);
  expect(music.resume).not.toHaveBeenCalled();
});

// None of these may open the pause menu: the first two are a match and a bot game, and in the menu
// nothing runs. The deathmatch returns through `playActiveLevelMusicTheme`, which is the same mock
// as `resume` here.
test.each([
  ['a match', { running: true, versus: true }, null],
  ['a deathmatch against bots', { running: true, adminBot: true, deathmatch: true }, null],
  ['the main menu', {}, ''],
])('%s goes on, and its music returns with the focus', async (_name, state, startScreen) => {
  const { session, music, shown } = setUp(state, startScreen);
  session.loseFocus();
  expect(shown.size).toBe(0);
  expect(music.isPaused()).toBe(true);
  session.gainFocus();
  expect(music.isPaused()).toBe(false);
});

// The focus was never lost, so no earlier pause can speak for the music; the answer comes from the
// screen alone.
test.each([
  ['the splash', {}, 'splash'],
  ['the editor', {}, 'editor-open'],
  ['classic mode', {}, 'classic-open'],
  ['settings that were opened in a pause', { settingsReturnTarget: 'pause' }, 'settings-open'],
])('%s gets no music that it did not have', (_name, state, startScreen) => {
  expect(setUp(state, startScreen).session.shouldResumeMusic()).toBe(false);
});

// Every loss cancels the attempts scheduled by the gain before it. The calls made during the loop
// are cleared, so the 3 that remain belong to the last gain; with those of all three rounds there
// would be 9.
test('only the retries of the last focus gain run', async () => {
  const { session, music } = setUp({}, '');
  for (let i = 0; i < 3; i++) {
    session.loseFocus();
    session.gainFocus();
  }
  music.resume.mockClear();
  await vi.advanceTimersByTimeAsync(1000);
  expect(music.resume).toHaveBeenCalledTimes(3);
});
