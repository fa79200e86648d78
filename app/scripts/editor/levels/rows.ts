import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import type { EditorId } from '../document/types';

export const levelList = (document: Document): HTMLElement | null => document.getElementById('editor-tree');

export const levelRows = (document: Document): HTMLElement[] => [
  ...document.querySelectorAll<HTMLElement>('#editor-tree .editor-level-item'),
];

export const levelRow = (document: Document, levelId: EditorId): HTMLElement | undefined =>
  levelRows(document).find((row) => sameEditorLevelId(row.dataset.level, levelId));

/** Scrolls the list no further than it takes to show the level, and answers its row. */
export function revealLevelRow(document: Document, levelId: EditorId): HTMLElement | undefined {
  const row = levelRow(document, levelId);
  row?.scrollIntoView({ block: 'nearest' });
  return row;
}
