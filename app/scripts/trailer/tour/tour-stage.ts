import { hasEnd } from '../pacing';

export type TourStage =
  | 'versus-lobby'
  | 'versus-gameplay'
  | 'community-loading'
  | 'community'
  | 'editor-loading'
  | 'editor'
  | 'versus-cards'
  | 'hall-of-fame'
  | 'complete';

/** Whoever records the page reads here where to cut. */
export function markStage(document: Document, stage: TourStage): void {
  document.body.dataset.trailerTourStage = stage;
}

export const isEditorStage = (document: Document): boolean =>
  document.body.dataset.trailerTourStage?.startsWith('editor') ?? false;

/** Ends the fades between the menu's screens at once. */
export function cut(document: Document): void {
  for (const screen of document.querySelectorAll('#start-screen > *')) {
    for (const fade of screen.getAnimations?.() ?? []) if (hasEnd(fade)) fade.finish();
  }
}

/** How far the element can scroll. */
export const overflowOf = (element: Element): number =>
  Math.max(0, element.scrollHeight - element.clientHeight);

/** Without the sheet's own smoothing, which would lag behind the tour's steps. */
export const scrollTo = (element: Element, top: number): void =>
  element.scrollTo({ top, behavior: 'instant' });
