import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import { isInSight } from '../controls/elements';

export const ACTION_TOOLTIP_CONTROLS = '.editor-level-action-tooltip';

const DELAY_MS = 500;
const VISIBLE = 'editor-gamepad-tooltip-visible';
const MODAL_FOCUS = '.editor-gamepad-modal-focus';
const CONTROLLER_FOCUS = `.editor-gamepad-focus, ${MODAL_FOCUS}`;
/** The style sheet draws these controls' tooltips in place. */
const BUILT_IN =
  '.ed-board-tool-btn:not(.play), .ed-world-settings-icon, .editor-back-tooltip, .editor-cols-handle';

type HideOptions = { immediate: boolean };

export interface ControllerTooltipDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  getControlInputSource(): string;
  tutorialIsOpen(): boolean;
  showSpeedTooltip(slider: HTMLInputElement): void;
  showVarietyTooltip(slider: HTMLInputElement): void;
  showTimeTooltip(slider: HTMLInputElement): void;
  hideSpeedTooltip(options: HideOptions): void;
  hideVarietyTooltip(options: HideOptions): void;
  hideTimeTooltip(options: HideOptions): void;
  showWorldAssetHelp(button: HTMLElement): void;
  hideWorldAssetHelp(options: HideOptions): void;
  getWorldAssetHelpTarget(): Element | null;
}

/** A controller passes over many controls on its way, so it gets a tooltip only where it rests. */
export interface ControllerTooltips {
  /** False when the control has no tooltip, or the tutorial is open. */
  scheduleGamepad(element: HTMLElement | null | undefined, delayMs?: number): boolean;
  /** Cancels the wait, and hides whatever a controller's focus has brought up. */
  clearGamepad(): void;
}

export function createControllerTooltips(
  deps: ControllerTooltipDeps,
  actionTooltip: { show(element: HTMLElement): unknown; hide(): void },
): ControllerTooltips {
  let timer: TimerHandle | null = null;

  function revealerOf(element: HTMLElement): (() => unknown) | null {
    const slider = element as HTMLInputElement;
    if (element.id === 'cfg-fall-ms') return () => deps.showSpeedTooltip(slider);
    if (element.id === 'cfg-max-types') return () => deps.showVarietyTooltip(slider);
    if (element.id === 'cfg-time-sec') return () => deps.showTimeTooltip(slider);
    if (element.matches('.cw-asset-help-btn')) return () => deps.showWorldAssetHelp(element);
    if (element.matches(ACTION_TOOLTIP_CONTROLS)) return () => actionTooltip.show(element);
    return element.matches(BUILT_IN) ? () => element.classList.add(VISIBLE) : null;
  }

  function clearGamepad(): void {
    if (timer !== null) deps.cancelTimeout(timer);
    timer = null;
    for (const control of deps.document.querySelectorAll(`#editor-screen .${VISIBLE}`))
      control.classList.remove(VISIBLE);
    actionTooltip.hide();
    deps.hideSpeedTooltip({ immediate: true });
    deps.hideVarietyTooltip({ immediate: true });
    deps.hideTimeTooltip({ immediate: true });
    if (deps.getWorldAssetHelpTarget()?.matches(MODAL_FOCUS)) deps.hideWorldAssetHelp({ immediate: true });
  }

  return {
    clearGamepad,

    scheduleGamepad(element, delayMs = DELAY_MS) {
      if (deps.getControlInputSource() !== 'gamepad') {
        // What the keyboard's focus has brought up at once stays while keys are pressed there.
        if (element && element === deps.document.activeElement) actionTooltip.show(element);
        return false;
      }
      clearGamepad();
      if (!element || deps.tutorialIsOpen()) return false;
      const reveal = revealerOf(element);
      if (!reveal) return false;
      timer = deps.startTimeout(
        () => {
          timer = null;
          // Its own press may have hidden it, as a rename does.
          const isThere = element.matches(CONTROLLER_FOCUS) && isInSight(element);
          if (isThere && deps.getControlInputSource() === 'gamepad') reveal();
        },
        Math.max(0, delayMs),
      );
      return true;
    },
  };
}
