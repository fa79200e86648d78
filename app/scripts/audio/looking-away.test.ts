/*
 * Checks what a player hears after losing and regaining the focus in different orders. The music
 * engine, audio runtime, menu music and focus session are the real ones, joined as in play; only
 * the page, the state and the audio context are faked. A case is a list of named steps that change
 * the faked page and state and call the sessions, with fake time passing in between. Besides the
 * final result, each step taken while the player is away must leave silence.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type AppFocusState, createAppFocusSession } from './app-focus-session';
import { createAudioContextRuntime } from './audio-context';
import { createFakeAudioContext } from './audio-context.fixture';
import { createMenuMusicSession } from './menu-music-session';
import { createMusicEngine } from './music-engine';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/** A player in a campaign's level, with all that decides what they hear. */
function playLevel() {
  const timers = {
    startTimeout: (run: () => void, ms?: number) => setTimeout(run, ms) as unknown as number,
    cancelTimeout: (timer: unknown) => clearTimeout(timer as number),
  };
  // The state of a level in play, kept apart so that going on can put it back.
  const playing = { running: true, paused: false, settingsReturnTarget: 'menu' };
  // Steps change this one object in place, so the session reads the current values through
  // readState.
  const state = { ...playing } as AppFocusState;
  const page = { isThere: true, isMenuShown: false, isPauseShown: false };
  const element = (classes: string[], display = '') => ({
    style: { display },
    classList: { contains: (name: string) => classes.includes(name) },
  });
  // The page counts as visible throughout; only its focus comes and goes.
  const document = {
    hidden: false,
    hasFocus: () => page.isThere,
    getElementById: (id: string) =>
      (id === 'start-screen'
        ? element([], page.isMenuShown ? 'flex' : 'none')
        : element(page.isPauseShown ? ['active'] : [])) as unknown as HTMLElement,
  };
  // Runs within a test, after the fake timers are in place, so the context follows the fake clock
  // too.
  const context = createFakeAudioContext(setTimeout);
  const music = createMusicEngine(timers);
  function AudioContext() {
    return context;
  }
  const audio = createAudioContextRuntime({
    window: Object.assign(new EventTarget(), { AudioContext }) as never,
    document,
    music,
    loadSettings: () => ({ musicVol: 25, fxVol: 50 }),
    isBotRunnerMode: () => false,
  });
  const menuMusic = createMenuMusicSession({
    ...timers,
    document,
    bootPreloadActive: () => false,
    openAudioContext: audio.open,
    music,
  });
  const session = createAppFocusSession({
    ...timers,
    document,
    music,
    audio,
    readState: () => state,
    releaseInput() {},
    showPauseMenu() {
      // Pausing touches the state, the page and the music together; the steps rely on all three
      // agreeing.
      Object.assign(state, { running: false, paused: true });
      page.isPauseShown = true;
      music.pause();
    },
    isAudioActive: audio.isActive,
    openAudioContext: audio.open,
    playActiveLevelMusicTheme() {},
    clearDemoAudioPending() {},
    checkAndRefreshToken() {},
    setAppWindowFocused: audio.setFocused,
  });
  audio.open();
  music.play('forest');

  const steps = {
    'looks away'() {
      page.isThere = false;
      audio.setFocused(false);
      session.loseFocus();
    },
    'comes back'() {
      page.isThere = true;
      audio.setFocused(true);
      session.gainFocus();
    },
    'goes on'() {
      Object.assign(state, playing);
      page.isPauseShown = false;
      session.clearPausedFlag();
      music.resume();
    },
    'opens the settings'() {
      // The settings use the same screen as the menu. The return target is what tells a paused
      // level from a level that was left, and no menu theme is started.
      Object.assign(state, { paused: false, settingsReturnTarget: 'pause' });
      Object.assign(page, { isPauseShown: false, isMenuShown: true });
    },
    'leaves for the menu'() {
      Object.assign(state, { running: false, paused: false });
      Object.assign(page, { isPauseShown: false, isMenuShown: true });
      menuMusic.play();
    },
  };
  // The engine may have a current track while nothing is audible, so a running context and
  // unpaused music are required as well.
  const heard = () => (context.state === 'running' && !music.isPaused() ? music.getCurrentTrack() : null);
  return { steps, page, heard };
}

type Step = keyof ReturnType<typeof playLevel>['steps'];

test.each<[Step[], heard: string | null]>([
  [['looks away', 'comes back'], null],
  [['looks away', 'comes back', 'goes on'], 'forest'],
  // By controller.
  [['looks away', 'goes on', 'comes back'], 'forest'],
  [['looks away', 'leaves for the menu', 'comes back'], 'main'],
  [['leaves for the menu', 'looks away', 'comes back'], 'main'],
  [['looks away', 'comes back', 'opens the settings', 'looks away', 'comes back'], null],
])('who plays a level, and %j, hears %s', async (taken, expected) => {
  const { steps, page, heard } = playLevel();
  for (const step of taken) {
    // Long enough for the 90 ms delay of the menu theme and for other pending timers; the async
    // form also lets promises settle.
    await vi.advanceTimersByTimeAsync(1000);
    steps[step]();
    // The theme of the menu is still to come.
    await vi.advanceTimersByTimeAsync(50);
    // Covers going on or leaving for the menu while still away: the music may be asked for, but
    // must not sound yet.
    if (!page.isThere) expect(heard()).toBeNull();
  }
  await vi.advanceTimersByTimeAsync(1000);
  expect(heard()).toBe(expected);
});
