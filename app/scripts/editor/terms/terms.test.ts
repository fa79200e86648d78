// @vitest-environment happy-dom
import { expect, it, onTestFinished, vi } from 'vitest';
import { createSilentBackend } from '../../auth/silent-backend.fixture';
import { QV_EDITOR_TERMS } from '../../legal/editor-terms';
import type { ProfileRecord } from '../../rules/profile-progress';
import type { FetchWorlds } from '../persistence/world-requests';
import { createEditorTermsDialogController } from './dialog-controller';
import { mountEditorTermsView, releaseEditorTermsView } from './dialog-view';
import { createEditorTermsStatusSession, type EditorTermsStatusDeps } from './status-session';

/**
 * Only the version is needed: without a word from the service, acceptance is decided by comparing
 * it with the shipped version.
 */
const ACCEPTED = { editorTerms: { version: '1.0' } };
const button = (name: string) => document.querySelector<HTMLButtonElement>(`#btn-editor-terms-${name}`)!;
/**
 * Returns false when a listener prevented the key, which shows whether the dialog still listens.
 */
const press = (key: string) =>
  document.dispatchEvent(new KeyboardEvent('keydown', { key, cancelable: true }));
/**
 * `setImmediate` runs after the pending promise steps, so a mocked answer has been fully handled
 * by then.
 */
const settled = () => new Promise(setImmediate);

/**
 * Read anew at each `currentLanguage` call, so a test can switch it while the dialog is open.
 */
let language = 'es';

/**
 * A real status session over mocked ports. By default no profile is cached and the service reports
 * an acceptance.
 */
function player(cached: ProfileRecord | null = null) {
  const ports = {
    definition: () => QV_EDITOR_TERMS,
    currentLanguage: () => language,
    cachedProfileState: () => cached,
    fetchProfile: vi.fn<EditorTermsStatusDeps['fetchProfile']>(async () =>
      Response.json({ state: ACCEPTED, editorAccess: 'access' }),
    ),
    applyAccess: vi.fn(),
    saveProfileState: vi.fn(),
    onChange: vi.fn(),
    warn: vi.fn(),
  };
  return { ports, session: createEditorTermsStatusSession(ports) };
}

/**
 * Opens the dialog with a real status session behind it and scrolls through the text, so tests
 * start with accept unlocked. The default `requestFrame` never runs its callback, which leaves the
 * focus where it was.
 */
function readTerms(answer: object, status = 200, requestFrame = (_: FrameRequestCallback) => 1) {
  const { ports, session } = player();
  const fetchEditor = vi.fn<FetchWorlds>(
    async () => ({ ok: status === 200, json: async () => answer }) as Response,
  );
  const openWorlds = vi.fn();
  const dialog = createEditorTermsDialogController({
    ...ports,
    document,
    mount: mountEditorTermsView,
    release: releaseEditorTermsView,
    requestFrame,
    cancelFrame() {},
    language: session.language,
    applyStatus: session.apply,
    hasAccepted: session.hasAccepted,
    editorApi: 'api',
    fetchEditor,
    openWorlds,
    isBackActionKey: ({ key }) => key === 'Escape',
  });
  // The key listener sits on the shared document and would otherwise reach into the next test.
  onTestFinished(() => dialog.close({ force: true }));
  dialog.show(true);
  const body = document.getElementById('editor-terms-scroll')!;
  // There is no layout here, so the height is set by hand and `clientHeight` stays 0.
  Object.defineProperty(body, 'scrollHeight', { value: 1000 });
  // 985 leaves 15 pixels and stays locked, 986 leaves 14 and unlocks, and going back to 0 keeps it
  // unlocked.
  const unlocked = [985, 986, 0].map((top) => {
    body.scrollTop = top;
    body.dispatchEvent(new Event('scroll'));
    return !button('accept').disabled;
  });
  return { dialog, unlocked, fetchEditor, openWorlds, saved: ports.saveProfileState };
}

// With null, the profile's 1.0 equals the shipped version. A plain false from the service
// outweighs the profile, and a true one still fails if either version differs from the shipped
// one.
it.each([
  [null, true],
  [{ accepted: false }, false],
  [{ accepted: true, requiredVersion: '1.1' }, false],
  [{ accepted: true, acceptedVersion: '0.9' }, false],
])('with an acceptance in the profile, and %j from the service: %s', (payload, accepted) => {
  const { session } = player(ACCEPTED);
  session.apply(payload);
  expect(session.hasAccepted()).toBe(accepted);
});

// The cached 0.9 gives a status that isn't accepted, so one request follows and its profile brings
// 1.0.
it.each([
  [ACCEPTED, 0],
  [{ editorTerms: { version: '0.9' } }, 1],
])('asks the service only when the cached profile does not do', async (cached, requests) => {
  const { ports, session } = player(cached);
  await session.ensure();
  expect(session.hasAccepted()).toBe(true);
  expect(ports.fetchProfile).toHaveBeenCalledTimes(requests);
});

