import type { PlayerSessionAssembly, PlayerSessionAssemblyPorts } from '../../app/ports/player-session';
import type { RuntimeEnvironment } from '../../app/runtime-environment-types';
import type { InventoryItem, InventoryState } from '../../inventory/types';
import type { BombDroughtSession } from '../blocks/bomb-drought';
import type { BlockType, Grid } from '../board/types';
import type { CardDefinition } from '../cards/types';
import type { NoticePickup } from '../effects/floating-notice-element';
import type { ActiveLevelConfig } from '../launch/types';
import type { FallingPiece } from '../piece/types';
import type { SurvivalEffects } from '../survival/survival-effects';
import type { GameplayTiming, RunMode, RunProgress } from './types';

/** What the inventory that is built later answers while the session's state already holds its calls. */
export interface InventoryCalls {
  _activateHookShieldEffect(): boolean;
  _activateIceBootEffect(): boolean;
  _completeLevelWithPotion(source: PickupSource | null, options?: { auto?: boolean }): boolean;
  _environmentalInventoryItemUnavailable(item: InventoryItem): boolean;
  /** The picture in the slot that shows the visible item at this index. */
  _itemSlotImageAt(index: number): Element | null;
  _potionUseSource(element: Element | null): PickupSource | null;
  /** `slot` counts from 1. */
  _shakeSlot(slot: number): void;
  /** Shows a card on its way from the inventory to a rival. */
  _versusInventoryAttackFlightView: {
    launch(source: Element, targetId: string, options?: object): CardFlight | null;
  };
}

export type SessionStatePorts = PlayerSessionAssemblyPorts &
  InventoryCalls &
  Pick<
    PlayerSessionAssembly,
    | '_inventoryStackIndex'
    | '_isPotionAvailable'
    | '_potionLevelCompletion'
    | '_steamAchievement'
    | '_updateItemsPanel'
  >;

/** Where a pickup's picture sets off: a point of the board, or a rectangle of the screen. */
export type PickupSource = { x: number; y: number } | { sourceRect: NonNullable<NoticePickup['sourceRect']> };

export interface CardFlight {
  finished: PromiseLike<unknown>;
  cancel(): void;
}

/** What the game knows of the controller that plays it. */
export interface ControllerInputState {
  connected: boolean;
  /** As the desktop reports it; absent until it has. */
  nativeConnected?: boolean;
  /** The direction held in a menu, empty when none is. One for all screens. */
  menuDirKey: string;
  /** When that direction acts again, in ms. */
  menuRepeatAt: number;
  /** The controller was the last device that played. */
  gameplayInUse: boolean;
  resetRepeat(): void;
  release(): void;
}

export interface SurvivalRuntimeDeps {
  runMode: RunMode;
  runProgress: RunProgress;
  timing: GameplayTiming;
  boardDimensions: { readonly cols: number };
  attackState: PlayerSessionAssemblyPorts['_versusAttackState'];
  attackSession: PlayerSessionAssemblyPorts['_versusAttackSession'];
  effects: SurvivalEffects;
  specialConfiguration: PlayerSessionAssemblyPorts['_survivalSpecialConfiguration'];
  fallMs: PlayerSessionAssemblyPorts['_survivalFallMs'];
  updateUI(options?: { preserveScore?: boolean }): void;
  refreshNext(): void;
  playLevelSound(): void;
  showNotice: PlayerSessionAssemblyPorts['showFloatingText'];
  translate: PlayerSessionAssemblyPorts['t'];
  cardDefinitions(): readonly CardDefinition[];
  /** Empty for a card without a name. */
  cardLabel(card: CardDefinition | undefined): string;
  steamAchievement(id: string): void;
  /** After every new level, once it is in force. */
  onLevelAdvanced(level: number): void;

  /** Whether no other owner of the board is busy. */
  canStartBoardHazard(): boolean;
  /** Spends a Magic Mirror; false when the player holds none. */
  consumeMirror(): boolean;
  playMirrorSound(): void;
  showMirrorReflection(): void;
  newId(): string;
  /** What a Rising Wall card would raise now. */
  wallRows(): readonly (readonly BlockType[])[];
  startWall(): boolean;
  startShrinkZone(): boolean;
  startMess(): boolean;
  applyParasiteSwarm(id: string, source: string): void;
  playHideNextSound(): void;
}

/** A survival run: its levels, its hazards, and how long it has been without a bomb. */
export interface SurvivalRuntime {
  run: PlayerSessionAssembly['_survivalRun'];
  progress: PlayerSessionAssembly['_survivalProgress'];
  hazards: PlayerSessionAssembly['_survivalHazards'];
  bombDrought: BombDroughtSession;
}

