/** An element with these classes and children. Texts stay texts. */
export function node<Tag extends keyof HTMLElementTagNameMap>(
  document: Document,
  tag: Tag,
  className?: string,
  ...children: (Node | string | null | undefined)[]
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  if (className) element.className = className;
  for (const child of children) if (child != null && child !== '') element.append(child);
  return element;
}
