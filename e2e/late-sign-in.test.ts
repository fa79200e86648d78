/*
 * Checks what becomes of a player's actions when the sign-in token has already run out: a lost
 * match, queued progress, a public name, a design and the classic levels. A test either stores a
 * token that is past its end or moves the service's clock beyond it, then acts in the page and
 * signs in through the popup. Several tests let the wrong account sign in first, to show that it
 * neither receives nor saves what belongs to another. Results are read from the page and, where
 * saving matters, from the service as well.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { smallClassicCampaign } from '../app/scripts/rules/classic/campaign.fixture';
import { installFirstContent } from '../server/worlds/first-content';
import { designerAt, openNewWorld } from './editor-level.fixture';
import { accountOf, useOnlineGame } from './online.fixture';
import {
  chooseRules,
  invite,
  NOTICE,
  type OnlineWindow,
  openLobby,
  press,
  RULES,
  resultOf,
  startMatch,
} from './online-match.fixture';
import { chooseMode, PATIENCE, SLOW_TEST_MS } from './played-game.fixture';

// The service's clock jumps past the end of a token, as if it had been away for that long.
const LONG_MS = 10 * 60 * 60_000;
const TOKEN_SECONDS = 3600;
/**
 * Limits of ten hours keep the clock jumps below, of 61 minutes at a time, from counting as a
 * player's absence or as missed heartbeats.
 */
const online = useOnlineGame({
  prepare: installFirstContent,
  timings: { absenceMs: LONG_MS, beatLeaseMs: LONG_MS, firstBeatMs: LONG_MS },
});

/**
 * A negative life gives a token that is over when it is issued: with -60 it ended a minute ago.
 */
const tokenOf = (name: string, lifeSeconds = TOKEN_SECONDS): Promise<string> =>
  online().service.services.outside.localIdentity!.issueToken(accountOf(name), lifeSeconds);

const profileOf = (page: Page) => page.evaluate(() => window.QuorravelTest.game._profileStateSession.state);
/**
 * Reads the kinds of the queued writes, in queue order, straight from local storage. A missing key
 * counts as an empty queue.
 */
const waitingWrites = (page: Page) =>
  page.evaluate((): string[] =>
    JSON.parse(localStorage.getItem('qv_auth_write_queue_v1') ?? '[]').map(
      (write: { queueType: string }) => write.queueType,
    ),
  );

/**
 * Goes through the popup from its opening to the moment the game knows the name. The wait for the
 * popup starts before open is called, so a popup that appears at once is not missed. Without an
 * open function the page has to bring up the popup by itself.
 */
async function signInAs(page: Page, name: string, open: () => unknown = () => {}): Promise<void> {
  const [popup] = await Promise.all([page.waitForEvent('popup', PATIENCE), open()]);
  await popup.fill('#name', name);
  // The popup may close while the click is still being handled, which makes the click fail. That
  // error is dropped, since the close event is what proves success.
  await Promise.all([popup.waitForEvent('close', PATIENCE), popup.click('.enter').catch(() => {})]);
  await expect
    .poll(() => page.evaluate(() => window.QuorravelTest.game._identity.googleUser?.name), PATIENCE)
    .toBe(name);
}

/**
 * Ends only when the settings have closed and the footer is there, because the next sign-in clicks
 * that footer.
 */
async function signOut(page: Page): Promise<void> {
  await page.click('[data-action="ajustes"]');
  await press(page, '#settings-signout-btn');
  await press(page, '#btn-settings-signout-confirm');
  await page.keyboard.press('Escape');
  await page.waitForSelector('#start-screen:not(.settings-open) #start-footer', PATIENCE);
}

