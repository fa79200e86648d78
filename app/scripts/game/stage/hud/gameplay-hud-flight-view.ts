import { type Camera, Vector3 } from 'three';
import { clamp } from '../../../rules/numbers';
import type { BodyPoint } from '../../../runtime/logical-viewport';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { createLossCount } from './gameplay-hud-loss-count';

/** The number fades in and rises above its origin. */
export const SCORE_FLIGHT_RISE_MS = 300;
export const SCORE_FLIGHT_HOLD_MS = 100;
export const SCORE_FLIGHT_TRAVEL_MS = 500;
export const HUD_FLIGHT_DESTINATION_FADE_MS = 150;

const DEFAULT_FONT_SIZE = 28;
const HELD_FONT_SIZE = 46;
/** How far above its point a held number stands, in scene units. */
const HELD_LIFT = 1;

export interface HudFlightOptions {
  /** The HUD element that keeps the value. */
  targetId: string;
  className?: string;
  text?: string;
  eventFontSize?: number;
  /** Scene units from the origin to the end of the rise. */
  riseWorldY?: number;
  /** Whether the number takes the target's colours as well as its font. */
  copyTargetPaint?: boolean;
  /** The number has reached the target. Called once at most, and never for a run that is over. */
  onArrive?: () => void;
}

export interface HeldNumberOptions extends Pick<HudFlightOptions, 'targetId' | 'className'> {
  eventFontSize?: number;
}

/** A number parked above a tile while its points are drained. */
export interface HeldNumber {
  readonly element: HTMLElement;
  follow(worldX: number, worldY: number): void;
  update(text: string): void;
  /** Counts to the amount; settles when it is there or another count has taken over. */
  updateAmount(amount: number, locale: string): Promise<void>;
  cancel(): void;
  /** Sends the number to its target once its count is done. */
  fly(onArrive?: () => void, getWorldPosition?: () => BodyPoint | null | undefined): HTMLElement | null;
}

export interface HudFlightViewDeps {
  document: Document;
  getCamera(): Camera | null | undefined;
  clientToRenderedBodyPoint(clientX: number, clientY: number): BodyPoint;
  /** Rises when a run is reset or left: what started before must not credit the next one. */
  getGeneration(): number;
}

export interface HudFlightView {
  /** Null in a document without a window, where the award arrives at once. */
  show(value: unknown, worldX: number, worldY: number, options: HudFlightOptions): HTMLElement | null;
  hold(worldX: number, worldY: number, options: HeldNumberOptions): HeldNumber | null;
  scoreEventFontSize(points: unknown): number;
  timeEventFontSize(seconds: unknown): number;
  release(): void;
  /** Numbers in flight; parked ones don't count. */
  activeCount(): number;
}

const finiteOr = (value: number | undefined, fallback: number): number =>
  value !== undefined && Number.isFinite(value) ? value : fallback;

/** 28 px at 40 points, 62 px at 25,000. */
export function scoreEventFontSize(points: unknown): number {
  const amount = clamp(Math.abs(Number(points)) || 0, 40, 25_000);
  return DEFAULT_FONT_SIZE + (34 * Math.log(amount / 40)) / Math.log(625);
}

/** 28 px at a minute, 38 px at two. */
export function timeEventFontSize(seconds: unknown): number {
  return DEFAULT_FONT_SIZE + (clamp(Math.abs(Number(seconds)) || 0, 60, 120) - 60) / 6;
}

/** A number whose middle is moved away from its origin. */
const placed = (x: number, y: number, scale: number): string =>
  `translate(-50%, -50%) translate(${x}px, ${y}px) scale(${scale})`;

/** True when the animation ran to its end. */
async function played(
  element: HTMLElement,
  keyframes: Keyframe[],
  timing: KeyframeAnimationOptions,
): Promise<boolean> {
  try {
    await element.animate(keyframes, { fill: 'forwards', ...timing }).finished;
    return true;
  } catch {
    return false;
  }
}

