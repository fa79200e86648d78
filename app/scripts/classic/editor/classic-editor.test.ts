// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { smallClassicCampaign } from '../../rules/classic/campaign.fixture';
import {
  CLASSIC_EDITOR_KEY,
  classicCampaignSignature,
  encodeClassicLevels,
  unifyClassicBoards,
} from '../../rules/classic/campaign-file';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { type ClassicEditor, createClassicEditor } from './classic-editor';
import { classicEditorCopy } from './editor-copy';
import { baselineOf, createEditorDraft } from './editor-draft';

/**
 * The two differ in their timer, so a value of 99 tells the shipped levels and 65 the published
 * ones.
 */
const PUBLISHED = unifyClassicBoards(smallClassicCampaign({ pool: 24 }));
const SHIPPED = unifyClassicBoards(smallClassicCampaign({ timer: 99 }));
const levelStore = { load: vi.fn(), bundled: vi.fn(), save: vi.fn() };
const onPlay = vi.fn();
let editor: ClassicEditor;

const find = (selector: string) => document.querySelector<HTMLInputElement>(selector)!;
const tool = (name: string) => find(`[data-ce="${name}"]`);
const input = (name: string) => find(`[data-setting="${name}"]`);
const status = () => find('.ce-status').textContent;
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const open = () => editor.open(document.body);
/**
 * No button is given, so a press counts as the primary one.
 */
const point = (target: Element, type: string, clientX = 0) =>
  target.dispatchEvent(new PointerEvent(type, { clientX, bubbles: true }));

function type(name: string, value: string): void {
  input(name).value = value;
  input(name).dispatchEvent(new Event('input'));
}

/**
 * The first wait lets the dialog appear, the second lets its answer reach whoever asked.
 */
async function choose(choice: string): Promise<void> {
  await pass();
  find(`[data-choice="${choice}"]`).click();
  await pass();
}

beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  localStorage.clear();
  // The checks of status texts rely on this language giving English ones.
  localStorage.setItem('qv_lang', 'zh-CN');
  // The card's sheet counts as loaded.
  const findInPage = document.querySelector.bind(document);
  vi.spyOn(document, 'querySelector').mockImplementation((selector: string) =>
    selector.startsWith('link') ? document.head : findInPage(selector),
  );
  HTMLElement.prototype.setPointerCapture = () => {};
  levelStore.load.mockResolvedValue({ data: PUBLISHED, revision: 7 });
  levelStore.bundled.mockResolvedValue(SHIPPED);
  editor = createClassicEditor({
    window: window as RuntimeWindow,
    document,
    isAdmin: () => true,
    levelStore,
    onOpen() {},
    onClose() {},
    onPlay,
  });
  await open();
});

