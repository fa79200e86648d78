/**
 * Lays out a ZIP archive of one stored file by hand: local header and data, then the central
 * directory, then the end record. Both headers share one description, so their checksum, sizes and
 * name length agree. Numbers are written low byte first.
 */
const LOCAL_HEADER = 0x04034b50;
const CENTRAL_HEADER = 0x02014b50;
const END_OF_DIRECTORY = 0x06054b50;
const ZIP_VERSION = 20;
const FIRST_OF_JANUARY_1980 = 0x21;

const words = (...values: number[]) => values.flatMap((value) => [value & 0xff, (value >> 8) & 0xff]);
const longs = (...values: number[]) => values.flatMap((value) => words(value, value >>> 16));

function crc32(bytes: Uint8Array): number {
  let crc = ~0;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0);
  }
  // May be negative as a signed number; `longs` splits it by bits, so the bytes are right all the
  // same.
  return ~crc;
}

/** A ZIP archive of one uncompressed file, for the emulator to lay over the bundle. Equal files give equal bytes. */
export function createDosFileOverlay(filename: string, bytes: Uint8Array): Uint8Array {
  const name = new TextEncoder().encode(filename);
  const description = [
    ...words(ZIP_VERSION, 0, 0, 0, FIRST_OF_JANUARY_1980),
    ...longs(crc32(bytes), bytes.length, bytes.length),
    ...words(name.length, 0),
  ];
  const entry = [...longs(LOCAL_HEADER), ...description, ...name, ...bytes];
  const directory = [
    ...longs(CENTRAL_HEADER),
    ...words(ZIP_VERSION),
    ...description,
    ...words(0, 0, 0),
    ...longs(0, 0),
    ...name,
  ];
  // The directory starts right behind the entry, so the entry's length is its offset.
  const end = [
    ...longs(END_OF_DIRECTORY),
    ...words(0, 0, 1, 1),
    ...longs(directory.length, entry.length),
    ...words(0),
  ];
  return Uint8Array.from([...entry, ...directory, ...end]);
}

export const createHighScoreOverlay = (bytes: Uint8Array): Uint8Array =>
  createDosFileOverlay('HISCORES.DAT', bytes);
