// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import { createEditorModeState } from '../../runtime/editor-mode-state';
import { MODAL_FOCUS_MARK } from '../controls/dialogs';
import * as worldEditModule from '../persistence/world-edit';
import * as biomeSvgModule from '../world-dialog/choices/biome-svg';
import { createEditorWorldsControllerSession } from './controller-session';
import { createWorldsScreenLauncher } from './launcher';
import { createEditorWorldsLifecycleController, type EditorWorldsLifecycleDeps } from './lifecycle';
import type { WorldsListAnswer } from './worlds-list';
import { openWorldsList, world } from './worlds-screen.fixture';

/**
 * Also the first value of endVisit, so the hook after each test has something to call even when
 * setUp never ran.
 */
const nothing = () => {};
/**
 * Gives the whole class attribute, so the tests compare the exact marks and their order, and ''
 * means that the start screen carries none.
 */
const startMarks = () => document.getElementById('start-screen')?.className;
const switchAdminMode = () => document.dispatchEvent(new Event('qv-admin-mode-changed'));
let endVisit = nothing;
// Looks endVisit up when the test ends, not when the hook is registered, and so closes the
// lifecycle that the latest setUp made. The tests share one document, where a visit left open
// would go on hearing their keys.
afterEach(() => endVisit());

/**
 * Joins the real launcher, session and lifecycle, and replaces what surrounds them with stubs. By
 * default nothing bars the entry: the network is there, access has no objection and the terms are
 * accepted. A test passes in entry only the answers that it wants otherwise, and these win because
 * they are spread last.
 */
function setUp(
  entry: Partial<EditorWorldsLifecycleDeps['entry']> = {},
  { worlds = {}, translate = String }: { worlds?: WorldsListAnswer; translate?(key: string): string } = {},
) {
  // Makes a new Response for each call, since a body can be read only once. The unused parameters
  // give the recorded calls their types, by which the save test reaches the signal of each
  // request.
  const fetchWorlds = vi.fn(async (_url: string, _init?: RequestInit) => Response.json(worlds));
  const screen = openWorldsList(document, { fetchWorlds, translate });
  // Starts each test from '', whatever marks an earlier visit put on the start screen.
  document.getElementById('start-screen')?.setAttribute('class', '');
  const visit = createEditorWorldsControllerSession();
  // The editor stubs read this object whenever they are asked, so a test can begin or end a save
  // in the middle of a visit.
  const state = { saving: false, worldOpen: false };
  const styles = { mount: async () => true, release: vi.fn() };
  const closeTermsDialog = vi.fn();
  const resume = vi.fn();
  const lifecycle = createEditorWorldsLifecycleController({
    document,
    window,
    visit,
    AbortSource: AbortController,
    editorMode: createEditorModeState(),
    returnFrame: { schedule: nothing, cancel: nothing },
    translate,
    translateMountedViews: nothing,
    usesController: () => false,
    entry: {
      isNetworkAvailable: () => true,
      access: () => null,
      showBlocked: nothing,
      ensureTermsStatus: async () => {},
      hasAcceptedTerms: () => true,
      showTermsDialog: nothing,
      ...entry,
    },
    keys: {
      useKeyboard: nothing,
      exitDialogBack: nothing,
      worldDialogBack: nothing,
      exitDialog: nothing,
      deleteDialog: nothing,
    },
    menu: { silence: nothing, alignBackButton: nothing, resume },
    editor: {
      isSaving: () => state.saving,
      hasOpenWorld: () => state.worldOpen,
      closeLevelNow: screen.loadAndRender,
      resetMissionMode: nothing,
      ensureDialogs: nothing,
      bindView: nothing,
      placeWorldDialogOverlays: nothing,
      stopRandomPreviews: nothing,
      settleCampaignLanguage: nothing,
      stopPendingWork: nothing,
      cancelPlaytestResize: nothing,
      releaseSuccessBadges: nothing,
      closeImportDialog: nothing,
      closeExitDialog: nothing,
      closeWorldDialog: nothing,
      releaseViews: nothing,
      releaseDialogsView: nothing,
      forgetPlaytests: nothing,
    },
  });
  const launcher = createWorldsScreenLauncher({
    document,
    styles,
    visit,
    closeTermsDialog,
    loadModules: async () => ({ worldEditModule, biomeSvgModule }),
    // Fills the session in place and returns the same object. The visit that a test holds
    // therefore gains its lifecycle here, and a null there later shows that the visit was given
    // up.
    mountVisit: () => Object.assign(visit, { screen, lifecycle }),
    releaseVisitSessions: nothing,
    cancelCommunityOpen: nothing,
    cancelReturnFrame: nothing,
  });
  // Holds on to the lifecycle of this setUp, because visit.lifecycle is already null in tests
  // whose visit was turned away.
  endVisit = () => void lifecycle.close({ force: true, silent: true });
  return { launcher, visit, state, styles, fetchWorlds, closeTermsDialog, resume };
}

