import { expect, test } from 'vitest';
import { installFirstContent } from '../server/worlds/first-content';
import { accountOf, useOnlineGame } from './online.fixture';
import { PATIENCE, SLOW_TEST_MS } from './played-game.fixture';

const online = useOnlineGame({ prepare: installFirstContent });

/** The film takes 85 s, and a busy machine needs several times that. A tour that fails ends by itself. */
const FILM_MS = 600_000;

test('the trailer runs from the menu to the hall of fame, and gives the page back', {
  timeout: FILM_MS + SLOW_TEST_MS,
}, async () => {
  const { page, errors } = await online().open('Admin', {
    // The map has a card to show, which waits for a key.
    stored: { [`qv_classic_unlock:${accountOf('Admin').sub}`]: '{"earned":true}' },
  });
  await page.waitForFunction(() => window.QuorravelTest.game._isRealAdminUser(), null, PATIENCE);
  const film = await page.evaluateHandle(() => {
    const { game } = window.QuorravelTest;
    const seen = {
      stages: new Set<string | undefined>(),
      worlds: new Set<string | undefined>(),
      isCovered: false,
    };
    new MutationObserver((changes) => {
      for (const { oldValue } of changes) if (oldValue) seen.stages.add(oldValue);
      seen.stages.add(document.body.dataset.trailerTourStage);
    }).observe(document.body, { attributeFilter: ['data-trailer-tour-stage'], attributeOldValue: true });
    setInterval(() => {
      seen.isCovered ||= document.querySelector('#special-intro-overlay.active') !== null;
      if (game._runMode.demo && game._runMode.running)
        seen.worlds.add(game._runProgress.activeLevelConfig.worldKey);
    }, 100);

    // All in one turn: a menu that is left alone moves on, and the key is the menu's.
    game._menuAttractor.returnAfterLogin();
    if (!game._isAdminModeActive()) game._toggleAdminAccessMode();
    game._adminAccess.close();
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'v', code: 'KeyV', bubbles: true }));
    return seen;
  });

  // The stage stays on the body after the capture, however that ended.
  await page.waitForSelector('body[data-trailer-tour-stage]:not(.trailer-capture-mode)', {
    timeout: FILM_MS,
    state: 'attached',
  });

  expect(errors).toEqual([]);
  expect(await film.evaluate(({ worlds }) => worlds.size)).toBe(8);
  expect(await film.evaluate(({ isCovered }) => isCovered)).toBe(false);
  expect(await film.evaluate(({ stages }) => [...stages].join(' '))).toBe(
    'campaign versus-lobby versus-gameplay community-loading community editor-loading editor versus-cards hall-of-fame complete',
  );
  expect(await page.isVisible('#rankings-body')).toBe(true);
  expect(
    await page.evaluate(() => {
      const { QuorravelActiveChallenge, QuorravelTrailerPlayer } = window.QuorravelTest.game.window;
      return [QuorravelActiveChallenge, QuorravelTrailerPlayer].filter(Boolean);
    }),
  ).toEqual([]);
});
