/*
 * Finds the world dialog and its parts by id, with one shared list of ids for the two picture
 * pickers. Nothing is cached: each call queries again, and an absent element gives null, false or
 * no effect.
 */
import type { WorldImageKind } from '../persistence/world-images';

export const WORLD_MODAL_ID = 'create-world-modal';

export const worldModal = (document: Document): HTMLElement | null => document.getElementById(WORLD_MODAL_ID);

/**
 * With no dialog in the document the comparison sees undefined and gives false.
 */
export const isWorldModalShown = (document: Document): boolean =>
  worldModal(document)?.classList.contains('active') === true;

/**
 * The id goes into the selector unescaped, and the element type is asserted, not checked.
 */
export const fieldById = (root: ParentNode, id: string): HTMLInputElement | null =>
  root.querySelector<HTMLInputElement>(`#${id}`);

/** The ids that make up each of the two picture pickers. */
export const PICKER_IDS = {
  background: {
    preview: 'cw-bg-preview',
    content: 'cw-bg-content',
    placeholder: 'cw-bg-placeholder',
    remove: 'btn-remove-bg',
    input: 'cw-bg-file',
  },
  map: {
    preview: 'cw-map-preview',
    content: 'cw-map-content',
    placeholder: 'cw-map-placeholder',
    remove: 'btn-remove-map',
    input: 'cw-map-file',
  },
} as const satisfies Record<WorldImageKind, object>;

export function showRemoveButton(document: Document, kind: WorldImageKind, visible: boolean): void {
  document.getElementById(PICKER_IDS[kind].remove)?.classList.toggle('visible', visible);
}
