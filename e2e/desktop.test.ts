/*
 * Runs the desktop app's real main process on a profile folder and drives its window over the
 * DevTools connection that `startDesktopGame` opens. Two tests load a tiny page that notes what
 * the bridge hands it, which tries window, protocol and storage migration without the game. The
 * other two run the built game against an online service and sign a player in through a second
 * browser. What has to survive lives in the profile folder, so a second start on the same folder
 * shows what was kept. Where a test ends the app itself, exit code 0 is part of the expectation.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { chromium, type Page } from 'playwright-core';
import { expect, inject, it, vi } from 'vitest';
import { CREDENTIAL, folderWith, serve } from '../app/desktop/desktop.fixture';
import { APP_URL } from '../app/desktop/settings';
import { createDefaultEditorWorldLevels } from '../app/scripts/editor/persistence/world-create';
import { EDITOR_TERMS_EDITION } from '../app/scripts/rules/worlds/editor-terms-edition';
import { findChromium } from '../tools/chromium.ts';
import { copyTestPage } from '../tools/test-build.ts';
import { type DesktopGame, spawnMainProcess, startDesktopGame } from './desktop.fixture';
import { useOnlineGame } from './online.fixture';
import { fillNothing } from './page.fixture';
import { enterMenu, PATIENCE, SLOW_TEST_MS } from './played-game.fixture';

const online = useOnlineGame();

/** In place of the game, where only the window is tried. */
const PLAIN_PAGE = `<!doctype html><title>Plain</title><script>
  const heard = [];
  const atStart = { desktop: window.QuorravelDesktop?.isQuorravelDesktop, stored: { ...localStorage } };
  window.QuorravelDesktop?.onNativeFullscreenChanged((value) => heard.push(value));
  window.QuorravelDesktop?.onGoogleAuthCredential((value) => heard.push(value));
</script>`;

/**
 * Puts the plain page into a folder and names that folder in the settings, so a test can also open
 * the same page straight from disk. Entries of `more` are spread last and win over the defaults.
 */
function plainSettings(more: Record<string, string> = {}) {
  const pageFolder = folderWith({ 'index.html': PLAIN_PAGE });
  return { QUORRAVEL_DISTRIBUTION: 'direct', QUORRAVEL_PAGE_FOLDER: pageFolder, ...more };
}

async function quit(game: DesktopGame): Promise<void> {
  // The window may be gone before its answer has reached the test.
  await game.call('quitApp').catch(() => {});
  // The exit code is the real check. If the swallowed call had failed without ending the app, this
  // would wait until the test's own timeout.
  expect(await game.ended).toBe(0);
}

it('gives the page its bridge, and nobody else', { timeout: SLOW_TEST_MS }, async () => {
  // Sends each request's body back unchanged, so what the page gets is what the bridge put on the
  // wire.
  const api = await serve((request, response) => request.pipe(response));
  const profile = folderWith();
  const settings = plainSettings({ QUORRAVEL_API_ORIGIN: api });
  const { page, call, opened, ended } = await startDesktopGame(profile, settings);
  await page.waitForLoadState();
  expect(await page.evaluate('atStart.desktop')).toBe(true);
  expect(await call('getBuildInfo')).toEqual(await page.evaluate('QuorravelDesktop.build'));
  expect(await call('updates.start')).toMatchObject({ phase: 'development' });

  // The view covers 3 of the 5 bytes in its buffer. A bridge that sent the whole buffer would
  // bring the two 9s back, and one that went through text would spoil 200 and 255, which are no
  // valid UTF-8 here.
  const echoed = await page.evaluate(`QuorravelDesktop
    .apiFetch('${api}/', { method: 'POST', body: new Uint8Array([9, 0, 200, 255, 9]).subarray(1, 4) })
    .then(({ body }) => [...new Uint8Array(body)])`);
  expect(echoed).toEqual([0, 200, 255]);
  // Pictures and sockets go to the local service directly, and must not wait behind a prompt.
  expect(await page.evaluate(async (api) => (await fetch(api, { mode: 'no-cors' })).type, api)).toBe(
    'opaque',
  );
  await expect(call('apiFetch', 'https://example.invalid/')).rejects.toThrow('API origin not allowed');
  await expect(call('fileBrowser.read', 'a.json', 'json')).rejects.toThrow('Invalid path');
  // With the slash encoded too, the URL parser sees one odd segment and doesn't fold the dots
  // away, so the request for `../package.json` arrives as written and has to be refused there.
  expect(await page.evaluate(async () => (await fetch('/%2e%2e%2fpackage.json')).status)).toBe(403);

  // The frame loads the same page from the same origin, yet its window must carry no name of the
  // bridge: being the app's own page isn't enough, it has to be the main frame.
  const inFrame = await page.evaluate(async () => {
    const frame = Object.assign(document.createElement('iframe'), { src: '/' });
    await new Promise((loaded) => document.body.appendChild(frame).addEventListener('load', loaded));
    return Object.keys(frame.contentWindow!).filter((name) => /quorravel/i.test(name));
  });
  expect(inFrame).toEqual([]);

  // The string 'yes' counts as on, and the toggle then turns it off. Both changes are also
  // reported to the page, which is why `heard` begins with true and false further down.
  expect([await call('setNativeFullscreen', 'yes'), await call('toggleNativeFullscreen')]).toEqual([
    true,
    false,
  ]);
  await page.evaluate(`open('${api}/popup'); location.href = '${api}/away'`);
  // They come on two roads.
  await vi.waitFor(() => expect(opened.toSorted()).toEqual([`${api}/away`, `${api}/popup`]), PATIENCE);
  expect(page.url()).toBe(APP_URL);

  // A second start hands its link over and ends. The link counts only while a sign-in is open.
  const sendLink = (credential: string) =>
    spawnMainProcess(profile, settings, `quorravel://auth?credential=${credential}`).ended;
  // This link arrives before a sign-in has been started. Its process still ends with 0, but the
  // credential must not show up in `heard`.
  expect(await sendLink(`early${CREDENTIAL}`)).toBe(0);
  await call('startGoogleAuth', 'en');
  await sendLink(CREDENTIAL);
  // The exact list proves both halves: the late credential came through, and the early one was
  // dropped rather than kept for later.
  await expect.poll(() => page.evaluate('heard'), PATIENCE).toEqual([true, false, CREDENTIAL]);

  await page.close();
  expect(await ended).toBe(0);
});

