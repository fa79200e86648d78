export const viewOf = (bytes: Uint8Array) => new DataView(bytes.buffer, bytes.byteOffset, bytes.length);

/** One character for each byte, whatever the code page makes of it. */
export const textOf = (bytes: Uint8Array) => Array.from(bytes, (byte) => String.fromCharCode(byte)).join('');

/** Whether the last word is the sum of the words before it, under the format's mask. */
export function hasCheckWord(bytes: Uint8Array, mask: number): boolean {
  const view = viewOf(bytes);
  const last = bytes.length - 2;
  let sum = 0;
  for (let at = 0; at < last; at += 2) sum += view.getUint16(at, true);
  return view.getUint16(last, true) === ((sum & 0xffff) ^ mask);
}
