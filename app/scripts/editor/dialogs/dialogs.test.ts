// @vitest-environment happy-dom
// @vitest-environment-options {"settings": {"disableCSSFileLoading": true, "handleDisabledFileLoadingAsSuccess": true}}
import { afterEach, describe, expect, test, vi } from 'vitest';
import { createEditorPublishDialogController } from '../persistence/publish-dialog';
import { createEditorDeleteDialogController } from '../worlds/delete-dialog';
import { createEditorActionDialog } from './action-dialog';
import { createEditorSessionDialogsController } from './session-dialogs-controller';
import * as view from './session-dialogs-view';

// The address keeps "session-dialogs" in it, which is what the action dialog's selector looks for
// when a later question checks whether the sheet is present.
vi.mock('../../../styles/editor/session-dialogs.css?url', () => ({ default: '/session-dialogs.css' }));

/**
 * The cast hides a null: an element that is not mounted still comes back as null, and the last
 * test here counts on that.
 */
const byId = (id: string) => document.getElementById(id) as HTMLElement;
const isOpen = (id: string) => byId(id).classList.contains('open');
const keyDown = (key: string, repeat = false) =>
  new KeyboardEvent('keydown', { key, repeat, bubbles: true, cancelable: true });
/**
 * Answers what dispatchEvent answers: false when a listener cancelled the key, true when it passed
 * through. The tests read this to see whether a dialog holds the keyboard.
 */
const press = (key: string, repeat = false) => document.activeElement?.dispatchEvent(keyDown(key, repeat));

afterEach(() => {
  // Comes before the body is emptied, so that a notice left open also gives up its key listener
  // and does not swallow keys in the next test.
  view.releaseEditorSessionDialogsView(document);
  document.body.replaceChildren();
});

