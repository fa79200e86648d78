/** Files, through DOS. Each is closed at once, because the page can read only closed files. */
import { addressOf, copyRows, dataSegment, interrupt, peek } from '../../compiler/machine.ts';

const CREATE = 0x3c00;
const OPEN_TO_READ = 0x3d00;
const OPEN_TO_WRITE = 0x3d01;
const CLOSE = 0x3e00;
const READ = 0x3f00;
const WRITE = 0x4000;
const SEEK = 0x4200;
const SEEK_FROM_END = 0x4202;
const GET_PROGRAM_PREFIX = 0x6200;
const COMMAND_TAIL = 0x80;

const registers = new Uint16Array(4);
/** For anyone's passing use. */
export const buffer = new Uint8Array(8192);

/** Gives ax, or -1 for a failure. */
function dos(ax: number, bx: number, cx: number, dx: number): number {
  registers[0] = ax;
  registers[1] = bx;
  registers[2] = cx;
  registers[3] = dx;
  return interrupt(0x21, registers) ? -1 : registers[0];
}

/** Gives the number of bytes read: 0 for a file that isn't there. */
export function readFile(name: string, position: number, into: Uint8Array, count: number): number {
  const file = dos(OPEN_TO_READ, 0, 0, addressOf(name));
  if (file < 0) return 0;
  dos(SEEK, file, position >> 16, position);
  const read = dos(READ, file, count, addressOf(into));
  dos(CLOSE, file, 0, 0);
  return Math.max(0, read);
}

/** Reads to the start of another segment. Answers whether all of it was there. */
export function readFar(name: string, position: number, segment: number, count: number): boolean {
  for (let done = 0; done < count; done += buffer.length) {
    const part = Math.min(buffer.length, count - done);
    if (readFile(name, position + done, buffer, part) < part) return false;
    copyRows(segment, done, dataSegment(), addressOf(buffer), part, 1, 0);
  }
  return true;
}

function writeAndClose(file: number, count: number): void {
  if (file < 0) return;
  dos(SEEK_FROM_END, file, 0, 0);
  dos(WRITE, file, count, addressOf(buffer));
  dos(CLOSE, file, 0, 0);
}

/** Makes a file of the first bytes of the buffer. */
export function writeFile(name: string, count: number): void {
  writeAndClose(dos(CREATE, 0, 0, addressOf(name)), count);
}

export function appendToFile(name: string, count: number): void {
  const file = dos(OPEN_TO_WRITE, 0, 0, addressOf(name));
  if (file < 0) writeFile(name, count);
  else writeAndClose(file, count);
}

/** A little-endian number in the buffer. */
export function numberAt(at: number, width: number): number {
  let value = 0;
  for (let index = 0; index < width; index++) value |= buffer[at + index] << (8 * index);
  return value;
}

export function putNumber(at: number, width: number, value: number): void {
  for (let index = 0; index < width; index++) buffer[at + index] = value >> (8 * index);
}

/** The check word of the buffer's words from one offset up to another. */
export function checkWord(from: number, to: number, mask: number): number {
  let sum = 0;
  for (let at = from; at < to; at += 2) sum += numberAt(at, 2);
  return (sum & 0xffff) ^ mask;
}

export function print(text: string): void {
  dos(WRITE, 1, text.length, addressOf(text));
}

/** Whether the command line holds this word, in either case. */
export function hasSwitch(word: string): boolean {
  dos(GET_PROGRAM_PREFIX, 0, 0, 0);
  const prefix = registers[1];
  for (let start = 0; start + word.length <= peek(prefix, COMMAND_TAIL); start++) {
    let same = 0;
    while (
      same < word.length &&
      (peek(prefix, COMMAND_TAIL + 1 + start + same) | 32) === (word.charCodeAt(same) | 32)
    )
      same++;
    if (same === word.length) return true;
  }
  return false;
}

/** The BIOS clock: 18.2 a second since midnight. */
export function biosTicks(): number {
  registers[0] = 0;
  interrupt(0x1a, registers);
  return (registers[2] << 16) | registers[3];
}
