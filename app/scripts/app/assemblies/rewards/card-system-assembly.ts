/*
 * Builds the core of the card system: the runtime state, the lookahead session, the card
 * definitions and the activation rules. The steps depend on each other, as the definitions are
 * made from table ports that combine the game, the card state, the attack senders and the
 * lookahead, and the rules then work on those definitions. The lookahead and the rules share one
 * card state and one set of stack limits. Combat, attack senders and textures are reached through
 * functions or getters, so they are looked up when used, whereas `_runMode` is read during the
 * build.
 */
import { LUCK_MAX_STACKS } from '../../../game/board/spawn/luck-spawn-rules';
import {
  type CardActivationRules,
  createCardActivationRules,
} from '../../../game/cards/card-activation-rules';
import { type CardTables, createCardDefs, isConsumableActiveCard } from '../../../game/cards/card-catalog';
import { type CardStackLimits, cardFamilyId, cardStackLimits } from '../../../game/cards/card-families';
import {
  cardSupportsMode,
  inventoryCanonicalCardMode,
  inventoryCardModeSupports,
  isDeathmatchExclusiveCard,
  isNativeVersusCard,
  sortDeathmatchExclusiveCardsLast,
} from '../../../game/cards/card-mode-policy';
import { CARD_MODE_PRESETS, normalizeCardDefinition } from '../../../game/cards/card-modes';
import { createCardRunModes } from '../../../game/cards/card-run-modes';
import {
  bindCardRuntimeState,
  type CardRuntimeState,
  createCardRuntimeState,
} from '../../../game/cards/card-runtime-state';
import type {
  CardActionPorts,
  CardAttackSenders,
  CardTablePorts,
  InvasionCardVariant,
} from '../../../game/cards/card-table-ports';
import type { OracleLookaheadDeps, OracleLookaheadSession } from '../../../game/cards/oracle-lookahead';
import type { RuntimeDeathmatchCardDeps } from '../../../game/cards/tables/deathmatch-cards';
import type { CardDefinition, CardMode, CardOfferDetails } from '../../../game/cards/types';
import type { HealthChange } from '../../../game/deathmatch/deathmatch-run-state';
import { extendPorts } from '../../../runtime/extend-ports';
import type { SimpleVersusCardAttacks, VersusCardAttackSender } from '../../../versus/card-attack-types';
import type { GamePorts } from '../../ports/game-ports';

/** The chances that a cell of a rising wall is a bomb, or a skull where nothing lies above it. */
export const VERSUS_WALL_CHAOS_BOMB_CHANCE = 0.1;
/**
 * A fraction from 0 to 1, like the bomb chance: 0.1 is one cell in ten on average, 0.05 one in
 * twenty of the cells that qualify.
 */
export const VERSUS_WALL_CHAOS_SKULL_CHANCE = 0.05;

/**
 * What the assembly needs from the game. The two attack senders and the lookahead sync are used
 * here inside closures, so they have to be in place by the first call that needs them and not yet
 * during the build.
 */
export interface CardSystemPorts
  extends CardActionPorts,
    Pick<
      GamePorts,
      | '_adminBotConsumeForecastChoice'
      | '_adminBotEnsureForecastChoices'
      | '_boardDimensions'
      | '_deathmatchCombat'
      | '_inferno'
      | '_isDeathmatchMode'
      | '_popLookaheadChoice'
      | '_pushLookaheadChoice'
      | '_runMode'
      | '_textureRefs'
    > {
  _syncOracleLookaheadQueue(): void;
  readonly _simpleVersusCardAttacks: SimpleVersusCardAttacks;
  readonly _versusCardAttackSender: VersusCardAttackSender;
}

/** What the card system is built from: the tables, and what belongs to the online matches. */
export interface CardSystemParts extends CardTables {
  createRuntimeDeathmatchCardDefs(deps: RuntimeDeathmatchCardDeps): CardDefinition[];
  createOracleLookaheadSession(deps: OracleLookaheadDeps): OracleLookaheadSession;
  VERSUS_INVASION_VARIANTS: readonly InvasionCardVariant[];
  /** A rising wall for a board of this width. */
  prepareVersusWallCardOffer(cols: number, random: () => number): CardOfferDetails;
  versusWallRowsForOffer(offer: CardOfferDetails | undefined, cols: number): string[][];
}

