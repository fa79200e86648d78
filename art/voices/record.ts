/**
 * Makes the game's recorded sounds in app/assets; no package and no microphone needed.
 *
 *   node --import tsx art/voices/record.ts
 *
 * The paths end in .mp3 and the files hold plain PCM: the page's decoder goes by the content.
 */
import { mkdir, rename, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { level } from './cave';
import { recordings } from './lines';
import { RATE } from './throat';

const assets = join(dirname(fileURLToPath(import.meta.url)), '..', '..', 'app', 'assets');

/** 16 bits, one channel. */
function encodeWave(sound: Float32Array) {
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

/** @param path under `folder` */
export async function record(path: string, folder = assets) {
  const { level: peak, perform } = recordings[path];
  const file = join(folder, path);
  const aside = `${file}.${process.pid}.part`;
  await mkdir(dirname(file), { recursive: true });
  // Written aside and renamed, so that nobody ever loads half a file.
  await writeFile(aside, encodeWave(level(perform(), peak)));
  await rename(aside, file);
}

const made: Map<string, Promise<void>> = new Map();

/**
 * Sees to it that a recording stands in app/assets, for a server that was asked for it. Every process
 * makes its
 * own: that takes a moment, and no file outlives a change of its script.
 * @param path under app/assets; nothing happens for one that is no recording
 */
export async function ensureRecording(path: string) {
  if (!Object.hasOwn(recordings, path)) return;
  const making = made.get(path) ?? record(path);
  made.set(path, making);
  await making;
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  for (const path of Object.keys(recordings)) {
    await record(path);
    console.log(path);
  }
}
