/** LEVELS.DAT. It can be far larger than our memory allows, so only the level in play is held. */
import {
  CLASSIC_MAX_LEVELS,
  CLASSIC_WORLDS,
  LEVEL_ENTRY_BYTES,
  LEVELS_HEADER_BYTES,
  LEVELS_MAGIC,
} from '../../../app/scripts/rules/classic/dos-formats.ts';
import { buffer, numberAt, readFile } from '../pc/files.ts';
import { levelEntry } from '../rules/level.ts';

const FILE = 'LEVELS.DAT';
const CHECKED_FROM = 8;

export const levelCounts = new Int32Array(CLASSIC_WORLDS);
/** Worlds and levels count from 0 in the program, and from 1 in files and on the screen. */
export let startWorld = 0;
export let startLevel = 0;

function positionOf(world: number, level: number): number {
  let before = level;
  for (let earlier = 0; earlier < world; earlier++) before += levelCounts[earlier];
  return LEVELS_HEADER_BYTES + before * LEVEL_ENTRY_BYTES;
}

function isIntact(length: number, checksum: number): boolean {
  let position = CHECKED_FROM;
  let sum = 0;
  for (;;) {
    const count = readFile(FILE, position, buffer, buffer.length);
    if (count === 0) return position === length && (sum & 0xffff) === checksum;
    for (let at = 0; at < count; at++) sum += buffer[at];
    position += count;
  }
}

/** Answers whether the file is sound. */
export function openCampaign(): boolean {
  if (readFile(FILE, 0, buffer, LEVELS_HEADER_BYTES) < LEVELS_HEADER_BYTES) return false;
  if (numberAt(0, 4) !== LEVELS_MAGIC) return false;
  for (let world = 0; world < CLASSIC_WORLDS; world++) {
    levelCounts[world] = numberAt(8 + 2 * world, 2);
    if (levelCounts[world] < 1 || levelCounts[world] > CLASSIC_MAX_LEVELS) return false;
  }
  startWorld = numberAt(16, 2) - 1;
  startLevel = numberAt(18, 2) - 1;
  if (startWorld < 0 || startWorld >= CLASSIC_WORLDS) return false;
  if (startLevel < 0 || startLevel >= levelCounts[startWorld]) return false;
  const length = numberAt(4, 2);
  return length === positionOf(CLASSIC_WORLDS, 0) && isIntact(length, numberAt(6, 2));
}

export function loadLevel(world: number, level: number): void {
  readFile(FILE, positionOf(world, level), levelEntry, LEVEL_ENTRY_BYTES);
}
