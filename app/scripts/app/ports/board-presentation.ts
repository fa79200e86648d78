import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the board presentation gives to the rest of the game. */
export interface BoardPresentationAssembly {
  _abortSpecialIntroForMatchEnd: Unbuilt;
  _activateSkullShield: Unbuilt;
  activeBlockAssetUrl: Unbuilt;
  _applyBombTexture: Unbuilt;
  _applySkullTexture: Unbuilt;
  attachPortalGlow: Unbuilt;
  blackHolePreviewMarkup: Unbuilt;
  blockAssetUrl: Unbuilt;
  blockGlowTextures: Unbuilt;
  blockLuckyTextures: Unbuilt;
  blockOrientationLuckyTextures: Unbuilt;
  blockOrientationTextures: Unbuilt;
  blockPreviewMarkup: Unbuilt;
  blockPreviewMarkupForType: Unbuilt;
  blockPreviewURLs: Unbuilt;
  blockSymbolTextures: Unbuilt;
  blockTextures: Unbuilt;
  _boardLevelState: Unbuilt;
  brickDamagedPreviewMarkup: Unbuilt;
  brickDamagedRewardPreviewMarkup: Unbuilt;
  brickPreviewMarkup: Unbuilt;
  brickRewardPreviewMarkup: Unbuilt;
  _closeSpecialIntro: Unbuilt;
  _cursedStatueCurseIntervalMs: Unbuilt;
  cursedStatuePreviewMarkup: Unbuilt;
  cursedStatueRewardPreviewMarkup: Unbuilt;
  _decodedImageCache: Unbuilt;
  editorRandomBlockLabel: Unbuilt;
  editorRandomBlockTranslationStem: Unbuilt;
  editorRandomPlaceholderTypeForKind: Unbuilt;
  editorRandomTypePool: Unbuilt;
  ensureHiddenRewardHole: Unbuilt;
  _expireSkullShield: Unbuilt;
  fixedObstacleLabel: Unbuilt;
  _gameplayHelperSession: Unbuilt;
  _gameplayIntroController: Unbuilt;
  _gameplayIntroSlot: Unbuilt;
  _gameplayTipsEnabledForSession: Unbuilt;
  _gridHasFixedObstacleType: Unbuilt;
  _hiddenRewardAnimationsView: Unbuilt;
  hiddenRewardGearObjectTextures: Unbuilt;
  hiddenRewardHoleKey: Unbuilt;
  hiddenRewardHolePreviewMarkup: Unbuilt;
  hiddenRewardHolePreviewURLs: Unbuilt;
  hiddenRewardHoleTextures: Unbuilt;
  iceRewardPreviewMarkup: Unbuilt;
  _lavaHeatBurnThreshold: Unbuilt;
  lavaPreviewMarkup: Unbuilt;
  lavaRewardPreviewMarkup: Unbuilt;
  _markGameplayHelperPresented: Unbuilt;
  _maybeShowFixedObstacleIntrosBeforeSpawn: Unbuilt;
  _maybeShowMissionIntroBeforeSpawn: Unbuilt;
  _maybeShowSpecialIntroForCurrent: Unbuilt;
  _missionIntroHelperKey: Unbuilt;
  mysteryTargetPreviewMarkup: Unbuilt;
  _onCoopHelperOpened: Unbuilt;
  _ownedSecretGuide: Unbuilt;
  _pendingGearMatchResolutions: Unbuilt;
  _portalGlowView: Unbuilt;
  preloadBlockTextures: Unbuilt;
  preloadFixedTextures: Unbuilt;
  preloadMysteryTargetHoleTextures: Unbuilt;
  _queueSecretHint: Unbuilt;
  _queueUpgradeCardsTip: Unbuilt;
  randomEditorItemType: Unbuilt;
  randomEditorPreviewMarkup: Unbuilt;
  _releaseDecodedCardImages: Unbuilt;
  _showFixedObstacleIntro: Unbuilt;
  _showGearRotationHelp: Unbuilt;
  _showLegendarySecretsTip: Unbuilt;
  _showMissionIntro: Unbuilt;
  _showPendingSecretHint: Unbuilt;
  _showPendingUpgradeCardsTip: Unbuilt;
  _showSpecialIntro: Unbuilt;
  _showSurvivalIntro: Unbuilt;
  _showXPIntro: Unbuilt;
  _skullShieldRetention: Unbuilt;
  _specialIntroSession: Unbuilt;
  _startAfterLevelIntro: Unbuilt;
  steampunkGearPreviewMarkup: Unbuilt;
  steampunkGearRewardPreviewMarkup: Unbuilt;
  steelPreviewMarkup: Unbuilt;
  _syncInventoryObstacleAnimations: Unbuilt;
  tBlockInfo: Unbuilt;
  textureFromCanvas: Unbuilt;
  _textureRefs: Unbuilt;
  tLabel: Unbuilt;
  updateCardUpgradeFlips: Unbuilt;
  updateCursedStatueAwakenedFx: Unbuilt;
  updateHiddenPortalRewards: Unbuilt;
  updatePortalGlow: Unbuilt;
  updateSkullAwakenedFx: Unbuilt;
  woodenCratePreviewMarkup: Unbuilt;
  woodenCrateRewardPreviewMarkup: Unbuilt;
}

