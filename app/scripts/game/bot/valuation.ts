/*
 * Puts numbers on upgrade cards and inventory items so that the bot can compare them. Both methods
 * read the bot's state afresh, gather it with danger, rival and pressure into a context, and look
 * up a rule by card family or item id. An upgrade starts from a base value, gains from its rule
 * and its duration, and loses by its drawbacks. An item's value comes from its rule alone, and 0
 * means that there is no reason to use it now.
 */
import type { CardItem, InventoryItem } from '../../inventory/types';
import { HOOK_TYPE, ICE_TYPE } from '../../rules/block-table';
import { LUCK_MAX_STACKS } from '../board/spawn/luck-spawn-rules';
import type { BlockType, Grid } from '../board/types';
import { cardFamilyId } from '../cards/card-families';
import type { CardDefinition } from '../cards/types';
import type { BoardRisk, BotRival, BotSituation } from './situation';

/** What the bot's own game is like at the moment. */
export interface BotOwnState {
  xpValue: number;
  xpMax: number;
  isUnlimitedTime: boolean;
  timeLeftMs: number;
  isDeathmatch: boolean;
  deathmatchHealth: number;
  deathmatchMaxHealth: number;
  missionsComplete: boolean;
  cols: number;
  /** The widest board that the Expand Zone card allows. */
  expandZoneMaxCols: number;
  itemCount: number;
  queuedItemCount: number;
  scoreX2Count: number;
  scoreX2Max: number;
  luckCount: number;
  grid: Grid;
  iceBootActive: boolean;
  /** By an item or by a card. */
  hookShieldActive: boolean;
  /** The level has one that nobody has found yet. */
  hasLockedSecret: boolean;
  isVersus: boolean;
  /** On the bot's own board. */
  parasiteCount: number;
  activeCardCount: number;
  /** The preview shows one. */
  isSkullNext: boolean;
}

export interface BotValuationDeps extends Pick<BotSituation, 'boardRisk' | 'opponentPressure'> {
  /**
   * Called again for each valuation, so the answer has to be the state of that moment.
   */
  state(): BotOwnState;
  isVersusRevealActive(family: string): boolean;
}

/** Puts a number on everything that a player can choose or use. */
export interface BotValuation {
  /** −Infinity without a card. */
  upgradeValue(card: CardDefinition | null | undefined, rival: BotRival | null): number;
  /** An item is worth using from 50 on. */
  inventoryValue(item: InventoryItem, rival: BotRival | null, own: BoardRisk): number;
}

interface UpgradeContext {
  state: BotOwnState;
  danger: number;
  rival: BotRival | null;
  pressure: number;
}

interface ItemContext extends UpgradeContext {
  own: BoardRisk;
}

/**
 * The same context once the rival is known to exist, which spares the rules below their own null
 * checks.
 */
interface RivalContext extends ItemContext {
  rival: BotRival;
}

/**
 * Any string passes as a key for the type checker, but an id without a rule yields undefined.
 * Lookups therefore go through `?.` and `??`.
 */
type Rules<Context> = Readonly<Record<string, (context: Context) => number>>;

const BASE_VALUE = 35;
const WHOLE_GAME_BONUS = 18;
const COLLECTIBLE_VALUE = 110;
const FULL_INVENTORY = { items: 9, cost: 28 } as const;
const FULL_STACK_COSTS = { score_x2: 35, luck: 25 } as const;
const KNOWN_SECRET_COST = 25;
/** A skull is the one piece that a bot sends through a portal, and its moment is short. */
const INVASION_VALUE = 79;

/** In an emergency a potion is drunk. */
const EMERGENCY = { top: 3, timeLeftMs: 18_000 } as const;

/**
 * From 0 for full health to 1 for none: 30 of 120 gives 0.75. The check of the maximum avoids a
 * division by zero, and health above the maximum counts as full.
 */
const missingHealth = ({ deathmatchHealth, deathmatchMaxHealth }: BotOwnState): number =>
  deathmatchMaxHealth > 0 ? Math.max(0, 1 - deathmatchHealth / deathmatchMaxHealth) : 0;

