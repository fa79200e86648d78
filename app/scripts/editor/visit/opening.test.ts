// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest';
import { nothing, smallWorld } from '../document/document.fixture';
import { sameEditorDesign } from '../document/records';
import { createEditorDocumentSession } from '../document/session';
import { createEditorSessionGeneration } from '../panel/session-generation';
import { createEditorLevelEntrySession } from './level-entry';
import { createEditorLevelScreenController, type LevelOpeningPorts } from './screen-controller';

const done = async () => true;
const marks = () => document.getElementById('start-screen')?.className;

/**
 * Joins a real document session, screen controller and entry session, with stubs for the rest. The
 * overrides replace single opening ports, while `campaign` only sets what `isCampaignMode`
 * answers.
 */
function openEditor({
  campaign = false,
  ...overrides
}: Partial<LevelOpeningPorts> & { campaign?: boolean } = {}) {
  // The page as the worlds screen leaves it. `marks` reads this class list back to tell which
  // screen is shown.
  document.body.innerHTML = '<div id="start-screen" class="editor-open worlds-open"></div>';
  const editorDocument = createEditorDocumentSession();
  let covers = 0;
  // `begin` numbers the covers from 1, so a test can tell which opening finished or cancelled its
  // own.
  const cover = { begin: () => ++covers, finish: vi.fn(async () => {}), cancel: vi.fn() };
  const seen = {
    initViews: vi.fn(),
    setReadOnly: vi.fn(),
    selectLevel: vi.fn(),
    scheduleTutorial: vi.fn(),
    loadWorld: vi.fn<LevelOpeningPorts['loadWorld']>(async (worldId) => {
      editorDocument.load({ ...smallWorld(), isPublic: true }, worldId, 'ana');
      // Sets the saved snapshot to the world as loaded, so that a later difference comes from the
      // opening itself.
      editorDocument.markSaved();
      return true;
    }),
  };
  const screen = createEditorLevelScreenController({
    document,
    editorDocument,
    cover,
    // The global is looked up at each call, so a test's fake timers are the ones used.
    startTimeout: (step, ms) => Number(setTimeout(step, ms)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    AbortSource: AbortController,
    session: createEditorSessionGeneration(),
    translate: (key) => key,
    isCampaignMode: () => campaign,
    settleCampaignLanguage: nothing,
    opening: {
      ...seen,
      ensureDialogs: nothing,
      ensurePanelView: done,
      setAdminWrite: nothing,
      resetHeaderMap: nothing,
      beginCampaignLanguage: nothing,
      nextPaint: done,
      setCampaignWorldNum: nothing,
      preloadArt: done,
      showHeaderMap: done,
      worldName: () => '',
      drawWorld: nothing,
      updateSliderWarnings: nothing,
      ...overrides,
    },
    closing: {
      resetControllerNavigation: nothing,
      releaseListAndHeader: nothing,
      endGestures: nothing,
      releaseInteractions: nothing,
      releaseBoardEffects: nothing,
      closeGuidesAndTutorial: nothing,
      deselectLevel: nothing,
      clearModel: editorDocument.release,
      forgetRecentBlocks: nothing,
      forgetPlaytests: nothing,
      releaseViews: nothing,
      releaseHelpers: nothing,
      // Any call to it fails, so no test here can come to rely on a reloaded list.
      reloadWorlds: () => Promise.reject(new Error('offline')),
    },
  });
  const releaseStyles = vi.fn();
  const entry = createEditorLevelEntrySession({
    releaseStyles,
    ensureTutorial: done,
    ensureControllers: done,
    activateTutorial: nothing,
    openScreen: screen.open,
    // With no worlds screen to keep the style sheets, a failed open releases them if it is still
    // the latest one.
    hasWorldsLifecycle: () => false,
    closeScreen: screen.close,
  });
  return { ...seen, entry, cover, editorDocument, releaseStyles };
}

describe('opening a level', () => {
  it.each([false, true])(
    'shows the first level; a public world is editable in campaign mode: %s',
    async (campaign) => {
      const { entry, cover, setReadOnly, selectLevel, scheduleTutorial } = openEditor({ campaign });
      expect(await entry.open('w', 'ana')).toBe(true);
      expect(marks()).toBe('editor-open level-open');
      // The loaded world is public: outside campaign mode the last call must be `true`, in
      // campaign mode `false`.
      expect(setReadOnly).toHaveBeenLastCalledWith(!campaign);
      expect(selectLevel).toHaveBeenCalledWith({ worldId: 'w', levelId: 'a' });
      expect(cover.finish).toHaveBeenCalledWith(1, { minVisibleMs: 280, showReady: false });
      expect(scheduleTutorial).toHaveBeenCalledOnce();
    },
  );

  it("doesn't count an official world's number as an edit", async () => {
    const { entry, editorDocument } = openEditor({ campaign: true });
    await entry.open('w', 'campaign', 4);
    expect(editorDocument.currentWorld).toMatchObject({ world: 4, _campaignWorldNum: 4 });
    // The number 4 now stands in two fields of the world, yet both captures must count as the same
    // design, or a world just opened would look edited.
    expect(sameEditorDesign(editorDocument.capture(), editorDocument.savedSnapshot())).toBe(true);
  });

  it('takes a preview world only while the trailer is captured', async () => {
    const { entry, loadWorld, scheduleTutorial } = openEditor();
    const previewWorld = smallWorld();
    await entry.open('w', null, null, { previewWorld });
    document.body.classList.add('trailer-capture-mode');
    await entry.open('w', null, null, { previewWorld });
    // The body outlives the test, and `openEditor` replaces only its content, so the class would
    // leak into the tests that follow.
    document.body.className = '';
    // Both calls pass the preview world. Without the class on the body it is turned into null
    // before it gets to `loadWorld`.
    expect(loadWorld.mock.calls.map(([, , options]) => options?.previewWorld)).toEqual([null, previewWorld]);
    expect(scheduleTutorial).toHaveBeenCalledOnce();
  });

  it("returns to the worlds when the world can't be loaded", async () => {
    const { entry, cover, releaseStyles } = openEditor({ loadWorld: async () => false });
    expect(await entry.open('w')).toBe(false);
    expect(marks()).toBe('editor-open worlds-open');
    expect(cover.cancel).toHaveBeenCalledWith(1);
    expect(releaseStyles).toHaveBeenCalledOnce();
  });

  it('opens without pictures that never come', async () => {
    vi.useFakeTimers();
    // Neither settles nor rejects, so only a time limit in the controller can carry the opening
    // past it.
    const never = () => new Promise<never>(() => {});
    const { entry, selectLevel, cover } = openEditor({ preloadArt: never, showHeaderMap: never });
    const opening = entry.open('w');
    await vi.runAllTimersAsync();
    vi.useRealTimers();
    expect([await opening, selectLevel.mock.calls.length, cover.finish.mock.calls.length]).toEqual([
      true,
      1,
      1,
    ]);
  });

  it.each(['initViews', 'drawWorld'])('ends the cover when %s fails', async (step) => {
    // Throws at once inside the named step. `JSON.parse` returns `any`, so the same stub fits both
    // ports.
    const { entry, cover } = openEditor({ [step]: () => JSON.parse('{') });
    await expect(entry.open('w')).rejects.toThrow();
    expect(cover.finish).toHaveBeenCalledOnce();
    expect(marks()).not.toContain('editor-loading');
  });

  it('stops at once when it was closed before the first paint', async () => {
    // `entry` is read only when the paint is awaited, long after it was assigned. The written
    // return type keeps TypeScript from inferring the type of `entry` from itself.
    const { entry, cover, initViews } = openEditor({ nextPaint: async (): Promise<void> => entry.close() });
    // The screen controller answers undefined for an opening that was cut short, and the entry
    // session passes that on. False here would mean that the world could not be opened.
    expect(await entry.open('w')).toBeUndefined();
    expect(initViews).not.toHaveBeenCalled();
    expect(cover.cancel).toHaveBeenCalledWith(1);
  });

  it('shows only the second of two worlds, and keeps the sheets for it', async () => {
    const preloadArt = vi
      .fn<LevelOpeningPorts['preloadArt']>(done)
      .mockImplementationOnce(
        (_world, _number, signal) => new Promise((stop) => signal.addEventListener('abort', stop)),
      );
    const { entry, cover, selectLevel, releaseStyles } = openEditor({ preloadArt });
    const first = entry.open('one');
    // Makes sure that the first opening is in the middle of its work before the second one starts.
    await vi.waitFor(() => expect(preloadArt).toHaveBeenCalled());

    expect(await Promise.all([first, entry.open('two')])).toEqual([undefined, true]);
    expect(selectLevel.mock.calls).toEqual([[{ worldId: 'two', levelId: 'a' }]]);
    expect(cover.cancel.mock.calls).toEqual([[1]]);
    // The first visit ends without a world, but by then the latest open is 2 and not 1, so its
    // failure leaves the sheets alone.
    expect(releaseStyles).not.toHaveBeenCalled();
  });

  it('shows nothing when the visit ended while its modules loaded', async () => {
    const { entry } = openEditor();
    const opening = entry.open('w');
    // Runs while `open` still waits for the controllers. The generation goes from 1 to 2, visit 1
    // is no longer current, and the screen is never asked to open.
    entry.invalidate();
    expect(await opening).toBe(false);
    expect(marks()).toBe('editor-open worlds-open');
  });
});
