/*
 * Draws the items panel into the page and works on the slots it has drawn. Each rendering replaces
 * the whole grid, and what the next one must know, the owner and the count of each stack, is kept
 * in data attributes on the grid and its slots. From these the renderer decides whether a count
 * badge swells, shrinks or stays still. The other functions find slots by their position in the
 * grid, so they work on whatever was drawn last.
 */
import { fillText } from '../i18n/fill-text';
import type { EdgeRect } from '../runtime/logical-viewport';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { showCardStandIn } from './card-placeholder';
import type { GameplayItems, ItemMeta } from './gameplay-items';
import { VISIBLE_SLOTS } from './slot-state';
import type { InventoryItem, InventoryStack, PickupSource } from './types';

export interface InventoryPanelRenderOptions
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame'>,
    Pick<GameplayItems, 'stackKey' | 'itemMeta'> {
  stacks: readonly InventoryStack[];
  /** The panel shows what a rival has. */
  opponentView: boolean;
  queuedCount: number;
  opponentLabel: string;
  /** The player can look at a rival's items now. */
  revealAccess: boolean;
  /** A lost game would spend a potion. */
  autoPotion: boolean;
  translate(key: string): string;
  isUnavailable(item: InventoryItem): boolean;
  /** `slot` counts from 1. */
  useSlot(slot: number): void;
}

const GRID = 'items-zone-slots';
const CARD_ART = 'assets/cards/';

function createImage(document: Document, className: string, src: string, alt: string): HTMLImageElement {
  const image = document.createElement('img');
  image.className = className;
  image.src = src;
  image.alt = alt;
  image.draggable = false;
  return image;
}

/** How many each stack had when the grid was last drawn. */
function shownCounts(grid: HTMLElement): Map<string, number> {
  const counts = new Map<string, number>();
  // Reads back what `createSlot` wrote. Empty slots carry no key and are passed over, and the
  // count returns from text to a number.
  for (const slot of grid.children) {
    const { stackKey, stackCount } = (slot as HTMLElement).dataset;
    if (stackKey) counts.set(stackKey, Number(stackCount));
  }
  return counts;
}

export function renderInventoryPanel(options: InventoryPanelRenderOptions): void {
  const { document, stacks, opponentView, translate } = options;
  const grid = document.getElementById(GRID);
  // A page without the grid gets no changes at all, not even to the title or the badge.
  if (!grid) return;

  const title = opponentView ? options.opponentLabel : translate('hud.items');
  const label = document.querySelector('.inventory-img-label');
  if (label) {
    label.textContent = title;
    // Whatever opens has the whole page translated anew, and a rival's title has no key.
    if (opponentView) label.removeAttribute('data-i18n');
    else label.setAttribute('data-i18n', 'hud.items');
  }
  const revealHint = document.getElementById('inventory-reveal-hint');
  // The hint is about looking at a rival's items, so it is also hidden while they are being shown.
  if (revealHint) revealHint.hidden = opponentView || !options.revealAccess;
  renderQueueBadge(options);

  const owner = opponentView ? 'opponent' : 'local';
  // The old counts must be read before the owner is overwritten and the slots are replaced. When
  // the owner changes they are dropped, since a rival's 1 potion followed by the player's 3 is no
  // gain.
  const before = grid.dataset.inventoryOwner === owner ? shownCounts(grid) : new Map<string, number>();
  grid.dataset.inventoryOwner = owner;
  grid.classList.toggle('is-opponent-inventory', opponentView);
  if (opponentView) grid.setAttribute('aria-label', title);
  else grid.removeAttribute('aria-label');
  // The grid gets a full set of slots however many stacks there are: missing stacks leave empty
  // slots, and stacks beyond the last slot are not drawn.
  grid.replaceChildren(
    ...Array.from({ length: VISIBLE_SLOTS }, (_, index) => createSlot(options, stacks[index], index, before)),
  );
}

