/*
 * Joins an inventory runtime that is already built to the rest of a player's session, and returns
 * one object of operations for other code to call. Some are the runtime's own methods passed on;
 * others come from sessions built in place for exchanges, thefts, treasures, potions, Steam
 * progress and input mode. Many of the callbacks given to those sessions read `api` when they run,
 * so they follow the current mode and time. A returned call changes the shared inventory or run
 * state and reaches the panel, effects and notices through these callbacks.
 */
import { createPotionLevelCompletion } from '../game/blocks/potion-level-completion';
import { createTreasureRewardSession } from '../game/blocks/treasure-reward-session';
import { isUnlimitedTimeMs } from '../game/launch/unlimited-time';
import { createInputModeSession, type InputModeSession } from '../input/input-mode-session';
import { createDeferredDomainCalls } from '../runtime/deferred-domain-calls';
import type {
  InventoryGameplayParts,
  InventoryGameplayPorts,
  InventoryGameplayRuntimeComposition,
  VersusInventoryExchangeModel,
  VersusInventoryStealSession,
} from './gameplay-composition-types';
import type { ItemAwardOptions } from './item-award';
import { inventorySlotImage, potionUseSource, shakeInventorySlot } from './panel-view';
import { potionAvailable } from './potion-availability';
import type { InventoryItem, PickupSource, PlainItemKind } from './types';

export const VERSUS_INVENTORY_ATTACK_TRAVEL_MS = 820;

const STEAL_ITEM_CARD = 'vs_steal_item';
const RETURNED_NOTICE = { x: 0, y: 2.2, delayMs: 80 };

