/*
 * Rolls hands of cards. A roll first decides on a creature, then asks for the kinds of the
 * remaining slots and fills them one by one by weight without repeating a family. The creature
 * goes in at a random place, and the shield rule and, in a shared match, the personal replacements
 * come last. The roller keeps no state between hands: the level whose earthquakes are spent and
 * the survival economy live behind the dependencies. Kinds and weights are asked for through the
 * dependencies as well, not straight from the functions below.
 */
import type { RandomSource } from '../../../rules/seeded-random';
import type {
  CardKind,
  CardRollOptions,
  ExperienceCardOffer,
  ExperienceCardOfferDeps,
} from '../../cards/card-effects-types';
import type { CardDefinition, OfferedCard } from '../../cards/types';
import { timeOfferChance } from '../../survival/survival-economy';
import { survivalCardWeightMultiplier, survivalRewardContext } from '../../survival/survival-rewards';
import { mixedCardKinds } from './card-offer-kinds';
import { pickWeighted, plainOfferWeight, prepareOffered } from './card-offer-picks';
import { ensureCataclysmShieldOffer } from './card-offer-shield';

/** How often a later slot of the boss mode asks for a card that acts on a rival. The first always does. */
export const INFERNO_VERSUS_CARD_CHANCE = 0.3;

/** Every player of a match sees these slots; cards may widen the hand beyond them. */
const SHARED_BASE_COUNT = 3;

/**
 * While this creature or the next is eligible, no other creature can come.
 */
const MINOTAUR = 'legendary_minotaur';
const ENT = 'legendary_ent';

/**
 * Draws hands. Players of a match draw the same ones from a shared source of random numbers, so the order of the
 * draws is a contract between their machines.
 */