export interface AwardOptions {
  isDeathmatch(): boolean;
  isVersus(): boolean;
  isPotionAvailable(): boolean;
  /** True when parasites sat on the board. */
  releaseParasites(): boolean;
  updatePanel(): void;
  showPickup(item: InventoryItem, source: PickupSource | null, options?: { stationary?: boolean }): void;
  playEarnedSound(): void;
  locale: PlayerSessionAssemblyPorts['localeForLang'];
  translate: PlayerSessionAssemblyPorts['t'];
  showFloatingText: PlayerSessionAssemblyPorts['showFloatingText'];
}

export interface InventoryPanelOptions {
  opponentViewActive(): boolean;
  opponentItems(): readonly InventoryItem[];
  opponentLabel(): string;
  hasRevealAccess(): boolean;
  hasAutoPotion(): boolean;
  isUnavailable(item: InventoryItem): boolean;
  isControllerConnected(): boolean;
}

/** What a card needs to reach a rival. */
export interface CardUseOptions {
  /** The versus stream; absent outside the lobby. */
  stream(): unknown;
  launchFlight: InventoryCalls['_versusInventoryAttackFlightView']['launch'];
  settleMirroredAttack: PlayerSessionAssemblyPorts['_settleVersusMirroredAttackPending'];
  isVersusRunning(): boolean;
  /** The card flew, and the rival could not be reached. */
  onDenied(item: InventoryItem): void;
}

/** What holds a potion back: the level may already be won. */
export interface PotionGates {
  isDeathmatch(): boolean;
  isPotionAvailable(): boolean;
  potionUsePending(): boolean;
  objectExchangeActive(): boolean;
  pendingCascade(): boolean;
  pendingAdvance(): boolean;
  missionsComplete(): boolean;
  completeFinishedMissions(source: string): boolean;
  itemSlotImageAt: InventoryCalls['_itemSlotImageAt'];
  potionUseSource: InventoryCalls['_potionUseSource'];
  completeLevelWithPotion: InventoryCalls['_completeLevelWithPotion'];
}

export interface ItemUseOptions extends PotionGates {
  isRunning(): boolean;
  isCardLaunching(): boolean;
  isWallRising(): boolean;
  playEmptySlotSound(): void;
  shakeSlot(slot: number): void;
  activateIceBoot(): boolean;
  activateHookShield(): boolean;
  useBoardClear(): boolean;
  useUpgradeCard(): boolean;
  useSecretGoggles(): boolean;
  awardAchievement(id: string): void;
  showPickup: PlayerSessionAssemblyPorts['_showItemPickup'];
  triggerEarthquake(): unknown;
  onUsed(item: InventoryItem): void;
}

export interface AutoPotionRescueOptions extends PotionGates {
  hasCard(id: string): boolean;
  isDemo(): boolean;
  /** Calls back as soon as the card is spent; false when there was none. */
  consumeCard(id: string, onConsumed: () => void): boolean;
}

export interface EnvironmentalOptions {
  activeLevelConfig(): ActiveLevelConfig;
  currentPiece(): FallingPiece | null;
  grid(): Grid;
  iceBootActive(): boolean;
  setIceBootActive(active: boolean): void;
  hookShieldActive(): boolean;
  setHookShieldActive(active: boolean): void;
  boardCols(): number;
  /** The widest board that a card may make. */
  expandZoneMaxCols(): number;
  syncVisuals(): void;
}

/** Asks for nothing while the inventory is being built. */
export interface GameplayInventoryOptions
  extends Pick<RuntimeEnvironment, 'document' | 'window'>,
    Pick<PlayerSessionAssemblyPorts, 'clientToBodyPoint'> {
  getAutoPotionCard(): CardDefinition | undefined;
  cardMarkup: PlayerSessionAssemblyPorts['_cardInnerMarkup'];
  playAutoPotionAppearSound(): void;
  cardDefinitions(): readonly CardDefinition[];
  cardText: PlayerSessionAssemblyPorts['_cardText'];
  cardDescriptionText: PlayerSessionAssemblyPorts['_cardDescriptionText'];
  translate: PlayerSessionAssemblyPorts['t'];
  ownsAnyLegendaryCreature(): boolean;
  /** For every item that was credited. */
  onAward(item: InventoryItem): void;
  awardOptions: AwardOptions;
  panelOptions: InventoryPanelOptions;
  cardUseOptions: CardUseOptions;
  itemUseOptions: ItemUseOptions;
  environmentalOptions: EnvironmentalOptions;
  autoPotionRescueOptions: AutoPotionRescueOptions;
}

/** A stack as a slot shows it. */
export interface InventoryStack {
  item: InventoryItem;
  /** Where that item stands in its list. */
  index: number;
  count: number;
}

