/** Compiles an integer subset of TypeScript to a DOS program for the 386. `../README.md` describes the subset. */
import { readFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { type ESTree, parseSync } from 'vite';
import { createAssembler, type Label } from './assembler.ts';
import { createDataSegment } from './data-segment.ts';
import { linkExecutable } from './executable.ts';
import { compileFunction } from './functions.ts';
import { emitMachineRoutines } from './machine-routines.ts';
import { ARRAY_WIDTHS, createScope, type Meaning, type Scope } from './names.ts';

/**
 * Names that a program may declare without a body and that are no routines of
 * `machine-routines.ts`; `declare` marks them for special treatment.
 */
const INTRINSICS = ['interrupt', 'onInterrupt'];
/**
 * DOS reads the function, 4C, from the upper byte and the exit code, 0, from the lower.
 */
const EXIT_TO_DOS = 0x4c00;

/** The program that runs the function `main` of this file. */
export function compile(entry: string, read = (file: string) => readFileSync(file, 'utf8')): Uint8Array {
  // Loading the entry declares all modules and gathers their functions; the bodies are compiled
  // only afterwards. So a body may call a function that stands further down or in another file.
  const assembler = createAssembler();
  const data = createDataSegment();
  const modules = new Map<string, Scope>();
  const functions: { node: ESTree.Function; scope: Scope; label: Label }[] = [];

  // DOS sets the stack to the top of the data segment.
  const start = {};
  // Data and stack share one segment, so DS takes the value of SS. `cld` makes the string
  // instructions count upwards.
  assembler.emitAll('mov ax,ss', 'mov ds,ax', 'cld');
  // Leaps over the machine routines that are emitted next. The label gets its place further down,
  // and the distance is filled in by `finish`.
  assembler.jump('jmp', start);
  const routines = emitMachineRoutines(assembler);

  function declareVariable(init: ESTree.Expression, isConstant: boolean, scope: Scope): Meaning {
    if (init.type !== 'NewExpression') {
      // Nothing runs before `main`, so a starting value has to be known now. A `const` becomes a
      // mere number without memory; `let a = 1` takes 4 bytes of the data segment.
      const value = data.demandConstant(init, scope);
      return isConstant
        ? { kind: 'constant', value }
        : { kind: 'variable', global: true, at: data.store([value], 4) };
    }
    const width = init.callee.type === 'Identifier' && ARRAY_WIDTHS[init.callee.name];
    const [content] = init.arguments;
    if (!width || !content || !isConstant)
      return scope.refuse(init, 'only constant typed arrays can be made');
    // A list gives the values themselves, a number gives that many zeros. A hole in a list is null
    // in the tree, so the whole list stands in as the node to judge.
    const values =
      content.type === 'ArrayExpression'
        ? content.elements.map((element) => data.demandConstant(element ?? content, scope))
        : new Array<number>(data.demandConstant(content, scope)).fill(0);
    return { kind: 'array', width, length: values.length, at: data.store(values, width) };
  }

  function declare(node: ESTree.Node, scope: Scope, file: string): void {
    if (node.type === 'ExportNamedDeclaration' && node.declaration) {
      declare(node.declaration, scope, file);
    } else if (node.type === 'ImportDeclaration') {
      // The other file is declared completely before its names are looked up, except in a circle
      // of imports. The path is taken literally, relative to this file and with its ending.
      const source = load(resolve(dirname(file), node.source.value));
      for (const specifier of node.specifiers) {
        if (specifier.type !== 'ImportSpecifier' || specifier.imported.type !== 'Identifier')
          scope.refuse(specifier, 'only names can be imported');
        // Both names share one meaning, so a variable or array that is imported keeps its single
        // place in memory.
        scope.define(specifier.local.name, source.find(specifier.imported));
      }
    } else if (node.type === 'FunctionDeclaration' && node.id) {
      // The label is still without a place; calls can refer to it already, and the loop at the end
      // places it.
      const label = {};
      functions.push({ node, scope, label });
      scope.define(node.id.name, { kind: 'function', label, arity: node.params.length });
    } else if (node.type === 'TSDeclareFunction' && node.id) {
      const { name } = node.id;
      const meaning = INTRINSICS.includes(name) ? ({ kind: 'intrinsic', name } as const) : routines.get(name);
      scope.define(name, meaning ?? scope.refuse(node, `the machine has no ${name}`));
    } else if (node.type === 'VariableDeclaration') {
      for (const { id, init } of node.declarations) {
        if (id.type !== 'Identifier' || !init) scope.refuse(id, 'a variable needs a name and a value');
        scope.define(id.name, declareVariable(init, node.kind === 'const', scope));
      }
    } else scope.refuse(node, `${node.type} is not supported`);
  }

  function load(file: string): Scope {
    // A file that several others import is declared once, so its data exists once, as in Node.
    const known = modules.get(file);
    if (known) return known;
    const text = read(file);
    const { program, errors } = parseSync(file, text, { preserveParens: false });
    if (errors.length > 0) throw new Error(`${file}: ${errors[0].message}`);
    const scope = createScope(file, text);
    // Has to come before the declarations: files that import each other would otherwise load one
    // another without end.
    modules.set(file, scope);
    for (const node of program.body) declare(node, scope, file);
    return scope;
  }

  // No source text asks for `main`, so the position is given as 0.
  const main = load(resolve(entry)).find({ name: 'main', start: 0, end: 0 });
  if (main.kind !== 'function') throw new Error(`${entry}: main is not a function`);
  assembler.place(start);
  assembler.jump('call', main.label);
  // Reached when `main` returns; without it the processor would run on into the first function.
  assembler.emit('mov ax,#', EXIT_TO_DOS);
  assembler.emit('int #', 0x21);
  for (const { node, scope, label } of functions) {
    assembler.place(label);
    compileFunction(assembler, data, scope, node);
  }
  // Comes last because compiling the bodies may still add to the data, and `finish` needs every
  // label in its place.
  return linkExecutable(assembler.finish(), data.bytes);
}
