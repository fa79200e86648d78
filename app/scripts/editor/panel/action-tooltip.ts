/*
 * Runs the single floating tooltip for icon controls. Pointer and focus events, or the
 * controller's delayed reveal, lead to `show`, which fills and places the element and makes it
 * visible a frame later; `hide` undoes this. `target` is the state they share: it names the
 * control being described, and late callbacks and leave events are checked against it. `install`
 * attaches the listeners and `release` removes them, after which it can be installed again.
 */
import type { EdgeRect } from '../../runtime/logical-viewport';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { isInSight } from '../controls/elements';
import {
  type ActionTooltipPlace,
  type ActionTooltipSize,
  type ActionTooltipSurface,
  editorLevelActionPortalGeometry,
} from './action-tooltip-geometry';
import {
  ACTION_TOOLTIP_CONTROLS,
  type ControllerTooltipDeps,
  type ControllerTooltips,
  createControllerTooltips,
} from './controller-tooltips';

export interface EditorLevelActionTooltipDeps
  extends ControllerTooltipDeps,
    Omit<ActionTooltipSurface, 'document'>,
    Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame'> {
  readonly AbortSource: typeof AbortController;
  readonly window: Pick<Window, 'addEventListener'>;
  getComputedStyle(element: Element): CSSStyleDeclaration;
}

/** The one floating tooltip that names the controls whose meaning is only an icon. */
export interface EditorLevelActionTooltipView extends ControllerTooltips {
  geometry(targetClientRect: EdgeRect, size: ActionTooltipSize): ActionTooltipPlace;
  /** Follows the target, and hides when that is gone. */
  position(): void;
  show(element: HTMLElement | null | undefined): boolean;
  hide(): void;
  install(): void;
  release(): void;
  getTarget(): HTMLElement | null;
}

/**
 * Events can come from the document itself, which has no `closest`; the optional call then gives
 * null.
 */
const controlAt = ({ target }: Event) =>
  (target as Partial<Element> | null)?.closest?.<HTMLElement>(ACTION_TOOLTIP_CONTROLS) ?? null;

export function createEditorLevelActionTooltipView(
  deps: EditorLevelActionTooltipDeps,
): EditorLevelActionTooltipView {
  const { document } = deps;
  // `show` and `hide` are function declarations and therefore hoisted, so they can be passed on
  // before their place in the text.
  const controller = createControllerTooltips(deps, { show, hide });
  let target: HTMLElement | null = null;
  // Not null exactly while the listeners are installed.
  let listeners: AbortController | null = null;
  // The frame that is still to add the visible class, or null when none is pending.
  let showFrame: number | null = null;

  const findTooltip = () => document.getElementById('editor-level-action-portal-tooltip');
  const geometry = (rect: EdgeRect, size: ActionTooltipSize) =>
    editorLevelActionPortalGeometry(rect, size, deps);

  function cancelShowFrame(): void {
    if (showFrame !== null) deps.cancelFrame(showFrame);
    showFrame = null;
  }

  // Clears the target and the pending frame first, so that these are reset even when the tooltip
  // element is not in the page.
  function hide(): void {
    target = null;
    cancelShowFrame();
    const tooltip = findTooltip();
    if (!tooltip) return;
    tooltip.classList.remove('is-visible');
    tooltip.hidden = true;
    tooltip.setAttribute('aria-hidden', 'true');
  }

  function position(): void {
    const tooltip = findTooltip();
    if (!tooltip || tooltip.hidden) return;
    // A redraw can remove the control while its tooltip is up; there is then nothing left to
    // follow.
    if (!target?.isConnected) {
      hide();
      return;
    }
    // The tooltip's size is measured afresh on each call, because its text and so its width change
    // from control to control.
    const { left, top, arrowX, below } = geometry(target.getBoundingClientRect(), {
      width: tooltip.offsetWidth,
      height: tooltip.offsetHeight,
      placement: target.id === 'btn-editor-secret-mode' ? 'below' : 'above',
    });
    tooltip.classList.toggle('is-below', below);
    tooltip.style.left = `${Math.round(left)}px`;
    tooltip.style.top = `${Math.round(top)}px`;
    tooltip.style.setProperty('--editor-level-tooltip-arrow-x', `${Math.round(arrowX)}px`);
  }

  // Returns false, and leaves a tooltip that is already up alone, when the element is not an
  // action control or the tooltip is missing.
  function show(element: HTMLElement | null | undefined): boolean {
    const tooltip = findTooltip();
    if (!element?.matches(ACTION_TOOLTIP_CONTROLS) || !tooltip) return false;
    const screen = document.getElementById('editor-screen');
    // The accent is read from the editor screen's computed style and copied onto the tooltip. If
    // the value is empty, the tooltip keeps the accent it had.
    const accent = screen && deps.getComputedStyle(screen).getPropertyValue('--world-accent-rgb').trim();
    target = element;
    tooltip.textContent = element.getAttribute('aria-label') ?? '';
    if (accent) tooltip.style.setProperty('--editor-level-tooltip-accent-rgb', accent);
    // Has to come before `position`, which returns early for a hidden tooltip.
    tooltip.hidden = false;
    tooltip.setAttribute('aria-hidden', 'false');
    position();
    cancelShowFrame();
    // By the time the frame runs, another control may have become the target, or this one may have
    // left the page; the class is added only if neither happened.
    showFrame = deps.requestFrame(() => {
      showFrame = null;
      if (target === element && element.isConnected && !tooltip.hidden) tooltip.classList.add('is-visible');
    });
    return true;
  }

  /** A finger's tap gives the focus, too, and so does a dialog that closes: neither asks for a name that stays. */
  function onFocusIn(event: FocusEvent): void {
    const control = controlAt(event);
    if (control?.matches(':focus-visible')) show(control);
  }

  function onPointerOut(event: PointerEvent): void {
    // Leaving some other control must not take down the tooltip of the current target.
    if (!target || controlAt(event) !== target) return;
    // Moving onto a child of the control, such as its icon, also fires `pointerout` but does not
    // count as leaving. A null `relatedTarget`, as when the pointer leaves the window, does.
    // Visible keyboard focus keeps the tooltip up.
    if (!target.contains(event.relatedTarget as Node | null) && !target.matches(':focus-visible')) hide();
  }

  function onFocusOut(event: FocusEvent): void {
    if (!target || controlAt(event) !== target) return;
    // A finger leaves the control hovered, even one that a rename has just hidden.
    if (!target.matches(':hover') || !isInSight(target)) hide();
  }

  return {
    ...controller,
    geometry,
    position,
    show,
    hide,
    getTarget: () => target,

    install() {
      // A second call while installed does nothing, so no listener is doubled.
      if (listeners) return;
      listeners = new deps.AbortSource();
      const { signal } = listeners;
      // Over anything else `controlAt` gives null and `show` changes nothing; hiding is left to
      // the leave events.
      document.addEventListener('pointerover', (event) => show(controlAt(event)), { signal });
      document.addEventListener('focusin', onFocusIn, { signal });
      document.addEventListener('pointerout', onPointerOut, { signal });
      document.addEventListener('focusout', onFocusOut, { signal });
      // Scroll events of inner elements do not bubble, so they are caught in the capture phase.
      document.addEventListener('scroll', position, { signal, capture: true });
      deps.window.addEventListener('resize', position, { signal });
    },

    release() {
      // This also calls `hide`, which drops the target and any pending frame, so that nothing
      // fires after the release.
      controller.clearGamepad();
      listeners?.abort();
      listeners = null;
    },
  };
}