// Both rows keep their refusal for the second open. That one passes with true as its first
// argument, which shows that the campaign does not depend on these two answers.
it.each([
  ['offline', { isNetworkAvailable: () => false }],
  ['blocked', { access: () => ({ canAccessEditor: false }) }],
])('turns away a designer who is %s, but not from the campaign', async (_, entry) => {
  const { launcher, visit, styles } = setUp(entry);
  await launcher.open();
  // The single release shows that a refused visit gives its styles back.
  expect([startMarks(), visit.lifecycle, styles.release.mock.calls.length]).toEqual(['', null, 1]);
  await launcher.open(true);
  expect(startMarks()).toBe('editor-open worlds-open');
});

it('leaves the terms dialog standing, and opens once they are accepted', async () => {
  // No dialog has asked yet. If showTermsDialog were never called, this value would stay and fail
  // the comparison with the launcher's generation.
  let askedIn = -1;
  const showTermsDialog = () => {
    // The launcher is declared further down, which works because this runs only during
    // launcher.open(). The number noted here must still hold after the open has ended: a refusal
    // over the terms may not start a new generation under the dialog.
    askedIn = launcher.generation;
  };
  let isNetworkAvailable = true;
  const { launcher, closeTermsDialog } = setUp({
    isNetworkAvailable: () => isNetworkAvailable,
    hasAcceptedTerms: () => false,
    showTermsDialog,
  });
  await launcher.open();
  expect([startMarks(), launcher.generation, closeTermsDialog.mock.calls]).toEqual(['', askedIn, []]);
  // A first try to accept them got no answer.
  isNetworkAvailable = false;
  // The network is now away and hasAcceptedTerms still says false, so skipTerms has to pass over
  // both questions.
  await launcher.open(false, { skipTerms: true });
  expect(startMarks()).toBe('editor-open worlds-open');
});

it.each(['its modules', 'the terms'])(
  'leaves nothing behind when it is turned back over %s',
  async (wait) => {
    let answer = nothing;
    // The executor runs at once, so answer is already the real settle function when the test calls
    // it.
    const asking = new Promise<void>((settle) => {
      answer = settle;
    });
    const { launcher, visit, styles, resume } = setUp({ ensureTermsStatus: () => asking });
    const opening = launcher.open();
    // Chooses the moment of the interruption. Without the wait, invalidate comes while the open is
    // still at its first steps and nothing is mounted. With it, the lifecycle exists and the open
    // hangs on ensureTermsStatus.
    if (wait === 'the terms') await vi.waitUntil(() => visit.lifecycle);
    launcher.invalidate();
    // Checked before the answer arrives: invalidate itself must clean up, without waiting for the
    // open that it interrupts.
    expect([styles.release.mock.calls.length, visit.lifecycle]).toEqual([1, null]);
    // Lets the interrupted open run to its end, where it may neither mark the start screen nor
    // resume the menu.
    answer();
    await opening;
    expect([startMarks(), resume.mock.calls]).toEqual(['', []]);

    await launcher.open(true, { skipTerms: true });
    // A visit that has finished opening is no longer touched by invalidate: the marks stay, and
    // the count remains at the one release from before.
    launcher.invalidate();
    expect([startMarks(), styles.release.mock.calls.length]).toEqual(['editor-open worlds-open', 1]);
  },
);

