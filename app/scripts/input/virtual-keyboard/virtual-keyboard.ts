/*
 * Lets a player edit a text field with an on-screen keyboard, worked by gamepad, pointer or
 * physical keys. Focus, a click or a confirming key on a field leads to open, which copies the
 * field's text into a shared state and mounts the view. Edits change that state and are written
 * through to the field at once, so the page follows along while the player types. close then keeps
 * the text or puts the original back, and clears the state before it moves the focus. The pad is
 * read only when handleGamepad is called, and release ends the listeners for good.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import { PAD_BUTTON, type PadDirection } from '../../runtime/gamepad-layout';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import {
  fieldLabel,
  isLevelRenameField,
  isTextField,
  longestText,
  opensOnConfirm,
  readField,
  selectionOf,
  type TextField,
  writeField,
} from './virtual-keyboard-fields';
import { type VirtualKey, virtualKeyboardTexts, virtualKeyRows } from './virtual-keyboard-keys';
import type {
  VirtualKeyboardController,
  VirtualKeyboardDeps,
  VirtualKeyboardState,
} from './virtual-keyboard-types';
import {
  mountVirtualKeyboardView,
  releaseVirtualKeyboardView,
  type VirtualKeyboardView,
} from './virtual-keyboard-view';

/** After a close the focus returns to a field, which must not open the keyboard again. */
const FOCUS_OPEN_PAUSE_MS = 300;
const FIRST_REPEAT_MS = 280;
const REPEAT_MS = 125;

const ARROWS: ReadonlyMap<string, readonly [dx: number, dy: number]> = new Map([
  ['ArrowLeft', [-1, 0]],
  ['ArrowRight', [1, 0]],
  ['ArrowUp', [0, -1]],
  ['ArrowDown', [0, 1]],
]);

/** Characters outside the basic plane take two places in a text and are never torn apart. */
const lengthBefore = (text: string, cursor: number): number =>
  Array.from(text.slice(0, cursor)).pop()?.length ?? 0;
/**
 * At the end of the text there is no code point, and the 0 in its place still counts as one
 * character. The result then lies one past the end, which moveCaret clamps.
 */
const lengthAfter = (text: string, cursor: number): number =>
  String.fromCodePoint(text.codePointAt(cursor) ?? 0).length;

const clamp = (value: number, highest: number): number => Math.min(highest, Math.max(0, value));

