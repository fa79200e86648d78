/*
 * Turns the game's ports into the groups of options that the inventory runtime takes, from awards
 * and the panel to item use and protection. Values that change during play, such as the mode, the
 * board or a rising wall, are passed as functions, so the inventory reads them at the moment it
 * decides. Using an item and the automatic potion rescue share one set of potion gates and so
 * judge by the same conditions. Awards and uses also pass through a common counter for the
 * campaign's record.
 */
import type { CardDefinition } from '../../../game/cards/types';
import type { GameplayStateRuntime } from '../../../game/engine/gameplay-state-runtime';
import type { ControllerInputState } from '../../../input/gamepad/controller-input-state';
import { AUTO_POTION_CARD, type AutoPotionRescueOptions } from '../../../inventory/auto-potion-rescue';
import type { EnvironmentalOptions } from '../../../inventory/environmental-items';
import type {
  GameplayInventoryOptions,
  GameplayInventoryRuntime,
} from '../../../inventory/gameplay-inventory-runtime';
import type { ItemUseOptions, PotionGates } from '../../../inventory/item-use';
import type { InventoryItem } from '../../../inventory/types';
import type { SessionStatePorts } from './session-state-composition-parts';

/** What the inventory asks of the rest of the game. `inventory` is what it will be itself. */
export function gameplayInventoryOptions(
  api: SessionStatePorts,
  game: GameplayStateRuntime,
  controller: ControllerInputState,
  inventory: () => GameplayInventoryRuntime,
): GameplayInventoryOptions {
  // Taken once, so a change of mode has to alter the fields of this object. A new object in its
  // place would go unnoticed here.
  const { _runMode: runMode } = api;
  const wallRising = (): boolean => Boolean(api._versusAttackState.wallRise);
  const hasCard = (id: string): boolean => api.hasCard(id);
  const potion = potionGates(api, game);

  /** The record of a whole campaign counts plain items only. */
  function countForCampaign(item: InventoryItem, count: 'addItem' | 'useItem'): void {
    // A plain item is a string, such as `earthquake`, while a card is an object and drops out at
    // the first test. The port is asked each time, so a run that isn't tracked counts nothing.
    if (typeof item === 'string' && api._trackCampaignEndgameStats()) api._campaignEndgameStats[count](item);
  }

  return {
    document: api.document,
    window: api.window,
    // Searches at each call and gives undefined when the definitions lack the card, as with an
    // empty list.
    getAutoPotionCard: () => api.CARD_DEFS.find((card: CardDefinition) => card.id === AUTO_POTION_CARD),
    cardMarkup: api._cardInnerMarkup,
    // Wrapped, so the port is looked up when the sound is played and no arguments are passed on.
    playAutoPotionAppearSound: () => api.playXPSelectSound(),
    cardDefinitions: () => api.CARD_DEFS,
    cardText: api._cardText,
    cardDescriptionText: api._cardDescriptionText,
    cardDurationLabel: api._xpDurationLabel,
    translate: api.t,
    ownsAnyLegendaryCreature: () => api._ownsAnyLegendaryCreature(),
    onAward: (item) => countForCampaign(item, 'addItem'),

    awardOptions: {
      isDeathmatch: api._isDeathmatchMode,
      isVersus: () => runMode.versus,
      isPotionAvailable: api._isPotionAvailable,
      releaseParasites: api._releaseAllVersusParasites,
      updatePanel: api._updateItemsPanel,
      showPickup: api._showItemPickup,
      playEarnedSound: () => api.playPotionEarnedSound(),
      translate: api.t,
      showFloatingText: api.showFloatingText,
    },

    panelOptions: {
      opponentViewActive: () => api._versusOpponentItemsViewActive(),
      opponentItems: () => api._versusOpponentReveal.items(),
      opponentLabel: () => api._versusOpponentReveal.label(),
      hasRevealAccess: () => api._versusOpponentReveal.hasAccess(),
      hasAutoPotion: () => hasCard(AUTO_POTION_CARD),
      isUnavailable: api._environmentalInventoryItemUnavailable,
      // Reads the shared controller record live, so connecting or losing a controller shows
      // without rebuilding the options.
      isControllerConnected: () => controller.connected,
    },

    cardUseOptions: {
      // Undefined when the window has no versus lobby.
      stream: () => api.window.QuorravelVersusLobby?.stream,
      // The view comes from the inventory layer, which doesn't exist yet when these options are
      // made. Reading it outside the arrow would fail.
      launchFlight: (...flight) => api._versusInventoryAttackFlightView.launch(...flight),
      settleMirroredAttack: api._settleVersusMirroredAttackPending,
      // Both are needed: versus mode alone doesn't count while no game is running.
      isVersusRunning: () => runMode.versus && runMode.running,
      onDenied(item) {
        api.playEmptySlotSound();
        // The index counts from 0 and the slots from 1, so index 2 shakes slot 3. A negative index
        // means that no stack holds the item, and then only the sound is played.
        const stack = api._inventoryStackIndex(item);
        if (stack >= 0) api._shakeSlot(stack + 1);
      },
    },

    itemUseOptions: {
      ...potion,
      isRunning: () => runMode.running,
      isDemo: () => runMode.demo,
      // `inventory` is a function because the runtime that receives these options is the very one
      // it returns. It may be called only after that runtime has been created.
      isCardLaunching: () => inventory().cardUse.isLaunching(),
      isWallRising: wallRising,
      playEmptySlotSound: () => api.playEmptySlotSound(),
      shakeSlot: api._shakeSlot,
      activateIceBoot: api._activateIceBootEffect,
      activateHookShield: api._activateHookShieldEffect,
      useBoardClear: api._useBoardClearCard,
      useUpgradeCard: api._useUpgradeCardItem,
      useSecretGoggles: api._useSecretGoggles,
      awardAchievement: api._steamAchievement,
      showPickup: api._showItemPickup,
      triggerEarthquake: api.triggerEarthquake,
      onUsed: (item) => countForCampaign(item, 'useItem'),
    } satisfies ItemUseOptions,

    environmentalOptions: environmentalOptions(api, game),

    autoPotionRescueOptions: {
      ...potion,
      hasCard,
      isDemo: () => runMode.demo,
      consumeCard: api._consumeActiveCard,
    } satisfies AutoPotionRescueOptions,
  };
}

