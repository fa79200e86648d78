/*
 * Runs the identity assembly on a bench with a seeded store, scripted backend answers and a shared
 * log. A test usually restores the remembered session, acts as the player or the network would,
 * and then compares the identity, the profile state, the stored entries and the log. The log keeps
 * the order of events, so several checks depend on which line comes last or on the exact sequence.
 * Work that is started without being awaited needs `settled` before its effects can be checked.
 */
import { expect, test, vi } from 'vitest';
import { createAuthBench } from '../../../auth/auth.fixture';
import type { DesktopIdentityBridge } from '../../../auth/desktop-bridge';
import { googleToken } from '../../../auth/google-token.fixture';
import { AUTH_WRITE_QUEUE_KEY } from '../../../auth/queued-writes';
import { createSignOutFlow } from '../../../auth/sign-out-flow';

const ada = { sub: 'g1', name: 'Ada', email: 'ada@example.com', picture: 'ada.png', countryCode: 'ES' };
/**
 * Carries the same `sub` and email as `ada`. The desktop tests rely on that match, since a token
 * with another email makes the app drop the player.
 */
const token = googleToken({ sub: 'g1', name: 'Ada', email: 'ada@example.com' });
/**
 * What the store holds for a returning player: the account and its credential under separate keys,
 * so a test can leave out or replace either one.
 */
const remembered = { qv_user: ada, qv_token: token };

/**
 * One waiting write as it lies in the stored queue. The id joins the path and the player, so
 * `/user/settings` for `g1` becomes `/user/settingsg1` and doesn't clash with the same write by
 * `g2`.
 */
const queued = (queueType: string, url: string, body: object, userSub = 'g1') => ({
  id: url + userSub,
  userSub,
  createdAt: 1,
  tries: 0,
  queueType,
  url: `https://api${url}`,
  method: 'POST',
  body,
});

/**
 * The log line for the request that checks the account. It is compared as a whole, so it has to
 * match the request's method, path and query exactly.
 */
