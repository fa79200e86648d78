/*
 * Checks how a player's choices move between the machine's store, the held profile and the
 * backend, and which side wins when they disagree. `createBench` drives the settings runtime
 * alone, against a backend whose answers the test resolves by hand. `openPage` joins it to the
 * auth bench, so that queued writes, session restore and late profile answers play together, and
 * its entries can be handed on to a second page. Time is faked: a delayed save leaves when the
 * test advances the clock. The session objects are shared with the runtime, and both sides change
 * them in place.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createAuthBench } from '../auth/auth.fixture';
import { googleToken } from '../auth/google-token.fixture';
import type { ProfileState } from '../auth/profile-state';
import { createStoreDouble } from '../campaign/store.fixture';
import { type LanguageCode, normalizeSupportedLang } from '../i18n/languages';
import { normalizeVersusQuickMessageValues } from '../rules/versus/quick-messages';
import { DEFAULT_VERSUS_RULES, normalizeVersusRules } from '../rules/versus/versus-rules';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { createSettingsPersistenceRuntime } from './settings-persistence';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A player "ann" with an empty profile, unless `sub` says otherwise. The backend answers when the test lets it. */
function createBench({ sub = 'ann', stored = {} }: { sub?: string; stored?: Record<string, string> } = {}) {
  const { store, entries } = createStoreDouble();
  for (const [key, value] of Object.entries(stored)) entries.set(key, value);
  const language = { language: 'en' as LanguageCode, tipsEnabled: true };
  const campaignEditorLanguage = { setting: null as LanguageCode | null };
  // The runtime asks for this at every check, so changing the object amounts to a sign-in or
  // sign-out. Changes are tied to both fields together: here the key is "0 ann".
  const identity = { googleUser: sub ? { sub } : null, revision: 0 };
  // The runtime assigns `state` and `loadedSub` to whatever `profile()` returns, so the same
  // object has to come back each time; a copy would lose them.
  const profile = { state: sub ? ({} as ProfileState) : null, loadedSub: sub };
  const sent: { body: { settings: Record<string, unknown> }; answer(response: Response): void }[] = [];
  const refreshed = vi.fn();
  const reworded = vi.fn();
  /** In which language an open level was read. */
  const panelReads: string[] = [];
  const settings = createSettingsPersistenceRuntime({
    browser: {
      window: {} as RuntimeWindow,
      persistentStore: store,
      startTimeout: (act, delay) => Number(setTimeout(act, delay)),
      // The handle is still null when the first save cancels its predecessor; `undefined` makes
      // that a no-op.
      cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    },
    normalize: { normalizeSupportedLang, normalizeVersusRules, normalizeVersusQuickMessageValues },
    session: { language, campaignEditorLanguage, identity: () => identity, profile: () => profile },
    actions: {
      cacheUserState() {},
      // Until the test calls `answer`, the runtime stays inside `send` with `isSending` set, and a
      // flush that falls due meanwhile returns at once.
      authenticatedJsonWrite: (_, options) =>
        new Promise((answer) => void sent.push({ body: options?.body as never, answer })),
      // With nothing put in the queue, the entries hold settings alone.
      enqueueAuthWrite() {},
      applyI18n: refreshed,
      // Notes the language in force at the moment of the call, which shows whether the panel was
      // read before or after the switch.
      readConfigPanel: () => void panelReads.push(language.language),
      refreshLanguage: reworded,
      updateUserChip() {},
      applySettings() {},
    },
    editorApi: 'https://api',
  });
  return {
    settings,
    entries,
    language,
    campaignEditorLanguage,
    identity,
    profile,
    sent,
    refreshed,
    reworded,
    panelReads,
  };
}

test("a running game's own texts are worded anew when a profile brings another language, and only then", () => {
  const { settings, reworded, panelReads } = createBench();
  // 'en' is on the screen already, so this ends in `applyI18n` instead; the new volume makes no
  // difference to that.
  settings._applyRemoteSettings({ language: 'en', musicVol: 30 });
  expect(reworded).not.toHaveBeenCalled();
  settings._applyRemoteSettings({ language: 'es' });
  expect(reworded).toHaveBeenCalledOnce();
  expect(panelReads).toEqual(['en']);
});

// Stored text becomes a whole number from 0 to 100: '150' stops at 100, '-3' at 0, and '42.9'
// loses its fraction. Missing or unreadable text gives the default of 25.
test.each([
  [undefined, 25],
  ['150', 100],
  ['-3', 0],
  ['42.9', 42],
  ['loud', 25],
])('a stored music volume of %s is %i', (text, volume) => {
  const { settings } = createBench({ stored: text === undefined ? {} : { qv_music_vol: text } });
  expect(settings.loadSettings()).toMatchObject({ musicVol: volume, fxVol: 50, displayMode: 'fullscreen' });
});

