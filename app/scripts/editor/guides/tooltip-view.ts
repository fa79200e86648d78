/*
 * Opens, places and fades out one tooltip element that is looked up by id on each use. The slider
 * it is open for, one timer and one frame handle are the shared state: showing and hiding first
 * cancel whatever is pending, so an earlier hide cannot close a tooltip that was just reopened.
 * Refreshing cancels nothing. Texts come from the render callback, and the onShow and onHide hooks
 * let a caller run something alongside.
 */
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import { edgesWithin } from '../edges';
import { clamp, finiteOr } from './numbers';

const VISIBLE = 'is-visible';
const FADE_MS = 160;
const SLIDER_GAP = 13;
const SCREEN_MARGIN = 14;
const ARROW_INSET = 18;
const DEFAULT_THUMB_SIZE = 22;

export interface GuideTimers {
  setTimer(action: () => void, delayMs: number): TimerHandle;
  clearTimer(handle: TimerHandle | null): void;
}

export interface SliderTooltipPage extends GuideTimers {
  document: Document;
  computedStyle(element: Element): Pick<CSSStyleDeclaration, 'getPropertyValue'>;
  requestFrame(action: () => void): number;
  cancelFrame(handle: number): void;
}

export interface SliderTooltipOptions extends SliderTooltipPage {
  id: string;
  onShow?(input: HTMLInputElement): void;
  onHide?(): void;
}

export interface TooltipHideOptions {
  /** Without the fade. */
  immediate?: boolean;
  /** A show within so many milliseconds keeps it open. */
  delay?: number;
}

type TooltipRender = (tooltip: HTMLElement, input: HTMLInputElement) => void;

/** A tooltip that follows a slider's thumb. */
export interface EditorSliderTooltipView {
  /** False when the page lacks the tooltip. */
  show(input: HTMLInputElement, render: TooltipRender): boolean;
  /** Brings it up to date where it is open. A hide that is due still comes. */
  refresh(render: TooltipRender): void;
  hide(options?: TooltipHideOptions): void;
  position(input?: HTMLInputElement | null): void;
  /** The slider that it is open for. */
  target(): HTMLInputElement | null;
  release(): void;
}

/**
 * Empty min and max attributes count as 0 and 100, and a range without width gives 0 instead of a
 * division by zero.
 */
function filledShare(input: HTMLInputElement): number {
  const min = Number(input.min || 0);
  const max = Number(input.max || 100);
  return max > min ? clamp((Number(input.value) - min) / (max - min), 0, 1) : 0;
}

export function createEditorSliderTooltipView(options: SliderTooltipOptions): EditorSliderTooltipView {
  const { document, id } = options;
  let target: HTMLInputElement | null = null;
  /** Of the delay, and then of the fade. */
  let timer: TimerHandle | null = null;
  // Of the frame that adds the visible class.
  let frame: number | null = null;

  function cancelPending(): void {
    if (timer !== null) options.clearTimer(timer);
    if (frame !== null) options.cancelFrame(frame);
    timer = frame = null;
  }

  function position(input = target): void {
    const screen = document.getElementById('editor-screen');
    const tooltip = document.getElementById(id);
    // A hidden tooltip is skipped, since it has no size to measure; show therefore unhides it
    // before placing it.
    if (!input?.isConnected || !screen || !tooltip || tooltip.hidden) return;

    const slider = edgesWithin(screen, input.getBoundingClientRect());
    const track = slider.right - slider.left;
    const styledThumb = Number.parseFloat(
      options.computedStyle(input).getPropertyValue('--slider-thumb-size'),
    );
    const thumb = clamp(finiteOr(styledThumb, DEFAULT_THUMB_SIZE), 0, track);
    // The thumb's centre travels the track less one thumb width. With a track of 222, a thumb of
    // 22 and a half-filled slider it lies 11 + 0.5 × 200 = 111 from the left end.
    const thumbX = slider.left + thumb / 2 + filledShare(input) * (track - thumb);

    const { offsetWidth: width, offsetHeight: height } = tooltip;
    const above = slider.top - height - SLIDER_GAP;
    const fitsAbove = above >= SCREEN_MARGIN;
    // Goes below the slider when the space above would leave less than the margin.
    const top = fitsAbove ? above : slider.bottom + SLIDER_GAP;
    const left = clamp(thumbX - width / 2, SCREEN_MARGIN, screen.offsetWidth - width - SCREEN_MARGIN);
    tooltip.dataset.placement = fitsAbove ? 'above' : 'below';
    tooltip.style.left = `${left}px`;
    tooltip.style.top = `${clamp(top, SCREEN_MARGIN, screen.offsetHeight - height - SCREEN_MARGIN)}px`;
    // Near a screen edge the tooltip stops while the thumb goes on, so the arrow shifts within the
    // tooltip to keep pointing at it, short of the corners.
    tooltip.style.setProperty(
      '--speed-tooltip-arrow-x',
      `${clamp(thumbX - left, ARROW_INSET, width - ARROW_INSET)}px`,
    );
  }

  const show: EditorSliderTooltipView['show'] = (input, render) => {
    cancelPending();
    const tooltip = document.getElementById(id);
    // Becomes null when the page lacks the tooltip, so nothing counts as open.
    target = tooltip && input;
    if (!tooltip) return false;
    render(tooltip, input);
    tooltip.hidden = false;
    tooltip.setAttribute('aria-hidden', 'false');
    options.onShow?.(input);
    position();
    // The class waits for a frame, so that a transition can start from the unhidden but not yet
    // visible state.
    frame = options.requestFrame(() => tooltip.classList.add(VISIBLE));
    return true;
  };

  function refresh(render: TooltipRender): void {
    const tooltip = document.getElementById(id);
    if (!target || !tooltip) return;
    render(tooltip, target);
    // Runs on refresh as well, so an onShow hook must bear being called repeatedly without an
    // onHide between.
    options.onShow?.(target);
    position();
  }

  function close(immediate: boolean): void {
    // Cleared before the fade begins, so a refresh during the fade does nothing.
    target = null;
    options.onHide?.();
    const tooltip = document.getElementById(id);
    if (!tooltip) return;
    tooltip.classList.remove(VISIBLE);
    tooltip.setAttribute('aria-hidden', 'true');
    const takeAway = (): void => {
      tooltip.hidden = true;
    };
    // Hidden only once the fade is over; a show in the meantime cancels this timer.
    if (immediate) takeAway();
    else timer = options.setTimer(takeAway, FADE_MS);
  }

  function hide({ immediate = false, delay = 0 }: TooltipHideOptions = {}): void {
    cancelPending();
    // Until the delay ends the slider remains the target and refreshes still work. The same
    // variable then holds the fade timer, as the delay's own has run out.
    if (delay > 0) timer = options.setTimer(() => close(immediate), delay);
    else close(immediate);
  }

  return { show, refresh, hide, position, target: () => target, release: () => hide({ immediate: true }) };
}
