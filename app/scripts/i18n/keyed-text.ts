/** A text together with its key, so that a change of language translates it again. Without a key, no text. */
export function setKeyedText(
  element: HTMLElement | null,
  key: string,
  translate: (key: string) => string,
): void {
  if (!element) return;
  if (key) element.dataset.i18n = key;
  else delete element.dataset.i18n;
  element.textContent = key && translate(key);
}
