/*
 * Tests the administrator's ending preview against a bench of fakes that write their calls into
 * one list, so that the order of effects can be checked as well as their presence. The fake
 * previews don't play anything: they keep the callback that would close them, and a test calls it
 * when the ending should be over. This also lets a test call an outdated callback, which must then
 * do nothing.
 */
import { expect, test, vi } from 'vitest';
import type { TrackName } from '../audio/tracks/tracks';
import { createAdminEndgamePreview } from './admin-endgame-preview';

interface Scene {
  track?: TrackName;
  isMusicPaused?: boolean;
  isThemePending?: boolean;
  isMenu?: boolean;
  isCommunity?: boolean;
}

/**
 * Without options the bench is a running game with no track. With `isMenu` the run is stopped and
 * the live data is off, as both follow from that one flag.
 */
function createBench({ track, isMusicPaused, isThemePending, isMenu = false, isCommunity }: Scene = {}) {
  const calls: string[] = [];
  const note = (name: string) => () => void calls.push(name);
  const runMode = { running: !isMenu, paused: false };
  const played: { end: () => void; which: string }[] = [];
  const unlockAudio = vi.fn();
  const preview = createAdminEndgamePreview({
    music: {
      getCurrentTrack: () => track ?? null,
      isPaused: () => isMusicPaused ?? false,
      play: (name) => void calls.push(`play ${name}`),
      pause: note('pause'),
      stop: note('stop'),
    },
    menuMusic: { hasTimer: () => isThemePending ?? false, clear: note('clear theme') },
    runMode,
    rankingDuration: { accumulate: () => void calls.push(`count, running ${runMode.running}`) },
    gameplayStats: { accumulate() {} },
    now: () => 1000,
    isMainMenuActive: () => isMenu,
    useLiveData: () => !isMenu,
    stopAttractor: note('stop attractor'),
    resetAttractor: note('reset attractor'),
    stopRankings: [note('stop rankings')],
    stopInput: [note('stop input')],
    unlockAudio,
    // Keeps `end` instead of calling it, so the preview stays open until the test closes it.
    preview: (end, { useLiveData }) => played.push({ end, which: `campaign, live ${useLiveData}` }),
    communityCampaign: () => isCommunity ?? false,
    communityPreview: (end) => played.push({ end, which: 'community' }),
    // Notes whether the preview still counts as open at the moment the theme is asked for. The
    // expected "open false" proves that it was closed first.
    playMainMenuMusic: () => void calls.push(`menu theme, open ${preview.active()}`),
  });
  // `take` empties the list as it returns it, so each call shows only what happened since the one
  // before.
  return { preview, runMode, played, unlockAudio, take: () => calls.splice(0) };
}

test('the game stands still during the ending and runs on after it', () => {
  const { preview, runMode, played, take } = createBench({ track: 'ice' });
  expect([preview.open(), preview.open(), preview.active()]).toEqual([true, false, true]);
  expect(runMode).toEqual({ running: false, paused: true });
  // The last entry shows that the run was already frozen when the clocks were brought up to date.
  expect(take()).toEqual([
    'clear theme',
    'stop attractor',
    'stop rankings',
    'stop input',
    'count, running false',
  ]);
  played[0]!.end();
  expect(runMode).toEqual({ running: true, paused: false });
  expect([preview.active(), take()]).toEqual([false, ['play ice']]);

  // The second opening has its own callback in `played[1]`. Calling the first one again must
  // neither close the new preview nor touch the music.
  preview.open();
  take();
  played[0]!.end();
  expect([preview.active(), take()]).toEqual([true, []]);
});

test('a match that takes over is neither held by the preview nor changed by its end', () => {
  const { preview, runMode, played } = createBench();
  preview.open();
  preview.abandon();
  Object.assign(runMode, { running: true, paused: false });
  expect(preview.active()).toBe(false);
  // The remembered value is true, so setting false here makes a wrongful restore visible.
  runMode.running = false;
  played[0]!.end();
  expect(runMode.running).toBe(false);
});

// Each row gives the scene, the ending expected and the calls that bring the scene back. A pending
// theme returns only in the main menu, and a community campaign gets its own ending only with live
// data, so in the menu the ordinary one is shown.
test.each<[Scene, string, string[]]>([
  [{ track: 'main', isMenu: true }, 'campaign, live false', ['play main', 'reset attractor']],
  [{ track: 'ice', isMusicPaused: true }, 'campaign, live true', ['play ice', 'pause']],
  [
    { isThemePending: true, isMenu: true },
    'campaign, live false',
    ['menu theme, open false', 'reset attractor'],
  ],
  [{ isThemePending: true }, 'campaign, live true', ['stop']],
  [{ isCommunity: true }, 'community', ['stop']],
  [{ isCommunity: true, isMenu: true }, 'campaign, live false', ['stop', 'reset attractor']],
])('from %o it shows the ending "%s" and returns', (scene, which, restored) => {
  const { preview, played, take } = createBench(scene);
  preview.open();
  take();
  played[0]!.end();
  expect([played[0]!.which, take()]).toEqual([which, restored]);
});

test('an ending that fails to start leaves everything as it was', () => {
  const { preview, runMode, unlockAudio } = createBench({ track: 'ice' });
  // Sound is unlocked after the game has been frozen, so the error arrives when there is already
  // something to undo.
  unlockAudio.mockImplementation(() => {
    throw new Error('No sound');
  });
  expect(() => preview.open()).toThrow('No sound');
  expect([preview.active(), runMode]).toEqual([false, { running: true, paused: false }]);
});
