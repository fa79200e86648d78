/*
 * Decides what three stopped symbols are worth and carries it out through the ports: points,
 * items, treasure or a loss. Skulls are looked at first, then a triple of the target, then other
 * triples by their kind, and whatever is left wins nothing. Each path shows one result and returns
 * a tier with the time it stays on show. The resolver keeps no state of its own between rounds,
 * and the held link's points are credited by the round controller before it asks.
 */
import type { PlainItemKind } from '../../../inventory/types';
import type { RandomSource } from '../../../rules/seeded-random';
import type { BlockType } from '../../board/types';
import { pointsText } from '../../effects/points-text';
import type { JackpotTextKey } from './jackpot-copy';
import type {
  JackpotNotice,
  JackpotOutcome,
  JackpotResultState,
  JackpotResultVariant,
  JackpotRound,
  JackpotSymbol,
  JackpotTier,
} from './jackpot-types';

/**
 * One skull costs 5% of the score and two cost 10%. Three skulls pay out the larger share instead.
 */
const ONE_SKULL_SHARE = 0.05;
const MORE_SKULLS_SHARE = 0.1;

/**
 * How long a result stays before the round closes. A round that plays itself uses the controller's
 * own shorter time.
 */
const HOLD_MS = { skullWin: 1300, luckSave: 1300, penalty: 1450, exact: 1550, win: 1250, other: 1050 };

export interface JackpotOutcomeResolverPorts {
  score(): number;
  setScore(value: number): void;
  /**
   * Must be above zero, since skull amounts are divided by it. It is read once, when the resolver
   * is made.
   */
  scoreDeltaRounding: number;
  /** Leaves the score on show as it is: the counter brings it along. */
  updateScoreUi(): void;
  updateRankDisplay(): void;
  triggerScoreCounter(): void;
  showPenalty(text: string): void;
  skullLuckSaveChance(): number;
  random: RandomSource;
  tripleLinkScore(symbol: JackpotSymbol): number;
  rewardMultiplier: number;
  /** Goes into the cascade that has started the jackpot. */
  addBonus(points: number): void;
  text(key: JackpotTextKey): string;
  locale(): string;
  setResult(label: string, value: string, state: JackpotResultState, variant?: JackpotResultVariant): void;
  /** An award answers false for an item that the game may not give. */
  awardPotion(): boolean;
  awardEarthquake(): boolean;
  awardBoardClear(): boolean;
  awardUpgradeCard(): boolean;
  queueRewardNotice(kind: JackpotNotice['kind'], value: JackpotNotice['value']): unknown;
  isTreasureChestType(type: BlockType): boolean;
  treasureChestScore(type: BlockType): number;
  awardTreasureChest(type: BlockType): unknown;
  isHourglassType(type: BlockType): boolean;
  hourglassTimeRewardSeconds(type: BlockType): number;
  awardGoldBag(): unknown;
  goldbagType: BlockType;
  goldbagScore: number;
}

/** Turns the three symbols of a round into its prize or its price. */
export interface JackpotOutcomeResolver {
  /**
   * `heldLinkScore` is in the cascade already, so only what goes beyond it may be added as a
   * bonus.
   */
  resolve(round: Pick<JackpotRound, 'stoppedSymbols' | 'targetKey'>, heldLinkScore: number): JackpotOutcome;
}

interface ItemPrize {
  item: PlainItemKind;
  label: JackpotTextKey;
  variant?: JackpotResultVariant;
  /**
   * Called apart from the ports object, so the port behind it must not rely on `this`.
   */
  award(): boolean;
}

