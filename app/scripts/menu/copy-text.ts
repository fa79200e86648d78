/*
 * Copies through the asynchronous clipboard where the window has one, otherwise through a
 * temporary textarea and the document's copy command.
 */
import type { RuntimeWindow } from '../runtime/runtime-environment-types';

/** Puts a text on the system's clipboard; fails when that isn't possible. */
export async function copyText(
  text: string,
  { window, document }: { window: RuntimeWindow; document: Document },
): Promise<void> {
  const clipboard: Clipboard | undefined = window.navigator?.clipboard;
  if (clipboard?.writeText) {
    await clipboard.writeText(text);
    return;
  }
  const field = document.createElement('textarea');
  field.value = text;
  document.body.append(field);
  field.select();
  const isCopied = document.execCommand('copy');
  // Removed before the result is checked, so a refused copy leaves no field behind.
  field.remove();
  if (!isCopied) throw new Error('Clipboard unavailable');
}
