// @vitest-environment happy-dom
import { expect, it, onTestFinished, vi } from 'vitest';
import { mountEditorSessionDialogsView } from '../dialogs/session-dialogs-view';
import { nothing, openDocument } from '../document/document.fixture';
import { prepareEditorTextSave, setEditorLocalizedText } from '../document/text-edits';
import { mountEditorPanelView } from '../panel/panel-view';
import { createEditorJsonImportLifecycle } from './lifecycle';
import { packageLevel, roundSpecialSpawnPercent, worldPackage } from './package.fixture';
import { createEditorJsonImportRuntimePorts } from './runtime-ports';

const byId = (id: string) => document.getElementById(id)!;
const isOpen = () => byId('editor-json-import-dialog').classList.contains('open');
/**
 * The dialog opens only after the file's text and the parser module have loaded, so tests poll for
 * it. The timeout leaves room for a slow first import, and a dialog that stays shut fails the
 * test.
 */
const untilOpen = () => vi.waitUntil(isOpen, { timeout: 30_000 });
const press = (key: string) => document.dispatchEvent(new KeyboardEvent('keydown', { key }));
/**
 * The upper-case extension means that a test reaching the review also needs the name to be
 * accepted whatever its case.
 */
const fileOf = (payload: unknown) => new File([JSON.stringify(payload)], 'WORLD.JSON');

/**
 * A plain event gets just the two transfer fields that the drop code reads. It must be cancelable,
 * or defaultPrevented would stay false, and it is returned so that a test can look at that flag.
 */
function drag(type: string, ...files: File[]) {
  const event = new Event(type, { bubbles: true, cancelable: true });
  byId('editor-screen').dispatchEvent(Object.assign(event, { dataTransfer: { types: ['Files'], files } }));
  return event;
}

/**
 * Builds a fresh level screen with the real panel, dialogs and document session, and leaves init
 * to the test. The frame request returns an id without calling back, so nothing that waits for a
 * frame runs here.
 */
function visit({ admin = true } = {}) {
  document.body.innerHTML = '<div id="start-screen" class="level-open"></div>';
  mountEditorPanelView(document);
  mountEditorSessionDialogsView(document);
  const editor = openDocument();
  const selectLevel = vi.fn();
  const ports = createEditorJsonImportRuntimePorts({
    document,
    platform: { AbortSource: AbortController, requestFrame: () => 1, cancelFrame: nothing },
    state: {
      mode: { campaign: false },
      editorDocument: editor.session,
      navigation: { currentLevel: null },
      sessionGeneration: { sequence: () => 1 },
    },
    actions: {
      isAdminModeActive: () => admin,
      isReadOnly: () => false,
      localizedContentText: String,
      translate: (key) => key,
      markDirty: () => editor.history.markDirty(),
      renderLevels: nothing,
      selectLevel,
      worldName: (world) => String(world.name),
      language: () => 'en',
      applyAccent: nothing,
      applyBiome: nothing,
      openFile: () => false,
      isBackActionKey: ({ key }) => key === 'Escape',
      roundSpecialSpawnPercent,
    },
  });
  // The spy still calls the real loader, so a test can parse a package and also tell whether the
  // parser was asked for at all.
  const loadParserModule = vi.fn(ports.lifecycle.loadParserModule);
  const lifecycle = createEditorJsonImportLifecycle({ ...ports.lifecycle, loadParserModule });
  // The tests share one document, so listeners left on it by one visit would also answer the drops
  // of the next.
  onTestFinished(lifecycle.release);
  return { ...editor, lifecycle, selectLevel, loadParserModule };
}

it('replaces the world after asking, as one step that can be undone', async () => {
  const { lifecycle, session, history, selectLevel } = visit();
  await lifecycle.init();
  const before = session.capture();
  // Both ids are names that plain objects inherit, so a lookup that doesn't tell own keys from
  // inherited ones would take them for existing levels. The markup in the title must come out as
  // text.
  const levels = [
    packageLevel({ id: 'toString', title: '<img src=x>' }),
    packageLevel({ id: 'constructor' }),
  ];
  drag('drop', fileOf(worldPackage({ levels, create: { name: '<b>New' } })));
  await untilOpen();
  expect(byId('editor-json-import-title').textContent).toBe('<b>New');
  expect(document.querySelector('.editor-json-import-level-name')?.textContent).toBe('<img src=x>');
  // Opening the review must leave the session as it was; the world changes only on Enter.
  expect(session.capture()).toEqual(before);

  // Nothing is awaited after the key, so the replacement has to be finished when the key event
  // returns.
  press('Enter');
  expect(Object.keys(session.cells)).toEqual(['toString', 'constructor']);
  expect([isOpen(), session.dirty, session.currentWorld?.name]).toEqual([false, true, '<b>New']);
  expect(selectLevel).toHaveBeenCalledWith('w', 'toString');
  history.undo();
  expect(session.capture()).toEqual(before);
});

