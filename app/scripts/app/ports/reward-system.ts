/*
 * Declares the one flat interface through which cards, experience, jackpot, score display and the
 * next queue reach the rest of the game, and the ports the reward system names in return. A member
 * borrows its type from its owner by indexed access, sometimes under another name, or is a whole
 * object, or has its signature written out. Callables meant to be held early must also stand in
 * rewardCallsNames; satisfies rejects an unknown name there but does not report a missing one.
 * Members stand roughly in alphabetical order, so the ports of one owner lie far apart and a
 * change to that owner touches several places.
 */
import type { WorldEntry } from '../../campaign/campaign-data-types';
import type { CascadeScoreController } from '../../game/board/matching/cascade-score';
import type { ActiveEffectsRuntime } from '../../game/cards/active-effects-runtime';
import type { CardEffectsComposition } from '../../game/cards/card-effects-types';
import type { CardPresentation } from '../../game/cards/card-presentation';
import type { CardSessionComposition } from '../../game/cards/card-session-types';
import type { PauseUpgradesView } from '../../game/outcome/pause/cards-view';
import type { NextQueueRuntime } from '../../game/piece/spawn/next-queue';
import type { CardChoiceDialog } from '../../game/rewards/card-choice/card-choice-types';
import type { CardReroll } from '../../game/rewards/card-choice/card-reroll';
import type { CoopRewardView } from '../../game/rewards/coop/coop-reward-types';
import type { ExperienceFlowSession } from '../../game/rewards/experience/experience-flow-session';
import type {
  ExperienceCompletionBridge,
  ExperienceProgress,
  ExperienceRewardLifecycle,
  ExperienceRewardQueue,
} from '../../game/rewards/experience/experience-reward-types';
import type {
  experienceCardsModeForGame,
  experienceThresholdForGame,
} from '../../game/rewards/experience/experience-rules';
import type { ExperienceState } from '../../game/rewards/experience/experience-state';
import type { HudAwardsSession } from '../../game/rewards/hud/hud-awards';
import type { JackpotComposition } from '../../game/rewards/jackpot/jackpot-composition';
import type { JackpotRoundController } from '../../game/rewards/jackpot/jackpot-round-controller';
import type { AdminUpgradeFlow } from '../../game/rewards/practice/admin-upgrade-flow';
import type { UpgradeDialogSession } from '../../game/rewards/practice/upgrade-dialog-session';
import type { PracticeUpgradeMemory } from '../../game/rewards/practice/upgrade-memory';
import type { CardRewardRuntimeShell } from '../../game/rewards/reward-ports';
import type { XpTheft } from '../../game/rewards/versus/xp-theft';
import type { CardSystemAssembly } from '../assemblies/rewards/card-system-assembly';
import type { GamePorts } from './game-ports';