test(
  'whoever loses after the end of the token sees the result, as the winner does, and is led on',
  async () => {
    const ana = await online().open('Ana');
    // Ben's token lasts an hour from here, so it is valid while the match is being arranged.
    const ben = await online().open('Ben', { stored: { qv_token: await tokenOf('Ben') } });
    await openLobby(ana.page);
    await chooseRules(ana.page, RULES.deathmatch);
    await invite(ana, ben);
    await startMatch(ana, ben);
    // 3,600,000 ms plus 60,000 ms puts the service one minute past the end of Ben's token, in the
    // middle of the match.
    online().advance(TOKEN_SECONDS * 1000 + 60_000);
    // The void keeps the page call from waiting for whatever the game over returns. The result is
    // then looked for on both pages.
    await ben.page.evaluate(() => void window.QuorravelTest.game.triggerGameOver());
    expect((await resultOf(ben.page)).outcome).toBe('lost');
    expect((await resultOf(ana.page)).outcome).toBe('won');

    online().advance(60_000);
    // Being led on means both that the run is no longer a versus run and that no challenge is
    // active any more.
    await ben.page.waitForFunction(
      () =>
        !window.QuorravelTest.game._runMode.versus &&
        !(window as unknown as OnlineWindow).QuorravelActiveChallenge,
      null,
      PATIENCE,
    );
    await expect.poll(() => ben.page.innerText(NOTICE), PATIENCE).toContain('Your sign-in has run out');
  },
  SLOW_TEST_MS,
);

test(
  'what was played after the end of the token waits for its player, and nobody else in this browser gets it',
  async () => {
    // The token is over before the page opens, so none of the writes below can be sent with it.
    const { page } = await online().open('Cleo', { stored: { qv_token: await tokenOf('Cleo', -60) } });
    await page.evaluate(async () => {
      const { game } = window.QuorravelTest;
      const level = {
        worldNumber: 1,
        globalLevel: 1,
        levelNumber: 1,
        worldName: '',
        levelName: '',
        mode: '',
      };
      const place = { type: 'campaign', worldKey: 'campaign:w1', levelKey: 'campaign:g1', worldId: '1' };
      const event = { ...place, ...level, event: 'finished', completed: true };
      // Each write is awaited before the next, which fixes their order in the queue and lets the
      // lists below be compared exactly.
      const send = (path: string, queueType: string, body: object) =>
        game._authenticatedJsonWrite(`${game.EDITOR_API}/user/${path}`, { queueType, body });
      await send('progress', 'userProgress', event);
      await send('collectibles', 'userCollectible', { cardId: 'legendary_yeti' });
      await game._communityRating.markPlayed('origami-realm');
    });
    // Signing out must leave the queue alone: the three writes are still there afterwards, in the
    // order they were made.
    await signOut(page);
    const played = ['userProgress', 'userCollectible', 'contentPlayed'];
    expect(await waitingWrites(page)).toEqual(played);

    await signInAs(page, 'Dora', () => page.click('#start-footer'));
    await expect.poll(() => profileOf(page), PATIENCE).toMatchObject({ profile: { name: 'Dora' } });
    // The profile may have no list of cards at all, which counts as none. Cleo's card must not
    // show up here.
    expect((await profileOf(page))?.ownedCards ?? []).toEqual([]);
    // Dora's settings wait beside them until they are answered.
    await expect.poll(() => waitingWrites(page), PATIENCE).toEqual(played);
    await signOut(page);

    // The return of the owner empties the queue, and only then are her profile and the service
    // compared with what she won.
    await signInAs(page, 'Cleo', () => page.click('#start-footer'));
    await expect.poll(() => waitingWrites(page), PATIENCE).toEqual([]);
    // A count of 1 also shows that the finished level was not sent twice.
    const won = {
      ownedCards: ['legendary_yeti'],
      progress: { levels: { 'campaign:g1': { timesCompleted: 1 } } },
    };
    expect(await profileOf(page)).toMatchObject(won);
    // Asks the service and not the page, so a card or level that is merely shown would not pass.
    const stateOf = async (name: string) => (await online().as(name).get('/user/profile')).body.state;
    expect(await stateOf('Cleo')).toMatchObject(won);
    expect(await stateOf('Dora')).toMatchObject({ ownedCards: [], progress: { levels: {} } });
    const mayRate = async (name: string) =>
      (await online().as(name).get('/highscores/rating-eligibility?worldId=origami-realm')).body.played;
    expect([await mayRate('Cleo'), await mayRate('Dora')]).toEqual([true, false]);
  },
  SLOW_TEST_MS,
);

