/*
 * Draws the effects of a theft: the victim's item breaking into shards, a won item popping up in
 * the panel, and a stolen card rising from the rival's board. The three are independent and return
 * without waiting for their animations. Pictures and timers go through one shared set of page
 * effects, while slot highlights are tracked apart because they put a class on the panel's own
 * elements. `release` ends both kinds.
 */
import { prefersReducedMotion } from '../../../campaign/map/reduced-motion';
import type { GameplayItems } from '../../../inventory/gameplay-items';
import { inventorySlotImage } from '../../../inventory/panel-view';
import type { InventoryItem } from '../../../inventory/types';
import { clamp } from '../../../rules/numbers';
import type { EdgeRect } from '../../../runtime/logical-viewport';
import {
  bodyRectOf,
  centerOf,
  createPageEffects,
  createPicture,
  type EffectPage,
  glow,
  pose,
  rectAround,
  restartClass,
  sizeTo,
} from '../page-effects';

const FLASH_MS = 540;
const SHARD_COLUMNS = 4;
const SHARD_ROWS = 3;
const SHARDS = SHARD_COLUMNS * SHARD_ROWS;
const UNSEEN_ITEM_SIZE = 72;

const ARRIVAL_CLASS = 'versus-stolen-item-arrival';
const ARRIVAL_ANIMATION = 'versusStolenItemArrival';
const POP_EASING = 'cubic-bezier(.16,.88,.24,1.12)';

const QUEUED_ARRIVAL: Keyframe[] = [
  { transform: 'translateY(0) scale(0.03) rotate(-16deg)', opacity: 0 },
  { transform: 'translateY(0) scale(1.5) rotate(4deg)', opacity: 1, offset: 0.56 },
  { transform: 'translateY(0) scale(1) rotate(0deg)', opacity: 1, offset: 0.8 },
  { transform: 'translateY(-10%) scale(0.82) rotate(0deg)', opacity: 0 },
];

export interface VersusInventoryTransferEffectsDeps extends EffectPage, Pick<GameplayItems, 'itemMeta'> {
  /** Among the stacks of the visible items. */
  itemStackIndex(item: InventoryItem): number;
  playBreakSound(): void;
  gameWidth: number;
  gameHeight: number;
  cardArrivalMs: number;
  cardHoldMs: number;
  cardFadeMs: number;
}

/** What a theft looks like. Each answers whether it had something to show. */
export interface VersusInventoryTransferEffects {
  /** The victim's item shatters where it is shown. */
  breakItem(item: InventoryItem, source: Element | null): boolean;
  /** An item pops up in its slot, or over the panel when it went to the queue. */
  showArrival(item: InventoryItem): boolean;
  /** A stolen card rises out of the rival's board. */
  showCardShowcase(item: InventoryItem): boolean;
  release(): void;
}

/**
 * Cuts one cell out of a grid of 4 by 3, with the insets in CSS order: top, right, bottom, left.
 * Shard 5 sits in row 1, column 1 and gets `inset(33.33% 50.00% 33.33% 25.00%)`.
 */
function shardClip(index: number): string {
  const top = (Math.floor(index / SHARD_COLUMNS) / SHARD_ROWS) * 100;
  const left = ((index % SHARD_COLUMNS) / SHARD_COLUMNS) * 100;
  const insets = [top, 100 - left - 100 / SHARD_COLUMNS, 100 - top - 100 / SHARD_ROWS, left];
  return `inset(${insets.map((inset) => `${inset.toFixed(2)}%`).join(' ')})`;
}

/**
 * The shards leave in directions 30 degrees apart, at distances of 34 to 58 by column so that they
 * don't form a plain ring. Shard 0 heads for about (34, -8) and ends 28 lower, as if it fell. The
 * fourth pose value ends at -120 for shard 0, 0 for shard 5 and 144 for shard 11, so they don't
 * all turn alike.
 */
function shardFlight(index: number): Keyframe[] {
  const angle = (2 * Math.PI * index) / SHARDS + 0.14;
  const distance = 34 + (index % SHARD_COLUMNS) * 8;
  const dx = Math.cos(angle) * distance;
  const dy = Math.sin(angle) * distance - 13;
  return [
    { transform: pose(0, 0, 1), filter: glow(2.3), opacity: 1 },
    { transform: pose(0.34 * dx, 0.28 * dy, 1.08, (index - 5) * 7), opacity: 1, offset: 0.28 },
    { transform: pose(dx, dy + 28, 0.48, (index - 5) * 24), filter: glow(0.75), opacity: 0 },
  ];
}

/** The card hangs with its bottom centre at `end`. */
function showcaseLayout(view: EdgeRect | null, gameWidth: number, gameHeight: number) {
  // A board 400 wide gives a card 152 wide. The margin of half the width plus 10 then keeps its
  // centre at least 86 from either side of the game.
  const width = view ? Math.round(clamp(0.38 * view.width, 118, 174)) : 158;
  const margin = width / 2 + 10;
  const end = {
    x: clamp(view ? centerOf(view).x : gameWidth / 2, margin, gameWidth - margin),
    y: Math.max(width + 10, view ? view.top - 12 : 0.34 * gameHeight),
  };
  const startY = view ? view.top + 0.28 * view.height : Math.min(gameHeight - 24, end.y + 180);
  // The start lies below `end` by `rise`, at least 76, so the card always travels upwards. For a
  // board with top 300 and height 400, `end.y` is 288, the start 412 and the rise 124.
  return { width, end, rise: Math.max(76, startY - end.y) };
}

