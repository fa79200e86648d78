/*
 * Connects the upgrade picker to the rest of the game and offers the result as a set of ports. One
 * picker, with its memory, selection and dialog, serves both the practice functions and the
 * administrator's flow. That flow opens the shared dialog, looks up the chosen offers in the
 * shared selection, and applies them to the running game. The picker in turn asks the flow whether
 * it is open, so the two refer to each other and depend on the order in which they are created.
 */
import type { OfferedCard } from '../../cards/types';
import type { RewardPorts } from '../reward-ports';
import { createAdminUpgradeFlow } from './admin-upgrade-flow';
import {
  renderPracticeUpgradeConfirm,
  renderPracticeUpgradeHelp,
  type UpgradeDialogOptions,
} from './upgrade-dialog-texts';
import { practiceUpgradeCardPool, practiceUpgradeStackLimit } from './upgrade-pool';
import { createPracticeUpgradeTargetResolver } from './upgrade-target';
import { createPracticeUpgradeUiRuntime, type UpgradeUiRuntime } from './upgrade-ui-runtime';

/**
 * Handed to the preloader as its concurrency, so a large pool doesn't ask for all its pictures at
 * once.
 */
const PICTURES_AT_A_TIME = 12;

/**
 * The arrow functions look up each member of `api` when it is called, so a port that is filled in
 * or replaced later is still found.
 */
const createTargetResolver = (api: RewardPorts) =>
  createPracticeUpgradeTargetResolver({
    levelInfo: (globalLevel) => api._activeWorldLevelInfo(globalLevel),
    isOnlineWorld: () => Boolean(api._worldRunContent.onlineWorld),
    levelDisplayName: (...level) => api._levelDisplayName(...level),
    officialLevelDisplayName: (...level) => api._officialLevelDisplayName(...level),
    levelFallbackName: (globalLevel) => api._levelFallbackName(globalLevel),
    localizedContentText: (content) => api.localizedContentText(content),
    localizedWorldText: (...world) => api.localizedWorldText(...world),
    campaignWorldDef: (world) => api.getCampaignWorldDef(world),
    levelConfig: (globalLevel) => api.getLevelConfig(globalLevel),
  });

function createPicker(api: RewardPorts, keepAdminOffers: () => boolean): UpgradeUiRuntime {
  const { document } = api;
  // Read on every call, so texts written after a change of language use the new one.
  const language = () => api._languagePreferences.language;
  // Accepts any value: numbers and undefined are turned into text before they are escaped.
  const escapeHtml = (value: unknown) => api.escHtml(String(value));
  const resolveLevel = createTargetResolver(api);
  function cardPool(level: unknown, options: UpgradeDialogOptions): OfferedCard[] {
    // The options may bring their own world data; otherwise the active world counts. A level that
    // is missing, zero or not numeric becomes 1 below, so "7" gives level 7 and undefined gives
    // level 1.
    const data = options.targetData ?? api.getActiveWorldData();
    // Administrators give cards to the game in play, everybody else to one that is still to begin.
    const target = options.mode === 'admin' ? {} : { ahead: { globalLevel: Number(level) || 1, data } };
    return practiceUpgradeCardPool(options, {
      cardDefs: () => api.CARD_DEFS,
      // The target chosen above goes with every card, so the whole pool is judged for the same
      // level and world.
      isCardUseful: (card) => api._isCardUsefulForActiveWorld(card, target),
      canApply: api._canApplyCardDef,
      isAdminMode: () => api._isAdminModeActive(),
      isVersusMode: () => api._runMode.versus,
      legendaryCollectibleDefs: () => api._legendaryCollectibleDefs(),
    });
  }
  return createPracticeUpgradeUiRuntime({
    document,
    window: api.window,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    AbortSource: api.AbortSource,
    wheelEvent: api.WheelInputEvent,
    now: () => api.performance.now(),
    totalLevels: () => api.campaignTotalLevels(),
    escapeHtml,
    cardMarkup: (card) => api._cardInnerMarkup(card),
    canApply: api._canApplyCardDef,
    // The limits are read for each question, not copied when the picker is made.
    stackLimit: (card) => practiceUpgradeStackLimit(card, api.CARD_STACK_LIMITS),
    playAdvance: () => api.playCampaignPracticeAdvanceSound(),
    playChange: (added) => api.playPracticeUpgradeChangeSound(added),
    playLimit: () => api.playPracticeUpgradeLimitSound(),
    isBackActionKey: (event) => api._isBackActionKey(event),
    setControlInputMode: (mode) => api._setControlInputMode(mode),
    translate: (key) => api.t(key),
    translateView: () => api.applyI18n(),
    resetInput: () => api._resetGameplayInputState({ syncGamepadButtons: true }),
    cardPool,
    // The signal is passed on so that closing the dialog during the preload can end it.
    warmAssets: (cards, signal) =>
      api._preloadDecodedAssets(api._experienceCardAssets(cards), {
        concurrency: PICTURES_AT_A_TIME,
        signal,
      }),
    updateHelp: () => renderPracticeUpgradeHelp(document, language(), escapeHtml),
    // Language and level count are fetched anew each time, because the dialog calls this again
    // when the language changes.
    updateConfirm: (level, options) =>
      renderPracticeUpgradeConfirm({
        document,
        language: language(),
        level,
        options,
        totalLevels: api.campaignTotalLevels(),
        resolveLevel,
        translate: (key) => api.t(key),
      }),
    clearPracticePopover: () => api.clearCampaignPracticeKeyboardPopover(),
    releaseImages: () => api._releaseDecodedCardImages(),
    initializeAudio: () => api.getAudioCtx(),
    playOpenSound: () => api.playXPOpenSound(),
    keepAdminOffers,
    hasBlockingOverlayOpen: () => api._hasBlockingOverlayOpen(),
  });
}

