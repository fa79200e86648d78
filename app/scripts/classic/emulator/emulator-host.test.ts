// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { DosEmulatorOptions, DosRun } from './dos-emulator';
import { installEmulatorHost } from './emulator-host';

// Two starts overlap, so the run of the first arrives when the second has already taken over.
test('only the latest start goes live, waits while its player is away, and hands up its last record', async () => {
  document.body.innerHTML = '<canvas id="dos-canvas"></canvas><div id="dos-status"></div>';
  const posted: string[] = [];
  // The window here is its own parent, so what the host posts to its stage lands in this list.
  vi.spyOn(window, 'postMessage').mockImplementation(({ type, token }) => {
    posted.push(`${token} ${type.replace('quorravel-classic-', '')}`);
  });
  const loads: (() => void)[] = [];
  const setPaused = vi.fn();
  const runOf = ({ onRecord }: DosEmulatorOptions): DosRun => ({
    key() {},
    setMuted() {},
    setPaused,
    getRunningProgram: async () => 'QX3',
    async stop({ onSaved } = {}) {
      onRecord?.({ sequence: 1, player: 2, score: 5, world: 1, level: 1, initials: '' });
      onSaved?.();
    },
  });
  installEmulatorHost({
    window,
    document,
    // Each load stays pending until its entry in the list is called, which lets the second start
    // overtake the first.
    startDosEmulator: (options) => new Promise((done) => loads.push(() => done(runOf(options)))),
  });
  async function tell(type: string, token: string, more = {}, origin = location.origin) {
    const data = {
      type: `quorravel-classic-${type}`,
      token,
      bundleUrl: 'game.zip',
      trackRecords: true,
      ...more,
    };
    window.dispatchEvent(new MessageEvent('message', { data, origin, source: window.parent }));
    // One timer turn lets the host's asynchronous handler get past its awaits before the next
    // message.
    await new Promise((done) => setTimeout(done));
  }

  await tell('start', 'old');
  await tell('start', 'new');
  await tell('start', 'foreign', {}, 'https://elsewhere.example');
  // No run exists yet, so the host can only remember the pause and apply it when the run arrives.
  // The single call expected below also shows that the overtaken run is never given to the player.
  await tell('pause', 'new', { paused: true });
  for (const finish of loads) finish();
  await vi.waitFor(() => expect(setPaused.mock.calls).toEqual([[true]]));
  await tell('pause', 'new', { paused: false });
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  window.dispatchEvent(new Event('blur'));
  expect(setPaused).toHaveBeenLastCalledWith(true);
  hasFocus.mockReturnValue(true);
  window.dispatchEvent(new Event('focus'));
  expect(setPaused).toHaveBeenLastCalledWith(false);
  await tell('stop', 'old');
  await tell('stop', 'new');
  // The record comes out of the stop itself, so it must precede the message that the run is
  // disposable.
  expect(posted).toEqual(['new running', 'new record', 'new disposable', 'new stopped']);
  window.dispatchEvent(new Event('pagehide'));
});
