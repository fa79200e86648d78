// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import GAME from '../../data/classic/game.json';
import { translateMountedDom } from '../i18n/translate-mounted-dom';
import type { ClassicScreen } from '../menu/title/start-carousel-types';
import { smallClassicCampaign } from '../rules/classic/campaign.fixture';
import { encodeClassicLevels } from '../rules/classic/campaign-file';
import { PAD_BUTTON } from '../runtime/gamepad-layout';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { createClassicScreen } from './classic-screen';

/**
 * Enough for a finish, which has no player or initials of its own. The records expected below
 * carry player 1 and empty initials.
 */
const FINISH = { sequence: 1, score: 700, world: 1, level: 2 };
/**
 * Bound before the spy in beforeEach replaces the method, so that the mock can build real elements
 * without calling itself.
 */
const createElement = document.createElement.bind(document);
const nothing = () => {};
const onRecord = vi.fn();
const recordPlayTime = vi.fn();
const noteDevice = vi.fn();
const handleFullscreenShortcut = vi.fn();
const achievements = { scope: vi.fn(), recordClassicGameFinished: vi.fn(), unlockAchievement: vi.fn() };
let screen: ClassicScreen;
/**
 * All that the cabinet has posted to its frame, in order, and begun anew for each test.
 */
let sent: Record<string, unknown>[];
let isAdmin: boolean;
let isMenuSilent: boolean;
let language: string;
let pageInFrame: Document;

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;
/**
 * The newest message of its kind is the one in force, since a restart sends the same kinds again.
 * It is undefined when none was sent.
 */
const lastSent = (type: string) => sent.findLast((message) => message.type === `quorravel-classic-${type}`);
/**
 * Even with 0 ms this lets pending promises and timers that are due run, so a bare pass() means
 * "let things settle".
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

/**
 * The window of the frame, and the source of each report. It answers a stop at once, with the
 * token that the stop came with, so that closing and restarting need no help from the test.
 */
const page = {
  postMessage(message: Record<string, unknown>) {
    sent.push(message);
    if (message.type === 'quorravel-classic-stop') report('disposable', { token: message.token });
  },
};

/**
 * The token is that of the latest start message, unless the fields bring their own: they are
 * spread last, which is how a test speaks for an old run.
 */
function report(type: string, fields = {}, origin = location.origin): void {
  const data = { type: `quorravel-classic-${type}`, token: lastSent('start')?.token, ...fields };
  window.dispatchEvent(Object.assign(new Event('message'), { data, origin, source: page }));
}

/**
 * The order matters: the frame has to be mounted before it can load, and the start message must be
 * out before "running" is reported, as the report takes its token from it.
 */
async function runInNewFrame(): Promise<void> {
  await pass();
  find('.classic-emulator-frame').dispatchEvent(new Event('load'));
  await pass();
  report('running');
}

beforeEach(async () => {
  // Comes before the cabinet is built, so that its timers are the fake ones which pass() moves and
  // getTimerCount() counts.
  vi.useFakeTimers();
  // Takes the implementations away along with the calls, which is why scope is given its answer
  // again below.
  vi.resetAllMocks();
  localStorage.clear();
  localStorage.setItem('qv_lang', 'en');
  sent = [];
  isAdmin = true;
  language = '';
  achievements.scope.mockReturnValue('ana');
  document.body.innerHTML = '<div id="start-screen"></div>';
  // A frame that loads nothing: its page is the test.
  vi.spyOn(document, 'createElement').mockImplementation((tag: string) =>
    createElement(tag === 'iframe' ? 'div' : tag),
  );
  pageInFrame = document.implementation.createHTMLDocument();
  // The frame is a div here, so the two properties of an iframe go on the prototype of all divs.
  // They are configurable because each test defines them again.
  for (const [name, value] of Object.entries({ contentWindow: page, contentDocument: pageInFrame }))
    Object.defineProperty(HTMLDivElement.prototype, name, { value, configurable: true });
  const published = { ok: true, found: true, revision: 1, data: smallClassicCampaign() };
  // An address that ends in .json gets the game's data, and any other the published campaign,
  // either as JSON or as encoded bytes.
  vi.stubGlobal('fetch', async (address: string) => ({
    ok: true,
    json: async () => (address.endsWith('.json') ? GAME : published),
    arrayBuffer: async () => encodeClassicLevels(published.data).buffer,
  }));
  screen = createClassicScreen({
    window: window as RuntimeWindow,
    document,
    // Gives back the key itself, behind whatever `language` holds at that moment, so a test can
    // expect keys and change the language halfway.
    translate: (key) => language + key,
    achievements,
    apiBase: '',
    isAdmin: () => isAdmin,
    onRecord,
    recordPlayTime,
    noteDevice,
    handleFullscreenShortcut,
    stopAttractor: nothing,
    pauseMusic() {
      isMenuSilent = true;
    },
    resumeMusic() {
      isMenuSilent = false;
    },
    returnFocus: nothing,
  });
  // Opened only when the frame, the fetch and the texts above are in place, for opening uses them.
  screen.open();
  await runInNewFrame();
});