/** Publishes the inventory's operations, and builds what lives beside it. */
export function createInventoryGameplayRuntimeComposition(
  api: InventoryGameplayPorts,
  parts: InventoryGameplayParts,
): InventoryGameplayRuntimeComposition {
  // Read once, so the runtime, its state and its items must be on `api` before this runs. Members
  // reached only inside the callbacks below may be put there later, as long as that happens before
  // the first call.
  const { document, _inventoryRuntime: runtime, _inventoryState: state, _gameplayItems: items } = api;
  const { panel, environmental, cardUse } = runtime;

  const visibleStackIndex = (item: InventoryItem): number => items.stackIndex(item, state.visible);
  const fillFromQueue = (): void => state.fillFromQueue(items.stackKey);
  // Goes from an item's index to the picture of its stack. With visible items potion, potion,
  // ice_boot, indexes 0 and 1 both lead to stack 0 and index 2 to stack 1; an index past the end
  // gives null.
  function itemSlotImageAt(index: number): Element | null {
    const item = state.visible[index];
    return item ? inventorySlotImage(document, visibleStackIndex(item)) : null;
  }

  const exchangeModel = parts.createVersusInventoryExchangeModel({
    getCardDefs: () => api.CARD_DEFS,
    isDeathmatchMode: () => api._isDeathmatchMode(),
    isInventoryCardItem: items.isCard,
    // A new array on each call, slots first and then the queue, so reordering or shortening it
    // leaves the state's own lists alone.
    getItems: () => [...state.visible, ...state.queued],
    // A getter, like the one after it, so the limit is looked up on `api` at each access. A plain
    // value would be fixed when this object is made.
    get maxItems() {
      return api.VERSUS_INVENTORY_EXCHANGE_MAX_ITEMS;
    },
    get maxPayloadChars() {
      return api.VERSUS_INVENTORY_EXCHANGE_MAX_PAYLOAD_CHARS;
    },
  });
  const thefts = parts.createVersusInventoryStealSession({
    visibleItems: () => state.visible,
    queuedItems: () => state.queued,
    isExchanging: () => api._versusInventoryExchangeSession.state() !== null,
    normalizeItem: exchangeModel.normalizeItem,
    isCardItem: items.isCard,
    itemMeta: items.itemMeta,
    visibleSourceElement: itemSlotImageAt,
    // The queue's badge when it is on the page, else the whole items zone; null when neither is
    // there.
    queuedSourceElement: () =>
      document.getElementById('items-queue-badge') ?? document.getElementById('items-zone'),
    breakItem: (item, source) => api._versusInventoryTransferEffects.breakItem(item, source),
    showArrival: (item) => api._versusInventoryTransferEffects.showArrival(item),
    showCardShowcase: (item) => api._versusInventoryTransferEffects.showCardShowcase(item),
    fillFromQueue,
    updatePanel: panel.update,
    translate: api.t,
    awardItem: runtime.award,
    cardDefs: () => api.CARD_DEFS,
    playEmptyStealSound: () => api.playVersusEmptyStealSound(),
    showReturnedNotice() {
      const { x, y, delayMs } = RETURNED_NOTICE;
      api.showFloatingText(api.t('versus.itemReturned'), x, y, 'item', delayMs);
    },
  });
  const attackFlight = parts.createVersusInventoryAttackFlightView({
    document,
    window: api.window,
    getAvatar: (playerId) => api._versusQuickMessageAnchor(playerId),
    rectToBodyRect: api.rectToBodyRect,
    itemMeta: items.itemMeta,
    durationMs: VERSUS_INVENTORY_ATTACK_TRAVEL_MS,
  });
  const inputMode = createInputModeSession({
    document,
    performance: api.performance,
    enqueueMicrotask: api.enqueueMicrotask,
    virtualKeyboardActive: () => api._virtualKeyboardState.active,
    suppressFocusOpenUntil: () => api._virtualKeyboard.getSuppressFocusOpenUntil(),
    isVirtualKeyboardTextTarget: (element) => api._isVirtualKeyboardTextTarget(element),
    openVirtualKeyboard: (element) => api._openVirtualKeyboard(element),
    endEditorVisualDrag() {
      api._editorLetGo?.();
      api._editorEndVisualDrag?.();
      // The pointer that rests there is hidden now, and the card would lie over the board.
      api._hideEditorBlockTooltip?.({ immediate: true });
    },
    jackpotActive: () => Boolean(api._jackpotRuntimeState.round?.active),
    updateJackpotInstruction: () => api._updateJackpotInstruction(),
  });
  // `progress` is declared by the next statement, so it is wrapped in a function that reads it
  // only when an achievement is due. Passing `progress.award` directly would throw, as would
  // awarding one while the treasures are being built.
  const treasures = createTreasures(api, (id) => progress.award(id));
  const progress = parts.createSteamProgressRuntime({
    steam: () => api.window.QuorravelDesktop?.steam,
    isAdmin: () => api._isAdminModeActive(),
    isVersus: () => api._runMode.versus,
    achievements: parts.getAchievementRuntime(api.window),
  });

  // Shared by the potion's level completion and `_cancelDeathFlowForAutoPotion`, so that both undo
  // the same things: the death sequence, the earthquake's resolution state, the overlay and the
  // game-over picture.
  function cancelDeathFlow(): void {
    api._skullDeathSequence.cancel();
    api._clearEarthquakeResolutionState();
    api.hideOverlay();
    api.hideGameoverImg();
  }
  const potion = createPotionCompletion(api, cancelDeathFlow);

  // Fixes the kind and leaves the options to the caller: `awardKind('potion')(options)` runs
  // `runtime.award('potion', options)` and returns whether the item was credited.
  const awardKind =
    (kind: PlainItemKind) =>
    (options?: ItemAwardOptions): boolean =>
      runtime.award(kind, options);

  // Many methods are handed over as bare references, so they run with another `this` and must not
  // depend on their own object.
  return {
    _isInventoryCardItem: items.isCard,
    _inventoryCardDef: items.cardDefinition,
    _inventoryStacks: (list = state.visible) => items.stacks(list),
    _inventoryStackIndex: visibleStackIndex,
    _inventoryItemMeta: items.itemMeta,
    _fillItemSlotsFromQueue: fillFromQueue,
    _updateItemsPanel: panel.update,
    _syncItemAvailability: panel.syncAvailability,
    _shakeSlot: (slot) => shakeInventorySlot(document, slot),
    _itemSlotImageAt: itemSlotImageAt,
    _potionUseSource: (element) => potionUseSource(document, element, api.rectToBodyRect),

    _awardItem: runtime.award,
    _awardPotion: awardKind('potion'),
    _awardIceBoot: awardKind('ice_boot'),
    _awardEarthquake: awardKind('earthquake'),
    _awardBoardClear: awardKind('board_clear'),
    _awardUpgradeCard: awardKind('card_upgrade'),
    _awardSecretGoggles: awardKind('secret_goggles'),
    _storeInventoryCard: runtime.storeCard,

    _useItemSlot: runtime.useSlot,
    // Takes an index into the visible items, from 0, unlike `_useItemSlot`, which takes a slot
    // number from 1 and finds the stack itself.
    _useItem: (index) => runtime.itemUse.useItem(index),
    _environmentalInventoryItemUnavailable: environmental.isUnavailable,
    _activateIceBootEffect: environmental.activateIceBoot,
    _activateHookShieldEffect: environmental.activateHookShield,
    _isPotionAvailable: () =>
      potionAvailable({
        survival: api._runMode.survival,
        versus: api._runMode.versus,
        inferno: api._runMode.inferno,
        missionsMode: api._versusRules.missionsMode,
      }),

    ...controllerCalls(api, inputMode),

    _potionLevelCompletion: potion,
    _completeLevelWithPotion: potion.complete,
    _tryAutoPotionRescue: () => runtime.autoPotionRescue.rescue(),
    _cancelDeathFlowForAutoPotion: cancelDeathFlow,
    _clearAutoPotionCardConsumeFeedback: runtime.autoPotionView.release,

    _treasureRewards: treasures,
    _awardGoldBag: treasures.awardGoldBag,
    _awardTreasureChest: treasures.awardTreasureChest,
    _awardHourglass: treasures.awardHourglass,
    _addTimeSeconds: treasures.addTimeSeconds,

    _steamAchievement: progress.award,
    _trackSteamGamePlayed: progress.recordGamePlayed,

    ...exchangeCalls(api, exchangeModel),
    ...theftCalls(thefts),
    _versusInventoryAttackFlightView: attackFlight,
    _clearVersusInventoryAttackLaunch: cardUse.cancelLaunch,
  };
}

