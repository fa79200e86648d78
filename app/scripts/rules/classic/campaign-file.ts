/** The classic campaign in its two forms: the record that service and editor hold, and `LEVELS.DAT`. */
import {
  CLASSIC_COLUMNS,
  CLASSIC_DEFAULT_SPEED,
  CLASSIC_MAX_LEVELS,
  CLASSIC_ROWS,
  CLASSIC_WORLDS,
  LEVEL_ENTRY_BYTES,
  LEVELS_HEADER_BYTES,
  LEVELS_MAGIC,
  TILE_POTION,
  TILE_RANDOM,
} from './dos-formats.ts';

export { CLASSIC_DEFAULT_SPEED, CLASSIC_MAX_LEVELS };
/** Where earlier editors kept a local copy of the campaign. Nothing writes it any more. */
export const CLASSIC_EDITOR_KEY = 'qv_classic_editor_v1';

/** Ten rows from the top, of eight tile ids from the left. */
export type ClassicBoard = number[][];

export interface ClassicLevel {
  /** Seconds; 0 for no limit. */
  timer: number;
  /** The links that the level asks for. */
  target: number;
  spawnColumn: number;
  /** How many kinds of block fall. */
  pool: number;
  speed?: number;
  /** One for each player. */
  boards: [ClassicBoard, ClassicBoard];
}

export interface ClassicWorld {
  id: number;
  levels: ClassicLevel[];
}

export interface ClassicCampaign {
  version: 1;
  worlds: ClassicWorld[];
}

/** Where a run begins, both counted from 1. */
export interface ClassicStart {
  world: number;
  level: number;
}

export const CLASSIC_PARAMETER_RANGES = {
  timer: [0, 255],
  target: [1, 99],
  spawnColumn: [0, CLASSIC_COLUMNS - 1],
  pool: [1, 25],
  speed: [1, 100],
} as const;

const BOARD_BYTES = CLASSIC_COLUMNS * CLASSIC_ROWS;
const fileSize = (levels: number) => LEVELS_HEADER_BYTES + LEVEL_ENTRY_BYTES * levels;
const sum = (values: Iterable<number>) => [...values].reduce((total, value) => total + value, 0);
const checksum = (file: Uint8Array) => sum(file.subarray(8)) & 0xffff;

const isWithin = (value: unknown, least: number, most: number) =>
  typeof value === 'number' && Number.isInteger(value) && value >= least && value <= most;
const isListOf = (value: unknown, least: number, most = least): value is unknown[] =>
  Array.isArray(value) && isWithin(value.length, least, most);
const isTile = (value: unknown) => value === TILE_RANDOM || isWithin(value, 0, TILE_POTION);
const fieldsOf = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};

function demand(holds: boolean, message: string): asserts holds {
  if (!holds) throw new Error(message);
}

function validateLevel(level: Record<string, unknown>): void {
  for (const name of ['speed', 'timer', 'target', 'spawnColumn', 'pool'] as const) {
    if (name === 'speed' && level.speed === undefined) continue;
    const [least, most] = CLASSIC_PARAMETER_RANGES[name];
    demand(isWithin(level[name], least, most), `Invalid Classic ${name}`);
  }
  demand(isListOf(level.boards, 2), 'Expected two Classic boards');
  for (const board of level.boards) {
    demand(isListOf(board, CLASSIC_ROWS), 'Expected ten Classic rows');
    for (const row of board) {
      // Spread, because `every` passes over the holes of a sparse list.
      demand(isListOf(row, CLASSIC_COLUMNS) && [...row].every(isTile), 'Invalid Classic tile');
    }
  }
}

/** Gives the same record back, or throws at the first rule that it breaks. */
export function validateClassicLevels(data: unknown): ClassicCampaign {
  const { version, worlds } = fieldsOf(data);
  demand(version === 1 && isListOf(worlds, CLASSIC_WORLDS), 'Invalid Classic worlds');
  for (const [index, world] of worlds.entries()) {
    const { id, levels } = fieldsOf(world);
    demand(id === index + 1 && isListOf(levels, 1, CLASSIC_MAX_LEVELS), 'Invalid Classic level count');
    for (const level of levels) validateLevel(fieldsOf(level));
  }
  return data as ClassicCampaign;
}

const isStart = (counts: number[], world: number, level: number) =>
  isWithin(world, 1, CLASSIC_WORLDS) && isWithin(level, 1, counts[world - 1]);

