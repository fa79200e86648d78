/** The place of a card in its row, in the row's own pixels. */
export interface CardPlace {
  article: HTMLElement;
  left: number;
  top: number;
  width: number;
}

/** Where every card lay, by its key, and how the row stood around them. */
export interface RowPlaces {
  cards: ReadonlyMap<string, CardPlace>;
  scrollLeft: number;
  row: { left: number; top: number; width: number; height: number };
}

export interface PauseCardsMotion {
  readonly active: boolean;
  /** Lets the cards that stay slide to their places, and those that are gone shrink away. */
  animateChanges(scroller: HTMLElement, before: RowPlaces): void;
  /** Puts everything where it belongs at once. */
  stop(): void;
}

const TIMING: KeyframeAnimationOptions = { duration: 320, easing: 'cubic-bezier(.2,.7,.2,1)' };

export const cardArticles = (scroller: HTMLElement): HTMLElement[] => [
  ...scroller.querySelectorAll<HTMLElement>('.pause-active-card'),
];

/** The scroller is the articles' offset parent: neither its scrolling nor the page's scale counts. */
export function readRowPlaces(scroller: HTMLElement): RowPlaces {
  const cards = new Map<string, CardPlace>();
  for (const article of cardArticles(scroller)) {
    const { offsetLeft: left, offsetTop: top, offsetWidth: width } = article;
    cards.set(article.dataset.cardKey!, { article, left, top, width });
  }
  const { offsetLeft: left, offsetTop: top, offsetWidth: width, offsetHeight: height } = scroller;
  return { cards, scrollLeft: scroller.scrollLeft, row: { left, top, width, height } };
}

const pixels = (value: number): string => `${value}px`;

export function createPauseCardsMotion(onSettled: () => void): PauseCardsMotion {
  const running = new Map<Animation, () => void>();

  function play(element: HTMLElement, keyframes: Keyframe[], cleanUp: () => void = () => {}): void {
    // A headless page has no animations.
    const animation = element.animate?.(keyframes, TIMING);
    if (!animation) {
      cleanUp();
      return;
    }
    running.set(animation, cleanUp);
    animation.finished.then(
      () => {
        if (!running.delete(animation)) return;
        cleanUp();
        onSettled();
      },
      () => {},
    );
  }

  /** In a layer of its own, so that the card doesn't take part in the row's width and centring. */
  function shrinkAway(
    scroller: HTMLElement,
    { article, left, top, width }: CardPlace,
    { row, scrollLeft }: RowPlaces,
  ): void {
    const layer = scroller.ownerDocument.createElement('div');
    layer.className = 'pause-active-exit-layer';
    Object.assign(layer.style, {
      left: pixels(row.left),
      top: pixels(row.top),
      width: pixels(row.width),
      height: pixels(row.height),
    });
    article.classList.add('is-exiting');
    article.setAttribute('aria-hidden', 'true');
    Object.assign(article.style, { left: pixels(left - scrollLeft), top: pixels(top), width: pixels(width) });
    layer.append(article);
    scroller.parentElement?.append(layer);
    play(
      article,
      [
        { transform: 'scale(1)', opacity: 1 },
        { transform: 'scale(0.45)', opacity: 0 },
      ],
      () => layer.remove(),
    );
  }

  return {
    get active() {
      return running.size > 0;
    },
    animateChanges(scroller, before) {
      const now = readRowPlaces(scroller);
      for (const [key, place] of now.cards) {
        const old = before.cards.get(key);
        if (!old) continue;
        const x = old.left - place.left + now.scrollLeft - before.scrollLeft;
        const y = old.top - place.top;
        if (x === 0 && y === 0) continue;
        play(place.article, [{ transform: `translate(${x}px, ${y}px)` }, { transform: 'none' }]);
      }
      for (const [key, place] of before.cards) {
        if (!now.cards.has(key)) shrinkAway(scroller, place, before);
      }
    },
    stop() {
      const stopped = [...running];
      running.clear();
      for (const [animation, cleanUp] of stopped) {
        animation.cancel();
        cleanUp();
      }
    },
  };
}
