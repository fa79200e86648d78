/*
 * Walks through the community pages as signed-in players and as guests: finishing and rating a
 * campaign, keeping favourites, going to the lobby, and getting past failed or late answers. Each
 * test opens its own page on a server with the short content. Requests are aborted or held where a
 * test needs a certain order of events, and the checks read what the page shows or what the server
 * has stored.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import {
  completeLevel,
  confirmUntil,
  installShortContent,
  MARKUP_NAME,
  openCommunity,
  pressKeys,
  sees,
} from './community.fixture';
import { useOnlineGame } from './online.fixture';
import { holdBack, roomForAccents } from './page.fixture';
import { PATIENCE, SLOW_TEST_MS, untilPieceFalls } from './played-game.fixture';

const online = useOnlineGame({ prepare: installShortContent });

const CATALOGUE = '**/worlds/public*';
const CAMPAIGN_BOARD = 'community-campaign:the-grand-tour';
const SHOWN_PAGE = '.online-open .online-detail';

/**
 * Matches only once the card is marked as ready, so waiting for it or clicking it also waits for
 * its assets.
 */
const cardOf = (worldId: string) => `#online-explore-grid .assets-ready[data-world-id="${worldId}"]`;
/**
 * Returns a function, so that `expect.poll` can ask again. A campaign card gives its campaign id,
 * any other its world id.
 */
const idsIn = (page: Page, grid: string) => () =>
  page.$$eval(`${grid} .online-world-card`, (cards) =>
    cards.map(({ dataset }) => dataset.campaignId ?? dataset.worldId),
  );

/** An init script. Whom a busy machine answers late is asked for no rating, and sees no place on the board. */
function waitForAnswers(): void {
  const { setTimeout } = window;
  // Only a delay of exactly 3500 ms is stretched, to a minute. Every other timer runs as it was
  // asked for, through the original function taken out above.
  const patient = (run: TimerHandler, ms?: number, ...rest: unknown[]) =>
    setTimeout(run, ms === 3500 ? 60_000 : ms, ...rest);
  Object.assign(window, { setTimeout: patient });
}

test('by keys, a player finishes a campaign, rates it and finds it again', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const { page, errors } = await online().open('Ana', {
    prepare: (context) => context.addInitScript(waitForAnswers),
  });
  await openCommunity(page);
  await sees(page, cardOf('origami-realm'));
  await pressKeys(page, 'ArrowUp', 'ArrowUp', 'ArrowRight');
  await sees(page, '#online-campaigns-grid .assets-ready');
  await pressKeys(page, 'ArrowDown', 'Enter');
  await sees(page, '.online-detail-rate:disabled');
  await pressKeys(page, 'Enter');

  // Once for each world of the campaign: the map opens, Enter leads out of it, and the level is
  // won.
  for (const _world of ['first', 'second']) {
    await confirmUntil(page, '.campaign-worlds-open');
    await confirmUntil(page, '#start-screen:not(.campaign-worlds-open)');
    await completeLevel(page);
  }
  await confirmUntil(page, '#inferno-victory-overlay');
  await confirmUntil(page, '#rating-modal.active');
  await sees(page, '#rating-choice-up:focus');
  // The focus starts on the upward thumb, so one step to the right makes the vote "down", which
  // the server is asked for next.
  await pressKeys(page, 'ArrowRight', 'Enter');
  const standing = () => online().as('Ana').get(`/highscores/rating-eligibility?worldId=${CAMPAIGN_BOARD}`);
  await expect.poll(standing, PATIENCE).toMatchObject({ body: { played: true, vote: 'down' } });

  await sees(page, '.rankings-community #rankings-screen :text("Ana"):visible');
  // A key that is held leaves one screen.
  await page.keyboard.down('Escape');
  await sees(page, `${SHOWN_PAGE} .online-detail-rate:enabled`);
  // A second press without a release in between arrives as a repeat of the held key. It must not
  // close the page that the first one has uncovered.
  await page.keyboard.down('Escape');
  await page.keyboard.up('Escape');
  expect(await page.locator(SHOWN_PAGE).count()).toBe(1);
  await pressKeys(page, 'Escape');
  await expect.poll(idsIn(page, '#online-recent-campaigns-grid'), PATIENCE).toEqual(['the-grand-tour']);
  // Not every machine has a sign for a thumb.
  const thumb = await sees(page, '#online-campaigns-grid .owc-rating-thumb');
  expect(await thumb.evaluate((sign) => getComputedStyle(sign).backgroundImage)).not.toBe('none');
  expect(errors).toEqual([]);
});