/**
 * `completion` is taken out once and its fields are read at each question, so the pending flags
 * are current as long as the object itself stays the same.
 */
function potionGates(api: SessionStatePorts, { completion }: GameplayStateRuntime): PotionGates {
  return {
    isDeathmatch: api._isDeathmatchMode,
    isPotionAvailable: api._isPotionAvailable,
    // Reads the port at each question, because it leads to the inventory layer, which is built
    // after these gates.
    potionUsePending: () => api._potionLevelCompletion.usePending,
    // Whatever state the exchange session reports counts as active; null means that there is none.
    objectExchangeActive: () => Boolean(api._versusInventoryExchangeSession.state()),
    pendingCascade: () => completion.pendingCascade,
    pendingAdvance: () => Boolean(completion.pendingAdvance),
    missionsComplete: api.missionsComplete,
    completeFinishedMissions: api._completeFinishedMissionsBeforeResume,
    itemSlotImageAt: api._itemSlotImageAt,
    potionUseSource: api._potionUseSource,
    completeLevelWithPotion: api._completeLevelWithPotion,
  };
}

/**
 * Piece, grid, level config and protection are fetched again at each call, so one that was
 * replaced in the meantime is still found.
 */
function environmentalOptions(api: SessionStatePorts, game: GameplayStateRuntime): EnvironmentalOptions {
  const protection = () => api._boardLevelState;
  return {
    activeLevelConfig: () => game.progress.activeLevelConfig,
    currentPiece: () => game.board.current,
    grid: () => game.board.grid,
    iceBootActive: () => protection().iceBootActive,
    setIceBootActive(active) {
      protection().iceBootActive = active;
    },
    // A card's charges protect, too. They are the card's to end.
    hookShieldActive: () => protection().hookShieldActive || api._cardState.hookShieldCount > 0,
    // Changes the level's flag only. With `hookShieldCount` at 1, setting false here still leaves
    // `hookShieldActive()` true until the charge is gone.
    setHookShieldActive(active) {
      protection().hookShieldActive = active;
    },
    boardCols: () => api._boardDimensions.cols,
    expandZoneMaxCols: () => api._versusExpandZoneMaxCols(),
    syncVisuals: () => api._syncEnvironmentalProtectionVisuals(),
  };
}
