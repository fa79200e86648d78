/*
 * Joins the administrators' mode to the running game by turning the wide api object into the
 * narrow dependencies of the access controller and of the shortcuts. Calls into the game are
 * wrapped in arrow functions that look api up when they run, so they see the state of that moment.
 * The key listener is bound as soon as the composition is created, while the sheet of keys is
 * loaded when it is first shown. Showing and closing that sheet goes through the access
 * controller.
 */
import { isAdminModeToggleEvent } from '../../input/global-dialog-keyboard';
import { createLazyRuntimeResource } from '../../runtime/lazy-runtime-resource';
import type { AdminRuntimeComposition, AdminRuntimeCompositionPorts } from '../ports/admin-runtime';
import { type AdminAccessController, createAdminAccessController } from './admin-access-controller';
import { type AdminShortcuts, createAdminShortcuts } from './admin-shortcuts';

type Api = AdminRuntimeCompositionPorts;

/** The sheet of keys comes with the styles of the whole mode, once somebody switches it on. */
function createShortcutsSheet(api: Api) {
  const view = createLazyRuntimeResource({
    loadModule: () => import('./admin-shortcuts-view'),
    // The module itself serves as the resource: its functions take the document with each call, so
    // there is no instance to build.
    create: (module) => module,
  });

  return {
    async show(language: string, close: () => void): Promise<void> {
      // When the module is already there, nothing is awaited and the sheet opens within the same
      // call.
      const loaded = view.current() ?? (await view.load());
      // The mode may have been switched off while the module was loading, so it is asked again
      // here; otherwise the sheet would open with the mode off. If loading gave nothing, nothing
      // is shown.
      if (api._isAdminModeActive()) loaded?.showAdminShortcutsView(api.document, language, close);
    },
    release() {
      // Before the first load there is no sheet to take away, and the call is skipped.
      view.current()?.releaseAdminShortcutsView(api.document);
      // Comes after the removal, which needs the module that current() still holds.
      view.reset();
    },
  };
}

function createAccess(api: Api): AdminAccessController {
  const sheet = createShortcutsSheet(api);
  return createAdminAccessController({
    document: api.document,
    isRealAdmin: () => api._isRealAdminUser(),
    // Not the same question as isRealAdmin: that one is asked before the switch, to see whether
    // the player may, and this one after it, to see which way the mode went.
    isAdminActive: () => api._isAdminModeActive(),
    toggleDisabled: () => api._adminPermissions.toggle(),
    // Runs each time the mode is switched on. The controller has no port for taking the mark off
    // again, so switching the mode off does not ask for that.
    onActivated: () => api._markAdminUsedForRun(),
    adminUpgradeOpen: () => api._adminUpgradeFlow.isOpen(),
    // The null says that no upgrade was chosen.
    closeUpgrade: () => api._closePracticeUpgradeDialog(null),
    // Clean-up calls this without asking whether the bot was on, so an announcement could appear
    // although nothing had changed.
    disableAdminBot: () => void api._setAdminBotMode(false, { announce: false }),
    clearGrantedCards: () => api._clearAdminGrantedCardEffects(),
    clearUnlockPreview() {
      api._campaignSession.unlockAllPreview = false;
    },
    clearLegendaryPreview: () => api._legendaryCollection.clearAdminPreview(),
    // The controller asks this before experienceDialogOpen, so the mark comes off even when no
    // dialog is open. Swapping the two would leave it on in that case.
    takeForcedLegendaryOffer: () => api._cardRewardRuntimeShell._takeForcedLegendaryOffer(),
    // A dialog that is closing, or in which a card has been picked, no longer counts as open; new
    // cards at that point would replace those that the player has already answered.
    experienceDialogOpen: () =>
      api._xpState.dialogOpen && !api._xpState.dialogClosing && !api._xpState.cardSelected,
    rerollExperienceCards: () => api._cardRewardRuntimeShell._rerollExperienceCardsInstantForAdmin(),
    trailerCaptureActive: () => api._trailerCapture.active,
    stopTrailerCapture: () => api._stopGameplayDemo({ showMenu: true, playMusic: true }),
    cancelTrailerCapture: () => api._cancelTrailerCaptureState(),
    stopVideoRecording() {
      api._runMode.videoRecording = false;
    },
    renderCampaignMap: () => void api.renderCampaignWorldMap({ centerOnSelected: true }),
    focusCampaignRoute() {
      // Clean-up draws the map just before this, and waiting for the next frame lets the new
      // drawing settle before the view moves to the route.
      api.requestFrame(() => void api.focusCampaignRouteOnSelected({ animate: true }));
    },
    refreshInventory: () => void api.initInventoryScreen({ preserveSelection: true }),
    stopAttractor: () => api._attractorStop(),
    resetAttractor: () => api._attractorReset(),
    // The promise is dropped because the port returns nothing, so on the first showing the
    // controller goes on before the sheet is on the page.
    showView: (language, close) => void sheet.show(language, close),
    releaseView: sheet.release,
    language: () => api._languagePreferences.language,
    mainMenuActive: () => api._isMainMenuScreenActive(),
    // The function on window is optional; without it the focus is not moved here.
    focusMainMenu: () => api.window._focusMainMenuAfterReturn?.(),
    updateCampaignEditorButton: () => api._updateCampaignEditorBtn(),
    updateUserChip: () => api.updateUserChip(),
    updateSettingsPanel: () => api.updateSettingsSessionPanel(),
  });
}

