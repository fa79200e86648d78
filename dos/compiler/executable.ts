import { littleEndian } from './assembler.ts';

const HEADER_BYTES = 32;
const MAX_CODE = 0xfff0;
/** The rest of the data segment is the stack. */
const MAX_DATA = 0xf000;
/** In paragraphs: the data segment and three more of 64 KB behind it, which the program may use as it likes. */
const MEMORY_NEEDED = 0x4000;

/** An MZ file with one segment of code and one of data, and so without relocations. */
export function linkExecutable(code: number[], data: number[]): Uint8Array {
  if (code.length > MAX_CODE || data.length > MAX_DATA)
    throw new Error(`The program is too large: ${code.length} bytes of code, ${data.length} of data`);
  const codeParagraphs = Math.ceil(code.length / 16);
  const dataOffset = HEADER_BYTES + codeParagraphs * 16;
  const file = new Uint8Array(dataOffset + data.length);
  const header = {
    signature: 0x5a4d,
    bytesInLastPage: file.length % 512,
    pages: Math.ceil(file.length / 512),
    relocations: 0,
    headerParagraphs: HEADER_BYTES / 16,
    leastMemory: MEMORY_NEEDED,
    mostMemory: 0xffff,
    ss: codeParagraphs,
    sp: 0xfffe,
    checksum: 0,
    ip: 0,
    cs: 0,
    relocationTable: 0x1c,
  };
  file.set(Object.values(header).flatMap((word) => littleEndian(word, 2)));
  file.set(code, HEADER_BYTES);
  file.set(data, dataOffset);
  return file;
}
