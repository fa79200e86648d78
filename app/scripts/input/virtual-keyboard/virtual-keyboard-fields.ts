/*
 * Decides which page elements the on-screen keyboard may edit, and reads, writes, measures and
 * names them. Form fields go through their value and selection, while editable elements go through
 * their text content and report no selection. The functions keep no state, so each answer reflects
 * the element as it is at the call.
 */
import type { VirtualKeyboardTexts } from './virtual-keyboard-keys';

/** Everything that the on-screen keyboard can write into. */
export type TextField = HTMLInputElement | HTMLTextAreaElement | HTMLElement;

const TEXT_TYPES: ReadonlySet<string> = new Set(['text', 'search', 'email', 'url', 'tel', 'password']);
const LONGEST_TEXT = 256;
const LONGEST_PUBLIC_NAME = 24;
const PUBLIC_NAME_ID = 'settings-session-name';

/** Fields that are known by their id, with the text that names them. */
const NAMED_FIELDS: ReadonlyMap<string, keyof VirtualKeyboardTexts> = new Map([
  ['editor-level-hint-input', 'creatorHint'],
  ['hs-name-input', 'recordName'],
  [PUBLIC_NAME_ID, 'publicName'],
  ['cw-name', 'worldName'],
  ['cw-description', 'worldDescription'],
  ['online-search-input', 'search'],
]);

const isInput = (element: Element): element is HTMLInputElement => element.matches('input');
const isFormField = (element: Element): element is HTMLInputElement | HTMLTextAreaElement =>
  element.matches('input, textarea');

export function isTextField(element: Element | null): element is TextField {
  if (!element) return false;
  // Elements without this property, such as SVG ones, give undefined, which the strict comparison
  // turns into false.
  if (!isFormField(element)) return (element as HTMLElement).isContentEditable === true;
  if (element.disabled || element.readOnly) return false;
  // A textarea always passes here; an input passes only with a listed type, so checkboxes and
  // number fields are refused.
  return !isInput(element) || TEXT_TYPES.has(element.type);
}

export const isLevelRenameField = (field: Element): boolean =>
  field.classList.contains('editor-level-rename-input');

/** It opens the keyboard only when the player confirms it, not when the focus comes by. */
export const opensOnConfirm = (element: Element): boolean =>
  element.getAttribute('data-gamepad-keyboard') === 'confirm';

export const readField = (field: TextField): string =>
  (isFormField(field) ? field.value : field.textContent) ?? '';

export function writeField(field: TextField, text: string): void {
  if (isFormField(field)) field.value = text;
  else field.textContent = text;
}

/** Null when nothing is selected. */
export function selectionOf(field: TextField): { start: number; end: number } | null {
  if (!isFormField(field)) return null;
  // Both are null for input types without a text selection, such as email. A bare caret has start
  // equal to end and counts as no selection.
  const { selectionStart: start, selectionEnd: end } = field;
  return start !== null && end !== null && start < end ? { start, end } : null;
}

export function longestText(field: TextField): number {
  // Without a maxlength attribute maxLength is -1, so the defaults below apply; a limit of 0 is
  // passed over too.
  if (isFormField(field) && field.maxLength > 0) return field.maxLength;
  return field.id === PUBLIC_NAME_ID ? LONGEST_PUBLIC_NAME : LONGEST_TEXT;
}

export function fieldLabel(field: TextField, texts: VirtualKeyboardTexts): string {
  if (isLevelRenameField(field)) return texts.levelName;
  const name = NAMED_FIELDS.get(field.id) ?? (isInput(field) && field.type === 'search' ? 'search' : null);
  if (name) return texts[name];
  // An empty label or placeholder falls through to the next choice, because || skips empty strings
  // as well as null.
  return field.getAttribute('aria-label') || field.getAttribute('placeholder') || texts.text;
}
