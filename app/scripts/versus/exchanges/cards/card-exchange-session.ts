/*
 * Keeps the one card transfer a player can be in, as sender or as victim, and ties the change of
 * cards to its animation. A sender's cards are taken off at the start, and the transfer stays open
 * until a reply completes it or a failure restores it. A victim's cards are replaced at once, but
 * the answer waits for the animation. Every way out goes through `finish`, which also releases
 * what the transfer has on the page.
 */
import type { ExchangedCard, VersusCardExchangeModel } from '../../../game/cards/card-exchange-model';
import type { EdgeRect } from '../../../runtime/logical-viewport';
import type { ExchangeBusy, ExchangeRole, RestoreOptions } from '../exchange-types';
import type { PageEffects } from '../page-effects';
import type { VersusCardExchangeView } from './card-exchange-view';

export interface CardExchangeState {
  readonly role: ExchangeRole;
  readonly attackId: string;
  readonly outgoingCards: ExchangedCard[];
  readonly effects: PageEffects;
}

export interface VersusCardExchangeSessionDeps {
  model: VersusCardExchangeModel;
  view: VersusCardExchangeView;
  replaceCards(cards: ExchangedCard[]): boolean;
  appendCards(cards: ExchangedCard[]): boolean;
  /** Puts a Card Exchange card into the inventory. */
  awardReturnCard(): void;
  clearPending(): void;
  showHit(): void;
  showReturn(): void;
  playBlup(direction: 'in'): void;
  enqueueMicrotask(run: () => void): void;
}

/** Two players swap their active cards, with what remains of each. One transfer at a time. */
export interface VersusCardExchangeSession {
  /**
   * Null when no transfer is open. The object's identity tells one transfer from the next.
   */
  state(): CardExchangeState | null;
  /** Does nothing for a transfer that is over. */
  finish(state: CardExchangeState | null): void;
  /** The victim's side. The cards change hands at once; the answer comes when they have been shown. */
  apply(
    attackId: string,
    incomingCards: unknown,
    popover?: Element | null,
    sourceRect?: EdgeRect | null,
  ): Promise<{ cards: ExchangedCard[] } | ExchangeBusy>;
  /** Takes the player's cards off until the reply. Those won meanwhile are kept. */
  startSender(attackId: string, outgoingCards: ExchangedCard[]): boolean;
  /**
   * False for an unknown attack, unusable cards or a failed append. The transfer then stays open
   * and can still be restored.
   */
  completeSender(attackId: string, incomingCards: unknown): boolean;
  /** True when the player has their own cards again. */
  restoreFailed(
    pending: Pick<CardExchangeState, 'attackId' | 'outgoingCards'>,
    options?: RestoreOptions,
  ): boolean;
  clear(options?: { clearPending?: boolean }): void;
}

export function createVersusCardExchangeSession(
  deps: VersusCardExchangeSessionDeps,
): VersusCardExchangeSession {
  const { model, view } = deps;
  let active: CardExchangeState | null = null;

  // Opens the page effects only when the slot is free, so a refused start leaves nothing to
  // release.
  function begin(role: ExchangeRole, attackId: string, outgoingCards: ExchangedCard[]) {
    if (active) return null;
    active = { role, attackId, outgoingCards, effects: view.open() };
    return active;
  }

  function finish(state: CardExchangeState | null): void {
    // Compares identity, so a late caller can't end a transfer that began after its own.
    if (!state || state !== active) return;
    active = null;
    state.effects.release();
  }

  const isSenderOf = (attackId: string): boolean => active?.role === 'sender' && active.attackId === attackId;

  return {
    state: () => active,
    finish,

    async apply(attackId, incomingCards, popover, sourceRect) {
      const cards = model.normalize(incomingCards);
      const own = model.snapshot();
      // Needs both lists: without a snapshot of the victim's own cards there would be nothing to
      // answer with.
      const state = cards && own && begin('receiver', attackId, own);
      if (!cards || !state) return { busy: true };
      try {
        if (!deps.replaceCards(cards)) return { busy: true };
        deps.showHit();
        await view.animateReceiver(state.effects, cards, popover, sourceRect);
        // `clear` may have ended the transfer during the animation; the state is then no longer
        // the active one.
        return state === active ? { cards: state.outgoingCards } : { busy: true };
      } finally {
        // Also reached when replacing fails or the animation throws, so the slot doesn't stay
        // taken.
        finish(state);
      }
    },

    startSender(attackId, outgoingCards) {
      const state = begin('sender', attackId, outgoingCards);
      if (!state) return false;
      // The slot is taken first and given back here if the cards can't be removed.
      if (!deps.replaceCards([])) {
        finish(state);
        return false;
      }
      // A send that fails at once shows nothing.
      deps.enqueueMicrotask(() => {
        if (state === active) void view.animateSender(state.effects, outgoingCards);
      });
      return true;
    },

    completeSender(attackId, incomingCards) {
      const cards = isSenderOf(attackId) && model.normalize(incomingCards);
      // Appends rather than replaces, which keeps cards won while waiting.
      if (!cards || !deps.appendCards(cards)) return false;
      deps.playBlup('in');
      finish(active);
      return true;
    },

    restoreFailed({ attackId, outgoingCards }, { returnCard = true, showFeedback = true } = {}) {
      if (!isSenderOf(attackId)) return false;
      // The sender check above makes this happen once: `finish` closes the transfer, so a second
      // call gets false and adds no cards.
      const restored = deps.appendCards(outgoingCards);
      if (returnCard) deps.awardReturnCard();
      finish(active);
      if (showFeedback) deps.showReturn();
      return restored;
    },

    clear({ clearPending = true } = {}) {
      finish(active);
      if (clearPending) deps.clearPending();
      view.clearStrays();
    },
  };
}