afterEach(async () => {
  await editor.close({ force: true });
  // Each test thus also checks that a forced close leaves no overlay, style or dialog behind.
  expect(document.querySelector('section, style, .editor-action-dialog')).toBeNull();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('a fast stroke leaves no gap, is one undo step, and is published for both players', async () => {
  // Gives each cell 40 pixels, so a move from 0 to 100 crosses cells 72, 73 and 74.
  document.elementFromPoint = (x) => find(`[data-cell="${72 + Math.floor(x / 40)}"]`);
  point(find('[data-cell="72"]'), 'pointerdown');
  point(find('.ce-board'), 'pointermove', 100);
  point(find('.ce-board'), 'pointerup');
  tool('undo').click();
  // One undo takes back the whole stroke: no step is left, and the draft equals the published
  // levels again.
  expect([tool('undo').disabled, tool('save').disabled]).toEqual([true, true]);
  tool('redo').click();
  levelStore.save.mockResolvedValue(8);
  tool('save').click();
  // The save is still under way here, and an editor that saves refuses to close.
  expect(await editor.close()).toBe(false);
  await pass();
  const [campaign, ...from] = levelStore.save.mock.calls[0];
  const [first, second] = campaign.worlds[0].levels[0].boards;
  // Cell 72 is the first of row 9, and 25 is the tile that is selected when the editor opens.
  expect(first[9].slice(0, 4)).toEqual([25, 25, 25, 0]);
  expect(second).toEqual(first);
  // What is sent along describes the levels the edits began from, not the new ones.
  expect(from).toEqual([7, classicCampaignSignature(PUBLISHED)]);
  // Closes without a question, since a successful save makes the published draft the new baseline.
  expect(await editor.close()).toBe(true);
});

test('the board previews the next tile for a mouse, and not where a finger has just painted', () => {
  const isPreviewed = (pointerType: string) => {
    find('[data-cell="5"]').dispatchEvent(new PointerEvent('pointerover', { pointerType, bubbles: true }));
    return find('.ce-board:not([data-touched]) > [data-cell="5"]') !== null;
  };
  expect(['mouse', 'touch', 'mouse'].map(isPreviewed)).toEqual([true, false, true]);
});

test('an invalid value is never written, and stops saving and test play', () => {
  type('timer', '30');
  type('timer', '300');
  tool('play').click();
  expect(onPlay).not.toHaveBeenCalled();
  // The 30 stands as a change that can be discarded; the 300 only shows in the field until the
  // level is drawn again.
  expect([tool('save').disabled, tool('discard').disabled]).toEqual([true, false]);
  find('[data-level="0"]').click();
  expect(input('timer').value).toBe('30');
});

test.each([
  { at: 'a tool that has nothing left to do', place: '[data-ce="undo"]', key: 'z', ends: '[data-ce="undo"]' },
  { at: 'a value that is saved', place: '#ce-timer', key: 's', ends: '#ce-timer' },
  { at: 'a level that an undo takes away', place: '[data-level="1"]', key: 'z', ends: '[data-level="0"]' },
])('who works by keyboard keeps the place at $at', async ({ place, key, ends }) => {
  // An overlay that is inert, as it is meanwhile, has no focus.
  levelStore.save.mockImplementation(async () => find(place).blur());
  // Makes the one undo step that the first and third case take back.
  tool('add').click();
  find(place).focus();
  find(place).dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey: true, bubbles: true }));
  await pass();
  expect(document.activeElement).toBe(find(ends));
  tool('close').focus();
  // Saving keeps the history, so undo is left enabled after `s`; after `z` nothing remains to
  // undo.
  expect(tool('undo').disabled).toBe(key === 'z');
});

test('the focus that leaves a typed value goes where the administrator sends it', () => {
  input('timer').focus();
  type('timer', '30');
  // A browser tells of the change in between.
  input('timer').blur();
  input('timer').dispatchEvent(new Event('change'));
  // The redraw after the change must not pull the focus back into the field.
  expect(document.activeElement).toBe(document.body);
  expect(find('[data-level="0"] small').textContent).toMatch('30 s');
});

test.each([
  ['timer', '68'],
  ['pool', '25'],
])('a held stepper of %s repeats within its range', async (name, reached) => {
  const stepper = input(name).nextElementSibling!;
  point(stepper, 'pointerdown');
  // Three steps fit into this time: 65 becomes 68, while the pool, at 24, stops at its limit of
  // 25.
  await pass(350 + 75);
  point(stepper, 'pointerup');
  await pass(1000);
  expect(input(name).value).toBe(reached);
});

test('a world holds 64 levels, and 50 steps can be undone', () => {
  const state = { campaign: smallClassicCampaign(), baseline: baselineOf(PUBLISHED, 7), undo: [], redo: [] };
  const draft = createEditorDraft(state, { world: 0, level: 0, tile: 0 });
  // One level is there at first, so 63 adds succeed and 7 are refused. Refused ones leave no undo
  // step: 50 undos lead from 64 back to 14 levels.
  for (let times = 0; times < 70; times++) draft.change(draft.addLevel);
  expect(draft.levels()).toHaveLength(64);
  for (let times = 0; times < 70; times++) draft.undo();
  expect([draft.levels().length, draft.selection.level]).toEqual([14, 13]);
});

