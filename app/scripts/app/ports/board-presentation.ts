/*
 * Sets what the code for block textures, preview markup and gameplay intros offers to the game,
 * and which outside ports it names. Three source types supply the bulk of the members:
 * BlockTextureComposition, BlockPreviewMarkup and GameplayIntroComposition, with
 * BlockTextureCaches adding the texture collections. Control can enter early through the names in
 * presentationCallsNames, while the caches and session objects are absent from that list and have
 * to be read once they exist. The port list is checked against GamePorts as a whole, not against
 * the narrower Ports type at the end, so the compiler would not object to one of this assembly's
 * own members in it.
 */
import type { LavaHeatController } from '../../game/blocks/lava/heat-controller';
import type { SkullShieldRetention } from '../../game/blocks/skull/shield-retention';
import type { RandomEditorItemType } from '../../game/board/random-editor-item';
import type { BoardLevelState } from '../../game/board/types';
import type { GameplayHelperSession } from '../../game/launch/hints/gameplay-helper-session';
import type { GameplayIntroComposition } from '../../game/launch/hints/gameplay-intro-composition';
import type { SpecialIntroSession } from '../../game/launch/hints/special-intro-session';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import type { BlockTextureCaches } from '../../game/render/textures/block-texture-caches';
import type { BlockTextureComposition } from '../../game/render/textures/block-texture-composition';
import type { GameplayTextureReferences } from '../../game/render/textures/gameplay-texture-references';
import type { GamePorts } from './game-ports';

