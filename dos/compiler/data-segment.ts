import type { ESTree } from 'vite';
import { littleEndian } from './assembler.ts';
import type { Scope, Width } from './names.ts';
import { ARITHMETIC } from './operators.ts';

/** A string is the address of its characters, which end in a NUL for DOS; its length is the word before. */
export const STRING_LENGTH_OFFSET = -2;

export interface DataSegment {
  bytes: number[];
  /** Gives the address of the values. */
  store(values: number[], width: Width): number;
  /** The value of an expression that is known at build time: a number, or the address of a string or array. */
  constant(node: ESTree.Node, scope: Scope): number | undefined;
  /** The same, where nothing else will do. */
  demandConstant(node: ESTree.Node, scope: Scope): number;
}

export function createDataSegment(): DataSegment {
  const bytes: number[] = [];
  const strings = new Map<string, number>();

  function store(values: number[], width: Width): number {
    const at = bytes.length;
    for (const value of values) bytes.push(...littleEndian(value, width));
    return at;
  }

  function storeString(text: string): number {
    if (!strings.has(text)) {
      store([text.length], 2);
      strings.set(text, store([...Buffer.from(text, 'latin1'), 0], 1));
    }
    return strings.get(text)!;
  }

  function constant(node: ESTree.Node, scope: Scope): number | undefined {
    switch (node.type) {
      case 'Literal':
        if (typeof node.value === 'string') return storeString(node.value);
        if (typeof node.value === 'boolean' || Number.isInteger(node.value)) return Number(node.value);
        return scope.refuse(node, 'whole numbers only');
      case 'Identifier': {
        const meaning = scope.find(node);
        return meaning.kind === 'constant'
          ? meaning.value
          : meaning.kind === 'array'
            ? meaning.at
            : undefined;
      }
      case 'MemberExpression': {
        if (node.computed || node.property.name !== 'length' || node.object.type !== 'Identifier') return;
        const meaning = scope.find(node.object);
        return meaning.kind === 'array' ? meaning.length : undefined;
      }
      case 'UnaryExpression': {
        const value = node.operator === '-' ? constant(node.argument, scope) : undefined;
        return value === undefined ? undefined : -value;
      }
      case 'BinaryExpression': {
        const [left, right] = [constant(node.left, scope), constant(node.right, scope)];
        if (left === undefined || right === undefined) return;
        return ARITHMETIC[node.operator]?.fold(left, right);
      }
    }
  }

  return {
    bytes,
    store,
    constant,
    demandConstant: (node, scope) => constant(node, scope) ?? scope.refuse(node, 'a constant is needed here'),
  };
}
