/** An element with these classes and children; texts stay texts. */
export function element<Tag extends keyof HTMLElementTagNameMap>(
  document: Document,
  tag: Tag,
  className: string,
  ...children: (Node | string)[]
): HTMLElementTagNameMap[Tag] {
  const made = document.createElement(tag);
  made.className = className;
  made.append(...children);
  return made;
}

export const picture = (document: Document, className: string, src: string, alt = ''): HTMLImageElement =>
  Object.assign(element(document, 'img', className), { src, alt, draggable: false });
