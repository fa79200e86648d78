/*
 * Lets tests run the drive code in memory, with a drive, a page and little-endian bytes that carry
 * a valid check word.
 */
import type { DosDrive } from './drive-poll';

export const ascii = (text: string) => Uint8Array.from(text, (character) => character.charCodeAt(0));
export const words = (...values: number[]) => values.flatMap((value) => [value & 0xff, (value >> 8) & 0xff]);

/** The bytes with their check word behind them. */
export function checked(bytes: number[], mask: number): number[] {
  // Even offsets are low bytes and odd ones high: 1, 2, 3, 4 add up to 0x0201 + 0x0403 = 0x0604.
  // Any carry above 16 bits is dropped by words().
  const sum = bytes.reduce((total, byte, at) => total + (at % 2 ? byte << 8 : byte), 0);
  return [...bytes, ...words(sum ^ mask)];
}

/** A drive whose files a test may change; null stands for a directory. */
export const fakeDrive = (files: Record<string, Uint8Array | null>): DosDrive => ({
  fsTree: async () => ({
    nodes: Object.entries(files).map(([name, bytes]) => ({
      name,
      size: bytes?.length ?? null,
      nodes: bytes ? null : [],
    })),
  }),
  fsReadFile: async (name) => files[name]!,
});

export function fakePage() {
  const stored = new Map<string, string>();
  return {
    stored,
    // Node returns a timer object; its number is enough for clearTimeout.
    setTimeout: (callback: () => void, milliseconds: number) => Number(setTimeout(callback, milliseconds)),
    clearTimeout: (timer: number) => clearTimeout(timer),
    localStorage: {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, value: string) => void stored.set(key, value),
    },
    document: Object.assign(new EventTarget(), { hidden: false }),
  };
}
