// Remembers which pictures are drawn, so that a later start needn't run all the programs again to find out.
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';

export interface DrawnPictures {
  /** What decides how the pictures look: everything in art/, what that imports from app/, and the packages. */
  sources(): string;
  /** Whether all pictures, or at least the first ones, stand in app/assets as today's programs would draw them. */
  isComplete(firstOnly?: boolean): boolean;
  /** Call it when they are drawn, with the sources as they were before. */
  complete(sources: string, paths: readonly string[], firstOnly?: boolean): void;
}

interface Note {
  sources: string;
  paths: readonly string[];
  firstOnly: boolean;
}

const IMPORTED = /(?:from|import)\s*\(?\s*'(\.[^']+)'/g;

export function drawnPicturesOf(project: string): DrawnPictures {
  const note = join(project, '.cache', 'art', 'drawn.json');

  function sources(): string {
    const files = readdirSync(join(project, 'art'), { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => join(entry.parentPath, entry.name));
    const texts = new Map([[join(project, 'package-lock.json'), '']]);
    for (const file of [...texts.keys(), ...files]) collect(file, texts);
    const hash = createHash('sha256');
    for (const file of [...texts.keys()].sort()) hash.update(`${file}\0${texts.get(file)}\0`);
    return hash.digest('hex');
  }

  return {
    sources,
    isComplete(firstOnly = false) {
      try {
        const known: Note = JSON.parse(readFileSync(note, 'utf8'));
        if (known.firstOnly && !firstOnly) return false;
        const isThere = (path: string) => existsSync(join(project, 'app', 'assets', path));
        return known.paths.every(isThere) && known.sources === sources();
      } catch {
        return false;
      }
    },
    complete(known, paths, firstOnly = false) {
      mkdirSync(dirname(note), { recursive: true });
      writeFileSync(note, JSON.stringify({ sources: known, paths, firstOnly } satisfies Note));
    },
  };
}

/** Reads a file, and every file that it imports. */
function collect(file: string, texts: Map<string, string>): void {
  if (texts.get(file)) return;
  const text = readFileSync(file, 'utf8');
  texts.set(file, text);
  if (!file.endsWith('.ts')) return;
  for (const [, path = ''] of text.matchAll(IMPORTED)) {
    const target = resolve(dirname(file), path);
    const found = [`${target}.ts`, target].find((name) => /\.\w+$/.test(name) && existsSync(name));
    if (found) collect(found, texts);
  }
}