test('by pointer, a player keeps a favourite, and goes to the lobby and back', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const { page, errors } = await online().open('Ben');
  await openCommunity(page);
  const backKey = await sees(page, '.online-screen .rankings-esc-hint .keyboard-hint .keycap');
  expect(await backKey.evaluate((key) => getComputedStyle(key).backgroundImage)).not.toBe('none');
  // Listening starts before the click, so a quick answer isn't missed. The word may stand in the
  // address or in the body, so both are searched.
  const saved = page.waitForResponse((answer) => /favorite/.test(answer.url() + answer.request().postData()));
  await page.click(`${cardOf('candy-works')} .owc-favorite-btn`);
  expect((await saved).ok()).toBe(true);
  // The click has left the focus on the heart, but the card is what is marked.
  await pressKeys(page, 'Enter');
  await sees(page, SHOWN_PAGE);
  await pressKeys(page, 'Escape');
  await page.click('#online-favorites-tab');
  await page.click('#online-favorites-grid .assets-ready');
  // The whole string must come back as text. Had it been taken for markup, the text would be
  // empty.
  expect(await page.textContent('.online-detail-world')).toBe(MARKUP_NAME);

  await page.click('.online-detail-versus');
  expect(await page.textContent('.versus-lobby-open .vs-community-content strong')).toBe(MARKUP_NAME);
  await pressKeys(page, 'Escape');
  await sees(page, `${SHOWN_PAGE} .online-detail-versus:focus`);
  expect(errors).toEqual([]);
});

test('a guest gets past a failed list, and a late world does not take the page', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const { page } = await online().open(null);
  // The first request for the list fails. Once the route is lifted, Enter on the same screen has
  // to load it.
  await page.route(CATALOGUE, (route) => route.abort());
  await openCommunity(page);
  await sees(page, '.online-loading');
  await page.unroute(CATALOGUE);
  await pressKeys(page, 'Enter');

  const held = page.waitForRequest(/worldId=candy-works/);
  // Replaced when the request is caught. Calling it later lets that request go on to the server,
  // after the other world has been opened.
  let answer = async () => {};
  await page.route(/public\?worldId=candy-works/, (route) => {
    answer = () => route.continue();
  });
  await page.click(cardOf('candy-works'));
  const late = await held;
  await page.click(cardOf('origami-realm'));
  await sees(page, SHOWN_PAGE);
  await answer();
  // Waits until the late answer has fully arrived, as the check below would otherwise pass before
  // it could do any harm.
  await (await late.response())?.finished();
  expect(await page.textContent('.online-detail-world')).toBe('Origami Realm');

  await page.click('.online-detail-play');
  await untilPieceFalls(page);
  // The way back to the world's page outlives a look at the settings.
  const quit = '#pause-overlay.active [data-pause-action="menu-principal"]';
  await pressKeys(page, 'Escape');
  await page.hover(quit);
  // The first Escape closes the pause menu and the second opens it again, this time under a
  // resting mouse.
  await pressKeys(page, 'Escape', 'Escape');
  // A mouse that lies where an entry appears doesn't choose it.
  await sees(page, `${quit}:hover`);
  await pressKeys(page, 'ArrowUp', 'Enter');
  await sees(page, '.settings-open');
  // The event is sent straight to the button, so the mouse isn't moved.
  await page.dispatchEvent('#lang-btn-es', 'click');
  await pressKeys(page, 'Escape', 'ArrowDown', 'Enter');
  for (const part of ['.owc-name', '.online-detail-world']) {
    const name = await sees(page, `${SHOWN_PAGE} ${part}:text-is("Reino del Origami")`);
    expect(await name.evaluate(roomForAccents)).toBeGreaterThanOrEqual(0);
  }

  // Who leaves while a practice loads isn't fetched back by it.
  await page.click(`${SHOWN_PAGE} [data-practice-level="1"]`);
  // Both happen in one call inside the page, so the Escape follows the click before the practice
  // can have loaded.
  await page.locator('.online-practice-popover [data-practice-start]').evaluate((button: HTMLElement) => {
    button.click();
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  });
  await page.waitForSelector('#gameplay-transition-title', { state: 'detached' });
  expect(await page.isVisible('#start-screen')).toBe(true);
  await expect.poll(idsIn(page, '#online-recent-grid'), PATIENCE).toEqual(['origami-realm']);
});

test('a guest who wants a match signs in, and finds the world in the lobby', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const { page } = await online().open(null);
  // The matching files are held until `code()` is called, so the loader is sure to be seen.
  const code = await holdBack(page.context(), '**/*runtime-domain*');
  await openCommunity(page);
  await sees(page, '#gameplay-transition-loader.active');
  code();
  await page.click(cardOf('origami-realm'));
  await sees(page, SHOWN_PAGE);
  // The wait for the popup is set up together with the click, as the window may open before the
  // click returns.
  const [popup] = await Promise.all([
    page.waitForEvent('popup', PATIENCE),
    page.click('.online-detail-versus'),
  ]);
  await popup.fill('#name', 'Cleo');
  await popup.locator('.enter').dispatchEvent('click');
  const content = await sees(page, '.versus-lobby-open .vs-community-content strong');
  expect(await content.textContent()).toBe('Origami Realm');

  // The chip that has appeared leaves the button beside it room.
  await pressKeys(page, 'Escape');
  await sees(page, SHOWN_PAGE);
  const edgeOf = async (selector: string) =>
    (await page.locator(selector).boundingBox()) ?? { x: 0, width: 0 };
  // The gap between the button's right edge and the chip: a chip at 900 and a button from 700 to
  // 850 leave 50. A missing chip counts as 0, which makes the gap negative, so the poll goes on.
  const room = async () => {
    const back = await edgeOf('#btn-online-volver');
    return (await edgeOf('#user-chip')).x - back.x - back.width;
  };
  await expect.poll(room, PATIENCE).toBeGreaterThan(0);
});