const ACCOUNT_CHECK = 'GET /social/users?limit=1';
/**
 * Waits for a zero-delay timer, which fires after the promise callbacks that are already lined up.
 * That is enough for the bench's immediate answers, not for work that sets longer timers of its
 * own.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('what was played offline survives the next start with a network', async () => {
  const { auth, log, entries } = createAuthBench({
    stored: {
      ...remembered,
      qv_user_state_g1: { settings: { musicVol: 5 }, ownedCards: ['ent', 'golem'] },
      [AUTH_WRITE_QUEUE_KEY]: [
        queued('userSettings', '/user/settings', { settings: { musicVol: 5 } }),
        queued('userCollectible', '/user/collectibles', { cardId: 'golem' }),
        queued('userProgress', '/user/progress', { levelKey: 'l', worldKey: 'w', event: 'started' }),
      ],
    },
    // The backend's profile is behind on purpose: volume 90 against the local 5, and no `golem`.
    // Confirmed progress comes back without levels, and the other writes answer with both cards.
    answer(request) {
      if (request === 'GET /user/profile')
        return { state: { settings: { musicVol: 90 }, ownedCards: ['ent'] } };
      return request === 'POST /user/progress'
        ? { progress: { levels: {} } }
        : { ownedCards: ['ent', 'golem'] };
    },
  });
  await auth._rememberedSessionLoader.restore();
  // Each queued write has to show in the result. Volume 5 beats 90, `golem` stays beside `ent`,
  // and the waiting `started` event counts as one play of level `l`, although neither the stored
  // state nor the backend lists that level.
  expect(auth._profileStateSession.state).toMatchObject({
    settings: { musicVol: 5 },
    ownedCards: ['ent', 'golem'],
    progress: { levels: { l: { timesPlayed: 1 } } },
  });
  // The set folds repeated lines into one. Settings may be applied more than once, but the
  // backend's 90 must not be applied even for a moment.
  expect(new Set(log.filter((line) => line.startsWith('settings')))).toEqual(
    new Set(['settings {"musicVol":5}']),
  );
  // The answer to the progress write is merged last, under the player it belongs to.
  expect(log.at(-1)).toBe('progress {"levels":{}} "g1"');
  // All three writes have gone out. The key itself stays and holds an empty list.
  expect(entries.get(AUTH_WRITE_QUEUE_KEY)).toBe('[]');
});

test('what the backend hasn’t heard of stays when another answer brings the profile', async () => {
  const { auth, entries } = createAuthBench({
    stored: remembered,
    // The card write fails with 503 and therefore still waits, while other requests bring a
    // profile that knows only `ent`.
    answer: (request) => (request === 'POST /user/collectibles' ? 503 : { state: { ownedCards: ['ent'] } }),
  });
  await auth._rememberedSessionLoader.restore();
  const card = { body: { cardId: 'golem' }, queueType: 'userCollectible' };
  await auth._authenticatedJsonWrite('https://api/user/collectibles', card);
  // This profile lacks `golem`, whose write is still waiting. Adopting it must add the public name
  // and keep both cards.
  auth._profileStateSession.adopt({ ownedCards: ['ent'], profile: { publicName: 'Ada L' } });
  const whole = { ownedCards: ['ent', 'golem'], profile: { publicName: 'Ada L' } };
  expect(auth._profileStateSession).toMatchObject({ state: whole, loadedSub: 'g1' });
  // The stored copy must hold the merged state as well, not the bare answer.
  expect(JSON.parse(entries.get('qv_user_state_g1') ?? '')).toEqual(whole);
});

test('the web keeps a player whose token has grown old, and asks for a new one when the player wants something', async () => {
  const waiting = [queued('userProgress', '/user/progress', {})];
  const { auth, domain, log, dialog } = createAuthBench({
    stored: { ...remembered, [AUTH_WRITE_QUEUE_KEY]: waiting },
    // The backend refuses everything, including the new credential later in this test.
    answer: () => 401,
  });
  await auth._rememberedSessionLoader.restore();
  // A refusal during the restore neither signs the player out nor opens a dialog, and the waiting
  // write isn't lost.
  expect(auth._identity.googleUser).toEqual(ada);
  expect(auth._readAuthWriteQueue()).toEqual(waiting);
  expect(log).not.toContain('dialog');

  // Given only after the restore. The extra `2` makes the new token differ from the old one, so
  // the last check can tell that it was replaced.
  dialog.signIn = async () => auth._completeGoogleSignIn(`${token}2`);
  await domain.backend.request('https://api/editor/worlds');
  // The new credential is refused too, so exactly one dialog also shows that a second refusal
  // doesn't ask again.
  expect(log.filter((line) => line === 'dialog')).toHaveLength(1);
  expect([auth._identity.googleToken, auth._isGoogleSessionValid()]).toEqual([`${token}2`, true]);
});

test('Versus asks for a new credential when the old one was refused, and ends with a sign-in that is given up', async () => {
  const { auth, log, dialog } = createAuthBench({ stored: remembered, answer: () => 401 });
  await auth._rememberedSessionLoader.restore();
  // Stands for a player who closes the dialog without signing in.
  dialog.signIn = async () => false;
  // Empties what the restore has logged, because its own account check would spoil the last
  // expectation.
  log.length = 0;
  expect(await auth._authenticateVersusSession()).toBe(false);
  expect(log).toContain('dialog');
  // Without a new credential the attempt ends before the backend is asked about the account.
  expect(log).not.toContain(ACCOUNT_CHECK);
});

test('a remembered player without a token is signed in, and only the account is checked', async () => {
  const { auth, log } = createAuthBench({ stored: { qv_user: ada } });
  await auth._rememberedSessionLoader.restore();
  // The full log is compared: the chip is drawn, one check follows, and no profile or queue
  // request is made.
  expect([auth._isGoogleSessionValid(), log]).toEqual([true, ['chip', ACCOUNT_CHECK]]);
});

test('a sign-in makes the player, and keeps nothing of whoever played before', async () => {
  const { auth, log, entries } = createAuthBench({
    stored: { ...remembered, qv_user_state_g1: { ownedCards: ['ent'] } },
  });
  await auth._rememberedSessionLoader.restore();
  // An empty credential is turned down with false and an unreadable one throws. Neither may
  // disturb the player who is already there.
  expect(auth._completeGoogleSignIn('')).toBe(false);
  expect(() => auth._completeGoogleSignIn('no token')).toThrow();
  expect(auth._identity.googleUser).toEqual(ada);

  auth._completeGoogleSignIn(token);
  // The token brings no picture. Since `sub` is the same, the remembered picture is kept.
  expect(auth._identity.googleUser?.picture).toBe('ada.png');
  log.length = 0;
  expect(auth._completeGoogleSignIn(googleToken({ sub: 'g2', name: 'Bob', email: 'b@example.com' }))).toBe(
    true,
  );
  // For another `sub` nothing is carried over: the picture is empty, and the profile state below
  // is null until Bob's own is loaded.
  expect(auth._identity.googleUser).toEqual({ sub: 'g2', name: 'Bob', email: 'b@example.com', picture: '' });
  expect(auth._profileStateSession.state).toBeNull();
  expect(JSON.parse(entries.get('qv_user') ?? '')).toMatchObject({ sub: 'g2' });
  // The account checks and the profile request run on after the sign-in has returned. Ada's check
  // shows up here as well, because it hadn't reached the log when that was emptied.
  await settled();
  // One check for each of the two credentials.
  expect(log).toEqual(['chip', 'close', 'settle true', ACCOUNT_CHECK, ACCOUNT_CHECK, 'PUT /user/profile']);
});

test('a sign-out takes all its steps without a network and without Google’s client', async () => {
  // Belongs to another player of the same device and must outlast Ada's sign-out.
  const bobs = queued('userProfile', '/user/profile', {}, 'g2');
  const played = queued('userProgress', '/user/progress', {});
  const { auth, entries, log, domain } = createAuthBench({
    stored: {
      ...remembered,
      qv_user_state_g1: {},
      qv_user_state_g2: {},
      [AUTH_WRITE_QUEUE_KEY]: [played, queued('userSettings', '/user/settings', {}), bobs],
    },
    // Nothing can be delivered, so whatever leaves the queue was removed by the sign-out and not
    // by a successful send.
    answer: () => 503,
  });
  await auth._rememberedSessionLoader.restore();
  // Still under way when the sign-out begins and awaited only afterwards. Its late failure must
  // not bring anything of Ada's back into the store.
  const unfinished = auth._authenticatedJsonWrite('https://api/user/progress');
  createSignOutFlow({
    persistentStore: {
      removeItem: (key: string) => void entries.delete(key),
    } as Storage,
    withdrawPresence() {},
    commitStats: auth._commitGameplayStatsFractions,
    persistStats: auth._persistGameplayStatsPendingState,
    cancelPendingHelperSave: auth._helperProgress.cancelPendingSave,
    userStateCacheKey: auth._userStateCacheKey,
    currentSub: () => auth._identity.googleUser?.sub ?? '',
    clearMemory() {
      Object.assign(auth._identity, { googleUser: null, googleToken: null });
      auth._profileStateSession.clear();
    },
    readQueue: auth._readAuthWriteQueue,
    writeQueue: auth._writeAuthWriteQueue,
    removeStoredGoogleToken: auth._removeStoredGoogleToken,
    // This rejects and the next step throws. The flow has to survive both kinds of failure and
    // still reach its last step.
    signOutDirect: () => Promise.reject(new Error('offline')),
    disableAutoSelect() {
      throw new Error('no client');
    },
    setOnlineState: domain.online.setState,
    updateUserChip: () => log.push('chip at last'),
  })();
  await unfinished;
  // Ada's account, token and cached state are gone. Bob's state and the shared queue remain.
  expect([...entries.keys()].sort()).toEqual([AUTH_WRITE_QUEUE_KEY, 'qv_user_state_g2']);
  // Of Ada's two writes the played progress stays and the settings go. Bob's profile write isn't
  // touched, although it is a kind that could be Ada's too.
  expect(auth._readAuthWriteQueue()).toEqual([played, bobs]);
  // The chip is redrawn at the very end, so it shows the signed-out state.
  expect(log.at(-1)).toBe('chip at last');
});

/**
 * Builds a desktop bridge around one Steam player; null means that Steam isn't available. The `as
 * never` cast lets a plain object stand where the bridge's player type is expected.
 */
