/*
 * Describes, in types alone, how the inventory and the controller layer of a player's session are
 * joined. Each side is made by a factory that takes an object of ports and returns its own
 * operations. The two depend on each other: the inventory's ports include the controller calls,
 * and the controller's ports include everything that the inventory returns. Neither result can
 * therefore be complete before the other, and a factory shouldn't call across while it is still
 * building.
 */
import type { PlayerSessionAssembly, PlayerSessionAssemblyPorts } from '../../app/ports/player-session';
import type { SessionStateRuntimeComposition } from './session-state-composition';
import type { InventoryCalls, SessionStateParts } from './session-state-composition-parts';

/** What the controller's layer gives to the inventory alone. */
export interface ControllerCalls {
  /** What happens to the game when its controller is gone. */
  _gamepadDisconnect: { handle(now: number, pad?: unknown, options?: object): unknown };
  /** The on-screen keyboard. */
  _virtualKeyboard: unknown;
  /** Whether the on-screen keyboard serves this element. */
  _isVirtualKeyboardTextTarget(element: Element | null): boolean;
}

/**
 * The last two parts come from the controller's side: its composition extends ControllerCalls and
 * lists the same two keyboard members. Taking one of them away there breaks what the inventory is
 * promised here.
 */
export type InventoryGameplayPorts = PlayerSessionAssemblyPorts &
  SessionStateRuntimeComposition &
  ControllerCalls &
  Pick<PlayerSessionAssembly, '_openVirtualKeyboard' | '_virtualKeyboardState'>;

/** The inventory's operations, and what else needs the slots. */
export interface InventoryGameplayRuntimeComposition
  extends InventoryCalls,
    Pick<
      PlayerSessionAssembly,
      | '_addTimeSeconds'
      | '_applyVersusCardExchangeAttack'
      | '_applyVersusInventoryExchangeAttack'
      | '_awardBoardClear'
      | '_awardEarthquake'
      | '_awardGoldBag'
      | '_awardHourglass'
      | '_awardIceBoot'
      | '_awardItem'
      | '_awardPotion'
      | '_awardSecretGoggles'
      | '_awardTreasureChest'
      | '_awardUpgradeCard'
      | '_cancelDeathFlowForAutoPotion'
      | '_clearAutoPotionCardConsumeFeedback'
      | '_clearVersusCardExchangeState'
      | '_clearVersusInventoryAttackLaunch'
      | '_clearVersusInventoryExchangeState'
      | '_completeVersusCardExchangeSender'
      | '_completeVersusInventoryExchangeSender'
      | '_creditVersusStolenCard'
      | '_creditVersusStolenItem'
      | '_fillItemSlotsFromQueue'
      | '_finishVersusInventoryExchange'
      | '_inputModeSession'
      | '_inventoryCardDef'
      | '_inventoryItemMeta'
      | '_inventoryStackIndex'
      | '_inventoryStacks'
      | '_isInventoryCardItem'
      | '_isPotionAvailable'
      | '_normalizeVersusInventoryExchangeItems'
      | '_normalizeVersusTransferredItem'
      | '_potionLevelCompletion'
      | '_replaceVersusInventory'
      | '_restoreFailedVersusCardExchange'
      | '_restoreFailedVersusInventoryExchange'
      | '_returnUnusedVersusAttackCard'
      | '_returnUnusedVersusStealItemCard'
      | '_setControlInputMode'
      | '_setCursorHidden'
      | '_setPointerInputActive'
      | '_startVersusCardExchangeSender'
      | '_startVersusInventoryExchangeSender'
      | '_stealRandomVersusInventoryCard'
      | '_stealRandomVersusInventoryItem'
      | '_steamAchievement'
      | '_storeInventoryCard'
      | '_trackSteamGamePlayed'
      | '_treasureRewards'
      | '_tryAutoPotionRescue'
      | '_updateItemsPanel'
      | '_useItem'
      | '_useItemSlot'
      | '_versusInventoryExchangeModel'
      | '_versusInventoryWithoutUsedExchangeCard'
    > {
  /**
   * Takes the same arguments as handle of _gamepadDisconnect above, so the two signatures should
   * change together. The unknown result means that a caller must check it before using it.
   */
  _handleGamepadDisconnected(now: number, pad?: unknown, options?: object): unknown;
  _handlePointerMoveInput(event: PointerEvent): void;
  /**
   * These signatures are written out here, not picked from the session's type, so a change to them
   * has to be made in this place.
   */
  _moveGamepadItemSelection(dx: number, dy: number): void;
  _setGamepadActive(active: boolean): void;
  /**
   * No slot is passed in, so the selection must be remembered between calls by whoever implements
   * this.
   */
  _useSelectedGamepadItem(): void;
}

/**
 * Leaves ControllerCalls out, since the controller's layer is the one that provides them. The
 * inventory's whole result is required, so an operation added there is available to the controller
 * without a change here.
 */
export type GamepadRuntimePorts = PlayerSessionAssemblyPorts &
  SessionStateRuntimeComposition &
  InventoryGameplayRuntimeComposition;

/** Everything that a controller does, in the game and on every screen. Listens from the start. */
export interface GamepadRuntimeComposition
  extends ControllerCalls,
    Pick<
      PlayerSessionAssembly,
      | 'GAMEPAD_DEAD_ZONE'
      | 'HORIZONTAL_REPEAT_INTERVAL_MS'
      | '_clearPhysicalKeyboardGameplayHolds'
      | '_controllerFileBrowserBack'
      | '_dispatchGamepadKey'
      | '_editorExtraControllers'
      | '_editorGamepadIsUsable'
      | '_editorGamepadModal'
      | '_editorGamepadModalDeps'
      | '_editorGamepadModalSetFocus'
      | '_editorGamepadPanelDeps'
      | '_gamepadAxisDir'
      | '_gamepadButtonEdge'
      | '_gamepadButtonPressed'
      | '_gamepadGameplay'
      | '_gamepadPresence'
      | '_gamepadPrimaryAxis'
      | '_gameplayKeyboardHolds'
      | '_hideCwWebControllerTooltip'
      | '_latestPhysicalKeyboardGameplayHold'
      | '_markGamepadGameplayInput'
      | '_markKeyboardGameplayInput'
      | '_openControllerFriendlyFile'
      | '_openVirtualKeyboard'
      | '_releaseEditorGamepadPanelNavigation'
      | '_resetGameplayInputState'
      | '_virtualKeyboardState'
      | 'updateGamepadInput'
    > {}

/** What the player's session is built from and can't import yet. */
export interface PlayerSessionParts extends SessionStateParts {
  /**
   * The parameter type is the full list of what the inventory may reach. A new need has to be
   * added to InventoryGameplayPorts first, and then be supplied by whoever calls this.
   */
  createInventoryGameplayRuntimeComposition(api: InventoryGameplayPorts): InventoryGameplayRuntimeComposition;
  /**
   * What this returns has to satisfy the controller calls that the inventory's ports ask for,
   * which closes the circle between the two factories.
   */
  createGamepadRuntimeComposition(api: GamepadRuntimePorts): GamepadRuntimeComposition;
}
