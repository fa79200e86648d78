/*
 * Works out where the focus ring and the bubble go and writes the result to their styles. The
 * calculation is pure and takes plain boxes and sizes; the placing function measures the elements,
 * converts the target to the layer's coordinates and applies what comes back.
 */
import { clamp, type Edges, edgesWithin, type Size, sizeOf } from '../edges';
import type { EditorTutorialStep } from './steps';

const MARGIN = 16;
const GAP = 24;
const ARROW_INSET = 28;

type Framing = Pick<EditorTutorialStep, 'placement' | 'focusPad'>;

/** Everything in the layer's own pixels. */
export function tutorialLayout(target: Edges, { placement, focusPad }: Framing, layer: Size, bubble: Size) {
  const ring = {
    left: target.left - focusPad,
    top: target.top - focusPad,
    width: target.right - target.left + 2 * focusPad,
    height: target.bottom - target.top + 2 * focusPad,
  };
  const lastLeft = layer.width - bubble.width - MARGIN;
  const leftOn = { right: ring.left + ring.width + GAP, left: ring.left - GAP - bubble.width };
  const fits = { right: leftOn.right <= lastLeft, left: leftOn.left >= MARGIN };
  const other = placement === 'left' ? 'right' : 'left';
  // The preferred side gives way only if it lacks room and the other has it. For a target from 100
  // to 200 with pad 10 and a bubble 430 wide, left gives 90 - 24 - 430 = -364, so right at 234 is
  // used.
  const side = !fits[placement] && fits[other] ? other : placement;
  const middle = (target.top + target.bottom) / 2;
  const top = clamp(middle - bubble.height / 2, MARGIN, layer.height - bubble.height - MARGIN);
  // The arrow follows the target's middle, measured from the bubble's top, but keeps clear of its
  // corners.
  const arrowY = clamp(middle - top, ARROW_INSET, bubble.height - ARROW_INSET);
  return { ring, side, left: clamp(leftOn[side], MARGIN, lastLeft), top, arrowY };
}

/** Puts the ring round the step's target and the bubble beside it. Without a target both stay. */
export function placeTutorial(layer: HTMLElement, step: EditorTutorialStep): void {
  const focus = layer.querySelector<HTMLElement>('#editor-tutorial-focus');
  const bubble = layer.querySelector<HTMLElement>('#editor-tutorial-bubble');
  const target = step.target();
  if (!focus || !bubble || !target) return;
  const edges = edgesWithin(layer, target.getBoundingClientRect());
  const { ring, side, left, top, arrowY } = tutorialLayout(edges, step, sizeOf(layer), sizeOf(bubble));
  // The ring's keys double as CSS property names, so renaming one breaks the styling.
  for (const [name, value] of Object.entries(ring)) focus.style.setProperty(name, `${value}px`);
  focus.style.borderRadius = `${step.focusRadius}px`;
  bubble.dataset.placement = side;
  bubble.style.left = `${left}px`;
  bubble.style.top = `${top}px`;
  bubble.style.setProperty('--tutorial-arrow-y', `${arrowY}px`);
}
