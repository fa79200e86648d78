import type { WorldAssetResolver } from '../../game/render/world-asset-resolver';
import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the campaign shell gives to the rest of the game. */
export interface CampaignShellAssembly {
  _activateAllLegendaryAdminPreview: Unbuilt;
  activateCampaignPracticePopoverAction: Unbuilt;
  applyI18n: Unbuilt;
  _applyMouseGuidePalette: Unbuilt;
  applyWorldUiTheme: Unbuilt;
  _boardDimensions: Unbuilt;
  CAM_H: Unbuilt;
  _campaignEditorLanguage: Unbuilt;
  campaignJourneyWorldForGlobalLevel: Unbuilt;
  campaignMaxUnlockedGlobalLevel: Unbuilt;
  campaignPracticeWorldSwitchDelta: Unbuilt;
  _campaignSession: Unbuilt;
  campaignTotalLevels: Unbuilt;
  campaignWorldForGlobalLevel: Unbuilt;
  campaignWorldStartGlobalLevel: Unbuilt;
  clearCampaignPracticeKeyboardPopover: Unbuilt;
  closeCampaignWorldsScreen: Unbuilt;
  communityAssetUrl: WorldAssetResolver['communityAssetUrl'];
  communityBackgroundUrl: WorldAssetResolver['communityBackgroundUrl'];
  communityMapUrl: WorldAssetResolver['communityMapUrl'];
  _cycleAdminLanguage: Unbuilt;
  _editorAccess: Unbuilt;
  _editorTermsSession: Unbuilt;
  focusCampaignRouteOnSelected: Unbuilt;
  getCampaignAssetDir: WorldAssetResolver['getCampaignAssetDir'];
  getCampaignBiomeAsset: WorldAssetResolver['getCampaignBiomeAsset'];
  getCampaignJourneyWorlds: Unbuilt;
  getCampaignMapWorlds: Unbuilt;
  getCampaignWorldAssetId: WorldAssetResolver['getCampaignWorldAssetId'];
  getCampaignWorldDef: WorldAssetResolver['getCampaignWorldDef'];
  HH: Unbuilt;
  isCampaignPracticeMode: Unbuilt;
  isCampaignWorldStartKey: Unbuilt;
  _isSurvivalWorldRef: WorldAssetResolver['isSurvivalWorldRef'];
  _legendaryCollectibleDefs: Unbuilt;
  _legendaryCollection: Unbuilt;
  _legendaryCollectionAvailableForCurrentUser: Unbuilt;
  _legendaryFindInWorldHint: Unbuilt;
  _legendaryMysteryAsset: Unbuilt;
  _legendaryTrophyName: Unbuilt;
  LEVELS_PER_WORLD: Unbuilt;
  levelSketchMarkup: Unbuilt;
  localizedEditorWorldName: Unbuilt;
  localizedWorldText: Unbuilt;
  markCampaignLevelCompleted: Unbuilt;
  markCampaignLevelReached: Unbuilt;
  _menuNotificationBadges: Unbuilt;
  openCampaignWorldsScreen: Unbuilt;
  _ownsInventoryLegendaryCard: Unbuilt;
  playCampaignHurryUpSound: Unbuilt;
  playCampaignPracticeAdvanceSound: Unbuilt;
  playMenuConfirmSound: Unbuilt;
  preloadCampaignHurryUpSound: Unbuilt;
  readCampaignProgress: Unbuilt;
  renderCampaignWorldMap: Unbuilt;
  resetCampaignWorldsScreenState: Unbuilt;
  returnFromPractice: Unbuilt;
  scheduleCampaignRouteLayout: Unbuilt;
  selectCampaignPracticeLevel: Unbuilt;
  selectCampaignPracticeWorld: Unbuilt;
  setCampaignPracticePopoverAction: Unbuilt;
  setLang: Unbuilt;
  setTipsEnabled: Unbuilt;
  startCampaignPracticeLevelByNumberKey: Unbuilt;
  startSelectedCampaignWorld: Unbuilt;
  t: Unbuilt;
  toggleCampaignUnlockAllPreview: Unbuilt;
  updateCampaignWorldHint: Unbuilt;
  updateCampaignWorldTitle: Unbuilt;
  updateSplashPromptText: Unbuilt;
  USER_STATE_CACHE_PREFIX: Unbuilt;
  worldIconSvg: Unbuilt;
  worldUiAsset: WorldAssetResolver['worldUiAsset'];
}

