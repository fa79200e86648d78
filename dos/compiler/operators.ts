/*
 * Pairs JavaScript's operators with their machine code: arithmetic also has a function for folding
 * constants at build time, and comparisons have a jump for either outcome. An operator without an
 * entry yields undefined, which callers must handle.
 */
import type { Instruction, Jump } from './instructions.ts';

interface Arithmetic {
  fold(left: number, right: number): number;
  /** From eax and ecx to eax. */
  code: Instruction[];
}

export const ARITHMETIC: Record<string, Arithmetic | undefined> = {
  '+': { fold: (a, b) => a + b, code: ['add eax,ecx'] },
  '-': { fold: (a, b) => a - b, code: ['sub eax,ecx'] },
  '*': { fold: (a, b) => a * b, code: ['imul eax,ecx'] },
  '%': { fold: (a, b) => a % b, code: ['cdq', 'idiv ecx', 'mov eax,edx'] },
  '&': { fold: (a, b) => a & b, code: ['and eax,ecx'] },
  '|': { fold: (a, b) => a | b, code: ['or eax,ecx'] },
  '^': { fold: (a, b) => a ^ b, code: ['xor eax,ecx'] },
  '<<': { fold: (a, b) => a << b, code: ['shl eax,cl'] },
  '>>': { fold: (a, b) => a >> b, code: ['sar eax,cl'] },
  '>>>': { fold: (a, b) => a >>> b, code: ['shr eax,cl'] },
};

/**
 * The jumps are the signed ones, so -1 < 1 holds. The second is the exact opposite of the first,
 * for branching when the comparison is false.
 */
export const COMPARISONS: Record<string, { holds: Jump; fails: Jump } | undefined> = {
  '===': { holds: 'je', fails: 'jne' },
  '!==': { holds: 'jne', fails: 'je' },
  '<': { holds: 'jl', fails: 'jge' },
  '>=': { holds: 'jge', fails: 'jl' },
  '<=': { holds: 'jle', fails: 'jg' },
  '>': { holds: 'jg', fails: 'jle' },
};
