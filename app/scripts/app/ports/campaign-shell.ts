/*
 * Fixes the contract between the campaign shell and the rest of the game. The interface holds what
 * the shell hands out, and the ports type is GamePorts without those same keys, so the shell can't
 * be typed to ask for its own output. Two name lists also exist at run time, one for operations
 * that may be held early and one for ports taken from others. Control runs both ways: the shell
 * reads `_worldRunContent` from the campaign data, which in turn reads `_campaignSession` from
 * here, so the two can't both be complete before the other is built. The imports are type-only and
 * load no module.
 */
import type { UiSounds } from '../../audio/cues/ui-sounds';
import type { CampaignJourneySession } from '../../campaign/campaign-journey-session';
import type { CampaignProgress } from '../../campaign/campaign-progress';
import type { CampaignSessionState } from '../../campaign/campaign-session-state';
import type { LegendaryCollectionSession } from '../../campaign/legendary-collection-session';
import type { CampaignMapCommands } from '../../campaign/map/types';
import type { WorldNames } from '../../campaign/world-names';
import type { WorldUiThemeView } from '../../campaign/world-ui-theme';
import type { EditorAccessRuntime } from '../../editor/access/access';
import type { CampaignEditorLanguage } from '../../editor/panel/campaign-language';
import type { EditorTermsStatusSession } from '../../editor/terms/status-session';
import type { BoardDimensions } from '../../game/board/types';
import type { WorldAssetResolver } from '../../game/render/world-asset-resolver';
import type { LevelSketchView } from '../../game/stage/level-sketch-view';
import type { LanguageRuntime } from '../../i18n/language-runtime';
import type { LocalizedAssetView } from '../../i18n/localized-asset-view';
import type { LanguageCommands } from '../../i18n/runtime-language-controller';
import type { MenuNotificationBadges } from '../../menu/menu-notification-badges';
import type {} from '../assemblies/campaign/campaign-shell-parts';
import type { GamePorts } from './game-ports';

