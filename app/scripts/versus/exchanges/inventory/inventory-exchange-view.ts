/*
 * Shows an inventory swap on the panel: old items burst out, new ones pop in, and a body class
 * marks the panel as locked throughout. The caller locks first and passes the resulting effects to
 * each later step. Between the two animations it must replace the inventory and call
 * `endExitPhase`, since `animateIn` looks for the new items in the panel's slots. `finish`
 * releases the effects and clears both body classes.
 */
import type { GameplayItems } from '../../../inventory/gameplay-items';
import { inventorySlotImage } from '../../../inventory/panel-view';
import { VISIBLE_SLOTS } from '../../../inventory/slot-state';
import type { InventoryItem } from '../../../inventory/types';
import { clamp } from '../../../rules/numbers';
import type { BlupDirection } from '../exchange-types';
import {
  bodyRectOf,
  centerOf,
  createPageEffects,
  createPicture,
  type EffectPage,
  glow,
  type PageEffects,
  pose,
  sizeTo,
} from '../page-effects';

const LOCKED_CLASS = 'versus-inventory-exchange-locked';
const EXITING_CLASS = 'versus-inventory-exchange-exiting';

const BURST: Keyframe[] = [
  { transform: pose(0, 0, 1), filter: glow(1), opacity: 1 },
  { transform: pose(0, 0, 1.5), filter: glow(1.75), opacity: 1, offset: 0.42 },
  { transform: pose(0, 0, 0.06), filter: glow(2.2, 2), opacity: 0 },
];

/**
 * A real slot image ends at opacity 1 and stays in view; a ghost ends at 0, because it is only an
 * extra picture over the panel.
 */
const popIn = (finalOpacity: number): Keyframe[] => [
  { transform: pose(0, -12, 0.04), filter: glow(2.4, 2), opacity: 0 },
  { transform: pose(0, 0, 1.5), filter: glow(1.65), opacity: 1, offset: 0.58 },
  { transform: pose(0, 0, 0.88), filter: glow(1.12), opacity: 1, offset: 0.8 },
  { transform: pose(0, 0, 1), filter: 'none', opacity: finalOpacity },
];

export interface VersusInventoryExchangeViewDeps
  extends EffectPage,
    Pick<GameplayItems, 'itemMeta' | 'stacks'> {
  /** Among the stacks of the visible items. */
  stackIndex(item: InventoryItem): number;
  playBlup(direction: BlupDirection): void;
  itemMs: number;
}

export interface VersusInventoryExchangeView {
  /** Locks the panel, and answers what the exchange will have on the page. */
  lock(): PageEffects;
  finish(effects: PageEffects): void;
  /** The items burst out of their slots, which look empty until `endExitPhase`. */
  animateOut(effects: PageEffects, items: InventoryItem[], options: { visibleCount: number }): Promise<void>;
  endExitPhase(): void;
  /** The items, which the panel shows already, pop into their slots. */
  animateIn(effects: PageEffects, items: InventoryItem[]): Promise<void>;
}

export function createVersusInventoryExchangeView(
  deps: VersusInventoryExchangeViewDeps,
): VersusInventoryExchangeView {
  const { document } = deps;
  const slotImageOf = (item: InventoryItem) => inventorySlotImage(document, deps.stackIndex(item));

  /** A picture of the item above the panel: over its slot, else over where it is kept. */
  function ghost(effects: PageEffects, item: InventoryItem, index: number, visibleCount: number) {
    const { src, card } = deps.itemMeta(item);
    const slotImage = slotImageOf(item);
    // Without a slot image, the stack's index picks the place: with `visibleCount` 4, index 3
    // appears over the slots and index 4 over the queue badge.
    const keeper = document.getElementById(index < visibleCount ? 'items-zone-slots' : 'items-queue-badge');
    const rect = bodyRectOf(deps, slotImage ?? keeper ?? document.getElementById('items-zone'));
    if (!src || !rect) return null;

    const image = createPicture(document, 'versus-inventory-exchange-ghost', src);
    image.classList.toggle('is-card', card);
    // A slot's size is used as it is. The other places can be tiny or very wide, so a badge 20
    // wide gives a ghost of 46 and a zone 300 wide one of 72.
    sizeTo(
      image,
      slotImage ? rect : { width: clamp(rect.width, 46, 72), height: clamp(rect.height, 46, 72) },
    );
    return effects.place(image, centerOf(rect));
  }

  return {
    lock() {
      document.body.classList.add(LOCKED_CLASS);
      return createPageEffects(deps);
    },

    finish(effects) {
      effects.release();
      // The exiting class goes too, since an exchange can end before `endExitPhase` was called,
      // and the slots would go on looking empty.
      document.body.classList.remove(LOCKED_CLASS, EXITING_CLASS);
    },

    endExitPhase: () => document.body.classList.remove(EXITING_CLASS),

    async animateOut(effects, items, { visibleCount }) {
      // All ghosts are measured and placed before the class below empties the look of the slots.
      // Items without a picture or a place drop out through the empty array.
      const ghosts = deps
        .stacks(items)
        .flatMap(({ item, index }) => ghost(effects, item, index, visibleCount) ?? []);
      // With nothing to burst, the slots keep their look and no sound plays, and the caller can go
      // on at once.
      if (ghosts.length === 0) return;
      document.body.classList.add(EXITING_CLASS);
      deps.playBlup('out');
      const motion = { duration: deps.itemMs, easing: 'cubic-bezier(.32,.02,.18,1)' };
      await Promise.all(ghosts.map((image) => effects.playOnce(image, BURST, motion)));
    },

    async animateIn(effects, items) {
      if (items.length === 0) return;
      deps.playBlup('in');
      const motion = { duration: deps.itemMs, easing: 'cubic-bezier(.16,.88,.24,1.16)' };
      // Stacks move together, so the promise settles with the whole group and not stack by stack.
      // A stack that gets neither a slot image nor a ghost yields null, which counts as already
      // done.
      await Promise.all(
        deps.stacks(items).map(({ item, index }) => {
          const slotImage = slotImageOf(item);
          // Not held at its end: the slot's own style says how an item at rest looks.
          if (slotImage) return effects.play(slotImage, popIn(1), { ...motion, fill: 'none' });
          // The panel holds the new items by now, so the visible count comes from the new list and
          // not from the one that left.
          const image = ghost(effects, item, index, Math.min(VISIBLE_SLOTS, items.length));
          return image && effects.playOnce(image, popIn(0), motion);
        }),
      );
    },
  };
}
