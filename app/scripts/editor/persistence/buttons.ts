export const buttonById = (document: Pick<Document, 'querySelector'>, id: string): HTMLButtonElement | null =>
  document.querySelector<HTMLButtonElement>(`#${id}`);

/** A text together with its key, so that a change of language translates it again. */
export function setKeyedText(
  element: HTMLElement | null,
  key: string,
  translate: (key: string) => string,
): void {
  if (!element) return;
  element.dataset.i18n = key;
  element.textContent = translate(key);
}
