import type { PadDirection } from '../../runtime/gamepad-layout';
import type { MenuRepeatPorts } from './ports';

const FIRST_REPEAT_MS = 260;
const REPEAT_MS = 145;
/** A control must lie further ahead than this to lie ahead at all. */
const LEAST_ADVANCE_PX = 2;

const SLIDER = 'input[type="range"]';
/** Of two on the same line, the nearer one. */
const ALONG_LINE = 0.01;

/** How long the focus rests on something before its tooltip shows. */
export const TOOLTIP_DELAY_MS = 500;

/** One step along one axis; right and down are positive. */
export interface Step {
  dx: number;
  dy: number;
}

export function resetRepeat(clock: MenuRepeatPorts): void {
  clock.setMenuDirKey('');
  clock.setMenuRepeatAt(0);
}

/** Whether the direction held under this key acts in this frame. If so, its next turn is booked. */
export function takeTurn(clock: MenuRepeatPorts, key: string, now: number): boolean {
  const isFirst = key !== clock.getMenuDirKey();
  if (!isFirst && now < clock.getMenuRepeatAt()) return false;
  clock.setMenuDirKey(key);
  clock.setMenuRepeatAt(now + (isFirst ? FIRST_REPEAT_MS : REPEAT_MS));
  return true;
}

/** The step that the left stick or the d-pad takes in this frame; a diagonal goes sideways. */
export function dueStep(clock: MenuRepeatPorts, { dx, dy }: PadDirection, now: number): Step | null {
  if (!dx && !dy) {
    resetRepeat(clock);
    return null;
  }
  return takeTurn(clock, `${dx},${dy}`, now) ? { dx, dy: dx ? 0 : dy } : null;
}

/** What each pixel off the line of a step costs, and each one by which that exceeds the way ahead. */
export interface DetourWeights {
  cross: number;
  excess: number;
}

function centreOf(element: Element): { x: number; y: number } {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

/** The candidate that lies most nearly in the step's direction; the earlier one of two that are as good. */
export function nearestAhead(
  start: HTMLElement,
  candidates: readonly HTMLElement[],
  { dx, dy }: Step,
  weights: DetourWeights,
): HTMLElement | null {
  const from = centreOf(start);
  let best: HTMLElement | null = null;
  let bestScore = Infinity;
  for (const candidate of candidates) {
    const { x, y } = centreOf(candidate);
    const ahead = dx ? (x - from.x) * Math.sign(dx) : (y - from.y) * Math.sign(dy);
    if (ahead <= LEAST_ADVANCE_PX) continue;
    const aside = Math.abs(dx ? y - from.y : x - from.x);
    // A slider has its line to itself: no step up or down goes past it. A step up doesn't go past the buttons of a
    // title, either; for one down, those of the next section would come before the rest of this one.
    const fillsLine = !dx && candidate.matches(dy < 0 ? `${SLIDER}, .cfg-section-head button` : SLIDER);
    const cross = fillsLine ? aside * ALONG_LINE : aside;
    const score = ahead + weights.cross * cross + weights.excess * Math.max(0, cross - ahead);
    if (score < bestScore) [best, bestScore] = [candidate, score];
  }
  return best;
}