/** Experience, as a part of what fills the bar. */
const xpShare = ({ xp, xpMax }: BotRival): number => xp / xpMax;

/**
 * Makes a rule that reads only the rival and is worth 0 as long as there is none.
 */
const againstRival =
  (value: (rival: BotRival) => number) =>
  ({ rival }: UpgradeContext): number =>
    rival ? value(rival) : 0;

/**
 * Shared by the cards that steal an item and those that steal a card: both look at `items`, where
 * the rival's cards are listed too, with the prefix `card:`.
 */
const theft = againstRival(({ items }) => (items.length > 0 ? 24 : 10));
/**
 * This is the danger on the rival's board, not the bot's own as in the rules below. A danger of
 * 0.4 gives 34.
 */
const narrowing = againstRival(({ danger }) => 24 + 25 * danger);

/** What the families of upgrade cards add to their base value. */
const UPGRADE_VALUES: Rules<UpgradeContext> = {
  score_x2: ({ state, pressure }) => (state.isDeathmatch ? 24 : 18 + 12 * pressure),
  xp_plus: ({ state }) => (state.xpValue < state.xpMax / 2 ? 21 : 16),
  luck: () => 16,
  extra_choice: () => 12,
  reroll: () => 12,
  jackpot_brake: () => 8,
  jackpot_time: () => 8,
  board_clear: ({ danger }) => 45 * danger,
  potion_grant: ({ state, danger }) => 40 * danger + (state.timeLeftMs < 25_000 ? 20 : 0),
  earthquake_grant: ({ danger }) => 25 * danger,
  card_dm_health: ({ state }) => (state.isDeathmatch ? 55 * missingHealth(state) : 0),
  card_dm_spiked_flail: ({ state }) => (state.isDeathmatch ? 38 : 0),
  // At full width the card has nothing left to widen. The -60 outweighs the base value of 35, so
  // without danger the total falls below zero even with the bonus for the whole game.
  vs_expandzone: ({ state, danger }) => 38 * danger + (state.cols < state.expandZoneMaxCols ? 18 : -60),
  vs_wallup: narrowing,
  vs_shrinkzone: narrowing,
  vs_steal_xp: againstRival((rival) => 5 + 28 * Math.min(1, xpShare(rival))),
  vs_mess: againstRival(({ occupied }) => 18 + Math.min(20, occupied / 3)),
  vs_steal_item: theft,
  vs_steal_card: theft,
};

/**
 * Stands in for the `vs_` families without a rule of their own.
 */
const otherAttackValue = ({ rival, pressure }: UpgradeContext): number => (rival ? 12 + 12 * pressure : 0);

const holds = (grid: Grid, type: BlockType): boolean =>
  grid.some((cells) => cells.some((cell) => cell?.type === type));

/**
 * A small `top` means that the stack is close to the ceiling. The clock counts only in a game with
 * limited time.
 */
const isEmergency = ({ state, own }: ItemContext): boolean =>
  own.top <= EMERGENCY.top || (!state.isUnlimitedTime && state.timeLeftMs < EMERGENCY.timeLeftMs);

/** The health that has to be missing before a card that restores it is used. */
const HEALTH_CARD_THRESHOLDS: Readonly<Record<string, number>> = {
  card_dm_health_common: 0.08,
  card_dm_health_rare: 0.2,
  card_dm_health_very_rare: 0.4,
  card_dm_health_very_rare_plus: 0.5,
};

function healthCardValue(id: string, { state }: ItemContext): number {
  const missing = missingHealth(state);
  // With 0.3 of the health missing, the common card is worth 52 + 13.5 = 65.5, while the very rare
  // one waits for 0.4 and gets 0. An id that isn't listed has no threshold to reach.
  const isWorthIt = state.isDeathmatch && missing >= (HEALTH_CARD_THRESHOLDS[id] ?? 0);
  return isWorthIt ? 52 + 45 * missing : 0;
}