export interface GameplayItems {
  isCard(item: unknown): boolean;
  cardDefinition(item: InventoryItem): CardDefinition | undefined;
  stackKey(item: InventoryItem): string;
  stacks(items: readonly InventoryItem[]): InventoryStack[];
  /** −1 when the list holds none of its kind. */
  stackIndex(item: InventoryItem, items: readonly InventoryItem[]): number;
  itemMeta(item: InventoryItem): {
    src: string;
    backSrc?: string;
    label: string;
    detail: string;
    card: boolean;
  };
}

/** The nine slots and the queue behind them. */
export interface GameplayInventoryState extends InventoryState {
  /** Empties the lists that others hold. */
  clear(): void;
  /** Leaves the old lists to who holds them, and takes new ones. */
  detach(): void;
  replace(items: readonly InventoryItem[]): void;
  fillFromQueue(stackKey: GameplayItems['stackKey']): void;
  normalizeSelection(stacks: readonly InventoryStack[]): number;
  moveSelection(dx: number, dy: number, stacks: readonly InventoryStack[]): boolean;
}

export interface ItemAwardOptions {
  silent?: boolean;
  source?: PickupSource | null;
  stationaryPickup?: boolean;
}

/** What a run has collected and not yet used. */
export interface GameplayInventoryRuntime {
  state: GameplayInventoryState;
  items: GameplayItems;
  autoPotionView: { play(onDone: () => void, onCancel: () => void): boolean; release(): void };
  panel: { update(): void; normalizeGamepadSelection(): number; syncGamepadSelection(): void };
  cardUse: {
    useCard(item: InventoryItem, options: { sourceEl: Element | null; totalCount?: number }): boolean;
    cancelLaunch(): boolean;
    isLaunching(): boolean;
  };
  itemUse: { useItem(index: number): void };
  /** `slot` counts from 1. */
  useSlot(slot: number): void;
  environmental: {
    hasTarget(specialId: string): boolean;
    isUnavailable(item: InventoryItem): boolean;
    /** Ends the protection that boots and shields gave this level. */
    resetForLevel(): void;
    activateIceBoot(): boolean;
    activateHookShield(): boolean;
  };
  /** True when a potion absorbed the death. */
  autoPotionRescue: { rescue(): boolean };
  award(item: InventoryItem, options?: ItemAwardOptions): boolean;
  storeCard(card: CardDefinition, options?: ItemAwardOptions): boolean;
}

export type ScoreMode = 'campaign' | 'survival';

export interface GameplayLeaderboard {
  /** False, and nothing happens, for another board than the one held. */
  applyScores(values: readonly unknown[], mode?: ScoreMode): boolean;
  markFresh(mode: ScoreMode): void;
  reset(nextMode?: ScoreMode): void;
  load(options?: { mode?: ScoreMode; force?: boolean; preferCache?: boolean }): Promise<unknown>;
  computeRank(score: number, options?: { durationSeconds?: number }): number | null;
}

export interface RankedRun {
  playerId: string | undefined;
  versusMode: boolean;
  practiceMode: boolean;
  survivalMode: boolean;
  editorPlayMode: boolean;
  deathmatchMode: boolean;
  level: number;
  score: number;
  health: number;
}

export interface GameplayRankDeps extends Pick<RuntimeEnvironment, 'document'> {
  translate: PlayerSessionAssemblyPorts['t'];
  localeForLang: PlayerSessionAssemblyPorts['localeForLang'];
  readCache(mode: ScoreMode): unknown;
  fetchTop(mode: ScoreMode, count: number): Promise<unknown>;
  state(): RankedRun;
  durationSeconds(): number;
  /** The online match being played; absent outside one. */
  challenge(): unknown;
  liveRanks(): PlayerSessionAssemblyPorts['_versusLiveRankByPlayer'];
  syncOpponentBadges(): void;
}

/** Where the running game would stand on the board of records. */
export interface GameplayRankSession {
  leaderboard: GameplayLeaderboard;
  /** Absent outside versus. */
  livePlacement(playerId?: string): { place: number; count: number } | null;
  updateDisplay(): void;
  /** Never fails. */
  refresh(): Promise<void>;
}

/** What the session's state is built from and can't import yet. */
export interface SessionStateParts {
  createControllerInputState(): ControllerInputState;
  createSurvivalRuntime(deps: SurvivalRuntimeDeps): SurvivalRuntime;
  createGameplayInventoryRuntime(options: GameplayInventoryOptions): GameplayInventoryRuntime;
  createGameplayRankSession(deps: GameplayRankDeps): GameplayRankSession;
}
