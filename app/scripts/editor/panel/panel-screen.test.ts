// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, type Mock, vi } from 'vitest';
import type { EditorWorld } from '../document/types';
import * as controllerModule from './panel-screen-controller';
import { createEditorPanelScreenRuntimePorts } from './panel-screen-ports';
import { createEditorPanelViewSession, type EditorPanelViewSession } from './panel-view-session';

/**
 * Each name becomes a spy in setUp. Ports that must answer with a value or reach the session are
 * written out there instead.
 */
const ACTIONS = [
  'markDirty',
  'refreshWorldAppearance',
  'switchTab',
  'setReadOnly',
  'withdrawWorld',
  'closeEditor',
  'openWorldSettings',
  'playLevel',
  'showTutorial',
  'closeTutorial',
  'setTutorialStep',
  'cycleLanguage',
  'cycleEditScope',
  'toggleSecretMode',
  'undo',
  'redo',
  'clearBoard',
  'deleteLevel',
  'moveBoard',
  'addLevel',
  'save',
  'discard',
  'syncReadOnlyPopover',
  'initJsonDropImport',
  'installActionTooltipListeners',
  'applyI18n',
  'selectWorldAssetOption',
  'onKey',
  'destroyWizard',
] as const;
/**
 * The accent in the second name lets the search cases prove that a plain 'cafe' finds it. Keys not
 * listed here translate to themselves.
 */
const NAMES: Record<string, string> = { 'assetPack.base': 'Ancient ruins', 'assetPack.random': 'Café' };

const button = (id: string) => document.getElementById(id) as HTMLButtonElement;

/**
 * Wires the real ports, controller and view session together over spies, so a test acts on actual
 * buttons and then looks at which actions ran.
 */
function setUp() {
  const spies = Object.fromEntries(ACTIONS.map((name) => [name, vi.fn()])) as Record<
    (typeof ACTIONS)[number],
    Mock
  >;
  const world: EditorWorld = { worldId: 'w', levels: [] };
  // Stands for both the document and the interaction state, so a test changes one object and the
  // ports see it at their next call. Its now is a clock moved by hand.
  const editor = {
    currentWorld: world,
    dirty: false,
    readOnly: false,
    admin: false,
    moderationEditing: false,
    playtest: false,
    now: 1000,
  };
  const ports = createEditorPanelScreenRuntimePorts({
    document,
    rectToBodyRect: (rect) => rect,
    wizardDependencies: () => null,
    state: {
      saveProgress: { isSaving: () => false },
      editorDocument: editor,
      interaction: editor,
      panelNavigation: { currentLevel: null },
      tutorial: () => ({ stepIndex: 2, stepCount: 3 }),
      releaseConfigPanel: vi.fn(),
    },
    actions: {
      ...spies,
      isReadOnly: () => editor.readOnly,
      isAdminSupervision: () => editor.admin,
      isCampaignMode: () => false,
      isPlaytest: () => editor.playtest,
      communityAssetUrl: (path) => path,
      translate: (key) => NAMES[key] ?? key,
      // The session is declared further down. That works because this function runs only during
      // ensure, when the session exists.
      bindKeyboard: () => session.bindKeyboard(),
      footerAction: (event, action) => session.footerAction(event, action, editor.now),
      renderWorldAssetOptions(group) {
        group.innerHTML =
          '<button id="random" data-asset-pack="random"></button><button id="base" data-asset-pack="base"></button>';
      },
      loadMissionTools: async () => ({
        mountMissionWizardView: vi.fn(),
        releaseMissionWizardView: vi.fn(),
        installMissionWizard: () => ({ close() {}, destroy: spies.destroyWizard }),
        createEditorMissionDrag: vi.fn(),
      }),
    },
  });
  // Hands over the module already imported, through a spy that counts how often the session asks
  // for it.
  const load = vi.fn(async () => controllerModule);
  const session: EditorPanelViewSession = createEditorPanelViewSession({
    load,
    create: (module) => module.createEditorPanelScreenController(ports),
    keyboardBindings: () => [[document, 'keydown', spies.onKey]],
  });
  return { ...spies, world, editor, session, load, update: () => session.current()?.updateActionButtons() };
}

// The section is appended to start-screen, so each test needs that element, and replacing the body
// removes the screen of the test before.
beforeEach(() => {
  document.body.innerHTML = '<div id="start-screen"></div>';
});