/** What the reward system gives to the rest of the game. */
export interface RewardSystemAssembly {
  _abortExperienceRewardFlowForMatchEnd: ExperienceRewardLifecycle['abortForMatchEnd'];
  _activatePendingCards: CardEffectsComposition['_activatePendingCards'];
  /**
   * Not in rewardCallsNames, unlike _applyDeathmatchDamage and hasCard, which also take their
   * types from CardSystemAssembly. The same holds for _cardSupportsMode,
   * _inventoryCardModeSupports, _isNativeVersusCard and _sortDeathmatchExclusiveCardsLast, so
   * early holders are not offered these.
   */
  _activeCardMode: CardSystemAssembly['_activeCardMode'];
  _activeEffectsRuntime: ActiveEffectsRuntime;
  _activeLegendaryWorldKey: CardEffectsComposition['_activeLegendaryWorldKey'];
  /**
   * CascadeScoreController is not a port of this interface; it shows only through four of its
   * members: this one, _cascadeWaveHadMatches, _finalizeCascadeScore and _newCascadeState. Code
   * that needs another member of the controller needs a new port, and a new name in
   * rewardCallsNames if it is to be held early.
   */
  _addCascadeWaveScore: CascadeScoreController['addWaveScore'];
  /**
   * The signature is that of ExperienceProgress.add, so look for add, not for the port name, when
   * changing it. _resolveLevelBonusXPAtStart and _stageDeferredLevelBonusXP come from the same
   * type under the shorter names resolveLevelBonusAtStart and stageDeferredLevelBonus.
   */
  _addToXP: ExperienceProgress['add'];
  _adminForceJackpotOutcome: JackpotComposition['_adminForceJackpotOutcome'];
  /**
   * Follows CardReroll.forceLegendaryForAdmin, whereas _rerollExperienceCards writes its signature
   * out. A change to the types in CardReroll therefore reaches this port by itself but leaves the
   * other one as it stands.
   */
  _adminRerollLegendaryExperienceCards: CardReroll['forceLegendaryForAdmin'];
  _adminUpgradeFlow: AdminUpgradeFlow;
  _appendVersusActiveCards: CardSessionComposition['_appendVersusActiveCards'];
  _applyCard: CardEffectsComposition['_applyCard'];
  _applyDeathmatchDamage: CardSystemAssembly['_applyDeathmatchDamage'];
  _applyDeathmatchFlailDamage: CardSystemAssembly['_applyDeathmatchFlailDamage'];
  _applyLevelStartCardEffects: CardEffectsComposition['_applyLevelStartCardEffects'];
  _applyPracticeUpgradeCards: CardEffectsComposition['_applyPracticeUpgradeCards'];
  _cancelJackpotSequenceForExit: JackpotComposition['_cancelJackpotSequenceForExit'];
  cancelPracticeUpgradesDialog: UpgradeDialogSession['cancel'];
  /**
   * A definition table rather than an operation, so rewardCallsNames does not carry it;
   * CARD_STACK_LIMITS and the two VERSUS_WALL chances are left out in the same way. Their types
   * follow CardSystemAssembly, so the shape is changed there and not here.
   */
  CARD_DEFS: CardSystemAssembly['CARD_DEFS'];
  CARD_STACK_LIMITS: CardSystemAssembly['CARD_STACK_LIMITS'];
  _cardActivationRules: CardSystemAssembly['_cardActivationRules'];
  _cardDescriptionText: CardPresentation['cardDescriptionText'];
  _cardFamilyId: CardSessionComposition['_cardFamilyId'];
  _cardFrameAsset: CardPresentation['cardFrameAsset'];
  _cardInnerMarkup: CardPresentation['cardInnerMarkup'];
  _cardRarityLabel: CardPresentation['cardRarityLabel'];
  _cardRewardRuntimeShell: CardRewardRuntimeShell;
  _cardState: CardSystemAssembly['_cardState'];
  _cardSupportsMode: CardSystemAssembly['_cardSupportsMode'];
  _cardText: CardPresentation['cardText'];
  _cascadeWaveHadMatches: CascadeScoreController['waveHadMatches'];
  _clearAdminGrantedCardEffects: CardEffectsComposition['_clearAdminGrantedCardEffects'];
  clearScoreCounter: HudAwardsSession['clearScoreCounter'];
  /**
   * The choice dialog is not handed over whole. Six of its members are ports: close,
   * actionButtons, moveActionFocus, select, setActionFocus and setKeyboardIndex, the last one
   * named _setExperienceKbIdx here.
   */
  _closeExperienceDialog: CardChoiceDialog['close'];
  /**
   * UpgradeDialogSession keeps close and cancel apart, and both are ports: this one and
   * cancelPracticeUpgradesDialog. The names differ in more than the verb, since this one has an
   * underscore and a singular Upgrade, so a search for one spelling misses the other.
   */
  _closePracticeUpgradeDialog: UpgradeDialogSession['close'];
  _consumeActiveCard: CardSessionComposition['_consumeActiveCard'];
  /**
   * Shares ExperienceCompletionBridge with _holdLevelCompletionForXPRewardIfNeeded. The two form
   * the holding and the continuing side of one type, so a change to how completion is held should
   * be checked against this side too. The deferred reward flush belongs to another type,
   * ExperienceRewardQueue.
   */
  _continueLevelCompletionAfterXPReward: ExperienceCompletionBridge['continueLevelCompletion'];
  _coopRewardView: CoopRewardView;
  _deathmatchSpeedPercentToFallMs: CardSystemAssembly['_deathmatchSpeedPercentToFallMs'];
  /**
   * Like MAX_VERSUS_XP_MAX, a bare number that rewardCallsNames leaves out. The threshold for a
   * given game is a separate port, _experienceThresholdForGame, which is a function and can be
   * held early.
   */
  DEFAULT_XP_MAX: number;
  /**
   * The world may be left out or passed as null, so an implementation has to handle both as well
   * as a real entry. The result is a readonly array: a caller that wants to sort or extend it must
   * copy it first, and an empty list, not null, is the way to say that there are no cards.
   */
  _editorCampaignLegendaryCardIds: (world?: WorldEntry | null) => readonly string[];
  /**
   * Third of the drag ports, after _startPauseActiveDrag and _movePauseActiveDrag; they map to
   * startDrag, moveDrag and endDrag of PauseUpgradesView. The view itself is also a port,
   * _pauseUpgradesView, but only the single calls are in rewardCallsNames.
   */
  _endPauseActiveDrag: PauseUpgradesView['endDrag'];
  _experienceActionButtons: CardChoiceDialog['actionButtons'];
  /**
   * The typeof ties this port to the exact signature of the rule function, and the import is
   * type-only, so nothing from experience-rules is loaded here. Changing the function's parameters
   * changes the port with it, as for _experienceThresholdForGame.
   */
  _experienceCardsModeForGame: typeof experienceCardsModeForGame;
  /**
   * A call instead of a number, so the count is asked for when it is needed. It can also be held
   * before the assembly exists, which a plain number could not.
   */
  _experienceChoiceCount: () => number;
  _experienceThresholdForGame: typeof experienceThresholdForGame;
  _finalizeCascadeScore: CascadeScoreController['finalize'];
  _flushDeferredXPRewardIfReady: ExperienceRewardQueue['flushDeferredIfReady'];
  _flushScoreArrivalPoints: HudAwardsSession['flushScoreArrivalPoints'];
  /**
   * Reads through getEditor what belongs to the editor side of PracticeUpgradeMemory;
   * _rememberEditorPlayUpgrades is the writing port for that side. For practice there is a single
   * port for writing, _rememberPracticeUpgrades, but none for reading, so a reader goes through
   * _practiceUpgradeMemory.
   */
  _getRememberedEditorPlayUpgrades: PracticeUpgradeMemory['getEditor'];
  hasCard: CardSystemAssembly['hasCard'];
  _holdLevelCompletionForXPRewardIfNeeded: ExperienceCompletionBridge['holdLevelCompletionIfNeeded'];
  /**
   * The whole session, next to single ports for nine of its methods, among them showScoreGain,
   * resetScoreDisplay and _pulseHudValueArrival. The single ports are in rewardCallsNames and the
   * session is not, so code set up before the reward system should hold those.
   */
  _hudAwards: HudAwardsSession;
  _inventoryCardModeSupports: CardSystemAssembly['_inventoryCardModeSupports'];
  _inventoryVariantDurationLabel: CardPresentation['inventoryVariantDurationLabel'];
  _isNativeVersusCard: CardSystemAssembly['_isNativeVersusCard'];
  _isOfficialCampaignCardSession: CardEffectsComposition['_isOfficialCampaignCardSession'];
  _jackpotRoundController: JackpotComposition['_jackpotRoundController'];
  _jackpotStopNextReel: JackpotComposition['_jackpotStopNextReel'];
  _launchAdminJackpotTest: JackpotComposition['_launchAdminJackpotTest'];
  _legendaryNotices: CardEffectsComposition['_legendaryNotices'];
  _legendaryResonance: CardEffectsComposition['_legendaryResonance'];
  MAX_VERSUS_XP_MAX: number;
  /**
   * Typed straight from JackpotRoundController, while the other jackpot ports go through
   * JackpotComposition. A rename of maybeStartSequence on the controller therefore breaks this
   * line even if the composition stays unchanged.
   */
  _maybeStartJackpotSequence: JackpotRoundController['maybeStartSequence'];
  _moveExperienceActionFocus: CardChoiceDialog['moveActionFocus'];
  _movePauseActiveDrag: PauseUpgradesView['moveDrag'];
  _newCascadeState: CascadeScoreController['newState'];
  /**
   * Its type lives among the piece spawning modules, yet the reward system is the one that gives
   * it out. Code about the next queue has to look for it here, while refreshNextDisplay goes the
   * other way, as a port the reward system names from the game.
   */
  _nextQueueRuntime: NextQueueRuntime;
  _normalizeVersusActiveCards: CardSessionComposition['_normalizeVersusActiveCards'];
  /**
   * Opens through AdminUpgradeFlow.show. The flow object is a port as well, _adminUpgradeFlow, but
   * only this call can be held early.
   */
  _openAdminUpgradeSelector: AdminUpgradeFlow['show'];
  /**
   * The opponent member of the type behind _activeEffectsRuntime, offered as a port of its own.
   * The types do not tie the two to one object, so whoever fills this interface must take both
   * from the same runtime to keep them in step.
   */
  _opponentActiveEffectsView: ActiveEffectsRuntime['opponent'];
  _ownedProfileCards: CardEffectsComposition['_ownedProfileCards'];
  _ownsAnyLegendaryCreature: CardEffectsComposition['_ownsAnyLegendaryCreature'];
  _ownsProfileCard: CardEffectsComposition['_ownsProfileCard'];
  _pauseJackpotForMenu: JackpotComposition['_pauseJackpotForMenu'];
  _pauseUpgradesView: PauseUpgradesView;
  _practiceUpgradeMemory: PracticeUpgradeMemory;
  _prepareVersusWallCardOffer: CardSystemAssembly['_prepareVersusWallCardOffer'];
  _pulseHudValueArrival: HudAwardsSession['pulseHudValue'];
  _recordLegendaryEarthquake: CardEffectsComposition['_recordLegendaryEarthquake'];
  _rememberEditorPlayUpgrades: PracticeUpgradeMemory['rememberEditor'];
  _rememberPracticeUpgrades: PracticeUpgradeMemory['rememberPractice'];
  renderPauseActiveCards: PauseUpgradesView['render'];
  _replaceVersusActiveCards: CardSessionComposition['_replaceVersusActiveCards'];
  /**
   * The answer may come at once or as a promise, so a caller has to await it before testing it. A
   * promise is truthy whatever it resolves to: with a result of Promise resolving to false, a bare
   * if takes the true branch, while an awaited one takes the false branch. Awaiting a plain
   * boolean is harmless.
   */
  _rerollExperienceCards: () => boolean | Promise<boolean>;
  /** Writes an open choice in the current language. */
  _rewordExperienceCards: () => void;
  _resetCards: CardEffectsComposition['_resetCards'];
  _resetLegendaryResonance: CardEffectsComposition['_resetLegendaryResonance'];
  resetScoreDisplay: HudAwardsSession['reset'];
  _resolveLevelBonusXPAtStart: ExperienceProgress['resolveLevelBonusAtStart'];
  _resumeJackpotAfterPause: JackpotComposition['_resumeJackpotAfterPause'];
  _revealScoreAtFlightArrival: HudAwardsSession['revealScoreAtFlightArrival'];
  _rollXPCards: CardEffectsComposition['_rollXPCards'];
  _saveOwnedProfileCard: CardEffectsComposition['_saveOwnedProfileCard'];
  scrollPauseActiveCards: PauseUpgradesView['scrollPage'];
  _selectXPCard: CardChoiceDialog['select'];
  _sendDeathmatchDamage: CardSystemAssembly['_sendDeathmatchDamage'];
  _setExperienceActionFocus: CardChoiceDialog['setActionFocus'];
  _setExperienceKbIdx: CardChoiceDialog['setKeyboardIndex'];
  showGoldBagScoreGain: HudAwardsSession['showGoldBagScoreGain'];
  showHourglassTimeGain: HudAwardsSession['showHourglassTimeGain'];
  _showJackpotHelp: JackpotComposition['_showJackpotHelp'];
  showPracticeUpgradesDialog: UpgradeDialogSession['show'];
  showScoreGain: HudAwardsSession['showScoreGain'];
  _sortDeathmatchExclusiveCardsLast: CardSystemAssembly['_sortDeathmatchExclusiveCardsLast'];
  _stageDeferredLevelBonusXP: ExperienceProgress['stageDeferredLevelBonus'];
  _startPauseActiveDrag: PauseUpgradesView['startDrag'];
  _syncOracleLookaheadQueue: CardEffectsComposition['_syncOracleLookaheadQueue'];
  _tickCardDurations: CardEffectsComposition['_tickCardDurations'];
  _tickDeathmatchCardTurns: CardEffectsComposition['_tickDeathmatchCardTurns'];
  _tickTimedVersusAttacks: CardEffectsComposition['_tickTimedVersusAttacks'];
  triggerScoreCounter: HudAwardsSession['triggerScoreCounter'];
  _unlockLegendaryHunterIfComplete: CardEffectsComposition['_unlockLegendaryHunterIfComplete'];
  _updateDeathmatchSpeed: CardSystemAssembly['_updateDeathmatchSpeed'];
  _updateInfernoSpeed: CardSystemAssembly['_updateInfernoSpeed'];
  _updateJackpotInstruction: JackpotComposition['_updateJackpotInstruction'];
  updatePauseActiveScrollArrows: PauseUpgradesView['updateArrows'];
  /**
   * Takes no arguments and returns nothing, so a caller cannot pass the amount to show; the
   * implementation has to get it from state it can reach itself.
   */
  _updateXPUI: () => void;
  /**
   * Unlike _rerollExperienceCards this answers with a plain boolean, so callers may test it
   * directly. Making it asynchronous would turn each such test into one that is always true.
   */
  _useUpgradeCardItem: () => boolean;
  VERSUS_WALL_CHAOS_BOMB_CHANCE: CardSystemAssembly['VERSUS_WALL_CHAOS_BOMB_CHANCE'];
  VERSUS_WALL_CHAOS_SKULL_CHANCE: CardSystemAssembly['VERSUS_WALL_CHAOS_SKULL_CHANCE'];
  _versusCardExchangeModel: CardSessionComposition['_versusCardExchangeModel'];
  _versusHallucinations: CardSessionComposition['_versusHallucinations'];
  _versusWallRowsForOffer: CardSystemAssembly['_versusWallRowsForOffer'];
  _versusWorldShift: CardSessionComposition['_versusWorldShift'];
  _versusXpTheft: XpTheft;
  /**
   * Belongs to CardPresentation despite its prefix, together with _inventoryVariantDurationLabel
   * and the card text and markup ports, not to the experience modules.
   */
  _xpDurationLabel: CardPresentation['xpDurationLabel'];
  _xpFlowSession: ExperienceFlowSession;
  /**
   * Handed over as an object, like _xpFlowSession, and absent from rewardCallsNames. Changes to
   * experience have their own port, _addToXP.
   */
  _xpState: ExperienceState;
}

