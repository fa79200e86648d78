/*
 * Connects the parameter fields and their stepper buttons with the level draft. Typing and
 * stepping both end in write, which stores a valid value, while the level list is redrawn only
 * once a value is committed. A held stepper repeats through a chain of timeouts, and the one
 * shared hold is what every way of letting go must clear. The listeners hang on the desk's signal
 * and go with it.
 */
import type { EditorDesk } from './editor-desk';
import type { LevelParameter } from './editor-draft';

const HOLD_MS = 350;
const REPEAT_MS = 75;

export interface ParameterInputs {
  /** Writes every input into the level; or points at the first invalid one, and answers false. */
  commitSettings(): boolean;
  /** Lets go of a held stepper. */
  endHold(): void;
}

/** Answers whether the value moved. */
function stepInput(input: HTMLInputElement, by: number): boolean {
  // An empty field counts as 0, so with a min of 1 a step down gives -1, which is clamped to 1. At
  // a limit the value stays as it was, and the answer is false.
  const before = input.value;
  const next = Math.round(Number(before)) + by;
  input.value = String(Math.max(Number(input.min), Math.min(Number(input.max), next)));
  return input.value !== before;
}

export function installParameterInputs(desk: EditorDesk): ParameterInputs {
  const { window, document, view, draft, signal } = desk;
  const inputs = view.findAll<HTMLInputElement>('[data-setting]');
  let held: { input: HTMLInputElement; timer?: number } | null = null;

  function write(input: HTMLInputElement): void {
    // An invalid value stays in the field and leaves the draft alone, but the actions are
    // refreshed all the same.
    if (input.validity.valid && desk.isAdmin())
      draft.change(() => draft.setParameter(input.dataset.setting as LevelParameter, Number(input.value)));
    desk.refreshActions();
  }

  function drawCommitted(input: HTMLInputElement): void {
    if (input.validity.valid) desk.drawing.levelList();
  }

  function commit(input: HTMLInputElement): void {
    write(input);
    drawCommitted(input);
  }

  function dropHold(): void {
    window.clearTimeout(held?.timer);
    held = null;
  }

  function endHold(): void {
    // The hold is cleared before the commit, so when lostpointercapture follows pointerup, the
    // second call finds nothing to commit.
    const input = held?.input;
    dropHold();
    if (input) commit(input);
  }

  function installStepper(stepper: HTMLElement, input: HTMLInputElement): void {
    const by = Number(stepper.dataset.settingStep);

    // Steps at once, then after 350 ms, then every 75 ms: at 0, 350, 425, 500 and so on.
    function stepHeld(nextInMs: number): void {
      // The button may have left the page, or the rights may have gone, since the timer was set.
      if (!stepper.isConnected || !desk.isAdmin()) endHold();
      // At a limit the repeating ends, but the hold stays, so letting go still commits the value.
      if (!held || !stepInput(input, by)) return;
      write(input);
      held.timer = window.setTimeout(() => stepHeld(REPEAT_MS), nextInMs);
    }

    function hold(event: PointerEvent): void {
      if (event.button !== 0 || !desk.isAdmin()) return;
      event.preventDefault();
      // Stops the timer of an earlier hold, which would otherwise go on stepping its own input
      // beside this one.
      dropHold();
      input.focus({ preventScroll: true });
      // With the capture, the stepper hears of the release even if the pointer has moved off it.
      stepper.setPointerCapture(event.pointerId);
      held = { input };
      stepHeld(HOLD_MS);
    }

    function stepWithoutPointer({ detail }: MouseEvent): void {
      // A click by pointer has a detail above 0 and was already handled on pointerdown; one from
      // the keyboard or a script has 0.
      if (detail > 0 || !desk.isAdmin()) return;
      stepInput(input, by);
      commit(input);
      input.focus({ preventScroll: true });
    }

    stepper.addEventListener('pointerdown', hold, { signal });
    stepper.addEventListener('click', stepWithoutPointer, { signal });
    for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'])
      stepper.addEventListener(type, endHold, { signal });
  }

  for (const input of inputs) {
    input.addEventListener('input', () => write(input), { signal });
    // Already written. It comes while the focus is on its way to the next control, which must get it.
    input.addEventListener('change', () => drawCommitted(input), { signal });
    for (const stepper of input.parentElement!.querySelectorAll('button')) installStepper(stepper, input);
  }
  window.addEventListener('blur', endHold, { signal });
  document.addEventListener('visibilitychange', () => document.hidden && endHold(), { signal });

  return {
    endHold,
    commitSettings() {
      // Validity is settled before the first write, so one bad field keeps all of them from being
      // written.
      const invalid = desk.invalidInput();
      if (invalid) return invalid.reportValidity();
      inputs.forEach(write);
      return true;
    },
  };
}
