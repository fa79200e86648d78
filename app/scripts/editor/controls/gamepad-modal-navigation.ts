import type { EditorGamepadModal } from '../../input/gamepad/editor-controller-types';
import { isOverlayOpen } from '../../input/overlay-presence';
import { isGamepadInUse, PAD_BUTTON } from '../../runtime/gamepad-layout';
import {
  ASSET_PICKER_ID,
  activeDialog,
  CAMPAIGN_DIALOG_ID,
  closeButtonOf,
  DIALOG_CONTROLS,
  FILE_BROWSER_ID,
  MODAL_FOCUS_MARK as FOCUS_MARK,
  type OpenDialog,
  WIZARD_ID,
} from './dialogs';
import { closeAssetPicker, findAll, findOne, removeMarks } from './elements';
import type { EditorGamepadModalDeps } from './ports';
import { type DetourWeights, dueStep, nearestAhead, type Step } from './steps';
import { isValueControl } from './value-controls';

const DETOUR: DetourWeights = { cross: 1.7, excess: 2 };
/** The world dialog's rows of choices, which scroll sideways. */
const STRIPS = '#cw-asset-packs, #cw-music-grid';
/** Sideways, their controls lead to each other, though an arrow or a smaller control may lie nearer. */
const ROWS = `.create-world-actions, .mw-footer, ${STRIPS}`;

function isScrolledAway(choice: HTMLElement): boolean {
  const strip = choice.closest(STRIPS)?.getBoundingClientRect();
  const { left, width } = choice.getBoundingClientRect();
  const centre = left + width / 2;
  return strip !== undefined && (centre < strip.left || centre > strip.left + strip.width);
}

/** Lists that are only read. */
const READ_ONLY_LISTS = '#editor-json-import-levels, #editor-json-import-error';
const READING_STEP_PX = 80;

/** Whether there was more to read that way. */
function readOn(root: Element, dy: number): boolean {
  return findAll(root, READ_ONLY_LISTS).some((list) => {
    const before = list.scrollTop;
    list.scrollTop += dy * READING_STEP_PX;
    return list.scrollTop !== before;
  });
}

function arrowKeyOf({ dx, dy }: Step): string {
  if (dx) return dx > 0 ? 'ArrowRight' : 'ArrowLeft';
  return dy > 0 ? 'ArrowDown' : 'ArrowUp';
}

