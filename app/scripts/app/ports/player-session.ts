/*
 * Describes what the player session shares with the game: the board and run state, the inventory,
 * rewards, versus exchanges, ranks and input devices. Much of this is shared mutable state: the
 * hud, inferno and match resolution lists all name `_gameplayTiming` and `_runProgress`, so these
 * must stay single objects that everyone reads. In return the session names ports such as
 * `refreshNextDisplay` from the hud and `_skullDeathSequence` from match resolution. Because the
 * needs are mutual, playerCallsNames marks the operations that may be held early, while state
 * objects are read from the ports at the time of use.
 */
import type { EditorGamepadModalDeps, EditorGamepadPanelDeps } from '../../editor/controls/ports';
import type { EditorLevelExtraControllers } from '../../editor/visit/extra-controllers';
import type { BombDroughtSession } from '../../game/blocks/bomb/drought';
import type { PotionLevelCompletion } from '../../game/blocks/potion-level-completion';
import type { SkullPotionProgress } from '../../game/blocks/skull/potion-progress';
import type { TreasureRewardSession } from '../../game/blocks/treasure-reward-session';
import type { BoardGravitySession } from '../../game/board/gravity/session';
import type { GameBoard } from '../../game/board/types';
import type { BoardArrivalAnimation } from '../../game/effects/board-arrival-animation';
import type { GameplayTiming, RunProgress } from '../../game/engine/types';
import type { LevelActivationController } from '../../game/launch/level-activation-controller';
import type { LevelCompletionState } from '../../game/outcome/types';
import type { JackpotRuntimeState } from '../../game/rewards/jackpot-runtime-state';
import type { SurvivalHazardSession } from '../../game/survival/survival-hazard-session';
import type { SurvivalProgressSession } from '../../game/survival/survival-progress';
import type { SurvivalRunController } from '../../game/survival/survival-run';
import type { OpenControllerFriendlyFile } from '../../input/gamepad/controller-file-runtime';
import type { ControllerInputState } from '../../input/gamepad/controller-input-state';
import type { EditorGamepadModal, WebControllerTooltip } from '../../input/gamepad/editor-controller-types';
import type { GamepadDeviceSession } from '../../input/gamepad/gamepad-device-session';
import type { GamepadDisconnectController } from '../../input/gamepad/gamepad-disconnect';
import type { GamepadGameplaySession } from '../../input/gamepad/gamepad-gameplay';
import type { GamepadInputRouter } from '../../input/gamepad/gamepad-input-router';
import type { GamepadPresenceSession } from '../../input/gamepad/gamepad-presence-session';
import type { SyntheticGamepadKey } from '../../input/gamepad/synthetic-gamepad-key';
import type { ResetGameplayInput } from '../../input/gameplay-input-reset';
import type { GameplayKeyboardHoldSession } from '../../input/gameplay-keyboard-holds';
import type { InputModeSession } from '../../input/input-mode-session';
import type {
  VirtualKeyboardController,
  VirtualKeyboardState,
} from '../../input/virtual-keyboard/virtual-keyboard-types';
import type {
  SteamProgressRuntime,
  VersusInventoryExchangeModel,
  VersusInventoryStealSession,
} from '../../inventory/gameplay-composition-types';
import type { GameplayInventoryRuntime } from '../../inventory/gameplay-inventory-runtime';
import type { GameplayItems } from '../../inventory/gameplay-items';
import type { ItemAwardOptions } from '../../inventory/item-award';
import type { GameplayInventoryState } from '../../inventory/slot-state';
import type { InventoryItem, InventoryStack, PickupSource } from '../../inventory/types';
import type { ControllerFileBrowser } from '../../menu/file-browser/file-browser-types';
import type { GameplayLeaderboard } from '../../rankings/gameplay-leaderboard';
import type { GameplayRankSession } from '../../rankings/gameplay-rank-session';
import type { PadDirection } from '../../runtime/gamepad-layout';
import type { VersusCardExchangeSession } from '../../versus/exchanges/cards/card-exchange-session';
import type { VersusInventoryExchangeSession } from '../../versus/exchanges/inventory/inventory-exchange-session';
import type { GamePorts } from './game-ports';

