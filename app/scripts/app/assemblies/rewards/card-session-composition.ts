/*
 * Builds the card rules that depend on the run in progress: how long cards last, whether a card is
 * useful for the current or coming level, and how active cards pass between versus players. The
 * run modes feed the durations and the eligibility check; the durations feed the exchange model,
 * which in turn supplies the ownership session and the attacks. The activation rules are taken
 * ready-made from `api`, so they must exist before this code runs. Changing run state is read
 * through closures when a rule is asked.
 */
import { campaignWorldLevelIndex } from '../../../campaign/level-resolver';
import { createCardDurationRules } from '../../../game/cards/card-durations';
import { createVersusCardExchangeModel } from '../../../game/cards/card-exchange-model';
import { cardFamilyId } from '../../../game/cards/card-families';
import {
  type CardOfferEligibility,
  type CardOfferEligibilityPorts,
  createCardOfferEligibility,
  type LevelAhead,
} from '../../../game/cards/card-offer-eligibility';
import { createVersusCardOwnershipSession } from '../../../game/cards/card-ownership-session';
import { createCardRunModes } from '../../../game/cards/card-run-modes';
import { createCardSessionAttacks } from '../../../game/cards/card-session-attacks';
import type { CardSessionComposition, CardSessionPorts } from '../../../game/cards/card-session-types';
import { boardHasSpecial, createCardWorldSpecialResolver } from '../../../game/cards/card-world-specials';
import { hasLastingInventoryProtection } from '../../../game/cards/inventory-protection';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { VERSUS_CARD_EXCHANGE_MAX_CARDS } from '../../../rules/versus/attack-tuning';
import { LEVEL_CONFIGS, LEVELS_PER_WORLD } from '../../../rules/worlds/level-configs';
import type { VersusCardAttackParts } from '../../../versus/card-attack-types';

/**
 * Finds the world and level for a global level number in the data handed in, not in the running
 * game. Without data the world list is empty, and a missing position or world gives null. A
 * position with `wi` 1 and `li` 2 leads to `worlds[1]` and its `levels[2]`; `level` stays
 * undefined if that world has no such entry.
 */
function placeOf({ globalLevel, data }: LevelAhead) {
  const worlds = data?.worlds ?? [];
  const position = campaignWorldLevelIndex(globalLevel, worlds, LEVELS_PER_WORLD);
  const world = position && worlds[position.wi];
  return world ? { wi: position.wi, world, level: world.levels?.[position.li] } : null;
}

/** Whether a special can turn up in the game that is played or edited now, or in the level ahead. */
function createActiveWorldQuery(api: CardSessionPorts): CardOfferEligibilityPorts['activeWorldHasSpecial'] {
  const resolver = createCardWorldSpecialResolver({
    randomTypePool: (type) => api.editorRandomTypePool(type),
    levelsPerWorld: LEVELS_PER_WORLD,
    levelConfigs: LEVEL_CONFIGS,
    campaignLevelVariant: (level) => api._campaignLevelVariant(level),
  });
  const levelConfig = () => api._runProgress.activeLevelConfig;

  return (special, { sharedVersusOffer, ahead }) => {
    // The live grid and the editor's cells describe just the player's own board as it is now. For
    // a shared versus offer or a level ahead the grid is passed empty and the editor cells as
    // null, so that this board can't sway the answer.
    const isOwnBoard = !sharedVersusOffer && !ahead;
    // The world number below comes from this config as well. If it is missing or 0, the campaign
    // session's number is used, and after that 1.
    const config = ahead ? api.getLevelConfig(ahead.globalLevel) : levelConfig();
    return resolver.hasSpecial(special, {
      grid: isOwnBoard ? api._gameBoard.grid : [],
      rows: BOARD_ROWS,
      cols: api._boardDimensions.cols,
      readEditorCells() {
        const level = isOwnBoard ? api._editorPanelNavigation.currentLevel : null;
        return level && api._editorBoardCells(level.levelId);
      },
      readActiveWorldData: () => (ahead ? ahead.data : api.getActiveWorldData()),
      // Without a level ahead, the active config's global level decides; the run's level number
      // steps in when there is no config or it carries no global level.
      readActiveWorldInfo: () =>
        ahead
          ? placeOf(ahead)
          : api._activeWorldLevelInfo(levelConfig()?.globalLevel ?? api._runProgress.level),
      worldNum: config?.world || api._campaignSession.currentWorldNum || 1,
    });
  };
}

/**
 * Turns the state of the run into questions the eligibility check can ask about a card. Those that
 * take `ahead` answer for the coming level when it is given and for the running one otherwise.
 */