afterEach(async () => {
  // Awaited while the timers are still fake. After a test that has closed the cabinet itself this
  // does nothing.
  await screen.close();
  vi.useRealTimers();
});

// All reports of the first run carry sequence 1, so the second finish and the record add nothing.
// After the restart the same sequence 1 counts again, which makes two calls.
test('a finished game counts once in each run, and a restart skips the intro that was seen', async () => {
  expect(lastSent('start')).toMatchObject({ skipIntro: false, trackFinishes: true });
  report('menu-ready');
  report('game-finished', { result: FINISH });
  report('game-finished', { result: FINISH });
  report('record', { record: { ...FINISH, player: 1, initials: 'A' } });
  expect(onRecord.mock.calls).toEqual([[{ ...FINISH, player: 1, initials: '' }]]);
  find('.classic-reset').click();
  await runInNewFrame();
  expect(lastSent('start')).toMatchObject({ skipIntro: true });
  report('game-finished', { result: FINISH });
  expect(onRecord).toHaveBeenCalledTimes(2);
});

// Three reports lead to a single finished game. It goes to ana, who was playing when the cabinet
// opened, although scope answers ben by then, and no record is passed on.
test('reports of another run, another origin or for another player are no records', () => {
  report('game-finished', { result: FINISH, token: 'old' });
  report('game-finished', { result: FINISH }, 'https://elsewhere.example');
  achievements.scope.mockReturnValue('ben');
  report('game-finished', { result: FINISH });
  expect(achievements.recordClassicGameFinished.mock.calls).toEqual([['ana']]);
  expect(onRecord).not.toHaveBeenCalled();
});

const enterRoom = (active: boolean) =>
  window.dispatchEvent(new CustomEvent('quorravel:challenge-room', { detail: { active } }));

test('under a challenge room the run is hidden, paused and silent, and its time is not counted', async () => {
  const state = () => [find('#classic-screen').hidden, lastSent('pause')?.paused, lastSent('sound')?.muted];
  await pass(3000);
  enterRoom(true);
  await pass(9000);
  expect(state()).toEqual([true, true, true]);
  // One call from the 3 seconds before the room; the 9 seconds under it add none.
  expect(recordPlayTime.mock.calls).toEqual([[2]]);
  enterRoom(false);
  expect(state()).toEqual([false, false, false]);
  // Nor does the time count of a player who has turned to another window.
  vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  await pass(9000);
  expect(recordPlayTime).toHaveBeenCalledTimes(1);
});

test('a test play earns nothing, and ends with the administrators’ mode', async () => {
  find('.classic-editor').click();
  await pass();
  // The attribute counts from 0 and the bar from 1, so "1" is shown as World 2.
  find('[data-play-world="1"]').click();
  await runInNewFrame();
  expect(find('.classic-test-bar span').textContent).toBe('TESTING · World 2 / Level 1');
  expect(lastSent('start')).toMatchObject({ levels: null, skipIntro: true, persistHighScores: false });
  report('portal-completed', { portal: 1 });
  isAdmin = false;
  // The flag is changed first, because the event carries no value and the cabinet has to ask
  // isAdmin again. A new run follows, hence the new frame.
  document.dispatchEvent(new Event('qv-admin-mode-changed'));
  await runInNewFrame();
  expect(find('.classic-test-bar')).toBeNull();
  report('portal-completed', { portal: 2 });
  // Portal 1 was completed in the test play and is missing here; portal 2 came in the ordinary run
  // after it.
  expect(achievements.unlockAchievement.mock.calls).toEqual([['CLASSIC_PORTAL_2']]);
});