const steam = (player: object | null): DesktopIdentityBridge => ({
  steam: {
    isAvailable: async () => player !== null,
    getPlayer: async () => player as never,
    getSteamAuthTicket: async () => 'ff',
  },
});

// Each row gives a title, the Steam player, the stored entries and the expected `sub`. Steam wins
// over a stored account, and the stored account needs a token with its own email: `b@x` doesn't
// match Ada, so nobody is signed in.
test.each([
  ['Steam comes first', { name: 'Ada', steamId: '77', country: 'ES' }, remembered, 'steam:77'],
  ['without Steam the saved player returns', null, remembered, 'g1'],
  ['but not without a token', null, { qv_user: ada }, undefined],
  ['nor with somebody else’s', null, { ...remembered, qv_token: googleToken({ email: 'b@x' }) }, undefined],
])('on the Steam build: %s', async (_, player, stored, expected) => {
  const { auth, entries, rootClasses } = createAuthBench({ desktop: steam(player), stored });
  await auth._rememberedSessionLoader.restore();
  expect(auth._identity.googleUser?.sub).toBe(expected);
  // Whoever isn't restored stays stored.
  expect(JSON.parse(entries.get('qv_user') ?? '')).toEqual(ada);
  // The class on the root element comes from building the composition, not from the restore.
  expect(rootClasses.get('desktop-app')).toBe(true);
});