function createEligibility(
  api: CardSessionPorts,
  modes: ReturnType<typeof createCardRunModes>,
): CardOfferEligibility {
  const rules = () => api._versusRules;
  const levelConfig = () => api._runProgress.activeLevelConfig;
  return createCardOfferEligibility({
    modes: modes.offers,
    versusCardsMode: () => api._runMode.cardsMode,
    versusMissionsMode: () => rules().missionsMode,
    versusDuelObjective: () => rules().duelObjective,
    boardHasSpecial: (special) => boardHasSpecial(api._gameBoard.grid, special),
    boardCols: () => api._boardDimensions.cols,
    expandZoneMaxCols: () => api._versusExpandZoneMaxCols(),
    isPotionAvailable: () => api._isPotionAvailable(),
    ownsSecretGuide: (ahead) =>
      Boolean(ahead ? api._ownedSecretGuide(placeOf(ahead)?.world.key ?? '') : api._ownedSecretGuide()),
    timeCardsBlocked: () => api._campaignOvertimeEnabled() && api._levelOvertime.timeCardsBlocked,
    // For a level ahead, null means unlimited time. Its own `timeMs` comes next, and because just
    // undefined falls through to the level config, an explicit 0 is kept: 90000 gives 90000, while
    // a missing value gives the config's time.
    levelTimeMs(ahead) {
      if (!ahead) return levelConfig()?.timeMs;
      const { timeUnlimited, timeMs } = placeOf(ahead)?.level ?? {};
      if (timeUnlimited) return null;
      return timeMs === undefined ? api.getLevelConfig(ahead.globalLevel)?.timeMs : timeMs;
    },
    level: () => api._runProgress.level,
    hasCard: api._cardActivationRules.hasCard,
    permanentFamilyBlocksCard: api._cardActivationRules.permanentFamilyBlocksCard,
    hasLastingInventoryProtection: (card) =>
      hasLastingInventoryProtection(card, api._boardLevelState, api._inventoryState),
    // Needs an explicit true. A missing config, map or entry counts as not allowed.
    specialAllowed: (special) => levelConfig()?.allowedSpecials?.[special] === true,
    activeWorldHasSpecial: createActiveWorldQuery(api),
  });
}

/** The rules for cards that depend on the running game, and the cards that pass between players. */
export function createCardSessionComposition(
  api: CardSessionPorts,
  parts: VersusCardAttackParts,
): CardSessionComposition {
  const modes = createCardRunModes({
    runMode: api._runMode,
    isDeathmatchMode: () => api._isDeathmatchMode(),
  });
  const durations = createCardDurationRules(modes.lasting);
  const activation = api._cardActivationRules;

  // Shared by the exchange model and the ownership session, so both work with the same definitions
  // and the same upper limit of cards.
  const cards = {
    definitions: () => api.CARD_DEFS,
    activeCards: () => api._cardState.activeCards,
    maxCards: VERSUS_CARD_EXCHANGE_MAX_CARDS,
  };
  const exchange = createVersusCardExchangeModel({
    getCardDefs: cards.definitions,
    getActiveCards: cards.activeCards,
    duration: durations.runtimeDuration,
    maxCards: cards.maxCards,
  });
  const ownership = createVersusCardOwnershipSession({
    ...cards,
    normalize: exchange.normalize,
    // Looked up when called, because the card effects contribute this port after the session
    // composition has been built.
    syncLookahead: () => api._syncOracleLookaheadQueue(),
    updateItems: () => api._updateItemsPanel(),
    renderPauseUpgrades: () => api._pauseUpgradesView.renderIfOpen(),
    reportError: (...details) => console.error(...details),
  });

  return {
    ...createCardSessionAttacks(api, parts, exchange.snapshot),
    _activeCardFamilyStackCount: activation.familyStackCount,
    _appendVersusActiveCards: ownership.append,
    _canApplyCardDef: activation.canApply,
    _cardDurationRules: durations,
    _cardFamilyId: cardFamilyId,
    // The redraw comes after the consumption, so an open view is drawn from the state that follows
    // it. If nothing was consumed the view is left alone, and the caller gets the outcome either
    // way.
    _consumeActiveCard(id, onConsumed) {
      const isConsumed = activation.consume(id, onConsumed);
      // A match goes on beside its open menu.
      if (isConsumed) api._pauseUpgradesView.renderIfOpen();
      return isConsumed;
    },
    _isCardUsefulForActiveWorld: createEligibility(api, modes).useful,
    _isTurnModeInstantCard: durations.isTurnModeInstant,
    _isTurnModeInstantCardFamily: durations.isTurnModeInstantFamily,
    _normalizeVersusActiveCards: exchange.normalize,
    _replaceVersusActiveCards: ownership.replace,
    _versusCardExchangeModel: exchange,
  };
}
