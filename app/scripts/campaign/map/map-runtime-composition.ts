/*
 * Wires the campaign map together from long-lived parts, namely progress, journey, view, sounds
 * and theme, and from a visit that is made on demand and cleared when the screen closes. The parts
 * reach each other through arrow functions, because progress needs the view and the visit before
 * either exists. The returned runtime passes screen, route and practice actions on to the visit,
 * and serves progress, journey and drawing directly, whether or not a visit is there.
 */
import type {
  CampaignMapPorts,
  CampaignMapRuntime,
} from '../../app/assemblies/campaign/campaign-shell-parts';
import { createUiSounds } from '../../audio/cues/ui-sounds';
import { WORLD_DEFS } from '../../rules/worlds/world-defs';
import { createRuntimeDomainSlot } from '../../runtime/runtime-domain-slot';
import { createCampaignRuntimeProgressDomain } from '../campaign-runtime-progress-domain';
import { createWorldUiThemeView } from '../world-ui-theme';
import { createCampaignMapViewDomain } from './map-view-domain';
import { applyMouseGuidePalette, hexToRgbString } from './mouse-guide-palette';
import type { CampaignMapOpenOptions } from './types';
import { createCampaignMapRuntimeDomain } from './visit-domain';
import { createCampaignMapRuntimePorts } from './visit-ports';

/**
 * The campaign map for as long as the game runs. It is built before most of what it works with, so all of
 * that is read at the call.
 */