test('the desktop forgets a player whose credential no longer fits', async () => {
  const { auth, entries } = createAuthBench({ desktop: steam(null), stored: remembered });
  await auth._rememberedSessionLoader.restore();
  // The token still matches Ada, so this first call must leave her alone; it shows that the second
  // one reacts to the token and not to the call itself.
  auth._authIdentitySession.checkAndRefreshToken();
  expect(auth._identity.googleUser).toEqual(ada);
  // Changes only the credential in memory. The stored account and token must disappear along with
  // the player.
  auth._identity.googleToken = googleToken({ email: 'bob@example.com' });
  auth._authIdentitySession.checkAndRefreshToken();
  expect([auth._identity.googleUser, entries.has('qv_user'), entries.has('qv_token')]).toEqual([
    null,
    false,
    false,
  ]);
});

test('the direct distribution has accounts of its own', async () => {
  const account = { authenticated: true, user: ada };
  // Each exchange takes the next answer. The first brings a user; the second claims to be
  // authenticated but has no user, which must count as a failed sign-in.
  const answers = [account, { authenticated: true, user: null }, account];
  const directAuth = {
    restore: async () => ({ authenticated: false, user: null }),
    exchangeGoogleCredential: async () => answers.shift() as typeof account,
    getAccessToken: async () => 'access',
  };
  const { auth, entries, directAccess, log } = createAuthBench({
    desktop: { directAuth },
    isDirect: true,
    stored: remembered,
  });
  await auth._rememberedSessionLoader.restore();
  // The remembered Google player isn't taken over by this distribution, and the stored entries are
  // removed as well.
  expect([auth._identity.googleUser, [...entries.keys()]]).toEqual([null, []]);

  auth._completeGoogleSignIn('credential');
  await settled();
  expect([auth._identity.googleUser, auth._isGoogleSessionValid()]).toEqual([ada, true]);
  expect(log).toContain('settle true');

  // Keeps the expected warning out of the test output and lets it be counted. It is restored below
  // so that other tests see the real console.
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  auth._completeGoogleSignIn('credential');
  await settled();
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
  // The failed exchange ends the access that the first one opened and settles the dialog with
  // false.
  expect([directAccess.authenticated, log.includes('settle false')]).toEqual([false, true]);
});