test(
  'a public name is saved by whoever signs in again for it',
  async () => {
    const { page } = await online().open('Eve', { stored: { qv_token: await tokenOf('Eve', -60) } });
    await page.click('[data-action="ajustes"]');
    await press(page, '#settings-public-name-info');
    await page.locator('#settings-session-name').fill('Eve the Great');
    // Confirming the name is what opens the popup. The name is not typed again afterwards, so it
    // has to survive the sign-in.
    await signInAs(page, 'Eve', () => press(page, '#settings-public-name-confirm'));
    const nameOf = async () => (await online().as('Eve').get('/user/profile')).body.state.profile.publicName;
    await expect.poll(nameOf, PATIENCE).toBe('Eve the Great');
  },
  SLOW_TEST_MS,
);

test(
  'a designer who signs in again with the wrong account is asked once more, and saves',
  async () => {
    const { page } = await online().open('Fay', {
      stored: { qv_token: await tokenOf('Fay') },
      window: { viewport: { width: 640, height: 360 }, reducedMotion: 'reduce', isUnseen: true },
    });
    const { design, keys, levelNames } = designerAt(page);
    await openNewWorld(page);
    // Each step is waited for by its number before Enter is pressed, so no press can land on the
    // step before and skip one.
    for (let step = 1; step <= 14; step++) {
      await page.waitForSelector(`#editor-tutorial-kicker:has-text("Step ${step} of 14")`);
      await page.locator('#editor-tutorial-next').press('Enter');
    }
    await page.click('#btn-add-level');
    await page.waitForSelector('.editor-level-rename-input:focus');
    // Enter accepts the suggested name of the new level, and the names are kept to compare them
    // after both sign-ins.
    await keys('Enter');
    const names = await levelNames();
    expect((await design()).dirty).toBe(true);

    online().advance(TOKEN_SECONDS * 1000 + 60_000);
    // Waits for the answer to a PUT with exactly this status. It is called before the save is
    // pressed, so a quick answer is not lost.
    const answer = (status: number) =>
      page.waitForResponse(
        (response) => response.request().method() === 'PUT' && response.status() === status,
        PATIENCE,
      );
    const save = () => press(page, '#btn-editor-save');
    // The page has heard of it.
    await page.evaluate(() => window.QuorravelTest.game._validateVersusOnlineSession({ force: true }));
    // Gus signs in for a world that is Fay's, so the service answers 403. The second save has to
    // ask for a sign-in again, and with Fay it gets 200.
    await Promise.all([answer(403), signInAs(page, 'Gus', save)]);
    await Promise.all([answer(200), signInAs(page, 'Fay', save)]);
    await expect.poll(async () => (await design()).dirty, PATIENCE).toBe(false);
    expect(await levelNames()).toEqual(names);

    // A profile may bring the language that was chosen elsewhere since.
    for (const [language, firstName] of Object.entries({ es: 'Nivel 1', en: 'Level 1' })) {
      await page.evaluate(
        (value) => window.QuorravelTest.game._applyRemoteSettings({ language: value }),
        language,
      );
      // The first level's name follows the language, to Nivel 1 and back to Level 1, although the
      // world was saved in between.
      await expect.poll(async () => (await levelNames())[0], PATIENCE).toBe(firstName);
    }
  },
  SLOW_TEST_MS,
);

test(
  'the classic levels are published although the sign-in has run out, and the wrong account came first',
  async () => {
    const levels = { data: smallClassicCampaign({}), revision: 0 };
    // Publishes a first set through the service, so the page has existing levels to work on and
    // its own save has to bring the revision to 2.
    await online().as('Admin').put('/admin/classic/levels', levels);
    const { page } = await online().open('Admin', {
      stored: {
        qv_token: await tokenOf('Admin', -60),
        [`qv_classic_unlock:${accountOf('Admin').sub}`]: '{"earned":true,"notified":true}',
        qv_classic_intro_seen_v1: '1',
      },
    });
    // Not awaited, because the dialog that the next line answers may be part of what it waits for.
    await page.evaluate(() => void window.QuorravelTest.game._toggleAdminAccessMode());
    await page.click('#admin-shortcuts-ok');
    await chooseMode(page, '8');
    await press(page, '.classic-editor');
    await press(page, '[data-ce="add"]');
    await signInAs(page, 'Gus', () => press(page, '[data-ce="save"]'));
    // No button is pressed this time: after the wrong account the page itself has to ask again and
    // then publish.
    await signInAs(page, 'Admin');
    const revision = async () => (await online().as('Admin').get('/classic/levels')).body.revision;
    await expect.poll(revision, PATIENCE).toBe(2);
  },
  SLOW_TEST_MS,
);