function renderQueueBadge({ document, queuedCount, translate }: InventoryPanelRenderOptions): void {
  const badge = document.getElementById('items-queue-badge');
  if (!badge) return;
  // With nothing queued the text and tooltip are cleared as well as the class, because the badge
  // element outlives each drawing and would keep its old "+3".
  badge.textContent = queuedCount > 0 ? `+${queuedCount}` : '';
  const queued = queuedCount === 1 ? 'items.queuedOne' : 'items.queued';
  badge.title = queuedCount > 0 ? fillText(translate(queued), { n: queuedCount }) : '';
  badge.classList.toggle('visible', queuedCount > 0);
}

function createSlot(
  options: InventoryPanelRenderOptions,
  stack: InventoryStack | undefined,
  index: number,
  before: ReadonlyMap<string, number>,
): HTMLElement {
  const { document, opponentView } = options;
  const slot = document.createElement('div');
  slot.className = 'item-slot-wrap';
  if (opponentView) {
    slot.classList.add('is-opponent-owned');
    slot.setAttribute('aria-disabled', 'true');
  }
  if (stack) {
    const key = options.stackKey(stack.item);
    slot.dataset.stackKey = key;
    slot.dataset.stackCount = String(stack.count);
    slot.append(createPicture(options, slot, stack, index + 1));
    // Counts are matched by stack key, not by position, so a stack that moves to another slot
    // keeps its history. A stack that is new to the grid is compared with itself: two potions
    // arriving together show a still "x2".
    const count = createCount(options, stack.count, before.get(key) ?? stack.count);
    if (count) slot.append(count);
  }
  const number = document.createElement('span');
  number.className = 'item-slot-num';
  number.textContent = String(index + 1);
  slot.append(number);
  return slot;
}

/**
 * Builds the picture for one stack and also marks the slot around it with classes. The rival's
 * view returns halfway, before the potion glow, the greying and the click listener, which concern
 * only the player's own items.
 */
function createPicture(
  options: InventoryPanelRenderOptions,
  slot: HTMLElement,
  { item, count }: InventoryStack,
  number: number,
): HTMLElement {
  const { document, opponentView } = options;
  const meta = options.itemMeta(item);
  const picture = meta.backSrc
    ? createFlipPicture(document, meta, opponentView)
    : createItemImage(document, meta);
  // The count is part of the tooltip from 2 upwards, so two potions read "potion (x2)" and a
  // single one just "potion".
  const name = count > 1 ? `${meta.label} (x${count})` : meta.label;
  // The rival's things are only looked at: the slot's key would use one of the player's own.
  const heading = opponentView
    ? name
    : fillText(options.translate('items.useSlot'), { item: name, slot: number });
  picture.title = meta.detail ? `${heading}\n${meta.detail}` : heading;

  if (meta.card) {
    slot.classList.add('inventory-card-item');
    picture.classList.add('item-card-consumable');
  }
  if (opponentView) {
    picture.setAttribute('aria-disabled', 'true');
    return picture;
  }
  if (item === 'potion' && options.autoPotion) {
    slot.classList.add('auto-potion-ready');
    picture.classList.add('auto-potion-glow');
  }
  if (options.isUnavailable(item)) {
    slot.classList.add('is-unusable');
    picture.setAttribute('aria-disabled', 'true');
  }
  // Also when it can't be used: the player then hears so.
  picture.addEventListener('click', () => options.useSlot(number));
  return picture;
}

function createItemImage(document: Document, { src, label }: ItemMeta): HTMLElement {
  const image = createImage(document, 'item-potion', src, label);
  // Only pictures from the card folder get a replacement when they fail to load; others are left
  // with their alt text.
  if (src.startsWith(CARD_ART)) image.addEventListener('error', () => showCardStandIn(image, label));
  return image;
}

/**
 * Lays two images in one element, front and back. The name is on the outer element, so both images
 * have an empty alt and a screen reader doesn't meet the name again inside.
 */