/** Operations that others may hold before this assembly exists. */
export const campaignCallsNames = [
  '_applyMouseGuidePalette',
  '_cycleAdminLanguage',
  'activateCampaignPracticePopoverAction',
  'applyI18n',
  'applyWorldUiTheme',
  'campaignJourneyWorldForGlobalLevel',
  'campaignMaxUnlockedGlobalLevel',
  'campaignPracticeWorldSwitchDelta',
  'campaignTotalLevels',
  'clearCampaignPracticeKeyboardPopover',
  'closeCampaignWorldsScreen',
  'focusCampaignRouteOnSelected',
  'getCampaignJourneyWorlds',
  'getCampaignMapWorlds',
  'isCampaignPracticeMode',
  'isCampaignWorldStartKey',
  'levelSketchMarkup',
  'localizedEditorWorldName',
  'localizedWorldText',
  'markCampaignLevelCompleted',
  'markCampaignLevelReached',
  'openCampaignWorldsScreen',
  'readCampaignProgress',
  'renderCampaignWorldMap',
  'resetCampaignWorldsScreenState',
  'returnFromPractice',
  'scheduleCampaignRouteLayout',
  'selectCampaignPracticeLevel',
  'selectCampaignPracticeWorld',
  'setCampaignPracticePopoverAction',
  'setLang',
  'setTipsEnabled',
  'startCampaignPracticeLevelByNumberKey',
  'startSelectedCampaignWorld',
  't',
  'toggleCampaignUnlockAllPreview',
  'updateSplashPromptText',
  'worldIconSvg',
] as const satisfies readonly (keyof CampaignShellAssembly)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForCampaignShellAssembly = [
  '_classicUnlock',
  'ATTRACTOR_MAIN_IDLE_MS',
  'CARD_DEFS',
  'EDITOR_API',
  'LEVEL_CONFIGS',
  'ZUZeziz',
  '_appAudio',
  '_attractorReset',
  '_attractorSchedule',
  '_attractorStop',
  '_attractorTick',
  '_botRunnerMode',
  '_cacheUserState',
  '_canUseTestingShortcuts',
  '_cancelPendingCommunityOpen',
  '_cardText',
  '_clampEditorCols',
  '_editorFetch',
  '_editorMode',
  '_gameplayCamera',
  '_identity',
  '_isAdminModeActive',
  '_isBackActionKey',
  '_isGoogleCredentialUsable',
  '_isLegalCampaignProgressSession',
  '_isOnlineFeatureAvailable',
  '_languagePreferences',
  '_launchPreparedGameplay',
  '_loadCachedUserState',
  '_officialLevelDisplayName',
  '_ownedProfileCards',
  '_profileStateSession',
  '_resetCards',
  '_runMode',
  '_runProgress',
  '_setSocialGameplaySession',
  '_textureRefs',
  '_worldRunContent',
  'cancelFrame',
  'cancelTimeout',
  'document',
  'escHtml',
  'getAudioCtx',
  'getBodyTransformInfo',
  'computedStyle',
  'isAppAudioActive',
  'persistentStore',
  'localizedContentText',
  'preloadWorldUiAssets',
  'requestFrame',
  'scene',
  'startTimeout',
  'showStartScreen',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForCampaignShellAssembly = [
  '_languageDomain',
  '_languageCommands',
  '_localizedAssetView',
  'location',
  'playXPOpenSound',
  '_alignVolverToChip',
  '_applyEditorAccessPayload',
  '_editorScheduleResizeCells',
  '_editorTermsDefinition',
  '_ensureEditorRandomPreviewAnimation',
  '_canUseCampaignUnlockPreview',
  '_setLevelEditorModerationBadge',
  '_cardFrameAsset',
  '_rememberPracticeUpgrades',
  'cancelPracticeUpgradesDialog',
  'showPracticeUpgradesDialog',
  '_ensureGameplayRenderer',
] as const satisfies readonly (keyof GamePorts)[];

export type CampaignShellAssemblyPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForCampaignShellAssembly)[number]
  | (typeof localRuntimePortsForCampaignShellAssembly)[number]
>;
