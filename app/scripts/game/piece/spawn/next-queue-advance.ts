import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';

const ADVANCE: KeyframeAnimationOptions = { duration: 1000, easing: 'cubic-bezier(.22, .82, .24, 1)' };
/** Between two entries of the row. */
const GAP = 5;
/** How far a standard symbol stands above the row. */
const STANDARD_LIFT = -2;

/** The entries as they stood before the queue was drawn anew. */
export interface NextQueueSnapshot {
  places: EntryPlace[];
  /** A copy of the piece that is entering the board. */
  consumed: HTMLElement | null;
}

interface EntryPlace {
  left: number;
  top: number;
  width: number;
  height: number;
  opacity: string;
}

export type QueueWindow = Pick<RuntimeWindow, 'getComputedStyle' | 'matchMedia'>;

const entriesOf = (panel: HTMLElement): HTMLElement[] => [
  ...panel.querySelectorAll<HTMLElement>('.next-piece:not(.next-piece-exit)'),
];

// The offsets ignore transforms: neither the scaled stage nor a slide under way gets into them.
const placeOf = (entry: HTMLElement, window: QueueWindow): EntryPlace => ({
  left: entry.offsetLeft,
  top: entry.offsetTop,
  width: entry.offsetWidth,
  height: entry.offsetHeight,
  opacity: window.getComputedStyle(entry).opacity,
});

const centerOf = ({ left, width }: EntryPlace): number => left + width / 2;

/** The way from an entry's place to that of its neighbour on the right, or out of the row. */
const stepBetween = (from: EntryPlace | undefined, to: EntryPlace | undefined, alone: EntryPlace): number =>
  from && to ? centerOf(to) - centerOf(from) : alone.width + GAP;

const liftOf = (entry: HTMLElement): number =>
  entry.classList.contains('next-standard') ? STANDARD_LIFT : 0;

const shifted = (x: number, entry: HTMLElement): string => `translate(${x}px, ${liftOf(entry)}px)`;

/** Null when nothing is to move: a headless game has no animations, and some players want none. */
export function captureNextQueue(
  panel: HTMLElement,
  window: QueueWindow | null | undefined,
): NextQueueSnapshot | null {
  if (!window || typeof panel.animate !== 'function') return null;
  if (window.matchMedia('(prefers-reduced-motion: reduce)').matches) return null;
  const entries = entriesOf(panel);
  return {
    places: entries.map((entry) => placeOf(entry, window)),
    consumed: (entries.at(-1)?.cloneNode(true) as HTMLElement | undefined) ?? null,
  };
}

/** Lets a copy of the consumed piece leave on the right. */
function slideOut(panel: HTMLElement, entry: HTMLElement, places: readonly EntryPlace[]): void {
  const place = places.at(-1) as EntryPlace;
  entry.classList.add('next-piece-exit');
  Object.assign(entry.style, {
    position: 'absolute',
    left: `${place.left}px`,
    top: `${place.top}px`,
    width: `${place.width}px`,
    height: `${place.height}px`,
    margin: '0',
    pointerEvents: 'none',
    zIndex: '5',
  });
  panel.append(entry);
  const step = stepBetween(places.at(-2), places.at(-1), place);
  const leaving = entry.animate(
    [
      { transform: shifted(0, entry), opacity: place.opacity },
      { transform: shifted(step, entry), opacity: 0 },
    ],
    { ...ADVANCE, fill: 'forwards' },
  );
  const remove = (): void => entry.remove();
  leaving.finished.then(remove, remove);
}

/** Moves the row on by one piece: it was drawn as it will stand, and every entry slides there. */
export function advanceNextQueue(
  panel: HTMLElement,
  { places: before, consumed }: NextQueueSnapshot,
  window: QueueWindow,
): void {
  const entries = entriesOf(panel);
  if (!consumed || entries.length !== before.length) return;
  const after = entries.map((entry) => placeOf(entry, window));
  entries.forEach((entry, index) => {
    const inPlace = shifted(0, entry);
    if (index > 0) {
      const from = shifted(centerOf(before[index - 1]) - centerOf(after[index]), entry);
      entry.animate([{ transform: from }, { transform: inPlace }], ADVANCE);
      return;
    }
    const from = shifted(-stepBetween(after[0], after[1], after[0]), entry);
    entry.animate(
      [
        { transform: from, opacity: 0 },
        { transform: inPlace, opacity: after[0].opacity },
      ],
      ADVANCE,
    );
  });
  slideOut(panel, consumed, before);
}
