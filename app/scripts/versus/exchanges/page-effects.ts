import type { BodyPoint, EdgeRect, LogicalViewport } from '../../runtime/logical-viewport';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';

export type EffectTimers = Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>;

/** What a view needs to show something on the page. */
export interface EffectPage extends EffectTimers, Pick<LogicalViewport, 'rectToBodyRect'> {
  document: Document;
}

export interface Motion {
  duration: number;
  easing: string;
  delay?: number;
  /** Both ends are held unless said otherwise. */
  fill?: FillMode;
}

/** The elements, animations and timers of a passing effect, which all end together. */
export interface PageEffects {
  readonly elements: ReadonlySet<HTMLElement>;
  /** Puts an element on the body. Its style sheet says which of its points lies at `at`. */
  place<Placed extends HTMLElement>(element: Placed, at: BodyPoint): Placed;
  remove(element: HTMLElement): void;
  /** True after the time, false when released before. */
  wait(ms: number): Promise<boolean>;
  after(ms: number, run: () => void): void;
  /** True at its end, false when cut short. Where elements can't move, it only takes its time. */
  play(element: Element, frames: Keyframe[], motion: Motion): Promise<boolean>;
  /** Plays, and removes the element afterwards. */
  playOnce(element: HTMLElement, frames: Keyframe[], motion: Motion): Promise<boolean>;
  release(): void;
}

export const centerOf = ({ left, top, width, height }: EdgeRect): BodyPoint => ({
  x: left + width / 2,
  y: top + height / 2,
});

export const rectAround = ({ x, y }: BodyPoint, width: number, height = width): EdgeRect => ({
  left: x - width / 2,
  top: y - height / 2,
  right: x + width / 2,
  bottom: y + height / 2,
  width,
  height,
});

/** Null for an element that is missing or takes no room. */
export function bodyRectOf(
  page: Pick<EffectPage, 'rectToBodyRect'>,
  element: Element | null | undefined,
): EdgeRect | null {
  const rect = element && page.rectToBodyRect(element.getBoundingClientRect());
  return rect && rect.width > 0 && rect.height > 0 ? rect : null;
}

export const pose = (x: number, y: number, scale: number, degrees = 0): string =>
  `translate(${x}px, ${y}px) scale(${scale}) rotate(${degrees}deg)`;

export const glow = (brightness: number, blur = 0): string => `brightness(${brightness}) blur(${blur}px)`;

export function createPicture(document: Document, className: string, src: string): HTMLImageElement {
  return Object.assign(document.createElement('img'), { className, src, alt: '', draggable: false });
}

export function sizeTo(element: HTMLElement, { width, height }: Pick<EdgeRect, 'width' | 'height'>): void {
  element.style.width = `${width}px`;
  element.style.height = `${height}px`;
}

/** Sets a class so that its animation starts anew. */
export function restartClass(element: Element, className: string): void {
  element.classList.remove(className);
  element.getBoundingClientRect();
  element.classList.add(className);
}

export function createPageEffects(page: Omit<EffectPage, 'rectToBodyRect'>): PageEffects {
  const elements = new Set<HTMLElement>();
  const animations = new Set<Animation>();
  const timers = new Map<TimerHandle, (() => void) | undefined>();

  function after(ms: number, run: () => void, onRelease?: () => void): void {
    const timer = page.startTimeout(
      () => {
        timers.delete(timer);
        run();
      },
      Math.max(0, ms),
    );
    timers.set(timer, onRelease);
  }

  const wait = (ms: number) =>
    new Promise<boolean>((resolve) =>
      after(
        ms,
        () => resolve(true),
        () => resolve(false),
      ),
    );

  function remove(element: HTMLElement): void {
    elements.delete(element);
    element.remove();
  }

  function play(element: Element, frames: Keyframe[], motion: Motion): Promise<boolean> {
    // A bot's document has no window, and an animation in it never ends.
    const canMove = page.document.defaultView && typeof element.animate === 'function';
    if (!canMove) return wait((motion.delay ?? 0) + motion.duration);
    const animation = element.animate(frames, { fill: 'both', ...motion });
    animations.add(animation);
    return animation.finished.then(
      () => animations.delete(animation),
      () => {
        animations.delete(animation);
        return false;
      },
    );
  }

  return {
    elements,
    remove,
    wait,
    after,
    play,
    place(element, { x, y }) {
      element.style.left = `${x}px`;
      element.style.top = `${y}px`;
      page.document.body.append(element);
      elements.add(element);
      return element;
    },
    playOnce: (element, frames, motion) => play(element, frames, motion).finally(() => remove(element)),
    release() {
      for (const animation of animations) animation.cancel();
      animations.clear();
      for (const [timer, onRelease] of timers) {
        page.cancelTimeout(timer);
        onRelease?.();
      }
      timers.clear();
      for (const element of elements) remove(element);
    },
  };
}
