/*
 * Shows a card exchange as pictures laid over the page. Both directions take their stack from
 * `viewerLayout`, placed above the rival's board, and move each picture by its distance from where
 * it was placed. The sender's stack stands, then shrinks into the board; the receiver's cards fly
 * from the popover to the stack, hold and fade. The steps are awaited in turn, and a false from
 * any of them ends the sequence, so a released transfer plays no further sound or movement.
 */
import type { ExchangedCard } from '../../../game/cards/card-exchange-model';
import { clamp } from '../../../rules/numbers';
import type { BodyPoint, EdgeRect } from '../../../runtime/logical-viewport';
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
  rectAround,
} from '../page-effects';

const CARD_CLASS = 'versus-card-exchange-card';
const LOWEST_LAYER = 49;
const POPOVER_CARD_WIDTH = 134;

export interface VersusCardExchangeViewDeps extends EffectPage {
  logicalWidth: number;
  logicalHeight: number;
  /** Empty for a card without a picture. */
  cardAsset(id: string): string | undefined;
  playBlup(direction: BlupDirection): void;
  staggerMs: number;
  moveMs: number;
  stackHoldMs: number;
  fadeMs: number;
}

/** A stack of cards above the rival's board. */
export interface CardStackLayout {
  width: number;
  /** The last card lies lowest. */
  points: BodyPoint[];
  /** What swallows the cards that are given away. */
  target: EdgeRect;
}

/** The animations answer false when their effects were released meanwhile. */
export interface VersusCardExchangeView {
  /** What one transfer has on the page. */
  open(): PageEffects;
  viewerLayout(count: number): CardStackLayout;
  /** The player's cards stand in a stack, then the rival's board draws them in. */
  animateSender(effects: PageEffects, cards: readonly ExchangedCard[]): Promise<boolean>;
  /** The rival's cards leave the popover, or the screen rectangle given, fan out into a stack and fade. */
  animateReceiver(
    effects: PageEffects,
    cards: readonly ExchangedCard[],
    popover: Element | null | undefined,
    sourceRect?: EdgeRect | null,
  ): Promise<boolean>;
  clearStrays(): void;
}

/**
 * Waits for all of them, even if one was broken off. An empty list counts as ended.
 */
const allEnded = async (animations: Promise<boolean>[]) => (await Promise.all(animations)).every(Boolean);