function createFlipPicture(
  document: Document,
  { src, backSrc = '', label }: ItemMeta,
  opponentView: boolean,
): HTMLElement {
  const picture = document.createElement('span');
  picture.className = 'item-potion upgrade-card-flip';
  picture.setAttribute('role', opponentView ? 'img' : 'button');
  picture.setAttribute('aria-label', label);
  picture.append(
    createImage(document, 'upgrade-card-flip-frame upgrade-card-flip-front', src, ''),
    createImage(document, 'upgrade-card-flip-frame upgrade-card-flip-back', backSrc, ''),
  );
  return picture;
}

/** A count of 1 shows only while it shrinks away. */
function createCount(
  { document, requestFrame }: InventoryPanelRenderOptions,
  count: number,
  before: number,
): HTMLElement | null {
  // A stack that falls from 2 to 1 gets past this line, because `before` is still 2; one that
  // stays at 1 gets no badge.
  if (count <= 1 && before <= 1) return null;
  const badge = document.createElement('span');
  badge.className = 'item-stack-count';
  badge.setAttribute('aria-hidden', 'true');
  badge.textContent = `x${count}`;
  if (count !== before) {
    const change = count > before ? 'is-increased' : 'is-decreased';
    badge.classList.add(change);
    // A badge above 1 stays and only loses its change class. At 1 the badge itself goes, as its
    // shrinking was the last thing to show.
    badge.addEventListener('animationend', () => {
      if (count > 1) badge.classList.remove(change);
      else badge.remove();
    });
  }
  if (count <= 1) {
    // `animationend` never comes if no animation runs, as with reduced motion, and the "x1" would
    // then stay. A frame later the badge is removed unless an animation is found on it; where
    // `getAnimations` doesn't exist, it is removed too.
    requestFrame(() => {
      if (!badge.getAnimations?.().length) badge.remove();
    });
  }
  return badge;
}

/** Marks the controller's slot; `selected` is −1 for none. */
export function syncInventoryGamepadSelection(
  document: Document,
  selected: number,
  connected: boolean,
): void {
  // Goes over all slots, so the mark leaves the old slot as it reaches the new one. A `selected`
  // of −1 equals no index, and without a controller every mark is cleared. With no grid the list
  // is empty.
  Array.from(document.getElementById(GRID)?.children ?? []).forEach((slot, index) => {
    slot.classList.toggle('gamepad-selected', connected && index === selected);
  });
}

/** `slotNumber` counts from 1. */
export function shakeInventorySlot(document: Document, slotNumber: number): void {
  // Slot 1 is the child at index 0. A number outside the grid, such as 0 for a stack that wasn't
  // found, gives undefined and ends here.
  const slot = document.getElementById(GRID)?.children[slotNumber - 1] as HTMLElement | undefined;
  if (!slot) return;
  slot.classList.remove('slot-shake');
  // Measured, so that a shake under way starts anew.
  void slot.offsetWidth;
  slot.classList.add('slot-shake');
  slot.addEventListener('animationend', function end(event) {
    // The animations of what lies in the slot end here, too.
    if (event.target !== slot) return;
    slot.classList.remove('slot-shake');
    // The listener takes itself off only after the slot's own animation. A listener good for a
    // single call would be used up by a badge or picture whose animation ends first, and the class
    // would stay.
    slot.removeEventListener('animationend', end);
  });
}

/** The picture in the slot of this stack. */
export const inventorySlotImage = (document: Document, stackIndex: number): HTMLImageElement | null =>
  document.getElementById(GRID)?.children[stackIndex]?.querySelector('img') ?? null;

/** Where the element stands on the page, or the items panel if it has no size. */
export function potionUseSource(
  document: Document,
  element: Element | null | undefined,
  rectToBodyRect: (rect: EdgeRect) => EdgeRect,
): PickupSource | null {
  // Tried in order, the first place with a size wins. An element that isn't laid out measures 0 by
  // 0, so the panel takes its place.
  for (const place of [element, document.getElementById('items-zone')]) {
    const rect = place?.getBoundingClientRect();
    if (rect && rect.width > 0 && rect.height > 0) return { sourceRect: rectToBodyRect(rect) };
  }
  // Neither place is present with a size, so the caller has to do without a starting point.
  return null;
}
