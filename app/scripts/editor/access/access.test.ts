// @vitest-environment happy-dom
import { expect, it, onTestFinished, vi } from 'vitest';
import { en } from '../../i18n/en';
import { createEditorAccessRuntime } from './access';
import { createModerationDialogController } from './moderation-dialog-controller';
import { mountModerationDialogView, releaseModerationDialogView } from './moderation-dialog-view';

/**
 * Null while the dialog is not mounted, which the tests use to see that it has gone.
 */
const part = (name: string) => document.getElementById(`image-moderation-${name}`);
const press = (key: string) =>
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));

/**
 * Puts up a fresh menu with real access state and a real dialog. Signed in and online, so a lock
 * alone can block the item.
 */
function menu(screenClass = '') {
  document.body.innerHTML = `<div id="start-screen" class="${screenClass}"><div id="btn-level-editor"></div></div>`;
  const access = createEditorAccessRuntime({
    document,
    isOnlineAvailable: () => true,
    isSignedIn: () => true,
  });
  // Records the closing calls in order, so the tests check their sequence as well as their number.
  const closed: string[] = [];
  const notice = createModerationDialogController({
    document,
    // Runs the callback at once, so work meant for the next frame is done before show returns.
    requestFrame(callback) {
      callback(0);
      return 1;
    },
    cancelFrame() {},
    mount: mountModerationDialogView,
    release: releaseModerationDialogView,
    applyAccess: access.apply,
    // The real English texts, as the tests below match their wording.
    translate: (key) => en[key as keyof typeof en],
    language: () => 'en',
    isBackActionKey: ({ key }) => key === 'Escape',
    closeCreateWorld: () => closed.push('dialog'),
    closeWorlds: () => closed.push('worlds'),
    onClosed: () => closed.push('notice'),
  });
  onTestFinished(notice.close);
  return { access, notice, closed, item: document.getElementById('btn-level-editor')! };
}

it('keeps the last record, and shows a lock on the menu until it is cleared', () => {
  const { access, item } = menu();
  // The string "2" becomes the number 2. A maximum of 0 counts as not given, so it turns into the
  // default of 3.
  access.apply({ canAccessEditor: false, activeStrikes: '2', maxStrikes: 0 });
  // The string "true" is no boolean, so the payload makes no record and the lock from the line
  // above stays.
  expect(access.apply({ canAccessEditor: 'true' })).toBeNull();
  expect(access.state).toEqual({
    canAccessEditor: false,
    activeStrikes: 2,
    maxStrikes: 3,
    blockedUntil: null,
    strikes: [],
  });
  expect([item.className, item.getAttribute('aria-disabled')]).toEqual(['editor-access-blocked', 'true']);
  access.clear();
  // Clearing only drops the record; the menu keeps its lock until it is synced.
  access.sync();
  expect([item.className, item.getAttribute('aria-disabled')]).toEqual(['', 'false']);
});

// A row without a maximum counts against 3. "constructor" is a name plain objects inherit, and
// still has to give the general reason. The lock's end is midnight UTC on March 15, which is still
// the 14th in some time zones, so the pattern leaves the last digit open.
it.each([
  [{ activeStrikes: 1, reasonCode: 'nudity' }, /nudity/, '1 of 3', []],
  [{ activeStrikes: 2, reasonCode: 'constructor' }, /safety requirements/, '2 of 3', ['warning']],
  [{ activeStrikes: 3, maxStrikes: 5 }, /safety requirements/, '3 of 5', ['danger']],
  [
    { canAccessEditor: false, blockedUntil: Date.UTC(2027, 2, 15) / 1000 },
    /until March 1\d, 2027\./,
    '0 of 3',
    ['danger'],
  ],
])('explains %j', (payload, reason, count, colors) => {
  menu().notice.show(payload);
  expect(part('reason')?.textContent).toMatch(reason);
  expect(part('strikes')?.textContent).toBe(`${count} active warnings`);
  // The first class is the element's own; only what comes after it tells the color.
  expect([...part('strikes')!.classList].slice(1)).toEqual(colors);
});

// Only an open editor together with a notice for a lock closes the dialog and the worlds, and in
// that order before the notice itself.
it.each([
  ['editor-open', true, ['dialog', 'worlds', 'notice']],
  ['editor-open', false, ['notice']],
  ['', true, ['notice']],
])(
  'takes every key, and leaves the editor only for a lock (%s, %s)',
  (screenClass, blockedOnly, expected) => {
    const { notice, closed, item } = menu(screenClass);
    item.tabIndex = 0;
    item.focus();
    const editorKeys = vi.fn();
    // Listens in the capture phase on the document, ahead of handlers further down, so an empty
    // record means the keys were stopped before they got this far.
    document.addEventListener('keydown', editorKeys, true);
    notice.show({}, { blockedOnly });
    press('ArrowDown');
    press(' ');
    // After both keys the notice is closed and its dialog gone, and the editor has seen neither
    // key.
    expect([closed, part('dialog'), editorKeys.mock.calls]).toEqual([expected, null, []]);
    // Focus returns to the menu's item, except when the editor was left as well.
    expect(document.activeElement).toBe(expected.length > 1 ? document.body : item);
    // With the notice closed, keys get through again, so its hold on them has ended.
    press('ArrowDown');
    expect(editorKeys).toHaveBeenCalledOnce();
  },
);
