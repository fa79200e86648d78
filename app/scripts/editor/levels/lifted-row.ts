/*
 * Takes a row out of the level list for a drag: a copy follows the pointer on the body, while a
 * gap of the same size marks the landing place. liftRow makes the exchange at once, and remove
 * undoes it, so each lift has to end with remove. In between, moveCopy and moveGap work
 * independently of each other. Level records are not touched here: the caller reads position() and
 * has to do so before remove, which takes the gap out of the list.
 */
import type { LogicalViewport } from '../../runtime/logical-viewport';
import { EDITOR_MAX_WORLD_LEVELS } from '../document/limits';

/**
 * The pointer must pass a neighbour's middle by more than this. With a middle at 175 the gap moves
 * up below 171, so a trembling hand doesn't make it jump back and forth.
 */
const HYSTERESIS_PX = 4;
const SLIDE_THRESHOLD_PX = 0.5;
/**
 * After this time the sliding class comes off, which would cut short any longer transition.
 */
const SLIDE_CLEAN_UP_MS = 170;

export interface LiftedRowDeps
  extends Pick<LogicalViewport, 'rectToRenderedBodyRect' | 'clientToRenderedBodyPoint'> {
  document: Document;
  window: Pick<Window, 'getComputedStyle' | 'setTimeout' | 'clearTimeout'>;
  getBodyTransformInfo(): { scale: number };
  lockDragCloneGeometry(source: HTMLElement, clone: HTMLElement, options: { lockChildren: boolean }): void;
  setDragBoxSize(element: HTMLElement, width: number, height: number): void;
}

/** A row taken out of the level list: a copy under the pointer, and a gap where it would land. */
export interface LiftedRow {
  moveCopy(clientX: number, clientY: number): void;
  moveGap(clientY: number): void;
  /** The gap's position; -1 once a render of the list has removed it. */
  position(): number;
  remove(): void;
}

function copyStyles(deps: LiftedRowDeps, from: Element, to: HTMLElement, properties: string[]): void {
  const computed = deps.window.getComputedStyle(from);
  for (const property of properties) to.style.setProperty(property, computed.getPropertyValue(property));
}

/**
 * The gap carries the row's class so that slots() counts it, and the placeholder class by which
 * isLevelListInHand notices a drag.
 */
function makeGap(deps: LiftedRowDeps, row: HTMLElement): HTMLElement {
  const { width, height } = deps.rectToRenderedBodyRect(row.getBoundingClientRect());
  const gap = deps.document.createElement('div');
  gap.className = 'editor-level-item tree-drag-placeholder';
  deps.setDragBoxSize(gap, width, height);
  copyStyles(deps, row, gap, ['margin', 'border-radius']);
  return gap;
}

/** It leaves the list's styles behind, so it takes along how the row looks at this moment. */
function makeCopy(deps: LiftedRowDeps, row: HTMLElement): HTMLElement {
  const { width, height } = deps.rectToRenderedBodyRect(row.getBoundingClientRect());
  const copy = row.cloneNode(true) as HTMLElement;
  deps.lockDragCloneGeometry(row, copy, { lockChildren: false });
  deps.setDragBoxSize(copy, width, height);
  copy.classList.add('tree-drag-image');
  // A deep clone has the same elements in the same order, so original and copy are paired by
  // index.
  const sources = [row, ...row.querySelectorAll('*')];
  [copy, ...copy.querySelectorAll<HTMLElement>('*')].forEach((part, index) => {
    part.style.visibility = 'visible';
    copyStyles(deps, sources[index] ?? row, part, ['color', 'font-weight', 'text-shadow']);
  });
  copyStyles(deps, row, copy, ['background', 'border', 'border-radius', 'box-shadow']);
  for (const button of copy.querySelectorAll('button')) button.disabled = true;
  return copy;
}

/**
 * Takes a position counted from 0 and shows it from 1. The gap has no number element and is
 * skipped.
 */