test('a test play waits while its player is asked whether unsaved levels may go', async () => {
  // The question's sheet counts as loaded.
  const findInPage = document.querySelector.bind(document);
  // The bound original answers all other selectors; calling document.querySelector in here would
  // enter the spy again without end.
  vi.spyOn(document, 'querySelector').mockImplementation((selector: string) =>
    selector.startsWith('link') ? document.head : findInPage(selector),
  );
  const choose = (answer: string) => find(`[data-choice="${answer}"]`).click();
  find('.classic-editor').click();
  await pass();
  // Adds a level that is not saved, which gives the cabinet its reason to ask.
  find('[data-ce="add"]').click();
  find('[data-ce="play"]').click();
  await runInNewFrame();
  find('.classic-exit').click();
  // A real press leaves the focus there.
  find('.classic-exit').focus();
  await pass();
  expect(lastSent('pause')?.paused).toBe(true);
  choose('cancel');
  await pass();
  // After "cancel" the test play goes on: the cabinet is open, the run is no longer paused, and
  // the focus has moved from the exit button into the frame.
  expect([screen.isOpen(), lastSent('pause')?.paused]).toEqual([true, false]);
  expect(document.activeElement?.className).toBe('classic-emulator-frame');
  // Not awaited, because the answer that lets it finish is given only below.
  void screen.close();
  await pass();
  choose('discard');
  await pass();
  expect(screen.isOpen()).toBe(false);
});

test('the lore does not open over an editor that is on its way', async () => {
  // Both clicks fall in the same turn, before the editor has had time to appear.
  for (const control of ['.classic-editor', '.classic-info']) find(control).click();
  await pass();
  expect(['lore', 'editor'].map((name) => find(`#classic-${name}-overlay`) !== null)).toEqual([false, true]);
});

test('a back key leaves nothing behind, and the menu has its music again', async () => {
  expect(isMenuSilent).toBe(true);
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Backspace' }));
  await pass();
  expect([screen.isOpen(), isMenuSilent]).toEqual([false, false]);
  expect(document.querySelector('#classic-screen, .classic-open, style')).toBeNull();
  // With fake timers the count covers every timeout and interval still pending, so a poll that
  // outlived the visit would show up here.
  expect(vi.getTimerCount()).toBe(0);
});

test('the page sees the button that leaves the cabinet before the menu is back', async () => {
  const isCabinets: boolean[] = [];
  const stage = find('#classic-screen');
  // Asked for before the report, so it runs in the first frame after it. The stage must still be
  // there and active then, or the menu could take the same press for its own.
  window.requestAnimationFrame(() => isCabinets.push(stage.isConnected && !stage.inert));
  report('back');
  await pass(100);
  expect([isCabinets, screen.isOpen()]).toEqual([[true], false]);
});

test('the key for the full screen works in the DOS game, which does not get it', () => {
  const getsKey = vi.fn();
  pageInFrame.addEventListener('keydown', getsKey);
  // Acts as the real shortcut would: it keeps F11 from later listeners and lets F10 through.
  handleFullscreenShortcut.mockImplementation((event: KeyboardEvent) => {
    if (event.key === 'F11') event.stopImmediatePropagation();
  });
  for (const key of ['F11', 'F10'])
    pageInFrame.documentElement.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  expect(getsKey.mock.calls.map(([{ key }]) => key)).toEqual(['F10']);
});

test('the page follows the device that plays in its frame, and hides the pointer there as well', async () => {
  const { documentElement } = pageInFrame;
  const move = { pointerType: 'mouse', movementX: 3 };
  for (const event of [
    new KeyboardEvent('keydown'),
    Object.assign(new Event('pointermove'), move),
    // The mouse rests, and the picture under it has changed.
    Object.assign(new Event('pointermove'), { ...move, movementX: 0 }),
  ])
    documentElement.dispatchEvent(event);
  // Three events but two notes: the movement of 3 counts as the mouse, the one of 0 does not.
  expect(noteDevice.mock.calls).toEqual([['keyboard'], ['mouse']]);
  const { style } = document.documentElement;
  style.setProperty('--qv-cursor', 'crosshair');
  const pointers = [];
  // "none" is carried over as it is. An empty cursor becomes the value of --qv-cursor, here
  // crosshair, since the frame's document does not inherit the page's property.
  for (const pointer of ['none', '']) {
    style.cursor = pointer;
    await pass();
    pointers.push(documentElement.style.cursor);
  }
  expect(pointers).toEqual(['none', 'crosshair']);
  // The root element outlives the test, as beforeEach replaces only the body.
  style.removeProperty('--qv-cursor');
});

test('a control explains itself to a mouse, and not where a finger has just tapped it', () => {
  const isExplained = (pointerType: string) => {
    find('.classic-sound').dispatchEvent(new PointerEvent('pointerover', { pointerType, bubbles: true }));
    // The selector matches only while the stage is not marked as touched. A touch sets the mark
    // and the next mouse takes it away, hence true, false, true.
    return find('#classic-screen:not([data-touched]) .classic-sound') !== null;
  };
  expect(['mouse', 'touch', 'mouse'].map(isExplained)).toEqual([true, false, true]);
});

