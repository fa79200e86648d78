/*
 * Lays down what the versus code offers the game and, more strictly than a plain list, which ports
 * it may read. Settled signatures come from the attack composition, the pending-attack maps and
 * the transfer view, while ports without a typed provider are marked Unbuilt and go unchecked. One
 * array names the offered operations and leaves out constants and state objects. The other two
 * name what is taken, and the closing type is built from them, so here, unlike in the spawn and
 * user session contracts, the arrays decide what compiles.
 */
import type { BoardCell, CascadeState, GravityBlocker } from '../../game/board/types';
import type { drawMatchBreak } from '../../game/effects/match-break-drawing';
import type { PendingAttackMaps } from '../../versus/attacks/sending/pending-attacks';
import type { XpTransferView } from '../../versus/attacks/xp-transfer-view';
import type { VersusAttackComposition, VersusInvasionState } from '../assemblies/versus/attack-composition';
import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the versus interaction gives to the rest of the game. */
export interface VersusInteractionAssembly {
  /**
   * Only the literals -1 and 1 fit, so zero is refused at compile time. A computed direction must
   * be narrowed first: Math.sign returns the type number, which does not fit even when the result
   * is 1.
   */
  _activateVersusOpponentSwitch: (direction: -1 | 1) => boolean;
  _applyVersusExpandZoneCard: VersusAttackComposition['_applyVersusExpandZoneCard'];
  _applyVersusParasiteSwarmAttack: VersusAttackComposition['_applyVersusParasiteSwarmAttack'];
  /**
   * Takes a side by name and not the -1 or 1 used for switching opponents, so a numeric direction
   * has to be translated before this call.
   */
  _beginVersusInvasionCross: (side: 'left' | 'right') => boolean;
  /**
   * Unbuilt is any, so neither the arguments nor the result are checked here or at the other ports
   * marked this way. Whatever is read through such a port is any as well and carries the lack of
   * checking into the code that uses it.
   */
  _captureVersusAttackEffects: Unbuilt;
  _captureVersusBoard: Unbuilt;
  _captureVersusBotSummary: Unbuilt;
  _captureVersusIntel: Unbuilt;
  _captureVersusRank: Unbuilt;
  /**
   * The options object and both of its flags may be absent, so a bare call and an empty object are
   * both valid. Where a flag defaults to true, an omitted flag and an explicit false mean
   * different things, so a truthiness test is not enough to tell them apart.
   */
  _clearVersusInvasionState: (options?: { notify?: boolean; preservePendingOutcomes?: boolean }) => void;
  _clearVersusMessAttackState: VersusAttackComposition['_clearVersusMessAttackState'];
  _clearVersusParasiteState: VersusAttackComposition['_clearVersusParasiteState'];
  _clearVersusQuickMessagesUI: () => void;
  _clearVersusShrinkZoneAttackState: VersusAttackComposition['_clearVersusShrinkZoneAttackState'];
  _clearVersusWallAttackState: VersusAttackComposition['_clearVersusWallAttackState'];
  _clearVersusXPAttackState: () => void;
  /**
   * The two flags are independent and each may be left out. Nothing is returned, so a caller
   * cannot learn from this call whether a message was sent.
   */
  _closeVersusQuickMessageWheel: (options?: { send?: boolean; resumeKeyboardDirection?: boolean }) => void;
  _deliverVersusInvasionAwards: Unbuilt;
  _destroyVersusParasitesForHostObject: VersusAttackComposition['_destroyVersusParasitesForHostObject'];
  /**
   * Follows the signature of drawMatchBreak through typeof on a type-only import, so the drawing
   * module is not loaded from here. Any function with matching parameters can stand behind the
   * port.
   */
  _drawVersusOpponentMatch: typeof drawMatchBreak;
  _finishVersusIncomingInvasionPiece: Unbuilt;
  /**
   * Receives a polled pad and not an event, because the Gamepad API reports buttons as current
   * state. Telling a new press from a held button needs the earlier state, which this signature
   * does not carry.
   */
  _handleGamepadVersusOpponentItems: (pad: Gamepad) => boolean;
  _handleGamepadVersusQuickMessages: (pad: Gamepad) => boolean;
  /**
   * Shares its exact signature with the matching key-up handler, the shortcut handler and both
   * quick-message handlers. The compiler will not notice if two of them are swapped when they are
   * wired up, so check the pairing by name.
   */
  _handleVersusOpponentItemsKeyDown: (event: KeyboardEvent) => boolean;
  _handleVersusOpponentItemsKeyUp: (event: KeyboardEvent) => boolean;
  _handleVersusOpponentKeyboardShortcut: (event: KeyboardEvent) => boolean;
  _handleVersusQuickMessageKeyDown: (event: KeyboardEvent) => boolean;
  _handleVersusQuickMessageKeyUp: (event: KeyboardEvent) => boolean;
  _isVersusMessReplaceableCell: VersusAttackComposition['_isVersusMessReplaceableCell'];
  _magicMirrorReflectionView: VersusAttackComposition['_magicMirrorReflectionView'];
  /**
   * First of eight maps, each typed by its own key of PendingAttackMaps. They are data and not
   * operations, so versusCallsNames holds none of them and they cannot be used by way of that list
   * before the assembly exists.
   */
  _pendingVersusBoardExchangeAttacks: PendingAttackMaps['boardExchange'];
  _pendingVersusCardExchangeAttacks: PendingAttackMaps['cardExchange'];
  /**
   * Steals use the bare word as key and exchanges the longer one: this map is card, while the card
   * exchange above is cardExchange. The item, mission and xp steals follow the same pattern, so
   * picking a key by resemblance can select the wrong map type.
   */
  _pendingVersusCardStealAttacks: PendingAttackMaps['card'];
  _pendingVersusInventoryExchangeAttacks: PendingAttackMaps['inventoryExchange'];
  _pendingVersusItemStealAttacks: PendingAttackMaps['item'];
  _pendingVersusMissionStealAttacks: PendingAttackMaps['mission'];
  _pendingVersusParasiteSwarmAttacks: PendingAttackMaps['parasite'];
  _pendingVersusXPStealAttacks: PendingAttackMaps['xp'];
  /**
   * Returns nothing, so a caller cannot wait for the render it asks for or learn whether it took
   * place.
   */
  _queueVersusOpponentIntelRender: () => void;
  _receiveVersusAttack: Unbuilt;
  _receiveVersusAttackResult: Unbuilt;
  _receiveVersusRankUpdate: Unbuilt;
  _registerVersusInvasionAward: (cascade: CascadeState, cell: BoardCell, points: number) => boolean;
  _releaseAllVersusParasites: VersusAttackComposition['_releaseAllVersusParasites'];
  _releaseVersusOpponentRenderState: () => void;
  _renderVersusOpponent: (now: number) => void;
  /**
   * Absent from versusCallsNames, although the intel and stats renderers below are both in it, so
   * it must not be counted on before the assembly exists.
   */
  _renderVersusOpponentAvatars: Unbuilt;
  _renderVersusOpponentIntel: Unbuilt;
  _renderVersusOpponentStats: Unbuilt;
  /**
   * One of six resets ending in ForLevel, one for each attack, and no port here is declared as
   * covering them all. Wall and parasite attacks have no such reset in this interface, only a
   * clear operation, so a new level has to consider both groups.
   */
  _resetVersusFallSpeedAttackForLevel: VersusAttackComposition['_resetVersusFallSpeedAttackForLevel'];
  _resetVersusHideNextForLevel: VersusAttackComposition['_resetVersusHideNextForLevel'];
  _resetVersusMessAttackForLevel: VersusAttackComposition['_resetVersusMessAttackForLevel'];
  _resetVersusReverseControlsForLevel: VersusAttackComposition['_resetVersusReverseControlsForLevel'];
  _resetVersusShrinkZoneAttackForLevel: VersusAttackComposition['_resetVersusShrinkZoneAttackForLevel'];
  _resetVersusTimeSpeedAttackForLevel: VersusAttackComposition['_resetVersusTimeSpeedAttackForLevel'];
  /**
   * Both arguments are a BoardCell, so swapping them compiles without complaint. The cell being
   * resolved comes first and the supporting skull second.
   */
  _resolveSettledVersusInvaderSkullDeath: (cell: BoardCell, supportingSkull: BoardCell) => boolean;
  /**
   * The piece limit is required but the card id is not, so the implementation must work without an
   * id. The boolean result is the only sign of refusal the type offers.
   */
  _sendVersusInvasionCard: (maxPieces: number, cardId?: string) => boolean;
  _sendVersusInvasionControl: Unbuilt;
  _settleVersusMirroredAttackPending: Unbuilt;
  _setVersusOpponentBoard: Unbuilt;
  _setVersusOpponentIntel: Unbuilt;
  _setVersusOpponentItemsView: Unbuilt;
  _showVersusMagicMirrorReflection: VersusAttackComposition['_showVersusMagicMirrorReflection'];
  _showVersusOpponentAttackNotice: Unbuilt;
  _showVersusQuickMessageBubble: Unbuilt;
  /**
   * The mess, shrink-zone and wall attacks each have a start-next port and a matching update port
   * further down. An attack kind added in this style needs both, plus a clear operation and an
   * entry in versusCallsNames for each.
   */
  _startNextVersusMessAttack: VersusAttackComposition['_startNextVersusMessAttack'];
  _startNextVersusShrinkZoneAttack: VersusAttackComposition['_startNextVersusShrinkZoneAttack'];
  _startNextVersusWallAttack: VersusAttackComposition['_startNextVersusWallAttack'];
  _storeVersusLiveRank: Unbuilt;
  /**
   * Left out of versusCallsNames, so callers need the finished assembly before they use it.
   */
  _syncVersusOpponentPlacementBadges: () => void;
  /**
   * Takes the time elapsed since the last step, in seconds, so a 16 millisecond frame is passed as
   * 0.016.
   */
  _updateVersusIncomingInvasion: (deltaSeconds: number) => void;
  /**
   * Takes a point in time where the update above takes a step. Both are plain numbers, so passing
   * a frame delta here, or a clock reading there, would compile and give wrong timing.
   */
  _updateVersusInvasionSession: (now: number) => void;
  /**
   * The four update ports from here on have no leading underscore. Names in the arrays are matched
   * as exact strings, so adding an underscore to one of them there would fail the satisfies check.
   */
  updateVersusMess: VersusAttackComposition['updateVersusMess'];
  updateVersusParasites: VersusAttackComposition['updateVersusParasites'];
  updateVersusShrinkZone: VersusAttackComposition['updateVersusShrinkZone'];
  updateVersusWallRise: VersusAttackComposition['updateVersusWallRise'];
  /**
   * This and the constants down to the time-speed bonus are read and not called, which keeps them
   * out of versusCallsNames. All are typed number, so only the suffix tells a duration in
   * milliseconds from a count, a character limit or an amount.
   */
  VERSUS_ATTACK_RESULT_TIMEOUT_MS: number;
  VERSUS_CARD_EXCHANGE_MAX_CARDS: number;
  VERSUS_CARD_EXCHANGE_STAGGER_MS: number;
  VERSUS_FALL_SPEED_ATTACK_BONUS: number;
  VERSUS_INVENTORY_EXCHANGE_ITEM_MS: number;
  VERSUS_INVENTORY_EXCHANGE_MAX_ITEMS: number;
  VERSUS_INVENTORY_EXCHANGE_MAX_PAYLOAD_CHARS: number;
  VERSUS_MESS_DURATION_MS: number;
  VERSUS_MESS_SWAP_PROGRESS: number;
  VERSUS_MISSION_COMBO_STEAL_AMOUNT: number;
  VERSUS_MISSION_SCORE_STEAL_AMOUNT: number;
  VERSUS_TIME_SPEED_ATTACK_BONUS: number;
  _versusAttackCardPresentation: VersusAttackComposition['_versusAttackCardPresentation'];
  _versusAttackEffects: VersusAttackComposition['_versusAttackEffects'];
  _versusAttackPresentationView: Unbuilt;
  /**
   * The session and the state below are separate ports with separate types, both settled in
   * VersusAttackComposition. Look there for their members before changing either.
   */
  _versusAttackSession: VersusAttackComposition['_versusAttackSession'];
  _versusAttackState: VersusAttackComposition['_versusAttackState'];
  /**
   * Exposes reset and nothing more, so any object with that method satisfies the port. Code that
   * needs more of the snapshot has to widen this type first.
   */
  _versusBoardSnapshot: { reset(): void };
  _versusCardExchangeSession: Unbuilt;
  /**
   * The mission kind is limited to score and combo. Adding a third means widening this union, and
   * the implementation must then return a number for it too.
   */
  _versusDuelMissionCapacity: (kind: 'score' | 'combo', limit: number) => number;
  _versusExpandZoneMaxCols: VersusAttackComposition['_versusExpandZoneMaxCols'];
  /**
   * A function and not an array, so the blockers are asked for at the time of use. A result kept
   * from an earlier call may no longer match the invasion.
   */
  _versusInvasionGravityBlockers: () => GravityBlocker[];
  _versusInvasionState: VersusInvasionState;
  _versusInventoryExchangeSession: Unbuilt;
  _versusInventoryTransferEffects: Unbuilt;
  _versusLiveRankByPlayer: Unbuilt;
  /**
   * Shows only clear to the rest of the game, just as the board snapshot port shows only reset.
   */
  _versusLiveRankSession: { clear(): void };
  _versusMagicMirror: VersusAttackComposition['_versusMagicMirror'];
  _versusMissionTransferView: Unbuilt;
  _versusOpponentAimCellBlocked: Unbuilt;
  _versusOpponentAimLandingRow: Unbuilt;
  _versusOpponentDisplayedCols: Unbuilt;
  _versusOpponentItemsViewActive: () => boolean;
  _versusOpponentReveal: Unbuilt;
  _versusOpponentUiSession: Unbuilt;
  /**
   * Rules, session and view of the parasites are three ports but take their types from one place,
   * VersusAttackComposition, so a change to the split begins there.
   */
  _versusParasiteRules: VersusAttackComposition['_versusParasiteRules'];
  _versusParasiteSession: VersusAttackComposition['_versusParasiteSession'];
  _versusParasiteView: VersusAttackComposition['_versusParasiteView'];
  /**
   * Still unchecked, although the eight separate maps above are typed. Prefer those where a single
   * kind of attack is needed, since mistakes there are caught at compile time.
   */
  _versusPendingAttacks: Unbuilt;
  /**
   * The result type has no null, so the implementation must return some text even for a player id
   * it does not know. The sprite lookup below is under the same rule.
   */
  _versusPlayerDisplayName: (playerId: string) => string;
  /**
   * May return null, for instance when there is no element to attach to, so callers have to test
   * the result before placing anything against it.
   */
  _versusQuickMessageAnchor: (playerId: string) => Element | null;
  _versusQuickMessageInput: Unbuilt;
  _versusSpriteUrl: (id: string) => string;
  /**
   * Not in versusCallsNames, whereas _versusWallCurrentSupportY is. Of the two wall queries, only
   * the latter can be held early through that list.
   */
  _versusWallAttackCanStart: VersusAttackComposition['_versusWallAttackCanStart'];
  _versusWallCurrentSupportY: VersusAttackComposition['_versusWallCurrentSupportY'];
  /**
   * The port spells XP in capitals and the type writes Xp. Keys are case-sensitive, so a lookup
   * spelled like the type would not find this port.
   */
  _versusXPTransferView: XpTransferView;
}

