/*
 * Wires the world dialog: it creates one session and one set of saves, builds the ports for the
 * mode view, screen, saving and publication, and returns the functions the editor calls. The
 * controllers themselves live in `visit` and the media helpers in `media`, and both are looked up
 * at the moment of a call. A call that finds no controller does nothing or gives a negative
 * answer. The runtime ports come first, because the save and publication ports need their
 * `policy`.
 */
import { pickMembers } from '../../runtime/pick-members';
import type { EditorWorld } from '../document/types';
import { buttonById } from '../persistence/buttons';
import type { EditorWorldPublicationDeps } from '../persistence/publication';
import { createWorldSaves, type WorldSaves } from '../persistence/world-saves';
import { isWorldsScreenOpen } from '../worlds/screen-marks';
import type { WorldsView } from '../worlds/worlds-view';
import type { EditorWorldModalPorts } from './composition-ports';
import type { WorldModalModeViewDeps } from './mode-view';
import type { WorldModalRuntimePolicy } from './policy';
import {
  createWorldModalRuntimePorts,
  createWorldModalSavePublicationPorts,
  type WorldModalContext,
} from './runtime-ports';
import type { WorldModalSavePorts } from './save-controller';
import type { WorldModalScreenDeps } from './screen-controller';
import { createWorldModalSession, type WorldModalSession } from './session';

/** The world dialog, as the rest of the editor sees it. It does nothing while the worlds screen is closed. */
export interface EditorWorldModalComposition {
  /**
   * The same object goes into the context of both port builders, so all of them work on one dialog
   * state.
   */
  _cwSession: WorldModalSession;
  /** The level screen takes its turn among them, too. */
  _worldSaves: WorldSaves;
  /**
   * The policy and the deps below are results of the wiring, given out for the controllers that
   * run on them.
   */
  _worldModalRuntimePolicy: WorldModalRuntimePolicy;
  _worldModalModeDeps: WorldModalModeViewDeps;
  _worldModalScreenDeps: WorldModalScreenDeps;
  _worldModalSaveDeps: WorldModalSavePorts;
  _editorWorldPublicationDeps: EditorWorldPublicationDeps;

  openEditWorldModal(world: EditorWorld): void;
  closeCreateWorldModal(): void;
  handleCreateWorldModalBack(event: KeyboardEvent): void;
  _syncCreateWorldResponsiveOverlays(): void;
  /** `button` shows the progress. */
  _withdrawEditorWorld(button: HTMLButtonElement | null): Promise<void> | undefined;

  _cwCloseColorPalette(options?: { returnFocus?: boolean }): void;
  _cwColorPaletteIsOpen(): boolean;
  _cwMoveColorPaletteFocus(dx: number, dy: number): boolean;
  _showCreateWorldAssetHelp(button: HTMLElement | null): void;
  _hideCreateWorldAssetHelp(options?: { immediate?: boolean }): void;
  _syncCwAssetHoverLabels(): void;

  bindEditorWorldsView(view: WorldsView): void;
  showEditorTermsDialog(campaignMode?: boolean): unknown;
  closeEditorTermsDialog(): void;
  /**
   * Typed from the port itself, so both signatures stay the same.
   */
  _applyEditorTermsStatus: EditorWorldModalPorts['_editorTermsSession']['apply'];
  _hasAcceptedCurrentEditorTerms(): boolean;
  _ensureEditorTermsStatus(): Promise<unknown>;
  showImageModerationDialog(payload?: Record<string, unknown>, options?: { blockedOnly?: boolean }): unknown;
  ensureEditorSessionDialogs(): unknown;
  /** Runs Save or Discard once for each activation. */
  _editorFooterAction(event: Event, action: () => unknown): void;
}

/**
 * `satisfies` checks each name against the ports, while `as const` keeps the literal names, from
 * which the picked type can be worked out.
 */
const CONTEXT_PORTS = [
  'document',
  'console',
  'requestFrame',
  'cancelFrame',
  'communityAssetUrl',
  'communityBackgroundUrl',
  'communityMapUrl',
  'getCampaignWorldDef',
  'getCampaignBiomeAsset',
  'localizedContentText',
] as const satisfies readonly (keyof EditorWorldModalPorts)[];