/** What the campaign shell gives to the rest of the game. */
export interface CampaignShellAssembly {
  /**
   * No legendary operation is in `campaignCallsNames`, so this one has to be taken from the
   * assembled shell.
   */
  _activateAllLegendaryAdminPreview: LegendaryCollectionSession['activateAllAdminPreview'];
  /**
   * The indexed type takes parameters and result from `CampaignMapCommands`. A change to the
   * method there reaches this port by itself, and callers that no longer fit fail to compile.
   */
  activateCampaignPracticePopoverAction: CampaignMapCommands['activateCampaignPracticePopoverAction'];
  /**
   * May be held before the shell exists, but the list speaks of holding, not of calling. If the
   * method behind it uses `this`, it must be bound or wrapped before it is handed out alone.
   */
  applyI18n: LanguageRuntime['apply'];
  _applyMouseGuidePalette: CampaignMapCommands['_applyMouseGuidePalette'];
  applyWorldUiTheme: WorldUiThemeView['apply'];
  /**
   * An object rather than an operation, so it is not on the early list. The campaign data and the
   * coop runtime both name it as a port and should read it at the time of use, not copy it while
   * they are being built.
   */
  _boardDimensions: BoardDimensions;
  CAM_H: number;
  _campaignEditorLanguage: CampaignEditorLanguage;
  /**
   * Answered by the journey session, while `campaignWorldForGlobalLevel` is answered by the
   * campaign progress. Don't swap one for the other; of the two, only this one may be held early.
   */
  campaignJourneyWorldForGlobalLevel: CampaignJourneySession['worldForLevel'];
  campaignMaxUnlockedGlobalLevel: CampaignProgress['maxUnlockedGlobalLevel'];
  campaignPracticeWorldSwitchDelta: CampaignMapCommands['campaignPracticeWorldSwitchDelta'];
  /**
   * Shared state that the campaign data assembly also names as a port. Putting a new object in its
   * place would leave anyone who kept the old reference with stale state.
   */
  _campaignSession: CampaignSessionState;
  /**
   * This is called for its answer, whereas `LEVELS_PER_WORLD` is a plain number. The campaign data
   * names both.
   */
  campaignTotalLevels: CampaignProgress['totalLevels'];
  campaignWorldForGlobalLevel: CampaignProgress['worldForGlobalLevel'];
  /**
   * Neither this nor `campaignWorldForGlobalLevel` is on the early list, so take both from the
   * assembled shell.
   */
  campaignWorldStartGlobalLevel: CampaignProgress['worldStartGlobalLevel'];
  /** A level that the map is about to start doesn't begin any more. */
  cancelCampaignDeparture(): void;
  clearCampaignPracticeKeyboardPopover: CampaignMapCommands['clearCampaignPracticeKeyboardPopover'];
  closeCampaignWorldsScreen: CampaignMapCommands['closeCampaignWorldsScreen'];
  communityAssetUrl: WorldAssetResolver['communityAssetUrl'];
  communityBackgroundUrl: WorldAssetResolver['communityBackgroundUrl'];
  communityMapUrl: WorldAssetResolver['communityMapUrl'];
  _cycleAdminLanguage: LanguageCommands['cycleAdminLanguage'];
  _editorAccess: EditorAccessRuntime;
  _editorTermsSession: EditorTermsStatusSession;
  focusCampaignRouteOnSelected: CampaignMapCommands['focusCampaignRouteOnSelected'];
  getCampaignAssetDir: WorldAssetResolver['getCampaignAssetDir'];
  getCampaignBiomeAsset: WorldAssetResolver['getCampaignBiomeAsset'];
  /**
   * Comes from the journey session, while `getCampaignMapWorlds` comes from the campaign progress.
   * The campaign data names only the latter as a port.
   */
  getCampaignJourneyWorlds: CampaignJourneySession['worlds'];
  getCampaignMapWorlds: CampaignProgress['getMapWorlds'];
  getCampaignWorldAssetId: WorldAssetResolver['getCampaignWorldAssetId'];
  getCampaignWorldDef: WorldAssetResolver['getCampaignWorldDef'];
  HH: number;
  isCampaignPracticeMode: CampaignJourneySession['isPracticeMode'];
  isCampaignWorldStartKey: CampaignMapCommands['isCampaignWorldStartKey'];
  _isSurvivalWorldRef: WorldAssetResolver['isSurvivalWorldRef'];
  _legendaryCollectibleDefs: LegendaryCollectionSession['collectibleDefs'];
  /**
   * The whole session is published beside single operations typed from it. Supply them all from
   * one session, or a change made through one could go unseen through another.
   */
  _legendaryCollection: LegendaryCollectionSession;
  _legendaryCollectionAvailableForCurrentUser: LegendaryCollectionSession['collectionAvailable'];
  _legendaryFindInWorldHint: LegendaryCollectionSession['findInWorldHint'];
  _legendaryMysteryAsset: LegendaryCollectionSession['mysteryAsset'];
  _legendaryTrophyName: LegendaryCollectionSession['trophyName'];
  /**
   * A plain number can't pass a later call on as an operation can, so it isn't offered early.
   */
  LEVELS_PER_WORLD: number;
  levelSketchMarkup: LevelSketchView['markup'];
  localizedEditorWorldName: WorldNames['editorName'];
  /**
   * Both the campaign data and the editor session name this as a port, so a changed signature
   * reaches them too.
   */
  localizedWorldText: WorldNames['worldText'];
  markCampaignLevelCompleted: CampaignProgress['markCompleted'];
  markCampaignLevelReached: CampaignProgress['markReached'];
  _menuNotificationBadges: MenuNotificationBadges;
  openCampaignWorldsScreen: CampaignMapCommands['openCampaignWorldsScreen'];
  _ownsInventoryLegendaryCard: (cardId: string) => boolean;
  playCampaignHurryUpSound: UiSounds['playCampaignHurryUpSound'];
  /**
   * The sound operations are not on the early list. The editor session names this one and
   * `playMenuConfirmSound`, and reaches them through its ports.
   */
  playCampaignPracticeAdvanceSound: UiSounds['playCampaignPracticeAdvanceSound'];
  playMenuConfirmSound: UiSounds['playMenuConfirmSound'];
  preloadCampaignHurryUpSound: UiSounds['preloadCampaignHurryUpSound'];
  readCampaignProgress: CampaignProgress['read'];
  renderCampaignWorldMap: CampaignMapCommands['renderCampaignWorldMap'];
  resetCampaignWorldsScreenState: CampaignMapCommands['resetCampaignWorldsScreenState'];
  returnFromPractice: CampaignMapCommands['returnFromPractice'];
  scheduleCampaignRouteLayout: CampaignMapCommands['scheduleCampaignRouteLayout'];
  selectCampaignPracticeLevel: CampaignMapCommands['selectCampaignPracticeLevel'];
  selectCampaignPracticeWorld: CampaignMapCommands['selectCampaignPracticeWorld'];
  setCampaignPracticePopoverAction: CampaignMapCommands['setCampaignPracticePopoverAction'];
  setLang: LanguageCommands['setLanguage'];
  setTipsEnabled: LanguageCommands['setTipsEnabled'];
  startCampaignPracticeLevelByNumberKey: CampaignMapCommands['startCampaignPracticeLevelByNumberKey'];
  startSelectedCampaignWorld: CampaignMapCommands['startSelectedCampaignWorld'];
  /**
   * The campaign data, coop, deathmatch mission and editor assemblies all name this as a port, and
   * it may be held early.
   */
  t: LanguageCommands['translate'];
  toggleCampaignUnlockAllPreview: CampaignJourneySession['toggleUnlockAllPreview'];
  /**
   * This and `updateCampaignWorldTitle` are the map commands left off the early list; the others
   * here may be held before the shell exists.
   */
  updateCampaignWorldHint: CampaignMapCommands['updateCampaignWorldHint'];
  updateCampaignWorldTitle: CampaignMapCommands['updateCampaignWorldTitle'];
  updateSplashPromptText: LocalizedAssetView['updateSplashPrompt'];
  USER_STATE_CACHE_PREFIX: string;
  /**
   * Takes `unknown`, so any value compiles at the call and the function itself has to check what
   * it was given. The result is text, not an element.
   */
  worldIconSvg: (world: unknown) => string;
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

/** What it names of the game around it; it may read any port. */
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

/** The rest of the game, as it stands when it is asked. */
export type CampaignShellAssemblyPorts = Omit<GamePorts, keyof CampaignShellAssembly>;