/** The picker of upgrade cards, and who opens it: players who practise, editors who test, administrators. */
export function createPracticeUpgradesComposition(api: RewardPorts) {
  const { _runMode: runMode, _runProgress: progress } = api;
  // adminFlow is declared further down, so this must stay a function: reading it while the picker
  // is being created would throw. It answers true until the flow has looked up the chosen offers,
  // which keeps the definitions when the dialog releases its selection on closing.
  const { memory, selection, dialog } = createPicker(api, () => adminFlow.isOpen());

  // Some methods are handed over without their object, here and in the returned ports, so they
  // must not rely on `this`.
  const adminFlow = createAdminUpgradeFlow({
    canOpen: () => api._canUseTestingShortcuts(),
    runMode,
    resetInput: () => api._resetGameplayInputState({ syncGamepadButtons: true }),
    // Takes the global level of the active config, then the level of the progress, then 1. Zero
    // counts as missing, too.
    level: () => progress.activeLevelConfig?.globalLevel || progress.level || 1,
    showDialog: dialog.show,
    isAdminMode: () => api._isAdminModeActive(),
    selectedOffers: selection.selectedOffers,
    applyCards: (cards, context) => api._applyPracticeUpgradeCards(cards, context),
    updateUI: (options) => api.updateUI(options),
    showPendingHint: (onClose) => api._showPendingSecretHint(onClose),
    // After the dialog or a hint the game goes on only if it isn't paused and still has a board.
    canResume: () => !runMode.paused && Boolean(api._gameBoard.current),
    resume: () => api.resumeGameplayIfNotPaused(),
    releaseSelection: selection.release,
  });

  // `satisfies` checks the names and signatures against RewardPorts but keeps the exact type, so
  // callers don't see these members as optional.
  return {
    showPracticeUpgradesDialog: dialog.show,
    cancelPracticeUpgradesDialog: dialog.cancel,
    _closePracticeUpgradeDialog: dialog.close,
    _practiceUpgradeMemory: memory,
    _rememberPracticeUpgrades: memory.rememberPractice,
    _rememberEditorPlayUpgrades: memory.rememberEditor,
    _getRememberedEditorPlayUpgrades: memory.getEditor,
    // The default is evaluated at each call, so it follows the editor's current world. It applies
    // to undefined only; null is passed on.
    _editorCampaignLegendaryCardIds: (world = api._editorDocument.currentWorld) =>
      api._legendaryRuntime.editorCampaignCardIds(world),
    _adminUpgradeFlow: adminFlow,
    _openAdminUpgradeSelector: adminFlow.show,
  } satisfies Partial<RewardPorts>;
}
