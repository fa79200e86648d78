/*
 * Replaces the cards of an open choice with another hand, animated for the player or at once for
 * administrators. The animated path checks the dialog, spends one reroll, locks the cards and
 * buttons, plays the old cards out, then stores, renders and plays in the new hand. Because it
 * waits several times on the way, it compares the dialog cycle again after those waits and gives
 * up once the dialog has moved on. The administrator paths skip both the animation and the count.
 */
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { CardDefinition, OfferedCard } from '../../cards/types';
import type { CardOfferOptions, CardOfferSource } from '../../piece/versus-random';
import type { ExperienceFlowSession } from '../experience/experience-flow-session';
import type { ExperienceState } from '../experience/experience-state';
import type { CardChoiceDialog } from './card-choice-types';
import { type CardRerollAnimation, createExperienceRerollAnimation } from './card-reroll-animation';

const REDUCED_MOTION = '(prefers-reduced-motion: reduce)';
const PICTURE_WAIT_MS = 3000;
/**
 * Bounds the random rolls in `regularCards`, so its loop ends even when the rolls keep bringing
 * the same cards.
 */
const ADMIN_ROLLS = 6;

export interface CardRerollDeps
  extends Pick<RuntimeEnvironment, 'document'>,
    Pick<CardChoiceDialog, 'setActionsDisabled' | 'setActionFocus' | 'setKeyboardIndex'> {
  matchMedia(query: string): { readonly matches: boolean };
  xpState: ExperienceState;
  flowSession: Pick<ExperienceFlowSession, 'waitForAssets'>;
  setAdminForcedLegendaryCardId(id: string): void;
  playRerollSound(direction: 'out' | 'in'): void;
  playOpenSound(): void;
  setCardRoll(hand: OfferedCard[]): void;
  cardRoll(): readonly OfferedCard[];
  rollSynchronizedOffer(source: CardOfferSource, options: CardOfferOptions): OfferedCard[];
  /** Settles when every picture has been tried. */
  warmCardAssets(cards: readonly CardDefinition[]): Promise<unknown>;
  renderCards(hand: OfferedCard[]): void;
  reportRerollError(message: string, error: unknown): void;
  isRealAdminUser(): boolean;
  isAdminModeActive(): boolean;
  legendaryCollectibleDefs(): readonly CardDefinition[];
  ownsProfileCard(id: string): boolean;
  choiceCount(): number;
  rollXPCards(): OfferedCard[];
  cardDefs(): readonly CardDefinition[];
  random?(): number;
  animation?: CardRerollAnimation;
}

/** Deals another hand into the choice that is open. */
export interface CardReroll {
  /** False when there is none left, or when something else overtook it. */
  reroll(preparedRoll?: OfferedCard[] | null): Promise<boolean>;
  /** Puts a creature into the hand, for administrators. */
  forceLegendaryForAdmin(): boolean;
  /** The id of that creature, if there is one; forgets it. */
  takeForcedLegendaryOffer(): string;
  rerollInstantForAdmin(): void;
  release(): void;
}