/** What the player session gives to the rest of the game. */
export interface PlayerSessionAssembly {
  /**
   * Belongs to the treasure reward session, as do the gold bag, hourglass and treasure chest
   * awards. The type argument InventoryItem ties all of them to the same item type as
   * `_treasureRewards`.
   */
  _addTimeSeconds: TreasureRewardSession<InventoryItem>['addTimeSeconds'];
  /**
   * The entries are `unknown`, so each must be checked before its fields are read. Leaving the
   * argument out is legal and is not the same input as an empty array.
   */
  _applyLeaderboardScores: (scores?: readonly unknown[]) => boolean;
  /**
   * The card exchange is spread over five names from VersusCardExchangeSession: start sender,
   * apply, complete sender, restore failed and clear. They must share one session, since an
   * exchange begun in one could not be completed or restored in another.
   */
  _applyVersusCardExchangeAttack: VersusCardExchangeSession['apply'];
  /**
   * The inventory exchange has the same five operations as the card exchange plus `finish`. Its
   * session object is not handed out here; `_versusInventoryExchangeSession` is one of the ports
   * this assembly takes in.
   */
  _applyVersusInventoryExchangeAttack: VersusInventoryExchangeSession['apply'];
  /**
   * The six awards that take ItemAwardOptions share this shape: options may be omitted, and a
   * boolean comes back. Check that result where a later step depends on the award, since a false
   * return raises no error.
   */
  _awardBoardClear: (options?: ItemAwardOptions) => boolean;
  _awardEarthquake: (options?: ItemAwardOptions) => boolean;
  _awardGoldBag: TreasureRewardSession<InventoryItem>['awardGoldBag'];
  _awardHourglass: TreasureRewardSession<InventoryItem>['awardHourglass'];
  _awardIceBoot: (options?: ItemAwardOptions) => boolean;
  /**
   * The general award, taken from GameplayInventoryRuntime, so its signature follows that type and
   * need not match the six awards with written-out signatures.
   */
  _awardItem: GameplayInventoryRuntime['award'];
  _awardPotion: (options?: ItemAwardOptions) => boolean;
  _awardSecretGoggles: (options?: ItemAwardOptions) => boolean;
  _awardTreasureChest: TreasureRewardSession<InventoryItem>['awardTreasureChest'];
  _awardUpgradeCard: (options?: ItemAwardOptions) => boolean;
  _boardArrival: BoardArrivalAnimation;
  /**
   * Created on this side, yet match resolution types `gridPiecesSettled`,
   * `boardGravitySettledReady` and `_markBoardGravityMotion` from the same session type. Replacing
   * the object during a run would leave functions bound to the old one looking at stale state.
   */
  _boardGravitySession: BoardGravitySession;
  _bombDrought: BombDroughtSession;
  _cancelDeathFlowForAutoPotion: () => void;
  _clearAutoPotionCardConsumeFeedback: () => void;
  _clearPhysicalKeyboardGameplayHolds: GameplayKeyboardHoldSession['clear'];
  _clearVersusCardExchangeState: VersusCardExchangeSession['clear'];
  _clearVersusInventoryAttackLaunch: () => boolean;
  _clearVersusInventoryExchangeState: VersusInventoryExchangeSession['clear'];
  /**
   * Closing the file browser is not in playerCallsNames, though `_openControllerFriendlyFile` is.
   * The virtual keyboard is split the same way: `_openVirtualKeyboard` is listed and
   * `_closeVirtualKeyboard` is not.
   */
  _closeControllerFileBrowser: ControllerFileBrowser['close'];
  _closeVirtualKeyboard: VirtualKeyboardController['close'];
  _completeVersusCardExchangeSender: VersusCardExchangeSession['completeSender'];
  _completeVersusInventoryExchangeSender: VersusInventoryExchangeSession['completeSender'];
  /**
   * Null is a possible answer and must be tested before any comparison. In JavaScript null counts
   * as 0 in `<=`, so `null <= 10` is true, and an unchecked null would pass for a place in the top
   * ten.
   */
  _computeRank: (score: number) => number | null;
  _controllerFileBrowserBack: () => boolean;
  _controllerInputState: ControllerInputState;
  _creditVersusStolenCard: VersusInventoryStealSession['creditCard'];
  _creditVersusStolenItem: VersusInventoryStealSession['creditItem'];
  _dispatchGamepadKey: SyntheticGamepadKey['dispatch'];
  _editorExtraControllers: EditorLevelExtraControllers;
  /**
   * Null is an accepted argument, so the result of a `querySelector` call can be passed straight
   * in without a check first.
   */
  _editorGamepadIsUsable: (element: Element | null) => boolean;
  _editorGamepadModal: EditorGamepadModal;
  _editorGamepadModalDeps: EditorGamepadModalDeps;
  _editorGamepadModalSetFocus: EditorGamepadModal['setFocus'];
  _editorGamepadPanelDeps: EditorGamepadPanelDeps;
  _fillItemSlotsFromQueue: () => void;
  _finishVersusInventoryExchange: VersusInventoryExchangeSession['finish'];
  /**
   * The one board that the inferno and match resolution lists also name. They work on it through
   * this port, so a change to its type reaches both.
   */
  _gameBoard: GameBoard;
  GAMEPAD_DEAD_ZONE: number;
  _gamepadAxisDir: GamepadDeviceSession['axisDir'];
  _gamepadButtonEdge: GamepadDeviceSession['buttonEdge'];
  _gamepadButtonPressed: GamepadDeviceSession['buttonPressed'];
  /**
   * Narrowed with Pick to `takeMissed`. The rest of GamepadDisconnectController stays out of reach
   * for other code, and widening the Pick would make more of it part of this contract.
   */
  _gamepadDisconnect: Pick<GamepadDisconnectController, 'takeMissed'>;
  _gamepadGameplay: GamepadGameplaySession;
  _gamepadPresence: GamepadPresenceSession;
  /**
   * Takes the browser's Gamepad object. Some browsers return a snapshot from `getGamepads`, so a
   * pad kept from an earlier frame may still show old axis values; pass one that was just read.
   */
  _gamepadPrimaryAxis: (pad: Gamepad) => PadDirection;
  /**
   * The whole hold session, next to its two picked operations `clear` and `latest`. Clearing
   * through either route must empty the same record, or a key could still count as held after a
   * reset.
   */
  _gameplayKeyboardHolds: GameplayKeyboardHoldSession;
  _gameplayLeaderboard: GameplayLeaderboard;
  _gameplayTiming: GameplayTiming;
  _hideCwWebControllerTooltip: WebControllerTooltip['hide'];
  HORIZONTAL_REPEAT_INTERVAL_MS: number;
  _inputModeSession: InputModeSession;
  _inventoryCardDef: GameplayItems['cardDefinition'];
  _inventoryItemMeta: GameplayItems['itemMeta'];
  /**
   * The return type has no null or undefined, so an item without a stack must be reported as some
   * number as well. Check the result before using it as an index.
   */
  _inventoryStackIndex: (item: InventoryItem) => number;
  /**
   * The input is a readonly array, so the function may not change the caller's list through it.
   * The argument is optional, whereas `_replaceVersusInventory` insists on one.
   */
  _inventoryStacks: (items?: readonly InventoryItem[]) => InventoryStack[];
  _inventoryState: GameplayInventoryState;
  _isInventoryCardItem: GameplayItems['isCard'];
  _isPotionAvailable: () => boolean;
  _jackpotRuntimeState: JackpotRuntimeState;
  _latestPhysicalKeyboardGameplayHold: GameplayKeyboardHoldSession['latest'];
  _levelActivation: LevelActivationController;
  /**
   * Shared with the hud, match resolution and navigation, which all name it as a port. Change its
   * fields in place, as a new object would not reach code that already holds this one.
   */
  _levelCompletionState: LevelCompletionState;
  _markGamepadGameplayInput: () => void;
  _markKeyboardGameplayInput: () => void;
  _normalizeVersusInventoryExchangeItems: VersusInventoryExchangeModel['normalizeItems'];
  _normalizeVersusTransferredItem: VersusInventoryExchangeModel['normalizeItem'];
  _openControllerFriendlyFile: OpenControllerFriendlyFile;
  _openVirtualKeyboard: VirtualKeyboardController['open'];
  /**
   * Bound to PickupSource, the type that says where a pickup came from, so a new source has to be
   * added to that type before it can pass through here.
   */
  _potionLevelCompletion: PotionLevelCompletion<PickupSource>;
  _refreshLeaderboardForGameplay: GameplayRankSession['refresh'];
  _releaseEditorGamepadPanelNavigation: () => void;
  _replaceVersusInventory: (items: readonly InventoryItem[]) => void;
  /**
   * The type ResetGameplayInput is itself the function's type, not an object with methods.
   * Navigation names this port, but it is not in playerCallsNames, so it is looked up when needed.
   */
  _resetGameplayInputState: ResetGameplayInput;
  _restoreFailedVersusCardExchange: VersusCardExchangeSession['restoreFailed'];
  _restoreFailedVersusInventoryExchange: VersusInventoryExchangeSession['restoreFailed'];
  /**
   * Taken from the steal session, while `_returnUnusedVersusStealItemCard` has its own written-out
   * signature and returns a boolean. The two returns are separate operations for separate cards.
   */
  _returnUnusedVersusAttackCard: VersusInventoryStealSession['returnUnusedAttackCard'];
  _returnUnusedVersusStealItemCard: () => boolean;
  _runProgress: RunProgress;
  /**
   * The three setters `setControlInputMode`, `setCursorHidden` and `setPointerInputActive` all
   * come from InputModeSession, which is also given out whole. They should act on that same
   * object, so that the cursor and the input mode do not drift apart.
   */
  _setControlInputMode: InputModeSession['setControlInputMode'];
  _setCursorHidden: InputModeSession['setCursorHidden'];
  _setPointerInputActive: InputModeSession['setPointerInputActive'];
  _skullPotionProgress: SkullPotionProgress;
  _startVersusCardExchangeSender: VersusCardExchangeSession['startSender'];
  _startVersusInventoryExchangeSender: VersusInventoryExchangeSession['startSender'];
  _stealRandomVersusInventoryCard: VersusInventoryStealSession['stealCard'];
  _stealRandomVersusInventoryItem: VersusInventoryStealSession['stealItem'];
  _steamAchievement: SteamProgressRuntime['award'];
  _storeInventoryCard: GameplayInventoryRuntime['storeCard'];
  _survivalHazards: SurvivalHazardSession;
  _survivalProgress: SurvivalProgressSession;
  _survivalRun: SurvivalRunController;
  _trackSteamGamePlayed: SteamProgressRuntime['recordGamePlayed'];
  _treasureRewards: TreasureRewardSession<InventoryItem>;
  /** Once per frame: redraws the items panel when what it shows in grey has changed. */
  _syncItemAvailability: () => void;
  /**
   * The boolean lets the caller decide whether to go on with the death flow.
   * `_cancelDeathFlowForAutoPotion` is a separate operation without a result, so this type does
   * not promise that a rescue also cancels a flow already running.
   */
  _tryAutoPotionRescue: () => boolean;
  updateGamepadInput: GamepadInputRouter['update'];
  _updateItemsPanel: () => void;
  _updateRankDisplay: GameplayRankSession['updateDisplay'];
  /**
   * Takes a bare number and returns nothing, so a refused or out-of-range index cannot be told
   * from the call. `_useItemSlot` is typed from the inventory runtime and is a separate entry
   * point.
   */
  _useItem: (index: number) => void;
  _useItemSlot: GameplayInventoryRuntime['useSlot'];
  /**
   * The full model, from which `normalizeItem`, `normalizeItems` and `withoutUsedExchangeCard` are
   * also offered singly. Both routes should lead to one model, so items are normalized by the same
   * rules whichever is used.
   */
  _versusInventoryExchangeModel: VersusInventoryExchangeModel;
  _versusInventoryWithoutUsedExchangeCard: VersusInventoryExchangeModel['withoutUsedExchangeCard'];
  _versusLivePlacement: GameplayRankSession['livePlacement'];
  /**
   * Only the state is shared as an object; the controller appears solely through its `open` and
   * `close` operations. Go through those to open or close the keyboard, so that state and display
   * change together.
   */
  _virtualKeyboardState: VirtualKeyboardState;
}