export function encodeClassicLevels(
  data: unknown,
  { world = 1, level = 1 }: Partial<ClassicStart> = {},
): Uint8Array<ArrayBuffer> {
  const { worlds } = validateClassicLevels(data);
  const counts = worlds.map(({ levels }) => levels.length);
  demand(isStart(counts, world, level), 'Invalid Classic start');

  const file = new Uint8Array(fileSize(sum(counts)));
  const view = new DataView(file.buffer);
  const writeWords = (at: number, words: number[]) => {
    for (const [index, word] of words.entries()) view.setUint16(at + 2 * index, word, true);
  };
  view.setUint32(0, LEVELS_MAGIC, true);
  writeWords(4, [file.length, 0, ...counts, world, level]);
  for (const [index, entry] of worlds.flatMap(({ levels }) => levels).entries()) {
    const { timer, target, spawnColumn, pool, speed = CLASSIC_DEFAULT_SPEED, boards } = entry;
    writeWords(fileSize(index), [timer, target, spawnColumn, pool | (speed << 8)]);
    file.set(boards.flat(2), fileSize(index) + 8);
  }
  writeWords(6, [checksum(file)]);
  return file;
}

/** The start that the file names is tested and dropped: it belongs to a run, not to the campaign. */
export function decodeClassicLevels(bytes: unknown): ClassicCampaign {
  demand(
    bytes instanceof Uint8Array &&
      isWithin(bytes.length, LEVELS_HEADER_BYTES, fileSize(CLASSIC_WORLDS * CLASSIC_MAX_LEVELS)),
    'Invalid LEVELS.DAT size',
  );
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  const word = (at: number) => view.getUint16(at, true);
  demand(
    view.getUint32(0, true) === LEVELS_MAGIC && word(4) === bytes.length && word(6) === checksum(bytes),
    'Invalid LEVELS.DAT header',
  );
  const counts = [8, 10, 12, 14].map(word);
  demand(
    counts.every((count) => isWithin(count, 1, CLASSIC_MAX_LEVELS)) && bytes.length === fileSize(sum(counts)),
    'Invalid LEVELS.DAT counts',
  );
  demand(isStart(counts, word(16), word(18)), 'Invalid LEVELS.DAT start');

  const readBoard = (at: number): ClassicBoard =>
    Array.from({ length: CLASSIC_ROWS }, (_, row) => [
      ...bytes.subarray(at + row * CLASSIC_COLUMNS, at + (row + 1) * CLASSIC_COLUMNS),
    ]);
  const readLevel = (at: number): ClassicLevel => ({
    timer: word(at),
    target: word(at + 2),
    spawnColumn: word(at + 4),
    pool: bytes[at + 6],
    speed: bytes[at + 7] || CLASSIC_DEFAULT_SPEED,
    boards: [readBoard(at + 8), readBoard(at + 8 + BOARD_BYTES)],
  });
  const worlds = counts.map((length, index) => ({
    id: index + 1,
    levels: Array.from({ length }, (_, level) => readLevel(fileSize(sum(counts.slice(0, index)) + level))),
  }));
  return validateClassicLevels({ version: 1, worlds });
}

export function cloneClassicLevels(data: ClassicCampaign): ClassicCampaign {
  return JSON.parse(JSON.stringify(data));
}

/** A valid copy in which every level has a speed and both players have the same board. */
export function unifyClassicBoards(data: unknown): ClassicCampaign {
  const campaign = cloneClassicLevels(validateClassicLevels(data));
  for (const level of campaign.worlds.flatMap(({ levels }) => levels)) {
    level.speed ??= CLASSIC_DEFAULT_SPEED;
    level.boards[1] = level.boards[0].map((row) => [...row]);
  }
  return campaign;
}

/** Equal for two campaigns exactly when the DOS program could not tell them apart. */
export function classicCampaignSignature(data: unknown): string {
  return encodeClassicLevels(data).join(',');
}

/** The local copy of an earlier editor, or else the fallback. Throws when the copy can't be read. */
export function loadClassicDraft(
  holder: { readonly localStorage: { getItem(key: string): string | null } },
  fallback: ClassicCampaign,
): ClassicCampaign {
  const text = holder.localStorage.getItem(CLASSIC_EDITOR_KEY);
  return unifyClassicBoards(text ? JSON.parse(text) : fallback);
}
