import { enclosing } from '../events';
import { COLUMN_HANDLE } from './elements';
import type { ColumnSide } from './ports';

export const EDITOR_GAMEPAD_PANELS = [
  'levels',
  'board',
  'columns',
  'blocks',
  'configuration',
  'toolbar',
] as const;
export type EditorPanel = (typeof EDITOR_GAMEPAD_PANELS)[number];

/** The side panel is one of two panels, by its active tab. */
export type SidePanel = 'blocks' | 'configuration';

export interface Zone {
  panel: EditorPanel;
  /** Which handle, for the columns. */
  side?: ColumnSide;
}

/** The ring through which Tab and the shoulder buttons step; `configuration` is the side panel as a whole. */
const EDITOR_ZONES: readonly Zone[] = [
  { panel: 'levels' },
  { panel: 'columns', side: 'left' },
  { panel: 'board' },
  { panel: 'columns', side: 'right' },
  { panel: 'configuration' },
  { panel: 'toolbar' },
];

/** Below the toolbar: says that the world is locked, and offers the way out. */
export const LOCK_ROW = '.editor-readonly-row';

/** What is framed while a panel is the current one. */
export const PANEL_ROOTS: Readonly<Record<EditorPanel, string>> = {
  levels: '#editor-screen .editor-tree-panel',
  board: '#editor-grid-wrap',
  columns: '#editor-grid-wrap',
  blocks: '#editor-screen .editor-side-panel',
  configuration: '#editor-screen .editor-side-panel',
  toolbar: '#editor-board-toolbar',
};

export const isSidePanel = (panel: EditorPanel): panel is SidePanel =>
  panel === 'blocks' || panel === 'configuration';

export const handleSide = (element: Element | null): ColumnSide =>
  enclosing(element, COLUMN_HANDLE)?.dataset.colsSide === 'left' ? 'left' : 'right';

export const handleSelector = (side: ColumnSide): string => `${COLUMN_HANDLE}[data-cols-side="${side}"]`;

/** The next stop on the ring. Inside the side panel, its other tab comes first. */
export function nextZone(
  from: Zone,
  delta: -1 | 1,
  screen: { sidePanel: SidePanel; readOnly: boolean },
): Zone {
  const { sidePanel, readOnly } = screen;
  if (isSidePanel(from.panel) && !readOnly) {
    const tab = delta < 0 ? 'blocks' : 'configuration';
    if (tab !== sidePanel) return { panel: tab };
  }
  const panel = isSidePanel(from.panel) ? 'configuration' : from.panel;
  let index = EDITOR_ZONES.findIndex(
    (zone) => zone.panel === panel && (!zone.side || zone.side === from.side),
  );
  do index = (index + delta + EDITOR_ZONES.length) % EDITOR_ZONES.length;
  while (readOnly && EDITOR_ZONES[index].panel === 'columns');
  return EDITOR_ZONES[index].panel === 'configuration' ? { panel: sidePanel } : EDITOR_ZONES[index];
}

/** The panel in which the element lies. */
export function panelOf(element: Element, sidePanel: SidePanel): EditorPanel | null {
  if (element.closest(COLUMN_HANDLE)) return 'columns';
  if (element.closest('#editor-grid')) return 'board';
  if (element.closest(PANEL_ROOTS.levels)) return 'levels';
  if (element.closest(PANEL_ROOTS[sidePanel])) return sidePanel;
  return element.closest(`${PANEL_ROOTS.toolbar}, #btn-world-settings, ${LOCK_ROW}`) ? 'toolbar' : null;
}