export function createVirtualKeyboardController(deps: VirtualKeyboardDeps): VirtualKeyboardController {
  const { document, window } = deps;
  // Callers get this very object, so it is changed in place and never replaced. The anchor is
  // where a selection begins and the cursor where it ends; without a selection they are equal.
  const state: VirtualKeyboardState = {
    active: false,
    target: null,
    originalValue: '',
    value: '',
    cursor: 0,
    anchor: 0,
    row: 0,
    col: 0,
    shift: true,
    symbols: false,
  };
  let suppressFocusOpenUntil = 0;
  let view: VirtualKeyboardView | null = null;
  let pageWatcher: MutationObserver | null = null;

  const now = (): number => window.performance.now();
  const keyRows = (): VirtualKey[][] => virtualKeyRows(deps.getLanguage(), state.symbols);

  // The clamped place is written back to the state, so after a change of rows the marked key and
  // the key that gets activated are the same.
  function drawKeys(): void {
    const rows = keyRows();
    state.row = clamp(state.row, rows.length - 1);
    state.col = clamp(state.col, rows[state.row].length - 1);
    view?.drawKeys(rows, state.row, state.col);
  }

  function drawPreview(): void {
    const caret = view?.drawPreview(state.value, state.anchor, state.cursor);
    deps.requestFrame(() => caret?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' }));
  }

  function writeTarget(text: string): void {
    if (!state.target) return;
    writeField(state.target, text);
    // A value set by script fires no input event of its own, so the page's listeners would miss
    // the change without this one.
    state.target.dispatchEvent(new window.Event('input', { bubbles: true }));
  }

  /** Puts the text in place of what stands between there and the caret. */
  function replaceFrom(start: number, text: string): void {
    // The text after the caret is cut at the old cursor, so the value has to be built before the
    // cursor moves.
    state.value = state.value.slice(0, start) + text + state.value.slice(state.cursor);
    state.cursor = start + text.length;
    state.anchor = state.cursor;
    writeTarget(state.value);
    drawPreview();
  }

  // Cuts the text to the room that is left, counting the selection as free. With 10 characters, 3
  // of them selected, and a limit of 12, 7 are kept and 5 more fit. When nothing fits, the
  // selection stays untouched.
  function insert(text: string): void {
    const { target, value, cursor, anchor } = state;
    const kept = value.length - (cursor - anchor);
    const fitting = text.slice(0, Math.max(0, target ? longestText(target) - kept : 0));
    if (fitting) replaceFrom(anchor, fitting);
  }

  /** Where the caret goes on a step back: from a selection to its beginning. */
  const placeBefore = ({ value, cursor, anchor }: VirtualKeyboardState): number =>
    anchor < cursor ? anchor : cursor - lengthBefore(value, cursor);
  const placeAfter = ({ value, cursor, anchor }: VirtualKeyboardState): number =>
    anchor < cursor ? cursor : cursor + lengthAfter(value, cursor);

  // With a selection the start is its anchor, so the whole selection goes. At the very beginning
  // the start equals the cursor, and the field gets no needless input event.
  function deleteBefore(): void {
    const start = placeBefore(state);
    if (start < state.cursor) replaceFrom(start, '');
  }

  function moveCaret(cursor: number): void {
    state.cursor = clamp(cursor, state.value.length);
    state.anchor = state.cursor;
    drawPreview();
  }

  /** What is selected in the field gives way to what is typed, as with any keyboard. */
  function takeSelection(field: TextField): void {
    const selection = selectionOf(field);
    if (!selection) return;
    state.anchor = selection.start;
    state.cursor = selection.end;
    state.shift = selection.end - selection.start === state.value.length;
  }

  // Shift lasts for one letter: with it on, an "a" goes in as "A" and the next one as "a". Symbols
  // go in as they are and leave shift alone.
  function type(letter: string): void {
    if (state.symbols) {
      insert(letter);
      return;
    }
    insert(state.shift ? letter.toUpperCase() : letter.toLowerCase());
    if (!state.shift) return;
    state.shift = false;
    drawKeys();
  }

  function activateSelectedKey(): void {
    const key = keyRows()[state.row]?.[state.col];
    switch (key?.action) {
      case 'accept':
        close();
        break;
      case 'cancel':
        close({ accept: false });
        break;
      case 'backspace':
        deleteBefore();
        break;
      case 'space':
        insert(' ');
        break;
      case 'page':
        // The other page has rows of its own, so the selection starts again at its first key.
        Object.assign(state, { symbols: !state.symbols, row: 0, col: 0 });
        drawKeys();
        break;
      case 'shift':
        state.shift = !state.shift;
        drawKeys();
        break;
      case 'character':
        type(key.label);
    }
  }

  // A step up or down stops at the edge, while a step sideways wraps around: from column 0 of ten
  // keys, left gives (0 - 1 + 9 + 1) % 10 = 9. When both directions are given, the vertical one
  // wins.
  function moveSelection(dx: number, dy: number): void {
    const rows = keyRows();
    const lastCol = rows[state.row].length - 1;
    if (dy !== 0) {
      // Rows differ in length: the selection keeps its place along them.
      const place = lastCol > 0 ? state.col / lastCol : 0;
      state.row = clamp(state.row + Math.sign(dy), rows.length - 1);
      // From column 3 of ten keys the place is 3 / 9, which in a row of four keys gives column 1.
      // The ends of a row lead to the ends of the next.
      state.col = Math.round(place * (rows[state.row].length - 1));
    } else {
      state.col = (state.col + Math.sign(dx) + lastCol + 1) % (lastCol + 1);
    }
    deps.playMoveSound();
    drawKeys();
  }

  function pressKey(row: number, col: number): void {
    state.row = row;
    state.col = col;
    drawKeys();
    activateSelectedKey();
  }

  // Returns false and changes nothing when the keyboard is already open or the element is no text
  // field.
  function open(target: Element): boolean {
    if (state.active || !isTextField(target)) return false;
    view = mountVirtualKeyboardView(document, pressKey);
    const value = readField(target);
    Object.assign(state, {
      active: true,
      target,
      originalValue: value,
      value,
      cursor: value.length,
      anchor: value.length,
      row: 0,
      col: 0,
      shift: value === '',
      symbols: false,
    });
    // Has to follow the new state, since it compares the selection with the length of the value. A
    // fully selected text turns shift on, because the next letter will begin it anew.
    takeSelection(target);
    const texts = virtualKeyboardTexts(deps.getLanguage());
    view.setTexts({ title: texts.title, context: fieldLabel(target, texts), help: texts.help });
    view.overlay.classList.add('active');
    // A screen can drop the field while the keyboard is open. Nothing could be typed into it then,
    // so the keyboard closes as if cancelled.
    pageWatcher = new window.MutationObserver(() => {
      if (state.target && !state.target.isConnected) close({ accept: false });
    });
    pageWatcher.observe(document.body, { childList: true, subtree: true });
    deps.setControlInputMode('gamepad');
    drawKeys();
    drawPreview();
    return true;
  }

  /** The editor's own keys end the renaming of a level. */
  function endRename(field: TextField, accept: boolean): void {
    const key = accept ? 'Enter' : 'Escape';
    const event = new window.KeyboardEvent('keydown', { key, code: key, bubbles: true, cancelable: true });
    // The mark is set on the event object itself, as a KeyboardEvent takes no extra fields from
    // its options.
    Object.defineProperty(event, '_qvGamepadSynthetic', { value: true });
    field.focus({ preventScroll: true });
    field.dispatchEvent(event);
  }

  // Without arguments the text is accepted. A second call finds the state inactive and does
  // nothing.
  function close({ accept = true } = {}): void {
    const { active, target: field, value, originalValue } = state;
    if (!active || !field) return;
    // Needs state.target, so it comes before the target is cleared. A cancel also sends an input
    // event, which lets the page take back what it saw during typing.
    writeTarget(accept ? value : originalValue);
    view = null;
    pageWatcher?.disconnect();
    pageWatcher = null;
    suppressFocusOpenUntil = now() + FOCUS_OPEN_PAUSE_MS;
    // Focus and key events below are dispatched synchronously and reach this controller's own
    // listeners. Were it still active, the keydown of endRename would be consumed here as a key of
    // the keyboard.
    state.active = false;
    state.target = null;
    releaseVirtualKeyboardView(document);

    if (!field.isConnected) return;
    if (isLevelRenameField(field)) {
      endRename(field, accept);
      return;
    }
    // Compares the values copied at the top. A cancel, or a text that ended as it began, reports
    // no change.
    if (accept && value !== originalValue) {
      field.dispatchEvent(new window.Event('change', { bubbles: true }));
    }
    if (opensOnConfirm(field)) field.focus({ preventScroll: true });
    else field.blur();
    deps.setEditorGamepadFocus(field, { focusDom: false });
  }

  // One call carries out one action at most, and the order decides between buttons pressed
  // together: cancel comes before accept.
  function pressButton(pad: Gamepad): void {
    const isPressed = (button: keyof typeof PAD_BUTTON) => deps.gamepadButtonEdge(pad, PAD_BUTTON[button]);
    if (isPressed('b')) close({ accept: false });
    else if (isPressed('start')) close();
    else if (isPressed('x')) deleteBefore();
    else if (isPressed('y')) insert(' ');
    else if (isPressed('l1')) moveCaret(placeBefore(state));
    else if (isPressed('r1')) moveCaret(placeAfter(state));
    else if (isPressed('a')) activateSelectedKey();
  }

  // The first step in a direction is immediate, the next waits longer. Held from 1000, it moves at
  // 1000, then at the first calls from 1280 and 1405 on if they come on time. Letting go clears
  // the key, so the same direction moves at once again.
  function moveWithPad({ dx, dy }: PadDirection, time: number): void {
    if (dx === 0 && dy === 0) {
      deps.setGamepadRepeatState({ key: '', at: 0 });
      return;
    }
    const key = `${dx},${dy}`;
    const held = deps.getGamepadRepeatState();
    const isFirst = key !== held.key;
    if (!isFirst && time < held.at) return;
    moveSelection(dx, dy);
    deps.setGamepadRepeatState({ key, at: time + (isFirst ? FIRST_REPEAT_MS : REPEAT_MS) });
  }

  function pressPhysicalKey(event: KeyboardEvent): void {
    const arrow = ARROWS.get(event.key);
    if (event.key === 'Escape') close({ accept: false });
    else if (event.key === 'Enter') activateSelectedKey();
    else if (event.key === 'Backspace') deleteBefore();
    else if (arrow) moveSelection(...arrow);
    else if (event.key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey) insert(event.key);
  }

  function openOnConfirmedField(event: KeyboardEvent): void {
    const field = document.activeElement;
    const isConfirm = isControllerKeyEvent(event) && (event.key === 'Enter' || event.key === ' ');
    if (!isConfirm || !field || !opensOnConfirm(field)) return;
    consumeKey(event);
    open(field);
  }

  const isControllerInUse = (): boolean => deps.getControlInputSource() === 'gamepad';
  // One abort removes every listener registered with this signal.
  const listeners = new AbortController();
  const first = { capture: true, signal: listeners.signal };

  document.addEventListener(
    'focusin',
    ({ target }) => {
      const field = target as Element;
      if (isControllerInUse() && !opensOnConfirm(field) && now() >= suppressFocusOpenUntil) open(field);
    },
    first,
  );
  // A screen mostly selects a field's text just after it has given it the focus.
  document.addEventListener(
    'select',
    ({ target }) => {
      if (!state.target || target !== state.target) return;
      takeSelection(state.target);
      drawPreview();
    },
    first,
  );
  document.addEventListener(
    'click',
    ({ target }) => {
      if (isControllerInUse() && opensOnConfirm(target as Element)) open(target as Element);
    },
    first,
  );
  // While the keyboard is open, each key is consumed, even one that does nothing here, so that the
  // page behind doesn't act on it.
  document.addEventListener(
    'keydown',
    (event) => {
      if (!state.active) {
        openOnConfirmedField(event);
        return;
      }
      consumeKey(event);
      pressPhysicalKey(event);
    },
    first,
  );

  return {
    state,
    getSuppressFocusOpenUntil: () => suppressFocusOpenUntil,
    resetSuppressFocusOpen() {
      suppressFocusOpenUntil = 0;
    },
    isTextTarget: isTextField,
    open,
    close,
    handleGamepad(pad, time) {
      if (!state.active) return false;
      pressButton(pad);
      // The button may just have closed the keyboard, and then the stick must not move anything.
      // The answer is still true, since this call has used the pad.
      if (state.active) moveWithPad(deps.gamepadPrimaryAxis(pad), time);
      return true;
    },
    release() {
      // Closing comes first and restores the original text of a field that is still being edited.
      close({ accept: false });
      listeners.abort();
    },
  };
}
