/*
 * Builds the payload that tells of a player's cards, effects, items and missions, and a board
 * summary that contains it. The state comes in with each call and nothing is kept between calls.
 * The card definitions decide which cards show as effects, and serve again when a rival's payload
 * is checked. Each list is cut to its limit before it goes out.
 */
import type { BoardCell, Grid } from '../../../game/board/types';
import type { ActiveCard } from '../../../game/cards/types';
import type { Mission } from '../../../game/outcome/types';
import type { InventoryItem } from '../../../inventory/types';
import {
  CARD_ITEM_PREFIX,
  type IntelCardDefs,
  isItemKind,
  normalizeIntel,
  normalizeIntelEffects,
  showsAsEffect,
} from '../intel-check';
import {
  type AttackEffect,
  type BotSummary,
  type IntelCard,
  type IntelEffect,
  type IntelMission,
  type IntelPayload,
  MAX_INTEL_ENTRIES,
  MAX_INTEL_MISSIONS,
  type NormalizedIntel,
} from '../intel-types';
import { isFiniteNumber, roundedOf, wholeOf } from '../wire-values';

export interface IntelCaptureState {
  versus: boolean;
  activeCards: readonly ActiveCard[];
  attackEffects: readonly AttackEffect[];
  iceBootActive: boolean;
  hookShieldActive: boolean;
  itemSlots: readonly (InventoryItem | null)[];
  queuedItemSlots: readonly (InventoryItem | null)[];
  missions: readonly Omit<Mission, '_uid'>[];
  deathmatch: boolean;
  health: number;
  maxHealth: number;
}

export interface BotSummaryState extends IntelCaptureState {
  grid: Grid;
  rows: number;
  cols: number;
  activity: number;
  score: number;
  xp: number;
  xpMax: number;
}

export interface VersusIntelSnapshotDeps {
  getCardDefs(): IntelCardDefs;
  isBoardClearTarget(cell: BoardCell): boolean;
}

/** What the local player tells of cards, items and missions, and the check of what a rival tells. */
export interface VersusIntelSnapshot {
  /** Null outside a versus run, as is the summary. */
  capture(state: IntelCaptureState): IntelPayload | null;
  botSummary(state: BotSummaryState): BotSummary | null;
  normalize(payload: unknown): NormalizedIntel | null;
  /** For the effects that come with a rank. */
  normalizeEffects(effects: readonly unknown[]): IntelEffect[];
}

/** In quarter seconds, so that a running clock doesn't make every capture a new payload. */
const timeOf = (remaining: number, seconds: number | undefined) => ({
  remaining: wholeOf(remaining),
  ...(isFiniteNumber(seconds) && { seconds: Math.max(0, Math.ceil(seconds * 4) / 4) }),
});

/**
 * The card list and the effects both use this, so a card shows the same time in both. Seconds are
 * rounded up to the next quarter: 12.01 × 4 is 48.04, which becomes 49 and then 12.25. Without a
 * finite number of seconds the field is absent.
 */
const entryOf = (card: ActiveCard) => ({
  id: card.id,
  ...timeOf(card.levelsRemaining, card.secondsRemaining),
});

/**
 * `flatMap` drops the empty array, so an empty slot leaves no gap in the list. A card item with
 * the id `wall` becomes `card:wall`.
 */
function itemId(item: InventoryItem | null): string | [] {
  if (isItemKind(item)) return item;
  return item?.type === 'card' ? CARD_ITEM_PREFIX + item.cardId : [];
}

/**
 * The fields are picked by name, so whatever else a mission object carries at run time, such as
 * its `_uid`, stays out of the payload.
 */
function missionOf({
  kind,
  count,
  completed,
  blockIdx,
  linkSize,
  comboSize,
  team,
}: Omit<Mission, '_uid'>): IntelMission {
  return {
    kind,
    count: wholeOf(count, 1),
    completed: wholeOf(completed),
    ...(kind === 'block' && { blockIdx, linkSize }),
    ...(kind === 'combo' && { comboSize, ...(team && { team }) }),
  };
}

export function createVersusIntelSnapshot(deps: VersusIntelSnapshotDeps): VersusIntelSnapshot {
  // The player's own cards come before the attacks suffered, so the attacks are cut first when
  // both together pass the limit.
  function effectsOf({ activeCards, attackEffects }: IntelCaptureState): IntelEffect[] {
    const defs = deps.getCardDefs();
    // A card that waits for its activation has no effect yet; `capture` still lists it among the
    // cards, marked as pending.
    const own = activeCards
      .filter(
        (card) =>
          !card.pendingActivation && !card.editorPreviewCaptured && showsAsEffect(defs, card.id, false),
      )
      .map(entryOf);
    // The last argument asks for attacks, so an id whose definition isn't one is dropped. `status`
    // tells these entries from the player's own.
    const suffered = attackEffects
      .filter(({ id }) => showsAsEffect(defs, id, true))
      .map(
        ({ id, remaining, seconds }): IntelEffect => ({ id, ...timeOf(remaining, seconds), status: true }),
      );
    return [...own, ...suffered].slice(0, MAX_INTEL_ENTRIES);
  }

  function capture(state: IntelCaptureState): IntelPayload | null {
    if (!state.versus) return null;
    // Spreading `false` adds nothing, so flags that are off, and the health outside a deathmatch,
    // are absent rather than false or undefined. The slots are cut to the limit before the empty
    // ones are dropped, so empty slots count towards it, and the queued ones come last.
    return {
      v: 1,
      cards: state.activeCards
        .slice(0, MAX_INTEL_ENTRIES)
        .map((card): IntelCard => ({ ...entryOf(card), ...(card.pendingActivation && { pending: true }) })),
      effects: effectsOf(state),
      items: [...state.itemSlots, ...state.queuedItemSlots].slice(0, MAX_INTEL_ENTRIES).flatMap(itemId),
      missions: state.missions.slice(0, MAX_INTEL_MISSIONS).map(missionOf),
      ...(state.iceBootActive && { iceBootActive: true }),
      ...(state.hookShieldActive && { hookShieldActive: true }),
      ...(state.deathmatch && { health: { current: state.health, max: state.maxHealth } }),
    };
  }

  // `capture` decides whether there is a versus run; its null ends the summary before the grid is
  // read.
  function botSummary(state: BotSummaryState): BotSummary | null {
    const intel = capture(state);
    if (!intel) return null;
    const { grid, cols, rows, activity } = state;
    const cells = grid.flat().filter((cell) => cell !== null);
    // The index of the first row that holds a cell. An empty grid gives -1, which is sent as the
    // number of rows: 14 on a board of 14, one past the last index.
    const top = grid.findIndex((row) => row.some(Boolean));
    return {
      v: 1,
      cols,
      rows,
      top: top === -1 ? rows : top,
      occupied: cells.length,
      clearable: cells.filter((cell) => deps.isBoardClearTarget(cell)).length,
      activity,
      score: roundedOf(state.score),
      xp: roundedOf(state.xp),
      xpMax: roundedOf(state.xpMax, 1),
      intel,
    };
  }

  return {
    capture,
    botSummary,
    // The definitions are fetched at each call, not once at creation, so the check uses the ones
    // that hold at that moment.
    normalize: (payload) => normalizeIntel(payload, deps.getCardDefs()),
    normalizeEffects: (effects) => normalizeIntelEffects(effects, deps.getCardDefs()),
  };
}
