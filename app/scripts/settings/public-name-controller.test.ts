/*
 * Plays edits of the public name from begin to save or cancel, against a small panel and a backend
 * that answers by hand. Each request waits in a list until the test calls answer with a status, so
 * a test can change the player or give up the edit while a save is on its way. The tests then
 * compare the name and the error on the page, and whether the edit is still open.
 */
import { expect, test } from 'vitest';
import type { ProfileState } from '../auth/profile-state';
import { createStagePage, type PageElementDouble } from '../game/stage/stage-page.fixture';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { createPublicNameController } from './public-name-controller';

const PANEL = `<div id="start-screen" class="settings-open">
  <span id="settings-session-user"></span><span id="settings-session-name"></span>
  <button id="settings-session-btn"></button><button id="settings-public-name-confirm"></button>
  <button id="settings-public-name-cancel"></button><span id="settings-public-name-error"></span></div>`;

function createBench() {
  const { document, body, find } = createStagePage(PANEL);
  for (const element of (body.querySelectorAll as (name: string) => PageElementDouble[])('span, button')) {
    Object.assign(element, { getBoundingClientRect: () => ({ width: 0 }), blur() {} });
  }
  const profile = { state: { profile: { name: 'Ann  Example' } } as ProfileState };
  const requests: { body: Record<string, string>; mayAsk?: boolean; answer(status: number): void }[] = [];
  const user = { sub: 'steam:7', name: 'Ann', email: 'ann@example.com' };
  const names = createPublicNameController({
    document,
    window: { requestAnimationFrame: () => 0 } as unknown as RuntimeWindow,
    // Returns the key itself, so the tests expect keys as error texts.
    translate: (key) => key,
    isGoogleCredentialUsable: () => true,
    getGoogleUser: () => user,
    getSteamUser: () => ({ name: 'SteamAnn', steamId: '7', country: 'ES' }),
    getProfileState: () => profile.state,
    adoptProfile(state) {
      profile.state = state;
    },
    getOnlineWorld: () => null,
    editorFetch: (_, options) =>
      new Promise((resolve) => {
        const body = JSON.parse(String(options?.body));
        const state = { profile: { publicName: body.publicName } };
        const answer = (status: number) => resolve(Response.json({ state }, { status }));
        requests.push({ body, mayAsk: options?.authInteractive, answer });
      }),
    editorApi: '',
    profilePictureUrl: () => '',
    playSelectionSound() {},
    syncKeyboardFocus() {},
    updateSessionPanel() {},
  });
  const type = (text: string) => {
    (find('#settings-session-name') as unknown as HTMLElement).textContent = text;
  };
  const shown = () => String(find('#settings-session-name').textContent);
  const error = () => String(find('#settings-public-name-error').textContent);
  return { user, names, profile, requests, type, shown, error };
}

// Once trimmed, these have 2, 1 and 25 characters, outside the range of 3 to 24. The refusal comes
// before any request and leaves the edit open.
test.each(['ab', '  a   ', 'x'.repeat(25)])('"%s" is no name', async (name) => {
  const { names, type, error, requests } = createBench();
  names.begin();
  type(name);
  await names.save();
  expect([error(), requests.length, names.isEditing()]).toEqual(['settings.publicNameInvalid', 0, true]);
});

test('a new name goes out without needless blanks, and without the address of a Steam player', async () => {
  const { names, type, shown, requests } = createBench();
  expect(names.currentName()).toBe('Ann Example');
  names.begin();
  type(' Ann  B ');
  const saving = names.save();
  // The Steam player wins over the signed-in account for name and country. save reaches the
  // request before it first waits, so the body can be read while saving is still pending.
  expect(requests[0]?.body).toEqual({
    name: 'SteamAnn',
    email: '',
    picture: '',
    countryCode: 'ES',
    publicName: 'Ann B',
  });
  requests[0]!.answer(200);
  await saving;
  expect([shown(), names.isEditing()]).toEqual(['Ann B', false]);
});

test('a refusal keeps what was typed', async () => {
  const { names, type, shown, error, requests } = createBench();
  names.begin();
  type('Rude word');
  const saving = names.save();
  requests[0]!.answer(422);
  await saving;
  expect([shown(), error(), names.isEditing()]).toEqual(['Rude word', 'settings.publicNameSaveError', true]);
});

// In the first row the same player signs in again and the second request succeeds. In the second
// row the account becomes '8' while that request is on its way, so the edit ends without an error
// and the profile's own name comes back.
test.each([
  ['steam:7', 200, 'Ann B'],
  ['8', 403, 'Ann Example'],
])('with a sign-in that has run out, the save asks for another: %s', async (sub, status, name) => {
  const { user, names, type, shown, requests } = createBench();
  names.begin();
  type('Ann B');
  const saving = names.save();
  requests[0]!.answer(401);
  // Polls because the second request goes out only after the first answer has been taken in. The
  // first must not prompt for a sign-in, the second may.
  await expect.poll(() => requests.map(({ mayAsk }) => mayAsk)).toEqual([false, true]);
  user.sub = sub;
  requests[1]!.answer(status);
  await saving;
  expect([shown(), names.isEditing()]).toEqual([name, false]);
});

test('an answer to an edit that was given up changes nothing', async () => {
  const { names, type, shown, profile, requests } = createBench();
  const before = profile.state;
  names.begin();
  type('Too late');
  const saving = names.save();
  // The save started in generation 1; cancel and begin raise it to 3, so even a successful answer
  // is discarded and the second edit stays open.
  names.cancel();
  names.begin();
  requests[0]!.answer(200);
  await saving;
  expect(profile.state).toBe(before);
  expect([shown(), names.isEditing()]).toEqual(['Ann Example', true]);
});
