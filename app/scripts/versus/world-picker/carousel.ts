/** Where the cards of the worlds stand, and how far a drag turns them. */

const SCALES = [1, 0.76, 0.56];
const OPACITIES = [1, 0.48, 0.16];
const FASTEST_FLICK_PX_PER_MS = 1.5;
const FLICK_CARRIES_MS = 130;
/** A pointer that has rested this long throws nothing. */
const FLICK_FADES_MS = 90;
const MOST_STEPS = 3;

const within = (value: number, limit: number) => Math.min(limit, Math.max(-limit, value));

/** How many places a card stands from the selected one, the short way round. */
export function circularOffset(index: number, selectedIndex: number, count: number): number {
  const offset = index - selectedIndex;
  return Math.abs(offset) > count / 2 ? offset - Math.sign(offset) * count : offset;
}

export function positionCard(card: HTMLElement, offset: number): void {
  const distance = Math.abs(offset);
  card.style.setProperty('--world-slot', String(offset));
  card.style.setProperty('--world-distance', String(distance));
  card.style.setProperty('--world-scale', String(SCALES[Math.min(distance, 2)]));
  card.style.setProperty('--world-opacity', String(OPACITIES[distance] ?? 0));
  card.style.zIndex = String(20 - Math.min(distance, 10));
  card.classList.toggle('is-cover-visible', distance <= 2);
}

/** A drag to the right turns backwards. */
export function dragSteps(movement: number, velocity: number, restedMs: number, stepWidth: number): number {
  const flick = restedMs < FLICK_FADES_MS ? within(velocity, FASTEST_FLICK_PX_PER_MS) * FLICK_CARRIES_MS : 0;
  return within(Math.round(-(movement + flick) / stepWidth), MOST_STEPS) || 0;
}