it('waits no longer for a profile that never comes', async () => {
  const { ports, session } = player();
  const { request } = createSilentBackend();
  ports.fetchProfile.mockImplementation((options) => request('profile', options));
  const lost = session.ensure();
  // Lets the time limit passed in `options` run out; the failure is caught, so `ensure` resolves
  // to null instead of rejecting.
  await vi.runAllTimersAsync();
  expect(await lost).toBeNull();
});

it('does not give the next player the answer for the last', async () => {
  const { ports, session } = player();
  const asking = session.ensure();
  // Raises the generation while the request is under way, so its answer is neither applied nor
  // saved.
  session.reset();
  expect(await asking).toBeNull();
  expect(ports.saveProfileState).not.toHaveBeenCalled();
});

it('takes an acceptance once the text is read, and opens the worlds', async () => {
  const { dialog, unlocked, fetchEditor, openWorlds, saved } = readTerms({ state: ACCEPTED });
  expect(unlocked).toEqual([false, true, true]);
  // An upper-case D moves the focus to accept, Enter then sends, and Escape is ignored because the
  // request is under way.
  press('D');
  press('Enter');
  press('Escape');
  expect([dialog.active, button('accept').textContent, button('decline').disabled]).toEqual([
    true,
    'GUARDANDO...',
    true,
  ]);
  await settled();
  expect(fetchEditor.mock.calls).toMatchObject([
    ['api/user/editor-terms/accept', { body: '{"version":"1.0"}' }],
  ]);
  expect(saved).toHaveBeenCalledWith(ACCEPTED);
  expect(openWorlds).toHaveBeenCalledWith(true, { skipTerms: true });
  // The view is gone, and the key passes unprevented because the listener was removed.
  expect([button('accept'), press('x')]).toEqual([null, true]);
});

it('scrolls by every step of an arrow key, however far the text has come by then', () => {
  readTerms({});
  const body = document.getElementById('editor-terms-scroll')!;
  const scrollTo = vi.fn<(to: ScrollToOptions) => void>();
  // The mock never moves the text, so the first four targets can only come from the remembered
  // aim.
  Object.assign(body, { scrollTo });
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowUp']) press(key);
  body.scrollTop = 500;
  // Forgets the aim of 180, so the next step counts from 500 and gives 590.
  body.dispatchEvent(new Event('wheel'));
  press('ArrowDown');
  expect(scrollTo.mock.calls.map(([{ top }]) => top)).toEqual([90, 180, 270, 180, 590]);
});

it('gives the focus back when it is declined', () => {
  document.body.innerHTML = '<button id="retry"></button>';
  document.getElementById('retry')?.focus();
  // Runs the frame at once, because the earlier focus is remembered inside it.
  readTerms({}, 200, (run) => {
    run(0);
    return 1;
  });
  expect(document.activeElement).toBe(button('decline'));
  press('Escape');
  expect(document.activeElement?.id).toBe('retry');
});

// Even a 200 leaves the status unaccepted when the body is empty, so both cases must end with the
// normal label and an enabled button.
it.each([200, 500])('stays usable after an answer %i that records nothing', async (status) => {
  const { openWorlds } = readTerms({}, status);
  button('accept').click();
  await settled();
  expect([button('accept').textContent, button('accept').disabled]).toEqual(['ACEPTO', false]);
  expect(openWorlds).not.toHaveBeenCalled();
});

it('can be declined when the service never answers', async () => {
  const { dialog, fetchEditor } = readTerms({});
  fetchEditor.mockImplementation(createSilentBackend().request);
  button('accept').click();
  // Has no effect yet: an unforced close is refused while the acceptance is on its way.
  press('Escape');
  expect(dialog.active).toBe(true);
  // The time limit turns the silence into a failure, which clears `accepting` and lets the next
  // Escape close the dialog.
  await vi.runAllTimersAsync();
  press('Escape');
  expect(dialog.active).toBe(false);
});

it('drops the answer to a dialog that was closed by force', async () => {
  const { dialog, openWorlds, saved } = readTerms({ state: ACCEPTED });
  button('accept').click();
  // A second showing replaces the first, whose answer then no longer matches. The dialog that is
  // active at the end is the new one.
  dialog.show();
  await settled();
  expect([dialog.active, openWorlds.mock.calls, saved.mock.calls]).toEqual([true, [], []]);
});

it("is read in the language that the designer's profile brings", async () => {
  readTerms({});
  onTestFinished(() => {
    // The variable is shared by the whole module, so it is put back even if the test fails.
    language = 'es';
  });
  language = 'en';
  // The open dialog follows the document's language, so the variable alone would not cause a
  // rewrite.
  document.documentElement.lang = 'en';
  await vi.waitFor(() => expect(button('accept').textContent).toBe(QV_EDITOR_TERMS.languages.en?.accept));
  const text = document.querySelector('#editor-terms-scroll p')?.textContent;
  // Rewriting the texts must not lock accept again after the player has read to the end.
  expect([text, button('accept').disabled]).toEqual([QV_EDITOR_TERMS.languages.en?.intro[0], false]);
});