describe('a visit', () => {
  // Both openings start before the module arrives and must share one load. The second key press
  // comes after the release, so a count of one shows that the key was bound once and let go again.
  it('loads once for two openings, and binds its keys once until it ends', async () => {
    const { session, load, onKey } = setUp();
    const [first, second] = await Promise.all([session.ensure(), session.ensure()]);
    expect(first?.id).toBe('editor-screen');
    expect(second).toBe(first);
    expect(load).toHaveBeenCalledOnce();
    document.dispatchEvent(new KeyboardEvent('keydown'));
    session.release();
    document.dispatchEvent(new KeyboardEvent('keydown'));
    expect(onKey).toHaveBeenCalledOnce();
  });

  // The release comes before the load settles, so the waiting call finds an outdated token and
  // creates no controller.
  it('leaves nothing behind when it ends while loading', async () => {
    const { session } = setUp();
    const opening = session.ensure();
    session.release();
    expect(await opening).toBeNull();
    expect(session.current()).toBeNull();
    expect(document.getElementById('editor-screen')).toBeNull();
  });

  // The first removal is due 600 ms after the release. Opening again at 300 ms cancels it, and the
  // next 700 ms pass that moment with the section still there. One undo for one click shows that
  // the controls were not bound again by the new controller. The last release is left to run its
  // full 600 ms.
  it('takes over a fading screen without binding it twice, and removes it at last', async () => {
    vi.useFakeTimers();
    const { session, undo } = setUp();
    const section = await session.ensure();
    session.release();
    vi.advanceTimersByTime(300);
    expect(await session.ensure()).toBe(section);
    vi.advanceTimersByTime(700);
    button('btn-editor-undo').click();
    expect(undo).toHaveBeenCalledOnce();
    session.release();
    vi.advanceTimersByTime(600);
    vi.useRealTimers();
    expect(section?.isConnected).toBe(false);
  });
});

describe('the controls', () => {
  it('hold the page while something is unsaved', async () => {
    const { session, editor } = setUp();
    // dispatchEvent returns false once a listener has cancelled the event, so the negation reads
    // as held. The event has to be cancelable for that to work.
    const isHeld = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
    await session.ensure();
    const clean = isHeld();
    editor.dirty = true;
    const unsaved = isHeld();
    session.release();
    expect([clean, unsaved, isHeld()]).toEqual([false, true, false]);
  });

  // The first round is at 1200 with nothing changed, so the button is disabled. At 1400 the
  // pointer release saves and the click, 0 ms later, is dropped as its repeat. At 1600 the gap of
  // 200 exceeds the 180 ms window and a second save runs, giving two in all.
  it('save once for each press, and only what has changed', async () => {
    const { session, editor, update, save } = setUp();
    await session.ensure();
    for (const dirty of [false, true, true]) {
      editor.dirty = dirty;
      editor.now += 200;
      update();
      button('btn-editor-save').dispatchEvent(new PointerEvent('pointerup'));
      button('btn-editor-save').click();
    }
    expect(save).toHaveBeenCalledTimes(2);
  });

  // The world is unsaved, so Save is enabled and only the running test can be what stops it. Once
  // that ends, the back button works again without another update.
  it("take no press while a level's test is on its way", async () => {
    const { session, editor, closeEditor, save, update } = setUp();
    await session.ensure();
    Object.assign(editor, { dirty: true, playtest: true });
    update();
    button('btn-editor-volver').click();
    button('btn-editor-save').dispatchEvent(new PointerEvent('pointerup', { bubbles: true }));
    expect([closeEditor, save].map((action) => action.mock.calls.length)).toEqual([0, 0]);
    editor.playtest = false;
    button('btn-editor-volver').click();
    expect(closeEditor).toHaveBeenCalledOnce();
  });

  // The first press asks for editing without supervision and must change nothing. The same press
  // by an administrator switches moderation on, and the readonly action then returns to read-only
  // while keeping unsaved changes. Over the three presses the world is withdrawn once.
  it('let only a supervising administrator moderate', async () => {
    const { session, editor, withdrawWorld, setReadOnly } = setUp();
    await session.ensure();
    const wayOut = button('btn-editor-withdraw-world');
    wayOut.dataset.readonlyAction = 'edit';
    wayOut.click();
    expect(editor.moderationEditing).toBe(false);
    editor.admin = true;
    wayOut.click();
    expect(editor.moderationEditing).toBe(true);
    wayOut.dataset.readonlyAction = 'readonly';
    wayOut.click();
    expect(setReadOnly).toHaveBeenLastCalledWith(true, { preserveDirty: true });
    expect(withdrawWorld).toHaveBeenCalledOnce();
  });

  // The world starts without a pack of its own, and pressing base must not count as a change. Of
  // the two presses only random marks the world as unsaved.
  it('repaint the world once for a new art pack, and not for its own', async () => {
    const { session, world, update, markDirty, refreshWorldAppearance } = setUp();
    await session.ensure();
    update();
    button('base').click();
    button('random').click();
    update();
    expect(world.assetPack).toBe('random');
    expect(markDirty).toHaveBeenCalledOnce();
    expect(refreshWorldAppearance).toHaveBeenCalledTimes(2);
  });

  it.each([
    ['RUINS anc', ['base']],
    ['cafe', ['random']],
    ['ruíns', ['base']],
    ['moon', []],
  ])('find art packs by "%s", from the first one on', async (text, found) => {
    // The cases cover capitals, words in a different order and accents on either side: 'RUINS anc'
    // and 'ruíns' both find Ancient ruins.
    const { session, update } = setUp();
    await session.ensure();
    update();
    // Scrolled down first, so that the return to 0 can be seen.
    button('editor-asset-packs').scrollTop = 300;
    button('editor-asset-search').value = text;
    button('editor-asset-search').dispatchEvent(new Event('input'));
    expect(['random', 'base'].filter((id) => !button(id).hidden)).toEqual(found);
    expect(button('editor-asset-packs').scrollTop).toBe(0);
    // The message loses its hidden attribute only for 'moon', the case with no result.
    expect(document.querySelector('.editor-asset-empty')?.hasAttribute('hidden')).toBe(found.length > 0);
  });
});