test('who has restarted can leave by any device before the levels are there', async () => {
  // Never settles, so the levels stay on their way for the whole test.
  vi.stubGlobal('fetch', () => new Promise(nothing));
  // Lets the div take the focus as an iframe can; otherwise the check below could not fail for
  // that reason.
  find('.classic-emulator-frame').tabIndex = 0;
  find('.classic-reset').click();
  await pass();
  // A frame that loads hears no key, and beyond the stage it leaves a controller alone.
  expect(document.activeElement).toBe(find('#classic-screen'));
  find('.classic-emulator-frame').dispatchEvent(new Event('load'));
  report('back');
  await pass(100);
  expect(screen.isOpen()).toBe(false);
});

test('a controller leads out while the page of the DOS game is still loading', async () => {
  const buttons = Array.from({ length: 16 }, () => ({ pressed: false }));
  const pad = { connected: true, index: 0, mapping: 'standard', axes: [], buttons };
  Object.assign(navigator, { getGamepads: () => [pad] });
  find('.classic-reset').click();
  await pass(100);
  // The button was up for the first 100 ms, so this is a new press. No load event is sent after
  // the reset, so the frame still counts as loading.
  buttons[PAD_BUTTON.b].pressed = true;
  await pass(100);
  expect(screen.isOpen()).toBe(false);
});

test('a click beside the cabinet takes the keys from nobody, unless a room is in front', () => {
  // dispatchEvent returns false when a listener has prevented the default. True therefore means
  // that the click was stopped from moving the focus.
  const leavesKeys = (target: Element) =>
    !target.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }));
  expect([document.documentElement, find('.classic-exit')].map(leavesKeys)).toEqual([true, false]);
  enterRoom(true);
  expect(leavesKeys(document.documentElement)).toBe(false);
});

test('the controls follow their player into another language', () => {
  // Both switches are used first, so the translation has to find the keys of their present state
  // and not those they were built with.
  find('.classic-sound').click();
  find('.classic-scanlines-toggle').click();
  translateMountedDom(document, (key) => `es ${key}`);
  const controls = document.querySelectorAll('.classic-control:not(.classic-editor)');
  expect(
    Array.from(controls, (control) => [control.getAttribute('aria-label'), control.textContent]),
  ).toEqual([
    ['es classic.exit', 'es classic.exit'],
    ['es classic.reset', 'es classic.reset'],
    ['es classic.sound', 'es classic.soundOn'],
    ['es classic.scanlinesOn', 'es classic.scanlinesOn'],
    ['es classic.info', 'es classic.info'],
  ]);
});

test('it counts as loading from the start, until it says why there is no game, in any language', async () => {
  vi.spyOn(console, 'error').mockImplementation(nothing);
  const isLoading = () => find('#classic-screen').getAttribute('aria-busy');
  expect(isLoading()).toBe('false');
  await screen.close();
  vi.stubGlobal('fetch', async () => ({ ok: false }));
  // Looked at without a pass() in between, as the busy mark must be there as soon as open()
  // returns.
  screen.open();
  expect(isLoading()).toBe('true');
  find('.classic-emulator-frame').dispatchEvent(new Event('load'));
  await pass();
  // The start message still goes out, with the reason as text where the game cannot be had, and
  // loading is over.
  expect([lastSent('start')?.unavailable, isLoading()]).toEqual(['classic.error', 'false']);
  language = 'es ';
  // The variable alone changes what translate returns; the lang attribute is what the cabinet can
  // notice. It then sends the text again.
  document.documentElement.lang = 'es';
  await pass();
  expect(lastSent('start')?.unavailable).toBe('es classic.error');
});

test("without a connection the cabinet itself says that there is no game, over no page of the browser's", async () => {
  // A null document is what a browser gives for a frame whose page belongs to another origin, its
  // own error page included.
  const connect = (value: Document | null) =>
    Object.defineProperty(HTMLDivElement.prototype, 'contentDocument', { value, configurable: true });
  const isHidden = () => ['.classic-notice', '.classic-emulator-frame'].map((name) => find(name).hidden);
  connect(null);
  find('.classic-reset').click();
  await pass();
  find('.classic-emulator-frame').dispatchEvent(new Event('load'));
  await pass();
  expect([isHidden(), find('#classic-screen').dataset.emulatorState]).toEqual([[false, true], 'error']);
  connect(pageInFrame);
  // The error is not final: once the frame has a document again, a reset hides the notice and
  // brings the run back.
  find('.classic-reset').click();
  await runInNewFrame();
  expect([isHidden(), find('#classic-screen').dataset.emulatorState]).toEqual([[true, false], 'running']);
});