/** Items that help the bot itself. */
const OWN_ITEM_VALUES: Rules<ItemContext> = {
  ice_boot: ({ state }) => (!state.iceBootActive && holds(state.grid, ICE_TYPE) ? 64 : 0),
  hook_shield: ({ state }) => (!state.hookShieldActive && holds(state.grid, HOOK_TYPE) ? 62 : 0),
  potion: (context) =>
    isEmergency(context) && !context.state.isDeathmatch && !context.state.missionsComplete ? 95 : 0,
  board_clear: ({ own }) => (own.clearable > 2 && own.top <= 5 ? 80 + 15 * own.danger : 0),
  earthquake: ({ own }) => (own.top <= 4 && own.occupied > 8 ? 72 : 0),
  // 25 is below the 50 that an item needs, so the upgrade is kept until the inventory fills up or
  // the pressure rises above 0.65.
  card_upgrade: ({ state, pressure }) => (state.itemCount >= 7 || pressure > 0.65 ? 50 : 25),
  secret_goggles: ({ state }) => (state.hasLockedSecret && !state.isVersus ? 53 : 0),
  // Listed here and not among the rival cards, because widening the own board pays without a rival
  // too.
  vs_expandzone: ({ state, own }) => (state.cols < state.expandZoneMaxCols ? 62 + 28 * own.danger : 0),
};

const STEALABLE_ITEMS: ReadonlySet<string> = new Set(['ice_boot', 'hook_shield', 'potion', 'earthquake']);

const missionTheft =
  (wanted: string) =>
  ({ rival }: RivalContext): number => {
    const mission = rival.missions.find(({ kind }) => kind === wanted);
    // A mission with nothing done has nothing to steal. With 2 of 3 done the value is 64 + 12 =
    // 76.
    return mission && mission.completed > 0 ? 64 + (18 * mission.completed) / mission.count : 0;
  };

const speedAttack = ({ rival }: RivalContext): number => (rival.occupied > 5 ? 50 + 25 * rival.danger : 0);

/** Cards that only mean something against a rival. */
const RIVAL_CARD_VALUES: Rules<RivalContext> = {
  // With a bar of 1000 the rival needs at least 250, where the card is worth 52 + 7.5 = 59.5. The
  // bonus stops growing at 25, with five sixths of the bar.
  vs_steal_xp: ({ rival }) =>
    rival.xp >= Math.max(150, rival.xpMax / 4) ? 52 + Math.min(25, 30 * xpShare(rival)) : 0,
  vs_steal_item: ({ rival }) => (rival.items.some((item) => STEALABLE_ITEMS.has(item)) ? 67 : 0),
  vs_steal_card: ({ rival }) => (rival.items.some((item) => item.startsWith('card:')) ? 69 : 0),
  vs_wallup: ({ rival }) => (rival.occupied > 5 ? 55 + 35 * rival.danger : 0),
  // A board of three columns or fewer is not worth narrowing any further.
  vs_shrinkzone: ({ rival }) => (rival.cols > 3 ? 66 + 20 * rival.danger : 0),
  vs_mess: ({ rival }) => (rival.occupied > 8 && rival.top > 2 ? 67 : 0),
  // 42 stays under the threshold of 50: an almost empty board isn't worth flipping, though the
  // card still ranks above useless ones.
  vs_board_flip: ({ rival }) => (rival.occupied > 3 ? 62 + 20 * rival.danger : 42),
  vs_fallspeed: speedAttack,
  vs_reverse: speedAttack,
  vs_timespeed: ({ state }) => (!state.isUnlimitedTime && state.timeLeftMs < 45_000 ? 65 : 0),
  vs_hidenext: ({ rival }) => (rival.occupied > 5 ? 51 : 0),
  vs_parasite_swarm: ({ rival }) => (rival.occupied >= 6 ? 63 : 0),
  vs_parasite_guard: ({ state }) => (state.parasiteCount > 0 ? 85 : 0),
  vs_steal_score_5000: missionTheft('score'),
  vs_steal_combo_5: missionTheft('duel_combo'),
  // An exchange works both ways, so the bot must have little to lose: holding 3 items, it wants a
  // rival with at least 6.
  vs_object_exchange: ({ state, rival }) =>
    rival.items.length > state.itemCount + 2 && state.itemCount <= 3 ? 58 : 0,
  vs_card_exchange: ({ state, rival }) =>
    rival.cards.length > state.activeCardCount + 1 && state.activeCardCount <= 2 ? 58 : 0,
};

