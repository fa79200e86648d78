/*
 * Turns key presses inside the overlay into named shortcuts for the caller to run, and keeps Tab
 * cycling among its enabled controls.
 */
import type { EditorDesk } from './editor-desk';

export type EditorShortcut = 'close' | 'undo' | 'redo' | 'save';

function shortcutOf({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent): EditorShortcut | undefined {
  if (key === 'Escape') return 'close';
  // With Shift held the key arrives as "Z", hence the lowercase lookup; Ctrl+Shift+Z gives redo.
  const letters: Record<string, EditorShortcut> = { z: shiftKey ? 'redo' : 'undo', y: 'redo', s: 'save' };
  return ctrlKey || metaKey ? letters[key.toLowerCase()] : undefined;
}

/** The overlay's shortcuts. No key gets past it, and neither does the focus. */
export function installEditorKeys(
  { view, signal }: EditorDesk,
  run: (shortcut: EditorShortcut) => void,
): void {
  function wrapFocus(event: KeyboardEvent): void {
    const stops = view.findAll(':is(button, input):not(:disabled, [hidden], [tabindex="-1"])');
    if (event.shiftKey) stops.reverse();
    // The root is not among the stops, so Shift+Tab from it needs its own case to wrap to the last
    // control.
    const leaves = event.target === stops.at(-1) || (event.shiftKey && event.target === view.root);
    if (!leaves) return;
    event.preventDefault();
    stops[0].focus();
  }

  function onKey(event: KeyboardEvent): void {
    event.stopPropagation();
    if (event.key === 'Tab') wrapFocus(event);
    const shortcut = shortcutOf(event);
    if (!shortcut) return;
    event.preventDefault();
    run(shortcut);
  }

  view.root.addEventListener('keydown', onKey, { signal });
}