test('a world is restored from the shipped file, and only when that is confirmed', async () => {
  tool('restore').click();
  await choose('cancel');
  expect(input('timer').value).toBe('65');
  tool('restore').click();
  await choose('confirm');
  expect(input('timer').value).toBe('99');
});

test('a refused "Save and exit" keeps the changes open and says why, until the next try', async () => {
  type('timer', '30');
  levelStore.save.mockRejectedValue({ code: 'CONFLICT' });
  const closed = editor.close();
  await choose('save');
  expect(await closed).toBe(false);
  // The text is chosen by the CONFLICT code; other failures give another.
  expect(status()).toMatch('changed on the server');
  expect([find('section').inert, tool('save').disabled]).toEqual([false, false]);
  tool('save').click();
  // Read before the new try has failed: the old message goes as soon as that try starts.
  expect(status()).toBe('');
});

test('who closes the page is asked while edits are unsaved, during a test play too', async () => {
  // `dispatchEvent` gives false once a listener has called `preventDefault`, which is how the page
  // asks.
  const isAsked = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(isAsked()).toBe(false);
  type('timer', '30');
  expect(isAsked()).toBe(true);
  tool('play').click();
  // The overlay is gone, but the kept draft still holds the page.
  expect([document.querySelector('section'), isAsked()]).toEqual([null, true]);
  void editor.close();
  await choose('discard');
  expect(isAsked()).toBe(false);
});

test('edits and their history come back after a test play, unless its player leaves them on purpose', async () => {
  tool('add').click();
  tool('play').click();
  // Numbered from 1: the added level is the second of the first world.
  expect(onPlay.mock.calls[0][1]).toEqual({ world: 1, level: 2 });
  const kept = editor.close();
  // A cancelled question keeps the draft, so the next opening has its edits and undo steps.
  await choose('cancel');
  expect(await kept).toBe(false);
  await open();
  expect([tool('undo').disabled, tool('save').disabled]).toEqual([false, false]);
  tool('play').click();
  const left = editor.close();
  await choose('discard');
  expect(await left).toBe(true);
  await open();
  expect([tool('undo').disabled, tool('save').disabled]).toEqual([true, true]);
});

// The file name says nothing of the format; the first byte does. The last file is sound JSON
// padded with blanks, so only its size, one byte over the limit, can refuse it.
test.each([
  ['a level file', encodeClassicLevels(SHIPPED), '99', 'imported'],
  ['a record', JSON.stringify(SHIPPED), '99', 'imported'],
  ['a damaged level file', encodeClassicLevels(SHIPPED).fill(1, 40, 41), '65', 'four valid'],
  ['a file that is too large', JSON.stringify(SHIPPED).padEnd(300_001), '65', 'four valid'],
])('importing %s', async (_, content, timer, text) => {
  Object.defineProperty(find('.ce-import'), 'files', { value: [new File([content], 'levels')] });
  find('.ce-import').dispatchEvent(new Event('change'));
  await pass();
  expect(status()).toMatch(text);
  expect(input('timer').value).toBe(timer);
});

test('an earlier local copy opens as a change, and is discarded for good', async () => {
  await editor.close();
  localStorage.setItem(CLASSIC_EDITOR_KEY, JSON.stringify(SHIPPED));
  await open();
  // Discarding has to remove the stored copy too, or it would open as a change again next time.
  tool('discard').click();
  await choose('confirm');
  expect([input('timer').value, localStorage.getItem(CLASSIC_EDITOR_KEY)]).toEqual(['65', null]);
});

test('an open that is overtaken shows nothing, and one that fails says so', async () => {
  await editor.close();
  // `close` runs before the loads have settled, and their result is then dropped.
  await Promise.all([open(), editor.close()]);
  expect(editor.isOpen()).toBe(false);
  levelStore.bundled.mockRejectedValue(new Error('gone'));
  await open();
  // The failure is told in a dialog, and until it is answered the editor counts as open.
  await choose('accept');
  expect(editor.isOpen()).toBe(false);
});

test('without any language the texts are Spanish', () => {
  localStorage.clear();
  expect(classicEditorCopy(window).save).toBe('Guardar');
});