test('the desktop app’s credentials arrive until the game is over', async () => {
  // Collects the listener so that the test can deliver credentials at chosen moments, even after
  // the unsubscribe.
  const listeners: ((credential: string) => void)[] = [];
  const { auth, log } = createAuthBench({
    desktop: {
      // A credential that was waiting before anyone listened. Ada is signed in from it without a
      // call to `restore`.
      consumePendingGoogleAuthCredential: async () => token,
      onGoogleAuthCredential(listener) {
        listeners.push(listener);
        return () => log.push('unsubscribed');
      },
    },
  });
  await settled();
  expect(auth._identity.googleUser?.sub).toBe('g1');
  // An unreadable credential must be absorbed by the bridge; an exception here would fail the
  // test.
  listeners[0]!('no token');
  auth._desktopGoogleCredentialBridge.release();
  // The listener is called although it was released. The player stays `g1`, so the bridge ignores
  // late calls and doesn't rely on the unsubscribe alone.
  listeners[0]!(googleToken({ sub: 'g2' }));
  expect([auth._identity.googleUser?.sub, log.at(-1)]).toEqual(['g1', 'unsubscribed']);
});

test('on the desktop app’s sign-in page the credential leaves for the app', () => {
  const { auth, window } = createAuthBench({ search: '?desktopSignIn=1' });
  expect(auth._completeGoogleSignIn('a/b')).toBe(true);
  // The slash in `a/b` arrives as `%2F`, so the credential is encoded before it goes into the
  // address. The page passes it on and signs nobody in itself.
  expect(window.location.href).toBe('quorravel://auth?credential=a%2Fb');
  expect(auth._identity.googleUser).toBeNull();
});

test('a bot remembers nobody', async () => {
  const { auth, log } = createAuthBench({ stored: remembered, botRunner: true });
  await auth._rememberedSessionLoader.restore();
  // The stored player is ignored and the log stays empty, so not even the chip is redrawn.
  expect([auth._identity.googleUser, log]).toEqual([null, []]);
});

test('administrators are one account, and have to switch their tools on', async () => {
  const { auth } = createAuthBench({ desktop: steam({ name: 'Ada', steamId: '77', country: 'ES' }) });
  expect(auth._isRealAdminUser()).toBe(false);
  await auth._rememberedSessionLoader.restore();
  // Being the administrator's account isn't enough. The editor rights stay off until `toggle`
  // switches the tools on.
  expect([auth._isRealAdminUser(), auth._isCampaignEditor()]).toEqual([true, false]);
  auth._adminPermissions.toggle();
  expect([auth._isAdminModeActive(), auth._isCampaignEditor()]).toEqual([true, true]);

  const web = createAuthBench({ stored: { qv_user: { ...ada, email: 'Admin@example.com' } } }).auth;
  await web._rememberedSessionLoader.restore();
  // A web player with this email is a local moderator, but not the real administrator that the
  // Steam account above is.
  expect([web._isRealAdminUser(), web._adminPermissions.isLocalModerator()]).toEqual([false, true]);
});

test('the player’s portrait comes from the profile, if it is one', async () => {
  const { auth } = createAuthBench({ stored: { qv_user: ada } });
  await auth._rememberedSessionLoader.restore();
  const shown = (avatarJpeg: string) => {
    auth._profileStateSession.setState({ profile: { avatarJpeg } }, 'g1');
    return auth._currentUserAvatarDisplayUrl();
  };
  // Only the first value consists of base64 characters and becomes a data URL. The second has
  // characters outside that set and the third is empty, so both fall back to the account's
  // picture.
  expect([shown('ab+/='), shown('ab"><'), shown('')]).toEqual([
    'data:image/jpeg;base64,ab+/=',
    'ada.png',
    'ada.png',
  ]);
});