export function createVersusCardExchangeView(deps: VersusCardExchangeViewDeps): VersusCardExchangeView {
  const { document, logicalWidth, logicalHeight } = deps;

  function viewerLayout(count: number): CardStackLayout {
    const view = bodyRectOf(deps, document.getElementById('versus-opponent'));
    // A board 300 wide gives cards of 108; one of 200 would give 72 and is raised to 92. Without a
    // board on the page 300 is assumed.
    const width = Math.round(clamp(0.36 * (view?.width ?? 300), 92, 132));
    // Spreads the stack over about 92 px: 2 cards stand 14 apart, 8 about 13, and from 15 on the
    // step stays at 7, so the stack grows taller. A single card has no use for the step.
    const step = count > 1 ? clamp(92 / (count - 1), 7, 14) : 12;
    const x = view ? centerOf(view).x : 0.82 * logicalWidth;
    const bottom = view ? view.top - 12 - width / 2 : 0.28 * logicalHeight;
    // Three cards stand at -1.4, 0 and 1.4 px from the middle, and at 28, 14 and 0 px above the
    // lowest point.
    return {
      width,
      points: Array.from({ length: count }, (_, index) => ({
        x: x + (index - (count - 1) / 2) * 1.4,
        y: bottom - (count - 1 - index) * step,
      })),
      target: view ?? rectAround({ x, y: bottom + width + 110 }, 160, 220),
    };
  }

  function createImage(effects: PageEffects, card: ExchangedCard, at: BodyPoint, width: number) {
    const src = deps.cardAsset(card.id);
    if (!src) return null;
    const image = createPicture(document, CARD_CLASS, src);
    image.style.width = `${width}px`;
    // Counted before this picture is placed: the first gets layer 49, and later ones lie above it
    // as the set grows.
    image.style.zIndex = String(LOWEST_LAYER + effects.elements.size);
    return effects.place(image, at);
  }

  function startOf(popover: Element | null | undefined, sourceRect?: EdgeRect | null): EdgeRect {
    const shown =
      sourceRect ?? popover?.querySelector('.versus-attack-popover-card')?.getBoundingClientRect();
    const rect = shown && deps.rectToBodyRect(shown);
    // A hidden element can measure zero. The fallback in the middle of the screen also keeps the
    // receiver's scale from dividing by a width of 0.
    return rect && rect.width > 0 && rect.height > 0
      ? rect
      : rectAround({ x: logicalWidth / 2, y: logicalHeight / 2 }, POPOVER_CARD_WIDTH);
  }

  return {
    viewerLayout,
    open: () => createPageEffects(deps),

    async animateSender(effects, cards) {
      if (cards.length === 0) return true;
      const { width, points, target } = viewerLayout(cards.length);
      // Cards without a picture stay in the list as null, so an index still fits both `images` and
      // `points`.
      const images = cards.map((card, index) => createImage(effects, card, points[index], width));
      deps.playBlup('out');
      if (!(await effects.wait(deps.stackHoldMs))) return false;

      return allEnded(
        images.flatMap((image, index) => {
          if (!image) return [];
          const dx = centerOf(target).x - points[index].x;
          // Aims at 38 % of the board's height, a little above its middle.
          const dy = target.top + 0.38 * target.height - points[index].y;
          return effects.playOnce(
            image,
            [
              { transform: pose(0, 0, 1), filter: glow(1), opacity: 1 },
              {
                transform: pose(0.22 * dx, 0.18 * dy, 0.97),
                filter: glow(1.16),
                opacity: 0.96,
                offset: 0.28,
              },
              { transform: pose(dx, dy, 0.08), filter: glow(2.1, 3), opacity: 0 },
            ],
            { duration: deps.moveMs, easing: 'cubic-bezier(.5,.06,.86,.34)' },
          );
        }),
      );
    },

    async animateReceiver(effects, cards, popover, sourceRect) {
      const start = startOf(popover, sourceRect);
      const from = centerOf(start);
      const { width, points } = viewerLayout(cards.length);
      // The picture is placed at the popover's width and only scaled: from 134 to a stack width of
      // 108 is about 0.81.
      const scale = width / start.width;
      const flights = cards.flatMap((card, index) => {
        const image = createImage(effects, card, from, start.width);
        // The point is chosen by the card's own index, but cards without a picture drop out, so
        // the delays below have no gaps.
        return image ? [{ image, dx: points[index].x - from.x, dy: points[index].y - from.y }] : [];
      });
      popover?.classList.add('is-card-exchange-transfer');

      // Each card starts one stagger after the one before. Halfway the scale is kept at 0.78 or
      // more and then raised by 8 %, so a card that ends small still looks large in flight.
      const fanOut = flights.map(({ image, dx, dy }, index) =>
        effects.play(
          image,
          [
            { transform: pose(0, 0, 1), filter: glow(1.35) },
            {
              transform: pose(0.58 * dx, 0.42 * dy, Math.max(scale, 0.78) * 1.08),
              filter: glow(1.65),
              offset: 0.58,
            },
            { transform: pose(dx, dy, scale), filter: glow(1) },
          ],
          { duration: deps.moveMs, delay: index * deps.staggerMs, easing: 'cubic-bezier(.18,.82,.22,1)' },
        ),
      );
      // The stack has to be complete before the sound and the hold; the same pictures are then
      // used again for the fade.
      if (!(await allEnded(fanOut))) return false;
      deps.playBlup('in');
      if (!(await effects.wait(deps.stackHoldMs))) return false;

      return allEnded(
        flights.map(({ image, dx, dy }) =>
          effects.playOnce(
            image,
            [
              { transform: pose(dx, dy, scale), filter: glow(1), opacity: 1 },
              { transform: pose(dx, dy - 38, scale * 0.9), filter: glow(1.7, 4), opacity: 0 },
            ],
            { duration: deps.fadeMs, easing: 'cubic-bezier(.32,0,.72,.32)' },
          ),
        ),
      );
    },

    clearStrays() {
      // Searches the whole document by class, so it also finds pictures that no open transfer
      // holds.
      for (const image of document.querySelectorAll(`.${CARD_CLASS}`)) image.remove();
    },
  };
}