it.each([
  ['nothing', nothing, 1],
  [
    'a new world',
    () => document.body.insertAdjacentHTML('beforeend', '<div id="create-world-modal" class="active"></div>'),
    0,
  ],
  ['the lobby', () => document.getElementById('start-screen')?.classList.add('versus-lobby-open'), 0],
])('leaves the focus to %s that has opened while the list loaded', async (_, onShown, times) => {
  const { launcher, visit } = setUp();
  const focusWorldCard = vi.fn();
  // Replaces the navigation with a counter. The last column of the table says how often it is
  // called: once when nothing covers the list, and not at all when onShown has put something over
  // it.
  Object.assign(visit, { navigation: { focusWorldCard } });
  await launcher.open(false, { onShown });
  expect(focusWorldCard).toHaveBeenCalledTimes(times);
});

it('lets Enter press the answer that a controller has marked, until another key has taken the mark away', async () => {
  await setUp().launcher.open();
  document.body.insertAdjacentHTML(
    'beforeend',
    `<div class="editor-session-dialog open" tabindex="-1">
      <button id="marked" class="${MODAL_FOCUS_MARK}"></button></div>`,
  );
  const marked = document.getElementById('marked')!;
  const press = vi.fn();
  marked.addEventListener('click', press);
  // The dialog's own choice, which hears the keys later.
  const chosen: string[] = [];
  const listener = new AbortController();
  // Nothing hears a key before the capturing listeners of the window, and those run in the order
  // in which they were added. Added after the open, this one misses a key only if the visit stops
  // it for the listeners beside it too.
  window.addEventListener('keydown', ({ key }) => chosen.push(key), {
    capture: true,
    signal: listener.signal,
  });
  for (const key of ['Enter', 'ArrowLeft', 'Enter'])
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
  listener.abort();
  // The first Enter clicks the marked button and goes no further. ArrowLeft takes the mark away
  // and is passed on, so the second Enter finds no mark and reaches the dialog's own choice: one
  // click, two keys heard.
  expect([press.mock.calls.length, chosen, marked.className]).toEqual([1, ['ArrowLeft', 'Enter'], '']);
  // One question has no choice of its own, and takes its keys itself.
  expect(document.activeElement).toBe(marked.parentElement);
  marked.parentElement?.remove();
});

it.each([
  ['presses the button', '<button></button>', 1],
  ['goes to the field', '<input>', 0],
])('%s that a controller has marked in a dialog by the first key after it', async (_, control, presses) => {
  await setUp().launcher.open();
  document.body.insertAdjacentHTML(
    'beforeend',
    `<div id="mission-wizard" class="mw-active">${control}</div>`,
  );
  const dialog = document.getElementById('mission-wizard')!;
  const marked = dialog.firstElementChild as HTMLElement;
  const press = vi.fn();
  marked.addEventListener('click', press);
  // Makes a new event for each press, because one that has been cancelled stays cancelled.
  const key = () => new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
  document.body.dispatchEvent(key());
  // Without a mark, Enter leaves the focus alone. Only the second press, after the mark is set,
  // moves it to the control, and clicks that control if it is a button.
  expect(document.activeElement).toBe(document.body);
  marked.className = MODAL_FOCUS_MARK;
  document.body.dispatchEvent(key());
  expect([document.activeElement === marked, press.mock.calls.length]).toEqual([true, presses]);
  dialog.remove();
});

