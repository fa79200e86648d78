/*
 * Lets the page list folders and read files, but only below a set of root folders and only for
 * known kinds of file. Paths from the page go through `resolveControllerFilePath`, which follows
 * links before it compares with the roots; the code here then works with the real path. `getRoots`
 * looks the roots up anew, and the other methods use the set held since. Refusals are thrown as
 * errors.
 */
import { readdir, readFile } from 'node:fs/promises';
import { basename, dirname, extname, join } from 'node:path';
import {
  controllerFilePathWithinRoots,
  existingRoots,
  type FileRoot,
  followPath,
  resolveControllerFilePath,
  systemRootCandidates,
} from './file-roots';
import { type ImagePreview, NO_IMAGE, previewImage } from './image-preview';

const MIB = 1024 * 1024;
const MAX_SVG_BYTES = 32 * 1024;
/**
 * Bounds the names that are looked up on disk, whereas `ENTRIES_SHOWN` bounds the finished list.
 */
const ENTRIES_READ = 800;
const ENTRIES_SHOWN = 400;

/**
 * Keyed by `unknown`, so the page's value can be looked up as it comes.
 */
const CONTROLLER_FILE_SPECS = new Map<unknown, { extensions: string[]; maxBytes: number }>([
  ['cover', { extensions: ['.jpg', '.jpeg', '.png'], maxBytes: 20 * MIB }],
  ['background', { extensions: ['.svg', '.jpg', '.jpeg', '.png'], maxBytes: 20 * MIB }],
  ['map', { extensions: ['.png'], maxBytes: 20 * MIB }],
  ['json', { extensions: ['.json'], maxBytes: 2 * MIB }],
]);

const CONTROLLER_FILE_MIMES: Readonly<Record<string, string>> = {
  '.svg': 'image/svg+xml',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.png': 'image/png',
  '.json': 'application/json',
};

/**
 * `path` is the real path behind any link, while `name` is the one in the listed folder. A folder
 * has size 0 and no extension.
 */
interface Entry {
  type: 'directory' | 'file';
  name: string;
  path: string;
  extension?: string;
  size: number;
}

/** The disk's side of picking a file with a controller. Every argument comes from the page, unchecked. */
export interface FileBrowser {
  getRoots(kind: unknown): Promise<FileRoot[]>;
  list(
    directory: unknown,
    kind: unknown,
  ): Promise<{ directory: string; parent: string | null; entries: Entry[] }>;
  preview(
    path: unknown,
    kind: unknown,
  ): Promise<ImagePreview & { kind: 'json' | 'image'; name: string; size: number }>;
  read(path: unknown, kind: unknown): Promise<{ name: string; type: string; size: number; base64: string }>;
}

function controllerFileSpec(kind: unknown) {
  const spec = CONTROLLER_FILE_SPECS.get(kind);
  if (!spec) throw new Error('Unsupported file type');
  return spec;
}

const extensionOf = (name: string) => extname(name).toLowerCase();
const naturally = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
/**
 * A folder against a file gives -1 and goes first. Two of the same type give 0, so their names
 * decide, with `map2` before `map10`.
 */
const inListOrder = (a: Entry, b: Entry) =>
  Number(a.type === 'file') - Number(b.type === 'file') || naturally.compare(a.name, b.name);

export function createFileBrowser(rootCandidates = systemRootCandidates): FileBrowser {
  // Holds the promise, not its result, so calls that overlap share one lookup.
  let held: Promise<FileRoot[]> | undefined;

  function controllerFileBrowserRoots(refresh = false): Promise<FileRoot[]> {
    if (refresh || !held) held = rootCandidates().then(existingRoots);
    return held;
  }

  // The shared gate of `preview` and `read`. The extension is that of the real file: a link
  // `posing.png` to `notes.txt` counts as `.txt` and is refused.
  async function allowedFile(asked: unknown, kind: unknown) {
    const { extensions, maxBytes } = controllerFileSpec(kind);
    const { path, facts } = await resolveControllerFilePath(
      asked,
      'file',
      await controllerFileBrowserRoots(),
    );
    const extension = extensionOf(path);
    if (!extensions.includes(extension)) throw new Error('File type not allowed');
    // An SVG has its own, lower limit, whatever its kind allows. The size comes from the file's
    // facts, so an oversized file is refused before it is loaded.
    if (facts.size > (extension === '.svg' ? MAX_SVG_BYTES : maxBytes)) throw new Error('File is too large');
    return { path, extension, name: basename(path), size: facts.size };
  }

  return {
    async getRoots(kind) {
      // Called for its error alone; the roots are the same for each known kind.
      controllerFileSpec(kind);
      return controllerFileBrowserRoots(true);
    },

    async list(asked, kind) {
      const { extensions } = controllerFileSpec(kind);
      const roots = await controllerFileBrowserRoots();
      const { path: directory } = await resolveControllerFilePath(asked, 'directory', roots);

      // Null leaves an entry out: a dead link, a target outside the roots, or a file of another
      // type. One such entry doesn't fail the whole list.
      async function entryOf(name: string): Promise<Entry | null> {
        const found = await followPath(join(directory, name));
        if (!found || !controllerFilePathWithinRoots(found.path, roots)) return null;
        const { path, facts } = found;
        if (facts.isDirectory()) return { type: 'directory', name, path, size: 0 };
        const extension = extensionOf(name);
        if (!facts.isFile() || !extensions.includes(extension)) return null;
        return { type: 'file', name, path, extension, size: facts.size };
      }

      // The cut comes before the lookups, to limit them, and counts hidden names too. Of 1000
      // names, the last 200 that `readdir` gives are not considered.
      const names = (await readdir(directory)).slice(0, ENTRIES_READ).filter((name) => !name.startsWith('.'));
      const entries = (await Promise.all(names.map(entryOf))).filter((entry) => entry !== null);
      const above = dirname(directory);
      // The top of a disk is its own `dirname`, hence the first check. A root inside another one,
      // such as a folder in the player's home, does have a parent.
      const parent = above !== directory && controllerFilePathWithinRoots(above, roots) ? above : null;
      // Sorting before the cut means that files are dropped before folders.
      return { directory, parent, entries: entries.sort(inListOrder).slice(0, ENTRIES_SHOWN) };
    },

    async preview(asked, kind) {
      const { path, extension, name, size } = await allowedFile(asked, kind);
      // JSON gets no picture, so its content isn't read for a preview.
      if (extension === '.json') return { kind: 'json', name, size, ...NO_IMAGE };
      return { kind: 'image', name, size, ...(await previewImage(await readFile(path), kind === 'map')) };
    },

    async read(asked, kind) {
      const { path, extension, name } = await allowedFile(asked, kind);
      const content = await readFile(path);
      const type = CONTROLLER_FILE_MIMES[extension] ?? 'application/octet-stream';
      // The size is that of the bytes just read, so it fits `base64` even if the file changed
      // after the check.
      return { name, type, size: content.length, base64: content.toString('base64') };
    },
  };
}