function createTreasures(
  api: InventoryGameplayPorts,
  steamAchievement: (id: string) => void,
): InventoryGameplayRuntimeComposition['_treasureRewards'] {
  // Both objects are kept, and their fields are read and written later. They must be changed in
  // place: if `api` got new ones, score and time would still be written to the old.
  const { _runProgress: progress, _gameplayTiming: timing } = api;
  return createTreasureRewardSession<InventoryItem>({
    addScore(points) {
      progress.score += points;
    },
    isDemoMode: () => api._runMode.demo,
    isDeathmatchMode: () => api._isDeathmatchMode(),
    sendDeathmatchDamage: (points) => api._sendDeathmatchDamage(points),
    updateUI: (options) => api.updateUI(options),
    updateRankDisplay: () => api._updateRankDisplay(),
    cellPos: (row, col) => api.cellPos(row, col),
    showScoreGain: (...flight) => api.showGoldBagScoreGain(...flight),
    revealScoreAtArrival: (points) => api._revealScoreAtFlightArrival(points),
    flushScoreArrivalPoints: () => api._flushScoreArrivalPoints(),
    showTimeGain: (...flight) => api.showHourglassTimeGain(...flight),
    pulseTimeArrival: () => api._pulseHudValueArrival('time-display', 'time-arrived'),
    startTimeBonusAnimation: (seconds) => api._startLevelIntroTimeBonusAnimation(seconds),
    steamAchievement,
    isUnlimitedTime: () => isUnlimitedTimeMs(progress.activeLevelConfig.timeMs),
    timeLeftMs: () => timing.timeLeftMs,
    // The extra time is worked out before the clock is overwritten; the other way round the
    // difference would be 0. Going from 12000 to 17000 passes 5000 and the new total 17000, while
    // going from 17000 to 15000 passes 0, since a loss is not negative extra time.
    setTimeLeftMs(timeLeftMs) {
      api._levelOvertime.addExtraTime(Math.max(0, timeLeftMs - timing.timeLeftMs), timeLeftMs);
      timing.timeLeftMs = timeLeftMs;
    },
    updateTimerUI: () => api.updateTimerUI(),
    updateTimeWarning: () => api.updateTimeWarning(),
    showFloatingText: (...notice) => api.showFloatingText(...notice),
    queueNotice: (notice) => api._floatingTextQueue.push(notice),
    drainNotices: () => api._drainFloatingTextQueue(),
    showItemPickup: (item) => api._showItemPickup(item),
    language: () => api._languagePreferences.language,
    translate: (key) => api.t(key),
    locale: () => api.localeForLang(),
    blockAssetUrl: (def) => api.blockAssetUrl(def),
    // Whether the campaign's endgame statistics are being tracked is asked anew for each award,
    // and an award outside that time is left out of them.
    onAward(id) {
      if (api._trackCampaignEndgameStats()) api._campaignEndgameStats.addItem(id);
    },
  });
}