export function createJackpotOutcomeResolver(ports: JackpotOutcomeResolverPorts): JackpotOutcomeResolver {
  const step = ports.scoreDeltaRounding;

  /** The items by the mechanic of their block. */
  const itemPrizes: Readonly<Record<string, ItemPrize>> = {
    potion: {
      item: 'potion',
      label: 'potion',
      variant: 'jackpot-potion-prize',
      award: ports.awardPotion,
    },
    earthquake: { item: 'earthquake', label: 'earthquake', award: ports.awardEarthquake },
    board_clear: { item: 'board_clear', label: 'boardClear', award: ports.awardBoardClear },
    card_upgrade: { item: 'card_upgrade', label: 'cardUpgrade', award: ports.awardUpgradeCard },
  };

  const number = (amount: number): string => pointsText(amount, ports.locale());
  const outcome = (tier: JackpotTier, holdMs: number): JackpotOutcome => ({ tier, holdMs });

  /** At least one step, but never more than the cap. */
  function skullAmount(raw: number, cap = Number.POSITIVE_INFINITY): number {
    // Written as a negation so that NaN gives 0 as well.
    if (!(raw > 0)) return 0;
    // The cap comes last and may break the rounding: with a step of 100, a loss of 2.5 from a
    // score of 50 rounds to 0, rises to 100 and ends at 50.
    return Math.max(0, Math.min(cap, Math.max(step, Math.round(raw / step) * step)));
  }

  // `bonus` is what the cascade still gets, `total` what the player reads. They differ when the
  // held link is part of the prize.
  function payScore(label: JackpotTextKey, bonus: number, total: number): void {
    if (bonus > 0) ports.addBonus(bonus);
    ports.setResult(ports.text(label), `+${number(total)}`, 'prize', 'jackpot-score-prize');
  }

  function winSkulls(): JackpotOutcome {
    // No cap here, so a tiny score can win more than its tenth: 40 points give a whole step. A
    // score of 0 wins nothing but still counts as a win.
    const bonus = skullAmount(ports.score() * MORE_SKULLS_SHARE);
    payScore('skull', bonus, bonus);
    return outcome('win', HOLD_MS.skullWin);
  }

  function robPlayer(skulls: number): JackpotOutcome {
    const chance = ports.skullLuckSaveChance();
    // Without luck no random number is drawn, so the sequence of draws stays as it was.
    if (chance > 0 && ports.random() < chance) {
      ports.setResult(ports.text('luckSave'), '', 'prize', 'jackpot-luck-save');
      return outcome('special', HOLD_MS.luckSave);
    }
    const share = skulls === 1 ? ONE_SKULL_SHARE : MORE_SKULLS_SHARE;
    const score = ports.score();
    const penalty = skullAmount(score * share, score);
    // The percentage stays on show only when there was nothing to take.
    let loss = `-${share * 100}%`;
    if (penalty > 0) {
      loss = `-${number(penalty)}`;
      ports.setScore(Math.max(0, score - penalty));
      // None of these calls is given the new score, so it has to be set before them.
      ports.updateScoreUi();
      ports.updateRankDisplay();
      ports.triggerScoreCounter();
      ports.showPenalty(loss);
    }
    ports.setResult(ports.text('skullPenalty'), loss, 'fatal', 'jackpot-skull-penalty');
    return outcome('skull', HOLD_MS.penalty);
  }

  function winItem({ item, label, variant, award }: ItemPrize): JackpotOutcome {
    // The award comes first, because a refused item must not leave a notice behind.
    if (!award()) {
      ports.setResult(ports.text('full'), '', 'no-prize');
      return outcome('none', HOLD_MS.other);
    }
    ports.queueRewardNotice('item', item);
    ports.setResult(ports.text(label), '', 'prize', variant);
    return outcome('special', HOLD_MS.other);
  }

  function winTreasure(type: BlockType): JackpotOutcome {
    if (ports.isTreasureChestType(type)) {
      ports.awardTreasureChest(type);
      const points = number(ports.treasureChestScore(type));
      ports.setResult(ports.text('chest'), `+${points}`, 'prize', 'jackpot-score-prize');
    } else if (ports.isHourglassType(type)) {
      // The clock gets its seconds when the notice has flown there.
      const seconds = ports.hourglassTimeRewardSeconds(type);
      ports.setResult(ports.text('hourglass'), `+${seconds}s`, 'prize', 'jackpot-hourglass-prize');
    } else {
      // `isTreasure` has let in only chests, hourglasses and the gold bag, so this is the bag.
      ports.awardGoldBag();
      ports.setResult(ports.text('goldbag'), `+${number(ports.goldbagScore)}`, 'prize');
    }
    // For an hourglass this notice is the only thing sent on from here: without it the seconds
    // would be shown but not given.
    ports.queueRewardNotice('treasure', type);
    return outcome('special', HOLD_MS.other);
  }

  const isTreasure = (type: BlockType): boolean =>
    type === ports.goldbagType || ports.isTreasureChestType(type) || ports.isHourglassType(type);

  return {
    resolve({ stoppedSymbols, targetKey }, heldLinkScore) {
      const [first] = stoppedSymbols;
      const skulls = stoppedSymbols.filter(({ kind }) => kind === 'skull').length;
      // One skull spoils any pair, so this comes before the search for a triple.
      if (skulls > 0) return skulls === stoppedSymbols.length ? winSkulls() : robPlayer(skulls);

      // `every` is true for an empty list, hence the check on `first`.
      if (first && stoppedSymbols.every(({ key }) => key === first.key)) {
        // Comes before the kinds, or a standard target would pay only as an ordinary triple.
        if (first.key === targetKey) {
          // A link of 360 with a multiplier of 10 shows 3,600 and adds 3,240, as the 360 has been
          // paid.
          const total = heldLinkScore * ports.rewardMultiplier;
          payScore('exact', total - heldLinkScore, total);
          return outcome('exact', HOLD_MS.exact);
        }
        if (first.kind === 'standard') {
          const bonus = ports.tripleLinkScore(first);
          payScore('win', bonus, heldLinkScore + bonus);
          return outcome('win', HOLD_MS.win);
        }
        // `hasOwn` keeps a kind from matching a name that every object inherits.
        if (Object.hasOwn(itemPrizes, first.kind)) return winItem(itemPrizes[first.kind]);
        if (isTreasure(first.type)) return winTreasure(first.type);
      }
      // Also reached by a triple whose kind has no prize. The held link's points remain.
      ports.setResult(ports.text('noPrize'), '', 'no-prize');
      return outcome('none', HOLD_MS.other);
    },
  };
}
