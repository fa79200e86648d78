/*
 * Moves one selection through the settings, held as a row index and a control index that keys,
 * pointer and controller share. Rows and controls are read from the page afresh at each use, so
 * the indices are clamped to what is displayed now. Moves end in syncKeyboardFocus(), which puts
 * the marks on the page and, if asked, the focus. Keys arrive through listeners that live from
 * mount() to unmount(), while the controller depends on the caller passing each frame to
 * handleGamepad(). A held slider has its own timing in `hold`, used by keys and controller alike.
 */
import { consumeKey, hasModifier, isConfirmKey } from '../runtime/dialog-keys';
import {
  type AxisDirection,
  type ButtonTest,
  gamepadPrimaryAxis,
  PAD_BUTTON,
} from '../runtime/gamepad-layout';
import { NO_SLIDER_HOLD, type SliderHold, sliderRepeatMs, sliderStepMs } from './slider-hold';

/** The controller in menus. The direction held is one for all of them, so that one press repeats once. */
export interface SettingsGamepad {
  buttonEdge: ButtonTest;
  buttonPressed: ButtonTest;
  axisDir: AxisDirection;
  /**
   * An empty `dirKey` means no direction is held; `repeatAt` is the time from which the held one
   * acts again.
   */
  getRepeat(): { dirKey: string; repeatAt: number };
  setRepeat(dirKey: string, repeatAt: number): void;
  /** The guide button. */
  onHome(): void;
}

export interface SettingsNavigationDeps {
  document: Document;
  computedStyle(element: Element): CSSStyleDeclaration;
  /** Milliseconds of the frame clock. */
  now(): number;
  playMoveSound(): void;
  isPublicNameEditing(): boolean;
  savePublicNameEdit(): unknown;
  cancelPublicNameEdit(): void;
  gamepad: SettingsGamepad;
  statistics: { isOpen(): boolean };
}

/** One selected row and control, which keys, pointer and controller all move. */
export interface SettingsNavigation {
  readonly rowIndex: number;
  readonly controlIndex: number;
  readonly sliderHold: Readonly<SliderHold>;
  /** The keys work while it is mounted. */
  mount(): void;
  unmount(): void;
  reset(): void;
  rows(): HTMLElement[];
  controlsForRow(row: Element | undefined): HTMLElement[];
  moveRow(index: number, options?: { focus?: boolean }): void;
  moveControl(direction: number, now?: number): void;
  activate(): void;
  resetSliderHold(): void;
  syncKeyboardFocus(options?: { focus?: boolean; pointer?: boolean }): void;
  /** For a row whose controls have changed: the marked one stays selected, or one that is there now. */
  followControls(): void;
  syncPointer(element: Element): void;
  /** True when the screen takes the frame's input. */
  handleGamepad(pad: Gamepad, now: number): boolean;
}

/**
 * A direction held from 0 acts at 0, 260, 420 and 580 ms. On a slider the intervals after the
 * first come from sliderRepeatMs() instead.
 */
const FIRST_REPEAT_MS = 260;
const REPEAT_MS = 160;

const ROW_MARK = 'settings-row-selected';
const CONTROL_MARK = 'settings-keyboard-focus';
const POINTER_MARK = 'settings-pointer-navigation';

/**
 * An empty list gives 0, not -1, so callers must still check that there is an element at the
 * index.
 */
const clamp = (index: number, length: number): number => Math.max(0, Math.min(index, length - 1));

const isSlider = (control: HTMLElement | undefined): control is HTMLInputElement =>
  control?.classList.contains('settings-slider') ?? false;

