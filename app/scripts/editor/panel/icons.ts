/** Strokes on a square of 24. */
const ICON_PATHS = {
  back: 'M15 4l-8 8 8 8',
  editGlobe:
    'M19.8 9A9 9 0 1 0 9 19.8M2 11h12M11 2C6.5 6.5 5.8 12.5 9 17.5M11 2c2.2 2 3.5 4.2 4 6.5M12.5 22l1-4.2 6.3-6.3 3.2 3.2-6.3 6.3z',
  globe: 'M3 12a9 9 0 1 0 18 0 9 9 0 1 0-18 0h18M12 3c-5.5 5-5.5 13 0 18 5.5-5 5.5-13 0-18',
  help: 'M3 12a9 9 0 1 0 18 0 9 9 0 1 0-18 0M9.3 9.5c.3-3.3 5.4-3.1 5.4 0 0 2-2.7 2-2.7 4M12 16.9v.1',
  eye: 'M2 12c5-9 15-9 20 0-5 9-15 9-20 0M9 12a3 3 0 1 0 6 0 3 3 0 1 0-6 0',
  pencil: 'M4 20l1-5L16 4l4 4L9 19zM13.5 6.5l4 4',
  picture: 'M3 5h18v14H3zM3 17l6-6 5 5 3-3 4 4M16.5 9v.1',
  undo: 'M8 4L3 9l5 5M3 9h11.5a5.5 5.5 0 0 1 0 11H10',
  redo: 'M16 4l5 5-5 5M21 9H9.5a5.5 5.5 0 0 0 0 11H14',
  up: 'M12 20V4M6 10l6-6 6 6',
  down: 'M12 4v16M6 14l6 6 6-6',
  left: 'M20 12H4M10 6l-6 6 6 6',
  right: 'M4 12h16M14 6l6 6-6 6',
  eraser: 'M21 20H8l-5-5L14 4l7 7-9 9M8 10l7 7',
  bin: 'M4 7h16M9 7V4h6v3M6 7l1 13h10l1-13M10 11v5M14 11v5',
  import: 'M12 3v12M7 10l5 5 5-5M4 16v4h16v-4',
  copy: 'M9 9h11v11H9zM15 5V4H4v11h1',
  paste: 'M9 3h6v4H9zM9 5H5v16h14V5h-4M9 12h6M9 16h4',
  bulb: 'M9 17c0-3-3-3.5-3-8a6 6 0 0 1 12 0c0 4.5-3 5-3 8zM10 21h4',
  link: 'M10 14a4.5 4.5 0 0 0 6.4 0l3-3A4.5 4.5 0 0 0 13 4.6l-1 1M14 10a4.5 4.5 0 0 0-6.4 0l-3 3a4.5 4.5 0 0 0 6.4 6.4l1-1',
  columns: 'M9 7l-5 5 5 5M15 7l5 5-5 5',
} as const;

/**
 * The names come from the keys of the table, so an icon is added by one entry there and a misspelt
 * name fails type checking. A key serves twice: it picks the path and ends the class name. For
 * example, 'back' gives the classes ed-icon and ed-icon-back around the path of the arrow.
 * Renaming a key therefore also changes the class that a style rule would have to match. The
 * table's const assertion keeps its values read-only to the type checker.
 */
export type EditorIconName = keyof typeof ICON_PATHS;

/** The markup of an icon in the colour and size of the text around it. */
export const editorIcon = (name: EditorIconName): string =>
  `<svg class="ed-icon ed-icon-${name}" viewBox="0 0 24 24" aria-hidden="true"><path d="${ICON_PATHS[name]}"/></svg>`;