/** Operations that others may hold before this assembly exists. */
export const playerCallsNames = [
  '_addTimeSeconds',
  '_applyLeaderboardScores',
  '_applyVersusCardExchangeAttack',
  '_applyVersusInventoryExchangeAttack',
  '_awardBoardClear',
  '_awardEarthquake',
  '_awardGoldBag',
  '_awardHourglass',
  '_awardIceBoot',
  '_awardItem',
  '_awardPotion',
  '_awardSecretGoggles',
  '_awardTreasureChest',
  '_awardUpgradeCard',
  '_cancelDeathFlowForAutoPotion',
  '_clearAutoPotionCardConsumeFeedback',
  '_clearPhysicalKeyboardGameplayHolds',
  '_clearVersusCardExchangeState',
  '_clearVersusInventoryAttackLaunch',
  '_clearVersusInventoryExchangeState',
  '_completeVersusCardExchangeSender',
  '_completeVersusInventoryExchangeSender',
  '_computeRank',
  '_creditVersusStolenCard',
  '_creditVersusStolenItem',
  '_dispatchGamepadKey',
  '_editorGamepadIsUsable',
  '_editorGamepadModalSetFocus',
  '_fillItemSlotsFromQueue',
  '_finishVersusInventoryExchange',
  '_gamepadAxisDir',
  '_gamepadButtonEdge',
  '_gamepadButtonPressed',
  '_gamepadPrimaryAxis',
  '_inventoryCardDef',
  '_inventoryItemMeta',
  '_inventoryStackIndex',
  '_inventoryStacks',
  '_isInventoryCardItem',
  '_isPotionAvailable',
  '_latestPhysicalKeyboardGameplayHold',
  '_markGamepadGameplayInput',
  '_markKeyboardGameplayInput',
  '_normalizeVersusInventoryExchangeItems',
  '_normalizeVersusTransferredItem',
  '_openControllerFriendlyFile',
  '_openVirtualKeyboard',
  '_refreshLeaderboardForGameplay',
  '_releaseEditorGamepadPanelNavigation',
  '_replaceVersusInventory',
  '_restoreFailedVersusCardExchange',
  '_restoreFailedVersusInventoryExchange',
  '_returnUnusedVersusAttackCard',
  '_returnUnusedVersusStealItemCard',
  '_setControlInputMode',
  '_setCursorHidden',
  '_setPointerInputActive',
  '_startVersusCardExchangeSender',
  '_startVersusInventoryExchangeSender',
  '_stealRandomVersusInventoryCard',
  '_stealRandomVersusInventoryItem',
  '_steamAchievement',
  '_storeInventoryCard',
  '_trackSteamGamePlayed',
  '_syncItemAvailability',
  '_tryAutoPotionRescue',
  '_updateItemsPanel',
  '_updateRankDisplay',
  '_useItem',
  '_useItemSlot',
  '_versusInventoryWithoutUsedExchangeCard',
  '_versusLivePlacement',
  'updateGamepadInput',
] as const satisfies readonly (keyof PlayerSessionAssembly)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForPlayerSessionAssembly = [
  '_tickCardDurations',
  '_applyLevelStartCardEffects',
  'CARD_DEFS',
  'LEVEL_CONFIGS',
  '_boardDimensions',
  '_boardLevelState',
  '_campaignEndgameStats',
  '_cardState',
  '_cardText',
  '_clampEditorCols',
  '_clearBufferedMove',
  '_completeFinishedMissionsBeforeResume',
  '_controlsIntro',
  '_deathmatchRunState',
  '_editorDocument',
  '_editorMode',
  '_finishTouchGameplayGesture',
  '_hasBlockingOverlayOpen',
  '_heldGameplayInput',
  '_hideGamepadDisconnectDialog',
  '_horizontalMotionState',
  '_identity',
  '_infernoIntro',
  '_infernoVictoryView',
  '_isAdminModeActive',
  '_isAttractorMainMenuEligible',
  '_isDeathmatchMode',
  '_languagePreferences',
  '_levelOvertime',
  '_materialConversionView',
  '_missionState',
  '_pauseSessionController',
  '_releaseAllVersusParasites',
  '_runMode',
  '_sendDeathmatchDamage',
  '_setPortalSlideDirFromInput',
  '_setVersusOpponentItemsView',
  '_settingsSlot',
  '_skullDeathSequence',
  '_specialIntroSession',
  '_startNextVersusMessAttack',
  '_startNextVersusShrinkZoneAttack',
  '_startNextVersusWallAttack',
  '_stopFastDropHold',
  '_stopHeldMove',
  '_stopMouseFastDrop',
  '_syncEnvironmentalProtectionVisuals',
  '_syncHeldFastDrop',
  '_trackCampaignEndgameStats',
  '_versusAttackState',
  '_versusExpandZoneMaxCols',
  '_versusHorizontalInputDirection',
  '_versusInventoryExchangeSession',
  '_versusOpponentReveal',
  '_versusOpponentUiSession',
  '_versusRules',
  '_versusWallAttackCanStart',
  'advanceLevelFromMissions',
  'applyI18n',
  'blockAssetUrl',
  'cancelFrame',
  'cellPos',
  'cancelInterval',
  'clientToBodyPoint',
  'crypto',
  'document',
  'hideGameoverImg',
  'hideOverlay',
  'localeForLang',
  'missionsComplete',
  'navigator',
  'performance',
  'playCampaignPracticeAdvanceSound',
  'playMenuConfirmSound',
  'playVersusMagicMirrorSound',
  'enqueueMicrotask',
  'rectToBodyRect',
  'refreshNextDisplay',
  'requestFrame',
  'resetTimeWarningState',
  'resumeGameplayIfNotPaused',
  'startInterval',
  'showFloatingText',
  'showPauseMenu',
  'startFastDrop',
  't',
  'tLabel',
  'updateMissionUI',
  'updateTimerUI',
  'updateUI',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type PlayerSessionAssemblyPorts = Omit<GamePorts, keyof PlayerSessionAssembly>;
