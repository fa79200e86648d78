import type { ESTree } from 'vite';
import type { Label } from './assembler.ts';

export type Width = 1 | 2 | 4;
export const ARRAY_WIDTHS: Record<string, Width | undefined> = {
  Uint8Array: 1,
  Uint16Array: 2,
  Int32Array: 4,
};

/** Four bytes that hold a number, or the address of an array or of a string. */
export interface Variable {
  kind: 'variable';
  /** Among the program's data, or else from the frame pointer. */
  global: boolean;
  at: number;
  /** Of the elements, where it stands for an array. */
  width?: Width;
}
export interface TopLevelArray {
  kind: 'array';
  at: number;
  width: Width;
  length: number;
}
export interface Routine {
  kind: 'function';
  label: Label;
  arity: number;
}
export type Meaning =
  | Variable
  | TopLevelArray
  | Routine
  | { kind: 'constant'; value: number }
  /** Compiled in place, wherever it is called. */
  | { kind: 'intrinsic'; name: string };

/** The names that can be seen at some point of a source file. */
export interface Scope {
  define(name: string, meaning: Meaning): void;
  find(node: ESTree.Span & { name: string }): Meaning;
  inner(): Scope;
  /** Stops the build, naming the file and the line. */
  refuse(node: ESTree.Span, why: string): never;
}

export function createScope(file: string, text: string, outer?: Scope): Scope {
  const names = new Map<string, Meaning>();
  const scope: Scope = {
    define: (name, meaning) => void names.set(name, meaning),
    find: (node) =>
      names.get(node.name) ?? outer?.find(node) ?? scope.refuse(node, `unknown name ${node.name}`),
    inner: () => createScope(file, text, scope),
    refuse(node, why) {
      throw new Error(`${file}:${text.slice(0, node.start).split('\n').length}: ${why}`);
    },
  };
  return scope;
}
