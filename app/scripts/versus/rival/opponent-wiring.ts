/*
 * Supplies the rival's view with its ports onto the running game. The player's own state is
 * gathered at each read, the functions for ranks and intel come from the local stream, and the
 * rest is forwarded to api. A change of the rival's level comes back through
 * onLevelContextChanged, which lays out the boards and gives the frame and the HUD a world to
 * show.
 */
import { activeChallenge, shownPlayerId } from '../../runtime/lobby-window';
import type { VersusLocalStreamRuntime } from '../match/local-stream/local-stream-runtime';
import type { VersusBoardViewPorts } from './board-view-ports';
import {
  createVersusOpponentRuntime,
  type OpponentLiveState,
  type VersusOpponentRuntime,
} from './opponent-runtime';
import type { OpponentLevelContext } from './panel/level-context';

/** Joins the running game to everything that is shown of a rival. */
export function wireOpponent(
  api: VersusBoardViewPorts,
  local: VersusLocalStreamRuntime,
): VersusOpponentRuntime {
  const { document, window } = api;
  const now = () => api.performance.now();
  const translate = (key: string) => api.t(key);
  // This and markKeyboard go to both navigation and intel, so a key used in either is reported to
  // the game in the same way.
  const consumeKey = (event: KeyboardEvent) => api._consumeGameplayKey(event);
  const markKeyboard = () => api._markKeyboardGameplayInput();

  // Runs at each call, so a new invasion or level configuration shows at the next read. The ranks
  // belong to the same local.rank whose store function intel gets below.
  const readState = (): OpponentLiveState => ({
    challenge: activeChallenge(window),
    localUserId: shownPlayerId(window, api._identity.googleUser),
    invasionOutbound: api._versusInvasionState.outbound,
    language: api._languagePreferences.language,
    mode: api._runMode,
    activeCards: api._cardState.activeCards,
    liveRankByPlayer: local.rank.ranks,
    versusRules: api._versusRules,
    activeLevelConfig: api._runProgress.activeLevelConfig,
  });

  /** A level's configuration only numbers its world, and a number stands for an official one. */
  function ownWorld() {
    const { level, activeLevelConfig } = api._runProgress;
    // The in operator asks for the key and not for its value, so a world with isCommunity false is
    // taken as well. A world without the key, or none, leads to the one in the configuration.
    const world = api._activeWorldLevelInfo(level)?.world;
    return world && 'isCommunity' in world ? world : activeLevelConfig?.world;
  }

  function onLevelContextChanged(context: OpponentLevelContext | null): void {
    // Stands before the early return, so the boards are laid out even when no world is found.
    api._layoutVersusBoards();
    // Without a rival's context the player's own world serves, so the rival's frame and HUD do not
    // keep the last rival's world.
    const world = context?.world ?? ownWorld();
    if (!world) return;
    api._worldFrameView.applyOpponent(world);
    api._worldHudView.applyOpponent(world);
  }

  return createVersusOpponentRuntime({
    document,
    window,
    readState,
    navigationDeps: {
      consumeKey,
      markKeyboard,
      playAdvanceSound: () => api.playCampaignPracticeAdvanceSound(),
      getPlacement: (id) => api._versusLivePlacement(id),
      restoreQuickMessages: () => api._restoreVersusQuickMessageBubbles(),
    },
    intelDeps: {
      now,
      translate,
      consumeKey,
      onLevelContextChanged,
      enqueueMicrotask: api.enqueueMicrotask,
      startTimeout: api.startTimeout,
      cancelTimeout: api.cancelTimeout,
      // Read whenever it is asked for, unlike the timer functions above, which are taken once at
      // wiring.
      cardDefs: () => api.CARD_DEFS,
      cardText: (field) => api._cardText(field),
      cardRarityLabel: (card) => api._cardRarityLabel(card),
      inventoryCardDef: (item) => api._inventoryCardDef(item),
      inventoryItemMeta: (item) => api._inventoryItemMeta(item),
      updateItemsPanel: () => api._updateItemsPanel(),
      normalizeIntel: local.intel.normalize,
      storeLiveRank: local.rank.store,
      markKeyboardInput: markKeyboard,
      markGamepadInput: () => api._markGamepadGameplayInput(),
      gamepadButtonPressed: (pad, index) => api._gamepadButtonPressed(pad, index),
      levelInfo: (level) => api._activeWorldLevelInfo(level),
      worldForLevel: (level) => api.campaignJourneyWorldForGlobalLevel(level),
      baseConfig: (level) => api.getLevelConfig(level),
      isDeathmatchMode: () => api._isDeathmatchMode(),
    },
    boardDeps: {
      now,
      translate,
      // Made by the window from api, so the image belongs to that window's document.
      createImage: () => new window.Image(),
      decodedImages: api._decodedImageCache,
      ensureHiddenRewardHole: (container, reward) => api.ensureHiddenRewardHole(container, reward),
      hiddenRewardHolePreviewURLs: api.hiddenRewardHolePreviewURLs,
      cameraHeight: api.CAM_H,
      boardAlphas: {
        background: api.BOARD_BACKGROUND_ALPHA,
        grid: api.BOARD_GRID_ALPHA,
        edge: api.BOARD_EDGE_ALPHA,
      },
      // Asked for anew each time, while the camera height and the alphas above are fixed at
      // wiring.
      boardCols: () => api._boardDimensions.cols,
    },
  });
}