describe('the dialogs of a visit', () => {
  function setUp() {
    const calls: string[] = [];
    // Logs the name followed by the arguments, so closePublish(false) becomes "publish false".
    const note =
      (name: string) =>
      (...values: unknown[]) =>
        calls.push([name, ...values].join(' '));
    const deleteDialog = createEditorDeleteDialogController({
      document,
      // The callback is never run, so anything a dialog puts off to a frame does not happen in
      // these tests.
      requestFrame: () => 0,
      cancelFrame() {},
      translate: (key) => key,
      ensureDialogs() {},
    });
    const ports = {
      document,
      dialogsView: () => view,
      deleteDialog: () => deleteDialog,
      discardExit: note('discard'),
      saveExit: note('save'),
      closeExit: note('close exit'),
      closeDelete: deleteDialog.close,
      focusDelete: deleteDialog.setFocus,
      // Runs showDeleting() at once, inside the first confirmDelete() and before the second one
      // starts.
      deleteWorld: (id: string) => note('world')(id, deleteDialog.showDeleting() > 0),
      // Logs whether the dialog is still open at the moment the level is deleted.
      deleteLevel: (_world: unknown, id: unknown) => note('level')(id, isOpen('editor-delete-level-dialog')),
      closePublish: note('publish'),
      isBackKey: ({ key }: KeyboardEvent) => key === 'Escape',
      applyI18n: note('translate'),
    };
    const controller = createEditorSessionDialogsController(ports);
    // The dialogs are mounted here already, which logs "translate" first. That is why later checks
    // start from slice(1).
    return { calls, ports, deleteDialog, controller, root: controller.ensure() };
  }

  test('are bound and translated once in a visit, and anew in the next', () => {
    const { calls, controller, root } = setUp();
    // A repeated ensure() gives the same root and logs no second "translate"; only the release
    // further down leads to one.
    expect(controller.ensure()).toBe(root);
    byId('btn-exit-save').click();
    view.releaseEditorSessionDialogsView(document);
    controller.ensure();
    byId('btn-exit-discard').click();
    expect(calls).toEqual(['translate', 'save', 'translate', 'discard']);
  });

  test('a level goes after the question has closed; a world is asked for only once', async () => {
    const { calls, controller, deleteDialog } = setUp();
    deleteDialog.open({ level: { worldId: 'w', levelId: 3 } });
    byId('btn-delete-level-confirm').click();
    deleteDialog.open({ world: { worldId: 'w' } });
    await Promise.all([controller.confirmDelete(), controller.confirmDelete()]);
    // "false" shows that the question closed before the level was deleted. The two confirmations
    // at once left a single "world" entry, because the second found the dialog busy.
    expect(calls.slice(1)).toEqual(['level 3 false', 'world w true']);
    // confirmDelete() leaves the dialog open for a world, and the deletion noted here does not
    // close it either.
    expect(isOpen('editor-delete-level-dialog')).toBe(true);
  });

  test('a declined question gives the focus back, one that an interruption takes away does not', () => {
    const { deleteDialog } = setUp();
    const publishDialog = createEditorPublishDialogController({
      document,
      requestFrame: () => 0,
      cancelFrame() {},
      translate: (key) => key,
      ensureDialogs() {},
    });
    const opener = document.body.appendChild(document.createElement('button'));
    const questions = [
      {
        dialog: deleteDialog,
        ask: () => deleteDialog.open({ world: { worldId: 'w' } }),
        own: 'delete-level',
      },
      { dialog: publishDialog, ask: () => publishDialog.confirmPublish(), own: 'publish-world' },
    ];
    for (const { dialog, ask, own } of questions) {
      const cancel = byId(`btn-${own}-cancel`);
      // Each question is ended in both ways: close() returns the focus to the opener, release()
      // leaves it on the cancel button.
      for (const [end, focused] of [
        [() => dialog.close(), opener],
        [() => dialog.release(), cancel],
      ] as const) {
        // The opener needs the focus before the question is asked, or there would be nothing to
        // give back.
        opener.focus();
        void ask();
        cancel.focus();
        end();
        expect(document.activeElement).toBe(focused);
      }
    }
  });

  test('the back key closes only the topmost; a held Enter, one on "Cancel" or a click on the card publishes nothing', () => {
    const { calls, ports } = setUp();
    const back = () => view.handleEditorSessionDialogBack(document, keyDown('Escape'), ports);
    // With no dialog open the key is not taken and no handler runs.
    expect(back()).toBe(false);
    const publish = byId('editor-publish-world-dialog');
    // Publish and exit are both open, and a single back key must reach publish alone.
    for (const dialog of [publish, byId('editor-exit-dialog')]) dialog.classList.add('open');
    expect(back()).toBe(true);
    byId('world-confirm-dialog-body').click();
    // Three Enters: a repeated one is ignored, one on the cancel button clicks it, and one on the
    // dialog itself confirms.
    publish.dispatchEvent(keyDown('Enter', true));
    byId('btn-publish-world-cancel').dispatchEvent(keyDown('Enter'));
    publish.dispatchEvent(keyDown('Enter'));
    // Hides the key helper of the same name for the rest of this test; this one sends a
    // pointerdown.
    const press = (target: HTMLElement) => target.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    // The click of a press that began on the card and ended beside it.
    press(byId('world-confirm-dialog-body'));
    publish.click();
    // In order: the back key, Enter on the cancel button, and Enter on the dialog. The clicks on
    // and from the card added nothing.
    expect(calls.slice(1)).toEqual(['publish false', 'publish false', 'publish true']);
    press(publish);
    publish.click();
    // Skips "translate" and the three answers above. A press and click that both land on the
    // backdrop decline.
    expect(calls.slice(4)).toEqual(['publish false']);
  });

  test('the notice holds the keys, and gives the first focus back', () => {
    const opener = document.body.appendChild(document.createElement('button'));
    opener.focus();
    view.showEditorNotice(document, 'first');
    // Opened over the first notice, whose button has the focus by now. The opener must still be
    // the one remembered.
    view.showEditorNotice(document, '<b>second</b>');
    // The markup shows as typed, since the message goes in as text.
    expect(byId('editor-notice-body').textContent).toBe('<b>second</b>');
    // The repeated Enter must not close the notice; the Tab after it then moves from the OK button
    // to the close button.
    press('Enter', true);
    press('Tab');
    expect(document.activeElement?.id).toBe('btn-editor-notice-close');
    press('Enter');
    expect(document.activeElement).toBe(opener);
    expect([isOpen('editor-notice-dialog'), press('x')]).toEqual([false, true]);
  });
});

describe('the action dialog', () => {
  const choices = ['discard', 'save'].map((value) => ({ value, label: value }));
  // The focus starts on index 1, "save".
  const question = { title: 'Leave?', message: '', closeLabel: 'Cancel', choices, focus: 1 };

  // From "save" the right arrow wraps to "discard", (1 + 1 + 2) % 2 = 0. Tab goes round three
  // stops with the close button first, so (2 + 1 + 3) % 3 = 0 lands there and Enter answers null.
  test.each([
    [['Enter'], 'save'],
    [['ArrowRight', ' '], 'discard'],
    [['Tab', 'Enter'], null],
    [['Backspace'], null],
  ])('%j answers %s, and frees the screen behind', async (keys, expected) => {
    const dialog = createEditorActionDialog({ document, window });
    const owner = document.body.appendChild(document.createElement('div'));
    const answer = dialog.ask({ ...question, owner });
    // The card is mounted only after the wait for the sheet, so the keys have to hold off until
    // then.
    await vi.waitUntil(dialog.isOpen);
    expect([owner.inert, press('x')]).toEqual([true, false]);
    for (const key of keys) press(key);
    expect([await answer, owner.inert, press('x')]).toEqual([expected, false, true]);
  });

  test('a newer question drops one that still waits', async () => {
    const dialog = createEditorActionDialog({ document, window });
    // Both are asked before either resumes, so the first is overtaken while waiting and answers
    // null without being shown.
    const answers = Promise.all([dialog.ask(question), dialog.ask(question)]);
    await vi.waitUntil(dialog.isOpen);
    dialog.close('outside');
    expect([await answers, byId('editor-action-dialog')]).toEqual([[null, 'outside'], null]);
  });
});