export function createExperienceCardOffer(deps: ExperienceCardOfferDeps): ExperienceCardOffer {
  const { cardFamilyId: familyOf, isNativeVersus } = deps;
  const pick = (cards: readonly CardDefinition[], random: RandomSource) =>
    pickWeighted(cards, deps.offerWeight, random)!;

  // In survival the plain weight is multiplied by a factor for the current grid and time left, so
  // the same card can weigh differently from hand to hand. A plain weight of 0 stays 0.
  function weight(card: CardDefinition): number {
    const plain = plainOfferWeight(card);
    if (!deps.isSurvival()) return plain;
    const context = survivalRewardContext({ grid: deps.board().grid, timeLeftMs: deps.timeLeftMs() });
    return plain * survivalCardWeightMultiplier(card, context, familyOf(card));
  }

  /** Earthquakes draw the creatures near for one hand of each level. */
  function takeResonance(): boolean {
    const levelKey = deps.resonanceLevelKey();
    const isDue =
      deps.resonanceWorldKey() === deps.activeLegendaryWorldKey() &&
      deps.resonanceEarthquakes() > 0 &&
      deps.resonanceRolledLevelKey() !== levelKey;
    // Marked before any chance is drawn, so the level's boost is spent even if no creature comes.
    if (isDue) deps.setResonanceRolledLevelKey(levelKey);
    return isDue;
  }

  function rollCollectible(random: RandomSource): CardDefinition | null {
    const eligible = deps
      .cardDefinitions()
      .filter((card) => card.collectible && deps.canOfferCollectible(card));
    if (eligible.length === 0) return null;
    // Asked only once some creature is eligible; otherwise a hand that can't hold one would use up
    // the boost.
    const useResonance = takeResonance();
    const chanceOf = (card: CardDefinition) => deps.legendaryOfferChance(card, useResonance);

    const minotaur = eligible.find(({ id }) => id === MINOTAUR);
    const ent = eligible.find(({ id }) => id === ENT);
    if (!minotaur && !ent) {
      // One creature is chosen evenly and then has to pass its own chance. With four eligible at
      // 0.2 each, a given one comes in 0.25 * 0.2 = 5% of hands.
      const card = eligible[Math.floor(random() * eligible.length)]!;
      return random() < chanceOf(card) ? card : null;
    }
    // Without the minotaur no number is drawn for it, and the ent's chance is computed with a
    // prior of 0.
    const minotaurChance = minotaur ? chanceOf(minotaur) : 0;
    if (minotaur && random() < minotaurChance) return minotaur;
    // Its turn comes second, which must not make it any rarer.
    if (ent && random() < deps.legendaryConditionalChance(chanceOf(ent), minotaurChance)) return ent;
    return null;
  }

  const isUsefulToPlayer = (card: CardDefinition): boolean =>
    deps.cardUseful(card) && (Boolean(card.inventory) || deps.canApplyCard(card));

  // A shared pool leaves out canApplyCard, which speaks for one player only. Cards that fail it
  // are exchanged after the common hand is drawn.
  const regularPool = (isShared: boolean): CardDefinition[] =>
    deps
      .cardDefinitions()
      .filter(
        (card) =>
          !card.collectible &&
          deps.cardUseful(card, { sharedVersusOffer: isShared }) &&
          (isShared || card.inventory || deps.canApplyCard(card)),
      );

  /** Whether the boss mode's slot asks for a card that acts on a rival; null when nothing is asked for. */
  function infernoWish(remaining: readonly CardDefinition[], slot: number, random: RandomSource) {
    if (!deps.isInferno() || !remaining.some(isNativeVersus)) return null;
    // The first slot uses no random number. A false answer asks for a card that does not act on a
    // rival, unlike null, which leaves the slot free.
    return slot === 0 || random() < INFERNO_VERSUS_CARD_CHANCE;
  }

  /** The cards that may come into a slot. */
  function candidatesFor(
    remaining: readonly CardDefinition[],
    kind: CardKind | undefined,
    infernoVersus: boolean | null,
    isTimeReserved: boolean,
  ): readonly CardDefinition[] {
    // A wish, not a rule: when no card fits, all of them stay in play.
    const prefer = (cards: readonly CardDefinition[], fits: (card: CardDefinition) => boolean) => {
      const preferred = cards.filter(fits);
      return preferred.length > 0 ? preferred : cards;
    };
    let cards = remaining;
    if (kind) {
      // The kind is strict, without a fallback, so this can leave no card at all. Cards exclusive
      // to deathmatch fit either kind.
      cards = remaining.filter(
        (card) => deps.isDeathmatchExclusive(card) || isNativeVersus(card) === (kind === 'versus'),
      );
    } else if (infernoVersus !== null) {
      cards = prefer(remaining, (card) => isNativeVersus(card) === infernoVersus);
    }
    // Looks for time cards only among those left by the kind or the boss mode's wish, so that
    // choice goes first.
    return isTimeReserved ? prefer(cards, (card) => familyOf(card) === 'time') : cards;
  }

  function reservesTime(random: RandomSource): boolean {
    if (!deps.isSurvival()) return false;
    const timeLeftMs = deps.timeLeftMs();
    const economy = deps.economy();
    // Without an economy the chance is drawn here. Outside survival no number is used.
    return economy ? economy.reserveTimeOffer(timeLeftMs, random) : random() < timeOfferChance(timeLeftMs);
  }

  function drawRegular(
    pool: readonly CardDefinition[],
    slots: number,
    kinds: readonly CardKind[] | null,
    random: RandomSource,
  ): OfferedCard[] {
    const hand: OfferedCard[] = [];
    const families = new Set<string>();
    const isTimeReserved = reservesTime(random);
    for (let slot = 0; slot < slots; slot++) {
      // Bars whole families, not just drawn cards: after one luck card, all other luck cards are
      // out.
      const remaining = pool.filter((card) => !families.has(familyOf(card)));
      const wish = infernoWish(remaining, slot, random);
      const candidates = candidatesFor(remaining, kinds?.[slot], wish, isTimeReserved && slot === 0);
      // Ends the hand at the first slot that can't be filled, even if a later slot asks for
      // another kind.
      if (candidates.length === 0) break;
      const card = pick(candidates, random);
      families.add(familyOf(card));
      hand.push(prepareOffered(card, random));
    }
    return hand;
  }

  /** Gives this player something else for the cards of the common hand that would do nothing. */
  function replaceUseless(
    hand: readonly OfferedCard[],
    pool: readonly CardDefinition[],
    random: RandomSource,
  ): OfferedCard[] {
    // Only useful cards block their family, so a replacement may come from the family of the card
    // it replaces.
    const families = new Set(hand.filter(isUsefulToPlayer).map(familyOf));
    return hand.flatMap((card) => {
      if (isUsefulToPlayer(card)) return [card];
      const useful = pool.filter((other) => !families.has(familyOf(other)) && isUsefulToPlayer(other));
      // Prefers a replacement that matches the old card in acting on a rival or not, and takes any
      // useful card when there is none.
      const alike = useful.filter((other) => isNativeVersus(other) === isNativeVersus(card));
      const candidates = alike.length > 0 ? alike : useful;
      // The slot vanishes, so this player's hand can be shorter than the common one.
      if (candidates.length === 0) return [];
      const other = pick(candidates, random);
      families.add(familyOf(other));
      return [prepareOffered(other, random)];
    });
  }

  function roll(count: number, options: CardRollOptions = {}): OfferedCard[] {
    const definitions = deps.cardDefinitions();
    // Written this way round so that NaN also gives an empty hand.
    if (definitions.length === 0 || !(count > 0)) return [];
    const random = options.random ?? deps.random;
    const isShared = Boolean(options.sharedVersusOffer) && deps.isVersus() && deps.piecesSynchronized();

    // A boss mode hand of one card holds no creature, which would take the place of the card
    // against the rival.
    const mayHoldCollectible =
      options.includeCollectibles !== false && (!deps.isInferno() || count > 1) && deps.collectionAvailable();
    const collectible = mayHoldCollectible ? rollCollectible(random) : null;
    const collectibles = collectible ? 1 : 0;

    const pool = regularPool(isShared);
    const baseCount = isShared ? Math.min(SHARED_BASE_COUNT, count) : 0;
    // The creature counts as a standard card already chosen: with 4 cards and a creature, 3 kinds
    // come back, but the versus share is still worked out from 4.
    const kinds = deps.mixedKinds(count, collectibles, random, baseCount);
    let hand = drawRegular(pool, Math.max(0, count - collectibles), kinds, random);
    // The added 1 allows the place after the last card: two cards offer positions 0, 1 and 2.
    if (collectible) hand.splice(Math.floor(random() * (hand.length + 1)), 0, collectible);
    hand = ensureCataclysmShieldOffer(hand, { board: deps.board(), definitions, random });
    if (isShared) hand = replaceUseless(hand, pool, random);

    if (deps.isSurvival() && hand.length > 0) {
      // Looks at the finished hand, so a time card that came by chance counts as well as a
      // reserved one.
      deps.economy()?.recordOffer(hand.some((card) => familyOf(card) === 'time'));
    }
    return hand;
  }

  return Object.freeze<ExperienceCardOffer>({
    weight,
    mixedKinds(count, standardAlreadySelected = 0, random = deps.random, sharedBaseCount = 0) {
      const handSize = Math.max(0, Math.floor(count));
      // Null leaves each slot free to take either kind.
      if (!deps.isVersus() || deps.versusCardsMode() !== 'mixed' || handSize < 2) return null;
      return mixedCardKinds(handSize, standardAlreadySelected, random, sharedBaseCount);
    },
    roll,
  });
}
