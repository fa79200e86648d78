/*
 * Runs one visit to the editor's level screen, from the moment the cover is asked for until the
 * worlds screen is back in front. Opening takes a new session generation, then goes through
 * dialogs, an empty screen, the world's document, its pictures and at last the drawing. After its
 * waits it checks that generation, so a run that was overtaken by another open or a close stops
 * without a result. Closing ends the generation first and then releases the parts in a fixed
 * order. The outside work goes through ports; what is kept here is the order and the timing.
 */
import { arrivesWithin } from '../../game/stage/arrival';
import type { GameplayTransitionController } from '../../game/stage/gameplay-transition';
import { setKeyedText } from '../../i18n/keyed-text';
import { showEditorPointerForKeyboard } from '../../input/input-mode-session';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { levelsOf } from '../document/records';
import type { EditorDocumentSession } from '../document/session';
import type { EditorId, EditorLevel, EditorLevelSelection, EditorWorld } from '../document/types';
import type { EditorSessionGeneration } from '../panel/session-generation';
import { buttonById } from '../persistence/buttons';
import type { EditorWorldDocumentService } from '../persistence/world-loading';

export interface LevelOpenOptions {
  /** The world comes from the administrators' moderation list. */
  adminWrite?: boolean;
  /** Shown instead of a stored world, and only while the trailer is captured. */
  previewWorld?: EditorWorld | null;
}

/** True when the world is shown, false when it can't be, nothing when another open or a close came first. */
export type OpenLevelScreen = (
  worldId: EditorId,
  userId?: string | null,
  campaignWorldNum?: number | null,
  options?: LevelOpenOptions,
) => Promise<boolean | undefined>;

export interface LevelOpeningPorts {
  ensureDialogs(): unknown;
  ensurePanelView(options: { isCurrent(): boolean }): Promise<unknown>;
  /** Every visit begins without moderation editing. */
  setAdminWrite(adminWrite: boolean): void;
  resetHeaderMap(): void;
  beginCampaignLanguage(): void;
  nextPaint(): Promise<unknown>;
  /** Builds grid and palette, and binds the column handles and the configuration tab. */
  initViews(): void;
  setReadOnly(readOnly: boolean): void;
  setCampaignWorldNum(worldNum: number | null): void;
  loadWorld: EditorWorldDocumentService['loadWorld'];
  preloadArt(world: EditorWorld, campaignWorldNum: number | null, signal: AbortSignal): Promise<unknown>;
  /**
   * Undefined stands for no header map view; open can await it all the same.
   */
  showHeaderMap(world: EditorWorld, campaignWorldNum: number | null): Promise<unknown> | undefined;
  worldName(world: EditorWorld): string;
  selectLevel(selection: EditorLevelSelection | null): void;
  /** Starts the history, and draws all of the screen for this level. */
  drawWorld(world: EditorWorld, level: EditorLevel | null): void;
  scheduleTutorial(): void;
  updateSliderWarnings(): void;
}

/** In the order in which a close runs them: each may still use what a later one releases. */
export interface LevelClosingPorts {
  resetControllerNavigation(): void;
  releaseListAndHeader(): void;
  endGestures(): void;
  releaseInteractions(): void;
  releaseBoardEffects(): void;
  closeGuidesAndTutorial(): void;
  deselectLevel(): void;
  clearModel(): void;
  forgetRecentBlocks(): void;
  forgetPlaytests(): void;
  releaseViews(): void;
  releaseHelpers(): void;
  reloadWorlds(): Promise<unknown> | undefined;
}

export interface EditorLevelScreenPorts
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  /**
   * Handed in as a class, because each open constructs an abort source of its own.
   */
  AbortSource: typeof AbortController;
  session: EditorSessionGeneration;
  editorDocument: Pick<EditorDocumentSession, 'currentWorld' | 'savedWorld'>;
  cover: Pick<GameplayTransitionController, 'begin' | 'finish' | 'cancel'>;
  translate(key: string): string;
  isCampaignMode(): boolean;
  /** Ends a language chosen for editing the campaign, or refreshes its button. */
  settleCampaignLanguage(): void;
  opening: LevelOpeningPorts;
  closing: LevelClosingPorts;
}

