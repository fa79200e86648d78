/** The game's disk as the emulator takes it: a ZIP archive with the program, its files and the PC's set-up. */
import { mkdirSync, readdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { strToU8, zipSync } from 'fflate';
import { drawArtFile } from '../art/classic/art-file.ts';
import { compile } from './compiler/compile.ts';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
export const SHIPPED_LEVELS = join(root, 'app/data/classic/levels.dat');
const BUNDLE = join(root, 'app/assets/classic/qx3.zip');
const SOURCES = ['dos', 'art/classic', 'app/data/classic', 'app/scripts/rules/classic'];

// The page adds the intro switch to the line that is the program's name alone.
const CONFIGURATION = `[sdl]
autolock=false
[cpu]
core=normal
cycles=fixed 20000
[mixer]
rate=44100
[speaker]
pcspeaker=true
[autoexec]
@echo off
mount c .
c:
cls
QX3.EXE
`;

/** A disk that starts this program. */
export const packProgram = (program: Uint8Array, files: Record<string, Uint8Array> = {}): Uint8Array =>
  zipSync({
    '.jsdos': { 'dosbox.conf': strToU8(CONFIGURATION), 'jsdos.json': strToU8('{"version":"8"}') },
    'QX3.EXE': program,
    ...files,
  });

export const buildBundle = (): Uint8Array =>
  packProgram(compile(join(root, 'dos/game/main.ts')), {
    'QX3.ART': drawArtFile(),
    'LEVELS.DAT': readFileSync(SHIPPED_LEVELS),
  });

const changedAt = (file: string) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;

/** Sees to it that the bundle stands in app/assets and is newer than all that it is made of. Gives the file. */
export function ensureBundle(): string {
  const sources = SOURCES.flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' }).map((name) =>
      join(root, folder, name),
    ),
  );
  if (changedAt(BUNDLE) <= Math.max(...sources.map(changedAt))) {
    // Finished aside: someone may be reading the old one.
    const aside = `${BUNDLE}.${process.pid}.part`;
    mkdirSync(dirname(BUNDLE), { recursive: true });
    writeFileSync(aside, buildBundle());
    renameSync(aside, BUNDLE);
  }
  return BUNDLE;
}