/** What the board presentation gives to the rest of the game. */
export interface BoardPresentationAssembly {
  _abortSpecialIntroForMatchEnd: GameplayIntroComposition['_abortSpecialIntroForMatchEnd'];
  /**
   * Activation and expiry come from BlockTextureComposition, while _skullShieldRetention is a
   * separate object. The two operations may be held early; the retention object is not in
   * presentationCallsNames, though the block visuals name it as a port.
   */
  _activateSkullShield: BlockTextureComposition['_activateSkullShield'];
  /**
   * None of the members typed from BlockPreviewMarkup appears in presentationCallsNames, so that
   * list offers no early handle on them. Code that is set up before this assembly has to look them
   * up at the time of use.
   */
  activeBlockAssetUrl: BlockPreviewMarkup['activeBlockAssetUrl'];
  _applyBombTexture: BlockTextureComposition['_applyBombTexture'];
  _applySkullTexture: BlockTextureComposition['_applySkullTexture'];
  attachPortalGlow: BlockTextureComposition['attachPortalGlow'];
  blackHolePreviewMarkup: BlockPreviewMarkup['blackHolePreviewMarkup'];
  blockAssetUrl: BlockPreviewMarkup['blockAssetUrl'];
  /**
   * The collections typed from BlockTextureCaches are data, not calls, and are missing from
   * presentationCallsNames. Other assemblies read several of them directly, so replacing a
   * collection with a new one would leave earlier holders with the old one; change its contents in
   * place.
   */
  blockGlowTextures: BlockTextureCaches['blockGlowTextures'];
  blockLuckyTextures: BlockTextureCaches['blockLuckyTextures'];
  blockOrientationLuckyTextures: BlockTextureCaches['blockOrientationLuckyTextures'];
  blockOrientationTextures: BlockTextureCaches['blockOrientationTextures'];
  blockPreviewMarkup: BlockPreviewMarkup['blockPreviewMarkup'];
  blockPreviewMarkupForType: BlockPreviewMarkup['blockPreviewMarkupForType'];
  blockPreviewURLs: BlockTextureCaches['blockPreviewURLs'];
  blockSymbolTextures: BlockTextureCaches['blockSymbolTextures'];
  blockTextures: BlockTextureCaches['blockTextures'];
  /**
   * The board session names both this state and _pendingGearMatchResolutions, which has the type
   * of one of its fields. The two must keep pointing to the same thing: if the field were given a
   * new value, a reference taken earlier through the shortcut would still show the old one.
   */
  _boardLevelState: BoardLevelState;
  brickDamagedPreviewMarkup: BlockPreviewMarkup['brickDamagedPreviewMarkup'];
  brickDamagedRewardPreviewMarkup: BlockPreviewMarkup['brickDamagedRewardPreviewMarkup'];
  brickPreviewMarkup: BlockPreviewMarkup['brickPreviewMarkup'];
  brickRewardPreviewMarkup: BlockPreviewMarkup['brickRewardPreviewMarkup'];
  _closeSpecialIntro: GameplayIntroComposition['_closeSpecialIntro'];
  /**
   * A function and not a number, so the interval can differ from call to call. Ask again when it
   * is needed; a stored result, in milliseconds, would miss a later change.
   */
  _cursedStatueCurseIntervalMs: () => number;
  cursedStatuePreviewMarkup: BlockPreviewMarkup['cursedStatuePreviewMarkup'];
  cursedStatueRewardPreviewMarkup: BlockPreviewMarkup['cursedStatueRewardPreviewMarkup'];
  /**
   * The cache and _releaseDecodedCardImages have the same source type. Both must come from one
   * instance, otherwise a release would leave the exposed cache untouched.
   */
  _decodedImageCache: BlockTextureComposition['_decodedImageCache'];
  editorRandomBlockLabel: BlockPreviewMarkup['editorRandomBlockLabel'];
  editorRandomBlockTranslationStem: BlockPreviewMarkup['editorRandomBlockTranslationStem'];
  editorRandomPlaceholderTypeForKind: BlockPreviewMarkup['editorRandomPlaceholderTypeForKind'];
  editorRandomTypePool: BlockPreviewMarkup['editorRandomTypePool'];
  /**
   * The board session names this port, yet it is not in presentationCallsNames. The session
   * therefore has to read it after this assembly is in place, unlike textureFromCanvas, which is
   * in the list.
   */
  ensureHiddenRewardHole: BlockTextureComposition['ensureHiddenRewardHole'];
  _expireSkullShield: BlockTextureComposition['_expireSkullShield'];
  fixedObstacleLabel: BlockPreviewMarkup['fixedObstacleLabel'];
  _gameplayHelperSession: GameplayHelperSession;
  /**
   * Listed in presentationCallsNames among the operations, despite a name that reads like an
   * object. Moving it out of that list would take away the early handle.
   */
  _gameplayIntroController: GameplayIntroComposition['_gameplayIntroController'];
  /**
   * The one member typed from GameplayIntroComposition that presentationCallsNames leaves out. The
   * others from that type can be held before the assembly exists; this one has to be read from the
   * finished assembly.
   */
  _gameplayIntroSlot: GameplayIntroComposition['_gameplayIntroSlot'];
  _gameplayTipsEnabledForSession: GameplayIntroComposition['_gameplayTipsEnabledForSession'];
  _gridHasFixedObstacleType: GameplayIntroComposition['_gridHasFixedObstacleType'];
  _hiddenRewardAnimationsView: BlockTextureComposition['_hiddenRewardAnimationsView'];
  hiddenRewardGearObjectTextures: BlockTextureCaches['hiddenRewardGearObjectTextures'];
  /**
   * The key is typed from BlockPreviewMarkup and hiddenRewardHoleTextures from BlockTextureCaches,
   * but the block visuals and the board session each name both. A change to the form of the key
   * has to be checked against those two users as well as the code here.
   */
  hiddenRewardHoleKey: BlockPreviewMarkup['hiddenRewardHoleKey'];
  hiddenRewardHolePreviewMarkup: BlockPreviewMarkup['hiddenRewardHolePreviewMarkup'];
  hiddenRewardHolePreviewURLs: BlockTextureCaches['hiddenRewardHolePreviewURLs'];
  hiddenRewardHoleTextures: BlockTextureCaches['hiddenRewardHoleTextures'];
  iceRewardPreviewMarkup: BlockPreviewMarkup['iceRewardPreviewMarkup'];
  /**
   * The threshold is offered here, while the board session offers _lavaHeatController. Taking the
   * type from LavaHeatController keeps the signature in step with the controller, although the two
   * reach the game through different assemblies.
   */
  _lavaHeatBurnThreshold: LavaHeatController['burnThreshold'];
  lavaPreviewMarkup: BlockPreviewMarkup['lavaPreviewMarkup'];
  lavaRewardPreviewMarkup: BlockPreviewMarkup['lavaRewardPreviewMarkup'];
  _markGameplayHelperPresented: GameplayIntroComposition['_markGameplayHelperPresented'];
  _maybeShowFixedObstacleIntrosBeforeSpawn: GameplayIntroComposition['_maybeShowFixedObstacleIntrosBeforeSpawn'];
  _maybeShowMissionIntroBeforeSpawn: GameplayIntroComposition['_maybeShowMissionIntroBeforeSpawn'];
  _maybeShowSpecialIntroForCurrent: GameplayIntroComposition['_maybeShowSpecialIntroForCurrent'];
  _missionIntroHelperKey: GameplayIntroComposition['_missionIntroHelperKey'];
  mysteryTargetPreviewMarkup: BlockPreviewMarkup['mysteryTargetPreviewMarkup'];
  _onCoopHelperOpened: GameplayIntroComposition['_onCoopHelperOpened'];
  _ownedSecretGuide: GameplayIntroComposition['_ownedSecretGuide'];
  _pendingGearMatchResolutions: BoardLevelState['pendingGearMatchResolutions'];
  /**
   * The view itself is not available early, but attachPortalGlow and updatePortalGlow are in
   * presentationCallsNames. Code set up before this assembly should hold those two and not the
   * view.
   */
  _portalGlowView: BlockTextureComposition['_portalGlowView'];
  preloadBlockTextures: BlockTextureComposition['preloadBlockTextures'];
  preloadFixedTextures: BlockTextureComposition['preloadFixedTextures'];
  preloadMysteryTargetHoleTextures: BlockTextureComposition['preloadMysteryTargetHoleTextures'];
  _queueSecretHint: GameplayIntroComposition['_queueSecretHint'];
  _queueUpgradeCardsTip: GameplayIntroComposition['_queueUpgradeCardsTip'];
  randomEditorItemType: RandomEditorItemType;
  randomEditorPreviewMarkup: BlockPreviewMarkup['randomEditorPreviewMarkup'];
  _releaseDecodedCardImages: BlockTextureComposition['_releaseDecodedCardImages'];
  _showFixedObstacleIntro: GameplayIntroComposition['_showFixedObstacleIntro'];
  _showGearRotationHelp: GameplayIntroComposition['_showGearRotationHelp'];
  _showLegendarySecretsTip: GameplayIntroComposition['_showLegendarySecretsTip'];
  _showMissionIntro: GameplayIntroComposition['_showMissionIntro'];
  _showPendingSecretHint: GameplayIntroComposition['_showPendingSecretHint'];
  _showPendingUpgradeCardsTip: GameplayIntroComposition['_showPendingUpgradeCardsTip'];
  _showSpecialIntro: GameplayIntroComposition['_showSpecialIntro'];
  _showSurvivalIntro: GameplayIntroComposition['_showSurvivalIntro'];
  _showXPIntro: GameplayIntroComposition['_showXPIntro'];
  _skullShieldRetention: SkullShieldRetention;
  _specialIntroSession: SpecialIntroSession;
  /**
   * Work that must wait for the intro belongs inside start. The call returns nothing, so the
   * caller cannot tell from it whether start has run yet. An async start compiles too, but its
   * promise is not part of the contract, so it has to handle its own failures.
   */
  _startAfterLevelIntro: (start: () => void) => void;
  steampunkGearPreviewMarkup: BlockPreviewMarkup['steampunkGearPreviewMarkup'];
  steampunkGearRewardPreviewMarkup: BlockPreviewMarkup['steampunkGearRewardPreviewMarkup'];
  steelPreviewMarkup: BlockPreviewMarkup['steelPreviewMarkup'];
  /**
   * Both a missing root and null are accepted, so the result of a querySelector call can be passed
   * on without a check. It is not in presentationCallsNames, so it has to be looked up when used.
   */
  _syncInventoryObstacleAnimations: (root?: ParentNode | null) => void;
  tBlockInfo: BlockPreviewMarkup['tBlockInfo'];
  /**
   * The block visuals and the board session both depend on this call. Its place in
   * presentationCallsNames matters because the block visuals supply PLANE_GEO to this assembly in
   * return, and an early handle lets the two refer to each other.
   */
  textureFromCanvas: BlockTextureComposition['textureFromCanvas'];
  _textureRefs: GameplayTextureReferences;
  tLabel: BlockPreviewMarkup['tLabel'];
  updateCardUpgradeFlips: BlockTextureComposition['updateCardUpgradeFlips'];
  updateCursedStatueAwakenedFx: BlockTextureComposition['updateCursedStatueAwakenedFx'];
  updateHiddenPortalRewards: BlockTextureComposition['updateHiddenPortalRewards'];
  updatePortalGlow: BlockTextureComposition['updatePortalGlow'];
  updateSkullAwakenedFx: BlockTextureComposition['updateSkullAwakenedFx'];
  woodenCratePreviewMarkup: BlockPreviewMarkup['woodenCratePreviewMarkup'];
  woodenCrateRewardPreviewMarkup: BlockPreviewMarkup['woodenCrateRewardPreviewMarkup'];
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

/** What it names of the game around it; it may read any port. */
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

/** The rest of the game, as it stands when it is asked. */
export type BoardPresentationAssemblyPorts = Omit<GamePorts, keyof BoardPresentationAssembly>;