it.each([
  ['Enter', true],
  ['Backspace', false],
])('lets the field that a controller has marked hear %s as if it had the focus', async (key, isAnswered) => {
  await setUp().launcher.open();
  document.body.insertAdjacentHTML(
    'beforeend',
    `<div id="create-world-modal" class="active"><input class="${MODAL_FOCUS_MARK}"></div>`,
  );
  const dialog = document.getElementById('create-world-modal')!;
  const field = dialog.firstElementChild!;
  const heard: unknown[] = [];
  const listener = new AbortController();
  // The controller can stand as the options itself, since addEventListener reads its signal
  // member. Each key heard adds two entries, so a list of just field and key proves that the
  // document heard one event, aimed at the field, and not the one sent to the body as well.
  document.addEventListener('keydown', (event) => heard.push(event.target, event.key), listener);
  field.addEventListener('keydown', (event) => isAnswered && event.preventDefault());
  const press = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
  document.body.dispatchEvent(press);
  listener.abort();
  expect(heard).toEqual([field, key]);
  // Else the page does with it what it does in a field.
  expect(press.defaultPrevented).toBe(isAnswered);
  dialog.remove();
});

it('leaves a key where it was pressed while the field that a controller has marked takes none', async () => {
  await setUp().launcher.open();
  document.body.insertAdjacentHTML(
    'beforeend',
    `<div id="create-world-modal" class="active"><input class="${MODAL_FOCUS_MARK}" disabled></div>`,
  );
  const heard: unknown[] = [];
  const listener = new AbortController();
  document.addEventListener('keydown', ({ target }) => heard.push(target), listener);
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'x', bubbles: true }));
  listener.abort();
  document.getElementById('create-world-modal')?.remove();
  // A disabled field is passed over: the key is heard once, with the body as its target.
  expect(heard).toEqual([document.body]);
});

it('builds nothing when it is closed while it loads', async () => {
  const { launcher, visit } = setUp();
  const opening = launcher.open();
  // Nothing is open yet, so close answers false, but it must still stop the load that is under
  // way.
  expect(launcher.close()).toBe(false);
  await opening;
  expect([startMarks(), visit.lifecycle]).toEqual(['', null]);
});

it('stays open during a save, and afterwards leaves no request running', async () => {
  const { launcher, state, fetchWorlds, resume } = setUp();
  await launcher.open();
  // Asks for the list a second time and does not wait for it, so that a request is still running
  // when the visit closes.
  switchAdminMode();
  expect(fetchWorlds).toHaveBeenCalledTimes(2);
  Object.assign(state, { saving: true, worldOpen: true });
  expect([launcher.close(), startMarks()]).toEqual([false, 'editor-open worlds-open']);

  state.saving = false;
  expect([launcher.close(), startMarks()]).toEqual([true, '']);
  // The first request was finished when open settled, so its signal is untouched. The second came
  // from the change of mode, and the third from closeLevelNow, which loads the list again here
  // because a world is open. Both must be aborted.
  expect(fetchWorlds.mock.calls.map(([, init]) => init?.signal?.aborted)).toEqual([false, true, true]);
  expect(resume).toHaveBeenCalledOnce();
});

it('words the cards anew when the language changes, and leaves the designer where he was', async () => {
  let language = 'English';
  const worlds = {
    worlds: [world('a', { levels: [{ id: 1 }] }), world('b', { name: '' })],
    campaigns: [{ campaignId: 'c', name: 'Saga', worldIds: ['a', 'b'] }],
  };
  const { launcher } = setUp({}, { worlds, translate: (key) => `${key} in ${language}` });
  await launcher.open();
  // Taken before the language changes. The last line compares the focus with this very element, so
  // a list that was built anew would fail even if it looked the same.
  const card = document.querySelector<HTMLElement>('[data-world-id="b"]')!;
  card.focus();
  // Set before the lang attribute, because the change of that attribute sets off the rewording,
  // and translate reads this variable at each call.
  language = 'Spanish';
  document.documentElement.lang = 'es';
  await vi.waitFor(() => expect(card.getAttribute('aria-label')).toBe('worlds.unnamed in Spanish'));
  const lines = [...document.querySelectorAll('.world-card-meta, .campaign-card-count')];
  expect(lines.map((line) => line.textContent)).toEqual([
    'worlds.levelOne in Spanish',
    'worlds.levelOther in Spanish',
    'campaigns.worldCount in Spanish',
  ]);
  expect(document.activeElement).toBe(card);
});