// Null is not the same as absent: a volume is skipped for `undefined` alone, so null is stored as
// the default '25'. `tipsEnabled: 0` turns into false and is stored as '0'. In the last row 'fr'
// and 'tiny' are refused and leave no entry, while the valid 'idle' beside them is still taken.
test.each([
  [
    { musicVol: null, fxVol: '70.5' },
    { qv_music_vol: '25', qv_fx_vol: '70' },
  ],
  [
    { language: 'ZH-HANS', tipsEnabled: 0 },
    { qv_lang: 'zh-CN', qv_tips_enabled: '0' },
  ],
  [{ language: 'fr', displayMode: 'tiny', invitationPolicy: 'idle' }, { qv_invitation_policy: 'idle' }],
])('a profile changes what it holds in valid form: %j', (remote, expected) => {
  const { settings, entries, sent } = createBench();
  settings._applyRemoteSettings(remote);
  // Gives a scheduled save the chance to leave. Taking over a profile stores without `save`;
  // otherwise each profile received would be sent straight back.
  vi.runAllTimers();
  expect(Object.fromEntries(entries)).toEqual(expected);
  expect(sent).toEqual([]);
});

test.each([null, 7, 'settings', ['x']])('%j is no profile settings', (remote) => {
  const { settings, refreshed } = createBench();
  settings._applyRemoteSettings(remote);
  // Any record that leaves the language as it was reaches `applyI18n`, even an empty one, so no
  // call means that the value was refused as a whole.
  expect(refreshed).not.toHaveBeenCalled();
});

test("a language that arrives while a campaign's texts are edited leaves the screen alone", () => {
  const { settings, language, campaignEditorLanguage } = createBench();
  // While this is set, an incoming language goes to this field and to the store, and the language
  // on the screen isn't touched.
  campaignEditorLanguage.setting = 'en';
  settings._applyRemoteSettings({ language: 'es' });
  expect([language.language, campaignEditorLanguage.setting, settings._persistedSettingsLanguage()]).toEqual([
    'en',
    'es',
    'es',
  ]);
});

test('changes that follow each other are sent once, with the last state', async () => {
  const { settings, sent, profile } = createBench();
  settings.saveSettings(30, 40);
  vi.advanceTimersByTime(100);
  settings.saveSettings(31, 40);
  // The second save restarted the delay at 100 ms, so it ends at 550; this stops at 549.
  vi.advanceTimersByTime(449);
  expect(sent).toHaveLength(0);
  // The held profile changes with the save itself, before anything is sent.
  expect(profile.state?.settings).toMatchObject({ musicVol: 31 });
  vi.advanceTimersByTime(1);
  // The body is built when the write leaves, hence 31. No await is needed, because `flush` reaches
  // the write before it first pauses.
  expect(sent.map(({ body }) => body.settings.musicVol)).toEqual([31]);
});

const answered = (status = 200) =>
  Response.json({ settings: { versusQuickMessages: ['From afar'] } }, { status });

// A 202 returns before the write counts as confirmed. The other two refusals come from
// `isCurrent`: a change makes the revision 2 while the answer belongs to 1, and a sign-out leaves
// no `sub` to match 'ann'.
test.each([
  ['taken', 200, undefined, 'From afar'],
  ['of a write that only waits', 202, undefined, 'Good luck!'],
  ['out of date', 200, 'change', 'Good luck!'],
  ['for somebody else', 200, 'sign-out', 'Good luck!'],
])('an answer %s', async (_, status, meanwhile, message) => {
  const { settings, sent, identity } = createBench();
  settings.saveSettings(1, 2);
  vi.advanceTimersByTime(450);
  if (meanwhile === 'change') settings.saveSettings(3, 4);
  if (meanwhile === 'sign-out') identity.googleUser = null;
  sent[0]!.answer(answered(status));
  // The async form lets promise steps run, too: the answer is read, and the follow-up, started
  // with a delay of 0, replaces the timer that had most of its 450 ms left.
  await vi.advanceTimersByTimeAsync(0);
  expect(settings._readVersusQuickMessages()[0]).toBe(message);
  // What has changed meanwhile follows at once.
  expect(sent).toHaveLength(meanwhile === 'change' ? 2 : 1);
});

test('only messages that the player has written outlast a change of language', () => {
  const { settings, language } = createBench();
  const versusQuickMessages = ['Good luck!', 'Nice move!', 'Oops!', 'Well played!'];
  settings._applyRemoteSettings({
    versusQuickMessages,
    coopQuickMessages: ['Hi', ...versusQuickMessages.slice(1)],
  });
  // Set directly, without a profile: the messages are worded when they are read, so the untouched
  // English defaults turn Spanish at once.
  language.language = 'es';
  expect([settings._readVersusQuickMessages()[0], settings._readCoopQuickMessages()[0]]).toEqual([
    '¡Buena suerte!',
    'Hi',
  ]);
});