export function createEditorWorldModalComposition(api: EditorWorldModalPorts): EditorWorldModalComposition {
  // `visit` is kept whole and its members are not unpacked: they may be set, replaced or cleared
  // after this function has run.
  const { document, _editorWorldsControllers: visit, _worldModalMedia: media, _editorMode: editorMode } = api;
  const session = createWorldModalSession();
  const saves = createWorldSaves();
  const context: WorldModalContext = {
    ...pickMembers(api, CONTEXT_PORTS),
    session,
    media,
    editorMode,
    editorDocument: api._editorDocument,
    interactionState: api._editorInteractionState,
    translate: api.t,
    // The arrow looks the function up on `api` at each call and keeps `api` as its `this`.
    localizedWorldName: (world) => api.localizedEditorWorldName(world),
  };

  const closeModal = () => visit.modalScreen?.close();
  const withdraw = (button: HTMLButtonElement | null) => visit.publication?.withdraw(button);
  // Used both as an action of the dialog and as a public function; with no arguments it passes two
  // empty objects.
  const showImageModerationDialog = (payload = {}, options = {}) =>
    api._editorGlobalDialogs.showModeration(payload, options);

  const { modeDeps, policy, screenDeps } = createWorldModalRuntimePorts({
    ...context,
    gamepadModal: api._editorGamepadModal,
    // A getter, since the mode view may not exist yet while its ports are being built.
    modeView: () => visit.modalMode,
    actions: {
      isEditorReadOnly: () => api._editorIsReadOnly(),
      deleteWorldById: (worldId, userId) => api._deleteWorldById(worldId, userId),
      showImageModerationDialog,
      headerMapUrl: (world) => api._editorWorldAppearance.headerMapUrl(world),
      applyI18n: () => api.applyI18n(),
      usesController: () => api._inputModeSession.source() === 'gamepad',
      isBackKey: (event) => api._isBackActionKey(event),
      hideControllerTooltip: (options) => api._hideCwWebControllerTooltip(options),
      openFile: (...request) => api._openControllerFriendlyFile(...request),
      // `policy` comes out of the very call this function is passed to. It may be read when the
      // action runs, but calling the action during the build would throw. The written return type
      // also keeps its inference from going round in a circle.
      publishOrWithdraw: (): unknown =>
        policy.isPublished()
          ? withdraw(buttonById(document, 'btn-cw-publish'))
          : visit.publication?.publish(),
      moderate: (approved) => visit.publication?.moderate(approved),
      create: () => visit.modalSave?.create(),
      // The panel may be gone by then, so its current view is asked for at that moment.
      afterClose: () => api._editorPanelViewSession.current()?.updateActionButtons(),
    },
  });

  // Both port sets get the same context as the runtime ports, plus the policy made above.
  const { saveDeps, publicationDeps } = createWorldModalSavePublicationPorts({
    ...context,
    policy,
    // Read through a getter, so undo history from replaced board controllers is not held on to.
    history: () => api._editorLevelBoardControllers.boardHistory,
    actions: {
      saves,
      fetchWorlds: (url, init) => api._editorFetch(url, init),
      persistWorldEdit: (request) => api._worldsScreenLauncher.persistEdit(request),
      generateBiomeSvg: (accent, seed) => api._worldsScreenLauncher.generateBiomeSvg(accent, seed),
      language: () => api._languagePreferences.language,
      applyBiome: (world) => api._editorWorldAppearance.applyBiome(world),
      applyAccent: () => api._editorWorldAppearance.applyAccent(),
      updateMapHeader: (world) => api._updateEditorHeaderMap(world),
      // It stops the whole page.
      async alertUser(message) {
        // The wait comes first because a blocking alert would hold up whatever the editor is still
        // busy with.
        await api._untilEditorMaySpeak();
        api.alertDialog(message);
      },
      async showNotice(message) {
        await api._untilEditorMaySpeak();
        // Its designer may have left the editor meanwhile.
        if (!visit.dialogsView) return api.alertDialog(message);
        // The session dialogs must be ensured before the notice is shown, and this happens after
        // the wait, when the view is known to be there.
        api._editorSessionDialogs.ensure();
        visit.dialogsView.showEditorNotice(document, message);
      },
      // With no publish dialog to ask, the answer is no, so nothing goes ahead unconfirmed. The
      // two questions below follow the same rule.
      confirmPublish: async () => visit.publishDialog?.confirmPublish() ?? false,
      confirmWithdraw: async () => visit.publishDialog?.confirmWithdraw() ?? false,
      async confirmOverwrite() {
        // The question about overwriting waits until the editor may speak; the two above are asked
        // without waiting.
        await api._untilEditorMaySpeak();
        return visit.publishDialog?.confirmOverwrite() ?? false;
      },
      // Without a save controller the result is false, which callers must take as not saved.
      saveWorld: async (options) => visit.modalSave?.edit(options) ?? false,
      saveLevels: () => api._editorSave(),
      isSavingLevels: () => api._editorSaveProgress.isSaving(),
      setReadOnly: (readOnly) => api._editorSetReadOnly(readOnly),
      renderLevels: () => api._renderEditorLevels(),
      renderGrid: () => api._renderEditorGrid(),
      // The level is fetched at the time of drawing, so the panel shows the current one and not
      // the one from when the save began.
      renderConfig: () => api._renderConfigPanel(api._cfgGetCurrentLevel()),
      // This is `closeAndReturn`, whereas the public `closeCreateWorldModal` uses plain `close`;
      // the two are not interchangeable.
      closeModal: () => visit.modalScreen?.closeAndReturn(),
      closeEditor: () => api._closeEditorNow(),
      reloadWorlds: (followed) => api._loadAndRenderWorldsScreen(followed),
    },
  });

  return {
    _cwSession: session,
    _worldSaves: saves,
    _worldModalRuntimePolicy: policy,
    _worldModalModeDeps: modeDeps,
    _worldModalScreenDeps: screenDeps,
    _worldModalSaveDeps: saveDeps,
    _editorWorldPublicationDeps: publicationDeps,

    // Does nothing when no screen controller is there, as do the other calls through
    // `visit.modalScreen`.
    openEditWorldModal: (world) => visit.modalScreen?.openEdit(world),
    closeCreateWorldModal: closeModal,
    handleCreateWorldModalBack: (event) => visit.modalScreen?.handleBack(event),
    _syncCreateWorldResponsiveOverlays: () => visit.modalScreen?.syncResponsiveOverlays(),
    _withdrawEditorWorld: withdraw,

    _cwCloseColorPalette: (options) => media.colorPalette?.close(options),
    // A palette that does not exist counts as closed.
    _cwColorPaletteIsOpen: () => media.colorPalette?.isOpen() ?? false,
    // False says that the focus did not move, which is also the answer without a palette.
    _cwMoveColorPaletteFocus: (dx, dy) => media.colorPalette?.moveFocus(dx, dy) ?? false,
    _showCreateWorldAssetHelp: (button) => media.assetHelp?.show(button),
    _hideCreateWorldAssetHelp: (options) => media.assetHelp?.hide(options),
    _syncCwAssetHoverLabels: () => media.preview?.assetHoverLabels(),

    // The view gets functions in place of values, so the open state and the campaign mode are read
    // when it asks.
    bindEditorWorldsView: (view) =>
      visit.worldsView?.bindEditorWorldsView(view, {
        closeWorlds: () => api._worldsScreenLauncher.close(),
        // A level that is still on its way would come over the dialog.
        openCreate(isCampaign) {
          api._editorLevelEntry.invalidate();
          visit.modalScreen?.openCreate(isCampaign);
        },
        openCampaign() {
          api._editorLevelEntry.invalidate();
          visit.screen?.openCampaign();
        },
        isOpen: () => isWorldsScreenOpen(document),
        campaignMode: () => editorMode.campaign,
        selectCategory: (key) => visit.screen?.selectCategory(key),
        setSearch: (text) => visit.screen?.setSearch(text),
      }),
    showEditorTermsDialog: (campaignMode = false) => api._editorGlobalDialogs.showTerms(campaignMode),
    closeEditorTermsDialog: () => api._editorGlobalDialogs.closeTerms(),
    // A missing profile is passed on as null, not as undefined.
    _applyEditorTermsStatus: (payload, profile = null) => api._editorTermsSession.apply(payload, profile),
    _hasAcceptedCurrentEditorTerms: () => api._editorTermsSession.hasAccepted(),
    _ensureEditorTermsStatus: () => api._editorTermsSession.ensure(),
    showImageModerationDialog,
    ensureEditorSessionDialogs: () => api._editorSessionDialogs.ensure(),
    // The time is read from the ports' clock at the call and handed over with the event, so the
    // panel view session can tell activations apart.
    _editorFooterAction: (event, action) =>
      api._editorPanelViewSession.footerAction(event, action, api.performance.now()),
  };
}
