/*
 * Builds a rival's intel anew from an unknown payload, copying only fields that pass a check.
 * normalizeIntel first refuses the payload as a whole for a wrong version, a wrong or overlong
 * list or bad health. Then it takes the lists entry by entry: a reader answers a bad entry with an
 * empty array, which flatMap drops, so one bad entry doesn't cost the others. The card definitions
 * passed in decide which card ids are known and in which list they may stand.
 */
import type { CardDefinition } from '../../game/cards/types';
import type { MissionKind, MissionLinkSize } from '../../game/outcome/types';
import { normalizeMissionComboSize } from '../../game/stage/mission-panel/mission-panel-labels';
import { ITEM_META } from '../../inventory/item-kinds';
import { BLOCK_DEFS } from '../../rules/block-data';
import { isRecord } from '../../rules/is-record';
import {
  type IntelCard,
  type IntelEffect,
  type IntelHealth,
  type IntelMission,
  MAX_INTEL_ENTRIES,
  MAX_INTEL_MISSIONS,
  type NormalizedIntel,
} from './intel-types';
import { isFiniteNumber, isList, isSafeInteger, numberOf, textOf, wholeOf } from './wire-values';

export const CARD_ITEM_PREFIX = 'card:';
const LONGEST_SECONDS = 86_400;
const LARGEST_AMOUNT = 1_000_000_000;
const LINK_SIZES: readonly MissionLinkSize[] = ['simple', 'air', 'double', 'triple', 'any'];
const MISSION_KINDS: readonly MissionKind[] = [...LINK_SIZES, 'block', 'combo', 'score', 'duel_combo'];

export type IntelCardDefs = readonly Pick<
  CardDefinition,
  'id' | 'asset' | 'attackKind' | 'inventory' | 'collectible' | 'instant' | 'oneShotReward' | 'consumable'
>[];

const cardOf = (cards: IntelCardDefs, id: unknown) => cards.find((card) => card.id === id);

/** Whether a card has a picture among the effects: as a rival's attack, or as a card of one's own. */
export function showsAsEffect(cards: IntelCardDefs, id: string, asAttack: boolean): boolean {
  const card = cardOf(cards, id);
  if (!card?.asset) return false;
  // A card with both `attackKind` and `inventory` shows as a rival's attack, but not as a card of
  // one's own.
  return asAttack
    ? Boolean(card.attackKind)
    : !(card.inventory || card.collectible || card.instant || card.oneShotReward);
}

export const isItemKind = (item: unknown): item is string =>
  typeof item === 'string' && Object.hasOwn(ITEM_META, item);

const isListOf = (value: unknown, most: number): value is readonly unknown[] =>
  isList(value) && value.length <= most;
const floorOf = (value: unknown): number => Math.floor(numberOf(value));

/**
 * Seconds out of range are left out, not clamped: 0 and 86400 stay, 90000 leaves no field.
 * Spreading false adds nothing.
 */
const timeOf = ({ remaining, seconds }: Record<string, unknown>) => ({
  remaining: wholeOf(remaining),
  ...(isFiniteNumber(seconds) && seconds >= 0 && seconds <= LONGEST_SECONDS && { seconds }),
});

function readCard(entry: Record<string, unknown>, cards: IntelCardDefs): IntelCard | [] {
  const card = cardOf(cards, entry.id);
  if (!card || card.inventory || card.collectible) return [];
  return { id: card.id, ...timeOf(entry), ...(entry.pending === true && { pending: true }) };
}

/** The entries of a rival's effect list that may be shown. */
export function normalizeIntelEffects(effects: readonly unknown[], cards: IntelCardDefs): IntelEffect[] {
  // The cut matters to other callers; normalizeIntel has already refused longer lists.
  return effects
    .slice(0, MAX_INTEL_ENTRIES)
    .filter(isRecord)
    .flatMap((entry): IntelEffect | [] => {
      const id = textOf(entry.id);
      const status = entry.status === true;
      return showsAsEffect(cards, id, status) ? { id, ...timeOf(entry), ...(status && { status }) } : [];
    });
}

function isKnownItem(item: string, cards: IntelCardDefs): boolean {
  if (!item.startsWith(CARD_ITEM_PREFIX)) return isItemKind(item);
  // "card:wall" is looked up as "wall", and passes only if that card is both kept in the inventory
  // and consumable.
  const card = cardOf(cards, item.slice(CARD_ITEM_PREFIX.length));
  return Boolean(card?.inventory && card.consumable);
}

function readMission(entry: Record<string, unknown>): IntelMission | [] {
  const kind = MISSION_KINDS.find((known) => known === entry.kind);
  const count = floorOf(entry.count);
  const completed = floorOf(entry.completed);
  // The range is written as a negation so that NaN fails it too. A count of 0.5 was floored to 0
  // and is refused.
  if (!kind || !(count >= 1 && count <= LARGEST_AMOUNT) || !isSafeInteger(completed) || completed < 0)
    return [];

  // Completed 5 of 3 becomes 3 of 3.
  const mission = { kind, count, completed: Math.min(completed, count) };
  if (kind === 'combo') {
    return {
      ...mission,
      comboSize: normalizeMissionComboSize(textOf(entry.comboSize)),
      ...(entry.team === true && { team: true }),
    };
  }
  if (kind !== 'block') return mission;

  // Text is compared with block ids and a number with block indexes, both strictly, so "2" doesn't
  // mean index 2. An unknown block drops the mission, while an unknown link size only falls back
  // to "simple".
  const blockIdx = typeof entry.blockIdx === 'string' ? entry.blockIdx : floorOf(entry.blockIdx);
  if (!BLOCK_DEFS.some(({ id }, type) => id === blockIdx || type === blockIdx)) return [];
  return { ...mission, blockIdx, linkSize: LINK_SIZES.find((size) => size === entry.linkSize) ?? 'simple' };
}

function readHealth(health: unknown): IntelHealth | null {
  if (!isRecord(health)) return null;
  const current = floorOf(health.current);
  const max = floorOf(health.max);
  return max >= 1 && max <= LARGEST_AMOUNT && current >= 0 && current <= max ? { current, max } : null;
}

/** A rival's intel without its bad entries; null when its shape or its health is wrong. */
export function normalizeIntel(payload: unknown, cardDefs: IntelCardDefs): NormalizedIntel | null {
  if (!isRecord(payload) || payload.v !== 1) return null;
  const { cards, items } = payload;
  // Effects and missions may be missing and then count as empty; cards and items must be there.
  const effects = payload.effects ?? [];
  const missions = payload.missions ?? [];
  if (!isListOf(cards, MAX_INTEL_ENTRIES) || !isListOf(items, MAX_INTEL_ENTRIES)) return null;
  if (!isListOf(effects, MAX_INTEL_ENTRIES) || !isListOf(missions, MAX_INTEL_MISSIONS)) return null;
  const health = readHealth(payload.health);
  // Health may be absent or null, but health that is given and can't be read refuses everything.
  if (!health && (payload.health ?? null) !== null) return null;

  // A missing effect list stays missing, so that a reader can tell it from an empty one.
  return {
    cards: cards.filter(isRecord).flatMap((entry) => readCard(entry, cardDefs)),
    ...(isList(payload.effects) && { effects: normalizeIntelEffects(effects, cardDefs) }),
    items: items.map(textOf).filter((item) => isKnownItem(item, cardDefs)),
    missions: missions.filter(isRecord).flatMap(readMission),
    health,
    ...(payload.iceBootActive === true && { iceBootActive: true }),
    ...(payload.hookShieldActive === true && { hookShieldActive: true }),
  };
}
