// @vitest-environment happy-dom
import { afterEach, describe, expect, it, vi } from 'vitest';
import * as dialogsView from '../dialogs/session-dialogs-view';
import { nothing } from '../document/document.fixture';
import { createEditorExitDialogController } from './exit-dialog';
import { createEditorExitRuntime } from './exit-runtime';

// The tests share one page, so the dialogs must be removed before the next `openLevel` mounts its
// own.
afterEach(() => dialogsView.releaseEditorSessionDialogsView(document));

/**
 * Sets up a real dialog and a real exit runtime around a small fake level. By default it has
 * unsaved changes, its save succeeds, and its screen exists.
 */
function openLevel({
  dirty = true,
  saving = false,
  saves = true,
  editsMeanwhile = false,
  lobbyOpens = false,
  mounted = true,
} = {}) {
  // Shared by the dialog and the runtime, so a save or a discard in one is seen by the other.
  const state = { dirty, visit: 1 };
  const closeScreen = vi.fn();
  const releases = { releasePartialVisit: vi.fn(), releaseStyles: vi.fn() };
  const shared = { document, isSaving: () => saving, isDirty: () => state.dirty };
  const isBackKey = ({ key }: KeyboardEvent) => key === 'Escape';
  const dialog = createEditorExitDialogController({
    ...shared,
    defaultAction: nothing,
    setDirty: (value) => Object.assign(state, { dirty: value }),
    visit: () => state.visit,
    async save() {
      // Stands for the lobby taking the screen while the save runs: the number goes from 1 to 2,
      // and the dialog drops its action.
      if (lobbyOpens) state.visit++;
      // A successful save leaves the level clean, unless `editsMeanwhile` makes it dirty again. A
      // failed one leaves the flag as it was.
      if (saves) state.dirty = editsMeanwhile;
      return saves;
    },
  });
  const exit = createEditorExitRuntime({
    ...shared,
    ...releases,
    isBackKey,
    invalidateEntry: nothing,
    takeScreen: () => (mounted ? { close: closeScreen } : null),
    hasWorldsLifecycle: () => false,
    ensureDialogs: nothing,
    exitDialog: () => dialog,
    deleteDialog: () => null,
    dialogsView: () => dialogsView,
    closePublish: nothing,
    closeDelete: nothing,
  });
  const { root } = dialogsView.mountEditorSessionDialogsView(document);
  // The dialog confirms by clicking the selected button, so without these two listeners Enter
  // would have no effect.
  root.querySelector('#btn-exit-discard')?.addEventListener('click', dialog.discard);
  root.querySelector('#btn-exit-save')?.addEventListener('click', dialog.saveAndExit);

  // Offers each key to the back handling first and to the dialog only if that did not use it.
  async function press(keys: readonly string[]) {
    for (const key of keys) {
      const event = new KeyboardEvent('keydown', { key, cancelable: true });
      if (!exit.handleBack(event)) exit.handleKeydown(event);
    }
    // `saveAndExit` continues after an awaited save. A timer turn lets those promises finish
    // before anything is checked.
    await new Promise((done) => setTimeout(done));
  }
  return { ...releases, exit, state, closeScreen, press };
}

const isAsking = () => document.querySelector('#editor-exit-dialog.open') !== null;

describe('leaving the level screen', () => {
  // Each row gives the situation, the keys pressed and the outcome. In "there and back" the
  // selection goes from save to discard and back to save, so Enter tries the failing save and the
  // designer stays.
  it.each([
    ['a clean world', { dirty: false }, [], { left: true, dirty: false }],
    ['a save under way', { saving: true }, [], { left: false, dirty: true }],
    ['save and exit', {}, ['Enter'], { left: true, dirty: false }],
    ['a save that fails', { saves: false }, [' '], { left: false, dirty: true }],
    ['an edit during the save', { editsMeanwhile: true }, ['Enter'], { left: false, dirty: true }],
    ['the lobby during the save', { lobbyOpens: true }, ['Enter'], { left: false, dirty: false }],
    ['exit without saving', { saves: false }, ['ArrowLeft', 'Enter'], { left: true, dirty: false }],
    ['there and back', { saves: false }, ['ArrowLeft', 'Tab', 'Enter'], { left: false, dirty: true }],
    ['the back key', {}, ['Escape', 'Enter'], { left: false, dirty: true }],
  ])('%s', async (_, situation, keys, outcome) => {
    const { exit, state, closeScreen, press } = openLevel(situation);
    exit.close();
    // The rows without keys are those where no question should appear: nothing is unsaved, or a
    // save is running.
    expect(isAsking()).toBe(keys.length > 0);
    await press(keys);
    // Counting exactly one call also catches a screen that is closed twice.
    expect({ left: closeScreen.mock.calls.length === 1, dirty: state.dirty }).toEqual(outcome);
    expect(isAsking()).toBe(false);
  });

  // Escape must forget both the first action and the moved selection. Otherwise Enter would close
  // the screen or discard, where it should save and then switch worlds.
  it('runs the action that was asked for last, with "Save and exit" selected again', async () => {
    const { exit, closeScreen, press } = openLevel();
    const switchWorld = vi.fn();
    exit.close();
    await press(['ArrowRight', 'Escape']);
    exit.resolveUnsavedBefore(switchWorld);
    expect(document.querySelector('#editor-exit-dialog .editor-exit-kb-selected')?.id).toBe('btn-exit-save');
    await press(['Enter']);
    expect(switchWorld).toHaveBeenCalledOnce();
    expect(closeScreen).not.toHaveBeenCalled();
  });

  it('keeps the slider behind the question, which still has the focus, from moving', () => {
    const { exit } = openLevel();
    const isSpared = (key: string) => {
      const event = new KeyboardEvent('keydown', { key, cancelable: true });
      exit.handleKeydown(event);
      return event.defaultPrevented;
    };
    // F5 is the control case: it moves no slider, so it must keep its normal effect even while the
    // dialog is open.
    const keys = ['ArrowUp', 'ArrowDown', 'Home', 'PageDown', 'F5'];
    // With the dialog closed, no key may be held back, or sliders would stop working in normal
    // use.
    expect(keys.filter(isSpared)).toEqual([]);
    exit.close();
    expect(keys.filter(isSpared)).toEqual(['ArrowUp', 'ArrowDown', 'Home', 'PageDown']);
  });

  // With no screen to close, the runtime releases the partial visit itself, and the styles too, as
  // there is no worlds lifecycle here.
  it('releases a visit whose screen was never made', () => {
    const { exit, releasePartialVisit, releaseStyles } = openLevel({ mounted: false });
    exit.closeNow();
    expect(releasePartialVisit).toHaveBeenCalledOnce();
    expect(releaseStyles).toHaveBeenCalledOnce();
  });
});