export function createHudFlightView(deps: HudFlightViewDeps): HudFlightView {
  const { document } = deps;
  const live = new Set<HTMLElement>();
  const parked = new Set<HTMLElement>();
  const projected = new Vector3();

  function bodyPoint(worldX: number, worldY: number): BodyPoint {
    const camera = deps.getCamera();
    const canvas = document.getElementById('game-canvas')?.getBoundingClientRect();
    if (camera && canvas?.width && canvas.height) {
      projected.set(worldX, worldY, 0).project(camera);
      return deps.clientToRenderedBodyPoint(
        canvas.left + ((projected.x + 1) / 2) * canvas.width,
        canvas.top + ((1 - projected.y) / 2) * canvas.height,
      );
    }
    const stage = document.getElementById('stage')?.getBoundingClientRect();
    if (!stage) return deps.clientToRenderedBodyPoint(0, 0);
    return deps.clientToRenderedBodyPoint(stage.left + stage.width / 2, stage.top + stage.height / 2);
  }

  function moveTo(element: HTMLElement, { x, y }: BodyPoint): void {
    element.style.left = `${x}px`;
    element.style.top = `${y}px`;
  }

  function createNumber(
    view: RuntimeWindow,
    at: BodyPoint,
    options: HudFlightOptions,
    fontSize: number,
    parent: HTMLElement = document.body,
  ) {
    const element = document.createElement('span');
    element.className = `score-fly score-flight-award ${options.className ?? ''}`.trim();
    element.textContent = options.text ?? '';
    element.style.fontSize = `${fontSize}px`;
    moveTo(element, at);
    const target = document.getElementById(options.targetId);
    if (target) {
      const { fontFamily, fontWeight, letterSpacing, backgroundImage, filter } =
        view.getComputedStyle(target);
      Object.assign(element.style, { fontFamily, fontWeight, letterSpacing });
      if (options.copyTargetPaint ?? true) {
        // The style sheet lets a kind of award overrule them.
        element.style.setProperty('--target-paint', backgroundImage);
        element.style.setProperty('--target-filter', filter);
      }
    }
    parent.append(element);
    live.add(element);
    return element;
  }

  function discard(element: HTMLElement): void {
    element.remove();
    live.delete(element);
    parked.delete(element);
  }

  /** The right to call `onArrive`: once, and only while the run is the same. */
  function claim(onArrive?: () => void) {
    const generation = deps.getGeneration();
    let delivered = false;
    const current = (): boolean => deps.getGeneration() === generation;
    return {
      current,
      deliver() {
        if (delivered || !current()) return;
        delivered = true;
        onArrive?.();
      },
    };
  }
  type Claim = ReturnType<typeof claim>;

  /** From where the number stands to its target, there delivered and faded out. */
  async function travel(
    view: RuntimeWindow,
    element: HTMLElement,
    targetId: string,
    start: BodyPoint,
    award: Claim,
  ): Promise<void> {
    const target = document.getElementById(targetId);
    if (!target) {
      discard(element);
      award.deliver();
      return;
    }
    const box = target.getBoundingClientRect();
    const goal = deps.clientToRenderedBodyPoint(box.left + box.width / 2, box.top + box.height / 2);
    const toX = goal.x - Number.parseFloat(element.style.left);
    const toY = goal.y - Number.parseFloat(element.style.top);
    const ownSize = Number.parseFloat(element.style.fontSize) || DEFAULT_FONT_SIZE;
    const goalSize = Number.parseFloat(view.getComputedStyle(target).fontSize) || ownSize;
    const scale = goalSize / ownSize;
    const frames = [0, 0.36, 0.76, 1].map((share) => ({
      offset: share,
      opacity: 1,
      transform: placed(
        start.x + (toX - start.x) * share,
        start.y + (toY - start.y) * share,
        1 + (scale - 1) * share,
      ),
    }));
    element.classList.add('score-flight-travelling');
    const arrived = await played(element, frames, {
      duration: SCORE_FLIGHT_TRAVEL_MS,
      easing: 'cubic-bezier(.25, .35, .45, .95)',
    });
    award.deliver();
    if (arrived && element.isConnected && award.current()) {
      await played(element, [{ opacity: 1 }, { opacity: 0 }], {
        duration: HUD_FLIGHT_DESTINATION_FADE_MS,
        easing: 'ease-out',
      });
    }
  }

  async function riseAndTravel(
    view: RuntimeWindow,
    element: HTMLElement,
    rise: BodyPoint,
    targetId: string,
    award: Claim,
  ): Promise<void> {
    // The caller gets the element before anything moves.
    await null;
    if (!award.current() || !element.isConnected) return;
    const size = Number.parseFloat(element.style.fontSize);
    const risen = await played(
      element,
      [
        { opacity: 0, transform: placed(0, 0, 1 / size) },
        { offset: 0.32, opacity: 1, transform: placed(rise.x * 0.35, rise.y * 0.35, 0.58) },
        { opacity: 1, transform: placed(rise.x, rise.y, 1) },
      ],
      { duration: SCORE_FLIGHT_RISE_MS, easing: 'cubic-bezier(.16, 1, .3, 1)' },
    );
    if (risen) await new Promise((done) => view.setTimeout(done, SCORE_FLIGHT_HOLD_MS));
    if (!award.current()) return;
    if (!risen || !element.isConnected) award.deliver();
    else await travel(view, element, targetId, rise, award);
  }

  const view = (): RuntimeWindow | null => document.defaultView as RuntimeWindow | null;

  return {
    scoreEventFontSize,
    timeEventFontSize,
    activeCount: () => live.size - parked.size,

    show(_value, worldX, worldY, options) {
      const window = view();
      if (!window) {
        options.onArrive?.();
        return null;
      }
      const origin = bodyPoint(worldX, worldY);
      const top = bodyPoint(worldX, worldY + (options.riseWorldY ?? 1));
      const fontSize = Math.max(1, finiteOr(options.eventFontSize, DEFAULT_FONT_SIZE));
      const element = createNumber(window, origin, options, fontSize);
      const rise = { x: top.x - origin.x, y: top.y - origin.y };
      void riseAndTravel(window, element, rise, options.targetId, claim(options.onArrive)).finally(() =>
        discard(element),
      );
      return element;
    },

    hold(worldX, worldY, { targetId, className = '', eventFontSize = HELD_FONT_SIZE }) {
      const window = view();
      if (!window) return null;
      const element = createNumber(
        window,
        bodyPoint(worldX, worldY + HELD_LIFT),
        { targetId, className: `${className} score-flight-held`.trim(), copyTargetPaint: false },
        eventFontSize,
        // As large as the page, but below whatever opens over the board.
        document.getElementById('stage') ?? undefined,
      );
      parked.add(element);
      const generation = deps.getGeneration();
      const count = createLossCount(element, window);
      let settled = false;

      async function leave(award: Claim, getWorldPosition?: () => BodyPoint | null | undefined) {
        await count.done();
        if (!award.current() || !element.isConnected) return;
        element.classList.remove('score-flight-held');
        // From here on over the HUD.
        document.body.append(element);
        const from = getWorldPosition?.();
        if (from) moveTo(element, bodyPoint(from.x, from.y + HELD_LIFT));
        await travel(window!, element, targetId, { x: 0, y: 0 }, award);
      }

      return {
        element,
        update: count.show,
        updateAmount: count.countTo,
        follow(x, y) {
          if (!settled && element.isConnected) moveTo(element, bodyPoint(x, y + HELD_LIFT));
        },
        cancel() {
          settled = true;
          count.stop();
          discard(element);
        },
        fly(onArrive, getWorldPosition) {
          if (settled || deps.getGeneration() !== generation || !element.isConnected) return null;
          settled = true;
          parked.delete(element);
          void leave(claim(onArrive), getWorldPosition).finally(() => discard(element));
          return element;
        },
      };
    },

    release() {
      for (const element of live) {
        for (const animation of element.getAnimations?.() ?? []) animation.cancel();
        element.remove();
      }
      live.clear();
      parked.clear();
    },
  };
}
