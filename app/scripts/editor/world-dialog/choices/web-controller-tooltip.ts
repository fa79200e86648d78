import type {
  WebControllerTooltip,
  WebControllerTooltipDeps,
} from '../../../input/gamepad/editor-controller-types';

import { buildElement } from '../../build-element';

const MARGIN = 14;
const GAP = 13;
const SHOWN_MS = 3000;
const FADE_MS = 220;

/** Tells a controller's user to take the mouse where a file is needed and only the system's dialog can give one. */
export function createWebControllerTooltip(
  deps: WebControllerTooltipDeps,
): WebControllerTooltip & { release(): void } {
  const { document, window } = deps;
  /** Dismisses the tooltip while it is shown, and removes it once it has faded. */
  let timer: number | undefined;

  const findTooltip = () => document.getElementById('cw-web-controller-tooltip');

  /** It belongs to the page: more than one dialog asks for files. */
  function mountTooltip(): HTMLElement {
    const attributes = { id: 'cw-web-controller-tooltip', role: 'status', 'aria-live': 'polite' };
    const tooltip = buildElement(document, 'div', attributes);
    document.body.append(tooltip);
    return tooltip;
  }

  function cancelTimer(): void {
    if (timer !== undefined) window.clearTimeout(timer);
    timer = undefined;
  }

  /** The controller's mark has gone on to another control, perhaps on another page of the dialog. */
  const leave = () => hide();

  function hide({ immediate = false } = {}): void {
    cancelTimer();
    document.removeEventListener('qv-modal-scroll', leave);
    const tooltip = findTooltip();
    if (!tooltip) return;
    tooltip.classList.remove('is-visible');
    if (immediate) tooltip.remove();
    else timer = window.setTimeout(() => hide({ immediate: true }), FADE_MS);
  }

  function place(tooltip: HTMLElement, origin: Element): void {
    Object.assign(tooltip.style, { left: `${MARGIN}px`, top: `${MARGIN}px` });
    const anchor = deps.rectToBodyRect(origin.getBoundingClientRect());
    const { width, height } = deps.rectToBodyRect(tooltip.getBoundingClientRect());
    const { offsetWidth, offsetHeight } = document.body;
    const left = Math.min(offsetWidth - width - MARGIN, anchor.left + anchor.width / 2 - width / 2);
    const above = anchor.top - height - GAP;
    const top = above < MARGIN ? Math.min(offsetHeight - height - MARGIN, anchor.bottom + GAP) : above;
    tooltip.style.left = `${Math.max(MARGIN, Math.round(left))}px`;
    tooltip.style.top = `${Math.max(MARGIN, Math.round(top))}px`;
  }

  return {
    show(origin) {
      if (deps.hasNativeFileBrowser() || !origin) return false;
      cancelTimer();
      const tooltip = findTooltip() ?? mountTooltip();
      tooltip.textContent = deps.translate('createWorld.webControllerMouseRequired');
      tooltip.classList.remove('is-visible');
      place(tooltip, origin);
      tooltip.classList.add('is-visible');
      document.addEventListener('qv-modal-scroll', leave);
      timer = window.setTimeout(() => hide(), SHOWN_MS);
      return true;
    },
    hide,
    release: () => hide({ immediate: true }),
  };
}
