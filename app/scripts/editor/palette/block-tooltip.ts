/*
 * Drives one tooltip card that the bound elements share. A pointer event or a direct `show` asks
 * for the card, a timer delays it, and when the delay ends the card is filled, unhidden and
 * placed, provided the element is still attended. Target, entered element, timer and frame are
 * common to all elements, so a new request replaces the one before it. The card is looked up by id
 * at each use and may be absent.
 */
import type { BlockType } from '../../game/board/types';
import { edgesWithin, sizeOf } from '../edges';
import { CELL_MARK } from '../grid/cells';
import { fillBlockTooltip, type TooltipContentDeps } from './tooltip-content';
import type { BlockTooltipContent } from './tooltip-data';
import { placeBeside } from './tooltip-placement';

const SHOW_DELAY_MS = 160;
const FADE_OUT_MS = 180;
const VISIBLE = 'visible';
/** It has a tooltip of its own. */
const ACTIVE_LOCK_BADGE = '.cfg-special-lock-tooltip:hover, .cfg-special-lock-tooltip:focus';

export interface EditorBlockTooltipDeps extends TooltipContentDeps {
  readonly document: Document;
  dataForBlock(type: BlockType, fallbackId?: string): BlockTooltipContent | null;
  tutorialIsOpen(): boolean;
  isControllerActive(): boolean;
  requestFrame(callback: () => void): number;
  cancelFrame(frame: number): void;
  startTimeout(callback: () => void, ms: number): number;
  cancelTimeout(timer: number): void;
}

export interface BlockTooltipOptions {
  delayMs?: number;
  /** The controller's focus counts as much as the pointer. */
  controller?: boolean;
}

/** The large card that explains a block, beside its tile. */
export interface EditorBlockTooltip {
  /** Shows the card while the pointer rests on the element. */
  bind(element: HTMLElement, type: BlockType, fallbackId?: string): void;
  show(element: HTMLElement, data: BlockTooltipContent | null, options?: BlockTooltipOptions): void;
  hide(options?: { immediate?: boolean }): void;
  position(): void;
  target(): HTMLElement | null;
  release(): void;
}

export function createEditorBlockTooltip(deps: EditorBlockTooltipDeps): EditorBlockTooltip {
  const { document } = deps;
  // Keeps a second `bind` from doubling the listeners, and holds the elements weakly so that
  // removed tiles can be freed.
  const bound = new WeakSet<HTMLElement>();
  let target: HTMLElement | null = null;
  /** The bound element under the pointer. A finger that rests on one makes no `:hover`. */
  let entered: HTMLElement | null = null;
  /** A show and a hide each cancel the other, so one timer serves both. */
  let timer: number | null = null;
  let frame: number | null = null;

  const card = () => document.getElementById('editor-block-tooltip');

  // The frame has to go as well as the timer: left pending, it would put the `visible` class back
  // on a card that was hidden right after its reveal.
  function cancelPending(): void {
    if (timer !== null) deps.cancelTimeout(timer);
    if (frame !== null) deps.cancelFrame(frame);
    timer = null;
    frame = null;
  }

  function position(): void {
    const tooltip = card();
    const screen = document.getElementById('editor-screen');
    // A hidden card has no size to measure, so it is placed only once it has been unhidden.
    if (!target?.isConnected || !tooltip || tooltip.hidden || !screen) return;
    const box = edgesWithin(screen, target.getBoundingClientRect());
    const { side, left, top, arrowTop } = placeBeside(
      { ...box, middle: (box.top + box.bottom) / 2 },
      sizeOf(tooltip),
      sizeOf(screen),
    );
    tooltip.dataset.placement = side;
    tooltip.style.left = `${left}px`;
    tooltip.style.top = `${top}px`;
    tooltip.style.setProperty('--arrow-top', `${arrowTop}px`);
  }

  function isAttended(element: HTMLElement, controller: boolean): boolean {
    if (!element.isConnected || element.querySelector(ACTIVE_LOCK_BADGE)) return false;
    if (element === entered || element.matches(':hover')) return true;
    // Controller focus needs the caller's flag, the cursor mark still on this element and a
    // controller still in use. If the focus moved on during the delay, nothing appears.
    return controller && element.classList.contains(CELL_MARK.cursor) && deps.isControllerActive();
  }

  function reveal(data: BlockTooltipContent): void {
    const tooltip = card();
    if (!tooltip || deps.tutorialIsOpen()) return;
    fillBlockTooltip(deps, tooltip, data);
    // The order matters: the card is filled and unhidden before `position` measures it, and
    // `visible` waits for a frame so that a transition has a rendered state to start from.
    tooltip.hidden = false;
    tooltip.setAttribute('aria-hidden', 'false');
    position();
    frame = deps.requestFrame(() => {
      if (tooltip.isConnected) tooltip.classList.add(VISIBLE);
    });
  }

  const show: EditorBlockTooltip['show'] = (element, data, { delayMs, controller = false } = {}) => {
    cancelPending();
    target = element;
    // A missing, NaN or infinite delay falls back to 160 ms, and a negative one becomes 0.
    const delay = delayMs !== undefined && Number.isFinite(delayMs) ? Math.max(0, delayMs) : SHOW_DELAY_MS;
    timer = deps.startTimeout(() => {
      if (data && isAttended(element, controller)) reveal(data);
    }, delay);
  };

  function hide({ immediate = false } = {}): void {
    cancelPending();
    target = null;
    const tooltip = card();
    if (!tooltip) return;
    tooltip.classList.remove(VISIBLE);
    tooltip.setAttribute('aria-hidden', 'true');
    // Run after 180 ms unless the hide is immediate, because setting `hidden` at once would cut
    // the fade short.
    const takeAway = () => {
      tooltip.hidden = true;
    };
    if (immediate) takeAway();
    else timer = deps.startTimeout(takeAway, FADE_OUT_MS);
  }

  return {
    bind(element, type, fallbackId) {
      if (bound.has(element)) return;
      bound.add(element);
      /** The tile has come to lie under a pointer that is hidden while a controller is in use. */
      let isAsleep = false;
      function enter({ pointerType }: PointerEvent): void {
        // Only a mouse can be asleep; a finger or pen shows the card even while a controller is
        // active.
        isAsleep = pointerType === 'mouse' && deps.isControllerActive();
        if (isAsleep) return;
        entered = element;
        show(element, deps.dataForBlock(type, fallbackId));
      }
      element.addEventListener('pointerenter', enter);
      // Goes through `enter` again, which tests the controller anew, so the tile sleeps on until a
      // move comes with no controller active.
      element.addEventListener('pointermove', (event) => {
        if (isAsleep) enter(event);
      });
      element.addEventListener('pointerleave', () => {
        // A tile left while asleep was never `entered`, so its leaving does not take away a card
        // shown for the controller.
        if (entered === element) hide();
        entered = null;
      });
    },
    show,
    hide,
    position,
    target: () => target,
    release: () => hide({ immediate: true }),
  };
}
