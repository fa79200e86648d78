import { INSTRUCTIONS, type Instruction, type Jump } from './instructions.ts';

/** A place in the code; it may be jumped to before it is placed. */
export interface Label {
  at?: number;
}

export interface Assembler {
  /** An operand given as a function is asked for once all code stands. */
  emit(instruction: Instruction, operand?: number | (() => number)): void;
  /** Several instructions without operands. */
  emitAll(...instructions: Instruction[]): void;
  jump(instruction: Jump, to: Label): void;
  /** Puts the label, or a new one, at the next instruction. */
  place(label?: Label): Label;
  /** The length of the code in paragraphs of 16 bytes: the data segment lies so far behind the code's. */
  paragraphs(): number;
  finish(): number[];
}

export const littleEndian = (value: number, width: number): number[] =>
  Array.from({ length: width }, (_, index) => (value >> (8 * index)) & 0xff);

export function offsetOf(label: Label): number {
  if (label.at === undefined) throw new Error('a label was never placed');
  return label.at;
}

export function createAssembler(): Assembler {
  const code: number[] = [];
  const open: { at: number; width: number; value: (end: number) => number }[] = [];

  function encode(instruction: Instruction, value: (end: number) => number): void {
    for (const [part] of INSTRUCTIONS[instruction].matchAll(/\/\d|\w\w/g)) {
      if (part[0] === '/') {
        const width = Number(part[1]);
        open.push({ at: code.length, width, value });
        code.push(...littleEndian(0, width));
      } else code.push(Number.parseInt(part, 16));
    }
  }
  const emit: Assembler['emit'] = (instruction, operand = 0) =>
    encode(instruction, typeof operand === 'number' ? () => operand : operand);

  return {
    emit,
    emitAll(...instructions) {
      for (const instruction of instructions) emit(instruction);
    },
    jump: (instruction, to) => encode(instruction, (end) => offsetOf(to) - end),
    place: (label = {}) => Object.assign(label, { at: code.length }),
    paragraphs: () => Math.ceil(code.length / 16),
    finish() {
      for (const { at, width, value } of open)
        code.splice(at, width, ...littleEndian(value(at + width), width));
      return code;
    },
  };
}
