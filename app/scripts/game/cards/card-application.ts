import type { ItemAwardOptions } from '../../inventory/item-award';
import type { PlainItemKind } from '../../inventory/types';
import { findCard } from './card-catalog';
import type { CardDurationRules } from './card-durations';
import { isRevealCard } from './card-families';
import type { ActiveCard, CardDefinition, CardEffectContext } from './types';

export interface CardApplicationPorts {
  definitions(): readonly CardDefinition[];
  /** Asked at every use: an interrupted game swaps the list for another. */
  activeCards(): ActiveCard[];
  durations: Pick<CardDurationRules, 'isTurnModeInstant' | 'runtimeDuration' | 'runtimeSeconds'>;
  isRealAdminUser(): boolean;
  isAdminModeActive(): boolean;
  /** The creature that an administrator put into the hand; the empty text when none. */
  forcedLegendaryCardId(): string;
  clearForcedLegendaryCard(): void;
  canOfferCollectible(card: CardDefinition): boolean;
  resetLegendaryResonance(): void;
  /** Saves a creature to the profile. False without a signed-in player. */
  saveOwnedCard(id: string): Promise<boolean>;
  /** A playtest of the campaign editor, where captures last as long as the test. */
  isEditorPreviewSession(): boolean;
  isDemo(): boolean;
  steamAchievement(id: string): void;
  awardItem(item: PlainItemKind, options: ItemAwardOptions): boolean;
  storeInventoryCard(card: CardDefinition, options: ItemAwardOptions): boolean;
  canApplyCard(card: CardDefinition): boolean;
  /** A deathmatch or the boss encounter. */
  isDeathmatch(): boolean;
  isSurvival(): boolean;
  queueUpgradeCardsTip(card: CardDefinition): void;
  /** A level is over and the next one hasn't begun. */
  betweenLevels(): boolean;
  updateItemsPanel(): void;
}

/** How a game with prepared cards starts. */
export type PreparedCardContext = Pick<CardEffectContext, 'practice' | 'editorPlay' | 'admin'>;

export interface CardApplication {
  /**
   * Gives the player a card. False when it was refused; for a creature, whether its capture was saved, once
   * that is known.
   */
  apply(card: CardDefinition | string | null | undefined): boolean | Promise<boolean>;
  /** Cards that were chosen before play. One that is refused doesn't keep the others back. */
  applyPrepared(cards: readonly unknown[], context: PreparedCardContext): void;
  /** Saves a creature the moment it is picked from a hand. */
  captureSelectedCollectible(card: CardDefinition | null | undefined): Promise<boolean>;
}