/** The controller in the editor's dialogs. While one is open, nothing behind it moves. */
export function createEditorGamepadModalNavigation(deps: EditorGamepadModalDeps): EditorGamepadModal {
  const { document, window } = deps;
  let currentRoot: Element | null = null;
  let focused: HTMLElement | null = null;

  const isUsable = (element: Element | null): element is HTMLElement => deps._editorGamepadIsUsable(element);
  const candidates = (root: Element) => findAll(root, DIALOG_CONTROLS).filter(isUsable);

  /** A dialog that has done the thing itself says so by cancelling the event. */
  const isAnswered = (target: Element, type: string, init: CustomEventInit): boolean =>
    !target.dispatchEvent(new window.CustomEvent(type, { ...init, cancelable: true }));

  function clearFocus(): void {
    deps._clearEditorGamepadTooltip();
    removeMarks(document, FOCUS_MARK);
    focused = null;
  }

  function reset(): void {
    clearFocus();
    currentRoot = null;
  }

  function setFocus(element: Element | null, { focusDom = true } = {}): boolean {
    // The on-screen keyboard gives every field its focus back, also where no dialog is open.
    if (!isUsable(element) || !activeDialog(document)) return false;
    clearFocus();
    focused = element;
    element.classList.add(FOCUS_MARK);
    deps._controllerFileBrowserPreview(element);
    // A field gets no caret, which could bring up the system's keyboard; ours opens on A.
    if (focusDom && !deps._isVirtualKeyboardTextTarget(element)) element.focus({ preventScroll: true });
    else if (document.activeElement !== element) findOne(document.body, ':focus')?.blur();
    if (!isAnswered(element, 'qv-modal-scroll', { bubbles: true })) {
      element.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'smooth' });
    }
    deps._scheduleEditorGamepadTooltip(element);
    return true;
  }

  function initialFocus({ root, first }: OpenDialog): HTMLElement | null {
    const active = document.activeElement;
    // The wizard draws itself anew at every choice, and hands the focus on to the control's successor.
    const keepsFocus = root.id === CAMPAIGN_DIALOG_ID || (root.id === WIZARD_ID && root === currentRoot);
    if (keepsFocus && root.contains(active) && isUsable(active)) return active;
    return findAll(root, first ?? DIALOG_CONTROLS).find(isUsable) ?? null;
  }

  /** The mark goes along when a new page of the dialog, the mouse or a key has moved the page's own focus. */
  function followFocus(root: Element, active: Element | null): void {
    if (active !== focused && root.contains(active) && active?.matches(DIALOG_CONTROLS)) setFocus(active);
  }

  /** Answers whether the player has seen before what is marked now. */
  function renewFocus(dialog: OpenDialog): boolean {
    const { root } = dialog;
    const isMarked = focused?.classList.contains(FOCUS_MARK) ?? false;
    // Where a key has taken the mark away, a question shows the answer that its own keys have chosen.
    const chosen = isMarked ? null : findOne(root, '.editor-exit-card .editor-exit-kb-selected');
    const active = chosen ?? document.activeElement;
    const seen = [isMarked && focused, (chosen || active?.matches(':focus-visible')) && active];
    if (root !== currentRoot || !isUsable(focused)) {
      const first = initialFocus(dialog);
      currentRoot = root;
      focused = null;
      setFocus(first, { focusDom: false });
    } else {
      followFocus(root, active);
      // A key has taken the mark away.
      if (!focused.classList.contains(FOCUS_MARK)) setFocus(focused);
    }
    return focused !== null && seen.includes(focused);
  }

  function move(root: Element, dx: number, dy: number): boolean {
    const stops = candidates(root);
    if (stops.length === 0) return false;
    const from = stops.find((stop) => stop === focused) ?? stops[0];
    const detail = { from, key: arrowKeyOf({ dx, dy }) };
    if (root.id === CAMPAIGN_DIALOG_ID && isAnswered(root, 'qv-modal-direction', { detail })) {
      const reached = document.activeElement;
      if (reached !== from) deps.playCampaignPracticeAdvanceSound();
      if (root.contains(reached)) setFocus(reached);
      return true;
    }
    const row = dx ? from.closest(ROWS) : null;
    const neighbours = row ? stops.filter((stop) => row.contains(stop)) : [];
    // A strip ends where it ends.
    const others = row?.matches(STRIPS) ? [] : stops.filter((stop) => !isScrolledAway(stop));
    const target =
      nearestAhead(from, neighbours, { dx, dy }, DETOUR) ?? nearestAhead(from, others, { dx, dy }, DETOUR);
    if (!target) return false;
    deps.playCampaignPracticeAdvanceSound();
    return setFocus(target);
  }

  function activate(element: Element | null): boolean {
    if (!isUsable(element)) return false;
    if (deps._isVirtualKeyboardTextTarget(element)) {
      deps.resetVirtualKeyboardSuppressFocusOpen();
      return deps._openVirtualKeyboard(element);
    }
    if (!isValueControl(element)) {
      element.click();
      deps.playMenuConfirmSound();
    }
    return true;
  }

  function goBack(dialog: OpenDialog): void {
    const { root } = dialog;
    if (root.id === ASSET_PICKER_ID) {
      closeAssetPicker(root);
      reset();
    } else if (root.id === FILE_BROWSER_ID) {
      deps._controllerFileBrowserBack();
    } else if (deps._cwColorPaletteIsOpen()) {
      deps._cwCloseColorPalette({ returnFocus: true });
    } else {
      const button = closeButtonOf(dialog);
      if (button) button.click();
      else deps._dispatchGamepadKey('Escape');
    }
  }

  /** The shoulder buttons jump between the campaign dialog's groups of controls. */
  function jumpByShoulder(root: HTMLElement, pad: Gamepad): boolean {
    const [back, forth] = [PAD_BUTTON.l1, PAD_BUTTON.r1].map((button) =>
      deps._gamepadButtonEdge(pad, button),
    );
    if (!back && !forth) return false;
    const detail: { from: Element | null; direction: number; target?: Element | null } = {
      from: focused,
      direction: forth ? 1 : -1,
    };
    if (!isAnswered(root, 'qv-modal-block', { detail })) return false;
    setFocus(detail.target ?? document.activeElement);
    deps.playCampaignPracticeAdvanceSound();
    return true;
  }

  function takeDirection(root: HTMLElement, pad: Gamepad, now: number): void {
    const step = dueStep(deps, deps._gamepadPrimaryAxis(pad), now);
    if (!step) return;
    if (deps._cwColorPaletteIsOpen()) deps._cwMoveColorPaletteFocus(step.dx, step.dy);
    else if (!deps._editorGamepadAdjustControl(focused, step.dx) && !readOn(root, step.dy))
      move(root, step.dx, step.dy);
  }

  return {
    setFocus,
    candidates,
    move,
    activate,
    isUsable,
    reset,
    focusedElement: () => focused,

    handle(pad, now) {
      // A save may ask for a new sign-in, which lies on top.
      if (isOverlayOpen(document, 'auth-modal')) return false;
      const dialog = activeDialog(document);
      if (!dialog) {
        if (currentRoot) reset();
        return false;
      }
      // Until the first press, the focus is the keyboard's.
      const { root } = dialog;
      if (!isGamepadInUse(document)) {
        // Once the keys have gone on, the page's own ring says where they are.
        if (focused !== document.activeElement && findOne(root, ':focus-visible'))
          removeMarks(document, FOCUS_MARK);
        return true;
      }
      const isSeen = renewFocus(dialog);
      if (deps._gamepadButtonEdge(pad, PAD_BUTTON.b)) goBack(dialog);
      else if (root.id === CAMPAIGN_DIALOG_ID && jumpByShoulder(root, pad)) return true;
      else if (!deps._gamepadButtonEdge(pad, PAD_BUTTON.a)) takeDirection(root, pad, now);
      // The first press after the mouse may only show where the mark is: nobody means to press what he hasn't seen.
      else if (isSeen) activate(focused);
      return true;
    },

    setRoot(root) {
      if (root) currentRoot = root;
      else reset();
    },

    setFocusedElement(element) {
      focused = element as HTMLElement | null;
    },

    clearRoot(root) {
      if (root === currentRoot) reset();
    },

    clearFocusedWithin(root) {
      if (!root.contains(focused)) return false;
      clearFocus();
      if (root === currentRoot) currentRoot = null;
      return true;
    },
  };
}
