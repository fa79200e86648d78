import { isConsumableActiveCard } from './card-catalog';
import type { ActiveCard, CardDefinition, LocalizedText } from './types';

/** What is shown as one icon. */
export interface ActiveEffect {
  /** Stays the same while the icon does. */
  key: string;
  asset: string;
  label: string;
  /** What is left, in words; empty when there is nothing to say. */
  duration: string;
  secondsRemaining: number | null;
}

/** A rival's attack that acts on the player, under the id of its card. */
export interface StatusEffect {
  id: string;
  levelsRemaining?: number;
  secondsRemaining?: number | null;
}

export interface ActiveEffectSources {
  activeCards: readonly ActiveCard[];
  cardDefs: readonly CardDefinition[];
  iceBootActive: boolean;
  hookShieldActive: boolean;
  statusEffects?: readonly StatusEffect[];
  cardText(field: LocalizedText): string;
  durationLabel(entry: ActiveCard): string;
  translate(key: string): string;
}

interface CardIndex {
  byId: ReadonlyMap<string, CardDefinition>;
  /** The first card of the catalogue with each picture: it names the icon, whichever variant is active. */
  firstWithAsset: ReadonlyMap<string, string>;
}

// Asked for on every frame; a game's catalogue never changes.
const indexes = new WeakMap<readonly CardDefinition[], CardIndex>();

function indexOf(cards: readonly CardDefinition[]): CardIndex {
  let index = indexes.get(cards);
  if (!index) {
    const byId = new Map<string, CardDefinition>();
    const firstWithAsset = new Map<string, string>();
    for (const card of cards) {
      if (!byId.has(card.id)) byId.set(card.id, card);
      if (card.asset && !firstWithAsset.has(card.asset)) firstWithAsset.set(card.asset, card.id);
    }
    index = { byId, firstWithAsset };
    indexes.set(cards, index);
  }
  return index;
}

const finiteSeconds = ({ secondsRemaining }: StatusEffect): number | null =>
  typeof secondsRemaining === 'number' && Number.isFinite(secondsRemaining) ? secondsRemaining : null;

const remainingLife = (entry: StatusEffect): number =>
  finiteSeconds(entry) ??
  (entry.levelsRemaining === 0 ? Number.POSITIVE_INFINITY : Number(entry.levelsRemaining) || 0);

/** Cards that do their work elsewhere than on the running game. */
const isShown = (card: CardDefinition): boolean =>
  !card.inventory && !card.collectible && !card.instant && !card.oneShotReward;

/** One icon for each picture, with the longest of the effects that share it. */
export function collectActiveEffects(sources: ActiveEffectSources): ActiveEffect[] {
  const { byId, firstWithAsset } = indexOf(sources.cardDefs);
  const effects: ActiveEffect[] = [];
  const shown = new Map<string, { place: number; life: number }>();

  function add(
    key: string,
    entry: StatusEffect,
    card: CardDefinition | undefined,
    duration: () => string,
  ): void {
    if (!card?.asset) return;
    const life = remainingLife(entry);
    const before = shown.get(card.asset);
    if (before && life <= before.life) return;
    const place = before?.place ?? effects.length;
    effects[place] = {
      key: effects[place]?.key ?? `${key}:0:${firstWithAsset.get(card.asset)}`,
      asset: card.asset,
      label: sources.cardText(card.label),
      duration: duration(),
      secondsRemaining: finiteSeconds(entry),
    };
    shown.set(card.asset, { place, life });
  }

  function addItem(kind: 'ice_boot' | 'hook_shield', asset: string): void {
    const label = sources.translate(`block.${kind}.label`);
    effects.push({ key: `item:${kind}`, asset, label, duration: '', secondsRemaining: null });
  }

  for (const entry of sources.activeCards) {
    const card = byId.get(entry.id);
    if (card && isShown(card) && !entry.pendingActivation && !entry.editorPreviewCaptured) {
      add('card', entry, card, () => (isConsumableActiveCard(card) ? '' : sources.durationLabel(entry)));
    }
  }
  if (sources.iceBootActive) addItem('ice_boot', 'assets/blocks/special/ice_boot.png');
  if (sources.hookShieldActive) addItem('hook_shield', 'assets/cards/card_hook.jpg');
  for (const entry of sources.statusEffects ?? []) add('status', entry, byId.get(entry.id), () => '');
  return effects;
}

const LAST_SECONDS = 3;
const FINAL_SECONDS = [3, 2, 1];

/** An icon in its last three seconds: plain to see at each whole second, gone halfway between. */
export function finalSecondsOpacity(seconds: number | null | undefined): number {
  if (typeof seconds !== 'number' || !(seconds > 0 && seconds <= LAST_SECONDS)) return 1;
  return Math.cos(Math.PI * (LAST_SECONDS - seconds)) ** 2;
}

/** Whether one of the last three seconds has begun since the last look. */
export function crossesExpiryTick(
  previousSeconds: number | null | undefined,
  seconds: number | null | undefined,
): boolean {
  if (typeof seconds !== 'number' || !(seconds > 0 && seconds <= LAST_SECONDS)) return false;
  if (typeof previousSeconds !== 'number' || !Number.isFinite(previousSeconds)) return true;
  return FINAL_SECONDS.some((second) => previousSeconds > second && seconds <= second);
}
