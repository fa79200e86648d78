/*
 * Checks what the display controls do to the page, the store and the audio by the calls they make.
 * The bench builds them on doubles whose functions write their name and arguments to one log, so
 * that a test can compare what was called and in which order. The desktop bridge refuses to change
 * the native window, which lets the last test look for an unhandled rejection.
 */
import { expect, test, vi } from 'vitest';
import { createStoreDouble } from '../campaign/store.fixture';
import { createStagePage } from '../game/stage/stage-page.fixture';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { createSettingsDisplayControls } from './display-controls';
import type { SettingsRecord } from './settings-record';

function createBench({ isDesktop = false, isFullscreen = false, displayMode = 'fullscreen' } = {}) {
  const { store, entries } = createStoreDouble();
  const { document } = createStagePage();
  const log: string[] = [];
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      void log.push([name, ...values].join(' '));
  Object.assign(document, { exitFullscreen: note('exit') });
  const controls = createSettingsDisplayControls({
    document,
    window: {
      QuorravelDesktop: {
        setDisplayModePreference: note('prefer'),
        setNativeFullscreen: () => Promise.reject(new Error('refused')),
      },
    } as unknown as RuntimeWindow,
    persistentStore: store,
    loadSettings: () => ({ musicVol: 30, fxVol: 60, displayMode }) as SettingsRecord,
    saveSettings() {},
    scheduleSave: note('save'),
    setMusicVolume: note('music'),
    setEffectsVolume: note('effects'),
    isDesktopApp: () => isDesktop,
    isFullscreenActive: () => isFullscreen,
    requestFullscreenRoot: () => Promise.resolve(note('enter')()),
  });
  return { controls, entries, log };
}

// Each row holds a page and the log lines expected before the two volumes. A browser that should
// be in full screen gets no line, since applySettings passes no gesture; the desktop application
// notes the preference although its window refuses to change.
test.each([
  [{ displayMode: 'fullscreen' }, []],
  [{ displayMode: 'window', isFullscreen: true }, ['exit']],
  [{ displayMode: 'window' }, []],
  [{ displayMode: 'fullscreen', isDesktop: true }, ['prefer fullscreen']],
])('the stored settings take effect without their screen: %j', (page, changes) => {
  const { controls, log } = createBench(page);
  controls.applySettings();
  expect(log).toEqual([...changes, 'music 30', 'effects 60']);
});

test('only the player goes to full screen, and only known choices are kept', () => {
  const { controls, entries, log } = createBench();
  controls.setDisplayMode('fullscreen', { userGesture: true });
  controls.setOnlineVisibility('friends');
  controls.setOnlineVisibility('nobody');
  controls.setInvitationPolicy('sometimes');
  // The rejected 'nobody' and 'sometimes' leave no entry, and 'friends' is not overwritten.
  expect(Object.fromEntries(entries)).toEqual({
    qv_display_mode: 'fullscreen',
    qv_online_visibility: 'friends',
  });
  expect(log).toEqual(['save displayMode', 'enter', 'save onlineVisibility']);
});

test('a refused change of the window is no error', async () => {
  const { controls } = createBench({ isDesktop: true });
  const unhandled = vi.fn();
  process.on('unhandledRejection', unhandled);
  controls.setDisplayMode('window');
  // Node reports an unhandled rejection after pending promise callbacks have run, so the test
  // waits for a timer before it takes the listener off.
  await new Promise((resolve) => setTimeout(resolve));
  process.off('unhandledRejection', unhandled);
  expect(unhandled).not.toHaveBeenCalled();
});