export function createVersusInventoryTransferEffectsView(
  deps: VersusInventoryTransferEffectsDeps,
): VersusInventoryTransferEffects {
  const { document, gameWidth, gameHeight } = deps;
  const effects = createPageEffects(deps);
  /** The slots that pop, each with what ends it. */
  const highlights = new Map<HTMLElement, () => void>();

  const zoneRect = () => bodyRectOf(deps, document.getElementById('items-zone'));

  function highlight(slot: HTMLElement): void {
    // Ends an earlier pop on the same slot first; otherwise its listener would stay behind and the
    // map would lose track of it.
    highlights.get(slot)?.();
    function onEnd(event: AnimationEvent): void {
      // `animationend` bubbles, and the slot may run other animations, so only the arrival's own
      // name ends the highlight.
      if (event.animationName === ARRIVAL_ANIMATION) end();
    }
    function end(): void {
      slot.removeEventListener('animationend', onEnd);
      slot.classList.remove(ARRIVAL_CLASS);
      highlights.delete(slot);
    }
    restartClass(slot, ARRIVAL_CLASS);
    slot.addEventListener('animationend', onEnd);
    highlights.set(slot, end);
  }

  function float(card: HTMLElement): void {
    card.classList.add('is-floating');
    // The fade timer starts only when the hold is over, so the card is removed after `cardHoldMs`
    // plus `cardFadeMs`.
    effects.after(deps.cardHoldMs, () => {
      card.classList.add('is-leaving');
      effects.after(deps.cardFadeMs, () => effects.remove(card));
    });
  }

  return {
    breakItem(item, source) {
      const { src, card } = deps.itemMeta(item);
      if (!src) return false;
      const zone = zoneRect();
      // If the source has no rectangle, the break happens at the centre of the items zone, or of
      // the game when that is missing too, in a square of 72.
      const rect =
        bodyRectOf(deps, source) ??
        rectAround(zone ? centerOf(zone) : { x: gameWidth / 2, y: gameHeight / 2 }, UNSEEN_ITEM_SIZE);

      const flash = effects.place(document.createElement('span'), centerOf(rect));
      flash.className = 'versus-inventory-break-flash';
      effects.after(FLASH_MS, () => effects.remove(flash));

      // Each shard is the full picture at the same spot, clipped to its own cell, so at the start
      // the twelve together look like the unbroken item.
      for (let index = 0; index < SHARDS; index++) {
        const shard = createPicture(document, 'versus-inventory-break-shard', src);
        shard.classList.toggle('is-card', card);
        shard.style.clipPath = shardClip(index);
        sizeTo(shard, rect);
        void effects.playOnce(effects.place(shard, centerOf(rect)), shardFlight(index), {
          duration: 620,
          easing: 'cubic-bezier(.18,.72,.25,1)',
        });
      }
      deps.playBreakSound();
      return true;
    },

    showArrival(item) {
      const slot = inventorySlotImage(document, deps.itemStackIndex(item))?.closest<HTMLElement>(
        '.item-slot-wrap',
      );
      // A slot is enough for an arrival; the picture and the zone matter only for an item that has
      // no slot to pop in.
      if (slot) {
        highlight(slot);
        return true;
      }
      const { src } = deps.itemMeta(item);
      const zone = zoneRect();
      if (!src || !zone) return false;
      const image = effects.place(
        createPicture(document, 'versus-stolen-item-queued-arrival', src),
        centerOf(zone),
      );
      void effects.playOnce(image, QUEUED_ARRIVAL, { duration: 920, easing: POP_EASING });
      return true;
    },

    showCardShowcase(item) {
      const { src, label } = deps.itemMeta(item);
      if (!src) return false;
      const view = bodyRectOf(deps, document.getElementById('versus-opponent'));
      const { width, end, rise } = showcaseLayout(view, gameWidth, gameHeight);
      const card = effects.place(createPicture(document, 'versus-stolen-card-showcase', src), end);
      card.setAttribute('role', 'status');
      card.setAttribute('aria-label', label);
      card.style.width = `${width}px`;

      // Without motion, or where elements have no `animate`, the card appears at its resting place
      // and goes straight to the hold and fade.
      if (prefersReducedMotion(document) || typeof card.animate !== 'function') {
        float(card);
        return true;
      }
      const rising: Keyframe[] = [
        { transform: pose(0, rise, 0.06, -12), filter: glow(2.6), opacity: 0 },
        { transform: pose(0, 0, 1.16, 2.6), opacity: 1, offset: 0.68 },
        { transform: pose(0, 0, 0.96, -1), offset: 0.84 },
        { transform: pose(0, 0, 1), filter: glow(1), opacity: 1 },
      ];
      // `fill: 'none'` lets go of the card once it has risen, so that the styles of the floating
      // and leaving classes can act on it. If `play` answers false, no hold or fade is started.
      void effects
        .play(card, rising, { duration: deps.cardArrivalMs, easing: POP_EASING, fill: 'none' })
        .then((risen) => risen && float(card));
      return true;
    },

    release() {
      // Each `end` deletes its own entry during the loop, which a Map's iterator allows.
      for (const end of highlights.values()) end();
      effects.release();
    },
  };
}