export function createCampaignMapRuntimeComposition(api: CampaignMapPorts): CampaignMapRuntime {
  // These are taken from the api once, so they must be there when the map is built. The same holds
  // for api members passed on below without an arrow function.
  const { document, t, LEVELS_PER_WORLD, _campaignSession: session } = api;
  // Looks the function up again at each call, so the api may receive it after the map is built.
  const escHtml = (text: string): string => api.escHtml(text);
  const canUseUnlockPreview = (): boolean => api._canUseCampaignUnlockPreview();
  // Undefined while nobody is signed in. The renderer uses it to find the player in a race.
  const ownPlayerId = (): string | undefined => api._identity.googleUser?.sub;

  const { progress, journey } = createCampaignRuntimeProgressDomain({
    worldDefs: WORLD_DEFS,
    levelsPerWorld: LEVELS_PER_WORLD,
    levelConfigs: () => api.LEVEL_CONFIGS,
    progressKey: api.CAMPAIGN_PROGRESS_KEY,
    storage: api.persistentStore,
    // A function rather than a value, because the content changes with each run.
    campaignData: () => api._worldRunContent.campaignData,
    communityCampaign: () => api._worldRunContent.communityCampaign,
    getCampaignWorldDef: api.getCampaignWorldDef,
    localizedContentText: (content) => api.localizedContentText(content),
    localizedWorldText: api.localizedWorldText,
    profileState: () => api._profileStateSession.state,
    isSignedIn: () => Boolean(api._identity.googleUser),
    playerId: ownPlayerId,
    session,
    document,
    canUseUnlockPreview,
    isLegalProgressSession: () => api._isLegalCampaignProgressSession(),
    ownsZiraroz: () => api._ownsInventoryLegendaryCard('legendary_ziraroz'),
    // Here and in renderMap the arrow function is essential: visit and view are constants declared
    // further down, and touching them before that would throw. Without a visit there is no route
    // to freeze, and the call does nothing.
    freezeRoute: (route) => visit.current?.routeFocus.freezeCampaignRouteTransform(route),
    renderMap: (options) => view.renderMap(options),
  });

  const view = createCampaignMapViewDomain({
    presentation: {
      document,
      session,
      t,
      escHtml,
      hexToRgbString,
      navigationBackKeyLabel: api._navigationBackKeyLabel,
      _cardFrameAsset: (card) => api._cardFrameAsset(card),
      _legendaryCollectibleDefs: api._legendaryCollectibleDefs,
      _legendaryCollectionAvailableForCurrentUser: api._legendaryCollectionAvailableForCurrentUser,
      _legendaryFindInWorldHint: api._legendaryFindInWorldHint,
      _legendaryMysteryAsset: api._legendaryMysteryAsset,
      _legendaryTrophyName: api._legendaryTrophyName,
    },
    sketch: {
      rows: api.ROWS,
      clampCols: (cols) => api._clampEditorCols(cols),
      cellColor: api.onlineCellColor,
    },
    popover: {
      t,
      escHtml,
      levelDisplayName: (world, level, index) => api._officialLevelDisplayName(world, level, index),
      // The cells are stored under the world's own id, and worldId goes first because id may be
      // just the position in the journey. A world with worldId 'b' and id 1 finds its level 2
      // under 'b:2'. Without campaign data the result is undefined.
      levelCells: (world, level) =>
        api._worldRunContent.campaignData?.cells?.[`${world.worldId ?? world.id}:${level.id}`],
      lastActionIndex: () => session.practiceLastPopoverActionIdx,
    },
    renderer: {
      document,
      t,
      requestFrame: api.requestFrame,
      LEVELS_PER_WORLD,
      getCampaignMapWorlds: journey.worlds,
      isCampaignPracticeMode: journey.isPracticeMode,
      campaignMaxUnlockedGlobalLevel: progress.maxUnlockedGlobalLevel,
      campaignWorldForGlobalLevel: journey.worldForLevel,
      campaignWorldStartGlobalLevel: progress.worldStartGlobalLevel,
      readCampaignProgress: progress.read,
      worldUiAsset: api.worldUiAsset,
      // The renderer outlives the visits, so a render may come when there is none. Layout and
      // popover then simply do nothing.
      scheduleCampaignRouteLayout: () => visit.current?.routeFocus.scheduleCampaignRouteLayout(),
      showPracticePopover: () => visit.current?.popoverView.showKeyboard(),
      // Read anew at each render, since a race can begin or end between two of them.
      activeChallenge: () => api.window.QuorravelActiveChallenge,
      ownPlayerId,
      _canUseCampaignUnlockPreview: canUseUnlockPreview,
      _legendaryMapOwnedCards: api._legendaryMapOwnedCards,
    },
  });

  const sounds = createUiSounds({
    // Called as a method of the window, because browsers refuse a fetch that has lost its window.
    fetch: (...request) => api.window.fetch(...request),
    getAudioCtx: () => api.getAudioCtx(),
    getFxGain: () => api._appAudio.effectsGain(),
    playConfirmChime: (options) => api.playXPOpenSound(options),
  });
  const theme = createWorldUiThemeView({
    document,
    assetDir: api.getCampaignAssetDir,
    assetId: api.getCampaignWorldAssetId,
    isSurvivalWorld: api._isSurvivalWorldRef,
  });

  // Shift is let through, so both 'a' and Shift+A start, while Alt+Enter doesn't.
  const isCampaignWorldStartKey = ({ altKey, ctrlKey, metaKey, key }: KeyboardEvent): boolean =>
    !altKey && !ctrlKey && !metaKey && key !== 'Dead';

  /** A start outlasts the visit that it leaves. */
  let cancelDeparture = () => {};

  // The function runs when ensure() finds no visit. Until then, and again after clear(), current
  // is empty, which is why most calls below use ?. on it.
  const visit = createRuntimeDomainSlot(() => {
    const domain = createCampaignMapRuntimeDomain(
      createCampaignMapRuntimePorts(api, {
        progress,
        journey,
        sounds,
        presentation: view.presentation,
        renderMap: view.renderMap,
        isWorldStartKey: isCampaignWorldStartKey,
        openCampaignWorldsScreen,
        // Closing empties the slot, so the next opening builds a new domain with fresh state.
        onClosed: () => visit.clear(),
      }),
    );
    // Kept outside the slot, so that a departure can still be cancelled after its visit is
    // cleared. The parentheses are needed because a statement can't begin with a brace and be an
    // assignment.
    ({ cancelDeparture } = domain);
    return domain;
  });

  function openCampaignWorldsScreen(options: CampaignMapOpenOptions = {}): Promise<void> | undefined {
    // Comes first, so that a community page still being opened doesn't go on beside the map.
    api._cancelPendingCommunityOpen();
    // A race through a community's worlds opens the map without naming them.
    const { title = api._worldRunContent.communityCampaign?.name } = options;
    // The title follows the spread in order to win over the raw one in the options. The
    // community's name steps in only when the title is undefined, not when it is an empty string.
    return visit.ensure().openScreen({ ...options, title: api.localizedContentText(title) });
  }

  return {
    openCampaignWorldsScreen,
    // Doesn't clear the slot itself, as the visit reports its closing through onClosed.
    closeCampaignWorldsScreen: () => visit.current?.closeScreen(),
    cancelCampaignDeparture: () => cancelDeparture(),
    resetCampaignWorldsScreenState() {
      // The reset has to come before clear(), which lets go of the visit. Unlike closing, this
      // empties the slot at once.
      visit.current?.resetScreen();
      visit.clear();
    },
    returnFromPractice() {
      // A community's world was practised from its own page, not from the map.
      if (api._runMode.practice && api._worldRunContent.onlineWorld) api.showStartScreen();
      else visit.ensure().flow.returnFromPractice();
    },
    // Gives undefined when no visit is there, and doesn't create one.
    startSelectedCampaignWorld: () => visit.current?.flow.startSelectedWorld(),

    renderCampaignWorldMap: view.renderMap,
    levelSketchMarkup: view.sketch.markup,
    updateCampaignWorldHint: view.presentation.updateCampaignWorldHint,
    updateCampaignWorldTitle: view.presentation.updateCampaignWorldTitle,
    applyWorldUiTheme: theme.apply,
    // The default target is looked up at each call, not when the map is built.
    _applyMouseGuidePalette: (accent, target = document.documentElement) =>
      applyMouseGuidePalette(accent, target),

    // This and the route and practice actions after it act on the current visit. Without one they
    // do nothing and return undefined, so callers must allow for that.
    focusCampaignRouteOnSelected: (options) =>
      visit.current?.routeFocus.focusCampaignRouteOnSelected(options),
    scheduleCampaignRouteLayout: () => visit.current?.routeFocus.scheduleCampaignRouteLayout(),
    clearCampaignPracticeKeyboardPopover: () => visit.current?.popoverView.clear(),
    setCampaignPracticePopoverAction: (index) =>
      visit.current?.practiceNavigation.setCampaignPracticePopoverAction(index),
    activateCampaignPracticePopoverAction: () =>
      visit.current?.practiceNavigation.activateCampaignPracticePopoverAction(),
    startCampaignPracticeLevelByNumberKey: (key) =>
      visit.current?.practiceNavigation.startCampaignPracticeLevelByNumberKey(key),
    selectCampaignPracticeWorld: (step, options) =>
      visit.current?.practiceNavigation.selectCampaignPracticeWorld(step, options),
    campaignPracticeWorldSwitchDelta: (event) =>
      visit.current?.practiceNavigation.campaignPracticeWorldSwitchDelta(event),
    selectCampaignPracticeLevel: (step, options) =>
      visit.current?.practiceNavigation.selectCampaignPracticeLevel(step, options),

    getCampaignMapWorlds: progress.getMapWorlds,
    getCampaignJourneyWorlds: journey.worlds,
    campaignJourneyWorldForGlobalLevel: journey.worldForLevel,
    campaignWorldForGlobalLevel: progress.worldForGlobalLevel,
    campaignWorldStartGlobalLevel: progress.worldStartGlobalLevel,
    campaignTotalLevels: progress.totalLevels,
    campaignMaxUnlockedGlobalLevel: progress.maxUnlockedGlobalLevel,
    readCampaignProgress: progress.read,
    isCampaignPracticeMode: journey.isPracticeMode,
    // A completed level is recorded in two places, the campaign's progress and the classic unlock.
    // Calling progress.markCompleted alone would leave the second one behind.
    markCampaignLevelCompleted(globalLevel) {
      progress.markCompleted(globalLevel);
      api._classicUnlock.markCompleted(globalLevel);
    },
    markCampaignLevelReached: progress.markReached,
    toggleCampaignUnlockAllPreview: journey.toggleUnlockAllPreview,
    isCampaignWorldStartKey,

    preloadCampaignHurryUpSound: sounds.preloadCampaignHurryUpSound,
    playCampaignHurryUpSound: sounds.playCampaignHurryUpSound,
    playCampaignPracticeAdvanceSound: sounds.playCampaignPracticeAdvanceSound,
    playMenuConfirmSound: sounds.playMenuConfirmSound,
  };
}
