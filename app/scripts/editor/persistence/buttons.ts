/**
 * Puts the id into a selector unescaped, so it must be a valid CSS identifier.
 */
export const buttonById = (document: Pick<Document, 'querySelector'>, id: string): HTMLButtonElement | null =>
  document.querySelector<HTMLButtonElement>(`#${id}`);
