import type { AchievementRuntime } from '../achievements/coop-completion';
import type { SteamAchievements } from '../achievements/steam-achievements';
import type { ControllerCalls } from '../app/assemblies/engine/player-session-assembly-parts';
import type { SessionStateRuntimeComposition } from '../app/assemblies/engine/session-state-composition';
import type { PlayerSessionAssembly, PlayerSessionAssemblyPorts } from '../app/ports/player-session';
import type { CardDefinition } from '../game/cards/types';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { CardUseOptions } from './card-use';
import type { EnvironmentalItemPolicy } from './environmental-items';
import type { GameplayItems } from './gameplay-items';
import type { PotionGates } from './item-use';
import type { CardItem, InventoryItem } from './types';

export type InventoryGameplayPorts = PlayerSessionAssemblyPorts &
  SessionStateRuntimeComposition &
  ControllerCalls &
  Pick<PlayerSessionAssembly, '_openVirtualKeyboard' | '_virtualKeyboardState'>;

/** What the inventory answers while the session's state, which is built first, already holds its calls. */
export interface InventoryCalls
  extends Pick<
    PlayerSessionAssembly,
    | '_inventoryStackIndex'
    | '_isPotionAvailable'
    | '_potionLevelCompletion'
    | '_steamAchievement'
    | '_syncItemAvailability'
    | '_updateItemsPanel'
  > {
  _activateHookShieldEffect: EnvironmentalItemPolicy['activateHookShield'];
  _activateIceBootEffect: EnvironmentalItemPolicy['activateIceBoot'];
  _completeLevelWithPotion: PotionGates['completeLevelWithPotion'];
  _environmentalInventoryItemUnavailable: EnvironmentalItemPolicy['isUnavailable'];
  _itemSlotImageAt: PotionGates['itemSlotImageAt'];
  _potionUseSource: PotionGates['potionUseSource'];
  /** `slot` counts from 1. */
  _shakeSlot(slot: number): void;
  /** Shows a card on its way from the inventory to a rival. */
  _versusInventoryAttackFlightView: { launch: CardUseOptions['launchFlight'] };
}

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
      | '_inventoryStacks'
      | '_isInventoryCardItem'
      | '_normalizeVersusInventoryExchangeItems'
      | '_normalizeVersusTransferredItem'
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
      | '_storeInventoryCard'
      | '_trackSteamGamePlayed'
      | '_treasureRewards'
      | '_tryAutoPotionRescue'
      | '_useItem'
      | '_useItemSlot'
      | '_versusInventoryExchangeModel'
      | '_versusInventoryWithoutUsedExchangeCard'
    > {
  _handleGamepadDisconnected(now: number, pad?: unknown, options?: object): unknown;
  _handlePointerMoveInput(event: PointerEvent): void;
  _moveGamepadItemSelection(dx: number, dy: number): void;
  _setGamepadActive(active: boolean): void;
  _useSelectedGamepadItem(): void;
}

/** Which items may cross between players, and the list of them that a rival gets. */
export interface VersusInventoryExchangeModel {
  /** The form in which an item travels; null for one that stays. */
  normalizeItem(item: unknown): InventoryItem | null;
  /** The same for an item and for the form in which it travels. */
  keyOf(item: InventoryItem): string;
  /** Null when one of them can't travel, or when there are too many. */
  normalizeItems(items: unknown): InventoryItem[] | null;
  /** The player's items; null when they can't all travel. */
  snapshot(): InventoryItem[] | null;
  withoutUsedExchangeCard(): InventoryItem[] | null;
  /** What the player holds beyond that list, whether it can travel or not. */
  earnedDuring(outgoingItems: readonly InventoryItem[]): InventoryItem[];
}

export interface VersusInventoryExchangeModelDeps {
  getCardDefs(): readonly CardDefinition[];
  getItems(): readonly InventoryItem[];
  isDeathmatchMode(): boolean;
  isInventoryCardItem: GameplayItems['isCard'];
  maxItems: number;
  maxPayloadChars: number;
}

/** What a rival's theft took: nothing when `item` is null. */
export interface InventoryTheft {
  item: InventoryItem | null;
  itemSrc: string;
  itemLabel: string;
}

export interface VersusInventoryStealSession {
  /** The victim's side. A `randomValue` in [0, 1) decides what goes; without one, chance does. */
  stealItem(randomValue?: number): InventoryTheft;
  stealCard(randomValue?: number): InventoryTheft;
  /** The thief's side. True when it was credited. */
  creditItem(item: unknown): boolean;
  creditCard(item: unknown): boolean;
  /** Gives back an attack card that found nothing. */
  returnUnusedAttackCard(cardId: string): boolean;
}

export interface VersusInventoryStealDeps
  extends Pick<VersusInventoryExchangeModel, 'normalizeItem'>,
    Pick<GameplayItems, 'itemMeta'> {
  visibleItems(): InventoryItem[];
  queuedItems(): InventoryItem[];
  /** An exchange of inventories is under way. */
  isExchanging(): boolean;
  isCardItem: GameplayItems['isCard'];
  /** The slot's picture of a visible item. */
  visibleSourceElement(index: number): Element | null;
  queuedSourceElement(): Element | null;
  breakItem(item: InventoryItem, source: Element | null): unknown;
  fillFromQueue(): void;
  updatePanel(): void;
  translate(key: string): string;
  awardItem(item: InventoryItem): boolean;
  showArrival(item: InventoryItem, visibleIndex?: number): unknown;
  showCardShowcase(item: CardItem): unknown;
  cardDefs(): readonly CardDefinition[];
  playEmptyStealSound(): void;
  showReturnedNotice(): void;
}

export interface VersusInventoryAttackFlightDeps
  extends Pick<RuntimeEnvironment, 'document' | 'window'>,
    Pick<PlayerSessionAssemblyPorts, 'rectToBodyRect'>,
    Pick<GameplayItems, 'itemMeta'> {
  /** The portrait of a rival on the screen. */
  getAvatar(playerId: string): Element | null;
  durationMs: number;
}

export interface SteamProgressDeps {
  /** What the desktop's bridge offers of Steam; absent in a browser. */
  steam(): SteamAchievements | undefined;
  isAdmin(): boolean;
  isVersus(): boolean;
  achievements: AchievementRuntime;
}

export interface SteamProgressRuntime {
  award(id: string): unknown;
  recordGamePlayed(): unknown;
}

/** What the composition takes from other rooms. */
export interface InventoryGameplayParts {
  createVersusInventoryExchangeModel(deps: VersusInventoryExchangeModelDeps): VersusInventoryExchangeModel;
  createVersusInventoryStealSession(deps: VersusInventoryStealDeps): VersusInventoryStealSession;
  createVersusInventoryAttackFlightView(
    deps: VersusInventoryAttackFlightDeps,
  ): InventoryCalls['_versusInventoryAttackFlightView'];
  createSteamProgressRuntime(deps: SteamProgressDeps): SteamProgressRuntime;
  /** The achievement service of this window. */
  getAchievementRuntime(window: RuntimeEnvironment['window']): AchievementRuntime;
}
