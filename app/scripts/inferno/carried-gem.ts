import type { EdgeRect } from '../runtime/logical-viewport';
import type { InfernoStoryViewDeps } from './ending/story-view-types';

const FLIGHT_MS = 850;
const CARD_FLIGHT_MS = 900;
const FLIGHT_EASING = 'cubic-bezier(.22,.78,.2,1)';

/** On the page's surface, by its middle. */
interface GemPlace {
  x: number;
  y: number;
  width: number;
  height: number;
}

export type GemBox = Pick<EdgeRect, 'left' | 'top' | 'width' | 'height'>;

/** The boss's gem on its way to the player: one element from the board to the reward and to the gem card. */
export interface CarriedGem {
  /** Takes it off the boss and answers where it is; false when it isn't in the page. */
  capture(image: HTMLElement): GemBox | false;
  /** Puts it in the place of the picture in the reward's notice. */
  handToReward(icon: HTMLElement): void;
  /** Flies it into the slot, where it stays if `isWanted` still holds. False without a gem. */
  flyInto(slot: HTMLElement, isWanted: () => boolean): boolean;
  cancelFlight(): void;
  drop(): void;
}

const placeOf = ({ left, top, width, height }: GemBox): GemPlace => ({
  x: left + width / 2,
  y: top + height / 2,
  width,
  height,
});

const styleOf = ({ x, y, width, height }: GemPlace) => ({
  left: `${x}px`,
  top: `${y}px`,
  width: `${width}px`,
  height: `${height}px`,
});

export function createCarriedGem({
  document,
  rectToBodyRect,
}: Pick<InfernoStoryViewDeps, 'document' | 'rectToBodyRect'>): CarriedGem {
  let gem: HTMLElement | null = null;
  /** Where it is inside the reward's notice. */
  let reward: GemPlace | null = null;
  let flight: Animation | null = null;

  const rectOf = (element: HTMLElement): EdgeRect => rectToBodyRect(element.getBoundingClientRect());

  /** A turning picture measures larger than it is. */
  function measureAtRest(image: HTMLElement): EdgeRect {
    image.style.animation = 'none';
    const rect = rectOf(image);
    image.style.animation = '';
    return rect;
  }

  function place(element: HTMLElement, at: GemPlace): void {
    Object.assign(element.style, styleOf(at));
  }

  function unplace(element: HTMLElement): void {
    Object.assign(element.style, { left: '', top: '', width: '', height: '' });
  }

  function cancelFlight(): void {
    if (flight) flight.onfinish = null;
    flight?.cancel();
    flight = null;
  }

  function fly(
    element: HTMLElement,
    from: GemPlace,
    to: GemPlace,
    done: () => void,
    duration = FLIGHT_MS,
  ): void {
    cancelFlight();
    place(element, to);
    if (!element.animate) {
      done();
      return;
    }
    const timing: KeyframeAnimationOptions = { duration, easing: FLIGHT_EASING, fill: 'backwards' };
    flight = element.animate([styleOf(from), styleOf(to)], timing);
    flight.onfinish = () => {
      flight = null;
      done();
    };
  }

  function drop(): void {
    cancelFlight();
    gem?.remove();
    gem = null;
    reward = null;
  }

  return {
    capture(image) {
      if (!image?.isConnected) return false;
      drop();
      const { left, top, width, height } = measureAtRest(image);
      const box = { left, top, width, height };
      image.className = 'inferno-final-gem';
      place(image, placeOf(box));
      document.body.append(image);
      gem = image;
      return box;
    },

    handToReward(icon) {
      const notice = icon?.isConnected ? icon.closest<HTMLElement>('.floating-text') : null;
      const stage = notice?.closest<HTMLElement>('#stage');
      if (!gem || !notice || !stage) return;
      const { left, top } = rectOf(stage);
      const noticeTop = Number.parseFloat(notice.style.top) || 0;
      reward = {
        x: left + (Number.parseFloat(notice.style.left) || 0),
        y: top + noticeTop - notice.offsetHeight / 2 + icon.offsetTop + icon.offsetHeight / 2,
        width: icon.offsetWidth,
        height: icon.offsetHeight,
      };
      gem.className = 'floating-pickup-icon inferno-reward-gem-core';
      unplace(gem);
      icon.replaceWith(gem);
    },

    flyInto(slot, isWanted) {
      const element = gem;
      if (!element) return false;
      const from = reward ?? placeOf(measureAtRest(element));
      element.className = 'inferno-final-gem is-flying';
      document.body.append(element);
      const settle = (): void => {
        if (!isWanted()) return;
        element.className = 'inferno-gem-art';
        unplace(element);
        slot.append(element);
      };
      fly(element, from, placeOf(rectOf(slot)), settle, CARD_FLIGHT_MS);
      return true;
    },

    cancelFlight,
    drop,
  };
}
