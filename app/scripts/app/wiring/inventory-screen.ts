/*
 * Connects the inventory screen session to the game and offers its functions as ports. The session
 * works through runtime ports that hold page timers and frames, a set of actions, and the game
 * extended with card and legendary helpers. The wrapped game methods are looked up when they are
 * used, so they may be filled in after this wiring. The session and its sources refer to each
 * other, which limits when the view may be bound.
 */
import { createInventoryRuntimePorts } from '../../inventory/screen/runtime-ports';
import {
  createInventoryScreenSession,
  type InventoryScreenSession,
} from '../../inventory/screen/screen-session';
import { bindInventoryView } from '../../inventory/screen/view';
import { extendPorts } from '../../runtime/extend-ports';
import type { GamePorts } from '../ports/game-ports';

/**
 * The types are taken from the session itself, so a changed signature there shows up here as a
 * type error and not as a silent mismatch.
 */
export interface InventoryScreenPorts
  extends Pick<
    InventoryScreenSession,
    'openInventoryScreen' | 'closeInventoryScreen' | 'initInventoryScreen'
  > {
  _inventorySlot: InventoryScreenSession['slot'];
  _syncInventorySelectionIndicator: InventoryScreenSession['syncSelectionIndicator'];
}

/** The INVENTORY screen. It is made when it is first opened. */
export function createInventoryScreenPorts(game: GamePorts): InventoryScreenPorts {
  const screen: InventoryScreenSession = createInventoryScreenSession({
    domainPorts: createInventoryRuntimePorts({
      document: game.document,
      window: game.window,
      performance: game.performance,
      requestFrame: game.requestFrame,
      cancelFrame: game.cancelFrame,
      startTimeout: game.startTimeout,
      cancelTimeout: game.cancelTimeout,
      // Passed as a function so that a replaced state object is seen at the next read.
      inputState: () => game._controllerInputState,
      campaignSession: game._campaignSession,
      actions: {
        playAdvance: () => game.playCampaignPracticeAdvanceSound(),
        buttonEdge: (...press) => game._gamepadButtonEdge(...press),
        buttonPressed: (...press) => game._gamepadButtonPressed(...press),
        axisDir: (...axes) => game._gamepadAxisDir(...axes),
        canUseUnlockPreview: () => game._canUseCampaignUnlockPreview(),
        translate: (key) => game.t(key),
        // Missing progress counts as 0. With 40 levels in total, a highest completed level of 39
        // gives false and 40 gives true.
        infernoUnlocked: () =>
          (game.readCampaignProgress().maxCompletedGlobalLevel ?? 0) >= game.campaignTotalLevels(),
        ownsZiraroz: () => game._ownsInventoryLegendaryCard('legendary_ziraroz'),
      },
      sources: extendPorts(game, {
        // Written as a getter so that the port is read on access and not while this object is
        // being built.
        get MATCHABLE_SPECIALS() {
          return game._MATCHABLE_SPECIALS;
        },
        cardText: (text: Parameters<GamePorts['_cardText']>[0]) => game._cardText(text),
        // The parameter types are derived from the game's own port, which keeps the wrapper in
        // step when that port gains or loses an argument.
        cardInnerMarkup: (...card: Parameters<GamePorts['_cardInnerMarkup']>) =>
          game._cardInnerMarkup(...card),
        cardRarityLabel: (...card: Parameters<GamePorts['_cardRarityLabel']>) =>
          game._cardRarityLabel(...card),
        inventoryVariantDurationLabel: (...card: Parameters<GamePorts['_inventoryVariantDurationLabel']>) =>
          game._inventoryVariantDurationLabel(...card),
        ownsAnyLegendaryCreature: () => game._ownsAnyLegendaryCreature(),
        legendaryCollectibleDefs: () => game._legendaryCollectibleDefs(),
        legendaryMysteryAsset: (...card: Parameters<GamePorts['_legendaryMysteryAsset']>) =>
          game._legendaryMysteryAsset(...card),
        legendaryFindInWorldHint: (...card: Parameters<GamePorts['_legendaryFindInWorldHint']>) =>
          game._legendaryFindInWorldHint(...card),
        ownsProfileCard: (id: string) => game._ownsInventoryLegendaryCard(id),
        isAdminModeActive: () => game._isAdminModeActive(),
        escapeHtml: (text: string) => game.escHtml(text),
        // The constant screen is still unassigned while this object is built. The arrow may only
        // run after createInventoryScreenSession has returned; an earlier call would throw.
        bindInventoryView: (section: HTMLElement) => screen.bindView(section),
      }),
    }),
    cancelPendingCommunityOpen: () => game._cancelPendingCommunityOpen(),
    bindControls: bindInventoryView,
  });
  // The functions are handed out detached from the session, so they must not depend on being
  // called as its methods.
  return {
    openInventoryScreen: screen.openInventoryScreen,
    closeInventoryScreen: screen.closeInventoryScreen,
    initInventoryScreen: screen.initInventoryScreen,
    _inventorySlot: screen.slot,
    _syncInventorySelectionIndicator: screen.syncSelectionIndicator,
  };
}
