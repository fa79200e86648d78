// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { openDocument, smallWorld } from './document.fixture';

it('undoes, redoes, and is clean whenever the design is the saved one', () => {
  const { history, session, screen, place, boards } = openDocument();
  place('13,1', 'bomb');
  // Moving to another level is no step, but undo returns to the level where the edit was made.
  screen.levelId = 'b';
  history.undo();
  expect([session.dirty, history.canUndo(), screen.levelId]).toEqual([false, false, 'a']);
  history.redo();
  expect([session.dirty, boards.boardCells('a')['13,1']]).toEqual([true, 'bomb']);
  screen.levelId = 'a';
  place('13,1', null);
  // Erasing the bomb by hand leads back to the saved design, so the world is clean although there
  // are steps to undo.
  expect(session.dirty).toBe(false);
  history.undo();
  place('13,2', 'bomb');
  // A new edit after an undo discards what could be redone.
  expect(history.canRedo()).toBe(false);
});

it('is clean when what was undone after a save is put back by hand', () => {
  const { history, session, place } = openDocument({ ...smallWorld(), updatedAt: 1 });
  place('13,1', 'bomb');
  // Imitates a save that stamps the world. The step recorded earlier still holds the old stamp,
  // which must not count as a change.
  Object.assign(session.currentWorld ?? {}, { updatedAt: 2 });
  session.markSaved();
  history.syncCurrentSnapshot();
  history.undo();
  // The saved design now holds the bomb, so the undone one differs from it.
  expect(session.dirty).toBe(true);
  place('13,1', 'bomb');
  expect(session.dirty).toBe(false);
});

// Without a group, 81 changes record 81 earlier states, and the limit of 80 drops the oldest, the
// one without `fallMs`. Undo therefore ends at 1. As a group only the state before the first
// change is recorded, so one undo reaches undefined.
it.each([
  [false, 1],
  [true, undefined],
])('keeps 80 steps, a group being one (grouped: %s)', (grouped, oldest) => {
  const { history, levels } = openDocument();
  if (grouped) history.beginGroup();
  for (let fallMs = 1; fallMs <= 81; fallMs++) {
    levels()[0].fallMs = fallMs;
    history.markDirty();
  }
  history.endGroup();
  let steps = 0;
  for (; history.canUndo(); steps++) history.undo();
  expect([steps, levels()[0].fallMs]).toEqual([grouped ? 1 : 80, oldest]);
});

it('keeps what can be redone when a slider is touched, but not moved', () => {
  const { history, place, boards } = openDocument();
  place('13,1', 'bomb');
  history.undo();
  // The group ends with the design it began with, so no step is recorded and the redo stack
  // survives.
  history.beginGroup();
  history.markDirty();
  history.endGroup();
  expect(history.canUndo()).toBe(false);
  history.redo();
  expect(boards.boardCells('a')['13,1']).toBe('bomb');
});

it('never takes back stored settings, in whatever order they were added', () => {
  const { history, session, place } = openDocument();
  const imported = { name: { sourceLanguage: 'en', values: { en: 'Old' } } } as const;
  // Set before the edit, so that the recorded step carries the old text.
  session.currentWorld!._textEdits = imported;
  place('13,1', 'bomb');
  const settings = { mapCustom: true, assetPack: 'base', isPublic: false, name: 'New' };
  Object.assign(session.currentWorld ?? {}, settings);
  delete session.currentWorld?._textEdits;
  session.commitMetadata('w');
  // Rewrites the recorded steps too. Without it the undo loop below would bring back the settings
  // from before the save.
  history.syncSavedWorldMetadata();
  history.syncCurrentSnapshot();
  place('13,1', null);
  expect(session.dirty).toBe(false);
  // Goes through all steps, since each of them must carry the saved settings.
  while (history.canUndo()) history.undo();
  expect(session.currentWorld).toMatchObject(settings);
  expect(session.currentWorld).not.toHaveProperty('_textEdits');
  expect(session.dirty).toBe(false);
});

it('takes its keys only on a writable level screen', () => {
  const { history, screen } = openDocument();
  const press = (key: string, more = {}) =>
    history.handleShortcut(new KeyboardEvent('keydown', { key, ctrlKey: true, ...more }));
  // The page has no level screen yet, so the key is left alone.
  expect(press('z')).toBe(false);
  document.body.innerHTML = '<div id="start-screen" class="level-open"></div>';
  // Nothing has been edited, so the keys are taken even when there is no step to go to.
  expect([press('z'), press('Z', { shiftKey: true }), press('y')]).toEqual([true, true, true]);
  expect([press('y', { shiftKey: true }), press('z', { altKey: true })]).toEqual([false, false]);
  screen.readOnly = true;
  expect(press('z')).toBe(false);
});
