export interface EditorStyleGroup {
  /** The id of the page's placeholder before which the sheets stand. */
  anchor: string;
  sheets: readonly { name: string; address: string }[];
}

/** The session dialogs are also shown outside a visit, and bring their sheet themselves. */
const ADDRESSES = import.meta.glob<string>(['../../../styles/editor/*.css', '!**/session-dialogs.css'], {
  query: '?url',
  import: 'default',
  eager: true,
});

/** The other sheets refine these. */
const FIRST = ['base', 'layout', 'stage', 'side-panel'];
/** These refine the game's own sheets. */
const LATE = ['config-drag', 'editor-play'];

const SHEETS = Object.entries(ADDRESSES).map(([path, address]) => ({
  name: path.replace(/^.*\/|\.css$/g, ''),
  address,
}));

const sheetsNamed = (names: string[]) =>
  names.flatMap((name) => SHEETS.filter((sheet) => sheet.name === name));
const OTHERS = SHEETS.filter(({ name }) => !FIRST.includes(name) && !LATE.includes(name));

/** Every sheet of `styles/editor/`, in the order of the cascade. */
export const EDITOR_STYLE_GROUPS: readonly EditorStyleGroup[] = [
  { anchor: 'editor-style-base-slot', sheets: [...sheetsNamed(FIRST), ...OTHERS] },
  { anchor: 'editor-style-late-slot', sheets: sheetsNamed(LATE) },
];
