import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import type { EditorId } from '../document/types';

export const levelList = (document: Document): HTMLElement | null => document.getElementById('editor-tree');

export const levelRows = (document: Document): HTMLElement[] => [
  ...document.querySelectorAll<HTMLElement>('#editor-tree .editor-level-item'),
];

export const levelRow = (document: Document, levelId: EditorId): HTMLElement | undefined =>
  levelRows(document).find((row) => sameEditorLevelId(row.dataset.level, levelId));

/** A title is being typed, or a level dragged: to draw the list now would take it out of the designer's hand. */
export const isLevelListInHand = (document: Document): boolean =>
  document.querySelector('#editor-tree :is(.editor-level-rename-input, .tree-drag-placeholder)') !== null;

/** Scrolls the list no further than it takes to show the level, and answers its row. */
export function revealLevelRow(document: Document, levelId: EditorId): HTMLElement | undefined {
  const row = levelRow(document, levelId);
  row?.scrollIntoView({ block: 'nearest' });
  return row;
}