/** Operations that others may hold before this assembly exists. */
export const presentationCallsNames = [
  '_abortSpecialIntroForMatchEnd',
  '_activateSkullShield',
  '_applyBombTexture',
  '_applySkullTexture',
  '_closeSpecialIntro',
  '_cursedStatueCurseIntervalMs',
  '_expireSkullShield',
  '_gameplayIntroController',
  '_gameplayTipsEnabledForSession',
  '_gridHasFixedObstacleType',
  '_lavaHeatBurnThreshold',
  '_markGameplayHelperPresented',
  '_maybeShowFixedObstacleIntrosBeforeSpawn',
  '_maybeShowMissionIntroBeforeSpawn',
  '_maybeShowSpecialIntroForCurrent',
  '_missionIntroHelperKey',
  '_onCoopHelperOpened',
  '_ownedSecretGuide',
  '_queueSecretHint',
  '_queueUpgradeCardsTip',
  '_releaseDecodedCardImages',
  '_showFixedObstacleIntro',
  '_showGearRotationHelp',
  '_showLegendarySecretsTip',
  '_showMissionIntro',
  '_showPendingSecretHint',
  '_showPendingUpgradeCardsTip',
  '_showSpecialIntro',
  '_showXPIntro',
  '_showSurvivalIntro',
  '_startAfterLevelIntro',
  'attachPortalGlow',
  'preloadBlockTextures',
  'preloadFixedTextures',
  'preloadMysteryTargetHoleTextures',
  'textureFromCanvas',
  'updateCardUpgradeFlips',
  'updateCursedStatueAwakenedFx',
  'updateHiddenPortalRewards',
  'updatePortalGlow',
  'updateSkullAwakenedFx',
] as const satisfies readonly (keyof BoardPresentationAssembly)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForBoardPresentationAssembly = [
  'CARD_DEFS',
  'PLANE_GEO',
  '_boardDimensions',
  '_botRunnerMode',
  '_cardState',
  '_cardText',
  '_coopModal',
  '_coopSend',
  '_coopSessionState',
  '_editorMode',
  '_gameBoard',
  '_hasSeenHelper',
  '_heldGameplayInput',
  '_identity',
  '_isBackActionKey',
  '_isPotionAvailable',
  '_languagePreferences',
  '_legendaryTrophyName',
  '_levelCompletionState',
  '_markSeenHelper',
  '_missionComboTargetLabel',
  '_missionState',
  '_missionTeamComboTargetLabel',
  '_ownedProfileCards',
  '_profileStateSession',
  '_resetGameplayInputState',
  '_runMode',
  '_runProgress',
  '_trailerCapture',
  '_worldRunContent',
  'cancelFrame',
  'cancelTimeout',
  'document',
  'escHtml',
  'isHiddenRewardContainerCell',
  'performance',
  'refreshNextDisplay',
  'requestFrame',
  'resumeGameplayIfNotPaused',
  'startTimeout',
  'syncBrickRewardOverlay',
  't',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForBoardPresentationAssembly = [
  '_shouldPersistGameplayHelperSeen',
  'DEFAULT_XP_MAX',
  '_activeCardMode',
  '_MATCHABLE_SPECIALS',
  '_awakeningWarningsView',
  '_hintPreviews',
  '_coopHelperMailbox',
  '_lavaHeatController',
  '_levelIntroSequence',
  'playSpecialIntroSound',
  '_applyCoopHelperClose',
  '_drainCoopHelperOpens',
  '_sendCoopHelperClose',
  '_cardInnerMarkup',
  'hiddenRewardContainerIdForCell',
] as const satisfies readonly (keyof GamePorts)[];

export type BoardPresentationAssemblyPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForBoardPresentationAssembly)[number]
  | (typeof localRuntimePortsForBoardPresentationAssembly)[number]
>;
