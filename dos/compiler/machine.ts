/** What a compiled program can ask of the PC. The compiler supplies these; in Node they don't exist. */

export declare function peek(segment: number, offset: number): number;
export declare function readPort(port: number): number;
export declare function writePort(port: number, value: number): void;
export declare function dataSegment(): number;
/** Within the data segment. */
export declare function addressOf(what: string | Uint8Array | Uint16Array | Int32Array): number;

// The rows that these three write lie 320 bytes apart. Width and height must be at least 1.

export declare function fillRows(
  segment: number,
  to: number,
  width: number,
  height: number,
  colour: number,
): void;
/** `stride` is the distance between the rows that are read. */
export declare function copyRows(
  toSegment: number,
  to: number,
  fromSegment: number,
  from: number,
  width: number,
  height: number,
  stride: number,
): void;
/** Copies tightly packed rows, passing over every 0 and adding the tint to all else. */
export declare function tintRows(
  toSegment: number,
  to: number,
  fromSegment: number,
  from: number,
  width: number,
  height: number,
  tint: number,
): void;

/** `registers` is a top-level array that holds ax, bx, cx and dx, before and after. Gives the carry flag. */
export declare function interrupt(vector: number, registers: Uint16Array): boolean;
export declare function onInterrupt(vector: number, handler: () => void): void;
