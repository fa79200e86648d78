/*
 * Runs the browser sign-in against its real loopback server, with the game window and the opening
 * of the browser faked. `start` begins a sign-in, reads the return address and the state out of
 * the address meant for the browser, and returns a function that posts as the sign-in page would.
 * What reaches the game's page shows in the calls of `push`.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { CREDENTIAL } from '../desktop.fixture';
import { MAX_BODY_BYTES, startAuthLoopback } from './auth-loopback';
import { createBrowserSignIn, normalizeAuthLang } from './browser-sign-in';

const webOrigin = 'https://web.example';

function setUp({ steam = false, whenLoaded = (step: () => void) => step() } = {}) {
  const push = vi.fn();
  const openExternal = vi.fn(async (_address: string) => {});
  const gameWindow = { push, whenLoaded, exists: () => true, refocusGameWindow() {} };
  const signIn = createBrowserSignIn({ webOrigin, gameWindow, openExternal, isSteamActive: () => steam });
  onTestFinished(signIn.close);

  /** Answers how the page in the browser posts. */
  async function start() {
    await signIn.openAuthWindow('es-MX');
    const query = new URL(openExternal.mock.lastCall![0]).searchParams;
    // An object replaces single fields of a valid post, and a string is sent as the raw body. So
    // `post()` delivers a good credential, and `post({ type: 'cancel' })` keeps the right state.
    return (fields: object | string = {}, origin = webOrigin) => {
      const usual = { state: query.get('state'), type: 'credential', credential: CREDENTIAL };
      const body = typeof fields === 'string' ? fields : JSON.stringify({ ...usual, ...fields });
      return fetch(query.get('desktopReturn')!, { method: 'POST', headers: { origin }, body });
    };
  }
  return { signIn, push, openExternal, start };
}

it('stays open through bad posts and takes one good one', async () => {
  const { push, start } = setUp();
  const post = await start();
  const foreign = await post({}, 'https://other.example');
  expect([foreign.status, foreign.headers.get('access-control-allow-origin')]).toEqual([403, null]);
  // 48 zeros have the length of the real state, while 48 times `é` makes 96 bytes, which must be
  // refused and not throw. `null` parses but carries no state, hence 403 and not 400. The last
  // three rows spoil the credential alone.
  for (const [fields, status] of [
    [{ state: '0'.repeat(48) }, 403],
    [{ state: 'é'.repeat(48) }, 403],
    ['null', 403],
    ['{', 400],
    [{ type: 'other' }, 400],
    [{ credential: CREDENTIAL.slice(1) }, 400],
    [{ credential: `${CREDENTIAL}.a` }, 400],
    [{ credential: `${CREDENTIAL}+` }, 400],
  ] as const) {
    expect((await post(fields)).status, JSON.stringify(fields)).toBe(status);
  }
  // The filler takes up the whole limit, so the other fields push the body over it. The connection
  // is dropped, and `fetch` rejects without a status.
  await expect(post({ filler: 'x'.repeat(MAX_BODY_BYTES) })).rejects.toThrow();
  expect(push).not.toHaveBeenCalled();

  // The loser may get a 403 or find the server gone, so its outcome is left open. What counts is
  // the single push.
  await Promise.allSettled([post(), post()]);
  expect(push.mock.calls).toEqual([['authCredential', CREDENTIAL]]);
});

it('closes the first server silently at a second start', async () => {
  const { push, start } = setUp();
  const [first, second] = [await start(), await start()];
  // The second start has closed the first server, so the connection fails. The one `authCancelled`
  // below belongs to the second flow.
  await expect(first()).rejects.toThrow();
  expect(await (await second({ type: 'cancel' })).json()).toEqual({ ok: true });
  expect(push.mock.calls).toEqual([['authCancelled']]);
});

it('gives up', async () => {
  // `onCancel` is the promise's own resolve, so the reason becomes its value. The timeout of 0 is
  // raised to 1000 ms, which this test waits out.
  const reason = new Promise((onCancel) =>
    startAuthLoopback({ webOrigin, onCancel, onCredential() {}, timeoutMs: 0 }),
  );
  expect(await reason).toBe('timeout');
});

it('answers false when no browser opens', async () => {
  const { signIn, openExternal } = setUp();
  openExternal.mockRejectedValue(new Error('no browser'));
  expect(await signIn.openAuthWindow()).toBe(false);
  // The failed start has cleared the flow, so a link has no sign-in to answer.
  expect(signIn.sendAuthCredential(`quorravel://auth?credential=${CREDENTIAL}`)).toBe(false);
});

// Each row after the first breaks one condition: no sign-in begun, Steam active, or a credential
// of three parts that is too short.
it.each([
  [true, { started: true, steam: false, credential: CREDENTIAL }],
  [false, { started: false, steam: false, credential: CREDENTIAL }],
  [false, { started: true, steam: true, credential: CREDENTIAL }],
  [false, { started: true, steam: false, credential: 'a.b.c' }],
])('a deep link counts (%s) with %o', async (counts, { started, steam, credential }) => {
  const { signIn, push, start } = setUp({ steam });
  if (started) await start();
  signIn.sendAuthCredential(`quorravel://auth?credential=${credential}`);
  expect(push).toHaveBeenCalledTimes(Number(counts));
});

it('takes one link for each sign-in that the player begins', async () => {
  const { signIn, push, start } = setUp();
  const follow = () => signIn.sendAuthCredential(`quorravel://auth?credential=${CREDENTIAL}`);
  await start();
  expect([follow(), follow()]).toEqual([true, false]);
  // The browser's own answer still counts, and so does a link for the next sign-in.
  await (await start())();
  // The post ended its sign-in, so nothing awaits a link until the next start.
  expect(follow()).toBe(false);
  await start();
  expect(follow()).toBe(true);
  expect(push).toHaveBeenCalledTimes(3);
});

it('hands a credential to a loading page once', async () => {
  const steps: (() => void)[] = [];
  // Collects the steps without running them, as for a page that is still loading. The page fetches
  // the credential itself first, so the late step finds nothing left to push.
  const { signIn, push, start } = setUp({ whenLoaded: (step) => void steps.push(step) });
  await (await start())();
  expect(signIn.consumePendingCredential()).toBe(CREDENTIAL);
  steps[0]();
  expect(push).not.toHaveBeenCalled();
});

it('knows three languages', () => {
  // Tags are trimmed and lower-cased first. `zh-TW` isn't among the tags for `zh-CN` and falls
  // back to English, as `de` does, while `es-419` matches by its prefix.
  expect([' ZH ', 'zh-Hans-SG', 'zh-TW', 'es-419', 'de'].map(normalizeAuthLang)).toEqual([
    'zh-CN',
    'zh-CN',
    'en',
    'es',
    'en',
  ]);
});