export function createCardApplication(ports: CardApplicationPorts): CardApplication {
  const { durations } = ports;

  const resolve = (card: CardDefinition | string | null | undefined): CardDefinition | undefined =>
    typeof card === 'string' ? findCard(ports.definitions(), card) : (card ?? undefined);

  function newEntry(card: CardDefinition, details: Partial<ActiveCard>): ActiveCard {
    const seconds = durations.runtimeSeconds(card);
    return {
      id: card.id,
      levelsRemaining: durations.runtimeDuration(card),
      ...(seconds === null ? {} : { secondsRemaining: seconds }),
      ...details,
    };
  }

  function capture({ id, achievementId }: CardDefinition): Promise<boolean> {
    ports.clearForcedLegendaryCard();
    ports.resetLegendaryResonance();
    if (achievementId && !ports.isDemo()) ports.steamAchievement(achievementId);
    return ports.saveOwnedCard(id);
  }

  function applyCollectible(card: CardDefinition): false | Promise<boolean> {
    const isForcedTest =
      ports.isRealAdminUser() && ports.isAdminModeActive() && ports.forcedLegendaryCardId() === card.id;
    return (isForcedTest || ports.canOfferCollectible(card)) && capture(card);
  }

  function awardCopies(item: PlainItemKind, copies: number | undefined): boolean {
    const count = Math.max(1, Math.floor(Number(copies)) || 1);
    let awarded = false;
    for (let copy = 0; copy < count; copy++) {
      const options = copy === 0 ? { stationaryPickup: true } : { silent: true };
      if (ports.awardItem(item, options)) awarded = true;
    }
    return awarded;
  }

  function applyToInventory(card: CardDefinition): boolean {
    if (card.inventoryItem) return awardCopies(card.inventoryItem, card.inventoryCopies);
    if (card.consumable) return ports.storeInventoryCard(card, { stationaryPickup: true });
    return card.effect?.(card) !== false;
  }

  function payOut(card: CardDefinition): boolean {
    const context = {
      immediate: true,
      deathmatchTurn: ports.isDeathmatch(),
      survivalTurn: ports.isSurvival(),
    };
    const result = card.levelStartEffect ? card.levelStartEffect(context) : card.effect?.();
    ports.queueUpgradeCardsTip(card);
    return result !== false;
  }

  function activate(card: CardDefinition): void {
    const pendingActivation = ports.betweenLevels();
    ports.activeCards().push(newEntry(card, { pendingActivation }));
    if (!pendingActivation) {
      if (card.levelStartEffect) card.levelStartEffect({ immediate: true });
      else card.effect?.();
    }
    if (isRevealCard(card)) ports.updateItemsPanel();
    ports.queueUpgradeCardsTip(card);
  }

  function prepareForInventory(card: CardDefinition, context: PreparedCardContext): void {
    const options = { silent: Boolean(context.practice || context.editorPlay) };
    const input = { ...context, ...card };
    if (card.inventoryItem) ports.awardItem(card.inventoryItem, options);
    else if (card.consumable) ports.storeInventoryCard(input, options);
    else card.effect?.(input);
  }

  /** Gives one prepared card; true when it became active. */
  function prepare(card: CardDefinition, context: PreparedCardContext): boolean {
    if (card.collectible) {
      if (context.editorPlay)
        ports.activeCards().push({ id: card.id, levelsRemaining: 0, editorPreview: true });
      return false;
    }
    if (card.instant) {
      card.effect?.({ ...context, ...card });
      return false;
    }
    if (card.inventory) {
      prepareForInventory(card, context);
      return false;
    }
    if (!ports.canApplyCard(card)) return false;

    const paysAtOnce = durations.isTurnModeInstant(card);
    if (!paysAtOnce) {
      ports.activeCards().push(newEntry(card, context.admin ? { adminGranted: true } : {}));
    }
    const moment = paysAtOnce ? { immediate: true } : { intro: true };
    if (card.levelStartEffect) card.levelStartEffect({ ...context, ...moment });
    else card.effect?.(context);
    return !paysAtOnce;
  }

  return Object.freeze({
    apply(chosen: CardDefinition | string | null | undefined) {
      const card = resolve(chosen);
      if (!card) return false;
      if (card.collectible) return applyCollectible(card);
      if (card.instant) return card.effect?.(card) !== false;
      if (card.inventory) return applyToInventory(card);
      if (!ports.canApplyCard(card)) return false;
      if (durations.isTurnModeInstant(card)) return payOut(card);
      activate(card);
      return true;
    },
    applyPrepared(cards: readonly unknown[], context: PreparedCardContext) {
      const { practice = false, editorPlay = false, admin = false } = context;
      let revealed = false;
      for (const chosen of cards) {
        const card = resolve(chosen as CardDefinition | string | null | undefined);
        if (card?.id && prepare(card, { practice, editorPlay, admin })) revealed ||= isRevealCard(card);
      }
      if (revealed) ports.updateItemsPanel();
    },
    async captureSelectedCollectible(card: CardDefinition | null | undefined) {
      if (!card?.collectible || !card.id) return false;
      // The card was good for the hand that it was picked from; nothing that changed since may cancel it.
      if (!ports.isEditorPreviewSession()) return capture(card);

      const entries = ports.activeCards();
      const preview = entries.find(({ id, editorPreview }) => id === card.id && editorPreview === true);
      if (preview) preview.editorPreviewCaptured = true;
      else {
        entries.push({ id: card.id, levelsRemaining: 0, editorPreview: true, editorPreviewCaptured: true });
      }
      ports.clearForcedLegendaryCard();
      ports.resetLegendaryResonance();
      return true;
    },
  });
}