function createPotionCompletion(
  api: InventoryGameplayPorts,
  cancelDeathFlow: () => void,
): InventoryGameplayRuntimeComposition['_potionLevelCompletion'] {
  // Kept as an object so that the pending flags are read live and the `timerFrozen` set below
  // reaches whoever else holds this state.
  const completion = api._levelCompletionState;
  return createPotionLevelCompletion<PickupSource>({
    requestFrame: api.requestFrame,
    startTimeout: (callback, delayMs) => api.window.setTimeout(callback, delayMs),
    cancelTimeout: (timer) => api.window.clearTimeout(timer ?? undefined),
    levelCompletePendingCascade: () => completion.pendingCascade,
    pendingLevelAdvance: () => completion.pendingAdvance,
    missionsComplete: () => api.missionsComplete(),
    completeFinishedMissionsBeforeResume: (source) => api._completeFinishedMissionsBeforeResume(source),
    currentMissions: () => api._missionState.currentMissions,
    advanceLevelFromMissions: () => api.advanceLevelFromMissions(),
    updateMissionUI: () => api.updateMissionUI(),
    resetTimeWarningState: () => api.resetTimeWarningState(),
    cancelSkullDeath: () => api._skullDeathSequence.cancel(),
    cancelDeathFlowForAutoPotion: cancelDeathFlow,
    pauseGameplayForAutoPotion() {
      api._runMode.running = false;
      completion.timerFrozen = true;
    },
    // The potion's sound is started separately, so the pickup is told not to play one. `onDone` is
    // handed to the pickup, not called here, so whatever waits for it goes on only when the pickup
    // calls it.
    playPotionUseFeedback(source, onDone) {
      api.playPotionUseSound();
      api._showItemPickup('potion', source, { onDone, playSound: false, priority: true });
    },
    playAutoPotionCardConsumeFeedback: (onDone, onCancel) =>
      api._autoPotionConsumeView.play(onDone, onCancel),
    resumeGameplayIfNotPaused: () => api.resumeGameplayIfNotPaused(),
    resolveComboIfSettled: () => api.resolveComboIfSettled(),
  });
}

