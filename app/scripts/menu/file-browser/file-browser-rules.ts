/*
 * Makes the file dialog's decisions that need no page: which texts and first folder go with a kind
 * of file, how a root is called, which root a folder lies in, and how sizes and badges read. The
 * functions keep no state; they work from their arguments and constant tables, and translation is
 * passed in as a function.
 */
import type { ControllerFileKind, FileBrowserEntry, FileBrowserRoot } from './file-browser-types';

/** The texts' keys, and the folder where such files are looked for first. */
interface FileKindFacts {
  title: string;
  filter: string;
  firstRoot: string;
}

const JSON_FILES: FileKindFacts = {
  title: 'fileBrowser.chooseJson',
  filter: 'fileBrowser.filterJson',
  firstRoot: 'downloads',
};

const KINDS: Readonly<Partial<Record<ControllerFileKind, FileKindFacts>>> = {
  cover: { title: 'campaigns.chooseCover', filter: 'fileBrowser.filterCover', firstRoot: 'pictures' },
  background: {
    title: 'fileBrowser.chooseBackground',
    filter: 'fileBrowser.filterBackground',
    firstRoot: 'pictures',
  },
  map: { title: 'fileBrowser.chooseMap', filter: 'fileBrowser.filterMap', firstRoot: 'pictures' },
};

/**
 * 'json' has no entry in the table and gets its facts through the fallback.
 */
export const fileKindFacts = (kind: ControllerFileKind): FileKindFacts => KINDS[kind] ?? JSON_FILES;

const NAMED_ROOTS: ReadonlySet<string> = new Set([
  'pictures',
  'downloads',
  'desktop',
  'documents',
  'home',
  'mounts',
]);
const STORAGE_ROOTS: ReadonlySet<string> = new Set(['media', 'removable', 'volumes']);

export function _controllerFileBrowserRootLabel(
  { id, label }: Pick<FileBrowserRoot, 'id' | 'label'>,
  t: (key: string) => string,
): string {
  if (NAMED_ROOTS.has(id)) return t(`fileBrowser.root.${id}`);
  if (id.startsWith('drive-')) return label || t('fileBrowser.root.drive');
  if (STORAGE_ROOTS.has(id)) return t('fileBrowser.root.mounts');
  return label || 'Home';
}

/** Whether the path is the root itself or lies in it. */
export function isWithinRoot(path: string, root: string): boolean {
  if (!path || !root) return false;
  const [inner, outer] = [path.toLowerCase(), root.toLowerCase()];
  if (inner === outer) return true;
  // A root such as 'c:\' already ends in a separator; adding another would match nothing. Other
  // roots need one added, or '/home/anabel' would count as inside '/home/ana'.
  if (/[\\/]$/.test(outer)) return inner.startsWith(outer);
  return inner.startsWith(`${outer}/`) || inner.startsWith(`${outer}\\`);
}

/** The innermost root that the folder lies in. */
export function rootOfFolder(
  roots: readonly FileBrowserRoot[],
  directory: string,
): FileBrowserRoot | undefined {
  // Matching roots are all prefixes of the same folder, so the longest is the innermost. The
  // filter's new array keeps the sort off the caller's list.
  return roots
    .filter(({ path }) => isWithinRoot(directory, path))
    .sort((one, other) => other.path.length - one.path.length)[0];
}

const KIB = 1024;
const MIB = KIB * KIB;

export function fileSizeText(bytes: number): string {
  if (bytes < KIB) return `${bytes} B`;
  // Rounding never moves up a unit: 1048575 bytes read '1024 KB'.
  if (bytes < MIB) return `${Math.max(1, Math.round(bytes / KIB))} KB`;
  const size = bytes / MIB;
  // 1.5 MB keeps its decimal, while 10 MB and more are rounded to whole numbers.
  return `${size.toFixed(size < 10 ? 1 : 0)} MB`;
}

const BADGE_LENGTH = 5;

/** What stands for a file without a picture; empty for a folder. */
export const fileBadge = ({ type, extension = '' }: Pick<FileBrowserEntry, 'type' | 'extension'>): string =>
  type === 'directory' ? '' : extension.replace(/^\./, '').slice(0, BADGE_LENGTH).toUpperCase();