/** Everything of the cards that doesn't belong to a single game. */
export interface CardSystemAssembly {
  CARD_DEFS: readonly CardDefinition[];
  CARD_STACK_LIMITS: CardStackLimits;
  VERSUS_WALL_CHAOS_BOMB_CHANCE: number;
  VERSUS_WALL_CHAOS_SKULL_CHANCE: number;
  _cardState: CardRuntimeState;
  _cardActivationRules: CardActivationRules;
  hasCard: CardActivationRules['hasCard'];
  _permanentFamilyBlocksCard: CardActivationRules['permanentFamilyBlocksCard'];
  _isConsumableActiveCard(card: string | CardDefinition | null | undefined): boolean;
  _cardSupportsMode: typeof cardSupportsMode;
  _inventoryCanonicalCardMode: typeof inventoryCanonicalCardMode;
  _inventoryCardModeSupports: typeof inventoryCardModeSupports;
  /** The card mode of the running game. */
  _activeCardMode(): CardMode;
  _isNativeVersusCard: typeof isNativeVersusCard;
  _isDeathmatchExclusiveCard: typeof isDeathmatchExclusiveCard;
  _sortDeathmatchExclusiveCardsLast: typeof sortDeathmatchExclusiveCardsLast;
  _oracleLookahead: OracleLookaheadSession;
  /** Draws a rising wall for the board as wide as it is now. */
  _prepareVersusWallCardOffer(random: () => number): CardOfferDetails;
  _versusWallRowsForOffer(offer?: CardOfferDetails): string[][];
  _sendDeathmatchDamage: VersusCardAttackSender['deathmatchDamage'];
  _applyDeathmatchDamage(points: number, attackerId?: string): HealthChange | false;
  _applyDeathmatchFlailDamage(percent: number, attackerId?: string): HealthChange | false;
  _deathmatchSpeedPercentToFallMs(percent: number): number;
  _updateDeathmatchSpeed(deltaSeconds: number): void;
  /** Does nothing outside the boss encounter. */
  _updateInfernoSpeed(deltaSeconds: number): void;
}

/** The senders are built after the cards that use them. */
function createCardAttackSenders(
  api: Pick<CardSystemPorts, '_simpleVersusCardAttacks' | '_versusCardAttackSender'>,
): CardAttackSenders {
  // A function and not a value, so each send looks the sender up in `api` again. Storing the
  // sender here would fix whatever the port held while the tables were being put together.
  const sender = () => api._versusCardAttackSender;
  const simple = () => api._simpleVersusCardAttacks;
  return {
    _sendVersusWallCard: (offer) => sender().wallUp(offer),
    _sendVersusStealXPCard: () => sender().stealXP(),
    _sendVersusStealItemCard: () => sender().stealItem(),
    _sendVersusStealCardCard: () => sender().stealCard(),
    _sendVersusParasiteSwarmCard: () => sender().parasiteSwarm(),
    _sendVersusObjectExchangeCard: () => sender().objectExchange(),
    _sendVersusCardExchangeCard: () => sender().cardExchange(),
    _sendVersusBoardExchangeCard: () => sender().boardExchange(),
    _sendVersusMissionStealCard: (kind) => sender().missionSteal(kind),
    // The timed attacks get their default length here: 30 seconds for this one and the next three,
    // 15 for the hallucinations. A default replaces just undefined, so an explicit 0 is passed on
    // as 0.
    _sendVersusFallSpeedCard: (seconds = 30) => simple().fallSpeed(seconds),
    _sendVersusReverseCard: (seconds = 30) => simple().reverse(seconds),
    _sendVersusTimeSpeedCard: (seconds = 30) => simple().timeSpeed(seconds),
    _sendVersusHideNextCard: (seconds = 30) => simple().hideNext(seconds),
    _sendVersusHallucinationsCard: (seconds = 15) => simple().hallucinations(seconds),
    _sendVersusShrinkZoneCard: () => simple().shrinkZone(),
    _sendVersusMessCard: () => simple().mess(),
    _sendVersusBoardFlipCard: () => simple().boardFlip(),
    _sendVersusLevelBackCard: () => simple().levelBack(),
    _sendVersusRandomTeleportCard: () => simple().randomTeleport(),
    _sendVersusPieceRainCard: () => simple().pieceRain(),
  };
}