/** Operations that others may hold before this assembly exists. */
export const rewardCallsNames = [
  '_abortExperienceRewardFlowForMatchEnd',
  '_activatePendingCards',
  '_activeLegendaryWorldKey',
  '_addCascadeWaveScore',
  '_addToXP',
  '_adminForceJackpotOutcome',
  '_adminRerollLegendaryExperienceCards',
  '_appendVersusActiveCards',
  '_applyCard',
  '_applyDeathmatchDamage',
  '_applyDeathmatchFlailDamage',
  '_applyLevelStartCardEffects',
  '_applyPracticeUpgradeCards',
  '_cancelJackpotSequenceForExit',
  '_cardDescriptionText',
  '_cardFamilyId',
  '_cardFrameAsset',
  '_cardInnerMarkup',
  '_cardRarityLabel',
  '_cardText',
  '_cascadeWaveHadMatches',
  '_clearAdminGrantedCardEffects',
  '_closeExperienceDialog',
  '_closePracticeUpgradeDialog',
  '_consumeActiveCard',
  '_continueLevelCompletionAfterXPReward',
  '_deathmatchSpeedPercentToFallMs',
  '_editorCampaignLegendaryCardIds',
  '_endPauseActiveDrag',
  '_experienceActionButtons',
  '_experienceCardsModeForGame',
  '_experienceChoiceCount',
  '_experienceThresholdForGame',
  '_finalizeCascadeScore',
  '_flushDeferredXPRewardIfReady',
  '_flushScoreArrivalPoints',
  '_getRememberedEditorPlayUpgrades',
  '_holdLevelCompletionForXPRewardIfNeeded',
  '_inventoryVariantDurationLabel',
  '_isOfficialCampaignCardSession',
  '_jackpotStopNextReel',
  '_launchAdminJackpotTest',
  '_maybeStartJackpotSequence',
  '_moveExperienceActionFocus',
  '_movePauseActiveDrag',
  '_newCascadeState',
  '_normalizeVersusActiveCards',
  '_openAdminUpgradeSelector',
  '_ownedProfileCards',
  '_ownsAnyLegendaryCreature',
  '_ownsProfileCard',
  '_pauseJackpotForMenu',
  '_prepareVersusWallCardOffer',
  '_pulseHudValueArrival',
  '_recordLegendaryEarthquake',
  '_rememberEditorPlayUpgrades',
  '_rememberPracticeUpgrades',
  '_replaceVersusActiveCards',
  '_rerollExperienceCards',
  '_rewordExperienceCards',
  '_resetCards',
  '_resetLegendaryResonance',
  '_resolveLevelBonusXPAtStart',
  '_resumeJackpotAfterPause',
  '_revealScoreAtFlightArrival',
  '_rollXPCards',
  '_saveOwnedProfileCard',
  '_selectXPCard',
  '_sendDeathmatchDamage',
  '_setExperienceActionFocus',
  '_setExperienceKbIdx',
  '_showJackpotHelp',
  '_stageDeferredLevelBonusXP',
  '_startPauseActiveDrag',
  '_syncOracleLookaheadQueue',
  '_tickCardDurations',
  '_tickDeathmatchCardTurns',
  '_tickTimedVersusAttacks',
  '_unlockLegendaryHunterIfComplete',
  '_updateDeathmatchSpeed',
  '_updateInfernoSpeed',
  '_updateJackpotInstruction',
  '_updateXPUI',
  '_useUpgradeCardItem',
  '_versusWallRowsForOffer',
  '_xpDurationLabel',
  'cancelPracticeUpgradesDialog',
  'clearScoreCounter',
  'hasCard',
  'renderPauseActiveCards',
  'resetScoreDisplay',
  'scrollPauseActiveCards',
  'showGoldBagScoreGain',
  'showHourglassTimeGain',
  'showPracticeUpgradesDialog',
  'showScoreGain',
  'triggerScoreCounter',
  'updatePauseActiveScrollArrows',
] as const satisfies readonly (keyof RewardSystemAssembly)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForRewardSystemAssembly = [
  '_inventoryState',
  '_survivalProgress',
  '_coopModal',
  '_coopSessionState',
  '_classicUnlock',
  'EDITOR_API',
  'GAME_H',
  'LEVELS_PER_WORLD',
  'LEVEL_CONFIGS',
  '_activeWorldLevelInfo',
  '_awardPotion',
  '_boardDimensions',
  '_boardLevelState',
  '_bombEarthquakeQueue',
  '_cacheUserState',
  '_campaignEndgameStats',
  '_campaignSession',
  '_canUseTestingShortcuts',
  '_completeFinishedMissionsBeforeResume',
  '_cursedStatueSpread',
  '_earthquakeSession',
  '_editorDocument',
  '_editorMode',
  '_gameBoard',
  '_gamepadButtonEdge',
  '_gameplayCamera',
  '_gameplayHelperSession',
  '_gameplayTiming',
  '_hasPendingBoardResolution',
  '_identity',
  '_inferno',
  '_inputModeSession',
  '_isAdminModeActive',
  '_isBackActionKey',
  '_isDeathmatchMode',
  '_isLegalCampaignProgressSession',
  '_isPotionAvailable',
  '_jackpotRuntimeState',
  '_jokerTransformSession',
  '_languagePreferences',
  '_legendaryTrophyName',
  '_levelCompletionState',
  '_levelDisplayName',
  '_levelOvertime',
  '_missionState',
  '_mysteryRevealSession',
  '_nextPieceChoices',
  '_officialLevelDisplayName',
  '_potionLevelCompletion',
  '_presentLevelCompletion',
  '_profileStateSession',
  '_pushedBoardState',
  '_releaseAllVersusParasites',
  '_resetGameplayInputState',
  '_runMode',
  '_runProgress',
  '_setBlockVisualRotation',
  '_setControlInputMode',
  '_skullShieldRetention',
  '_specialIntroSession',
  '_steamAchievement',
  '_syncEnvironmentalProtectionVisuals',
  '_textureRefs',
  '_trackCampaignEndgameStats',
  '_trailerCapture',
  '_updateItemsPanel',
  '_updateRankDisplay',
  '_versusAttackState',
  '_versusBoardExchangeSession',
  '_versusExpandZoneMaxCols',
  '_versusInvasionState',
  '_versusInventoryExchangeSession',
  '_versusOpponentUiSession',
  '_versusPieceRain',
  '_versusRandom',
  '_versusRules',
  '_versusWallAttackCanStart',
  '_worldRunContent',
  'applyI18n',
  'applyScoreGain',
  'blockAssetUrl',
  'boardGravitySettledReady',
  'campaignTotalLevels',
  'cancelFrame',
  'cancelInterval',
  'cancelTimeout',
  'createBlockGroup',
  'createGhostGroup',
  'crypto',
  'document',
  'editorRandomTypePool',
  'escHtml',
  'getActiveWorldData',
  'getAudioCtx',
  'getBodyTransformInfo',
  'computedStyle',
  'getLevelConfig',
  'localeForLang',
  'localizedContentText',
  'localizedWorldText',
  'performance',
  'playActiveLevelMusicTheme',
  'playCampaignPracticeAdvanceSound',
  'rectToBodyRect',
  'refreshNextDisplay',
  'removeSceneObject',
  'requestFrame',
  'resetTimeWarningState',
  'resumeGameplayIfNotPaused',
  'scene',
  'startInterval',
  'startTimeout',
  'showFloatingText',
  'showPauseMenu',
  'spawnBlock',
  't',
  'tLabel',
  'triggerSkullGameOver',
  'updateUI',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type RewardSystemAssemblyPorts = Omit<GamePorts, keyof RewardSystemAssembly>;