export interface EditorLevelScreenController {
  /** Called on an open screen, it loads the other world into the same controllers. */
  open: OpenLevelScreen;
  /** Releases all of the visit, and brings the worlds screen to the front. */
  close(): void;
}

const COVER_DELAY_MS = 500;
const COVER_MIN_VISIBLE_MS = 280;
/** The cover has no way out: pictures that take longer come when they come. */
const ART_LIMIT_MS = 20_000;
const TITLE_COLOR = '#A050FF';

export function createEditorLevelScreenController(
  ports: EditorLevelScreenPorts,
): EditorLevelScreenController {
  const { document, session, editorDocument, cover, translate, opening, closing } = ports;
  const byId = (id: string) => document.getElementById(id);
  // Looked up at each use. Without a start screen the optional chains drop the class changes and
  // the rest of the visit goes on.
  const screenMarks = () => byId('start-screen')?.classList;

  // Runs before the first wait for a paint, so the level screen is in front while its world is
  // still loading. 'editor-loading' stays on until the end of open or a close takes it off; a
  // close leaves 'editor-open' in place.
  function comeToFront(): void {
    screenMarks()?.add('editor-loading', 'editor-open', 'level-open');
    showEditorPointerForKeyboard(document);
    screenMarks()?.remove('worlds-open');
    if (ports.isCampaignMode()) opening.beginCampaignLanguage();
    else ports.settleCampaignLanguage();
  }

  // Sets up the views before the world is known. Read-only is off for now, and open sets the real
  // value once it can read the world's isPublic. Save and discard are disabled because this visit
  // has no loaded document yet.
  function prepareEmptyScreen(campaignWorldNum: number | null): void {
    opening.initViews();
    opening.setReadOnly(false);
    for (const id of ['btn-editor-save', 'btn-editor-discard']) {
      const button = buttonById(document, id);
      if (button) button.disabled = true;
    }
    opening.setCampaignWorldNum(campaignWorldNum);
  }

  /** The baseline too: the number is no edit, and a discard must keep it. */
  function tagOfficialWorld(worldNum: number): void {
    // The objects are changed in place, so the world that open already holds carries the number
    // too. Either of the two may be null and is then skipped.
    for (const world of [editorDocument.currentWorld, editorDocument.savedWorld]) {
      if (world) Object.assign(world, { _campaignWorldNum: worldNum, world: worldNum });
    }
  }

  // The logo and the aria label share one key, so the name that is read out is the name that is
  // seen.
  function writeBrand(): void {
    const key = ports.isCampaignMode() ? 'start.campaignEditor' : 'start.levelEditor';
    setKeyedText(byId('editor-level-logo'), key, translate);
    byId('editor-screen')?.setAttribute('data-i18n-aria', key);
    byId('editor-screen')?.setAttribute('aria-label', translate(key));
  }

  function showWorld(worldId: EditorId, world: EditorWorld): void {
    const title = byId('editor-world-title');
    if (title) {
      // An empty name counts as missing here and gives way to the general title.
      title.textContent = opening.worldName(world) || translate('editor.title');
      title.style.color = TITLE_COLOR;
    }
    // A world without levels yields null instead of undefined. Both calls below take that null:
    // nothing is selected, and the screen is drawn without a level.
    const [first = null] = levelsOf(world);
    opening.selectLevel(first && { worldId, levelId: first.id });
    opening.drawWorld(world, first);
  }

  const open: OpenLevelScreen = async (worldId, userId, campaignWorldNum = null, options = {}) => {
    // Taken before any wait, so an earlier open that is still waiting finds itself outdated at its
    // next check.
    const generation = session.begin();
    const isCurrent = () => session.isCurrent(generation);
    // Number.isFinite converts nothing: 3 stays 3 and 0 stays 0, while null and NaN become null.
    // The later test is against null, so 0 would still count as a world number.
    const worldNum = Number.isFinite(campaignWorldNum) ? campaignWorldNum : null;
    const previewWorld = document.body.classList.contains('trailer-capture-mode')
      ? options.previewWorld
      : null;

    opening.ensureDialogs();
    await opening.ensurePanelView({ isCurrent });
    // Nothing has to be undone on this return, as the cover and the screen marks only come later.
    if (!isCurrent()) return;
    opening.setAdminWrite(Boolean(options.adminWrite));
    opening.resetHeaderMap();

    // Made outside the try block, so that the finally block can hand it back even when the run
    // ended before the pictures were asked for.
    const artLoad = new ports.AbortSource();
    // The token stands for the cover of this open, and the finally block gives it to either finish
    // or cancel.
    const coverToken = cover.begin(translate('loading.editor'), {
      delayMs: COVER_DELAY_MS,
      stage: translate('loading.assets'),
    });
    try {
      comeToFront();
      // Lets the marks reach the screen before grid and palette are built.
      await opening.nextPaint();
      if (!isCurrent()) return;
      prepareEmptyScreen(worldNum);

      const loaded = await opening.loadWorld(worldId, userId, { isCurrent, previewWorld });
      if (!isCurrent()) return;
      // The result of the load serves only as a yes or no; the document itself is read from the
      // editor's session.
      const world = editorDocument.currentWorld;
      if (!loaded || !world) {
        // The close ends this generation, so the finally block takes its cancel branch and the
        // caller gets false.
        close();
        return false;
      }
      // A public world is read-only outside campaign mode and editable within it.
      opening.setReadOnly(Boolean(world.isPublic) && !ports.isCampaignMode());
      if (worldNum !== null) tagOfficialWorld(worldNum);

      // Registered before the loading starts, so the session holds the abort source for as long as
      // pictures are under way.
      session.setAssetLoad(artLoad);
      const art = opening.preloadArt(world, worldNum, artLoad.signal);
      const isArtThere = await arrivesWithin(art, ART_LIMIT_MS, ports);
      if (!isCurrent()) return;
      writeBrand();
      const headerMap = opening.showHeaderMap(world, worldNum);
      // The header map is started in either case but awaited only when the art came in time.
      // Otherwise a slow map would add to the 20 seconds already spent.
      if (isArtThere) await headerMap;
      if (!isCurrent()) return;
      showWorld(worldId, world);
    } finally {
      // Reached by success, early return and thrown error alike. A current run takes off the
      // loading mark and finishes its cover. An outdated one only cancels its own cover, since the
      // mark now belongs to a newer open or was removed by the close.
      session.finishAssetLoad(artLoad);
      if (isCurrent()) {
        screenMarks()?.remove('editor-loading');
        await cover.finish(coverToken, { minVisibleMs: COVER_MIN_VISIBLE_MS, showReady: false });
        // Asked once more because finishing the cover was awaited. A preview world gets no
        // tutorial.
        if (isCurrent() && !previewWorld) opening.scheduleTutorial();
      } else {
        cover.cancel(coverToken);
      }
    }
    // A close during the cover's last moments ends here with no result, so the caller doesn't take
    // the screen as shown.
    if (!isCurrent()) return;
    opening.updateSliderWarnings();
    return true;
  };

  function close(): void {
    // Must stay first: an open that is still waiting then stops at its next check instead of
    // drawing into released views.
    session.invalidate();
    closing.resetControllerNavigation();
    closing.releaseListAndHeader();
    closing.endGestures();
    closing.releaseInteractions();
    closing.releaseBoardEffects();
    byId('editor-screen')?.classList.remove('is-moderating');
    closing.closeGuidesAndTutorial();

    // The worlds screen takes over here, while selection, model and views of the level still
    // exist; they are released behind it.
    screenMarks()?.remove('editor-loading', 'level-open');
    screenMarks()?.add('worlds-open');
    ports.settleCampaignLanguage();

    closing.deselectLevel();
    closing.clearModel();
    closing.forgetRecentBlocks();
    closing.forgetPlaytests();
    closing.releaseViews();
    closing.releaseHelpers();
    // Goes on after close has returned. A failed reload is swallowed so that it doesn't end as an
    // unhandled rejection.
    closing.reloadWorlds()?.catch(() => {});
  }

  return { open, close };
}
