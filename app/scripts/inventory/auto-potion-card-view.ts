import type { CardDefinition } from '../game/cards/types';
import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';

export interface AutoPotionConsumeViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  getCard(): CardDefinition | undefined;
  /** The face of a card, as markup. */
  cardMarkup(card: CardDefinition): string;
  playAppearSound(): void;
}

/** Shows the Auto Potion card being used up. */
export interface AutoPotionConsumeView {
  /** One of the two is called, once. False when there is no such card to show. */
  play(onDone: () => void, onCancel: () => void): boolean;
  /** Takes the card away; its `onCancel` runs. */
  release(): void;
}

const SPENT_AFTER_MS = 1380;
const GONE_AFTER_MS = 2020;
/** Where the card rests, as a share of the surface's height. */
const REST_HEIGHT = 0.72;
/** How far below the surface it comes from. */
const BELOW = 280;

export function createAutoPotionConsumeView(deps: AutoPotionConsumeViewDeps): AutoPotionConsumeView {
  const { document, startTimeout, cancelTimeout } = deps;
  let finishRunning: ((end: 'done' | 'cancelled') => void) | null = null;

  function createCard(card: CardDefinition): HTMLElement {
    const { offsetWidth, offsetHeight } = document.body;
    const element = document.createElement('div');
    element.className = 'auto-potion-consume-card';
    element.setAttribute('aria-hidden', 'true');
    element.style.setProperty('--auto-potion-card-x', `${offsetWidth / 2}px`);
    element.style.setProperty('--auto-potion-card-y', `${offsetHeight * REST_HEIGHT}px`);
    element.style.setProperty('--auto-potion-card-out-y', `${offsetHeight + BELOW}px`);
    const inner = document.createElement('div');
    inner.className = 'auto-potion-consume-card-inner';
    const face = `<div class="xp-card-inner">${deps.cardMarkup(card)}</div>`;
    inner.innerHTML = `<div class="xp-card ${card.rarity ?? 'comun'}">${face}</div>`;
    element.append(inner);
    return element;
  }

  function release(): void {
    finishRunning?.('cancelled');
  }

  return {
    play(onDone, onCancel) {
      const card = deps.getCard();
      if (!card) {
        onDone();
        return false;
      }
      release();

      const element = createCard(card);
      const timers: TimerHandle[] = [
        startTimeout(() => element.classList.add('spent'), SPENT_AFTER_MS),
        startTimeout(() => finish('done'), GONE_AFTER_MS),
      ];
      function finish(end: 'done' | 'cancelled'): void {
        if (finishRunning !== finish) return;
        finishRunning = null;
        for (const timer of timers) cancelTimeout(timer);
        element.remove();
        if (end === 'done') onDone();
        else onCancel();
      }
      finishRunning = finish;
      document.body.append(element);
      try {
        deps.playAppearSound();
      } catch {
        // A silent card is as good.
      }
      return true;
    },
    release,
  };
}