const flailValue = ({ state, rival }: RivalContext): number => {
  if (!state.isDeathmatch) return 0;
  // Health that isn't known (null) doesn't count as weak, so the flail keeps its ordinary 60.
  const isWeak = rival.health !== null && rival.health.current < 0.4 * rival.health.max;
  return isWeak ? 80 : 60;
};

/** A timed attack is worth the same however long it lasts. */
const SECONDS = /_(?:60|90|180)$/;

const idOf = (item: InventoryItem): string => (typeof item === 'string' ? item : (item as CardItem).cardId);

export function createAdminBotValuation(deps: BotValuationDeps): BotValuation {
  /** What speaks against a card, however good it is. */
  function drawbacks(card: CardDefinition, family: string, state: BotOwnState): number {
    let cost = 0;
    // Queued items count as held, since they will need a place too: 7 held and 2 queued are
    // already a full inventory.
    if (card.inventory && state.itemCount + state.queuedItemCount >= FULL_INVENTORY.items) {
      cost += FULL_INVENTORY.cost;
    }
    if (family === 'score_x2' && state.scoreX2Count >= state.scoreX2Max) cost += FULL_STACK_COSTS.score_x2;
    if (family === 'luck' && state.luckCount >= LUCK_MAX_STACKS) cost += FULL_STACK_COSTS.luck;
    if (card.id.startsWith('vs_reveal_') && deps.isVersusRevealActive(family)) cost += KNOWN_SECRET_COST;
    return cost;
  }

  return Object.freeze<BotValuation>({
    upgradeValue(card, rival) {
      // Lower than any real value, so an empty slot loses against whatever card is offered.
      if (!card) return -Infinity;
      if (card.collectible) return COLLECTIBLE_VALUE;
      const state = deps.state();
      const family = cardFamilyId(card);
      const duration = card.duration ?? 0;
      // A duration of 0, or none at all, means no end, except for cards that go to the inventory
      // and are used later.
      const lastsAllGame = duration === 0 && !card.inventory;
      // The family's own rule goes first. Cards with neither a rule nor the prefix `vs_` add
      // nothing to the base value.
      const addedValue = UPGRADE_VALUES[family] ?? (card.id.startsWith('vs_') ? otherAttackValue : undefined);
      const context = {
        state,
        rival,
        danger: deps.boardRisk().danger,
        pressure: rival ? deps.opponentPressure(rival) : 0,
      };
      // A luck card for the whole game comes to 35 + 18 + 16 = 69, and to 44 once the stacks are
      // full. With a duration of 4 it is 35 + 12 + 16 = 63; from 6 on, duration adds no more than
      // 18.
      return (
        BASE_VALUE +
        Math.min(18, 3 * duration) +
        (lastsAllGame ? WHOLE_GAME_BONUS : 0) +
        (addedValue?.(context) ?? 0) -
        drawbacks(card, family, state)
      );
    },

    inventoryValue(item, rival, own) {
      const id = idOf(item);
      const pressure = rival ? deps.opponentPressure(rival) : 0;
      const context: ItemContext = { state: deps.state(), danger: own.danger, rival, pressure, own };
      if (id.startsWith('card_dm_health_')) return healthCardValue(id, context);
      const value = OWN_ITEM_VALUES[id]?.(context);
      // Tests for undefined, not for a falsy value: a 0 from an own rule is a final answer and
      // must not fall through to the rival rules.
      if (value !== undefined) return value;
      if (!rival) return 0;
      if (id.startsWith('card_dm_spiked_flail_')) return flailValue({ ...context, rival });
      if (id.startsWith('vs_invasion_')) return context.state.isSkullNext ? INVASION_VALUE : 0;
      // `vs_reverse_90` is looked up as `vs_reverse`. The endings in `vs_steal_score_5000` and
      // `vs_steal_combo_5` are not among the three that are cut off, so those keys keep their
      // numbers.
      return RIVAL_CARD_VALUES[id.replace(SECONDS, '')]?.({ ...context, rival }) ?? 0;
    },
  });
}
