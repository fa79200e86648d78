/**
 * Makes the game's recorded sounds in app/assets; no package and no microphone needed.
 *
 *   node art/voices/record.mjs             what is missing
 *   node art/voices/record.mjs --all       everything anew
 *
 * The paths end in .mp3 and the files hold plain PCM: the page's decoder goes by the content.
 */
import { existsSync } from 'node:fs';
import { mkdir, rename, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { level } from './cave.mjs';
import { recordings } from './lines.mjs';
import { RATE } from './throat.mjs';

const here = dirname(fileURLToPath(import.meta.url));
const assets = join(here, '..', '..', 'app', 'assets');

/** 16 bits, one channel. @param {Float32Array} sound */
export function encodeWave(sound) {
  const data = sound.length * 2;
  const file = Buffer.alloc(44 + data);
  file.write('RIFF', 0);
  file.writeUInt32LE(36 + data, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(RATE, 24);
  file.writeUInt32LE(RATE * 2, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(data, 40);
  sound.forEach((sample, i) => {
    file.writeInt16LE(Math.round(Math.max(-1, Math.min(1, sample)) * 32767), 44 + i * 2);
  });
  return file;
}

/**
 * Writes the recordings that are missing under app/assets, or all of them.
 * @param {{ all?: boolean, folder?: string }} [options]
 * @returns {Promise<string[]>} the paths that were written
 */
export async function makeRecordings({ all = false, folder = assets } = {}) {
  const paths = Object.keys(recordings).filter((path) => all || !existsSync(join(folder, path)));
  for (const path of paths) {
    const { level: peak, perform } = recordings[path];
    const file = join(folder, path);
    await mkdir(dirname(file), { recursive: true });
    // Written aside and renamed, so that nobody ever loads half a file.
    await writeFile(`${file}.${process.pid}`, encodeWave(level(perform(), peak)));
    await rename(`${file}.${process.pid}`, file);
  }
  return paths;
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const made = await makeRecordings({ all: process.argv.includes('--all') });
  console.log(made.length > 0 ? `Recorded ${made.join(', ')}` : 'Every recording is there');
}
