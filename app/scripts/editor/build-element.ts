type Attributes = Record<string, string | boolean | undefined>;

/** An element with its attributes (none for `false` and `undefined`) and children. Texts stay texts. */
export function buildElement<Tag extends keyof HTMLElementTagNameMap>(
  document: Document,
  tag: Tag,
  attributes: Attributes = {},
  ...children: (Node | string)[]
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  for (const [name, value] of Object.entries(attributes))
    if (value !== undefined && value !== false) element.setAttribute(name, value === true ? '' : value);
  element.append(...children);
  return element;
}

/** A picture that only adorns, and that the browser doesn't drag off. */
export const buildPicture = (
  document: Document,
  src: string,
  attributes: Attributes = {},
): HTMLImageElement => buildElement(document, 'img', { ...attributes, alt: '', draggable: 'false', src });
