/*
 * Compiles one function, from its stack frame to its return, by walking the statements and handing
 * their expressions to an expression compiler for the current scope. Blocks and loops open inner
 * scopes, while all of them share one frame whose size grows with every declaration. Loops pass
 * their labels down to the statements inside, and every return jumps to a single exit that undoes
 * the frame.
 */
import type { ESTree } from 'vite';
import type { Assembler, Label } from './assembler.ts';
import type { DataSegment } from './data-segment.ts';
import { createExpressionCompiler } from './expressions.ts';
import { argumentOffset } from './machine-routines.ts';
import { ARRAY_WIDTHS, type Scope, type Variable, type Width } from './names.ts';

interface Loop {
  next: Label;
  end: Label;
}

/** The width of the elements, for a parameter that is declared as a typed array. */
function declaredWidth({ typeAnnotation }: ESTree.BindingIdentifier): Width | undefined {
  const type = typeAnnotation?.typeAnnotation;
  if (type?.type !== 'TSTypeReference' || type.typeName.type !== 'Identifier') return undefined;
  return ARRAY_WIDTHS[type.typeName.name];
}

/** Emits a function. It leaves its result in eax and takes its arguments off the stack itself. */
export function compileFunction(
  assembler: Assembler,
  data: DataSegment,
  moduleScope: Scope,
  { params, body }: ESTree.Function,
): void {
  const { emit, jump, place } = assembler;
  const exit = {};
  let frameSize = 0;

  function compileLoop(node: ESTree.ForStatement | ESTree.WhileStatement, scope: Scope): void {
    const { branch, perform } = createExpressionCompiler(assembler, data, scope);
    const { init, update } = node.type === 'ForStatement' ? node : { init: null, update: null };
    if (init?.type === 'VariableDeclaration') compileStatement(init, scope);
    else if (init) perform(init);
    // The label comes after the initialiser, which must run only once. Without a test, as in for
    // (;;), just a break or a return leaves the loop.
    const [top, loop] = [place(), { next: {}, end: {} }];
    if (node.test) branch(node.test, false, loop.end);
    compileStatement(node.body, scope, loop);
    // A continue lands before the update, so the counter still advances. In a while loop it goes
    // straight on to the jump back to the test.
    place(loop.next);
    if (update) perform(update);
    jump('jmp', top);
    place(loop.end);
  }

  function compileStatement(node: ESTree.Node, scope: Scope, loop?: Loop): void {
    const { evaluate, perform, choose, store } = createExpressionCompiler(assembler, data, scope);
    switch (node.type) {
      case 'BlockStatement': {
        const inner = scope.inner();
        for (const statement of node.body) compileStatement(statement, inner, loop);
        break;
      }
      case 'VariableDeclaration':
        for (const { id, init } of node.declarations) {
          if (id.type !== 'Identifier' || !init) scope.refuse(id, 'a variable needs a name and a value');
          frameSize += 4;
          // The first variable lies at bp-4, the second at bp-8. Slots aren't reused when a block
          // ends, so no two variables of a function share one.
          const variable: Variable = { kind: 'variable', global: false, at: -frameSize };
          evaluate(init);
          store(variable);
          scope.define(id.name, variable);
        }
        break;
      case 'ExpressionStatement':
        perform(node.expression);
        break;
      case 'IfStatement': {
        const { test, consequent, alternate } = node;
        const otherwise = alternate ? () => compileStatement(alternate, scope, loop) : undefined;
        choose(test, () => compileStatement(consequent, scope, loop), otherwise);
        break;
      }
      case 'ForStatement':
      case 'WhileStatement':
        // The enclosing loop isn't passed on, because compileLoop makes its own labels: break and
        // continue inside belong to the inner loop.
        compileLoop(node, scope.inner());
        break;
      case 'BreakStatement':
      case 'ContinueStatement':
        if (!loop || node.label) scope.refuse(node, 'only the innermost loop can be left');
        jump('jmp', node.type === 'BreakStatement' ? loop.end : loop.next);
        break;
      case 'ReturnStatement':
        // The value can stay in eax, since neither leave nor ret touches that register.
        if (node.argument) evaluate(node.argument);
        jump('jmp', exit);
        break;
      default:
        scope.refuse(node, `${node.type} is not supported`);
    }
  }

  const scope: Scope = moduleScope.inner();
  for (const [index, parameter] of params.entries()) {
    if (parameter.type !== 'Identifier') scope.refuse(parameter, 'a parameter is a plain name');
    const width = declaredWidth(parameter);
    const at = argumentOffset(index, params.length);
    // The width is left out altogether where there is none, because the expression compiler tests
    // for the mere presence of the key: with it, a string parameter would be refused its length.
    scope.define(parameter.name, { kind: 'variable', global: false, at, ...(width && { width }) });
  }
  // The size is passed as a function because it is known only once the body below has been
  // compiled.
  emit('enter #', () => frameSize);
  if (body) compileStatement(body, scope);
  place(exit);
  emit('leave');
  emit('ret #', 4 * params.length);
}