export function createSettingsNavigation(deps: SettingsNavigationDeps): SettingsNavigation {
  const { document, gamepad, statistics } = deps;
  let rowIndex = 0;
  let controlIndex = 0;
  let hold: SliderHold = { ...NO_SLIDER_HOLD };
  let listeners: AbortController | null = null;

  const startScreen = () => document.getElementById('start-screen');
  const section = () => document.getElementById('settings-screen');
  /** The credits open over the settings; then these rest. */
  function isOpen(): boolean {
    const classes = startScreen()?.classList;
    return Boolean(classes?.contains('settings-open') && !classes.contains('credits-open'));
  }
  const isDisplayed = (element: HTMLElement) => element.getClientRects().length > 0;

  function rows(): HTMLElement[] {
    // While the settings are closed or covered by the credits there are no rows, which also stops
    // the moves that start from them.
    if (!isOpen()) return [];
    return [...(section()?.querySelectorAll<HTMLElement>('.settings-row') ?? [])].filter(isDisplayed);
  }

  // What is disabled or not displayed is left out, so an index refers to the controls usable now.
  // Visibility is checked separately because an invisible element still has client rects.
  function controlsForRow(row: Element | undefined): HTMLElement[] {
    const controls = row?.querySelectorAll<HTMLButtonElement | HTMLInputElement>('button, .settings-slider');
    return [...(controls ?? [])].filter(
      (control) =>
        !control.disabled && isDisplayed(control) && deps.computedStyle(control).visibility !== 'hidden',
    );
  }

  const currentControls = () => controlsForRow(rows()[rowIndex]);
  const resetSliderHold = () => {
    hold = { ...NO_SLIDER_HOLD };
  };

  function clearMark(name: string): void {
    for (const marked of section()?.querySelectorAll(`.${name}`) ?? []) marked.classList.remove(name);
  }

  // Clamps both indices, then redraws the marks from scratch. The pointer class is set even when
  // there are no rows. With `pointer` the row is marked but not the control, and focus moves only
  // on request.
  function syncKeyboardFocus({ focus = false, pointer = false } = {}): void {
    section()?.classList.toggle(POINTER_MARK, pointer);
    const all = rows();
    if (all.length === 0) return;
    rowIndex = clamp(rowIndex, all.length);
    clearMark(ROW_MARK);
    clearMark(CONTROL_MARK);
    const row = all[rowIndex]!;
    row.classList.add(ROW_MARK);
    const controls = controlsForRow(row);
    controlIndex = clamp(controlIndex, controls.length);
    const control = controls[controlIndex];
    // A row without controls stays selected, with control index 0.
    if (!control) return;
    if (!pointer) control.classList.add(CONTROL_MARK);
    // The browser would otherwise scroll the control into view by itself.
    if (focus) control.focus({ preventScroll: true });
  }

  function followControls(): void {
    const marked = section()?.querySelector<HTMLElement>(`.${CONTROL_MARK}`);
    if (!marked) return;
    // The mark, not the index, tells which control was selected: if a button appears before it,
    // index 0 becomes 1. If the marked one is gone, the old index is kept and clamped. This must
    // run before another sync moves the mark.
    const index = currentControls().indexOf(marked);
    if (index >= 0) controlIndex = index;
    syncKeyboardFocus();
  }

  function moveRow(index: number, { focus = true } = {}): void {
    const all = rows();
    if (all.length === 0) return;
    const before = rowIndex;
    rowIndex = clamp(index, all.length);
    const controls = controlsForRow(all[rowIndex]);
    const active = controls.findIndex((control) => control.classList.contains('active'));
    // A row is entered at its current choice; without one, findIndex gives -1 and the first
    // control is taken.
    controlIndex = Math.max(0, active);
    syncKeyboardFocus({ focus });
    // Pressing on at the first or last row changes nothing and stays silent.
    if (rowIndex !== before) deps.playMoveSound();
  }

  function stepSlider(slider: HTMLInputElement, direction: -1 | 1, now: number): void {
    // Another slider or the opposite direction starts a new hold. Its `lastStepAt` of 0 lets the
    // first step through without waiting.
    if (hold.id !== slider.id || hold.direction !== direction) {
      hold = { id: slider.id, direction, startedAt: now, lastStepAt: 0 };
    }
    // Key repeats can come faster than the slider should move. Those that are too early are
    // dropped without touching `lastStepAt`, so they don't delay the next step.
    if (hold.lastStepAt && now - hold.lastStepAt < sliderStepMs(hold, now)) return;
    hold.lastStepAt = now;
    // A missing or non-numeric step counts as 1, and smaller steps are raised to 1.
    const step = Math.max(1, Number(slider.step) || 1);
    const value = Number(slider.value) + step * direction;
    slider.value = String(Math.max(Number(slider.min || 0), Math.min(Number(slider.max || 100), value)));
    // Setting `value` from code fires no events, so both are sent for the listeners that apply the
    // volume and play the sound. They are sent at the ends of the range too, where the value stays
    // the same.
    slider.dispatchEvent(new Event('input', { bubbles: true }));
    slider.dispatchEvent(new Event('change', { bubbles: true }));
    syncKeyboardFocus({ focus: true });
  }

  function moveControl(towards: number, now = deps.now()): void {
    const controls = currentControls();
    if (controls.length === 0) return;
    // Only the sign counts, so each call moves by one. On a slider a direction of 0 does nothing.
    const direction = Math.sign(towards) as -1 | 0 | 1;
    const control = controls[clamp(controlIndex, controls.length)];
    if (isSlider(control)) {
      if (direction !== 0) stepSlider(control, direction, now);
      return;
    }
    resetSliderHold();
    controlIndex = clamp(controlIndex + direction, controls.length);
    syncKeyboardFocus({ focus: true });
  }

  function activate(): void {
    const controls = currentControls();
    const control = controls[clamp(controlIndex, controls.length)];
    if (!control || isSlider(control)) return;
    // The click runs its listeners at once and may change or close the screen; what follows
    // therefore reads the page again.
    control.click();
    if (statistics.isOpen()) return;
    // Another dialog that has opened keeps the focus.
    const focused = document.activeElement;
    const isElsewhere = focused !== null && focused !== document.body && !section()?.contains(focused);
    syncKeyboardFocus({ focus: !isElsewhere });
  }

  /** The name's own keys; true for every key that comes from its field. */
  function takeNameKey(event: KeyboardEvent): boolean {
    // The name itself is the edit field. Enter saves and Escape cancels; other keys are only kept
    // from further listeners, and their default action stays so that typing works.
    const field = document.getElementById('settings-session-name');
    if (!deps.isPublicNameEditing() || !field?.contains(event.target as Node | null)) return false;
    // While a word is being composed, both keys belong to it.
    const endsEdit = !event.isComposing && (event.key === 'Enter' || event.key === 'Escape');
    if (!endsEdit) event.stopImmediatePropagation();
    else {
      consumeKey(event);
      if (event.key === 'Enter') deps.savePublicNameEdit();
      else deps.cancelPublicNameEdit();
    }
    return true;
  }

  const moves: Readonly<Record<string, () => void>> = {
    ArrowUp: () => moveToRow(-1, true),
    ArrowDown: () => moveToRow(1, true),
    ArrowLeft: () => moveControl(-1),
    ArrowRight: () => moveControl(1),
  };

  function moveToRow(step: number, focus: boolean): void {
    // Leaving a row ends the hold, so a slider reached next starts at its slow pace.
    resetSliderHold();
    moveRow(rowIndex + step, { focus });
  }

  function pressKey(event: KeyboardEvent): void {
    const screen = startScreen();
    if (statistics.isOpen() || !isOpen() || !screen || screen.hidden || !isDisplayed(screen)) return;
    // The name field comes first, so that typing with a modifier is also kept to the field.
    if (takeNameKey(event) || hasModifier(event)) return;
    const move = moves[event.key];
    // Other keys pass on untouched, Tab among them.
    if (!move && !isConfirmKey(event)) return;
    consumeKey(event);
    // Arrows go on while held, but a held confirm key acts only once.
    if (move) move();
    else if (!event.repeat) {
      resetSliderHold();
      activate();
    }
  }

  /** Tab is the browser's: what it leads to is selected, so that the next key acts there. */
  function followTab(): void {
    for (const [at, row] of rows().entries()) {
      // If the focus is on none of the controls, the selection stays where it was. The browser has
      // already set the focus, so only the marks are drawn.
      const control = controlsForRow(row).indexOf(document.activeElement as HTMLElement);
      if (control < 0) continue;
      rowIndex = at;
      controlIndex = control;
      syncKeyboardFocus();
    }
  }

  function releaseKey({ key }: KeyboardEvent): void {
    // Without this reset, a quick second tap in the same direction could fall within the step
    // interval and be dropped.
    if (key === 'ArrowLeft' || key === 'ArrowRight') resetSliderHold();
    else if (key === 'Tab' && !statistics.isOpen()) followTab();
  }

  function moveByGamepad(pad: Gamepad, now: number): void {
    const { dx, dy } = gamepadPrimaryAxis(pad, gamepad.axisDir, gamepad.buttonPressed);
    if (dx === 0 && dy === 0) {
      // A slider may be held by a key, while the controller only lies there.
      if (!gamepad.getRepeat().dirKey) return;
      gamepad.setRepeat('', 0);
      resetSliderHold();
      return;
    }
    const dirKey = `${dx},${dy}`;
    const repeat = gamepad.getRepeat();
    // A change of direction counts as a first press and acts without waiting.
    const isFirst = repeat.dirKey !== dirKey;
    if (!isFirst && now < repeat.repeatAt) return;
    // On a diagonal the row wins. Row moves by controller set only the marks, not the focus.
    if (dy !== 0) moveToRow(dy, false);
    else moveControl(dx, now);
    // Read after the move: a row move has just cleared the hold, so its id is empty and the fixed
    // interval applies.
    const next = hold.id ? sliderRepeatMs(hold, now) : REPEAT_MS;
    gamepad.setRepeat(dirKey, now + (isFirst ? FIRST_REPEAT_MS : next));
  }

  return {
    get rowIndex() {
      return rowIndex;
    },
    get controlIndex() {
      return controlIndex;
    },
    get sliderHold() {
      return hold;
    },
    mount() {
      // A second mount would otherwise replace the controller, and the first pair of listeners
      // could no longer be removed.
      if (listeners) return;
      listeners = new AbortController();
      const { signal } = listeners;
      document.addEventListener('keydown', pressKey, { capture: true, signal });
      document.addEventListener('keyup', releaseKey, { capture: true, signal });
    },
    unmount() {
      listeners?.abort();
      listeners = null;
      resetSliderHold();
    },
    // Only the indices return to the start; the marks on the page follow with the next sync.
    reset() {
      resetSliderHold();
      rowIndex = 0;
      controlIndex = 0;
    },
    rows,
    controlsForRow,
    moveRow,
    moveControl,
    activate,
    resetSliderHold,
    syncKeyboardFocus,
    followControls,

    syncPointer(element) {
      // Happens even when the pointer is outside the rows: the keyboard mark goes, while the
      // selection stays.
      section()?.classList.add(POINTER_MARK);
      clearMark(CONTROL_MARK);
      const row = element.closest<HTMLElement>('.settings-row');
      const index = row ? rows().indexOf(row) : -1;
      if (index < 0) return;
      const isOther = index !== rowIndex;
      rowIndex = index;
      // An icon inside a button counts as that button. Between controls, the row's previous index
      // is kept and clamped.
      const control = controlsForRow(row!).findIndex((candidate) => candidate.contains(element));
      if (control >= 0) controlIndex = control;
      syncKeyboardFocus({ pointer: true });
      if (isOther) deps.playMoveSound();
    },

    handleGamepad(pad, now) {
      if (!isOpen()) return false;
      // Confirming comes before moving. If it closes the screen, the move in the same frame finds
      // no rows, and the frame still counts as taken.
      if (gamepad.buttonEdge(pad, PAD_BUTTON.a)) activate();
      if (gamepad.buttonEdge(pad, PAD_BUTTON.guide)) gamepad.onHome();
      moveByGamepad(pad, now);
      return true;
    },
  };
}
