import type { GameplayItems } from './gameplay-items';
import type { InventoryItem, InventoryStack, InventoryState } from './types';

/** The slots lie in rows of three. */
export const VISIBLE_SLOTS = 9;
const SLOTS_PER_ROW = 3;

/** The nine slots and the queue behind them. */
export interface GameplayInventoryState extends InventoryState {
  /** Empties the lists that others hold. */
  clear(): void;
  /** Leaves the old lists to who holds them, and takes new ones. */
  detach(): void;
  replace(items: readonly InventoryItem[]): void;
  /** Groups all items by stack and shows the first nine stacks. */
  fillFromQueue(stackKey: GameplayItems['stackKey']): void;
  /** The selected stack, −1 without any. */
  normalizeSelection(stacks: readonly InventoryStack[]): number;
  /** Selects the nearest stack that way; false when there is none. `dy` 1 is downward. */
  moveSelection(dx: number, dy: number, stacks: readonly InventoryStack[]): boolean;
}

const rowOf = (slot: number): number => Math.floor(slot / SLOTS_PER_ROW);
const columnOf = (slot: number): number => slot % SLOTS_PER_ROW;

export function createGameplayInventoryState(): GameplayInventoryState {
  let visible: InventoryItem[] = [];
  let queued: InventoryItem[] = [];
  let selectedIdx = 0;

  function normalizeSelection(stacks: readonly InventoryStack[]): number {
    if (!stacks[selectedIdx]) selectedIdx = 0;
    return stacks.length > 0 ? selectedIdx : -1;
  }

  return {
    get visible() {
      return visible;
    },
    set visible(items) {
      visible = items ?? [];
    },
    get queued() {
      return queued;
    },
    set queued(items) {
      queued = items ?? [];
    },
    get selectedIdx() {
      return selectedIdx;
    },
    set selectedIdx(index) {
      selectedIdx = index;
    },

    clear() {
      visible.length = 0;
      queued.length = 0;
      selectedIdx = 0;
    },
    detach() {
      visible = [];
      queued = [];
      selectedIdx = 0;
    },
    replace(items) {
      const all = [...items];
      visible.splice(0, Infinity, ...all.slice(0, VISIBLE_SLOTS));
      queued.splice(0, Infinity, ...all.slice(VISIBLE_SLOTS));
    },
    fillFromQueue(stackKey) {
      const byKey = new Map<string, InventoryItem[]>();
      for (const item of [...visible, ...queued]) {
        const key = stackKey(item);
        const stack = byKey.get(key);
        if (stack) stack.push(item);
        else byKey.set(key, [item]);
      }
      const stacks = [...byKey.values()];
      visible.splice(0, Infinity, ...stacks.slice(0, VISIBLE_SLOTS).flat());
      queued.splice(0, Infinity, ...stacks.slice(VISIBLE_SLOTS).flat());
    },

    normalizeSelection,
    moveSelection(dx, dy, stacks) {
      const current = Math.min(Math.max(normalizeSelection(stacks), 0), VISIBLE_SLOTS - 1);
      let nearest = -1;
      let nearestDistance = Infinity;
      for (let slot = 0; slot < Math.min(stacks.length, VISIBLE_SLOTS); slot++) {
        const columns = columnOf(slot) - columnOf(current);
        const rows = rowOf(slot) - rowOf(current);
        const distance = Math.abs(columns) + Math.abs(rows);
        const liesThatWay = Math.sign(columns) === Math.sign(dx) && Math.sign(rows) === Math.sign(dy);
        if (slot === current || !liesThatWay || distance >= nearestDistance) continue;
        nearest = slot;
        nearestDistance = distance;
      }
      if (nearest < 0) return false;
      selectedIdx = nearest;
      return true;
    },
  };
}
