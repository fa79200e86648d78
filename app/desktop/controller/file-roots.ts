/*
 * Decides which folders may be browsed and whether a path lies within them. Candidates are
 * gathered from the system, then `existingRoots` keeps those that are folders, under their real
 * paths. A path that is asked for is followed through its links in the same way, so real paths are
 * compared with real paths.
 */
import { readFile, realpath, stat } from 'node:fs/promises';
import { homedir } from 'node:os';
import { basename, isAbsolute, join, sep } from 'node:path';

/** A place from which the player may browse. The page translates the ids that it knows. */
export interface FileRoot {
  id: string;
  label: string;
  path: string;
}

const isWindows = process.platform === 'win32';
/**
 * Windows ignores case in paths. This form is for comparing only; the stored paths keep their
 * case.
 */
const comparable = (path: string) => (isWindows ? path.toLowerCase() : path);

export async function systemRootCandidates(): Promise<FileRoot[]> {
  const home = homedir();
  // Linux names the player's folders in their language, and lists them here.
  const listFile = join(process.env.XDG_CONFIG_HOME || join(home, '.config'), 'user-dirs.dirs');
  // Where the list is missing, as on other systems, the empty text matches nothing and the English
  // folder names under home are used.
  const listed = await readFile(listFile, 'utf8').catch(() => '');
  const own = (label: string, name: string): FileRoot => {
    // With the home `/home/me`, the line `XDG_PICTURES_DIR="$HOME/Bilder"` gives
    // `/home/me/Bilder`. The replacement is a function because `replace` would treat a `$` in a
    // plain string specially.
    const path = listed.match(new RegExp(`^XDG_${name}_DIR="(.+)"`, 'm'))?.[1].replace('$HOME', () => home);
    return { id: label.toLowerCase(), label, path: path ?? join(home, label) };
  };
  // Letters without a drive are harmless, since `existingRoots` drops them.
  const drives = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map((letter) => ({
    id: `drive-${letter.toLowerCase()}`,
    label: `${letter}:`,
    path: `${letter}:\\`,
  }));
  const mounts = [
    { id: 'mounts', label: 'Mounted storage', path: '/mnt' },
    { id: 'media', label: 'Media', path: '/media' },
    { id: 'removable', label: 'Removable storage', path: `/run/media/${basename(home)}` },
    { id: 'volumes', label: 'Volumes', path: '/Volumes' },
  ];
  // The order counts: when two candidates are the same folder, `existingRoots` keeps the first
  // with its label.
  return [
    own('Pictures', 'PICTURES'),
    own('Downloads', 'DOWNLOAD'),
    own('Desktop', 'DESKTOP'),
    own('Documents', 'DOCUMENTS'),
    { id: 'home', label: 'Home', path: home },
    ...(isWindows ? drives : mounts),
  ];
}

/** What stands behind a path once its links are followed; null when nothing does. */
export async function followPath(path: string) {
  try {
    // The facts are taken from the resolved path, so both describe the same file. Any error, such
    // as a denied access, also ends in null.
    const real = await realpath(path);
    return { path: real, facts: await stat(real) };
  } catch {
    return null;
  }
}

/** The candidates that are folders, each real folder once. */
export async function existingRoots(candidates: readonly FileRoot[]): Promise<FileRoot[]> {
  const roots: FileRoot[] = [];
  for (const candidate of candidates) {
    // One after another, since each candidate is compared with the roots already kept.
    const found = await followPath(candidate.path);
    if (!found?.facts.isDirectory() || roots.some(({ path }) => comparable(path) === comparable(found.path)))
      continue;
    roots.push({ ...candidate, path: found.path });
  }
  return roots;
}

/**
 * Expects a path whose links and dots are already resolved, and counts a root as within itself.
 * The added separator keeps `/home/me-too` out of `/home/me`; a root such as `C:\` already ends
 * with one and must not get a second.
 */
export function controllerFilePathWithinRoots(candidate: string, roots: readonly FileRoot[]): boolean {
  const path = comparable(candidate);
  return roots
    .map((root) => comparable(root.path))
    .some((root) => path === root || path.startsWith(root.endsWith(sep) ? root : root + sep));
}

/**
 * Callers must go on with the returned path, not the one they passed in, because only the real
 * path was checked.
 */
export async function resolveControllerFilePath(
  path: unknown,
  expectedType: 'directory' | 'file',
  roots: readonly FileRoot[],
) {
  // A relative path would depend on the folder the process runs in, so it is refused.
  if (typeof path !== 'string' || !isAbsolute(path)) throw new Error('Invalid path');
  const found = await followPath(path);
  if (!found) throw new Error('Path not found');
  if (!controllerFilePathWithinRoots(found.path, roots)) throw new Error('Path outside allowed locations');
  if (expectedType === 'directory' && !found.facts.isDirectory()) throw new Error('Not a directory');
  if (expectedType === 'file' && !found.facts.isFile()) throw new Error('Not a file');
  return found;
}