test('what one player has changed is never sent as the next one', () => {
  const { settings, identity, sent } = createBench();
  settings.saveSettings(1, 2);
  identity.googleUser = { sub: 'ben' };
  // The timer still fires, but the key has gone from "0 ann" to "0 ben", so `flush` returns before
  // it sends.
  vi.runAllTimers();
  expect(sent).toHaveLength(0);
});

test('what one player has changed is no newer choice of the next one', () => {
  const { settings, identity } = createBench();
  settings.saveSettings(1, 2);
  Object.assign(identity, { googleUser: { sub: 'ben' }, revision: 1 });
  const newerChoices = settings._watchSettingsChoices();
  // Ann's volumes were noted at revision 1, which is above the known 0 and would count as newer.
  // The changed sign-in clears those notes first, so just `tipsEnabled`, at revision 2, is left.
  settings._scheduleUserSettingsSave(['tipsEnabled']);
  expect(newerChoices()).toEqual({ tipsEnabled: true });
});

test('a guest keeps everything on this machine', () => {
  const { settings, entries, sent } = createBench({ sub: '' });
  settings._storeCoopQuickMessages(['Hi'], { save: true });
  // For a guest `save` has no effect: without a `sub` the profile step returns before it schedules
  // anything.
  settings._storeVersusRulePreferences({ cardsMode: 'mixed' }, { save: true });
  vi.runAllTimers();
  expect([...entries.keys()]).toEqual(['qv_coop_quick_messages:guest', 'qv_versus_rule_preferences:guest']);
  // A short list is filled up to four messages with empty ones.
  expect(settings._readMultiplayerQuickMessages('coop')).toEqual(['Hi', '', '', '']);
  expect(sent).toHaveLength(0);
});

test('damaged rules are read from the profile, never from that of another player', () => {
  const { settings, profile } = createBench({ stored: { 'qv_versus_rule_preferences:ann': '{' } });
  profile.state = { settings: { versusRules: { cardsMode: 'mixed' } } };
  expect(settings._readVersusRulePreferences().cardsMode).toBe('mixed');
  // Ann is still signed in, but the held profile no longer carries her `sub`, so it counts as none
  // and the defaults remain.
  profile.loadedSub = 'ben';
  expect(settings._readVersusRulePreferences()).toEqual(DEFAULT_VERSUS_RULES);
});

/** A page of Ann's, with all that keeps her profile. What it stores is there for the next one. */
function openPage(
  stored: Record<string, unknown>,
  answer: (request: string, body: object) => object | number,
) {
  const actions = { applyI18n() {}, refreshLanguage() {}, updateUserChip() {}, applySettings() {} };
  const { auth, domain, entries } = createAuthBench({
    stored,
    answer,
    game: {
      // The arrow functions put off the lookup: `persistence` is created further down, and reading
      // it before then would throw.
      _applyRemoteSettings: (settings) => persistence._applyRemoteSettings(settings),
      _watchSettingsChoices: () => persistence._watchSettingsChoices(),
    },
  });
  // Works on the auth bench's own entries, so that settings, remembered player and waiting writes
  // lie in one store that can be copied to the next page.
  const persistentStore = {
    getItem: (key: string) => entries.get(key) ?? null,
    setItem: (key: string, value: string) => void entries.set(key, value),
  } as Storage;
  const persistence = createSettingsPersistenceRuntime({
    browser: {
      window: {} as RuntimeWindow,
      persistentStore,
      startTimeout: (act, delay) => Number(setTimeout(act, delay)),
      cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    },
    normalize: { normalizeSupportedLang, normalizeVersusRules, normalizeVersusQuickMessageValues },
    session: {
      language: { language: 'en', tipsEnabled: true },
      campaignEditorLanguage: { setting: null },
      identity: () => domain.identity,
      profile: () => auth._profileStateSession,
    },
    actions: {
      ...actions,
      readConfigPanel() {},
      cacheUserState: auth._profileStateSession.cache,
      authenticatedJsonWrite: auth._authenticatedJsonWrite,
      enqueueAuthWrite: auth._enqueueAuthWrite,
    },
    editorApi: 'https://api',
  });
  return { auth, domain, entries, persistence };
}