function showNumber(row: Element, position: number): void {
  row.querySelector('.editor-level-num')?.replaceChildren(String(position + 1));
}

export function liftRow(
  deps: LiftedRowDeps,
  list: HTMLElement,
  row: HTMLElement,
  press: PointerEvent,
): LiftedRow {
  // Everything is measured before the row leaves the document, since a detached element has no
  // layout.
  const corner = deps.rectToRenderedBodyRect(row.getBoundingClientRect());
  const grab = deps.clientToRenderedBodyPoint(press.clientX, press.clientY);
  const gap = makeGap(deps, row);
  const copy = makeCopy(deps, row);
  // Rows still sliding, each with the timer that will end its slide.
  const slides = new Map<HTMLElement, number>();

  const slots = () => [...list.querySelectorAll<HTMLElement>('.editor-level-item')];
  const position = () => slots().indexOf(gap);

  function renumber(): void {
    slots().forEach(showNumber);
    showNumber(copy, position());
  }

  function endSlide(slot: HTMLElement): void {
    deps.window.clearTimeout(slides.get(slot));
    slides.delete(slot);
    slot.classList.remove('tree-reorder-animating');
    slot.style.transform = '';
  }

  /** Plays the slot's move from where it was seen last. */
  function slide(slot: HTMLElement, seenAt: number): void {
    if (Math.abs(seenAt - slot.getBoundingClientRect().top) < SLIDE_THRESHOLD_PX) return;
    endSlide(slot);
    // Measured again, because endSlide has removed any running shift. A row seen at 150 and now at
    // 200 starts at -50; with the body at scale 0.5 that takes -100 of its own pixels.
    const shift = (seenAt - slot.getBoundingClientRect().top) / (deps.getBodyTransformInfo().scale || 1);
    slot.style.transform = `translateY(${shift}px)`;
    // The shift must be laid out before the transition takes it back.
    slot.getBoundingClientRect();
    slot.classList.add('tree-reorder-animating');
    slot.style.transform = '';
    slides.set(
      slot,
      deps.window.setTimeout(() => endSlide(slot), SLIDE_CLEAN_UP_MS),
    );
  }

  // Moves the gap past one neighbour at most, and answers whether it did.
  function stepGap(y: number): boolean {
    const below = (slot: Element) => {
      const { top, height } = slot.getBoundingClientRect();
      return y - (top + height / 2);
    };
    const { nextElementSibling: next, previousElementSibling: previous } = gap;
    if (next && below(next) > HYSTERESIS_PX) next.after(gap);
    else if (previous && below(previous) < -HYSTERESIS_PX) previous.before(gap);
    else return false;
    return true;
  }

  row.replaceWith(gap);
  deps.document.body.append(copy);
  renumber();

  return {
    moveCopy(clientX, clientY) {
      // The sum is not finite if either coordinate isn't. An event at exactly 0,0 is also passed
      // over, and the copy stays where it was.
      if (!Number.isFinite(clientX + clientY) || (clientX === 0 && clientY === 0)) return;
      const { x, y } = deps.clientToRenderedBodyPoint(clientX, clientY);
      copy.style.left = `${corner.left + x - grab.x}px`;
      copy.style.top = `${corner.top + y - grab.y}px`;
    },
    moveGap(clientY) {
      const seen = slots().map((slot) => ({ slot, top: slot.getBoundingClientRect().top }));
      let steps = 0;
      // A fast pointer can pass several rows in one event. The bound ends the loop even if the
      // measurements kept sending the gap to and fro.
      while (steps <= EDITOR_MAX_WORLD_LEVELS && stepGap(clientY)) steps += 1;
      if (steps === 0) return;
      renumber();
      for (const { slot, top } of seen) slide(slot, top);
    },
    position,
    remove() {
      for (const slot of slides.keys()) endSlide(slot);
      // Once a render has removed the gap, the list has been drawn anew and the old row must stay
      // out.
      if (gap.parentNode) gap.replaceWith(row);
      copy.remove();
    },
  };
}