it.each([
  ['levels', worldPackage()],
  ['error', {}],
])('shows the %s of the next package from the beginning', async (part, content) => {
  const { lifecycle } = visit();
  await lifecycle.init();
  const list = byId(`editor-json-import-${part}`);
  let top = 0;
  // As in a browser, what isn't shown doesn't scroll.
  Object.defineProperty(list, 'scrollTop', {
    // Writes are ignored while the dialog is closed. The first round leaves 300 behind, so the
    // second reads 0 only if the position is reset after opening; a reset made before that would
    // be lost.
    get: () => top,
    set(value) {
      if (isOpen()) top = value;
    },
  });
  for (const _package of ['first', 'next']) {
    drag('drop', fileOf(content));
    await untilOpen();
    expect([list.hidden, list.scrollTop]).toEqual([false, 0]);
    list.scrollTop = 300;
    press('Escape');
  }
});

it('saves its texts in the language of the import, whatever the editor shows by then', async () => {
  const { lifecycle, session } = visit();
  await lifecycle.init();
  const levels = [packageLevel({ title: 'Oak', hint: 'Dig', coopConfig: { hint: 'Share' } })];
  drag('drop', fileOf(worldPackage({ levels, create: { name: 'Woods' } })));
  await untilOpen();
  press('Enter');
  const world = session.currentWorld!;
  const level = world.levels![0]!;
  // The port reports 'en' as the language, so the imported 'Oak' has to be held as English by now.
  // If it weren't, the Spanish edit would replace it or leave it without a language.
  setEditorLocalizedText(level, 'title', 'Roble', 'es');
  expect(level.title).toEqual({ en: 'Oak', es: 'Roble' });
  expect(prepareEditorTextSave(world).textEdits.map(({ field, values }) => [field, values])).toEqual([
    ['name', { en: 'Woods' }],
    ['title', { en: 'Oak', es: 'Roble' }],
    ['hint', { en: 'Dig' }],
    ['hint', { en: 'Share' }],
  ]);
});

// The second file is 2 × 1024 × 1024 + 1 bytes, one more than the limit. The blank name of the
// third counts as empty, which only the parser can find out.
it.each([
  ['Select a single .json file.', [fileOf({}), fileOf({})]],
  ['File is larger than 2 MB.', [new File([' '.repeat(2_097_153)], 'a.json')]],
  ['create.name cannot be empty', [fileOf(worldPackage({ create: { name: ' ' } }))]],
])('changes nothing and says: %s', async (message, files) => {
  const { lifecycle, session } = visit();
  await lifecycle.init();
  byId('btn-editor-import-json').focus();
  drag('drop', ...files);
  await untilOpen();
  expect(byId('editor-json-import-error').textContent).toBe(`editor.jsonImportInvalid\n${message}`);
  // Enter has to close an error even with Cancel focused, leave the session unchanged and give the
  // focus back to the button that held it before the drop.
  byId('btn-json-import-cancel').focus();
  press('Enter');
  expect([isOpen(), session.dirty]).toEqual([false, false]);
  expect(document.activeElement).toBe(byId('btn-editor-import-json'));
});

it('drops a file that arrives after the level screen was left', async () => {
  const { lifecycle, loadParserModule } = visit();
  await lifecycle.init();
  // The text is ready at once, but code awaiting it resumes only after the current synchronous
  // code. The class is therefore gone before the import goes on, and the immediate lets that work
  // finish before the checks.
  const text = Promise.resolve(JSON.stringify(worldPackage()));
  drag('drop', Object.assign(fileOf({}), { text: () => text }));
  byId('start-screen').classList.remove('level-open');
  await new Promise(setImmediate);
  expect(loadParserModule).not.toHaveBeenCalled();
  expect(isOpen()).toBe(false);
});

it('takes no file while another dialog or the tutorial is open', async () => {
  const { lifecycle, loadParserModule } = visit();
  await lifecycle.init();
  drag('dragenter');
  byId('editor-exit-dialog').classList.add('open');
  // The enter raised the count to 1 and the dialog then forbade imports. A leave has to count even
  // so, or the highlight would stay on.
  drag('dragleave');
  expect(byId('editor-screen').classList.contains('json-import-drag')).toBe(false);
  expect(drag('drop', fileOf(worldPackage())).defaultPrevented).toBe(true);
  byId('editor-exit-dialog').classList.remove('open');
  byId('editor-tutorial-layer').hidden = false;
  drag('drop', fileOf(worldPackage()));
  // The layer is hidden again before any promise settles, so only a check made during the drop
  // itself can have turned the file away.
  byId('editor-tutorial-layer').hidden = true;
  await new Promise(setImmediate);
  expect(loadParserModule).not.toHaveBeenCalled();
  drag('drop', fileOf(worldPackage()));
  await untilOpen();
});

it.each([true, false])(
  'keeps dragged files from the browser until it is released (admin: %s)',
  async (admin) => {
    const { lifecycle } = visit({ admin });
    // Both calls start before the modules arrive. The first sees that a later one has begun and
    // gives up, so a single controller listens.
    expect(await Promise.all([lifecycle.init(), lifecycle.init()])).toEqual([false, true]);
    drag('dragenter');
    drag('dragenter');
    expect(drag('dragleave').defaultPrevented).toBe(true);
    // For an admin two enters less one leave make 1, and the highlight stays. Otherwise enters
    // aren't counted and the leave is held at 0, yet the browser's default is still prevented.
    expect(byId('editor-screen').classList.contains('json-import-drag')).toBe(admin);
    lifecycle.release();
    expect(drag('dragenter').defaultPrevented).toBe(false);
    expect(byId('editor-screen').classList.contains('json-import-drag')).toBe(false);
  },
);