test.each(['closes at once', 'still waits for the profile'])(
  'a choice holds when the page %s',
  async (when) => {
    const ann = { sub: 'g1', name: 'Ann', countryCode: 'ES' };
    const profile = { settings: { musicVol: 20 } };
    let release = () => {};
    let isSlow = false;
    const answer = (request: string, body: object) => {
      if (request === 'PUT /user/settings') return Object.assign(profile, body);
      // Copied when the request comes in, not when it is answered. A slow answer therefore still
      // says 20 after the backend has taken 70.
      const state = structuredClone(profile);
      if (request !== 'GET /user/profile' || !isSlow) return { state };
      return new Promise<object>((resolve) => {
        release = () => resolve({ state });
      });
    };
    const first = openPage({ qv_user: ann, qv_token: googleToken(ann) }, answer);
    await first.auth._rememberedSessionLoader.restore();
    expect(first.persistence.loadSettings().musicVol).toBe(20);

    let last = first;
    if (when === 'closes at once') {
      first.persistence.saveSettings(70, 50);
      // Drops the pending save, as a closing page would. What is left of the choice is the write
      // that `saveSettings` had put in the queue.
      vi.clearAllTimers();
      last = openPage(Object.fromEntries(first.entries), answer);
      await last.auth._rememberedSessionLoader.restore();
    } else {
      isSlow = true;
      const loading = first.auth._profileStateSession.loadFromServer({ force: true });
      // Falls between the request for the profile and its answer. The runtime compares with the
      // revision confirmed at the time of asking, so 70 stays newer than the late 20 although the
      // backend has confirmed it by then.
      first.persistence.saveSettings(70, 50);
      await vi.advanceTimersByTimeAsync(450);
      expect(profile.settings.musicVol).toBe(70);
      release();
      await loading;
    }
    expect(last.persistence.loadSettings().musicVol).toBe(70);
    expect(last.auth._profileStateSession.state?.settings).toMatchObject({ musicVol: 70 });
    expect(profile.settings.musicVol).toBe(70);
  },
);

test('only what was changed here replaces what another device has chosen since', async () => {
  const ann = { sub: 'g1', name: 'Ann', countryCode: 'ES' };
  const profile = { settings: { musicVol: 20, fxVol: 50, language: 'es' } };
  const sent: unknown[] = [];
  let isOnline = false;
  const answer = (request: string, body: { changed?: unknown }) => {
    // Looked up at each request, so one switch brings the backend back for both pages.
    if (request !== 'PUT /user/settings') return isOnline ? { state: structuredClone(profile) } : 503;
    if (isOnline) sent.push(body.changed);
    return isOnline ? {} : 503;
  };
  const first = openPage({ qv_user: ann, qv_token: googleToken(ann) }, answer);
  await first.auth._rememberedSessionLoader.restore();
  first.persistence.saveSettings(70, 50);
  await vi.runAllTimersAsync();

  isOnline = true;
  const next = openPage(Object.fromEntries(first.entries), answer);
  const started = next.auth._rememberedSessionLoader.restore();
  // The stored 70 is unchanged, so this alone marks `fxVol`; `musicVol` joins from the write that
  // still waits from the first page. The language is in neither, and the profile's 'es' holds.
  next.persistence.saveSettings(70, 10);
  await started;
  await vi.runAllTimersAsync();
  expect(next.persistence.loadSettings()).toMatchObject({ musicVol: 70, fxVol: 10, language: 'es' });
  // Compared as a set, because the names may be spread over several writes or repeated.
  expect(new Set(sent.flat())).toEqual(new Set(['musicVol', 'fxVol']));
});

test('whoever comes back gets their own settings, not those of the player in between', async () => {
  const ann = { sub: 'g1', name: 'Ann', email: 'ann@example.com' };
  const ben = { sub: 'g2', name: 'Ben', email: 'ben@example.com' };
  const volumes: Record<string, number> = { [ann.email]: 20, [ben.email]: 90 };
  const isSent = vi.fn();
  const { auth, domain, entries, persistence } = openPage({}, (request, body) => {
    if (request === 'PUT /user/settings') isSent(body);
    const { email = '' } = body as { email?: string };
    return request === 'PUT /user/profile' ? { state: { settings: { musicVol: volumes[email] } } } : {};
  });
  const signIn = async (player: typeof ann) => {
    auth._completeGoogleSignIn(googleToken(player));
    // Lets the sign-in's promises settle while the clock stands still, so a save that waits for
    // its 450 ms isn't set off.
    await vi.advanceTimersByTimeAsync(0);
    return persistence.loadSettings().musicVol;
  };
  expect(await signIn(ann)).toBe(20);
  persistence.saveSettings(70, 50);
  // She signs out before it is sent: nothing of hers stays.
  domain.identity.googleUser = null;
  auth._profileStateSession.clear();
  entries.clear();
  expect(await signIn(ben)).toBe(90);
  expect(await signIn(ann)).toBe(20);
  // The timer of Ann's first visit runs out while she is signed in again. Her `sub` matches, so
  // the revision in the sign-in key is what has to tell the two visits apart.
  await vi.runAllTimersAsync();
  expect(isSent).not.toHaveBeenCalled();
});