export function createExperienceRerollController(deps: CardRerollDeps): CardReroll {
  const { document, xpState: state, random = Math.random } = deps;
  const animation = deps.animation ?? createExperienceRerollAnimation();

  const visibleCards = (): HTMLElement[] => {
    // An inactive modal and a modal with nothing but hidden cards both give an empty list, on
    // which `reroll` refuses before it spends anything.
    const root = document.getElementById('xp-modal');
    if (!root?.classList.contains('active')) return [];
    return [...root.querySelectorAll<HTMLElement>('.xp-card')].filter((card) => !card.hidden);
  };
  // Aims at index 1 and clamps it to the hand: three cards give 1, a single card gives 0, and an
  // empty hand gives 0 rather than -1.
  const focusMiddle = (): void => deps.setKeyboardIndex(Math.max(0, Math.min(1, deps.cardRoll().length - 1)));

  function putOnTable(hand: OfferedCard[]): void {
    deps.setCardRoll(hand);
    deps.renderCards(hand);
  }

  // `deal` ignores the boolean, so the hand is rendered whichever way the wait resolves, provided
  // the dialog is still the same one.
  const loadPictures = (hand: readonly OfferedCard[]): Promise<boolean> =>
    deps.flowSession.waitForAssets(() => deps.warmCardAssets(hand), PICTURE_WAIT_MS);

  /** True when the new cards lie on the table. */
  async function deal(
    oldCards: readonly HTMLElement[],
    preparedRoll: OfferedCard[] | null,
    isCurrent: () => boolean,
  ): Promise<boolean> {
    // Read once, so that both halves of the animation follow the same preference.
    const { matches: reducedMotion } = deps.matchMedia(REDUCED_MOTION);
    deps.playRerollSound('out');
    if (!(await animation.out(oldCards, reducedMotion)) || !isCurrent()) return false;

    // A prepared hand is dealt as it is, even an empty one; only null leads to a fresh roll. The
    // co-op view passes the hand it was sent, so that no separate one is drawn here.
    const hand = preparedRoll ?? deps.rollSynchronizedOffer('xp', { reuse: true, reroll: true });
    // The hand is stored before the wait for its pictures but rendered after it. During that wait
    // `cardRoll` may already speak of the new hand while the old elements are still in the
    // document.
    deps.setCardRoll(hand);
    await loadPictures(hand);
    if (!isCurrent()) return false;
    deps.renderCards(hand);

    // Looked up again after rendering, so that the elements animated are those that show the new
    // hand.
    const newCards = visibleCards();
    deps.playRerollSound('in');
    deps.playOpenSound();
    return (await animation.in(newCards, reducedMotion)) && isCurrent();
  }

  function unlock(cards: readonly HTMLElement[]): void {
    // Takes the elements that were locked, while the focus follows the hand stored now.
    for (const card of cards) card.style.pointerEvents = '';
    deps.setActionsDisabled(false);
    focusMiddle();
  }

  /** A creature that the player lacks, while there is one. */
  function pickCreature(): CardDefinition | undefined {
    const creatures = deps.legendaryCollectibleDefs();
    const missing = creatures.filter(({ id }) => !deps.ownsProfileCard(id));
    // Once every creature is owned, the whole list is used again. With three in the pool and a
    // random value of 0.5 the index is 1; an empty pool yields undefined, which the caller treats
    // as a refusal.
    const pool = missing.length > 0 ? missing : creatures;
    return pool[Math.floor(random() * pool.length)];
  }

  // Gathers up to `count` different cards by id, leaving collectibles out. Rolls come first, and
  // the card definitions then fill the gaps in their own order. With a count of 2, a roll of A, A,
  // B gives A and B. The result is shorter when the definitions run out too.
  function regularCards(count: number): OfferedCard[] {
    const taken = new Map<string, OfferedCard>();
    const take = (cards: readonly OfferedCard[]): void => {
      for (const card of cards) {
        if (taken.size < count && !card.collectible && !taken.has(card.id)) taken.set(card.id, card);
      }
    };
    for (let roll = 0; roll < ADMIN_ROLLS && taken.size < count; roll++) take(deps.rollXPCards());
    take(deps.cardDefs());
    return [...taken.values()];
  }

  return {
    async reroll(preparedRoll = null) {
      const isReady =
        state.dialogOpen && !state.dialogClosing && !state.cardSelected && !state.rerollAnimating;
      const cards = visibleCards();
      if (!isReady || state.rerollsRemaining <= 0 || cards.length === 0) return false;

      // Remembers which opening of the dialog this call belongs to; an open dialog with another
      // cycle number counts as overtaken.
      const { dialogCycle } = state;
      const isCurrent = () => state.dialogCycle === dialogCycle && state.dialogOpen && !state.dialogClosing;
      deps.setAdminForcedLegendaryCardId('');
      // Spent before the first wait and not given back if the deal is overtaken or fails.
      state.rerollsRemaining = Math.max(0, state.rerollsRemaining - 1);
      deps.setActionsDisabled(true);
      deps.setActionFocus('');
      for (const card of cards) {
        card.classList.remove('kb-selected');
        card.style.pointerEvents = 'none';
      }
      try {
        if (!(await deal(cards, preparedRoll, isCurrent))) return false;
        unlock(cards);
        return true;
      } catch (error) {
        deps.reportRerollError('XP reroll animation recovered', error);
        // Once the dialog has moved on, its cards and buttons are no longer for this call to
        // unlock.
        if (!isCurrent()) return false;
        animation.release();
        // Cancelling drops the effects of animations left on the old cards, which could otherwise
        // keep them shifted or faded. The optional call allows for elements without
        // `getAnimations`.
        for (const card of cards) for (const each of card.getAnimations?.() ?? []) each.cancel();
        unlock(cards);
        return false;
      }
    },
    forceLegendaryForAdmin() {
      if (!deps.isRealAdminUser() || !deps.isAdminModeActive()) return false;
      if (!state.dialogOpen || state.dialogClosing) return false;
      const creature = pickCreature();
      if (!creature) return false;
      const [first, ...others] = regularCards(deps.choiceCount() - 1);
      // With a choice of three, two regular cards are fetched and the creature lands between them
      // at index 1, where `focusMiddle` then points. Without regular cards it stands alone at
      // index 0.
      const hand = [...(first ? [first] : []), creature, ...others];
      deps.setAdminForcedLegendaryCardId(creature.id);
      // Not awaited: the hand is shown at once and its pictures may follow.
      void deps.warmCardAssets(hand);
      putOnTable(hand);
      focusMiddle();
      deps.playOpenSound();
      return true;
    },
    takeForcedLegendaryOffer() {
      // Read before the setter is called with an empty id, so the caller still gets the old one.
      const id = state.forcedLegendaryCardId;
      deps.setAdminForcedLegendaryCardId('');
      return id;
    },
    rerollInstantForAdmin() {
      const hand = deps.rollXPCards();
      void deps.warmCardAssets(hand);
      putOnTable(hand);
      focusMiddle();
    },
    release: animation.release,
  };
}