function createShortcuts(api: Api): AdminShortcuts {
  // Read once, so pausing, resuming and the audio browser all use this one engine, even if api
  // were given another later.
  const music = api.ZUZeziz;
  return createAdminShortcuts({
    window: api.window,
    document: api.document,
    fetch: api.fetch,
    music,
    loadSettings: () => api.loadSettings(),
    setMusicOutputVolume: (value) => api.setMusicOutputVolume(value),
    language: () => api._languagePreferences.language,
    unlockAppAudio: () => api.getAudioCtx(),
    canUseTestingShortcuts: () => api._canUseTestingShortcuts(),
    hasBlockingOverlayOpen: () => api._hasBlockingOverlayOpen(),
    isMainMenuScreenActive: () => api._isMainMenuScreenActive(),
    openEndgamePreview: () => api._adminEndgamePreview.open(),
    cycleLanguage: () => api._cycleAdminLanguage(),
    startTrailerCapture: () => api._startTrailerCapture(),
    activateAllLegendaryAdminPreview: () => api._activateAllLegendaryAdminPreview(),
    refreshLegendaryInventory: () => api.initInventoryScreen({ preserveSelection: true }),
    renderCampaignWorldMap: () => api.renderCampaignWorldMap({ centerOnSelected: true }),
    isRunning: () => api._runMode.running,
    isPaused: () => api._runMode.paused,
    // Running is changed through the play gate, whereas paused is written straight into the run
    // mode; isRunning and isPaused both read the run mode.
    setRunning: (value) => void api._playGate.setRunning(value),
    setPaused(value) {
      api._runMode.paused = value;
    },
    setVersusPauseMenuOpen(value) {
      api._pauseSessionController.versusPauseOpen = value;
    },
    stopHeldMove: () => api._stopHeldMove(),
    stopFastDropHold: () => api._stopFastDropHold(),
    stopMouseFastDrop: () => api._stopMouseFastDrop(),
    finishTouchGameplayGesture: () => api._finishTouchGameplayGesture(),
    clearBufferedMove: () => api._clearBufferedMove(),
    hideGamepadDisconnectDialog: () => void api._hideGamepadDisconnectDialog(),
    pauseMusic: () => music.pause(),
    resumeMusic: () => music.resume(),
    resumeGameplayIfNotPaused: () => api.resumeGameplayIfNotPaused(),
  });
}

/** The administrators' tools of one game. */
export function createAdminRuntimeComposition(api: Api): AdminRuntimeComposition {
  // Its methods are handed on below without their object. That works because they are closures
  // that never use this, and it has to stay so.
  const access = createAccess(api);
  const shortcuts = createShortcuts(api);
  // From here on the keys are heard. Whoever takes the game down must call release on
  // _adminShortcuts, or the listener stays on the document.
  shortcuts.bind();
  return {
    _adminAccess: access,
    _adminShortcuts: shortcuts,
    _toggleAdminAccessMode: access.toggle,
    _isAdminModeToggleEvent: isAdminModeToggleEvent,
    _showAdminShortcutsOverlay: access.show,
    _closeAdminShortcutsOverlay: access.close,
  };
}
