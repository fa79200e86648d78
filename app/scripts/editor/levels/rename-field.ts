import type { EditorLevel } from '../document/types';
import { rememberLevelTitle, writeLevelTitle } from './title-edit';

export interface RenameFieldOptions {
  /** Asked at every keystroke: a save that ends meanwhile puts new records in place of the old. */
  level(): EditorLevel;
  /** The row's name, which the field replaces while it is open. */
  name: HTMLElement;
  customName: string;
  fallbackName: string;
  label: string;
  language: string;
  maxLength: number;
  isBackKey(event: KeyboardEvent): boolean;
  /** The level has just been written to. */
  onChange(step: 'input' | 'commit' | 'cancel'): void;
}

export interface RenameField {
  isOpen(): boolean;
  commit(): void;
  /** Closes the field; what was typed stays in the level. */
  end(): void;
}

/** Edits a level's title in its row. Every keystroke is written to the level at once. */
export function openRenameField(options: RenameFieldOptions): RenameField {
  const { name, maxLength, fallbackName } = options;
  const startValue = options.customName.slice(0, maxLength);
  let restoreIn: ReturnType<typeof rememberLevelTitle> | undefined;
  let open = true;

  const field = name.ownerDocument.createElement('input');
  field.type = 'text';
  field.className = 'editor-level-rename-input';
  field.maxLength = maxLength;
  field.value = startValue;
  field.placeholder = fallbackName;
  field.spellcheck = false;
  field.setAttribute('aria-label', options.label);

  function apply(): void {
    const value = field.value.trim().slice(0, maxLength);
    const level = options.level();
    if (value === startValue) restoreIn?.(level);
    else {
      // Not before: a save that ends under an untouched field stores the title, and leaves nothing to put back.
      restoreIn ??= rememberLevelTitle(level);
      writeLevelTitle(level, value, options.language);
    }
    name.textContent = value || fallbackName;
  }

  function end(): void {
    if (!open) return;
    open = false;
    field.remove();
    name.hidden = false;
  }

  function commit(): void {
    if (!open) return;
    apply();
    end();
    options.onChange('commit');
  }

  function cancel(): void {
    if (!open) return;
    restoreIn?.(options.level());
    end();
    name.textContent = options.customName || fallbackName;
    options.onChange('cancel');
  }

  field.addEventListener('input', () => {
    if (!open) return;
    apply();
    options.onChange('input');
  });
  field.addEventListener('keydown', (event) => {
    event.stopPropagation();
    const isEnter = event.key === 'Enter';
    // While Chinese is being composed, Enter and Escape belong to the input method.
    if (event.isComposing || !(isEnter || options.isBackKey(event))) return;
    event.preventDefault();
    if (isEnter) commit();
    else cancel();
  });
  field.addEventListener('blur', commit);
  for (const type of ['click', 'pointerdown', 'mousedown']) {
    field.addEventListener(type, (event) => event.stopPropagation());
  }

  name.hidden = true;
  name.after(field);
  field.focus();
  field.select();
  return { isOpen: () => open, commit, end };
}