it('brings over, once, what the page stored while it was loaded from its file', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const profile = folderWith();
  const settings = plainSettings();
  // Plays the earlier state: a plain Chromium writes into the very folder that the game will use
  // as its browser profile, with the page under a file address.
  const legacy = await chromium.launchPersistentContext(join(profile, 'browser'), {
    executablePath: findChromium(),
  });
  const legacyPage = await legacy.newPage();
  await legacyPage.goto(pathToFileURL(join(settings.QUORRAVEL_PAGE_FOLDER, 'index.html')).href);
  await legacyPage.evaluate(() => localStorage.setItem('qv_old', 'then'));
  // Chromium writes it down seconds later, and a busy one may end before that.
  const stores = join(profile, 'browser', 'Default', 'Local Storage');
  // The recursive listing also names folders, which can't be read as files. The key is looked for
  // in the raw bytes of the store.
  const isWritten = (name: string) =>
    statSync(join(stores, name)).isFile() && readFileSync(join(stores, name)).includes('qv_old');
  await vi.waitUntil(
    () => readdirSync(stores, { encoding: 'utf8', recursive: true }).some(isWritten),
    PATIENCE,
  );
  // Chromium locks a profile that is in use, so this one has to let go before the game starts on
  // it.
  await legacy.close();

  const { page } = await startDesktopGame(profile, settings);
  await page.waitForLoadState();
  // The page copied its storage in its first script, so the old key was in place before any code
  // of the page ran. The second key marks the migration as done.
  expect(await page.evaluate('atStart.stored')).toEqual({
    qv_old: 'then',
    qv_desktop_protocol_migration_v1: '1',
  });
  expect(JSON.parse(readFileSync(join(profile, 'storage-migration-dev-v1.json'), 'utf8')).migratedKeys).toBe(
    1,
  );
  // A migration that ran again would put 'then' back over the new value. The reload runs the
  // page's script anew and so renews `atStart`.
  await page.evaluate(() => localStorage.setItem('qv_old', 'now'));
  await page.reload();
  expect(await page.evaluate('atStart.stored.qv_old')).toBe('now');
});

/**
 * Looks by timer, every 100 ms, and so doesn't depend on frames being drawn. The optional steps
 * let it start before the game or its player exists.
 */
const untilPlayer = (page: Page, name: string) =>
  page.waitForFunction((name) => window.QuorravelTest?.game._identity.googleUser?.name === name, name, {
    ...PATIENCE,
    polling: 100,
  });

