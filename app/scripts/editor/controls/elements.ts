export const LEVEL_ITEM = '.editor-level-item';
export const COLUMN_HANDLE = '.editor-cols-handle';
export const SIDE_TAB = '.editor-tab';
export const SPECIAL_TILE = '.cfg-special-tile';
/** It says why the special is locked. */
export const SPECIAL_LOCK = '.cfg-special-lock-tooltip';
export const MISSION_CHIP = '.cfg-mission-chip';
export const MISSION_MODE_TAB = '[data-mission-mode]';
export const PALETTE_TILE = '.palette-tile';
/** The lists that scroll. */
export const SCROLLERS = '.editor-tree-scroll, .editor-palette-scroll, .cfg-scroll';

/** What lies in a closed menu or waits for an answer keeps its size, so it has to be named here. */
const OUT_OF_REACH = '[hidden], [inert], .hidden, details:not([open]) > :not(summary)';
const SMALLEST_SIDE_PX = 2;

export const findOne = (root: ParentNode, selector: string): HTMLElement | null =>
  root.querySelector<HTMLElement>(selector);

export const findAll = (root: ParentNode, selector: string): HTMLElement[] => [
  ...root.querySelectorAll<HTMLElement>(selector),
];

export function removeMarks(root: ParentNode, ...marks: string[]): void {
  for (const mark of marks) for (const element of findAll(root, `.${mark}`)) element.classList.remove(mark);
}

export const openAssetPicker = (document: Document): HTMLElement | null =>
  findOne(document, '#editor-asset-picker[open]:not([hidden])');

export function closeAssetPicker(picker: HTMLElement): void {
  picker.removeAttribute('open');
  findOne(picker, 'summary')?.focus({ preventScroll: true });
}

/** Whether it is on the page and can be seen, be it enabled or not. */
export function isInSight(element: Element | null): boolean {
  if (!element?.isConnected || element.closest(OUT_OF_REACH)) return false;
  const style = element.ownerDocument.defaultView?.getComputedStyle(element);
  if (style?.display === 'none' || style?.visibility === 'hidden') return false;
  const { width, height } = element.getBoundingClientRect();
  return width > SMALLEST_SIDE_PX && height > SMALLEST_SIDE_PX;
}

/** Whether the focus may go there. */
export const isUsable = (element: Element | null): boolean =>
  isInSight(element) && !element?.matches(':disabled, [aria-disabled="true"]');
