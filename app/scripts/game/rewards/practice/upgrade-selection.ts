/*
 * Holds the choice made in the upgrade picker and keeps the strip of card buttons in step with it.
 * Buttons are looked up in the document on each call and matched to the offered cards by position,
 * so the strip must contain exactly those cards in the same order. Call render first, as it sets
 * the offer, the starting counts and the cursor; later changes of a count go through setCount,
 * which enforces the limit, redraws and plays the sound. Call release at the end to stop running
 * shakes and forget the choice.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { CardDefinition, OfferedCard } from '../../cards/types';
import { restartElementPulse } from '../../outcome/pause/restart-element-pulse';
import { cardButtonMarkup, showCardCount } from './upgrade-card-button';
import type { UpgradeCarousel } from './upgrade-carousel';

const LIMIT_SHAKE_MS = 380;

export interface UpgradeSelectionDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'>,
    Pick<UpgradeCarousel, 'updateArrows' | 'scheduleArrows' | 'scrollCardIntoView'> {
  escapeHtml(value: unknown): string;
  /** The face of a card. */
  cardMarkup(card: OfferedCard): string;
  canApply(card: CardDefinition): boolean;
  /** How many copies of the card may be chosen. */
  stackLimit(card: CardDefinition): number;
  playAdvance(): void;
  playChange(added: boolean): void;
  playLimit(): void;
}

/** The cards on offer, how many copies of each are chosen, and the cursor. */
export interface UpgradeSelection {
  render(initialIds: readonly unknown[], cards: readonly OfferedCard[]): void;
  /** The cards on offer, in the current language. */
  reword(): void;
  setKeyboardIndex(
    index: number,
    options?: { forceScroll?: boolean; behavior?: 'smooth' | 'auto'; silent?: boolean },
  ): void;
  /** Moves the cursor without scrolling. */
  selectNearest(index: number, cards: readonly HTMLElement[]): void;
  /** False when nothing changed. */
  setCount(index: number, count: number, options?: { limitFeedback?: boolean }): boolean;
  /** One copy more, or one less. */
  setSelected(index: number, add: boolean): boolean;
  /** All copies away, or the first one there. */
  toggle(index?: number): boolean;
  /** One entry for each copy, in the order in which the cards were chosen. */
  selectedIds(): string[];
  /** The cards of these ids as they were offered; an id that wasn't stays as it is. */
  selectedOffers(ids: readonly string[]): (OfferedCard | string)[];
  release(options?: { keepDefs?: boolean }): void;
  keyboardIndex(): number;
}