/** Operations that others may hold before this assembly exists. */
export const versusCallsNames = [
  '_activateVersusOpponentSwitch',
  '_applyVersusExpandZoneCard',
  '_applyVersusParasiteSwarmAttack',
  '_beginVersusInvasionCross',
  '_captureVersusAttackEffects',
  '_captureVersusBoard',
  '_captureVersusBotSummary',
  '_captureVersusIntel',
  '_captureVersusRank',
  '_clearVersusInvasionState',
  '_clearVersusMessAttackState',
  '_clearVersusParasiteState',
  '_clearVersusQuickMessagesUI',
  '_clearVersusShrinkZoneAttackState',
  '_clearVersusWallAttackState',
  '_clearVersusXPAttackState',
  '_closeVersusQuickMessageWheel',
  '_deliverVersusInvasionAwards',
  '_destroyVersusParasitesForHostObject',
  '_drawVersusOpponentMatch',
  '_finishVersusIncomingInvasionPiece',
  '_handleGamepadVersusOpponentItems',
  '_handleGamepadVersusQuickMessages',
  '_handleVersusOpponentItemsKeyDown',
  '_handleVersusOpponentItemsKeyUp',
  '_handleVersusOpponentKeyboardShortcut',
  '_handleVersusQuickMessageKeyDown',
  '_handleVersusQuickMessageKeyUp',
  '_isVersusMessReplaceableCell',
  '_queueVersusOpponentIntelRender',
  '_receiveVersusAttack',
  '_receiveVersusAttackResult',
  '_receiveVersusRankUpdate',
  '_registerVersusInvasionAward',
  '_releaseAllVersusParasites',
  '_releaseVersusOpponentRenderState',
  '_renderVersusOpponent',
  '_renderVersusOpponentIntel',
  '_renderVersusOpponentStats',
  '_resetVersusFallSpeedAttackForLevel',
  '_resetVersusHideNextForLevel',
  '_resetVersusMessAttackForLevel',
  '_resetVersusReverseControlsForLevel',
  '_resetVersusShrinkZoneAttackForLevel',
  '_resetVersusTimeSpeedAttackForLevel',
  '_resolveSettledVersusInvaderSkullDeath',
  '_sendVersusInvasionCard',
  '_sendVersusInvasionControl',
  '_setVersusOpponentBoard',
  '_setVersusOpponentIntel',
  '_setVersusOpponentItemsView',
  '_settleVersusMirroredAttackPending',
  '_showVersusMagicMirrorReflection',
  '_showVersusOpponentAttackNotice',
  '_showVersusQuickMessageBubble',
  '_startNextVersusMessAttack',
  '_startNextVersusShrinkZoneAttack',
  '_startNextVersusWallAttack',
  '_storeVersusLiveRank',
  '_updateVersusIncomingInvasion',
  '_updateVersusInvasionSession',
  '_versusAttackCardPresentation',
  '_versusDuelMissionCapacity',
  '_versusExpandZoneMaxCols',
  '_versusInvasionGravityBlockers',
  '_versusOpponentAimCellBlocked',
  '_versusOpponentAimLandingRow',
  '_versusOpponentDisplayedCols',
  '_versusOpponentItemsViewActive',
  '_versusPlayerDisplayName',
  '_versusQuickMessageAnchor',
  '_versusSpriteUrl',
  '_versusWallCurrentSupportY',
  'updateVersusMess',
  'updateVersusParasites',
  'updateVersusShrinkZone',
  'updateVersusWallRise',
] as const satisfies readonly (keyof VersusInteractionAssembly)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForVersusInteractionAssembly = [
  'CAM_H',
  'CARD_DEFS',
  'GAME_H',
  'GAME_W',
  'HH',
  'MATCH_BREAK_DURATION_MS',
  '_activeWorldLevelInfo',
  '_addCascadeWaveScore',
  '_anvilChains',
  '_boardDimensions',
  '_boardLevelState',
  '_bombEarthquakeQueue',
  '_cardState',
  '_cardText',
  '_cascadeWaveHadMatches',
  '_clearLavaHeatBeforeCellRemoval',
  '_completeFinishedMissionsBeforeResume',
  '_currentGravityBlockers',
  '_cursedStatueCanWake',
  '_cursedStatueRefreshTexture',
  '_deathmatchRunState',
  '_earthquakeSession',
  '_gameBoard',
  '_gamepadButtonPressed',
  '_gameplayCamera',
  '_gameplayTiming',
  '_gameplayViewLifecycle',
  '_hasBlockingOverlayOpen',
  '_hasPendingBoardResolution',
  '_heldGameplayInput',
  '_hudAwards',
  '_identity',
  '_invalidateAdminBotPlanAfterBoardChange',
  '_inventoryItemMeta',
  '_inventoryState',
  '_isDeathmatchMode',
  '_isGearOrientableCell',
  '_isSkullLethalVictim',
  '_jackpotRuntimeState',
  '_jokerTransformSession',
  '_killBlockEffect',
  '_languagePreferences',
  '_levelCompletionState',
  '_markBoardGravityMotion',
  '_missionState',
  '_mysteryRevealSession',
  '_newCascadeState',
  '_normalizeMissionComboSize',
  '_normalizedBlockRotation',
  '_pendingGearMatchResolutions',
  '_portalCloseView',
  '_pushedBoardState',
  '_resetGameplayInputState',
  '_runMode',
  '_runProgress',
  '_sendDeathmatchDamage',
  '_setBlockVisualRotation',
  '_setPortalSlideDirFromInput',
  '_stopFastDropHold',
  '_stopHeldMove',
  '_syncHeldFastDrop',
  '_updateGearIndicators',
  '_updateItemsPanel',
  '_updateRankDisplay',
  '_updateXPUI',
  '_versusBoardExchangeSession',
  '_versusHallucinations',
  '_versusHorizontalInputDirection',
  '_versusMatchCaptureEffects',
  '_versusPieceRain',
  '_versusRules',
  '_versusWorldShift',
  '_worldHudView',
  '_xpState',
  'activeTypeCount',
  'advanceLevelFromMissions',
  'applyGravity',
  'applyPosTilt',
  'applyScoreGain',
  'buildGridVisuals',
  'cellPos',
  'cancelTimeout',
  'clientToBodyPoint',
  'createBlockGroup',
  'createFixedObstacleCell',
  'createGhostGroup',
  'crypto',
  'currentFallCellsPerSecond',
  'currentY',
  'document',
  'getLevelConfig',
  'hiddenRewardHoleKey',
  'localeForLang',
  'missionsComplete',
  'onResize',
  'performance',
  'playCampaignPracticeAdvanceSound',
  'playLandSound',
  'playMatchSound',
  'playMenuConfirmSound',
  'playVersusMagicMirrorSound',
  'processMatchWave',
  'enqueueMicrotask',
  'rectToBodyRect',
  'refreshNextDisplay',
  'removeSceneObject',
  'scene',
  'startTimeout',
  'showFloatingText',
  'spawnBlock',
  'stagePointFromWorld',
  'startFastDrop',
  't',
  'textureFromCanvas',
  'triggerScoreCounter',
  'triggerSkullGameOver',
  'updateMissionUI',
  'updateUI',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForVersusInteractionAssembly = [
  'BOARD_BACKGROUND_ALPHA',
  'BOARD_EDGE_ALPHA',
  'BOARD_GRID_ALPHA',
  '_layoutVersusBoards',
  '_decodedImageCache',
  'hiddenRewardHolePreviewURLs',
  'ensureHiddenRewardHole',
  '_consumeGameplayKey',
  '_boardGridVisuals',
  'gridVisuals',
  'createFixedObstacleGroup',
  '_worldFrameView',
  'GAMEPAD_DEAD_ZONE',
  '_versusInventoryExchangeModel',
  'mysteryCellData',
  'BLOCK_COLLISION_EPS',
  '_botMovement',
  'MAX_VERSUS_XP_MAX',
  'VERSUS_WALL_CHAOS_BOMB_CHANCE',
  'VERSUS_WALL_CHAOS_SKULL_CHANCE',
  '_cardActivationRules',
  '_opponentActiveEffectsView',
  '_pauseUpgradesView',
  '_versusCardExchangeModel',
  '_versusXpTheft',
  '_versusBoardExchangeBoard',
  '_readVersusQuickMessages',
  '_versusOpponentPointer',
  '_MATCHABLE_SPECIALS',
  'playPortalEntrySound',
  'playPortalExitSound',
  'playVersusAttackNoticeSound',
  'playVersusEmptyStealSound',
  'playVersusFallSpeedAttackSound',
  'playVersusHideNextAttackSound',
  'playVersusIncomingAttackSound',
  'playVersusInventoryExchangeBlup',
  'playVersusMessAttackSound',
  'playVersusParasiteArrivalSound',
  'playVersusParasiteDrainSound',
  'playVersusParasiteReleaseSound',
  'playVersusReverseAttackSound',
  'playVersusStealGuardSound',
  'playVersusTimeSpeedAttackSound',
  'playVersusXPStealSound',
  'encodeAddressPart',
  '_applyVersusCardExchangeAttack',
  '_applyVersusInventoryExchangeAttack',
  '_awardItem',
  '_clearVersusInventoryAttackLaunch',
  '_completeVersusCardExchangeSender',
  '_completeVersusInventoryExchangeSender',
  '_creditVersusStolenCard',
  '_creditVersusStolenItem',
  '_fillItemSlotsFromQueue',
  '_inventoryCardDef',
  '_inventoryStackIndex',
  '_inventoryStacks',
  '_isInventoryCardItem',
  '_markGamepadGameplayInput',
  '_markKeyboardGameplayInput',
  '_normalizeVersusInventoryExchangeItems',
  '_normalizeVersusTransferredItem',
  '_replaceVersusInventory',
  '_restoreFailedVersusCardExchange',
  '_restoreFailedVersusInventoryExchange',
  '_returnUnusedVersusAttackCard',
  '_returnUnusedVersusStealItemCard',
  '_stealRandomVersusInventoryCard',
  '_stealRandomVersusInventoryItem',
  '_versusLivePlacement',
  '_animatePortalClose',
  '_findGridCellRef',
  '_layoutFloatingTextEntry',
  '_resetVersusHorizontalControlInput',
  '_setPortalTravelerForeground',
  'blockRowsAtY',
  'cellPassesCurrent',
  'chooseJokerTargetType',
  'currentTouchedCols',
  'currentTouchedRows',
  'normalFallCellsPerSecond',
  'visualCurrentRow',
  '_appendVersusActiveCards',
  '_applyDeathmatchDamage',
  '_applyDeathmatchFlailDamage',
  '_cardFamilyId',
  '_cardRarityLabel',
  '_consumeActiveCard',
  '_normalizeVersusActiveCards',
  '_replaceVersusActiveCards',
  '_syncOracleLookaheadQueue',
  '_applyVersusBoardExchangeAttack',
  '_completeVersusBoardExchangeSender',
  '_gearIndicatorFrontMesh',
  '_gearOrientationNotchEligible',
  '_restoreFailedVersusBoardExchange',
  '_setGearIndicatorOnCell',
  'applyHiddenRewardToBlockCell',
  '_isBoardClearTarget',
  'playSkullDeathSound',
  'triggerGameOver',
  '_requestBoardFlip',
  '_startHeldMove',
  '_syncMouseFastDropForCurrent',
  '_receiveCoopPacket',
  '_syncVersusDuelScoreMission',
  'campaignJourneyWorldForGlobalLevel',
] as const satisfies readonly (keyof GamePorts)[];

/**
 * Only names found in the two arrays can be read through this type. Indexing each array type with
 * number turns its literals into a union, and Pick keeps just those keys. A new dependency must
 * therefore be added to an array before the code using it compiles, and removing a name breaks
 * each typed use of it. Which array holds a name makes no difference here, and a name in both is
 * harmless. Unlike Omit, Pick does not strip this interface's own members, so keep them out of the
 * arrays.
 */
export type VersusInteractionAssemblyPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForVersusInteractionAssembly)[number]
  | (typeof localRuntimePortsForVersusInteractionAssembly)[number]
>;