/** Starts the real game, and signs in as a new player in another browser. */
async function startAndSignIn(distribution: string, name: string) {
  const origins = { api: online().service.services.apiOrigin(), web: new URL(online().address).origin };
  const [profile, pageFolder] = [folderWith(), folderWith()];
  await copyTestPage(inject('builtPage'), pageFolder, origins);
  // Kept as a function so that a test can quit and start again with the same profile and page,
  // which is how it finds out what was remembered.
  const start = () =>
    startDesktopGame(profile, {
      QUORRAVEL_DISTRIBUTION: distribution,
      QUORRAVEL_PAGE_FOLDER: pageFolder,
      QUORRAVEL_API_ORIGIN: origins.api,
      QUORRAVEL_WEB_ORIGIN: origins.web,
    });
  const game = await start();
  // While the game still preloads, this stays false, so the sign-in isn't asked for too early.
  const isBooted = () => window.QuorravelTest && !window.QuorravelTest.game._bootPreloadIsActive();
  await game.page.waitForFunction(isBooted, null, PATIENCE);
  expect(await game.call('startGoogleAuth', 'en')).toBe(true);

  const browserPage = await online().browser.newPage();
  // The address comes as a message from the main process, some time after the bridge has answered.
  // Nothing else has been opened yet, so it is the first entry.
  await browserPage.goto(await vi.waitUntil(() => game.opened[0], PATIENCE));
  await browserPage.fill('#name', name);
  await browserPage.keyboard.press('Enter');
  await browserPage.waitForSelector('#outcome.complete', PATIENCE);
  await untilPlayer(game.page, name);
  return { game, start };
}

/** In the editor, with a block that nobody has saved. */
async function leaveWorkUnsaved(page: Page): Promise<void> {
  // The clicks and waits below name no timeout of their own, and take this one.
  page.setDefaultTimeout(PATIENCE.timeout);
  await page.evaluate(fillNothing);
  await enterMenu(page);
  // The tutorial would come over the level.
  await page.evaluate(() => window.QuorravelTest.game.setTipsEnabled(false));
  await page.click('#btn-level-editor');
  await page.click('.world-card[data-world-id]');
  await page.waitForSelector('#start-screen.level-open:not(.editor-loading)');
  await page.click('.palette-tile[data-type="0"]');
  await page.locator('#editor-grid .editor-cell').last().click();
  // The save button is enabled only once there is something to save, so this confirms that the
  // block has landed.
  await page.waitForSelector('#btn-editor-save:enabled');
}

/** Closes the window as its player does, and answers what he is asked. */
async function closeWindow(page: Page, answer: 'accept' | 'dismiss'): Promise<void> {
  // Listening has to begin before the close, or the question could come and go unseen. With
  // `runBeforeUnload` the close doesn't wait for the page to be gone.
  const question = page.waitForEvent('dialog', PATIENCE);
  await page.close({ runBeforeUnload: true });
  // The window may be gone before the answer has reached the test.
  await (await question)[answer]().catch(() => {});
}

it('remembers player and display mode, and asks before it closes over unsaved work', {
  timeout: SLOW_TEST_MS,
}, async () => {
  const ana = online().as('Ana');
  const { game, start } = await startAndSignIn('steam', 'Ana');
  // The profile's own choice comes back at each start, so the test waits until it holds the player's.
  const inProfile = async () => (await ana.get('/user/profile')).body.state.settings.displayMode;
  await expect.poll(inProfile, PATIENCE).toBe('fullscreen');
  await game.page.evaluate(() => window.QuorravelTest.game.setDisplayMode('window'));
  // The app is ended only after the backend holds the new mode, so the second start can't pass or
  // fail by how fast the save was.
  await expect.poll(inProfile, PATIENCE).toBe('window');
  await quit(game);
  // The editor needs accepted terms and a world to open. Both are made over the API while the game
  // is closed.
  await ana.post('/user/editor-terms/accept', { version: EDITOR_TERMS_EDITION.version });
  await ana.post('/editor/worlds', { name: 'Garden', levels: createDefaultEditorWorldLevels() });

  const again = await start();
  // Nobody signs in this time: the player has to come back from the profile folder alone.
  await untilPlayer(again.page, 'Ana');
  await expect.poll(() => again.call('getDisplayModePreference'), PATIENCE).toBe('window');

  await leaveWorkUnsaved(again.page);
  // A refusal must leave the window open with the block still unsaved. The second attempt is
  // accepted and ends the process.
  await closeWindow(again.page, 'dismiss');
  expect(await again.page.isEnabled('#btn-editor-save')).toBe(true);
  await closeWindow(again.page, 'accept');
  expect(await again.ended).toBe(0);
});

it("has the backend's own account in the direct distribution", { timeout: SLOW_TEST_MS }, async () => {
  const { game } = await startAndSignIn('direct', 'Ben');
  await expect.poll(() => game.call('directAuth.restore'), PATIENCE).toMatchObject({ user: { name: 'Ben' } });
  expect(await game.call('directAuth.refreshAccessToken')).not.toBe('');
  await game.call('directAuth.signOut');
  expect(await game.call('directAuth.getAccessToken')).toBe('');
});
