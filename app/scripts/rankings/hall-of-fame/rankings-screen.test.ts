// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { createRankingsScreen, type RankingsScreenDeps } from './rankings-screen';
import { createRankingsView } from './rankings-view';

// Goes from the grid into the board of world b and back again. The first closeRankings has to lead
// to the grid with b's card focused, the second ends the visit. Screen and view are the real ones.
it('comes back from the board of a community world to its card', async () => {
  document.body.innerHTML = '<div id="start-screen"><section id="editor-worlds-screen"></section></div>';
  const timers = {
    startTimeout: (run: () => void, ms?: number) => window.setTimeout(run, ms),
    cancelTimeout: (timer: number) => window.clearTimeout(timer),
  };
  const worlds = ['a', 'b', 'c'].map((worldId) => ({ worldId, name: worldId }));
  const own = {
    ...timers,
    document,
    window,
    requestFrame: (run: () => void) => timers.startTimeout(run),
    loadingBar: String,
    translate: String,
    view: createRankingsView({ ...timers, document, loadingBar: () => '' } as never),
    renderer: {
      // The cards carry just the class and the id by which the screen finds them again.
      renderCommunityWorlds() {
        document.getElementById('rankings-body')!.innerHTML = worlds
          .map(({ worldId }) => `<button class="rankings-world-option" data-world-id="${worldId}"></button>`)
          .join('');
      },
      renderRankingsScores: () => true,
    },
    communityWorlds: { load: async () => worlds },
    attractor: { fromRankings: false, stop() {}, schedule() {} },
    readHighscoresCache: () => [],
    isHighscoresCacheFresh: () => true,
  };
  // Whatever else is asked for changes nothing here.
  const deps = new Proxy(own, { get: (parts, name: keyof typeof own) => parts[name] ?? (() => '') });
  // The screen spreads its deps for the board loader and the controls, and spreading the proxy
  // copies only the members of own. What those two need has to be listed there.
  const screen = createRankingsScreen(deps as unknown as RankingsScreenDeps);
  const focusedWorld = () => (document.activeElement as HTMLElement).dataset.worldId;

  await screen.openRankings({ initialMode: 'community' });
  document.querySelector<HTMLElement>('[data-world-id="b"]')!.click();
  // A click hands back no promise, so the end of loading is polled.
  await vi.waitUntil(() => !screen.loading);
  expect(focusedWorld()).toBeUndefined();
  screen.closeRankings();
  // closeRankings returns before the grid has been loaded again, and the focus follows only after
  // that.
  await vi.waitUntil(() => focusedWorld() === 'b');
  screen.closeRankings();
});
