/**
 * Fills mounted markup by way of `WRITERS`, which ties each data attribute to the place its text
 * goes. An element with several of them is written once for each.
 */
type Translate = (key: string) => string;

const WRITERS: Readonly<Record<string, (element: Element, text: string) => void>> = {
  'data-i18n': (element, text) => {
    element.textContent = text;
  },
  'data-i18n-html': (element, text) => {
    // Parsed as markup, so that the key caps in texts such as `nav.esc` become elements.
    element.innerHTML = text;
  },
  'data-i18n-aria': (element, text) => element.setAttribute('aria-label', text),
  'data-i18n-title': (element, text) => element.setAttribute('title', text),
  'data-i18n-ph': (element, text) => element.setAttribute('placeholder', text),
  'data-i18n-tooltip': (element, text) => element.setAttribute('data-tooltip', text),
};

/** Writes every text that the markup under `root` names by key. Placeholders stay for the view to fill. */
export function translateMountedDom(root: ParentNode, translate: Translate): void {
  for (const [attribute, write] of Object.entries(WRITERS)) {
    for (const element of root.querySelectorAll(`[${attribute}]`)) {
      write(element, translate(element.getAttribute(attribute) ?? ''));
    }
  }
}