/** What a controller does with the slots, and which device plays. */
function controllerCalls(api: InventoryGameplayPorts, inputMode: InputModeSession) {
  const {
    _controllerInputState: controller,
    _inventoryState: state,
    _inventoryPanelController: panel,
    _inventoryRuntime: runtime,
  } = api;
  return {
    // Needs a connected controller and at least one visible item. The selection moves over stacks,
    // not single items, and its display is synced only when `moveSelection` returns true.
    _moveGamepadItemSelection(dx: number, dy: number): void {
      if (!controller.connected || state.visible.length === 0) return;
      if (state.moveSelection(dx, dy, api._gameplayItems.stacks(state.visible))) panel.syncGamepadSelection();
    },
    _useSelectedGamepadItem(): void {
      if (!controller.connected) return;
      // The selection counts from 0 and is negative when there is nothing to use. `useSlot` counts
      // from 1, so selection 0 becomes slot 1.
      const selected = panel.normalizeGamepadSelection();
      if (selected >= 0) runtime.useSlot(selected + 1);
      else api.playEmptySlotSound();
    },
    // `connected` is set first, so the input mode, the selection and the prompt are all updated
    // with the new value in place.
    _setGamepadActive(active: boolean): void {
      controller.connected = active;
      if (active) inputMode.setControlInputMode('gamepad');
      else inputMode.hideControllerHints();
      panel.syncGamepadSelection();
      api.updateSplashPromptText();
    },
    _handleGamepadDisconnected: (now: number, pad?: unknown, options?: object) =>
      api._gamepadDisconnect.handle(now, pad, options),
    _inputModeSession: inputMode,
    _setCursorHidden: inputMode.setCursorHidden,
    _setPointerInputActive: inputMode.setPointerInputActive,
    _setControlInputMode: inputMode.setControlInputMode,
    _handlePointerMoveInput: inputMode.handlePointerMove,
  };
}

/**
 * `as const` keeps the names as literals, so the calls made from them can be typed one by one. A
 * step added to this list must exist on both exchange sessions; `finish` is asked of the inventory
 * session alone.
 */
const EXCHANGE_STEPS = ['apply', 'startSender', 'completeSender', 'restoreFailed', 'clear'] as const;

/** Whole inventories, or active cards, that two players exchange. */
function exchangeCalls(api: InventoryGameplayPorts, model: VersusInventoryExchangeModel) {
  // The session is given as a function, so it isn't read from `api` on this line and may be set up
  // later.
  const items = createDeferredDomainCalls(
    () => api._versusInventoryExchangeSession,
    [...EXCHANGE_STEPS, 'finish'],
  );
  const cards = createDeferredDomainCalls(() => api._versusCardExchangeSession, EXCHANGE_STEPS);
  return {
    _versusInventoryExchangeModel: model,
    _normalizeVersusTransferredItem: model.normalizeItem,
    _normalizeVersusInventoryExchangeItems: model.normalizeItems,
    _versusInventoryWithoutUsedExchangeCard: model.withoutUsedExchangeCard,
    // State before panel: the other way round, the slots would go on showing the old items until
    // the next update.
    _replaceVersusInventory(list: readonly InventoryItem[]): void {
      api._inventoryState.replace(list);
      api._inventoryPanelController.update();
    },
    _finishVersusInventoryExchange: items.finish,
    _clearVersusInventoryExchangeState: items.clear,
    _applyVersusInventoryExchangeAttack: items.apply,
    _startVersusInventoryExchangeSender: items.startSender,
    _completeVersusInventoryExchangeSender: items.completeSender,
    _restoreFailedVersusInventoryExchange: items.restoreFailed,

    _clearVersusCardExchangeState: cards.clear,
    _applyVersusCardExchangeAttack: cards.apply,
    _startVersusCardExchangeSender: cards.startSender,
    _completeVersusCardExchangeSender: cards.completeSender,
    _restoreFailedVersusCardExchange: cards.restoreFailed,
  };
}

/**
 * Stealing and crediting are not linked here: a steal returns an `InventoryTheft`, and its item
 * still has to be passed to a credit call on the thief's side.
 */
function theftCalls(thefts: VersusInventoryStealSession) {
  return {
    _stealRandomVersusInventoryItem: thefts.stealItem,
    _stealRandomVersusInventoryCard: thefts.stealCard,
    _creditVersusStolenItem: thefts.creditItem,
    _creditVersusStolenCard: thefts.creditCard,
    _returnUnusedVersusAttackCard: thefts.returnUnusedAttackCard,
    // Binds the card's id, so the caller passes nothing; the result is still whether the card was
    // given back.
    _returnUnusedVersusStealItemCard: () => thefts.returnUnusedAttackCard(STEAL_ITEM_CARD),
  };
}