export function createPracticeUpgradeSelection(deps: UpgradeSelectionDeps): UpgradeSelection {
  const { document } = deps;
  let offered: readonly OfferedCard[] = [];
  // Holds counts above zero only. The insertion order of the map is the order of choosing: raising
  // a card from 1 to 2 keeps its place, while removing it and choosing it again puts it last.
  const counts = new Map<string, number>();
  // The pending end of each badge's shake, kept so that a new shake or release can cancel it.
  const shakes = new Map<Element, TimerHandle>();
  let cursor = 0;

  const findStrip = () => document.getElementById('practice-upgrades-grid');
  // Without a strip this is an empty list, which the callers treat as nothing to do.
  const buttons = () => [...(findStrip()?.querySelectorAll<HTMLElement>('.xp-card') ?? [])];
  const countOf = ({ id }: CardDefinition) => counts.get(id) ?? 0;

  /** True when the cursor has moved. */
  function mark(index: number, cards: readonly HTMLElement[]): boolean {
    // Forces the index into range: among three cards 7 becomes 2, -1 becomes 0, 1.8 becomes 1, and
    // NaN becomes 0.
    const next = Math.max(0, Math.min(cards.length - 1, Math.floor(Number(index)) || 0));
    cards.forEach((card, at) => void card.classList.toggle('kb-selected', at === next));
    const isMoved = next !== cursor;
    cursor = next;
    return isMoved;
  }

  function shake(button: HTMLElement): void {
    const badge = button.querySelector('.practice-upgrade-check');
    if (badge) {
      // A second refusal within the 380 ms must drop the earlier end, or that would take the class
      // away in the middle of the new shake.
      deps.cancelTimeout(shakes.get(badge));
      restartElementPulse(badge, 'limit-feedback');
      const end = () => {
        shakes.delete(badge);
        badge.classList.remove('limit-feedback');
      };
      shakes.set(badge, deps.startTimeout(end, LIMIT_SHAKE_MS));
    }
    deps.playLimit();
  }

  function setKeyboardIndex(
    index: number,
    {
      forceScroll = false,
      behavior = 'smooth',
      silent = false,
    }: Parameters<UpgradeSelection['setKeyboardIndex']>[1] = {},
  ): void {
    const cards = buttons();
    if (cards.length === 0) return;
    const isMoved = mark(index, cards);
    // A cursor that stayed where it was needs no scrolling unless forced, but the arrows are still
    // brought up to date.
    if (isMoved || forceScroll) deps.scrollCardIntoView(cards[cursor]!, behavior);
    else deps.updateArrows();
    if (isMoved && !silent) deps.playAdvance();
  }

  function setCount(index: number, count: number, { limitFeedback = false } = {}): boolean {
    const card = offered[index];
    const button = buttons()[index];
    if (!card || !button) return false;
    // Fractions are cut and anything below zero or not a number becomes 0, so taking one away from
    // an unchosen card ends as no change.
    const next = Math.max(0, Math.floor(Number(count)) || 0);
    const present = countOf(card);
    // Too high a count is refused whole, not lowered to the limit: with 2 chosen and a limit of 3,
    // asking for 5 leaves 2.
    if (next > deps.stackLimit(card)) {
      if (limitFeedback) shake(button);
      return false;
    }
    if (next === present) return false;
    if (next > 0) counts.set(card.id, next);
    else counts.delete(card.id);
    showCardCount(button, next);
    deps.playChange(next > present);
    return true;
  }

  return {
    render(initialIds, cards) {
      const strip = findStrip();
      if (!strip) return;
      offered = cards;
      counts.clear();
      // Each repeated id adds a copy until the limit: with a limit of 2, three equal ids give 2.
      // Ids that are not on offer are skipped, and so are cards that cannot be applied, unless
      // they are inventory items.
      for (const id of initialIds.map(String)) {
        const card = offered.find((other) => other.id === id);
        if (!card || !(card.inventory || deps.canApply(card))) continue;
        if (countOf(card) < deps.stackLimit(card)) counts.set(id, countOf(card) + 1);
      }
      // The cursor starts on the first chosen card in the order of the offer. When nothing is
      // chosen, findIndex gives -1 and the maximum turns it into 0.
      cursor = Math.max(
        0,
        offered.findIndex((card) => countOf(card) > 0),
      );
      strip.innerHTML = offered
        .map((card, index) => cardButtonMarkup(card, index, countOf(card), deps))
        .join('');
      // This has to follow the new markup, since it marks the buttons just made. The cursor
      // already has this value, so without forceScroll the chosen card would not be scrolled into
      // view.
      setKeyboardIndex(cursor, { forceScroll: true, behavior: 'auto', silent: true });
      deps.scheduleArrows();
    },
    // Replaces the inner face alone, so the button element and the cursor class on it survive a
    // change of language.
    reword() {
      buttons().forEach((button, index) => {
        const face = button.querySelector('.xp-card-inner');
        const card = offered[index];
        if (face && card) face.innerHTML = deps.cardMarkup(card);
      });
    },
    setKeyboardIndex,
    selectNearest(index, cards) {
      if (cards.length > 0 && mark(index, cards)) deps.playAdvance();
    },
    setCount,
    setSelected(index, add) {
      const present = offered[index] ? countOf(offered[index]) : 0;
      // Only adding can hit the limit, so only adding asks for the shake.
      return setCount(index, present + (add ? 1 : -1), { limitFeedback: add });
    },
    // A card with 3 copies goes to 0 at once, and one without any goes to 1.
    toggle: (index = cursor) => setCount(index, offered[index] && countOf(offered[index]) > 0 ? 0 : 1),
    // Counts of 2 for a and 1 for b become a, a, b, the same form that render accepts as initial
    // ids.
    selectedIds: () => [...counts].flatMap(([id, count]) => Array<string>(count).fill(id)),
    selectedOffers: (ids) => ids.map((id) => offered.find((card) => card.id === id) ?? id),
    // Timers are cancelled before their list is cleared, as afterwards they could no longer be
    // reached. With keepDefs the offer stays, so selectedOffers can still turn ids into cards
    // after the counts are gone.
    release({ keepDefs = false } = {}) {
      for (const timer of shakes.values()) deps.cancelTimeout(timer);
      shakes.clear();
      counts.clear();
      cursor = 0;
      if (!keepDefs) offered = [];
    },
    keyboardIndex: () => cursor,
  };
}
