/** Marks the control that the keyboard or the controller stands on. */
export const SELECTED_MARK = 'keyboard-selected';
/** The cards of worlds, as against those of campaigns and of the finale. */
export const WORLD_CARDS = '.world-card[data-world-id]';

export const findWorldsScreen = (document: Document): HTMLElement | null =>
  document.getElementById('editor-worlds-screen');

export const findWorldsBody = (document: Document): HTMLElement | null =>
  document.querySelector<HTMLElement>('.editor-worlds-body');

export const elementHas = (document: Document, id: string, mark: string): boolean =>
  document.getElementById(id)?.classList.contains(mark) ?? false;

export const isWorldsScreenOpen = (document: Document): boolean =>
  elementHas(document, 'start-screen', 'worlds-open');

export const queryAll = (root: ParentNode | null | undefined, selector: string): HTMLElement[] => [
  ...(root?.querySelectorAll<HTMLElement>(selector) ?? []),
];

/** Takes the mark from whatever else of the screen has it. */
export function markSelected(control: Element): void {
  for (const other of queryAll(findWorldsScreen(control.ownerDocument), `.${SELECTED_MARK}`))
    other.classList.remove(SELECTED_MARK);
  control.classList.add(SELECTED_MARK);
}