export function createCardSystemAssembly(api: CardSystemPorts, parts: CardSystemParts): CardSystemAssembly {
  const modes = createCardRunModes({
    runMode: api._runMode,
    isDeathmatchMode: () => api._isDeathmatchMode(),
  });
  const state = createCardRuntimeState();
  // Reads the property on each call, so the lookahead and the activation rules both see a new list
  // if the state's `activeCards` is replaced.
  const activeCards = () => state.activeCards;
  // The luck limit comes from the spawn rules instead of a second constant here, so the number of
  // stacks allowed can't drift from the one the board uses.
  const stackLimits = cardStackLimits(LUCK_MAX_STACKS);

  // Must be created before the table ports, which hand its `add` and `remove` to the cards. The
  // queue belongs to the card state and is fetched on each use, and the limit is the same
  // `oracle_peek` entry that the activation rules get with the stack limits.
  const oracle = parts.createOracleLookaheadSession({
    queue: () => state.lookaheadQueue,
    activeCards,
    familyId: cardFamilyId,
    limit: () => stackLimits.oracle_peek,
    consumeForecast: () => api._adminBotConsumeForecastChoice(),
    ensureForecasts: () => api._adminBotEnsureForecastChoices(),
    push: (choice) => api._pushLookaheadChoice(choice),
    pop: () => api._popLookaheadChoice(),
    refresh: () => api.refreshNextDisplay(),
  });

  // Reads the board's width for each draw, so a wall fits the board even after its width has
  // changed. The card tables and the published port share this function and thus draw walls in the
  // same way.
  const prepareWall = (random: () => number) =>
    parts.prepareVersusWallCardOffer(api._boardDimensions.cols, random);

  // Gives the card tables one object through which they reach both the game and the card state.
  const tablePorts: CardTablePorts = bindCardRuntimeState(
    extendPorts(api, {
      // Getters put off reading `_textureRefs` until a card asks for the texture, so one that is
      // set later is still found. They have to stay getters on the way through extendPorts;
      // copying them with a spread would read each texture once and freeze it.
      get _bombNormalTexture() {
        return api._textureRefs.bombNormal;
      },
      get _bombPowerTexture() {
        return api._textureRefs.bombPower;
      },
      get _skullNormalTexture() {
        return api._textureRefs.skullNormal;
      },
      get _skullShieldTexture() {
        return api._textureRefs.skullShield;
      },
      ...createCardAttackSenders(api),
      CARD_MODE_PRESETS,
      CARD_STACK_LIMITS: stackLimits,
      LUCK_MAX_STACKS,
      VERSUS_INVASION_VARIANTS: parts.VERSUS_INVASION_VARIANTS,
      _normalizeCardDefinition: normalizeCardDefinition,
      // The deathmatch definitions are created when this function is called. Healing, the flail
      // and the inferno are looked up later still, each time one of the inner functions runs.
      _deathmatchCardDefs: () =>
        parts.createRuntimeDeathmatchCardDefs({
          modes: CARD_MODE_PRESETS.DEATHMATCH,
          heal: (percent, full) => api._deathmatchCombat.heal(percent, full),
          sendFlail: (percent) => api._versusCardAttackSender.deathmatchFlail(percent),
          isInferno: modes.offers.isInferno,
          inferno: () => api._inferno,
        }),
      _oracleLookaheadAdd: oracle.add,
      _oracleLookaheadRemove: oracle.remove,
      _prepareVersusWallCardOffer: prepareWall,
    }),
    state,
  );
  // The tables are evaluated here, so whatever they read at once must already be in `tablePorts`.
  // The activation rules and the check for consumable cards use this same list, which keeps ids
  // and definitions consistent between them.
  const definitions: readonly CardDefinition[] = createCardDefs(tablePorts, parts);

  const rules = createCardActivationRules({
    definitions: () => definitions,
    activeCards,
    stackLimits: () => stackLimits,
    // Goes through the port, which the card effects composition fills with a sync of
    // `_oracleLookahead`. It has to be there by the time the rules first ask for a sync.
    syncLookahead: () => api._syncOracleLookaheadQueue(),
    updateItemsPanel: () => api._updateItemsPanel(),
  });

  return {
    CARD_DEFS: definitions,
    CARD_STACK_LIMITS: stackLimits,
    VERSUS_WALL_CHAOS_BOMB_CHANCE,
    VERSUS_WALL_CHAOS_SKULL_CHANCE,
    _cardState: state,
    _cardActivationRules: rules,
    hasCard: rules.hasCard,
    _permanentFamilyBlocksCard: rules.permanentFamilyBlocksCard,
    // Supplies the definitions itself, so a caller can pass a bare id as well as a definition.
    _isConsumableActiveCard: (card) => isConsumableActiveCard(card, definitions),
    _cardSupportsMode: cardSupportsMode,
    _inventoryCanonicalCardMode: inventoryCanonicalCardMode,
    _inventoryCardModeSupports: inventoryCardModeSupports,
    _activeCardMode: modes.offers.activeCardMode,
    _isNativeVersusCard: isNativeVersusCard,
    _isDeathmatchExclusiveCard: isDeathmatchExclusiveCard,
    _sortDeathmatchExclusiveCardsLast: sortDeathmatchExclusiveCardsLast,
    _oracleLookahead: oracle,
    _prepareVersusWallCardOffer: prepareWall,
    // Uses the board's width at the time of the call. If the board has changed since the offer was
    // drawn, this width differs from the one the wall was prepared for.
    _versusWallRowsForOffer: (offer) => parts.versusWallRowsForOffer(offer, api._boardDimensions.cols),
    // Outgoing damage: it goes through the attack sender with the target's id. The two functions
    // after it take the attacker's id and work on this player's own combat state, so the
    // directions must not be swapped.
    _sendDeathmatchDamage: (points, targetId) =>
      api._versusCardAttackSender.deathmatchDamage(points, targetId),
    _applyDeathmatchDamage: (points, attackerId) => api._deathmatchCombat.damage(points, attackerId),
    _applyDeathmatchFlailDamage: (percent, attackerId) =>
      api._deathmatchCombat.flailDamage(percent, attackerId),
    _deathmatchSpeedPercentToFallMs: (percent) => api._deathmatchCombat.speedPercentToFallMs(percent),
    _updateDeathmatchSpeed(deltaSeconds) {
      api._deathmatchCombat.updateSpeed(deltaSeconds);
    },
    // The mode is checked on each call, so a caller may tick it in any mode. Seconds that pass
    // outside the encounter are dropped and not made up when it begins.
    _updateInfernoSpeed(deltaSeconds) {
      if (modes.offers.isInferno()) api._inferno.tick(deltaSeconds);
    },
  };
}
